#pragma once

#include <array>
#include <boost/describe.hpp>
#include <memory>

#include "engine/object/Asset.h"
#include "engine/render/Texture.h"

namespace engine {

/// A texture of one colour, for the grounds of controls. The GUI draws it as a plain rectangle: any other texture costs
/// each control a draw call of its own.
class PixelTexture final : public Texture {
public:
    explicit PixelTexture(ByteColor color) : Texture(Picture(1, 1, color)), color(color) {}
    const ByteColor color;
};

/// Where a text stands in its control.
enum class TextPlace { TopLeft, Left, Center };
BOOST_DESCRIBE_ENUM(TextPlace, TopLeft, Left, Center)

/// How a control of the immediate GUI looks.
struct GuiStyle {
    /// The state of a control. The second four are the same for one that is switched on.
    enum State { Normal, Hover, Active, Focused, OnNormal, OnHover, OnActive, OnFocused, StateCount };
    struct Look {
        /// Without one, that of the normal state is drawn, if there is any.
        std::shared_ptr<Texture> background;
        Color text;
        bool operator==(const Look&) const = default;

        BOOST_DESCRIBE_CLASS(Look, (), (background, text), (), ())
    };
    std::array<Look, StateCount> looks;
    /// In pixels; 0 is that of the GUI.
    float fontSize = 0;
    TextPlace textPlace = TextPlace::TopLeft;
    /// Reads `<color=#RRGGBB>` and `<color=yellow>` in texts, up to `</color>`.
    bool isRich = false;
    /// Shows a box with a tick before the text, as toggles do.
    bool hasTick = false;
    /// Free space above and below, when the control stands in a column.
    float margin = 0;

    BOOST_DESCRIBE_CLASS(GuiStyle, (), (looks, fontSize, textPlace, isRich, hasTick, margin), (), ())
};

/// The styles of controls that are given none.
class GuiSkin : public DataRecord {
public:
    GuiSkin();

    GuiStyle label, textField, textArea, toggle, window, box, button;
    /// Used for horizontal scrollbars too.
    GuiStyle verticalScrollbar, verticalScrollbarThumb;

private:
    BOOST_DESCRIBE_CLASS(GuiSkin, (DataRecord),
                         (label, textField, textArea, toggle, window, box, button, verticalScrollbar,
                          verticalScrollbarThumb),
                         (), ())
};

}  // namespace engine
