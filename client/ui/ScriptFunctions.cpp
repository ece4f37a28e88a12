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
        // EngineFunction.ShowUI("UI2/Bag", x, y, z, letsTouchesThrough, layer, darkens, hidesScene, uiId): at that
        // place, mostly 0, 0, 0. The layer is 0 for windows, 1 for popups, 2 for what lies over all. Behind a popup
        // nothing hears touches, unless letsTouchesThrough is 1, and darkens 1 draws a shade there. With hidesScene 1
        // the scene is not drawn. UiManagerOnShow(name, uiId) comes when it shows
        {"ShowUI",
         [](Text name, Int x, Int y, Int z, Int swallow, Int layer, Int showBackground, Int hideSceneCamera, Int uiId) {
             UIRootLua::Instance->ShowUiByType(layer, name, x, y, z, swallow, showBackground, hideSceneCamera, uiId);
         }},
        // EngineFunction.CloseUI("UI2/Bag", layer, frees, showsScene, camera): with frees 0 it is only hidden, and
        // comes back as it was; 1 destroys it. With showsScene 1 a camera shows again that ShowUI has hidden: "Scene",
        // "Fight" or "Timeline". The layer does not count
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
        // UIFunction.ShowNetBlcok(on): covers the windows with a shade while the game waits for a server; false also
        // ends ShowBlcokImage
        {"ShowNetBlcok", [](bool show) { UIRootLua::Instance->ShowNetBlcok(show); }},
        // UIFunction.ShowBlcokImage(): covers them unseen, until ShowNetBlcok is called
        {"ShowBlcokImage", [] { UIRootLua::Instance->ShowBlcokImage(); }},
        // UIFunction.OnChangeUICameraVertical(on): turns the windows for a device that is held upright
        {"OnChangeUICameraVertical", [](bool vertical) { UIRootLua::Instance->OnChangeUICameraVertical(vertical); }},
    }};

}  // namespace client
