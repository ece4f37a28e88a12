#pragma once

#include <boost/describe/class.hpp>
#include <concepts>
#include <string>

#include "engine/object/Object.h"

namespace engine {

class Camera;
class Node;
struct TypeInfo;

/// The places of the late hooks in a frame, from the first to the last. A class that does not say its own stands with
/// `Usual`: `static constexpr LatePlace LateOrder = LatePlace::Particles;`
enum class LatePlace {
    Input,        ///< touches are judged by the picture that the player saw
    Cameras,      ///< virtual cameras and shakes; everything behind them sees the camera of this frame
    SplitScreen,  ///< cameras that share the screen
    Usual,
    SpringBones,
    Constraints,  ///< what follows another node
    Particles,
    Numbers,  ///< boards and numbers that stand on the screen above something in the scene
    DepthSorting,
    Layouts,
    CameraStack,
    Panels
};

/// The hooks that are called again and again, each with a list of its own.
enum class Hook { Fixed, Frame, Animate, Late, Gui };
constexpr int HookCount = 5;

/// The hooks of a class, and its place among the classes.
struct HookTable {
    bool has[HookCount];
    int order[HookCount];
};

/// A behaviour on a node. A class pays only for the hooks that it overrides. An exception out of a hook is logged and
/// the frame goes on.
class Component : public Object {
public:
    /// A class may hide it with its own place.
    static constexpr LatePlace LateOrder = LatePlace::Usual;
    /// The order of the hook that sets poses: components that direct others have a smaller one.
    static constexpr int AnimateOrder = 0;

    Node& GetNode() const { return *mNode; }
    bool Enabled() const { return mEnabled; }
    /// Runs the enabled or disabled hook inside the call, when the node is active.
    void SetEnabled(bool enabled);
    /// Enabled on an active node, so that its hooks are called.
    bool IsRunning() const { return mRunning; }
    /// "Type on Node", for the log.
    std::string Description() const;
    /// For inspectors: a described field was written from outside, so what the class works out from its fields is old.
    void TellEdited();

protected:
    /// Inside the call that adds or instantiates; on an inactive node, when it is first active.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Once, before the first frame, after all creations of the same load.
    virtual void OnStart() {}
    virtual void OnFixed() {}
    virtual void OnFrame() {}
    /// Poses are set here: behind all that decides about them, before all that looks at them.
    virtual void OnAnimate() {}
    virtual void OnLate() {}
    virtual void OnGui() {}
    virtual void OnDisable() {}
    /// While the subtree is still whole, root first.
    virtual void OnDestroy() {}
    virtual void OnPause(bool) {}
    virtual void OnQuit() {}
    /// An inspector wrote a described field: whatever else follows from the fields is worked out again.
    virtual void OnEdited() {}

    /// A camera is about to draw a renderer of this node.
    virtual void OnWillRender(Camera&) {}
    /// A renderer of this node came into the view of any camera, or left all of them. Disabled components hear it too.
    virtual void OnBecameVisible() {}
    virtual void OnBecameInvisible() {}

private:
    friend class Node;
    friend class World;
    friend class Types;
    friend class Routines;
    friend struct HookAccess;
    friend struct RoutineTask;

    /// Raised when all routines that it hosts are stopped.
    std::uint32_t mRoutineStops = 0;
    Node* mNode = nullptr;
    mutable const TypeInfo* mType = nullptr;
    const HookTable* mHooks = nullptr;
    bool mEnabled = true;
    /// Its created hook ran, and its destroyed hook did not yet.
    bool mCreated = false;
    bool mRunning = false;
    bool mStarted = false;
    bool mListed = false;

    BOOST_DESCRIBE_CLASS(Component, (), (), (), ())
};

/// Tells which hooks a class, or one between it and Component, overrides: then `&T::OnFrame` is no longer a member of
/// Component, or not accessible here.
struct HookAccess {
    using Inherited = void (Component::*)();

    template <class T>
    static constexpr bool HasFixed = !requires {
        requires std::same_as<decltype(&T::OnFixed), Inherited>;
    };
    template <class T>
    static constexpr bool HasFrame = !requires {
        requires std::same_as<decltype(&T::OnFrame), Inherited>;
    };
    template <class T>
    static constexpr bool HasAnimate = !requires {
        requires std::same_as<decltype(&T::OnAnimate), Inherited>;
    };
    template <class T>
    static constexpr bool HasLate = !requires {
        requires std::same_as<decltype(&T::OnLate), Inherited>;
    };
    template <class T>
    static constexpr bool HasGui = !requires {
        requires std::same_as<decltype(&T::OnGui), Inherited>;
    };
};

template <class T>
inline constexpr HookTable HooksOf = {{HookAccess::HasFixed<T>, HookAccess::HasFrame<T>, HookAccess::HasAnimate<T>,
                                       HookAccess::HasLate<T>, HookAccess::HasGui<T>},
                                      {0, 0, T::AnimateOrder, static_cast<int>(T::LateOrder), 0}};

}  // namespace engine
