#pragma once

#include <functional>

#include "engine/base/Log.h"
#include "engine/run/Routine.h"

namespace client {

struct ActionDef {
    /// Does something after so many seconds of game time. Whatever goes wrong in it stays there.
    static engine::Routine WaitToDoSomething(double span, std::function<void()> act) {
        co_await engine::Seconds(span);
        try {
            act();
        } catch (...) {
            engine::LogCaught("ActionDef");
        }
    }
};

}  // namespace client
