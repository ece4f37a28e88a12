#pragma once

#include <memory>

#include "engine/physics/Collider.h"

namespace engine {

class Mesh;

/// The shape of a mesh. Rays still go through it.
class MeshCollider : public Collider {
public:
    std::shared_ptr<Mesh> mesh;

    Bounds WorldBounds() const override;
    std::optional<float> Enter(const Ray&) const override { return std::nullopt; }

private:
    BOOST_DESCRIBE_CLASS(MeshCollider, (Collider), (mesh), (), ())
};

}  // namespace engine
