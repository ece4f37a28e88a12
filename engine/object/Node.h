#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/KindOf.h"
#include "engine/object/NodeList.h"

namespace engine {

class Scene;
struct TypeInfo;

/// Which pose a node keeps when it changes its parent.
enum class Keep { WorldPose, LocalPose };
/// Whether a search skips inactive nodes.
enum class Search { All, OnlyActive };

/// A place in the scene: a name, a pose, children, and the components that give it behaviour.
class Node final : public Object {
public:
    explicit Node(std::string name);
    ~Node() override;

    const std::string& Name() const { return mName; }
    void SetName(std::string name) { mName = std::move(name); }
    const std::string& Tag() const { return mTag; }
    void SetTag(std::string tag) { mTag = std::move(tag); }
    int Layer() const { return mLayer; }
    /// 0 to 31.
    void SetLayer(int layer);
    /// Sets the layer of everything from here down, but for nodes whose present layer is in `kept`.
    void SetLayerBelow(int layer, std::uint32_t kept = 0);

    /// Its own flag; whether it runs also depends on its parents.
    bool Active() const { return mActive; }
    bool ActiveInHierarchy() const { return mActiveInHierarchy; }
    /// Runs the enabled and disabled hooks of everything below inside the call.
    void SetActive(bool active);

    // Family. What is dying is not counted and not found.

    Ref<Node> Parent() const { return mParent; }
    /// No parent makes it a root of its scene; one that is gone is refused with MissingReference. What is being
    /// destroyed stays where it is.
    void SetParent(Ref<Node> parent, Keep keep = Keep::WorldPose);
    int ChildCount() const { return static_cast<int>(mChildren.Count()); }
    Ref<Node> Child(int index) const;
    std::vector<Ref<Node>> Children() const;
    void DetachChildren();
    /// Its place among the children of its parent, or among the roots.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetFirstSibling() { SetSiblingIndex(0); }
    void SetLastSibling();
    /// Puts a node that is in no scene below this one: how templates are built.
    void AddPart(std::unique_ptr<Node> part);
    /// True for the node itself, too.
    bool IsBelow(const Node& ancestor) const;
    Ref<Node> Root() const;
    /// The names from the root down, with "/" between them.
    std::string Path() const;

    /// "a/b" from here, child by child, inactive included.
    Ref<Node> FindPath(std::string_view path) const;
    /// By direct path first, then the first of that name below, depth first.
    Ref<Node> FindChild(std::string_view name, Search search = Search::All) const;

    // Components.

    template <std::derived_from<Component> T>
    Ref<T> Add() {
        return static_cast<T*>(Attach(std::make_unique<T>(), HooksOf<T>));
    }
    /// A component by its registered type; null when the type is abstract or no component.
    Ref<Component> Add(const TypeInfo& type);

    template <class T>
    Ref<T> Get() const {
        for (const auto& component : mComponents)
            if (!component->IsDying())
                if (auto* found = AsKind<T>(*component)) return found;
        return nullptr;
    }
    template <class T>
    Ref<T> GetOrAdd() {
        Ref<T> found = Get<T>();
        return found ? found : Add<T>();
    }
    template <class T>
    std::vector<Ref<T>> GetAll() const {
        std::vector<Ref<T>> all;
        Collect(all);
        return all;
    }
    /// The first of a kind here or below, depth first.
    template <class T>
    Ref<T> GetBelow(Search search = Search::OnlyActive) const {
        Ref<T> found;
        Walk(search, [&](const Node& node) { return !(found = node.Get<T>()); });
        return found;
    }
    template <class T>
    std::vector<Ref<T>> GetAllBelow(Search search = Search::OnlyActive) const {
        std::vector<Ref<T>> all;
        Walk(search, [&](const Node& node) {
            node.Collect(all);
            return true;
        });
        return all;
    }
    /// The nearest of a kind here or above.
    template <class T>
    Ref<T> GetAbove(Search search = Search::All) const {
        for (const Node* node = this; node; node = node->mParent)
            if (search == Search::All || node->ActiveInHierarchy())
                if (Ref<T> found = node->Get<T>()) return found;
        return nullptr;
    }
    std::vector<Ref<Component>> Components() const { return GetAll<Component>(); }

    /// Calls the operation `name` of every component here that has one, with the text if it takes one. False when
    /// none did.
    bool SendMessage(std::string_view name, std::string_view text = {});

    // Pose.

    glm::vec3 LocalPosition() const { return mPosition; }
    glm::quat LocalRotation() const { return mRotation; }
    glm::vec3 LocalScale() const { return mScale; }
    glm::vec3 LocalEuler() const;
    void SetLocalPosition(glm::vec3 position);
    void SetLocalRotation(glm::quat rotation);
    void SetLocalScale(glm::vec3 scale);
    void SetLocalEuler(glm::vec3 degrees);

    glm::vec3 Position() const { return glm::vec3(WorldMatrix()[3]); }
    glm::quat Rotation() const;
    /// Exact while no parent is scaled unevenly and turned at once.
    glm::vec3 Scale() const;
    void SetPosition(glm::vec3 position);
    void SetRotation(glm::quat rotation);
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }

    const glm::mat4& WorldMatrix() const;
    glm::vec3 ToWorld(glm::vec3 localPoint) const;
    glm::vec3 ToLocal(glm::vec3 worldPoint) const;
    /// Changes whenever the world pose did.
    std::uint32_t PoseVersion() const {
        if (mMoved) WorldMatrix();
        return mPoseVersion;
    }

private:
    friend class World;
    friend class Copier;

    template <class T>
    void Collect(std::vector<Ref<T>>& all) const {
        for (const auto& component : mComponents)
            if (!component->IsDying())
                if (auto* found = AsKind<T>(*component)) all.push_back(found);
    }
    /// Visits this node and those below, depth first, until the visitor answers false.
    template <class Visitor>
    bool Walk(Search search, const Visitor& visit) const {
        if (search == Search::OnlyActive && !mActiveInHierarchy) return true;
        if (!visit(*this)) return false;
        for (const auto& child : mChildren.Living())
            if (!child->Walk(search, visit)) return false;
        return true;
    }

    Component* Attach(std::unique_ptr<Component> component, const HookTable& hooks);
    NodeList& Siblings() const;
    std::unique_ptr<Node> TakeOut() { return Siblings().Take(*this); }
    void StartDying();
    /// Whether this node or one above it hears its last hooks or is gone.
    bool IsEnding() const;
    void MarkMoved();

    std::string mName;
    std::string mTag;
    Node* mParent = nullptr;
    /// Set on roots only. A node without scene and parent is a template and never runs.
    Scene* mScene = nullptr;
    NodeList mChildren;
    std::vector<std::unique_ptr<Component>> mComponents;

    glm::vec3 mPosition{0};
    glm::quat mRotation{1, 0, 0, 0};
    glm::vec3 mScale{1};
    mutable glm::mat4 mWorld{1};
    mutable std::uint32_t mPoseVersion = 0;
    /// The rotation in the world, and the pose to which it belongs.
    mutable std::uint32_t mTurnVersion = 0;
    mutable glm::quat mTurn{1, 0, 0, 0};
    mutable bool mMoved = true;

    bool mActive = true;
    bool mActiveInHierarchy = false;
    std::uint8_t mLayer = 0;
};

}  // namespace engine
