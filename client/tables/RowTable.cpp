/*
 * Rebuilds a table by handing each line of its text to the Add of the derived class.
 */
#include "client/tables/RowTable.h"

#include "client/core/Logger.h"
#include "engine/base/Log.h"

namespace client {

void AnyTable::Parse(std::string_view text, TableEnd end) {
    Clear();
    try {
        ForEachTableRow(text, end, [this](const TableCells& cells) { Add(cells); });
    } catch (...) {
        // For the other ending, Table::Load logs the name itself.
        if (end == TableEnd::Text) Logger::Error("Load {0} Error!!", mName);
        Logger::Error("{0}", engine::CaughtText());
        throw;
    }
}

void AnyTable::LogMissing(int id) const {
    Logger::Info("{0}[{1}] not find by Table", mName, id);
}

}  // namespace client
