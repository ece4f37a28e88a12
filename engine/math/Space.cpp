/*
 * Holds the arithmetic of the space: interpolation, angles, rotations, camera matrices, boxes and
 * frustum tests. The functions keep no state and build on each other: interpolations go through
 * Clamp01, rotations from directions through Normalized, which turns tiny vectors into zero so
 * that callers can test for it. Matrices are indexed by column first, so m[2][1] is the y part of
 * the third column. ViewMatrix flips z, and the two projections expect that flip.
 */
#include "engine/math/Space.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_access.hpp>

namespace engine {
namespace {

// The remainder keeps the sign of its input, so -30 becomes 330.
float PositiveDegrees(float radians) {
    float degrees = std::fmod(glm::degrees(radians), 360.0f);
    if (degrees < 0) degrees += 360.0f;
    // Rounding noise, and angles that round to a whole turn, read as 0.
    return degrees > 359.9999f || degrees < 0.00001f ? 0.0f : degrees;
}

template <class V>
V NormalizedOrZero(V vector) {
    const float length = glm::length(vector);
    return length > 1e-5f ? vector / length : V(0);
}

}  // namespace

void Bounds::Add(glm::vec3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

// An empty box has min at +infinity and max at -infinity, so adding it changes nothing.
void Bounds::Add(const Bounds& other) {
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
}

Bounds Bounds::Transformed(const glm::mat4& matrix) const {
    // The centre of an empty box would be infinity minus infinity, which is no number.
    if (IsEmpty()) return *this;
    const glm::vec3 center = TransformPoint(matrix, Center());
    const glm::vec3 half = Size() * 0.5f;
    // Each axis of the box adds the absolute value of its turned column, which gives the extent
    // without visiting eight corners. A cube with half size 1, turned by 45 degrees about y,
    // reaches 0.707 + 0.707 = 1.414 along x.
    const glm::vec3 reach = glm::abs(glm::vec3(matrix[0])) * half.x + glm::abs(glm::vec3(matrix[1])) * half.y +
                            glm::abs(glm::vec3(matrix[2])) * half.z;
    return {center - reach, center + reach};
}

float Clamp01(float value) {
    // The comparison is false for NaN too, which therefore gives 0.
    return value > 0 ? std::min(value, 1.0f) : 0.0f;
}

float Lerp(float from, float to, float factor) {
    return from + (to - from) * Clamp01(factor);
}
glm::vec2 Lerp(glm::vec2 from, glm::vec2 to, float factor) {
    return from + (to - from) * Clamp01(factor);
}
glm::vec3 Lerp(glm::vec3 from, glm::vec3 to, float factor) {
    return from + (to - from) * Clamp01(factor);
}
glm::vec4 Lerp(glm::vec4 from, glm::vec4 to, float factor) {
    return from + (to - from) * Clamp01(factor);
}

Color Lerp(Color from, Color to, float factor) {
    const glm::vec4 mixed = Lerp(glm::vec4(from), glm::vec4(to), factor);
    return {mixed.r, mixed.g, mixed.b, mixed.a};
}

glm::quat Slerp(glm::quat from, glm::quat to, float factor) {
    return glm::slerp(from, to, Clamp01(factor));
}

float InverseLerp(float from, float to, float value) {
    return from == to ? 0.0f : Clamp01((value - from) / (to - from));
}

float MoveTowards(float from, float to, float step) {
    // When the step covers the rest, the target itself is returned, so that repeated calls end
    // exactly on it.
    return std::fabs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

glm::vec3 MoveTowards(glm::vec3 from, glm::vec3 to, float step) {
    const float distance = glm::length(to - from);
    return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
}

float DeltaAngle(float from, float to) {
    const float turn = std::fmod(to - from, 360.0f);
    // From 350 to 10 the remainder is -340, and adding 360 gives 20. Half a turn is 180 in either
    // direction, never -180.
    return turn > 180 ? turn - 360 : turn <= -180 ? turn + 360 : turn;
}

bool IsFinite(glm::vec3 vector) {
    return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

glm::vec3 Normalized(glm::vec3 vector) {
    return NormalizedOrZero(vector);
}
glm::vec2 Normalized(glm::vec2 vector) {
    return NormalizedOrZero(vector);
}

glm::quat FromEuler(glm::vec3 degrees) {
    // The rightmost factor acts first, so this product turns about z, then x, then y. ToEuler
    // relies on the same order.
    return FromAxis(degrees.y, {0, 1, 0}) * FromAxis(degrees.x, {1, 0, 0}) * FromAxis(degrees.z, {0, 0, 1});
}

// Takes the angles back out of the matrix that FromEuler's order produces. The x angle comes out
// between -90 and 90 before it is wrapped, so other inputs return as an equal rotation with
// different numbers: (120, 0, 0) reads as (60, 180, 180).
glm::vec3 ToEuler(glm::quat rotation) {
    const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));
    // Rounding can push the sine slightly beyond 1, where the arc sine gives NaN.
    const float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
    if (std::fabs(sine) > 0.99999f)  // looking straight up or down: y and z turn about one axis, y takes it all
        return {PositiveDegrees(std::asin(sine)), PositiveDegrees(std::atan2(-m[0][2], m[0][0])), 0};
    // Near those poses an arc sine is inaccurate.
    return {PositiveDegrees(std::atan2(sine, std::hypot(m[0][1], m[1][1]))),
            PositiveDegrees(std::atan2(m[2][0], m[2][2])), PositiveDegrees(std::atan2(m[0][1], m[1][1]))};
}

glm::quat FromAxis(float degrees, glm::vec3 axis) {
    const glm::vec3 unit = Normalized(axis);
    return unit == glm::vec3(0) ? glm::quat(1, 0, 0, 0) : glm::angleAxis(glm::radians(degrees), unit);
}

glm::quat LookRotation(glm::vec3 forward, glm::vec3 up) {
    const glm::vec3 z = Normalized(forward);
    if (z == glm::vec3(0)) return {1, 0, 0, 0};
    const glm::vec3 x = Normalized(glm::cross(up, z));
    // Forward runs along up, or up is zero, so there is no sideways axis to build on; the roll is
    // then whatever FromTo yields.
    if (x == glm::vec3(0)) return FromTo({0, 0, 1}, z);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

glm::quat FromTo(glm::vec3 from, glm::vec3 to) {
    const glm::vec3 a = Normalized(from), b = Normalized(to);
    const float cosine = glm::dot(a, b);
    if (a == glm::vec3(0) || b == glm::vec3(0) || cosine > 0.999999f) return {1, 0, 0, 0};
    // For opposite directions the general formula below would yield a quaternion near zero. A half
    // turn about an axis at right angles to a is used instead; side is chosen so that it is not
    // parallel to a.
    if (cosine < -0.999999f) {
        const glm::vec3 side = std::fabs(a.x) < 0.9f ? glm::vec3(1, 0, 0) : glm::vec3(0, 1, 0);
        return glm::angleAxis(glm::pi<float>(), glm::normalize(glm::cross(a, side)));
    }
    const glm::vec3 axis = glm::cross(a, b);
    // Normalizing 1 + cosine and the cross product halves the angle without trigonometry: at 90
    // degrees w is 1 / sqrt(2) = 0.707, the cosine of 45.
    return glm::normalize(glm::quat(1 + cosine, axis.x, axis.y, axis.z));
}

float AngleBetween(glm::vec3 a, glm::vec3 b) {
    const glm::vec3 x = Normalized(a), y = Normalized(b);
    if (x == glm::vec3(0) || y == glm::vec3(0)) return 0;
    return glm::degrees(std::acos(std::clamp(glm::dot(x, y), -1.0f, 1.0f)));
}

float AngleBetween(glm::quat a, glm::quat b) {
    // A quaternion and its negative are the same rotation, so the sign is dropped. The dot product
    // is the cosine of half the angle, hence the doubling below. Turns under about 0.16 degrees
    // read as 0.
    const float cosine = std::min(std::fabs(glm::dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0.0f : glm::degrees(std::acos(cosine) * 2);
}

glm::mat4 PoseMatrix(glm::vec3 position, glm::quat rotation, glm::vec3 scale) {
    const glm::mat3 turn = glm::mat3_cast(rotation);
    return {glm::vec4(turn[0] * scale.x, 0), glm::vec4(turn[1] * scale.y, 0), glm::vec4(turn[2] * scale.z, 0),
            glm::vec4(position, 1)};
}

glm::mat4 ViewMatrix(glm::vec3 position, glm::quat rotation) {
    // The inverse of a pose without scale. The conjugate is the inverse of a rotation only at unit
    // length.
    glm::mat4 view = PoseMatrix(glm::conjugate(rotation) * -position, glm::conjugate(rotation));
    // Negates the z row: a point 5 units ahead of the camera gets z = -5.
    for (int column = 0; column < 4; ++column) view[column].z = -view[column].z;
    return view;
}

glm::mat4 Perspective(float verticalDegrees, float aspect, float near, float far) {
    return glm::perspectiveRH_NO(glm::radians(verticalDegrees), aspect, near, far);
}

glm::mat4 Orthographic(float halfHeight, float aspect, float near, float far) {
    const float halfWidth = halfHeight * aspect;
    return glm::orthoRH_NO(-halfWidth, halfWidth, -halfHeight, halfHeight, near, far);
}

glm::mat4 Oblique(glm::mat4 projection, const Plane& near) {
    const glm::vec4 plane(near.normal, near.distance);
    // The corner of the view that lies farthest behind the plane stays on the far side.
    const glm::vec4 corner = glm::inverse(projection) * glm::vec4(glm::sign(plane.x), glm::sign(plane.y), 1, 1);
    const float depth = glm::dot(plane, corner);
    // Not even that corner is inside the plane, so the projection is returned unchanged.
    if (depth <= 0) return projection;
    // Clip z becomes 2 * dot(plane, p) / depth - w. On the plane that is -w, the near limit; at
    // the corner, where w is 1, it is 2 - 1 = 1, the far limit.
    for (int column = 0; column < 4; ++column) projection[column].z = plane[column] * 2 / depth - projection[column].w;
    return projection;
}

glm::vec3 TransformPoint(const glm::mat4& matrix, glm::vec3 point) {
    // By hand: the compiler makes a call of the library's product, and all vertices of widgets come through here.
    return glm::vec3(matrix[0]) * point.x + glm::vec3(matrix[1]) * point.y + glm::vec3(matrix[2]) * point.z +
           glm::vec3(matrix[3]);
}

glm::vec3 TransformDirection(const glm::mat4& matrix, glm::vec3 direction) {
    // Leaves out the translation, but scale still changes the length.
    return glm::mat3(matrix) * direction;
}

std::array<Plane, 6> FrustumPlanes(const glm::mat4& viewProjection) {
    std::array<Plane, 6> planes;
    const glm::vec4 w = glm::row(viewProjection, 3);
    for (int i = 0; i < 6; ++i) {
        const glm::vec4 side = glm::row(viewProjection, i / 2);
        // A point is inside when -w <= x <= w, and likewise for y and z. Even planes take w +
        // side, odd ones w - side, so i = 5 is w - z, the far plane.
        const glm::vec4 plane = i % 2 == 0 ? w + side : w - side;
        const float length = glm::length(glm::vec3(plane));
        planes[i] = {glm::vec3(plane) / length, plane.w / length};
    }
    return planes;
}

bool MayTouch(const std::array<Plane, 6>& planes, const Bounds& bounds) {
    const glm::vec3 center = bounds.Center(), half = bounds.Size() * 0.5f;
    return std::all_of(planes.begin(), planes.end(), [&](const Plane& plane) {
        // Tests the corner that lies farthest along the normal. A box outside the frustum near an
        // edge can still pass all six tests. The centre of an empty box is NaN, which fails the
        // comparison.
        return glm::dot(plane.normal, center) + plane.distance + glm::dot(glm::abs(plane.normal), half) >= 0;
    });
}

}  // namespace engine
