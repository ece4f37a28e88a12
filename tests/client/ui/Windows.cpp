/*
 * Opens and closes windows on the root that WithWindows builds, and checks what becomes of their
 * nodes, bundles, cameras and scripts. A test typically puts templates written as JSON into the
 * bundles, calls the root directly or through a Lua script, and moves time on by stepping the
 * loop. Results are read from the nodes, from the counts in bundles->held, from the notes that
 * Calls() hands out and from log.Take(). Window listeners and CameraManager::FightCameraName are
 * static and outlive a test, so the tests that set them take them back at their end.
 */
#include "tests/client/ui/Windows.h"

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/tables/Table.h"
#include "client/ui/UiLoadPrefab.h"
#include "client/ui/fit/LoadPrefabSize.h"
#include "engine/animate/NodeTween.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTweens.h"

using namespace client;
using engine::Node;
using engine::Ref;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The panel at the root is what the tests read the alpha of: 0 for a hidden window, 1 for one that
// is shown.
const char* const plain = R"({"name": "Shop", "components": [{"WidgetPanel": {}}]})";

class Windows : public WithWindows {
protected:
    // The layer is an index into root->list. The two zeros are the arguments for swallowing
    // touches and for the dark background, which the test of the mask sets itself. The id comes
    // back in the note "shown <name> <id>".
    void Show(const std::string& name, int layer, glm::ivec3 place, int id, int hideScene = 0) {
        root->ShowUiByType(layer, name, place.x, place.y, place.z, 0, 0, hideScene, id);
    }
    // With clean the window is destroyed, without it the node is kept and hidden. An empty camera
    // name also sets the flag before it to 0, so that no scene camera is asked for.
    void Close(const std::string& name, bool clean, const std::string& camera = "") {
        root->CloseUI(name, 0, clean, camera.empty() ? 0 : 1, camera);
    }
};

TEST_F(Windows, AHiddenWindowComesBackAndAClosedOneIsLoadedAgain) {
    AddTemplate("Shop", plain);
    Show("Shop", 1, {1, 2, 0}, 7);
    const Ref<Node> shop = Window("Shop");
    EXPECT_EQ(shop->Parent(), root->list[1]);
    // For an open window neither the layer nor the place is taken over, and the scripts hear
    // nothing: id 8 is missing from the notes at the end of the test.
    Show("Shop", 0, {5, 5, 5}, 8);  // is open already
    EXPECT_EQ(shop->LocalPosition(), glm::vec3(1, 2, 0));

    // Hiding sets the alpha to 0 and moves the window to x = 10000, but keeps the node. That is
    // why the next Show finds the same node and has to restore both alpha and place.
    Close("Shop", false);
    EXPECT_EQ(shop->Get<engine::WidgetPanel>()->Alpha(), 0);
    EXPECT_EQ(shop->LocalPosition().x, 10000);
    Show("Shop", 1, {3, 4, 0}, 9);
    EXPECT_EQ(shop, Window("Shop"));
    EXPECT_EQ(shop->Get<engine::WidgetPanel>()->Alpha(), 1);
    EXPECT_EQ(shop->LocalPosition(), glm::vec3(3, 4, 0));

    Close("Shop", true);
    // The node lives on until the loop steps, so it has to be invisible from the moment of the
    // call.
    EXPECT_EQ(shop->Get<engine::WidgetPanel>()->Alpha(), 0) << "seen behind the window that takes its place";
    loop.Step();
    EXPECT_FALSE(shop);
    // The bundle is given back together with the node. A count above 0 would mean that a closed
    // window still keeps its asset loaded.
    EXPECT_EQ(bundles->held["Shop"], 0);
    Show("Shop", 1, {}, 10);
    EXPECT_TRUE(Window("Shop"));
    EXPECT_THAT(Calls(), ElementsAre("shown Shop 7", "shown Shop 9", "shown Shop 10"));
}

TEST_F(Windows, AWindowThatStillOpensIsHiddenToo) {
    AddTemplate("Shop", R"({"name": "Shop", "components": [{"WidgetPanel": {}}, {"WidgetTweenAlpha": {"from": 0}},
                            {"WidgetTweenPosition": {"to": [5, 0, 0]}}]})");
    Show("Shop", 1, {}, 7);
    // An alpha of about 0.2 shows that the opening tween is still on its way when the window is
    // closed.
    for (int i = 0; i < 4; ++i) loop.Step(0.1f);
    EXPECT_NEAR(Window("Shop")->Get<engine::WidgetPanel>()->Alpha(), 0.2f, 0.01f);
    Close("Shop", false);
    // A tween that went on after the closing would raise the alpha or pull the window back from x
    // = 10000 in this step.
    loop.Step(0.1f);
    EXPECT_EQ(Window("Shop")->Get<engine::WidgetPanel>()->Alpha(), 0);
    EXPECT_EQ(Window("Shop")->LocalPosition().x, 10000);

    Show("Shop", 1, {}, 7);
    // The same for a movement that code started on the open window, rather than a tween that came
    // with its template.
    Animate(*Window("Shop"), {.to = {5, 0, 0}, .seconds = 1});
    loop.Step(0.1f);
    Close("Shop", false);
    loop.Step(0.1f);
    EXPECT_EQ(Window("Shop")->LocalPosition().x, 10000);
}

TEST_F(Windows, WhatTheEndOfItsLastTweenAsksForCounts) {
    AddTemplate("Shop", R"({"name": "Shop", "components": [{"WidgetPanel": {}}, {"WidgetTweenAlpha": {"from": 0}}]})");
    Show("Shop", 1, {}, 7);
    const auto tween = Window("Shop")->Get<engine::WidgetTweenAlpha>();
    // Close brings the running tween to its end, which calls this listener in the middle of the
    // closing. The listener opens the window again, and this later wish has to win: no step of the
    // loop lies between Close and the checks, yet the window stands at (3, 4, 0) with an alpha of
    // 1.
    tween->onFinished.emplace_back([&] { Show("Shop", 1, {3, 4, 0}, 8); });
    Close("Shop", false);
    EXPECT_EQ(Window("Shop")->LocalPosition(), glm::vec3(3, 4, 0));
    EXPECT_EQ(Window("Shop")->Get<engine::WidgetPanel>()->Alpha(), 1);

    // Now the nested call destroys what the outer one merely wants to hide. The outer Close has to
    // cope with a window that is gone when the listener returns, and the name has to be free for
    // the next Show.
    tween->onFinished = {engine::WidgetEventDelegate([&] { Close("Shop", true); })};
    tween->ResetPlay();
    Close("Shop", false);
    EXPECT_FALSE(Window("Shop"));
    Show("Shop", 1, {}, 9);
    EXPECT_TRUE(Window("Shop"));
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Windows, ListenersHearOfHidingWhileTheWindowIsStillInItsPlace) {
    AddTemplate("Shop", plain);
    Show("Shop", 1, {1, 2, 0}, 7);
    glm::vec3 place{0};
    // The listener reads the place before the window is moved away, so it sees (1, 2, 0) and not x
    // = 10000. It also opens the window again from within Close, which must then leave out the
    // rest of the hiding.
    UIRootLua::onWindowHides.Add(this, [&](Node& window) {
        place = window.LocalPosition();
        Show("Shop", 1, {3, 4, 0}, 8);
    });
    Close("Shop", false);
    EXPECT_EQ(place, glm::vec3(1, 2, 0));
    EXPECT_EQ(Window("Shop")->LocalPosition(), glm::vec3(3, 4, 0)) << "a listener has opened it again";
    // The list of listeners is static, and this one refers to a local variable of the test, so it
    // has to go before the test ends.
    UIRootLua::onWindowHides.Remove(this);
}

// LuaBindInit calls Begin while the window is still being opened, and Begin calls Act, which each
// case defines anew. So the scripts open or close the window from within its own opening, and the
// state they asked for last has to be the one that remains.
TEST_F(Windows, TheLastCallCountsWhileAWindowOpens) {
    AddTemplate(
        "Shop",
        R"({"name": "Shop", "components": [{"WidgetPanel": {}}, {"LuaBindInit": {"UIInitLuaFunc": "Begin"}}]})");
    // A scene camera is open from the start. The window is shown with the flag that hides the
    // scene, and the closing calls ask for 'Fight', which stands for the name in FightCameraName.
    // Whether a camera is current thus tells which call won.
    const auto cameras = engine::NewNode("Cameras")->Add<CameraManager>();
    cameras->AddCamera("Duel", engine::NewNode("Duel")->Add<engine::Camera>(), false);
    CameraManager::FightCameraName = "Duel";
    cameras->OpenCamera("Duel");
    Run("function Begin() Act() end");
    const std::string open = "EngineFunction.ShowUI('Shop', 0, 0, 0, 0, 0, 0, 1, 2) ";
    const std::string destroy = "EngineFunction.CloseUI('Shop', 0, 1, 1, 'Fight') ";
    const std::string hide = "EngineFunction.CloseUI('Shop', 0, 0, 1, 'Fight') ";
    struct {
        // A window hidden during its opening is dropped like a destroyed one: no frame and no held
        // bundle remain. With destroy + open it ends up open, held once and announced once. The
        // last case opens it within its own opening, which must neither load nor announce it
        // twice.
        std::string script;
        bool isOpen;
    } const cases[] = {{destroy, false}, {hide, false}, {destroy + open, true}, {hide + open, true}, {open, true}};
    for (const auto& c : cases) {
        Run("function Act() " + c.script + "end");
        // The note after the call proves that the script which opened the window runs on, even if
        // the window was closed meanwhile.
        Run(open + "Note 'goes on'");
        EXPECT_EQ(bool(Window("Shop")), c.isOpen) << c.script;
        EXPECT_EQ(bundles->held["Shop"], c.isOpen) << c.script;
        EXPECT_EQ(cameras->HasCurCamera(), !c.isOpen) << c.script;
        if (c.isOpen)
            EXPECT_THAT(Calls(), ElementsAre("shown Shop 2", "goes on")) << c.script;
        else
            EXPECT_THAT(Calls(), ElementsAre("goes on")) << c.script;
        // Clears the layer for the next case. Counting the children of the layer also finds a node
        // that was instantiated but no longer belongs to a frame.
        Run(destroy);
        loop.Step();
        EXPECT_EQ(root->list[0]->ChildCount(), 0) << c.script;
    }
    // The name is static and would lead later tests to a camera that is gone.
    CameraManager::FightCameraName.clear();
}

TEST_F(Windows, ANewRootReplacesTheOldOneWithItsWindows) {
    AddTemplate("Shop", plain);
    Show("Shop", 0, {}, 1);
    const Ref<Node> shop = Window("Shop");
    // Adding a second root makes it the Instance and dooms the first. After one step both
    // references to the old nodes are empty. The new node has no panel, which explains the message
    // in the log.
    const auto next = engine::NewNode("Next")->Add<UIRootLua>();
    loop.Step();
    EXPECT_FALSE(shop || root);
    EXPECT_EQ(UIRootLua::Instance, next);
    EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("Next: the root of the windows needs a WidgetPanel")));
}

// Three ways to fail, each of which must leave nothing behind: an asset that does not exist, one
// that is no template, and a layer that is null. Afterwards no bundle is held, and each name opens
// as soon as it has a proper template and layer.
TEST_F(Windows, AWindowThatFailedCanBeOpenedLater) {
    bundles->assets["Text"] = std::make_shared<engine::Asset>();
    AddTemplate("Lost", plain);
    // Becomes index 2, behind the two layers of the fixture: a valid index with no node. The
    // indexes 9 and -1 are outside the list and throw instead.
    root->list.push_back(nullptr);
    Show("Missing", 0, {}, 1);
    Show("Text", 0, {}, 1);
    Show("Lost", 2, {}, 1);
    EXPECT_THROW(Show("Lost", 9, {}, 1), std::out_of_range);
    EXPECT_THROW(Show("Lost", -1, {}, 1), std::out_of_range);
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Missing, resObj is null"), HasSubstr("Text, goRes is null"),
                                        HasSubstr("dad is null, uiName:Lost")));
    for (const char* name : {"Missing", "Text", "Lost"}) {
        EXPECT_EQ(bundles->held[name], 0) << name;
        AddTemplate(name, plain);
        Show(name, 0, {}, 2);
        EXPECT_TRUE(Window(name)) << name;
    }
}

// Good has what a button needs and is not mentioned. Hollow has no collider, Astray can be touched
// but is not on the layer "UI", and Dark has a panel on the wrong layer as well as a binding
// without a LuaBindInit at the root. The messages are compared in their order.
TEST_F(Windows, WhatNobodyCanSeePressOrFillIsTold) {
    AddTemplate("Bag", R"({"name": "Bag", "layer": "UI", "children": [
        {"name": "Good", "layer": "UI", "components": [{"BoxCollider": {}}, {"WidgetButton": {}}]},
        {"name": "Hollow", "layer": "UI", "components": [{"WidgetButton": {}}]},
        {"name": "Astray", "components": [{"BoxCollider": {}}, {"WidgetToggle": {}}, {"WidgetLabel": {}}]},
        {"name": "Dark", "components": [{"WidgetPanel": {}}, {"LuaBindCell": {"PropertyName": "Enable"}}]}]})");
    // The UI camera now draws this one layer, so nodes without "layer": "UI" in the template could
    // not be seen.
    CameraManager::UICamera->cullingMask = GAMELAYER::Mask(GAMELAYER::UI);
    root->ShowUiByType(0, "Bag", 0, 0, 0, 0, 0, 0, 0);
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("/Hollow: the button needs a collider"),
                                        HasSubstr("/Astray: what is touched must be on the layer \"UI\""),
                                        HasSubstr("Bag(Clone): its root needs a WidgetPanel"),
                                        HasSubstr("/Dark: a panel must be on the layer \"UI\""),
                                        HasSubstr("Bag(Clone): its root needs a LuaBindInit")));

    // While a tester has the cameras draw nothing at all, no layer is at fault.
    AddTemplate("Map", R"({"name": "Map", "layer": "UI", "components": [{"WidgetPanel": {}}]})");
    CameraManager::UICamera->cullingMask = 0;
    root->ShowUiByType(0, "Map", 0, 0, 0, 0, 0, 0, 0);
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Windows, OthersHearOfWindowsThatComeAndGo) {
    std::vector<std::string> heard;
    UIRootLua::onWindowBuilt.Add(this, [&](Node& window) { heard.push_back("+" + window.Name()); });
    UIRootLua::onWindowGoes.Add(this, [&](Node& window) { heard.push_back("-" + window.Name()); });
    AddTemplate("Shop", plain);
    Show("Shop", 0, {}, 1);
    Close("Shop", false);
    Show("Shop", 0, {}, 1);
    Close("Shop", true);
    // Hiding and showing again is not reported, since the node stays the same: four calls give one
    // "+" and one "-". The second is heard within Close, as the loop takes no step here.
    EXPECT_THAT(heard, ElementsAre("+Shop(Clone)", "-Shop(Clone)"));
    UIRootLua::onWindowBuilt.Remove(this);
    UIRootLua::onWindowGoes.Remove(this);
}

TEST_F(Windows, ThoseThatCoverTheSceneCloseItsCamera) {
    const auto cameras = engine::NewNode("Cameras")->Add<CameraManager>();
    const auto addCamera = [&](const std::string& name) {
        cameras->AddCamera(name, engine::NewNode(name)->Add<engine::Camera>(), false);
    };
    addCamera("Deck");
    addCamera("Duel");
    cameras->OpenCamera("Deck");
    // The window brings a camera of its own in a child. It is filed under the name of the window,
    // and it must not take the place of the UI camera, which is checked after the rounds.
    AddTemplate("Shop", R"({"name": "Shop", "children": [{"name": "Eye", "components": [{"Camera": {}}]}]})");
    // The first round loads the window, the second one brings back the hidden node. Both have to
    // close the scene camera, and closing the window has to open "Duel", although "Deck" was the
    // current one at first.
    for (int round = 0; round < 2; ++round) {
        root->ShowUiByType(0, "Shop", 0, 0, 0, 0, 0, 1, 0);
        EXPECT_FALSE(cameras->HasCurCamera());
        loop.Step();
        CameraManager::FightCameraName = "Duel";
        root->CloseUI("Shop", 0, 0, 1, "Fight");
        EXPECT_TRUE(cameras->CheckCameraIsTrue("Duel"));
    }
    EXPECT_EQ(CameraManager::UICamera, root->GetUICamara());
    cameras->OpenCamera("Shop");  // its own
    // The current camera goes with the window, so none may be left as the current one.
    root->CloseUI("Shop", 0, 1, 1, "Timeline");
    EXPECT_FALSE(cameras->HasCurCamera());
    CameraManager::FightCameraName.clear();
}

// The collider of the mask catches touches and its sprite darkens what lies behind. On layer 1 the
// collider is on unless swallow is set, and the sprite follows showBackground. Layer 5 darkens
// without catching, and layer 0 does neither, even with showBackground set.
TEST_F(Windows, TheMaskBehindWindowsFollowsTheLayer) {
    root->PopMask = engine::NewNode("Mask");
    const auto box = root->PopMask->Add<engine::BoxCollider>();
    const auto picture = root->PopMask->Add<engine::WidgetSprite>();
    AddTemplate("Shop", plain);
    struct {
        int layer, swallow, showBackground;
        bool catches, darkens;
    } const cases[] = {{1, 0, 0, true, false}, {1, 1, 1, false, true}, {5, 0, 0, false, true}, {0, 0, 1, false, false}};
    // The window is open before the cases begin, so they change the mask without loading anything.
    // Layer 5 depends on this, as the root has two layers here.
    Show("Shop", 0, {}, 0);
    for (const auto& c : cases) {
        root->ShowUiByType(c.layer, "Shop", 0, 0, 0, c.swallow, c.showBackground, 0, 0);
        EXPECT_EQ(box->Enabled(), c.catches) << c.layer;
        EXPECT_EQ(picture->Enabled(), c.darkens) << c.layer;
    }
}

TEST_F(Windows, TheSwitchMaskFadesOutAndGoesUnlessItIsNeededAgain) {
    root->CavaSwitchMask = engine::NewNode("Mask");
    root->CavaSwitchMask->Add<engine::WidgetPanel>();
    const auto tween = root->CavaSwitchMask->Add<engine::WidgetTweenAlpha>();
    tween->from = 0;
    // Steps the loop for the tween and TimeInstance for its timers. Neither drives the other, so
    // both have to be moved on in each frame.
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; ++i) loop.Step(0.1f), TimeInstance::instance().Update();
    };
    root->BeginKnightSceneSwitch(0);
    wait(12);
    EXPECT_EQ(tween->Value(), 1);
    // 1 fades the mask out, 0 brings it back. The call after three frames comes before the fading
    // is over, and the switching off that was due must be dropped: twelve frames later the mask is
    // still active. Without the second call, six frames are enough for it to go.
    root->BeginKnightSceneSwitch(1);
    wait(3);
    root->BeginKnightSceneSwitch(0);
    wait(12);
    EXPECT_TRUE(root->CavaSwitchMask->Active());
    root->BeginKnightSceneSwitch(1);
    wait(6);
    EXPECT_FALSE(root->CavaSwitchMask->Active());
    // Shows the mask at its full alpha in the same call, without a step of the loop.
    root->ImmediatelyBeginKnightSceneSwitch();
    EXPECT_TRUE(root->CavaSwitchMask->Active());
    EXPECT_EQ(tween->Value(), 1);
}

// "List/First" gets the value 3, to which ModifyIndex adds 1, so the cell is bound to
// "List/Rows/4" and its text to "List/Rows/4/Name". The script answers other paths with the path
// itself, which makes the label show what it is bound to. Setting a value inside AddBinds2 creates
// further bindings while the first ones are still being told. The script counts the living
// bindings in live.
TEST_F(Windows, ScriptsMoveACellThroughAListWhileABatchRuns) {
    AddTemplate(
        "List",
        R"({"name": "List", "components": [{"WidgetPanel": {}}, {"LuaBindInit": {"luaTypes": ["W"], "luaPaths": ["List"]}},
                                                           {"LuaBindRoot": {"InType": "W", "OutType": "W"}}],
        "children": [{"name": "Cell", "components": [
            {"LuaBindIndex": {"PropertyName": "BindRoot", "InType": "W", "luaValuePath": "Rows/{0}", "ModifyIndex": 1}},
            {"LuaBindRoot": {"OutType": "Row"}},
            {"LuaBindCell": {"PropertyName": "BindIndex", "InType": "W", "luaValuePath": "First"}}],
          "children": [{"name": "Text", "components": [
            {"WidgetLabel": {}}, {"LuaBindCell": {"PropertyName": "Text", "InType": "Row", "luaValuePath": "Name"}}]}]}]})");
    // New bindings get their values in the call that tells of them.
    Run(R"(
        local guids, live = {}, 0
        function AddBinds2(binds)
            for guid, path in pairs(binds) do
                guids[path], live = guid, live + 1
                EngineFunction.SetChanges {[guid] = path == "List/First" and 3 or path}
            end
        end
        function RemoveBinds2(binds) for _ in pairs(binds) do live = live - 1 end end
        function Move(index) EngineFunction.SetChanges {[guids["List/First"]] = index} end
        function CheckLive(count) assert(live == count, live) end)");
    // Many rounds with the same paths, so that a binding left over from an earlier window would
    // show in the count or in the label.
    for (int i = 0; i < 300; ++i) {
        Show("List", 0, {}, 0);
        const auto label = Window("List")->FindPath("Cell/Text")->Get<engine::WidgetLabel>();
        ASSERT_EQ(label->Text(), "List/Rows/4/Name");
        // 7 + 1 = 8: the binding of row 4 has to be removed and that of row 8 added.
        Run("Move(7)");
        ASSERT_EQ(label->Text(), "List/Rows/8/Name");
        // One binding for the index and one for the name. A count of 3 would mean that the row the
        // cell has left is still bound.
        Run("CheckLive(2)");
        Close("List", true);
        loop.Step();
        Run("CheckLive(0)");
    }
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Windows, SparksTakeTurnsAtTheFingers) {
    for (const char* effect : {"jiemiandianji", "jiemiantuowei_01"})
        AddTemplate("Effect_/UI/Effect_UI_" + std::string(effect) + ".prefab",
                    R"({"name": "Spark", "components": [{"ParticleSystem": {}}]})");
    const Ref<Node> place = engine::NewNode("Sparks", root->GetNode());
    TouchEffects effects;
    effects.Load(place, nullptr);
    // A finger that comes down and goes up at once, followed by some time for the spark to burn
    // out.
    const auto touch = [&](float seconds) {
        effects.Show(true);
        effects.Show(false);
        loop.Step(seconds);
    };
    loop.Step(1);
    // After 0.9 seconds a spark is free again, so three touches share a single one.
    for (int i = 0; i < 3; ++i) touch(0.9f);
    EXPECT_EQ(place->ChildCount(), 2);  // one spark, and the trail
    const auto trail = place->Child(1)->Get<engine::ParticleSystem>();
    // With no finger down the trail stops looping. It is switched by its loop flag, as there is
    // one trail for all touches.
    EXPECT_FALSE(trail->loop);
    // Twelve touches within 0.6 seconds need more sparks at once. Eight of them and the trail make
    // nine children, so some sparks were used again.
    for (int i = 0; i < 12; ++i) touch(0.05f);
    EXPECT_EQ(place->ChildCount(), 9);
    effects.Show(true);
    EXPECT_TRUE(trail->loop);
    effects.Close();
    for (const auto& child : place->Children()) EXPECT_FALSE(child->Active());
}

TEST_F(Windows, ScriptsSwitchTheBlocksAndTurnTheCamera) {
    root->NetBlock = engine::NewNode("Net");
    root->BlockImage = engine::NewNode("Image");
    // nil counts as false. The call switches both blocks off, while the one with true shows the
    // net block and takes the image away.
    Run("UIFunction.ShowNetBlcok(nil)");
    EXPECT_FALSE(root->NetBlock->Active() || root->BlockImage->Active());
    Run("UIFunction.ShowBlcokImage()");
    EXPECT_TRUE(root->BlockImage->Active());
    Run("UIFunction.ShowNetBlcok(true) UIFunction.OnChangeUICameraVertical(true)");
    EXPECT_TRUE(root->NetBlock->Active());
    EXPECT_FALSE(root->BlockImage->Active());
    EXPECT_NEAR(root->UiCamera->LocalEuler().z, 270, 1e-3);
}

// A loads content that takes on the size of its area, B has content with a size of its own and is
// inactive, and C has no path and is reported. Content is loaded for B as well, although its node
// is switched off.
TEST_F(Windows, AreasLoadTheirContentOnceAndGiveItTheirSize) {
    AddTemplate("Fitted", R"({"name": "Fitted", "components": [{"LoadPrefabSize": {"Content": "Fitted/Back"}}],
        "children": [{"name": "Back", "components": [{"Widget": {}}]}]})");
    AddTemplate("Free", R"({"name": "Free", "components": [{"Widget": {"width": 11, "height": 12}}]})");
    AddTemplate("Hall", R"({"name": "Hall", "components": [{"LuaBindInit": {}}], "children": [
        {"name": "A", "components": [{"Widget": {"width": 300, "height": 200}},
                                     {"UiLoadPrefab": {"luaPath": "Fitted", "dadRoot": "Hall/A"}}]},
        {"name": "B", "active": false, "components": [{"Widget": {}}, {"UiLoadPrefab": {"luaPath": "Free", "dadRoot": "Hall/B"}}]},
        {"name": "C", "components": [{"UiLoadPrefab": {}}]}]})");
    Show("Hall", 0, {}, 0);
    const Ref<Node> hall = Window("Hall");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Hall(Clone)/C UiLoadPrefab path is nil ")));
    const auto fitted = hall->FindPath("A/Fitted(Clone)/Back")->Get<engine::Widget>();
    // Back has no size in its template, so 300 by 200 can have come from A alone, through
    // LoadPrefabSize.
    EXPECT_EQ(fitted->Width(), 300);
    EXPECT_EQ(fitted->Height(), 200);
    const auto area = hall->FindPath("A")->Get<UiLoadPrefab>();
    // A second call must not hold the bundle once more, or the closing of the window would leave
    // it loaded.
    area->LoadPrefab();
    EXPECT_EQ(bundles->held["Fitted"], 1);
    // The content does not have to follow by itself: the new size is handed on by
    // ScreenSizeChanged.
    hall->FindPath("A")->Get<engine::Widget>()->SetSize(30, 20);
    area->ScreenSizeChanged();
    EXPECT_EQ(fitted->Width(), 30);
    const auto free = hall->FindPath("B/Free(Clone)")->Get<engine::Widget>();
    EXPECT_EQ(free->Width(), 11);

    Close("Hall", true);
    loop.Step();
    // The areas give back what they loaded when the window around them is destroyed.
    EXPECT_EQ(bundles->held["Fitted"], 0);
    EXPECT_EQ(bundles->held["Free"], 0);
}

TEST_F(Windows, ValuesThatComeAtOnceHoldWhereTheWindowEndsUp) {
    // The label has the dictionary id 5 and would show "Talk". The bound title arrives during the
    // opening and must not be overwritten by it.
    Table::Dictionary.Parse("INT\tSTRING\tINT\nId\tDesc\tType\n5\tTalk\t0\n");
    Run(R"(function AddBinds2(binds)
        local values = {["W/Place"] = "0.5,0,0", ["W/Title"] = "Chat with Anna", ["W/Turn"] = "30,0,0"}
        for id, path in pairs(binds) do EngineFunction.SetChanges({[id] = values[path] or 1}) end
    end)");
    // Both ways of opening use this content. The script answers "W/Select", which is not among its
    // values, with 1, and thereby selects the input.
    const std::string binds = R"("components": [{"WidgetPanel": {}},
        {"LuaBindInit": {"luaTypes": ["Window"], "luaPaths": ["W"]}}, {"LuaBindRoot": {"InType": "Window", "OutType": "Window"}},
        {"LuaBindCell": {"InType": "Window", "PropertyName": "Rotation", "luaValuePath": "Turn"}}],
        "children": [{"name": "Title", "components": [{"WidgetLabel": {"mDictionaryId": 5}},
            {"LuaBindCell": {"InType": "Window", "PropertyName": "Text", "luaValuePath": "Title"}}]},
            {"name": "Draft", "components": [{"WidgetLabel": {"text": "Say…"}}, {"WidgetInput": {}},
            {"LuaBindCell": {"InType": "Window", "PropertyName": "InputAutoSelect", "luaValuePath": "Select"}},
            {"LuaBindCell": {"InType": "Window", "PropertyName": "Position", "luaValuePath": "Place"}}]}]})";
    AddTemplate("Chat", R"({"name": "Chat", )" + binds);
    AddTemplate(
        "Hall",
        R"({"name": "Hall", "position": [1, 1, 1], "components": [{"WidgetPanel": {}}, {"LuaBindInit": {}}], "children": [
        {"name": "Area", "active": false, "position": [9, 0, 0], "components": [{"UiLoadPrefab": {"luaPath": "Chat", "dadRoot": "Hall/Area"}}]}]})");
    const auto open = [&](const char* window, const char* path) {
        // The window itself goes to x = 100, yet the bound position of the draft has to be 0.5
        // afterwards. A value applied before the window got its place would be carried along with
        // it.
        Show(window, 0, {100, 0, 0}, 0);
        const Ref<Node> draft = Window(window)->FindPath(path);
        EXPECT_NEAR(draft->Position().x, 0.5, 1e-4) << window;
        EXPECT_NEAR(draft->Parent()->LocalEuler().x, 30, 1e-3) << window;
        EXPECT_EQ(draft->Parent()->Child(0)->Get<engine::WidgetLabel>()->Text(), "Chat with Anna") << window;
        EXPECT_NEAR(Window(window)->LocalPosition().x, 100, 1e-3) << window;
        return draft;
    };
    const Ref<Node> draft = open("Chat", "Draft");
    EXPECT_EQ(engine::WidgetCamera::SelectedObject(), draft);
    // Hiding keeps the node, so the selection has to be dropped on purpose.
    Close("Chat", false);
    EXPECT_FALSE(engine::WidgetCamera::SelectedObject()) << "one types on into a hidden window";
    // The same content inside an inactive area, with further offsets from Hall and Area above it.
    // The bound values must come out the same.
    open("Hall", "Area/Chat(Clone)/Draft");

    // Testers may have hidden all windows.
    Close("Chat", true);
    // With the root inactive the values still have to be applied during the opening, not when the
    // windows are switched on again.
    root->GetNode().SetActive(false);
    open("Chat", "Draft");
    root->GetNode().SetActive(true);
    EXPECT_THAT(log.Take(), IsEmpty());
}

}  // namespace
