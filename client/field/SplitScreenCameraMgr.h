#pragma once

#include "engine/object/Component.h"

namespace client {

/// The cameras of a fight: the second one is for the other half of a split screen.
class SplitScreenCameraMgr : public engine::Component {
public:
    static inline engine::Ref<SplitScreenCameraMgr> Instance;

    engine::Ref<engine::Camera> MainCamera, SecondCamera;

protected:
    void OnStart() override { Instance = this; }

private:
    BOOST_DESCRIBE_CLASS(SplitScreenCameraMgr, (Component), (MainCamera, SecondCamera), (), ())
};

}  // namespace client
