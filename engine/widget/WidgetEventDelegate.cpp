/*
 * Runs the handlers of widget events, either a stored function or an operation looked up by name
 * on the target's components. Lists are copied by Take before they run, and one-shot handlers
 * leave the original then, not after the call. Clicks wait in ClickList until RunClicks.
 */
#include "engine/widget/WidgetEventDelegate.h"

#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace engine {

void WidgetEventDelegate::Execute(std::span<const Value> arguments) const {
    // A function gets no arguments and hides target and method.
    if (mAction) return mAction();
    if (!target || method.empty()) return;
    // Split at the last dot: "A.B.Run" gives the type "A.B" and the operation "Run".
    const auto dot = method.rfind('.');
    const std::string type = dot == std::string::npos ? "" : method.substr(0, dot);
    const std::string name = dot == std::string::npos ? method : method.substr(dot + 1);
    const std::vector<Value> fixed(parameters.begin(), parameters.end());
    for (Ref<Component> component : target->Components()) {
        const TypeInfo* info = Types::All().Of(*component);
        if (!info || (!type.empty() && info->name != type && info->SimpleName() != type)) continue;
        if (const Method* found = info->FindMethod(name)) {
            found->call(component.Get(), fixed.empty() ? arguments : std::span<const Value>(fixed));
            return;
        }
    }
    LogError("There is no operation " + method + " on " + target->Path());
}

WidgetEventDelegate::List WidgetEventDelegate::Take(List& list) {
    List taken = list;
    std::erase_if(list, [](const WidgetEventDelegate& entry) { return entry.oneShot; });
    return taken;
}

void WidgetEventDelegate::Execute(List& list, std::span<const Value> arguments) {
    // A handler may change the list, or end the component that has it.
    const List called = Take(list);
    for (const WidgetEventDelegate& entry : called) {
        // Caught for each handler, so that one failure does not keep the later ones from running.
        try {
            entry.Execute(arguments);
        } catch (...) {
            LogCaught("widget event " + entry.method);
        }
    }
}

void WidgetEventDelegate::RunClicks() {
    for (List& list : std::exchange(ClickList, {})) Execute(list);
    // Clicks that the handlers have caused are dropped: they would run on a screen that has changed.
    ClickList.clear();
}

}  // namespace engine
