/*
 * Registers the names of GM commands with the console, from a fixed few and the rows of the table,
 * while mGms remembers which are known.
 */
#include "client/tools/GMCommand.h"

#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "client/tools/Console.h"
#include "engine/base/Text.h"

namespace client {

void GMCommand::regeditGMCommand() {
    for (const char* name : {"**LA", "**LoadFile", "**PP"}) addGmGMCommand(name, eGmCommandType::GMLocal, "");
    for (const auto& row : Table::GMCommand.Rows())
        addGmGMCommand("!!" + row->Command, static_cast<eGmCommandType>(row->Type), "");
    Console::AddCommand("@@Moveto", MoveTo, "");
}

void GMCommand::addGmGMCommand(const std::string& command, eGmCommandType type, const std::string& help) {
    // A name that comes twice keeps its first type and reaches the console once.
    if (mGms.emplace(command, type).second) Console::AddCommand(command, Unuse, help);
}

void GMCommand::MoveTo(const std::string& text) {
    if (engine::Split(text, ',').size() <= 2) Logger::Debug("eg. @@Moveto -1,10,30");
    Logger::Error("MoveTo command:{0}", text);
}

}  // namespace client
