/*
 * Keeps two separate tables of handlers, one for events with a 32-bit number and one for those
 * with an unsigned 64-bit one, and calls the handlers of an event in the order they registered.
 * Remove and Push hold the logic for both; the public methods pick the table. Registering first
 * removes the key's old handler, so an id has at most one handler per key in each table.
 */
#include "client/core/EventSystem.h"

#include <boost/describe/enum_to_string.hpp>
#include <string>

#include "engine/base/Log.h"

namespace client {

template <class Function>
void EventSystem::Remove(Handlers<Function>& handlers, EventID id, engine::SignalKey key) {
    const auto found = handlers.find(id);
    if (found == handlers.end()) return;
    std::erase_if(found->second, [&](const auto& handler) { return handler.key == key; });
    // No empty list may stay, since Push takes a found id to mean that somebody listens.
    if (found->second.empty()) handlers.erase(found);
}

template <class Function, class Value>
bool EventSystem::Push(const Handlers<Function>& handlers, EventID id, Value value) {
    const auto found = handlers.find(id);
    if (found == handlers.end()) return false;
    try {
        // A copy: handlers may come and go meanwhile, which counts from the next event on.
        for (const auto listening = found->second; const auto& handler : listening) handler.function(value);
    } catch (...) {
        engine::LogError("PushEvent touch Err:" + engine::CaughtText());
    }
    // Also true after a handler threw, so PushEvent warns only about ids without handlers.
    return true;
}

void EventSystem::RegEvent(EventID id, engine::SignalKey key, EventFunc handler) {
    Remove(mEventList, id, key);
    mEventList[id].push_back({key, std::move(handler)});
}

void EventSystem::RegEventExt(EventID id, engine::SignalKey key, EventFuncExt handler) {
    Remove(mEventListExt, id, key);
    mEventListExt[id].push_back({key, std::move(handler)});
}

void EventSystem::RemoveEvent(EventID id, engine::SignalKey key) {
    Remove(mEventList, id, key);
}
void EventSystem::RemoveEventExt(EventID id, engine::SignalKey key) {
    Remove(mEventListExt, id, key);
}

void EventSystem::PushEvent(EventID id, std::int32_t value) {
    if (Push(mEventList, id, value)) return;
    // Stands in for the name when the value is not a described enumerator; it must outlive the
    // call that reads its c_str().
    const std::string number = std::to_string(static_cast<std::int32_t>(id));
    engine::LogWarning("the Event(" + std::string(boost::describe::enum_to_string(id, number.c_str())) +
                       "}) has not registered!!!");
}

void EventSystem::PushEventExt(EventID id, std::uint64_t value) {
    Push(mEventListExt, id, value);
}

}  // namespace client
