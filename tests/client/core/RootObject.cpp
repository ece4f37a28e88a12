/*
 * Checks that the game's root object keeps its managers running when they throw, and that a second
 * root object leaves the first in place. Manager records its calls, and LogCapture shows what was
 * reported.
 */
#include <gmock/gmock.h>

#include "client/core/EventSystem.h"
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
        // Thrown after the call is recorded, so the log and the list can both be checked.
        throw std::runtime_error("boom");
    }
    void Destroy() override { calls.push_back("destroy"); }
};

class ManagingGame : public PlainGame {
public:
    // Static, so the recorded calls can still be read when the game is destroyed.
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
    // The second manager got its tick although the first had thrown. The reset comes from
    // BeforeStartLoading and the destroy from DestroyNow.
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
    // Destroying the rejected object must not clear the instance.
    EXPECT_EQ(Game::Instance, game);
}

}  // namespace
