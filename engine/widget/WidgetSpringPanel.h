#pragma once

#include <functional>

#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace engine {

/// Moves the content of a panel to a place, ever more slowly, and ends exactly there.
class WidgetSpringPanel : public Component {
public:
    /// A local position of the node.
    glm::vec3 target{0};
    float strength = 10;
    std::function<void()> onFinished;

    /// Adds the component where it is missing.
    static Ref<WidgetSpringPanel> Begin(Node& panel, glm::vec3 target, float strength);

protected:
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(WidgetSpringPanel, (Component), (target, strength), (), ())
};

}  // namespace engine
