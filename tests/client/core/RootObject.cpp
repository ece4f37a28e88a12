#include <gmock/gmock.h>

#include "client/core/EventSystem.h"
#include "client/core/GameLogic.h"
#include "client/core/IManager.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/core/PlainGame.h"

using namespace client;
using testing::ElementsAre;

namespace {

class Manager : public IManager {
public:
    std::vector<std::string> calls;

    void Init() override {}
    void Reset() override { calls.push_back("reset"); }
    void Tick(float) override {
        calls.push_back("tick");
        throw std::runtime_error("boom");
    }
    void Destroy() override { calls.push_back("destroy"); }
};

class ManagingGame : public PlainGame {
public:
    static inline Manager first, second;

protected:
    void OnCreate() override {
        if (BecomeInstance()) mMgrList = {&first, &second};
    }
    void OnFrame() override { TickManagers(); }
};

TEST(RootObject, RunsItsManagersWhateverTheyThrow) {
    engine::Loop loop;
    LogCapture log;
    const auto game = engine::NewNode("Game")->Add<ManagingGame>();
    loop.Step();
    EXPECT_THAT(log.Take(),
                ElementsAre("error [Error] mMgrList.tick is error!", "error [Error] mMgrList.tick is error!"));
    game->BeforeStartLoading();
    engine::DestroyNow(game);
    EXPECT_THAT(ManagingGame::second.calls, ElementsAre("tick", "reset", "destroy"));
}

TEST(RootObject, ASecondOneChangesNothing) {
    engine::Loop loop;
    LogCapture log;
    const auto game = engine::NewNode("Game")->Add<PlainGame>();
    const auto second = engine::NewNode("Game")->Add<PlainGame>();
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] ERROR!!!!!!!!!!!!!!!!!!! Game has been created"));
    EXPECT_EQ(second->GetNode().ChildCount(), 0);
    engine::DestroyNow(second);
    EXPECT_EQ(Game::Instance, game);
}

TEST(RootObject, TellsThatASceneStandsEvenWhenItGoesAtOnce) {
    engine::Loop loop;
    engine::NewNode("Game")->Add<PlainGame>();
    std::vector<std::string> told;
    std::function<void()> loaded;
    Game::Links.preloadFight = [&](auto done) { loaded = done; };
    Game::Links.createSceneOver = [&](int scene) { told.push_back("script " + std::to_string(scene)); };
    const int key = 0;
    EventSystem::Instance().RegEventExt(EventID::Event_SceneLoadOver, &key,
                                        [&](std::uint64_t scene) { told.push_back("event " + std::to_string(scene)); });
    const auto logic = engine::NewNode("Scene")->Add<GameLogic>();
    logic->LoadOver();
    EXPECT_THAT(told, testing::IsEmpty());
    engine::DestroyNow(logic);
    loaded();
    loop.Step();
    EXPECT_THAT(told, ElementsAre("event 18446744073709551615", "script -1"));
    EventSystem::DestroyInstance();
    Game::Links = {};
}

}  // namespace
