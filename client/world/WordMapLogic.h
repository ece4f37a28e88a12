#pragma once

#include "client/world/MapCamera.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// Moves a flat map and the camera over it, and hears of taps on its cells, whatever the MapCamera does.
class WordMapLogic : public engine::Component {
public:
    static inline engine::Ref<WordMapLogic> Instance;

    engine::Ref<engine::Camera> MyMapCamera;
    engine::Ref<engine::Node> TargetTrans;

    void SetDirection(glm::vec3 pos) { MapCamera::MoveMap(TargetTrans, pos); }
    /// Turns the camera there.
    void TestLookAt(glm::vec3 pos);
    /// How far a finger has been dragged over the map, which does not follow it.
    void UpdateInputDirection(glm::vec2) {}

protected:
    void OnCreate() override { Instance = this; }
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(WordMapLogic, (Component), (MyMapCamera, TargetTrans), (), ())
};

}  // namespace client
