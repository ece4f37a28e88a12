#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
}

namespace client {

/// Lets the player swing the camera of the fight between poses that an author has placed. The children of a group are
/// such key cameras. The first one is the hub; each two neighbours of the others make a triangle with it, and in there
/// the pose is a mixture of all three. A finger moves a point on the plane of the triangles.
class RoundFightCamera_N : public engine::Component {
public:
    static inline engine::Ref<RoundFightCamera_N> Intance;

    /// The real one.
    engine::Ref<engine::Camera> cam;
    /// For wide screens, and for those that are not.
    std::vector<engine::Ref<engine::Node>> camGroup;
    float dragSpeed = 1;
    bool isNoDrag = false;

    /// Moves by a step of a finger, in pixels. The camera follows only with `fixDrag`.
    void OnDrag(glm::vec3 dragdir, bool fixDrag);
    void ResetDragPos() { dragPos = dragProjectPos; }
    /// Goes to one of the first three key cameras. Throws std::out_of_range when there is none.
    void RestCam(int index);
    void RestCam(glm::vec3 camloc, glm::vec3 camrot);
    void ResetEdge();
    /// Tells the scripts where the camera stands.
    void CallLuaCameraParam() const;

protected:
    void OnCreate() override { Intance = this; }

private:
    struct View {
        glm::vec3 position;
        glm::quat rotation;
        float fov;
    };
    struct KeyCamera {
        View view;
        /// Its position, projected onto the plane.
        glm::vec3 projected;
    };
    /// The hub and two neighbours.
    struct Zone {
        const KeyCamera &hub, &left, &right;
        bool IsInside(glm::vec3 point) const;
    };

    static View Mix(const View& from, const View& to, float factor);
    void ChooseGroup();
    void GetCams();
    std::size_t ZoneCount() const { return mCameras.size() < 3 ? 0 : mCameras.size() - 2; }
    Zone GetZone(std::size_t index) const { return {mCameras[0], mCameras[index + 1], mCameras[index + 2]}; }
    glm::vec3 Project(glm::vec3 point) const;
    bool MoveInside();
    void MoveIn(const Zone& zone);
    void SlideAlong(const Zone& zone, glm::vec3 direction, float factor);
    void Follow(float factor);
    void SetFov(float fov);

    std::size_t nowIndex = 1;
    /// The key cameras of the group in use, as they stand now.
    std::vector<KeyCamera> mCameras;
    /// Normal of the plane, which goes through the origin.
    glm::vec3 aNormal{0};

    /// Where the finger has led, where it last was inside a zone, and the point that mTarget belongs to.
    glm::vec3 dragPos{0}, dragProjectPos{0}, tempPos{0};
    std::size_t zoneIndex = 0;
    /// The view that the camera is on its way to.
    View mTarget{};
    bool mHasTarget = false;

    BOOST_DESCRIBE_CLASS(RoundFightCamera_N, (Component), (cam, camGroup, dragSpeed, isNoDrag), (), ())
};

}  // namespace client
