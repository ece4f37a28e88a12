#pragma once

#include <map>

#include "engine/object/Component.h"

namespace engine {
class CameraBrain;
class VirtualCamera;
}  // namespace engine

namespace client {

/// Tries out the virtual cameras of a stage: which one shows, how the picture gets there, and a shake.
class CameraPanel : public engine::Component {
public:
    engine::Ref<engine::CameraBrain> brain;
    /// The parent of the cameras that can be picked.
    engine::Ref<engine::Node> cameras;
    /// A copy of it stands wherever a virtual camera does.
    engine::Ref<engine::Node> mark;

protected:
    void OnStart() override;
    void OnLate() override;
    void OnGui() override;

private:
    void Shake() const;

    std::map<engine::Ref<engine::VirtualCamera>, engine::Ref<engine::Node>> mMarks;

    BOOST_DESCRIBE_CLASS(CameraPanel, (Component), (brain, cameras, mark), (), ())
};

}  // namespace client
