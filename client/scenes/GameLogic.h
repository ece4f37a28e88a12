#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

#include "client/render/TarvoScene.h"
#include "engine/base/Signal.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// The root of a game scene. Scripts hear that their scenes stand only if one of them has it.
class GameLogic : public engine::Component {
public:
    /// The logic of the scene that was shown last.
    static inline engine::Ref<GameLogic> Instance;

    /// Emitted when a set of scenes stands, with the number that the scripts gave it.
    static inline engine::Signal<std::int32_t> onLoadOver;
    static inline engine::Signal<> onDestroyed;

    engine::Ref<engine::Node> MainCamera;
    engine::Ref<engine::Node> MainLight;
    /// The component that keeps the scene's shadows.
    engine::Ref<TarvoScene> Scene;

    void LoadOver();
    /// Moves the scene and turns it by degrees about the vertical.
    void UpdatePostion(glm::vec3 position, float direction);

protected:
    void OnDestroy() override { onDestroyed(); }

private:
    BOOST_DESCRIBE_CLASS(GameLogic, (Component), (MainCamera, MainLight, Scene), (), ())
};

}  // namespace client
