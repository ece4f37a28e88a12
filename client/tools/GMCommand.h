#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

namespace client {

/// The receiver of a GM command: the scripts themselves, or a server.
enum class eGmCommandType : std::int32_t {
    GMLocal,
    GMLogic,
    GMFight,
    GMChat,
    GMRank,
    GMTeam,
    GMActivity,
    GMAll,
    GMGameCenter
};

/// The names of all GM commands, which the console then completes.
class GMCommand {
public:
    /// Keyed by the whole text of the command, such as "!!gold" or "**LA".
    static inline std::unordered_map<std::string, eGmCommandType> mGms;

    /// Registers the commands of the scripts, and the rows of the table.
    static void regeditGMCommand();
    /// Adds a command to the console, unless it is known.
    static void addGmGMCommand(const std::string& command, eGmCommandType type, const std::string& help);

    static void MoveTo(const std::string& text);
    /// The handler of such a command in the console, which only completes its name: GmLines.h takes these lines first.
    static void Unuse() {}
};

}  // namespace client
