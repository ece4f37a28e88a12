/*
 * Reads and writes a component's member by name. Set and Get both resolve the name through Find
 * and take the member's kind from GetPropertyType, which also answers for the built-in names
 * "enabled" and "active". Set converts into a temporary of that kind before it touches the
 * component, so a value that does not fit leaves the member as it was.
 */
#include "client/ui/binding/TargetBindingProperty.h"

#include <boost/core/demangle.hpp>

#include "client/core/Logger.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"

namespace client {

using namespace engine;

namespace {

// Text counts as a number first: "2" is true and "0" is false. Otherwise only "true" and "false"
// are taken, in any case; "yes" gives nothing.
std::optional<bool> ToFlag(const Value& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    const auto* text = std::get_if<std::string>(&value);
    if (!text) return std::nullopt;
    if (const auto number = ParseInteger(*text)) return *number != 0;
    const std::string word = Lower(*text);
    return word == "true" || word == "false" ? std::optional(word == "true") : std::nullopt;
}

std::optional<double> ToReal(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return ParseReal(*text);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return static_cast<double>(*whole);
    if (const auto* real = std::get_if<double>(&value)) return *real;
    return std::nullopt;
}

// A real on a half goes to the even neighbour: 2.5 gives 2, 3.5 gives 4. Text is parsed as an
// integer, without that rounding.
std::optional<std::int64_t> ToWhole(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return ParseInteger(*text);
    if (const auto* real = std::get_if<double>(&value)) return ToInteger(RoundToEven(*real));
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    return std::nullopt;
}

// Demangling std::string would give its long template name, so the log gets a short one.
std::string TypeName(std::type_index type) {
    return type == typeid(std::string) ? "string" : boost::core::demangle(type.name());
}

/// The described member of that name: one of both, or none.
std::pair<const Property*, const Field*> Find(const Component& target, const std::string& name) {
    // A property wins over a field of the same name, and a field that is not public counts as not
    // found.
    const TypeInfo* type = Types::All().Of(target);
    const Property* property = type ? type->FindProperty(name) : nullptr;
    const Field* field = type && !property ? type->FindField(name) : nullptr;
    return {property, field && field->isPublic ? field : nullptr};
}

}  // namespace

// `result` must point to a live object of the type that `kind` describes, since it is cast without
// a check.
bool TargetBindingProperty::Convert(const Value& value, const ValueType& kind, void* result) {
    switch (kind.kind) {
        case ValueKind::Text:
            *static_cast<std::string*>(result) = value.index() == 0 ? "null" : engine::ToText(value);
            return true;
        case ValueKind::Bool:
            if (const auto flag = ToFlag(value)) {
                *static_cast<bool*>(result) = *flag;
                return true;
            }
            return false;
        case ValueKind::Integer:
            // A whole number can still be refused here: SetInteger has the last word on whether it
            // is stored.
            if (const auto whole = ToWhole(value)) return kind.SetInteger(result, *whole);
            return false;
        case ValueKind::Real:
            if (const auto real = ToReal(value)) {
                kind.SetReal(result, *real);
                return true;
            }
            return false;
        case ValueKind::Enumeration:
            // Enumerations take whole numbers only; neither a text nor a real is converted.
            if (const auto* whole = std::get_if<std::int64_t>(&value)) return kind.SetInteger(result, *whole);
            return false;
        default:
            return false;
    }
}

bool TargetBindingProperty::Set(const Value& value) const {
    // A target that was never set, or an empty name, is passed over silently; an id whose
    // component is gone is logged below.
    if (mName.empty() || mTarget.Id() == 0) return false;
    if (!mTarget) {
        LogError("TargetBindingProperty ... mTarget .. null");
        return false;
    }
    const auto [property, field] = Find(*mTarget, mName);
    const ValueType* kind = GetPropertyType();
    // An unknown name and a property without a setter both end here, without a log.
    if (!kind || (property && !property->set)) return false;

    // Owned by the pointer, so each return below destroys it with the kind's own function.
    const std::unique_ptr<void, void (*)(void*)> converted(kind->create(), kind->destroy);
    const bool isNone = value.index() == 0;
    // No value skips Convert and writes the temporary as it was created. A text member therefore
    // does not get the word "null" that Convert would store.
    if (!isNone && !Convert(value, *kind, converted.get())) {
        const std::type_index given = std::visit([](const auto& v) -> std::type_index { return typeid(v); }, value);
        LogError("Target:[" + mTarget->Description() + "],Property:[" + ToString() + "],Unable to convert " +
                 TypeName(given) + " to " + TypeName(kind->type));
        return false;
    }
    if (property) return property->Write(mTarget.Get(), *kind, converted.get());
    if (field) return field->Write(mTarget.Get(), *kind, converted.get());
    // Only "enabled" and "active" get this far, as any other name without a member had no kind
    // above. Both have the kind bool, which the casts rely on.
    if (mName == "enabled")
        mTarget->SetEnabled(*static_cast<bool*>(converted.get()));
    else
        mTarget->GetNode().SetActive(*static_cast<bool*>(converted.get()));
    return true;
}

const ValueType* TargetBindingProperty::GetPropertyType() const {
    if (!mTarget) return nullptr;
    const auto [property, field] = Find(*mTarget, mName);
    if (property) return property->type;
    if (field) return field->type;
    // Asked last, so a described member called "active" or "enabled" hides the built-in one.
    return mName == "active" || mName == "enabled" ? &ValueTypeOf<bool>() : nullptr;
}

Value TargetBindingProperty::Get() const {
    const ValueType* kind = GetPropertyType();
    if (!kind) return {};
    const auto [property, field] = Find(*mTarget, mName);
    // A kind without a member means one of the two built-in names, read straight from the
    // component or its object.
    if (!property && !field) return mName == "enabled" ? mTarget->Enabled() : mTarget->GetNode().Active();
    const std::unique_ptr<void, void (*)(void*)> value(kind->create(), kind->destroy);
    if (property)
        property->get(mTarget.Get(), value.get());
    else
        kind->copy(value.get(), field->In(mTarget.Get()));
    switch (kind->kind) {
        case ValueKind::Bool:
            return *static_cast<const bool*>(value.get());
        case ValueKind::Integer:
        case ValueKind::Enumeration:
            // An enumeration comes back as its number, which Set accepts again.
            return kind->GetInteger(value.get());
        case ValueKind::Real:
            return kind->GetReal(value.get());
        case ValueKind::Reference:
            return *static_cast<const RefBase*>(value.get());
        default:
            return engine::ToText(*kind, value.get());
    }
}

// Empty when the target is gone or its type is not described; with no name it gives, for example,
// "WidgetLabel.[property]".
std::string TargetBindingProperty::ToString() const {
    const TypeInfo* type = mTarget ? Types::All().Of(*mTarget) : nullptr;
    return type ? std::string(type->SimpleName()) + "." + (mName.empty() ? "[property]" : mName) : std::string();
}

}  // namespace client
