/*
 * Checks what accompanies a strike: calls to the scripts at set moments, effects, lightning, slow
 * motion, shakes and cameras. Each test writes rows for effects, attacks or cameras, lets fighter
 * 1 act, and then looks at the world in steps of time. Several also check what is left afterwards,
 * since effects and curves hold loaded assets that must be given back or kept.
 */
#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "client/core/CurveSriptable.h"
#include "client/fight/FightEffect.h"
#include "client/render/EffectManager.h"
#include "engine/cinema/CameraList.h"
#include "engine/object/World.h"
#include "engine/render/ParticleSystem.h"
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Shows : public FightStage {
protected:
    ~Shows() override { Table::FightCameraEx.Parse(""); }
    /// The spark that shows.
    static engine::Ref<engine::Node> Spark() {
        // The first one found is taken, so a test may have only one spark alive when it asks for
        // its place.
        const auto sparks = engine::World::Current().FindAll<engine::ParticleSystem>();
        return sparks.empty() ? nullptr : &sparks[0]->GetNode();
    }
};

TEST_F(Shows, TellTheScriptsAtTheirMoment) {
    // The three numbers do not run on one clock: the 0.4 of HandBookNode is told within 0.34
    // seconds, the 0.1 of SoundHitStr only after that.
    Attack({{"DrawTime", "Skill01;0.65"}, {"HandBookNode", "Skill01;0.4"}, {"SoundHitStr", "Skill01;0.1"}});
    Strike();
    Pass(0.34f);
    EXPECT_THAT(Calls(), ElementsAre("PlayArchiveCut"));
    Pass(0.12f);
    EXPECT_THAT(Calls(), ElementsAre("OnHitSound 1"));
    Pass(0.2f);
    EXPECT_THAT(Calls(), ElementsAre("FightCellOnHit 1 40 30 0.1 0 0", "PlayCardShowCut"));
}

TEST_F(Shows, EffectsThatWaitPlayAndLinger) {
    AddTemplate("Effect_/Skill/Spark.prefab", R"({"name": "Spark", "components": [{"ParticleSystem": {}}]})");
    // The effect waits until 0.2, plays until 0.4 and lingers until 0.6. The checks at 0.3, 0.5
    // and 0.9 seconds fall into playing, lingering and being gone.
    Effect(7, {{"Delay", "0.2"},
               {"Duration", "0.2"},
               {"DelayDestroy", "0.2"},
               {"Follow", "1"},
               {"Mount", "2"},
               {"PostionX", "1"}});
    // The number is given out at once, before there is a spark, and leads to nothing once the
    // effect has ended.
    const int id = ActionOf(1).effects.PlayEffect(7, -1);
    EXPECT_FALSE(Spark());
    Pass(0.3f);
    EXPECT_EQ(Spark()->LocalPosition().x, 1);
    // With Follow the effect hangs below the fighter's own node, so its offset of 1 stays a local
    // position.
    EXPECT_EQ(Spark()->Parent()->Name(), "root");
    Pass(0.2f);
    EXPECT_TRUE(Spark());
    Pass(0.4f);
    EXPECT_FALSE(Spark());
    EXPECT_FALSE(ActionOf(1).effects.GetEffect(id));

    // In the world, what is meant for who looks to the left is mirrored.
    Effect(7, {{"Duration", "-1"}, {"Mount", "2"}, {"PostionX", "1"}});
    Game::Instance->EffectRoot = engine::NewNode("Effects");
    // Fighter 1 stands at 30 and looks to the right, so the offset of 1 is turned into 29. Fighter
    // 2 at 40 looks to the left and gets 41.
    for (const auto& [fighter, x] : std::map<std::uint64_t, float>{{1, 29}, {2, 41}}) {
        ActionOf(fighter).effects.PlayEffect(7, -1);
        EXPECT_NEAR(Spark()->Position().x, x, 0.001f);
        // A Duration of -1 has no end of its own, so the effect has to be removed before the next
        // fighter's is looked for.
        ActionOf(fighter).effects.RemoveAll();
        Pass(0.02f);
        EXPECT_FALSE(Spark());
    }

    // Removed while it loads.
    const int before = Held();
    // From here on a bundle is delivered only when the test calls Arrive, which leaves room to
    // remove the effect in between.
    bundles->isSlow = true;
    ActionOf(1).effects.PlayEffect(7, -1);
    ActionOf(1).effects.RemoveAll();
    bundles->Arrive("Effect_/Skill/Spark.prefab");
    EXPECT_FALSE(Spark());
    // The late arrival must make no spark, and must also give back its hold on the bundle, or the
    // bundle would stay loaded.
    EXPECT_EQ(Held(), before);
    // For a name that ends in _multi the index is added to its number, 1 + 2 = 3. Other names
    // ignore the index.
    EXPECT_EQ(EffectPathOf("Hit1_multi", 2), "Effect_/Skill/Hit3_multi.prefab");
    EXPECT_EQ(EffectPathOf("Hit", 2), "Effect_/Skill/Hit.prefab");
}

TEST_F(Shows, LightningIsTheScriptsBusiness) {
    AddTemplate("Effect_/Skill/Spark.prefab", R"({"name": "Spark", "components": [{"ParticleSystem": {}}]})");
    Effect(7, {{"isOpenLightningChain", "1"}, {"LightningChainGap", "0.5"}});
    Attack({{"EffStr", "Skill01;7"}});
    Strike();
    Pass(0.4f);
    // The scripts get the gap and the number of the row and draw the chain themselves, so no spark
    // is made.
    EXPECT_THAT(Calls(), ElementsAre("PlayChainLightningEffect 0.5 7"));
    EXPECT_FALSE(Spark());
    // An effect that they ask for is told before they get its number.
    Effect(7, {{"isOpenLightningChain", "1"}, {"Follow", "1"}, {"Mount", "2"}, {"Duration", "-1"}});
    Run("Note('made', FightFunction.CreateFightEffect(2, 7), FightFunction.CreateFightEffect(9, 7))");
    const auto calls = Calls();
    ASSERT_EQ(calls.size(), 2u);
    EXPECT_TRUE(calls[0].starts_with("EffectBindCallBack 2 "));
    // 21 is the length of "EffectBindCallBack 2 ". What follows it must be the same as what the
    // script noted as its results.
    EXPECT_EQ("made " + calls[0].substr(21), calls[1]);
}

TEST_F(Shows, SlowMotionAndShakes) {
    engine::RegisterCinemaTypes(engine::Types::All());
    const auto cameras = engine::NewNode("Cameras")->Add<CameraManager>();
    const auto camera = engine::NewNode("Camera");
    cameras->AddCamera("Fight", camera->Add<engine::Camera>(), true);
    const auto shake = camera->Add<CameraShake>();
    Attack({{"SlowSpeed", "Skill01;0;1;0.5"}, {"Shock", "Skill01;|||0;1;3;2;0;0;"}});
    // The setting governs the shake alone; the slow motion comes in both rounds.
    for (const bool isEnabled : {false, true}) {
        GameSetting::Instance->CameraShakeEnable = isEnabled;
        Strike();
        Pass(0.4f);
        EXPECT_EQ(shake->IsShaking(), isEnabled);
        EXPECT_EQ(engine::Time().scale, 0.5f);
        Pass(0.9f);
        // The slow motion begins when the run of 0.3 seconds is over and lasts one real second: it
        // still holds at 1.3 and has ended at 1.4. Counted in slowed time it would last two.
        EXPECT_EQ(engine::Time().scale, 0.5f);
        Pass(0.1f);
        EXPECT_EQ(engine::Time().scale, 1);
        // Lets the strike end before the next round begins.
        Pass(2);
    }
}

TEST_F(Shows, CurvesOfShakesStayLoadedForTheNextStrikes) {
    bundles->assets["CurveScripable/Shake.asset"] = std::make_shared<CurveSriptable>();
    // The first attack loads the curve and the second has no shake at all. The count is 1 after
    // both, so the curve is neither let go nor held twice.
    for (const char* shake : {"Skill01;0;1;3;2;0;0;Shake.asset", ""}) {
        Attack({{"Shock", shake}});
        Strike();
        Pass(2);
        EXPECT_EQ(bundles->held["CurveScripable/Shake.asset"], 1) << shake;
    }
}

TEST_F(Shows, CamerasLookAtTheFighters) {
    const auto cameras = AddCameras();
    AddTemplate(
        "Camera/Prefab/Skill.prefab",
        R"({"name": "Skill", "components": [{"CameraList": {"entries": [{"camera": "Skill/Near"}, {"camera": "Skill/Far"}]}}],
        "children": [{"name": "Near", "components": [{"VirtualCamera": {}}]}, {"name": "Near_Symmetry", "components": [{"VirtualCamera": {}}]},
                     {"name": "Far", "components": [{"VirtualCamera": {"fieldOfView": 70}}]}]})");
    // Behind the name Far stand six whole numbers that bind this camera. Near has no entry and
    // takes what is usual.
    Table::FightCameraEx.Parse(
        Row(3, "Name Delay BindParam Setting LeftAttack IsMoreScreen",
            {{"Name", "Skill"}, {"BindParam", "Far;2;2;0;3;1;0"}, {"Setting", "0;0"}, {"LeftAttack", "1"}}));
    Attack({{"CamStr", "Skill01;3"}});
    for (const char* isLeft : {"false", "true"}) {
        // A place of -9999 is no error here, because there is a target.
        Run(std::string("FightFunction.PlayAction(1, '2', 'Anna01', -9999, -9999, -90, 0, 0, '', ") + isLeft +
            ", false, '1;40', false, false, false, '')");
        Pass(0.8f);
        const auto& entries = cameras->GetCurVirCam()->Get<engine::CameraList>()->entries;
        // The prefab is made for an attack from the left. From the other side the twin with
        // _Symmetry takes the place of Near in the list.
        EXPECT_EQ(entries[0].camera->GetNode().Name(), isLeft == std::string("true") ? "Near" : "Near_Symmetry");
        EXPECT_EQ(entries[0].camera->lookAt->Name(), "root");
        EXPECT_EQ(entries[0].camera->follow, entries[0].camera->lookAt);
        EXPECT_EQ(entries[1].camera->lookAt, objects.GetObj(2)->ObjTransform());
        EXPECT_EQ(entries[1].camera->follow->Position(), glm::vec3(36, 0, 30.5f));
        // The 40 of "1;40" in the request replaces the 70 of the prefab.
        EXPECT_EQ(entries[1].camera->fieldOfView, 40);
        Run("FightFunction.ClearAllSkillEffect(1)");
        Pass(0.5f);
    }
    Table::FightCameraEx.Parse(
        Row(3, "Name Delay BindParam Setting LeftAttack IsMoreScreen", {{"Name", "Skill"}, {"BindParam", "Far;2;2"}}));
    // Drops the lines of the rounds above, so that the complaint can only come from the new row
    // with its two numbers.
    Lines();
    Strike();
    Pass(0.8f);
    EXPECT_THAT(Lines(), testing::Contains(
                             testing::HasSubstr("FightCameraEx[3] BindParam: six whole numbers belong behind Far")));
}

}  // namespace
