/*
 * Binds a list cell under a path that contains its place: the index is filled into thisPath to
 * give luaPath, from which the bindings are made. A new index normally drops the old bindings
 * first, but a cell with a LuaBindRoot can be moved in one step by Rebind.
 */
#include "client/ui/binding/LuaBindIndex.h"

#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/base/Format.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void LuaBindIndex::SetIndex(int index) {
    if (mIndex != -1) CleanBind(true, false);
    mIndex = index;
    if (index != -1) ResetBind();
}

void LuaBindIndex::SetIndex(int index, int maxCount) {
    const auto root = PropertyName == BindRootProperty ? GetNode().Get<LuaBindRoot>() : nullptr;
    if (root && mIndex != -1 && index != -1 && !thisPath.empty()) {
        // Must be read before mIndex changes, as it asks about the old place: with 5 entries left,
        // leaving index 3 is reported and leaving 7 is not.
        const bool isRemove = mIndex < maxCount;
        mIndex = index;
        luaPath = engine::Format(thisPath, {mIndex + ModifyIndex});
        return root->Rebind(luaPath, isRemove);
    }
    if (mIndex != -1) CleanBind(mIndex < maxCount, false);
    mIndex = index;
    // The forced clean also reaches groups that the one above leaves bound.
    if (index == -1)
        CleanBind(true, true);
    else
        ResetBind();
}

void LuaBindIndex::CreateBind(const std::string& dad) {
    SetDadPath(dad);
    if (mIndex != -1 && !thisPath.empty()) ResetBind();
}

void LuaBindIndex::RemoveBind(bool isRemove, bool isForce) {
    if (mIndex != -1) CleanBind(isRemove, isForce);
}

void LuaBindIndex::DescribeProperties(engine::PropertyList<LuaBindIndex>& list) {
    // Picks the overload with one argument; the bare name would be ambiguous.
    constexpr void (LuaBindIndex::*set)(int) = &LuaBindIndex::SetIndex;
    list.Add<&LuaBindIndex::GetIndex, set>("Index");
}

void LuaBindIndex::CleanBind(bool isRemove, bool isForce) {
    LuaBindManager::RemoveBindObj(*this, isRemove, isForce);
}

void LuaBindIndex::ResetBind() {
    // "Bag/Items/{0}" with index 4 and ModifyIndex 1 becomes "Bag/Items/5".
    if (!thisPath.empty()) luaPath = engine::Format(thisPath, {mIndex + ModifyIndex});
    LuaBindManager::CreateBindObj(*this);
}

}  // namespace client
