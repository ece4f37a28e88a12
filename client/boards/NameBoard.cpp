/*
 * Fills and switches the widgets of one head board from plain values. The share of hit points in
 * mHpSliderValue ties much of it together: SetHpSliderValue stores it, a share of zero clears the
 * board through Reset, and buffs and previews read it later. Hit points therefore have to be set
 * before energy and buffs, which depend on the bar or on that share. Parts shown for a while are
 * hidden by timers of the TimeDispatcher, except for Talk, whose routine belongs to the component
 * and stops when it is disabled.
 */
#include "client/boards/NameBoard.h"

#include <algorithm>

#include "client/boards/FollowConstraint.h"
#include "client/boards/NameBoardDepth.h"
#include "client/objects/InitBaseData.h"
#include "client/scenes/GameLogic.h"
#include "client/tables/TableHelper.h"
#include "client/ui/StackLayout.h"
#include "client/ui/UIRootLua.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Routine.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetToolsEx.h"
#include "engine/widget/WidgetTweener.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

// Rows of the table "Icon".
constexpr int DamageIcon = 16, HealingIcon = 17;
constexpr int OwnCampIcon = 16, OtherCampIcon = 18, NoCampIcon = 17;

// Accepts a null part, so callers need not test for widgets that a template lacks.
void Show(const Ref<engine::Component>& part, bool shown) {
    if (part) part->GetNode().SetActive(shown);
}

// 50 of 200 gives 0.25. A max of 0 gives 0 instead of a division by zero.
float PartOf(std::uint64_t now, std::uint64_t max) {
    if (now == 0 || max == 0) return 0;
    return now == max ? 1 : static_cast<float>(now) / static_cast<float>(max);
}

/// Scripts may tell less of a buff than its icon.
int ValueAt(const std::vector<int>& list, std::size_t index) {
    return index < list.size() ? list[index] : 0;
}

// Withdraws the former timer before its handle is overwritten; otherwise the old action would
// still fire and hide the newer content too early.
void Restart(TimeDispatcher::Handle& timer, int milliseconds, std::function<void()> action) {
    TimeDispatcher& timers = TimeInstance::instance();
    timers.UnregisterTimedEvent(timer);
    timer = timers.RegisterTimedEvent(TimeDispatcher::Delay(milliseconds), std::move(action));
}

// The node is taken by value because the routine outlives the call, and tested after the wait
// because it may be gone by then.
engine::Routine HideAfter(Ref<Node> node, float seconds) {
    co_await engine::Seconds(seconds);
    if (node) node->SetActive(false);
}

}  // namespace

void NameBoard::OnEnable() {
    HideTalk();
    RestLayout();
}

void NameBoard::OnDisable() {
    engine::StopRoutines(this);
    // Stopping the routines also drops a pending HideAfter, so the balloon has to be hidden by
    // hand.
    HideTalk();
}

// Leaves the name, the balloon, the card icons and mHpSliderValue as they are; a caller that wants
// those changed sets them itself.
void NameBoard::Reset() {
    SetObjTypeIconState(1);
    SetNowPlayerIndex(0);
    ResetRestraintIcon(0);
    Show(SkillNameLabel, false);
    Show(buffIcon, false);
    // With -1 as the maximum no place lies below the count, so each point is hidden whatever the
    // state of the bar.
    ResetEnergyPoint(-1, -1);
    for (const auto& icon : BuffListIcon) Show(icon, false);
    Show(hpSlider, false);
    Show(shieldSlider, false);
    Show(RoleTypeIcon, false);
    Show(PreDamageIcon, false);
    Show(PreDieIcon, false);
    ShowHp(0);
}

// Bars.

void NameBoard::SetCamp(int camp) {
    if (!hpSlider) return;
    TableHelper::SetSpriteIconId(hpSlider->ForegroundChangeDelay, camp == 1   ? OwnCampIcon
                                                                  : camp == 2 ? OtherCampIcon
                                                                              : NoCampIcon);
}

void NameBoard::ResetHpBar(std::uint64_t now, std::uint64_t max) {
    SetHpSliderValue(PartOf(now, max));
}

// The share is stored before the check, so that after Reset the buffs and previews already find
// the new value. With bloodType 1 the bar is left alone, but the role icon still appears.
void NameBoard::SetHpSliderValue(float part) {
    mHpSliderValue = part;
    if (part <= 0) return Reset();
    if (bloodType != 1) {
        Show(hpSlider, true);
        ShowHp(part);
    }
    Show(RoleTypeIcon, true);
}

// Draws a share without storing it. That lets a preview lower the bar and later return to
// mHpSliderValue.
void NameBoard::ShowHp(float part) {
    if (hpSlider) hpSlider->SetSliderValue(engine::ToText(part) + ",0,1");
}

void NameBoard::ResetShieldBar(std::uint64_t now, std::uint64_t max) {
    // Divides only while now is below max, so the bar never overfills: 30 of 120 gives 0.25, 150
    // of 120 gives 1. With a max of 0, a shield of 5 gives 1 and a shield of 0 hides the bar.
    const float part = now < max ? PartOf(now, max) : std::min<float>(now, 1);
    Show(shieldSlider, part > 0);
    if (shieldSlider && part > 0) shieldSlider->SetValue(part);
}

// Points appear only while the hit point bar is active; otherwise the count is -1 and they are all
// hidden. Filled points glow from three on, or when the row is full: 2 of 5 fills two without a
// glow, 3 of 5 makes three glow, 2 of 2 makes both glow.
void NameBoard::ResetEnergyPoint(int now, int max) {
    const int count = hpSlider && hpSlider->GetNode().Active() ? max : -1;
    for (std::size_t i = 0; i < EnergyList.size(); ++i) {
        const int place = static_cast<int>(i);
        EnergyList[i]->SetActive(place < count);
        if (place >= count) continue;
        EnergyList[i]->Child(0)->SetActive(place < now);
        // All of them when it is full.
        EnergyList[i]->Child(1)->SetActive((place < now && now > 2) || now == count);
    }
}

void NameBoard::ResetBuffList(BuffLists& buffs) {
    if (BuffListIcon.empty()) return;
    // This empties the caller's own list, not a copy. The lists of times and counts may keep their
    // entries, since they are read only for places that buffList still has.
    if (mHpSliderValue == 0) buffs.buffList.clear();
    for (std::size_t i = 0; i < BuffListIcon.size(); ++i) {
        const bool isThere = i < buffs.buffList.size();
        Show(BuffListIcon[i], isThere);
        if (!isThere) continue;
        TableHelper::SetSpriteIconId(BuffListIcon[i], buffs.buffList[i]);
        if (const auto buff = BuffListIcon[i]->GetNode().GetBelow<NameBoardBuffLogic>(engine::Search::All))
            buff->SetBuffCountAndTime(ValueAt(buffs.timeList, i), ValueAt(buffs.countList, i));
    }
}

void NameBoard::SetPreDamageValue(int kind, float rate) {
    if (!PreDamageIcon) return;
    if (kind == 1) {
        Show(PreDieIcon, false);
        ShowPreview(HealingIcon, mHpSliderValue + rate);
    } else if (kind == 0) {
        const float left = std::max(mHpSliderValue - rate, 0.0f);
        // The comparison with 0 is exact because std::max returns precisely 0 once the damage
        // reaches the share.
        Show(PreDieIcon, left == 0);
        ShowHp(left);
        ShowPreview(DamageIcon, mHpSliderValue);
    } else {
        Show(PreDieIcon, false);
        Show(PreDamageIcon, false);
        ShowHp(mHpSliderValue);
    }
}

void NameBoard::ShowPreview(int icon, float part) {
    TableHelper::SetSpriteIconId(PreDamageIcon, icon);
    PreDamageIcon->SetFillAmount(part);
    Show(PreDamageIcon, true);
    if (const auto tween = PreDamageIcon->GetNode().Get<engine::WidgetTweener>()) tween->ResetPlay();
}

// Icons.

void NameBoard::ResetRestraintIcon(int type) {
    if (!RestraintIcon || !BearIcon) return;
    Show(RestraintIcon, type == 1);
    Show(BearIcon, type == 2);
}

void NameBoard::SetRoleType(int type) {
    if (RoleTypeIcon) RoleTypeIcon->SetSpriteName("RoleType_" + std::to_string(type));
}

// Grey and coloured icons lie in two atlases whose names differ by the ending "Grey", which is
// appended for state 0 and cut off otherwise. Nothing happens while the name is unknown or already
// fits the state.
void NameBoard::SetObjTypeIconState(int state) {
    if (!RoleTypeIcon) return;
    constexpr std::string_view Grey = "Grey";
    if (mIconAtlas.empty()) mIconAtlas = RoleTypeIcon->AtlasName();
    const bool isGrey = mIconAtlas.find(Grey) != std::string::npos;
    if (mIconAtlas.empty() || isGrey == (state == 0)) return;
    mIconAtlas = isGrey ? mIconAtlas.substr(0, mIconAtlas.size() - Grey.size()) : mIconAtlas + std::string(Grey);
    RoleTypeIcon->SetAtlas(mIconAtlas, "");
}

void NameBoard::SetObjMustType(int index) {
    for (std::size_t i = 0; i < MustCardIcon.size(); ++i) Show(MustCardIcon[i], static_cast<int>(i) == index);
}

// Seat 2 lights entry 1; index 0 is compared as -1 and matches no entry.
void NameBoard::SetNowPlayerIndex(int index) {
    for (std::size_t i = 0; i < BelongIconList.size(); ++i)
        BelongIconList[i]->SetActive(static_cast<int>(i) == index - 1);
}

// Parts that show for a while.

void NameBoard::SetSkillName(const std::string& text, int milliseconds) {
    Show(SkillNameLabel, !text.empty());
    if (!SkillNameLabel || text.empty()) return;
    SkillNameLabel->SetText(text);
    Restart(skillShowTrigger, milliseconds, [label = SkillNameLabel] { Show(label, false); });
}

void NameBoard::SetBuffEffectIcon(int icon, int milliseconds) {
    Show(buffIcon, icon >= 0);
    if (!buffIcon || icon < 0) return;
    TableHelper::SetSpriteIconId(buffIcon, icon);
    Restart(buffShowTrigger, milliseconds, [sprite = buffIcon] { Show(sprite, false); });
}

void NameBoard::SetMissionDesc(const std::string& text, int milliseconds) {
    Show(PopTalkLabel, !text.empty());
    if (PopTalkLabel && !text.empty()) {
        // First of all: a damaged message throws.
        Restart(trigger, milliseconds, [self = Ref(this)] {
            // Uses TimeOver instead of just hiding the label, because the layout has to be
            // arranged again without the balloon.
            if (self) self->TimeOver();
        });
        PopTalkLabel->SetContent(text);
    }
    RestLayout();
}

void NameBoard::TimeOver() {
    HideTalk();
    RestLayout();
}

void NameBoard::Talk(const std::string& text, float seconds) {
    if (!PopTalkLabel) return;
    Show(PopTalkLabel, true);
    PopTalkLabel->SetContent(text);
    // An earlier HideAfter would otherwise end the new text too soon.
    engine::StopRoutines(this);
    engine::Start(this, HideAfter(&PopTalkLabel->GetNode(), seconds));
    RestLayout();
}

void NameBoard::HideTalk() {
    Show(PopTalkLabel, false);
}

void NameBoard::InPool() {
    // A timer still running would hide the balloon after the board has gone to its next owner.
    TimeInstance::instance().UnregisterTimedEvent(trigger);
    if (const auto depth = GetNode().Get<NameBoardDepth>()) depth->Stop();
}

// The name.

void NameBoard::HideName() {
    Show(Label, false);
}

void NameBoard::SetText(const std::string& text) {
    if (!Label) return;
    Label->SetText(text);
    Show(Label, true);
    RestLayout();
}

void NameBoard::SetText(const std::string& text, engine::Color color) {
    // Turns each part into 0..255, cutting off fractions: (1, 0.5, 0) becomes [FF7F00], as 127.5
    // is cut to 127.
    const auto part = [](float value) { return static_cast<int>(engine::Clamp01(value) * 255); };
    SetText(engine::Format("[{0:X2}{1:X2}{2:X2}]", {part(color.r), part(color.g), part(color.b)}) + text + "[-]");
}

void NameBoard::RestLayout() {
    if (LayoutTitle) LayoutTitle->ResetLayout();
}

// The place.

void NameBoard::SetOwner(Ref<Node> anchor, Ref<Node> parent, float offset) {
    if (!parent) return;
    engine::WidgetToolsEx::SetParentEX(&GetNode(), parent);
    GetNode().SetLocalScale(glm::vec3(1));
    // Kept as the base for SetFlyOffset and ResetOffset, so repeated calls don't add up: a base of
    // 2 flies at 2.4 each time.
    mOffset = offset;
    if (mConstraint) {
        mConstraint->target = anchor;
        mConstraint->uiCamera = UIRootLua::Instance->GetUICamara();
    }
    ResetOffset();
    if (!GameLogic::Instance) engine::LogError("创建名字板失败 GameLogic.Instance null");
}

void NameBoard::SetFlyOffset() {
    if (mConstraint) mConstraint->offset = {0, mOffset + 0.4f, 0};
}

void NameBoard::ResetOffset() {
    if (mConstraint) mConstraint->offset = {0, mOffset, 0};
}

// Parts of the board.

void NameBoardBuffLogic::SetBuffCountAndTime(int time, int count) {
    if (!BuffCount || BuffTime.empty()) return;
    BuffCount->SetText(std::to_string(count));
    Show(BuffCount, count > 1);
    for (std::size_t i = 0; i < BuffTime.size(); ++i) Show(BuffTime[i], static_cast<int>(i) < time);
}

// With 2 of 3 and five nodes, three are shown and the first two of them are filled.
void NameBoardEPLogic::SetEpState(int now, int max) {
    for (std::size_t i = 0; i < EpBgList.size(); ++i) {
        const int place = static_cast<int>(i);
        EpBgList[i]->SetActive(place < max);
        if (place < max) EpBgList[i]->Child(0)->SetActive(place < now);
    }
}

}  // namespace client
