#include "client/core/GameUtils.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/World.h"

namespace client::GameUtils {

std::string GetFileStr(const std::filesystem::path& file) {
    auto text = engine::ReadFile(file);
    if (!text) engine::LogError("cannot read " + file.string());
    return text.value_or("");
}

std::int32_t MultiplyPrecision(float value) {
    return engine::ToInt32(value * PRECISION);
}

void CleanGrid(engine::Ref<engine::Node> node) {
    if (!node) return;
    const auto children = node->Children();
    node->DetachChildren();
    for (const auto& child : children) engine::Destroy(child);
}

}  // namespace client::GameUtils
