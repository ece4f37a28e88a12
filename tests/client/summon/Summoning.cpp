/*
 * Drives the scene of drawing cards as scripts do and checks cameras, effects, card pictures and
 * the painting made by touches. The fixture Summoning fills tables and assets, builds the scene
 * and collects in the Lua variable `told` what the scene reports. Tests call CallCardFunction, let
 * frames pass and compare Told(), the slots and the textures. Canvas adds a camera and a surface
 * to paint on, and its tests count frames, because the end of a painting is reported and saved
 * some time after the last stroke.
 */
#include <gmock/gmock.h>

#include "client/camera/CameraManager.h"
#include "client/camera/ModelCamera.h"
#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaManager.h"
#include "client/summon/CallKnightLogic.h"
#include "client/summon/Draw.h"
#include "client/summon/ScriptFunctions.h"
#include "client/summon/TimelineController.h"
#include "client/tables/Table.h"
#include "engine/base/Files.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;
using testing::ElementsAre;

namespace {

constexpr int Width = 200, Height = 100;

/// The scene with four cards, on a screen of 200 by 100 pixels.
class Summoning : public testing::Test {
protected:
    Summoning() {
        engine::SetLogToConsole(false);
        // Files from an earlier run that broke off would spoil the checks that nothing was saved,
        // so the folder is emptied first.
        std::filesystem::remove_all(folder);
        engine::SetAppFolders({folder, folder, folder, folder, folder});
        const auto settings = NewNode("Settings")->Add<GameSetting>();
        settings->assetBundleMode = false;
        settings->IsPrintTestLog = true;
        scripts = NewNode("Scripts")->Add<LuaManager>();
        scripts->InitLua();
        Register(*scripts->Lua(), CallCardFunction);
        // Each function adds its name without "NotifyCall" to `told`, in the order of the calls.
        // They are defined before LuaCall::Init() runs.
        Run(R"(told = ""
               for _, name in ipairs {"SetFramePlayOver", "ScreenTouch", "DrawEnd"} do
                   _G["NotifyCall" .. name] = function() told = told .. name .. " " end
               end
               function NotifyCardBackPlayOver() told = told .. "turned " end)");
        LuaCall::Init();
        cameras = NewNode("Cameras")->Add<CameraManager>();
        cameras->AddCamera("Scene", NewNode("Eye")->Add<engine::Camera>(), true);

        // Each effect is a template that has its number as its name.
        std::string places = "INT\nId\n", effects = "INT\nId\n";
        for (const int id : {10, 11, 21, 22, 23, 41, 42, 43,  51,  52,  53,  61,  62, 63,
                             71, 72, 73, 80, 91, 92, 93, 101, 102, 103, 111, 112, 113}) {
            // An id is used for the place, the effect and the asset alike, so a node named "91" in
            // a slot shows which effect was chosen. The 42 tabs leave the remaining columns of the
            // effect row empty.
            const std::string name = std::to_string(id);
            places += name + "\t\t" + name + "\n";
            effects += name + "\t" + name + std::string(42, '\t') + "\n";
            bundles->assets[name] = engine::ReadTemplate(R"({"name": ")" + name + "\"}", name, {});
        }
        Table::LuckyCardEffect.Parse(places);
        Table::Effect.Parse(effects);
        for (const char* material : {"Draw", "DrawClear"})
            bundles->assets["Material/" + std::string(material) + ".mat"] =
                std::make_shared<engine::Material>(engine::Shader::BuiltIn("Copy"));
        // Each kind and grade gets a texture object of its own, so comparing pointers tells which
        // one a card wears, though all are a single pixel.
        for (const char* kind : {"card", "item"})
            for (const char grade : {'0', '1', '2', '3'})
                bundles->assets[kind + std::string(1, grade)] =
                    std::make_shared<engine::Texture>(engine::Picture(1, 1));
        // The scene comes last, when tables, assets and scripts are ready, and has one frame to
        // start before a test begins.
        Build();
        loop.Step(0.1f);
    }
    ~Summoning() override {
        std::filesystem::remove_all(folder);
        // The tables outlive the fixture, so their rows are taken out again for later tests.
        Table::LuckyCardEffect.Parse("");
        Table::Effect.Parse("");
    }

    void Build() {
        const Ref<Node> root = NewNode("Summoning");
        // The root stays inactive until all lists are filled, so that the scene does not wake with
        // half of its nodes.
        root->SetActive(false);
        scene = root->Add<CallKnightLogic>();
        scene->sceneCamera = NewNode("SceneCamera", root)->Add<engine::Camera>();
        scene->setFrameCamera = NewNode("ShotCamera", root)->Add<engine::Camera>();
        // The place in each list is the grade: entry 2 is "card2" or "item2".
        for (const char* kind : {"card", "item"})
            for (const char grade : {'0', '1', '2', '3'})
                (*kind == 'c' ? scene->cardBackPathList : scene->equipBackPathList)
                    .push_back(kind + std::string(1, grade));
        CallKnightLogic::Nodes* slots[] = {&scene->effect1,      &scene->effect2,       &scene->effect3,
                                           &scene->effect4,      &scene->effect5,       &scene->effect6,
                                           &scene->effect7,      &scene->effect8,       &scene->effect10,
                                           &scene->turnCardlist, &scene->itemCallEffect};
        // Card i and the slots at index i belong together, so each list must get exactly one node
        // per card.
        for (int i = 0; i < 4; ++i) {
            const Ref<Node> card = NewNode("Card", root);
            scene->cardBacklist.push_back(AddPicture(NewNode("Back", card)));
            for (auto* list : slots) list->push_back(NewNode("Slot", root));
        }
        scene->tickBackPaint = NewNode("Paint", root);
        AddPicture(scene->tickBackPaint);
        scene->tickBackMask = NewNode("Mask", root);

        scene->setFrameTimeline = NewNode("Shots", root);
        scene->setFrameTimeline->SetActive(false);
        const auto director = NewNode("Director", scene->setFrameTimeline)->Add<engine::Director>();
        director->tracks = NewNode("Tracks", &director->GetNode());
        director->tracks->SetActive(false);
        const Ref<Node> track = NewNode("Cameras", director->tracks);
        track->Add<engine::CameraTrack>();
        for (int i = 0; i < 3; ++i) {
            // Three shots of one second each follow one another. They get no camera here; the
            // scripts choose among the three that are made beside them.
            const auto shot = track->Add<engine::CameraShot>();
            shot->start = i, shot->end = i + 1;
            NewNode("VCam " + std::to_string(i + 1), scene->setFrameTimeline)->Add<engine::VirtualCamera>();
        }
        root->SetActive(true);
    }
    static Ref<engine::MeshRenderer> AddPicture(const Ref<Node>& node) {
        const auto renderer = node->Add<engine::MeshRenderer>();
        // A material for each picture keeps a texture set on one card from showing on the others.
        renderer->SetSharedMaterial(std::make_shared<engine::Material>());
        return renderer;
    }

    void Run(const std::string& script) { scripts->Lua()->DoString(script, "test"); }
    std::string Told() {
        lua_State* state = scripts->Lua()->Current();
        lua_getglobal(state, "told");
        // The text is copied before the pop, as Lua may free it once it has left the stack. `told`
        // is then emptied, so each call returns what came since the last one.
        const std::string told = lua_tostring(state, -1);
        lua_pop(state, 1);
        Run("told = ''");
        return told;
    }
    /// The names of what stands in a slot.
    static std::string In(const Ref<Node>& slot) {
        std::string names;
        // Cuts the name at "(", so "91(Clone)" becomes "91 ". A name without one, such as "Back",
        // is taken whole.
        for (const Ref<Node> child : slot->Children()) names += child->Name().substr(0, child->Name().find('(')) + " ";
        return names;
    }
    std::shared_ptr<engine::Asset> Picture(std::size_t card) const {
        return scene->cardBacklist[card]->SharedMaterial()->GetTexture("_BaseMap");
    }
    void Touch(engine::InputEvent::Kind kind, glm::vec2 place) {
        // A pushed event counts from the next input frame on, so NextFrame() has to come before
        // the step in which the scene reads it. Each touch thus costs one frame of 0.1 seconds.
        engine::Input::Current().Push({.kind = kind, .position = place});
        engine::Input::Current().NextFrame();
        loop.Step(0.1f);
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "client-summon";
    LogCapture log;
    // Members are made in this order: the display takes the loop, so the loop must stand before
    // it.
    engine::Loop loop;
    engine::Display display{loop, {engine::DeviceKind::Headless, Width, Height, "Test"}};
    Ref<TestBundles> bundles = NewNode("Bundles")->Add<TestBundles>();
    Ref<LuaManager> scripts;
    Ref<CameraManager> cameras;
    Ref<CallKnightLogic> scene;
};

TEST_F(Summoning, ShotsPlayThroughTheCamerasThatScriptsName) {
    Run("CallCardFunction.CallSetFrameSet(0, {3, 1, 2})");
    std::vector<std::string> shown;
    for (const auto shot : scene->setFrameTimeline->GetAllBelow<engine::CameraShot>(engine::Search::All))
        shown.push_back(shot->camera->GetNode().Name());
    EXPECT_THAT(shown, ElementsAre("VCam 3", "VCam 1", "VCam 2"));
    EXPECT_TRUE(cameras->CheckCameraIsTrue("Timeline_3Shoot_prefab"));
    // One second of the three has passed, so nothing is told yet. The jump then ends the shots at
    // once.
    for (int i = 0; i < 10; ++i) loop.Step(0.1f);
    EXPECT_EQ(Told(), "");
    Run("CallCardFunction.SetFrameTimelineJump()");
    EXPECT_FALSE(scene->setFrameTimeline->Active());
    EXPECT_EQ(Told(), "SetFramePlayOver ");

    // There is no ninth camera, and the second call comes while the first shots are still due.
    // Four seconds are more than all three shots need, and still the end is told just once.
    Run("CallCardFunction.CallSetFrameSet(0, {1, 9}) CallCardFunction.CallSetFrameSet(0, {2})");
    for (int i = 0; i < 40; ++i) loop.Step(0.1f);
    EXPECT_EQ(Told(), "SetFramePlayOver ");

    // Shots that a hidden scene has not shown count as over when it is back.
    Run("CallCardFunction.CallSetFrameSet(0, {1})");
    loop.Step(0.1f);
    scene->GetNode().SetActive(false);
    loop.Step(0.1f);
    EXPECT_EQ(Told(), "");
    scene->GetNode().SetActive(true);
    // 0.3 seconds are too short to play a shot of one second, so the report comes from being shown
    // again.
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_EQ(Told(), "SetFramePlayOver ");

    // A scene that goes away has nothing more to tell.
    Run("CallCardFunction.CallSetFrameSet(0, {1})");
    loop.Step(0.1f);
    engine::DestroyNow(scene->GetNode());
    loop.Step(0.1f);
    EXPECT_EQ(Told(), "");
}

TEST_F(Summoning, CardsAreDressedByTheirGrades) {
    // Of items: a plain one that changes, one of the highest grade, and a character.
    Run("CallCardFunction.NotifyCallKnightResult(1.9, {1, 3, 2}, {2, 0, 0}, {1, 1, 0}, 1)");
    EXPECT_EQ(In(scene->effect1[0]) + In(scene->effect10[0]), "10 80 ");
    // A row is one card, and the columns are the slots of effects 3, 5, 6, 7 and 8, the last
    // counted from 0. Effect 3 follows the first grade, as in 91, 93 and 92. Just the card that
    // changes has something in slots 5 and 6, and its 63 in slot 7 already fits the grade 3 it
    // will have.
    const std::string expected[][5] = {
        {"91 ", "43 ", "53 ", "63 ", "72 "}, {"93 ", "", "", "63 ", "73 "}, {"92 ", "", "", "62 ", "72 "}};
    for (std::size_t k = 0; k < 3; ++k)
        EXPECT_THAT(expected[k],
                    ElementsAre(In(scene->effect3[k + 1]), In(scene->effect5[k + 1]), In(scene->effect6[k + 1]),
                                In(scene->effect7[k + 1]), In(scene->effect8[k])));
    EXPECT_EQ(In(scene->cardBacklist[0]->GetNode().Parent()), "Back 112 ");
    EXPECT_EQ(In(scene->cardBacklist[2]->GetNode().Parent()), "Back 113 ");
    EXPECT_EQ(In(scene->cardBacklist[3]->GetNode().Parent()), "Back 102 ");
    EXPECT_EQ(Picture(0), bundles->assets["item2"]);
    EXPECT_EQ(Picture(2), bundles->assets["item3"]);
    EXPECT_EQ(Picture(3), bundles->assets["card2"]);

    EXPECT_FALSE(scene->effect3[1]->Active());
    // Effects lie ready in inactive slots until they are played. 11 is beyond the four cards and
    // must end in a message.
    Run("CallCardFunction.PlayCallEffect(2, 1) CallCardFunction.PlayCallEffect(2, 11)");
    EXPECT_TRUE(scene->effect3[1]->Active());
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("PlayOneCallEffect cardIndex =11")));

    Run("CallCardFunction.CallChangeCardBack(1) CallCardFunction.CallChangeCardBack(2)");
    EXPECT_EQ(Picture(1), bundles->assets["card3"]);
    // The change adds 103 beside the earlier 111 and does not replace it. The reset then leaves
    // nothing but the card's own "Back", which is checked a frame later.
    EXPECT_EQ(In(scene->cardBacklist[1]->GetNode().Parent()), "Back 111 103 ");
    Run("CallCardFunction.CallAgainResetScene()");
    loop.Step(0.1f);
    EXPECT_EQ(In(scene->effect3[1]) + In(scene->cardBacklist[1]->GetNode().Parent()), "Back ");
}

TEST_F(Summoning, WhatComesLateForAnOldDrawDressesNoCard) {
    // From here on assets are kept back until the test lets them arrive, so two draws can be under
    // way at once.
    bundles->isSlow = true;
    Run("CallCardFunction.NotifyCallKnightResult(0, {3}, {0}, {0}, 0)");
    Run("CallCardFunction.NotifyCallKnightResult(0, {1}, {0}, {0}, 0)");
    bundles->ArriveAll();
    // Both draws have arrived, but card 1 shows the grade 1 of the second and its slot holds one
    // effect, not two.
    EXPECT_EQ(Picture(1), bundles->assets["card1"]);
    EXPECT_EQ(In(scene->effect3[1]), "21 ");

    // Nor does it cover what a card has become since.
    Run("CallCardFunction.CallAgainResetScene()");
    loop.Step(0.1f);
    Run("CallCardFunction.NotifyCallKnightResult(0, {1}, {2}, {0}, 0) CallCardFunction.CallChangeCardBack(1)");
    // The new picture comes before the old one. When "card1" follows, it must neither cover
    // "card3" nor add its own effect 101.
    bundles->Arrive("card3");
    bundles->ArriveAll();
    EXPECT_EQ(Picture(1), bundles->assets["card3"]);
    EXPECT_EQ(In(scene->cardBacklist[1]->GetNode().Parent()), "Back 103 ");

    engine::DestroyNow(scene->GetNode());
    // Each asset must be given back when the scene goes, including those that came too late to be
    // used.
    for (const auto& [path, held] : bundles->held) EXPECT_EQ(held, 0) << path;
}

/// The canvas fills the height of the screen.
class Canvas : public Summoning {
protected:
    Canvas() {
        const auto eye = NewNode("DrawCamera")->Add<DrawCamera>();
        eye->mainCamera = eye->GetNode().Add<engine::Camera>();
        eye->mainCamera->orthographic = true;
        // Half a height of 0.5 makes the view one unit high and, at 200 by 100 pixels, two wide.
        // The canvas of one unit thus covers x from 50 to 150, and a touch at x lands in the
        // painting at (x - 50) * 2.
        eye->mainCamera->orthographicSize = 0.5f;
        const Ref<Node> node = NewNode("Canvas");
        node->SetPosition({0, 0, 5});
        AddPicture(node);
        canvas = node->Add<Draw>();
        canvas->r = 20;
        loop.Step(0.1f);
        // Painting has to be allowed by the scripts, after the new nodes have had their first
        // frame.
        Run("CallCardFunction.ChangeCallknightDrawState(1)");
    }
    void Wait(int frames) {
        for (int i = 0; i < frames; ++i) {
            engine::Input::Current().NextFrame();
            loop.Step(0.1f);
            // The loop does not move this clock, and Touch() leaves it alone, so what waits on it
            // goes on in Wait() alone.
            TimeInstance::instance().Update();
        }
    }
    void Stroke() {
        using enum engine::InputEvent::Kind;
        // Two moves follow the first contact, as a touch without a move is not taken for a stroke.
        // The middle point 100 lands at (100 - 50) * 2 = 100 in the painting.
        Touch(TouchBegan, {90, 90});
        for (const float x : {100, 110}) Touch(TouchMoved, {x, 90});
        Touch(TouchEnded, {110, 90});
    }
    std::filesystem::path File() const { return folder / "paint.JPG"; }

    Ref<Draw> canvas;
};

TEST_F(Canvas, AFingerPaintsWhereItIs) {
    Touch(engine::InputEvent::Kind::TouchBegan, {90, 90});
    Touch(engine::InputEvent::Kind::TouchEnded, {90, 90});
    Wait(12);
    EXPECT_EQ(Told(), "");  // a tap is no stroke
    Stroke();
    Wait(5);
    // This stroke starts the waiting anew: counted from the first one, 5 + 9 = 14 frames would
    // have passed at the next check and the end would be due. It comes between 10 and 13 frames
    // after the last stroke. ScreenTouch is told once for both strokes.
    Stroke();
    EXPECT_EQ(Told(), "ScreenTouch ");
    Wait(9);
    EXPECT_EQ(Told(), "");
    EXPECT_FALSE(std::filesystem::exists(File()));
    Wait(4);
    EXPECT_EQ(Told(), "DrawEnd ");
    EXPECT_FALSE(scene->IsCanDraw);

    // At the top, as on the screen; the middle half of that is the whole width of the canvas.
    const auto picture = engine::ReadPicture(engine::ReadFile(File()).value_or(""));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, Width);
    EXPECT_EQ(picture->At(100, 90), engine::ByteColor(255, 255, 255));
    EXPECT_EQ(picture->At(100, 10), engine::ByteColor(0, 0, 0));
    // The file is a PNG in spite of its name: the letters stand at bytes 1 to 3.
    EXPECT_EQ(engine::ReadFile(File())->substr(1, 3), "PNG");
    // The signature takes 8 bytes, length and type of the first chunk 8, width and height 8 and
    // the bit depth 1, so byte 25 holds the colour type.
    EXPECT_EQ(engine::ReadFile(File())->at(25), 2);  // colours without opacity

    const auto kept = *engine::ReadFile(File());
    // With the texture taken away, a picture can come back from the saved file alone.
    scene->tickBackPaint->Get<engine::MeshRenderer>()->SharedMaterial()->SetTexture("_MainTex", nullptr);
    Run("assert(CallCardFunction.GetTickBackPaintSaveState() == 1)");
    EXPECT_EQ(scene->GetDrawTexture()->Width(), Width);
    const auto shown = scene->GetDrawTexture();
    // Half a file cannot be read. The answer is then 0, and the picture shown before must stay.
    engine::WriteFile(File(), kept.substr(0, kept.size() / 2));
    Run("assert(CallCardFunction.GetTickBackPaintSaveState() == 0)");
    EXPECT_EQ(scene->GetDrawTexture(), shown);
}

TEST_F(Canvas, AFingerPaintsWhereItIsInAWindowThatHasGrown) {
    engine::RenderDevice::Current().Resize(2 * Width, 2 * Height);
    using enum engine::InputEvent::Kind;
    // The window has doubled and so have the touches, so they mean the same places as in Stroke().
    // The painting keeps its size, which is why the mark is again at 100, 90.
    Touch(TouchBegan, {180, 180});
    for (const float x : {200, 220}) Touch(TouchMoved, {x, 180});
    Touch(TouchEnded, {220, 180});
    const auto painting = std::dynamic_pointer_cast<engine::RenderTexture>(scene->GetDrawTexture());
    ASSERT_TRUE(painting);
    EXPECT_EQ(painting->Read().At(100, 90), engine::ByteColor(255, 255, 255));
}

TEST_F(Canvas, ASceneThatHasGoneSavesNothing) {
    Stroke();
    Wait(2);
    engine::DestroyNow(canvas->GetNode());
    // 2 + 15 frames are more than the 13 after which the end would have come, so the silence is
    // not mere earliness.
    Wait(15);
    EXPECT_EQ(Told(), "ScreenTouch ");
    EXPECT_FALSE(std::filesystem::exists(File()));
}

TEST_F(Canvas, AHiddenSceneWaitsWithTheEndUntilItShowsAgain) {
    Stroke();
    Wait(2);
    canvas->GetNode().SetActive(false);
    Wait(15);
    EXPECT_EQ(Told(), "ScreenTouch ");
    canvas->GetNode().SetActive(true);
    // The time spent hidden does not bring the end, and 13 frames after the return are enough for
    // it.
    Wait(13);
    EXPECT_EQ(Told(), "DrawEnd ");
}

TEST_F(Canvas, AStrokeEndsWhereItsSceneIsHidden) {
    using enum engine::InputEvent::Kind;
    canvas->freameCount = 20;
    Touch(TouchBegan, {60, 50});
    for (const float x : {62, 64}) Touch(TouchMoved, {x, 50});
    // The finger leaves at 64 and comes down again at 130 while the canvas is hidden, so it sees
    // neither. A stroke that went on from 64 would draw a line to 132 and colour the gap at 97.
    canvas->GetNode().SetActive(false);
    Touch(TouchEnded, {64, 50});
    Touch(TouchBegan, {130, 50});
    canvas->GetNode().SetActive(true);
    for (const float x : {132, 134, 136}) Touch(TouchMoved, {x, 50});
    Touch(TouchEnded, {136, 50});
    const auto painting = std::dynamic_pointer_cast<engine::RenderTexture>(scene->GetDrawTexture())->Read();
    // The middle half of the screen is the whole width of the canvas.
    for (const auto& [x, shade] : {std::pair(62, 255), {97, 0}, {132, 255}})
        EXPECT_EQ(painting.At((x - 50) * 2, 50).r, shade) << x;
}

TEST_F(Canvas, ThePaintingComesOntoTheCards) {
    // The scale is 1 / size = 2, and the offset is 0.5 - (0.5 + centre) / size: 0.5 - 0.75 * 2 =
    // -1 across and 0.5 - 0.25 * 2 = 0 upwards.
    EXPECT_EQ(TimelineController::CenterToST({0.25f, -0.25f}, {0.5f, 0.5f}), glm::vec4(2, 2, -1, 0));
    const Ref<Node> turning = NewNode("Turning");
    const auto controller = turning->Add<TimelineController>();
    turning->Add<engine::Director>();
    scene->tickBackTimeline = turning;
    controller->CanvasTrans = canvas->GetNode();
    controller->CardTrans = scene->cardBacklist[0]->GetNode();
    controller->MaskTrans = scene->tickBackMask;
    const auto mask = AddPicture(scene->tickBackMask);
    controller->blitMat = controller->blurMat = std::make_shared<engine::Material>(engine::Shader::BuiltIn("Copy"));
    // Seen from the card, the canvas has its centre at (0 - 1) / 4 = -0.25 and the size 2 / 4 by 1
    // / 2. That gives the offsets 0.5 - 0.25 * 2 = 0 and 0.5 - 0.5 * 2 = -0.5 expected below.
    controller->CanvasFinalScale = {2, 1, 1};
    controller->CardFinalPositon = {1, 0, 0};
    controller->CardFinalScale = {4, 2, 0};
    Stroke();
    Run("CallCardFunction.CallCardBackTimelinePlay()");
    // The final places are used for reckoning only: the card itself must not have moved or grown.
    EXPECT_EQ(controller->CardTrans->LocalPosition(), glm::vec3(0));
    EXPECT_EQ(controller->CardTrans->LocalScale(), glm::vec3(1));
    // The painting also reaches card 3, although CardTrans names card 0.
    const auto material = scene->cardBacklist[3]->SharedMaterial();
    // The canvas is half as wide as the card and half as high, and lies a quarter to the left.
    EXPECT_EQ(material->GetVector("_DrawMap_ST"), glm::vec4(2, 2, 0, -0.5f));
    EXPECT_TRUE(material->GetTexture("_DrawMap"));
    EXPECT_EQ(scene->tickBackMask->LocalScale(), glm::vec3(2, 1, 1));
    EXPECT_TRUE(mask->Block().GetTexture("_BaseMap"));
    // The director has no tracks, so the turning is over after one frame, which tells the scripts
    // and hides the mask. Switching the node off then clears what was set on the mask.
    loop.Step(0.1f);
    EXPECT_EQ(Told(), "ScreenTouch turned ");
    EXPECT_FALSE(scene->tickBackMask->Active());
    turning->SetActive(false);
    EXPECT_TRUE(mask->Block().IsEmpty());
}

}  // namespace
