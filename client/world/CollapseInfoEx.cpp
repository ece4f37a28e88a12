/*
 * Works out in which order the vertices of a mesh can leave it, and builds smaller meshes from
 * that. GenerateCollapseTriangleEx picks the meshes and has a Trianglefier fill one record for
 * each, which Write turns into JSON. ConsolidateMesh takes such a record and a number of vertices:
 * EndsOf follows each vertex to one that stays, and the triangles are then rebuilt on those. Fits
 * has to hold for the record and the mesh first, because these two use the stored numbers as
 * indices without a check.
 */
#include "client/world/CollapseInfoEx.h"

#include <chrono>
#include <nlohmann/json.hpp>

#include "client/world/Trianglefier.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/Template.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {
namespace {

constexpr std::size_t LeastVertices = 1500;

bool IsOfTriangles(const engine::MeshData& mesh) {
    // A mesh without parts passes too: its indices count as one list of triangles, and
    // ConsolidateMesh treats them the same way.
    return !mesh.indices.empty() && std::ranges::none_of(mesh.parts, [](const engine::MeshData::Part& part) {
        return part.topology != engine::MeshData::Topology::Triangles;
    });
}

/// Why a mesh gets no record; null for a sound one.
const char* FaultOf(const engine::MeshData& mesh) {
    if (!IsOfTriangles(mesh)) return "it is not made of triangles";
    if (!std::ranges::all_of(mesh.positions, engine::IsFinite)) return "some of its points are nowhere";
    return nullptr;
}

void Collect(const engine::Node& node, std::vector<std::shared_ptr<engine::Mesh>>& meshes) {
    // An inactive node hides everything below it, even children that are active themselves.
    if (!node.Active()) return;
    for (const auto& renderer : node.GetAll<engine::SkinnedMeshRenderer>())
        if (renderer->mesh) meshes.push_back(renderer->mesh);
    for (const auto& child : node.Children()) Collect(*child, meshes);
}

bool IsWorthARecord(const std::shared_ptr<engine::Mesh>& mesh) {
    const std::string& name = mesh->AssetName();
    // The search starts at the second character, so "Body_Face" is left out but a name that merely
    // begins with "_Face" is not.
    return !name.empty() && name.find("_Face", 1) == std::string::npos &&
           mesh->Data().positions.size() >= LeastVertices;
}

/// Each vertex ends at the first one on its way whose rank is low enough; -1 when there is none.
std::vector<int> EndsOf(const stCollapseEx& record, int vertices) {
    // Has to differ from -1, which is a valid result here.
    constexpr int Unknown = -2;
    const std::vector<int>& ranks = record.vertexFixedNum;
    std::vector<int> ends(ranks.size(), Unknown);
    // With the ranks 0, 3, 1, 2, the targets -1, 3, 0, 2 and two vertices wanted, vertex 1 goes to
    // 3 and on to 2, whose rank 1 is below 2. So 1, 3 and 2 all end at 2, and vertex 0 ends at
    // itself.
    for (std::size_t i = 0; i < ends.size(); ++i) {
        auto end = static_cast<int>(i);
        const auto isOnWay = [&] {
            return end != -1 && ends[std::size_t(end)] == Unknown && ranks[std::size_t(end)] >= vertices;
        };
        while (isOnWay()) end = record.vertexCollapse[std::size_t(end)];
        // The way has met one that was followed before, so its end is taken over. Each vertex is
        // thus resolved once, however long the chains are.
        if (end != -1 && ends[std::size_t(end)] != Unknown) end = ends[std::size_t(end)];
        // All vertices on the way end there too.
        for (auto on = static_cast<int>(i); on != -1 && ends[std::size_t(on)] == Unknown;
             on = record.vertexCollapse[std::size_t(on)]) {
            ends[std::size_t(on)] = end;
            // What lies beyond the end is not part of this way; vertices there with a lower rank
            // end at themselves.
            if (on == end) break;
        }
    }
    return ends;
}

}  // namespace

bool stCollapseEx::Fits(const engine::MeshData& mesh) const {
    const std::size_t count = mesh.positions.size();
    // The sizes come first, since the loops below index vertexCollapse by vertex.
    if (!IsOfTriangles(mesh) || vertexFixedNum.size() != count || vertexCollapse.size() != count) return false;
    for (const int target : vertexCollapse)
        if (target < -1 || target >= static_cast<int>(count)) return false;
    // Holds for each vertex the start of the walk that first left it; the value count means none
    // yet. A walk stops at a vertex of an earlier walk, because that one is known to come to an
    // end. With the targets 1, 2, 0 the walk from 0 comes back to 0, which bears its own mark, so
    // the record is refused. A vertex that goes into itself is refused in the same way.
    std::vector<std::size_t> walker(count, count);
    for (std::size_t i = 0; i < count; ++i)
        for (std::size_t on = i; walker[on] == count && vertexCollapse[on] != -1;) {
            walker[on] = i;
            on = static_cast<std::size_t>(vertexCollapse[on]);
            // Coming back to the own way means a circle.
            if (walker[on] == i) return false;
        }
    return true;
}

std::vector<std::shared_ptr<engine::Mesh>> CollapseInfoEx::getMeshs(const engine::Template& obj) {
    std::vector<std::shared_ptr<engine::Mesh>> meshes;
    for (const engine::Node* root : obj.Roots()) Collect(*root, meshes);
    return meshes;
}

std::vector<std::shared_ptr<engine::Mesh>> CollapseInfoEx::getMeshsEx(const engine::Template& obj) {
    std::vector<std::shared_ptr<engine::Mesh>> meshes = getMeshs(obj);
    std::erase_if(meshes, [](const auto& mesh) { return !IsWorthARecord(mesh); });
    return meshes;
}

bool CollapseInfoEx::GenerateCollapseTriangleEx(const engine::Template& obj) {
    // A second call starts afresh instead of adding to the old records.
    fpx.clear();
    for (const auto& mesh : getMeshsEx(obj)) {
        const std::string& name = mesh->AssetName();
        if (const char* fault = FaultOf(mesh->Data())) {
            engine::LogWarning(name + " cannot be reduced: " + fault);
            continue;
        }
        const auto start = std::chrono::steady_clock::now();
        Trianglefier order(mesh->Data());
        order.ComputeCosts();
        // nIndex is the place of the record in fpx. Meshes skipped above use up no number, so the
        // numbers have no gaps.
        stCollapseEx record{.meshName = name, .nIndex = static_cast<int>(fpx.size())};
        order.GetCollapsesInfoEx(record);
        fpx.push_back(std::move(record));
        const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
        engine::LogInfo(
            engine::Format("{0}: {1} vertices, {2:F0} ms", {name, mesh->Data().positions.size(), spent.count()}));
    }
    return !fpx.empty();
}

std::string CollapseInfoEx::Write() const {
    // An explicit array, so that a model without records is written as an empty list and not as
    // null.
    engine::Json records = engine::Json::array();
    for (const stCollapseEx& record : fpx)
        records.push_back({{"meshName", record.meshName},
                           {"nIndex", record.nIndex},
                           {"midPer", record.midPer},
                           {"iMax", record.iMax},
                           {"vertexFixedNum", record.vertexFixedNum},
                           {"vertexCollapse", record.vertexCollapse}});
    return engine::Json{{"CollapseInfoEx", {{"fpx", records}}}}.dump() + "\n";
}

engine::MeshData ConsolidateMesh(const engine::MeshData& mesh, const stCollapseEx& record, int vertices) {
    // The number of vertices must not be negative, as it is cast to an unsigned size below.
    const std::vector<int> ends = EndsOf(record, vertices);
    engine::MeshData reduced;
    reduced.indices.reserve(mesh.indices.size());
    // From an old vertex to its new index, -1 until a triangle needs it; kept is the way back. New
    // indices follow the order of first use, and a vertex that no remaining triangle uses is
    // dropped even if its rank is low enough.
    std::vector<int> places(ends.size(), -1);
    std::vector<std::uint32_t> kept;
    kept.reserve(static_cast<std::size_t>(vertices));
    const auto placeOf = [&](int vertex) {
        int& place = places[static_cast<std::size_t>(vertex)];
        if (place < 0) {
            place = static_cast<int>(kept.size());
            kept.push_back(static_cast<std::uint32_t>(vertex));
        }
        return static_cast<std::uint32_t>(place);
    };
    const auto addPart = [&](std::size_t first, std::size_t count) {
        // Up to two indices left over at the end of a part make no triangle and are ignored.
        for (std::size_t i = first; i + 2 < first + count; i += 3) {
            const int a = ends[mesh.indices[i]], b = ends[mesh.indices[i + 1]], c = ends[mesh.indices[i + 2]];
            // Two corners that end at the same vertex leave no area. With the ends 0, 2, 2, 2 the
            // triangle 0, 1, 3 becomes 0, 2, 2 and goes.
            if (a == b || b == c || c == a || a < 0 || b < 0 || c < 0) continue;
            for (const int corner : {a, b, c}) reduced.indices.push_back(placeOf(corner));
        }
    };
    for (const engine::MeshData::Part& part : mesh.parts) {
        const std::size_t first = reduced.indices.size();
        addPart(part.firstIndex, part.indexCount);
        // A part stays in the list even when all its triangles are gone, so the numbers of the
        // parts after it do not shift.
        reduced.parts.push_back({static_cast<std::uint32_t>(first),
                                 static_cast<std::uint32_t>(reduced.indices.size() - first), part.topology});
    }
    if (mesh.parts.empty()) addPart(0, mesh.indices.size());

    const auto take = [&](const auto& from, auto& to) {
        // An attribute that the mesh lacks stays empty; reading it by vertex would run past its
        // end.
        if (from.empty()) return;
        to.reserve(kept.size());
        for (const std::uint32_t vertex : kept) to.push_back(from[vertex]);
    };
    take(mesh.positions, reduced.positions);
    take(mesh.normals, reduced.normals);
    take(mesh.tangents, reduced.tangents);
    take(mesh.uvs, reduced.uvs);
    take(mesh.uvs2, reduced.uvs2);
    take(mesh.weights, reduced.weights);
    // These belong to the bones and not to the vertices, so the copied weights still match them.
    reduced.bindMatrices = mesh.bindMatrices;
    return reduced;
}

}  // namespace client
