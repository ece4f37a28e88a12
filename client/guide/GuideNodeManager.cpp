#include "client/guide/GuideNodeManager.h"

#include <algorithm>

#include "client/core/Game.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/guide/GuideDrags.h"
#include "client/lists/GridCell.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "client/lua/LuaCall.h"
#include "client/render/ChangeRenderQueue.h"
#include "client/render/UICameraPost.h"
#include "client/ui/StackLayout.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/events/Ui2Lua.h"
#include "client/widgets/UIEffects.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/run/Clock.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTweener.h"

namespace client {

using engine::Node;
using engine::Ref;
using engine::Search;

namespace {

// Controls and steps of the game that have rules of their own.

/// Controls that stay hidden when their step closes.
constexpr int Vanishing = 11003, Passing = 1020001;
constexpr bool StaysHidden(int index) {
    return index == Vanishing || index == Passing;
}
/// The player may touch anywhere.
constexpr bool IsAnywhere(int index) {
    return index == 1020101 || index == 1020102;
}
/// This control never comes back by itself.
constexpr std::string_view Call = "CallBtn";
/// The copy of this control is made nearly transparent: only the finger is to be seen.
constexpr int Faint = 10025;
/// In this step the control is to be dragged, not pressed.
constexpr int DragStep = 565;

/// A player who sees nothing to press for so long gets the screen back, in seconds.
constexpr double LongestDarkness = 10;

void SetShown(Ref<Node> node, bool isShown) {
    if (node) node->SetActive(isShown);
}

/// Shows or hides the real control. A stack around it makes room, or closes the gap.
void SetControlShown(Node& control, bool isShown) {
    // A list may have taken back its cell meanwhile.
    control.SetActive(isShown && control.Name() != SpareCell);
    StackLayout::ResetAround(control);
}

/// Compares places in UI units.
bool IsSamePlace(glm::vec2 a, glm::vec2 b) {
    return glm::distance(a, b) < 0.5f;
}

/// Closed windows may be kept far off the screen, and count as active there.
bool IsInClosedWindow(const Node& control) {
    return std::ranges::any_of(UIRootLua::Instance->Frames(), [&](const auto& entry) {
        const UIRootLua::UIObject& window = entry.second;
        return window.State == UIRootLua::UIState::Close && window.UI && control.IsBelow(*window.UI);
    });
}

bool IsEmpty(const engine::WidgetLabel& label) {
    return label.Text().empty();
}
bool IsEmpty(const engine::WidgetSprite& sprite) {
    return sprite.SpriteName().empty();
}

/// Whether a part is drawn as soon as its control shows.
template <class T>
bool IsDrawn(const T& part, const Node& control) {
    for (const Node* node = &part.GetNode(); node != &control; node = node->Parent().Get())
        if (!node->Active()) return false;
    return part.Enabled() && !IsEmpty(part);
}

template <class T>
Ref<engine::Widget> FindHighest(const Node& node) {
    auto all = node.GetAllBelow<T>(Search::All);
    std::erase_if(all, [&](const Ref<T>& widget) { return !IsDrawn(*widget, node); });
    const auto highest = std::ranges::max_element(all, {}, [](const Ref<T>& widget) { return widget->Depth(); });
    return highest == all.end() ? Ref<engine::Widget>() : *highest;
}

/// The widget of a control that is drawn last: the finger goes over it.
Ref<engine::Widget> FindTop(const Node& node) {
    const auto label = FindHighest<engine::WidgetLabel>(node), sprite = FindHighest<engine::WidgetSprite>(node);
    if (label && (!sprite || label->Depth() > sprite->Depth())) return label;
    return sprite ? sprite : node.Get<engine::Widget>();
}

/// The copy is only looked at, and lets touches through.
void IgnoreTouches(const Node& copy) {
    for (const auto& collider : copy.GetAllBelow<engine::Collider>(Search::All)) collider->SetEnabled(false);
}

void ForgetClicks(const Node& copy) {
    for (const auto& button : copy.GetAllBelow<engine::WidgetButton>(Search::All)) button->onClick.clear();
    for (const auto& trigger : copy.GetAllBelow<engine::WidgetEventTrigger>(Search::All)) trigger->onClick.clear();
}

/// Gives the fighters in the copy their places in the list: the copy stands in none.
void TellPlaces(const Node& copy, const Node& target) {
    const auto items = copy.GetAllBelow<GuidFightCellDragDropItem>(Search::All);
    const auto real = target.GetAllBelow<GuidFightCellDragDropItem>(Search::All);
    for (std::size_t i = 0; i < std::min(items.size(), real.size()); ++i)
        items[i]->Index = CellIndexOf(real[i]->GetNode().GetAbove<LuaBindIndex>());
}

/// Raises the panels of a copy: they have the depths of its window, and would stay below the dark.
void LiftPanels(const Node& copy) {
    const auto above = copy.Parent()->GetAbove<engine::WidgetPanel>();
    const auto panels = copy.GetAllBelow<engine::WidgetPanel>(Search::All);
    if (!above || panels.empty()) return;
    const auto depth = [](const Ref<engine::WidgetPanel>& panel) { return panel->Depth(); };
    const int lift = above->Depth() + 1 - depth(*std::ranges::min_element(panels, {}, depth));
    for (const auto& panel : panels) panel->SetDepth(panel->Depth() + lift);
}

/// Warps the parent of the copies like the control. Null when that stands straight.
Ref<engine::UIWidgetBlend> FollowWarp(Node& parent, const Node& target) {
    const auto from = target.GetAbove<engine::UIWidgetBlend>();
    const auto area = from && from->IsRunning() ? from->GetNode().Get<engine::Widget>() : nullptr;
    auto warp = UIRootLua::Instance->GuideNodeBlend;
    if (!warp) warp = area ? parent.GetOrAdd<engine::UIWidgetBlend>() : parent.Get<engine::UIWidgetBlend>();
    if (warp) warp->SetEnabled(bool(area));
    const auto widget = area ? parent.GetOrAdd<engine::Widget>() : parent.Get<engine::Widget>();
    if (widget) widget->SetEnabled(bool(area));
    if (!area) return nullptr;
    parent.SetPosition(from->GetNode().Position());
    widget->SetSize(area->Width(), area->Height());
    warp->leftTopOffest = from->leftTopOffest;
    warp->rightTopOffest = from->rightTopOffest;
    warp->leftBottomOffest = from->leftBottomOffest;
    warp->rightBottomOffest = from->rightBottomOffest;
    return warp;
}

}  // namespace

Ref<GuideNodeManager> GuideNodeManager::Instance() {
    const auto windows = UIRootLua::Instance;
    return windows && windows->GuideRoot ? windows->GuideRoot->Get<GuideNodeManager>() : nullptr;
}

void GuideNodeManager::OnCreate() {
    UIRootLua::InitDictionaryLable(GetNode());
}

// Registered controls.

void GuideNodeManager::CreateList(Node& window) {
    const auto settings = GameSetting::Instance;
    if (settings && !settings->IsEnableGuidance && !settings->IsEnableFunctionTip) return;
    for (const auto& control : window.GetAllBelow<GuideNode>(Search::All)) {
        if (const auto flag = NodeGameDic.find(control->Index); flag != NodeGameDic.end())
            SetControlShown(control->GetNode(), flag->second || (settings && !settings->IsEnableFunctionTip));
        GuidNode_Dic[control->Index] = control;
    }
}

void GuideNodeManager::DelList(Node& window) {
    for (const auto& control : window.GetAllBelow<GuideNode>(Search::All))
        if (Find(control->Index) == control) GuidNode_Dic.erase(control->Index);
    if (mReal && mReal->IsBelow(window)) mReal = nullptr;
}

Ref<GuideNode> GuideNodeManager::Find(int index) const {
    const auto found = GuidNode_Dic.find(index);
    return found == GuidNode_Dic.end() ? nullptr : found->second;
}

void GuideNodeManager::SetNodeDic(int index, bool isActive) {
    if (!NodeGameDic.insert_or_assign(index, isActive).second) SetNodeActiveTrue(index, isActive);
}

void GuideNodeManager::SetNodeActiveTrue(int index, bool isActive) {
    if (const auto control = Find(index)) SetControlShown(control->GetNode(), isActive);
}

// Steps.

void GuideNodeManager::ShowParts(bool isMask, bool isImages) {
    GetNode().SetActive(true);
    SetShown(MaskCollider, isMask);
    SetShown(ImageGuide, isImages);
    SetShown(EffectRoot, false);
}

void GuideNodeManager::ShowGuidNode(int index, int cellIndex, int step1Id, int isAnimHit) {
    mShowing.Stop();
    mShowing = engine::Start(Game::Instance, Show({index, cellIndex, step1Id, isAnimHit}));
}

engine::Routine GuideNodeManager::Show(Step step) {
    Clear();
    ShowParts(true, false);
    co_await engine::EndOfFrame();
    const Ref<GuideNode> control = Find(step.index);
    const double begin = engine::Time().game, darkSince = engine::Time().Real();
    Ref<Node> target;
    bool hasTurned = false;
    // The control may go at any time, with its window.
    while (control) {
        const float delay = step.isShownAnew ? 0 : control->Delay;
        const bool isReady = engine::Time().game >= begin + delay && IsReady(*control);
        if (isReady && (std::exchange(hasTurned, true) || !TurnTo(*control, step.cellIndex)))
            target = FindTarget(*control, step.cellIndex);
        if (target) break;
        if (engine::Time().Real() > darkSince + LongestDarkness && IsOnlyDark()) GetNode().SetActive(false);
        co_await engine::NextFrame();
    }
    if (!target) {
        engine::LogError("表里配的ControlId，没有在界面上绑定GuidNode脚本, ControlId = " + std::to_string(step.index));
        co_return GiveUp();
    }
    try {
        Highlight(step, target);
    } catch (...) {
        engine::LogCaught("the tutorial");
        co_return GiveUp();
    }
    if (!nodeList.empty()) co_await Follow(step, target);
}

engine::Routine GuideNodeManager::Follow(Step step, Ref<Node> target) {
    const Ref<Node> copy = nodeList.back();
    const glm::vec3 shown = UIRootLua::ToScreen(target->Position());
    glm::vec3 before = shown, now = shown;
    // A window that is closed meanwhile may be parked elsewhere. The copy stays, or there would be nothing to press.
    while (IsSamePlace(now, shown) || !IsSamePlace(now, before) || IsInClosedWindow(*target)) {
        co_await engine::NextFrame();
        if (!target || !copy || !copy->Active()) co_return;
        before = std::exchange(now, UIRootLua::ToScreen(target->Position()));
    }
    if (const Ref<Node> real = std::exchange(mReal, nullptr)) SetControlShown(*real, true);
    step.isShownAnew = true;
    mShowing = engine::Start(Game::Instance, Show(step));
}

bool GuideNodeManager::IsOnlyDark() const {
    return MaskCollider && MaskCollider->Active() && !(ImageGuide && ImageGuide->Active());
}

bool GuideNodeManager::IsReady(const GuideNode& control) {
    if (control.NeedShow && !control.GetNode().ActiveInHierarchy()) return false;
    if (IsInClosedWindow(control.GetNode())) return false;
    // Windows fly in. A tween that was switched off moves nothing any more.
    const auto tween = control.GetNode().GetAbove<engine::WidgetTweener>();
    const bool isFlyingIn = tween && tween->IsRunning() && tween->style == engine::WidgetTweener::Style::Once &&
                            tween->IsForward() && tween->TweenFactor() < 1;
    return !isFlyingIn;
}

bool GuideNodeManager::TurnTo(const GuideNode& control, int cellIndex) {
    const auto ring = control.grid && cellIndex != -1 ? control.grid->Get<UITarvoRoundSectorGridLua>() : nullptr;
    if (!ring || !ring->IsCircel) return false;
    ring->SetCircelDiff(cellIndex);
    return true;
}

Ref<Node> GuideNodeManager::FindTarget(const GuideNode& control, int cellIndex) {
    if (!control.grid || cellIndex == -1) return control.GetNode();
    const std::string name = std::to_string(cellIndex);
    Ref<Node> cell = control.GetNode().FindPath(name);
    if (!cell) cell = control.grid->FindPath(name);
    const auto inside = cell ? cell->GetBelow<GuideNode>(Search::All) : nullptr;
    return inside ? Ref<Node>(inside->GetNode()) : cell;
}

void GuideNodeManager::GiveUp() {
    Clear();
    // The scripts may show something else at once.
    LuaCall::Do(LuaFunc::GuidMarkFalse, false);
}

void GuideNodeManager::Highlight(const Step& step, Ref<Node> target) {
    const int index = CurrentNodeIndex = step.index;
    if (index != Passing) {
        mReal = target;
        target->SetActive(false);
        // Scripts that hear of it may have ended the step.
        if (!mReal) return;
    }
    const Ref<Node> parent = UIRootLua::Instance->GuideNodeParent;
    const auto warp = FollowWarp(*parent, *target);
    const Ref<Node> copy = engine::Instantiate(*target, parent);
    copy->SetActive(false);
    copy->SetPosition(target->Position());
    copy->SetLocalScale(target->LocalScale());
    copy->SetLocalRotation(target->LocalRotation());
    LiftPanels(*copy);

    const auto collider = copy->GetBelow<engine::BoxCollider>(Search::All);
    if (step.step1Id == DragStep) {
        ForgetClicks(*copy);
        TellPlaces(*copy, *target);
        ShowSubNode(*copy);
    } else {
        IgnoreTouches(*copy);
        if (const auto post = copy->Get<UICameraPost>()) engine::Destroy(post);
        if (index != Passing && step.isAnimHit == 1) SetShown(EffectRoot, true);
        if (index != Passing && step.isAnimHit != 1)
            AddFinger(*copy, warp && collider ? collider->center : glm::vec3(0));
        if (collider) AddPressTrigger(*collider);
        // The press runs the actions of the real control: those of the copy don't know the place in a list.
        if (const auto real = target->GetBelow<engine::BoxCollider>(Search::All)) BtnObj = real->GetNode();
    }
    if (IsAnywhere(index)) OnPress(MaskCollider);
    nodeList.push_back(copy);
    GetNode().SetActive(true);
    // After the root, since the copy's scripts may end the step, too.
    copy->SetActive(true);
    if (warp) warp->OnInitWidgetList();
}

void GuideNodeManager::ShowSubNode(const Node& copy) {
    const auto control = copy.Get<GuideNode>();
    if (!control || !control->SubNode) return;
    const Ref<Node> hint = engine::Instantiate(*control->SubNode, UIRootLua::Instance->GuideNodeParent);
    hint->SetPosition(control->SubNode->Position());
    LiftPanels(*hint);
    hint->SetActive(true);
    nodeList.push_back(hint);
    control->SubNode = hint;
}

void GuideNodeManager::AddFinger(Node& copy, glm::vec3 place) const {
    if (copy.Get<UIEffectInstance>()) {
        // The copy loads its effect again.
        if (const auto before = copy.GetBelow<ChangeRenderQueue>(Search::All)) engine::Destroy(before->GetNode());
        return;
    }
    const auto own = copy.Get<engine::Widget>();
    if (CurrentNodeIndex == Faint && own && copy.ChildCount() == 0) own->SetColor({1, 1, 1, 0.1f});
    const auto finger = copy.Add<UIEffectInstance>();
    finger->CenterPosition = place;
    finger->BindType = UIEFFECTBINDTYPE::Next;
    finger->EffPath =
        IsAnywhere(CurrentNodeIndex) ? "UI/Effects_UI_tishi.prefab" : "UI/Effect_UI_zhuazixunhuan_02.prefab";
    finger->BackgroundWidget = copy.ChildCount() == 0 ? own : FindTop(copy);
}

void GuideNodeManager::AddPressTrigger(const engine::BoxCollider& collider) {
    const Ref<Node> button = engine::NewNode("nextbtn", collider.GetNode());
    button->SetLayer(GAMELAYER::Number(GAMELAYER::UI));
    const auto box = button->Add<engine::BoxCollider>();
    box->center = collider.center;
    box->size = collider.size;
    const auto area = button->Add<engine::Widget>();
    area->SetSize(static_cast<int>(collider.size.x), static_cast<int>(collider.size.y));
    area->SetDepth(100);
    OnPress(button);
}

void GuideNodeManager::OnPress(Ref<Node> node) {
    if (!node) return;
    const Ref<GuideNodeManager> self = this;
    node->GetOrAdd<engine::WidgetEventTrigger>()->onPress = {
        engine::WidgetEventDelegate([self] { self->NextGuidNode(); })};
}

void GuideNodeManager::NextGuidNode() const {
    const auto control = Find(CurrentNodeIndex);
    LuaCall::Do(LuaFunc::GuidOnClickNext, CurrentNodeIndex, control ? control->NextDelay : 0.0f);
}

void GuideNodeManager::CloseGuidNode() {
    if (!nodeList.empty()) SetShown(nodeList.back(), false);
    if (!mReal || StaysHidden(CurrentNodeIndex)) return;
    const Ref<Node> real = mReal;
    // If the control is hidden from now on, that is meant.
    if (real->Name() != Call) mReal = nullptr;
    SetControlShown(*real, true);
}

void GuideNodeManager::ExcuteGuidBtn() {
    // First, since the click may hide the control.
    CloseGuidNode();
    const Ref<Node> button = std::exchange(BtnObj, nullptr);
    if (!button) return;
    if (const auto trigger = button->Get<engine::WidgetEventTrigger>())
        engine::WidgetEventDelegate::Execute(trigger->onClick);
    const auto own = button ? button->Get<engine::WidgetButton>() : nullptr;
    if (own) engine::WidgetEventDelegate::Execute(own->onClick);
}

void GuideNodeManager::CloseSubGuidNode(int index) {
    for (const auto& copy : nodeList)
        if (const auto control = copy ? copy->Get<GuideNode>() : nullptr; control && control->Index == index)
            return SetShown(control->SubNode, false);
}

void GuideNodeManager::ShowGuidTip() {
    ShowParts(false, false);
}

void GuideNodeManager::ShowImageGuide() {
    ShowParts(true, true);
}

void GuideNodeManager::ClearData() {
    mShowing.Stop();
    Clear();
}

void GuideNodeManager::Clear() {
    GetNode().SetActive(false);
    if (const auto trigger = MaskCollider ? MaskCollider->Get<engine::WidgetEventTrigger>() : nullptr)
        trigger->onPress.clear();
    for (const auto& copy : nodeList) {
        // A second finger may come in the same frame.
        SetShown(copy, false);
        engine::Destroy(copy);
    }
    nodeList.clear();
    BtnObj = nullptr;
    if (const Ref<Node> real = std::exchange(mReal, nullptr)) SetControlShown(*real, real->Name() != Call);
}

}  // namespace client
