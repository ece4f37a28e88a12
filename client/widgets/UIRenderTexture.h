#pragma once

#include <memory>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
class RenderTexture;
class WidgetTexture;
}  // namespace engine

namespace client {

/// Shows in a widget what a camera of the scene sees.
class UIRenderTexture : public engine::Component {
public:
    engine::Ref<engine::WidgetTexture> mTexture;
    engine::Ref<engine::Camera> mCamera;

protected:
    void OnStart() override { Show(1024); }
    void OnDestroy() override;
    void Show(int size);

private:
    std::shared_ptr<engine::RenderTexture> renderTexture;

    BOOST_DESCRIBE_CLASS(UIRenderTexture, (Component), (mTexture, mCamera), (), ())
};

/// Shows the formation of a fight, where fingers point at units in the picture.
class UIFormationRenderTexture : public UIRenderTexture {
public:
    static inline engine::Ref<UIFormationRenderTexture> Instance;

    int mRenderTextureSize = 1024;
    /// Do nothing; templates may set them.
    float mViewWidth = 0, mViewHeight = 0, mRatio = 1;

    /// A point of the screen in the picture, from (0, 0) to (1, 1).
    glm::vec3 ViewPos(glm::vec3 screenPos) const;

protected:
    /// Measures the widget: the window has its place only now.
    void OnStart() override;

private:
    // The corner and the size of the widget on the screen.
    glm::vec3 mLeftBottom{0}, mDistance{0};

    BOOST_DESCRIBE_CLASS(UIFormationRenderTexture, (UIRenderTexture),
                         (mRenderTextureSize, mViewWidth, mViewHeight, mRatio), (), ())
};

}  // namespace client
