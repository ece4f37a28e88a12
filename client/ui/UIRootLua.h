#pragma once

#include <boost/describe/class.hpp>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/core/TimeDispatcher.h"
#include "client/resources/LoadTicket.h"
#include "client/ui/StackLayout.h"
#include "client/ui/TouchEffects.h"
#include "engine/base/Signal.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class Camera;
class Template;
class UIWidgetBlend;
class Widget;
class WidgetRoot;
class WidgetTweenAlpha;
}  // namespace engine

namespace client {

/// The root of all windows. Scripts open and close them by the name of their template; one that was only hidden comes
/// back as it was. It also owns what covers the whole screen: blocks, masks and the UI camera. It stays when scenes
/// change, until the next one replaces it.
class UIRootLua : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::Layouts;
    static inline engine::Ref<UIRootLua> Instance;

    enum class UIState { None, Close, Open };
    /// Loading until the whole window stands. Its scripts run before that.
    enum class ResState { None, Loading, Finish };

    /// Where and how a window was last asked for.
    struct Request {
        int type = 0;
        glm::vec3 position{0};
        /// Covers everything: the scene need not be drawn behind it.
        bool isHideSceneCam = false;
        /// Given back to the scripts when the window shows.
        int uiId = 0;
    };
    struct UIObject {
        /// The window; null unless resState is Finish.
        engine::Ref<engine::Node> UI;
        /// The state that the scripts want, also while the window loads.
        UIState State = UIState::None;
        ResState resState = ResState::None;
        /// Set when it has registered a camera of its own.
        bool HaveCamera = false;
        Request request;
        LoadTicket load;
    };

    // Windows. Switches are 0 and 1, as scripts pass them.

    /// Opens a window on a layer, and calls the script entry UiManagerOnShow when it stands. Throws for a layer that
    /// does not exist.
    void ShowUiByType(int type, const std::string& uiName, int x, int y, int z, int swallow, int isShowBg,
                      int isHideSceneCam, int uiId);
    /// `cleanRes` 1 destroys the window, anything else hides it. `cameraType` names the camera that comes back with
    /// `isHideSceneCamera`: "Scene", "Fight" or "Timeline".
    void CloseUI(const std::string& uiName, int type, int cleanRes, int isHideSceneCamera,
                 const std::string& cameraType);
    /// Hides the loading screen in a moment.
    void CloseUI();
    static inline engine::Signal<> onLoadingOver;
    /// Null for a window that was never opened.
    const UIObject* GetUIFrame(const std::string& uiName) const;
    const std::map<std::string, UIObject>& Frames() const { return UIFrames; }

    /// A copy of a template in its place below `dad`, of the size there. Scripts bind it before this returns, also
    /// while testers hide all windows.
    static engine::Ref<engine::Node> PutUp(const engine::Template& source, engine::Ref<engine::Node> dad,
                                           glm::vec3 position, glm::quat rotation);
    /// Fits everything below a node to the screen.
    static void ResolutionFix(engine::Node& trans);
    /// Gives every label below a node the text of its dictionary id.
    static void InitDictionaryLable(engine::Node& trans);
    /// The node holds a new window, or an area of one that was loaded by itself.
    static inline engine::Signal<engine::Node&> onWindowBuilt;
    /// A window is about to be hidden. It is neither disabled nor destroyed, but moved far away: whatever is held or
    /// glides in it must end here, as if it had been let go.
    static inline engine::Signal<engine::Node&> onWindowHides;
    /// A window is about to be destroyed.
    static inline engine::Signal<engine::Node&> onWindowGoes;

    // Masks over the whole screen.

    void ShowNetBlcok(bool isShow);
    void ShowBlcokImage();
    /// Fades the mask in for 0, else out.
    void BeginKnightSceneSwitch(int state);
    void StopKnightSceneSwitch();
    void ImmediatelyBeginKnightSceneSwitch();

    /// Sparks follow a finger on the UI.
    void ShowTouchEffect(bool isTouch) { mTouchEffects.Show(isTouch); }
    void CloseTouchEffect() { mTouchEffects.Close(); }

    // The camera.

    engine::Ref<engine::Camera> GetUICamara() const;
    /// Turns the UI camera for a device that is held upright, or back.
    void OnChangeUICameraVertical(bool state);
    /// A point of the world in UI units from the middle of the screen; zero while there is no UI root.
    static glm::vec3 ToScreen(glm::vec3 worldPoint);
    /// The size of the screen in UI units.
    glm::vec2 ScreenSize() const;

    // Debugging.

    /// The size of a packaged file in kilobytes, rounded up, which is also logged; -1 when there is none.
    static double GetResourceSize(const std::string& path);

    // From the template.

    engine::Ref<engine::Node> NetBlock, BlockImage;
    /// Lies behind windows: keeps touches from what is below, and may darken it.
    engine::Ref<engine::Node> PopMask;
    engine::Ref<engine::Node> CavaSwitchMask;
    engine::Ref<engine::Node> UiCamera;
    engine::Ref<engine::WidgetRoot> UIRoot;
    /// The layers: parents of windows.
    std::vector<engine::Ref<engine::Node>> list;
    engine::Ref<engine::Node> HeadBoardRoot, sOjectHeadBoardRoot, head;
    engine::Ref<engine::Node> GuideRoot, GuideNodeParent;
    engine::Ref<engine::UIWidgetBlend> GuideNodeBlend;
    engine::Ref<engine::Node> ParticleRoot;
    /// Touch effects are drawn right above it.
    engine::Ref<engine::Widget> particleBackgroundWidget;

protected:
    void OnCreate() override;
    void OnFrame() override { mTouchEffects.Follow(); }
    void OnLate() override { StackLayout::SetDueLayouts(); }

private:
    void ReferenceBgColider(int type, int swallow, int isShowBg);
    void Open(const std::string& uiName, UIObject& window);
    engine::Routine EndLoading();
    void HideWindow(UIObject& window);
    void DestroyWindow(const std::string& uiName, UIObject& window);
    engine::Ref<engine::WidgetTweenAlpha> SwitchTween() const;

    std::map<std::string, UIObject> UIFrames;
    TimeDispatcher::Handle closeSwitchMask;
    TouchEffects mTouchEffects;

    BOOST_DESCRIBE_CLASS(UIRootLua, (Component),
                         (NetBlock, BlockImage, PopMask, CavaSwitchMask, UiCamera, UIRoot, list, HeadBoardRoot,
                          sOjectHeadBoardRoot, head, GuideRoot, GuideNodeParent, GuideNodeBlend, ParticleRoot,
                          particleBackgroundWidget, (void())CloseUI, GetResourceSize),
                         (), ())
};

}  // namespace client
