#pragma once

#include <cstdint>

#include "client/core/Singleton.h"

namespace client {

enum class eFightStage : std::int32_t { None, Prepare, Fight };

/// The stage of the fight and the scene, as scripts have set them. Begins anew with the start-up scene.
class TarvoSceneManager : public Singleton<TarvoSceneManager> {
public:
    eFightStage GetFightStage() const { return mFightStage; }
    void SetFightStage(eFightStage stage) { mFightStage = stage; }

    /// The number that the scripts gave the set of scenes that they asked for last; -1 before the first.
    std::int32_t SceneId = -1;

private:
    eFightStage mFightStage = eFightStage::None;
};

}  // namespace client
