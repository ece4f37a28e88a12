#pragma once

#include "engine/object/Component.h"

namespace engine {
class CameraCart;
}

namespace client {

/// Beside a virtual camera that rides on a cart: the cart starts anew when the camera is switched on.
class VirCamActiveDollyCart : public engine::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Ref<engine::CameraCart> Cart() const;

    BOOST_DESCRIBE_CLASS(VirCamActiveDollyCart, (Component), (), (), ())
};

/// Beside the cart of a camera that introduces a fight: the fight gets ready when the cart arrives.
class VirCamDollyCartOver : public engine::Component {
protected:
    void OnFrame() override;

private:
    bool mWasOver = false;

    BOOST_DESCRIBE_CLASS(VirCamDollyCartOver, (Component), (), (), ())
};

}  // namespace client
