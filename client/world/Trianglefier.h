#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"

namespace engine {
struct MeshData;
}

namespace client {

struct stCollapseEx;

/// Finds the order in which the vertices of a mesh may leave it, each into one of its neighbours, so that its shape
/// suffers least: first those on flat ground with a neighbour close by, and late those on edges and seams.
///
///     Trianglefier order(mesh->Data());
///     order.ComputeCosts();
///     order.GetCollapsesInfoEx(record);
class Trianglefier {
public:
    /// Only triangles with three corners count.
    explicit Trianglefier(const engine::MeshData& mesh);

    /// Takes all vertices out, the cheapest first.
    void ComputeCosts();
    void GetCollapsesInfoEx(stCollapseEx& st) const;

private:
    using Index = std::uint32_t;
    using List = std::vector<Index>;
    static constexpr Index None = ~Index(0);

    struct Vertex {
        glm::vec3 vertexPos;
        /// In the order in which they came: of equal costs the first one counts.
        List listNeighbors;
        List listTriangles;
        Index collapseVertex = None;
        bool hasLeft = false;
    };
    struct Triangle {
        Index vers[3];
        glm::vec3 Normal;

        bool HaveVertex(Index vertex) const { return vers[0] == vertex || vers[1] == vertex || vers[2] == vertex; }
    };

    // The shape.

    void Add(Index a, Index b, Index c);
    void ComputeNormal(Triangle& triangle) const;
    void RemoveTriangle(Index triangle);
    void ReplaceVertex(Index triangle, Index p0, Index p1);
    /// Two vertices are neighbours only while they share a triangle.
    void RemoveNonNeighbors(Index vertex, Index neighbor);
    void RemoveSelfFromNeighbors(Index vertex);
    /// Moves p1 into p2. Without a p2, the triangles of p1 stay.
    void Collapse(Index p1, Index p2);

    // Costs.

    /// Chooses where the vertex goes, and gives back the cost of that.
    float ComputeEdgeCostAtVertex(Index vertex);
    void FindSides(const Vertex& vertex);
    /// How far one of its triangles is turned away from those that it shares with that neighbour; 0 to 1.
    float BendOf(const Vertex& vertex, std::size_t triangle, std::size_t neighbor) const;

    // The heap: the cheapest vertex is on top, and equal ones never move.

    bool IsCheaper(std::size_t place, std::size_t other) const { return mHeap[place].cost < mHeap[other].cost; }
    void Swap(std::size_t place, std::size_t other);
    void MoveUp(std::size_t place);
    void MoveDown(std::size_t place);
    Index PopTop();

    std::vector<Vertex> verList;
    std::vector<Triangle> triList;
    float oriMeshSize = 0;
    int iMax = 0;

    struct Entry {
        float cost;
        Index vertex;
    };
    std::vector<Entry> mHeap;
    /// Where each vertex stands in the heap.
    std::vector<std::size_t> mHeapIndex;

    std::vector<int> vertexNums, vertexCollapses;

    // For the vertex that is looked at: the normals of its triangles; for each neighbour how many of them they share,
    // and the first two, which are all there are as a rule; and the place of each vertex among the neighbours.
    struct Sides {
        Index count;
        Index first[2];
    };
    std::vector<glm::vec3> mNormals;
    std::vector<Sides> mSides;
    List mPlace;
};

}  // namespace client
