/*
 * Sets up what tests of cut-scenes share: the component types, a camera manager, a TimelineMgr
 * with a small UI, and scripts that write down the calls they get. A test describes its story as
 * tracks and nodes for AddStory(), starts it through the script function with Open(), and lets
 * time pass with Watch(). It then reads Time(), Shown() or the noted calls. Opening and closing go
 * through the scripts, so these functions are tested along the way.
 */
#pragma once

#include "client/camera/CameraManager.h"
#include "client/sound/Registration.h"
#include "client/story/CutScene.h"
#include "client/story/Registration.h"
#include "client/story/ScriptFunctions.h"
#include "client/story/TimelineMgr.h"
#include "client/story/TimelinePlayer.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "engine/audio/AudioClip.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/Director.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/objects/Stage.h"

namespace client {

/// A manager of cut-scenes, and scripts that note what they hear of them and give Anna to every actor.
class Theatre : public Stage {
protected:
    Theatre() {
        engine::RegisterCinemaTypes(engine::Types::All());
        RegisterStory(engine::Types::All());
        cameras = engine::NewNode("Cameras")->Add<CameraManager>();
        MakeManager();
        Register(*manager->Lua(), TimelineFunction);
        // A function in also runs after its call was noted, so the calls it causes come later in
        // the list. others gives single ids a model of their own, and with answer set to nil the
        // question stays unanswered.
        Run(R"(
            answer, others = "Anna,,,,,,Model/Anna", {}
            function GetModelInfo(id)
                Note("who is", id)
                if also and also.GetModelInfo then also.GetModelInfo() end
                if answer then TimelineFunction.SetModelInfo(others[id] or answer) end
            end
            for _, name in ipairs {"TimelineLoadOver", "TimelineClose", "TimelineStop", "OnTimelinePlayerDialogInput",
                                   "OnTimelineOpenDialog", "OnTimelineCloseDialog", "OnTimelinePauseCallLua"} do
                _G[name] = function(...) Note(name, ...) if also and also[name] then also[name]() end end
            end)");
        // Comes after the script has defined its functions; what the setup logged is dropped next.
        LuaCall::Init();
        log.Take();
    }
    void MakeManager() {
        const auto node = engine::NewNode("TimelineMgr");
        // The node stays inactive until all fields are set, so that the manager does not wake
        // without its UI.
        node->SetActive(false);
        mgr = node->Add<TimelineMgr>();
        mgr->timelineUI = engine::NewNode("UI", node);
        mgr->timelineUI->SetActive(false);
        mgr->label = engine::NewNode("Label", mgr->timelineUI)->Add<engine::WidgetLabel>();
        mgr->blackMask = engine::NewNode("Mask", mgr->timelineUI)->Add<engine::WidgetSprite>();
        node->SetActive(true);
    }

    /// A part of the story, of so many seconds at 30 frames a second at least, with these tracks and nodes. Its last
    /// second fades to black.
    void AddStory(const std::string& name, const std::string& tracks, const std::string& nodes = "", int length = 10) {
        // Both tracks and nodes are put in front of further entries of a JSON array, so what they
        // hold must end with a comma; an empty text is fine. With a length of 10 the closing mask
        // runs from 9 to 10, which also gives the part its least length.
        AddTemplate(
            "Timeline/StroyTimeline/" + name + ".prefab",
            R"({"name": ")" + name + R"(", "components": [{"Director": {"tracks": ")" + name +
                R"(/Tracks"}}], "children": [{"name": "Camera", "components": [{"Camera": {}}, {"CameraBrain": {}}]},
                        )" +
                nodes + R"({"name": "Tracks", "active": false, "children": [)" + tracks +
                R"({"name": "All", "components": [{"Track": {}}, {"BlackMaskShot": {"start": )" +
                std::to_string(length - 1) + R"(, "end": )" + std::to_string(length) + "}}]}]}]}");
    }
    // The id must be a plain number, since it is written both without quotes as ObjID and with
    // them as charModelID. The comma at the end suits the nodes of AddStory().
    static std::string Actor(const std::string& name, const std::string& id) {
        return R"({"name": ")" + name + R"(", "components": [{"Animator": {}}, {"TimelinePlayer": {"ObjID": )" + id +
               R"(, "charModelID": ")" + id + R"(", "BindInfo": [{"bindName": "Weapon", "bindRootName": "Hero"}]}}]},)";
    }
    void Open(const std::string& name) { Run("TimelineFunction.OpenTimeline('" + name + "', 2)"); }
    void Close() { Run("TimelineFunction.CloseTimeline()"); }
    // Null as long as no copy of that story hangs below the manager, as while it is still loading.
    engine::Ref<engine::Node> Shown(const std::string& name) const { return mgr->GetNode().FindPath(name + "(Clone)"); }
    engine::Ref<engine::Director> MainDirector() const { return mgr->GetNode().GetBelow<engine::Director>(); }
    // Needs a cut-scene on show, as the director is not checked.
    double Time() const { return MainDirector()->PlayTime(); }
    /// So many seconds, in frames of a thirtieth.
    void Watch(double seconds) {
        // Rounding keeps the count exact: 3.4 s are 102 frames, even if the product falls just
        // below that.
        for (int i = 0; i < std::lround(seconds * 30); ++i) loop.Step(1.0f / 30);
    }

    engine::Ref<CameraManager> cameras;
    engine::Ref<TimelineMgr> mgr;
};

}  // namespace client
