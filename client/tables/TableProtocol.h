#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/core/Singleton.h"
#include "client/lua/ProtocolRecord.h"

namespace client {

/// The layouts of the records that are stored for scripts; see TableDataMangaer. Loaded when it is first asked, which
/// may be before the other tables.
class TableProtocol : public Singleton<TableProtocol> {
public:
    TableProtocol();

    /// Null, after an error line, for an unknown name.
    std::shared_ptr<ProtocolRecord> GetProtoTableType(const std::string& name) const;

private:
    /// The later one of two rows with one name.
    std::map<std::string, std::shared_ptr<ProtocolRecord>> mByName;
};

}  // namespace client
