#pragma once

#include "engine/object/Types.h"

namespace client {

/// Marks a widget of a cell that keeps its depth when a drum or fan puts its cells one behind the other.
class GridDepthFlag : public engine::Component {
private:
    BOOST_DESCRIBE_CLASS(GridDepthFlag, (Component), (), (), ())
};

}  // namespace client
