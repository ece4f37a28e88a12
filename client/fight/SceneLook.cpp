/*
 * Keeps the pipeline's skybox and ambient light when first asked, and writes them back through a
 * weak pointer that lasts as long as somebody holds the look.
 */
#include "client/fight/SceneLook.h"

#include <utility>

#include "client/scenes/SceneLoader.h"
#include "engine/render/RenderPipeline.h"

namespace client {

SceneLook::SceneLook()
    : mSkybox(engine::RenderPipeline::Current().settings.skybox),
      mAmbientLight(engine::RenderPipeline::Current().settings.ambientLight) {
    SceneLoader::onSceneGivesWay.Add(this, GiveBack);
}

SceneLook::~SceneLook() {
    SceneLoader::onSceneGivesWay.Remove(this);
}

std::shared_ptr<const SceneLook> SceneLook::Note() {
    auto look = present.lock();
    // The constructor is private, which rules out std::make_shared.
    if (!look) present = look = std::shared_ptr<const SceneLook>(new SceneLook);
    return look;
}

void SceneLook::GiveBack() {
    // Emptying present first makes a second call do nothing and lets the next Note read the
    // settings afresh.
    const auto look = std::exchange(present, {}).lock();
    // When the game is closed during an action, the picture has gone before.
    engine::RenderPipeline* pipeline = engine::RenderPipeline::Find();
    if (!look || !pipeline) return;
    pipeline->settings.skybox = look->mSkybox;
    pipeline->settings.ambientLight = look->mAmbientLight;
}

}  // namespace client
