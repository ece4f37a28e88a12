#include "client/ui/ScriptFunctions.h"

#include "client/core/GameLayer.h"
#include "client/lua/HostTable.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

using Text = Strict<std::string>;
using Int = Strict<int>;
using Ints = std::vector<int>;

/// Lets touches reach widgets alone, or takes the widgets out of what they reach.
void LetWidgetsHearTouches(bool heard) {
    const auto camera = UIRootLua::Instance->UiCamera->Get<engine::WidgetCamera>();
    const std::uint32_t widgets = GAMELAYER::Mask(GAMELAYER::UI);
    camera->eventReceiverMask = heard ? widgets : camera->eventReceiverMask & ~widgets;
}

/// Does nothing without a UI root.
template <class... Parameters, class... Arguments>
void OnUiRoot(void (UIRootLua::*operation)(Parameters...), Arguments... arguments) {
    if (const auto root = UIRootLua::Instance) ((*root).*operation)(arguments...);
}

}  // namespace

const HostTable WindowFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.ShowUI(name, x, y, z, swallow, layer, showBackground, hideSceneCamera, uiId)
        {"ShowUI",
         [](Text name, Int x, Int y, Int z, Int swallow, Int layer, Int showBackground, Int hideSceneCamera, Int uiId) {
             UIRootLua::Instance->ShowUiByType(layer, name, x, y, z, swallow, showBackground, hideSceneCamera, uiId);
         }},
        // EngineFunction.CloseUI(name, layer, cleanResources, hideSceneCamera, cameraName)
        {"CloseUI",
         {.count = 5},
         [](Text name, Int layer, Int cleanResources, Int hideSceneCamera, Text cameraName) {
             UIRootLua::Instance->CloseUI(name, layer, cleanResources, hideSceneCamera, cameraName);
         }},
        // EngineFunction.SetOnlyDragObj(on): only objects of the scene hear touches, or only widgets
        {"SetOnlyDragObj", Quiet, [](bool on) { LetWidgetsHearTouches(!on); }},
        // size = EngineFunction.GetScreenSize(): {width, height} in the units of windows
        {"GetScreenSize", Quiet,
         [] {
             const auto root = UIRootLua::Instance;
             if (!root) return std::optional<Ints>();
             const glm::ivec2 size(root->ScreenSize());
             return std::optional(Ints{size.x, size.y});
         }},
        // EngineFunction.OpenKnightSceneSwitchTween(state): 0 covers the screen, else uncovers it
        {"OpenKnightSceneSwitchTween", Quiet, [](int state) { OnUiRoot(&UIRootLua::BeginKnightSceneSwitch, state); }},
        // EngineFunction.StopKnightSceneSwitchTween(): uncovers the screen at once
        {"StopKnightSceneSwitchTween", Quiet, [] { OnUiRoot(&UIRootLua::StopKnightSceneSwitch); }},
        // EngineFunction.ImmediatelyBeginKnightSceneSwitch(): covers the screen at once
        {"ImmediatelyBeginKnightSceneSwitch", Quiet, [] { OnUiRoot(&UIRootLua::ImmediatelyBeginKnightSceneSwitch); }},
        // EngineFunction.CloseTouchEffect(): no more sparks follow the finger
        {"CloseTouchEffect", [] { OnUiRoot(&UIRootLua::CloseTouchEffect); }},
    },
    /*isLiteral=*/true};

const HostTable UIFunction = {
    "UIFunction",
    OnError::Raise,
    {
        // UIFunction.ShowNetBlcok(show)
        {"ShowNetBlcok", [](bool show) { UIRootLua::Instance->ShowNetBlcok(show); }},
        // UIFunction.ShowBlcokImage()
        {"ShowBlcokImage", [] { UIRootLua::Instance->ShowBlcokImage(); }},
        // UIFunction.OnChangeUICameraVertical(vertical)
        {"OnChangeUICameraVertical", [](bool vertical) { UIRootLua::Instance->OnChangeUICameraVertical(vertical); }},
    }};

}  // namespace client
