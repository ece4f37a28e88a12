#pragma once

#include <vector>

#include "client/core/Logger.h"
#include "client/ui/binding/BaseBinding.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindManager.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

/// A value on its way to a component, read as the binding of its property reads it.
class BoundValue {
public:
    BoundValue(BaseBinding& binding, const ScriptScalar& raw) : binding(binding), raw(raw) {}

    std::string Text() const { return binding.GetValueString(raw); }
    /// The value itself, or what the expressions of the format make of it.
    ScriptScalar Evaluated() const { return binding.GetValue(raw); }
    int Int() const { return BaseBinding::GetValueInt(raw); }
    float Float() const { return BaseBinding::GetValueFloat(raw); }
    /// Whether the text is "true", in any letter case.
    bool IsTrue() const;
    /// Whether it is the boolean true or the text "true". Numbers are neither.
    bool Flag() const;
    /// The text has nothing but blanks. Scripts take a value back with it.
    bool IsBlank() const;
    /// The parts of a text such as "1,2.5,3"; none when it is empty.
    std::vector<std::string> Parts(char separator = ',') const;
    /// The parts for a property that needs so many; none of a blank text. Throws for any other number.
    std::vector<std::string> ExactParts(std::size_t count, char separator = ',') const;
    /// Whether the text is one of the further values of the node.
    bool IsSubValue() const { return binding.SubValues().contains(Text()); }
    /// Called by properties that resize, show or hide their object: the stacks around it are arranged anew.
    void ResetLayout() const;

    BaseBinding& binding;
    const ScriptScalar& raw;
};

/// Throws again what a property of the component has thrown for lack of an object, now with the names of its empty
/// references: mostly its template has forgotten one of them.
[[noreturn]] void RethrowWithParts(const engine::Component& component);

/// Properties that scripts can bind of one kind of component, or about an object itself (engine::Node):
///
///     const BindingClass<WidgetPanel> UIPanelBinding = {"UIPanelBinding", {
///         {"PanelDepath", [](WidgetPanel& panel, const BoundValue& value) { panel.SetDepth(value.Int()); }},
///     }};
///     Provide(UIPanelBinding);
template <class T>
struct BindingClass {
    struct Property {
        const char* name;
        void (*apply)(T& component, const BoundValue& value);
    };
    const char* name;
    std::vector<Property> properties;
    /// Logged at once when an object has the node but not the component; {0} is its name, {1} its path.
    const char* missing = nullptr;
    /// The message when the required label is missing.
    const char* missingLabel = nullptr;
    /// Changes are silent when the component is not there.
    bool isOptional = false;
};

/// The binding of one such property. It drives the first component of the kind on the node's own object.
template <class T>
class ComponentBinding final : public BaseBinding {
public:
    using Property = typename BindingClass<T>::Property;

    ComponentBinding(LuaBindData& node, const BindingClass<T>& kind, const Property& property)
        : BaseBinding(node), mKind(kind), mProperty(property), mComponent(Find(node.GetNode())) {
        const engine::Node& object = node.GetNode();
        if (!mComponent && kind.missing) Logger::Error(kind.missing, object.Name(), object.Path());
        if (kind.missingLabel && !object.Get<engine::WidgetLabel>()) Logger::Error(kind.missingLabel, object.Name());
    }
    void DoChange(const ScriptScalar& value) override {
        if (!mComponent) {
            if (mKind.isOptional) return;
            Logger::Error("{0} obj is null", mKind.name);
            return LogNoComponent();
        }
        try {
            mProperty.apply(*mComponent, BoundValue(*this, value));
        } catch (const engine::MissingReference&) {
            if constexpr (!std::is_same_v<T, engine::Node>)
                if (mComponent) RethrowWithParts(*mComponent);
            throw;
        }
    }
    std::string ClassName() const override { return mKind.name; }

private:
    static engine::Ref<T> Find(engine::Node& object) {
        if constexpr (std::is_same_v<T, engine::Node>)
            return object;
        else
            return object.Get<T>();
    }

    const BindingClass<T>& mKind;
    const Property& mProperty;
    engine::Ref<T> mComponent;
};

/// Makes the properties known to the binding manager. The table must stay.
template <class T>
void Provide(const BindingClass<T>& kind) {
    for (const auto& property : kind.properties)
        LuaBindManager::Provide(property.name, kind.name, [&kind, &property](LuaBindData& node) {
            return std::make_shared<ComponentBinding<T>>(node, kind, property);
        });
}

}  // namespace client
