#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "client/widgets/ArrivingValues.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

class TextImageView;

/// A text that runs across the screen once. Its end is told to the script function UI_Main.ScrollMsgOver.
class SystemNoticeLogic : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> Content;
    /// How wide the place is where it shows.
    int Length = 190;
    /// Units in a second.
    int Speed = 20;

    /// Shows a text; an empty one hides the notice.
    void ShowNoticeInfo(const std::string& content);

protected:
    void OnFrame() override;

private:
    bool mIsActive = false;

    BOOST_DESCRIBE_CLASS(SystemNoticeLogic, (Component), (Content, Length, Speed, ShowNoticeInfo), (), ())
};

/// A notice whose message has pictures.
class SystemNoticeForTextImage : public engine::Component {
public:
    engine::Ref<TextImageView> Content;
    engine::Ref<engine::WidgetSprite> BackSprite;
    /// The script function that hears of the end.
    std::string LuaCallBack;
    int Length = 190;
    /// Units in a second.
    float xSpeed = 100;
    /// Begins at the left and runs only as far as needed to show its end.
    bool isLeftMove = false;

    /// Shows a text; an empty one hides the notice.
    void ShowNoticeInfo(const std::string& content);

protected:
    void OnCreate() override;

private:
    engine::Routine MoveSoon();
    void Move();
    void Tell();

    engine::RoutineHandle mMove;
    bool mWasShown = false;

    BOOST_DESCRIBE_CLASS(SystemNoticeForTextImage, (Component),
                         (Content, BackSprite, LuaCallBack, Length, xSpeed, isLeftMove, ShowNoticeInfo), (), ())
};

/// A label whose text is made of several values. It changes once all of them have come.
class MoreStringLogic : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> Label;
    int NeedCount = 0;
    std::string Format;

    void SetString(int index, const std::string& value);

private:
    ArrivingValues<std::string> list;

    BOOST_DESCRIBE_CLASS(MoreStringLogic, (Component), (Label, NeedCount, Format), (), ())
};

/// Slides a text that is too long for its place to and fro.
class LabelMoveAnimator : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> Content;
    /// How much of the text can be seen.
    int MaxLength = 0;
    /// Units in a frame.
    int Speed = 1;
    /// Frames of rest before it moves and before it returns.
    int MoveDelay = 20, ResetDelay = 15;

    void LabelChangeStateInit(const std::string& content);

protected:
    void OnFrame() override;

private:
    bool mIsActive = false;
    /// How far it has moved, and shall.
    int haveChange = 0, nMaxDiff = 0;
    int nBeginMoveCount = 0, nResetCount = 0;

    BOOST_DESCRIBE_CLASS(LabelMoveAnimator, (Component), (Content, MaxLength, Speed, MoveDelay, ResetDelay), (), ())
};

}  // namespace client
