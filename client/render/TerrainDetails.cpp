/*
 * Feeds the shaders of terrain details with wave and camera data, and copies a terrain's light map
 * settings to a mesh. The renderers are gathered once at creation; while the manager is enabled,
 * each camera that begins and shows its layer writes fresh values into their property blocks.
 */
#include "client/render/TerrainDetails.h"

#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderPipeline.h"
#include "engine/run/Loop.h"

namespace client {

using engine::Camera;
using engine::PropertyId;
using engine::RenderPipeline;

void TerrainDetailCellManager::OnCreate() {
    renderers = GetNode().GetAllBelow<engine::Renderer>(engine::Search::All);
    // The x that authors set is a speed. It moves to step, and x starts again from 0 as the phase.
    step = std::exchange(WaveDistance.x, 0.0f);
}

void TerrainDetailCellManager::OnEnable() {
    if (RenderPipeline* pipeline = RenderPipeline::Find())
        pipeline->onBeginCamera.Add(this, [this](const Camera& camera) { BeginCamera(camera); });
}

void TerrainDetailCellManager::OnDisable() {
    if (RenderPipeline* pipeline = RenderPipeline::Find()) pipeline->onBeginCamera.Remove(this);
}

/// Each camera moves the wave on: content is tuned to that.
void TerrainDetailCellManager::BeginCamera(const Camera& camera) {
    static const PropertyId wave = "_WaveAndDistance", position = "_CameraPosition", right = "_CameraRight",
                            ratio = "_WaveRatio";
    // Shifts before it masks: layer 3 with mask 8 gives 8 >> 3 & 1 = 1, so the camera counts.
    if (!(camera.cullingMask >> GetNode().Layer() & 1)) return;
    WaveDistance.x += engine::Time().delta * step;
    const glm::vec3 origin = GetNode().ToLocal(glm::vec3(0));
    const glm::vec3 place = GetNode().ToLocal(camera.GetNode().Position());
    // ToLocal converts points, so the converted origin is taken off to leave a pure direction.
    const glm::vec3 side = GetNode().ToLocal(camera.GetNode().Right()) - origin;
    for (const engine::Ref<engine::Renderer> renderer : renderers) {
        if (!renderer || !renderer->SharedMaterial()) continue;
        engine::PropertySet& block = renderer->Block();
        block.SetVector(wave, WaveDistance);
        // Passes the inverse of the distance, 0.0001 for 10000; a distance of 0 gives 0 and avoids
        // the division.
        block.SetVector(position, glm::vec4(place, WaveDistance.w != 0 ? 1 / WaveDistance.w : 0));
        block.SetVector(right, glm::vec4(side, 0));
        block.SetFloat(ratio, WaveRatio);
    }
}

void SetTerrainLightmapUV::OnStart() {
    const auto own = GetNode().Get<engine::MeshRenderer>();
    if (!ter || !own) return;
    own->lightMapIndex = ter->lightMapIndex;
    own->lightMapScaleOffset = ter->lightMapScaleOffset;
}

}  // namespace client
