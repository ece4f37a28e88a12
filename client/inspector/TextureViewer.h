#pragma once

#include <memory>
#include <string>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Sprite;
class Texture;
}  // namespace engine

namespace client {

/// Shows one texture or sprite in a window of its own.
class TextureViewer : public engine::Component {
public:
    int windowID = 0;

    /// A button that opens the window with this picture, and closes it when it shows that already.
    void DrawTextureField(const std::shared_ptr<engine::Texture>& texture);
    void DrawSpriteField(const std::shared_ptr<engine::Sprite>& sprite);

protected:
    void OnGui() override;
    void OnDisable() override;

private:
    std::string WindowName() const;
    void DrawWindow();
    void DrawSprite();
    void DrawEdges() const;

    engine::Rect textureWindowPos{15, 15, 300, 450};
    std::shared_ptr<engine::Texture> inspectorTexture;
    std::shared_ptr<engine::Sprite> inspectorSprite;
    /// The place of the sprite in its texture, from 0 to 1.
    engine::Rect spriteRect;
    /// Show all of its texture, and there lines at the edges of the sprite.
    bool viewSpriteFull = false;
    bool drawLines = false;
    /// The ground of translucent pictures.
    std::shared_ptr<engine::Texture> background;

    BOOST_DESCRIBE_CLASS(TextureViewer, (Component), (windowID), (), ())
};

}  // namespace client
