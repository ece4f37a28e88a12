#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Stands on the root of a window's template: gives the bound areas their first paths when the window comes, and drops
/// everything they hold when it goes.
class LuaBindInit : public engine::Component {
public:
    /// A script function that is called before anything is bound.
    std::string UIInitLuaFunc;
    /// Groups, and the path of each at the same place.
    std::vector<std::string> luaTypes;
    std::vector<std::string> luaPaths;

    /// The path of a group; empty for a group without one.
    std::string GetPath(const std::string& type) const;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    BOOST_DESCRIBE_CLASS(LuaBindInit, (Component), (UIInitLuaFunc, luaTypes, luaPaths), (), ())
};

}  // namespace client
