/*
 * Hands a scene's light to the shaders as global properties, and its light maps and sky to the
 * pipeline's settings. Light maps and sky are written on enabling and cleared on disabling only if
 * they are still the same, so a successor's stay.
 */
#include "engine/render/Light.h"

#include <algorithm>
#include <vector>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Properties.h"
#include "engine/render/RenderPipeline.h"

namespace engine {
namespace {

/// All lights in the order of their creation, also those that are off.
std::vector<Ref<Light>> lights;

}  // namespace

void Light::OnCreate() {
    lights.push_back(this);
}

void Light::TellShaders() {
    static const PropertyId direction = "_LightDirection", shine = "_LightColor";
    // Destroyed lights leave the list only here. This must come before the search, which calls
    // into each light, and before the test for an empty list below.
    std::erase_if(lights, [](Ref<Light> light) { return !light; });
    const auto on = std::ranges::find_if(lights, [](Ref<Light> light) { return light->IsRunning(); });
    PropertySet& all = GlobalProperties();
    if (on != lights.end()) {
        // The w of 0 marks a direction.
        all.SetVector(direction, glm::vec4((*on)->GetNode().Rotation() * glm::vec3(0, 0, 1), 0));
        // Scales the colour but not its alpha: 0.8 at intensity 2 becomes 1.6.
        const float strength = (*on)->intensity;
        all.SetColor(shine, (*on)->color * Color{strength, strength, strength, 1});
    } else {
        all.SetVector(direction, glm::vec4(Normalized(glm::vec3(0.35f, -0.8f, 0.5f)), 0));
        // Lights that exist but are all off give black; only a world without lights gets the
        // default.
        all.SetColor(shine, lights.empty() ? Color{0.8f, 0.8f, 0.75f, 1} : Color{0, 0, 0, 1});
    }
}

void LightMaps::OnEnable() {
    if (RenderPipeline* pipeline = RenderPipeline::Find()) pipeline->settings.lightMaps = maps;
}

/// Another scene may have brought its own light maps meanwhile.
void LightMaps::OnDisable() {
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (pipeline && pipeline->settings.lightMaps == maps) pipeline->settings.lightMaps.clear();
}

void SceneSky::OnEnable() {
    if (RenderPipeline* pipeline = RenderPipeline::Find()) pipeline->settings.skybox = material;
}

void SceneSky::OnDisable() {
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (pipeline && pipeline->settings.skybox == material) pipeline->settings.skybox = nullptr;
}

}  // namespace engine
