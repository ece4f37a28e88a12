#pragma once

#include <boost/describe/class.hpp>
#include <memory>

#include "engine/object/Component.h"

namespace engine {
class MeshRenderer;
class RenderTexture;
}  // namespace engine

namespace client {

/// Turns the present windows like a page, away from those that come. Its quad covers the screen; the material bends the
/// picture "_MainTex" by "_Param", from 0 to 1.
class Flip : public engine::Component {
public:
    /// Call it before the windows change.
    void SetFlip();
    /// Fits the quad to the screen.
    void Fix();
    void ScreenSizeChanged() { Fix(); }

protected:
    void OnCreate() override;
    void OnEnable() override { Fix(); }
    void OnFrame() override;

private:
    engine::Ref<engine::MeshRenderer> mr;
    /// The page, while it turns.
    std::shared_ptr<engine::RenderTexture> rt;
    float currentTime = 0;

    BOOST_DESCRIBE_CLASS(Flip, (Component), (SetFlip, ScreenSizeChanged), (), ())
};

}  // namespace client
