#include "engine/widget/WidgetCamera.h"

#include <algorithm>
#include <array>

#include "engine/input/Input.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {
namespace {

/// How far a finger may tremble before it drags, in heights of the screen.
constexpr float DragThreshold = 0.01f;
/// How soon and how near the second tap of a double tap comes, in seconds and in heights of the screen.
constexpr double DoubleTapTime = 0.3;
constexpr float DoubleTapDistance = 0.03f;
constexpr float RayLength = 1000;
/// Panels are brought up to date before any camera draws.
constexpr int PanelOrder = -1000;

/// Tells all components of a node that listen. They may change the node, or end it.
template <class Tell>
void Notify(Ref<Node> node, const Tell& tell) {
    if (!node) return;
    for (Ref<Component> component : node->Components()) {
        auto* events = component && component->Enabled() ? dynamic_cast<WidgetEvents*>(component.Get()) : nullptr;
        if (events) Guarded(*component, [&] { tell(*events); });
    }
}

/// The order in which objects under a finger hear it, as they are drawn over each other: the panel's depth, its place
/// among those of the same depth, and the widget's depth.
using Place = std::array<int, 3>;

Place PlaceOf(const Node& node) {
    const Ref<WidgetPanel> panel = node.GetAbove<WidgetPanel>();
    const Ref<Widget> own = node.Get<Widget>();
    int depth = own ? own->Depth() : INT_MIN;
    if (!own)
        for (Ref<Widget> widget : node.GetAllBelow<Widget>()) depth = std::max(depth, widget->Depth());
    return panel ? Place{panel->Depth(), panel->DrawPlace(), depth} : Place{INT_MIN, 0, depth};
}

}  // namespace

struct WidgetCamera::Hit {
    Ref<Node> node;
    Place place;
};

void WidgetCamera::OnEnable() {
    sCameras.Join(*this);
}
void WidgetCamera::OnDisable() {
    sCameras.Leave(*this);
}

Ref<Camera> WidgetCamera::CachedCamera() const {
    return GetNode().Get<Camera>();
}

bool WidgetCamera::Shows(const Camera& camera, const Node& node) {
    return (camera.cullingMask >> node.Layer() & 1) && camera.GetNode().Get<WidgetCamera>();
}

Ref<Camera> WidgetCamera::MainCamera() {
    const Ref<WidgetCamera> first = sCameras.First();
    return first ? first->CachedCamera() : nullptr;
}

glm::vec2 WidgetCamera::ScreenSize() {
    const RenderDevice* device = RenderDevice::Find();
    return device ? glm::vec2(device->Width(), device->Height()) : glm::vec2(1334, 750);
}

bool WidgetCamera::IsVisible(glm::vec3 worldPoint, const Node& go) {
    Ref<WidgetPanel> panel = go.GetAbove<WidgetPanel>();
    while (panel) {
        if (!panel->IsVisible(worldPoint)) return false;
        const Ref<Node> above = panel->GetNode().Parent();
        panel = above ? above->GetAbove<WidgetPanel>() : nullptr;
    }
    return true;
}

std::optional<WidgetCamera::Hit> WidgetCamera::FindHit(glm::vec2 screenPoint) const {
    const Ref<Camera> camera = CachedCamera();
    if (!camera) return {};
    std::optional<Hit> best;
    for (const RayHit& hit :
         CastAll(camera->ScreenToRay(screenPoint), RayLength, eventReceiverMask & camera->cullingMask)) {
        const Ref<Node> node = hit.collider->GetNode();
        if (!IsVisible(hit.point, *node)) continue;
        const auto place = PlaceOf(*node);
        if (!best || place > best->place) best = Hit{node, place};
    }
    return best;
}

Ref<Node> WidgetCamera::Raycast(glm::vec2 screenPoint) {
    for (const Ref<WidgetCamera>& camera : sCameras.Items()) {
        if (!camera) continue;
        if (const auto hit = camera->FindHit(screenPoint)) {
            sCurrentCamera = camera->CachedCamera();
            return hit->node;
        }
    }
    sCurrentCamera = MainCamera();
    return nullptr;
}

void WidgetCamera::SetSelectedObject(Ref<Node> node) {
    if (node == sSelected) return;
    const Ref<Node> before = std::exchange(sSelected, node);
    Notify(before, [](WidgetEvents& events) { events.OnSelect(false); });
    if (sSelected == node) Notify(node, [](WidgetEvents& events) { events.OnSelect(true); });
}

void WidgetCamera::RunIn(Loop& loop) {
    sLastPress.reset();
    loop.Add(Phase::Touches, [] {
        Update();
        WidgetInput::HandleKeys();
    });
    loop.Add(
        Phase::Render,
        [] {
            WidgetEventDelegate::RunClicks();
            WidgetPanel::UpdateAll();
        },
        PanelOrder);
}

void WidgetCamera::Update() {
    FollowScreen();
    // A touch that has begun is followed to its end, whatever becomes of the camera and of the setting.
    if (!sCameras.First() && sTouches.empty()) return;
    const auto touches = Input::Current().Touches();
    for (const Touch& touch : touches) {
        const bool isKnown = std::ranges::count(sTouches, touch.finger, &WidgetTouch::finger) > 0;
        if (touch.isFirst || isKnown || Input::Current().MultiTouch()) Follow(touch);
    }
    if (touches.empty()) Hover();
}

void WidgetCamera::FollowScreen() {
    const glm::vec2 size = ScreenSize();
    if (std::exchange(sLastScreenSize, size) == size) return;
    // Others are tied to what is fitted now.
    onScreenResize();
    WidgetRect::AnchorAll(World::Current().FindAll<WidgetRect>(Search::All));
    // Texts are drawn as fine as the new pixels are.
    for (Ref<WidgetLabel> label : World::Current().FindAll<WidgetLabel>()) label->MarkAsChanged();
}

void WidgetCamera::TakeClick() {
    for (WidgetTouch& touch : sTouches)
        if (touch.finger == sCurrentTouch.finger) touch.isClickTaken = true;
}

void WidgetCamera::LetGo(const Node& root) {
    const WidgetTouch before = sCurrentTouch;
    for (WidgetTouch& touch : sTouches) {
        if (!touch.pressed || !touch.pressed->IsBelow(root)) continue;
        sCurrentTouch = touch;
        Notify(std::exchange(touch.pressed, nullptr), [](WidgetEvents& events) { events.OnPress(false); });
    }
    sCurrentTouch = before;
    if (sSelected && sSelected->IsBelow(root)) SetSelectedObject(nullptr);
}

void WidgetCamera::Follow(const Touch& source) {
    const auto isIt = [&](const WidgetTouch& touch) { return touch.finger == source.finger; };
    const bool isNew = source.phase == TouchPhase::Began;
    if (isNew) {
        std::erase_if(sTouches, isIt);
        sTouches.push_back({.finger = source.finger, .position = source.position, .began = source.began});
    }
    const auto known = std::find_if(sTouches.begin(), sTouches.end(), isIt);
    if (known == sTouches.end()) return;
    // The list keeps its touches while handlers run, though they may let go of what this one holds.
    WidgetTouch& touch = *known;
    touch.delta = source.position - touch.position;
    touch.position = sLastEventPosition = source.position;
    touch.totalDelta += touch.delta;
    touch.now = source.now;
    touch.current = Raycast(source.position);

    if (isNew) Begin(touch);
    if (touch.delta != glm::vec2(0)) Move(touch);
    if (source.phase != TouchPhase::Ended && source.phase != TouchPhase::Cancelled) return;
    End(touch, source.phase == TouchPhase::Cancelled);
    std::erase_if(sTouches, isIt);
}

bool WidgetCamera::IsMeantForAnother(const WidgetTouch& touch) {
    const auto panel = touch.current ? touch.current->GetAbove<WidgetPanel>() : nullptr;
    const Press now{panel, touch.position, touch.began.latest};
    if (sLastPress && now.panel != sLastPress->panel && now.time < sLastPress->time + DoubleTapTime &&
        glm::distance(now.position, sLastPress->position) < DoubleTapDistance * ScreenSize().y) {
        // An impatient player taps a third time.
        sLastPress->time = now.time;
        return true;
    }
    sLastPress = now;
    return false;
}

void WidgetCamera::Begin(WidgetTouch& touch) {
    sCurrentTouch = touch;
    if (const auto& show = WidgetHooks::Current().showTouchEffect) show(true);
    if (IsMeantForAnother(touch)) return;
    touch.pressed = sCurrentTouch.pressed = touch.current;
    Notify(touch.pressed, [&](WidgetEvents& events) {
        if (touch.pressed) events.OnPress(true);
    });
    // A press may have hidden its window.
    SetSelectedObject(touch.pressed);
}

void WidgetCamera::Move(WidgetTouch& touch) {
    glm::vec2 delta = touch.delta;
    if (!touch.isDragging) {
        if (glm::length(touch.totalDelta) < DragThreshold * ScreenSize().y) return;
        // The way up to here counts, so that things stay under the finger.
        touch.isDragging = true;
        delta = touch.totalDelta;
    }
    const bool leaves = !touch.hasLeft && touch.current != touch.pressed;
    touch.hasLeft = touch.current != touch.pressed;
    sCurrentTouch = touch;
    Notify(touch.pressed, [&](WidgetEvents& events) {
        if (touch.pressed) events.OnDrag(delta);
    });
    if (leaves) Notify(touch.pressed, [](WidgetEvents& events) { events.OnDragOut(); });
}

void WidgetCamera::End(WidgetTouch& touch, bool isCancelled) {
    sCurrentTouch = touch;
    if (const auto& show = WidgetHooks::Current().showTouchEffect) show(false);
    // LetGo finds nothing held any more if a handler hides the window now.
    const Ref<Node> pressed = std::exchange(touch.pressed, nullptr);
    Notify(pressed, [](WidgetEvents& events) { events.OnPress(false); });
    if (!isCancelled && !touch.isDragging && !touch.isClickTaken && pressed && pressed == touch.current)
        Notify(pressed, [](WidgetEvents& events) { events.OnClick(); });
}

void WidgetCamera::Hover() {
    const auto& events = Input::Current().Events();
    const auto last = std::find_if(events.rbegin(), events.rend(),
                                   [](const InputEvent& event) { return event.kind == InputEvent::Kind::Hover; });
    if (last == events.rend()) return;
    sLastEventPosition = last->position;
    const Ref<Node> now = Raycast(last->position);
    if (now == sHovered) return;
    const Ref<Node> before = std::exchange(sHovered, now);
    Notify(before, [](WidgetEvents& listener) { listener.OnHover(false); });
    Notify(now, [](WidgetEvents& listener) { listener.OnHover(true); });
}

}  // namespace engine
