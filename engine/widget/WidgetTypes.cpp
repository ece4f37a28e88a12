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

void RegisterDrawing(Types& types) {
    types.Add<WidgetPivot>("WidgetPivot");
    types.Add<WidgetAnchor>("WidgetAnchor");
    types.Add<WidgetRect>("WidgetRect");
    types.Add<Widget>("Widget");
    types.Add<WidgetPanel::Clipping>("WidgetPanel.Clipping");
    types.Add<WidgetPanel::RenderQueue>("WidgetPanel.RenderQueue");
    types.Add<WidgetPanel>("WidgetPanel");
    types.Add<WidgetDrawCall>("WidgetDrawCall");
    types.Add<WidgetRoot>("WidgetRoot");
    types.Add<WidgetCamera>("WidgetCamera");
    types.Add<WidgetSpriteData>("WidgetSpriteData");
    types.Add<WidgetAtlas>("WidgetAtlas");
    types.Add<WidgetBasicSprite::Type>("WidgetBasicSprite.Type");
    types.Add<WidgetBasicSprite::FillDirection>("WidgetBasicSprite.FillDirection");
    types.Add<WidgetBasicSprite::Flip>("WidgetBasicSprite.Flip");
    types.Add<WidgetBasicSprite>("WidgetBasicSprite");
    types.Add<WidgetSprite>("WidgetSprite");
    types.Add<WidgetTexture>("WidgetTexture");
    types.Add<WidgetLabel::Overflow>("WidgetLabel.Overflow");
    types.Add<WidgetLabel::Effect>("WidgetLabel.Effect");
    types.Add<WidgetLabel>("WidgetLabel");
    types.Add<WidgetInputMark>("WidgetInputMark");
    types.Add<UIWidgetOffset>("UIWidgetOffset");
    types.Add<UIWidgetBlend>("UIWidgetBlend");
    types.Add<RectTransform>("RectTransform");
}

void RegisterControls(Types& types) {
    types.Add<WidgetEventDelegate>("WidgetEventDelegate");
    types.Add<WidgetEventListener>("WidgetEventListener");
    types.Add<WidgetEventTrigger>("WidgetEventTrigger");
    types.Add<WidgetButton>("WidgetButton");
    types.Add<WidgetToggle>("WidgetToggle");
    types.Add<WidgetPopupList>("WidgetPopupList");
    types.Add<WidgetProgressBar::FillDirection>("WidgetProgressBar.FillDirection");
    types.Add<WidgetProgressBar>("WidgetProgressBar");
    types.Add<WidgetSlider>("WidgetSlider");
    types.Add<WidgetInput::Validation>("WidgetInput.Validation");
    types.Add<WidgetInput::InputType>("WidgetInput.InputType");
    types.Add<WidgetInput>("WidgetInput");
    types.Add<WidgetTypewriterEffect>("WidgetTypewriterEffect");
    types.Add<WidgetPlaySound::Trigger>("WidgetPlaySound.Trigger");
    types.Add<WidgetPlaySound>("WidgetPlaySound");
    types.Add<WidgetScrollView::Movement>("WidgetScrollView.Movement");
    types.Add<WidgetScrollView::DragEffect>("WidgetScrollView.DragEffect");
    types.Add<WidgetScrollView>("WidgetScrollView");
    types.Add<WidgetDragScrollView>("WidgetDragScrollView");
    types.Add<WidgetDragDropItem>("WidgetDragDropItem");
    types.Add<WidgetSpringPanel>("WidgetSpringPanel");
    types.Add<WidgetCenterOnChild>("WidgetCenterOnChild");
    types.Add<WidgetContainer>("WidgetContainer");
    types.Add<WidgetArrangement::Sorting>("WidgetArrangement.Sorting");
    types.Add<WidgetArrangement>("WidgetArrangement");
    types.Add<WidgetGrid::Arrangement>("WidgetGrid.Arrangement");
    types.Add<WidgetGrid>("WidgetGrid");
    types.Add<WidgetTable::Direction>("WidgetTable.Direction");
    types.Add<WidgetTable>("WidgetTable");
}

void RegisterTweens(Types& types) {
    types.Add<WidgetTweener::Style>("WidgetTweener.Style");
    types.Add<WidgetTweener::Method>("WidgetTweener.Method");
    types.Add<WidgetTweener>("WidgetTweener");
    types.Add<WidgetValueTween<float>>("WidgetTweener.Real");
    types.Add<WidgetValueTween<int>>("WidgetTweener.Integer");
    types.Add<WidgetValueTween<glm::vec3>>("WidgetTweener.Vector");
    types.Add<WidgetValueTween<Color>>("WidgetTweener.Color");
    types.Add<WidgetTweenAlpha>("WidgetTweenAlpha");
    types.Add<WidgetTweenColor>("WidgetTweenColor");
    types.Add<WidgetTweenFOV>("WidgetTweenFOV");
    types.Add<WidgetTweenFill>("WidgetTweenFill");
    types.Add<WidgetTweenVolume>("WidgetTweenVolume");
    types.Add<WidgetTweenWidth>("WidgetTweenWidth");
    types.Add<WidgetTweenHeight>("WidgetTweenHeight");
    types.Add<WidgetTweenPosition>("WidgetTweenPosition");
    types.Add<WidgetTweenScale>("WidgetTweenScale");
    types.Add<WidgetTweenRotation>("WidgetTweenRotation");
    types.Add<WidgetTweenTransform>("WidgetTweenTransform");
}

}  // namespace

void RegisterWidgetTypes(Types& types) {
    RegisterDrawing(types);
    RegisterControls(types);
    RegisterTweens(types);
}

}  // namespace engine
