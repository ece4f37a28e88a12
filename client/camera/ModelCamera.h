#pragma once

#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Holds the cameras that draw figures in windows.
class ModelCamera : public engine::Component {
public:
    static inline engine::Ref<ModelCamera> Instance;

    std::vector<engine::Ref<engine::Camera>> caCameraList;

    /// The first one whose node is switched on.
    engine::Ref<engine::Camera> GetCamara() const;

protected:
    void OnCreate() override { Instance = this; }

private:
    BOOST_DESCRIBE_CLASS(ModelCamera, (Component), (caCameraList), (), ())
};

/// Beside the camera of the canvas on which players draw.
class DrawCamera : public engine::Component {
public:
    static inline engine::Ref<DrawCamera> Instance;

    engine::Ref<engine::Camera> mainCamera;

protected:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(DrawCamera, (Component), (mainCamera), (), ())
};

}  // namespace client
