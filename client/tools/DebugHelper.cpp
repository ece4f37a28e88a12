/*
 * Builds the developers' overlay from a template and draws its table of buttons. The node is made
 * once, on the first request in debug mode, and afterwards only shown or hidden. It also receives
 * the inspector and the frame panel, which other developer tools reach through it. The "door"
 * button unfolds the table, and each button calls a plain function without arguments. Two of them
 * swap the game's view for a test scene, which is loaded first if necessary.
 */
#include "client/tools/DebugHelper.h"

#include "client/camera/CameraManager.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/net/NetManager.h"
#include "client/scenes/SceneLoader.h"
#include "client/tools/Console.h"
#include "client/tools/GmDeBug.h"
#include "client/ui/UIRootLua.h"
#include "engine/gui/Controls.h"
#include "engine/gui/FramePanel.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"

namespace client {

namespace gui = engine::gui;

namespace {

constexpr const char* TemplatePath = "UI2/DebugHelper";
constexpr const char* TestScene = "EffectTestScene";
constexpr float Gap = 30;

/// Shows the test scene in place of the game's scene, which stays loaded, far away.
void EnterTestScene() {
    const engine::SceneHandle scene = SceneLoader::GetSceneByName(TestScene);
    const auto camera = SceneLoader::CameraOf(scene);
    // Without a camera the game's own view stays as it is.
    if (!camera) return;
    SceneLoader::Show(scene, true);
    CameraManager::Instance->AddCamera(TestScene, camera->Get<engine::Camera>(), true);
    GmDeBug::ClearCache();
}

// The number is a template argument so that each variant is a plain function, which Item::press
// can point to.
template <int Number>
void ShowTestScene() {
    Game::Instance->showtestscene = Number;
    if (UIRootLua::Instance) UIRootLua::Instance->GetNode().SetActive(false);
    // A loaded scene is entered at once; otherwise the same function is handed over with the
    // request to load it.
    if (SceneLoader::SceneIsFullyLoaded(TestScene)) return EnterTestScene();
    SceneLoader::Instance->PrepareScene(TestScene, EnterTestScene, false);
}

void Disconnect() {
    if (NetManager::client) NetManager::client->disconnectActive();
}

/// A button, or a gap between two of them.
struct Item {
    const char* text = nullptr;
    void (*press)() = nullptr;
};
struct Line {
    std::vector<Item> items;
    float gapBelow = Gap;
};

// An empty item is a gap. The 0 takes away the space below its line, so the last two lines touch.
const Line lines[] = {
    {{{"HideUI", GmDeBug::HideUI},
      {},
      {"FPS unlimit ", GmDeBug::FPSUnlimit},
      {},
      {"Clear Cache", GmDeBug::ClearCache}}},
    {{{"GM热键(`)", Console::Show}, {"断线", Disconnect}}},
    // Effects are switched in the settings.
    {{{}, {"开关特效", [] {}}, {}, {"LOW MEMORY", GmDeBug::LOWMEMORY}}},
    {{{"StaticCombine", GmDeBug::StaticCombine}, {}, {"Battery save test", GmDeBug::Batterysavetest}}},
    {{{"OpenUrl", GmDeBug::OpenUrl}, {}, {"HDR", GmDeBug::HDR}, {}, {"EnablePostEffect", GmDeBug::EnablePostEffect}},
     0},
    {{{"Hardware Scaler", GmDeBug::HardwareScaler},
      {"进入特效测试场景", ShowTestScene<0>},
      {"进入人物测试场景", ShowTestScene<1>}}},
};

}  // namespace

void DebugHelper::CreateDebugHelper() {
    if (!GameSetting::Instance->IsEnableDebugMode) return;
    if (helperInstance) return helperInstance->SetActive(true);
    std::shared_ptr<engine::Template> source;
    // The callback writes to a local variable that is read right after, so this relies on the load
    // ending before Now returns.
    LoadTicket ticket = LoadTicket::Now(TemplatePath, [&](const std::shared_ptr<engine::Asset>& asset) {
        source = std::dynamic_pointer_cast<engine::Template>(asset);
    });
    if (!source) return Logger::Error("There is no template {0}", TemplatePath);

    helperInstance = engine::Instantiate(source->Root());
    // The template may already carry the component. The ticket moves into it, or it would end with
    // this function.
    helperInstance->GetOrAdd<DebugHelper>()->mTemplate = std::move(ticket);
    RuntimeHierarchy::Instance = helperInstance->Add<RuntimeHierarchy>();
    // Starts switched off; GmDeBug::ShowToolPanel switches it.
    helperInstance->Add<engine::FramePanel>()->SetEnabled(false);
}

void DebugHelper::HideDebugHelper() {
    if (!helperInstance) return;
    helperInstance->SetActive(false);
    GmDeBug::ShowEverything();
}

// Multiplies the sizes in place, so it must run only once. A screen of 1500 by 750 turns 300 by 80
// into 225 by 60.
void DebugHelper::OnStart() {
    const glm::vec2 screen = engine::ScreenSize();
    _widthValue *= screen.x / 2000;
    _heightValue *= screen.y / 1000;
}

void DebugHelper::OnGui() {
    const gui::Ground ground(*this);
    {
        // The row ends with this block, so the unfolded lines follow below it and not beside the
        // button.
        const gui::Row row;
        gui::Space(300);
        // One press sets the console's GM panel and the buttons to the same state.
        if (gui::Button("door", {.width = _widthValue - 50, .height = _heightValue - 10}))
            Console::gmShow = m_bUseOtherFun = !m_bUseOtherFun;
    }
    if (m_bUseOtherFun) ShowButtons();
}

void DebugHelper::ShowButtons() {
    gui::Space(Gap);
    for (const auto& [items, gapBelow] : lines) {
        {
            const gui::Row row;
            for (const auto& [text, press] : items) {
                if (!text)
                    gui::Space(Gap);
                else if (gui::Button(text, {.width = _widthValue, .height = _heightValue}))
                    press();
            }
        }
        if (gapBelow > 0) gui::Space(gapBelow);
    }
}

}  // namespace client
