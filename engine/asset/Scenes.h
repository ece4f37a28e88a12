#pragma once

#include <memory>
#include <string>

#include "engine/asset/AssetLoading.h"
#include "engine/object/World.h"
#include "engine/run/Operation.h"

namespace engine {

enum class SceneMode { Additive, Single };

/// Loads a scene by its name below the resource folder without the ending ("Scene/Harbour"), at the start of a later
/// frame. The scene is named after the last part. A missing scene completes too, with an invalid handle and a log line.
class SceneLoading : public Operation {
public:
    SceneLoading(std::string path, SceneMode mode);
    void Finish() override;
    bool IsReady() override { return !mSource || mSource->IsDone(); }
    float Progress() const override;
    SceneHandle Result() const { return mResult; }

private:
    std::string mPath;
    std::shared_ptr<AssetLoading> mSource;
    SceneMode mMode;
    bool mBegun = false;
    SceneHandle mResult;
};

std::shared_ptr<SceneLoading> LoadSceneLater(std::string path, SceneMode mode = SceneMode::Additive);

/// Null when no loaded scene has that name, or when it is the only one: the last scene stays.
std::shared_ptr<Operation> UnloadSceneLater(const std::string& name);

}  // namespace engine
