#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <string>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"
#include "engine/render/Texture.h"

namespace engine {

/// A part of a texture that is shown as a picture of its own.
class Sprite : public DataRecord {
public:
    std::string name;
    std::shared_ptr<Texture> texture;
    /// In pixels from the bottom left.
    Rect rect;

private:
    BOOST_DESCRIBE_CLASS(Sprite, (DataRecord), (name, texture, rect), (), ())
};

}  // namespace engine
