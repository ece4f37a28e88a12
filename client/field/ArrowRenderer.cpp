/*
 * Lays an arrow out between two points from instances of a head and a segment template.
 * SetPositions makes parts through AddPart when they are first needed, switches off what a shorter
 * arrow leaves over, and places the rest by position, rotation and scale along z. SkillArrowAnim
 * works apart from it and shifts the texture of its own node's material.
 */
#include "client/field/ArrowRenderer.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"
#include "engine/run/Clock.h"

namespace client {

using engine::Node;
using engine::Ref;

void ArrowRenderer::SetPositions(glm::vec3 start, glm::vec3 end) {
    const float length = glm::length(end - start);
    const bool isThere = length > 0 && std::isfinite(length);
    if (!mHead) mHead = AddPart(head);
    if (mHead) mHead->SetActive(isThere);

    // Segments fill the way to the head; all are shortened alike where they would be too long.
    const float way = std::max(length - 1, 0.0f);
    // One segment for each begun unit of the way, at most 100. A length of 3.5 leaves a way of
    // 2.5, hence three segments of 0.83 units each.
    const auto count = isThere && segment ? static_cast<std::size_t>(std::min(std::ceil(way), 100.0f)) : 0;
    while (mSegments.size() < count) mSegments.push_back(AddPart(segment));
    for (std::size_t i = count; i < mSegments.size(); ++i) mSegments[i]->SetActive(false);
    if (!isThere) return;

    const glm::vec3 direction = (end - start) / length;
    const glm::quat rotation = engine::LookRotation(direction);
    const auto place = [&](Node& part, float from, float size) {
        part.SetActive(true);
        part.SetPosition(start + direction * from);
        part.SetRotation(rotation);
        part.SetLocalScale({1, 1, size});
    };
    // Below a length of 1 the way is 0, so the head alone is left, squeezed to the whole length.
    if (mHead) place(*mHead, way, length - way);
    for (std::size_t i = 0; i < count; ++i) {
        const float step = way / static_cast<float>(count);
        place(*mSegments[i], step * static_cast<float>(i), step);
    }
}

Ref<Node> ArrowRenderer::AddPart(const std::shared_ptr<engine::Template>& source) const {
    if (!source) return nullptr;
    const Ref<Node> part = engine::Instantiate(source->Root(), &GetNode());
    // The colour is given once, when the part is made; a later change of mainColor does not reach
    // existing parts.
    for (const auto renderer : part->GetAllBelow<engine::Renderer>(engine::Search::All))
        renderer->Block().SetColor("_Color", mainColor);
    return part;
}

void SkillArrowAnim::OnFrame() {
    time += engine::Time().delta;
    const auto renderer = GetNode().Get<engine::Renderer>();
    if (const auto material = renderer ? renderer->SharedMaterial() : nullptr)
        material->SetTextureOffset("_MainTex", {time, 0});
    if (time >= 1) time = 0;
}

}  // namespace client
