#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/core/TimeDispatcher.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

class FollowConstraint;
class StackLayout;
class TextImageView;
class UISliderNormal;
class UITarvoSlider;
struct BuffLists;

/// The widgets over the head of a character. A template may do without most of them.
class NameBoard : public engine::Component {
public:
    /// 1: its hit points are never shown.
    int bloodType = 0;

    engine::Ref<FollowConstraint> mConstraint;
    engine::Ref<engine::WidgetLabel> Label;
    engine::Ref<TextImageView> PopTalkLabel;
    std::vector<engine::Ref<engine::WidgetSprite>> MustCardIcon;
    std::vector<engine::Ref<engine::Node>> BelongIconList;
    engine::Ref<engine::WidgetSprite> RoleTypeIcon;
    /// Each has a NameBoardBuffLogic below it.
    std::vector<engine::Ref<engine::WidgetSprite>> BuffListIcon;
    /// The first child of each shows that it is filled, the second one glows.
    std::vector<engine::Ref<engine::Node>> EnergyList;
    engine::Ref<StackLayout> LayoutTitle;
    engine::Ref<engine::WidgetSprite> RestraintIcon, BearIcon;
    /// Preview of the damage of a hit, or of a cure.
    engine::Ref<engine::WidgetSprite> PreDamageIcon;
    engine::Ref<engine::WidgetSprite> PreDieIcon;
    engine::Ref<UITarvoSlider> hpSlider;
    engine::Ref<UISliderNormal> shieldSlider;
    engine::Ref<engine::WidgetLabel> SkillNameLabel;
    engine::Ref<engine::WidgetSprite> buffIcon;

    /// Clears the whole board.
    void Reset();
    /// No hit points clear the board, too.
    void ResetHpBar(std::uint64_t now, std::uint64_t max);
    void ResetShieldBar(std::uint64_t now, std::uint64_t max);
    void ResetEnergyPoint(int now, int max);
    /// Empties the lists of who has no hit points.
    void ResetBuffList(BuffLists& buffs);
    void SetCamp(int camp);

    // For so many milliseconds; nothing to show ends them at once.

    void SetSkillName(const std::string& text, int milliseconds);
    void SetBuffEffectIcon(int icon, int milliseconds);
    void SetMissionDesc(const std::string& text, int milliseconds);

    /// Healing (1) or damage (0) to come, as a share of all hit points. Any other kind ends the preview.
    void SetPreDamageValue(int kind, float rate);
    /// 1 for a target that is weak against the player, 2 for one that bears it.
    void ResetRestraintIcon(int type);
    void SetRoleType(int type);
    /// 0 for grey.
    void SetObjTypeIconState(int state);
    /// Shows one of the card icons, counted from 0; -1 for none.
    void SetObjMustType(int index);
    /// Shows the icon of a seat, counted from 1; 0 for none.
    void SetNowPlayerIndex(int index);

    /// Puts the board below a node of the UI and over a place of the scene.
    void SetOwner(engine::Ref<engine::Node> anchor, engine::Ref<engine::Node> parent, float offset);
    /// Raises the board a little, for characters that fly.
    void SetFlyOffset();
    void ResetOffset();
    void HideName();
    void SetText(const std::string& text);
    void SetText(const std::string& text, engine::Color color);
    /// Shows a speech balloon for so many seconds of game time.
    void Talk(const std::string& text, float seconds);
    void RestLayout();
    /// The board is not needed for now.
    void InPool();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void SetHpSliderValue(float part);
    void ShowHp(float part);
    void ShowPreview(int icon, float part);
    void TimeOver();
    void HideTalk();

    TimeDispatcher::Handle trigger, skillShowTrigger, buffShowTrigger;
    float mOffset = 0;
    /// Share of the hit points, from 0 to 1.
    float mHpSliderValue = 0;
    /// Atlas of the role type's icon, which may still be loading.
    std::string mIconAtlas;

    BOOST_DESCRIBE_CLASS(NameBoard, (Component),
                         (mConstraint, Label, PopTalkLabel, MustCardIcon, BelongIconList, RoleTypeIcon, BuffListIcon,
                          EnergyList, LayoutTitle, RestraintIcon, BearIcon, PreDamageIcon, PreDieIcon, hpSlider,
                          shieldSlider, SkillNameLabel, buffIcon),
                         (), ())
};

/// The icon of one buff: how often it counts, and how long it lasts.
class NameBoardBuffLogic : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> BuffCount;
    std::vector<engine::Ref<engine::WidgetSprite>> BuffTime;

    void SetBuffCountAndTime(int time, int count);

private:
    BOOST_DESCRIBE_CLASS(NameBoardBuffLogic, (Component), (BuffCount, BuffTime), (), ())
};

/// A row of points of energy; the first child of each shows that it is filled.
class NameBoardEPLogic : public engine::Component {
public:
    std::vector<engine::Ref<engine::Node>> EpBgList;

    void SetEpState(int now, int max);

private:
    BOOST_DESCRIBE_CLASS(NameBoardEPLogic, (Component), (EpBgList), (), ())
};

}  // namespace client
