#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/object/Component.h"

namespace client {

/// The property under which a node hands its path to the LuaBindRoot on the same object, in place of a binding.
inline constexpr std::string_view BindRootProperty = "BindRoot";

/// Ties a property of its object to a value that the scripts hold. The value is named by a path such as
/// "Bag/Items/5/Name", put together from the nesting of the window's template; only the scripts know what it leads to.
class LuaBindData : public engine::Component {
public:
    /// The group it belongs to: a LuaBindRoot binds the nodes whose group is its OutType.
    std::string InType;
    std::string PropertyName;
    /// The last part of the path.
    std::string luaValuePath;
    /// More values for the binding, separated by "|".
    std::string subValue;
    /// How a value is written: "{0}%".
    std::string formatStr;

    /// Takes the path of what stands above. A node that had another path drops its binding; then the answer is true.
    bool SetDadPath(const std::string& dad);
    virtual const std::string& GetNowPath() const { return thisPath; }
    virtual void CleanNowPath() { thisPath.clear(); }
    virtual void CreateBind(const std::string& dad);
    /// The scripts hear of it if `isRemove` says so. `isForce` reaches all groups below a LuaBindRoot.
    virtual void RemoveBind(bool isRemove, bool isForce);

    /// The last binding made for this node; 0 before the first.
    int GetBindId() const { return bindGuid; }
    /// Called by every new binding. One that is still live gives way to it.
    void SetBindId(int id);

protected:
    /// Removes the binding when the node is destroyed on its own.
    void OnDestroy() override;

    std::string thisPath;

private:
    std::string oldDad;
    int bindGuid = 0;

    BOOST_DESCRIBE_CLASS(LuaBindData, (Component), (InType, PropertyName, luaValuePath, subValue, formatStr), (), ())
};

/// The ordinary bound node.
class LuaBindCell : public LuaBindData {
public:
    void CreateBind(const std::string& dad) override;
    /// The object has another size now: all stacks around it are arranged anew.
    void ResetLayout() const;

private:
    BOOST_DESCRIBE_CLASS(LuaBindCell, (LuaBindData), (), (), ())
};

}  // namespace client
