#pragma once

#include <memory>
#include <string>

#include "client/sound/CutSceneVoices.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

class CutScene;
class TypewriterEffectEx;

/// Opens and closes cut-scenes, one at a time, and owns the widgets that they share. It stays when scenes change, until
/// the next one replaces it.
class TimelineMgr : public engine::Component, public CutSceneVoices {
public:
    static inline engine::Ref<TimelineMgr> Instance;
    /// The open cut-scene, also while it loads; null between two. Scripts may close it in any call, and open another.
    static std::shared_ptr<CutScene> Shown();
    static bool IsPlaying() { return Shown() != nullptr; }

    /// Does nothing while one is open. Type 2 is a part of the story: its actors bring their own controllers.
    void Open(const std::string& name, int type);
    /// Puts back whatever the cut-scene has changed, but for the music: that returns with the next track.
    void Close();
    /// Called when the player taps beside all buttons.
    void OnTimelineStatePlayerInput();

    engine::Ref<engine::Animator> GetAnimParent(int actor) override;
    void ResetSound() override;

    // Settings of scripts before a cut-scene opens, or between two.

    /// The only group of cameras that shall play, if it has a name. Then taps don't resume.
    std::string playGroupTrackName;
    /// The player chooses a name: taps are not meant for the cut-scene.
    bool GiveNameIsOpen = false;

    // From the template.

    engine::Ref<engine::Node> timelineUI;
    engine::Ref<engine::WidgetLabel> label;
    /// Covers the whole screen.
    engine::Ref<engine::WidgetSprite> blackMask;
    /// For special subtitles, with what stands behind them.
    engine::Ref<TypewriterEffectEx> effectLabel;
    engine::Ref<engine::Node> effectLabelBG, effectLabelTranslucenceBG;

protected:
    void OnCreate() override;
    void OnFixed() override;
    void OnDestroy() override;
    void OnQuit() override { mShown.reset(); }

private:
    void SetSound();

    std::shared_ptr<CutScene> mShown;

    BOOST_DESCRIBE_CLASS(TimelineMgr, (Component),
                         (timelineUI, label, blackMask, effectLabel, effectLabelBG, effectLabelTranslucenceBG,
                          OnTimelineStatePlayerInput),
                         (), ())
};

}  // namespace client
