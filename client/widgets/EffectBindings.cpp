#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/widgets/Bindings.h"
#include "client/widgets/FiveRadar.h"
#include "client/widgets/Flip.h"
#include "client/widgets/FrameAnimations.h"
#include "client/widgets/ShowAnimations.h"
#include "client/widgets/UIBurningEffect.h"
#include "client/widgets/UIEffects.h"
#include "client/widgets/UIPlayer.h"

namespace client {
namespace {

const BindingClass<SpriteAnimationLogic> SpriteAnimationBinding = {
    "SpriteAnimationBinding",
    {
        // Pictures of its atlas: wave1;wave2;wave3
        {"spriteAniName",
         [](SpriteAnimationLogic& animation, const BoundValue& value) {
             if (!value.IsBlank()) animation.SetSpriteString(value.Text());
         }},
    },
};

const BindingClass<TestAlpha> TestAlphaBinding = {
    "TestAlpha",
    {
        // True makes it opaque, or hides it when it still fades; anything else fades it out
        {"AlphaChange",
         [](TestAlpha& fade, const BoundValue& value) {
             if (BaseBinding::GetValueBoolen(value.raw))
                 fade.StopChange();
             else
                 fade.StartChangeFormTime();
         }},
        // True shows the object, anything else hides it, but not while it fades
        {"Enable2", [](TestAlpha& fade,
                       const BoundValue& value) { fade.StartAlphaEnable(BaseBinding::GetValueBoolen(value.raw)); }},
    },
    "TestAlpha not find Label id ={0}",
};

const BindingClass<Flip> FlipBinding = {
    "FlipBinding",
    {
        // Any value turns the page
        {"FlipPage", [](Flip& page, const BoundValue&) { page.SetFlip(); }},
    },
};

const BindingClass<UIBurningEffect> UIBurnBinding = {
    "UIBurningEffect",
    {
        // 1 lets the picture appear
        {"UISpread",
         [](UIBurningEffect& effect, const BoundValue& value) {
             if (value.Int() != 0) effect.ShowStartChapterUISpreadEffect();
         }},
        // 1 lets the picture burn once it has appeared
        {"UIBurnStart",
         [](UIBurningEffect& effect, const BoundValue& value) {
             if (value.Int() != 0) effect.SetCanStartBurning(true);
         }},
    },
};

const BindingClass<ContinueUIBurningEffect> UIBurningOverBinding = {
    "UIBurningEffect",
    {
        // 1 burns it
        {"UIBurningOver",
         [](ContinueUIBurningEffect& effect, const BoundValue& value) {
             if (value.Int() != 0) effect.ShowContinueUIEffect();
         }},
    },
};

const BindingClass<FiveRadar> RadarBinding = {
    "RadarBinding",
    {
        // Five numbers from 0 to 1, with a comma between them
        {"FiveRadar",
         [](FiveRadar& radar, const BoundValue& value) {
             const auto parts = value.ExactParts(5);
             if (parts.empty()) return;
             const auto part = [&](std::size_t i) { return StrictFloat(parts[i]); };
             radar.SetPro(part(0), part(1), part(2), part(3), part(4));
         }},
    },
};

const BindingClass<UIEffectLoad> UIEffectLoadBinding = {
    "UIEffectLoad",
    {
        // The path of an effect; an empty text removes it
        {"UIEffectLoad", [](UIEffectLoad& effect, const BoundValue& value) { effect.LoadEffext(value.Text()); }},
    },
};

const BindingClass<UIPlayer> UIPlayerBinding = {
    "UIPlayerBinding",
    {
        // True draws the model anew
        {"UIPlayer",
         [](UIPlayer& player, const BoundValue& value) {
             if (value.IsTrue()) player.MarkAsChanged();
         }},
        // True removes the model
        {"UIPlayerClear",
         [](UIPlayer& player, const BoundValue& value) {
             if (value.IsTrue()) player.Clear();
         }},
        // True lets the post effects cover the model, anything else does not
        {"UIPlayerFinalPost",
         [](UIPlayer& player, const BoundValue& value) { player.enableFinalPost = value.IsTrue(); }},
        // The path of a model
        {"UIPlayerCreateObj", [](UIPlayer& player, const BoundValue& value) { player.CreateObj(value.Text()); }},
    },
};

}  // namespace

void ProvideEffectBindings() {
    Provide(SpriteAnimationBinding);
    Provide(TestAlphaBinding);
    Provide(FlipBinding);
    Provide(UIBurnBinding);
    Provide(UIBurningOverBinding);
    Provide(RadarBinding);
    Provide(UIEffectLoadBinding);
    Provide(UIPlayerBinding);
}

}  // namespace client
