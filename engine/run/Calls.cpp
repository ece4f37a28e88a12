/*
 * Keeps a list of calls by operation name, each with the game time at which it is due, and makes
 * the due ones in Run. Cancelled and finished entries only lose their target and are erased at the
 * end of Run, so operations may add or cancel calls while the list is being walked. The free
 * functions at the end work on the list of the current loop.
 */
#include "engine/run/Calls.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

bool Matches(const std::string& operation, std::string_view wanted) {
    return wanted.empty() || operation == wanted;
}

void CallNamed(Component& target, const std::string& operation) {
    const TypeInfo* type = Types::All().Of(target);
    const Method* method = type ? type->FindMethod(operation) : nullptr;
    if (!method)
        LogError(target.Description() + " has no operation " + operation);
    else
        Guarded(target, [&] { method->call(&target, {}); });
}

}  // namespace

void DelayedCalls::Add(Ref<Component> target, std::string operation, double delay, double period) {
    mEntries.push_back({target, std::move(operation), Time().game + delay, period});
}

void DelayedCalls::Cancel(Ref<Component> target, std::string_view operation) {
    for (Entry& entry : mEntries)
        if (entry.target == target && Matches(entry.operation, operation)) entry.target = nullptr;
}

bool DelayedCalls::IsPending(Ref<Component> target, std::string_view operation) const {
    // Cancelled entries have a null target, so a null one asked for would match them without this
    // check.
    return target && std::any_of(mEntries.begin(), mEntries.end(), [&](const Entry& entry) {
               return entry.target == target && Matches(entry.operation, operation);
           });
}

void DelayedCalls::Run() {
    const double now = Time().game;
    // The count is taken beforehand: calls added by an operation wait for the next Run, even with
    // no delay.
    for (std::size_t i = 0, count = mEntries.size(); i < count; ++i) {
        while (mEntries[i].target && mEntries[i].due <= now) {
            // A copy, since the operation may add calls and so move the entries.
            const Entry due = mEntries[i];
            // The entry is updated before the call, so that the operation can cancel its own
            // repetition. With period 1, due at 2 and now 4.5, it runs for 2, 3 and 4 and is next
            // due at 5.
            if (due.period > 0)
                mEntries[i].due += due.period;
            else
                mEntries[i].target = nullptr;
            CallNamed(*due.target, due.operation);
        }
    }
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.target; });
}

void CallLater(Ref<Component> target, std::string operation, double delay) {
    Loop::Current().GetCalls().Add(target, std::move(operation), delay, 0);
}
void CallRepeatedly(Ref<Component> target, std::string operation, double delay, double period) {
    // A period of 0 would mean a single call, so a tiny one takes its place.
    Loop::Current().GetCalls().Add(target, std::move(operation), delay, std::max(period, 1e-5));
}
void CancelCalls(Ref<Component> target, std::string_view operation) {
    Loop::Current().GetCalls().Cancel(target, operation);
}
bool IsCallPending(Ref<Component> target, std::string_view operation) {
    return Loop::Current().GetCalls().IsPending(target, operation);
}

}  // namespace engine
