/*
 * Sets up the single running Game with its fixed nodes, and passes ticks, resets and destruction
 * on to the managers in mMgrList, in list order. BecomeInstance has to succeed before other code
 * can reach the game through Instance.
 */
#include "client/core/Game.h"

#include <utility>

#include "client/core/IManager.h"
#include "client/core/Logger.h"
#include "engine/run/Loop.h"

namespace client {

bool Game::BecomeInstance() {
    if (Instance) {
        Logger::Error("ERROR!!!!!!!!!!!!!!!!!!! Game has been created");
        return false;
    }
    Instance = this;
    engine::World& world = engine::World::Current();
    world.KeepThroughLoads(GetNode());

    // The pairs hold references to the members, so assigning to `place` below fills the member
    // itself.
    const std::pair<engine::Ref<engine::Node>&, const char*> own[] = {{managerObj, "Manager"},
                                                                      {CacheTransform, "Cache"},
                                                                      {FightCellRoot, "Fightcell"},
                                                                      {FightArrowRoot, "FightArrow"},
                                                                      {ShadowRoot, "ShadowRoot"}};
    for (const auto& [place, name] : own) place = engine::NewNode(name, GetNode());

    const std::pair<engine::Ref<engine::Node>&, const char*> kept[] = {
        {OtherPlayerRoot, "OtherPlayerRoot"}, {NpcRoot, "NpcRoot"}, {EffectRoot, "EffectRoot"}};
    for (const auto& [root, name] : kept) {
        // A root that is already set stays untouched, and this loop does not ask the world to keep
        // it.
        if (root) continue;
        root = engine::NewNode(name);
        world.KeepThroughLoads(*root);
    }
    return true;
}

void Game::TickManagers() {
    for (IManager* manager : mMgrList) {
        // The try stands inside the loop so that one failing manager does not cost the others
        // their tick.
        try {
            manager->Tick(engine::Time().delta);
        } catch (...) {
            Logger::Error("mMgrList.tick is error!");
        }
    }
}

void Game::OnDestroy() {
    // The list is emptied before the first Destroy runs, so code called from there finds no
    // managers in MgrList().
    for (IManager* manager : std::exchange(mMgrList, {})) manager->Destroy();
}

void Game::QuitGame() {
    // Goes straight to the engine's log, past Logger and its switches.
    engine::LogError("主动退出游戏");
    engine::Loop::Current().Quit();
}

void Game::BeforeStartLoading() {
    for (IManager* manager : mMgrList) manager->Reset();
}

}  // namespace client
