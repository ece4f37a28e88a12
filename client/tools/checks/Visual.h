#pragma once

#include "engine/render/Renderer.h"

namespace client {

/// Marks its place with a translucent box while its node is selected in the inspector.
class Visual : public engine::Renderer {
public:
    /// The height of the box.
    float DontChangeThis = 0;

    const engine::Bounds& WorldBounds() const override { return mBounds; }
    const engine::Mesh* ShownMesh() const override { return mBox.get(); }
    const glm::mat4& MeshToWorld() const override { return mBoxToWorld; }

protected:
    void OnCreate() override;
    void OnLate() override;

private:
    std::shared_ptr<engine::Mesh> mBox;
    /// The bounds of the box; empty while it is hidden.
    engine::Bounds mBounds;
    glm::mat4 mBoxToWorld{1};

    BOOST_DESCRIBE_CLASS(Visual, (Renderer), (DontChangeThis), (), ())
};

}  // namespace client
