#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/object/NodeList.h"

namespace engine {

/// Nodes that were loaded together. Named by handles; the world owns it.
class Scene {
private:
    friend class Node;
    friend class SceneHandle;
    friend class World;

    std::string mName;
    std::string mPath;
    int mBuildIndex = -1;
    bool mLoaded = false;
    std::uint32_t mId = 0;
    NodeList mRoots;
};

/// Names a scene; stays harmless when the scene has gone.
class SceneHandle {
public:
    SceneHandle() = default;

    bool IsValid() const;
    bool IsLoaded() const;
    std::string Name() const;
    std::string Path() const;
    /// -1 for a scene that is in no build list, or none at all.
    int BuildIndex() const;
    std::vector<Ref<Node>> Roots() const;
    bool operator==(const SceneHandle&) const = default;

private:
    friend class World;
    explicit SceneHandle(std::uint32_t id) : mId(id) {}
    std::uint32_t mId = 0;
};

/// Owns all nodes and calls their hooks. One exists at a time; a test makes its own.
class World {
public:
    World();
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;
    static World& Current();

    /// A new root, in the active scene, or below `parent`. Throws MissingReference for a parent that is gone: what was
    /// meant for it would stay for ever.
    Ref<Node> Create(std::string name, Ref<Node> parent = nullptr);
    /// A new root in that scene; in the active one when it has gone.
    Ref<Node> Create(std::string name, SceneHandle scene);
    /// A deep copy of a template or a living node, named "…(Clone)". References inside it point into the copy.
    /// `prepare` gets it before its first hook runs.
    Ref<Node> Instantiate(const Node& source, Ref<Node> parent = nullptr,
                          const std::function<void(Node&)>& prepare = {});
    /// Copies of all, none of which runs a hook before the last one stands.
    std::vector<Ref<Node>> InstantiateAll(const std::vector<const Node*>& sources, SceneHandle scene);

    /// Takes effect at the end of the frame.
    void Destroy(RefBase object);
    /// Takes effect at once; only the memory stays until the frame ends.
    void DestroyNow(RefBase object);
    /// Destroys everything at once, also what the hooks create meanwhile.
    void Clear();
    /// The node, with all below it, stays when a scene is loaded as the only one.
    void KeepThroughLoads(Node& node);

    /// An active node by name, or by "a/b" from any node of the first name; "/a" begins at the roots.
    Ref<Node> Find(std::string_view path) const;
    /// All components of a kind on active nodes.
    template <class T>
    std::vector<Ref<T>> FindAll(Search search = Search::OnlyActive) const {
        std::vector<Ref<T>> all;
        for (const Node* root : Roots())
            for (Ref<T> found : root->GetAllBelow<T>(search)) all.push_back(found);
        return all;
    }

    // Scenes.

    SceneHandle AddScene(std::string name, std::string path = {}, int buildIndex = -1);
    /// Marks a scene as loaded. Until then it is valid, but look-ups by name prefer another one.
    void FinishScene(SceneHandle scene);
    /// Marks a scene that will be removed soon: it no longer counts as loaded, though all of it still runs.
    void RetireScene(SceneHandle scene);
    /// Destroys its nodes at once.
    void RemoveScene(SceneHandle scene);
    std::vector<SceneHandle> Scenes() const;
    SceneHandle ActiveScene() const;
    bool SetActiveScene(SceneHandle scene);
    /// A loaded one is preferred to one that comes or goes.
    SceneHandle FindScene(std::string_view name) const;

    // The frame, driven by the loop.

    void StartNew();
    void Run(Hook hook);
    void TellPause(bool paused);
    void TellQuit();
    /// Destroys what was asked to go. True when memory waits to be freed.
    bool DestroyDying();
    void FreeGone();
    /// Told by renderers.
    void TellWillRender(const Node& node, Camera& camera);
    void TellVisible(const Node& node, bool visible);

private:
    friend class Component;
    friend class Node;
    friend class SceneHandle;

    struct Listed {
        Component* component;
        int order;
    };
    struct HookList {
        std::vector<Listed> items;
        std::vector<Listed> joining;
    };

    std::vector<const Node*> Roots() const;
    Scene* FindScene(std::uint32_t id) const;
    /// The active scene; a new one when there is none.
    Scene& AnyScene();
    Ref<Node> Create(std::string name, Node* parent, Scene* scene);
    /// Below the parent, else as a root of the scene, else of the active one.
    void Place(std::unique_ptr<Node> node, Node* parent, Scene* scene = nullptr);
    /// Works out the active flags from `node` down and adds the components there, dying ones too: they run until they
    /// go.
    static void SetFlags(Node& node, std::vector<Ref<Component>>& below);
    /// Sets the flags and runs the hooks that follow from them.
    void Refresh(Node& node);
    void Refresh(const std::vector<Ref<Component>>& components);
    void Refresh(Component& component);
    void Join(Component& component);
    template <auto Member>
    void RunAll(HookList& list);
    void RemoveNode(Node& node);
    void RemoveComponent(Component& component);
    /// Runs the destroyed hooks that did not run yet, root first. True when there was one.
    static bool TellDestroyed(Node& node);
    static bool TellDestroyed(Component& component);
    static void Forget(Node& node);
    /// In one pass, however many have gone.
    void TakeOutGone(NodeList& siblings);
    /// False, with a log line, for what belongs to a template.
    static bool MayGo(const Node& node);

    World* mBefore;
    std::vector<std::unique_ptr<Scene>> mScenes;
    /// Holds nodes that survive scene loads; not among Scenes().
    std::unique_ptr<Scene> mKept;
    std::uint32_t mActiveScene = 0;
    std::uint32_t mLastScene = 0;
    std::array<HookList, HookCount> mHooks;
    std::vector<Ref<Component>> mStarting;
    std::vector<RefBase> mDying;
    /// Gone nodes stay among their siblings until the frame ends: taking out thousands one by one would take long.
    std::vector<Node*> mGoneNodes;
    std::vector<std::unique_ptr<Object>> mGone;
};

/// Runs something of a component; whatever it throws is logged with the component's name.
template <class Action>
bool Guarded(const Component& component, Action&& action) {
    try {
        action();
        return true;
    } catch (...) {
        LogCaught(component.Description());
        return false;
    }
}

inline Ref<Node> NewNode(std::string name, Ref<Node> parent = nullptr) {
    return World::Current().Create(std::move(name), parent);
}
inline Ref<Node> Instantiate(const Node& source, Ref<Node> parent = nullptr,
                             const std::function<void(Node&)>& prepare = {}) {
    return World::Current().Instantiate(source, parent, prepare);
}
inline void Destroy(RefBase object) {
    World::Current().Destroy(object);
}
inline void DestroyNow(RefBase object) {
    World::Current().DestroyNow(object);
}

}  // namespace engine
