/*
 * Tells the engine's type table which widget classes exist, then puts the folder's property
 * bindings in place. RegisterWidgets works through the table it is given in one straight run:
 * sliders and text widgets first, then animations and effects, then three calls that provide the
 * binding tables. It keeps no state of its own. The header only forward-declares the type table,
 * so the many includes of widget headers stay in this source.
 */
#include "client/widgets/Registration.h"

#include "client/ui/StackLayout.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/widgets/Bindings.h"
#include "client/widgets/ExpressionString.h"
#include "client/widgets/FiveRadar.h"
#include "client/widgets/Flip.h"
#include "client/widgets/FrameAnimations.h"
#include "client/widgets/MultiSliderLogic.h"
#include "client/widgets/Notices.h"
#include "client/widgets/ShowAnimations.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/TweenLabelTextOneByOne.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "client/widgets/UIBurningEffect.h"
#include "client/widgets/UIEffects.h"
#include "client/widgets/UIPlayer.h"
#include "client/widgets/UIRenderTexture.h"
#include "client/widgets/UISliderControl.h"
#include "client/widgets/UISliderDouble.h"
#include "client/widgets/UISliderLoop.h"
#include "client/widgets/UISliderMove.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/animate/AnimationClip.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetTweener.h"

namespace client {

// The table is taken by reference and filled in place, with nothing returned. A new widget that
// templates are to name needs its own Add line here, and its header among the includes, since each
// Add is instantiated with the class.
void RegisterWidgets(engine::Types& types) {
    // A nested enum gets its dotted name passed in as text; TextImageView.Align below is done
    // likewise.
    types.Add<UITarvoSlider::eControlType>("UITarvoSlider.eControlType");
    types.Add<UITarvoSlider>();
    types.Add<TarvoSliderTest>();
    types.Add<UISliderNormal>();
    types.Add<UISliderDouble>();
    types.Add<UISliderMove>();
    types.Add<MultiSliderLogic>();
    types.Add<UISliderLoop>();
    types.Add<KeyPoint>();
    types.Add<UISliderControl>();
    types.Add<UISliderPos>();
    types.Add<UIScrollViewSimpleCellLua>();
    types.Add<TextImageView::Align>("TextImageView.Align");
    types.Add<TextImageView>();
    types.Add<TextImageNodeLable>();
    types.Add<TextImageNodeSprite>();
    types.Add<TextImageNodeVoice>();
    types.Add<PlayVoiceAnim>();
    types.Add<TypewriterEffectEx>();
    types.Add<TweenLabelTextOneByOne>();
    types.Add<SystemNoticeLogic>();
    types.Add<SystemNoticeForTextImage>();
    types.Add<ExpressionString>();
    types.Add<MoreStringLogic>();
    types.Add<LabelMoveAnimator>();

    types.Add<FrameAnimation>();
    types.Add<TextureAnimationLogic>();
    types.Add<SpriteAnimationLogic>();
    types.Add<OnTipsEnableAnim>();
    types.Add<PlayAnimationOnShow>();
    types.Add<TweenAutoPlay>();
    types.Add<TweenButton>();
    types.Add<TweenToggle>();
    types.Add<UIPanelBlendBy>();
    types.Add<ChuanAni>();
    types.Add<TestAlpha>();
    types.Add<UIBurningEffect>();
    types.Add<ContinueUIBurningEffect>();
    types.Add<FiveRadar>();
    types.Add<Flip>();
    types.Add<UIEFFECTBINDTYPE>();
    types.Add<UIEffect>();
    types.Add<UIEffectLoad>();
    types.Add<UIEffectInstance>();
    types.Add<UIEffectClip>();
    types.Add<UIPlayer>();
    types.Add<UIRenderTexture>();
    types.Add<UIFormationRenderTexture>();

    // These calls take no type table: they hand over constant binding objects, such as the one
    // that links "NormalSliderValue" to UISliderNormal.
    ProvideSliderBindings();
    ProvideTextBindings();
    ProvideEffectBindings();
}

}  // namespace client
