#pragma once

#include <map>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
class SceneText;
}  // namespace engine

namespace client {

class BendControllerRadial;

/// The buttons of a flat map that bends away at the horizon: they stand on its ground, and those far away sink, fade
/// and shrink with it. Cells of the map lie on the layer "Default".
class MapCamera : public engine::Component {
public:
    static inline engine::Ref<MapCamera> Instance;

    engine::Ref<engine::Camera> cam;
    engine::Ref<BendControllerRadial> bendController;
    /// The parent of the buttons, which must not be tilted. The scripts are told of its points at the start.
    engine::Ref<engine::Node> btnPoints;
    /// Moves with the map.
    engine::Ref<engine::Node> TargetTrans;
    /// The buttons follow the map in each frame.
    bool isSetBtn = false;
    /// Taps count.
    bool isOpenMove = true;

    void SetDirection(glm::vec3 pos) { MoveMap(TargetTrans, pos); }
    /// Moves a target there, by its tween if it has one, and lets the buttons follow. Nothing moves without a
    /// MapCamera.
    static void MoveMap(engine::Ref<engine::Node> target, glm::vec3 pos);
    void SendWorlDMapMove(bool isopen) { isOpenMove = isopen; }
    /// The map has come to rest: the buttons are placed a last time.
    void SetbtnFuctionfalse();
    void PlaceBTN();
    /// A point of that space as it stands over the bent ground.
    glm::vec3 Bend(const engine::Node& space, glm::vec3 p) const;

    /// Maps a value from the range x to y to the range z to w.
    static float Remap(float v, glm::vec4 r);
    /// Keeps the map where there is something to see.
    static glm::vec3 LimitTargetPos(glm::vec3 p);
    static void LimitPos(engine::Ref<engine::Node> map);

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;
    void OnFrame() override;

private:
    /// The text of each button, if it has one.
    std::map<int, engine::Ref<engine::SceneText>> TextMeshs;

    BOOST_DESCRIBE_CLASS(MapCamera, (Component),
                         (cam, bendController, btnPoints, TargetTrans, isSetBtn, isOpenMove, SendWorlDMapMove,
                          SetbtnFuctionfalse, PlaceBTN, LimitPos),
                         (), ())
};

}  // namespace client
