#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace engine {

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Color&) const = default;
    explicit operator glm::vec4() const { return {r, g, b, a}; }
};

inline Color operator*(Color a, Color b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

/// A rectangle by its lower corner (or upper, where y counts down) and its size.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Rect&) const = default;
    bool Contains(glm::vec2 point) const {
        return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
    }
};

struct Ray {
    glm::vec3 origin{0};
    glm::vec3 direction{0, 0, 1};
};

/// Points p with dot(normal, p) + distance = 0; inside is the side the normal points to.
struct Plane {
    glm::vec3 normal{0, 1, 0};
    float distance = 0;
};

/// An axis-aligned box. A default one is empty and grows with the first point.
struct Bounds {
    glm::vec3 min{INFINITY};
    glm::vec3 max{-INFINITY};

    static Bounds At(glm::vec3 center, glm::vec3 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    bool IsEmpty() const { return min.x > max.x; }
    glm::vec3 Center() const { return (min + max) * 0.5f; }
    glm::vec3 Size() const { return max - min; }
    void Add(glm::vec3 point);
    void Add(const Bounds& other);
    Bounds Transformed(const glm::mat4& matrix) const;
    bool operator==(const Bounds&) const = default;
};

}  // namespace engine
