#pragma once

#include <memory>

#include "engine/math/Types.h"

namespace engine {
class Material;
}

namespace client {

/// The scene's own sky and ambient light while actions show others. Actions that overlap share it: they are noted
/// before the first change, and given back once, at the latest before the next scene.
class SceneLook {
public:
    ~SceneLook();

    /// Before an action changes them. Whoever does keeps it.
    static std::shared_ptr<const SceneLook> Note();
    /// Does nothing while the scene has its own.
    static void GiveBack();
    /// Not given back yet.
    bool IsPresent() const { return present.lock().get() == this; }

private:
    SceneLook();

    static inline std::weak_ptr<const SceneLook> present;

    std::shared_ptr<engine::Material> mSkybox;
    engine::Color mAmbientLight;
};

}  // namespace client
