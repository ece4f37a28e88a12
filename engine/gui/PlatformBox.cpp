#include "engine/gui/PlatformBox.h"

#include <imgui.h>

#include <utility>

#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/platform/SimulatedPlugin.h"

namespace engine {
namespace {

SimulatedPlugin* Simulated() {
    return dynamic_cast<SimulatedPlugin*>(&Plugin::Current());
}

}  // namespace

void PlatformBox::OnCreate() {
    if (SimulatedPlugin* plugin = Simulated()) plugin->ShowQuestions();
}

void PlatformBox::OnGui() {
    SimulatedPlugin* plugin = Simulated();
    if (!plugin) return;
    if (!plugin->IsAsking()) {
        // Not while somebody types into the console or the inspector.
        const Input& input = Input::Current();
        if (input.IsPressed(Key::Escape) && !input.IsTextCovered()) plugin->Call(PluginCall::DoSdk, "exit");
        return;
    }
    const SimulatedPlugin::Question& question = plugin->Questions().front();
    // New characters can be drawn from the next frame on.
    if (std::exchange(mTitle, question.title) != question.title) {
        Gui::Current().Text(question.title);
        for (const std::string& answer : question.answers) Gui::Current().Text(answer);
        return;
    }
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    ImGui::SetNextWindowPos({screen.x / 2, screen.y / 2}, ImGuiCond_Always, {0.5f, 0.5f});
    std::optional<std::size_t> chosen;
    if (ImGui::Begin("Platform", nullptr, ImGuiWindowFlags_AlwaysAutoResize | ImGuiWindowFlags_NoCollapse)) {
        ImGui::TextUnformatted(Gui::Current().Text(question.title));
        for (std::size_t i = 0; i < question.answers.size(); ++i)
            if (ImGui::Button(Gui::Current().Text(question.answers[i]), {300, 0})) chosen = i;
        // The second tap of a double tap was meant for whatever asked.
        if (ImGui::GetIO().MouseClickedLastCount[0] > 1) chosen.reset();
    }
    ImGui::End();
    if (chosen) plugin->Decide(*chosen);
}

}  // namespace engine
