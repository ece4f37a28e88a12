/*
 * Moves the fight's camera among key poses placed by the author, as the finger drags. GetCams
 * reads the poses of the chosen group and flattens their positions onto a common plane, where
 * triangles form zones. OnDrag moves a point on that plane: inside a zone MoveIn blends the poses
 * of its three corners, outside SlideAlong keeps to the nearest edge. Both set mTarget, towards
 * which Follow then draws the camera.
 */
#include "client/field/RoundFightCamera_N.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "client/field/RoundFightCamera.h"
#include "client/field/VirCamManager.h"
#include "client/lua/LuaCall.h"
#include "engine/base/Format.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Clock.h"

namespace client {

using engine::Lerp;

namespace {

std::string ToText(glm::vec3 vector) {
    return engine::Format("({0:F1}, {1:F1}, {2:F1})", {vector.x, vector.y, vector.z});
}

}  // namespace

// The poses of the author.

void RoundFightCamera_N::ChooseGroup() {
    const glm::vec2 screen = engine::ScreenSize();
    // Screens up to 3:2 take the second group. 1920 by 1080 is wider than 1620 and gets the first;
    // 1024 by 768 is not wider than 1152 and gets the second.
    nowIndex = screen.x <= screen.y * 1.5f ? 1 : 0;
}

void RoundFightCamera_N::GetCams() {
    mCameras.clear();
    aNormal = glm::vec3(0);
    if (camGroup.empty()) return;
    const engine::Node& group = *camGroup[nowIndex < camGroup.size() ? nowIndex : 0];
    for (int i = 0; i < group.ChildCount(); ++i) {
        const engine::Node& key = *group.Child(i);
        const auto lens = key.Get<engine::Camera>();
        mCameras.push_back({{key.Position(), key.Rotation(), lens ? lens->fieldOfView : 60}, key.Position()});
    }
    for (std::size_t i = 0; i < ZoneCount(); ++i) {
        const Zone zone = GetZone(i);
        const glm::vec3 hub = zone.hub.view.position;
        aNormal += engine::Normalized(glm::cross(zone.left.view.position - hub, zone.right.view.position - hub));
    }
    aNormal = engine::Normalized(aNormal);
    // Needs the finished normal, so it comes last. Until here the projected field just holds the
    // position as it is.
    for (KeyCamera& key : mCameras) key.projected = Project(key.view.position);
}

// The plane runs through the origin of the world. With a normal of (0, 1, 0) the point (3, 5, 2)
// becomes (3, 0, 2).
glm::vec3 RoundFightCamera_N::Project(glm::vec3 point) const {
    return point - aNormal * glm::dot(point, aNormal);
}

// Seen from inside, the corners follow each other in one turning sense, so the three cross
// products point the same way. A point on an edge makes one of them zero and counts as outside.
bool RoundFightCamera_N::Zone::IsInside(glm::vec3 point) const {
    const glm::vec3 a = hub.projected - point, b = left.projected - point, c = right.projected - point;
    const glm::vec3 u = glm::cross(a, b), v = glm::cross(b, c), w = glm::cross(c, a);
    return glm::dot(u, v) > 0 && glm::dot(u, w) > 0 && glm::dot(v, w) > 0;
}

void RoundFightCamera_N::RestCam(int index) {
    // Only index 0 looks at the screen again; the others stay with the group chosen last.
    if (index == 0) ChooseGroup();
    GetCams();
    if (ZoneCount() == 0 || index < 0 || index > 2) throw std::out_of_range("the fight has no such key camera");
    const KeyCamera& key = mCameras[static_cast<std::size_t>(index)];
    dragPos = dragProjectPos = tempPos = key.projected;
    mTarget = key.view;
    mHasTarget = true;
    cam->GetNode().SetPosition(mTarget.position);
    cam->GetNode().SetRotation(mTarget.rotation);
    SetFov(mTarget.fov);
}

void RoundFightCamera_N::RestCam(glm::vec3 camloc, glm::vec3 camrot) {
    ChooseGroup();
    GetCams();
    if (!mCameras.empty()) {
        mTarget.fov = mCameras[0].view.fov;
        SetFov(mTarget.fov);
    }
    cam->GetNode().SetLocalPosition(camloc);
    cam->GetNode().SetLocalRotation(engine::FromEuler(camrot));
}

void RoundFightCamera_N::SetFov(float fov) {
    cam->fieldOfView = fov;
    if (RoundFightCamera::Intance) RoundFightCamera::Intance->SetFov(fov);
}

void RoundFightCamera_N::ResetEdge() {
    for (const auto& group : camGroup) group->SetLocalPosition(glm::vec3(0));
}

void RoundFightCamera_N::CallLuaCameraParam() const {
    const engine::Node& node = cam->GetNode();
    LuaCall::Do(LuaFunc::TellLuaFightCameraParam, ToText(node.Position()), ToText(engine::ToEuler(node.Rotation())),
                cam->fieldOfView);
}

// The finger.

void RoundFightCamera_N::OnDrag(glm::vec3 dragdir, bool fixDrag) {
    if (isNoDrag) return;
    GetCams();
    if (!mHasTarget) {
        mTarget = {cam->GetNode().Position(), cam->GetNode().Rotation(), cam->fieldOfView};
        mHasTarget = true;
    }
    // The factor counts twice, once in the length of the way and once in the blend: with 0.1, a
    // drag of 10 moves the point by 10 * 0.1 * 0.1 = 0.1.
    const float factor = engine::Time().smoothDelta * dragSpeed;
    // Only the axis along which the finger moves further counts.
    const bool isUpright = std::abs(dragdir.y) > std::abs(dragdir.x);
    const glm::vec3 way =
        (isUpright ? glm::vec3(0, -dragdir.y, dragdir.z) : glm::vec3(dragdir.x, 0, dragdir.z)) * factor;
    if (glm::length(way) > 0) {
        dragPos = Project(Lerp(dragPos, dragPos + way, factor));
        // zoneIndex may stem from a group with more zones, hence the limit.
        if (ZoneCount() > 0 && !MoveInside()) SlideAlong(GetZone(std::min(zoneIndex, ZoneCount() - 1)), way, factor);
    }
    if (fixDrag) Follow(factor);
}

/// Moves the target as the finger says; false when that has left all zones.
bool RoundFightCamera_N::MoveInside() {
    bool isinside = false;
    for (std::size_t i = 0; i < ZoneCount(); ++i) {
        const Zone zone = GetZone(i);
        if (!zone.IsInside(dragPos)) continue;
        isinside = true;
        zoneIndex = i;
        dragProjectPos = dragPos;
        MoveIn(zone);
    }
    return isinside;
}

void RoundFightCamera_N::MoveIn(const Zone& zone) {
    const glm::vec3 hub = zone.hub.projected, left = zone.left.projected, right = zone.right.projected;
    // Where the line from the hub through the point meets the far edge.
    const glm::vec3 ray = hub - dragProjectPos, edge = right - left, across = glm::cross(ray, edge);
    const float area = glm::dot(across, across);
    if (area == 0) return;
    const glm::vec3 meeting = hub + ray * (glm::dot(glm::cross(left - hub, edge), across) / area);

    const float fromLeft = glm::distance(left, meeting), fromRight = glm::distance(right, meeting);
    // Take a hub at (0, 0), left (-2, 4), right (2, 4) and a point at (0, 1) in the plane. The
    // line meets the edge at (0, 4), its middle, so both far poses count half. The point is 1 from
    // the hub and 3 from the edge, so the target lies a quarter of the way from the hub's pose to
    // that mix.
    const View far = Mix(zone.left.view, zone.right.view, fromLeft / (fromLeft + fromRight));
    const float fromHub = glm::length(ray), toEdge = glm::distance(meeting, dragProjectPos);
    const float part = fromHub / (fromHub + toEdge);
    tempPos = Lerp(hub, meeting, part);
    mTarget = Mix(zone.hub.view, far, part);
}

/// Along the nearest edge, to the corner that the finger heads for.
void RoundFightCamera_N::SlideAlong(const Zone& zone, glm::vec3 direction, float factor) {
    struct Edge {
        const KeyCamera &from, &to;
    };
    const std::array<Edge, 3> edges = {Edge{zone.hub, zone.left}, {zone.left, zone.right}, {zone.right, zone.hub}};
    // How much longer the way between the two corners gets when it leads through the point. It is
    // 0 on the edge itself; distances of 3 and 2 to the corners of an edge of 4 give 1.
    const auto detour = [&](const Edge& edge) {
        return glm::distance(dragProjectPos, edge.from.projected) + glm::distance(dragProjectPos, edge.to.projected) -
               glm::distance(edge.from.projected, edge.to.projected);
    };
    const Edge& nearest = *std::ranges::min_element(edges, {}, detour);
    const float heading =
        glm::dot(engine::Normalized(direction), engine::Normalized(nearest.to.projected - nearest.from.projected));
    // A drag almost at right angles to the edge, beyond about 84 degrees, heads for neither
    // corner.
    if (std::abs(heading) > 0.1f) {
        const KeyCamera& goal = heading > 0 ? nearest.to : nearest.from;
        tempPos = Lerp(tempPos, goal.projected, factor);
        mTarget = Mix(mTarget, goal.view, factor);
    }
    // Brings the finger's point back from outside, so that the next drag starts at the edge
    // instead of having to make up the distance first.
    dragPos = dragProjectPos = tempPos;
}

void RoundFightCamera_N::Follow(float factor) {
    engine::Node& node = cam->GetNode();
    // The real camera may still be on its way back from a skill's own, or show that one.
    const auto fight = RoundFightCamera::Intance;
    const auto cameras = VirCamManager::Instance;
    const auto own = cameras && cameras->IsDefaultCam() ? cameras->GetCurVirCam() : nullptr;
    const engine::Node& from = own ? *own : node;
    const View next = Mix({from.Position(), from.Rotation(), fight ? fight->Fov : cam->fieldOfView}, mTarget, factor);
    node.SetPosition(next.position);
    node.SetRotation(next.rotation);
    SetFov(next.fov);
    // Comes after the move, since it takes over the pose and field of view that the camera has
    // now.
    if (RoundFightCamera::Intance) RoundFightCamera::Intance->ChangeDefaultCamera();
}

RoundFightCamera_N::View RoundFightCamera_N::Mix(const View& from, const View& to, float factor) {
    return {Lerp(from.position, to.position, factor), engine::Slerp(from.rotation, to.rotation, factor),
            Lerp(from.fov, to.fov, factor)};
}

}  // namespace client
