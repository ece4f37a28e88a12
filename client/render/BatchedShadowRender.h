#pragma once

#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Draws a flat shadow under each of its nodes, all in one draw, with the material of the skinned renderer that it puts
/// beside itself. Nothing shows before that has one.
class BatchedShadowRender : public engine::Component {
public:
    /// The sizes are those of one half, in the space of the node.
    void Add(engine::Ref<engine::Node> node, float sizeX, float sizeZ);
    void Remove(engine::Ref<engine::Node> node);
    bool IsEmpty() const { return mShadows.empty(); }

protected:
    void OnCreate() override;
    void OnLate() override;

private:
    struct Shadow {
        engine::Ref<engine::Node> node;
        glm::vec2 halfSize;
    };
    std::vector<Shadow> mShadows;
    bool mNeedUpdateMesh = true;

    BOOST_DESCRIBE_CLASS(BatchedShadowRender, (Component), (), (), ())
};

/// Draws one group of cells of the fight field.
using BatchedFightCellShadowRender = BatchedShadowRender;

}  // namespace client
