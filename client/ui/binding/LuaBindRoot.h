#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace client {

class LuaBindData;

/// Gives the nodes of one group below its object their path. It gets its own from the window, or from a "BindRoot" node
/// on the same object, which is how list cells and inner areas are nested.
class LuaBindRoot : public engine::Component {
public:
    /// Its own part of the path; may be empty.
    std::string path;
    /// The group that the window has a path for.
    std::string InType;
    /// The group of the nodes that it binds.
    std::string OutType;

    /// Binds all nodes of the group anew.
    void SetDadPath(const std::string& dad);
    const std::string& GetThisPath() const { return thisPath; }
    /// Binds a cell to another entry of its list. The scripts hear of the old bindings if `isRemove` says so.
    void Rebind(const std::string& dad, bool isRemove);
    /// Drops the bindings of the group, or with `isForce` of all groups, and forgets the path.
    void CleanDadPath(bool isRemove, bool isForce);

private:
    std::string PathBelow(const std::string& dad) const;
    void ResetBind();
    void CleanBind(bool isRemove, bool isForce);
    /// All nodes from here down, but for those that give this root its path: they belong to what stands above.
    std::vector<engine::Ref<LuaBindData>> Nodes() const;

    std::string thisPath;

    BOOST_DESCRIBE_CLASS(LuaBindRoot, (Component), (path, InType, OutType), (), ())
};

}  // namespace client
