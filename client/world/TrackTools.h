#pragma once

#include <string>

#include "client/tracks/TrackManager.h"
#include "engine/object/Component.h"

/// Tools for authors to tune flights: a tool stands where a flight begins, shows it again and again, and keeps its
/// values under a name that TrackManager::PlayWithTrackPath takes.
namespace client {

class BezierSpline;

class ToolBase : public engine::Component {
public:
    /// The target of the flight.
    engine::Ref<engine::Node> target;
    std::string saveName;
    /// The folder of the records, below that of the application.
    std::string trackDataPath = TrackRecord::Folder;
    /// Ways a second.
    float speed = 1;

    /// Flies until the manager is cleared.
    virtual void Run() {}
    virtual void Save() {}
    /// The camera goes to the tool's child "cameraHome".
    void Find();

protected:
    void OnCreate() override;
    TrackBaseParameter Parameter() const;
    /// False, after an error line, when it is empty. `what` names it.
    static bool HasName(const std::string& name, const char* what);
    void Write(std::string_view kind, const TrackRecord& record) const;

    engine::Ref<TrackManager> tm;

private:
    engine::Ref<engine::Node> cameraHome;

    BOOST_DESCRIBE_CLASS(ToolBase, (Component), (target, saveName, trackDataPath, speed, Run, Save, Find), (), ())
};

/// Tunes flights in a spiral.
class RotateTool : public ToolBase {
public:
    float radius = 0, flyDis = 0, speedRotate = 0;

    void Run() override;
    void Save() override;

private:
    BOOST_DESCRIBE_CLASS(RotateTool, (ToolBase), (radius, flyDis, speedRotate), (), ())
};

/// Tunes fans of flights along a route, as its spline has it now. They are kept with the name of a route that is saved.
class BezierViewToolHandle : public ToolBase {
public:
    std::string bezierTrackName;
    float angleRange = 0;
    int num = 1;
    engine::Ref<BezierSpline> tSpline;

    void Run() override;
    void Save() override;

private:
    BOOST_DESCRIBE_CLASS(BezierViewToolHandle, (ToolBase), (bezierTrackName, angleRange, num, tSpline), (), ())
};

/// Stands beside a tool, and has the operations that the buttons of its scene call.
class ToolButton : public engine::Component {
public:
    void Run() { tb->Run(); }
    void Save() { tb->Save(); }
    void Find() { tb->Find(); }
    void Clear();

protected:
    void OnStart() override;

private:
    engine::Ref<ToolBase> tb;

    BOOST_DESCRIBE_CLASS(ToolButton, (Component), (Run, Save, Find, Clear), (), ())
};

/// Fires one flight of each kind by the keys A, S and D; C clears them.
class UseHandle : public engine::Component {
public:
    engine::Ref<engine::Node> target, origin;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    engine::Ref<TrackManager> tm;
    std::string path;

    BOOST_DESCRIBE_CLASS(UseHandle, (Component), (target, origin), (), ())
};

}  // namespace client
