#pragma once

#include <deque>

#include "engine/math/Curve.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

/// A band behind a node that moves.
class TrailRenderer : public Renderer {
public:
    static constexpr LatePlace LateOrder = LatePlace::Particles;

    /// How many seconds each piece stays.
    float time = 5;
    /// At the node and at the other end.
    float startWidth = 1;
    float endWidth = 0;
    /// From the node to the other end; an empty one is white.
    Gradient color;
    /// A new piece begins when the node has gone so far.
    float minimumDistance = 0.1f;

    void Clear();

    const Bounds& WorldBounds() const override { return mBounds; }
    const Mesh* ShownMesh() const override { return &mMesh; }
    const glm::mat4& MeshToWorld() const override;
    VertexForm Vertices() const override { return VertexForm::Facing; }
    void GetReady() override;

protected:
    void OnDisable() override;
    void OnLate() override;

private:
    struct Point {
        glm::vec3 place;
        double since;
    };
    /// The newest first.
    std::deque<Point> mPoints;
    Bounds mBounds;
    Mesh mMesh;
    /// The points have changed since the mesh was made.
    bool mIsStale = false;

    BOOST_DESCRIBE_CLASS(TrailRenderer, (Renderer), (time, startWidth, endWidth, color, minimumDistance), (), ())
};

}  // namespace engine
