#pragma once

#include <map>
#include <vector>

#include "client/guide/GuideNode.h"
#include "engine/run/Routine.h"

namespace engine {
class BoxCollider;
}

namespace client {

/// Shows the player one control at a time: the screen darkens, a copy of the control stands above the dark with a
/// finger on it, and only the copy can be pressed. The scripts hear of the press and say what comes next. It stands on
/// the GuideRoot of the windows.
class GuideNodeManager : public engine::Component {
public:
    /// The manager of the present windows, or null.
    static engine::Ref<GuideNodeManager> Instance();

    // From the template.

    engine::Ref<engine::Node> EffectRoot;
    /// Darkens the screen and keeps touches from what is below.
    engine::Ref<engine::Node> MaskCollider;
    engine::Ref<engine::Node> ImageGuide;

    // Registered controls.

    /// Takes in the controls of a window, or forgets them.
    void CreateList(engine::Node& window);
    void DelList(engine::Node& window);
    /// Whether a control shows at all, also one that comes later.
    void SetNodeDic(int index, bool isActive);
    void SetNodeActiveTrue(int index, bool isActive);

    // Steps.

    /// Shows a control. `cellIndex` names an entry of its list; -1 for the control itself. `isAnimHit` 1 leaves the
    /// finger away.
    void ShowGuidNode(int index, int cellIndex, int step1Id, int isAnimHit);
    /// The root alone, for whatever else stands there.
    void ShowGuidTip();
    /// Pages of pictures.
    void ShowImageGuide();
    /// The control is back; the screen stays dark for the next step.
    void CloseGuidNode();
    /// Does what a click on the control does, and closes it.
    void ExcuteGuidBtn();
    void CloseSubGuidNode(int index);
    /// The tutorial ends, or the next step begins: everything is as before.
    void ClearData();

protected:
    void OnCreate() override;

private:
    /// A request of the scripts.
    struct Step {
        int index, cellIndex, step1Id, isAnimHit;
        /// The delay of its control is over.
        bool isShownAnew = false;
    };

    engine::Routine Show(Step step);
    /// Shows the step anew when its control has moved and stands still again: the screen or the window may change.
    engine::Routine Follow(Step step, engine::Ref<engine::Node> target);
    /// True while there is nothing to see or to press.
    bool IsOnlyDark() const;
    static bool IsReady(const GuideNode& control);
    /// True when a ring of cells has to turn first, which takes a frame.
    static bool TurnTo(const GuideNode& control, int cellIndex);
    /// The control or the cell to show; null while the cell is not there.
    static engine::Ref<engine::Node> FindTarget(const GuideNode& control, int cellIndex);
    void Highlight(const Step& step, engine::Ref<engine::Node> target);
    /// The player gets the screen back.
    void GiveUp();
    void Clear();

    void ShowParts(bool isMask, bool isImages);
    void ShowSubNode(const engine::Node& copy);
    void AddFinger(engine::Node& copy, glm::vec3 place) const;
    void AddPressTrigger(const engine::BoxCollider& collider);
    /// Goes on with the tutorial when the control is pressed.
    void OnPress(engine::Ref<engine::Node> node);
    void NextGuidNode() const;
    engine::Ref<GuideNode> Find(int index) const;

    std::map<int, engine::Ref<GuideNode>> GuidNode_Dic;
    /// Which controls the scripts have switched on or off.
    std::map<int, bool> NodeGameDic;

    // The state of the present step.

    int CurrentNodeIndex = -1;
    engine::RoutineHandle mShowing;
    /// The nodes above the dark, the control last.
    std::vector<engine::Ref<engine::Node>> nodeList;
    /// The control itself, which is hidden meanwhile, and the part of it that is pressed.
    engine::Ref<engine::Node> mReal, BtnObj;

    BOOST_DESCRIBE_CLASS(GuideNodeManager, (Component), (EffectRoot, MaskCollider, ImageGuide), (), ())
};

}  // namespace client
