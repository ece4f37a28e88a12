/*
 * Draws a camera of the scene into a square texture and shows that in a widget; the formation
 * variant also turns screen points into places in the picture.
 */
#include "client/widgets/UIRenderTexture.h"

#include "client/ui/UIRootLua.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void UIRenderTexture::Show(int size) {
    renderTexture = std::make_shared<engine::RenderTexture>(size, size, 16);
    mCamera->targetTexture = renderTexture;
    mTexture->SetMainTexture(renderTexture);
    // Last, once the camera has its target.
    mCamera->GetNode().SetActive(true);
}

void UIRenderTexture::OnDestroy() {
    // Without the texture the camera would draw over the screen.
    if (renderTexture && mCamera && mCamera->targetTexture == renderTexture) mCamera->GetNode().SetActive(false);
    renderTexture = nullptr;
}

void UIFormationRenderTexture::OnStart() {
    Instance = this;
    Show(mRenderTextureSize);
    const auto corners = mTexture->WorldCorners();
    const auto camera = UIRootLua::Instance->GetUICamara();
    mLeftBottom = camera->WorldToScreen(corners[engine::BottomLeft]);
    mDistance = camera->WorldToScreen(corners[engine::TopRight]) - mLeftBottom;
}

glm::vec3 UIFormationRenderTexture::ViewPos(glm::vec3 screenPos) const {
    // With the corner at (100, 50) and a size of 400 by 400, the point (300, 250) gives (0.5,
    // 0.5). Points outside the widget fall outside 0 to 1.
    return {glm::vec2(screenPos - mLeftBottom) / glm::vec2(mDistance), 0};
}

}  // namespace client
