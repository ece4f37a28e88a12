/*
 * Lets the user pick one exhibit at a time from a small window and switches the matching camera
 * effects with it. OnStart hides all exhibits and shows the first; after that OnGui calls Show
 * when a button is pressed. Show compares the node's name with the table Extras and runs the
 * action of the row it finds.
 */
#include "client/render/GalleryPanel.h"

#include <imgui.h>

#include <algorithm>

#include "client/render/CameraStackData.h"
#include "client/render/CameraStackManager.h"
#include "client/render/OverdrawRendererFeature.h"
#include "engine/gui/Gui.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"

namespace client {

// One row of the table: the name of an exhibit's node, and what is switched with it. The same
// function is called for on and off, so it must undo for false what it did for true.
struct GalleryPanel::Extra {
    std::string_view exhibit;
    void (*set)(GalleryPanel& panel, CameraStackManager& stack, bool isOn);
};

const GalleryPanel::Extra GalleryPanel::Extras[] = {
    {"Radial blur",
     [](GalleryPanel&, CameraStackManager& stack, bool isOn) {
         if (isOn)
             stack.OnPlayRadialBlur(0.8f, 0.8f, 0.1f, 0.5f, 0.5f);
         else
             stack.OnResetRadialBlur();
     }},
    {"Distortion", [](GalleryPanel&, CameraStackManager& stack, bool isOn) { stack.DistortionFlag(isOn); }},
    {"Memory", [](GalleryPanel&, CameraStackManager& stack, bool isOn) { stack.SetMemoryFormatEnable(isOn); }},
    {"Overlay sky",
     [](GalleryPanel&, CameraStackManager& stack, bool isOn) { stack.OverlaySkyboxAlpha = isOn ? 1 : 0; }},
    {"Overdraw", [](GalleryPanel& panel, CameraStackManager&, bool isOn) { panel.ShowOverdraw(isOn); }},
};

void GalleryPanel::OnStart() {
    CameraStackManager::RuntimeInitializeModule()->FillResources(stack);
    for (const auto exhibit : exhibits->Children()) exhibit->SetActive(false);
    Show(exhibits->Child(0));
}

void GalleryPanel::Show(engine::Ref<engine::Node> exhibit) {
    // The old exhibit goes off before the new one comes on, so that two extras are not on
    // together. At the start mShown is null and the first round is skipped. Choosing the present
    // exhibit again turns it off and on, which starts it anew.
    for (const bool isOn : {false, true}) {
        const auto node = isOn ? exhibit : mShown;
        if (!node) continue;
        node->SetActive(isOn);
        const auto extra = std::ranges::find(Extras, node->Name(), &Extra::exhibit);
        if (extra != std::end(Extras)) extra->set(*this, *CameraStackManager::Instance, isOn);
    }
    mShown = exhibit;
}

void GalleryPanel::ShowOverdraw(bool isOn) {
    auto& features = viewer->GetNode().Get<engine::CameraPipelineData>()->m_OverrideRenderer->features;
    // The feature is kept in mOverdraw because switching off finds it in the list by its pointer.
    if (isOn)
        features.push_back(mOverdraw = std::make_shared<OverdrawRendererFeature>(opaqueMaterial, transparentMaterial));
    else
        std::erase(features, mOverdraw);
}

void GalleryPanel::OnGui() {
    // The pivot {1, 0} places the window by its top right corner: on a display 1920 wide, that
    // corner is at x 1910.
    ImGui::SetNextWindowPos({ImGui::GetIO().DisplaySize.x - 10, 10}, ImGuiCond_FirstUseEver, {1, 0});
    if (ImGui::Begin("Gallery", nullptr, ImGuiWindowFlags_AlwaysAutoResize))
        for (const auto exhibit : exhibits->Children())
            if (ImGui::RadioButton(engine::Gui::Current().Text(exhibit->Name()), exhibit == mShown)) Show(exhibit);
    // ImGui wants End after each Begin, even when Begin returned false.
    ImGui::End();
}

}  // namespace client
