#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/math/Types.h"

namespace engine {
struct Touch;
}

namespace client {

/// The gesture of the fingers in a frame.
enum class eOperationType : std::int32_t {
    None = -1,
    ClickDown,
    Drag,
    ClickUp,
    Zoom,           ///< two fingers are on the screen
    MouseZoom = 5,  ///< nothing makes it yet
};

/// The touch of a frame, for the handlers of InputManagerEx. Points are pixels from the bottom left.
///
/// The finger that begins a gesture owns it. Once it has left, the others drag nothing, and the last of them ends the
/// gesture at the place where the owner left. A gesture can end without a release: two fingers leave together, the
/// system takes one away, another camera shows. So whoever begins something with it says how that ends.
class Gesture {
public:
    /// Classifies the touches of a new frame.
    void GetTouchType();
    /// False while the finger stands where it went down.
    bool HasMoved() const;
    /// Seconds for which the owner has been on the screen.
    float HeldFor() const { return mHeldFor; }

    /// Runs `end` when the gesture is over and all handlers have heard its last frame. What begins in that frame, or
    /// between two gestures, ends with the next one.
    void AtEnd(std::function<void()> end);
    /// Ends what the gesture has begun, if it is over.
    void Finish();

    eOperationType mCurrentType = eOperationType::None;
    /// The place of the touch; the second one is that of another finger.
    std::array<glm::vec2, 2> tempPos{};
    /// Whether the touch lies on a widget.
    bool isInUI = false;
    /// The last points of each kind. Two fingers have the first and the last of them.
    glm::vec2 mPressBeginPt{0}, mPressMovePt{0}, mPressEndPt{0};
    glm::vec2 mMoveDeltaPt{0};

private:
    /// False when none of the touches is the owner's.
    bool FollowOwner(const std::vector<engine::Touch>& touches);

    bool mIsRunning = false;
    /// The finger that owns the gesture; empty once it has left.
    std::optional<int> mOwner;
    glm::vec2 mOwnersPlace{0};
    float mHeldFor = 0;
    bool mIsOver = false;
    struct End {
        std::uint64_t since;
        std::function<void()> run;
    };
    std::vector<End> mEnds;
};

}  // namespace client
