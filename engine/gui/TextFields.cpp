#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/gui/ControlLook.h"
#include "engine/gui/Gui.h"

namespace engine::gui {
namespace {

static_assert(IMGUI_VERSION_NUM == 18600, "This file writes into the library's own state: see whether it is new");

/// The GUI library keeps a text of its own while it is typed.
void Replace(ImGuiInputTextState& state, const std::string& text) {
    state.TextW.resize(static_cast<int>(text.size()) + 1);
    state.CurLenW = ImTextStrFromUtf8(state.TextW.Data, state.TextW.Size, text.c_str(), nullptr);
    state.TextA.resize(static_cast<int>(text.size()) + 1);
    std::memcpy(state.TextA.Data, text.c_str(), text.size() + 1);
    state.CurLenA = static_cast<int>(text.size());
    state.TextAIsValid = true;
    state.CursorClamp();
}

/// What the GUI library makes of a text: characters beyond 16 bits are lost.
std::string Narrowed(const std::string& text) {
    std::vector<ImWchar> wide(text.size() + 1);
    ImTextStrFromUtf8(wide.data(), static_cast<int>(wide.size()), text.c_str(), nullptr);
    std::string narrowed(3 * wide.size(), '\0');
    ImTextStrToUtf8(narrowed.data(), static_cast<int>(narrowed.size()), wide.data(), nullptr);
    return narrowed.c_str();
}

int Grow(ImGuiInputTextCallbackData* data) {
    auto& text = *static_cast<std::string*>(data->UserData);
    if (data->EventFlag == ImGuiInputTextFlags_CallbackResize) {
        text.resize(static_cast<std::size_t>(data->BufTextLen));
        data->Buf = text.data();
    }
    return 0;
}

constexpr const char* FieldName = "##";
ImGuiID FieldId(ImGuiID scope) {
    return ImHashStr(FieldName, 0, scope);
}

/// Nothing can happen to a field in this pass: no finger is near, and nobody types or goes from one to the next.
bool Rests(const ImRect& box) {
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    return !context.ActiveId && !context.NavActivateInputId && !context.NavAnyRequest && !Pass().focusesNext &&
           !ImGui::IsMouseHoveringRect(box.Min, box.Max);
}

/// Most fields rest, and the library takes its time for each: such a line is drawn without it.
void DrawResting(const std::string& text, const ImRect& box, const GuiStyle& style, float top) {
    if (!Pass().Shows(text, box)) return;
    const ImVec4 cut(box.Min.x, box.Min.y, box.Max.x, box.Max.y);
    DrawGround(box, GroundOf(style, GuiStyle::Normal));
    Write(box.Min + ImVec2(Padding, top), text, style, ToColor(LookOf(style, GuiStyle::Normal).text), LineHeight(style),
          &cut);
}

/// Lets the library draw the field, and gives back what it makes of the text.
std::string ShowField(const std::string& text, const ImRect& box, const GuiStyle& style, float top,
                      ImGuiInputTextFlags flags) {
    ImGuiContext& context = *ImGui::GetCurrentContext();
    const ImGuiID id = ImGui::GetID(FieldName);
    const bool takesKeyboard = std::exchange(Pass().focusesNext, false) && context.ActiveId != id;
    if (!Pass().Shows(text, box) && !takesKeyboard && context.ActiveId != id) return text;
    if (takesKeyboard) {
        context.NavActivateInputId = id;
        context.NavActivateFlags = ImGuiActivateFlags_TryToPreserveState;
    }
    if (ImGuiInputTextState* state = ImGui::GetInputTextState(id)) {
        if (context.ActiveId == id && state->TextAIsValid && text != state->TextA.Data) Replace(*state, text);
        // Otherwise the cursor goes to the start when a line that is typed becomes an area.
        state->Stb.single_line = !(flags & ImGuiInputTextFlags_Multiline);
    }

    Gui::Current().Font().Use(text);
    const GuiStyle::State look = context.ActiveId == id ? GuiStyle::Focused : GuiStyle::Normal;
    ImGui::PushFont(FontOf(style));
    ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {Padding, top});
    ImGui::PushStyleColor(ImGuiCol_FrameBg, PlainGround(style, look));
    ImGui::PushStyleColor(ImGuiCol_Text, ToColor(LookOf(style, look).text));
    ImGui::GetCurrentWindow()->DC.CursorPos = box.Min;
    std::string result = text;
    ImGui::InputTextEx(FieldName, nullptr, result.data(), static_cast<int>(result.capacity() + 1), box.GetSize(),
                       flags | ImGuiInputTextFlags_CallbackResize, Grow, &result);
    ImGui::PopStyleColor(2);
    ImGui::PopStyleVar();
    ImGui::PopFont();

    if (takesKeyboard) {
        context.NavActivateInputId = 0;
        if (context.InputTextState.ID == id) context.InputTextState.ClearSelection();
    }
    // The library would bring back the text from before the typing.
    if (ImGui::IsKeyPressed(ImGui::GetKeyIndex(ImGuiKey_Escape))) result = text;
    return result;
}

/// The text with what was typed. One that nobody has changed stays as it is, whatever the library lost of it.
std::string Accept(std::string result, const std::string& text) {
    if (result == text) return result;
    // The library may leave a 0 behind a text that got shorter.
    result.resize(std::strlen(result.c_str()));
    return result == Narrowed(text) ? text : result;
}

std::string Edit(const std::string& text, const ImRect& box, const GuiStyle& style, ImGuiInputTextFlags flags) {
    const ImGuiID scope = Pass().NextId();
    Pass().Touchable(box);
    const bool isLine = !(flags & ImGuiInputTextFlags_Multiline);
    const float top = isLine ? std::max((box.GetHeight() - LineHeight(style)) / 2, 0.0f) : Padding;
    if (isLine && Rests(box)) {
        DrawResting(text, box, style, top);
        return text;
    }
    ImGui::PushOverrideID(scope);
    std::string result = Accept(ShowField(text, box, style, top, flags), text);
    ImGui::PopID();
    if (result != text) ++Pass().edits;
    return result;
}

}  // namespace

std::string TextField(const std::string& text, const Place& place, const GuiStyle& style) {
    return Edit(text, Pass().Take(place, 0, true, ControlHeight(style), style.margin), style, 0);
}

std::string TextArea(const std::string& text, const Place& place, const GuiStyle& style) {
    const auto lines = std::clamp<std::ptrdiff_t>(std::count(text.begin(), text.end(), '\n') + 1, 2, 10);
    const float height = LineHeight(style) * static_cast<float>(lines) + 2 * Padding;
    return Edit(text, Pass().Take(place, 0, true, height, style.margin), style, ImGuiInputTextFlags_Multiline);
}

void FocusNextField() {
    Pass().focusesNext = true;
}

std::optional<std::string> TypedText() {
    const ImGuiID id = FieldId(Pass().PeekId());
    const ImGuiInputTextState* state = ImGui::GetInputTextState(id);
    if (!state || !state->TextAIsValid || ImGui::GetActiveID() != id) return {};
    return state->TextA.Data;
}

void SetCursor(int position) {
    ImGuiInputTextState& state = ImGui::GetCurrentContext()->InputTextState;
    state.Stb.cursor = position;
    state.ClearSelection();
    state.CursorClamp();
    state.CursorFollow = true;
}

void ReleaseKeyboard() {
    ImGui::ClearActiveID();
    ImGui::GetIO().ClearInputCharacters();
}

}  // namespace engine::gui
