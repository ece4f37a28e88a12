#include "client/tables/TableProtocol.h"

#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "engine/base/Log.h"

namespace client {

TableProtocol::TableProtocol() {
    Table::Load(Table::ProtocolTable);
    // Messages inside a record are of no concern here: only the names of its fields are.
    const auto find = [](const std::string&) { return nullptr; };
    for (const auto& row : Table::ProtocolTable.Rows()) {
        auto record = std::make_shared<ProtocolRecord>(row->id, row->className, row->numbers, row->names, row->types);
        try {
            record->PushIndexData(find);
        } catch (...) {
            Logger::Error("{0} : ProtocolTable", engine::CaughtText());
        }
        mByName[row->className] = std::move(record);
    }
}

std::shared_ptr<ProtocolRecord> TableProtocol::GetProtoTableType(const std::string& name) const {
    const auto found = mByName.find(name);
    if (found != mByName.end()) return found->second;
    Logger::Error("GetProtoBufType not find type={0}", name);
    return nullptr;
}

}  // namespace client
