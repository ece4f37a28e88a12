#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/render/Picture.h"

namespace engine {
class Texture;
}

namespace client {

/// Picks a colour for whoever shows one: in a field of saturation and brightness, on a line of hues, and with a slider
/// for each channel.
class ColorViewer : public engine::Component {
public:
    int windowID = 0;

    /// Shows a colour. A touch on it opens the picker, and from then on the picked colour comes back. The name says
    /// whose colour that is: "Color##17.light.color" has the title of the picker, the owner's id and the member's path.
    engine::Color DrawColorField(const std::string& colorName, engine::Color color);

private:
    BOOST_DESCRIBE_CLASS(ColorViewer, (Component), (windowID), (), ())
};

}  // namespace client
