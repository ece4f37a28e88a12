#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "engine/object/Component.h"

namespace client {

/// Tells the scripts of the life of its node: calls luaName + "_Awake", "_Start", "_Update", "_OnEnable", "_OnDisable"
/// and "_OnDestroy". What the scripts lack, or what fails, is not called again.
class UiCommen : public engine::Component {
public:
    std::string luaName;
    /// A set bit stops the calls of an event; the bits are in this order.
    int flag = 0;

protected:
    void OnCreate() override { Tell(Awake); }
    void OnStart() override;
    void OnFrame() override { Tell(Update); }
    void OnEnable() override { Tell(Enable); }
    void OnDisable() override { Tell(Disable); }
    void OnDestroy() override { Tell(End); }

private:
    enum Moment { Awake, Start, Update, Enable, Disable, End, MomentCount };
    void Tell(Moment moment);

    std::array<ProxyLuaCall, MomentCount> mFunctions;

    BOOST_DESCRIBE_CLASS(UiCommen, (Component), (luaName, flag), (), ())
};

}  // namespace client
