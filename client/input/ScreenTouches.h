#pragma once

#include <optional>

#include "engine/math/Types.h"

namespace client {

class InputManagerEx;

/// Touches outside of fights: taps on models and cards, the way on in cut-scenes, and drags that move a map. Handlers
/// return true when they have consumed the touch.
class ScreenTouches {
public:
    explicit ScreenTouches(InputManagerEx& input) : mInput(input) {}

    bool OnTimelineStateClick();
    bool UpdateModelClick();
    bool UpdateMap();
    bool NewUpdateMainUIMap();
    bool CallClickCard();

    /// Ends the drags of a gesture.
    void ResetClickState();

private:
    void ClickModel() const;

    InputManagerEx& mInput;

    // Taps on models.
    bool drag = false;
    bool isClickUI = false;

    // Maps. A drag that begins on a widget does not move the picture behind the main window.
    bool dragInUI = false;
    glm::vec2 lastMove{0};
    /// The last point of a drag over the flat map.
    std::optional<glm::vec2> lastMapPoint;
};

}  // namespace client
