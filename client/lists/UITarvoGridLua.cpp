#include "client/lists/UITarvoGridLua.h"

#include <algorithm>
#include <cmath>

#include "client/core/Logger.h"
#include "client/core/Random.h"
#include "client/lists/CustomerDragAndDrop.h"
#include "client/lists/GridForwarders.h"
#include "client/lists/ScrollViewResolution.h"
#include "client/render/ChangeRenderQueue.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Broadcast.h"
#include "engine/run/Clock.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {

using engine::Node;
using engine::Ref;
using Carousels = CustomerDragAndDrop::EventManager;

namespace {

/// The view ends so far above the lower edge of the height that scripts give.
constexpr float ViewMargin = 5;
/// In a lower view, a list at its start stays there when the height changes: in others it keeps what stands at the
/// lower edge, where a keyboard comes up.
constexpr float LowView = 200;
/// The most lines in one step: a finger that jumps does not throw the list far away.
constexpr float LongestStep = 5;
/// Cells of a honeycomb lean by so many degrees.
constexpr int LeastTilt = -5, MostTilt = 4;
/// From this part of the way on, the list counts as scrolled to its end.
constexpr float NearlyAll = 0.995f;

}  // namespace

// Set-up.

void UITarvoGridLua::OnCreate() {
    const auto own = GetNode().Get<LuaBindCell>();
    if (DataRoot && own)
        for (const auto& root : DataRoot->GetNode().GetAll<LuaBindRoot>())
            if (root->OutType == own->InType) {
                DataRoot = root;
                break;
            }
    // ScrollViewResolution makes the cells after it has fitted the list to the screen.
    const Ref<Node> above = GetNode().Parent();
    if (above && above->Get<ScrollViewResolution>()) return;
    AwakeLogic();
    CallNotifyGridCount(maxPerLine);
}

void UITarvoGridLua::AwakeLogic() {
    const Ref<Node> above = GetNode().Parent();
    const auto scrollView = above ? above->Get<UITarvoScrollViewLua>() : nullptr;
    if (!scrollView) return Logger::Error("UITarvoScrollViewLua is null, objName:{0}", GetNode().Path());
    if (!ScrollView) ScrollView = scrollView;
    if (!scrollView->thisGrid) scrollView->thisGrid = this;
    IsCallFunc = IsCallFunc && !NewMsgFuncName.empty();
    IsSeeNewFunc_CallFunc = IsSeeNewFunc_CallFunc && !SeeNewFuncName.empty();
    if (IsVertical() && cellHeight < 0) {
        cellHeight *= -ResolutionScale;
        mMeasured.emplace(*this);
    } else if (mMeasured) {
        mMeasured.emplace(*this);  // all heights have another scale now
    }
    gridWidget = GetNode().Get<engine::Widget>();
    isViewBar = verticalScrollBar && verticalScrollBar->GetNode().Active();
    Init();
}

void UITarvoGridLua::Init() {
    mPanel = GetNode().GetAbove<engine::WidgetPanel>();
    const glm::vec2 view = mPanel->ViewSize() - mPanel->ClipSoftness();
    maxlenth = IsVertical() ? view.y : view.x;
    perlenth = ResolutionScale * (IsVertical() ? cellHeight : cellWidth);
    PerLineCount = std::max(maxPerLine, 1);
    if (!IsPitch(perlenth)) return;

    // The content may have been moved meanwhile.
    if (const glm::vec3 here = GetNode().LocalPosition(); here != beginPos + Along(diff)) beginPos = here;
    for (const auto& child : GetNode().Children()) child->SetLocalScale(glm::vec3(ResolutionScale));
    MakeCells(PerLineCount * (LinesIn(maxlenth) + SpareLines()), ResolutionScale);
}

int UITarvoGridLua::LinesIn(float length) const {
    return static_cast<int>(std::ceil(length / perlenth));
}

void UITarvoGridLua::OnCellMade(Node& cell) {
    for (const auto& forwarder : cell.GetAllBelow<UITarvoDragScrollViewLua>(engine::Search::All))
        forwarder->mScroll = ScrollView;
}

void UITarvoGridLua::OnCellsReady() {
    if (!Blend) Blend = GetNode().GetAbove<engine::UIWidgetBlend>();
    if (Blend) Blend->OnInitWidgetList();
    ApplyCount(0);
    TellCarousel();
    if (mCountWaits || mWaitingIndex) engine::Start(*this, ApplyWaiting());
}

Ref<CustomerDragAndDrop> UITarvoGridLua::Carousel() const {
    const auto carousel = GetNode().Get<CustomerDragAndDrop>();
    return carousel && carousel->IsRunning() ? carousel : nullptr;
}

void UITarvoGridLua::TellCarousel() const {
    if (const auto carousel = Carousel()) carousel->Init();
}

engine::Routine UITarvoGridLua::ApplyWaiting() {
    co_await engine::EndOfFrame();
    if (std::exchange(mCountWaits, false)) {
        ApplyCount(mDataCount);
        if (mMeasured && IsAutoSeeBottom) ViewDown();
    }
    SeeWaiting();
}

void UITarvoGridLua::SeeWaiting() {
    if (const auto index = std::exchange(mWaitingIndex, std::nullopt)) SeeIndex(*index);
}

void UITarvoGridLua::CallNotifyGridCount(int count) {
    if (!NotifyGridCountFun.empty()) mGridCount.CallOrTell(&GetNode(), NotifyGridCountFun, count);
}

void UITarvoGridLua::SetScrollViewHeight(int length) {
    if (!mInitDone) return;
    // The cells that fill it are made at once, and would never end.
    constexpr int most = 100'000;
    if (length > most) return Logger::Error("No view of a list has the height {0}", length);
    const float more = float(length) - ViewMargin - maxlenth;
    maxlenth += more;
    beginPos.y += more / 2;
    if (maxlenth > LowView || diff > 1) logicDiff = diff -= more;
    const int lines = engine::ToInt32(maxlenth / perlenth) + HideLineCount + SpareLines();
    MakeCells(PerLineCount * lines, 1);
    TellCarousel();
    if (mMeasured)
        mMeasured->ResetNowSeeGrid();
    else
        ResetPosition();
    // A keyboard that opens brings no news.
    ApplyCount(mDataCount);
}

void UITarvoGridLua::ExecuteInEditor() {
    if (mCells.empty()) return PlaceChildren();
    if (mMeasured || AutoReset) {
        Reset();
    } else {
        ResetPosition();
        RefreshObj();
    }
    UpdateAllPositions();
    TellCarousel();
}

void UITarvoGridLua::Preview(bool& arrangement) {
    if (!mPanel) return;
    const bool before = std::exchange(arrangement, true);
    if (mCells.empty())
        PlaceChildren();
    else
        UpdateAllPositions();
    arrangement = before;
}

void UITarvoGridLua::PlaceChildren() const {
    int index = 0;
    for (const auto& child : GetNode().Children())
        if (const auto place = mPlaces.PlaceOf(index++)) child->SetLocalPosition(*place);
}

// Entries.

void UITarvoGridLua::SetDataCount(int value) {
    const int before = mDataCount;
    SetCount(value);
    mCountWaits = !mInitDone;
    if (mCountWaits) return;
    if (ApplyCount(before) && IsCallFunc) mNewMessage.CallOrTell(&GetNode(), NewMsgFuncName);
    SeeWaiting();
}

bool UITarvoGridLua::ApplyCount(int before) {
    if (mMeasured) return mMeasured->DataCountChange(before);
    if (AutoReset)
        Reset();
    else
        ShowEntries();
    return false;
}

void UITarvoGridLua::ShowEntries() {
    ResetPosition();
    RefreshObj();
    if (const auto carousel = Carousel()) carousel->OnPagesChanged();
}

void UITarvoGridLua::Reset() {
    Halt();
    if (mMeasured) return mMeasured->DeOrderUpdate();
    diff = logicDiff = 0;
    ShowEntries();
}

void UITarvoGridLua::ViewDown() {
    if (!mInitDone) return;
    if (mMeasured)
        Reset();
    else
        SeeIndex(0);
    if (IsSeeNewFunc_CallFunc) mSeeNew.CallOrTell(&GetNode(), SeeNewFuncName);
}

void UITarvoGridLua::RefreshObjHeight() {
    if (!mMeasured) return;
    mMeasured->RefreshObjHeight();
    mMeasured->See();
}

void UITarvoGridLua::ResetNowSeeGrid() {
    if (mInitDone && mMeasured) mMeasured->ResetNowSeeGrid();
}

int UITarvoGridLua::GetGroupCount() const {
    return mDataCount > 0 ? mPlaces.LineOf(mDataCount - 1) + 1 : 0;
}

RecyclingGrid::Range UITarvoGridLua::GetCanSee() {
    if (mMeasured) return mMeasured->GetCanSee();
    const int count = GetDragCount() + 2 * PerLineCount;
    // The line before the view is bound, too, but for honeycombs, and endless lists that need it behind the view.
    const bool isBoundBefore = !IsIrregularity && (!MainBanner || mDataCount >= count);
    const int first = mPlaces.FirstOf(isBoundBefore ? std::max(mNowSeeIndex - 1, 0) : mNowSeeIndex);
    if (MainBanner) return {first, first + std::min(count, mDataCount)};
    return {std::min(first, mDataCount), std::min(first + count, mDataCount)};
}

int UITarvoGridLua::PlaceOf(int index) const {
    if (!MainBanner) return index;
    return mSeen.begin + (index + mDataCount - mSeen.begin % mDataCount) % mDataCount;
}

int UITarvoGridLua::Laps() const {
    return mDataCount > 0 ? StepsIn(std::abs(logicDiff) + perlenth / 2, perlenth) / mDataCount : 0;
}

void UITarvoGridLua::RefreshNowSee(Range canSee) {
    RecyclingGrid::RefreshNowSee(canSee);
    if (mMeasured)
        mMeasured->RefreshObjHeight();
    else if (IsBent())
        UpdateAllPositions();
}

GridCell* UITarvoGridLua::GetFree() {
    GridCell* cell = RecyclingGrid::GetFree();
    if (!cell) Logger::Info("GetFree is Error!");
    return cell;
}

void UITarvoGridLua::UpdataCellDataIndex(int index, GridCell& cell) {
    RecyclingGrid::UpdataCellDataIndex(index, cell);
    if (isOpenBlend) SetBlendCell(cell);
}

std::optional<engine::Ref<engine::UIWidgetBlend>> UITarvoGridLua::WarpOfCell(int index) const {
    if (!isOpenBlend) return std::nullopt;
    const int column = maxPerLine == 0 ? index : index % maxPerLine;
    if (std::ranges::count(leftcell, column) > 0) return leftBlend;
    return std::ranges::count(rightcell, column) > 0 ? rightBlend : nullptr;
}

void UITarvoGridLua::SetBlendCell(const GridCell& cell) {
    const auto widget = cell.node->Get<engine::Widget>();
    const auto effect = cell.node->GetBelow<ChangeRenderQueue>(engine::Search::All);
    const auto has = [&](const std::vector<int>& rests) { return std::ranges::count(rests, cell.index % 5) > 0; };
    const bool isLeft = cell.index >= 0 && has(leftcell), isRight = cell.index >= 0 && !isLeft && has(rightcell);
    // A cell on neither side stays as it was.
    if (cell.index >= 0 && !isLeft && !isRight) return;
    for (const auto& [blend, joins] : {std::pair(leftBlend, isLeft), std::pair(rightBlend, isRight)}) {
        if (!blend) continue;
        if (joins) {
            blend->AddWid(widget);
            if (effect) blend->AddNeedBlendEffect(effect);
        } else {
            blend->RemoveWid(widget);
            if (effect) blend->RemoveNeedBlendEffect(effect);
        }
    }
}

// Places.

glm::vec3 UITarvoGridLua::Along(float distance) const {
    return IsVertical() ? glm::vec3(0, distance, 0) : glm::vec3(distance, 0, 0);
}

void UITarvoGridLua::UpdatePosition(int index, GridCell& cell) {
    if (mMeasured)
        cell.node->SetLocalPosition(mPlaces.Bent({ResolutionScale * cellWidth / 2, mMeasured->PlaceOf(cell), 0}));
    else if (const auto place = mPlaces.PlaceOf(PlaceOf(index)))
        cell.node->SetLocalPosition(*place);
    if (IsIrregularity)
        cell.node->SetLocalRotation(engine::FromAxis(float(MyRandom::Random(LeastTilt, MostTilt)), {0, 0, 1}));
}

// Scrolling.

void UITarvoGridLua::SeeIndex(int index) {
    if (!mInitDone || mCountWaits) {
        mWaitingIndex = index;
        return;
    }
    Halt();
    const auto order = mMotion.order;
    const double place = mMeasured ? mMeasured->StartOf(index) : double(perlenth) * index;
    // An order that the scripts gave meanwhile counts, but measuring may have taken its cells since.
    if (order != mMotion.order) return mMeasured->See();
    SetDiff(Sign() * float(std::min(place, double(End()))), true);
    // A page rests at the mark of its carousel, not at the start of the view.
    if (const auto carousel = Carousel()) carousel->JumpTo(index);
}

void UITarvoGridLua::SetNext(int step) {
    if (!mInitDone || IsVertical() || (step != 1 && step != -1)) return;
    Halt();
    if (const auto carousel = Carousel()) {
        carousel->SetIndex(step);
        return carousel->Finish();
    }
    SetDiff(std::clamp(diff - float(step) * perlenth, -End(), 0.0f), true);
}

void UITarvoGridLua::ResetPosition() {
    if (!mMeasured) SetTotleHeight(double(GetGroupCount()) * perlenth);
}

void UITarvoGridLua::SetTotleHeight(double length) {
    const int view = engine::ToInt32(maxlenth);
    const int size = static_cast<int>(std::min(length, double(INT_MAX)));
    const int shown = std::max(size, view);
    totleLenth = float(shown);
    if (gridWidget && IsVertical())
        gridWidget->SetHeight(shown);
    else if (gridWidget)
        gridWidget->SetWidth(shown);
    const bool fits = view >= size;
    if (isViewBar == fits) SetBarShow(!fits);
    // Content that a finger has pulled beyond an end stays as far beyond it.
    PutAt(fits ? 0 : Within(logicDiff) + (diff - logicDiff));
    if (fits) moveUpOrDown = true;
}

void UITarvoGridLua::PutAt(float offset) {
    if (offset != diff) moveUpOrDown = IsVertical() == (offset > diff);
    diff = offset;
    logicDiff = Within(offset);
    mNowSeeIndex = StepsIn(std::abs(logicDiff), perlenth);
    GetNode().SetLocalPosition(beginPos + Along(diff));
    ResetBarPosition();
}

void UITarvoGridLua::SetDiff(float newDiff, bool byLogic) {
    if (!mInitDone || !std::isfinite(newDiff)) return;
    const int line = mNowSeeIndex;
    PutAt(byLogic ? Within(newDiff) : newDiff);
    mMotion.frameCount = engine::Time().frame;
    if (mMeasured)
        mMeasured->See();
    else if (mNowSeeIndex != line)
        RefreshObj();
    else if (IsBent())
        UpdateAllPositions();
}

void UITarvoGridLua::MoveTo(float newDiff) {
    const auto order = mMotion.order;
    if (mMeasured) newDiff = mMeasured->MeasureWay(newDiff);
    if (order != mMotion.order) return mMeasured->See();
    SetDiff(newDiff, false);
}

void UITarvoGridLua::Press(bool pressed) {
    if (pressed) {
        if (IsMoving()) engine::WidgetCamera::TakeClick();
        Halt();
        mMotion.mDt = 0;
        mMotion.frameCount = PressTime = engine::Time().frame;
        PressDiff = diff;
        return;
    }
    if (MainBanner ? TurnPage() : StartAnimation()) return;
    if (IsBeyondEnd()) Begin(Kind::Snap);
    Carousels::FireEvent(Carousels::Events::OnStopInertiaAnimation, 0, 0);
}

bool UITarvoGridLua::StartAnimation() {
    if (IsStill() || std::abs(mMotion.mDt) < SlowestFling()) return false;
    mMotion.animationDiff = mMotion.mDt;
    Begin(Kind::Fling);
    return true;
}

bool UITarvoGridLua::TurnPage() {
    const auto carousel = Carousel();
    const float way = diff - PressDiff, frames = float(engine::Time().frame - PressTime);
    const bool isShort = std::abs(way) <= perlenth / 2, isFast = std::abs(way) >= MainBannerSwitchSpeed * frames;
    if (!carousel || way == 0 || !isShort || !isFast) return false;
    carousel->SetIndex(way > 0 ? -1 : 1);
    return true;
}

void UITarvoGridLua::DragOut() {
    if (MainBanner || !StartAnimation()) Carousels::FireEvent(Carousels::Events::OnPointerUp, 0, 0);
}

void UITarvoGridLua::StopAnimation() {
    Halt();
    moveUpOrDown = true;
    Carousels::FireEvent(Carousels::Events::OnStopInertiaAnimation, 0, 0);
}

void UITarvoGridLua::MovePos(float dx, float dy) {
    if (!IsVertical()) return GiveDiff(dx);
    // A list that starts anew with each count is not pulled down by a third of the view at once.
    GiveDiff(AutoReset && dy < -maxlenth / 3 ? -maxlenth / 3.5f : dy);
}

void UITarvoGridLua::GiveDiff(float d) {
    // The limit is for the way that is left beyond an end.
    const float most = LongestStep * perlenth * (IsBeyondEnd() ? 2.0f : 1.0f);
    RecyclingGrid::GiveDiff(std::isfinite(d) ? std::clamp(d, -most, most) : d);
}

// The bar and the marks at the ends.

void UITarvoGridLua::OnStart() {
    if (!verticalScrollBar) return;
    verticalScrollBar->onChange.emplace_back([self = Ref(*this)] {
        if (self) self->OnScrollBar();
    });
    mHearsBar = true;
    OnEnable();
}

void UITarvoGridLua::OnEnable() {
    // What colours the bar by its state takes the present colour as the usual one.
    if (mHearsBar && verticalScrollBar) engine::Broadcast(verticalScrollBar->GetNode(), "CacheDefaultColor");
}

void UITarvoGridLua::OnScrollBar() {
    if (mIgnoreCallbacks) return;
    mIgnoreCallbacks = true;
    SetDiff(Sign() * (verticalScrollBar ? verticalScrollBar->Value() : 0) * End(), false);
    mIgnoreCallbacks = false;
}

void UITarvoGridLua::ResetBarPosition() {
    const float ratio = ResetNodeView();
    if (mIgnoreCallbacks || !verticalScrollBar || !isViewBar) return;
    mIgnoreCallbacks = true;
    verticalScrollBar->SetValue(ratio);
    mIgnoreCallbacks = false;
}

float UITarvoGridLua::ResetNodeView() {
    const float scrolled = Sign() * diff, end = End();
    const float ratio = end <= 0 || scrolled <= 0 ? 0 : scrolled / end > NearlyAll ? 1 : scrolled / end;
    const auto show = [](const Ref<Node>& mark, bool isShown) {
        if (mark && mark->Active() != isShown) mark->SetActive(isShown);
    };
    show(upNode, ratio > 0);
    show(downNode, end > 0 && ratio < 1);
    return ratio;
}

void UITarvoGridLua::SetBarShow(bool isShown) {
    isViewBar = isShown;
    if (verticalScrollBar) verticalScrollBar->GetNode().SetActive(isShown);
}

}  // namespace client
