/*
 * Works out in which order the vertices of a mesh can be merged into neighbours, and into which
 * one each goes. Building the object links vertices and triangles both ways; then vertices get the
 * cost of their cheapest move and a place in a heap. Taking the top merges that vertex, rewrites
 * the triangles around it, and puts its former neighbours back in order by their new costs, until
 * the heap is empty. ComputeCosts uses up this shape, so it runs once per object, and the results
 * are to be read after it.
 */
#include "client/world/Trianglefier.h"

#include <algorithm>
#include <limits>

#include "client/world/CollapseInfoEx.h"
#include "engine/math/Space.h"
#include "engine/render/Mesh.h"

namespace client {
namespace {

constexpr float Most = std::numeric_limits<float>::max();
/// Smaller curvatures count as flat.
constexpr float LeastCurvature = 0.001f;
constexpr float BorderCurvature = 2;
/// A vertex that stands alone leaves before all others.
constexpr float AloneCost = -0.01f;

bool Has(const std::vector<std::uint32_t>& list, std::uint32_t value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

void AddOnce(std::vector<std::uint32_t>& list, std::uint32_t value) {
    if (!Has(list, value)) list.push_back(value);
}

void Remove(std::vector<std::uint32_t>& list, std::uint32_t value) {
    if (const auto found = std::find(list.begin(), list.end(), value); found != list.end()) list.erase(found);
}

}  // namespace

Trianglefier::Trianglefier(const engine::MeshData& mesh)
    : verList(mesh.positions.size()),
      mHeapIndex(verList.size()),
      vertexNums(verList.size(), -1),
      vertexCollapses(verList.size(), -1),
      mPlace(verList.size()) {
    engine::Bounds bounds;
    for (std::size_t i = 0; i < verList.size(); ++i) {
        bounds.Add(verList[i].vertexPos = mesh.positions[i]);
        // Most have six of each, and some more on the way.
        verList[i].listNeighbors.reserve(10);
        verList[i].listTriangles.reserve(10);
    }
    const glm::vec3 size = verList.empty() ? glm::vec3(0) : bounds.Size();
    // Costs divide by this size, so it must not be zero even if all vertices lie at one point.
    oriMeshSize = std::max({size.x, size.y, size.z, std::numeric_limits<float>::min()});
    triList.reserve(mesh.indices.size() / 3);
    for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
        Add(mesh.indices[i], mesh.indices[i + 1], mesh.indices[i + 2]);
    // A box with 24 vertices and 12 triangles gets 12 here, so ComputeCosts at first measures its
    // vertices 0 to 11 only.
    iMax = static_cast<int>(std::min(verList.size(), triList.size()));
}

void Trianglefier::GetCollapsesInfoEx(stCollapseEx& st) const {
    st.vertexFixedNum = vertexNums;
    st.vertexCollapse = vertexCollapses;
    st.iMax = iMax;
}

// The shape.

void Trianglefier::Add(Index a, Index b, Index c) {
    if (a == b || b == c || c == a) return;
    Triangle triangle{{a, b, c}, {}};
    ComputeNormal(triangle);
    for (const Index corner : triangle.vers) {
        verList[corner].listTriangles.push_back(static_cast<Index>(triList.size()));
        for (const Index other : triangle.vers)
            if (other != corner) AddOnce(verList[corner].listNeighbors, other);
    }
    triList.push_back(triangle);
}

void Trianglefier::ComputeNormal(Triangle& triangle) const {
    const glm::vec3 a = verList[triangle.vers[0]].vertexPos, b = verList[triangle.vers[1]].vertexPos,
                    c = verList[triangle.vers[2]].vertexPos;
    // Triangles of a few millimetres have one too, which engine::Normalized would take for zero.
    const glm::vec3 across = glm::cross(b - a, c - b);
    // A triangle without area keeps a zero normal, which BendOf rates as (1 - 0) * 0.5 = 0.5
    // against any other.
    const float length = glm::length(across);
    triangle.Normal = length > 0 ? across / length : glm::vec3(0);
}

// The entry in triList stays, so that the indices of other triangles still hold. All three corners
// must list the triangle, as each search has to find it.
void Trianglefier::RemoveTriangle(Index triangle) {
    const Index* vers = triList[triangle].vers;
    for (int i = 0; i < 3; ++i) {
        List& list = verList[vers[i]].listTriangles;
        *std::find(list.begin(), list.end(), triangle) = list.back();
        list.pop_back();
    }
    // Only now, with the triangle out of all three lists, does the test for a shared triangle see
    // the others alone.
    for (int i = 0; i < 3; ++i) {
        RemoveNonNeighbors(vers[i], vers[(i + 1) % 3]);
        RemoveNonNeighbors(vers[(i + 1) % 3], vers[i]);
    }
}

void Trianglefier::RemoveNonNeighbors(Index vertex, Index neighbor) {
    for (const Index triangle : verList[vertex].listTriangles)
        if (triList[triangle].HaveVertex(neighbor)) return;
    Remove(verList[vertex].listNeighbors, neighbor);
}

// The triangle must not contain p1 yet; Collapse first removes those that hold both vertices. It
// stays in the list of p0, which Collapse is still walking through.
void Trianglefier::ReplaceVertex(Index triangle, Index p0, Index p1) {
    Triangle& changed = triList[triangle];
    for (Index& corner : changed.vers) {
        if (corner == p0) {
            corner = p1;
            continue;
        }
        // A vertex that left without a target still stands in its triangles, but must not become a
        // neighbour again.
        if (verList[corner].hasLeft) continue;
        Remove(verList[corner].listNeighbors, p0);
        AddOnce(verList[corner].listNeighbors, p1);
        AddOnce(verList[p1].listNeighbors, corner);
    }
    verList[p1].listTriangles.push_back(triangle);
    ComputeNormal(changed);
}

void Trianglefier::RemoveSelfFromNeighbors(Index vertex) {
    for (const Index neighbor : verList[vertex].listNeighbors) Remove(verList[neighbor].listNeighbors, vertex);
}

void Trianglefier::Collapse(Index p1, Index p2) {
    verList[p1].hasLeft = true;
    if (p2 == None) return RemoveSelfFromNeighbors(p1);
    // A copy, because the steps below change the neighbour lists, and the costs at the end are
    // renewed for the old neighbours, p2 among them.
    const List around = verList[p1].listNeighbors;
    List gone;
    for (const Index triangle : verList[p1].listTriangles)
        if (triList[triangle].HaveVertex(p2)) gone.push_back(triangle);
    for (std::size_t i = gone.size(); i-- > 0;) RemoveTriangle(gone[i]);
    const List& moved = verList[p1].listTriangles;
    for (std::size_t i = moved.size(); i-- > 0;) ReplaceVertex(moved[i], p1, p2);
    RemoveSelfFromNeighbors(p1);
    for (const Index neighbor : around) {
        const std::size_t place = mHeapIndex[neighbor];
        mHeap[place].cost = ComputeEdgeCostAtVertex(neighbor);
        // The new cost may be higher or lower; at most one of the two calls moves anything.
        MoveDown(place);
        MoveUp(place);
    }
}

// Costs.

void Trianglefier::FindSides(const Vertex& vertex) {
    const List& around = vertex.listNeighbors;
    mSides.resize(around.size());
    for (Index i = 0; i < around.size(); ++i) {
        mPlace[around[i]] = i;
        mSides[i].count = 0;
    }
    mNormals.clear();
    for (const Index triangle : vertex.listTriangles) {
        for (const Index corner : triList[triangle].vers) {
            // Places of vertices that are none of them are left over from others.
            const Index place = mPlace[corner];
            if (place >= around.size() || around[place] != corner) continue;
            Sides& sides = mSides[place];
            if (sides.count < 2) sides.first[sides.count] = static_cast<Index>(mNormals.size());
            ++sides.count;
        }
        mNormals.push_back(triList[triangle].Normal);
    }
}

// The shared triangle that faces most alike decides: equal normals give 0, a right angle 0.5,
// opposite ones 1. On the edge of a box, a neighbour along that edge shares a triangle with each
// face, so moving there costs little; one inside a face shares none with the other face and gets
// 0.5.
float Trianglefier::BendOf(const Vertex& vertex, std::size_t triangle, std::size_t neighbor) const {
    const Sides& sides = mSides[neighbor];
    float bend = 1;
    const auto compare = [&](std::size_t side) {
        bend = std::min(bend, (1 - glm::dot(mNormals[triangle], mNormals[side])) * 0.5f);
    };
    if (sides.count > 2) {
        for (std::size_t i = 0; i < mNormals.size(); ++i)
            if (triList[vertex.listTriangles[i]].HaveVertex(vertex.listNeighbors[neighbor])) compare(i);
    } else {
        for (Index i = 0; i < sides.count; ++i) compare(sides.first[i]);
    }
    return bend;
}

// The cost is the distance as a share of the mesh size, times the worst bend. For a neighbour a
// tenth of the size away that is 0.1 * 0.001 = 0.0001 on flat ground, 0.05 across a right angle,
// and 0.2 at a border.
float Trianglefier::ComputeEdgeCostAtVertex(Index vertex) {
    Vertex& p = verList[vertex];
    const List& around = p.listNeighbors;
    p.collapseVertex = None;
    if (around.empty()) return AloneCost;
    FindSides(p);
    bool isBorder = false;
    for (std::size_t i = 0; i < around.size(); ++i) isBorder |= mSides[i].count == 1;

    float best = Most;
    std::size_t worst = 0;
    for (std::size_t i = 0; i < around.size(); ++i) {
        const float length = glm::distance(p.vertexPos, verList[around[i]].vertexPos) / oriMeshSize;
        float curvature = isBorder ? BorderCurvature : LeastCurvature;
        // The curvature only grows: a neighbour that has become too dear is not looked at to the end. What was most
        // against the last one stands near to what is most against this one.
        const std::size_t count = isBorder ? 0 : mNormals.size();
        for (std::size_t left = count, k = worst; left > 0 && length * curvature < best; --left, ++k) {
            if (k == count) k = 0;
            if (const float bend = BendOf(p, k, i); bend > curvature) {
                curvature = bend;
                worst = k;
            }
        }
        // The first neighbour is taken at whatever cost, so a vertex with neighbours gets a
        // target; after that an equal cost does not replace it.
        if (p.collapseVertex != None && !(length * curvature < best)) continue;
        p.collapseVertex = around[i];
        best = length * curvature;
    }
    return best;
}

// The order.

void Trianglefier::ComputeCosts() {
    // Only as many vertices as there are triangles are measured: the others cost nothing, leave first, and go nowhere.
    std::vector<float> costs(verList.size(), 0);
    // A measured vertex without neighbours from the start costs Most, and so leaves late;
    // AloneCost is for those that lose their neighbours on the way.
    for (Index i = 0; i < static_cast<Index>(iMax); ++i)
        costs[i] = verList[i].listNeighbors.empty() ? Most : ComputeEdgeCostAtVertex(i);
    mHeap.reserve(verList.size());
    for (Index i = 0; i < verList.size(); ++i) {
        mHeapIndex[i] = i;
        mHeap.push_back({costs[i], i});
        MoveUp(i);
    }
    // Ranks fall as vertices leave: of 100, the first gets 99 and the last 0, so the ranks below
    // 60 are the 60 that stay longest.
    for (auto rank = static_cast<int>(verList.size()) - 1; rank >= 0; --rank) {
        const Index u = PopTop();
        Index target = verList[u].collapseVertex;
        // A vertex that leaves without a target does not bring its neighbours up to date, so the
        // chosen one may be gone. Only the choice is renewed; u is already out of the heap.
        if (target != None && verList[target].hasLeft) {
            ComputeEdgeCostAtVertex(u);
            target = verList[u].collapseVertex;
        }
        vertexCollapses[u] = target == None ? -1 : static_cast<int>(target);
        vertexNums[u] = rank;
        Collapse(u, target);
    }
}

// Entries that are in the heap change places only here, as Collapse finds a neighbour's entry by
// mHeapIndex.
void Trianglefier::Swap(std::size_t place, std::size_t other) {
    std::swap(mHeap[place], mHeap[other]);
    mHeapIndex[mHeap[place].vertex] = place;
    mHeapIndex[mHeap[other].vertex] = other;
}

void Trianglefier::MoveUp(std::size_t place) {
    for (; place > 0 && IsCheaper(place, (place - 1) / 2); place = (place - 1) / 2) Swap(place, (place - 1) / 2);
}

void Trianglefier::MoveDown(std::size_t place) {
    while (true) {
        std::size_t least = place;
        for (const std::size_t child : {2 * place + 1, 2 * place + 2})
            if (child < mHeap.size() && IsCheaper(child, least)) least = child;
        if (least == place) return;
        Swap(place, least);
        place = least;
    }
}

Trianglefier::Index Trianglefier::PopTop() {
    const Index top = mHeap[0].vertex;
    Swap(0, mHeap.size() - 1);
    mHeap.pop_back();
    if (!mHeap.empty()) MoveDown(0);
    return top;
}

}  // namespace client
