#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Log.h"

namespace client {

class Console;
class ConsoleLog;

/// The commands that the developers' console has by itself.
class ConsoleCommands {
public:
    /// Adds them. Both must outlive this.
    ConsoleCommands(Console& console, ConsoleLog& log);
    /// Prints the lines that have come from the engine's log, once HV_SHOW_DEBUGLOG has asked for them.
    void PrintDebugLog();

private:
    struct LogLines;

    void ChangeKey(const std::string& argument);
    void ShowDebugLog(const std::string& argument);
    void ShowTimeStamp(const std::string& argument);

    Console& mConsole;
    ConsoleLog& mLog;
    /// One for each time that HV_SHOW_DEBUGLOG was switched on: each shows every line once.
    std::vector<engine::LogSubscription> mDebugLogs;
    std::shared_ptr<LogLines> mLines;
};

}  // namespace client
