#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/object/Ref.h"
#include "engine/run/Routine.h"

namespace engine {
class Node;
}

namespace client {

/// Keeps instances of templates that come and go often, by the short path of the template:
///
///     ComplexObjectPool::NewObject("UI2/DamageBoard.prefab", [](engine::Ref<engine::Node> board) { … });
///     ComplexObjectPool::Release(board);
///
/// Instances that are not needed for a while are destroyed, and the template is let go with the last one.
class ComplexObjectPool {
public:
    using Callback = std::function<void(engine::Ref<engine::Node> instance)>;

    /// Calls back with an instance, or with null; at once when one is free. A used one is activated if `active` says
    /// so, a new one is as its template.
    static void NewObject(const std::string& res, Callback callback, bool active = true, bool useCache = true,
                          Callback callbackIfReuse = {}, Callback callbackIfNew = {});
    /// A used instance comes inactive.
    static engine::Ref<engine::Node> NewObjectSync(const std::string& res, Callback callbackIfReuse = {},
                                                   Callback callbackIfNew = {});
    /// Destroys what came from no pool, or was released before.
    static void Release(engine::Ref<engine::Node> go);
    /// Forgets an instance that somebody else has destroyed, or is about to.
    static void NotifyDestroied(engine::Ref<engine::Node> go);

    /// Activates a node or not, and returns false. One with a ClipPlayer stays active, so that its clips can go on:
    /// they stop, its other components are disabled, and the result is true.
    static bool SetTransformActive(engine::Ref<engine::Node> transform, bool active);

    /// Destroys what is free.
    static void DestroyUnusedObject();
    /// Destroys everything, also what is in use.
    static void Destroy();
    static void ChangeSceneClearPool();

    /// Where free instances wait: far from everything, and below the windows' root for widgets.
    static engine::Ref<engine::Node> Holder();
    static engine::Ref<engine::Node> UIHolder();
    /// The node of all windows, which sets this itself.
    static inline engine::Ref<engine::Node> UIRoot;

private:
    class ComplexObjectPoolImpl;

    static std::shared_ptr<ComplexObjectPoolImpl> PoolOf(const std::string& res);
    /// Lives as long as the pool and trims it.
    static engine::Routine CheckRelease(std::string res);
    static void StartCheck(const std::string& res);

    /// By the id of an instance that is in use.
    static inline std::unordered_map<std::uint32_t, std::shared_ptr<ComplexObjectPoolImpl>> mObjectIndex;
    static inline std::map<std::string, std::shared_ptr<ComplexObjectPoolImpl>> mDictionary;
    static inline std::map<std::string, engine::RoutineHandle> mDictionaryCor;
    static inline engine::Ref<engine::Node> mGameObject;
    static inline engine::Ref<engine::Node> mUIGameObject;
};

}  // namespace client
