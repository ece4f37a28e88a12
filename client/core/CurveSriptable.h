#pragma once

#include <boost/describe/class.hpp>

#include "engine/math/Curve.h"
#include "engine/object/Asset.h"

namespace client {

/// A curve by name, such as how a camera shakes.
class CurveSriptable : public engine::DataRecord {
public:
    engine::Curve curve;
    BOOST_DESCRIBE_CLASS(CurveSriptable, (DataRecord), (curve), (), ())
};

}  // namespace client
