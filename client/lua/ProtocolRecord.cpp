/*
 * Turns the column texts of a message class into typed fields that can be found by number or name.
 * The constructor only stores the columns; PushIndexData parses them into ProtocolType trees and
 * fills both indexes, so lookups find nothing before it has run. The indexes and the field list
 * point into mStructs, and the name keys view its strings, so a change to that vector means
 * rebuilding them all.
 */
#include "client/lua/ProtocolRecord.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "client/core/Logger.h"
#include "engine/base/Text.h"

namespace client {
namespace {

const std::unordered_map<std::string_view, CanUseType> plainTypes = {
    {"int32", CanUseType::tINT},     {"uint32", CanUseType::tUINT},   {"int64", CanUseType::tINT64},
    {"uint64", CanUseType::tUINT64}, {"string", CanUseType::tSTRING}, {"float", CanUseType::tFloat},
    {"bool", CanUseType::tBool},     {"bytes", CanUseType::tBytes},   {"list", CanUseType::tBytes}};

}  // namespace

// "Dic:int32:ItemData" splits at the colons into key type int32 and value type ItemData.
// "List:Array.int32" passes on "Array.int32", which splits at the dot. "List:List:int32" passes on
// a bare "List" and throws.
ProtocolType::ProtocolType(std::string_view text, const ClassFinder& find) : Type(text) {
    const auto part = [&](const std::vector<std::string>& parts, std::size_t index) {
        if (index >= parts.size()) throw std::runtime_error("incomplete field type " + Type);
        return std::make_unique<ProtocolType>(parts[index], find);
    };
    const auto words = engine::Split(text, ':');
    const auto pieces = engine::Split(text, '.');
    if (words[0] == "List") {
        useType = CanUseType::tList;
        p1 = part(words, 1);
    } else if (words[0] == "Dic") {
        useType = CanUseType::tDic;
        p1 = part(words, 1);
        p2 = part(words, 2);
    } else if (pieces[0] == "Array") {
        useType = CanUseType::tArray;
        p1 = part(pieces, 1);
    } else if (const auto plain = plainTypes.find(text); plain != plainTypes.end()) {
        useType = plain->second;
    } else {
        useType = CanUseType::tOther;
        record = find(Type);
        // An unknown class is logged, not thrown; record stays null until PushIndexData runs again
        // with more classes known.
        if (!record) Logger::Error("not find Type = {0}", text);
    }
}

ProtocolRecord::ProtocolRecord(int id, std::string className, std::vector<int> numbers, std::vector<std::string> names,
                               std::vector<std::string> types)
    : Id(id),
      ClassName(std::move(className)),
      pIndex(std::move(numbers)),
      pName(std::move(names)),
      pType(std::move(types)) {}

void ProtocolRecord::PushIndexData(const ClassFinder& find) {
    mFinds.clear();
    sFinds.clear();
    mFields.clear();
    mStructs.clear();
    if (pName.size() != pIndex.size() || pType.size() != pIndex.size())
        throw std::runtime_error("the columns of " + ClassName + " have different lengths");

    std::vector<ProtocolStruct> structs;
    structs.reserve(pIndex.size());
    for (std::size_t i = 0; i < pIndex.size(); ++i)
        structs.push_back({pName[i], pIndex[i], ProtocolType(pType[i], find)});
    // Filled only once every type has parsed, so a throw above leaves no half-built record.
    // Pointers are taken after this move.
    mStructs = std::move(structs);
    // Of two fields with the same number or name the later one counts.
    for (const ProtocolStruct& field : mStructs) {
        mFinds[field.Index] = &field;
        sFinds[field.Name] = &field;
    }
    // A repeated number repeats the later field: numbers 1, 2, 1 give the third, second and third
    // field.
    for (const int index : pIndex) mFields.push_back(mFinds[index]);
}

const ProtocolStruct* ProtocolRecord::GetIndexData(int index) const {
    const auto field = mFinds.find(index);
    if (field != mFinds.end()) return field->second;
    Logger::Error("name ={0},index={1}", ClassName, index);
    return nullptr;
}

const ProtocolStruct* ProtocolRecord::GetStrData(std::string_view name) const {
    // A few names are compared faster than one is hashed.
    if (mStructs.size() <= 16) {
        // Searches backwards so that the later of two equal names wins, as it does in sFinds.
        const auto field = std::find_if(mStructs.rbegin(), mStructs.rend(),
                                        [name](const ProtocolStruct& each) { return each.Name == name; });
        if (field != mStructs.rend()) return &*field;
    }
    const auto field = sFinds.find(name);
    if (field != sFinds.end()) return field->second;
    Logger::Error("name ={0},index={1}", ClassName, name);
    return nullptr;
}

}  // namespace client
