/*
 * Tests a ray against the colliders that are enabled: ForEachHit brings the direction to length 1,
 * filters by layer and asks each collider where the ray enters, while Cast keeps the nearest hit
 * and CastAll sorts them all.
 */
#include "engine/physics/Casts.h"

#include <algorithm>

#include "engine/object/Node.h"
#include "engine/physics/Collider.h"

namespace engine {
namespace {

template <class Visitor>
void ForEachHit(Ray ray, float length, std::uint32_t layers, const Visitor& visit) {
    const float size = glm::length(ray.direction);
    // Negated so that a NaN length ends here as zero does.
    if (!(size > 0)) return;
    ray.direction /= size;
    Collider::All().ForEach([&](Collider& collider) {
        // Bit n stands for layer n: a mask of 8 lets layer 3 through, as 8 >> 3 & 1 is 1.
        if (!(layers >> collider.GetNode().Layer() & 1)) return;
        const std::optional<float> distance = collider.Enter(ray);
        if (distance && *distance <= length) visit(RayHit{ray.origin + ray.direction * *distance, *distance, collider});
    });
}

}  // namespace

std::optional<RayHit> Cast(const Ray& ray, float length, std::uint32_t layers) {
    std::optional<RayHit> nearest;
    ForEachHit(ray, length, layers, [&](const RayHit& hit) {
        if (!nearest || hit.distance < nearest->distance) nearest = hit;
    });
    return nearest;
}

std::vector<RayHit> CastAll(const Ray& ray, float length, std::uint32_t layers) {
    std::vector<RayHit> hits;
    ForEachHit(ray, length, layers, [&](const RayHit& hit) { hits.push_back(hit); });
    std::ranges::stable_sort(hits, std::less(), &RayHit::distance);
    return hits;
}

}  // namespace engine
