#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/run/Routine.h"

namespace engine {
class AnimationClip;
class BoxCollider;
class ClipPlayer;
class WidgetPanel;
class WidgetTweener;
}  // namespace engine

namespace client {

// Movements that play when an object of a window is shown or switched.

/// Plays all tweens of its object from their start whenever it is shown.
class OnTipsEnableAnim : public engine::Component {
protected:
    void OnCreate() override;
    void OnEnable() override { IsStart = true; }
    void OnFrame() override;
    void OnDisable() override;

private:
    std::vector<engine::Ref<engine::WidgetTweener>> thisTweens;
    bool IsStart = false;

    BOOST_DESCRIBE_CLASS(OnTipsEnableAnim, (Component), (), (), ())
};

/// Plays a clip on its object whenever it is shown.
class PlayAnimationOnShow : public engine::Component {
public:
    std::shared_ptr<engine::AnimationClip> Clip;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    engine::Ref<engine::ClipPlayer> Ani;

    BOOST_DESCRIBE_CLASS(PlayAnimationOnShow, (Component), (Clip), (), ())
};

class TweenAutoPlay : public engine::Component {
public:
    engine::Ref<engine::WidgetTweener> Target;

protected:
    void OnEnable() override;

private:
    BOOST_DESCRIBE_CLASS(TweenAutoPlay, (Component), (Target), (), ())
};

/// Keeps a button from being touched while it moves: both are bound to events.
class TweenButton : public engine::Component {
public:
    engine::Ref<engine::BoxCollider> Button;

    void OnClickBtn();
    void OnClickFinish();

private:
    BOOST_DESCRIBE_CLASS(TweenButton, (Component), (Button, OnClickBtn, OnClickFinish), (), ())
};

/// Plays tweens forward when it is switched on, and back when off.
class TweenToggle : public engine::Component {
public:
    std::vector<engine::Ref<engine::WidgetTweener>> Tweens;

    bool Toggle() const { return mToggle; }
    void SetToggle(bool toggle);

    static void DescribeProperties(engine::PropertyList<TweenToggle>& list);

protected:
    void OnDisable() override;

private:
    bool mToggle = false;

    BOOST_DESCRIBE_CLASS(TweenToggle, (Component), (Tweens), (), ())
};

/// Bends a panel when it is shown; the corners are those of the panel's own warp.
class UIPanelBlendBy : public engine::Component {
public:
    engine::Ref<engine::WidgetPanel> panel;
    glm::vec2 leftTopOffest{0}, rightTopOffest{0}, leftBottomOffest{0}, rightBottomOffest{0};

protected:
    void OnEnable() override;

private:
    BOOST_DESCRIBE_CLASS(UIPanelBlendBy, (Component),
                         (panel, leftTopOffest, rightTopOffest, leftBottomOffest, rightBottomOffest), (), ())
};

/// Bobs up and down, a little in each frame.
class ChuanAni : public engine::Component {
public:
    float radian = 0;
    float perRadian = 0.03f;
    float radius = 0.8f;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    glm::vec3 oldPos{0};

    BOOST_DESCRIBE_CLASS(ChuanAni, (Component), (radian, perRadian, radius), (), ())
};

/// Fades its renderer out by the "_Alpha" of the material, then hides the object.
class TestAlpha : public engine::Component {
public:
    void StartChangeFormTime();
    /// Opaque again; but one that still fades is hidden.
    void StopChange();
    /// Shows or hides the object, but not while it fades.
    void StartAlphaEnable(bool enable);

private:
    engine::Routine Fade(float seconds);
    void SetAlpha(float alpha);

    /// Seconds that are left.
    float timeCout = 0;
    bool changing = false;

    BOOST_DESCRIBE_CLASS(TestAlpha, (Component), (StartChangeFormTime, StopChange, StartAlphaEnable), (), ())
};

}  // namespace client
