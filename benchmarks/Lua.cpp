/*
 * Measures the road between scripts and C++ three ways: calling a script function, turning a
 * script table into a field image, and sending a message to bytes and back. A static object
 * registers each group by name together with a function that builds a Host, prepares the data and
 * hands Compare two lambdas doing comparable work. Both lambdas share one Lua state and run many
 * times, so each has to leave the stack at the height it found. In the message group the bytes
 * written by the first comparison are the input of the second.
 */
#include <google/protobuf/message.h>

#include <unordered_map>
#include <variant>

#include "Wide.pb.h"
#include "benchmarks/Road.h"
#include "client/codec/TarvoProtocol.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaDLLEx.h"
#include "client/lua/ProtocolRecord.h"
#include "engine/run/Loop.h"

using namespace client;

namespace {

/// A host with a script that has been run.
struct Host {
    // The script runs before LuaCall::Init, so its global functions exist by then. The state
    // pointer is fetched last and belongs to the manager.
    explicit Host(const char* script) {
        manager->InitLua();
        manager->Lua()->DoString(script, "roads");
        LuaCall::Init();
        lua = manager->Lua()->Current();
    }
    void Push(const char* global) { lua_getglobal(lua, global); }

    // Members are built in the order they are declared, so the loop exists before the manager's
    // node is made and is destroyed after the manager reference.
    engine::Loop loop;
    engine::Ref<LuaManager> manager = engine::NewNode("Manager")->Add<LuaManager>();
    lua_State* lua = nullptr;
};

// Message handler for lua_pcall: it gets the error value at index 1 and replaces it by a text with
// the call stack. Level 1 leaves Trace itself out of that stack.
int Trace(lua_State* lua) {
    luaL_traceback(lua, lua, lua_tostring(lua, 1), 1);
    return 1;
}

const Roads calls("lua-calls", [] {
    // Only the first and the sixth argument are summed, so each call adds 1 + 2 = 3 to total, and
    // 100,000 calls add 300,000.
    Host host("function GameUpdata(a, b, c, d, e, f) total = (total or 0) + a + f end");
    lua_State* lua = host.lua;
    constexpr int count = 100'000;
    Compare(
        "a numbered script function with six arguments", "a bare protected call of it, errors with their trace",
        [&] {
            for (int i = 0; i < count; ++i) LuaCall::Do(LuaFunc::GameUpdata, 1.0f, 0, 0, 0.5f, 0, 2.0);
        },
        [&] {
            lua_pushcfunction(lua, Trace);
            host.Push("GameUpdata");
            // luaL_ref pops what is on top, so the references are taken in the reverse order of
            // the pushes: first the script function, then Trace.
            const int function = luaL_ref(lua, LUA_REGISTRYINDEX);
            const int trace = luaL_ref(lua, LUA_REGISTRYINDEX);
            for (int i = 0; i < count; ++i) {
                // The handler must lie below the function, at a fixed index. With an empty stack
                // top is 0, the handler sits at 1, the function at 2 and the arguments at 3 to 8.
                // lua_pcall removes the function and its arguments, and lua_settop then drops the
                // handler.
                const int top = lua_gettop(lua);
                lua_rawgeti(lua, LUA_REGISTRYINDEX, trace);
                lua_rawgeti(lua, LUA_REGISTRYINDEX, function);
                for (const double argument : {1.0, 0.0, 0.0, 0.5, 0.0, 2.0}) lua_pushnumber(lua, argument);
                if (lua_pcall(lua, 6, 0, top + 1) != 0) throw std::logic_error(lua_tostring(lua, -1));
                lua_settop(lua, top);
            }
            // Frees both registry slots; otherwise every round would leave two more entries there.
            luaL_unref(lua, LUA_REGISTRYINDEX, function);
            luaL_unref(lua, LUA_REGISTRYINDEX, trace);
        });
});

/// A script record in standard containers: its values under the numbers of its fields.
using PlainRecord = std::vector<std::pair<int, std::variant<double, std::string>>>;

// Expects the list on top of the stack and leaves it there. lua_next replaces the key by the next
// key and its value, so each pass pops only the value and keeps the key for the following step.
std::vector<PlainRecord> CopyRecords(lua_State* lua, const std::unordered_map<std::string_view, int>& fields) {
    std::vector<PlainRecord> records;
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) {
        PlainRecord& record = records.emplace_back();
        for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) {
            // The keys are strings already, so lua_tostring does not convert them in place, which
            // would confuse lua_next. A name missing from the map makes at() throw.
            const int number = fields.at(lua_tostring(lua, -2));
            // The exact type is asked for because lua_isnumber would also accept a string such as
            // "12".
            if (lua_type(lua, -1) == LUA_TNUMBER)
                record.emplace_back(number, lua_tonumber(lua, -1));
            else
                record.emplace_back(number, lua_tostring(lua, -1));
        }
    }
    return records;
}

const Roads images("lua-images", [] {
    Host host("bag = {items = {}} for i = 1, 1000 do bag.items[i] = {id = i, name = 'item'} end");
    // The three lists run in parallel: "id" has number 1 and type int32, "name" has number 2 and
    // type string.
    ProtocolRecord item(1, "Item", {1, 2}, {"id", "name"}, {"int32", "string"});
    ProtocolRecord bag(2, "Bag", {1}, {"items"}, {"List:Item"});
    const ClassFinder find = [&](const std::string& name) { return name == "Item" ? &item : nullptr; };
    item.PushIndexData(find);
    bag.PushIndexData(find);
    lua_State* lua = host.lua;
    Compare(
        "a script table of 1,000 records as a field image", "copying it into standard containers",
        [&] {
            host.Push("bag");
            // The table must still be on top after luaGetTable2, since the next line pops just one
            // value. Giving the image to the pool is part of the measured time.
            objectDictionary2Pool::instance().PutObject(LuaDLLEx::luaGetTable2(lua, -1, &bag));
            lua_pop(lua, 1);
        },
        [&] {
            host.Push("bag");
            lua_getfield(lua, -1, "items");
            if (CopyRecords(lua, {{"id", 1}, {"name", 2}}).size() != 1000)
                throw std::logic_error("records are missing");
            lua_pop(lua, 2);
        });
});

/// A number field of the generated class, under its own name.
struct WideField {
    const char* name;
    std::int32_t (Wide::*get)() const;
};
// Holds only getters that return an int32; the repeated items have another shape and are copied
// separately in ReadGenerated.
const WideField wideFields[] = {
#include "WideFields.inc"
};

/// From the table on top. Which fields there are is not known before, as for the messages of scripts.
void Fill(google::protobuf::Message& message, lua_State* lua) {
    const auto* type = message.GetDescriptor();
    const auto* fields = message.GetReflection();
    // The table stays on top when the loop ends, which the recursive call below relies on.
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) {
        const auto* field = type->FindFieldByName(lua_tostring(lua, -2));
        if (!field) throw std::logic_error("unknown field");
        if (lua_type(lua, -1) == LUA_TNUMBER) {
            fields->SetInt32(&message, field, static_cast<std::int32_t>(lua_tointeger(lua, -1)));
        } else if (lua_type(lua, -1) == LUA_TSTRING) {
            fields->SetString(&message, field, lua_tostring(lua, -1));
        } else {
            // Whatever is neither number nor string is taken as a list of tables, one submessage
            // for each element.
            const int count = static_cast<int>(lua_objlen(lua, -1));
            for (int i = 1; i <= count; ++i, lua_pop(lua, 1)) {
                lua_rawgeti(lua, -1, i);
                // The element is on top, as Fill expects, and is popped by the loop header
                // afterwards. For the 1,000 items this makes 1,000 nested calls, each setting id
                // and name.
                Fill(*fields->AddMessage(&message, field), lua);
            }
        }
    }
}

std::string WriteReflected(lua_State* lua) {
    Wide message;
    lua_getglobal(lua, "message");
    Fill(message, lua);
    lua_pop(lua, 1);
    return message.SerializeAsString();
}

void ReadGenerated(lua_State* lua, const std::string& bytes) {
    Wide message;
    message.ParseFromString(bytes);
    // Room for all number fields plus one for items, so the table need not grow while it is
    // filled.
    lua_createtable(lua, 0, std::size(wideFields) + 1);
    for (const WideField& field : wideFields) {
        lua_pushnumber(lua, (message.*field.get)());
        lua_setfield(lua, -2, field.name);
    }
    lua_createtable(lua, message.items_size(), 0);
    for (int i = 0; i < message.items_size(); ++i) {
        lua_createtable(lua, 0, 2);
        lua_pushnumber(lua, message.items(i).id());
        lua_setfield(lua, -2, "id");
        lua_pushstring(lua, message.items(i).name().c_str());
        lua_setfield(lua, -2, "name");
        // Lua lists start at 1, so item 0 goes to index 1. The call pops the record, leaving the
        // list on top for the next one.
        lua_rawseti(lua, -2, i + 1);
    }
    lua_setfield(lua, -2, "items");
    lua_pop(lua, 1);
}

const Roads messages("lua-messages", [] {
    Host host(
        "message = {items = {}} for i = 1, 100 do message['f' .. i] = i * 1000 end "
        "for i = 1, 1000 do message.items[i] = {id = i, name = 'item'} end");
    lua_State* lua = host.lua;
    // The items come first but carry number 101; the loop then appends f1 to f100 under 1 to 100,
    // keeping the three lists equally long.
    ProtocolRow wide{1, "Wide", {101}, {"items"}, {"List:Item"}};
    for (int i = 1; i <= 100; ++i) {
        wide.numbers.push_back(i);
        wide.names.push_back("f" + std::to_string(i));
        wide.types.push_back("int32");
    }
    TarvoProtocol& codec = TarvoProtocol::Instance();
    // The braces copy wide, so all its fields have to be added before this line.
    codec.SetRows({wide, {2, "Item", {1, 2}, {"id", "name"}, {"int32", "string"}}}, {}, {});
    codec.Init();
    const ProtocolRecord* record = codec.GetProtoBufType("Wide");

    std::string bytes, floorBytes;
    Compare(
        "100 fields and 1,000 records from scripts to bytes", "a generated class, filled by field names",
        [&] {
            host.Push("message");
            bytes = codec.TestLua3("Wide", LuaDLLEx::luaGetTable2(lua, -1, record));
            lua_pop(lua, 1);
        },
        [&] { floorBytes = WriteReflected(lua); });
    // Only the sizes are compared, as protobuf does not promise one order of fields for equal
    // messages.
    if (bytes.size() != floorBytes.size()) throw std::logic_error("the two wrote different messages");
    Compare(
        "the same back from bytes to scripts", "a generated class, copied by hand",
        [&] {
            codec.DeserializeLua(bytes, lua, "Wide");
            lua_pop(lua, 1);
        },
        [&] { ReadGenerated(lua, bytes); });
});

}  // namespace
