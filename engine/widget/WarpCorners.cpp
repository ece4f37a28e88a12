#include "engine/widget/WarpCorners.h"

namespace engine {

WarpCorners WarpCorners::Around(glm::vec2 center, glm::vec2 size) {
    const glm::vec2 half = size * 0.5f;
    WarpCorners corners;
    corners.DefaultLeftTop = center + glm::vec2(-half.x, half.y);
    corners.DefaultLeftBottom = center - half;
    corners.DefaultRightTop = center + half;
    corners.DefaultRightBottom = center + glm::vec2(half.x, -half.y);
    return corners;
}

glm::vec3 WarpCorners::Bend(glm::vec3 point) const {
    const float width = DefaultRightTop.x - DefaultLeftTop.x, height = DefaultLeftTop.y - DefaultLeftBottom.y;
    if (width == 0 || height == 0) return point;
    const float u = (point.x - DefaultLeftTop.x) / width, v = (point.y - DefaultLeftBottom.y) / height;
    const glm::vec2 left = OffsetLeftBottom + (OffsetLeftTop - OffsetLeftBottom) * v;
    const glm::vec2 right = OffsetRightBottom + (OffsetRightTop - OffsetRightBottom) * v;
    return glm::vec3(left + (right - left) * u, point.z);
}

}  // namespace engine
