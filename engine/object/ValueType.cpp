#include "engine/object/ValueType.h"

#include <algorithm>
#include <cstring>

#include "engine/object/Types.h"

namespace engine {
namespace {

/// No other number may become a value of an enumeration: code uses them as indices.
bool IsEnumerator(std::type_index type, std::int64_t number) {
    const TypeInfo* info = Types::All().Find(type);
    return !info || std::ranges::find(info->enumerators, number, &Enumerator::value) != info->enumerators.end();
}

}  // namespace

bool ValueType::IsNull(const void* value) const {
    if (kind == ValueKind::Reference) return !*static_cast<const RefBase*>(value);
    return kind == ValueKind::Shared && !shared(value);
}

std::int64_t ValueType::GetInteger(const void* value) const {
    if (isSigned) {
        switch (size) {
            case 1:
                return *static_cast<const std::int8_t*>(value);
            case 2:
                return *static_cast<const std::int16_t*>(value);
            case 4:
                return *static_cast<const std::int32_t*>(value);
            default:
                return *static_cast<const std::int64_t*>(value);
        }
    }
    std::uint64_t bits = 0;
    std::memcpy(&bits, value, size);
    return static_cast<std::int64_t>(bits);
}

bool ValueType::SetInteger(void* value, std::int64_t number) const {
    if (size < 8) {
        const int bits = static_cast<int>(size) * 8;
        const std::int64_t least = isSigned ? -(std::int64_t{1} << (bits - 1)) : 0;
        const std::int64_t most = (std::int64_t{1} << (isSigned ? bits - 1 : bits)) - 1;
        if (number < least || number > most) return false;
    }
    if (kind == ValueKind::Enumeration && !IsEnumerator(type, number)) return false;
    std::memcpy(value, &number, size);  // little-endian, as all our machines are
    return true;
}

double ValueType::GetReal(const void* value) const {
    return size == sizeof(float) ? *static_cast<const float*>(value) : *static_cast<const double*>(value);
}

void ValueType::SetReal(void* value, double number) const {
    if (size == sizeof(float))
        *static_cast<float*>(value) = static_cast<float>(number);
    else
        *static_cast<double*>(value) = number;
}

}  // namespace engine
