/*
 * Helpers that read text files, convert numbers, clear a node's children, test points against the
 * view and renumber render queues. They keep no state of their own between calls. Failed reads are
 * logged and come back as empty values, and a null node is ignored.
 */
#include "client/core/GameUtils.h"

#include <map>
#include <utility>

#include "client/core/Logger.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace client {

std::string GameUtils::GetFileStr(const std::filesystem::path& file) {
    const auto bytes = engine::ReadFile(file);
    if (!bytes) engine::LogError("cannot read " + file.string());
    return engine::DecodeText(bytes.value_or(""));
}

// GetFileStr gives an empty text both for an empty file and for one it cannot read, so the two
// cases cannot be told apart here.
std::optional<std::string> GameUtils::GetStringFromPackage(const std::filesystem::path& file) {
    std::string text = GetFileStr(file);
    if (!text.empty()) return text;
    Logger::Error("parse int from file error , path:{0}", file.string());
    return std::nullopt;
}

std::int32_t GameUtils::MultiplyPrecision(float value) {
    return engine::ToInt32(value * PRECISION);
}

void GameUtils::CleanGrid(engine::Ref<engine::Node> node) {
    if (!node) return;
    // The list is taken before detaching, because afterwards the node no longer leads to these
    // children.
    const auto children = node->Children();
    node->DetachChildren();
    for (const auto& child : children) engine::Destroy(child);
}

bool GameUtils::CheckLook(const engine::Camera& camera, glm::vec3 point) {
    const glm::vec3 place = camera.WorldToViewport(point);
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

void GameObjectExtension::SetRenderQueue(engine::Ref<engine::Node> node, int queue) {
    if (queue == -1 || !node) return;
    // Sorted by the old queue, with all queues read before the first one changes. Old queues 2000,
    // 2000, 3000 and 3005 with `queue` 10 become 10, 10, 11 and 12.
    std::multimap<int, std::shared_ptr<engine::Material>> materials;
    for (const auto& renderer : node->GetAllBelow<engine::Renderer>(engine::Search::All))
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
            if (const auto material = renderer->OwnMaterial(slot)) materials.emplace(material->Queue(), material);
    // Starting from the smallest old queue keeps the first group at `queue` itself; the number
    // only rises where the old queue changes.
    int last = materials.empty() ? 0 : materials.begin()->first;
    for (const auto& [before, material] : materials) {
        if (std::exchange(last, before) != before) ++queue;
        material->SetQueue(queue);
    }
}

}  // namespace client
