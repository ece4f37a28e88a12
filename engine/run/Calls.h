#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Component.h"

namespace engine {

/// Calls operations of components by name after some game time, also while their nodes are inactive.
class DelayedCalls {
public:
    void Add(Ref<Component> target, std::string operation, double delay, double period);
    void Cancel(Ref<Component> target, std::string_view operation);
    bool IsPending(Ref<Component> target, std::string_view operation) const;
    void Run();

private:
    struct Entry {
        Ref<Component> target;
        std::string operation;
        double due;
        /// 0 for a single call.
        double period;
    };
    std::vector<Entry> mEntries;
};

void CallLater(Ref<Component> target, std::string operation, double delay);
/// The first after `delay`, then one each period; a long frame catches up.
void CallRepeatedly(Ref<Component> target, std::string operation, double delay, double period);
/// All of the component when no operation is named.
void CancelCalls(Ref<Component> target, std::string_view operation = {});
bool IsCallPending(Ref<Component> target, std::string_view operation = {});

}  // namespace engine
