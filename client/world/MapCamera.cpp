/*
 * Keeps the buttons of the map on its bent ground and passes taps on to the cells. OnStart places
 * the buttons and sends their points to the scripts. MoveMap starts the tween of a target and sets
 * isSetBtn, which makes OnFrame place the buttons again in each frame until SetbtnFuctionfalse
 * ends that. PlaceBTN does the work: Bend gives the position, and the height found there decides
 * opacity and size.
 */
#include "client/world/MapCamera.h"

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/world/BendControllerRadial.h"
#include "client/world/WorldMapCellClick.h"
#include "client/world/WorldMapInit.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Renderer.h"
#include "engine/text/SceneText.h"
#include "engine/widget/WidgetTweens.h"

namespace client {
namespace {

using engine::Node;
using engine::Ref;

/// Buttons stand so high over the ground.
constexpr float ButtonHeight = 2.5f;
/// Ranges for MapCamera::Remap: from the height of a button to its opacity, and to its size.
constexpr glm::vec4 AlphaByHeight(-4, -0.5f, 0, 1), ScaleByHeight(-2.5f, 1.5f, 0.7f, 1);
constexpr float LeastScale = 0.8f;
// The second number of each limits z, not y; see LimitTargetPos.
constexpr glm::vec2 LeastPlace(-1.300198f, -1.085168f), MostPlace(37, 22.19167f);

void Collect(const Node& node, std::string& text) {
    const auto has = [](const Node& named, const char* part) { return named.Name().find(part) != std::string::npos; };
    const bool hasPoints = has(node, "BTNPoints") || has(node, "Point");
    for (const Ref<Node>& child : node.Children()) {
        // "Next" and "People" get no record of their own, but the walk still goes on below them.
        if (hasPoints && !has(*child, "Next") && !has(*child, "People"))
            text += WorldMapInit::PointRecord(Without(child->Name(), "ButtonPt"), *child);
        Collect(*child, text);
    }
}

}  // namespace

void MapCamera::OnStart() {
    PlaceBTN();
    std::string points;
    if (btnPoints)
        Collect(*btnPoints, points);
    else
        Logger::Error("The MapCamera on {0} has no btnPoints", GetNode().Name());
    // The scripts are called in any case, with an empty text when there are no points.
    TarvoLua::instance().CallLua("MainStory.PosDataInit", points);
}

void MapCamera::OnFrame() {
    if (isSetBtn) PlaceBTN();
    const engine::Pointer& pointer = engine::Input::Current().GetPointer();
    const bool isTap = pointer.released && !pointer.cancelled;
    if (isTap && isOpenMove && CameraManager::Instance && !WorldMapCellClick::IsWindowAt(pointer.position))
        WorldMapCellClick::ClickAt(pointer.position, GAMELAYER::Default);
}

void MapCamera::MoveMap(Ref<Node> target, glm::vec3 pos) {
    if (!Instance || !target) return;
    const auto tween = target->Get<engine::WidgetTweenPosition>();
    if (!tween) return target->SetLocalPosition(pos);
    // Starts from where the target is now, so a new goal in the middle of a move causes no jump.
    tween->from = target->LocalPosition();
    tween->to = pos;
    tween->SetEnabled(true);
    tween->ResetForPlay();
    tween->PlayForward();
    Instance->isSetBtn = true;
}

void MapCamera::SetbtnFuctionfalse() {
    isSetBtn = false;
    PlaceBTN();
}

void MapCamera::PlaceBTN() {
    static const engine::PropertyId alphaId("_Alpha");
    if (!btnPoints) return;
    for (int i = 0; i < btnPoints->ChildCount(); ++i) {
        Node& button = *btnPoints->Child(i);
        button.SetPosition(Bend(*btnPoints, button.Position()));
        const float height = button.Position().y;
        // At the height -2.25 the opacity is 1.75 / 3.5 = 0.5. The size there would be about 0.72
        // and is raised to LeastScale.
        const float alpha = engine::Clamp01(Remap(height, AlphaByHeight));
        // A block of its own, since buttons share their material.
        if (const auto renderer = button.Get<engine::Renderer>()) renderer->Block().SetFloat(alphaId, alpha);
        // The text is looked up once for each index, and a button without one is remembered too.
        // So the children of btnPoints must keep their order.
        const auto [known, isNew] = TextMeshs.try_emplace(i);
        if (isNew) known->second = button.GetBelow<engine::SceneText>(engine::Search::All);
        if (const auto text = known->second) {
            // The clamped opacity is exactly 0 from the height -4 downwards, so the comparison is
            // exact.
            text->GetNode().SetActive(alpha != 0);
            if (const auto parent = text->GetNode().Parent()) parent->SetActive(alpha != 0);
        }
        button.SetLocalScale(glm::vec3(std::clamp(Remap(height, ScaleByHeight), LeastScale, 1.0f)));
    }
}

glm::vec3 MapCamera::Bend(const Node& space, glm::vec3 p) const {
    const glm::mat4& toWorld = space.WorldMatrix();
    const glm::vec3 q = engine::TransformDirection(toWorld, p);
    const auto height = bendController ? bendController->HeightAt({q.x, q.z}) : std::nullopt;
    // Without a controller, or where it gives no height, the point stays as it is.
    if (!height) return p;
    // The old height is replaced and not added to, so the buttons do not climb when this runs in
    // each frame.
    return engine::TransformDirection(glm::inverse(toWorld), {q.x, *height, q.z}) + glm::vec3(0, ButtonHeight, 0);
}

float MapCamera::Remap(float v, glm::vec4 r) {
    // Values outside the range go on in a straight line, so callers clamp. The ends x and y must
    // differ.
    return r.z + (v - r.x) * ((r.z - r.w) / (r.x - r.y));
}

glm::vec3 MapCamera::LimitTargetPos(glm::vec3 p) {
    return {std::clamp(p.x, LeastPlace.x, MostPlace.x), p.y, std::clamp(p.z, LeastPlace.y, MostPlace.y)};
}

void MapCamera::LimitPos(Ref<Node> map) {
    if (map) map->SetPosition(LimitTargetPos(map->Position()));
}

}  // namespace client
