#pragma once

#include <boost/describe/class.hpp>

#include "engine/object/Component.h"

namespace engine {
class Material;
class Node;
class ParticleSystem;
class Widget;
}  // namespace engine

namespace client {

/// Burns the picture of a chapter: it spreads in, waits for the scripts, burns away and fades out. Time passes only
/// while the widget is drawn, whose atlas or texture needs a material of its own with a dissolving shader.
class UIBurningEffect : public engine::Component {
public:
    float startChapterSpreadTotalTime = 2;
    float startChapterBurningTotalTime = 2;
    float fadeOutTotalTime = 1;

    void ShowStartChapterUISpreadEffect();
    /// Counts only once the picture has spread.
    void SetCanStartBurning(bool value) { canStartBurning = value && isSpreadEnd; }
    /// The picture as it was at first. A phase that runs goes on.
    void Reset();
    /// Burns the first texture, or sprite, below the given node instead.
    void SetCurrentTextureWeigetInChildren(engine::Ref<engine::Node> t);
    void SetCurrentSpriteWeigetInChildren(engine::Ref<engine::Node> t);
    /// The phase that runs ends in so many seconds.
    void InitStartChapterBurning(float totalTime) { countDownTime = totalTime; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    enum class BurningState { None, StartChapterSpread, StartChapterBurning, FadeOut };

    /// The state of the material: at first nothing of the picture shows. Written at each drawing, since the widget gets
    /// another material whenever its panel is put together anew.
    struct Look {
        float threshold = 0, dissolveAmount = 0, blend = 1;
    };

    void FindWidget();
    void Burn(const engine::Ref<engine::Widget>& widget);
    void UpdateMaterial(engine::Material& mat);
    void Advance();

    engine::Ref<engine::Widget> mWidget;
    float countDownTime = 0;
    BurningState currentState = BurningState::None;
    Look mLook;
    bool isSpreadEnd = false;
    bool canStartBurning = false;

    BOOST_DESCRIBE_CLASS(UIBurningEffect, (Component),
                         (startChapterSpreadTotalTime, startChapterBurningTotalTime, fadeOutTotalTime,
                          ShowStartChapterUISpreadEffect, SetCanStartBurning, Reset, SetCurrentTextureWeigetInChildren,
                          SetCurrentSpriteWeigetInChildren, InitStartChapterBurning),
                         (), ())
};

/// Burns a texture and a sprite away once, with sparks.
class ContinueUIBurningEffect : public engine::Component {
public:
    float continueBurningTotalTime = 1.5f;

    void ShowContinueUIEffect();
    /// Brings back what has burnt.
    void ResetMat();
    /// Burns the first texture, or sprite, below the given node instead.
    void SetCurrentTextureWeigetInChildren(engine::Ref<engine::Node> t);
    void SetCurrentSpriteWeigetInChildren(engine::Ref<engine::Node> t);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Burn(engine::Ref<engine::Widget>& current, const engine::Ref<engine::Widget>& widget);
    void UpdateMaterial(engine::Material& mat);

    engine::Ref<engine::Widget> burnTexture, burnSprite;
    engine::Ref<engine::ParticleSystem> particle;
    float countDownTime = 0;
    bool mIsBurning = false;
    float mDissolveAmount = 0;

    BOOST_DESCRIBE_CLASS(ContinueUIBurningEffect, (Component),
                         (continueBurningTotalTime, ShowContinueUIEffect, ResetMat, SetCurrentTextureWeigetInChildren,
                          SetCurrentSpriteWeigetInChildren),
                         (), ())
};

}  // namespace client
