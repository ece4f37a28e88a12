/*
 * Holds the message classes that the protocol tables describe and converts by them between script
 * images and bytes. SetRows turns rows into owned records, and Init must follow it, because it
 * fills the index by name and lets each record resolve the types of its fields. Encoding and
 * decoding look a class up in that index and hand its record to MessageWriter or MessageReader.
 */
#include "client/codec/TarvoProtocol.h"

#include <unordered_set>

#include "client/codec/MessageReader.h"
#include "client/codec/MessageWriter.h"
#include "client/core/Logger.h"
#include "engine/base/Log.h"

namespace client {

TarvoProtocol& TarvoProtocol::Instance() {
    static TarvoProtocol codec;
    return codec;
}

void TarvoProtocol::SetRows(std::vector<ProtocolRow> messages, std::vector<ProtocolRow> storedTables,
                            std::vector<ScCallRecord> calls) {
    // Pros holds plain pointers into the records that protocols owns, so the two are emptied
    // together.
    Pros.clear();
    protocols.clear();
    scCalls.clear();
    std::unordered_set<int> taken;
    const auto add = [&](ProtocolRow& row, int id) {
        // Messages and stored tables share one range of ids. A message with id 10005 and a stored
        // table with id 5 collide, since 5 + 10000 = 10005, and the stored table is dropped
        // because messages are added first.
        if (!taken.insert(id).second) return Logger::Error("protocol id {0} of {1} is taken", id, row.className);
        protocols.push_back(std::make_unique<ProtocolRecord>(id, std::move(row.className), std::move(row.numbers),
                                                             std::move(row.names), std::move(row.types)));
    };
    for (ProtocolRow& row : messages) add(row, row.id);
    for (ProtocolRow& row : storedTables) add(row, row.id + StoredTableIds);
    // A second call with the same id is ignored without a log entry.
    for (ScCallRecord& call : calls) scCalls.try_emplace(call.Id, std::move(call));
}

void TarvoProtocol::Init() {
    Pros.clear();
    // All names go in before the first record resolves its fields, since a field may name a class
    // that comes later. Of two records with one name the later one is found.
    for (const auto& record : protocols) Pros[record->ClassName] = record.get();
    for (const auto& record : protocols) {
        const ClassFinder find = [&](const std::string& name) -> const ProtocolRecord* {
            const auto found = Pros.find(name);
            if (found != Pros.end()) return found->second;
            Logger::Error("{0} has a field of a type that does not exist", record->ClassName);
            return nullptr;
        };
        // Caught for each record, so that one malformed row does not keep the rest from being
        // resolved.
        try {
            record->PushIndexData(find);
        } catch (...) {
            Logger::Error("{0}", engine::CaughtText());
        }
    }
}

const ProtocolRecord* TarvoProtocol::GetProtoBufType(const std::string& type) const {
    const auto found = Pros.find(type);
    if (found != Pros.end()) return found->second;
    Logger::Error("GetProtoBufType not find type={0}", type);
    return nullptr;
}

const ScCallRecord* TarvoProtocol::GetScCall(int funcId) const {
    const auto found = scCalls.find(funcId);
    if (found != scCalls.end()) return &found->second;
    if (funcId != 0) Logger::Error("GetScCall not find type={0}", funcId);
    return nullptr;
}

std::string TarvoProtocol::TestLua3(const std::string& typeName, std::unique_ptr<objectDictionary2> value) const {
    std::string bytes;
    if (const auto record = Pros.find(typeName); record != Pros.end())
        MessageWriter(bytes).WriteFields(*record->second, *value);
    else
        Logger::Error("SerializeLua not find type={0}", typeName);
    // The image goes back to the pool for an unknown class as well. If writing throws, this step
    // is skipped and the unique_ptr destroys the image.
    objectDictionary2Pool::instance().PutObject(std::move(value));
    return bytes;
}

void TarvoProtocol::DeserializeLua(std::string_view bytes, lua_State* state, const std::string& protoName) const {
    const ProtocolRecord* record = GetProtoBufType(protoName);
    if (!record) throw std::runtime_error("no message class " + protoName);
    // Reading can fail with a half-built table on the stack; the remembered top lets the handler
    // drop it before the error goes on.
    const int top = lua_gettop(state);
    try {
        MessageReader(bytes, state).Read(*record);
    } catch (...) {
        lua_settop(state, top);
        throw;
    }
}

}  // namespace client
