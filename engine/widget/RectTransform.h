#pragma once

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

/// The rectangle of its node inside of that of the parent. Nothing is laid out by it yet: widgets have their own.
class RectTransform : public Component {
public:
    /// How much larger it is than the rectangle of its anchors.
    glm::vec2 sizeDelta{100};
    // In 0..1 of the parent.
    glm::vec2 anchorMin{0.5f};
    glm::vec2 anchorMax{0.5f};
    /// In 0..1 of itself.
    glm::vec2 pivot{0.5f};

private:
    BOOST_DESCRIBE_CLASS(RectTransform, (Component), (sizeDelta, anchorMin, anchorMax, pivot), (), ())
};

}  // namespace engine
