/*
 * Builds a node's path from the path above it and ties the node to its binding in LuaBindManager.
 * A changed path drops the old binding; CreateBind then makes the next, whose constructor calls
 * SetBindId.
 */
#include "client/ui/binding/LuaBindData.h"

#include "client/core/Logger.h"
#include "client/ui/StackLayout.h"
#include "client/ui/binding/BaseBinding.h"
#include "client/ui/binding/LuaBindManager.h"
#include "engine/object/Node.h"

namespace client {

bool LuaBindData::SetDadPath(const std::string& dad) {
    if (dad == oldDad) return false;
    oldDad = dad;
    const bool hadPath = !thisPath.empty();
    if (hadPath) RemoveBind(true, false);
    // "Bag" above and "Items" here give "Bag/Items".
    thisPath = dad.empty() ? luaValuePath : dad + "/" + luaValuePath;
    return hadPath;
}

void LuaBindData::CreateBind(const std::string&) {}

void LuaBindData::RemoveBind(bool isRemove, bool isForce) {
    LuaBindManager::RemoveBindObj(*this, isRemove, isForce);
}

void LuaBindData::SetBindId(int id) {
    // The 0 of a node never bound matches nothing, as guids start at 1000.
    if (const auto old = LuaBindManager::Retire(bindGuid, true))
        Logger::Error("UIBIND SetBind same!id={0},name={1}", bindGuid, old->GetGameObj()->Name());
    bindGuid = id;
}

void LuaBindData::OnDestroy() {
    LuaBindManager::Retire(bindGuid, true);
}

void LuaBindCell::CreateBind(const std::string& dad) {
    SetDadPath(dad);
    LuaBindManager::CreateBindObj(*this);
}

void LuaBindCell::ResetLayout() const {
    StackLayout::ResetAround(GetNode());
}

}  // namespace client
