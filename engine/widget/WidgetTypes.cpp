/*
 * Enters the widget classes, and the types nested in them, into a registry from which they can be
 * found by name. One entry point passes the same registry through three local helpers: for what is
 * drawn, for controls and layout, and for tweens. Most types go in without a text, while nested
 * types and the instances of the tween template are given one explicitly. No state is kept here,
 * as the registry comes from the caller by reference.
 */
#include "engine/widget/WidgetTypes.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/widget/RectTransform.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/UIWidgetOffset.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetCenterOnChild.h"
#include "engine/widget/WidgetDragDropItem.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetInputMark.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetPlaySound.h"
#include "engine/widget/WidgetPopupList.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetScrollView.h"
#include "engine/widget/WidgetSpringPanel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetToggle.h"
#include "engine/widget/WidgetTweens.h"
#include "engine/widget/WidgetTypewriterEffect.h"

namespace engine {
namespace {

// Each nested type has a line of its own directly before the class that holds it. The other two
// helpers keep the same pattern, so a new nested type goes above its class.
void RegisterDrawing(Types& types) {
    types.Add<WidgetPivot>();
    types.Add<WidgetAnchor>();
    types.Add<WidgetRect>();
    types.Add<Widget>();
    // The text joins the outer and the inner name with a dot. The outer name has to be there,
    // since inner names repeat: WidgetBasicSprite and WidgetProgressBar both have a FillDirection.
    types.Add<WidgetPanel::Clipping>("WidgetPanel.Clipping");
    types.Add<WidgetPanel::RenderQueue>("WidgetPanel.RenderQueue");
    types.Add<WidgetPanel>();
    types.Add<WidgetDrawCall>();
    types.Add<WidgetRoot>();
    types.Add<WidgetCamera>();
    types.Add<WidgetSpriteData>();
    types.Add<WidgetAtlas>();
    types.Add<WidgetBasicSprite::Type>("WidgetBasicSprite.Type");
    types.Add<WidgetBasicSprite::FillDirection>("WidgetBasicSprite.FillDirection");
    types.Add<WidgetBasicSprite::Flip>("WidgetBasicSprite.Flip");
    types.Add<WidgetBasicSprite>();
    types.Add<WidgetSprite>();
    types.Add<WidgetTexture>();
    types.Add<WidgetLabel::Overflow>("WidgetLabel.Overflow");
    types.Add<WidgetLabel::Effect>("WidgetLabel.Effect");
    types.Add<WidgetLabel>();
    types.Add<WidgetInputMark>();
    types.Add<UIWidgetOffset>();
    types.Add<UIWidgetBlend>();
    types.Add<RectTransform>();
}

void RegisterControls(Types& types) {
    // The delegate is a type of its own because components hold lists of it as fields, as
    // WidgetTypewriterEffect does with onFinished.
    types.Add<WidgetEventDelegate>();
    types.Add<WidgetEventListener>();
    types.Add<WidgetEventTrigger>();
    types.Add<WidgetButton>();
    types.Add<WidgetToggle>();
    types.Add<WidgetPopupList>();
    types.Add<WidgetProgressBar::FillDirection>("WidgetProgressBar.FillDirection");
    types.Add<WidgetProgressBar>();
    types.Add<WidgetSlider>();
    types.Add<WidgetInput::Validation>("WidgetInput.Validation");
    types.Add<WidgetInput::InputType>("WidgetInput.InputType");
    types.Add<WidgetInput>();
    types.Add<WidgetTypewriterEffect>();
    types.Add<WidgetPlaySound::Trigger>("WidgetPlaySound.Trigger");
    types.Add<WidgetPlaySound>();
    types.Add<WidgetScrollView::Movement>("WidgetScrollView.Movement");
    types.Add<WidgetScrollView::DragEffect>("WidgetScrollView.DragEffect");
    types.Add<WidgetScrollView>();
    types.Add<WidgetDragScrollView>();
    types.Add<WidgetDragDropItem>();
    types.Add<WidgetSpringPanel>();
    types.Add<WidgetCenterOnChild>();
    types.Add<WidgetContainer>();
    types.Add<WidgetArrangement::Sorting>("WidgetArrangement.Sorting");
    types.Add<WidgetArrangement>();
    types.Add<WidgetGrid::Arrangement>("WidgetGrid.Arrangement");
    types.Add<WidgetGrid>();
    types.Add<WidgetTable::Direction>("WidgetTable.Direction");
    types.Add<WidgetTable>();
}

// The base WidgetTweener comes first, then the instances of the value template, then the tweens
// that derive from them, so a base stands above its derived classes.
void RegisterTweens(Types& types) {
    types.Add<WidgetTweener::Style>("WidgetTweener.Style");
    types.Add<WidgetTweener::Method>("WidgetTweener.Method");
    types.Add<WidgetTweener>();
    // These four instances cover the kinds of value that the tweens below use: float for alpha,
    // field of view, fill and volume, int for width and height, a vector for position, scale and
    // rotation, and Color. A tween of a fifth kind would need its instance here too.
    types.Add<WidgetValueTween<float>>("WidgetTweener.Real");
    types.Add<WidgetValueTween<int>>("WidgetTweener.Integer");
    types.Add<WidgetValueTween<glm::vec3>>("WidgetTweener.Vector");
    types.Add<WidgetValueTween<Color>>("WidgetTweener.Color");
    types.Add<WidgetTweenAlpha>();
    types.Add<WidgetTweenColor>();
    types.Add<WidgetTweenFOV>();
    types.Add<WidgetTweenFill>();
    types.Add<WidgetTweenVolume>();
    types.Add<WidgetTweenWidth>();
    types.Add<WidgetTweenHeight>();
    types.Add<WidgetTweenPosition>();
    types.Add<WidgetTweenScale>();
    types.Add<WidgetTweenRotation>();
    // This one derives from WidgetTweener directly, as it blends whole poses and not one value, so
    // it needs no instance of the template.
    types.Add<WidgetTweenTransform>();
}

}  // namespace

void RegisterWidgetTypes(Types& types) {
    RegisterDrawing(types);
    RegisterControls(types);
    RegisterTweens(types);
}

}  // namespace engine
