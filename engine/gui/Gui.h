#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/gui/GuiFont.h"

struct ImGuiContext;

namespace engine::gui {
class ControlPass;
}

namespace engine {

class Loop;
class Mesh;
class Material;
class Texture;

/// The immediate GUI of a loop: in each frame, after the cameras, components say in OnGui what they show and hear at
/// once what the player did to it. It is drawn over the finished picture, and counts its points from the top left.
class Gui {
public:
    /// Needs a picture that is drawn before it: make it after the display. The size is that of its texts, in pixels.
    explicit Gui(Loop& loop, float fontSize = 18);
    ~Gui();
    Gui(const Gui&) = delete;
    /// Throws when there is none.
    static Gui& Current();

    /// Every text that may hold more than Latin letters goes through here on its way to the GUI. New characters show
    /// from the next frame on.
    const char* Text(const std::string& text);
    /// A texture as the GUI names it, until the end of this frame.
    void* Image(std::shared_ptr<Texture> texture);
    GuiFont& Font() { return *mFont; }
    /// For the controls of this folder.
    gui::ControlPass& Controls() { return *mControls; }

private:
    void Run();
    void TakeInput();
    /// Touches on its windows don't reach the game, nor does what is typed there.
    void CoverGame() const;
    void Draw();
    void FillMesh();

    ImGuiContext* mContext;
    std::unique_ptr<GuiFont> mFont;
    std::unique_ptr<gui::ControlPass> mControls;
    std::unique_ptr<Mesh> mMesh;
    std::unique_ptr<Material> mMaterial;
    /// The font, and what Image was given.
    std::vector<std::shared_ptr<Texture>> mTextures;
};

}  // namespace engine
