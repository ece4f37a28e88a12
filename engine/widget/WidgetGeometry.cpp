/*
 * Fills and empties the parallel lists of a widget's quads, where one index means the same corner
 * throughout.
 */
#include "engine/widget/WidgetGeometry.h"

namespace engine {

void WidgetGeometry::Clear() {
    vertices.clear();
    uvs.clear();
    colors.clear();
    transformed.clear();
}

void WidgetGeometry::AddQuad(const Rect& place, const Rect& uv, ByteColor top, ByteColor bottom) {
    const float right = place.x + place.width, up = place.y + place.height;
    vertices.insert(vertices.end(), {{place.x, place.y, 0}, {place.x, up, 0}, {right, up, 0}, {right, place.y, 0}});
    uvs.insert(uvs.end(),
               {{uv.x, uv.y}, {uv.x, uv.y + uv.height}, {uv.x + uv.width, uv.y + uv.height}, {uv.x + uv.width, uv.y}});
    // Follows the corner order: bottom left, top left, top right, bottom right.
    colors.insert(colors.end(), {bottom, top, top, bottom});
}

}  // namespace engine
