#pragma once

#include <string>

#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

/// Adds a component to a node, by the name of its type.
class AddComponentWindow {
public:
    void Open(engine::Ref<engine::Node> target) { addComponentTarget = target; }
    void Close() { addComponentTarget = nullptr; }
    /// False once it was closed, or the node is gone.
    bool IsOpen() const { return static_cast<bool>(addComponentTarget); }
    void Draw(int window);

private:
    void DrawContent();
    void AddNamedComponent();

    engine::Rect addComponentWindowPos{15, 15, 500, 200};
    engine::Ref<engine::Node> addComponentTarget;
    std::string addComponentStr;
};

}  // namespace client
