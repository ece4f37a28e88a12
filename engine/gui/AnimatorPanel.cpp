/*
 * Builds a window that reads an animator afresh in each pass and writes back only what the user
 * changes. A combo box picks the animator among those that the world finds. The sections for
 * layers, parameters and triggers run only once one is chosen, because they use it without a
 * check. Registering the types of the GUI folder is done here too.
 */
#include "engine/gui/AnimatorPanel.h"

#include <imgui.h>

#include "engine/gui/FramePanel.h"
#include "engine/gui/Gui.h"
#include "engine/gui/GuiStyle.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"

namespace engine {
namespace {

const char* Shown(const std::string& text) {
    return Gui::Current().Text(text);
}

/// A choice in a list. True when the user takes it.
bool Choice(const std::string& text, bool isChosen) {
    return ImGui::Selectable(Shown(text), isChosen);
}

}  // namespace

void AnimatorPanel::OnGui() {
    // The pivot {1, 0} places the top right corner 10 pixels in from the display's edges, on first
    // use only, so a window that the user moved stays put.
    ImGui::SetNextWindowPos({ImGui::GetIO().DisplaySize.x - 10, 10}, ImGuiCond_FirstUseEver, {1, 0});
    if (ImGui::Begin("Animator", nullptr, ImGuiWindowFlags_AlwaysAutoResize)) {
        ImGui::PushItemWidth(130);
        ChooseAnimator();
        if (animator) {
            ImGui::SliderFloat("speed", &animator->speed, 0, 2);
            ShowLayers();
            ShowParameters();
            ShowTriggers();
        }
        ImGui::PopItemWidth();
    }
    // Needed even when Begin returned false for a collapsed window.
    ImGui::End();
}

void AnimatorPanel::ChooseAnimator() {
    // A closed combo box must not reach EndCombo.
    if (!ImGui::BeginCombo("of", animator ? Shown(animator->GetNode().Name()) : "")) return;
    for (const Ref<Animator> other : World::Current().FindAll<Animator>()) {
        // Nodes may share a name; the id keeps their entries apart.
        ImGui::PushID(static_cast<int>(other.Id()));
        if (Choice(other->GetNode().Name(), other == animator)) animator = other;
        ImGui::PopID();
    }
    ImGui::EndCombo();
}

void AnimatorPanel::ShowLayers() {
    for (int layer = 0; layer < animator->LayerCount(); ++layer) {
        const AnimatorController::Layer& source = animator->Controller()->layers[static_cast<std::size_t>(layer)];
        // A copy, so that the loop below compares with the same name even after a choice has
        // started a fade.
        const std::string current = animator->CurrentState(layer).name;
        // Each slider has the label "##weight", so only the pushed index tells the layers apart.
        ImGui::PushID(layer);
        float weight = animator->LayerWeight(layer);
        ImGui::SetNextItemWidth(60);
        if (ImGui::SliderFloat("##weight", &weight, 0, 1, "%.2f")) animator->SetLayerWeight(layer, weight);
        ImGui::SameLine();
        if (ImGui::BeginCombo(Shown(source.name), Shown(current))) {
            for (const auto& state : source.states)
                if (Choice(state.name, state.name == current)) animator->CrossFade(state.name, 0.2f, layer);
            ImGui::EndCombo();
        }
        ImGui::PopID();
    }
}

void AnimatorPanel::ShowParameters() {
    for (const AnimatorController::Parameter& parameter : animator->Parameters()) {
        const char* name = Shown(parameter.name);
        switch (parameter.kind) {
            case AnimatorController::ParameterKind::Integer: {
                int value = animator->Integer(parameter.name);
                if (ImGui::InputInt(name, &value)) animator->SetInteger(parameter.name, value);
                break;
            }
            case AnimatorController::ParameterKind::Real: {
                float value = animator->Real(parameter.name);
                if (ImGui::SliderFloat(name, &value, 0, 1)) animator->SetReal(parameter.name, value);
                break;
            }
            case AnimatorController::ParameterKind::Switch: {
                bool value = animator->Switch(parameter.name);
                if (ImGui::Checkbox(name, &value)) animator->SetSwitch(parameter.name, value);
                break;
            }
            // Has no value to show; ShowTriggers makes a button of it.
            case AnimatorController::ParameterKind::Trigger:
                break;
        }
    }
}

void AnimatorPanel::ShowTriggers() {
    constexpr float width = 300;
    // Starting at the full width makes the first button begin a line of its own.
    float end = width;  // the right edge of the last button: as many as fit share a line
    for (const AnimatorController::Parameter& parameter : animator->Parameters()) {
        if (parameter.kind != AnimatorController::ParameterKind::Trigger) continue;
        const char* name = Shown(parameter.name);
        if (end + ImGui::CalcTextSize(name).x < width) ImGui::SameLine();
        if (ImGui::Button(name)) animator->SetTrigger(parameter.name);
        // Example: a button that ends at 180 gives 200. A name 90 wide then stays on the line, as
        // 290 < 300; one 110 wide starts a new line.
        end = ImGui::GetItemRectMax().x - ImGui::GetWindowPos().x + 20;
    }
}

void RegisterGuiTypes(Types& types) {
    types.Add<AnimatorPanel>();
    types.Add<FramePanel>();
    types.Add<TextPlace>();
    types.Add<GuiStyle::Look>("GuiStyle.Look");
    types.Add<GuiStyle>();
    types.Add<GuiSkin>();
}

}  // namespace engine
