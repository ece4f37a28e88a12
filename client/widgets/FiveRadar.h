#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <memory>

#include "engine/object/Component.h"

namespace engine {
class Material;
class MeshRenderer;
}  // namespace engine

namespace client {

/// Shows five values of 0 to 1 as a pentagon with corners of different lengths, from the top clockwise.
class FiveRadar : public engine::Component {
public:
    std::shared_ptr<engine::Material> m;
    /// How long a corner is at 1 and at 0.
    float MaxLen = 100, MinLen = 10;

    void SetPro(float p0, float p1, float p2, float p3, float p4);

    // Test values, called from a button.

    void ExecuteMax() { SetPro(1, 1, 1, 1, 1); }
    void ExecuteMin() { SetPro(0, 0, 0, 0, 0); }
    /// Random values.
    void Reset();

private:
    void FlushMesh();

    std::array<float, 5> pro{};
    engine::Ref<engine::MeshRenderer> r;

    BOOST_DESCRIBE_CLASS(FiveRadar, (Component), (m, MaxLen, MinLen, ExecuteMax, ExecuteMin, Reset), (), ())
};

}  // namespace client
