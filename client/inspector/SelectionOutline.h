#pragma once

#include <memory>

#include "engine/object/Ref.h"

namespace engine {
class Camera;
class Material;
class Mesh;
class Node;
class Texture;
}  // namespace engine

namespace client {

/// Draws over the scene what the selected node does not show by itself: the room that a surface mirrors, the square of
/// a plane effect, where a character looks and how far things are from it.
class SelectionOutline {
public:
    SelectionOutline() = default;
    ~SelectionOutline();
    SelectionOutline(const SelectionOutline&) = delete;
    SelectionOutline& operator=(const SelectionOutline&) = delete;

    void Show(engine::Ref<engine::Node> node);

private:
    void Draw(const engine::Camera& camera, const std::shared_ptr<engine::Texture>& picture);

    engine::Ref<engine::Node> mNode;
    std::shared_ptr<engine::Mesh> mLines;
    std::shared_ptr<engine::Material> mMaterial;
};

}  // namespace client
