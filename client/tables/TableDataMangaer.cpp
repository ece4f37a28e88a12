/*
 * Fetches single records from the data file and turns them into script tables. The first request
 * opens both files through Open, which keeps the index in memory and the data file as an open
 * stream. GetValue looks up a place in the index and reads the record there; LuaGetValues then
 * adds the field names from the layout that TableProtocol knows. All calls share the one store and
 * its stream position, so they must not run at the same time, and Close has to follow any
 * replacement of the files.
 */
#include "client/tables/TableDataMangaer.h"

#include <algorithm>
#include <fstream>
#include <limits>
#include <optional>
#include <stdexcept>

#include "client/core/Define.h"
#include "client/lua/ScriptValues.h"
#include "client/tables/ProtoTableFiles.h"
#include "client/tables/TableProtocol.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace client {
namespace {

constexpr const char* IndexFile = "ProtoTableDicKey.dat";
constexpr const char* DataFile = "ProtoTableDicData.dat";

struct Store {
    TableFile::Tables tables;
    std::ifstream data;
};
std::optional<Store> opened;

/// The copy among the updates or, where a full disk had no room for it, the package's own file.
std::filesystem::path PathOf(const char* name) {
    // The path among the updates is also the answer when neither file exists, so a later error
    // names that one.
    const auto copy = Define::AutoUpdateDownLoadPath() / name;
    const auto packaged = engine::AppFolders().packaged / name;
    return !std::filesystem::exists(copy) && std::filesystem::exists(packaged) ? packaged : copy;
}

Store& Open() {
    if (opened) return *opened;
    const auto data = PathOf(DataFile);
    // Built in a local variable first: if either file fails, nothing is remembered and the next
    // call tries again.
    Store store{TableFile::ReadIndex(PathOf(IndexFile)), std::ifstream(data, std::ios::binary)};
    if (!store.data) throw std::runtime_error("cannot read " + data.string());
    return opened.emplace(std::move(store));
}

void PushList(lua_State* state, const objectDictionary2& list);

/// False for kinds that scripts do not get.
bool PushEntry(lua_State* state, const objectDictionary2& value, const objectDictionary2::Entry& entry) {
    // On false nothing has been pushed, so the caller must not set a field. The checked at()
    // throws for a place outside its list, as a damaged record may hold.
    switch (entry.kind) {
        case objectValueType::Double:
            PushValue(state, value.doubleList.at(entry.index));
            return true;
        case objectValueType::String:
            PushValue(state, value.strList.at(entry.index));
            return true;
        case objectValueType::Dictionary:
            PushList(state, *value.objList.at(entry.index));
            return true;
        default:
            return false;
    }
}

/// Values inside a record have no names: they stand in their order, whatever their keys are.
void PushList(lua_State* state, const objectDictionary2& list) {
    ReserveStack(state, 4);
    lua_createtable(state, static_cast<int>(list.list.size()), 0);
    int place = 0;
    for (const auto& entry : list.list) {
        // Counted for skipped kinds too, so the others keep their places: a number, an unsupported
        // kind and a text fill 1 and 3, and 2 stays nil.
        ++place;
        if (PushEntry(state, list, entry)) lua_rawseti(state, -2, place);
    }
}

/// The n-th entry is the n-th field of the layout, whatever its key is.
void PushRecord(lua_State* state, const objectDictionary2& record, const ProtocolRecord& layout) {
    ReserveStack(state, 4);
    lua_createtable(state, 0, static_cast<int>(record.list.size()));
    int number = 0;
    for (const auto& entry : record.list) {
        // The number starts at 1 and also counts entries that scripts do not get; otherwise the
        // names after such an entry would shift by one. Fields beyond the last entry are simply
        // absent from the table.
        const auto* field = layout.GetIndexData(++number);
        if (!field) throw std::runtime_error("A stored record has more fields than " + layout.ClassName);
        if (PushEntry(state, record, entry)) lua_setfield(state, -2, field->Name.c_str());
    }
}

}  // namespace

std::unique_ptr<objectDictionary2> TableDataMangaer::GetValue(const std::string& tableName, int id) {
    Store& store = Open();
    const auto table = store.tables.find(tableName);
    // An unknown table and an unknown id both end as null; neither is an error.
    const auto* place = table == store.tables.end() ? nullptr : table->second.Find(id);
    return place ? TableFile::ReadValue(store.data, *place) : nullptr;
}

void TableDataMangaer::LuaGetValues(lua_State* state, const std::string& tableName, int tableId) {
    const auto record = GetValue(tableName, tableId);
    if (!record) return;
    // The scripts want no texts for these tips, which the authors' files still have.
    if (tableName == "LordingTips" && tableId == 302) record->objList.at(2)->Clear();
    const auto layout = TableProtocol::Instance().GetProtoTableType(tableName);
    if (!layout) return;
    // A throw part-way leaves half-built tables on the stack, nested ones included; going back to
    // this height removes them all.
    const int top = lua_gettop(state);
    try {
        PushRecord(state, *record, *layout);
    } catch (...) {
        lua_settop(state, top);
        throw;
    }
}

void TableDataMangaer::LuaGetKeys(lua_State* state, const std::string& tableName) {
    const auto& tables = Open().tables;
    const auto table = tables.find(tableName);
    if (table == tables.end()) return;
    PushValue(state, table->second.Ids());
    // The list of ids is now on top, so the caller's table is at -2; setting the field pops the
    // list again.
    lua_setfield(state, -2, tableName.c_str());
}

bool TableDataMangaer::IsDamaged() {
    const auto folder = Define::AutoUpdateDownLoadPath();
    // Unless both files are among the updates, there is no pair to check here.
    if (!std::filesystem::exists(folder / DataFile) || !std::filesystem::exists(folder / IndexFile)) return false;
    try {
        // Worn-out storage may have lost any part of it.
        std::ifstream data(folder / DataFile, std::ios::binary);
        // Reads to the very end instead of asking for the size, so that storage errors show up as
        // bad(). The count is then the real length: with 900 bytes, a table whose last record ends
        // at 1000 is damaged, one that ends at 900 is not.
        data.ignore(std::numeric_limits<std::streamsize>::max());
        const std::int64_t length = data.gcount();
        const auto endsEarly = [&](const auto& table) { return table.second.End() > length; };
        return data.bad() || std::ranges::any_of(Open().tables, endsEarly);
    } catch (...) {
        // An index that cannot be read throws in Open and counts as damage as well.
        engine::LogCaught("stored records");
        return true;
    }
}

void TableDataMangaer::Close() {
    opened.reset();
}

}  // namespace client
