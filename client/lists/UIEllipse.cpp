#include "client/lists/UIEllipse.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// Degrees in a frame of a ring that settles, and the rest that it takes in one step.
constexpr float SettlingStep = 5, LastStep = 8;
/// A finger that rests for more frames, or goes no faster, in degrees, lets go without a flick.
constexpr std::uint64_t FramesOfFlick = 3;
constexpr float SlowestFlick = 3;

/// Brings an angle back to the range from 0 to 360, by one turn at most.
float Wrapped(float degrees) {
    return degrees < 0 ? degrees + 360 : degrees >= 360 ? degrees - 360 : degrees;
}

}  // namespace

TarvoEllipse::TarvoEllipse(glm::vec2 radius, glm::vec2 position, float degrees)
    : Radius(radius), ellipsePosition(position), mTilt(engine::FromAxis(degrees, {0, 0, 1})) {
    const float turn = glm::radians(degrees);
    degreesOffset = glm::degrees(std::atan(std::tan(-turn) * radius.y / radius.x));
    mHalfHeight = std::hypot(radius.x * std::sin(turn), radius.y * std::cos(turn));
}

std::vector<glm::vec2> TarvoEllipse::FindEllipseSegmentIntersections(glm::vec2 radius, glm::vec2 a, glm::vec2 b) {
    if (radius.x == 0 || radius.y == 0 || a == b) return {};
    // In the space where the ellipse is the unit circle.
    const glm::vec2 start = a / radius, way = (b - a) / radius;
    const float square = glm::dot(way, way), middle = -glm::dot(start, way) / square;
    const float left = middle * middle - (glm::dot(start, start) - 1) / square;
    if (left < 0) return {};
    if (left == 0) return {a + (b - a) * middle};
    const float half = std::sqrt(left);
    return {a + (b - a) * (middle + half), a + (b - a) * (middle - half)};
}

std::optional<glm::vec3> TarvoEllipse::GetPoition(float degrees) const {
    const float turn = glm::radians(degrees - 90 + degreesOffset);
    const glm::vec2 ray = Radius * glm::vec2(std::cos(turn), std::sin(turn));
    for (const glm::vec2 point : FindEllipseSegmentIntersections(Radius, EllipseFakeCenter, EllipseFakeCenter + ray)) {
        if (glm::dot(ray, point - EllipseFakeCenter) <= 0) continue;
        const glm::vec2 place(Ellipse2World({point, 0}));
        return glm::vec3(place, (place.y - ellipsePosition.y) / mHalfHeight / 2 + 0.5f);
    }
    return {};
}

// The ring.

void UIEllipse::OnFrame() {
    Settle();
    Place();
}

void UIEllipse::Settle() {
    if (mPressed || !mTargetRotation || mTargetRotation == startDegrees) return;
    if (engine::Time().frame - RotateframeCount <= FramesOfFlick) return;
    const float rest = engine::DeltaAngle(startDegrees, *mTargetRotation);
    if (std::abs(rest) < LastStep) return Finish();
    startDegrees = Wrapped(startDegrees + std::copysign(SettlingStep, rest));
}

void UIEllipse::Finish() {
    if (mPressed || !mTargetRotation || mTargetRotation == startDegrees) return;
    startDegrees = *mTargetRotation;
    if (!rotateOverFunc.empty()) Lua_Click.CallOrTell(&GetNode(), rotateOverFunc, startDegrees);
}

void UIEllipse::Place() const {
    const TarvoEllipse ellipse(radius, glm::vec2(0), rotation);
    // Lengths in the world become lengths in the space of this node.
    const glm::vec3 own = glm::max(GetNode().LocalScale(), 0.0f);
    const glm::vec3 world = glm::max(GetNode().Scale(), std::numeric_limits<float>::denorm_min());
    float degrees = startDegrees;
    for (const auto& one : transforms) {
        const auto place = ellipse.GetPoition(degrees);
        degrees += 360 / float(transforms.size());
        if (!one || !place) continue;
        one->SetLocalPosition({place->x * own.x / world.x, place->y * own.y / world.y, 0});
        one->SetLocalScale(glm::vec3(engine::Lerp(1, farScale, place->z)));
    }
}

void UIEllipse::SetTargetRotation(float degrees) {
    if (!std::isfinite(degrees)) return;
    mTargetRotation = Wrapped(degrees);
    RotateframeCount = engine::Time().frame;
}

void UIEllipse::SetstartDegrees(float degrees) {
    if (!std::isfinite(degrees)) return;
    startDegrees = Wrapped(degrees);
    // The ring stays there, unless the scripts have just sent it elsewhere.
    if (RotateframeCount != engine::Time().frame) mTargetRotation = startDegrees;
}

void UIEllipse::Press(bool pressed) {
    mPressed = pressed;
    if (pressed) {
        guanxingDiff = 0;
        frameCount = engine::Time().frame;
        return;
    }
    if (transforms.empty()) return;
    const float step = 360 / float(transforms.size()), place = startDegrees / step;
    const bool isFlick = engine::Time().frame - frameCount <= FramesOfFlick && std::abs(guanxingDiff) >= SlowestFlick;
    const bool isNext = isFlick ? guanxingDiff > 0 : place - std::floor(place) >= 0.5f;
    SetTargetRotation(step * (std::floor(place) + float(isNext)));
}

void UIEllipse::MovePos(float dx, float) {
    if (!std::isfinite(dx)) return;
    frameCount = engine::Time().frame;
    guanxingDiff = dx;
    startDegrees = Wrapped(startDegrees + dx);
}

void UIEllipseDrag::OnCreate() {
    if (!mEllipse) mEllipse = GetNode().GetBelow<UIEllipse>();
}

void UIEllipseDrag::OnPress(bool pressed) {
    if (mEllipse) mEllipse->Press(pressed);
}

void UIEllipseDrag::OnDrag(glm::vec2 delta) {
    if (mEllipse) mEllipse->MovePos(delta.x / diffModify, delta.y / diffModify);
}

}  // namespace client
