/*
 * Keeps the one set of application callbacks, created on first use.
 */
#include "engine/widget/WidgetHooks.h"

namespace engine {

WidgetHooks& WidgetHooks::Current() {
    static WidgetHooks hooks;
    return hooks;
}

}  // namespace engine
