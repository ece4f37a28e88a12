#pragma once

#include "engine/object/Component.h"

namespace engine {
class Director;
}

namespace client {

/// For authors: the key A takes the director to a moment that an inspector has written here, in seconds; -1 is none.
class InputTimeline : public engine::Component {
public:
    static inline double jumpTime = -1;
    engine::Ref<engine::Director> curDir;

protected:
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(InputTimeline, (Component), (jumpTime, curDir), (), ())
};

}  // namespace client
