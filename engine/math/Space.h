#pragma once

#include <array>

#include "engine/math/Types.h"

/// The conventions of our space, written once: left-handed, y up, +z forward, degrees. Euler angles turn about z, then
/// x, then y. Cameras look along -z of view space; clip z is -1 to 1.
namespace engine {

float Clamp01(float value);
/// Interpolations clamp their factor to 0..1.
float Lerp(float from, float to, float factor);
glm::vec2 Lerp(glm::vec2 from, glm::vec2 to, float factor);
glm::vec3 Lerp(glm::vec3 from, glm::vec3 to, float factor);
glm::vec4 Lerp(glm::vec4 from, glm::vec4 to, float factor);
Color Lerp(Color from, Color to, float factor);
glm::quat Slerp(glm::quat from, glm::quat to, float factor);
/// Where a value lies between two others, clamped; 0 when they are equal.
float InverseLerp(float from, float to, float value);
float MoveTowards(float from, float to, float step);
glm::vec3 MoveTowards(glm::vec3 from, glm::vec3 to, float step);
/// The shorter way round, in -180..180.
float DeltaAngle(float from, float to);

/// Whether no part is infinite, or no number at all.
bool IsFinite(glm::vec3 vector);
/// Zero stays zero.
glm::vec3 Normalized(glm::vec3 vector);
glm::vec2 Normalized(glm::vec2 vector);

glm::quat FromEuler(glm::vec3 degrees);
/// Each angle in [0, 360).
glm::vec3 ToEuler(glm::quat rotation);
glm::quat FromAxis(float degrees, glm::vec3 axis);
/// Turns +z to `forward`, with +y as near to `up` as can be. A zero direction gives the identity.
glm::quat LookRotation(glm::vec3 forward, glm::vec3 up = {0, 1, 0});
glm::quat FromTo(glm::vec3 from, glm::vec3 to);
/// Degrees between two directions, 0 when one of them is zero.
float AngleBetween(glm::vec3 a, glm::vec3 b);
float AngleBetween(glm::quat a, glm::quat b);

glm::mat4 PoseMatrix(glm::vec3 position, glm::quat rotation, glm::vec3 scale = glm::vec3(1));
/// World to view, with the flip of z.
glm::mat4 ViewMatrix(glm::vec3 position, glm::quat rotation);
glm::mat4 Perspective(float verticalDegrees, float aspect, float near, float far);
glm::mat4 Orthographic(float halfHeight, float aspect, float near, float far);
/// Replaces the near plane of a projection by one given in view space; its inside is seen.
glm::mat4 Oblique(glm::mat4 projection, const Plane& near);
glm::vec3 TransformPoint(const glm::mat4& matrix, glm::vec3 point);
glm::vec3 TransformDirection(const glm::mat4& matrix, glm::vec3 direction);

/// Left, right, bottom, top, near, far; inside is the positive side of each.
std::array<Plane, 6> FrustumPlanes(const glm::mat4& viewProjection);
/// False only when the box is empty or lies wholly outside one plane.
bool MayTouch(const std::array<Plane, 6>& planes, const Bounds& bounds);

}  // namespace engine
