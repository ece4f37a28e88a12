/*
 * Moves nodes between the lists that own them, finds them by name, passes messages to components
 * and works out world poses on demand. A node with a parent or a scene is owned by that one's
 * list, so a move takes it out as a unique_ptr and puts it in elsewhere. Pose setters write local
 * values and mark everything below; the world matrix is rebuilt when it is next read, and its
 * version tells whether the remembered world rotation still holds. World is told of changes that
 * can decide whether something runs.
 */
#include "engine/object/Node.h"

#include <algorithm>
#include <climits>

#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"

namespace engine {
namespace {

glm::vec3 Divided(glm::vec3 a, glm::vec3 b) {
    // An axis scaled to zero gives 0 instead of an infinity or NaN that would spread through the
    // pose.
    return {b.x == 0 ? 0 : a.x / b.x, b.y == 0 ? 0 : a.y / b.y, b.z == 0 ? 0 : a.z / b.z};
}

/// Takes the first name off a "/" path.
std::string_view NextName(std::string_view& path) {
    // Without a slash, find gives npos, which the two min calls cut to the length: "a/b" yields
    // "a" and leaves "b", then yields "b" and leaves nothing.
    const auto slash = std::min(path.find('/'), path.size());
    const auto name = path.substr(0, slash);
    path.remove_prefix(std::min(slash + 1, path.size()));
    return name;
}

}  // namespace

Node::Node(std::string name) : mName(std::move(name)) {}
Node::~Node() = default;

void Node::SetLayer(int layer) {
    // The shift by mLayer in SetLayerBelow relies on this range.
    mLayer = static_cast<std::uint8_t>(std::clamp(layer, 0, 31));
}

void Node::SetLayerBelow(int layer, std::uint32_t kept) {
    // A kept node protects only itself; its children are still visited. With kept = 1 << 5, a node
    // in layer 5 stays there while its child in layer 2 changes.
    if (!(kept >> mLayer & 1)) SetLayer(layer);
    for (const auto& child : mChildren.All()) child->SetLayerBelow(layer, kept);
}

void Node::SetActive(bool active) {
    if (mActive == active) return;
    mActive = active;
    if (mParent || mScene) World::Current().Refresh(*this);
}

Ref<Node> Node::Child(int index) const {
    return index >= 0 && index < ChildCount() ? mChildren.Living()[static_cast<std::size_t>(index)].get() : nullptr;
}

std::vector<Ref<Node>> Node::Children() const {
    std::vector<Ref<Node>> children;
    children.reserve(mChildren.Living().size());
    for (const auto& child : mChildren.Living()) children.emplace_back(child.get());
    return children;
}

void Node::DetachChildren() {
    // Children() returns a copy, because SetParent takes each child out of the list that would
    // otherwise be walked.
    for (Ref<Node> child : Children()) child->SetParent(nullptr);
}

int Node::SiblingIndex() const {
    return Siblings().IndexOf(*this);
}

void Node::SetSiblingIndex(int index) {
    // The node leaves before the index is applied, so the index counts the others only: A moved to
    // 1 in A, B, C gives B, A, C.
    auto own = TakeOut();
    Siblings().Insert(index, std::move(own));
}

void Node::SetLastSibling() {
    SetSiblingIndex(INT_MAX);
}

void Node::AddPart(std::unique_ptr<Node> part) {
    part->mParent = this;
    mChildren.Add(std::move(part));
}

bool Node::IsBelow(const Node& ancestor) const {
    for (const Node* node = this; node; node = node->mParent)
        if (node == &ancestor) return true;
    return false;
}

bool Node::IsEnding() const {
    // Relies on the order of Life: a node that is merely Dying still may move, one that is Ending
    // or Gone, or below such a node, may not.
    const Node* node = this;
    while (node && node->mLife < Life::Ending) node = node->mParent;
    return node != nullptr;
}

Ref<Node> Node::Root() const {
    const Node* node = this;
    while (node->mParent) node = node->mParent;
    return const_cast<Node*>(node);
}

std::string Node::Path() const {
    return mParent ? mParent->Path() + "/" + mName : mName;
}

void Node::SetParent(Ref<Node> newParent, Keep keep) {
    Node* const parent = newParent.GetOrNone();
    // IsBelow holds for the node itself too, so this also refuses a node as its own parent. A
    // cycle would make every walk up the parents endless.
    if (parent && parent->IsBelow(*this)) {
        LogError("A node cannot stand below itself: " + Path());
        return;
    }
    if (IsEnding()) {
        LogError("A node that is being destroyed cannot move: " + Path());
        return;
    }
    if (parent == mParent) return;
    // The world pose depends on the old parent, so it is read before the node is taken out.
    const glm::vec3 position = Position(), scale = Scale();
    const glm::quat rotation = Rotation();
    World& world = World::Current();
    // At the top it stays in its scene, or among those that survive loads.
    Scene* scene = parent ? nullptr : Root()->mScene;
    world.Place(TakeOut(), parent, scene);
    if (keep == Keep::WorldPose) {
        SetPosition(position);
        SetRotation(rotation);
        // A world scale of 6 below a parent of scale 2 becomes a local scale of 3.
        SetLocalScale(mParent ? Divided(scale, mParent->Scale()) : scale);
    }
    // With Keep::LocalPose no setter has run, yet the new parent changes the world pose, so the
    // cached matrix must be dropped here.
    MarkMoved();
    world.Refresh(*this);
}

Ref<Node> Node::FindPath(std::string_view path) const {
    const Node* node = this;
    while (!path.empty()) {
        const std::string_view name = NextName(path);
        const auto children = node->mChildren.Living();
        // Takes the first child of that name and never goes back: if only the second "a" has a
        // "b", "a/b" is not found.
        const auto found = std::ranges::find_if(children, [&](const auto& child) { return child->mName == name; });
        if (found == children.end()) return nullptr;
        node = found->get();
    }
    return node == this ? nullptr : const_cast<Node*>(node);
}

Ref<Node> Node::FindChild(std::string_view name, Search search) const {
    // A direct hit wins even over a deeper node that comes earlier in depth-first order. An
    // inactive one is ignored under OnlyActive, and the search below goes on.
    if (Ref<Node> direct = FindPath(name); direct && (search == Search::All || direct->ActiveInHierarchy()))
        return direct;
    const Node* found = nullptr;
    for (const auto& child : mChildren.Living()) {
        child->Walk(search, [&](const Node& node) {
            if (node.mName == name) found = &node;
            return !found;
        });
        if (found) return const_cast<Node*>(found);
    }
    return nullptr;
}

Component* Node::Attach(std::unique_ptr<Component> component, const HookTable& hooks) {
    Component* added = component.get();
    added->mNode = this;
    added->mHooks = &hooks;
    mComponents.push_back(std::move(component));
    // On an inactive node the component is only stored. Its node and hooks are set before World
    // sees it.
    if (mActiveInHierarchy) World::Current().Refresh(*added);
    return added;
}

Ref<Component> Node::Add(const TypeInfo& type) {
    if (!type.makeComponent) return nullptr;
    auto component = type.makeComponent();
    component->mType = &type;
    return Attach(std::move(component), *type.hooks);
}

bool Node::SendMessage(std::string_view name, std::string_view text) {
    bool heard = false;
    // Walks a copy of references, so a called method may add or destroy components: new ones are
    // not called, and those gone meanwhile are empty and skipped.
    for (Ref<Component> component : Components()) {
        const TypeInfo* type = component ? Types::All().Of(*component) : nullptr;
        const Method* method = type ? type->FindMethod(name) : nullptr;
        if (!method || method->parameters > 1) continue;
        heard = true;
        Guarded(*component, [&] {
            const Value argument = std::string(text);
            // The length is 0 or 1, so a method without parameters gets no argument.
            method->call(component.Get(), {&argument, static_cast<std::size_t>(method->parameters)});
        });
    }
    return heard;
}

glm::vec3 Node::LocalEuler() const {
    return ToEuler(mRotation);
}

void Node::SetLocalPosition(glm::vec3 position) {
    if (mPosition == position) return;
    mPosition = position;
    MarkMoved();
}
void Node::SetLocalRotation(glm::quat rotation) {
    if (mRotation == rotation) return;
    mRotation = rotation;
    MarkMoved();
}
void Node::SetLocalScale(glm::vec3 scale) {
    if (mScale == scale) return;
    mScale = scale;
    MarkMoved();
}
void Node::SetLocalEuler(glm::vec3 degrees) {
    SetLocalRotation(FromEuler(degrees));
}

glm::quat Node::Rotation() const {
    if (!mParent) return mRotation;
    // PoseVersion rebuilds a stale matrix first, so a move of any ancestor shows as a new version.
    // The first call yields at least 1, which differs from the initial mTurnVersion of 0.
    const std::uint32_t version = PoseVersion();
    if (mTurnVersion != version) {
        mTurnVersion = version;
        mTurn = mParent->Rotation() * mRotation;
    }
    return mTurn;
}

glm::vec3 Node::Scale() const {
    if (!mParent) return mScale;
    // Undoing the world rotation leaves the scale on the diagonal: a quarter turn with scale (2,
    // 3, 4) gives back 2, 3, 4.
    const glm::mat3 straight = glm::mat3_cast(glm::conjugate(Rotation())) * glm::mat3(WorldMatrix());
    return {straight[0][0], straight[1][1], straight[2][2]};
}

void Node::SetPosition(glm::vec3 position) {
    SetLocalPosition(mParent ? mParent->ToLocal(position) : position);
}
void Node::SetRotation(glm::quat rotation) {
    // The conjugate is the inverse only for unit quaternions, so rotations must be normalized.
    SetLocalRotation(mParent ? glm::conjugate(mParent->Rotation()) * rotation : rotation);
}

const glm::mat4& Node::WorldMatrix() const {
    if (mMoved) {
        const glm::mat4 local = PoseMatrix(mPosition, mRotation, mScale);
        // Brings the ancestors up to date first, so a node with a current matrix has no moved
        // ancestor. MarkMoved depends on that when it stops early.
        mWorld = mParent ? mParent->WorldMatrix() * local : local;
        mMoved = false;
        ++mPoseVersion;
    }
    return mWorld;
}

glm::vec3 Node::ToWorld(glm::vec3 localPoint) const {
    return TransformPoint(WorldMatrix(), localPoint);
}

glm::vec3 Node::ToLocal(glm::vec3 worldPoint) const {
    // Undoes the poses from the root down, without inverting a matrix: at position 10 with scale
    // 2, the parent's point 14 becomes (14 - 10) / 2 = 2.
    const glm::vec3 parentPoint = mParent ? mParent->ToLocal(worldPoint) : worldPoint;
    return Divided(glm::conjugate(mRotation) * (parentPoint - mPosition), mScale);
}

void Node::MarkMoved() {
    if (mMoved) return;  // then all below are marked already
    mMoved = true;
    // Dying children are marked too, since they still run until the frame ends.
    for (const auto& child : mChildren.All()) child->MarkMoved();
}

NodeList& Node::Siblings() const {
    if (mParent) return mParent->mChildren;
    if (mScene) return mScene->mRoots;
    throw MissingReference();  // a template's root has no siblings
}

void Node::StartDying() {
    // Nothing may read the list between these two lines, as settling it looks at mLife. A second
    // call for the same node would count it twice.
    Siblings().PassOver(*this);
    mLife = Life::Dying;
}

}  // namespace engine
