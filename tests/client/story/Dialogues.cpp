/*
 * Small cut-scenes run frame by frame here, and the checks compare the calls that reach the
 * scripts, the play time and what is on show. The Dialogues fixture opens a dialogue track of two
 * lines, and its tests then vary the voice, the taps and the script calls to see when a line
 * waits, ends or is skipped. The Subtitles tests build their own parts, with texts, masks, cameras
 * and an effect's render queue. Reading Calls() or Lines() also empties it, so a bare call marks
 * where the next check begins.
 */
#include "client/story/TimelineEffectDepth.h"
#include "engine/render/Renderer.h"
#include "tests/client/story/Theatre.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<std::string>;

/// Lines of a dialogue, the first of which ends at 4 s.
class Dialogues : public Theatre {
protected:
    Dialogues() {
        AddStory("Talk", R"({"name": "Lines", "components": [{"TL_DialogTrack": {}},
            {"TL_DialogClip": {"start": 0, "end": 4, "data": {"dialogId": 7, "stepId": 1, "playerId": 11}}},
            {"TL_DialogClip": {"start": 4, "end": 6, "data": {"dialogId": 7, "stepId": 2, "playerId": 12}}}]},)");
        Open("Talk");
        // What opening brought is dropped before the step of no length. The first line opens in
        // that step, so its call is still unread when a test starts.
        Calls();
        loop.Step(0);
    }
    // Sets the voice's length directly, without playing a sound. Against the line's end at 4 s,
    // 2.5 is a voice that ends early and 5 one that outlasts the line.
    void Say(float seconds) {
        mgr->DialogAudioTag = 1;
        mgr->DialogAudioTime = seconds;
    }
    static void Tap() { TimelineMgr::Shown()->OnTimelineStatePlayerInput(); }
};

TEST_F(Dialogues, WaitForATapAtTheEndOfALine) {
    EXPECT_THAT(Calls(), ElementsAre("OnTimelineOpenDialog 7 1 11"));
    // While the line is still running, a tap is passed to the scripts. The later tap, on the held
    // line, brings no such call and lets the play go on.
    Tap();
    EXPECT_THAT(Calls(), ElementsAre("OnTimelinePlayerDialogInput"));
    Say(2.5f);
    // 5 s are more than the line has, so a time near 3.9 shows that the play was held just before
    // the end.
    Watch(5);
    EXPECT_NEAR(Time(), 3.9, 0.05);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelinePauseCallLua"));
    // Neither way of resuming may free a line that waits for the player; the time must stay where
    // it is.
    Run("TimelineFunction.ResumeTimeline() TimelineFunction.GiveNameResumeTimeline()");
    Watch(1);
    EXPECT_NEAR(Time(), 3.9, 0.05);
    Tap();
    Watch(1);
    // One second after the tap, 3.9 has become 4.9, and the second line opened on the way at 4.
    EXPECT_NEAR(Time(), 4.9, 0.1);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelineOpenDialog 7 2 12"));
}

TEST_F(Dialogues, GoOnByThemselvesAfterALineWasHeard) {
    Say(2.5f);
    Run("TimelineFunction.OnSetTimelineAutoState(true)");
    Calls();
    Watch(3.4);
    EXPECT_THAT(Calls(), IsEmpty());
    // 3.4 + 0.3 makes 3.7 s watched, yet the time is about 4.1: the rest of the first line is
    // jumped over, and no pause is told.
    Watch(0.3);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelineCloseDialog", "OnTimelineOpenDialog 7 2 12"));
    EXPECT_NEAR(Time(), 4.1, 0.1);
}

TEST_F(Dialogues, StandStillUntilALongLineWasHeard) {
    Say(5);
    Calls();
    // After 4.8 s the time already stands at 3.9, but the voice of 5 s is still going, so the
    // scripts hear nothing yet. The pause is told once 5.1 s have passed.
    Watch(4.8);
    EXPECT_NEAR(Time(), 3.9, 0.05);
    EXPECT_THAT(Calls(), IsEmpty());
    Watch(0.3);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelinePauseCallLua"));
}

TEST_F(Dialogues, SkipOneLineAtATime) {
    for (const bool isHeld : {false, true}) {
        if (isHeld) {
            // The first round uses the cut-scene from the constructor and closes it at its end, so
            // the second has to open it again.
            Open("Talk");
            loop.Step(0);
            Say(5);
        }
        Calls();
        // 4.5 s lies between the hold at 3.9 and the voice's end at 5. The line stands still but
        // its pause has not been told, so both rounds expect the same calls.
        Watch(isHeld ? 4.5 : 1);
        Run("TimelineFunction.OnDialogCallTimelineJump()");
        Watch(0.2);
        EXPECT_THAT(Calls(), ElementsAre("OnTimelineCloseDialog", "OnTimelineOpenDialog 7 2 12")) << isHeld;
        // From just past 4.2, two more seconds would lead beyond 6; the second line has to wait at
        // 5.9 instead.
        Watch(2);
        EXPECT_NEAR(Time(), 5.9, 0.05);
        EXPECT_THAT(Calls(), ElementsAre("OnTimelinePauseCallLua"));
        Close();
        Step();
    }
}

TEST_F(Dialogues, WaitOnASlowPhoneToo) {
    Calls();
    // A frame of 0.3 s is longer than the last tenth of the line and could step from below 3.9 to
    // beyond 4. The play must still stop inside that tenth and tell the pause once.
    for (int i = 0; i < 30; ++i) loop.Step(0.3f);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelinePauseCallLua"));
    EXPECT_GE(Time(), 3.9);
    EXPECT_LE(Time(), 4);
}

TEST_F(Dialogues, EndWhenTheScriptsCloseTheCutScene) {
    // Closes the cut-scene from inside the call that reports the end of a line. The second line
    // must not open after that.
    Run("also = {OnTimelineCloseDialog = TimelineFunction.CloseTimeline}");
    Calls();
    Run("TimelineFunction.OnDialogCallTimelineJump()");
    Step(2);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelineCloseDialog", "TimelineStop", "TimelineClose"));
    EXPECT_FALSE(TimelineMgr::IsPlaying());
}

TEST_F(Dialogues, AreNotEndedByTheEndOfTheOneBefore) {
    Run("TimelineFunction.OnDialogCallTimelineJump()");
    Watch(0.1);
    MainDirector()->SetPlayTime(9.9);
    Calls();
    // The hook removes itself first, so that it cannot run again for the new cut-scene.
    // TimelineClose is not expected afterwards: the stop of the old director must not end the one
    // just opened.
    Run(R"(also = {OnTimelineCloseDialog = function()
        also = nil
        TimelineFunction.CloseTimeline()
        TimelineFunction.OpenTimeline("Talk", 2)
    end})");
    MainDirector()->Stop();
    EXPECT_THAT(Calls(), ElementsAre("OnTimelineCloseDialog", "TimelineStop", "TimelineLoadOver"));
}

TEST_F(Dialogues, SkipCards) {
    Close();
    Step();
    AddStory("Cards", R"({"name": "Cards", "components": [{"TL_CallCardTrack": {}},
        {"TL_CallCardClip": {"start": 0, "end": 3}}, {"TL_CallCardClip": {"start": 3, "end": 8}}]},
        {"name": "Lines", "components": [{"TL_DialogTrack": {}}, {"TL_DialogClip": {"start": 8, "end": 9}}]},)");
    Open("Cards");
    for (const double end : {3, 8}) {
        // Each skip lands exactly on the end of the current card: from 0.5 to 3, then from 3.5 to
        // 8.
        Watch(0.5);
        Run("TimelineFunction.OnDialogCallTimelineJump()");
        EXPECT_EQ(Time(), end);
    }
    Calls();
    // The line behind them waits.
    Watch(2);
    EXPECT_THAT(Calls(), ElementsAre("OnTimelinePauseCallLua"));
}

TEST_F(Dialogues, TellTheLogAlsoWithoutAManager) {
    engine::DestroyNow(mgr->GetNode());
    Lines();
    Run("TimelineFunction.OpenTimeline('Talk', 2) TimelineFunction.SetModelInfo('') TimelineFunction.ResumeTimeline()");
    EXPECT_THAT(Lines(), IsEmpty());
    // The assignment after the call shows that the missing manager is logged but does not break
    // off the script.
    Run("TimelineFunction.OnSetTimelineAutoState(true) reached = true");
    EXPECT_THAT(Lines(), ElementsAre(testing::HasSubstr("There is no TimelineMgr")));
    Run("assert(reached)");
}

class Subtitles : public Theatre {};

TEST_F(Subtitles, StayWhileTheLineIsHeldAndFollowEachOther) {
    AddStory("Talk", R"({"name": "Texts", "components": [{"Track": {}},
        {"ConversationShot": {"start": 0, "end": 2, "dialogStr": "Ahoy!"}},
        {"ConversationShot": {"start": 2, "end": 3, "dialogStr": "Who is there?"}},
        {"BlackMaskShot": {"start": 4, "end": 6, "color": [1, 0, 0, 1]}}]},)");
    Open("Talk");
    const auto& label = *mgr->label;
    // A hidden label counts as empty, whatever text it still holds.
    const auto shown = [&] { return label.GetNode().Active() ? label.Text() : ""; };
    Watch(1);
    Run("TimelineFunction.PauseTimeline()");
    // The pause holds the time at 1 s; without it, 3 s more would have passed both texts.
    Watch(3);
    EXPECT_EQ(shown(), "Ahoy!");
    Run("TimelineFunction.OnSetTimelineMgrLabelState(false)");
    EXPECT_EQ(shown(), "");
    Run("TimelineFunction.OnSetTimelineMgrLabelState(true) TimelineFunction.ResumeTimeline()");
    EXPECT_EQ(shown(), "Ahoy!");
    Watch(1.5);
    EXPECT_EQ(shown(), "Who is there?");
    Watch(1);
    EXPECT_EQ(shown(), "");
    Watch(1);
    EXPECT_EQ(mgr->blackMask->GetColor().r, 1);
    // The time is now 1 + 1.5 + 1 + 1 = 4.5, a quarter of the way through the mask from 4 to 6,
    // hence an alpha of 0.25.
    EXPECT_NEAR(mgr->blackMask->GetColor().a, 0.25, 0.03);
    Watch(1.6);
    EXPECT_EQ(mgr->blackMask->GetColor().a, 0);
}

TEST_F(Subtitles, AndCamerasAreThereAlreadyBeforeTheFirstFrame) {
    mgr->effectLabelBG = engine::NewNode("Paper", mgr->timelineUI);
    mgr->effectLabelBG->SetActive(false);
    AddStory("Talk", R"({"name": "Texts", "components": [{"Track": {}},
        {"ConversationShot": {"start": 0, "end": 2, "type": "Special"}},
        {"BlackMaskShot": {"start": 0, "end": 2, "startAlpha": 0.75, "endAlpha": 0, "color": [1, 0, 0, 1]}}]},
        {"name": "Shots", "components": [{"CameraTrack": {"bound": "Talk/Camera"}},
            {"CameraShot": {"start": 0, "end": 2, "camera": "Talk/Far"}}]},)",
             R"({"name": "Far", "position": [7, 0, 0], "components": [{"VirtualCamera": {}}]},)");
    Open("Talk");
    // No frame has run since Open(), so camera, mask and paper must have been set by the opening
    // itself.
    EXPECT_EQ(Shown("Talk")->FindChild("Camera")->Position().x, 7);
    EXPECT_EQ(mgr->blackMask->GetColor(), (engine::Color{1, 0, 0, 0.75f}));
    EXPECT_TRUE(mgr->effectLabelBG->Active());
    Close();
    EXPECT_EQ(mgr->blackMask->GetColor().a, 0);
    EXPECT_FALSE(mgr->effectLabelBG->Active());
}

TEST_F(Subtitles, DrawTheirEffectsInTheirPlace) {
    const auto panel = engine::NewNode("Panel")->Add<engine::WidgetPanel>();
    panel->renderQueue = engine::WidgetPanel::RenderQueue::StartAt;
    panel->startingRenderQueue = 3100;
    const auto widget = engine::NewNode("Subtitle", panel->GetNode())->Add<engine::Widget>();
    const auto spark = engine::NewNode("Spark", widget->GetNode())->Add<engine::MeshRenderer>();
    spark->SetSharedMaterial(std::make_shared<engine::Material>());
    const auto depth = widget->GetNode().Add<TimelineEffectDepth>();
    depth->widget = widget;
    // Somebody else has asked for room there.
    widget->onUpdateWidget.Add(this, [](engine::Widget& asked) { asked.skippedRenderQueue = 10; });
    // The other listener's 10 must not push the effect away: it belongs at 3105, just above the
    // panel's start at 3100.
    depth->RefleshRenderQueue();
    Step();
    EXPECT_EQ(spark->SharedMaterial()->Queue(), 3105);
}

}  // namespace
