#include "client/story/ScriptFunctions.h"

#include <stdexcept>

#include "client/lua/HostTable.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"

namespace client {
namespace {

using Finder = std::shared_ptr<CutScene> (*)();

/// Throws when no cut-scene can be asked: callers count on a manager.
std::shared_ptr<CutScene> Expected() {
    if (!TimelineMgr::Instance) throw std::runtime_error("There is no TimelineMgr");
    return TimelineMgr::Shown();
}

/// An entry that passes its arguments on to the open cut-scene, if there is one.
template <auto Operation, Finder Find = Expected, class = decltype(Operation)>
struct Do;
template <auto Operation, Finder Find, class... Arguments>
struct Do<Operation, Find, void (CutScene::*)(Arguments...)> {
    void operator()(std::decay_t<Arguments>... arguments) const {
        if (const auto scene = Find()) ((*scene).*Operation)(std::move(arguments)...);
    }
};

}  // namespace

const HostTable TimelineFunction = {
    "TimelineFunction",
    OnError::Swallow,
    {
        // TimelineFunction.OpenTimeline(name, [type]): 2 is a part of the story, below "Timeline/StroyTimeline",
        // anything else a short one, below "Timeline/CG". Nothing while another one plays
        {"OpenTimeline",
         [](std::string name, int type) {
             if (TimelineMgr::Instance) TimelineMgr::Instance->Open(name, type);
         }},
        // TimelineFunction.CloseTimeline()
        {"CloseTimeline",
         [] {
             if (TimelineMgr::Instance) TimelineMgr::Instance->Close();
         }},
        // TimelineFunction.PauseTimeline()
        {"PauseTimeline", Do<&CutScene::Pause, TimelineMgr::Shown>()},
        // TimelineFunction.ResumeTimeline(): not while it waits for a tap
        {"ResumeTimeline", Do<&CutScene::Resume, TimelineMgr::Shown>()},
        // TimelineFunction.GiveNameResumeTimeline(): ResumeTimeline after the player has typed a name, which its texts
        // show at once
        {"GiveNameResumeTimeline", Do<&CutScene::GiveNameResume, TimelineMgr::Shown>()},
        // TimelineFunction.SetPlayGroupTrackName(group): before the cut-scene opens. Its camera tracks may stand in
        // groups, as "Tracks/Day/Cameras/Shots": only those of "Day" play then, and taps do not lead on
        {"SetPlayGroupTrackName",
         [](std::string group) {
             if (TimelineMgr::Instance) TimelineMgr::Instance->playGroupTrackName = group;
         }},
        // TimelineFunction.SetModelInfo("Anna,hair,face,body,other1,other2,Model/Anna"): the answer to GetModelInfo:
        // the model, the materials of its parts, which may be empty, and its controller
        {"SetModelInfo", Do<&CutScene::SetModelInfo, TimelineMgr::Shown>()},
        // TimelineFunction.OnDialogCallTimelineResume(): the line is over, and the cut-scene goes on
        {"OnDialogCallTimelineResume", Do<&CutScene::OnDialogCallTimelineResume>()},
        // TimelineFunction.OnDialogCallTimelineJump(): to the end of the line
        {"OnDialogCallTimelineJump", Do<&CutScene::OnDialogCallTimelineJump>()},
        // TimelineFunction.OnSetTimelineInputState(ignoresTaps)
        {"OnSetTimelineInputState",
         [](bool ignoresTaps) {
             if (const auto scene = Expected()) scene->DontInputState = ignoresTaps;
         }},
        // TimelineFunction.OnSetTimelineAutoState(on): lines follow each other without a tap
        {"OnSetTimelineAutoState", Do<&CutScene::OnSetTimelineAutoState>()},
        // TimelineFunction.OnSetGiveNameState(isOpen): taps are for the window in which the player types a name
        {"OnSetGiveNameState", [](bool isOpen) { TimelineMgr::Instance->GiveNameIsOpen = isOpen; }},
        // TimelineFunction.OnSetTimelineMgrLabelState(show): the subtitles
        {"OnSetTimelineMgrLabelState", Do<&CutScene::OnSetTimelineMgrLabelState>()},
    }};

}  // namespace client
