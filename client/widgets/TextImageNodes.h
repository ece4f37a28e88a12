#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class BoxCollider;
class Widget;
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

// The pieces of a TextImageView. Their templates bind a click to OnClickNode. The touch id is the scripts' own; "0" and
// nothing mean that a piece is not to be touched.

class TextImageNodeLable : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> Lable;
    engine::Ref<engine::BoxCollider> Collider;

    /// Call it after the text is set: the collider gets its size.
    void SetTouchId(const std::string& id);
    /// Called with the touch id.
    void SetCallBackFunc(const std::string& name) { callBackFunc = name; }
    void OnClickNode();

private:
    std::string mTouchId;
    std::string callBackFunc;

    BOOST_DESCRIBE_CLASS(TextImageNodeLable, (Component), (Lable, Collider, OnClickNode), (), ())
};

class TextImageNodeSprite : public engine::Component {
public:
    void SetTouchId(const std::string& id) { mTouchId = id; }
    /// UIChatButtonChatLink(touch id)
    void OnClickNode();

private:
    std::string mTouchId;

    BOOST_DESCRIBE_CLASS(TextImageNodeSprite, (Component), (OnClickNode), (), ())
};

/// A recorded message: its length, and waves that move while it is played.
class TextImageNodeVoice : public engine::Component {
public:
    enum class Align { Left, Middle, Right };
    BOOST_DESCRIBE_NESTED_ENUM(Align, Left, Middle, Right)

    engine::Ref<engine::WidgetLabel> VoiceTime;
    /// The waves of the player's own messages, which stand at the right, and of those of others.
    engine::Ref<engine::Widget> MineTweenContainer, OthersTweenContainer;
    /// Pictures in a second.
    int mSpeed = 6;

    void SetTouchId(const std::string& id) { mTouchId = id; }
    void SetLabelContent(const std::string& seconds, int fontSize);
    void ResetSpriteAniPos(Align align, int diffHeight, int diffWidth);
    /// Costs nothing while the state stays the same.
    void SetVoiceAnimState(bool state);
    /// UIChatButtonChatLink(touch id)
    void OnClickNode();

protected:
    void OnEnable() override { Init(); }
    void OnFrame() override;
    /// The next message that gets it is not played yet.
    void OnDisable() override { SetVoiceAnimState(false); }

private:
    using Sprites = std::vector<engine::Ref<engine::WidgetSprite>>;

    void Init();

    std::string mTouchId;
    Sprites mMineSprites, mOtherSprites;
    /// The sprites that show.
    Sprites mTweenSprites;
    bool mLastPlayState = false;
    bool mIsInit = false;
    /// The next picture.
    std::size_t mAddCount = 0;
    float mTimeInterval = 0;

    BOOST_DESCRIBE_CLASS(TextImageNodeVoice, (Component),
                         (VoiceTime, MineTweenContainer, OthersTweenContainer, mSpeed, SetVoiceAnimState, OnClickNode),
                         (), ())
};

/// Stands beside a TextImageView and passes on to its voice whether that is played now.
class PlayVoiceAnim : public engine::Component {
public:
    void SetVoiceAnimState(bool state) { mState = state; }

protected:
    void OnFrame() override;
    void OnDisable() override { TINV = nullptr; }

private:
    bool mState = false;
    engine::Ref<TextImageNodeVoice> TINV;

    BOOST_DESCRIBE_CLASS(PlayVoiceAnim, (Component), (SetVoiceAnimState), (), ())
};

}  // namespace client
