/*
 * Lends out instances of templates and takes them back for reuse, with one inner pool for each
 * path. A request finds or makes the pool, which hands out a free instance or loads the template
 * and copies it. mObjectIndex then maps the instance's id to that pool, so Release needs only the
 * node to find its way back. A routine for each path trims the free instances and drops the pool
 * once nothing is in use, free or loading.
 */
#include "client/resources/ComplexObjectPool.h"

#include <boost/core/demangle.hpp>
#include <set>
#include <utility>
#include <vector>

#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/resources/LoadTicket.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/object/Layers.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/run/Routine.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

// A node whose destruction has begun counts as gone, even though the reference still leads to it.
bool IsThere(Ref<Node> node) {
    return node && !node->IsDying();
}

// Runs a caller's callback and logs what it throws. The pool's own steps thus go on: when ifReuse
// throws, `done` is still called with the same instance.
void Guard(const char* failure, const ComplexObjectPool::Callback& callback, Ref<Node> instance) {
    if (!callback) return;
    try {
        callback(instance);
    } catch (...) {
        Logger::Error("{0}", failure + engine::CaughtText());
    }
}

}  // namespace

// The pool of one path. An instance it knows is either in mDictionary or in mFreeGameObjects,
// never in both: TakeFree moves it to the first, Release back to the second.
class ComplexObjectPool::ComplexObjectPoolImpl {
public:
    explicit ComplexObjectPoolImpl(std::string path) : mPrefabPath(std::move(path)) {}

    void NewObject(const Callback& done, bool active, bool useCache, const Callback& ifReuse, const Callback& ifNew);
    Ref<Node> NewObjectSync(const Callback& ifReuse, const Callback& ifNew);
    void Release(Ref<Node> go);
    // Free instances are not searched: TakeFree drops dead ones when it meets them.
    void NotifyDestroied(Ref<Node> go) { mDictionary.erase(go); }
    void DestroyUnusedObject() { Shrink(0); }
    void Destroy();
    /// Destroys half of the free instances when there were fewer requests than those since the last check.
    void CheckRelease();
    // mComing counts too, or a pool could be dropped while a request still waits for its template.
    bool IsIdle() const { return mDictionary.empty() && mFreeGameObjects.empty() && mComing == 0; }

private:
    Ref<Node> TakeFree(bool isSync);
    Ref<Node> Instantiate(const std::shared_ptr<engine::Asset>& asset);
    Ref<Node> GetTransform(bool ui);
    void Shrink(std::size_t count);
    void Keep(LoadTicket load);

    const std::string mPrefabPath;
    /// In use.
    std::set<Ref<Node>> mDictionary;
    /// Free instances, the one released last at the end.
    std::vector<Ref<Node>> mFreeGameObjects;
    // Parent of the free instances, made when the first one is released.
    Ref<Node> mGameObject;
    /// Requests since the last check.
    std::size_t mTotalUsed = 0;
    /// Loads of the template: one holds it for all instances, and more are on their way.
    std::vector<LoadTicket> mLoads;
    // Background loads whose callback has not run yet. Keep must not drop tickets while this is
    // above 0.
    int mComing = 0;
};

// Takes the instance released last and skips those destroyed while they waited. Its last user may
// have moved, turned or scaled it, so the transform is reset once it has left the holder. It is
// still inactive from Release: NewObject activates it on request, NewObjectSync leaves it so.
Ref<Node> ComplexObjectPool::ComplexObjectPoolImpl::TakeFree(bool isSync) {
    while (!mFreeGameObjects.empty()) {
        const Ref<Node> go = mFreeGameObjects.back();
        mFreeGameObjects.pop_back();
        if (IsThere(go)) {
            go->SetParent(nullptr);
            go->SetLocalPosition({0, 0, 0});
            go->SetLocalRotation({1, 0, 0, 0});
            go->SetLocalScale({1, 1, 1});
            mDictionary.insert(go);
            return go;
        }
        if (mFreeGameObjects.empty()) break;
        if (isSync)
            Logger::Debug("{0} in pool has been destroyed in sync.", mPrefabPath);
        else
            Logger::Warn("{0} in pool has been destroyed.", mPrefabPath);
    }
    return nullptr;
}

// Copies the template and marks the copy as in use. The asset must not be null, because the error
// path reads its type through typeid(*asset); both callers check that first.
Ref<Node> ComplexObjectPool::ComplexObjectPoolImpl::Instantiate(const std::shared_ptr<engine::Asset>& asset) {
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) {
        Logger::Error("goTemp is null, res type Name:{0}, res Name", boost::core::demangle(typeid(*asset).name()),
                      asset->AssetName());
        Logger::Error("goTemp is null, BundleName:{0}", mPrefabPath);
        return nullptr;
    }
    const Ref<Node> go = engine::Instantiate(source->Root());
    mDictionary.insert(go);
    return go;
}

void ComplexObjectPool::ComplexObjectPoolImpl::NewObject(const Callback& done, bool active, bool useCache,
                                                         const Callback& ifReuse, const Callback& ifNew) {
    // Requests served from the free list count as well: CheckRelease measures demand, not loads.
    ++mTotalUsed;
    if (const Ref<Node> go = useCache ? TakeFree(false) : nullptr) {
        if (active) go->SetActive(true);
        Guard("Reuse object from pool failed.", ifReuse, go);
        Guard("Reuse object from pool failed.", done, go);
        return;
    }
    // Raised before the ticket is made, because the callback may run inside the ticket's
    // constructor. It has then been lowered again by the time Keep looks at it.
    ++mComing;
    // Can hold a plain `this`, since the pool owns the tickets in mLoads and a ticket that goes
    // takes its callback with it.
    const auto arrive = [this, done, ifNew](const std::shared_ptr<engine::Asset>& asset) {
        --mComing;
        if (!asset) {
            Logger::Warn("Load resource {0} from pool failed.", mPrefabPath);
            Guard("Create object from pool failed.", done, nullptr);
        } else if (const Ref<Node> go = Instantiate(asset)) {
            // ifNew comes before `done`, so a new instance is set up by the time the requester
            // gets it.
            Guard("Create object from pool failed.", ifNew, go);
            Guard("Create object from pool failed.", done, go);
        }
    };
    Keep(LoadTicket(mPrefabPath, arrive));
}

Ref<Node> ComplexObjectPool::ComplexObjectPoolImpl::NewObjectSync(const Callback& ifReuse, const Callback& ifNew) {
    ++mTotalUsed;
    if (const Ref<Node> go = TakeFree(true)) {
        Guard("Create object from pool failed.", ifReuse, go);
        return go;
    }
    std::shared_ptr<engine::Asset> asset;
    // The callback has run when Now returns, so `asset` is set for the check below. The ticket is
    // kept even if the asset turns out null.
    Keep(LoadTicket::Now(mPrefabPath, [&](const auto& loaded) { asset = loaded; }));
    if (!asset) {
        engine::LogError("NewObjectSync resObj is null ; bundle:" + mPrefabPath);
        return nullptr;
    }
    const Ref<Node> go = Instantiate(asset);
    if (go) Guard("Create object from pool failed.", ifNew, go);
    return go;
}

void ComplexObjectPool::ComplexObjectPoolImpl::Release(Ref<Node> go) {
    // An instance that is not in use here is left alone; otherwise a second release would put it
    // into the free list twice and two users could get the same node.
    if (mDictionary.erase(go) == 0) return;
    const Ref<Node> holder = GetTransform(go->Layer() == engine::LayerNumber("UI"));
    go->SetActive(false);
    mFreeGameObjects.push_back(go);
    go->SetParent(holder);
    go->SetLocalPosition({0, 0, 0});
}

/// The node below which free instances of this pool wait. The first one released decides whether it is a place for
/// widgets.
Ref<Node> ComplexObjectPool::ComplexObjectPoolImpl::GetTransform(bool ui) {
    // Also makes a new node when the old one was destroyed, for instance together with its parent.
    if (!IsThere(mGameObject)) {
        mGameObject = engine::NewNode(mPrefabPath, ui ? UIHolder() : Holder());
        mGameObject->SetLocalPosition({0, 0, 0});
    }
    return mGameObject;
}

// Adds the ticket first and then drops the older ones, so the template is held throughout. With
// two tickets in the list and nothing on its way, a third makes the first two go and one remains.
// While a load is on its way all stay, since dropping its ticket would silence its callback; a
// later call clears them.
void ComplexObjectPool::ComplexObjectPoolImpl::Keep(LoadTicket load) {
    mLoads.push_back(std::move(load));
    if (mComing == 0) mLoads.erase(mLoads.begin(), mLoads.end() - 1);
}

// Destroys from the end, so the instances released last go first.
void ComplexObjectPool::ComplexObjectPoolImpl::Shrink(std::size_t count) {
    while (mFreeGameObjects.size() > count) {
        engine::Destroy(mFreeGameObjects.back());
        mFreeGameObjects.pop_back();
    }
}

// With 10 free instances and 4 requests since the last check, 5 are destroyed; with 10 requests or
// more, none. A single free instance without requests goes too, as 1 / 2 is 0, and so an unused
// pool can become empty.
void ComplexObjectPool::ComplexObjectPoolImpl::CheckRelease() {
    if (mTotalUsed < mFreeGameObjects.size()) Shrink(mFreeGameObjects.size() / 2);
    mTotalUsed = 0;
    // Instances destroyed elsewhere without NotifyDestroied would otherwise keep the pool from
    // ever being idle.
    std::erase_if(mDictionary, [](Ref<Node> go) { return !go; });
}

// Destroys used and free instances before the tickets go, so the template outlasts its copies. The
// pool is empty afterwards but can serve new requests.
void ComplexObjectPool::ComplexObjectPoolImpl::Destroy() {
    for (const Ref<Node> go : mDictionary) engine::Destroy(go);
    Shrink(0);
    engine::Destroy(mGameObject);
    // Requests still on their way end here with an error in the log: clearing mLoads below cancels
    // their callbacks.
    for (; mComing > 0; --mComing) engine::LogError("NewObject resObj is null ; bundle:" + mPrefabPath);
    mLoads.clear();
    mDictionary.clear();
    mTotalUsed = 0;
}

// Makes the pool at the first request for a path, so the result is never null.
std::shared_ptr<ComplexObjectPool::ComplexObjectPoolImpl> ComplexObjectPool::PoolOf(const std::string& res) {
    auto& pool = mDictionary[res];
    if (!pool) pool = std::make_shared<ComplexObjectPoolImpl>(res);
    return pool;
}

void ComplexObjectPool::NewObject(const std::string& res, Callback callback, bool active, bool useCache,
                                  Callback callbackIfReuse, Callback callbackIfNew) {
    if (res.empty()) {
        Logger::Error("pool NewObject is null");
        if (callback) callback(nullptr);
        return;
    }
    const auto pool = PoolOf(res);
    const auto done = [res, pool, callback](Ref<Node> go) {
        // Entered before the callback runs, so that the callback may already release the instance.
        if (go) mObjectIndex[go.Id()] = pool;
        if (!callback) return;
        StartCheck(res);
        Guard("Create object from pool failed.", callback, go);
    };
    pool->NewObject(done, active, useCache, callbackIfReuse, callbackIfNew);
}

Ref<Node> ComplexObjectPool::NewObjectSync(const std::string& res, Callback callbackIfReuse, Callback callbackIfNew) {
    const auto pool = PoolOf(res);
    StartCheck(res);
    const Ref<Node> go = pool->NewObjectSync(callbackIfReuse, callbackIfNew);
    if (go) mObjectIndex[go.Id()] = pool;
    return go;
}

void ComplexObjectPool::Release(Ref<Node> go) {
    if (!IsThere(go)) return NotifyDestroied(go);
    // Takes the entry out while looking it up. A second release of the same node therefore finds
    // no owner and destroys it.
    const auto owner = mObjectIndex.extract(go.Id());
    if (owner)
        owner.mapped()->Release(go);
    else
        engine::Destroy(go);
}

void ComplexObjectPool::NotifyDestroied(Ref<Node> go) {
    // Works by id, since the node itself may be gone already.
    if (const auto owner = mObjectIndex.extract(go.Id())) owner.mapped()->NotifyDestroied(go);
}

bool ComplexObjectPool::SetTransformActive(Ref<Node> transform, bool active) {
    if (!transform->Get<engine::ClipPlayer>()) {
        transform->SetActive(active);
        return false;
    }
    // Switching on enables the other components again but starts no clip: that is left to the
    // caller.
    for (const Ref<engine::Component> component : transform->Components()) {
        if (const auto clips = engine::As<engine::ClipPlayer>(component)) {
            if (!active) clips->Stop();
        } else {
            component->SetEnabled(active);
        }
    }
    return true;
}

void ComplexObjectPool::DestroyUnusedObject() {
    for (const auto& [path, pool] : mDictionary) pool->DestroyUnusedObject();
}

// The emptied pools stay in mDictionary and their checks go on, unlike in ChangeSceneClearPool,
// which drops both.
void ComplexObjectPool::Destroy() {
    for (const auto& [path, pool] : mDictionary) pool->Destroy();
    mObjectIndex.clear();
}

void ComplexObjectPool::ChangeSceneClearPool() {
    // The map is emptied before the pools are destroyed, so a request made meanwhile gets a fresh
    // pool and does not change the map being walked.
    const auto pools = std::exchange(mDictionary, {});
    for (const auto& [path, pool] : pools) pool->Destroy();
    for (auto& [path, check] : std::exchange(mDictionaryCor, {})) check.Stop();
    mObjectIndex.clear();
}

void ComplexObjectPool::StartCheck(const std::string& res) {
    // One check runs for each path at a time. The lookup adds an empty handle for a new path,
    // which is not running.
    if (!mDictionaryCor[res].IsRunning()) mDictionaryCor[res] = engine::Start(Game::Instance, CheckRelease(res));
}

// Checks after 60 seconds, then every 15: at 60, 75, 90 and so on. The path is taken by value
// because the routine outlives the call that starts it.
engine::Routine ComplexObjectPool::CheckRelease(std::string res) {
    double pause = 60;
    for (;;) {
        co_await engine::Seconds(pause);
        // Looked up anew after each pause, as the pool may have been removed in between.
        const auto found = mDictionary.find(res);
        if (found == mDictionary.end()) co_return;
        // This copy keeps the pool alive after its entry is erased below.
        const auto pool = found->second;
        pool->CheckRelease();
        if (pool->IsIdle()) {
            pool->Destroy();
            mDictionary.erase(res);
            mDictionaryCor.erase(res);
            co_return;
        }
        pause = 15;
    }
}

// Made on first use and again if it was destroyed. It outlasts scene loads, and the free instances
// below it with it.
Ref<Node> ComplexObjectPool::Holder() {
    if (!IsThere(mGameObject)) {
        mGameObject = engine::NewNode("ComplexObjectPoolHolder");
        engine::World::Current().KeepThroughLoads(*mGameObject);
        mGameObject->SetLocalPosition({0, -10000, 0});
    }
    return mGameObject;
}

Ref<Node> ComplexObjectPool::UIHolder() {
    if (!IsThere(mUIGameObject)) {
        mUIGameObject = engine::NewNode("UIComplexObjectPoolHolder", UIRoot ? UIRoot : nullptr);
        mUIGameObject->SetLocalPosition({10000, 10000, 0});
    }
    return mUIGameObject;
}

}  // namespace client
