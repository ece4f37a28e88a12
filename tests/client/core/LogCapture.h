#pragma once

#include <string>
#include <vector>

#include "engine/base/Log.h"

namespace client {

/// Keeps what is written to the engine's log: "plain [Info] a", "warning …", "error …", "exception …".
class LogCapture {
public:
    std::vector<std::string> lines;

    std::vector<std::string> Take() { return std::exchange(lines, {}); }

private:
    engine::LogSubscription mSubscription{[this](const engine::LogEntry& entry) {
        static constexpr const char* kinds[] = {"plain ", "warning ", "error ", "exception "};
        lines.push_back(kinds[static_cast<int>(entry.kind)] + entry.text);
    }};
};

}  // namespace client
