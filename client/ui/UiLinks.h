#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/object/Ref.h"

namespace engine {
class Node;
class Widget;
}  // namespace engine

namespace client {

/// What windows call in the parts of the client above them. Each of those fills in its own at start-up; until then
/// nothing happens.
struct UiLinks {
    static UiLinks& Current();

    /// A text or a visibility on that node has changed: the layouts that stack it are out of date.
    std::function<void(engine::Node& node)> resetLayout = [](auto&) {};
    /// Replaces the "#[…]" expressions of a text. Gives nothing when one of them has no value.
    std::function<std::string(const std::string& text)> evaluate = [](const auto& text) { return text; };
    /// Lets the adapters below a node fit it to the screen.
    std::function<void(engine::Node& node)> fitToScreen = [](auto&) {};

    /// Draws the particles and models below a node right above a widget.
    std::function<void(engine::Node& effect, engine::Widget& background)> drawAbove = [](auto&, auto&) {};

    // The nodes below a window that the tutorial can point at.
    std::function<void(engine::Node& window)> addGuideNodes = [](auto&) {};
    std::function<void(engine::Node& window)> removeGuideNodes = [](auto&) {};

    /// Closes the camera of the scene behind a window that covers everything.
    std::function<void()> closeSceneCamera = [] {};
    /// For each kind of camera that scripts name ("Scene", "Fight", "Timeline"): the present one's registered name, or
    /// an empty text.
    std::map<std::string, std::function<std::string()>> sceneCameras;
};

}  // namespace client
