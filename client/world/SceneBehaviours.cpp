/*
 * Small behaviours that work apart from each other: some turn or move nodes, one hangs a widget on
 * a figure, and one turns draw calls into news of coming into sight or leaving it. Those that need
 * nodes do nothing while one is unset, so a scene may be wired in part.
 */
#include "client/world/SceneBehaviours.h"

#include <utility>

#include "client/boards/FollowConstraint.h"
#include "client/core/TTF.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/scenes/GameLogic.h"
#include "client/ui/UIRootLua.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr std::uint64_t FirstFigure = 1000;

}  // namespace

void FengcheSpin::OnFrame() {
    // Multiplied from the right, the turn goes about the node's own axis, however it is tilted.
    if (t) t->SetLocalRotation(t->LocalRotation() * engine::FromAxis(speed * engine::Time().delta, {0, 0, 1}));
}

void RotateAroundTools::OnFrame() {
    if (!Target || !Center) return;
    const glm::quat turn = engine::FromAxis(Rotate, {0, 1, 0});
    const glm::vec3 middle = Center->Position();
    Target->SetPosition(middle + turn * (Target->Position() - middle));
    // Multiplied from the left, the turn is about the world's y axis, so the node keeps the same
    // side to the centre.
    Target->SetRotation(turn * Target->Rotation());
}

void PostionFixTargetTool::Fix() {
    if (!ParentRoot || !ChildNode || !TargetNode) return;
    // Moving the root carries the child along: with the child at 3, the target at 5 and an offset
    // of 1, the root moves by 3 and the child lands at 6.
    ParentRoot->SetPosition(ParentRoot->Position() + TargetNode->Position() - ChildNode->Position() + OffsetPostion);
}

void MainSceneLookAt::OnLate() {
    if (!target) return;
    const glm::vec3 way = target->Position() - GetNode().Position();
    // Dropping y keeps the look level when the target stands higher or lower.
    GetNode().SetRotation(engine::LookRotation({way.x, 0, way.z}));
}

void MainSceneModelTalk::OnCreate() {
    if (!constraint) constraint = GetNode().Get<FollowConstraint>();
}

void MainSceneModelTalk::OnEnable() {
    if (!constraint) return;
    // Makes OnFrame look for the figure again after each enabling.
    constraint->target = nullptr;
    if (!GameLogic::Instance) return engine::LogError("Gamelogi Instance == null !!!");
    if (UIRootLua::Instance) constraint->uiCamera = UIRootLua::Instance->GetUICamara();
}

void MainSceneModelTalk::OnFrame() {
    // Searches in each frame until the point is found, since the figure may come later than the
    // widget.
    if (!constraint || constraint->target) return;
    const ObjBaseEx* figure = ObjManagerEx::Instance().GetObj(FirstFigure);
    const auto node = figure ? figure->ObjTransform() : nullptr;
    if (node) constraint->target = TTF::FindChildTransform(*node, "CP");
}

void CheckObjIsInCamera::OnWillRender(engine::Camera&) {
    curTime = engine::Time().frame;
}

void CheckObjIsInCamera::OnFrame() {
    // Compares the last drawn frame with the one known a frame ago: 40 then 41 means seen, 41
    // twice means not drawn in between.
    const bool isSeen = std::exchange(lastTime, curTime) != curTime;
    if (isSeen == isRendering) return;
    isRendering = isSeen;
    if (callBack) callBack(isSeen);
}

}  // namespace client
