/*
 * Gives the longer readings of a bound value, and the message for a component that lacks an
 * object. Most readings start from the formatted text of BaseBinding.
 */
#include "client/ui/binding/ComponentBinding.h"

#include "engine/base/Text.h"
#include "engine/object/Types.h"

namespace client {

bool BoundValue::IsTrue() const {
    return engine::Lower(Text()) == "true";
}

// Unlike IsTrue, this ignores a composite format such as "{0}%"; only one that begins with "#" can
// change the value.
bool BoundValue::Flag() const {
    const ScriptScalar value = Evaluated();
    return !std::holds_alternative<double>(value) && engine::Lower(BaseBinding::TextOf(value)) == "true";
}

bool BoundValue::IsBlank() const {
    return engine::Trimmed(Text()).empty();
}

std::vector<std::string> BoundValue::Parts(char separator) const {
    const std::string text = Text();
    return text.empty() ? std::vector<std::string>() : engine::Split(text, separator);
}

std::vector<std::string> BoundValue::ExactParts(std::size_t count, char separator) const {
    // Leaves before the count is checked, so callers must expect an empty list: for three parts,
    // "1,2" throws but " " gives none.
    if (IsBlank()) return {};
    auto parts = Parts(separator);
    if (parts.size() != count) throw engine::FormatError(std::to_string(count) + " values are needed: " + Text());
    return parts;
}

void BoundValue::ResetLayout() const {
    const auto object = binding.GetGameObj();
    if (const auto cell = object ? object->Get<LuaBindCell>() : nullptr) cell->ResetLayout();
}

void RethrowWithParts(const engine::Component& component) {
    const engine::TypeInfo* const type = engine::Types::All().Of(component);
    std::string empty;
    // Climbs through the base types, so inherited references are listed too.
    for (const auto* part = type; part; part = part->base)
        for (const engine::Field& field : part->fields)
            if (field.isPublic && field.type->kind == engine::ValueKind::Reference &&
                field.type->IsNull(field.In(&component)))
                empty += (empty.empty() ? "" : ", ") + field.name;
    // Passes on the exception being handled, so this function may only be called from a catch
    // block.
    if (empty.empty()) throw;
    // Some of them may be empty: only the author knows which one is missing.
    throw std::runtime_error(std::string(type->SimpleName()) + " lacks an object. Its empty references: " + empty);
}

}  // namespace client
