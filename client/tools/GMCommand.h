#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

namespace client {

/// Who carries out a GM command: the scripts themselves, or a server.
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
    /// By the whole text of the command, such as "!!gold" or "**LA".
    static inline std::unordered_map<std::string, eGmCommandType> mGms;

    /// Those of the scripts, and the rows of the table.
    static void regeditGMCommand();
    /// Does nothing for one that is known.
    static void addGmGMCommand(const std::string& command, eGmCommandType type, const std::string& help);

    static void MoveTo(const std::string& text);
    /// What the console runs for such a name: the work is done by whoever reads the whole line.
    static void Unuse() {}
};

}  // namespace client
