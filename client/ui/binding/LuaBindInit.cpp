#include "client/ui/binding/LuaBindInit.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/lua/ProxyLuaCall.h"
#include "client/ui/UiLoadPrefab.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/base/Log.h"
#include "engine/object/Broadcast.h"
#include "engine/object/Node.h"

namespace client {

using engine::Search;

namespace {

bool IsInsideGroup(const LuaBindData& node) {
    for (const engine::Node* place = &node.GetNode(); place; place = place->Parent().Get())
        for (const auto& root : place->GetAll<LuaBindRoot>())
            if (root->OutType == node.InType) return true;
    return false;
}

/// Logs nodes whose group no LuaBindRoot has, mostly a misspelling: they would stay without a value. Cells of lists get
/// their path from the list.
void TellUngrouped(const engine::Node& window) {
    for (const auto& node : window.GetAllBelow<LuaBindData>(Search::All))
        if (node->GetBindId() == 0 && !engine::As<LuaBindIndex>(node) && !IsInsideGroup(*node))
            Logger::Error("{0}: no LuaBindRoot here or above has the OutType {1}", node->GetNode().Path(),
                          node->InType);
}

/// Logs roots for which the window has no path, mostly because of a misspelt InType.
void TellPathless(const LuaBindInit& window) {
    for (const auto& root : window.GetNode().GetAllBelow<LuaBindRoot>(Search::All)) {
        const bool hasPath = root->InType.empty() || !root->GetThisPath().empty() ||
                             std::ranges::find(window.luaTypes, root->InType) != window.luaTypes.end() ||
                             root->GetNode().Get<LuaBindData>();
        if (!hasPath)
            Logger::Error("{0}: the luaTypes of the window lack the InType {1}", root->GetNode().Path(), root->InType);
    }
}

}  // namespace

std::string LuaBindInit::GetPath(const std::string& type) const {
    // The last of several wins.
    for (std::size_t i = std::min(luaTypes.size(), luaPaths.size()); i-- > 0;)
        if (luaTypes[i] == type) return luaPaths[i];
    return {};
}

void LuaBindInit::OnCreate() {
    try {
        if (!UIInitLuaFunc.empty()) ProxyLuaCall().CallOrTell(&GetNode(), UIInitLuaFunc);
        for (const auto& root : GetNode().GetAllBelow<LuaBindRoot>(Search::All))
            if (const std::string path = GetPath(root->InType); !path.empty()) root->SetDadPath(path);
        TellPathless(*this);
        for (const auto& area : GetNode().GetAllBelow<UiLoadPrefab>(Search::All)) area->LoadPrefab();
        TellUngrouped(GetNode());
        LuaBindManager::Flush2Lua();
    } catch (...) {
        Logger::Error("{0}", engine::CaughtText());
    }
}

void LuaBindInit::OnDestroy() {
    try {
        for (const auto& node : GetNode().GetAllBelow<LuaBindData>(Search::All)) node->RemoveBind(true, false);
        LuaBindManager::Flush2Lua();
        // Components that load something by its path have an operation of this name.
        engine::Broadcast(GetNode(), "UnLoadBundle");
    } catch (...) {
        Logger::Error("{0}", engine::CaughtText());
    }
}

}  // namespace client
