#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace client {

class ProtocolRecord;

enum class CanUseType {
    tINT,
    tUINT,
    tINT64,
    tUINT64,
    tSTRING,
    tList,
    tDic,
    tOther,
    tFloat,
    tBool,
    tBytes,
    tArray,
    tArrayArray
};

/// The kinds that scripts hold as numbers.
constexpr bool IsNumber(CanUseType type) {
    return type <= CanUseType::tUINT64 || type == CanUseType::tFloat;
}

/// Finds a message class by its name, or gives null.
using ClassFinder = std::function<const ProtocolRecord*(const std::string& name)>;

/// The type of a field, read from a text such as "int32", "List:string", "Dic:int32:ItemData" or "List:Array.int32".
/// Any other text is the name of a message class.
struct ProtocolType {
    /// Throws for a list, array or map that lacks a part.
    ProtocolType(std::string_view text, const ClassFinder& find);

    /// Lists, maps and arrays, which stand only directly in a message or in a list there.
    bool IsContainer() const { return p1 != nullptr; }

    std::string Type;
    CanUseType useType;
    /// The elements of a list or array, the keys of a map.
    std::unique_ptr<ProtocolType> p1;
    /// The values of a map.
    std::unique_ptr<ProtocolType> p2;
    /// The message class, when it is known.
    const ProtocolRecord* record = nullptr;
};

struct ProtocolStruct {
    std::string Name;
    int Index;
    ProtocolType ptType;
};

/// The fields of one message class, as the protocol tables describe them. Address stable: other classes point to it.
class ProtocolRecord {
public:
    ProtocolRecord(int id, std::string className, std::vector<int> numbers, std::vector<std::string> names,
                   std::vector<std::string> types);
    ProtocolRecord(const ProtocolRecord&) = delete;
    ProtocolRecord& operator=(const ProtocolRecord&) = delete;

    int Id;
    std::string ClassName;
    // In parallel: number, name and type of each field.
    std::vector<int> pIndex;
    std::vector<std::string> pName;
    std::vector<std::string> pType;

    /// Reads the types and makes the fields findable; again, when more classes are known. Throws for uneven columns and
    /// for malformed types, and the record has no fields then.
    void PushIndexData(const ClassFinder& find);

    /// In the order of the columns.
    const std::vector<const ProtocolStruct*>& Fields() const { return mFields; }
    /// Both log an unknown index or name.
    const ProtocolStruct* GetIndexData(int index) const;
    const ProtocolStruct* GetStrData(std::string_view name) const;

private:
    std::vector<ProtocolStruct> mStructs;
    std::vector<const ProtocolStruct*> mFields;
    boost::unordered_flat_map<int, const ProtocolStruct*> mFinds;
    boost::unordered_flat_map<std::string_view, const ProtocolStruct*> sFinds;
};

}  // namespace client
