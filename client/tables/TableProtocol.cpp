#include "client/tables/TableProtocol.h"

#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "engine/base/Log.h"

namespace client {

TableProtocol::TableProtocol() {
    Table::Load(Table::ProtocolTable);
    const auto find = FindMessage ? FindMessage : [](const std::string&) { return nullptr; };
    for (const auto& row : Table::ProtocolTable.Rows()) {
        auto record = std::make_shared<ProtocolRecord>(row->Id, row->ClassName, row->pIndex, row->pName, row->pType);
        try {
            record->PushIndexData(find);
        } catch (...) {
            Logger::Error("{0} : ProtocolTable", engine::CaughtText());
        }
        mByName[row->ClassName] = record;
        mRecords.push_back(std::move(record));
    }
}

std::shared_ptr<ProtocolRecord> TableProtocol::GetProtoTableType(const std::string& name) const {
    const auto found = mByName.find(name);
    if (found != mByName.end()) return found->second;
    Logger::Error("GetProtoBufType not find type={0}", name);
    return nullptr;
}

}  // namespace client
