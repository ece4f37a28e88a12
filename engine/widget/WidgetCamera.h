#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/Roster.h"
#include "engine/run/Clock.h"

namespace engine {

class Camera;
class Loop;
class Node;
class WidgetPanel;
struct Touch;

/// A finger, or the mouse button, and the objects that it concerns.
struct WidgetTouch {
    int finger = 0;
    /// In pixels from the bottom left.
    glm::vec2 position{0};
    glm::vec2 delta{0};
    /// Since the press.
    glm::vec2 totalDelta{0};
    Ref<Node> pressed;
    /// The object under the finger now.
    Ref<Node> current;
    bool isDragging = false;
    /// The finger drags, and is not over the pressed object any more.
    bool hasLeft = false;
    /// No click follows; see TakeClick.
    bool isClickTaken = false;
    /// When the finger came down, and when it was last heard of.
    Moment began, now;

    float HeldFor() const { return static_cast<float>(now.Since(began)); }
};

/// Stands beside the camera that draws the UI and turns touches into events of the objects that it sees.
class WidgetCamera : public Component {
public:
    /// Layers whose colliders hear events.
    std::uint32_t eventReceiverMask = 0xFFFFFFFF;

    Ref<Camera> CachedCamera() const;
    /// Whether a camera draws the UI, and the layer of the node with it.
    static bool Shows(const Camera& camera, const Node& node);

    // The touches of the whole UI.

    /// The touch of the event that is being told.
    static const WidgetTouch& CurrentTouch() { return sCurrentTouch; }
    static const std::vector<WidgetTouch>& Touches() { return sTouches; }
    static int TouchCount() { return static_cast<int>(sTouches.size()); }
    /// For handlers of a press that has done its work already, such as stopping a list: no click follows it.
    static void TakeClick();
    /// Releases everything that fingers hold from a node down. The fingers may stay on the screen.
    static void LetGo(const Node& root);
    static glm::vec2 LastEventPosition() { return sLastEventPosition; }
    /// The camera through which the present event came.
    static Ref<Camera> CurrentCamera() { return sCurrentCamera; }
    static Ref<Camera> MainCamera();
    static Ref<Node> SelectedObject() { return sSelected; }
    static void SetSelectedObject(Ref<Node> node);
    /// The object that a point of the screen touches.
    static Ref<Node> Raycast(glm::vec2 screenPoint);
    /// Whether an object shows that point of it in all the panels above it.
    static bool IsVisible(glm::vec3 worldPoint, const Node& go);

    /// In pixels.
    static glm::vec2 ScreenSize();
    static inline Signal<> onScreenResize;

    /// Touches and the panel updates become part of each frame of the loop.
    static void RunIn(Loop& loop);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Hit;
    std::optional<Hit> FindHit(glm::vec2 screenPoint) const;

    static void Update();
    static void FollowScreen();
    static void Follow(const Touch& touch);
    /// True for the later taps of a double or triple tap when a window has come or gone under the finger since the
    /// first one.
    static bool IsMeantForAnother(const WidgetTouch& touch);
    static void Begin(WidgetTouch& touch);
    static void Move(WidgetTouch& touch);
    static void End(WidgetTouch& touch, bool isCancelled);
    static void Hover();

    friend class Roster<WidgetCamera>;

    static inline Roster<WidgetCamera> sCameras;
    int mRosterPlace = -1;
    static inline std::vector<WidgetTouch> sTouches;
    static inline WidgetTouch sCurrentTouch;
    /// The last press that was told; its time is that of the last tap.
    struct Press {
        Ref<WidgetPanel> panel;
        glm::vec2 position{0};
        double time = 0;
    };
    static inline std::optional<Press> sLastPress;
    static inline glm::vec2 sLastEventPosition{0};
    static inline glm::vec2 sLastScreenSize{0};
    static inline Ref<Camera> sCurrentCamera;
    static inline Ref<Node> sSelected;
    static inline Ref<Node> sHovered;

    BOOST_DESCRIBE_CLASS(WidgetCamera, (Component), (eventReceiverMask), (), ())
};

}  // namespace engine
