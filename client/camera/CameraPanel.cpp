/*
 * Draws a small panel for trying out virtual cameras: it picks one, sets the style and length of
 * the blend, and sets off a shake. OnStart makes a mark for each virtual camera found below
 * `cameras`, and OnLate keeps the marks on their views.
 */
#include "client/camera/CameraPanel.h"

#include <imgui.h>

#include "client/camera/CameraShake.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/gui/Gui.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"

namespace client {

using engine::CameraBlend;
using engine::Node;
using engine::Ref;

void CameraPanel::OnStart() {
    for (const auto camera : cameras->GetAllBelow<engine::VirtualCamera>(engine::Search::All)) {
        const Ref<Node> copy = engine::Instantiate(*mark, mark->Parent());
        // The copy is switched on explicitly, so the template itself may stay hidden.
        copy->SetActive(true);
        mMarks[camera] = copy;
    }
}

void CameraPanel::OnLate() {
    for (const auto& [camera, node] : mMarks) {
        const engine::CameraView view = camera->View();
        node->SetPosition(view.position);
        node->SetRotation(view.rotation);
    }
}

void CameraPanel::OnGui() {
    // The pivot {0, 1} pins the lower left corner: on a display 1080 high it sits at (10, 1070).
    // It applies on first use only, so the window can be dragged.
    ImGui::SetNextWindowPos({10, ImGui::GetIO().DisplaySize.y - 10}, ImGuiCond_FirstUseEver, {0, 1});
    if (ImGui::Begin("Cameras", nullptr, ImGuiWindowFlags_AlwaysAutoResize)) {
        for (const Ref<Node> camera : cameras->Children()) {
            const bool isShown = brain->Shown() && &brain->Shown()->GetNode() == camera.Get();
            if (!ImGui::RadioButton(engine::Gui::Current().Text(camera->Name()), isShown)) continue;
            // Off first, so that a camera already active is activated anew; switching it on alone
            // would not change its state.
            camera->SetActive(false);
            camera->SetActive(true);
        }
        CameraBlend& blend = brain->defaultBlend;
        const auto& styles = engine::Types::All().Find(typeid(CameraBlend::Style))->enumerators;
        // The style serves as an index here, so the enumerators have to run from 0 without gaps
        // and in order.
        if (ImGui::BeginCombo("Blend", styles[static_cast<std::size_t>(blend.style)].name.c_str())) {
            for (const engine::Enumerator& row : styles)
                if (ImGui::Selectable(row.name.c_str())) blend.style = static_cast<CameraBlend::Style>(row.value);
            ImGui::EndCombo();
        }
        ImGui::SliderFloat("Seconds", &blend.time, 0, 5);
        if (ImGui::Button("Shake")) Shake();
    }
    // ImGui wants End() even when Begin() returned false, whereas EndCombo() belongs only to an
    // open combo.
    ImGui::End();
}

void CameraPanel::Shake() const {
    // The shake sits on the brain's node; without one the button does nothing.
    if (const auto shake = brain->GetNode().Get<CameraShake>())
        shake->Shake({.vAllTime = 0.8f,
                      .shakeType = ShakeType::LocalPosition,
                      .numberOfShakes = 5,
                      .shakeAmount = {0.1f, 0.2f, 0},
                      .rotationAmount = {0, 0, 2},
                      .distance = 0.5f});
}

}  // namespace client
