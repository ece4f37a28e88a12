#pragma once

#include "client/ui/binding/LuaBindData.h"

namespace engine {
template <class T>
class PropertyList;
}

namespace client {

/// Stands on the root of a list cell and carries the place of its data. "{0}" in the path is replaced by that place, so
/// the whole path is a composite format.
class LuaBindIndex : public LuaBindData {
public:
    /// Added to the index in the path: 1 for lists that scripts count from 1.
    int ModifyIndex = 0;

    /// Counted from 0; -1 for none.
    int GetIndex() const { return mIndex; }
    void SetIndex(int index);
    /// Like SetIndex(index), for a list that has `maxCount` entries now. The scripts hear of the old place only if the
    /// list still has it; without an index everything below is dropped, whatever its group.
    void SetIndex(int index, int maxCount);

    static void DescribeProperties(engine::PropertyList<LuaBindIndex>& list);

    const std::string& GetNowPath() const override { return luaPath; }
    void CreateBind(const std::string& dad) override;
    void RemoveBind(bool isRemove, bool isForce) override;

private:
    /// Drops the bindings, even without an index.
    void CleanBind(bool isRemove, bool isForce);
    void ResetBind();

    int mIndex = -1;
    std::string luaPath;

    BOOST_DESCRIBE_CLASS(LuaBindIndex, (LuaBindData), (ModifyIndex), (), ())
};

}  // namespace client
