#pragma once

#include <array>
#include <memory>
#include <string>

#include "client/inspector/MadeStyle.h"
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

    // For windows of the same kind.

    static MadeStyle ColorFieldIStyle;
    static bool NumberOnly(char character) { return character >= '0' && character <= '9'; }
    /// Digits with at most one point, or nothing yet.
    static bool IsFloat(const std::string& text);
    /// Converts a place of the GUI, which counts from the top left, to one of the screen, which counts from the bottom
    /// left, in whole pixels.
    static engine::Rect ConvertToScreenSpace(engine::Rect place);

protected:
    void OnGui() override;
    void OnDisable() override { currentName.clear(); }
    void OnPause(bool) override;

private:
    struct Slider {
        std::shared_ptr<engine::Texture> texture;
        float value = 0;
        /// The text of its number box, which only moves the marker.
        std::string text;
    };

    /// Finds the place of the picked colour on all controls, or only on the sliders.
    void SetResultColor();
    void ResetSubColors();
    void PickInField();
    void ColorFieldWindow();
    void DrawField(engine::Rect place);
    void DrawLine(engine::Rect place);
    void DrawSlider(int channel, engine::Rect place);

    /// Names the colour that is picked; empty while the picker is closed.
    std::string currentName;
    engine::Rect colorWindowPos{15, 15, 300, 500};
    engine::ByteColor resultColor{255, 0, 0};
    engine::ByteColor currentColorMax{255, 0, 0};
    glm::vec2 colorFieldInput{1};
    float colorFieldLineY = 1;
    std::array<Slider, 4> sliders;
    // Missing ones are made anew, as those of the sliders.
    std::shared_ptr<engine::Texture> colorFieldTexture, lineColorFieldTexture;

    BOOST_DESCRIBE_CLASS(ColorViewer, (Component), (windowID), (), ())
};

}  // namespace client
