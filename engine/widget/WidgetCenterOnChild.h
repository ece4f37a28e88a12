#pragma once

#include <functional>

#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace engine {

/// Keeps one child of its node in the middle of the scroll view above.
class WidgetCenterOnChild : public Component {
public:
    float springStrength = 8;
    std::function<void(Ref<Node>)> onCenter;

    void CenterOn(Ref<Node> target);
    /// Centers the child that is nearest to the middle.
    void Recenter();

protected:
    void OnStart() override { Recenter(); }

private:
    BOOST_DESCRIBE_CLASS(WidgetCenterOnChild, (Component), (springStrength, Recenter), (), ())
};

}  // namespace engine
