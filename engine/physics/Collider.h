#pragma once

#include <memory>
#include <optional>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Roster.h"

namespace engine {

class Types;

/// A shape that rays can hit, while it is enabled on an active node. It is always where its node is: there is nothing
/// to synchronise after a move.
class Collider : public Component {
public:
    /// All colliders that can be hit now, in the order in which they came.
    static Roster<Collider>& All();

    /// In the node's own space.
    glm::vec3 center{0};
    bool isTrigger = false;
    /// Says how it glides and bounces. Nothing reads it yet.
    std::shared_ptr<DataRecord> material;

    /// In the world.
    virtual Bounds WorldBounds() const = 0;
    /// How far along the ray (whose direction has length 1) it is entered. A ray that begins inside does not hit.
    virtual std::optional<float> Enter(const Ray& ray) const = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Roster<Collider>;

    int mRosterPlace = -1;

    BOOST_DESCRIBE_CLASS(Collider, (Component), (center, isTrigger, material), (), ())
};

/// A box may be flat, as those of widgets are.
class BoxCollider : public Collider {
public:
    glm::vec3 size{1};

    Bounds WorldBounds() const override;
    std::optional<float> Enter(const Ray& ray) const override;

private:
    BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (size), (), ())
};

class SphereCollider : public Collider {
public:
    float radius = 0.5f;

    Bounds WorldBounds() const override;
    std::optional<float> Enter(const Ray& ray) const override;

private:
    BOOST_DESCRIBE_CLASS(SphereCollider, (Collider), (radius), (), ())
};

class CapsuleCollider : public Collider {
public:
    float radius = 0.5f;
    /// With both caps.
    float height = 2;
    /// The axis along which it stands: 0 x, 1 y, 2 z.
    int direction = 1;

    Bounds WorldBounds() const override;
    std::optional<float> Enter(const Ray& ray) const override;

private:
    struct Shape;
    Shape WorldShape() const;

    BOOST_DESCRIBE_CLASS(CapsuleCollider, (Collider), (radius, height, direction), (), ())
};

/// Only its capsule, which stands along y, has an effect yet: nothing walks with it.
class CharacterController : public CapsuleCollider {
public:
    /// In degrees.
    float slopeLimit = 45;
    float stepOffset = 0.3f;
    float skinWidth = 0.08f;
    float minMoveDistance = 0.001f;

private:
    BOOST_DESCRIBE_CLASS(CharacterController, (CapsuleCollider), (slopeLimit, stepOffset, skinWidth, minMoveDistance),
                         (), ())
};

void RegisterPhysicsTypes(Types& types);

}  // namespace engine
