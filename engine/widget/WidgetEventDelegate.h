#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/object/Types.h"

namespace engine {

/// A handler of a widget's event: a function, or, in templates, an operation of some component by its name.
class WidgetEventDelegate {
public:
    using List = std::vector<WidgetEventDelegate>;

    WidgetEventDelegate() = default;
    WidgetEventDelegate(std::function<void()> action, bool oneShot = false)
        : oneShot(oneShot), mAction(std::move(action)) {}

    /// `arguments` are those of the event; operations with fixed parameters of their own get these instead.
    void Execute(std::span<const Value> arguments = {}) const;
    /// Calls all, and drops those that are meant for one call.
    static void Execute(List& list, std::span<const Value> arguments = {});
    /// Takes the handlers to call for one event, now or later. Handlers for a single call leave the list.
    static List Take(List& list);

    /// Clicks of this frame, run after all per-frame work. The root object of an application runs and clears them;
    /// what is left is run before the panels are updated. Clicks that they cause themselves are dropped.
    static inline std::vector<List> ClickList;
    static void RunClicks();

    Ref<Node> target;
    /// "Operation" of the first component that has one, or "Type.Operation".
    std::string method;
    std::vector<std::string> parameters;
    bool oneShot = false;

private:
    std::function<void()> mAction;

    BOOST_DESCRIBE_CLASS(WidgetEventDelegate, (), (target, method, parameters, oneShot), (), ())
};

}  // namespace engine
