#pragma once

#include "engine/object/Component.h"

namespace engine {

/// Shows what a frame costs and what its passes draw.
class FramePanel : public Component {
protected:
    void OnGui() override;

private:
    float mSeconds = 0;

    BOOST_DESCRIBE_CLASS(FramePanel, (Component), (), (), ())
};

}  // namespace engine
