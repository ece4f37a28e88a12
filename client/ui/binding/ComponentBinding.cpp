#include "client/ui/binding/ComponentBinding.h"

#include "engine/base/Text.h"

namespace client {

bool BoundValue::IsTrue() const {
    return engine::Lower(Text()) == "true";
}

bool BoundValue::Flag() const {
    const ScriptScalar value = Evaluated();
    return !std::holds_alternative<double>(value) && engine::Lower(BaseBinding::TextOf(value)) == "true";
}

void BoundValue::ResetLayout() const {
    const auto object = binding.GetGameObj();
    if (const auto cell = object ? object->Get<LuaBindCell>() : nullptr) cell->ResetLayout();
}

}  // namespace client
