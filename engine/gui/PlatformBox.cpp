/*
 * Draws the front question of a simulated plugin as a modal box with a button for each answer, and
 * hands the index of the chosen one back to the plugin. A GUI pass without a question closes a box
 * that is still open and turns the back key into a platform call. With another kind of plugin
 * nothing is drawn or called.
 */
#include "engine/gui/PlatformBox.h"

#include <imgui_internal.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/platform/SimulatedPlugin.h"

namespace engine {
namespace {

constexpr const char* Name = "Platform";
/// In heights of the screen, as the windows of a game are.
constexpr float FontSize = 0.036f, Space = 0.015f, Width = 0.7f;

SimulatedPlugin* Simulated() {
    return dynamic_cast<SimulatedPlugin*>(&Plugin::Current());
}

/// The middle of the screen, or as near to it as the finger leaves room.
float Top(float height, float finger, float screen) {
    constexpr float Gap = 20;
    const float top = (screen - height) / 2;
    // On a screen of 1000 a box of 200 starts at 400. A finger at 450 pushes it down to 470, one
    // at 550 up to 330; at the limits, 380 and 620, the place is 400 again, so it never leaps.
    if (finger < top - Gap || finger > top + height + Gap) return top;
    return finger > screen / 2 ? finger - Gap - height : finger + Gap;
}

}  // namespace

void PlatformBox::OnCreate() {
    if (SimulatedPlugin* plugin = Simulated()) plugin->ShowQuestions();
}

void PlatformBox::OnGui() {
    // Done before the returns, so that the value is always that of the last pass: the key that
    // ends typing may have cleared WantsText by now.
    const bool wasTyping = std::exchange(mIsTyping, Input::Current().WantsText());
    SimulatedPlugin* plugin = Simulated();
    if (!plugin) return;
    // Leaves before the Escape below: a key that answers a question must not call "exit" too.
    if (plugin->IsAsking()) return Show(*plugin);
    // Whatever asked has gone.
    if (ImGui::IsPopupOpen(Name)) ImGui::ClosePopupToLevel(0, false);
    if (Input::Current().IsPressed(Key::Escape) && !wasTyping) plugin->Call(PluginCall::DoSdk, "exit");
}

void PlatformBox::Show(SimulatedPlugin& plugin) {
    const SimulatedPlugin::Question& question = plugin.Questions().front();
    GuiFont& font = Gui::Current().Font();
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    ImFont* letters = font.OfSize(std::round(FontSize * screen.y));
    font.Use(question.title);
    for (const std::string& answer : question.answers) font.Use(answer);
    if (!font.IsReady()) return;

    const InputState& input = Input::Current().All();
    if (!ImGui::IsPopupOpen(Name)) {
        ImGui::OpenPopup(Name);
        Input::Current().CancelTouches();
        // Taken once, at opening, so the box keeps its place while the pointer moves on.
        mFinger = {input.GetPointer().position.x, screen.y - input.GetPointer().position.y};
    }
    std::optional<std::size_t> chosen;
    ImGui::PushFont(letters);
    const float space = Space * screen.y;
    // Set before the height is reckoned and the box begins, as both read the style.
    for (const ImGuiStyleVar var : {ImGuiStyleVar_WindowPadding, ImGuiStyleVar_FramePadding, ImGuiStyleVar_ItemSpacing})
        ImGui::PushStyleVar(var, {space, space});
    // The GUI knows it only once the box was seen, which would then jump.
    const float height = 2 * space + ImGui::CalcTextSize(question.title.c_str()).y +
                         float(question.answers.size()) * ImGui::GetFrameHeightWithSpacing();
    ImGui::SetNextWindowPos({screen.x / 2, Top(height, mFinger.y, screen.y)}, ImGuiCond_Always, {0.5f, 0});
    if (ImGui::BeginPopupModal(Name, nullptr, ImGuiWindowFlags_AlwaysAutoResize | ImGuiWindowFlags_NoTitleBar)) {
        ImGui::TextUnformatted(question.title.c_str());
        const float width = std::max(Width * screen.y, ImGui::GetItemRectSize().x);
        for (std::size_t i = 0; i < question.answers.size(); ++i)
            if (ImGui::Button(question.answers[i].c_str(), {width, 0})) chosen = i;
        if (input.IsPressed(Key::Escape)) chosen = question.answers.size() - 1;
        if (chosen) ImGui::CloseCurrentPopup();
        ImGui::EndPopup();
    }
    ImGui::PopStyleVar(3);
    ImGui::PopFont();
    // Comes last, since question refers into the plugin's own list and the box reads it up to
    // here.
    if (chosen) plugin.Decide(*chosen);
}

}  // namespace engine
