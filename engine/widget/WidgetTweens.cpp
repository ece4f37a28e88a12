/*
 * Connects tween factors to the properties they animate. The At specialisations mix the two end
 * values for each type, and the Value and SetValue pairs read and write the property on the node's
 * component. That component is looked up at each call, so no tween keeps a reference to it. The
 * transform tween works differently: it mixes whole poses and overrides OnUpdate itself.
 */
#include "engine/widget/WidgetTweens.h"

#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/math/Space.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetBasicSprite.h"

namespace engine {
// Unlike Lerp these go on beyond both ends.

template <>
float WidgetValueTween<float>::At(float factor) const {
    // From 10 to 20, a factor of 1.1 gives 21, so a curve that overshoots shows in the value.
    return from + (to - from) * factor;
}
template <>
int WidgetValueTween<int>::At(float factor) const {
    // Rounded to the nearest number, as a cast alone would cut toward zero: from 0 to 5 at 0.5 is
    // 2.5 and gives 3, not 2.
    return int(std::lround(float(from) + float(to - from) * factor));
}
template <>
glm::vec3 WidgetValueTween<glm::vec3>::At(float factor) const {
    return from + (to - from) * factor;
}
template <>
Color WidgetValueTween<Color>::At(float factor) const {
    // Mixed as a plain vector, so alpha is blended along with the colour channels.
    const glm::vec4 start(from), mixed = start + (glm::vec4(to) - start) * factor;
    return {mixed.r, mixed.g, mixed.b, mixed.a};
}

// Tweens whose node lacks the component that they change do nothing.

float WidgetTweenAlpha::Value() const {
    const Ref<WidgetRect> rect = GetNode().Get<WidgetRect>();
    // Stands for fully opaque when there is no rect to ask.
    return rect ? rect->Alpha() : 1;
}
void WidgetTweenAlpha::SetValue(float value) {
    if (const Ref<WidgetRect> rect = GetNode().Get<WidgetRect>()) rect->SetAlpha(value);
}

Color WidgetTweenColor::Value() const {
    const Ref<Widget> widget = GetNode().Get<Widget>();
    return widget ? widget->GetColor() : Color{};
}
void WidgetTweenColor::SetValue(Color value) {
    if (const Ref<Widget> widget = GetNode().Get<Widget>()) widget->SetColor(value);
}

float WidgetTweenFOV::Value() const {
    const Ref<Camera> camera = GetNode().Get<Camera>();
    // Without a camera 0 is reported, which is a placeholder and no usable angle of view.
    return camera ? camera->fieldOfView : 0;
}
void WidgetTweenFOV::SetValue(float value) {
    if (const Ref<Camera> camera = GetNode().Get<Camera>()) camera->fieldOfView = value;
}

float WidgetTweenFill::Value() const {
    const Ref<WidgetBasicSprite> sprite = GetNode().Get<WidgetBasicSprite>();
    return sprite ? sprite->FillAmount() : 0;
}
void WidgetTweenFill::SetValue(float value) {
    // Needs a WidgetBasicSprite on the node; another kind of widget is left as it is.
    if (const Ref<WidgetBasicSprite> sprite = GetNode().Get<WidgetBasicSprite>()) sprite->SetFillAmount(value);
}

float WidgetTweenVolume::Value() const {
    const Ref<AudioSource> source = GetNode().Get<AudioSource>();
    return source ? source->volume : 0;
}
void WidgetTweenVolume::SetValue(float value) {
    if (const Ref<AudioSource> source = GetNode().Get<AudioSource>()) source->volume = value;
}

int WidgetTweenWidth::Value() const {
    const Ref<Widget> widget = GetNode().Get<Widget>();
    return widget ? widget->Width() : 0;
}
void WidgetTweenWidth::SetValue(int value) {
    // Whole units arrive here, already rounded by the int version of At.
    if (const Ref<Widget> widget = GetNode().Get<Widget>()) widget->SetWidth(value);
}

int WidgetTweenHeight::Value() const {
    const Ref<Widget> widget = GetNode().Get<Widget>();
    return widget ? widget->Height() : 0;
}
void WidgetTweenHeight::SetValue(int value) {
    if (const Ref<Widget> widget = GetNode().Get<Widget>()) widget->SetHeight(value);
}

void WidgetTweenPosition::SetValue(glm::vec3 value) {
    // The value must be in the space that worldSpace selects; a change of the flag gives the same
    // numbers another meaning.
    worldSpace ? GetNode().SetPosition(value) : GetNode().SetLocalPosition(value);
}

// Runs after the handlers of onFinished, which may have hidden the node; then the colliders are
// left alone.
void WidgetTweenPosition::CallOnFiish() {
    if (!GetNode().ActiveInHierarchy()) return;
    for (Ref<BoxCollider> collider : GetNode().GetAllBelow<BoxCollider>()) {
        if (!collider->Enabled()) continue;
        // Off and on again, so that the collider passes through its disable and enable steps at
        // the final position. Disabled ones were skipped above, because this would switch them on.
        collider->SetEnabled(false);
        collider->SetEnabled(true);
    }
}

void WidgetTweenTransform::Take(Ref<Node> pose) {
    if (!pose) return;
    // Position and rotation are taken in world space, but the scale is local, so under differently
    // scaled parents the sizes can differ.
    GetNode().SetPosition(pose->Position());
    GetNode().SetRotation(pose->Rotation());
    GetNode().SetLocalScale(pose->LocalScale());
}

void WidgetTweenTransform::OnUpdate(float factor, bool) {
    if (!to) return;
    // The pose at the first update is stored once and kept for later runs. It is the start
    // whenever from is not set; reading it each frame would let the start move along with the
    // node.
    if (!std::exchange(mHasStart, true)) mStart = PoseOf(GetNode());
    // Both end nodes are read at each update, so the tween follows them if they move.
    const Pose start = from ? PoseOf(*from) : mStart, end = PoseOf(*to);
    // A factor beyond 0..1 carries position and scale past the ends.
    GetNode().SetPosition(start.position + (end.position - start.position) * factor);
    GetNode().SetRotation(Slerp(start.rotation, end.rotation, factor));
    GetNode().SetLocalScale(start.scale + (end.scale - start.scale) * factor);
}

}  // namespace engine
