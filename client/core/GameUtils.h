#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Camera;
class Node;
}  // namespace engine

namespace client::GameUtils {

/// Every channel is our own; others would end the game through the platform.
constexpr bool IsOurChannel() {
    return true;
}

/// The whole file; empty, after an error line, when it cannot be read.
std::string GetFileStr(const std::filesystem::path& file);
/// Nothing, after an error line, when the file is empty or cannot be read.
std::optional<std::string> GetStringFromPackage(const std::filesystem::path& file);

inline constexpr float PRECISION = 100;
/// Converts to whole hundredths; the rest is cut off.
std::int32_t MultiplyPrecision(float value);
constexpr float DividePrecision(std::int32_t value) {
    return static_cast<float>(value) * 0.01f;
}

/// Whether a point of the world falls into the picture, edges included; also when it lies behind the camera.
bool CheckLook(const engine::Camera& camera, glm::vec3 point);

/// Removes all children: they leave at once and go at the end of the frame.
void CleanGrid(engine::Ref<engine::Node> node);

}  // namespace client::GameUtils

namespace client::GameObjectExtension {

/// Packs the render queues of all materials below a node into consecutive ones from `queue` on, in their old order.
/// -1 changes nothing.
void SetRenderQueue(engine::Ref<engine::Node> node, int queue);

}  // namespace client::GameObjectExtension
