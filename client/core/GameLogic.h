#pragma once

#include <boost/describe/class.hpp>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace client {

/// The root of a game scene. What loads scenes sets the instance, and says when everything stands.
class GameLogic : public engine::Component {
public:
    static inline engine::Ref<GameLogic> Instance;

    engine::Ref<engine::Node> MainCamera;
    engine::Ref<engine::Node> MainLight;
    /// The component that keeps the scene's shadows.
    engine::Ref<engine::Component> Scene;

    /// The scene and its bundles are loaded: gets what a fight needs, then tells everybody.
    void LoadOver();
    /// The scene may be gone again by then.
    static void CreateSceneOver();
    /// Degrees about the vertical.
    void UpdatePostion(glm::vec3 position, float direction);

private:
    BOOST_DESCRIBE_CLASS(GameLogic, (Component), (MainCamera, MainLight, Scene), (), ())
};

}  // namespace client
