/*
 * Shows a 3D model in a window for as long as the component is enabled. OnEnable has the object
 * manager create it, joins the background widget and the camera stack, and then gives the id to
 * the scripts; OnDisable undoes this. The overrides of ICustomForward tell for which camera, on
 * which layer and with which lens to draw, while the callbacks of the widget offset set the layer
 * mask of the renderers. CreateObj loads a model without the scripts.
 */
#include "client/widgets/UIPlayer.h"

#include <filesystem>

#include "client/core/GameLayer.h"
#include "client/objects/ObjManagerEx.h"
#include "client/render/CameraStackManager.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/RenderingLayers.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

using engine::Node;
using engine::Ref;

void UIPlayer::OnStart() {
    if (!UITexture) return;
    // Widgets without opacity are not drawn, and the model with them.
    UITexture->SetColor({0, 0, 0, 1 / 255.0f});
    if (!UITexture->MainTexture()) UITexture->SetMainTexture(std::make_shared<engine::Texture>(2, 2));
}

void UIPlayer::OnEnable() {
    GetNode().SetLocalEuler({0, 180, 0});
    if (objID == 0) objID = ObjManagerEx::Instance().CreatePlayerForUI(GetNode());
    mEnabled = true;
    if (UITexture)
        SetBackgroundWidget(UITexture);
    else
        MarkAsChanged();
    if (CameraStackManager::Instance) CameraStackManager::Instance->AddForward(*this);
    // The scripts may close the window at once.
    mLuaFunction.CallOrTell(&GetNode(), mLuaFunctionName, static_cast<double>(objID), Index);
}

void UIPlayer::OnDisable() {
    if (CameraStackManager::Instance) CameraStackManager::Instance->RemoveForward(*this);
    mEnabled = false;
    UnRegister();
    Clear();
    // The id is cleared before the manager is called, so the next OnEnable creates a new object.
    const std::uint64_t id = std::exchange(objID, 0);
    ObjManagerEx::Instance().RemoveObjForUI(id);
    ObjManagerEx::Instance().DeleteParentObjForUI(id);
}

void UIPlayer::OnRender(const std::shared_ptr<engine::Material>&, int layer) {
    // The same step of one that Layering takes: layer 3 gives 4, which leaves 0 to stand for none.
    SetMask(layer + 1);
}

void UIPlayer::OnRefreshSelf() {
    renders = GetNode().GetAllBelow<engine::Renderer>(engine::Search::All);
    layerOffset = true;
}

void UIPlayer::OnResetSelf() {
    // Must come before the clear, which forgets the renderers whose masks are taken back.
    SetMask(0);
    renders.clear();
}

void UIPlayer::SetMask(int layer) {
    for (const auto& renderer : renders)
        if (renderer)
            renderer->renderingLayerMask = engine::SetAdditionalRenderlayerMask(renderer->renderingLayerMask, layer);
}

bool UIPlayer::IsActive(const engine::Camera& camera) const {
    return BackgroundWidget && engine::WidgetCamera::Shows(camera, BackgroundWidget->GetNode());
}

int UIPlayer::Layering() const {
    const auto drawCall = BackgroundWidget ? BackgroundWidget->DrawCall() : nullptr;
    return drawCall ? drawCall->RenderingLayer() + 1 : 0;
}

bool UIPlayer::OverrideCamera(AddForwardsSettings& settings) const {
    // Filled in whether or not overrideCamera is set; only the result tells the caller.
    settings.restoreCamera = true;
    settings.orthographic = false;
    settings.sizeOrFov = fov;
    settings.nearClipPlane = nearClipPlane;
    settings.farClipPlane = farClipPlane;
    settings.offset = offset;
    return overrideCamera;
}

Ref<Node> UIPlayer::FindHideChildObject(Node& parent, const std::string& childName) {
    return parent.Name() == childName ? Ref<Node>(parent) : parent.FindChild(childName);
}

void UIPlayer::CreateObj(const std::string& path) {
    const Ref<Node> root = path.empty() ? nullptr : FindHideChildObject(GetNode(), rootName);
    if (!root) return;
    // A child "sword(Clone)" matches the path "models/sword.prefab", whose stem is "sword", and
    // nothing is loaded. With no child or several, the name stays empty and the model is loaded.
    const std::string shown = root->ChildCount() == 1 ? root->Child(0)->Name() : "";
    // A template may hold its model from the start.
    if (shown.substr(0, shown.rfind("(Clone)")) == std::filesystem::path(path).stem()) return;
    for (const auto& child : root->Children()) engine::Destroy(child);
    mModel.LoadNow(path, [this, root](Ref<Node> model) {
        model->SetParent(root, engine::Keep::LocalPose);
        model->SetLocalPosition(WeaponRootoffset);
        model->SetLocalScale(glm::vec3(1));
        model->SetLocalRotation({1, 0, 0, 0});
        // Done after SetParent, or the new model would miss the layer.
        root->SetLayerBelow(GAMELAYER::Number(GAMELAYER::UI));
        MarkAsChanged();
    });
}

}  // namespace client
