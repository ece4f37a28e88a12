/*
 * Turns a pointer position into a click on a map cell: a ray from the scene camera finds the cell,
 * and a queued event then calls its script function with an index and a place. The tests for
 * windows and for points on a surface cast rays in the same way.
 */
#include "client/world/WorldMapCellClick.h"

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/lua/TarvoLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/object/Node.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetEventDelegate.h"

namespace client {
namespace {

constexpr float WindowRay = 100, SurfaceRay = 1000, CellRay = 10'000;

engine::Ray SceneRay(glm::vec2 pointer) {
    const auto cameras = CameraManager::Instance;
    return cameras && cameras->HasCurCamera() ? cameras->CurCameraScreenPoint2Ray(glm::vec3(pointer, 0))
                                              : engine::Ray{};
}

}  // namespace

void WorldMapCellClick::ButtonClick() {
    engine::Node& node = GetNode();
    // Looked up at the first click and then kept; without one above the node, Index is sent.
    if (!mIndex) mIndex = node.GetAbove<LuaBindIndex>();
    const auto space = RelativeTrans ? RelativeTrans : node.Parent();
    // With the parent as the space this gives the world position; a root's local position already
    // is that.
    const glm::vec3 place = space ? space->ToWorld(node.LocalPosition()) : node.LocalPosition();
    TarvoLua::instance().CallLua(FuncName, mIndex ? mIndex->GetIndex() : Index, place.x, place.y);
}

bool WorldMapCellClick::IsWindowAt(glm::vec2 pointer) {
    const auto windows = CameraManager::UICamera;
    const engine::Ray ray = windows ? windows->ScreenToRay(pointer) : SceneRay(pointer);
    return engine::Cast(ray, WindowRay, GAMELAYER::Mask(GAMELAYER::UI)).has_value();
}

std::optional<glm::vec3> WorldMapCellClick::PointAt(glm::vec2 pointer, std::string_view layer) {
    const auto hit = engine::Cast(SceneRay(pointer), SurfaceRay, GAMELAYER::Mask(layer));
    return hit ? std::optional(hit->point) : std::nullopt;
}

void WorldMapCellClick::ClickAt(glm::vec2 pointer, std::string_view layer, std::optional<glm::vec3> middle) {
    const engine::Ray ray = SceneRay(pointer);
    for (const engine::RayHit& hit : engine::CastAll(ray, CellRay, GAMELAYER::Mask(layer))) {
        const auto cell = hit.collider->GetNode().Get<WorldMapCellClick>();
        // Positive means farther along the ray than the middle: with the middle 50 along it, a hit
        // at 40 counts and one at 60 does not.
        if (!cell || (middle && glm::dot(hit.point - *middle, ray.direction) > 0)) continue;
        // At most one click a frame, whoever else has asked for one.
        if (auto& clicks = engine::WidgetEventDelegate::ClickList; clicks.empty())
            clicks.push_back({engine::WidgetEventDelegate([cell] { cell->ButtonClick(); })});
        // Ends here even if the list already held a click, so no later cell is tried.
        return;
    }
}

}  // namespace client
