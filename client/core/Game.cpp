#include "client/core/Game.h"

#include <utility>

#include "client/core/EventSystem.h"
#include "client/core/GameSetting.h"
#include "client/core/IManager.h"
#include "client/core/Logger.h"
#include "engine/input/Input.h"
#include "engine/run/Loop.h"

namespace client {

void Game::OnCreate() {
    if (Instance) {
        Logger::Error("ERROR!!!!!!!!!!!!!!!!!!! Game has been created");
        return;
    }
    Instance = this;
    GameSteps::Set(GameStep::Managers, &Game::TickManagers);
    GameSteps::Set(GameStep::BackKey, [](Game& game) {
        if (engine::Input::Current().IsPressed(engine::Key::Escape)) GameSteps::Run(GameStep::ExitPlatform, game);
    });

    GameSteps::Run(GameStep::ClearBundleCache, *this);
    EventSystem::Instance();
    GameSteps::Run(GameStep::CreateCameraStack, *this);

    managerObj = engine::NewNode("Manager", GetNode());
    CacheTransform = engine::NewNode("Cache", GetNode());
    FightCellRoot = engine::NewNode("Fightcell", GetNode());
    FightArrowRoot = engine::NewNode("FightArrow", GetNode());
    GameSteps::Run(GameStep::AttachScriptHost, *this);
    GameSteps::Run(GameStep::AttachInput, *this);

    const std::pair<engine::Ref<engine::Node>&, const char*> kept[] = {
        {OtherPlayerRoot, "OtherPlayerRoot"}, {NpcRoot, "NpcRoot"}, {EffectRoot, "EffectRoot"}};
    for (const auto& [root, name] : kept) {
        if (root) continue;
        root = engine::NewNode(name);
        engine::World::Current().KeepThroughLoads(*root);
    }
    GameSteps::Run(GameStep::StartPlatform, *this);

    if (IManager* effects = Links.effectManager ? Links.effectManager() : nullptr) mMgrList = {effects};
    ShadowRoot = engine::NewNode("ShadowRoot", GetNode());
    engine::World::Current().KeepThroughLoads(GetNode());
}

void Game::OnStart() {
    if (GameSetting::Instance) Logger::LogLevel = GameSetting::Instance->LogLevel;
}

void Game::OnFrame() {
    if (Instance == *this) GameSteps::RunGuarded(GameStep::BackKey, GameStep::LipSync, *this);
}

void Game::OnLate() {
    if (Instance == *this) GameSteps::RunGuarded(GameStep::LateInput, GameStep::Clicks, *this);
}

void Game::OnDestroy() {
    for (IManager* manager : std::exchange(mMgrList, {})) manager->Destroy();
}

void Game::TickManagers() {
    for (IManager* manager : mMgrList) {
        try {
            manager->Tick(engine::Time().delta);
        } catch (...) {
            Logger::Error("mMgrList.tick is error!");
        }
    }
}

void Game::openDownload() {
    isOpenDownload = true;
    GameSteps::Run(GameStep::OpenDownload, *this);
}

void Game::closeDownload() {
    isOpenDownload = false;
    GameSteps::Run(GameStep::CloseDownload, *this);
}

void Game::QuitGame() {
    engine::LogError("主动退出游戏");
    engine::Loop::Current().Quit();
}

void Game::EnterStartup() {
    GameSteps::Run(GameStep::LogoutUser, *this);
    engine::DestroyNow(GetNode());
    GameSteps::Run(GameStep::LoadStartupScene, *this);
}

void Game::BeforeStartLoading() {
    for (IManager* manager : mMgrList) manager->Reset();
}

engine::Routine Game::SendCheckVersionCoroutine(std::string language, std::string platform, std::string channel,
                                                std::string bigVersion) {
    const std::string subChannel = Links.serviceId ? Links.serviceId() : "";
    std::shared_ptr<VersionCheck> check;
    if (Links.checkVersion) check = Links.checkVersion(language, platform, channel, bigVersion, subChannel);
    const auto isDone = [check] { return !check || check->isDone; };
    co_await engine::Until(isDone);

    std::int32_t result = -2;
    if (check && check->hasReply) {
        result = check->errorCode == 0 && check->reply ? check->reply->hasNewVersion : -1;
        if (check->errorCode != 0 || !check->reply) {
            Logger::Error("{0} {1} {2} {3}", language, platform, channel, bigVersion);
            if (check->errorCode != 0)
                Logger::Error("----SendCheckVersionCoroutine----msg.ErrorCode:{0}", check->errorCode);
            else
                Logger::Error("----SendCheckVersionCoroutine----msg.Response == null");
        }
    }
    if (Links.onDirectoryCheck) Links.onDirectoryCheck(result);
}

}  // namespace client
