/*
 * Checks the curves and the flights along them. A route turns a share between 0 and 1 into a
 * point, and TrackManager moves a child named Cube along a line, a spiral or a loaded curve as
 * game time passes. The loop is stepped by hand, so the expected places follow from speed times
 * elapsed time. A flight that arrives calls its listener and loses its cube, while one that is
 * stopped or destroyed does not call it.
 */
#include <gmock/gmock.h>

#include "client/tracks/TrackManager.h"
#include "engine/object/World.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;
using testing::ElementsAre;

namespace {

TEST(Routes, GiveEachCurveAnEqualShare) {
    std::vector<glm::vec3> points;
    // Seven points make two cubic curves that share the point 3. The second is three times as long
    // but gets the same half of the share: 0.75 is the middle between 3 and 12, which is 7.5.
    // Shares outside 0 to 1 end at the nearer end.
    for (const float x : {0, 1, 2, 3, 6, 9, 12}) points.emplace_back(x, 0, 0);
    const BezierData route(points);
    for (const auto& [share, x] :
         std::map<float, float>{{-1, 0}, {0, 0}, {0.25f, 1.5f}, {0.5f, 3}, {0.75f, 7.5f}, {1, 12}, {2, 12}})
        EXPECT_FLOAT_EQ(route.GetRealPoint(share).x, x) << share;
    EXPECT_EQ(BezierData({}).GetRealPoint(0.5f), glm::vec3(0));
    // Six points do not fill two curves, which need 3n + 1, so building the route throws.
    points.pop_back();
    EXPECT_ANY_THROW(BezierData{points});
    // With control points one unit apart the derivative is 3 at any share.
    EXPECT_FLOAT_EQ(Bezier::GetFirstDerivative({0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, 0.3f).x, 3);

    const BezierDataSave save{"Arc", {{0, 0.5f, 1}}};
    EXPECT_EQ(save.Write(), "{\"name\":\"Arc\",\"realPoints\":[{\"x\":0.0,\"y\":0.5,\"z\":1.0}]}\n");
    EXPECT_EQ(BezierDataSave::Read(save.Write(), "").realPoints, save.realPoints);
    EXPECT_TRUE(BezierDataSave::Read("{}", "").realPoints.empty());
}

class Flights : public testing::Test {
protected:
    Flights() {
        engine::SetLogToConsole(false);
        // Coordinates that are left out count as zero. The curve runs along its z from 0 to 1 and
        // bulges along its x.
        bundles->AddText("Table/BezierData/Arc.txt",
                         R"({"realPoints": [{"x": 0}, {"x": 1, "z": 0.3}, {"x": 1, "z": 0.7}, {"z": 1}]})");
        bundles->AddText("Table/BezierData/Bad.txt", R"({"realPoints": [{"x": 0}]})");
        loop.Step(0);
    }
    // Only to be called while a flight is under way, since the cube is gone after landing.
    glm::vec3 Shown() { return tracks->GetNode().FindChild("Cube")->Position(); }

    engine::Loop loop;
    LogCapture log;
    engine::Ref<TestBundles> bundles = engine::NewNode("Bundles")->Add<TestBundles>();
    engine::Ref<TrackManager> tracks = engine::NewNode("Game")->Add<TrackManager>();
    // Ten units at speed 2, which is two whole ways in a second, take half a second.
    TrackBaseParameter toTheRight{.mTargetV3 = {11, 0, 0}, .mOriginV3 = {1, 0, 0}, .mSpeed = 2};
    int landed = 0;
    TrackManager::CallBack land = [this] { ++landed; };
};

TEST_F(Flights, LandInGameTimeAtAnyFrameRate) {
    for (const float frame : {0.01f, 0.05f}) {
        landed = 0;
        const auto flight = tracks->PlayLine(toTheRight, land);
        // Stops at 0.24 or 0.25 seconds, depending on the frame, so the cube is near 1 + 10 * 0.5
        // = 6.
        for (float time = 0; time < 0.24f; time += frame) loop.Step(frame);
        EXPECT_NEAR(Shown().x, 6, 0.5f);
        // Flights use game time, so twenty frames at scale 0 must not move the cube.
        engine::Time().scale = 0;
        for (int i = 0; i < 20; ++i) loop.Step(frame);
        EXPECT_NEAR(Shown().x, 6, 0.5f);
        engine::Time().scale = 1;
        // This adds up to about 0.45 seconds, just short of the landing at 0.5; the next loop
        // passes it.
        for (float time = 0; time < 0.2f; time += frame) loop.Step(frame);
        EXPECT_EQ(landed, 0);
        for (float time = 0; time < 0.16f; time += frame) loop.Step(frame);
        EXPECT_EQ(landed, 1);
        EXPECT_FALSE(flight.IsFlying());
        EXPECT_FALSE(tracks->GetNode().FindChild("Cube"));
    }
    // The second one flew where the first had.
    EXPECT_EQ(tracks->GetNode().ChildCount(), 1);
}

TEST_F(Flights, EndAlsoWhenTheirListenerFails) {
    tracks->PlayLine(toTheRight, [] { throw std::runtime_error("gone"); });
    // 0.6 seconds, enough to land. The exception must not keep the cube from being removed.
    for (int i = 0; i < 30; ++i) loop.Step(0.02f);
    EXPECT_FALSE(tracks->GetNode().FindChild("Cube"));
}

TEST_F(Flights, CircleAndBendAboutTheLine) {
    tracks->PlayRotate(toTheRight, 2, 0.8f, 90, land);
    loop.Step(0.02f);
    loop.Step(0.02f);
    loop.Step(0.02f);
    // Three quarters of a turn, at 12 of 50 hundredths of the width.
    const auto width = [this] { return glm::length(glm::vec2(Shown().y, Shown().z)); };
    EXPECT_NEAR(width(), 2 * 0.12f / 0.5f, 0.001f);
    // It narrows before the end as it widened.
    for (int i = 0; i < 19; ++i) loop.Step(0.02f);
    EXPECT_NEAR(width(), 2 * 0.12f / 0.5f, 0.001f);
    // The old cube must go before the next flight, because Shown finds a cube by name.
    tracks->DestroyAllWorkTrack();
    loop.Step(0.02f);

    const auto middle = [&](float angle) {
        auto flight = tracks->PlayBezierWithAngle(toTheRight, "Arc.txt", angle, land);
        for (int i = 0; i < 12; ++i) loop.Step(0.02f);
        const glm::vec3 place = Shown();
        flight.Stop();
        loop.Step(0.02f);
        return place;
    };
    const glm::vec3 flat = middle(0), upright = middle(90);
    // Halfway the curve's x is 0.75, and scaled by the ten units of the way that is 7.5 to the
    // side. An angle of 90 turns the bulge from z to y.
    EXPECT_NEAR(flat.z, -7.5f, 0.1f);
    // Twelve frames make a share of 0.48, where the curve's z is about 0.48 too, so the cube is at
    // 1 + 4.8.
    EXPECT_NEAR(flat.x, 5.8f, 0.2f);
    EXPECT_NEAR(std::abs(upright.y), 7.5f, 0.1f);
    EXPECT_EQ(landed, 0);

    // One point makes no curve, and the other file does not exist. Both come back as a flight that
    // is not flying, with one log line each instead of an exception.
    EXPECT_FALSE(tracks->PlayBezierWithAngle(toTheRight, "Bad.txt", 0, land).IsFlying());
    EXPECT_FALSE(tracks->PlayBezierWithAngle(toTheRight, "None.txt", 0, land).IsFlying());
    EXPECT_EQ(log.lines.size(), 2u);
}

}  // namespace
