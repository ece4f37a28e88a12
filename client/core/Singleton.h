#pragma once

#include <memory>

namespace client {

/// A class whose one object comes into being when it is first asked for:
///
///     class EventSystem : public Singleton<EventSystem> { … };
///     EventSystem::Instance().PushEvent(…);
///
/// Main thread only.
template <class T>
class Singleton {
public:
    static T& Instance() {
        if (!sInstance) sInstance = std::make_unique<T>();
        return *sInstance;
    }
    /// The next Instance() is a new object.
    static void DestroyInstance() { sInstance.reset(); }

private:
    static inline std::unique_ptr<T> sInstance;
};

}  // namespace client
