#pragma once

#include <imgui.h>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Texture;

/// The characters of the immediate GUI, merged from the fonts that have them. Only those in use are drawn: all of
/// Chinese would take a third of a second.
class GuiFont {
public:
    /// In pixels.
    explicit GuiFont(float size);

    /// The characters in another size. They are drawn before the next frame; until then the usual ones stand in.
    ImFont* OfSize(float size);

    /// Has the characters of a text drawn before the next frame.
    void Use(std::string_view text);
    /// All that came into use can be drawn in this frame.
    bool IsReady() const { return !mChanged; }
    /// Between two frames: makes what has come into use.
    void Prepare();
    const std::shared_ptr<Texture>& GetTexture() const { return mTexture; }

private:
    struct Source {
        std::string bytes;
        int index;
    };
    /// The first is the usual one.
    std::vector<float> mSizes;
    std::vector<Source> mSources;
    ImFontGlyphRangesBuilder mUsed;
    /// The GUI reads them as long as it lives.
    ImVector<ImWchar> mRanges;
    bool mChanged = true;
    std::shared_ptr<Texture> mTexture;
};

}  // namespace engine
