#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace engine {

class Material;
class Texture;

/// A picture of an atlas, in pixels of its texture.
struct WidgetSpriteData {
    std::string name;
    /// From the top left of the texture.
    int x = 0, y = 0, width = 0, height = 0;
    /// Borders keep their size when the sprite is sliced.
    int borderLeft = 0, borderRight = 0, borderTop = 0, borderBottom = 0;
    /// Empty space that was cut off around the picture.
    int paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0;

    BOOST_DESCRIBE_CLASS(WidgetSpriteData, (),
                         (name, x, y, width, height, borderLeft, borderRight, borderTop, borderBottom, paddingLeft,
                          paddingRight, paddingTop, paddingBottom),
                         (), ())
};

/// Many small pictures in one texture, so that widgets share draw calls.
class WidgetAtlas : public DataRecord {
public:
    std::shared_ptr<Texture> texture;
    /// Null for the default one of widgets.
    std::shared_ptr<Material> spriteMaterial;
    /// UI units in one pixel of the pictures.
    float pixelSize = 1;
    std::vector<WidgetSpriteData> sprites;

    /// Null for a name that it lacks.
    const WidgetSpriteData* GetSprite(const std::string& name) const;

private:
    mutable std::unordered_map<std::string, std::size_t> mByName;
    mutable std::size_t mIndexed = 0;

    BOOST_DESCRIBE_CLASS(WidgetAtlas, (DataRecord), (texture, spriteMaterial, pixelSize, sprites), (), ())
};

}  // namespace engine
