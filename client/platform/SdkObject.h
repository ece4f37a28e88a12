#pragma once

#include "engine/object/Component.h"

namespace client {

/// The object of the start-up scene that stands for the platform's SDK. Templates know it as "AndroidHelper"; its calls
/// are functions of that namespace and of PlatformHelper.
class SdkObject : public engine::Component {
public:
    static inline engine::Ref<SdkObject> Instance;

protected:
    void OnCreate() override { Instance = this; }

private:
    BOOST_DESCRIBE_CLASS(SdkObject, (Component), (Instance), (), ())
};

}  // namespace client
