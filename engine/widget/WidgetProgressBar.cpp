/*
 * Turns a number into the look of a bar and back. A new value is clamped, rounded to a step and
 * compared with the old one; a change then redraws the foreground, moves the thumb and tells the
 * handlers. The slider goes the other way: it projects the touch onto the track that the thumb
 * runs along, and sets the value found there.
 */
#include "engine/widget/WidgetProgressBar.h"

#include <cmath>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetBasicSprite.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetEventListener.h"

namespace engine {
namespace {

/// Less of a bar is not drawn.
constexpr float LeastShown = 0.001f;

}  // namespace

WidgetProgressBar::WidgetProgressBar() : OffsetCurve({{0, 0, 0, 1}, {1, 1, 1, 0}}) {}

void WidgetProgressBar::Set(float value, bool notify) {
    value = Clamp01(value);
    // The steps include both ends: with 5 of them the value falls on quarters, so 0.6 * 4 = 2.4
    // rounds to 2 and gives 0.5.
    if (numberOfSteps > 1) value = std::round(value * float(numberOfSteps - 1)) / float(numberOfSteps - 1);
    if (value == mValue) return;
    // Stored before the update and the handlers, since both read it from here.
    mValue = value;
    ForceUpdate();
    if (notify) Tell();
}

void WidgetProgressBar::Tell() {
    const Ref<WidgetProgressBar> before = std::exchange(current, Ref<WidgetProgressBar>(this));
    WidgetEventDelegate::Execute(onChange);
    current = before;
}

void WidgetProgressBar::SetAndTell(float value) {
    const float before = mValue;
    SetValue(value);
    if (std::abs(mValue - before) < 0.01f) Tell();
}

void WidgetProgressBar::SetForeground(Ref<Widget> widget) {
    mForeground = widget;
    ForceUpdate();
}

void WidgetProgressBar::SetFillDirection(FillDirection direction) {
    mFillDirection = direction;
    ForceUpdate();
}

void WidgetProgressBar::ForceUpdate() {
    if (const auto sprite = As<WidgetBasicSprite>(mForeground)) Show(*sprite, mValue);
    PlaceThumb();
}

void WidgetProgressBar::Show(WidgetBasicSprite& sprite, float value) const {
    using Fill = WidgetBasicSprite::FillDirection;
    if (sprite.GetType() == WidgetBasicSprite::Type::Filled) {
        // Directions that come after `Vertical` in the enum stay as the sprite has them.
        if (sprite.GetFillDirection() <= Fill::Vertical) {
            sprite.SetFillDirection(IsHorizontal() ? Fill::Horizontal : Fill::Vertical);
            sprite.SetInvert(IsInverted());
        }
        sprite.SetFillAmount(value);
    } else {
        // Left, bottom, right and top of the part drawn, in the order of `FillDirection`, whose
        // number picks the row. At 0.3, RightToLeft draws from 0.7 to 1.
        const glm::vec4 regions[] = {{0, 0, value, 1}, {1 - value, 0, 1, 1}, {0, 0, 1, value}, {0, 1 - value, 1, 1}};
        sprite.SetDrawRegion(regions[static_cast<int>(mFillDirection)]);
        sprite.SetEnabled(value >= LeastShown);
    }
}

std::pair<glm::vec3, glm::vec3> WidgetProgressBar::Track() const {
    // The foreground gives the track, or else the widget on this node. With neither, both ends
    // fall on the node, and `Follow` ignores a track without length.
    const Ref<Widget> area = mForeground ? mForeground : GetNode().Get<Widget>();
    if (!area) return {GetNode().Position(), GetNode().Position()};
    const auto corners = area->WorldCorners();
    const auto middle = [&](Corner a, Corner b) { return (corners[a] + corners[b]) * 0.5f; };
    std::pair<glm::vec3, glm::vec3> track = IsHorizontal()
                                                ? std::pair(middle(BottomLeft, TopLeft), middle(BottomRight, TopRight))
                                                : std::pair(middle(BottomLeft, BottomRight), middle(TopLeft, TopRight));
    if (IsInverted()) std::swap(track.first, track.second);
    return track;
}

void WidgetProgressBar::PlaceThumb() {
    if (!thumb) return;
    const auto [start, end] = Track();
    glm::vec3 target = Lerp(start, end, mValue);
    const glm::vec3 shift(IsOpenOffset ? OffsetCurve.At(mValue) * float(Offset) : 0, 0, 0);
    const Ref<Node> parent = thumb->Parent();
    if (parent) {
        // The track is in world space, while the thumb is placed on whole units of its parent.
        target = parent->ToLocal(target);
        target = {std::round(target.x), std::round(target.y), 0};
        if (glm::distance(thumb->LocalPosition(), target) > 0.001f) thumb->SetLocalPosition(target + shift);
    } else if (glm::distance(thumb->Position(), target) > 0.00001f) {
        thumb->SetPosition(target + shift);
    }
}

void WidgetProgressBar::DescribeProperties(PropertyList<WidgetProgressBar>& list) {
    // Written through the setter, so a value set by this property is clamped and told like any
    // other.
    list.Add<&WidgetProgressBar::Value, &WidgetProgressBar::SetValue>("value");
}

void WidgetSlider::OnStart() {
    WidgetProgressBar::OnStart();
    // The thumb and the bar may have colliders of their own.
    for (const Ref<Node>& part : {thumb, Foreground() ? Ref<Node>(Foreground()->GetNode()) : Ref<Node>()}) {
        // On its own node the slider gets these events directly; a listener there would handle
        // them twice.
        if (!part || part == GetNode()) continue;
        const Ref<WidgetEventListener> listener = WidgetEventListener::Get(*part);
        // The listener sits on another node and may outlast the slider, hence the check before
        // each call.
        listener->onPress.Add(this, [self = Ref<WidgetSlider>(this)](bool pressed) {
            if (self) self->OnPress(pressed);
        });
        listener->onDrag.Add(this, [self = Ref<WidgetSlider>(this)](glm::vec2 delta) {
            if (self) self->OnDrag(delta);
        });
    }
}

void WidgetSlider::OnPress(bool pressed) {
    if (pressed) Follow();
}

// The delta is not needed: the place of the touch is read afresh, so no error adds up over a long
// drag.
void WidgetSlider::OnDrag(glm::vec2) {
    Follow();
}

void WidgetSlider::Follow() {
    const Ref<Camera> camera = WidgetCamera::CurrentCamera();
    if (!camera || !IsRunning()) return;
    const auto [start, end] = Track();
    const glm::vec2 from(camera->WorldToScreen(start)), way = glm::vec2(camera->WorldToScreen(end)) - from;
    const float length = glm::dot(way, way);
    // The share of the track that the touch has covered, measured on the screen. On a track from x
    // = 100 to 300, a touch at 150 gives 50 * 200 / 40000 = 0.25. A distance across the track does
    // not count, and `SetValue` clamps what lies beyond the ends.
    if (length > 0) SetValue(glm::dot(WidgetCamera::CurrentTouch().position - from, way) / length);
}

}  // namespace engine
