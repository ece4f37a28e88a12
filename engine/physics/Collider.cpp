/*
 * Works out where rays enter box, sphere and capsule colliders, and the bounds of these in the
 * world. Colliders join a shared roster while enabled, and casts walk that roster. Each Enter
 * places its shape in the world with the node's matrix and Axes, then returns the distance to the
 * surface, or nothing for a miss or a ray that begins inside. The distances are right only for a
 * ray direction of length 1.
 */
#include "engine/physics/Collider.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody.h"

namespace engine {
namespace {

constexpr float Endless = std::numeric_limits<float>::infinity();

/// The node's scaled axes, in the world.
struct Axes {
    explicit Axes(const Node& node) {
        const glm::mat4& world = node.WorldMatrix();
        for (int i = 0; i < 3; ++i) {
            scale[i] = glm::length(glm::vec3(world[i]));
            // Keeps zero out of the division. The loop below fills such an axis from the other
            // two: for i = 1 it is the cross product of z and x, which is y.
            unit[i] = scale[i] > 0 ? glm::vec3(world[i]) / scale[i] : glm::vec3(0);
        }
        // An axis that is scaled to nothing still has a direction: that of a flat shape.
        for (int i = 0; i < 3; ++i)
            if (scale[i] == 0) unit[i] = glm::cross(unit[(i + 1) % 3], unit[(i + 2) % 3]);
    }
    float LargestScale() const { return std::max({scale[0], scale[1], scale[2]}); }

    glm::vec3 unit[3];
    float scale[3];
};

// Solves a quadratic for the nearer crossing. From (0, 0, -5) along +z to a radius of 1 around the
// origin, `along` is -5, `outside` 24 and `root` 1, which gives 5 - 1 = 4. Nothing comes back when
// the ray begins inside, points away or passes by.
std::optional<float> EnterSphere(const Ray& ray, glm::vec3 center, float radius) {
    const glm::vec3 offset = ray.origin - center;
    const float along = glm::dot(offset, ray.direction);
    const float outside = glm::dot(offset, offset) - radius * radius;
    const float root = along * along - outside;
    if (outside < 0 || along > 0 || root < 0) return std::nullopt;
    return -along - std::sqrt(root);
}

}  // namespace

Roster<Collider>& Collider::All() {
    // Made on first use, so it does not depend on the order in which static objects are set up.
    static Roster<Collider> all;
    return all;
}

void Collider::OnEnable() {
    All().Join(*this);
}
void Collider::OnDisable() {
    All().Leave(*this);
}

Bounds BoxCollider::WorldBounds() const {
    return Bounds::At(center, glm::abs(size)).Transformed(GetNode().WorldMatrix());
}

// Each axis gives the span of distances in which the ray is between two opposite faces; the box is
// hit where all spans overlap. With half 1, middle 5 and speed 1 the span is 4 to 6.
std::optional<float> BoxCollider::Enter(const Ray& ray) const {
    const Axes axes(GetNode());
    const glm::vec3 offset = GetNode().ToWorld(center) - ray.origin;
    float first = -Endless;
    float last = Endless;
    for (int i = 0; i < 3; ++i) {
        const float half = std::abs(size[i]) * axes.scale[i] * 0.5f;
        const float middle = glm::dot(offset, axes.unit[i]);
        const float speed = glm::dot(ray.direction, axes.unit[i]);
        // A ray parallel to these faces never crosses them: it misses when it runs outside, else
        // this axis sets no limit.
        if (std::abs(speed) < 1e-7f) {
            if (std::abs(middle) > half) return std::nullopt;
            continue;
        }
        const float reach = half / std::abs(speed);
        first = std::max(first, middle / speed - reach);
        last = std::min(last, middle / speed + reach);
    }
    // A negative `first` means that the ray begins inside or the box lies behind it.
    if (first < 0 || first > last) return std::nullopt;
    return first;
}

Bounds SphereCollider::WorldBounds() const {
    // The sphere stays round under uneven scale: radius 0.5 with scales 1, 3 and 2 reaches 1.5.
    const float reach = radius * Axes(GetNode()).LargestScale();
    return Bounds::At(GetNode().ToWorld(center), glm::vec3(2 * reach));
}

std::optional<float> SphereCollider::Enter(const Ray& ray) const {
    return EnterSphere(ray, GetNode().ToWorld(center), radius * Axes(GetNode()).LargestScale());
}

/// The centres of both caps, and the radius.
struct CapsuleCollider::Shape {
    glm::vec3 start, end;
    float radius;
};

CapsuleCollider::Shape CapsuleCollider::WorldShape() const {
    const Axes axes(GetNode());
    const int along = std::clamp(direction, 0, 2);
    const float wide = radius * std::max(axes.scale[(along + 1) % 3], axes.scale[(along + 2) % 3]);
    // The height includes both caps, so the radius is taken off each half: height 2 and radius 0.5
    // put the centres 0.5 from the middle. A height below twice the radius gives 0, and the
    // capsule becomes a sphere.
    const glm::vec3 half = axes.unit[along] * std::max(0.0f, height * axes.scale[along] * 0.5f - wide);
    const glm::vec3 middle = GetNode().ToWorld(center);
    return {middle - half, middle + half, wide};
}

Bounds CapsuleCollider::WorldBounds() const {
    const Shape shape = WorldShape();
    Bounds bounds = Bounds::At(shape.start, glm::vec3(2 * shape.radius));
    bounds.Add(Bounds::At(shape.end, glm::vec3(2 * shape.radius)));
    return bounds;
}

std::optional<float> CapsuleCollider::Enter(const Ray& ray) const {
    const Shape shape = WorldShape();
    const glm::vec3 axis = shape.end - shape.start;
    const float length = glm::length(axis);
    const auto isInside = [&](glm::vec3 center) { return glm::distance(ray.origin, center) < shape.radius; };
    if (isInside(shape.start) || isInside(shape.end)) return std::nullopt;
    std::optional<float> nearest;
    const auto offer = [&](std::optional<float> distance) {
        if (distance && (!nearest || *distance < *nearest)) nearest = distance;
    };
    // Whole spheres will do: from outside, the ray reaches the inner half of a cap only after
    // another part of the surface, so the smallest distance is still right.
    offer(EnterSphere(ray, shape.start, shape.radius));
    offer(EnterSphere(ray, shape.end, shape.radius));
    // Both caps coincide, and the division below would be by zero.
    if (length == 0) return nearest;

    // The side: a circle, seen along the axis.
    const glm::vec3 unit = axis / length;
    const glm::vec3 offset = ray.origin - shape.start;
    const float height = glm::dot(offset, unit);
    const float climb = glm::dot(ray.direction, unit);
    const glm::vec3 flatOffset = offset - unit * height;
    const glm::vec3 flatDirection = ray.direction - unit * climb;
    const float a = glm::dot(flatDirection, flatDirection);
    const float b = glm::dot(flatOffset, flatDirection);
    const float c = glm::dot(flatOffset, flatOffset) - shape.radius * shape.radius;
    if (c < 0 && height >= 0 && height <= length) return std::nullopt;  // begins inside
    const float root = b * b - a * c;
    // With `a` near zero the ray runs along the axis and can only enter through a cap.
    if (a > 1e-12f && c >= 0 && root >= 0) {
        const float distance = (-b - std::sqrt(root)) / a;
        // Where the hit lies along the axis. Outside 0 to `length` the side has ended, and only
        // the caps count.
        const float place = height + climb * distance;
        if (distance >= 0 && place >= 0 && place <= length) offer(distance);
    }
    return nearest;
}

Bounds Collider2D::WorldBounds() const {
    return Bounds::At(GetNode().ToWorld(glm::vec3(offset, 0)), glm::vec3(0));
}

// Nested types get their names spelled out, outer type first, and each is added before the type
// that holds it.
void RegisterPhysicsTypes(Types& types) {
    types.Add<Collider>();
    types.Add<BoxCollider>();
    types.Add<SphereCollider>();
    types.Add<CapsuleCollider>();
    types.Add<CharacterController>();
    types.Add<BodyInterpolation>();
    types.Add<Rigidbody::Detection>("Rigidbody.Detection");
    types.Add<Rigidbody>();
    types.Add<Rigidbody2D::Type>("Rigidbody2D.Type");
    types.Add<Rigidbody2D::Detection>("Rigidbody2D.Detection");
    types.Add<Rigidbody2D::Sleep>("Rigidbody2D.Sleep");
    types.Add<Rigidbody2D>();
    types.Add<Collider2D>();
    types.Add<BoxCollider2D>();
    types.Add<CircleCollider2D>();
    types.Add<CapsuleCollider2D::Direction>("CapsuleCollider2D.Direction");
    types.Add<CapsuleCollider2D>();
    types.Add<CompositeCollider2D::Geometry>("CompositeCollider2D.Geometry");
    types.Add<CompositeCollider2D::Generation>("CompositeCollider2D.Generation");
    types.Add<CompositeCollider2D>();
    types.Add<EdgeCollider2D>();
    types.Add<PolygonCollider2D>();
}

}  // namespace engine
