#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/lua/ProxyLuaCall.h"
#include "engine/math/Types.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace client {

/// An ellipse that may be tilted.
class TarvoEllipse {
public:
    TarvoEllipse(glm::vec2 radius, glm::vec2 position, float degrees);

    /// The point in the direction of an angle from the lowest one on, and in z how high it is, 0 to 1. None when there
    /// is no such point.
    std::optional<glm::vec3> GetPoition(float degrees) const;
    /// Where a line through two points cuts the ellipse before it is tilted and moved: none, one or two points.
    static std::vector<glm::vec2> FindEllipseSegmentIntersections(glm::vec2 radius, glm::vec2 a, glm::vec2 b);

    // Points on the ellipse before it is tilted and moved become those where it stands, and back.

    glm::vec3 Ellipse2World(glm::vec3 point) const { return mTilt * point + glm::vec3(ellipsePosition, 0); }
    glm::vec3 World2Ellipse(glm::vec3 point) const {
        return glm::conjugate(mTilt) * (point - glm::vec3(ellipsePosition, 0));
    }

    /// Where the rays begin that find points.
    glm::vec2 EllipseFakeCenter{0};

private:
    glm::vec2 Radius;
    glm::vec2 ellipsePosition;
    glm::quat mTilt;
    /// Degrees that the tilt adds to an angle.
    float degreesOffset;
    /// Half of the height that it takes when it is tilted.
    float mHalfHeight;
};

/// Objects on a ring that is seen at an angle, evenly spaced. A finger spins it, and it comes to rest with one of them
/// in front, at the lowest point.
class UIEllipse : public engine::Component {
public:
    std::vector<engine::Ref<engine::Node>> transforms;
    /// Where the first one stands, counted from the front.
    float startDegrees = 0;
    /// Half axes, in units of the world.
    glm::vec2 radius{0};
    float rotation = 0;
    /// Does nothing; templates may set it.
    glm::vec2 fakeCenter{0};
    /// The size of the one that is farthest away.
    float farScale = 0.8f;
    /// A script function that is told the angle at rest.
    std::string rotateOverFunc;

    void Press(bool pressed);
    void MovePos(float dx, float dy);
    /// Turns the ring until the first object stands at that angle.
    void SetTargetRotation(float degrees);
    /// Turns the ring to that angle at once.
    void SetstartDegrees(float degrees);
    /// Turns the rest of its way at once.
    void Finish();

protected:
    void OnStart() override { Place(); }
    void OnFrame() override;

private:
    void Settle();
    void Place() const;

    /// Nobody has turned the ring yet: it rests where it starts.
    std::optional<float> mTargetRotation;
    /// When the target was set, and when a finger last moved the ring.
    std::uint64_t RotateframeCount = 0;
    std::uint64_t frameCount = 0;
    /// The last step of a finger.
    float guanxingDiff = 0;
    bool mPressed = false;
    ProxyLuaCall Lua_Click;

    BOOST_DESCRIBE_CLASS(UIEllipse, (Component),
                         (transforms, startDegrees, radius, rotation, fakeCenter, farScale, rotateOverFunc,
                          SetTargetRotation, SetstartDegrees),
                         (), ())
};

/// Spins a ring by what a finger does here.
class UIEllipseDrag : public engine::Component, public engine::WidgetEvents {
public:
    engine::Ref<UIEllipse> mEllipse;
    /// Pixels for each degree.
    float diffModify = 1;

    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(UIEllipseDrag, (Component), (mEllipse, diffModify), (), ())
};

}  // namespace client
