/*
 * Keeps the enabled view sources in the order in which they were switched on, so that a search
 * from the back meets the newest one on the wanted layers first.
 */
#include "engine/cinema/ViewSource.h"

#include <ranges>
#include <vector>

#include "engine/object/Node.h"

namespace engine {
namespace {

/// The newest one last.
std::vector<Ref<ViewSource>> switchedOn;

}  // namespace

Ref<ViewSource> ViewSource::Newest(std::uint32_t layers) {
    for (const Ref<ViewSource> source : switchedOn | std::views::reverse)
        if (layers >> source->GetNode().Layer() & 1) return source;
    return nullptr;
}

void ViewSource::OnEnable() {
    switchedOn.emplace_back(this);
}

void ViewSource::OnDisable() {
    std::erase(switchedOn, Ref<ViewSource>(this));
}

}  // namespace engine
