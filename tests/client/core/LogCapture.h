#pragma once

#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace client {

/// Keeps what is written to the engine's log: "plain [Info] a", "warning …", "error …", "exception …".
class LogCapture {
public:
    std::vector<std::string> lines;

    std::vector<std::string> Take() {
        const std::lock_guard lock(mMutex);
        return std::exchange(lines, {});
    }

private:
    /// The demo's server writes from threads of its own.
    std::mutex mMutex;
    engine::LogSubscription mSubscription{[this](const engine::LogEntry& entry) {
        static constexpr const char* kinds[] = {"plain ", "warning ", "error ", "exception "};
        const std::lock_guard lock(mMutex);
        lines.push_back(kinds[static_cast<int>(entry.kind)] + entry.text);
    }};
};

}  // namespace client
