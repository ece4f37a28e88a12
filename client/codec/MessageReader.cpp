/*
 * Decodes protocol buffer bytes into Lua tables in one pass, led by the class record of the
 * message. ReadMessage loops over the tags, ReadField tells single values from lists and maps, and
 * PushSingle pushes one value, going back into ReadMessage for a nested message. The methods share
 * the input with its current limit and the Lua stack, where the table being filled has to lie
 * right below the value being stored.
 */
#include "client/codec/MessageReader.h"

#include <google/protobuf/wire_format_lite.h>

#include <stdexcept>

#include "client/codec/ByteNumbers.h"
#include "client/core/Logger.h"
#include "client/lua/ScriptValues.h"

namespace client {
namespace {

using google::protobuf::internal::WireFormatLite;

/// Messages inside messages; no server goes that deep.
constexpr int MaxDepth = 100;
/// Of all messages in a payload together. An empty one takes two bytes there, but becomes a table with a default for
/// each of its fields: without a limit a payload could fill the memory.
constexpr std::size_t MostFields = 1 << 21;

[[noreturn]] void Fail(const char* what) {
    throw std::runtime_error(std::string("malformed message: ") + what);
}

WireFormatLite::WireType WireTypeOf(CanUseType type) {
    // Float is tested before IsNumber because it takes four fixed bytes on the wire, not a varint.
    if (type == CanUseType::tFloat) return WireFormatLite::WIRETYPE_FIXED32;
    return IsNumber(type) || type == CanUseType::tBool ? WireFormatLite::WIRETYPE_VARINT
                                                       : WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
}

/// Pushes the default of a missing scalar; false for the other kinds.
bool PushScalarDefault(lua_State* state, CanUseType type) {
    // Missing bytes become the number 0, whereas bytes that are present become a list of numbers.
    if (IsNumber(type) || type == CanUseType::tBytes)
        lua_pushnumber(state, 0);
    else if (type == CanUseType::tSTRING)
        lua_pushliteral(state, "");
    else if (type == CanUseType::tBool)
        lua_pushboolean(state, false);
    else
        return false;
    return true;
}

/// Stores the default of every field that the table on top lacks.
void AddDefaults(lua_State* state, const ProtocolRecord& record) {
    for (const ProtocolStruct* field : record.Fields()) {
        const CanUseType type = field->ptType.useType;
        if (type == CanUseType::tArray || type == CanUseType::tArrayArray) continue;
        lua_getfield(state, -1, field->Name.c_str());
        const bool missing = lua_isnil(state, -1);
        lua_pop(state, 1);
        if (!missing) continue;
        // A missing message becomes an empty table without defaults of its own, so a class that
        // contains itself does not recurse without end.
        if (!PushScalarDefault(state, type)) lua_newtable(state);
        lua_setfield(state, -2, field->Name.c_str());
    }
}

}  // namespace

MessageReader::MessageReader(std::string_view bytes, lua_State* state)
    : mBytes(bytes),
      mInput(reinterpret_cast<const std::uint8_t*>(bytes.data()), static_cast<int>(bytes.size())),
      mState(state) {
    // Without a limit BytesUntilLimit gives -1, and the loops and length checks here would not
    // work at the outermost level. The bytes themselves are not copied and must outlive the
    // reader.
    mInput.PushLimit(static_cast<int>(bytes.size()));
}

std::uint32_t MessageReader::ReadTag() {
    const std::uint32_t tag = mInput.ReadTag();
    // The stream returns tag 0 when it cannot read one, so this catches a cut off tag as well.
    if (WireFormatLite::GetTagFieldNumber(tag) == 0) Fail("field number 0");
    return tag;
}

std::uint64_t MessageReader::ReadVarint() {
    std::uint64_t value = 0;
    if (!mInput.ReadVarint64(&value)) Fail("cut short");
    return value;
}

int MessageReader::ReadLength() {
    const std::uint64_t length = ReadVarint();
    // Compared in 64 bits before the cast, so a huge length cannot turn into a negative int.
    if (length > static_cast<std::uint64_t>(mInput.BytesUntilLimit())) Fail("cut short");
    return static_cast<int>(length);
}

std::string_view MessageReader::ReadBytes() {
    const int length = ReadLength();
    // Gives a view into the payload; the stream position is an index into mBytes because both
    // start at the same byte.
    const auto bytes =
        mBytes.substr(static_cast<std::size_t>(mInput.CurrentPosition()), static_cast<std::size_t>(length));
    mInput.Skip(length);
    return bytes;
}

void MessageReader::Skip(std::uint32_t tag) {
    if (!WireFormatLite::SkipField(&mInput, tag)) Fail("cut short");
}

template <class Body>
void MessageReader::ReadNested(const Body& body) {
    // The limit ends the loop at the end of the nested part and keeps the body from reading past
    // it. The body must consume the value of the tag it gets.
    const auto limit = mInput.PushLimit(ReadLength());
    while (mInput.BytesUntilLimit() > 0) body(ReadTag());
    mInput.PopLimit(limit);
}

void MessageReader::ReadMessage(const ProtocolRecord& record, int depth) {
    if (depth > MaxDepth) Fail("too deep");
    // Counts the fields of the class, not those present: of a class with 100 fields, at most 20971
    // messages fit under the limit.
    mFields += record.Fields().size();
    if (mFields > MostFields) Fail("too many fields");
    // Outer levels keep their tables, lists and map keys on the stack, so each level reserves its
    // own room.
    ReserveStack(mState, LUA_MINSTACK);
    lua_createtable(mState, 0, static_cast<int>(record.Fields().size()));
    const int table = lua_gettop(mState);

    // A list or map stays open while its elements follow each other; whatever comes between starts it anew.
    int run = 0;
    int step = 0;
    while (mInput.BytesUntilLimit() > 0) {
        const std::uint32_t tag = ReadTag();
        const int number = WireFormatLite::GetTagFieldNumber(tag);
        // Field numbers 3, 3, 5, 3 give the steps 1, 2, 1, 1; the last one puts a new list in
        // place of the first, which had two elements.
        step = number == run ? step + 1 : 1;
        run = number;
        // Drops the list or map of the previous run, so that the message table is on top again.
        if (step == 1) lua_settop(mState, table);
        if (const ProtocolStruct* field = record.GetIndexData(number))
            ReadField(*field, tag, step, depth);
        else if (depth == 1)
            Fail("unknown field");
        else
            Skip(tag);
    }
    lua_settop(mState, table);
    AddDefaults(mState, record);
}

void MessageReader::ReadField(const ProtocolStruct& field, std::uint32_t tag, int step, int depth) {
    const ProtocolType& type = field.ptType;
    if (type.useType != CanUseType::tList && type.useType != CanUseType::tDic) {
        if (PushSingle(type, tag, depth)) lua_setfield(mState, -2, field.Name.c_str());
        return;
    }
    if (step == 1) {
        lua_newtable(mState);
        // The copy is stored in the message at once, and the original stays on top to take the
        // elements that follow.
        lua_pushvalue(mState, -1);
        lua_setfield(mState, -3, field.Name.c_str());
    }
    if (type.useType == CanUseType::tList)
        ReadElement(field, tag, step, depth);
    else
        ReadMapEntry(type, tag, depth);
}

void MessageReader::ReadElement(const ProtocolStruct& field, std::uint32_t tag, int place, int depth) {
    const ProtocolType& type = *field.ptType.p1;
    if (type.useType == CanUseType::tList) Logger::Error("GetCheckDataListLua in tList ={0}", field.Name);
    if (type.useType == CanUseType::tDic) Logger::Error("GetCheckDataListLua in tDic ={0}", field.Name);
    // The place counts from 1, as Lua lists do. Each element needs its own tag: numbers packed
    // into one field have the wire type of a string, and PushSingle refuses them.
    if (PushSingle(type, tag, depth)) lua_rawseti(mState, -2, place);
}

void MessageReader::ReadMapEntry(const ProtocolType& type, std::uint32_t tag, int depth) {
    if (WireFormatLite::GetTagWireType(tag) != WireFormatLite::WIRETYPE_LENGTH_DELIMITED) Fail("wrong kind of value");
    const auto push = [&](const ProtocolType& part, std::uint32_t partTag) {
        if (part.useType == CanUseType::tList) Logger::Error("GetDicDataLua in tList ={0}", part.Type);
        if (part.useType == CanUseType::tDic) Logger::Error("GetDicDataLua in tDic ={0}", part.Type);
        return PushSingle(part, partTag, depth);
    };
    // The map, the key, and for a moment the value on top.
    const int map = lua_gettop(mState);
    // The slot above the map holds the key, starting with its default for an entry that leaves the
    // key out.
    if (!PushScalarDefault(mState, type.p1->useType)) lua_pushnil(mState);
    const auto store = [&] {
        // Neither nil nor NaN can be a key; NaN does not equal itself.
        const bool usable = !lua_isnil(mState, map + 1) && lua_rawequal(mState, map + 1, map + 1);
        if (!usable) return lua_pop(mState, 1);
        // A copy of the key goes below the value, because rawset pops both and the slot has to
        // keep its key.
        lua_pushvalue(mState, map + 1);
        lua_insert(mState, -2);
        lua_rawset(mState, map);
    };

    bool stored = false;
    ReadNested([&](std::uint32_t partTag) {
        const int number = WireFormatLite::GetTagFieldNumber(partTag);
        if (number == 1) {
            if (push(*type.p1, partTag)) lua_replace(mState, map + 1);
        } else if (number == 2) {
            stored = true;
            // The value is stored as soon as it is read, under the key known by then, so the key
            // has to come first, as WriteMap writes it.
            if (push(*type.p2, partTag)) store();
        } else {
            Skip(partTag);
        }
    });
    // An entry with just the key 7 in a map to numbers stores 0 under 7; if the values are
    // messages, nothing is stored.
    if (!stored && PushScalarDefault(mState, type.p2->useType)) store();
    lua_settop(mState, map);
}

bool MessageReader::PushSingle(const ProtocolType& type, std::uint32_t tag, int depth) {
    if (type.IsContainer()) {
        Skip(tag);
        return false;
    }
    if (WireFormatLite::GetTagWireType(tag) != WireTypeOf(type.useType)) Fail("wrong kind of value");
    switch (type.useType) {
        case CanUseType::tINT:
            // A negative number comes as a varint of 64 bits; the cast keeps the low 32, so 64 set
            // bits give -1.
            lua_pushnumber(mState, static_cast<std::int32_t>(ReadVarint()));
            break;
        case CanUseType::tUINT:
            lua_pushnumber(mState, static_cast<std::uint32_t>(ReadVarint()));
            break;
        case CanUseType::tINT64:
            // A double holds whole numbers exactly up to 2 to the power of 53; larger ones may be
            // rounded.
            lua_pushnumber(mState, static_cast<double>(static_cast<std::int64_t>(ReadVarint())));
            break;
        case CanUseType::tUINT64:
            lua_pushnumber(mState, static_cast<double>(ReadVarint()));
            break;
        case CanUseType::tBool:
            lua_pushboolean(mState, ReadVarint() != 0);
            break;
        case CanUseType::tFloat: {
            std::uint32_t bits = 0;
            if (!mInput.ReadLittleEndian32(&bits)) Fail("cut short");
            lua_pushnumber(mState, WireFormatLite::DecodeFloat(bits));
            break;
        }
        case CanUseType::tSTRING:
            PushValue(mState, ReadBytes());
            break;
        case CanUseType::tBytes:
            PushValue(mState, Bytes2Int(ReadBytes()));
            break;
        default: {
            if (!type.record) Fail("a field of an unknown class");
            const auto limit = mInput.PushLimit(ReadLength());
            // Leaves exactly one new table on the stack, which is the value this method promises.
            ReadMessage(*type.record, depth + 1);
            mInput.PopLimit(limit);
        }
    }
    return true;
}

}  // namespace client
