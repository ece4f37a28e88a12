#include "client/lists/UIDragRotate.h"

#include <algorithm>
#include <cmath>

#include "client/lua/TarvoLua.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/widgets/UIPlayer.h"
#include "engine/animate/Animator.h"
#include "engine/math/Space.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

/// Characters in windows may be turned only while they stand and wait.
constexpr int QuietAction = 20;
/// `Step` and `MaxSpend` are meant for so many frames in a second.
constexpr float UsualFrames = 30;

bool IsBusy(const engine::Node& model) {
    const auto animator = model.GetBelow<engine::Animator>(engine::Search::All);
    if (!animator) return false;
    const auto& parameters = animator->Parameters();
    const auto isAction = [](const auto& parameter) { return parameter.name == "actiontype"; };
    return std::ranges::any_of(parameters, isAction) && animator->Integer("actiontype") != QuietAction;
}

}  // namespace

engine::Ref<engine::Node> UIDragRotate::Model() const {
    if (Target || !TargetPlayer) return Target;
    const std::uint64_t id = TargetPlayer->GetObjID();
    ObjBaseEx* object = ObjManagerEx::Instance().GetObjForUI(id);
    if (!object) object = ObjManagerEx::Instance().GetObj(id);
    return object ? object->ObjTransform() : nullptr;
}

void UIDragRotate::OnDrag(glm::vec2 delta) {
    if (engine::WidgetCamera::TouchCount() > 1) return;
    time = 0;
    const float way = (IsModelVertical ? delta.y : delta.x + delta.y) * Step;
    const auto model = Model();
    if (!model || !std::isfinite(way) || IsBusy(*model)) return;
    TarvoLua::instance().CallLua("UI_Knights.OnDrag");
    if (!startRot) startRot = model->LocalEuler();
    const float degrees = std::clamp(way, -float(MaxSpend), float(MaxSpend)) * engine::Time().delta * UsualFrames;
    if (Horizontal) model->SetLocalRotation(model->LocalRotation() * engine::FromAxis(-degrees, {0, 1, 0}));
    if (Vertical) model->SetLocalRotation(model->LocalRotation() * engine::FromAxis(degrees, {1, 0, 0}));
}

void UIDragRotate::OnFrame() {
    if (!startRot || RevertTime <= 0 || engine::WidgetCamera::TouchCount() > 1) return;
    time += engine::Time().delta;
    if (time <= RevertTime) return;
    if (const auto model = Model())
        Revert(*model);
    else
        startRot.reset();
}

void UIDragRotate::Revert(engine::Node& model) {
    glm::vec3 way = model.LocalEuler() - *startRot;
    for (int axis = 0; axis < 2; ++axis)
        if (way[axis] >= 180) way[axis] -= 360;
    way.z = 0;
    const bool isThere = glm::length(way) < 0.01f;
    model.SetLocalEuler(model.LocalEuler() - way * (isThere ? 1 : std::min(1.0f, 2 * engine::Time().delta)));
    if (isThere) startRot.reset();
}

}  // namespace client
