/*
 * Follows scenes from request to removal, through the layers that stack on each other: the loader
 * that prepares and closes single scenes, the sets that decide which scenes stand and which one
 * shows, the queue that runs script requests one after another, and the Lua functions on top.
 * Small scenes with deliberate gaps are packed once per test, and frames are stepped by hand so
 * that requests can be interrupted at any stage. Results are read from the world's scenes, from
 * the active state of their roots and from what the loader still holds.
 */
#include "engine/asset/Scenes.h"
#include "client/camera/CameraManager.h"
#include "client/core/TarvoSceneManager.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaManager.h"
#include "client/render/Registration.h"
#include "client/render/ScreenCaptureEffect.h"
#include "client/resources/vessa/Asset.h"
#include "client/scenes/GameLogic.h"
#include "client/scenes/Registration.h"
#include "client/scenes/SceenNode.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneQueue.h"
#include "client/scenes/SceneSets.h"
#include "client/scenes/ScriptFunctions.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/RenderTypes.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using testing::ElementsAre;

namespace {

class Scenes : public ContentTree {
protected:
    void SetUp() override {
        // Types have to be known before the scenes that name them as components are loaded.
        engine::RegisterRenderTypes(engine::Types::All());
        RegisterScenes(engine::Types::All());
        RegisterRender(engine::Types::All());
        for (const char* name : {"A", "B", "MapWorld"})
            Write("Scene/" + std::string(name) + ".scene",
                  R"({"roots": [{"name": "Eye", "components": [{"Camera": {}}]},
                                {"name": "Ground", "components": [{"GameLogic": {}}]}]})");
        // Blind names a MainCamera that has no Camera component, Dark has no camera at all, and
        // Mute has a camera but no GameLogic. Each lacks one thing that the complete scenes above
        // have.
        Write("Scene/Blind.scene", R"({"roots": [{"name": "Eye"},
            {"name": "Ground", "components": [{"GameLogic": {"MainCamera": "Eye"}}]}]})");
        Write("Scene/Dark.scene", R"({"roots": [{"name": "Ground", "components": [{"GameLogic": {}}]}]})");
        Write("Scene/Mute.scene", R"({"roots": [{"name": "Eye", "components": [{"Camera": {}}]}]})");
        Write("Effect_/Dissolve.prefab", R"({"name": "Dissolve", "components": [{"ScreenCaptureEffect": {
            "duration": 1, "curve": [[0, 0], [1, 1]]}}]})");
        Write("Effect_/Bare.prefab", R"({"name": "Bare"})");
        engine::World& world = engine::World::Current();
        // Replaces the scene the world began with by one of a known name, which Loaded can leave
        // out.
        const auto startup = world.AddScene("Startup");
        world.FinishScene(startup);
        world.RemoveScene(world.Scenes().front());
        Open();
        StartGame();
    }

    // Can be called again after the game node was destroyed. The scripts are new then, so the
    // scene functions have to be registered anew.
    void StartGame() {
        const auto game = engine::NewNode("Game")->Add<PlainGame>();
        loader = game->managerObj->Add<SceneLoader>();
        sets = game->managerObj->Add<SceneSets>();
        queue = game->managerObj->Add<SceneQueue>();
        scripts = game->managerObj->Add<LuaManager>();
        scripts->InitLua();
        Register(*scripts->Lua(), SceneFunction);
    }
    void Run(const std::string& script) { scripts->Lua()->DoString(script, "test"); }

    /// "A B", in the order in which they came.
    static std::string Loaded() {
        std::string names;
        for (const auto scene : engine::World::Current().Scenes())
            if (scene.IsLoaded() && scene.Name() != "Startup") names += (names.empty() ? "" : " ") + scene.Name();
        return names;
    }
    /// "ground eye", whichever of them is active.
    static std::string Shown(const std::string& scene) {
        // Relies on the order in the scene files, the eye first and the ground second; at() throws
        // for a scene with fewer roots, such as Dark. With just the eye active the result is "
        // eye", with a leading blank.
        const auto roots = SceneLoader::GetSceneByName(scene).Roots();
        return std::string(roots.at(1)->Active() ? "ground" : "") + (roots.at(0)->Active() ? " eye" : "");
    }
    // Asks the loader, not the world: a scene can be gone from the world while its asset is still
    // held.
    bool IsHeld(const std::string& scene) const {
        return manager->AssetDic.contains(MBundleManager::SetAssetName(Resource::GetScenePath(scene)));
    }
    SceneSets::Action Note() {
        // Records what is loaded at the moment of the callback, so a call that comes too early
        // shows up as a shorter list.
        return [this] { stood.push_back(Loaded()); };
    }

    engine::Ref<SceneLoader> loader;
    engine::Ref<SceneSets> sets;
    engine::Ref<SceneQueue> queue;
    engine::Ref<LuaManager> scripts;
    /// The loaded sets at each end of a request.
    std::vector<std::string> stood;
};

TEST_F(Scenes, ASetStandsWhenTheLastOneDoesAndShowsOne) {
    // The number is an index from 0 into the list, so B is the one shown and made the active
    // scene. The callback comes once for the whole set.
    sets->CreateAllSceneFunc({"A", "B"}, 1, Note());
    Step(8);
    EXPECT_THAT(stood, ElementsAre("A B"));
    EXPECT_EQ(Shown("A"), "");
    EXPECT_EQ(Shown("B"), "ground eye");
    EXPECT_EQ(engine::World::Current().ActiveScene().Name(), "B");
    EXPECT_EQ(sets->GetNowShow()->ScenPath, "B");

    sets->SetNowScene("A", true);
    EXPECT_EQ(Shown("A"), "ground eye");
    EXPECT_EQ(Shown("B"), "");
    sets->CreateAllSceneFunc({"A", "B"}, 0, Note());
    // The same set already stands, so the callback comes inside the call, without a frame.
    EXPECT_THAT(stood, ElementsAre("A B", "A B"));

    sets->CreateAllSceneFunc({"B"}, 0, Note());
    Step(3);
    // A is missing from the new set, so it is closed and its asset given back to the loader.
    EXPECT_FALSE(IsHeld("A"));
    sets->RemoveALLSceneFunc(Note());
    Step(3);
    EXPECT_THAT(stood, ElementsAre("A B", "A B", "B", ""));
}

TEST_F(Scenes, ALostCameraIsTold) {
    sets->CreateAllSceneFunc({"Blind", "Dark"}, 0, Note());
    Step(8);
    EXPECT_THAT(lines, testing::Contains("Scene Dark: none of its roots has a Camera"));
    EXPECT_THAT(lines, testing::Contains(testing::HasSubstr("Scene Blind: the MainCamera of Ground")));
}

TEST_F(Scenes, ChangesOfMindLeaveOneCopyOrNone) {
    // Changes the request after 0 to 7 frames, so that it hits the load at its various stages.
    for (int frames = 0; frames < 8; ++frames) {
        sets->CreateAllSceneFunc({"A"}, 0, {});
        Step(frames);
        sets->CreateAllSceneFunc({}, 0, {});
        sets->CreateAllSceneFunc({"A"}, 0, {});
        Step(10);
        // Closed and wanted again at once: a second copy would read "A A" here.
        EXPECT_EQ(Loaded(), "A") << frames;
        EXPECT_EQ(Shown("A"), "ground eye");

        sets->CreateAllSceneFunc({"A", "B"}, 0, {});
        Step(frames);
        sets->CreateAllSceneFunc({}, 0, {});
        Step(10);
        EXPECT_EQ(Loaded(), "") << frames;
        // Closed for good while possibly still loading: neither a scene nor a held asset may
        // remain.
        EXPECT_FALSE(IsHeld("A") || IsHeld("B")) << frames;
    }
}

TEST_F(Scenes, WhatWasClosedWithAllOthersComesBackWithItsBundle) {
    bool isBack = false;
    loader->UnloadAllScenes([&] { isBack = true; });
    // With nothing to close, the callback comes inside the call; with scenes loaded it takes
    // frames, as the second call shows.
    EXPECT_TRUE(isBack);
    sets->CreateAllSceneFunc({"A", "MapWorld"}, 0, {});
    Step(8);
    isBack = false;
    loader->UnloadAllScenes([&] { isBack = true; });
    EXPECT_FALSE(isBack);
    Step(2);
    EXPECT_TRUE(isBack);
    // MapWorld survives the closing of all scenes and keeps its asset, whereas A loses both.
    EXPECT_EQ(Loaded(), "MapWorld");
    EXPECT_TRUE(IsHeld("MapWorld"));
    EXPECT_FALSE(IsHeld("A"));

    // The set still names it, and lets go of it once more.
    loader->PrepareScene(
        "A", [] {}, false);
    Step(8);
    sets->CreateAllSceneFunc({"MapWorld"}, 0, {});
    Step(3);
    // The set drops its claim on the old A, but this A was loaded afresh through the loader and
    // must stay. It stands last because it came later.
    EXPECT_EQ(Loaded(), "MapWorld A");
    EXPECT_TRUE(IsHeld("A"));
    sets->CreateAllSceneFunc({"A", "MapWorld"}, 0, Note());
    // A set can take over a scene that the loader has prepared, without loading it again, so this
    // ends inside the call.
    EXPECT_THAT(stood, ElementsAre("MapWorld A"));
    EXPECT_EQ(Shown("A"), "ground eye");
}

TEST_F(Scenes, PreparedScenesTellAllWhoWait) {
    int calls = 0;
    const auto count = [&] { ++calls; };
    loader->PrepareScene(
        "A",
        [&] {
            ++calls;
            loader->PrepareScene("A", count, true);
        },
        true);
    loader->PrepareScene("A", count, true);
    Step(8);
    // Three calls: the first request, the second one for the same scene, and the one made from
    // inside the first callback.
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(Loaded(), "A");
    // The last argument true keeps the scene hidden once it is loaded. B, prepared with false
    // below, is shown.
    EXPECT_EQ(Shown("A"), "");
    // Only the part after the last slash counts as the scene's name.
    EXPECT_TRUE(SceneLoader::SceneIsFullyLoaded(std::vector<std::string>{"Some/A"}));
    // What is already loaded is left out, and the rest comes in reverse order.
    EXPECT_THAT(SceneLoader::GetNeedLoadScene({"A", "B", "C"}), ElementsAre("C", "B"));

    // A is not in the list and is closed, although the answer is false. B is not loaded by this
    // call, so it is prepared separately.
    EXPECT_FALSE(loader->CloseOtherScenes({"Some/B"}));
    loader->PrepareScene("B", count, false);
    Step(8);
    EXPECT_EQ(calls, 4);
    EXPECT_EQ(Loaded(), "B");
    EXPECT_EQ(Shown("B"), "ground eye");
    EXPECT_FALSE(IsHeld("A"));
}

/// Hears what scripts are told.
class SceneScripts : public Scenes {
protected:
    SceneScripts() {
        // The event is static and knows its listeners by their address, so the destructor has to
        // remove this one before the list it writes to is gone.
        GameLogic::onLoadOver.Add(this, [this](int id) { heard.push_back(std::to_string(id) + ": " + Loaded()); });
    }
    ~SceneScripts() override { GameLogic::onLoadOver.Remove(this); }
    std::vector<std::string> heard;
};

TEST_F(SceneScripts, OneOperationFollowsAnotherEachToItsEnd) {
    // There is nothing to go back from, and yet this operation must end, or the queue would never
    // reach the next.
    Run("scenefunction.BackScene()");
    Run("scenefunction.CreateAllScene({'A'}, 1, 0) scenefunction.CreateAllScene({'A', 'B'}, 2, 1)");
    Run("scenefunction.BackScene() scenefunction.CreateAllScene({'B'}, 3, 0)");
    // Requests are queued, so nothing is told while the scripts are still running.
    EXPECT_THAT(heard, ElementsAre());
    Step(20);
    // Each entry shows the scenes standing when that request ended. The BackScene between 2 and 3
    // is not reported, as it carries no id.
    EXPECT_THAT(heard, ElementsAre("1: A", "2: A B", "3: B"));

    // Requests for standing sets end inside the call, also several times in a row.
    Run("for id = 4, 6 do scenefunction.CreateAllScene({'B'}, id, 0) end");
    EXPECT_EQ(heard.back(), "6: B");
    EXPECT_EQ(heard.size(), 6u);
}

TEST_F(SceneScripts, ASceneThatTellsNobodyIsNamed) {
    Run("scenefunction.CreateAllScene({'Mute'}, 1, 0) scenefunction.CreateAllScene({}, 2, 0)");
    Step(8);
    // The end of a request is told by way of a GameLogic. Mute has none and the empty set has no
    // scene, so neither id is heard, and the log names the scene once.
    EXPECT_THAT(heard, ElementsAre());
    EXPECT_THAT(lines, testing::Contains(testing::HasSubstr("without a GameLogic")).Times(1));
}

TEST_F(SceneScripts, ScriptsShowScenesAndTheirCameras) {
    const auto cameras = engine::NewNode("Cameras")->Add<CameraManager>();
    Run("scenefunction.CreateAllScene({'A', 'B'}, 1, 0)");
    Step(8);
    // With false the scene is shown without its camera, which ChangeSceneCameraState then switches
    // separately. NeedLoadScenes is true for the set that stands and false for an empty one.
    Run("scenefunction.OnShowSceneAllObj('B', false) assert(scenefunction.NeedLoadScenes({'A', 'B'}))");
    EXPECT_EQ(Shown("A"), "");
    EXPECT_EQ(Shown("B"), "ground");
    Run("scenefunction.ChangeSceneCameraState(true)");
    EXPECT_EQ(Shown("B"), "ground eye");
    EXPECT_TRUE(cameras->CheckCameraIsTrue("B"));
    Run("scenefunction.ChangeSceneCameraState(false)");
    EXPECT_EQ(Shown("B"), "ground");
    EXPECT_FALSE(cameras->HasCurCamera());
    Run("scenefunction.ChangeSceneCameraState(true)");
    Run("scenefunction.OnCloseSceneAllObj('B') assert(not scenefunction.NeedLoadScenes({}))");
    EXPECT_EQ(Shown("B"), "");
    EXPECT_FALSE(cameras->HasCurCamera());

    // A scene may register a camera of its own that is no root.
    Run("scenefunction.CreateAllScene({'A', 'Dark'}, 2, 0)");
    Step(8);
    // The camera is registered under the scene's name but lives outside it, so showing Dark has to
    // find it through the manager and not among the scene's roots.
    cameras->AddCamera("Dark", engine::NewNode("Eye")->Add<engine::Camera>(), false);
    Run("scenefunction.OnShowSceneAllObj('Dark', true)");
    EXPECT_TRUE(cameras->HasCurCamera() && cameras->CheckCameraIsTrue("Dark"));
}

TEST_F(SceneScripts, TheCameraOfTheShownSceneIsTheCurrentOne) {
    const auto cameras = engine::NewNode("Cameras")->Add<CameraManager>();
    Register(*scripts->Lua(), SceneCameraFunction);
    Run("CameraFunction.OpenCurSceneCamera() CameraFunction.SetCameraPosition(1, 2, 3)");  // no scene yet
    EXPECT_TRUE(Logged("SetCameraPosition    NowSceneShow Is Null"));
    Run("scenefunction.CreateAllScene({'A', 'B'}, 1, 0)");
    Step(8);
    EXPECT_TRUE(cameras->CheckCameraIsTrue("A"));
    Run("scenefunction.OnShowSceneAllObj('B', true)");
    EXPECT_TRUE(cameras->CheckCameraIsTrue("B"));
    EXPECT_EQ(Shown("A"), "");
    EXPECT_EQ(Shown("B"), "ground eye");

    cameras->SetCurCameraFOV(50, "B");
    // Turns the camera by script and reads the resulting heading, which comes back between 0 and
    // 360.
    const auto turnedTo = [&](const std::string& arguments) {
        Run("CameraFunction.SetCameraRotate(" + arguments + ")");
        return cameras->GetCurCameraEulerAngles().y;
    };
    // 236 is the same as -124: with the fifth argument, -120 and 30 both end 4 degrees farther
    // from zero. Without it, 70 stays 70.
    EXPECT_NEAR(turnedTo("0, -120, 0, 0, 40"), 236, 1e-3f);
    EXPECT_NEAR(turnedTo("0, 30, 0, 0, 40"), 34, 1e-3f);
    EXPECT_NEAR(turnedTo("0, 70, 0, 0"), 70, 1e-3f);
    // The call that lacks a coordinate must not raise an error, since the second call in the same
    // script would then not run.
    Run("CameraFunction.SetCameraPosition(1, 2) CameraFunction.SetCameraPosition(4, 5, 6)");
    EXPECT_EQ(cameras->GetCurCameraPosition(), glm::vec3(4, 5, 6));
    Run("CameraFunction.SetCameraRotationAndfieldOfView(0, 20, 0, 0, 35)");
    EXPECT_EQ(cameras->GetCurCameraFOV(), 35);
    // In Lua 0 / 0 is not a number and 1 / 0 is infinite. Such values are ignored, and position,
    // heading and field of view stay at (4, 5, 6), 20 and 35.
    Run("CameraFunction.SetCameraPosition(0 / 0, 5, 6) CameraFunction.SetCameraRotate(0, 0 / 0, 0, 0)"
        "CameraFunction.SetCameraRotationAndfieldOfView(0, 0 / 0, 0, 0, 1 / 0)");
    EXPECT_EQ(cameras->GetCurCameraPosition(), glm::vec3(4, 5, 6));
    EXPECT_NEAR(cameras->GetCurCameraEulerAngles().y, 20, 1e-3f);
    EXPECT_EQ(cameras->GetCurCameraFOV(), 35);

    Run("SetUICameraOver = function() isThere = true end CameraFunction.SetCameraPosition(7, 8, 9, 0.1)");
    // Comes after the script has defined SetUICameraOver, so that the function is there to be
    // found.
    LuaCall::Init();
    loop.Step(0.1f);
    loop.Step(0.1f);
    // The variable is set by the callback alone, so this proves that the timed move reported its
    // end within two frames.
    Run("assert(isThere)");

    // At once: the windows would be drawn over its last picture, and vanish with it.
    Run("scenefunction.BackScene()");
    EXPECT_FALSE(cameras->HasCurCamera());
    Step(4);

    // The map is only hidden: its camera must let the windows draw by themselves, too.
    for (int visit = 0; visit < 2; ++visit) {
        // In the second round the map is already loaded and just hidden, and its camera has to
        // become current again all the same.
        Run("scenefunction.CreateAllScene({'MapWorld'}, 2, 0)");
        Step(8);
        EXPECT_TRUE(cameras->CheckCameraIsTrue("MapWorld"));
        EXPECT_EQ(Shown("MapWorld"), "ground eye");
        Run("scenefunction.BackScene()");
        EXPECT_FALSE(cameras->HasCurCamera());
    }
}

TEST_F(SceneScripts, AnOperationThatFailsHoldsUpNoOther) {
    // The queue still refers to the destroyed sets, so its operation throws. The error is logged
    // and the queue must remain usable.
    engine::DestroyNow(sets);
    Run("scenefunction.CreateAllScene({'A'}, 1, 0)");
    // Put on the queue's own node, where the next operations find it.
    sets = queue->GetNode().Add<SceneSets>();
    Run("scenefunction.CreateAllScene({'Missing'}, 2, 0) scenefunction.CreateAllScene({'A'}, 3, 0)");
    Step(10);
    EXPECT_TRUE(Logged("The object that a reference names is gone"));
    // Neither the operation that threw nor the one with a scene that does not exist is reported,
    // but the third runs to its end.
    EXPECT_THAT(heard, ElementsAre("3: A"));
}

TEST_F(SceneScripts, TheReturnToTheStartDropsWhatWaitsAndWhatIsOnItsWay) {
    // Ends the game after 0 to 5 frames, with one request possibly under way and another still
    // waiting.
    for (int frames = 0; frames < 6; ++frames) {
        Run("scenefunction.CreateAllScene({'A'}, 1, 0) scenefunction.CreateAllScene({'B'}, 2, 0)");
        TarvoSceneManager::Instance().SetFightStage(eFightStage::Fight);
        Step(frames);
        engine::DestroyNow(Game::Instance->GetNode());
        // The scene manager is a singleton that outlives the game node, so it has to be reset when
        // the game goes.
        EXPECT_EQ(TarvoSceneManager::Instance().SceneId, -1);
        EXPECT_EQ(TarvoSceneManager::Instance().GetFightStage(), eFightStage::None);
        // Depending on the number of frames, the old game may already have finished a request.
        // Only what comes after the restart counts.
        heard.clear();
        StartGame();
        Run("scenefunction.BackScene() scenefunction.CreateAllScene({'MapWorld'}, 7, 0)");
        Step(10);
        EXPECT_THAT(heard, ElementsAre("7: MapWorld")) << frames;
        // BackScene hides the map without removing it, so it is removed by hand; otherwise the
        // next round would begin with it standing.
        engine::World::Current().RemoveScene(SceneLoader::GetSceneByName("MapWorld"));
    }
}

TEST_F(Scenes, ScriptsKeepAPictureAndLetItGo) {
    const engine::Display display(loop, {engine::DeviceKind::Null, 32, 18, "Test"});
    const char* path = "Effect_/Dissolve.prefab";
    const auto cameras = engine::NewNode("Cameras")->Add<CameraManager>();
    cameras->AddCamera("Eye", engine::NewNode("Eye")->Add<engine::Camera>(), true);
    // The scripts count both callbacks, which have to exist before LuaCall::Init.
    Run("over, gone = 0, 0 function ScreenCaptureOver() over = over + 1 end function DissolveOver() gone = gone + 1 "
        "end");
    LuaCall::Init();
    Run("scenefunction.CreateScreenCaptureEffect 'Effect_/Dissolve.prefab' scenefunction.OpenScreenCaptureEffect()");
    // 15 frames are 1.5 s, longer than the effect's duration of 1 s.
    Step(15);
    Run("assert(over == 1 and gone == 0)");
    Run("scenefunction.OpenScreenCaptureEffect()");
    Step(15);
    // The first opening captures the picture and calls ScreenCaptureOver, the second dissolves it
    // and calls DissolveOver. Afterwards the instance is gone and the prefab's load has been given
    // back.
    Run("assert(over == 1 and gone == 1)");
    EXPECT_FALSE(ScreenCaptureEffect::instance);
    EXPECT_FALSE(manager->AssetDic.contains(MBundleManager::SetAssetName(path)));

    Run("scenefunction.CreateScreenCaptureEffect 'Nothing.prefab'");
    Step(3);
    EXPECT_TRUE(Logged("CreateScreenCaptureEffect resObj is null ; bundle:Nothing.prefab"));
    Run("scenefunction.CreateScreenCaptureEffect 'Effect_/Bare.prefab'");
    Step(3);
    // A prefab that loads but lacks the component is told apart in the log from one that does not
    // exist.
    EXPECT_TRUE(Logged("Effect_/Bare.prefab has no ScreenCaptureEffect"));
}

}  // namespace
