#include <gmock/gmock.h>

#include "client/core/EventSystem.h"
#include "client/core/Game.h"
#include "client/core/GameLogic.h"
#include "client/core/IManager.h"
#include "engine/input/Input.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class RootObject : public testing::Test, public IManager {
protected:
    void SetUp() override {
        for (int i = 0; i < static_cast<int>(GameStep::Count); ++i)
            GameSteps::Set(static_cast<GameStep>(i), [this, i](Game&) { Note(std::to_string(i)); });
        Game::Links = {};
        Game::Links.effectManager = [this] { return this; };
        game = engine::NewNode("Game")->Add<Game>();
    }
    void TearDown() override {
        engine::DestroyNow(game->GetNode());
        for (int i = 0; i < static_cast<int>(GameStep::Count); ++i) GameSteps::Set(static_cast<GameStep>(i), nullptr);
        Game::Links = {};
    }

    void Note(std::string what) { steps.push_back(std::move(what)); }
    static std::string Name(GameStep step) { return std::to_string(static_cast<int>(step)); }

    void Init() override { Note("init"); }
    void Reset() override { Note("reset"); }
    void Tick(float) override {
        Note("tick");
        throw std::runtime_error("boom");
    }
    void Destroy() override { Note("destroy"); }

    engine::Loop loop;
    engine::Ref<Game> game;
    std::vector<std::string> steps;
    LogCapture log;
};

TEST_F(RootObject, RunsTheFrameInOrderWhateverThrows) {
    EXPECT_THAT(steps, ElementsAre("0", "1", "2", "3", "4"));
    steps.clear();
    engine::Input::Current().Push({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::Escape});
    engine::Input::Current().NextFrame();
    GameSteps::Set(GameStep::Objects, [](Game&) { throw std::runtime_error("objects"); });
    loop.Step();
    const auto grids = static_cast<int>(GameStep::Grids);
    EXPECT_THAT(steps,
                ElementsAre(Name(GameStep::ExitPlatform), "tick", std::to_string(grids), std::to_string(grids + 1),
                            std::to_string(grids + 2), std::to_string(grids + 3), Name(GameStep::Input),
                            Name(GameStep::IrregularGrids), Name(GameStep::LipSync), Name(GameStep::LateInput),
                            Name(GameStep::LateObjects), Name(GameStep::HeadHeights), Name(GameStep::Clicks)));
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] mMgrList.tick is error!", "exception objects"));
}

TEST_F(RootObject, ASecondOneChangesNothing) {
    steps.clear();
    const auto second = engine::NewNode("Game")->Add<Game>();
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] ERROR!!!!!!!!!!!!!!!!!!! Game has been created"));
    EXPECT_THAT(steps, IsEmpty());
    EXPECT_EQ(second->GetNode().ChildCount(), 0);
    engine::DestroyNow(second);
    EXPECT_EQ(Game::Instance, game);
    EXPECT_THAT(steps, IsEmpty());
}

TEST_F(RootObject, ReturnsToTheStartUpScene) {
    GameSteps::Set(GameStep::LoadStartupScene, [this](Game&) {
        EXPECT_FALSE(game);
        game = engine::NewNode("Game")->Add<Game>();
    });
    const auto oldEffects = game->EffectRoot;
    steps.clear();
    game->EnterStartup();
    EXPECT_THAT(steps, ElementsAre(Name(GameStep::LogoutUser), "destroy", "0", "1", "2", "3", "4"));
    EXPECT_EQ(Game::Instance, game);
    EXPECT_THAT(game->MgrList(), ElementsAre(this));
    EXPECT_TRUE(oldEffects);
    EXPECT_NE(game->EffectRoot, oldEffects);
}

TEST_F(RootObject, TellsScriptsWhatTheDirectoryAnswers) {
    struct Case {
        VersionCheck answer;
        int result;
    };
    const VersionReply newer{.hasNewVersion = 1};
    std::vector<int> results;
    Game::Links.onDirectoryCheck = [&](int result) { results.push_back(result); };
    for (const auto& [answer, result] : {Case{{true, false, 0, {}}, -2}, Case{{true, true, 5, newer}, -1},
                                         Case{{true, true, 0, {}}, -1}, Case{{true, true, 0, newer}, 1}}) {
        const auto check = std::make_shared<VersionCheck>();
        Game::Links.checkVersion = [check](auto...) { return check; };
        engine::Start(game, game->SendCheckVersionCoroutine("Cn", "Android", "x", "1.0.0"));
        loop.Step();
        EXPECT_THAT(results, IsEmpty());
        *check = answer;
        loop.Step();
        EXPECT_THAT(std::exchange(results, {}), ElementsAre(result));
    }
}

TEST_F(RootObject, TellsThatASceneStandsEvenWhenItGoesAtOnce) {
    std::vector<std::string> told;
    std::function<void()> loaded;
    Game::Links.preloadFight = [&](auto done) { loaded = done; };
    Game::Links.createSceneOver = [&](int scene) { told.push_back("script " + std::to_string(scene)); };
    const int key = 0;
    EventSystem::Instance().RegEventExt(EventID::Event_SceneLoadOver, &key,
                                        [&](std::uint64_t scene) { told.push_back("event " + std::to_string(scene)); });
    const auto logic = engine::NewNode("Scene")->Add<GameLogic>();
    logic->LoadOver();
    EXPECT_THAT(told, IsEmpty());
    engine::DestroyNow(logic);
    loaded();
    loop.Step();
    EXPECT_THAT(told, ElementsAre("event 18446744073709551615", "script -1"));
    EventSystem::DestroyInstance();
}

}  // namespace
