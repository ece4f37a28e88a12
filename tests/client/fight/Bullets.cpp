/*
 * Checks how bullets fly, fan out, hit and hold up the end of an action. Each test writes one
 * bullet row and an attack that names it, shoots through the script function PlayAction, lets time
 * pass and compares the calls that the scripts noted. Reading the calls also clears them, so each
 * check covers only the time since the last one.
 */
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Bullets : public FightStage {
protected:
    Bullets() {
        // The strike now casts bullets at 0.2 s instead of hitting by itself, so every hit noted
        // here comes from a bullet.
        ChangeFighters(R"("OnAttackStartPoint", "")", R"("OnCastBulletEvent")");
        engine::NewNode("Tracks")->Add<TrackManager>();
        AddTemplate("Effect_/Skill/Ball.prefab", R"({"name": "Ball"})");
    }

    void Fire(const Cells& cells) {
        Bullet(5, cells);
        Attack({{"BulletStr", "Skill01;5"}});
    }
    static void Shoot(Bullets& stage, const std::string& targets, const std::string& multi) {
        stage.Run("FightFunction.PlayAction(1, '" + targets + "', 'Anna01', -9999, -9999, 0, 0, 0, '" + multi +
                  "', true, false, '', false, false, false, '')");
    }
};

TEST_F(Bullets, FlyInWavesToEachTarget) {
    Place(3, 50, 30);
    Calls();
    // Two times two bullets make four hits for each target, with the third values 0, 1, 2 and 2.
    // Target 3 stands 20 away instead of 10, and HitOver waits for its last hit.
    Fire({{"Num", "2"}, {"NumTime", "0.5"}, {"Count", "2"}});
    Shoot(*this, "2;3", "");
    Pass(1.2f);
    EXPECT_THAT(Calls(), ElementsAre("FightOnhit 1 2 0 0.1 -1", "FightOnhit 1 2 1  -1"));
    // The second target is further away, and the way takes longer.
    Pass(3);
    EXPECT_THAT(Calls(), ElementsAre("FightOnhit 1 2 2  -1", "FightOnhit 1 2 2  -1", "FightOnhit 1 3 0 0.1 -1",
                                     "FightOnhit 1 3 1  -1", "FightOnhit 1 3 2  -1", "FightOnhit 1 3 2  -1",
                                     "HitOver 1", "OnCastOver 1"));
}

TEST_F(Bullets, ThatCannotFlyEndAtOnce) {
    // None of these rows yields a hit, yet the action must still report both ends, or a fight
    // would wait for ever.
    for (const Cells& cells : {Cells{{"BulletName", "NONE"}}, Cells{{"BulletName", "Lost.txt"}}, Cells{{"Speed", "0"}},
                               Cells{{"Count", "0"}}}) {
        Fire(cells);
        Shoot(*this, "2", "");
        Pass(2);
        EXPECT_THAT(Calls(), ElementsAre("HitOver 1", "OnCastOver 1")) << cells.begin()->first;
    }
}

TEST_F(Bullets, FanOut) {
    // An odd count has a middle: 60 / (3 - 1) = 30, so the angles are 10, 10 - 30 and 10 + 30, and
    // then begin again.
    FightBulletRecord row{.StartAngle = 10, .AllAngle = 60, .AngleCount = 3};
    const auto angles = [&row] {
        std::vector<float> all;
        for (int i = 0; i < 5; ++i) all.push_back(FanAngle(row, i));
        return all;
    };
    EXPECT_THAT(angles(), ElementsAre(10, -20, 40, 10, -20));
    row = {.StartAngle = 0, .AllAngle = 40, .AngleCount = 2};
    EXPECT_THAT(angles(), ElementsAre(-20, 20, -20, 20, -20));
    // An even count has no middle: 40 / 4 = 10 gives 10 to each side, then 20.
    row.AngleCount = 4;
    EXPECT_THAT(angles(), ElementsAre(-10, 10, -20, 20, -10));
    row.AngleCount = 0;
    EXPECT_THAT(angles(), ElementsAre(0, 0, 0, 0, 0));
}

TEST_F(Bullets, ThatTheEndForestallsNeverFly) {
    Fire({{"Delay", "1"}});
    Attack({{"BulletStr", "Skill01;5"}, {"ShieldPlayer", "Skill01;0;2"}});
    for (const bool isRemoved : {false, true}) {
        Shoot(*this, "2", "");
        Pass(2.2f);
        EXPECT_EQ(Calls().back(), "HitOver 1");
        // The shield falls before it flies.
        ActionOf(1).bullets.PlayBullet(5);
        Pass(0.3f);
        EXPECT_EQ(Calls().back(), "OnCastOver 1");
        // Only the last round removes the fighter, since the next would need it.
        if (isRemoved) objects.RemoveObj(1);
        Pass(2);
        EXPECT_THAT(Calls(), IsEmpty());
    }
}

TEST_F(Bullets, OfASkippedActionDoNotHit) {
    Fire({{"Delay", "0.5"}});
    Shoot(*this, "2", "");
    // The bullet has not flown yet because of its delay, so skipping must cancel it: no hit, no
    // calls and no Ball left in the world.
    Pass(0.7f);
    Run("FightFunction.ClearAllSkillEffect(1)");
    Pass(2);
    EXPECT_THAT(Calls(), IsEmpty());
    EXPECT_FALSE(engine::World::Current().Find("Ball(Clone)"));
}

}  // namespace
