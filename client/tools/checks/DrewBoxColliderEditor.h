#pragma once

#include <memory>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class BoxCollider;
class Camera;
class Material;
class Mesh;
class Node;
}  // namespace engine

namespace client {

/// Stands on a camera, and outlines in green what can be touched in the open windows.
class DrewBoxColliderEditor : public engine::Component {
public:
    /// The colliders of the window that was drawn last.
    std::vector<engine::Ref<engine::BoxCollider>> colliders;
    /// The camera of the windows; the one on this node until another is given.
    engine::Ref<engine::Camera> UICamera;
    /// Made at the first use.
    std::shared_ptr<engine::Material> mat;
    /// Kept for templates; the outlines do not depend on it.
    bool Isopen = false;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Draw(engine::Camera& camera);
    /// Adds the lines to the mesh.
    void AddWindow(const engine::Node& window, const engine::Camera& camera);

    std::shared_ptr<engine::Mesh> mLines;

    BOOST_DESCRIBE_CLASS(DrewBoxColliderEditor, (Component), (colliders, UICamera, mat, Isopen), (), ())
};

}  // namespace client
