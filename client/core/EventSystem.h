#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "client/core/Singleton.h"
#include "engine/base/Signal.h"

namespace client {

enum class EventID : std::int32_t {
    Event_AutoUpdateEnd,
    Event_CameraHDRUpdate,
    Event_CameraPostEffectUpdate,
    Event_ShowOtherPlayerUpdate,
    Event_CommonBundleUpdate,
    Event_ObjModelLoadEnd,
    Event_ObjAnimLoadEnd,
    Event_SceneLoadOver,  ///< a game scene stands; its id
    Event_SceneLoadOverUnload,
    Event_QualityShadowUpdate,  ///< the new shadow quality
    Event_SetGMText,
    Event_SetGMEvent,  ///< the developer console's code for the panel
    e_Event_Size,      ///< how many stand above
    Event_LoadOverProgress,
    Event_LoadOverSetLuaCount,
    Event_OrientationChange
};
BOOST_DESCRIBE_ENUM(EventID, Event_AutoUpdateEnd, Event_CameraHDRUpdate, Event_CameraPostEffectUpdate,
                    Event_ShowOtherPlayerUpdate, Event_CommonBundleUpdate, Event_ObjModelLoadEnd, Event_ObjAnimLoadEnd,
                    Event_SceneLoadOver, Event_SceneLoadOverUnload, Event_QualityShadowUpdate, Event_SetGMText,
                    Event_SetGMEvent, e_Event_Size, Event_LoadOverProgress, Event_LoadOverSetLuaCount,
                    Event_OrientationChange)

/// Tells the parts of the client what has happened, in two kinds: with a 32-bit number, and with an unsigned 64-bit
/// one.
///
///     EventSystem::Instance().RegEventExt(EventID::Event_SceneLoadOver, this, [this](std::uint64_t scene) { … });
///
/// A handler is known by its key. One that throws ends the call for those behind it.
class EventSystem : public Singleton<EventSystem> {
public:
    using EventFunc = std::function<void(std::int32_t)>;
    using EventFuncExt = std::function<void(std::uint64_t)>;

    /// Registering a key again moves it to the end.
    void RegEvent(EventID id, engine::SignalKey key, EventFunc handler);
    void RegEventExt(EventID id, engine::SignalKey key, EventFuncExt handler);
    void RemoveEvent(EventID id, engine::SignalKey key);
    void RemoveEventExt(EventID id, engine::SignalKey key);

    /// Warns when nobody listens.
    void PushEvent(EventID id, std::int32_t value);
    void PushEventExt(EventID id, std::uint64_t value);

private:
    template <class Function>
    struct Handler {
        engine::SignalKey key;
        Function function;
    };
    /// An id stands here only while somebody listens.
    template <class Function>
    using Handlers = std::map<EventID, std::vector<Handler<Function>>>;

    template <class Function>
    static void Remove(Handlers<Function>& handlers, EventID id, engine::SignalKey key);
    template <class Function, class Value>
    static bool Push(const Handlers<Function>& handlers, EventID id, Value value);

    Handlers<EventFunc> mEventList;
    Handlers<EventFuncExt> mEventListExt;
};

}  // namespace client
