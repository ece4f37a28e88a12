#include "client/core/CoreTypes.h"
#include "client/core/GameLogic.h"
#include "client/resources/ResourceLinks.h"
#include "client/resources/vessa/Asset.h"
#include "client/scenes/SceenNode.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

class Scenes : public ContentTree {
protected:
    void SetUp() override {
        engine::RegisterRenderTypes(engine::Types::All());
        RegisterCoreTypes(engine::Types::All());
        for (const char* name : {"A", "B", "MapWorld"})
            Write("Scene/" + std::string(name) + ".scene",
                  R"({"roots": [{"name": "Eye", "components": [{"Camera": {}}]}, {"name": "Ground"}]})");
        engine::World& world = engine::World::Current();
        const auto startup = world.AddScene("Startup");
        world.FinishScene(startup);
        world.RemoveScene(world.Scenes().front());
        Open();
        engine::NewNode("Game")->Add<PlainGame>();
        auto& links = ResourceLinks::Current() = {};
        links.AddCamera = [this](const std::string& name, auto camera, bool) { cameras.emplace(name, camera); };
        links.RemoveCamera = [this](const std::string& name) { cameras.erase(name); };
        links.OpenCamera = [this](const std::string& name) { current = name; };
        links.CloseCameraByName = [this](const std::string& name) {
            if (current == name) current.clear();
        };
        links.HasCurCamera = [this] { return !current.empty(); };
        links.CheckCameraIsTrue = [this](const std::string& name) { return current == name; };
        links.DequeueSceneOperation = [this] { queue.push_back(Loaded()); };
    }
    void TearDown() override { ResourceLinks::Current() = {}; }

    /// "A B", in the order in which they came.
    static std::string Loaded() {
        std::string names;
        for (const auto scene : engine::World::Current().Scenes())
            if (scene.IsLoaded() && scene.Name() != "Startup") names += (names.empty() ? "" : " ") + scene.Name();
        return names;
    }
    static bool IsGroundShown(const std::string& scene) {
        return MBundleManager::GetSceneByName(scene).Roots().at(1)->Active();
    }
    bool IsHeld(const std::string& scene) const {
        return manager->AssetDic.contains(MBundleManager::SetAssetName(Resource::GetScenePath(scene)));
    }

    std::map<std::string, engine::Ref<engine::Camera>> cameras;
    std::string current;
    /// What was loaded each time an operation of the queue ended.
    std::vector<std::string> queue;
};

TEST_F(Scenes, ASetStandsWhenTheLastOneDoesAndShowsOne) {
    manager->CreateAllSceneFunc({"A", "B"}, 1);
    Step(8);
    EXPECT_THAT(queue, ElementsAre("A B"));
    EXPECT_FALSE(IsGroundShown("A"));
    EXPECT_TRUE(IsGroundShown("B"));
    EXPECT_EQ(cameras.size(), 2u);
    EXPECT_EQ(current, "B");
    EXPECT_EQ(engine::World::Current().ActiveScene().Name(), "B");

    manager->SetNowScene("A", true);
    EXPECT_TRUE(IsGroundShown("A"));
    EXPECT_FALSE(IsGroundShown("B"));
    EXPECT_EQ(current, "A");

    manager->CreateAllSceneFunc({"A", "B"}, 0);
    EXPECT_THAT(queue, ElementsAre("A B", "A B"));
}

TEST_F(Scenes, MakingPlaceForTheNextSetEndsNoOperation) {
    manager->CreateAllSceneFunc({"A"}, 0);
    Step(8);
    manager->CreateAllSceneFunc({"B"}, 0);
    Step(8);
    EXPECT_THAT(queue, ElementsAre("A", "B"));
    EXPECT_FALSE(IsHeld("A"));
    manager->RemoveALLSceneFunc();
    Step(3);
    EXPECT_THAT(queue, ElementsAre("A", "B", ""));
    EXPECT_THAT(cameras, IsEmpty());
}

TEST_F(Scenes, ChangesOfMindLeaveOneCopyOrNone) {
    for (int frames = 0; frames < 8; ++frames) {
        manager->CreateAllSceneFunc({"A"}, 0);
        Step(frames);
        manager->CreateAllSceneFunc({}, 0);
        manager->CreateAllSceneFunc({"A"}, 0);
        Step(10);
        EXPECT_EQ(Loaded(), "A") << frames;
        EXPECT_EQ(cameras.size(), 1u);
        EXPECT_TRUE(IsGroundShown("A"));

        manager->CreateAllSceneFunc({"A", "B"}, 0);
        Step(frames);
        manager->CreateAllSceneFunc({}, 0);
        Step(10);
        EXPECT_EQ(Loaded(), "") << frames;
        EXPECT_FALSE(IsHeld("A") || IsHeld("B")) << frames;
    }
}

TEST_F(Scenes, WhatWasClosedWithAllOthersComesBack) {
    bool isBack = false;
    manager->UnloadAllScenes([&] { isBack = true; });
    EXPECT_TRUE(isBack);
    manager->CreateAllSceneFunc({"A", "MapWorld"}, 0);
    Step(8);
    isBack = false;
    manager->UnloadAllScenes([&] { isBack = true; });
    EXPECT_FALSE(isBack);
    Step(2);
    EXPECT_TRUE(isBack);
    EXPECT_EQ(Loaded(), "MapWorld");
    EXPECT_TRUE(IsHeld("MapWorld"));
    EXPECT_FALSE(IsHeld("A"));

    const auto old = cameras["A"];
    manager->CreateAllSceneFunc({"A", "MapWorld"}, 0);
    Step(8);
    EXPECT_TRUE(IsGroundShown("A"));
    EXPECT_TRUE(cameras["A"]);
    EXPECT_NE(cameras["A"], old);
}

TEST_F(Scenes, PreparedScenesTellAllWhoWait) {
    int calls = 0;
    manager->PrepareScene(
        "A", [&] { ++calls; }, true);
    manager->PrepareScene(
        "A", [&] { ++calls; }, true);
    Step(8);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(IsGroundShown("A"));
    EXPECT_TRUE(manager->SceneIsFullyLoaded(std::vector<std::string>{"Some/A"}));
    EXPECT_THAT(manager->GetNeedLoadScene({"A", "B", "C"}), ElementsAre("C", "B"));
    EXPECT_FALSE(manager->CloseOtherScenes({"Some/B"}));
    manager->PrepareScene(
        "B", [&] { ++calls; }, false);
    Step(8);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(Loaded(), "B");
    EXPECT_TRUE(IsGroundShown("B"));
}

}  // namespace
