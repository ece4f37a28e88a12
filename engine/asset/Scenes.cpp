#include "engine/asset/Scenes.h"

#include <algorithm>
#include <map>

#include "engine/asset/Content.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

class SceneUnloading : public Operation {
public:
    explicit SceneUnloading(SceneHandle scene) : mScene(scene) {}
    void Finish() override {
        if (IsDone()) return;
        World::Current().RemoveScene(mScene);
        Complete();
    }

private:
    SceneHandle mScene;
};

/// Scenes are numbered as they are first needed: each keeps its number.
int BuildIndexOf(const std::string& path) {
    static std::map<std::string, int> numbers;
    return numbers.emplace(path, static_cast<int>(numbers.size())).first->second;
}

/// The share of the progress that loading the template has; the rest is making the nodes.
constexpr float SourceShare = 0.9f;

}  // namespace

SceneLoading::SceneLoading(std::string path, SceneMode mode)
    : mPath(std::move(path)), mSource(Content::Current().LoadLater(mPath + ".scene", typeid(Template))), mMode(mode) {}

float SceneLoading::Progress() const {
    return IsDone() ? 1 : mSource ? mSource->Progress() * SourceShare : 0;
}

void SceneLoading::Finish() {
    // Hooks of its own nodes may call this, too: for them it is as good as done.
    if (std::exchange(mBegun, true)) return;
    const std::string file = mPath + ".scene";
    if (mSource) mSource->Finish();
    const auto source = mSource ? std::dynamic_pointer_cast<Template>(mSource->Result()) : nullptr;
    if (!source) {
        LogError("There is no scene " + file);
        return Complete();
    }
    World& world = World::Current();
    const auto others = world.Scenes();
    mResult =
        world.AddScene(mPath.substr(mPath.rfind('/') + 1), std::string(ResourceFolder) + file, BuildIndexOf(mPath));
    const bool isSingle = mMode == SceneMode::Single;
    if (isSingle)
        for (const SceneHandle other : others) world.RemoveScene(other);
    // Before its nodes are made: their hooks may ask for the scene.
    world.FinishScene(mResult);
    if (isSingle) world.SetActiveScene(mResult);
    world.InstantiateAll(source->Roots(), mResult);
    Complete();
}

std::shared_ptr<SceneLoading> LoadSceneLater(std::string path, SceneMode mode) {
    auto loading = std::make_shared<SceneLoading>(std::move(path), mode);
    Loop::Current().FinishLater(loading);
    return loading;
}

std::shared_ptr<Operation> UnloadSceneLater(const std::string& name) {
    World& world = World::Current();
    const SceneHandle scene = world.FindScene(name);
    const std::vector<SceneHandle> scenes = world.Scenes();
    if (!scene.IsLoaded() || std::ranges::count_if(scenes, &SceneHandle::IsLoaded) < 2) return nullptr;
    world.RetireScene(scene);
    auto unloading = std::make_shared<SceneUnloading>(scene);
    Loop::Current().FinishLater(unloading);
    return unloading;
}

}  // namespace engine
