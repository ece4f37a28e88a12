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

private:
    BOOST_DESCRIBE_CLASS(TextureViewer, (Component), (windowID), (), ())
};

}  // namespace client
