#pragma once

#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/math/Space.h"
#include "engine/render/Picture.h"

namespace engine {

/// The corners of a widget are always listed in this order.
enum Corner { BottomLeft, TopLeft, TopRight, BottomRight };

/// The geometry of a widget: quads, each of four corners in the order of `Corner`.
struct WidgetGeometry {
    /// In the widget's own space.
    std::vector<glm::vec3> vertices;
    std::vector<glm::vec2> uvs;
    std::vector<ByteColor> colors;
    /// The vertices in the space of the panel.
    std::vector<glm::vec3> transformed;
    /// Of the whole widget, in the space of its panel; only for panels that generate normals.
    glm::vec3 normal{0, 0, -1};
    glm::vec4 tangent{1, 0, 0, -1};

    bool HasVertices() const { return !transformed.empty(); }
    void Clear();
    void AddQuad(const Rect& place, const Rect& uv, ByteColor top, ByteColor bottom);
    void AddQuad(const Rect& place, const Rect& uv, ByteColor color) { AddQuad(place, uv, color, color); }

    void ApplyTransform(const glm::mat4& widgetToPanel, bool generateNormals) {
        ApplyTransform(
            widgetToPanel, [](glm::vec3 vertex) { return vertex; }, generateNormals);
    }
    /// `bend` moves each vertex once more after the matrix did.
    template <class Bend>
    void ApplyTransform(const glm::mat4& widgetToPanel, const Bend& bend, bool generateNormals) {
        transformed.clear();
        transformed.reserve(vertices.size());
        for (const glm::vec3 vertex : vertices) transformed.push_back(bend(TransformPoint(widgetToPanel, vertex)));
        if (!generateNormals) return;
        normal = Normalized(TransformDirection(widgetToPanel, {0, 0, -1}));
        tangent = glm::vec4(Normalized(TransformDirection(widgetToPanel, {1, 0, 0})), -1);
    }
};

}  // namespace engine
