#pragma once

#include <memory>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class Material;
class SkinnedMeshRenderer;
}  // namespace engine

namespace client {

class TriangleFixEx;

/// Takes vertices away from a model while it moves, and tells what is left and how long that took.
class MeshPanel : public engine::Component {
public:
    engine::Ref<TriangleFixEx> model;
    /// Copies of the model with other percentages, for comparison.
    std::vector<engine::Ref<TriangleFixEx>> others;
    std::vector<int> percentages;
    std::shared_ptr<engine::Material> edgeMaterial;

protected:
    void OnStart() override;
    void OnGui() override;

private:
    void Reduce();
    void ShowEdges();

    int mPercentage = 100;
    float mMilliseconds = 0;
    bool mHasEdges = false;
    engine::Ref<engine::SkinnedMeshRenderer> mEdges;

    BOOST_DESCRIBE_CLASS(MeshPanel, (Component), (model, others, percentages, edgeMaterial), (), ())
};

}  // namespace client
