#pragma once

#include <memory>

#include "client/ui/fit/ScreenFit.h"

namespace engine {
class MeshRenderer;
class RenderTexture;
}  // namespace engine

namespace client {

/// Turns the present windows like a page, away from those that come. Its quad covers the screen; the material bends the
/// picture "_MainTex" by "_Param", from 0 to 1.
class Flip : public FollowingFit {
public:
    /// The page shows the last finished frame: call it before the windows change.
    void SetFlip();
    void Fix() override;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    engine::Ref<engine::MeshRenderer> mr;
    /// The page, while it turns.
    std::shared_ptr<engine::RenderTexture> rt;
    float currentTime = 0;

    BOOST_DESCRIBE_CLASS(Flip, (FollowingFit), (SetFlip), (), ())
};

}  // namespace client
