/*
 * Lets authors try out flights and store their values. A tool passes its target, place and speed
 * to the TrackManager, which flies them, and Save writes the tool's own settings as a record.
 * Buttons reach a tool through the ToolButton on its node, while UseHandle works without tools and
 * fires flights by key.
 */
#include "client/world/TrackTools.h"

#include "client/world/BezierSpline.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"

namespace client {

void ToolBase::OnCreate() {
    // The first tool makes the manager, and later ones share it. The manager has to set Instance
    // while it is added, as the next line reads it.
    if (!TrackManager::Instance) engine::NewNode("TrackManager")->Add<TrackManager>();
    tm = TrackManager::Instance;
    cameraHome = GetNode().FindPath("cameraHome");
}

void ToolBase::Find() {
    const auto main = engine::Camera::All().First();
    if (!cameraHome || !main) return;
    engine::Node& camera = main->GetNode();
    // Zeroing the local pose afterwards puts the camera exactly at cameraHome, wherever it was
    // before.
    camera.SetParent(cameraHome, engine::Keep::LocalPose);
    camera.SetLocalPosition(glm::vec3(0));
    camera.SetLocalRotation(glm::quat(1, 0, 0, 0));
}

// Positions are read at each call, so a moved target counts from the next Run.
TrackBaseParameter ToolBase::Parameter() const {
    return {.mTargetV3 = target->Position(),
            .mOriginV3 = GetNode().Position(),
            .mSpeed = speed,
            .mode = TrackBaseParameter::TrackMode::Loop};
}

bool ToolBase::HasName(const std::string& name, const char* what) {
    if (name.empty()) engine::LogError(what);
    return !name.empty();
}

void ToolBase::Write(std::string_view kind, const TrackRecord& record) const {
    engine::LogInfo("path ==" + engine::AppFolders().application.string());
    // The kind goes before the name, and so becomes part of the name of the record.
    record.Write(std::string(kind) + saveName, trackDataPath);
}

void RotateTool::Run() {
    tm->PlayRotate(Parameter(), radius, flyDis, speedRotate, {});
}

void RotateTool::Save() {
    engine::LogInfo("----Save----");
    if (HasName(saveName, "名字不能为空  saveName = null"))
        Write(TrackRecord::Rotate, {.speed = speed, .flyDis = flyDis, .radius = radius, .speedRotate = speedRotate});
}

void BezierViewToolHandle::Run() {
    // Flies the points the spline has at this moment, so a changed route shows after the next Run
    // without being saved.
    tm->PlayBezierWithRealPoint(Parameter(), tSpline->realPoints, num, angleRange, {});
}

void BezierViewToolHandle::Save() {
    // The test stops at the first empty name, so one error line appears even when both are
    // missing.
    if (!HasName(saveName, "名字不能为空  name = null") ||
        !HasName(bezierTrackName, "使用的贝塞尔曲线名字不能为空  bezierTrackName = null"))
        return;
    engine::LogInfo("----Save----");
    Write(TrackRecord::Bezier,
          {.speed = speed, .bezierTrackName = bezierTrackName, .angleRange = angleRange, .num = num});
}

void ToolButton::OnStart() {
    // Run, Save and Find use tb untested, so a tool must stand on the same node.
    tb = GetNode().Get<ToolBase>();
}

void ToolButton::Clear() {
    if (TrackManager::Instance) TrackManager::Instance->Clear();
}

void UseHandle::OnStart() {
    path = (engine::AppFolders().application / "BezierData/bezier.txt").string();
    // Makes a manager of its own without asking for an Instance.
    tm = engine::NewNode("TrackManager")->Add<TrackManager>();
    engine::LogInfo("aaa==2");
}

void UseHandle::OnFrame() {
    const auto isPressed = [](char key) { return engine::Input::Current().IsPressed(engine::Key(key)); };
    // The returned function keeps just the pointer. That holds when it is called later, because
    // string literals live as long as the program.
    const auto tell = [](const char* line) { return [line] { engine::LogInfo(line); }; };
    TrackBaseParameter p{.mTargetV3 = target->Position(), .mOriginV3 = origin->Position(), .mSpeed = 0.2f};
    if (isPressed('a')) tm->PlayLine(p, tell("-----------Line--------结束"));
    if (isPressed('s')) tm->PlayRotate(p, 2, 0.2f, 10, tell("---------rotate----------结束"));
    // Set after the first two keys are handled: line and spiral fly in the default mode, the
    // Bezier flight loops.
    p.mode = TrackBaseParameter::TrackMode::Loop;
    if (isPressed('d')) tm->PlayBezierWithPath(p, path, 3, 90, tell("---------Bezier----------结束"));
    if (isPressed('c')) tm->Clear();
}

}  // namespace client
