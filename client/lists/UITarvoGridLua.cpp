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
#include "engine/run/Clock.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {

using engine::Node;
using engine::Ref;
using Carousels = CustomerDragAndDrop::EventManager;

// Set-up.

void UITarvoGridLua::OnCreate() {
    const auto own = GetNode().Get<LuaBindCell>();
    if (DataRoot && own)
        for (const auto& root : DataRoot->GetNode().GetAll<LuaBindRoot>())
            if (root->OutType == own->InType) {
                DataRoot = root;
                break;
            }
    // What fits the list to the screen makes the cells too.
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
        isAutoLenth = true;
        cellHeight *= -ResolutionScale;
    }
    // They are measured in another scale now.
    mHeights = {};
    mHeights.Resize(mDataCount);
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

    // Somebody may have given the content another place meanwhile.
    if (const glm::vec3 here = GetNode().LocalPosition(); here != beginPos + Along(diff)) beginPos = here;
    for (const GridCell& cell : mCells) cell.node->SetLocalScale(glm::vec3(ResolutionScale));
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

void UITarvoGridLua::TellCarousel() const {
    // One that does not run yet looks for its pages when it starts.
    const auto carousel = GetNode().Get<CustomerDragAndDrop>();
    if (carousel && carousel->IsRunning()) carousel->Init();
}

engine::Routine UITarvoGridLua::ApplyWaiting() {
    co_await engine::EndOfFrame();
    if (std::exchange(mCountWaits, false)) {
        ApplyCount(mDataCount);
        if (FollowsEnd()) ViewDown();
    }
    SeeWaiting();
}

void UITarvoGridLua::SeeWaiting() {
    if (const auto index = std::exchange(mWaitingIndex, std::nullopt)) SeeIndex(*index);
}

void UITarvoGridLua::CallNotifyGridCount(int count) {
    if (!NotifyGridCountFun.empty()) mGridCount.Call(NotifyGridCountFun, count);
}

void UITarvoGridLua::SetScrollViewHeight(int length) {
    if (!mInitDone) return;
    const float more = float(length) - 5 - maxlenth;
    maxlenth += more;
    beginPos.y += more / 2;
    if (maxlenth > 200 || diff > 1) diff -= more;
    const int lines = engine::ToInt32(maxlenth / perlenth) + HideLineCount + SpareLines();
    MakeCells(PerLineCount * lines, 1);
    TellCarousel();
    if (isAutoLenth)
        SetTotleHeight(mHeights.Total());
    else
        ResetPosition();
    SetDiff(diff, true);
    SetDataCount(mDataCount);
}

void UITarvoGridLua::ExecuteInEditor() {
    if (mCells.empty()) {
        int index = 0;
        for (const auto& child : GetNode().Children())
            if (const auto place = PlaceFor(index++)) child->SetLocalPosition(*place);
        return;
    }
    if (isAutoLenth || AutoReset) {
        Reset();
    } else {
        ResetPosition();
        SetDiff(diff, true);
        RefreshObj();
        UpdateAllPositions();
    }
    TellCarousel();
}

// Entries.

void UITarvoGridLua::SetDataCount(int value) {
    const int before = mDataCount;
    SetCount(value);
    mCountWaits = !mInitDone;
    if (mCountWaits) return;
    ApplyCount(before);
    SeeWaiting();
}

void UITarvoGridLua::ApplyCount(int before) {
    if (isAutoLenth) return DataCountChange(before);
    if (AutoReset) return Reset();
    ResetPosition();
    // A finger may have pulled it beyond its old end to get more.
    SetDiff(diff, mDataCount < before);
    RefreshObj();
}

void UITarvoGridLua::Reset() {
    Halt();
    if (isAutoLenth) return DeOrderUpdate();
    ResetPosition();
    diff = logicDiff = 0;
    mNowSeeIndex = 0;
    GetNode().SetLocalPosition(beginPos);
    ResetBarPosition();
    RefreshObj();
}

int UITarvoGridLua::GetGroupCount() const {
    if (!IsIrregularity) return (mDataCount + PerLineCount - 1) / PerLineCount;
    const int shortLine = PerLineCount - 1, pair = PerLineCount + shortLine, rest = mDataCount % pair;
    return mDataCount / pair * 2 + (rest > 0) + (rest > shortLine);
}

RecyclingGrid::Range UITarvoGridLua::GetCanSee() {
    if (isAutoLenth) return SeenHeights();
    const int count = GetDragCount() + 2 * PerLineCount;
    if (MainBanner) {
        const int first = PerLineCount * std::max(mNowSeeIndex - 1, 0);
        return {first, first + std::min(count, mDataCount)};
    }
    // One line before the view is there too.
    int first = PerLineCount * std::max(mNowSeeIndex - 1, 0);
    if (IsIrregularity)
        first = mNowSeeIndex / 2 * (2 * PerLineCount - 1) + (mNowSeeIndex % 2 != 0 ? PerLineCount - 1 : 0);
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
    if (isAutoLenth)
        RefreshObjHeight();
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
    // One that belongs to neither side stays as it was.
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
    if (isAutoLenth) {
        const float y = PlaceOfHeight(cell), middle = ResolutionScale * cellWidth / 2;
        cell.node->SetLocalPosition({middle - Bend((-y - diff) / mPanel->FinalClipRegion().w), y, 0});
    } else if (const auto place = PlaceFor(PlaceOf(index))) {
        cell.node->SetLocalPosition(*place);
    }
    if (IsIrregularity) cell.node->SetLocalRotation(engine::FromAxis(float(MyRandom::Random(-5, 5)), {0, 0, 1}));
}

float UITarvoGridLua::Bend(float place) const {
    return ConduplicateLine ? animationCurve.At(place) * float(offset) : 0;
}

std::optional<glm::vec3> UITarvoGridLua::PlaceFor(int index) const {
    const float width = ResolutionScale * cellWidth, height = ResolutionScale * cellHeight;
    const bool isTop = ScrollView->layout == TarvoLayout::Top;
    if (IsIrregularity) {
        const int shortLine = PerLineCount - 1, pair = PerLineCount + shortLine, rest = index % pair;
        const bool isLong = rest >= shortLine;
        if (!IsVertical() || !isTop) return {};
        return glm::vec3((isLong ? float(rest - shortLine) + 0.5f : float(rest) + 1) * width,
                         -(float(index / pair * 2 + isLong) + 0.5f) * height, 0);
    }
    const int column = index % PerLineCount;
    const float across = float(column) + 0.5f, along = float(index / PerLineCount) + 0.5f;
    const glm::vec4 region = mPanel->FinalClipRegion();
    if (!IsVertical()) {
        if (ConduplicateLine) {
            const float place = cellWidth * float(index);
            return glm::vec3(
                along * width,
                -across * width - Bend((isTop ? std::abs(place + diff) : place + cellWidth / 2 - diff) / region.z), 0);
        }
        if (!isTop) return {};
        return glm::vec3(along * width, -across * height, 0);
    }
    if (!isTop) return glm::vec3(across * width, along * height, 0);
    if (isChangeInterval) {
        const float spread = IntervalCurve.At((along * cellHeight - diff) / mPanel->ViewSize().y) - 1;
        return glm::vec3(across * cellWidth + spread * cellWidth * float(2 * column + 1 - maxPerLine) / 2,
                         -along * height, 0);
    }
    return glm::vec3(across * width - Bend((along * height - diff) / region.w), -along * height, 0);
}

// Scrolling.

void UITarvoGridLua::SeeIndex(int index) {
    if (!mInitDone || mCountWaits) {
        mWaitingIndex = index;
        return;
    }
    Halt();
    double place = double(perlenth) * index;
    if (isAutoLenth) {
        RefreshObjHeight();
        MeasureEntry(std::clamp(index, 0, std::max(mDataCount - 1, 0)), {});
        place = mHeights.Before(index);
    }
    SetDiff(Sign() * float(std::min(place, double(End()))), true);
}

void UITarvoGridLua::SetNext(int step) {
    if (!mInitDone || IsVertical() || (step != 1 && step != -1)) return;
    Halt();
    SetDiff(std::clamp(diff - float(step) * perlenth, -End(), 0.0f), true);
}

void UITarvoGridLua::ResetPosition() {
    if (!isAutoLenth) SetTotleHeight(double(GetGroupCount()) * perlenth);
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
    if (fits) {
        if (diff != 0) SetDiff(0, false);
        moveUpOrDown = true;
    }
    ResetBarPosition();
}

void UITarvoGridLua::SetDiff(float newDiff, bool byLogic) {
    if (!mInitDone || !std::isfinite(newDiff)) return;
    const float before = diff;
    logicDiff = Sign() * std::clamp(Sign() * newDiff, 0.0f, MainBanner ? INFINITY : End());
    diff = byLogic ? logicDiff : newDiff;
    if (diff != before) moveUpOrDown = IsVertical() == (diff > before);
    mMotion.frameCount = engine::Time().frame;
    GetNode().SetLocalPosition(beginPos + Along(diff));
    ResetBarPosition();
    if (isAutoLenth) return SeeHeights();
    const int line = StepsIn(std::abs(logicDiff), perlenth);
    if (std::exchange(mNowSeeIndex, line) != line)
        RefreshObj();
    else if (IsBent())
        UpdateAllPositions();
}

void UITarvoGridLua::Press(bool pressed) {
    if (pressed) {
        Halt();
        mMotion.mDt = 0;
        mMotion.frameCount = PressTime = engine::Time().frame;
        PressDiff = diff;
        return;
    }
    if (MainBanner ? TurnPage() : StartAnimation()) return;
    if (diff != logicDiff) Begin(Kind::Snap);
    Carousels::FireEvent(Carousels::Events::OnStopInertiaAnimation, 0, 0);
}

bool UITarvoGridLua::StartAnimation() {
    if (IsStill() || std::abs(mMotion.mDt) < 1) return false;
    mMotion.animationDiff = mMotion.mDt;
    Begin(Kind::Fling);
    return true;
}

bool UITarvoGridLua::TurnPage() {
    const auto carousel = GetNode().Get<CustomerDragAndDrop>();
    const float way = diff - PressDiff, frames = float(engine::Time().frame - PressTime);
    if (!carousel || way == 0 || std::abs(way) > perlenth / 2 || std::abs(way) < MainBannerSwitchSpeed * frames)
        return false;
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
    GiveDiff(AutoReset && dy < -maxlenth / 3 ? -maxlenth / 3.5f : dy);
}

void UITarvoGridLua::GiveDiff(float d) {
    // The limit is for the way that is left beyond an end.
    const float most = 5 * perlenth * (diff != logicDiff ? 2.0f : 1.0f);
    RecyclingGrid::GiveDiff(std::isfinite(d) ? std::clamp(d, -most, most) : d);
}

// The bar and the marks at the ends.

void UITarvoGridLua::OnStart() {
    if (!verticalScrollBar) return;
    verticalScrollBar->onChange.emplace_back([self = Ref(*this)] {
        if (self) self->OnScrollBar();
    });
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
    const float ratio = end <= 0 || scrolled <= 0 ? 0 : scrolled / end > 0.995f ? 1 : scrolled / end;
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
