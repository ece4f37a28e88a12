/*
 * Opens story prefabs as cut scenes and checks what they do to the game and what is left once they
 * close. A story is put together from pieces of JSON, opened by name and watched for some seconds;
 * the scripts' callbacks are noted and can be told to answer or to interfere. Most tests then look
 * at what the tracks are bound to, and at the held bundles and logged errors after closing. Slow
 * bundles make it possible to close a scene or destroy an actor between two loads.
 */
#include "client/core/TimeScaleMgr.h"
#include "client/sound/SoundManager.h"
#include "client/story/TrackBinding.h"
#include "engine/audio/AudioSource.h"
#include "engine/cinema/AudioTrack.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/render/Camera.h"
#include "tests/client/story/Theatre.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Texts = std::vector<std::string>;

class CutScenes : public Theatre {};

TEST_F(CutScenes, PlayToTheirEndAndPutEverythingBack) {
    const auto door = NewNode("Door");
    door->SetPosition({1, 2, 3});
    // "Nothing" and "Nobody" do not exist, and "More" has no partner in the shorter list of names.
    // The last check of this test wants no line in the log for them.
    AddStory("Meeting", R"({"name": "Gate", "components": [{"ActivationTrack": {}}]},)",
             Actor("Hero", "11") + R"({"name": "Names", "components": [{"TimelineBinding": {
                 "SceneObjTracks": ["Gate", "Nothing", "More"], "SceneObjNames": ["Door", "Nobody"]}}]},)");
    cameras->AddCamera("Yard", NewNode("Yard")->Add<engine::Camera>(), true);
    Open("Meeting");
    // Ignored while the first story is open: there is one TimelineLoadOver and no error, although
    // no story of this name was added.
    Open("Other");
    EXPECT_THAT(Calls(), ElementsAre("who is 11", "TimelineLoadOver"));
    EXPECT_TRUE(cameras->CheckCameraIsTrue("Meeting"));
    EXPECT_TRUE(mgr->timelineUI->Active());

    const Ref<TimelinePlayer> hero = Shown("Meeting")->GetBelow<TimelinePlayer>();
    EXPECT_TRUE(hero->ParentAnim()->Controller());
    // The actor's own animator has the controller, so the one on the model is switched off and the
    // two do not compete.
    EXPECT_FALSE(hero->Model()->Get<engine::Animator>()->Enabled());
    EXPECT_EQ(mgr->GetAnimParent(11), hero->ParentAnim());
    EXPECT_TRUE(door->Get<engine::Animator>());
    // Stands for what a track does to the door. Closing brings it back to where it was when it was
    // bound.
    door->SetPosition({9, 9, 9});
    TimeScaleMgr::Instance.SetGameScale(2);
    Watch(5);
    EXPECT_THAT(Calls(), IsEmpty());
    // The story reaches its end between 5 and 5.1 s, and only then reports it.
    Watch(0.1);
    EXPECT_THAT(Calls(), ElementsAre("TimelineClose"));

    // The script closes the timeline again from within the callback of its closing. The stop must
    // still be told only once.
    Run("also = {TimelineStop = TimelineFunction.CloseTimeline}");
    Close();
    Step();
    EXPECT_THAT(Calls(), ElementsAre("TimelineStop"));
    EXPECT_FALSE(Shown("Meeting"));
    EXPECT_FALSE(mgr->timelineUI->Active());
    EXPECT_EQ(door->Position(), glm::vec3(1, 2, 3));
    EXPECT_EQ(TimeScaleMgr::Instance.GetGameScale(), 1);
    EXPECT_EQ(Held(), 0);
    EXPECT_THAT(Lines(), IsEmpty());
}

TEST_F(CutScenes, AreGoneWheneverTheyAreClosed) {
    AddStory("Meeting", "", Actor("Hero", "11") + R"({"name": "Sounds", "components": [
        {"TimelineSound": {"bindRootName": "All", "soundList": ["Sound/Bell.ogg"]}}]},)");
    bundles->assets["Sound/Bell.ogg"] =
        std::make_shared<engine::AudioClip>(1, 8000, engine::AudioClip::SampleList{1, 2, 3});
    bundles->isSlow = true;
    // The order in which the story asks for its assets; each can arrive only after those before it
    // have been dealt with.
    const Texts loads = {"Timeline/StroyTimeline/Meeting.prefab", "Model/Anna.prefab", "Model/Anna.controller",
                         "Sound/Bell.ogg"};
    // Closes the story after each number of arrivals, from none to all four; hence the "<=".
    for (std::size_t arrived = 0; arrived <= loads.size(); ++arrived) {
        Open("Meeting");
        for (std::size_t i = 0; i < arrived; ++i) bundles->Arrive(loads[i]);
        Calls();
        Close();
        // TimelineClose is told only for a story that had finished loading; before that there is
        // just the stop.
        if (arrived < loads.size())
            EXPECT_THAT(Calls(), ElementsAre("TimelineStop")) << arrived;
        else
            EXPECT_THAT(Calls(), ElementsAre("TimelineStop", "TimelineClose"));
        // What was still on its way arrives after the closing. It may not open the story, call a
        // script or stay held.
        bundles->ArriveAll();
        Step();
        EXPECT_FALSE(Shown("Meeting")) << arrived;
        EXPECT_EQ(Held(), 0) << arrived;
        EXPECT_THAT(Calls(), IsEmpty());
    }
    Close();
    Calls();
    // Here the scripts close the story while it is asking them for a model. Loading ends there,
    // without TimelineLoadOver, and a later opening works as usual.
    Run("also = {GetModelInfo = TimelineFunction.CloseTimeline}");
    Open("Meeting");
    bundles->ArriveAll();
    EXPECT_THAT(Calls(), ElementsAre("who is 11", "TimelineStop"));
    Run("also = nil");
    bundles->isSlow = false;
    Open("Meeting");
    EXPECT_THAT(Calls(), ElementsAre("who is 11", "TimelineLoadOver"));
}

TEST_F(CutScenes, DoWithoutWhatIsMissing) {
    Open("Nowhere");
    EXPECT_THAT(Calls(), ElementsAre("TimelineStop"));
    EXPECT_THAT(Lines(),
                ElementsAre("error TimeLineLoad resObj is null ; bundle:Timeline/StroyTimeline/Nowhere.prefab"));

    AddStory("Meeting", "", Actor("Hero", "11") + R"({"name": "Sounds", "components": [
        {"TimelineSound": {"bindRootName": "All", "soundList": ["Sound/Bell.ogg"]}}, {"TimelineSound": {}}]},)");
    // Each answer to "who is 11" is wrong in its own way: none, empty, too few fields, an unknown
    // model, an unknown controller. The story loads to its end every time and logs the reason.
    const std::pair<const char*, const char*> cases[] = {
        {"nil", "Meeting(Clone)/Hero: GetModelInfo knows no actor 11"},
        {"''", "knows no actor 11"},
        {"'Anna,Model/Anna'", "seven fields"},
        {"'Nobody,,,,,,Model/Anna'", "Nobody"},
        {"'Anna,,,,,,Model/Nobody'", "error LoadModelAnim resObj is null ; bundle:Model/Nobody.controller"}};
    for (const auto& [answer, line] : cases) {
        Run("answer = " + std::string(answer));
        Open("Meeting");
        EXPECT_THAT(Calls(), ElementsAre("who is 11", "TimelineLoadOver")) << answer;
        Texts lines = Lines();
        EXPECT_THAT(lines, testing::Contains("error AudioLoad resObj is null ; bundle:Sound/Bell.ogg"));
        EXPECT_THAT(lines, testing::Contains(HasSubstr(line)));
        Close();
        Step();
        // Failed loads have to be given back as well, or the count would grow from case to case.
        EXPECT_EQ(Held(), 0) << answer;
        Calls();
        Lines();
    }
}

TEST_F(CutScenes, GiveAnActorAnotherModelWhileTheyPlay) {
    AddModel("Ben");
    AddStory("Meeting", R"({"name": "Hero", "components": [{"ActivationTrack": {}}]},)",
             Actor("Away", "12") + R"({"name": "Parrot", "components": [{"TimelinePlayer": {
                 "bindGameObject": "Meeting/Hero", "bindRootName": "Weapon"}}]},)" +
                 Actor("Hero", "11"));
    // Actor 12 gets an empty answer and stays without a model, while actor 11 has one.
    Run("others['12'] = ''");
    Open("Meeting");
    // The actor with a model serves the track.
    EXPECT_THAT(Lines(), testing::Contains(HasSubstr("Timeline Play Load Error ID = 12")));
    const Ref<TimelinePlayer> hero = Shown("Meeting")->FindChild("Hero")->Get<TimelinePlayer>();
    const auto track = MainDirector()->Tracks().front();
    // Kept to see that the old model is destroyed, since the reference turns empty with it.
    const Ref<Node> before = hero->Model();
    EXPECT_EQ(track->Bound(), before->FindChild("Weapon"));
    Watch(1);
    Calls();

    // Exchanges the model in the running story. The track moves to the same part of the new model,
    // and the time stays near 1 s instead of starting again.
    Run("TimelineFunction.SetModelInfo('Ben,,,,,,Model/Ben')");
    EXPECT_FALSE(before);
    EXPECT_EQ(hero->Model()->Name(), "Ben(Clone)");
    EXPECT_EQ(track->Bound(), hero->Model()->FindChild("Weapon"));
    EXPECT_TRUE(track->Bound()->FindChild("Parrot")) << "who sits on the old one changes over";
    EXPECT_NEAR(Time(), 1, 0.1);
    EXPECT_THAT(Calls(), IsEmpty());
    Close();
    Step();
    EXPECT_EQ(Held(), 0);
}

TEST_F(CutScenes, GoOnWithoutAnActorWhoIsDestroyed) {
    AddStory("Meeting", R"({"name": "Hero", "components": [{"ActivationTrack": {}}]},)",
             Actor("Away", "12") + Actor("Gone", "13") + Actor("Hero", "11"));
    bundles->isSlow = true;
    Open("Meeting");
    bundles->Arrive("Timeline/StroyTimeline/Meeting.prefab");
    // Goes after its model has been asked for and before it arrives, so the load has no actor to
    // return to.
    engine::DestroyNow(Shown("Meeting")->FindChild("Away"));
    bundles->ArriveAll();
    EXPECT_THAT(Calls(), ElementsAre("who is 12", "who is 13", "who is 11", "TimelineLoadOver"));
    // Goes after loading, so the change of model below meets an actor that is no longer there.
    engine::DestroyNow(Shown("Meeting")->FindChild("Gone"));
    Run("TimelineFunction.SetModelInfo('Anna,,,,,,Model/Anna')");
    bundles->ArriveAll();
    EXPECT_EQ(MainDirector()->Tracks().front()->Bound(), Shown("Meeting")->FindChild("Weapon"));
    EXPECT_THAT(Lines(), IsEmpty());
}

TEST_F(CutScenes, EndWithTheGameThatShowedThem) {
    AddStory("Meeting", "");
    Open("Meeting");
    const auto old = mgr;
    // Making a new manager destroys the old one, which closes its story and tells the scripts so.
    // The new one starts without it and can open the same story.
    MakeManager();
    EXPECT_FALSE(old);
    EXPECT_THAT(Calls(), ElementsAre("TimelineLoadOver", "TimelineStop", "TimelineClose"));
    Open("Meeting");
    EXPECT_TRUE(Shown("Meeting"));
}

TEST_F(CutScenes, FindTheObjectsOfANewScene) {
    const auto bound = [&] { return MainDirector()->Tracks().front()->Bound(); };
    AddStory("Meeting", R"({"name": "Gate", "components": [{"ActivationTrack": {}}]},
                           {"name": "Hinge", "components": [{"ActivationTrack": {}}]},)",
             R"({"name": "Names", "components": [{"TimelineBinding": {
                 "SceneObjTracks": ["Gate", "Hinge"], "SceneObjNames": ["Yard/Door", "Yard/Door"]}}]},)");
    Open("Meeting");
    // The yard does not exist yet, so the track stays unbound until BindSceneObj is called.
    EXPECT_FALSE(bound());
    for (int scene = 0; scene < 2; ++scene) {
        const auto yard = NewNode("Yard"), door = NewNode("Door", yard);
        TimelineMgr::Shown()->BindSceneObj();
        EXPECT_EQ(bound(), door);
        EXPECT_EQ(MainDirector()->Tracks()[1]->Bound(), door);
        // The door is moved and then bound a second time. The place noted first has to survive
        // that, or closing would put the door back to (1, 1, 1) instead of 0.
        door->SetLocalPosition({1, 1, 1});
        TimelineMgr::Shown()->BindSceneObj();
        if (scene == 0) {
            // The scene goes while the story stays open, so the second round has to find a new
            // door of the same name.
            engine::DestroyNow(yard);
            continue;
        }
        Close();
        EXPECT_EQ(door->LocalPosition(), glm::vec3(0));
    }
}

TEST_F(CutScenes, LetActorsSitOnWhatMoves) {
    AddStory("Meeting", "", R"({"name": "Cart", "children": [{"name": "Seat", "position": [0, 1, 0]}]},
        {"name": "Hero", "position": [9, 9, 9], "components": [{"Animator": {}}, {"TimelinePlayer": {
            "charModelID": "11", "bindGameObject": "Meeting/Cart", "bindRootName": "Seat"}}]},)");
    Open("Meeting");
    const Ref<TimelinePlayer> hero = Shown("Meeting")->GetBelow<TimelinePlayer>();
    // The position is that of the seat: the actor's own (9, 9, 9) does not count once it is bound.
    EXPECT_EQ(hero->GetNode().Position(), glm::vec3(0, 1, 0));

    // The model may move by itself for a while.
    const auto own = hero->Model()->Get<engine::Animator>();
    const auto track = MainDirector()->Tracks().front();
    // Put back on the actor to begin with, so that the next call has something to move over to the
    // model.
    track->Bind(hero->GetNode());
    TrackBinding::OnTimelinePlayerBinding(*own, *MainDirector());
    EXPECT_EQ(track->Bound(), hero->Model());
    for (const bool on : {true, false}) {
        // Hands the movement to the model's own animator and takes it away again.
        hero->OnSetObjAnimatorState(on);
        EXPECT_EQ(own->Enabled(), on);
    }
}

TEST_F(CutScenes, PlayOneGroupOfCameras) {
    AddStory("Meeting", R"(
        {"name": "Near", "children": [{"name": "Group", "children": [{"name": "A", "components": [{"CameraTrack": {}}]}]}]},
        {"name": "Far", "children": [{"name": "Group", "children": [{"name": "B", "components": [{"CameraTrack": {}}]}]}]},
        {"name": "Alone", "children": [{"name": "C", "components": [{"CameraTrack": {}}]}]},)");
    // Both groups are called "Group", so the node above them decides. "A" is muted, "B" is chosen,
    // and "C" plays because it belongs to no such group.
    Run("TimelineFunction.SetPlayGroupTrackName('Far')");
    // The choice serves one opening only; the second time nothing is muted.
    for (const Texts& muted : {Texts{"A"}, Texts{}}) {
        Open("Meeting");
        Texts found;
        for (const auto track : MainDirector()->Tracks())
            if (track->IsMuted()) found.push_back(track->GetNode().Name());
        EXPECT_EQ(found, muted);
        Close();
        Step();
    }
}

TEST_F(CutScenes, PointCamerasAtAPartOfWhatTheyFollow) {
    AddStory("Meeting", R"({"name": "Shots", "components": [{"CameraTrack": {}},
                           {"CameraShot": {"start": 0, "end": 3, "camera": "Meeting/Close_Weapon"}}]},)",
             Actor("Hero", "11") +
                 R"({"name": "Close_Weapon", "components": [{"VirtualCamera": {"follow": "Meeting/Hero"}}]},)");
    Open("Meeting");
    const auto camera = Shown("Meeting")->GetBelow<engine::VirtualCamera>();
    // The camera follows the whole actor, yet looks at the node that matches the end of its name,
    // after the underscore.
    EXPECT_EQ(camera->lookAt, Shown("Meeting")->FindChild("Weapon"));
}

class Sounds : public Theatre {
protected:
    Ref<engine::AudioTrack> Track(const std::string& name) const {
        return Shown("Meeting")->FindChild(name)->Get<engine::AudioTrack>();
    }
};

TEST_F(Sounds, FollowThePlayersSettings) {
    const auto speakers = NewNode("Sounds");
    // Five effect channels, then one source each for music and speech, added before the manager.
    for (int i = 0; i < 7; ++i) speakers->Add<engine::AudioSource>();
    const auto sounds = speakers->Add<SoundManager>();
    sounds->SetNowAudioSourceVolume(1, 0.5f);
    sounds->SetNowAudioSourceVolume(3, 0.25f);
    sounds->SetEnableSFX(false);
    const auto track = [](const std::string& name) {
        return R"({"name": ")" + name + R"(", "components": [{"AudioTrack": {"volume": 0.8}}]},)";
    };
    AddStory("Meeting", track("Song_BGM_SFX") + track("Anna_DIALOG") + track("Steps_SFX") + track("Wind"));
    Open("Meeting");
    // The end of a name chooses the player's volume: 0.8 × 0.5 for music and 0.8 × 0.25 for
    // dialogue. A name with both marks counts as music, and one without a mark keeps its 0.8.
    EXPECT_FLOAT_EQ(Track("Song_BGM_SFX")->volume, 0.4f);
    EXPECT_FLOAT_EQ(Track("Anna_DIALOG")->volume, 0.2f);
    EXPECT_FLOAT_EQ(Track("Wind")->volume, 0.8f);
    EXPECT_TRUE(Track("Steps_SFX")->IsMuted());
    EXPECT_FALSE(Track("Wind")->IsMuted());

    // The game's own music is off, until other music is asked for.
    EXPECT_FALSE(SoundManager::EnableBGM());
    // Has no effect while the story is open. After closing, the music stays off until the next
    // call, as the lines below show.
    mgr->ResetSound();
    EXPECT_FALSE(SoundManager::EnableBGM());
    Close();
    EXPECT_FALSE(SoundManager::EnableBGM());
    mgr->ResetSound();
    EXPECT_TRUE(SoundManager::EnableBGM());

    // The player may change their mind meanwhile.
    Open("Meeting");
    // The player's own choice, made during the story, outweighs the return to the earlier state.
    sounds->SetEnableBGM(false);
    Close();
    mgr->ResetSound();
    EXPECT_FALSE(SoundManager::EnableBGM());

    Open("Meeting");
    EXPECT_TRUE(Track("Song_BGM_SFX")->IsMuted());
    // With only the effects off this track was heard; now that the music is off too, it is muted.
    EXPECT_TRUE(Track("Wind")->IsMuted());
    Close();
    // The switches outlast this test, so they are left on for the next one.
    sounds->SetEnableBGM(true);
    sounds->SetEnableSFX(true);
}

}  // namespace
