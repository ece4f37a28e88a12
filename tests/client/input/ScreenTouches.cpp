/*
 * Plays taps, drags, two-finger gestures and turns of the device outside a fight, and checks who
 * reacts: a model, the picture behind the main window, the scene camera, a cut scene or the cards
 * of a summoning. Results are read from the recorded script calls or from the position of the
 * picture or camera. Press, Move and Release act for finger 0, while Touch and Push name the
 * finger. Push only queues an event until the next loop.Step, so several fingers can act in one
 * frame.
 */
#include "client/camera/ModelCamera.h"
#include "client/core/GameSetting.h"
#include "client/field/FightCellShadow.h"
#include "client/input/Gyroscope.h"
#include "client/input/ScriptFunctions.h"
#include "client/lists/OnDrapMap.h"
#include "client/net/NetManager.h"
#include "client/scenes/SceneSets.h"
#include "client/summon/CallKnightLogic.h"
#include "client/summon/NotifyCardClick.h"
#include "tests/client/input/Touching.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;
using Kind = engine::InputEvent::Kind;

namespace {

class ScreenTouches : public Touching {
protected:
    engine::Ref<OnDrapMap> AddMap() const {
        const auto map = engine::NewNode("Map")->Add<OnDrapMap>();
        // With shares of 1 and limits far beyond any drag made here, the picture's offsets can be
        // compared directly with the pixels a finger has gone.
        map->targetXPercent = 1;
        map->minXDis = map->minYDis = -1000;
        map->maxXDis = map->maxYDis = 1000;
        map->posYPercent = 1;
        UIMainIsOpen = true;
        return map;
    }
};

TEST_F(ScreenTouches, ATapTellsWhereItHitAModel) {
    // Two units high, seen by a camera of its own.
    const ObjBaseEx& model = Make(7);
    // Only the box added next may be hit, because the expected heights are shares of its 2 units.
    for (const auto& own : model.ObjTransform()->GetAllBelow<engine::Collider>()) engine::DestroyNow(own);
    Box(GAMELAYER::Monster, {0, 0, 0}, {1, 2, 1}, model.ObjTransform());
    const auto lens = engine::NewNode("Lens")->Add<engine::Camera>();
    lens->orthographic = true;
    // Half the height of the view is 2 units, so 4 units fill the 750 pixels of the screen, which
    // gives the 187.5 used below.
    lens->orthographicSize = 2;
    lens->GetNode().SetPosition({0, 0, -10});
    engine::NewNode("Models")->Add<ModelCamera>()->caCameraList = {lens};
    const auto tap = [this](glm::vec2 place, float seconds = 0.1f) {
        Press(place);
        loop.Step(seconds - 0.05f);
        Release(place);
        return Calls();
    };
    // One unit is 187.5 pixels.
    EXPECT_THAT(tap({0, 93.75f}), ElementsAre("OnModelClick 0 7 1 0.75"));
    // 300 pixels are 1.6 units, above the model's top at 1.
    EXPECT_THAT(tap({0, 300}), IsEmpty());
    // The finger rests too long for a tap: 0.1 seconds counts and 0.3 does not.
    EXPECT_THAT(tap({0, 0}, 0.3f), IsEmpty());

    // Another finger that comes meanwhile and leaves last does not move the tap.
    Press({0, 93.75f});
    // This finger is at the middle, which would give 0.5, so the 0.75 below proves that the first
    // finger's place is used.
    Touch(Kind::TouchBegan, {0, 0}, 1);
    Release({0, 93.75f});
    Touch(Kind::TouchEnded, {0, 0}, 1);
    EXPECT_THAT(Calls(), ElementsAre("OnModelClick 0 7 1 0.75"));

    Press({0, 0});
    Move({5, 0});
    Release({5, 0});
    // A finger that has moved reports 1 first and names no model, even though it ends on one.
    EXPECT_THAT(Calls(), ElementsAre("OnModelClick 1 -1 -1 0"));
    // Nor does what the player has not touched count, or a gesture that the system has broken off.
    Press({0, 0});
    Move({5, 0});
    Touch(Kind::TouchCancelled, {5, 0});
    Calls();
    // The leading 0 shows that the movement of the cancelled touch was forgotten; otherwise this
    // would count as moved.
    EXPECT_THAT(tap({0, 0}), ElementsAre("OnModelClick 0 7 1 0.5"));

    const auto widget = AddWidget({0, 0}, {100, 100});
    EXPECT_THAT(tap({0, 0}), IsEmpty());
    // The mark lets the tap through to the model behind the widget.
    widget->Add<IgnoreClickFightUI>();
    EXPECT_THAT(tap({0, 0}), ElementsAre("OnModelClick 0 7 1 0.5"));
}

TEST_F(ScreenTouches, AFingerMovesThePictureBehindTheMainWindow) {
    const auto map = AddMap();
    AddWidget({300, 200}, {100, 100});
    loop.Step(0.05f);
    Press({0, 0});
    Move({10, 4});
    Move({25, 4});
    Move({0, 0});
    Move({5, 0});
    // The finger ends 5 pixels to the right of where it began, and the picture is at -5. The
    // detour to 25 and back leaves no trace.
    EXPECT_EQ(glm::vec2(map->curXDis, map->curYDis), glm::vec2(-5, 0));
    EXPECT_TRUE(touches->isMainUIMove);
    Release({5, 0});
    EXPECT_FALSE(touches->isMainUIMove);

    Press({0, 0});
    Move({0, 9});
    Touch(Kind::TouchCancelled, {0, 9});
    Press({100, 0});
    // The second touch lands 100 pixels to the side, and that gap must not count as movement. Its
    // 9 pixels down also undo the 9 up of the touch before.
    Move({100, -9});
    Release({100, -9});
    EXPECT_EQ(glm::vec2(map->curXDis, map->curYDis), glm::vec2(-5, 0)) << "a new touch begins where it is";

    // Neither a drag that begins on a widget nor one made while the main window is closed may
    // change the -5.
    Press({300, 200});
    Move({0, 0});
    Release({0, 0});
    UIMainIsOpen = false;
    Press({0, 0});
    Move({9, 0});
    Release({9, 0});
    EXPECT_EQ(map->curXDis, -5);
}

TEST_F(ScreenTouches, TheFingerThatBeganOwnsTheGesture) {
    const auto map = AddMap();
    loop.Step(0.05f);
    const auto place = [&] { return glm::vec2(map->curXDis, map->curYDis); };
    Press({0, 0});
    Move({10, 0});
    const glm::vec2 before = place();
    Touch(Kind::TouchBegan, {200, 100}, 1);
    Release({10, 0});
    // The gesture belonged to the finger that has just left, so the one still down does not
    // inherit it.
    Touch(Kind::TouchMoved, {250, 100}, 1);
    // The first finger comes back, but the gesture was over for it.
    Press({-100, 0});
    Touch(Kind::TouchEnded, {250, 100}, 1);
    // Finger 0 pressed again while finger 1 was still down, so it has no gesture of its own, even
    // after finger 1 has gone.
    Move({-200, 0});
    EXPECT_EQ(place(), before);
    Release({-200, 0});
    // Fingers that follow each other without a frame between them are two gestures.
    Press({0, 0});
    Push(Kind::TouchEnded, {0, 0}, 0);
    // This frame carries the end of finger 0, and finger 1 begins in the next one. Its 10 pixels
    // must move the picture, so the old gesture may not linger.
    loop.Step(0.05f);
    Touch(Kind::TouchBegan, {0, 0}, 1);
    Touch(Kind::TouchMoved, {10, 0}, 1);
    EXPECT_NE(place(), before);
}

TEST_F(ScreenTouches, TurningTheDeviceMovesThatPictureUnlessAFingerDoes) {
    const auto map = AddMap();
    const auto turn = [&] {
        // Each turn starts from the picture's rest position, so its result does not add to the one
        // before.
        map->ResetPos();
        engine::Input::Current().Push({.kind = Kind::Rotation, .rotation = {0.1f, 0.2f, 0}});
        loop.Step(0.2f);
        return glm::vec2(map->curXDis, map->curYDis);
    };
    const auto settings = GameSetting::Instance;
    // The setting begins as on, but the device sleeps until somebody wakes it.
    EXPECT_EQ(turn(), glm::vec2(0));
    settings->SetIsGyroscopeOpen(false);
    settings->SetIsGyroscopeOpen(true);
    // The turn of 0.2 about y gives 6 sideways and the 0.1 about x gives 3 upwards, 30 times each.
    EXPECT_EQ(turn(), glm::vec2(6, 3));
    Press({0, 0});
    Move({0, 9});
    // A finger that is dragging keeps the turn out, and the reset inside the helper leaves zero.
    EXPECT_EQ(turn(), glm::vec2(0));
    Release({0, 9});
    EXPECT_EQ(turn(), glm::vec2(6, 3));
    UIMainIsOpen = false;
    EXPECT_EQ(turn(), glm::vec2(0));
    UIMainIsOpen = true;

    settings->SetIsGyroscopeOpen(false);
    Register(*manager->Lua(), TouchCameraFunction);
    Run("CameraFunction.OpenGyroscope(1)");
    EXPECT_TRUE(Gyroscope::IsOpenGyroscope());
    // Scripts can wake the device, but the picture still obeys the player's setting, which is off
    // here.
    EXPECT_EQ(turn(), glm::vec2(0));
    Run("CameraFunction.CloseGyroscope()");
    EXPECT_FALSE(Gyroscope::IsOpenGyroscope());
}

TEST_F(ScreenTouches, TwoFingersBringTheCameraCloser) {
    engine::NewNode("Net")->Add<NetManager>();
    engine::NewNode("Sets")->Add<SceneSets>()->SetNowScene("Cabin", false);
    cameras->AddCamera("Cabin", eye, true);
    TarvoSceneManager::Instance().SceneId = 2;
    engine::NewNode("Guest", Game::Instance->NpcRoot);
    eye->GetNode().SetRotation(engine::FromEuler({0, 226.84f, 0}));
    eye->GetNode().SetPosition({0, 0, 0});
    const auto place = [&] { return eye->GetNode().Position(); };
    const glm::vec3 far(38.48f, 1.355f, 29.81f), near(36.67f, 1.53f, 28.72f);
    // Both fingers are queued before the step, so the distance between them changes within one
    // frame.
    const auto both = [this](Kind kind, float distance, float seconds = 0.05f) {
        Push(kind, {-distance / 2, 0}, 1);
        Push(kind, {distance / 2, 0}, 2);
        loop.Step(seconds);
    };
    both(Kind::TouchBegan, 100);
    EXPECT_EQ(place(), glm::vec3(0));
    both(Kind::TouchMoved, 200);
    // The camera glides there over several frames; 30 steps of 0.05 give it 1.5 seconds.
    for (int i = 0; i < 30; ++i) loop.Step(0.05f);
    EXPECT_NEAR(glm::distance(place(), near), 0, 1e-4);
    EXPECT_NEAR(engine::ToEuler(eye->GetNode().Rotation()).y, 226.84, 0.01);
    both(Kind::TouchEnded, 200);
    for (int i = 0; i < 30; ++i) loop.Step(0.05f);
    EXPECT_NEAR(glm::distance(place(), near), 0, 1e-4);

    both(Kind::TouchBegan, 200);
    both(Kind::TouchMoved, 100);
    for (int i = 0; i < 30; ++i) loop.Step(0.05f);
    // The fingers went from 200 to 100 apart, so the camera draws back to the far point.
    EXPECT_NEAR(glm::distance(place(), far), 0, 1e-4);
    both(Kind::TouchEnded, 100);

    // The move ends with its scene: another one keeps its camera.
    loop.Step();
    loop.Step();
    both(Kind::TouchBegan, 100);
    both(Kind::TouchMoved, 200);
    SceneSets::Instance->SetNowScene("Deck", false);
    const auto other = engine::NewNode("Other")->Add<engine::Camera>();
    cameras->AddCamera("Deck", other, true);
    for (int i = 0; i < 30; ++i) loop.Step(0.05f);
    // The glide was under way when the scene changed, and it must not carry on with the new
    // scene's camera.
    EXPECT_EQ(other->GetNode().Position(), glm::vec3(0));
    both(Kind::TouchEnded, 200);
    SceneSets::Instance->SetNowScene("Cabin", false);
    cameras->AddCamera("Cabin", eye, true);
    // The interrupted glide may have left the camera between the two points, so it gets a known
    // place before the last check.
    eye->GetNode().SetPosition(far);

    touches->IsShouldMoveInKnightList = false;
    both(Kind::TouchBegan, 100);
    both(Kind::TouchMoved, 200);
    for (int i = 0; i < 30; ++i) loop.Step(0.05f);
    // With the flag off, spreading the fingers no longer brings the camera from the far point to
    // the near one.
    EXPECT_NEAR(glm::distance(place(), far), 0, 1e-4);
}

TEST_F(ScreenTouches, ATapLeadsOnInACutSceneUnlessItIsMeantForAControl) {
    AddStory("Talk", R"({"name": "Lines", "components": [{"TL_DialogTrack": {}},
        {"TL_DialogClip": {"start": 0, "end": 4, "data": {"dialogId": 7, "stepId": 1, "playerId": 11}}}]},)");
    Open("Talk");
    loop.Step(0);
    AddWidget({300, 200}, {100, 100})->SetName("AutoBtn");
    AddWidget({-300, 200}, {100, 100});
    const auto isHeard = [this](glm::vec2 place) {
        Calls();
        Press(place);
        // The calls are read before the release, so the press alone has to lead the dialog on.
        const auto calls = Calls();
        Release(place);
        return std::ranges::count(calls, "OnTimelinePlayerDialogInput") > 0;
    };
    EXPECT_TRUE(isHeard({0, 0}));
    // A widget as such does not hold the tap back. The one named AutoBtn does, and so does the
    // open name window below.
    EXPECT_TRUE(isHeard({-300, 200}));
    EXPECT_FALSE(isHeard({300, 200}));
    mgr->GiveNameIsOpen = true;
    EXPECT_FALSE(isHeard({0, 0}));
}

TEST_F(ScreenTouches, TapsReachTheCardsOfASummoning) {
    cameras->AddCamera("Cards", eye, true);
    Run("function Card(index) Note('card', index) end");
    const auto card = Box(GAMELAYER::Default, {0, 0, 0}, {1, 1, 1})->GetNode().Add<NotifyCardClick>();
    card->FuncName = "Card";
    card->Index = 3;
    Press({0, 0});
    Release({0, 0});
    // The card is in place, but without a CallKnightLogic in the scene a tap does not reach it.
    EXPECT_THAT(Calls(), IsEmpty());
    engine::NewNode("Summoning")->Add<CallKnightLogic>();
    Press({0, 0});
    EXPECT_THAT(Calls(), ElementsAre("card 3"));
    Release({0, 0});
    AddWidget({0, 0}, {100, 100});
    Press({0, 0});
    // A widget in front of the card keeps the press for itself.
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(ScreenTouches, KnowHowFarAPointIsFromALine) {
    // Only the parts across the line count, the root of 3 * 3 + 4 * 4. The 7 lies beyond both
    // given points and adds nothing, so the line has no ends.
    EXPECT_FLOAT_EQ(InputManagerEx::distance({7, 3, 4}, {0, 0, 0}, {1, 0, 0}), 5);
}

TEST_F(ScreenTouches, ThreeFingersAndWhatBeganOnAPanelMeanNothing) {
    const auto map = AddMap();
    engine::Input::Current().SetCover({.places = {{0, 0, 100, 100}}});
    loop.Step(0.05f);
    // From the lower left corner this is pixel (7, 5), inside the covered 100 by 100. Where a
    // touch began decides, so dragging it out to the middle does not help.
    Press({-660, -370});
    Move({0, 0});
    Release({0, 0});
    // All three fingers begin in one frame, so no single finger gets to start a gesture first.
    for (int finger = 0; finger < 3; ++finger) Push(Kind::TouchBegan, {0, 0}, finger);
    loop.Step(0.05f);
    Move({9, 9});
    EXPECT_EQ(map->curXDis, 0);
    EXPECT_THAT(Calls(), IsEmpty());
}

}  // namespace
