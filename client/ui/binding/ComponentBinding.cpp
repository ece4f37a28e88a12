#include "client/ui/binding/ComponentBinding.h"

#include "engine/base/Text.h"

namespace client {

bool BoundValue::IsTrue() const {
    return engine::Lower(Text()) == "true";
}

void BoundValue::ResetLayout() const {
    if (const auto cell = binding.GetGameObj()->Get<LuaBindCell>()) cell->ResetLayout();
}

}  // namespace client
