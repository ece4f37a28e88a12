#pragma once

#include <string>

#include "engine/object/Types.h"

namespace client {

/// Names a member of a component, for templates that say where a value goes: a described field, a property, "enabled",
/// or "active" for the object itself.
class TargetBindingProperty {
public:
    engine::Ref<engine::Component> mTarget;
    std::string mName;

    /// Gives the member a value, read as the kind that it has; no value empties it. False when there is no such member,
    /// or when the value does not fit, which is logged.
    bool Set(const engine::Value& value) const;
    /// The present value of the member, as text unless it is a number or a reference; none when there is no such
    /// member.
    engine::Value Get() const;
    /// The kind of the member, or null.
    const engine::ValueType* GetPropertyType() const;
    /// "WidgetLabel.text"
    std::string ToString() const;

    /// Whether a value can be read as a kind; then it is stored. Texts are parsed, reals are rounded to the even whole
    /// number, and everything has a text.
    static bool Convert(const engine::Value& value, const engine::ValueType& kind, void* result);

private:
    BOOST_DESCRIBE_CLASS(TargetBindingProperty, (), (mTarget, mName), (), ())
};

}  // namespace client
