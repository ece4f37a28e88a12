#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace client {

/// A globe that the player turns with a finger: the place under it stays under it. It is held where there is something
/// to see. Cells on it can be tapped, and icons float before it.
///
/// The globe stands at the origin of the world, and its surface lies on the layer "Default", its cells on "Terrain".
class WorldMapSphereControl : public engine::Component {
public:
    static inline engine::Ref<WorldMapSphereControl> Instance;

    engine::Ref<engine::Node> earth;
    /// In the middle of the globe: looks at the finger that holds it.
    engine::Ref<engine::Node> tempRoot;
    /// The scripts are told of its children at first.
    engine::Ref<engine::Node> btnPoints;
    /// Each child of `FakeIconPos` floats before the child of `realIconPos` that has the same index, as the camera sees
    /// it; boats likewise.
    engine::Ref<engine::Node> realIconPos, FakeIconPos, BoatPos, FakeBoatPos;
    /// Taps count.
    bool isOpenMove = true;

    /// Turns softly until that place faces the player, as far as the globe may turn. In the space of the scene's root.
    void SetDirection(glm::vec3 pos);
    /// Places icons and boats anew.
    void SetPos();

    /// The number in a name, 0 without one.
    static int getnum(const std::string& text);

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;
    void OnFrame() override;
    void OnLate() override;
    void OnDisable() override { mIsHeld = false; }

private:
    std::string PointText() const;
    /// False when the tap ends the work of this frame.
    bool Tap();
    void Hold();
    void Limit();
    /// Places icons and boats anew if they, the globe or the camera have moved since the last call.
    void FollowMoves();
    engine::Routine TurnTo(glm::vec3 angles);

    /// Where the finger was when it last turned the globe, and in the frame before.
    glm::vec2 mospos{0}, mFinger{0};
    /// The globe turns only while it is 1: not at once after a release, and not beyond its limits.
    float cd = 0;
    /// The finger came down on a window.
    bool IsDrag = false;
    bool mIsHeld = false;
    engine::RoutineHandle mTurn;
    /// Changes with whatever moves icons and boats.
    std::uint64_t mPoses = 0;

    BOOST_DESCRIBE_CLASS(WorldMapSphereControl, (Component),
                         (earth, tempRoot, btnPoints, realIconPos, FakeIconPos, BoatPos, FakeBoatPos, isOpenMove,
                          SetPos),
                         (), ())
};

}  // namespace client
