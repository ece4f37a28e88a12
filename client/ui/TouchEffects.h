#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
class Widget;
}  // namespace engine

namespace client {

/// Sparks where the player touches the screen, and a trail behind the finger. Some instances take turns, so that quick
/// touches don't cut each other short.
class TouchEffects {
public:
    /// Loads the templates, which are drawn right above the widget. Whatever is missing is not shown.
    void Load(engine::Ref<engine::Node> root, engine::Ref<engine::Widget> background);
    /// A touch begins or ends. The trail runs out by itself.
    void Show(bool isTouch);
    /// Moves both to the finger, each frame.
    void Follow();
    void Close();

private:
    struct Spark {
        engine::Ref<engine::Node> node;
        double lastUse;
    };
    engine::Ref<engine::Node> Take();
    void Place(glm::vec2 screenPoint);

    engine::Ref<engine::Node> mRoot;
    std::vector<Spark> mSparks;
    engine::Ref<engine::Node> mSpark;
    engine::Ref<engine::Node> mTrail;
    bool mIsShowing = false;
};

}  // namespace client
