#pragma once

#include <boost/describe/class.hpp>

#include "engine/object/Component.h"

namespace engine {
class Widget;
}

namespace client {

/// Stands on the root of a template that a UiLoadPrefab loads, and asks for the size of the area that it comes into.
class LoadPrefabSize : public engine::Component {
public:
    /// The widget to resize.
    engine::Ref<engine::Widget> Content;

private:
    BOOST_DESCRIBE_CLASS(LoadPrefabSize, (Component), (Content), (), ())
};

}  // namespace client
