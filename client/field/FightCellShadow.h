#pragma once

#include "engine/object/Component.h"

namespace engine {
class BoxCollider;
}

namespace client {

class BatchedShadowRender;

/// A cell of the fight field. Shows as long as its node is active.
class FightCellShadow : public engine::Component {
public:
    /// Half of the cell's edges.
    static constexpr float sizeX = 1, sizeZ = 1;

    /// Wider than the cell, so that a finger beside it finds what stands there. Only the first group has them.
    engine::Ref<engine::BoxCollider> ColliderEx;
    engine::Ref<BatchedShadowRender> batchedFightCellShadowRender;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(FightCellShadow, (Component), (), (), ())
};

/// Marks a widget that touches of the fight pass over.
class IgnoreClickFightUI : public engine::Component {
private:
    BOOST_DESCRIBE_CLASS(IgnoreClickFightUI, (Component), (), (), ())
};

}  // namespace client
