/*
 * Runs Dear ImGui in the loop's Gui phase and draws its result with the engine's renderer. Run
 * leads the frame: font and texture list are made ready, input is copied into ImGui, the
 * components' Gui hook fills the frame, and the finished windows then settle which touches and
 * keys are kept from the game. The draw lists become one mesh, whose parts Draw goes through in
 * the order in which FillMesh added them. ImGui counts y from the top, but pointer, cover and
 * scissor count it from the bottom, so it is flipped on the way.
 */
#include "engine/gui/Gui.h"

#include <imgui_internal.h>

#include <algorithm>
#include <stdexcept>

#include "engine/gui/ControlPass.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

// Set last in the constructor and cleared first in the destructor, so that the loop's callback
// does nothing once the Gui is gone.
Gui* current = nullptr;

// The constructor maps these keys and TakeInput reports them. The letters serve ImGui's shortcuts
// for select all, copy, paste, cut, redo and undo.
constexpr std::pair<ImGuiKey, Key> Keys[] = {{ImGuiKey_Tab, Key::Tab},
                                             {ImGuiKey_LeftArrow, Key::Left},
                                             {ImGuiKey_RightArrow, Key::Right},
                                             {ImGuiKey_UpArrow, Key::Up},
                                             {ImGuiKey_DownArrow, Key::Down},
                                             {ImGuiKey_PageUp, Key::PageUp},
                                             {ImGuiKey_PageDown, Key::PageDown},
                                             {ImGuiKey_Home, Key::Home},
                                             {ImGuiKey_End, Key::End},
                                             {ImGuiKey_Insert, Key::Insert},
                                             {ImGuiKey_Delete, Key::Delete},
                                             {ImGuiKey_Backspace, Key::Backspace},
                                             {ImGuiKey_Space, Key::Space},
                                             {ImGuiKey_Enter, Key::Return},
                                             {ImGuiKey_Escape, Key::Escape},
                                             {ImGuiKey_A, Key('a')},
                                             {ImGuiKey_C, Key('c')},
                                             {ImGuiKey_V, Key('v')},
                                             {ImGuiKey_X, Key('x')},
                                             {ImGuiKey_Y, Key('y')},
                                             {ImGuiKey_Z, Key('z')}};

const char* ReadClipboard(void*) {
    // ImGui gets a bare pointer, so the text must outlive the call; it holds until the next read.
    static std::string text;
    text = ThisDevice().clipboard();
    return text.c_str();
}

void WriteClipboard(void*, const char* text) {
    ThisDevice().setClipboard(text);
}

/// From pixels, counted from the top left, to the clip space.
glm::mat4 PixelProjection(glm::vec2 size) {
    // Maps x from 0..width to -1..1 and y from 0..height to 1..-1. At a height of 600, y = 150
    // gives -2 / 600 * 150 + 1 = 0.5.
    glm::mat4 matrix(1);
    matrix[0][0] = 2 / size.x;
    matrix[1][1] = -2 / size.y;
    matrix[3] = {-1, 1, 0, 1};
    return matrix;
}

}  // namespace

Gui& Gui::Current() {
    if (!current) throw std::logic_error("There is no immediate GUI.");
    return *current;
}

Gui::Gui(Loop& loop, float fontSize)
    : mContext(ImGui::CreateContext()),
      mFont(std::make_unique<GuiFont>(fontSize)),
      mControls(std::make_unique<gui::ControlPass>()),
      mMesh(std::make_unique<Mesh>()),
      mMaterial(std::make_unique<Material>(Shader::BuiltIn("Blended"))) {
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.LogFilename = nullptr;
    // Lets ImGui go beyond what 16-bit indices reach in one list: later commands then carry a
    // VtxOffset, which FillMesh adds to their indices.
    io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
    ImGui::GetStyle().Colors[ImGuiCol_ModalWindowDimBg] = {0, 0, 0, 0.6f};
    io.GetClipboardTextFn = ReadClipboard;
    io.SetClipboardTextFn = WriteClipboard;
    // ImGui looks into KeysDown at the number stored here, so each engine key in the table has to
    // fit into that array.
    for (const auto& [theirs, ours] : Keys) io.KeyMap[theirs] = static_cast<int>(ours);
    current = this;
    loop.Add(Phase::Gui, [] {
        if (current) current->Run();
    });
}

Gui::~Gui() {
    current = nullptr;
    Input::Current().SetCover({});
    Input::Current().SetTextInputOverGame(false);
    ImGui::DestroyContext(mContext);
}

const char* Gui::Text(const std::string& text) {
    mFont->Use(text);
    return text.c_str();
}

void* Gui::Image(std::shared_ptr<Texture> texture) {
    mTextures.push_back(std::move(texture));
    // The index in mTextures serves as ImGui's texture id, and Draw turns it back. Run starts the
    // list with the font alone, so 0 is the font and the frame's first image gets 1.
    return reinterpret_cast<void*>(mTextures.size() - 1);
}

void Gui::Run() {
    // Comes before NewFrame, which needs a built atlas and locks it against changes.
    mFont->Prepare();
    mTextures.assign(1, mFont->GetTexture());
    // NewFrame works out clicks and key presses from what stands in io, so io is filled first.
    TakeInput();
    ImGui::NewFrame();
    mControls->Begin();
    World::Current().Run(Hook::Gui);
    // A component that threw may have left a window open.
    ImGui::ErrorCheckEndFrameRecover(nullptr);
    ImGui::Render();
    // Done even when nothing is drawn, as the windows still take input then.
    CoverGame();
    if (const RenderDevice& device = RenderDevice::Current(); device.Draws() && device.IsVisible()) Draw();
}

void Gui::TakeInput() {
    const InputState& input = Input::Current().All();
    const glm::vec2 screen = ScreenSize();
    const Pointer& pointer = input.GetPointer();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {screen.x, screen.y};
    // ImGui needs a time step above zero, so a frame without length counts as 0.1 ms.
    io.DeltaTime = std::max(Time().unscaledDelta, 1e-4f);
    io.MousePos = {pointer.position.x, screen.y - pointer.position.y};
    // A finger that the system took away has pressed nothing.
    if (pointer.cancelled) io.MousePos = {-FLT_MAX, -FLT_MAX};
    io.MouseDown[0] = pointer.held;
    io.MouseWheelH = input.Scroll().x;
    io.MouseWheel = input.Scroll().y;
    for (const auto& [theirs, ours] : Keys) io.KeysDown[static_cast<int>(ours)] = input.IsHeld(ours);
    io.KeyShift = input.IsHeld(Key::Shift);
    io.KeyCtrl = input.IsHeld(Key::Control);
    io.KeyAlt = input.IsHeld(Key::Alt);
    io.AddInputCharactersUTF8(Text(input.Text()));
}

void Gui::CoverGame() const {
    const glm::vec2 screen = ScreenSize();
    // ImGui uses -1 for a request that was not made, which would pass as true; hence the
    // comparison with 1.
    const bool hasQuestion = ImGui::GetTopMostPopupModal(), isTypedInto = mContext->WantTextInputNextFrame == 1;
    Input::Cover all{.takesKeys = hasQuestion || isTypedInto};
    const auto cover = [&](const ImRect& place) {
        // On a screen 600 high, a place from 100 to 150 below the top starts 600 - 150 = 450 above
        // the bottom.
        all.places.push_back({place.Min.x, screen.y - place.Max.y, place.GetWidth(), place.GetHeight()});
    };
    if (hasQuestion) cover({{0, 0}, {screen.x, screen.y}});
    for (const ImGuiWindow* window : mContext->Windows)
        if (window->Active && !window->Hidden && !(window->Flags & ImGuiWindowFlags_NoMouseInputs) &&
            !mControls->IsGround(*window))
            cover(window->Rect());
    for (const ImRect& place : mControls->OnGround()) cover(place);
    Input::Current().SetCover(std::move(all));
    // In the frame of a tap on something else, the field is still typed into.
    const bool isLeft = mContext->ActiveId != mContext->InputTextState.ID;
    Input::Current().SetTextInputOverGame(isTypedInto && !isLeft);
}

void Gui::FillMesh() {
    MeshData& mesh = mMesh->Edit();
    mesh.Clear();
    const ImDrawData& data = *ImGui::GetDrawData();
    for (int i = 0; i < data.CmdListsCount; ++i) {
        const ImDrawList& list = *data.CmdLists[i];
        // Each list numbers its vertices from 0, but all share one mesh. After 200 vertices of
        // earlier lists, index 5 of a command with VtxOffset 0 becomes 205.
        const auto firstVertex = static_cast<std::uint32_t>(mesh.positions.size());
        for (const ImDrawVert& vertex : list.VtxBuffer) {
            mesh.positions.emplace_back(vertex.pos.x, vertex.pos.y, 0);
            mesh.uvs.emplace_back(vertex.uv.x, vertex.uv.y);
            const ImU32 color = vertex.col;
            // Red is in the lowest byte and alpha in the highest: 0x80FF0000 becomes 0, 0, 255,
            // 128.
            mesh.colors.emplace_back(color & 255, color >> 8 & 255, color >> 16 & 255, color >> 24);
        }
        for (const ImDrawCmd& command : list.CmdBuffer) {
            // Every command gets a part, even an empty one, because Draw counts parts by counting
            // commands.
            mesh.parts.push_back({static_cast<std::uint32_t>(mesh.indices.size()), command.ElemCount});
            for (unsigned k = 0; k < command.ElemCount; ++k)
                mesh.indices.push_back(firstVertex + command.VtxOffset +
                                       list.IdxBuffer[static_cast<int>(command.IdxOffset + k)]);
        }
    }
}

void Gui::Draw() {
    static const PropertyId mainTexture = "_MainTex";
    FillMesh();
    RenderContext& context = RenderPipeline::Current().Context();
    const RenderContext::State before = context.Save();
    const glm::vec2 screen = ScreenSize();
    context.SetTarget(RenderDevice::Current().Screen());
    context.SetCamera(glm::mat4(1), PixelProjection(screen));
    context.SetInvertedWinding(false);
    const ImDrawData& data = *ImGui::GetDrawData();
    int part = 0;
    for (int i = 0; i < data.CmdListsCount; ++i) {
        for (const ImDrawCmd& command : data.CmdLists[i]->CmdBuffer) {
            const ImVec4& clip = command.ClipRect;
            // ClipRect holds two corners, the scissor a corner and a size. At a height of 600,
            // {10, 20, 110, 70} becomes {10, 530, 100, 50}.
            context.SetScissor(Rect{clip.x, screen.y - clip.w, clip.z - clip.x, clip.w - clip.y});
            mMaterial->SetTexture(mainTexture, mTextures[reinterpret_cast<std::size_t>(command.GetTexID())]);
            context.DrawMesh(*mMesh, glm::mat4(1), *mMaterial, part++);
        }
    }
    context.Restore(before);
}

}  // namespace engine
