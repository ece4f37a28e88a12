/*
 * Keeps a small set of arrows under the game's arrow root and addresses them by index. CreateArrow
 * must have run before the other calls show anything, since they go through Find and do nothing
 * without an arrow. The nodes are switched on and off rather than made anew.
 */
#include "client/field/FightArrowManager.h"

#include "client/core/Game.h"
#include "client/field/ArrowRenderer.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace client {

constexpr int ArrowCount = 2;

void FightArrowManager::CreateArrow(const std::vector<std::string>& ArrowsPath) {
    // Arrows of a game that was left for the start-up scene are gone with it.
    std::erase_if(mArrows, [](const auto& arrow) { return !arrow; });
    // One arrow that is still alive is enough to keep everything as it is, even when other paths
    // are given.
    if (!mArrows.empty() || ArrowsPath.empty()) return;
    mLoads.clear();
    for (int i = 0; i < ArrowCount; ++i) {
        const auto node = engine::NewNode("ArrowRoot" + std::to_string(i), Game::Instance->FightArrowRoot);
        mArrows.push_back(node->Add<ArrowRenderer>());
        if (!LoadParts(*mArrows.back(), ArrowsPath)) return;
        node->SetActive(false);
    }
}

// The first path fills the head and each later one the segment, so of three paths the last would
// win. Only the head is required. It is checked right after each load, which relies on
// LoadTicket::Now calling back before it returns.
bool FightArrowManager::LoadParts(ArrowRenderer& arrow, const std::vector<std::string>& paths) {
    for (std::size_t i = 0; i < paths.size(); ++i) {
        const std::string& path = paths[i];
        auto& part = i == 0 ? arrow.head : arrow.segment;
        mLoads.push_back(LoadTicket::Now(path, [&](const std::shared_ptr<engine::Asset>& asset) {
            part = std::dynamic_pointer_cast<engine::Template>(asset);
        }));
        if (arrow.head) continue;
        engine::LogError("LoadSync resObj is null ; bundle:" + path);
        return false;
    }
    return true;
}

ArrowRenderer* FightArrowManager::Find(int nType) const {
    if (nType < 0 || static_cast<std::size_t>(nType) >= mArrows.size()) return nullptr;
    const auto arrow = mArrows[static_cast<std::size_t>(nType)];
    return arrow ? &*arrow : nullptr;
}

void FightArrowManager::ActiveArrows(int nType, bool state) {
    if (const ArrowRenderer* arrow = Find(nType)) arrow->GetNode().SetActive(state);
}

void FightArrowManager::SetArrowPos(int nType, glm::vec3 start, glm::vec3 end) {
    ArrowRenderer* arrow = Find(nType);
    if (!arrow) return;
    arrow->GetNode().SetActive(true);
    arrow->SetPositions(start, end);
}

}  // namespace client
