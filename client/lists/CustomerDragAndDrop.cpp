/*
 * Shifts `moveObj` along one axis until the nearest of this node's children lies on
 * `centerTarget`. Touches arrive through static signals that all instances share, and
 * `OnPointerUp` turns them into a throw or a glide, which `OnFrame` then carries on step by step.
 * `UpdateDisAndIndex` measures `centerIndex` and `centerDis`; `Glide` and `Center` move by
 * `centerDis`, so it must be fresh before a glide begins. `mTurn` counts only as long as the list
 * still has the order in `mOrder`, so read it through `Present`.
 */
#include "client/lists/CustomerDragAndDrop.h"

#include <algorithm>
#include <cmath>

#include "client/core/Logger.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lua/TarvoLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetEventListener.h"

namespace client {

using engine::Node;
using engine::Ref;
using Events = CustomerDragAndDrop::EventManager::Events;

namespace {

/// Older records don't count for a throw.
constexpr std::size_t maxRecord = 30;

int EntryOf(const Node& page) {
    const auto binding = page.Get<LuaBindIndex>();
    return binding ? binding->GetIndex() : -1;
}

void Tell(const std::string& function, int index) {
    if (!function.empty()) TarvoLua::instance().CallLua(function, index);
}

}  // namespace

void CustomerDragAndDrop::EventManager::FireEvent(Events event, float x, float y) {
    Of(event)(x, y, engine::Time().Real());
}

// Life.

void CustomerDragAndDrop::OnCreate() {
    widgetGrid = GetNode().Get<UITarvoGridLua>();
    // The names are read at each call, so a script function that is set or changed later still
    // gets told.
    selectIndexChangeFun = [this](int index) { Tell(notifyLuaFun, index); };
    onStopAnimationFun = [this](int index) { Tell(stopAnimationLuaFun, index); };
}

void CustomerDragAndDrop::OnEnable() {
    EventManager::Of(Events::OnPointerDown).Add(this, [this](auto...) { OnPointerDown(); });
    EventManager::Of(Events::OnPointerUp).Add(this, [this](auto...) { OnPointerUp(); });
    EventManager::Of(Events::OnDrag).Add(this, [this](float x, float y, double time) { OnDrag(x, y, time); });
    EventManager::Of(Events::OnStopInertiaAnimation).Add(this, [this](auto...) { OnStopInertiaAnimation(); });
    firstPointerUp = false;
    mTurn = Turn::None;
    ResetAutoSwitchTime();
    // The scripts may have asked for another page while the window opened.
    if (widgetGrid && !widgetGrid->IsIndexWaiting()) widgetGrid->SeeIndex(0);
    // Drops an index remembered so far: `Init` goes only to one that `JumpTo` gets after this.
    mFirstIndex.reset();
}

void CustomerDragAndDrop::OnDisable() {
    for (const Events event :
         {Events::OnPointerDown, Events::OnPointerUp, Events::OnDrag, Events::OnStopInertiaAnimation})
        EventManager::Of(event).Remove(this);
}

void CustomerDragAndDrop::Init() {
    if (!centerTarget) {
        Logger::Error("{0}'s component CustomerDragAndDrop centerTarget == null ERROR!!!", GetNode().Name());
        return SetEnabled(false);
    }
    if (!moveObj) moveObj = GetNode();
    nodeList = GetNode().Children();
    for (const auto& page : nodeList) {
        if (uiSystem == UISystem::WidgetKit)
            page->GetOrAdd<NodeCtrl_Widget>();
        else
            page->GetOrAdd<NodeCtrl_Canvas>();
    }
    // Compared before `Center`, whose `Begin` overwrites `mOrder`. If the list got another order
    // after `JumpTo`, the remembered index is out of date and is not used.
    const auto first = std::exchange(mFirstIndex, std::nullopt);
    const bool isAwaited = first && widgetGrid && widgetGrid->Order() == mOrder;
    Center();
    ResetAutoSwitchTime();
    if (isAwaited)
        JumpTo(*first);
    else if (isAutoSwitch)
        SetIndexAndMove(0);
}

void CustomerDragAndDrop::OnFrame() {
    if (!centerTarget) return;
    // A held, gliding or thrown page doesn't turn by itself, even when its time is up.
    const bool isAtRest = !firstPointerUp && Present() == Turn::None;
    if (isAutoSwitch && isAtRest && engine::Time().Real() >= lastAutoSwitchTime) {
        ResetAutoSwitchTime();
        UpdateDisAndIndex();
        SetIndexAndMove(centerIndex + nextStep);
    }
    DoInertiaMove();
    DoMove();
    // Measured after the moves, so the index told is that of the page nearest now, not the goal of
    // a glide. With pages 4 apart, a glide from 0 to 1 tells 1 once more than 2 are covered.
    UpdateDisAndIndex();
    if (std::exchange(lastIndex, centerIndex) != centerIndex) selectIndexChangeFun(centerIndex);
}

void CustomerDragAndDrop::ResetAutoSwitchTime() {
    // Holds the time when the next turn is due, not that of the last one.
    if (isAutoSwitch) lastAutoSwitchTime = engine::Time().Real() + autoSwitchTime;
}

// Pages.

glm::vec3 CustomerDragAndDrop::Along(float distance) const {
    glm::vec3 way(0);
    way[Axis()] = distance;
    return way;
}

// Signed, so that adding it to the position of `moveObj` brings the node to the mark: with the
// mark at 0 and a page at 1.5 it is -1.5.
float CustomerDragAndDrop::WayOf(const Node& node) const {
    return centerTarget->Position()[Axis()] - node.Position()[Axis()];
}

// Of two pages equally near, the earlier one wins. Without an active page `centerDis` becomes 0,
// so that nothing moves, and `centerIndex` keeps its last value.
void CustomerDragAndDrop::UpdateDisAndIndex() {
    Ref<Node> nearest;
    for (std::size_t place = 0; place < nodeList.size(); ++place) {
        const auto& page = nodeList[place];
        if (!page || !page->ActiveInHierarchy()) continue;
        if (nearest && std::abs(WayOf(*page)) >= std::abs(centerDis)) continue;
        nearest = page;
        centerDis = WayOf(*page);
        centerIndex = page->Get<LuaBindIndex>() ? EntryOf(*page) : static_cast<int>(place);
    }
    if (!nearest) centerDis = 0;
}

int CustomerDragAndDrop::GetSelectIndex() {
    UpdateDisAndIndex();
    return centerIndex;
}

// -1 for an empty list, which is why callers clamp with at least 0.
int CustomerDragAndDrop::GetMaxIndex() const {
    return (widgetGrid ? widgetGrid->GetDataCount() : static_cast<int>(nodeList.size())) - 1;
}

void CustomerDragAndDrop::SetIndex(int step) {
    UpdateDisAndIndex();
    int index = centerIndex + step;
    // `SetIndexAndMove` would clamp a negative index to 0. With 5 entries, a step of -1 from page
    // 0 gives -1 + 5 = 4 here.
    if (MainBanner && index < 0 && widgetGrid && widgetGrid->Laps() != 0) index += GetMaxIndex() + 1;
    SetIndexAndMove(index);
}

void CustomerDragAndDrop::SetIndexAndMove(int index) {
    if (!centerTarget || !moveObj) return;
    const int last = GetMaxIndex();
    if (MainBanner) {
        index = std::max(index, 0);
        // Takes off one lap only: with 5 entries, 5 becomes 0, but 12 becomes 7 and is clamped to
        // 4 below.
        if (index > last) index -= last + 1;
    } else if (index < 0 || index > last) {
        // Takes the step back and turns round. With `last` 4 and `nextStep` 1, index 5 becomes 4
        // again, and the next automatic turn goes to 3.
        index -= std::exchange(nextStep, -nextStep);
    }
    // Must precede the next line, since it overwrites `centerIndex`. Its `centerDis` remains as
    // the fallback when no way to the wanted page can be worked out: then the nearest page comes
    // to the mark.
    UpdateDisAndIndex();
    centerIndex = std::clamp(index, 0, std::max(last, 0));
    std::map<int, float> ways;
    for (const auto& node : nodeList)
        if (node && node->Active()) ways[EntryOf(*node)] = WayOf(*node);
    if (const auto page = ways.find(centerIndex); page != ways.end()) {
        centerDis = page->second;
    } else {
        // It has no cell yet: pages stand one as far from the next as the other.
        const auto pair = std::ranges::find_if(ways, [&](const auto& way) { return ways.contains(way.first + 1); });
        // Reckons on from two neighbours: if page 2 is 0 away and page 3 is -4, page 6 is 0 + (-4
        // - 0) * (6 - 2) = -16 away.
        if (pair != ways.end())
            centerDis = pair->second + (ways[pair->first + 1] - pair->second) * float(centerIndex - pair->first);
    }
    Glide();
}

// Movement.

void CustomerDragAndDrop::Begin(Turn turn) {
    mTurn = turn;
    if (widgetGrid) mOrder = widgetGrid->TakeOver();
}

// `mTurn` isn't reset when the list gets another order; it merely stops counting here.
CustomerDragAndDrop::Turn CustomerDragAndDrop::Present() const {
    return widgetGrid && widgetGrid->Order() != mOrder ? Turn::None : mTurn;
}

// Makes the first step at once, so a glide shorter than `centerDiff` is already over on return.
void CustomerDragAndDrop::Glide() {
    const glm::vec3 target = moveObj->Position() + Along(centerDis);
    const Ref<Node> parent = moveObj->Parent();
    targetPos = parent ? parent->ToLocal(target) : target;
    Begin(Turn::Glide);
    DoMove();
}

void CustomerDragAndDrop::GlideToNearest() {
    if (!moveObj) return;
    UpdateDisAndIndex();
    Glide();
}

void CustomerDragAndDrop::Center() {
    Begin(Turn::None);
    UpdateDisAndIndex();
    moveObj->SetPosition(moveObj->Position() + Along(centerDis));
    FollowWithGrid();
}

void CustomerDragAndDrop::DoMove() {
    if (Present() != Turn::Glide) return;
    const Ref<Node> parent = moveObj->Parent();
    // The goal is turned into world space anew for each step, so it moves along with the parent.
    const glm::vec3 here = moveObj->Position(), target = parent ? parent->ToWorld(targetPos) : targetPos;
    const float rest = target[Axis()] - here[Axis()];
    const float step = engine::Time().delta * moveSpeed;
    // A step that covers the rest lands on the goal but leaves `mTurn` at `Glide`; the next call
    // finds no rest and ends it.
    if (std::abs(rest) <= centerDiff) mTurn = Turn::None;
    if (mTurn == Turn::None || step >= std::abs(rest))
        moveObj->SetLocalPosition(targetPos);
    else
        moveObj->SetPosition(here + Along(std::copysign(step, rest)));
    FollowWithGrid();
}

void CustomerDragAndDrop::Finish() {
    if (Present() == Turn::Throw) GlideToNearest();
    // Asked again, since the glide begun above may have ended in its first step.
    if (Present() != Turn::Glide) return;
    mTurn = Turn::None;
    moveObj->SetLocalPosition(targetPos);
    FollowWithGrid();
}

// Before `Init` there are no pages to measure, so the index is kept. `Begin` takes an order for
// it, by which `Init` sees whether it still holds.
void CustomerDragAndDrop::JumpTo(int index) {
    if (nodeList.empty()) {
        mFirstIndex = index;
        return Begin(Turn::None);
    }
    // In a list with entries, clamping first keeps an index out of range from wrapping round or
    // reversing `nextStep`.
    SetIndexAndMove(std::clamp(index, 0, std::max(GetMaxIndex(), 0)));
    Finish();
}

void CustomerDragAndDrop::OnPagesChanged() {
    // A finger or the moving list has the say for now; the release or the stop brings the nearest
    // page to its place later.
    if (!moveObj || firstPointerUp || (widgetGrid && widgetGrid->IsMoving())) return;
    if (Present() == Turn::None)
        Center();
    else
        GlideToNearest();
}

void CustomerDragAndDrop::FollowWithGrid() const {
    // Run after each placement of `moveObj` in this class, or the list would go on from an
    // outdated offset.
    if (widgetGrid) widgetGrid->SetDiff((GetNode().LocalPosition() - widgetGrid->Start())[Axis()], false);
}

void CustomerDragAndDrop::DoInertiaMove() {
    if (Present() != Turn::Throw) return;
    // Slows down per frame, not per second: a speed of 2 with `acceleration` 0.1 lasts about 20
    // frames. The frame that reaches 0 begins the glide instead.
    mThrow = engine::MoveTowards(mThrow, 0, acceleration);
    if (mThrow != 0) {
        moveObj->SetPosition(moveObj->Position() + moveObj->Rotation() * Along(mThrow * engine::Time().delta));
        return FollowWithGrid();
    }
    ResetAutoSwitchTime();
    mSamples.clear();
    GlideToNearest();
    engine::LogInfo("松手后去 " + std::to_string(centerIndex));
}

// Needs at least one sample. For places 0, 10, 20, 15, 5 the way changes sign at 20, so the stroke
// is 15 long and goes backward. In 0.05 s that makes 300, which the default maximum cuts to -10.
void CustomerDragAndDrop::Throw() {
    // Only the last stroke counts: from where the finger turned back.
    std::size_t start = 0;
    float direction = 0;
    for (std::size_t i = 0; i + 1 < mSamples.size(); ++i) {
        const float way = mSamples[i + 1].place - mSamples[i].place;
        if (way * direction < 0) start = i;
        if (direction == 0 || way * direction < 0) direction = way;
    }
    const double time = mSamples.back().time - mSamples[start].time;
    const float length = std::abs(mSamples.back().place - mSamples[start].place);
    // Samples of the same moment give speed 0; the next `DoInertiaMove` then glides to the nearest
    // page.
    const float speed = time > 0 ? float(length / time) * inertiaSpeed : 0;
    mThrow = std::copysign(std::clamp(speed, 0.0f, inertiaSpeed_Max), direction);
    const glm::vec3 velocity = Along(mThrow);
    engine::LogError(engine::Format("dis = {0} t = {1} inertiaDir = ({2:F1}, {3:F1}, {4:F1})",
                                    {length, time, velocity.x, velocity.y, velocity.z}));
    Begin(Turn::Throw);
}

// Touches.

void CustomerDragAndDrop::OnPointerDown() {
    // Stops the pages where they are, and old samples must not count for the new stroke.
    mTurn = Turn::None;
    mSamples.clear();
    firstPointerUp = true;
}

void CustomerDragAndDrop::OnDrag(float x, float y, double time) {
    // The oldest goes first, so the samples stay in the order of time that `Throw` relies on.
    if (mSamples.size() == maxRecord) mSamples.erase(mSamples.begin());
    mSamples.push_back({moveType == MoveType::Horizontal ? x : y, time});
}

void CustomerDragAndDrop::OnPointerUp() {
    // Each canvas page watches the touches itself, so one release can arrive several times. Only
    // the first after a press counts.
    if (!std::exchange(firstPointerUp, false)) return;
    ResetAutoSwitchTime();
    // The list may have turned a page already, or run on after a flick: then it tells when it stops.
    if (Present() == Turn::Glide || (widgetGrid && widgetGrid->IsMoving())) return;
    // A stroke needs two samples.
    if (inertiaEnable && mSamples.size() > 1)
        Throw();
    else
        GlideToNearest();
}

void CustomerDragAndDrop::OnStopInertiaAnimation() {
    if (firstPointerUp || Present() == Turn::Throw) return;
    GlideToNearest();
    ResetAutoSwitchTime();
    // Measured again, because `GlideToNearest` does so only if there is a `moveObj`.
    UpdateDisAndIndex();
    onStopAnimationFun(centerIndex);
}

void NodeCtrl_Widget::OnCreate() {
    const auto listener = engine::WidgetEventListener::Get(GetNode());
    listener->onPress.Add(this, [this](bool pressed) {
        if (pressed)
            CustomerDragAndDrop::EventManager::FireEvent(Events::OnPointerDown, 0, 0);
        else
            OnPointerUp();
    });
    listener->onDrag.Add(this, [](glm::vec2) {
        // The place of the finger rather than the movement passed in, since `Throw` takes
        // differences between places.
        const glm::vec2 finger = engine::WidgetCamera::CurrentTouch().position;
        CustomerDragAndDrop::EventManager::FireEvent(Events::OnDrag, finger.x, finger.y);
    });
}

void NodeCtrl_Widget::OnPointerUp() {
    CustomerDragAndDrop::EventManager::FireEvent(Events::OnPointerUp, 0, 0);
}

void NodeCtrl_Canvas::OnFrame() {
    const int before = std::exchange(mTouches, engine::WidgetCamera::TouchCount());
    // Lifting one of two fingers counts too, wherever it was.
    if (mTouches < before) CustomerDragAndDrop::EventManager::FireEvent(Events::OnPointerUp, 0, 0);
}

}  // namespace client
