/*
 * Keeps the tree of nodes, grouped in scenes, and turns changes to it into component hooks. A new
 * node goes through Place, which hands it to a sibling list, and then Refresh, which works out the
 * active flags and runs the hooks that follow. A component waits in mStarting until StartNew
 * starts it and enters it in the per-hook lists that Run walks. Removal has two steps: DestroyNow
 * runs the last hooks, and FreeGone releases the memory once the hook lists have dropped their raw
 * pointers. Hooks may change the tree at nearly any point, so code that goes on after one holds
 * Refs or looks things up again.
 */
#include "engine/object/World.h"

#include <algorithm>

#include "engine/object/Copier.h"
#include "engine/object/Types.h"

namespace engine {
namespace {

// The constructor sets it and the destructor puts the former one back, so nested worlds must end
// in reverse order.
World* current = nullptr;

template <class Member, class... Arguments>
void Call(Component& component, Member member, Arguments&&... arguments) {
    // A hook that throws does not interrupt its caller, which can still finish its own
    // bookkeeping.
    Guarded(component, [&] { (component.*member)(arguments...); });
}

}  // namespace

void Component::SetEnabled(bool enabled) {
    if (mEnabled == enabled) return;
    mEnabled = enabled;
    // On an inactive node the component cannot run whatever the flag says, so storing it is
    // enough; the next Refresh reads it.
    if (mNode && mNode->ActiveInHierarchy()) World::Current().Refresh(*this);
}

std::string Component::Description() const {
    const TypeInfo* type = Types::All().Of(*this);
    return (type ? type->name : typeid(*this).name()) + (mNode ? " on " + mNode->Path() : std::string());
}

void Component::TellEdited() {
    // Before that, the created hook sees the new values by itself.
    if (mCreated) Guarded(*this, [this] { OnEdited(); });
}

bool SceneHandle::IsValid() const {
    // Ids count up from 1, so a default handle with id 0 finds nothing. The look-up is in the
    // current world: a handle kept from another world may name a different scene here.
    return current && current->FindScene(mId);
}
bool SceneHandle::IsLoaded() const {
    return IsValid() && current->FindScene(mId)->mLoaded;
}
std::string SceneHandle::Name() const {
    return IsValid() ? current->FindScene(mId)->mName : std::string();
}
std::string SceneHandle::Path() const {
    return IsValid() ? current->FindScene(mId)->mPath : std::string();
}
int SceneHandle::BuildIndex() const {
    return IsValid() ? current->FindScene(mId)->mBuildIndex : -1;
}

std::vector<Ref<Node>> SceneHandle::Roots() const {
    std::vector<Ref<Node>> roots;
    if (IsValid())
        for (const auto& root : current->FindScene(mId)->mRoots.Living()) roots.emplace_back(root.get());
    return roots;
}

// The empty scene gets id 1 and becomes the active one, so Create has a place for roots from the
// start.
World::World() : mBefore(current), mKept(std::make_unique<Scene>()) {
    current = this;
    FinishScene(AddScene(""));
}

// `current` changes back last, because hooks and destructors that run in the first two steps may
// ask for World::Current().
World::~World() {
    Clear();
    FreeGone();
    current = mBefore;
}

// Each round destroys the roots that stand now; nodes made by their hooks are met in the next
// round. It ends early when a round finds no roots, and after ten rounds whatever is left stays.
void World::Clear() {
    // Hooks may make new nodes, but not for ever.
    for (int round = 0; round < 10; ++round) {
        DestroyDying();
        std::vector<Ref<Node>> roots;
        for (const Node* root : Roots()) roots.emplace_back(const_cast<Node*>(root));
        if (roots.empty()) return;
        for (const Ref<Node> root : roots) DestroyNow(root);
    }
}

World& World::Current() {
    if (!current) throw std::logic_error("There is no world.");
    return *current;
}

Ref<Node> World::Create(std::string name, Ref<Node> parent) {
    return Create(std::move(name), parent.GetOrNone(), nullptr);
}

Ref<Node> World::Create(std::string name, SceneHandle scene) {
    return Create(std::move(name), nullptr, FindScene(scene.mId));
}

Ref<Node> World::Create(std::string name, Node* parent, Scene* scene) {
    auto created = std::make_unique<Node>(std::move(name));
    Node& node = *created;
    Place(std::move(created), parent, scene);
    // Must follow Place, as the active flag depends on the parent or the scene.
    Refresh(node);
    return node;
}

Ref<Node> World::Instantiate(const Node& source, Ref<Node> parent, const std::function<void(Node&)>& prepare) {
    Node* const above = parent.GetOrNone();
    Copier copier;
    auto copy = copier.Copy(source);
    copier.Connect();
    Node& node = *copy;
    node.mName += "(Clone)";
    Place(std::move(copy), above);
    // The copy already stands below its parent here, while its flags and first hooks wait for the
    // Refresh that follows.
    if (prepare) prepare(node);
    Refresh(node);
    return node;
}

std::vector<Ref<Node>> World::InstantiateAll(const std::vector<const Node*>& sources, SceneHandle scene) {
    Copier copier;
    std::vector<std::unique_ptr<Node>> copies;
    for (const Node* source : sources) copies.push_back(copier.Copy(*source));
    copier.Connect();

    std::vector<Ref<Node>> nodes;
    for (auto& copy : copies) {
        nodes.emplace_back(copy.get());
        Place(std::move(copy), nullptr, FindScene(scene.mId));
    }
    std::vector<Ref<Component>> components;
    // The flags of all copies are set before the first hook runs. The components are gathered as
    // Refs because an early hook may destroy a later one, which Refresh then skips.
    for (const Ref<Node> node : nodes) SetFlags(*node, components);
    Refresh(components);
    return nodes;
}

// Only marks and queues the object; DestroyDying does the work. A second call returns at IsDying,
// so the object is queued once.
void World::Destroy(RefBase object) {
    Object* found = object.Find();
    if (!found || found->IsDying()) return;
    if (auto* node = dynamic_cast<Node*>(found)) {
        if (!MayGo(*node)) return;
        node->StartDying();
    }
    // Dying still counts as alive for SetFlags and Refresh, which compare with Ending, so the
    // object runs on until it is removed.
    found->mLife = Life::Dying;
    mDying.push_back(object);
}

void World::DestroyNow(RefBase object) {
    // For an object that has gone this is null, both casts give null too, and nothing happens.
    Object* found = object.Find();
    if (auto* node = dynamic_cast<Node*>(found)) RemoveNode(*node);
    if (auto* component = dynamic_cast<Component*>(found)) RemoveComponent(*component);
}

void World::KeepThroughLoads(Node& node) {
    Node& root = *node.Root();
    // Only a root carries a scene, so the whole tree moves. A root without one belongs to a
    // template and stays as it is. No Refresh is needed: the root has a scene before and after.
    if (root.mScene && root.mScene != mKept.get()) Place(root.TakeOut(), nullptr, mKept.get());
}

Ref<Node> World::Find(std::string_view path) const {
    const bool fromRoots = path.starts_with('/');
    if (fromRoots) path.remove_prefix(1);
    // "/a/b" has lost its first slash here, so the next is at 1, `first` is "a" and `rest` is "b".
    // For "a" alone the slash becomes the size, 1, and min(2, 1) keeps the second cut in range
    // with an empty rest.
    const auto slash = std::min(path.find('/'), path.size());
    const std::string_view first = path.substr(0, slash);
    const std::string_view rest = path.substr(std::min(slash + 1, path.size()));

    Ref<Node> found;
    // Returns true to go on searching. A node whose name fits but whose rest is missing or
    // inactive does not end the search, so a later node of the same name gets its turn.
    const auto goesOn = [&](const Node& node) {
        if (node.mName != first) return true;
        found = rest.empty() ? Ref<Node>(const_cast<Node*>(&node)) : node.FindPath(rest);
        if (found && !found->mActiveInHierarchy) found = nullptr;
        return !found;
    };
    for (const Node* root : Roots()) {
        if (fromRoots ? root->mActiveInHierarchy && !goesOn(*root) : !root->Walk(Search::OnlyActive, goesOn))
            return found;
    }
    return nullptr;
}

SceneHandle World::AddScene(std::string name, std::string path, int buildIndex) {
    auto scene = std::make_unique<Scene>();
    scene->mName = std::move(name);
    scene->mPath = std::move(path);
    scene->mBuildIndex = buildIndex;
    scene->mId = ++mLastScene;
    mScenes.push_back(std::move(scene));
    // The first scene becomes active even before it is loaded, unlike in SetActiveScene, which
    // demands a loaded one.
    if (!mActiveScene) mActiveScene = mLastScene;
    return SceneHandle(mLastScene);
}

void World::FinishScene(SceneHandle scene) {
    if (Scene* found = FindScene(scene.mId)) found->mLoaded = true;
}

void World::RetireScene(SceneHandle scene) {
    if (Scene* found = FindScene(scene.mId)) found->mLoaded = false;
}

void World::RemoveScene(SceneHandle scene) {
    Scene* found = FindScene(scene.mId);
    if (!found) return;
    RetireScene(scene);
    // Moves on before any hook runs, so that roots created by the hooks land in another scene.
    // With no other scene the id is 0, and AnyScene makes a scene on demand.
    if (mActiveScene == scene.mId) {
        const auto other =
            std::find_if(mScenes.begin(), mScenes.end(), [&](const auto& s) { return s.get() != found; });
        mActiveScene = other == mScenes.end() ? 0 : (*other)->mId;
    }
    // A hook may bring others in, or remove the scene itself.
    while (found) {
        std::vector<Ref<Node>> roots;
        for (const auto& root : found->mRoots.All())
            if (!root->IsGone()) roots.emplace_back(root.get());
        if (roots.empty()) break;
        for (const Ref<Node> root : roots) DestroyNow(root);
        found = FindScene(scene.mId);
    }
    if (!found) return;
    // The gone roots still stand in this list. They move to mGone before the scene is freed, since
    // the hook lists and mGoneNodes may point to them until FreeGone.
    TakeOutGone(found->mRoots);
    std::erase_if(mScenes, [&](const auto& s) { return s.get() == found; });
}

std::vector<SceneHandle> World::Scenes() const {
    std::vector<SceneHandle> scenes;
    for (const auto& scene : mScenes) scenes.push_back(SceneHandle(scene->mId));
    return scenes;
}

SceneHandle World::ActiveScene() const {
    return SceneHandle(mActiveScene);
}

bool World::SetActiveScene(SceneHandle scene) {
    if (!scene.IsLoaded()) return false;
    mActiveScene = scene.mId;
    return true;
}

// The first loaded scene of that name wins; without one, the last that is not loaded.
SceneHandle World::FindScene(std::string_view name) const {
    SceneHandle found;
    for (const auto& scene : mScenes) {
        if (scene->mName != name) continue;
        if (scene->mLoaded) return SceneHandle(scene->mId);
        found = SceneHandle(scene->mId);
    }
    return found;
}

std::vector<const Node*> World::Roots() const {
    std::vector<const Node*> roots;
    const auto add = [&](const Scene& scene) {
        for (const auto& root : scene.mRoots.Living()) roots.push_back(root.get());
    };
    for (const auto& scene : mScenes) add(*scene);
    // Kept nodes are in no listed scene; without this line Find, FindAll and Clear would miss
    // them.
    add(*mKept);
    return roots;
}

Scene* World::FindScene(std::uint32_t id) const {
    for (const auto& scene : mScenes)
        if (scene->mId == id) return scene.get();
    return nullptr;
}

Scene& World::AnyScene() {
    // The id is 0 after the last scene was removed; AddScene then makes the new one active.
    if (Scene* active = FindScene(mActiveScene)) return *active;
    FinishScene(AddScene(""));
    return *mScenes.back();
}

// Sets either the parent or the scene, never both, and does so before Siblings(), which depends on
// them. It leaves the flags alone, so new nodes need a Refresh afterwards.
void World::Place(std::unique_ptr<Node> node, Node* parent, Scene* scene) {
    node->mParent = parent;
    node->mScene = parent ? nullptr : scene ? scene : &AnyScene();
    NodeList& siblings = node->Siblings();
    siblings.Add(std::move(node));
}

void World::SetFlags(Node& node, std::vector<Ref<Component>>& below) {
    // A root without a scene belongs to a template, so nothing in it becomes active or runs hooks.
    // The node is done before its children, which read its flag.
    const bool parentActive = node.mParent ? node.mParent->mActiveInHierarchy : node.mScene != nullptr;
    node.mActiveInHierarchy = parentActive && node.mActive && node.mLife < Life::Ending;
    for (const auto& component : node.mComponents) below.emplace_back(component.get());
    for (const auto& child : node.mChildren.All()) SetFlags(*child, below);
}

// Two passes, so that the first hook already finds the flags of the whole subtree up to date.
void World::Refresh(Node& node) {
    std::vector<Ref<Component>> components;
    SetFlags(node, components);
    Refresh(components);
}

void World::Refresh(const std::vector<Ref<Component>>& components) {
    for (const Ref<Component> component : components)
        if (component) Refresh(*component);
}

void World::Refresh(Component& component) {
    // Asked anew each time, because OnCreate may switch the node off or destroy the component.
    const auto isActive = [&] { return component.mLife < Life::Ending && component.mNode->mActiveInHierarchy; };
    if (!component.mCreated && isActive()) {
        // Set before the call, so a Refresh from within OnCreate does not create it twice.
        // OnCreate needs only an active node; a disabled component gets it too.
        component.mCreated = true;
        const Ref<Component> self = component;
        Call(component, &Component::OnCreate);
        if (!self) return;
    }
    // Compares the wanted state with the present one, so a Refresh without a change runs no hook.
    if ((component.mEnabled && isActive()) == component.mRunning) return;
    // Flipped before the hook, so that a Refresh from inside it sees the new state.
    component.mRunning = !component.mRunning;
    if (component.mRunning && component.mStarted) Join(component);
    // Switched off and on before StartNew, a component is queued twice; StartNew passes over the
    // second entry because mStarted is set by then.
    if (component.mRunning && !component.mStarted) mStarting.push_back(component);
    Call(component, component.mRunning ? &Component::OnEnable : &Component::OnDisable);
}

/// From its start on a component stands in the lists of its hooks.
void World::Join(Component& component) {
    // A component that is switched off stays listed until FreeGone, so going off and on within a
    // frame does not enter it twice.
    if (component.mListed) return;
    component.mListed = true;
    for (int hook = 0; hook < HookCount; ++hook)
        if (component.mHooks->has[hook]) mHooks[hook].joining.push_back({&component, component.mHooks->order[hook]});
}

void World::StartNew() {
    while (!mStarting.empty()) {
        // The queue is taken away before it is walked, as OnStart may add to it. The outer loop
        // starts those newcomers in the same call.
        for (Ref<Component> component : std::exchange(mStarting, {})) {
            // One that was switched off before its start is dropped here; Refresh queues it again
            // when it next runs.
            if (!component || !component->mRunning || component->mStarted) continue;
            component->mStarted = true;
            Join(*component);
            Call(*component, &Component::OnStart);
        }
    }
}

void World::Run(Hook hook) {
    HookList& list = mHooks[static_cast<int>(hook)];
    // Newcomers are merged only here, so a component that joins during a hook does not move the
    // items RunAll is walking.
    if (!list.joining.empty()) {
        list.items.insert(list.items.end(), list.joining.begin(), list.joining.end());
        list.joining.clear();
        // Stable, so equal orders keep the order of joining: 0 and 5 with a new 0 become 0, new 0,
        // 5.
        std::stable_sort(list.items.begin(), list.items.end(),
                         [](const Listed& a, const Listed& b) { return a.order < b.order; });
    }
    switch (hook) {
        case Hook::Fixed:
            return RunAll<&Component::OnFixed>(list);
        case Hook::Frame:
            return RunAll<&Component::OnFrame>(list);
        case Hook::Animate:
            return RunAll<&Component::OnAnimate>(list);
        case Hook::Late:
            return RunAll<&Component::OnLate>(list);
        case Hook::Gui:
            return RunAll<&Component::OnGui>(list);
    }
}

/// Nobody enters or leaves the list while it is walked, only the flags change.
template <auto Member>
void World::RunAll(HookList& list) {
    // Raw pointers hold during the walk, because destroyed components keep their memory until
    // FreeGone and are skipped by mRunning.
    const Listed* item = list.items.data();
    const Listed* const end = item + list.items.size();
    while (item != end) {
        try {
            for (; item != end; ++item)
                if (item->component->mRunning) (item->component->*Member)();
        } catch (...) {
            // `item` still points to the component that threw. It is logged and passed over, and
            // the outer loop goes on with the next.
            LogCaught(item->component->Description());
            ++item;
        }
    }
}

void World::TellPause(bool paused) {
    // The list is made up front: components added by these hooks are not told, and those destroyed
    // meanwhile are skipped.
    for (Ref<Component> component : FindAll<Component>())
        if (component) Call(*component, &Component::OnPause, paused);
}

void World::TellQuit() {
    for (Ref<Component> component : FindAll<Component>())
        if (component) Call(*component, &Component::OnQuit);
}

void World::TellWillRender(const Node& node, Camera& camera) {
    for (Ref<Component> component : node.Components())
        if (component && component->mRunning) Call(*component, &Component::OnWillRender, camera);
}

void World::TellVisible(const Node& node, bool visible) {
    // Disabled components are told too, unlike in TellWillRender.
    for (Ref<Component> component : node.Components())
        if (component) Call(*component, visible ? &Component::OnBecameVisible : &Component::OnBecameInvisible);
}

bool World::DestroyDying() {
    // OnDestroy may call Destroy again; what it adds is handled by the next round of the same
    // call.
    while (!mDying.empty())
        for (RefBase object : std::exchange(mDying, {})) DestroyNow(object);
    return !mGone.empty() || !mGoneNodes.empty();
}

// The hook lists come first, as they point into what is freed at the end. Must not run while
// RunAll walks a list.
void World::FreeGone() {
    for (HookList& list : mHooks) {
        const auto left = [](const Listed& listed) {
            if (listed.component->mRunning) return false;
            // Components that were merely switched off leave as well; clearing the flag lets Join
            // enter them again.
            listed.component->mListed = false;
            return true;
        };
        std::erase_if(list.items, left);
        std::erase_if(list.joining, left);
    }
    // The first gone node of a list takes all its gone siblings out and clears their parent and
    // scene, so those are skipped: 1000 gone children of one parent cost one pass.
    for (Node* node : std::exchange(mGoneNodes, {}))
        if (node->mParent || node->mScene) TakeOutGone(node->Siblings());
    std::exchange(mGone, {}).clear();  // a destructor may destroy others
}

void World::RemoveNode(Node& node) {
    if (!MayGo(node)) return;
    const Ref<Node> self = node;
    if (!node.IsDying()) node.StartDying();
    // Ending makes SetFlags turn the whole subtree inactive, so the Refresh runs OnDisable before
    // any OnDestroy.
    node.mLife = Life::Ending;
    Refresh(node);
    // Again as long as hooks bring others in.
    while (TellDestroyed(node)) {
    }
    if (!self) return;  // a hook destroyed it already
    Forget(node);
    mGoneNodes.push_back(&node);
}

void World::RemoveComponent(Component& component) {
    const Ref<Component> self = component;
    component.mLife = Life::Ending;
    Refresh(component);
    TellDestroyed(component);
    if (!self) return;
    component.Forget();
    // Looked up only now, since the hooks may have changed the list. Unlike a node, a component
    // leaves its list at once, but mGone keeps its memory because the hook lists may still point
    // to it.
    auto& siblings = component.mNode->mComponents;
    const auto own =
        std::find_if(siblings.begin(), siblings.end(), [&](const auto& c) { return c.get() == &component; });
    mGone.push_back(std::move(*own));
    siblings.erase(own);
}

// Indexes are used because a hook may make the lists grow or shrink. If a removal shifts an entry
// past the index, RemoveNode still reaches it, as it repeats until a pass tells nobody.
bool World::TellDestroyed(Node& node) {
    bool told = false;
    // The hooks may change both lists.
    for (std::size_t i = 0; i < node.mComponents.size(); ++i) told |= TellDestroyed(*node.mComponents[i]);
    for (std::size_t i = 0; i < node.mChildren.All().size(); ++i) told |= TellDestroyed(*node.mChildren.All()[i]);
    return told;
}

bool World::TellDestroyed(Component& component) {
    // Cleared before the hook, so repeated passes run OnDestroy once. A component that never had
    // OnCreate gets no OnDestroy.
    if (!std::exchange(component.mCreated, false)) return false;
    Call(component, &Component::OnDestroy);
    return true;
}

void World::Forget(Node& node) {
    for (const auto& component : node.mComponents) component->Forget();
    for (const auto& child : node.mChildren.All()) Forget(*child);
    node.mChildren.PassOverAll();
    node.Forget();
}

void World::TakeOutGone(NodeList& siblings) {
    for (std::unique_ptr<Node>& node : siblings.TakeGone()) {
        // Cleared so that FreeGone, which may have the same node in mGoneNodes, does not look for
        // its siblings again.
        node->mParent = nullptr;
        node->mScene = nullptr;
        mGone.push_back(std::move(node));
    }
}

bool World::MayGo(const Node& node) {
    if (node.Root()->mScene) return true;
    LogError("What belongs to a template is not destroyed: " + node.Path());
    return false;
}

}  // namespace engine
