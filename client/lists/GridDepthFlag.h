#pragma once

#include "engine/object/Types.h"

namespace client {

/// Beside a widget of a cell: it keeps its depth when a drum or fan of cells puts them one behind the other.
class GridDepthFlag : public engine::Component {
private:
    BOOST_DESCRIBE_CLASS(GridDepthFlag, (Component), (), (), ())
};

}  // namespace client
