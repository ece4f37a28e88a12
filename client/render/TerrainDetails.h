#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Renderer.h"

namespace client {

/// Lets the grass and the small things of a terrain wave: gives the renderers below it the phase of the wave and where
/// the camera stands.
class TerrainDetailCellManager : public engine::Component {
public:
    /// Speed of the wave, which becomes its phase; two numbers of its shape; the distance at which details fade.
    glm::vec4 WaveDistance{0, 0.24f, 1.2f, 10000};
    float WaveRatio = 0.5f;
    engine::Ref<engine::Node> MeshRoot;
    engine::Ref<engine::Node> BillboardRoot;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void BeginCamera(const engine::Camera& camera);

    float step = 0;
    std::vector<engine::Ref<engine::Renderer>> renderers;

    BOOST_DESCRIBE_CLASS(TerrainDetailCellManager, (Component), (WaveDistance, WaveRatio, MeshRoot, BillboardRoot), (),
                         ())
};

/// Shows a mesh with the light map of a terrain.
class SetTerrainLightmapUV : public engine::Component {
public:
    engine::Ref<engine::Renderer> ter;

protected:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(SetTerrainLightmapUV, (Component), (ter), (), ())
};

}  // namespace client
