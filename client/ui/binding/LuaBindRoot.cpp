/*
 * Binds the nodes of one group below an object to a path joined from the parent's path and the
 * root's own. Each operation searches for the nodes afresh, so no list of them can go stale. The
 * joined path is stored before nodes are bound, since CreateBind is given it.
 */
#include "client/ui/binding/LuaBindRoot.h"

#include "client/ui/binding/LuaBindData.h"
#include "engine/object/Node.h"

namespace client {

std::string LuaBindRoot::PathBelow(const std::string& dad) const {
    // An empty part adds no slash: "a" and "b" give "a/b", "a" and "" give "a".
    return dad.empty() ? path : path.empty() ? dad : dad + "/" + path;
}

void LuaBindRoot::Rebind(const std::string& dad, bool isRemove) {
    thisPath = PathBelow(dad);
    for (const auto& node : Nodes()) {
        if (!node || node->InType != OutType) continue;
        node->RemoveBind(isRemove, false);
        node->CreateBind(thisPath);
    }
}

void LuaBindRoot::SetDadPath(const std::string& dad) {
    const std::string now = PathBelow(dad);
    // Bindings made under a different path are dropped before the new ones are made.
    if (!thisPath.empty() && thisPath != now) CleanBind(true, false);
    thisPath = now;
    ResetBind();
}

void LuaBindRoot::CleanDadPath(bool isRemove, bool isForce) {
    CleanBind(isRemove, isForce);
    thisPath.clear();
}

void LuaBindRoot::ResetBind() {
    for (const auto& node : Nodes())
        if (node && node->InType == OutType) node->CreateBind(thisPath);
}

void LuaBindRoot::CleanBind(bool isRemove, bool isForce) {
    for (const auto& node : Nodes())
        if (node && (isForce || node->InType == OutType)) node->RemoveBind(isRemove, isForce);
}

std::vector<engine::Ref<LuaBindData>> LuaBindRoot::Nodes() const {
    auto nodes = GetNode().GetAllBelow<LuaBindData>(engine::Search::All);
    std::erase_if(nodes, [this](const auto& node) {
        return &node->GetNode() == &GetNode() && node->PropertyName == BindRootProperty;
    });
    return nodes;
}

}  // namespace client
