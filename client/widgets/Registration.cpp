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

void RegisterWidgets(engine::Types& types) {
    types.Add<UITarvoSlider::eControlType>("UITarvoSlider.eControlType");
    types.Add<UITarvoSlider>("UITarvoSlider");
    types.Add<TarvoSliderTest>("TarvoSliderTest");
    types.Add<UISliderNormal>("UISliderNormal");
    types.Add<UISliderDouble>("UISliderDouble");
    types.Add<UISliderMove>("UISliderMove");
    types.Add<MultiSliderLogic>("MultiSliderLogic");
    types.Add<UISliderLoop>("UISliderLoop");
    types.Add<KeyPoint>("KeyPoint");
    types.Add<UISliderControl>("UISliderControl");
    types.Add<UISliderPos>("UISliderPos");
    types.Add<UIScrollViewSimpleCellLua>("UIScrollViewSimpleCellLua");
    types.Add<TextImageView::Align>("TextImageView.Align");
    types.Add<TextImageView>("TextImageView");
    types.Add<TextImageNodeLable>("TextImageNodeLable");
    types.Add<TextImageNodeSprite>("TextImageNodeSprite");
    types.Add<TextImageNodeVoice>("TextImageNodeVoice");
    types.Add<PlayVoiceAnim>("PlayVoiceAnim");
    types.Add<TypewriterEffectEx>("TypewriterEffectEx");
    types.Add<TweenLabelTextOneByOne>("TweenLabelTextOneByOne");
    types.Add<SystemNoticeLogic>("SystemNoticeLogic");
    types.Add<SystemNoticeForTextImage>("SystemNoticeForTextImage");
    types.Add<ExpressionString>("ExpressionString");
    types.Add<MoreStringLogic>("MoreStringLogic");
    types.Add<LabelMoveAnimator>("LabelMoveAnimator");

    types.Add<FrameAnimation>("FrameAnimation");
    types.Add<TextureAnimationLogic>("TextureAnimationLogic");
    types.Add<SpriteAnimationLogic>("SpriteAnimationLogic");
    types.Add<OnTipsEnableAnim>("OnTipsEnableAnim");
    types.Add<PlayAnimationOnShow>("PlayAnimationOnShow");
    types.Add<TweenAutoPlay>("TweenAutoPlay");
    types.Add<TweenButton>("TweenButton");
    types.Add<TweenToggle>("TweenToggle");
    types.Add<UIPanelBlendBy>("UIPanelBlendBy");
    types.Add<ChuanAni>("ChuanAni");
    types.Add<TestAlpha>("TestAlpha");
    types.Add<UIBurningEffect>("UIBurningEffect");
    types.Add<ContinueUIBurningEffect>("ContinueUIBurningEffect");
    types.Add<FiveRadar>("FiveRadar");
    types.Add<Flip>("Flip");
    types.Add<UIEFFECTBINDTYPE>("UIEFFECTBINDTYPE");
    types.Add<UIEffect>("UIEffect");
    types.Add<UIEffectLoad>("UIEffectLoad");
    types.Add<UIEffectInstance>("UIEffectInstance");
    types.Add<UIEffectClip>("UIEffectClip");
    types.Add<UIPlayer>("UIPlayer");
    types.Add<UIRenderTexture>("UIRenderTexture");
    types.Add<UIFormationRenderTexture>("UIFormationRenderTexture");

    ProvideSliderBindings();
    ProvideTextBindings();
    ProvideEffectBindings();
}

}  // namespace client
