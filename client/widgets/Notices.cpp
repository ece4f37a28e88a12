/*
 * Holds notices that run across the screen and labels that compose or slide their text. The plain
 * notice and the sliding label move a little in each frame, while the notice with pictures waits
 * in a routine and then leaves the movement to a tween. Both notices tell a script when they are
 * done.
 */
#include "client/widgets/Notices.h"

#include <cmath>
#include <vector>

#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/widgets/TextImageView.h"
#include "engine/animate/NodeTween.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void SystemNoticeLogic::ShowNoticeInfo(const std::string& content) {
    mIsActive = !content.empty();
    if (mIsActive) {
        Content->SetText(content);
        Content->GetNode().SetLocalPosition({0, 0, 0});
    }
    GetNode().SetActive(mIsActive);
}

void SystemNoticeLogic::OnFrame() {
    if (!mIsActive) return;
    const float x = Content->GetNode().LocalPosition().x - engine::Time().delta * static_cast<float>(Speed);
    // With a Length of 190 and a text 100 wide it runs from 0 to -290, which takes 14.5 seconds at
    // a Speed of 20.
    if (x >= static_cast<float>(-Length - Content->Width())) return Content->GetNode().SetLocalPosition({x, 0, 0});
    // The notice is put away before the script is called, so that a new one shown from there is
    // not hidden again.
    mIsActive = false;
    GetNode().SetActive(false);
    TarvoLua::instance().CallLua("UI_Main.ScrollMsgOver");
}

void SystemNoticeForTextImage::OnCreate() {
    // Below a hidden node, this comes after the first notice.
    if (Content && !mWasShown) Content->GetNode().SetLocalPosition({Length, 0, 0});
}

void SystemNoticeForTextImage::ShowNoticeInfo(const std::string& content) {
    mWasShown = true;
    engine::Node& text = Content->GetNode();
    // Stops both the tween and the wait before it; otherwise the former message's movement would
    // go on with the new text.
    engine::StopTweens(text);
    mMove.Stop();
    GetNode().SetActive(!content.empty());
    if (BackSprite) BackSprite->GetNode().SetActive(!content.empty());
    if (content.empty()) return;
    try {
        Content->SetContent(content);
    } catch (const engine::FormatError&) {
        // A message with a bad format is only logged, and the notice still runs, so its end is
        // told.
        Logger::Error("{0}", engine::CaughtText());
    }
    text.SetLocalPosition({isLeftMove ? 0 : Length, 0, 0});
    mMove = engine::Start(this, MoveSoon());
}

engine::Routine SystemNoticeForTextImage::MoveSoon() {
    co_await engine::RealSeconds(0.5);
    Move();
}

void SystemNoticeForTextImage::Move() {
    const int width = Content->BackGround->Width();
    // A text narrower than its place needs no movement, so its end is told at once. Otherwise,
    // with a Length of 190 and a width of 300, it stops at -110.
    if (isLeftMove && width < Length) return Tell();
    engine::Node& text = Content->GetNode();
    const auto end = static_cast<float>(isLeftMove ? Length - width : -width - Content->FontSize / 2);
    const float way = std::abs(end - text.LocalPosition().x);
    engine::NodeTween tween{.to = {end, 0, 0}, .ease = engine::NodeTween::Ease::Even, .inRealTime = true};
    tween.seconds = xSpeed > 0 ? way / xSpeed : 0;
    // The tween may outlive this component, so it holds a reference that it can test, not a bare
    // pointer.
    tween.onEnd = [self = engine::Ref<SystemNoticeForTextImage>(this)] {
        if (self) self->Tell();
    };
    engine::Animate(text, std::move(tween));
}

void SystemNoticeForTextImage::Tell() {
    if (!LuaCallBack.empty()) TarvoLua::instance().CallLua(LuaCallBack);
}

void MoreStringLogic::SetString(int index, const std::string& value) {
    if (!list.Set(index, NeedCount, value))
        return Logger::Warn("MoreStringLogic index overflow! name={0},index={1},value = {2}", GetNode().Name(), index,
                            value);
    // Values that have come stay in the list, so each later one updates the label at once.
    if (!list.AreComplete()) return;
    std::vector<engine::FormatArgument> values;
    for (std::size_t i = 0; i < list.Count(); ++i) values.emplace_back(list[i]);
    Label->SetText(engine::Format(Format, values));
}

void LabelMoveAnimator::LabelChangeStateInit(const std::string& content) {
    mIsActive = false;
    GetNode().SetLocalPosition({0, 0, 0});
    if (content.empty()) return;
    Content->SetText(content);
    const int hidden = Content->Width() - MaxLength;
    // A text 200 wide in a place of 100 slides by 50. Below 2 hidden units the half is 0, and the
    // label stays at rest.
    nMaxDiff = hidden / 2;
    haveChange = nBeginMoveCount = nResetCount = 0;
    mIsActive = hidden >= 2;
}

void LabelMoveAnimator::OnFrame() {
    if (!mIsActive) return;
    if (haveChange < nMaxDiff) {
        // The count is not reset between steps, so the rest comes once per round and then each
        // frame moves. With the defaults the first step falls on frame 21, and the label jumps
        // back on the 16th frame after its last step.
        if (++nBeginMoveCount <= MoveDelay) return;
        haveChange += Speed;
        GetNode().SetLocalPosition({-haveChange, 0, 0});
    } else if (++nResetCount > ResetDelay) {
        GetNode().SetLocalPosition({0, 0, 0});
        haveChange = nBeginMoveCount = nResetCount = 0;
    }
}

}  // namespace client
