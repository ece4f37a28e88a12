#pragma once

#include <boost/describe/class.hpp>

#include "engine/object/Component.h"

namespace client {

/// Below its node stand the models of the main scene.
class MainSceceModelBind : public engine::Component {
public:
    static inline engine::Ref<MainSceceModelBind> Instance;

protected:
    void OnCreate() override { Instance = this; }

private:
    BOOST_DESCRIBE_CLASS(MainSceceModelBind, (Component), (), (), ())
};

}  // namespace client
