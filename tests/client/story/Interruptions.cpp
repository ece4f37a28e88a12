/*
 * One short cut-scene is played over and over, disturbed in a different way and at a different
 * frame each time. The fixture prepares assets, scripts and a yard outside the cut-scene; Begin()
 * opens the course, and Frame() moves everything on by one frame and gathers the script calls in
 * heard. State() puts the world into a text that can be compared with the one taken before the
 * first run. After each disturbed run the calls, the state and the scripts' counters are checked,
 * and then an undisturbed run has to pass the same checks of calls and state.
 */
#include "client/core/LipSyncSequence.h"
#include "client/render/CameraStackManager.h"
#include "client/sound/LipMgr.h"
#include "client/sound/ScriptFunctions.h"
#include "client/sound/SoundManager.h"
#include "client/tables/Table.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Renderer.h"
#include "engine/run/Clock.h"
#include "tests/client/story/Theatre.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;

namespace {

using Texts = std::vector<std::string>;

/// A cut-scene of two lines that changes whatever a cut-scene can change. One asset arrives in each frame, the player
/// taps when a line waits, and the scripts close it at its end.
class Interruptions : public Theatre {
protected:
    Interruptions() {
        CameraStackManager::RuntimeInitializeModule();
        Register(*manager->Lua(), soundfunction);
        const auto speakers = NewNode("Sounds");
        for (int i = 0; i < SoundManager::mSFXChannelsCount + 2; ++i) speakers->Add<engine::AudioSource>();
        speakers->Add<SoundManager>();
        Table::Sound.Parse(
            "INT\tINT\tSTRING\tINT\tFLOAT\tFLOAT\tFLOAT\tFLOAT\tINT\tFLOAT\tFLOAT\tFLOAT\tINT\tINT\nnames\n"
            "1\t0\tSound/1.ogg\t2\t0\t1\t1\t0\t0\t0\t0\t0\t1\t0\n");
        // 2400 samples at 8000 a second last 0.3 s, so a voice is shorter than its line of 0.7 s.
        for (const char* sound : {"Sound/1.ogg", "Sound/Bell.ogg"})
            bundles->assets[sound] = std::make_shared<engine::AudioClip>(1, 8000, engine::AudioClip::SampleList(2400));
        bundles->assets["Sound/1_lipSync.asset"] = std::make_shared<LipSyncSequence>();
        // Each opened line adds one to spoken and each reported end of a sound takes one away, so
        // 0 means that no voice was forgotten. In the same way speed must come back to 1.
        Run(R"(spoken, speed = 0, 1
               Timeline = {TimeScale = function(factor) speed = factor end}
               function OnDialogSoundEndBack() spoken = spoken - 1 end
               also = {TimelineClose = TimelineFunction.CloseTimeline,
                       OnTimelineOpenDialog = function()
                           spoken = spoken + 1
                           soundfunction.PlayTimelineSound(1, 11)
                       end})");
        // Theatre's own call came before OnDialogSoundEndBack was defined, so it is repeated after
        // the new functions.
        LuaCall::Init();
        for (const char* file : {"Material/Day.mat", "Material/SkyBox/Dusk.mat"}) {
            bundles->assets[file] = std::make_shared<engine::Material>();
            bundles->assets[file]->SetAssetName(file);
        }
        AddTemplate("Window.prefab", R"({"name": "Window"})");
        // The clips overlap, most of all between 0.5 and 1 s, so a disturbance there meets light,
        // face, speed, sky and door in mid-change. Gate and Sky reach outside the cut-scene:
        // TimelineBinding pairs its two lists by position, Gate with Yard/Door and Sky with
        // Yard/Dome.
        AddStory("Course", R"(
            {"name": "Lines", "components": [{"TL_DialogTrack": {}},
                {"TL_DialogClip": {"start": 0.2, "end": 0.9, "data": {"dialogId": 7, "stepId": 1, "playerId": 11}}},
                {"TL_DialogClip": {"start": 0.9, "end": 1.6, "data": {"dialogId": 7, "stepId": 2, "playerId": 12}}}]},
            {"name": "Texts", "components": [{"Track": {}}, {"ConversationShot": {"start": 0, "end": 1, "dialogStr": "Ahoy"}},
                {"BlackMaskShot": {"start": 0, "end": 0.4, "startAlpha": 1, "endAlpha": 0}}]},
            {"name": "Gate", "components": [{"ActivationTrack": {}}, {"ActivationClip": {"start": 0.5, "end": 1}}]},
            {"name": "Sky", "components": [{"TL_SkyBoxTrack": {}},
                {"TL_SkyBoxClip": {"start": 0.4, "end": 1.2, "data": {"matName": "Dusk", "color": [1, 0, 0, 1]}}}]},
            {"name": "Hero", "components": [{"ActivationTrack": {}}, {"ActivationClip": {"start": 0.5, "end": 1}}]},
            {"name": "Face", "components": [{"TL_FaceControllorTrack": {}},
                {"TL_FaceControllorClip": {"start": 0.5, "end": 1, "data": {"obj": "Course/Anna", "FaceCondition": 3}}}]},
            {"name": "Speed", "components": [{"TimeDilationTrack": {}},
                {"TimeDilationClip": {"start": 0.5, "end": 1, "data": {"timeScale": 0.5}}}]},
            {"name": "Light", "components": [{"TL_RoleLightTrack": {}}, {"TL_RoleLightClip": {"start": 0.3, "end": 1}}]},
            {"name": "Shots", "components": [{"CameraTrack": {"bound": "Course/Camera"}},
                {"CameraShot": {"start": 0, "end": 1, "camera": "Course/Far"}}]},)",
                 Actor("Anna", "11") + R"(
            {"name": "Parrot", "components": [{"Animator": {}}, {"TimelinePlayer": {"charModelID": "12",
                "bindGameObject": "Course/Anna", "bindRootName": "Weapon"}}]},
            {"name": "Far", "components": [{"VirtualCamera": {}}]},
            {"name": "Bells", "components": [{"TimelineSound": {"bindRootName": "Bells", "soundList": ["Sound/Bell.ogg"]}}]},
            {"name": "Names", "components": [{"TimelineBinding": {"SceneObjTracks": ["Gate", "Sky"],
                                                                   "SceneObjNames": ["Yard/Door", "Yard/Dome"]}}]},)",
                 2);
        mgr->label->GetNode().SetActive(false);
        cameras->AddCamera("Yard", NewNode("Eye")->Add<engine::Camera>(), true);
        MakeScene();
        // Turned on last. From here on loads wait for ArriveOne(), which spreads the loading over
        // many frames and so gives the test moments within it.
        bundles->isSlow = true;
        log.Take();
    }

    // Replaces the yard, also in the middle of a cut-scene. The one on show is bound anew, since
    // the door and dome it was bound to are gone.
    void MakeScene() {
        if (yard) engine::DestroyNow(yard);
        yard = NewNode("Yard");
        // The door stands away from the origin and the dome's renderer is off, so putting back a
        // usual default in place of the former value shows up in State().
        NewNode("Door", yard)->SetLocalPosition({1, 2, 3});
        const auto dome = NewNode("Dome", yard)->Add<engine::MeshRenderer>();
        dome->SetSharedMaterial(std::static_pointer_cast<engine::Material>(bundles->assets["Material/Day.mat"]));
        dome->SetEnabled(false);
        if (const auto scene = TimelineMgr::Shown()) scene->BindSceneObj();
    }

    // The list is emptied before opening, because Open() may itself cause calls, and these belong
    // to the new run.
    void Begin() {
        heard.clear();
        Open("Course");
        Listen();
    }
    void Listen() {
        for (std::string& line : Calls())
            if (!line.starts_with("shown")) heard.push_back(std::move(line));
    }
    void Frame() {
        bundles->ArriveOne();
        const auto scene = TimelineMgr::Shown();
        // After a tap the pause can stay the last call heard for several frames, so IsHeld() keeps
        // the player from tapping again. The other condition holds the tap back until the scripts
        // know of the pause.
        if (scene && scene->IsHeld() && heard.back() == "OnTimelinePauseCallLua") scene->OnTimelineStatePlayerInput();
        LipMgr::Instance().UpdateLip();
        loop.Step(1.0f / 15);
        Listen();
    }
    /// The number of frames.
    int PlayToTheEnd() {
        int frames = 0;
        // 200 frames are more than 13 s for a course of 2 s. One that hangs thus fails the check
        // below and does not loop forever.
        for (; TimelineMgr::IsPlaying() && frames < 200; ++frames) Frame();
        EXPECT_FALSE(TimelineMgr::IsPlaying());
        // Lines come to their end, and their clips are given back.
        for (int i = 0; i < 8; ++i) Frame();
        // The eight frames of running out are not counted, so the result covers just the frames in
        // which the course was playing.
        return frames;
    }

    // Counts the node itself too, so a node without children gives 1.
    static int CountBelow(const Node& node) {
        int count = 1;
        for (const auto& child : node.Children()) count += CountBelow(*child);
        return count;
    }
    /// State that must be as before once a cut-scene has gone.
    std::string State() {
        int nodes = 0;
        for (const auto& scene : engine::World::Current().Scenes())
            for (const auto& node : scene.Roots()) nodes += CountBelow(*node);
        const auto door = yard->FindChild("Door"), dome = yard->FindChild("Dome");
        const auto sky = dome->Get<engine::MeshRenderer>();
        std::ostringstream text;
        // As a text, a failed comparison shows which part differs. Flags print as 1 or 0 right
        // before the next value: an active door at x = 1 reads "door 11". The material is compared
        // by name, so a new dome with the same material counts as unchanged.
        text << nodes << " nodes, " << Held() << " loads, speed " << engine::Time().scale << ", door " << door->Active()
             << door->LocalPosition().x << ", sky " << sky->Enabled() << sky->SharedMaterial()->AssetName()
             << sky->Block().IsEmpty() << CameraStackManager::Instance->OverlaySkyboxAlpha << ", camera "
             << cameras->CheckCameraIsTrue("Yard") << ", UI " << mgr->timelineUI->Active()
             << mgr->label->GetNode().Active() << mgr->blackMask->GetColor().a;
        return text.str();
    }

    /// The scripts hear this of a course that nobody disturbs.
    const Texts course = {"who is 11",
                          "who is 12",
                          "TimelineLoadOver",
                          "OnTimelineOpenDialog 7 1 11",
                          "OnTimelinePauseCallLua",
                          "OnTimelineOpenDialog 7 2 12",
                          "OnTimelinePauseCallLua",
                          "TimelineClose",
                          "TimelineStop"};
    // The calls of the present run in order. The kinds of interruption read it to work out what
    // must still follow.
    Texts heard;
    // MakeScene() may replace it during a run, so it has to be looked up afresh each time.
    Ref<Node> yard;
};

// Goes through each kind of interruption at each frame of the course. All runs share one world, so
// anything left behind by one of them would also show in the next.
TEST_F(Interruptions, AtAnyMomentLeaveNothingBehind) {
    const auto wasHeard = [&](const char* line) { return std::ranges::find(heard, line) != heard.end(); };
    struct Kind {
        const char* name;
        /// Gives what the scripts then hear in all.
        std::function<Texts()> interrupt;
    };
    const Kind kinds[] = {
        {"nothing", [&] { return course; }},
        {"it is closed",
         [&] {
             // Closing ends the list early: what was heard so far, then the stop. TimelineClose
             // follows only if loading had finished. Closed after "who is 11", the scripts hear
             // just that and TimelineStop.
             Texts expected = heard;
             expected.push_back("TimelineStop");
             if (wasHeard("TimelineLoadOver")) expected.push_back("TimelineClose");
             Close();
             return expected;
         }},
        {"the player skips a line",
         [&] {
             Texts expected = course;
             // A line that is still spoken then does not wait at its end.
             if (!heard.empty() && heard.back().starts_with("OnTimelineOpenDialog"))
                 expected[heard.size()] = "OnTimelineCloseDialog";
             Run("TimelineFunction.OnDialogCallTimelineJump()");
             return expected;
         }},
        {"another one is asked for",
         [&] {
             // No story of this name was added. The request must not disturb the course that is
             // loading or playing.
             Open("Other");
             return course;
         }},
        {"the scene changes",
         [&] {
             MakeScene();
             return course;
         }},
        {"an actor goes",
         [&] {
             // In the first frames the cut-scene has not arrived, so there is nothing to destroy
             // and the run stays undisturbed.
             if (const auto scene = Shown("Course")) engine::DestroyNow(scene->FindChild("Anna"));
             return course;
         }},
        {"an actor's model goes",
         [&] {
             const auto actor = Shown("Course") ? Shown("Course")->FindChild("Anna") : nullptr;
             // The model hangs below the actor and comes later, so the actor may have no child
             // yet.
             if (actor && actor->ChildCount() > 0) engine::DestroyNow(actor->Child(0));
             return course;
         }},
        {"a window covers it and hides",
         [&] {
             // Taken before the window opens and handed to both calls, so that closing the window
             // brings back the camera only if it was on before.
             const bool isShown = cameras->CheckCameraIsTrue("Course");
             // The window has to be there at once. If it waited for ArriveOne(), it would take its
             // turn among the loads of the course.
             bundles->isSlow = false;
             root->ShowUiByType(0, "Window.prefab", 0, 0, 0, 0, 0, isShown, 0);
             loop.Step(0);
             root->CloseUI("Window.prefab", 0, 1, isShown, "Timeline");
             bundles->isSlow = true;
             return course;
         }},
    };
    // Once a cut-scene has gone there may be no current camera. State() notes the yard's camera,
    // so it is opened first.
    const auto toTheYard = [&] {
        if (!cameras->HasCurCamera()) cameras->OpenCamera("Yard");
    };
    const std::string before = State();
    Begin();
    // An undisturbed run measures how many frames there are to interrupt.
    const int length = PlayToTheEnd();
    for (const Kind& kind : kinds) {
        // Moment 0 strikes right after Begin(), before any frame has run.
        for (int moment = 0; moment < length; ++moment) {
            SCOPED_TRACE(std::string(kind.name) + " in frame " + std::to_string(moment));
            toTheYard();
            Begin();
            for (int i = 0; i < moment; ++i) Frame();
            const Texts expected = kind.interrupt();
            PlayToTheEnd();
            // Stops at the first failure, since later runs start from what this one left.
            ASSERT_EQ(heard, expected);
            toTheYard();
            ASSERT_EQ(State(), before);
            Run("assert(spoken == 0 and speed == 1)");

            // A run without interruption shows that the disturbed one has not spoiled anything the
            // next needs.
            Begin();
            PlayToTheEnd();
            ASSERT_EQ(heard, course) << "the next one";
            toTheYard();
            ASSERT_EQ(State(), before) << "the next one";
            // The model has no vowels, and a track may have lost its actor.
            ASSERT_THAT(Lines(), testing::Each(testing::AnyOf(testing::StartsWith("warning"),
                                                              testing::HasSubstr("\"bound\" names no node"))));
        }
    }
}

}  // namespace
