/*
 * Places a widget at the point of the viewport where its target appears. Run asks ViewportPoint
 * for that point under the current scene camera and turns it into a position through uiCamera;
 * rotation and scale are copied before that, even when no point is found.
 */
#include "client/boards/FollowConstraint.h"

#include <algorithm>

#include "client/camera/CameraManager.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"

namespace client {

void FollowConstraint::Run() {
    if (!target) return;
    engine::Node& node = GetNode();
    if (constrainRotation) node.SetRotation(target->Rotation());
    if (constrainScale) node.SetLocalScale(target->Scale());
    if (!constrainPosition || !uiCamera) return;
    const auto viewport = ViewportPoint();
    if (!viewport) return;
    const glm::vec3 place = uiCamera->ViewportToWorld(*viewport), before = node.Position();
    node.SetPosition({outputX ? place.x : before.x, outputY ? place.y : before.y, 0});
    const glm::vec3 local = node.LocalPosition();
    // World z 0 need not be local z 0 below a shifted parent, so the depth is cleared again in
    // local space.
    node.SetLocalPosition({local.x, local.y, 0});
}

/// Empty when the widget stays where it is.
std::optional<glm::vec3> FollowConstraint::ViewportPoint() const {
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->HasCurCamera()) return std::nullopt;
    const glm::vec3 shift(offset.x, offset.y, 0);
    const bool isInWorld = offsetMode == OffsetMode::WorldSpace;
    glm::vec3 point = cameras->CurCameraWorld2ViewportPoint(target->Position() + (isInWorld ? shift : glm::vec3(0)));
    if (!isInWorld) point += shift;
    if (offScreen == OffScreen::Limit) {
        // std::clamp needs low <= high, so the upper bound is raised if necessary: a range of
        // (0.8, 0.2) pins x at 0.8.
        point.x = std::clamp(point.x, horizontal.x, std::max(horizontal.x, horizontal.y));
        point.y = std::clamp(point.y, vertical.x, std::max(vertical.x, vertical.y));
    }
    const auto isWithin = [](float value, glm::vec2 range) { return value > range.x && value < range.y; };
    if (offScreen == OffScreen::DoNothing &&
        (point.z <= 0 || !isWithin(point.x, horizontal) || !isWithin(point.y, vertical)))
        return std::nullopt;
    return point;
}

}  // namespace client
