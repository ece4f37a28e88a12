/*
 * Writes small cut-scenes as JSON text, plays them to chosen times and checks what single clips do
 * to animators, nodes, scripts and the sky. Clip() texts go into Track() texts, and Begin() joins
 * these with the actor, opens the scene and drops the calls noted so far. Show() sets the play
 * time and runs a frame, after which a test reads the state, Calls() or Lines(). Where values must
 * return after Close(), the test sets them before the first clip starts.
 */
#include "client/objects/AnimatorIK.h"
#include "client/render/CameraStackManager.h"
#include "engine/render/Renderer.h"
#include "tests/client/story/Theatre.h"

using namespace client;
using engine::Animator;
using engine::Node;
using engine::Ref;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Shows single clips in the cut-scene "Meeting", in which the actor "Hero" plays.
class ActingTracks : public Theatre {
protected:
    /// `times` are the fields of the clip beside its data.
    static std::string Clip(const std::string& name, const std::string& times, const std::string& data) {
        // Gives one object without a comma after it, so callers put "," between clips of one
        // track. `data` may be empty, but `times` may not, or the comma before "data" would break
        // the JSON.
        return R"({")" + name + R"(": {)" + times + R"(, "data": {)" + data + "}}}";
    }
    static std::string Track(const std::string& name, const std::string& clips, const std::string& bound = "") {
        // The text ends in a comma, so tracks can be joined as they are. "Hero" as `bound` becomes
        // "Meeting/Hero"; an empty one leaves the track unbound. Each track node is named "T", the
        // name by which messages mention it.
        return R"({"name": "T", "components": [{")" + name + R"(": {)" +
               (bound.empty() ? "" : R"("bound": "Meeting/)" + bound + '"') + "}}, " + clips + "]},";
    }
    void Begin(const std::string& tracks, const std::string& nodes = "") {
        AddStory("Meeting", tracks, Actor("Hero", "11") + nodes);
        Open("Meeting");
        Calls();
        // A story with mistakes fails here, so the test of mistakes opens its scene without
        // Begin().
        EXPECT_THAT(Lines(), IsEmpty());
    }
    void Show(double time) {
        MainDirector()->SetPlayTime(time);
        loop.Step(1.0f / 30);
    }
    Ref<Node> Find(const std::string& name) const { return Shown("Meeting")->FindChild(name); }
};

TEST_F(ActingTracks, FacesAreAsBeforeOnceTheCutSceneCloses) {
    const std::string face = R"("obj": "Meeting/Hero", "FaceCondition": )";
    // The clips lie end to end, so 1.5, 2.5 and 3.5 each fall into the middle of one. Conditions 3
    // and 5 reach "facetype", while -1 takes the weight of the layer to 0.
    Begin(Track("TL_FaceControllorTrack", Clip("TL_FaceControllorClip", R"("start": 1, "end": 2)", face + "3") + "," +
                                              Clip("TL_FaceControllorClip", R"("start": 2, "end": 3)", face + "5") +
                                              "," +
                                              Clip("TL_FaceControllorClip", R"("start": 3, "end": 4)", face + "-1")));
    const Ref<Animator> hero = Find("Hero")->Get<Animator>();
    const int layer = hero->LayerIndex("Face Layer");
    // 20 and 0.25 differ from what the clips write, so finding them after Close() proves that they
    // were put back.
    hero->SetInteger("facetype", 20);
    hero->SetLayerWeight(layer, 0.25f);
    Show(1.5);
    EXPECT_EQ(hero->Integer("facetype"), 3);
    EXPECT_EQ(hero->LayerWeight(layer), 1);
    Show(2.5);
    EXPECT_EQ(hero->Integer("facetype"), 5);
    Show(3.5);
    EXPECT_EQ(hero->LayerWeight(layer), 0);
    Close();
    EXPECT_EQ(hero->Integer("facetype"), 20);
    EXPECT_EQ(hero->LayerWeight(layer), 0.25f);
}

TEST_F(ActingTracks, ClipsActOnceAndNotWhileTheCutSceneStandsStill) {
    Begin(Track("TL_AnyLayerControllorTrack",
                Clip("TL_AnyLayerControllorClip", R"("start": 1, "end": 3)",
                     R"("obj": "Meeting/Hero", "Condition": 7, "layerName": "Face Layer", "layerWeight": 0.5)")) +
              Track("TL_HideObjTrack", Clip("TL_HideObjClip", R"("start": 1, "end": 3)",
                                            R"("obj": "Meeting/Hero", "layerName": "InvisibleObj")")) +
              Track("ControllorOtherPlayableTrack",
                    Clip("ControllorOtherPlayableClip", R"("start": 1, "end": 3)", R"("mPlayableName": "Rain")")),
          R"({"name": "Rain", "components": [{"Director": {}}]},)");
    const Ref<Animator> hero = Find("Hero")->Get<Animator>();
    hero->SetInteger("actiontype", 20);
    // While paused, even the time 2, in the middle of all three clips, must change nothing. One
    // step after Resume() is then enough for them to act.
    TimelineMgr::Shown()->Pause();
    Show(2);
    EXPECT_EQ(hero->Integer("actiontype"), 20);
    TimelineMgr::Shown()->Resume();
    loop.Step(0.1f);
    EXPECT_EQ(hero->Integer("actiontype"), 7);
    EXPECT_EQ(hero->LayerWeight(hero->LayerIndex("Face Layer")), 0.5f);
    EXPECT_EQ(Find("Hair")->Layer(), GAMELAYER::Number(GAMELAYER::InvisibleObj));
    EXPECT_FALSE(Find("Rain")->Active());
    // The clip still runs until 3. If it wrote in each frame, the next step would bring back 7.
    hero->SetInteger("actiontype", 20);
    loop.Step(0.1f);
    EXPECT_EQ(hero->Integer("actiontype"), 20);
}

TEST_F(ActingTracks, AnimatorsAndLooksChangeWhileTheirClipsRunEachTime) {
    Begin(
        Track("TL_AnimatorControllorTrack", Clip("TL_AnimatorControllorClip", R"("start": 1, "end": 2)", ""), "Hero") +
            Track("TL_AnimatorIKTrack",
                  Clip("TL_AnimatorIKClip", R"("start": 1, "end": 2)", R"("targetTransform": "Meeting/Lamp")"), "Hero"),
        R"({"name": "Lamp"},)");
    const Ref<Node> hero = Find("Hero");
    // The actor has an animator at its own node and another at its first child. They take turns:
    // the clip from 1 to 2 enables the first and disables the second, and after it the reverse
    // holds.
    const auto own = hero->Get<Animator>(), model = hero->Child(0)->Get<Animator>();
    const auto look = hero->Add<AnimatorIK>();
    // The second round jumps from 2.5 back to 1.5, so the clips must switch again when they are
    // reached anew.
    for (int i = 0; i < 2; ++i) {
        Show(1.5);
        EXPECT_TRUE(own->Enabled());
        EXPECT_FALSE(model->Enabled());
        EXPECT_TRUE(look->IsOpenIK);
        EXPECT_EQ(look->TargetPosition, Find("Lamp"));
        Show(2.5);
        EXPECT_FALSE(own->Enabled());
        EXPECT_TRUE(model->Enabled());
        EXPECT_FALSE(look->IsOpenIK);
    }
}

TEST_F(ActingTracks, ScriptsAreCalledOnceAndMayChangeTheScene) {
    Run(R"(Timeline = {CallChangeScene = function(what) Note("scene", what) end}
           function Cheer(who) Note("cheer", who) end)");
    // This clip finds its function in spite of the spaces around the name.
    Begin(Track("Track",
                Clip("TimelineLuaFuncShot", R"("start": 1, "end": 2)", R"("luaFuncName": " Cheer ", "Param": "Ben")") +
                    "," +
                    Clip("TimelineLuaFuncShot", R"("start": 3, "end": 4)",
                         R"("luaFuncName": " Timeline.CallChangeScene", "Param": "Yard")")) +
              R"({"name": "Gate", "components": [{"ActivationTrack": {}}]},)",
          R"({"name": "Names", "components": [{"TimelineBinding": {
              "SceneObjTracks": ["Gate"], "SceneObjNames": ["Door"]}}]},)");
    // The door stands outside the cut-scene. It has no Animator until the second clip has called
    // its script, which shows when the pair of "Gate" and "Door" takes effect.
    const auto door = engine::NewNode("Door");
    Show(1.5);
    // Going back to 0 and entering the clip again must not call Cheer twice: one call is noted for
    // both visits to 1.5.
    Show(0);
    Show(1.5);
    EXPECT_THAT(Calls(), ElementsAre("cheer Ben"));
    EXPECT_FALSE(door->Get<Animator>());
    Show(3.5);
    EXPECT_THAT(Calls(), ElementsAre("scene Yard"));
    EXPECT_TRUE(door->Get<Animator>());
}

TEST_F(ActingTracks, EachMistakeIsToldOnce) {
    // Seven tracks carry one mistake each, and seven messages are expected. The clips start at 0
    // and last until 9, so one that complained in each frame would give too many lines.
    const std::string hero = R"("obj": "Meeting/Hero", "layerName": "Tail")", span = R"("start": 0, "end": 9)";
    AddStory("Meeting",
             Track("TL_HideObjTrack", Clip("TL_HideObjClip", span, hero)) +
                 Track("TL_AnyLayerControllorTrack", Clip("TL_AnyLayerControllorClip", span, hero)) +
                 Track("TL_AnimatorLayerWeightTrack",
                       Clip("TL_AnimatorLayerWeightClip", span, R"("LayerName": "Tail")"), "Hero") +
                 Track("Track", Clip("TimelineLuaFuncShot", span, R"("luaFuncName": "Nobody.Calls")")) +
                 Track("TimeDilationTrack", Clip("TimeDilationClip", span, "")) +
                 Track("TL_AnimatorIKTrack", Clip("TL_AnimatorIKClip", span, "")) +
                 Track("TL_SkyBoxTrack", Clip("TL_SkyBoxClip", span, "")),
             Actor("Hero", "11"));
    Open("Meeting");
    Watch(0.5);
    EXPECT_THAT(Lines(),
                testing::UnorderedElementsAre(
                    HasSubstr("Meeting(Clone)/Tracks/T: there is no layer \"Tail\""),
                    HasSubstr("Meeting(Clone)/Hero: its controller has no layer Tail"),
                    HasSubstr("Meeting(Clone)/Hero: its controller has no layer Tail"),
                    "error [Error] The scripts have no function Nobody.Calls, which TimelineMgr/Meeting(Clone) calls",
                    "error [Error] The scripts have no function Timeline.TimeScale",
                    HasSubstr("\"bound\" names no node"), HasSubstr("\"bound\" names no node")));
}

TEST_F(ActingTracks, ScriptsHearInEachFrameHowFastTheGameRunsAndHowClearAPictureIs) {
    Run(R"(Timeline = {TimeScale = function(factor) Note("speed", factor) end,
                       ShowTextureByType = function(what) Note("show", what) end,
                       CloseTextureByType = function(what) Note("close", what) end})");
    const std::string picture = R"("Param": "3", "luaFuncName": )";
    // Easing in over one second gives half the weight at 1.5, so the speed is 0.5 * 1 + 0.5 * 0.5
    // = 0.75. From 2 on it is the full 0.5 of the clip.
    Begin(Track("TimeDilationTrack",
                Clip("TimeDilationClip", R"("start": 1, "end": 3, "easeIn": 1)", R"("timeScale": 0.5)")) +
          Track("TL_SpecialTextureTrack",
                Clip("TL_SpecialTextureClip", R"("start": 4, "end": 8)", picture + R"("Timeline.ShowTextureByType")") +
                    "," +
                    Clip("TL_SpecialTextureClip", R"("start": 8, "end": 8.5)",
                         picture + R"("Timeline.CloseTextureByType")") +
                    "," +
                    Clip("TL_SpecialTextureClip", R"("start": 8.5, "end": 9)",
                         picture + R"(" Timeline.CloseTextureByType")")));
    Show(1.5);
    EXPECT_THAT(Calls(), ElementsAre("speed 0.75"));
    Show(2.5);
    EXPECT_THAT(Calls(), ElementsAre("speed 0.5"));
    // 6 is halfway from 4 to 8, so the script hears "3|0.5": the parameter and the progress of the
    // clip. The closing function below gets the bare parameter.
    Show(6);
    EXPECT_THAT(Calls(), ElementsAre("show 3|0.5", "speed 1", "speed 1"));
    Show(8.25);
    EXPECT_THAT(Calls(), ElementsAre("close 3", "speed 1", "speed 1"));
    // This clip takes the name as it stands: with a space in front, no closing call is noted.
    Show(8.75);
    EXPECT_THAT(Calls(), ElementsAre("speed 1", "speed 1"));
    // Closing at half speed must tell the scripts 1 again. The calls of this frame are dropped
    // first, so that the 1 can come from Close() alone.
    Show(2.5);
    Calls();
    Close();
    EXPECT_THAT(Calls(), Contains("speed 1"));
}

TEST_F(ActingTracks, MusicGoesRoundAndHasADirectorOfItsOwn) {
    const std::string music = R"("obj": "Meeting/Music")";
    // "NeedOpen" wakes the inactive node and plays its director; the next clip leaves it out,
    // which stops the director and hides the node again.
    Begin(Track("TL_AudioLoopTrack", Clip("TL_AudioLoopClip", R"("start": 2, "end": 4)", "")) +
              Track("TL_OperationAudioDirectorTrack",
                    Clip("TL_OperationAudioDirectorClip", R"("start": 0, "end": 1)", music + R"(, "NeedOpen": true)") +
                        "," + Clip("TL_OperationAudioDirectorClip", R"("start": 1, "end": 2)", music)),
          R"({"name": "Music", "active": false, "components": [{"Director": {}}]},)");
    const auto director = Find("Music")->Get<engine::Director>();
    Show(0.5);
    EXPECT_TRUE(director->IsPlaying());
    Show(1.5);
    EXPECT_FALSE(director->GetNode().Active());
    EXPECT_FALSE(director->IsPlaying());
    Show(3.99);
    loop.Step(0.1f);
    EXPECT_EQ(Time(), 1);
}

TEST_F(ActingTracks, TheSkyChangesWithItsClipsAndCoversTheScene) {
    const auto stack = CameraStackManager::RuntimeInitializeModule();
    const std::string file = "Material/SkyBox/Dusk.mat";
    // The clip says just "Dusk", which is looked up under this longer path, so the asset must be
    // there before the scene opens.
    bundles->assets[file] = std::make_shared<engine::Material>();
    bundles->assets[file]->SetAssetName(file);
    Begin(Track("TL_SkyBoxTrack",
                Clip("TL_SkyBoxClip", R"("start": 0, "end": 2, "easeOut": 1)",
                     R"("matName": "Dusk", "Exposure": 2, "color": [1, 0.5, 0, 1])") +
                    "," + Clip("TL_SkyBoxClip", R"("start": 3, "end": 4)", R"("matName": "Dusk")"),
                "Sky"),
          R"({"name": "Sky", "components": [{"MeshRenderer": {"enabled": false}}]},)");
    const auto sky = Find("Sky")->Get<engine::MeshRenderer>();
    Show(0.5);
    const auto dusk = sky->SharedMaterial();
    ASSERT_TRUE(dusk);
    EXPECT_TRUE(sky->Enabled());
    EXPECT_NE(dusk, bundles->assets[file]);
    Show(1.5);
    // At 1.5 the clip has half faded out, so all is halved: the colour (1, 0.5, 0, 1), the
    // exposure 2 and the cover of 1.
    EXPECT_EQ(sky->Block().GetColor("_Tint"), (engine::Color{0.5f, 0.25f, 0, 0.5f}));
    EXPECT_EQ(sky->Block().GetFloat("_Exposure"), 1);
    EXPECT_EQ(stack->OverlaySkyboxAlpha, 0.5f);
    Show(3.5);
    // The second clip names the same material, so the mesh keeps the one it wears and the asset is
    // held once, not twice.
    EXPECT_EQ(sky->SharedMaterial(), dusk);
    EXPECT_EQ(bundles->held[file], 1);
    Close();
    EXPECT_EQ(stack->OverlaySkyboxAlpha, 0);
    Step();
    EXPECT_EQ(Held(), 0);
}

}  // namespace
