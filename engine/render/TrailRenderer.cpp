/*
 * Keeps the places that a node has passed and turns them into a band of triangles. OnLate records
 * the place, drops points older than `time` and works out the bounds; GetReady then rebuilds the
 * mesh, but only if OnLate has run since the last rebuild. The points are in world space, which is
 * why MeshToWorld gives the identity.
 */
#include "engine/render/TrailRenderer.h"

#include <algorithm>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

namespace engine {

void TrailRenderer::Clear() {
    mPoints.clear();
    mBounds = Bounds();
}

const glm::mat4& TrailRenderer::MeshToWorld() const {
    static const glm::mat4 identity(1);
    return identity;
}

void TrailRenderer::OnDisable() {
    Renderer::OnDisable();
    Clear();
}

void TrailRenderer::OnLate() {
    mIsStale = true;
    const double now = Time().game;
    const glm::vec3 place = GetNode().Position();
    // The newest point goes along with the node until it is far enough from the one before.
    if (mPoints.size() < 2 || glm::distance(mPoints[1].place, place) >= minimumDistance)
        mPoints.push_front({place, now});
    else
        mPoints.front() = {place, now};
    while (!mPoints.empty() && now - mPoints.back().since > time) mPoints.pop_back();
    mBounds = Bounds();
    if (mPoints.size() < 2) return;
    for (const Point& point : mPoints) mBounds.Add(point.place);
    // The points are only the middle line of the band, so the box grows by half the larger width:
    // widths 1 and 0 add 0.5 on each side.
    const glm::vec3 margin(std::max(startWidth, endWidth) / 2);
    mBounds = {mBounds.min - margin, mBounds.max + margin};
}

void TrailRenderer::GetReady() {
    if (!std::exchange(mIsStale, false)) return;
    MeshData& data = mMesh.Edit();
    data.Clear();
    const std::size_t count = mPoints.size();
    if (count < 2) return;
    const bool hasColors = !color.colors.empty() || !color.alphas.empty();
    for (std::size_t i = 0; i < count; ++i) {
        // From the newer neighbour to the older one; the ends have only one neighbour and use
        // themselves as the other.
        const glm::vec3 along = mPoints[std::min(i + 1, count - 1)].place - mPoints[i ? i - 1 : 0].place;
        const float part = float(i) / float(count - 1);
        // A piece without a direction has no width.
        const float half = along == glm::vec3(0) ? 0 : Lerp(startWidth, endWidth, part) / 2;
        data.positions.insert(data.positions.end(), 2, mPoints[i].place);
        data.offsets.insert(data.offsets.end(), {{{-half, 0}, along}, {{half, 0}, along}});
        data.uvs.insert(data.uvs.end(), {{part, 0}, {part, 1}});
        data.colors.insert(data.colors.end(), 2, hasColors ? ByteColor(color.At(part)) : ByteColor());
        if (i + 1 == count) break;
        // Each point has two vertices, so piece 1 joins 2 and 3 with 4 and 5: triangles 2, 3, 5
        // and 2, 5, 4.
        const auto first = static_cast<std::uint32_t>(i * 2);
        data.indices.insert(data.indices.end(), {first, first + 1, first + 3, first, first + 3, first + 2});
    }
}

}  // namespace engine
