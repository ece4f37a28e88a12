/*
 * Checks how an attack ends: by itself, by skipping with ClearAllSkillEffect, by the removal of a
 * fighter, or in the middle of a script call. An action borrows the fighter's place, the sky, the
 * ambient light and the time scale, and the tests see that each comes back exactly once and never
 * overwrites what was set later. They also pin down when HitOver and OnCastOver are told, because
 * the scripts go on with the fight from there.
 */
#include "client/scenes/SceneLoader.h"
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Ends : public FightStage {
protected:
    // Fighter 1 attacks and 3 assists, both against 2. The assistant has to be placed before this
    // runs, as the fixture only places 1 and 2.
    static constexpr const char* Group =
        "FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', false, false, "
        "false, '|', '-1')";
};

TEST_F(Ends, BySkippingLeaveNoTrace) {
    const auto sky = std::make_shared<engine::Material>(nullptr);
    engine::RenderSettings& settings = pipeline.settings;
    settings.skybox = sky;
    settings.ambientLight = {0.5f, 0.5f, 0.5f, 1};
    Attack({{"ShieldPlayer", "Skill01;0;3"},
            {"SkyAndAmbientLight", "Skill01;Night;0,0,255"},
            {"SlowSpeed", "Skill01;0;9;0.5"}});
    Strike();
    // Half a second in, the attacker is close to its target and all that it borrowed is in use:
    // blue is 255 / 255 = 1 and time runs at half speed.
    Pass(0.5f);
    EXPECT_EQ(settings.ambientLight.b, 1);
    EXPECT_EQ(engine::Time().scale, 0.5f);
    EXPECT_GT(PlaceOf(1).x, 37);
    Calls();

    Run("FightFunction.ClearAllSkillEffect(1)");
    EXPECT_EQ(settings.ambientLight.b, 0.5f);
    EXPECT_EQ(settings.skybox, sky);
    EXPECT_EQ(engine::Time().scale, 1);
    EXPECT_EQ(PlaceOf(1), glm::vec3(30, 0, 30));
    // A skipped action falls silent: neither HitOver nor OnCastOver may follow later.
    Pass(2);
    EXPECT_EQ(StateOf(1), "Idleattack");
    EXPECT_THAT(Calls(), IsEmpty());

    // The next one plays as if nothing had happened, also when it skips an object that rests.
    Attack({});
    // The scripts move the resting fighter by 1. The next action must take 31 as home and not the
    // 30 that it remembers from the skipped one, whether or not it is itself played as skipped.
    objects.GetObj(1)->SetPosition({31, 0, 30});
    for (const char* skipped : {"false", "true"}) {
        Strike(skipped);
        Pass(2);
        EXPECT_THAT(Calls(), ElementsAre("FightCellOnHit 1 40 30 0.1 0 0", "HitOver 1", "OnCastOver 1"));
        EXPECT_EQ(PlaceOf(1), glm::vec3(31, 0, 30));
    }
}

TEST_F(Ends, BySkippingBringHomeWhoHasNotRunUp) {
    // It begins in place, and a state takes it in front of the target.
    ChangeFighters(R"("Run": {"clip": "Rest",)",
                   R"("Run": {"clip": "Rest", "behaviours": [{"AnimatorTargetBack": {}}],)");
    Attack({{"IsReady", "0"},
            {"ActStr", "skillid;1;inplace;1;exit;1:exit;1:skillid;-1"},
            {"SecondStartDis", "3"},
            {"ProcessMoveData", "0.1;0.1;0;0"}});
    Strike();
    Pass(0.2f);
    // This is the target's 40 less the SecondStartDis of 3. The fighter got there without a
    // run-up, yet skipping must still know that home is 30.
    EXPECT_EQ(PlaceOf(1).x, 37);
    Run("FightFunction.ClearAllSkillEffect(1)");
    EXPECT_EQ(PlaceOf(1).x, 30);
}

TEST_F(Ends, ComeOnceAfterAllThatTheyWaitFor) {
    ChangeFighters(R"("OnAttackStartPoint", "")", R"("OnCastBulletEvent")");
    engine::NewNode("Tracks")->Add<TrackManager>();
    const auto cameras = AddCameras();
    Bullet(5, {{"Speed", "0.5"}});
    // The end has three things to wait for: a slow bullet, the other players who are hidden, and
    // the camera. The hit is in by 2.6 s, the others show again by 4.1 s, but OnCastOver comes
    // only after the camera has gone back to the default one.
    Attack({{"BulletStr", "Skill01;5"}, {"ShieldPlayer", "Skill01;0;3"}});
    Step();
    Strike();
    Pass(1);
    // This camera is still the current one when everything else is over, so it alone holds back
    // OnCastOver.
    cameras->Play("Close", 0, "0;0", false, VirCamType::ONE);
    EXPECT_THAT(Calls(), ElementsAre("OnHideOtherPlayer"));
    Pass(1.6f);
    EXPECT_THAT(Calls(), ElementsAre("FightOnhit 1 2 0 0.1 -1", "HitOver 1"));
    Pass(1.5f);
    EXPECT_THAT(Calls(), ElementsAre("OnShowOtherPlayer"));
    cameras->PlayeDefaultVirtualCam();
    Pass(0.1f);
    EXPECT_THAT(Calls(), ElementsAre("OnCastOver 1"));
    Pass(2);
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Ends, AreToldByTheLastOfThoseWhoTakePart) {
    Place(3, 30, 32);
    Calls();
    Run(Group);
    Pass(2);
    const auto calls = Calls();
    // Two fighters act, but the scripts may hear of one end only.
    EXPECT_EQ(std::ranges::count_if(calls, [](const auto& call) { return call.starts_with("OnCastOver"); }), 1);

    // Only the attacker waits for reactions, also when the assistant ends last.
    ChangeFighters(R"("clip": "Flinch")", R"("clip": "Flinch", "speed": 0.1)");
    // ChangeFighters makes only 1 and 2 anew, so fighter 3 has to be replaced here to get the new
    // controller.
    objects.RemoveObj(3);
    Place(3, 30, 32);
    Calls();
    // Differs from Group in the last flag before '|', which is true here and makes the end wait
    // for the reaction. At a speed of 0.1 the flinch of 0.3 s takes 3 s: it is still running after
    // 2 s and over after 5 s.
    Run("FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', false, false, "
        "true, '|', '-1')");
    Pass(2);
    EXPECT_THAT(Calls(), testing::Not(testing::Contains("OnCastOver 1")));
    Pass(3);
    EXPECT_THAT(Calls(), ElementsAre("OnHitObjAnimOver 2", "OnCastOver 1"));

    // An assistant who goes leaves it to the others.
    Attack({{"AssistOffset", "0:2"}});
    Run(Group);
    Pass(0.5f);
    // The assistant vanishes in the middle of the action, so its own end will never come. The
    // attacker must not wait for it.
    objects.RemoveObj(3);
    Pass(2);
    EXPECT_EQ(Calls().back(), "OnCastOver 1");
}

TEST_F(Ends, OfOverlappingActionsShowTheScenesOwnSky) {
    const auto sky = std::make_shared<engine::Material>(nullptr), night = std::make_shared<engine::Material>(nullptr);
    engine::RenderSettings& settings = pipeline.settings;
    settings.skybox = sky;
    bundles->assets["Material/SkyBox/Night.mat"] = night;
    Place(3, 30, 32);
    Attack({{"SkyAndAmbientLight", "Skill01;Night;0,0,255"}});
    Strike();
    Pass(0.5f);
    EXPECT_EQ(settings.skybox, night);
    // Fighter 3 starts while Night already shows. If it took that for the scene's sky, Night would
    // stay after both have ended.
    Run("FightFunction.PlayAction(3, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false, false, '')");
    Pass(3);
    EXPECT_EQ(settings.skybox, sky);

    // A sky that is late does not come any more.
    bundles->isSlow = true;
    Strike();
    Pass(0.5f);
    // The owner goes while its sky is still loading. When the sky arrives it must find nobody to
    // show it for.
    objects.RemoveObj(1);
    bundles->ArriveAll();
    EXPECT_EQ(settings.skybox, sky);
    EXPECT_NE(settings.ambientLight.b, 1);

    // Nor does that of a scene that has given way.
    bundles->isSlow = false;
    Place(1, 30, 30);
    Strike();
    Pass(0.5f);
    EXPECT_EQ(settings.skybox, night);
    SceneLoader::onSceneGivesWay();
    EXPECT_EQ(settings.skybox, sky);
    // The next scene sets its own sky while the old action is still running. The end of that
    // action must not put back the sky of the scene before, nor its light.
    const auto next = settings.skybox = std::make_shared<engine::Material>(nullptr);
    Pass(3);
    EXPECT_EQ(settings.skybox, next);
    EXPECT_NE(settings.ambientLight.b, 1);
}

TEST_F(Ends, ElsewhereAreWhereTheNextActionBegins) {
    // It stays at the target, where it rests before its bullet has arrived.
    ChangeFighters(R"({"AnimatorMoveBack": {}}],
                            "next": [{"to": "Back"}])",
                   R"({"AnimatorCastOver": {}}],
                            "next": [{"to": "Idleattack"}])");
    engine::NewNode("Tracks")->Add<TrackManager>();
    Bullet(5, {{"Speed", "1"}});
    for (const char* bullets : {"", "Skill01;5"}) {
        Attack({{"ActStr", "skillid;1:exit;1:skillid;-1"}, {"BulletStr", bullets}});
        // The round before left the fighter at the target, so it is brought back to have a way to
        // run.
        objects.GetObj(1)->SetPosition({30, 0, 30});
        Strike();
        Pass(0.5f);
        // These fighters have no event that casts bullets, so the test lets the bullet go by hand,
        // in the round that has one.
        if (*bullets) ActionOf(1).bullets.PlayBullet(5);
        Pass(3);
        EXPECT_EQ(Calls().back(), "OnCastOver 1");
        // The target's 40 less the Dis of 2. As no state leads back, this is the new home, and
        // skipping after the end must not return the fighter to 30.
        EXPECT_NEAR(PlaceOf(1).x, 38, 0.2f);
        const glm::vec3 place = PlaceOf(1);
        Run("FightFunction.ClearAllSkillEffect(1)");
        EXPECT_EQ(PlaceOf(1), place) << bullets;
    }
}

TEST_F(Ends, AreFinalForThePlaceAndForTime) {
    Place(3, 30, 32);
    Attack({{"SlowSpeed", "Skill01;0;9;0.5"}});
    Run(Group);
    Pass(3);
    // The scripts take both elsewhere.
    for (const std::uint64_t id : {1, 3}) {
        // The actions of both fighters are over, so skipping now must not bring back a place from
        // before.
        objects.GetObj(id)->SetPosition({20, 0, 20});
        Run("FightFunction.ClearAllSkillEffect(" + std::to_string(id) + ")");
        EXPECT_EQ(PlaceOf(id), glm::vec3(20, 0, 20));
    }
    Strike();
    Pass(2);
    EXPECT_EQ(Calls().back(), "OnCastOver 1");
    // The slow time outlasts the action, as OnCastOver has come already. It ends when the objects
    // go.
    EXPECT_EQ(engine::Time().scale, 0.5f);
    objects.RemovefAllObj();
    EXPECT_EQ(engine::Time().scale, 1);
}

TEST_F(Ends, MayComeWhenTheWayHomeBegins) {
    // The scripts strike again at once: from home, not from somewhere on the way.
    Run(R"(strikes = 0
           function Answers.OnCastOver()
               strikes = strikes + 1
               if strikes < 20 then Strike() end
           end
           function Strike()
               FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', true, false, false, '')
           end)");
    // OnCastOver starts the next strike from within the call, 19 times after this first one, so it
    // is told 20 times. If a strike took its starting point from somewhere on the way, home would
    // drift, and the last check asks for exactly 30.
    Run("Strike()");
    Pass(30);
    const auto calls = Calls();
    EXPECT_EQ(std::ranges::count(calls, "OnCastOver 1"), 20);
    EXPECT_EQ(PlaceOf(1), glm::vec3(30, 0, 30));
}

TEST_F(Ends, WhateverTheScriptsDoInACall) {
    ChangeFighters(R"([0.2, "OnAttackStartPoint", ""])",
                   R"([0.1, "OnCastBulletEvent"], [0.2, "OnAttackStartPoint", ""], [0.25, "OnCurePoint"])");
    engine::NewNode("Tracks")->Add<TrackManager>();
    AddTemplate("Effect_/Skill/Spark.prefab", R"({"name": "Spark"})");
    Effect(7, {{"isOpenLightningChain", "1"}});
    Bullet(5, {{"EndEffect", "7"}});
    // The cells and the three events are chosen so that a single strike brings about each call
    // listed below. Otherwise "acts" would be missing for some of them.
    Attack({{"EffStr", "Skill01;7"},
            {"BulletStr", "Skill01;5"},
            {"ShieldPlayer", "Skill01;0.05;0.1"},
            {"DrawTime", "Skill01;0.4"},
            {"SoundHitStr", "Skill01;0.1"}});
    Run("function Strike() FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, "
        "false, true, '') end");
    for (const std::string call :
         {"PlayChainLightningEffect", "OnHideOtherPlayer", "OnShowOtherPlayer", "FightOnhit", "FightCellOnHit",
          "OnCurePoint", "OnHitSound", "PlayCardShowCut", "HitOver", "OnHitObjAnimOver", "OnCastOver"})
        for (const std::string act : {"CharacterFunction.DeleteObj(1, 0, 0)", "CharacterFunction.DeleteObj(2, 0, 0)",
                                      "FightFunction.ClearAllSkillEffect(1)", "Strike()"}) {
            // The replacement puts the former answer back before it acts, so it acts only once.
            // Without this, a Strike() inside OnCastOver would start strikes without end. For that
            // one call the usual answer is left out.
            Run("local before = Answers." + call + " function Answers." + call + "() Answers." + call +
                " = before Note 'acts' " + act + " end");
            Run("Strike()");
            Pass(3);
            EXPECT_THAT(Calls(), testing::Contains("acts")) << call;
            for (const std::string& line : Lines()) EXPECT_FALSE(line.starts_with("ex")) << call << " " << act << line;
            // An act may have deleted a fighter or left one away from home, so both are placed
            // anew. A plain strike must then run to its end, which shows that the act left nothing
            // behind that blocks the next action.
            for (const std::uint64_t id : {1, 2}) {
                objects.RemoveObj(id);
                Place(id, id == 1 ? 30 : 40, 30);
            }
            Calls();
            Run("Strike()");
            Pass(3);
            EXPECT_EQ(Calls().back(), "OnCastOver 1") << call << " " << act;
        }
}

}  // namespace
