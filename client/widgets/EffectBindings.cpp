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
#include "engine/base/Text.h"

namespace client {
namespace {

const BindingClass<SpriteAnimationLogic> SpriteAnimationBinding = {
    "SpriteAnimationBinding", {{"spriteAniName", [](SpriteAnimationLogic& animation, const BoundValue& value) {
                                    const std::string names = value.Text();
                                    if (!engine::Trimmed(names).empty()) animation.SetSpriteString(names);
                                }}}};

const BindingClass<TestAlpha> TestAlphaBinding = {
    "TestAlpha",
    {{"AlphaChange",
      [](TestAlpha& fade, const BoundValue& value) {
          if (BaseBinding::GetValueBoolen(value.raw))
              fade.StopChange();
          else
              fade.StartChangeFormTime();
      }},
     {"Enable2",
      [](TestAlpha& fade, const BoundValue& value) { fade.StartAlphaEnable(BaseBinding::GetValueBoolen(value.raw)); }}},
    "TestAlpha not find Label id ={0}"};

const BindingClass<Flip> FlipBinding = {"FlipBinding",
                                        {{"FlipPage", [](Flip& page, const BoundValue&) { page.SetFlip(); }}}};

const BindingClass<UIBurningEffect> UIBurnBinding = {
    "UIBurningEffect",
    {{"UISpread",
      [](UIBurningEffect& effect, const BoundValue& value) {
          if (value.Int() != 0) effect.ShowStartChapterUISpreadEffect();
      }},
     {"UIBurnStart", [](UIBurningEffect& effect, const BoundValue& value) {
          if (value.Int() != 0) effect.SetCanStartBurning(true);
      }}}};

const BindingClass<ContinueUIBurningEffect> UIBurningOverBinding = {
    "UIBurningEffect", {{"UIBurningOver", [](ContinueUIBurningEffect& effect, const BoundValue& value) {
                             if (value.Int() != 0) effect.ShowContinueUIEffect();
                         }}}};

const BindingClass<FiveRadar> RadarBinding = {
    "RadarBinding", {{"FiveRadar", [](FiveRadar& radar, const BoundValue& value) {
                          const auto parts = engine::Split(value.Text(), ',');
                          if (parts.size() != 5) return;
                          const auto part = [&](std::size_t i) { return StrictFloat(parts[i]); };
                          radar.SetPro(part(0), part(1), part(2), part(3), part(4));
                      }}}};

const BindingClass<UIEffectLoad> UIEffectLoadBinding = {
    "UIEffectLoad",
    {{"UIEffectLoad", [](UIEffectLoad& effect, const BoundValue& value) { effect.LoadEffext(value.Text()); }}}};

const BindingClass<UIPlayer> UIPlayerBinding = {
    "UIPlayerBinding",
    {{"UIPlayer",
      [](UIPlayer& player, const BoundValue& value) {
          if (value.IsTrue()) player.MarkAsChanged();
      }},
     {"UIPlayerClear",
      [](UIPlayer& player, const BoundValue& value) {
          if (value.IsTrue()) player.Clear();
      }},
     {"UIPlayerFinalPost", [](UIPlayer& player, const BoundValue& value) { player.enableFinalPost = value.IsTrue(); }},
     {"UIPlayerCreateObj", [](UIPlayer& player, const BoundValue& value) { player.CreateObj(value.Text()); }}}};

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
