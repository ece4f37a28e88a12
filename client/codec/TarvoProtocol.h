#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "client/lua/ProtocolRecord.h"
#include "client/lua/objectDictionary2.h"

struct lua_State;

namespace client {

/// A row of the tables that describe message classes.
struct ProtocolRow {
    int id;
    std::string className;
    std::vector<int> numbers;
    std::vector<std::string> names;
    std::vector<std::string> types;
};

/// Says which message class a function of the server sends.
struct ScCallRecord {
    int Id;
    std::string ClassName;
};

/// Turns script tables into protocol-buffers bytes and back. There are no generated classes: the protocol tables say
/// at run time which fields a message has. Main thread only.
class TarvoProtocol {
public:
    static TarvoProtocol& Instance();

    /// The rows of stored tables are kept under their id + this.
    static constexpr int StoredTableIds = 10000;

    /// Takes the rows of the tables "Protocol", "ProtocolTable" and "ScCall". Of two rows with one id the first counts.
    void SetRows(std::vector<ProtocolRow> messages, std::vector<ProtocolRow> storedTables,
                 std::vector<ScCallRecord> calls);
    /// Makes the classes known to each other and to the scripts. A malformed row is logged, and its class has no
    /// fields.
    void Init();

    /// Both log an unknown name or id. Function 0 does not exist and is silent.
    const ProtocolRecord* GetProtoBufType(const std::string& type) const;
    const ScCallRecord* GetScCall(int funcId) const;

    /// The bytes of a message. What the image holds is written, also zeros and empty texts. An unknown class is logged
    /// and gives no bytes; a value that cannot be written throws.
    std::string TestLua3(const std::string& typeName, std::unique_ptr<objectDictionary2> value) const;

    /// Pushes a message as one new table with all fields of its class. Throws for an unknown class and for malformed
    /// bytes, and leaves the stack as it was.
    void DeserializeLua(std::string_view bytes, lua_State* state, const std::string& protoName) const;

private:
    /// In the order in which they came.
    std::vector<std::unique_ptr<ProtocolRecord>> protocols;
    std::unordered_map<std::string, const ProtocolRecord*> Pros;
    std::unordered_map<int, ScCallRecord> scCalls;
};

}  // namespace client
