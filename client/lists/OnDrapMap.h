#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "engine/object/Types.h"

namespace engine {
class Node;
}

namespace client {

/// A layer of the main screen's background.
struct DrapData {
    engine::Ref<engine::Node> item;
    /// Its share of each movement.
    float percent = 0;
    /// The place at the start.
    glm::vec3 startPos{0};

    BOOST_DESCRIBE_CLASS(DrapData, (), (item, percent), (), ())
};

/// Moves the layers of the main screen's background by a finger or by the tilt of the device: far ones less than near
/// ones.
class OnDrapMap : public engine::Component {
public:
    /// The map whose first frame came last.
    static inline engine::Ref<OnDrapMap> Instance;

    float targetXPercent = 0;
    /// Set at the start, from `targetXPercent`.
    float targetYPercent = 0;
    float maxXDis = 20, maxYDis = 5;
    float minXDis = -20, minYDis = -5;
    /// How far the map is from its start.
    float curXDis = 0, curYDis = 0;
    /// A factor for both axes.
    float posXSpeed = 1;
    float posYPercent = 0.4f;
    std::vector<DrapData> drapDatas;

    /// Moves the map, unless it would leave its limits.
    void OnDrapMapOperation(float changeX, float changeY);
    void ResetPos();

protected:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(OnDrapMap, (Component),
                         (targetXPercent, targetYPercent, maxXDis, maxYDis, minXDis, minYDis, curXDis, curYDis,
                          posXSpeed, posYPercent, drapDatas),
                         (), ())
};

}  // namespace client
