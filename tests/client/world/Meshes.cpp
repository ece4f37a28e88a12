/*
 * Checks how meshes are thinned out, from the measuring to the swap on screen. Measuring gives
 * each vertex a rank and a target to fall onto, or -1 for none; a reduced mesh keeps the vertices
 * ranked below a limit and drops triangles whose corners meet. The later tests run the component
 * that swaps a renderer's mesh, with a record made by hand, to see when it swaps, how far it goes
 * and which records it refuses.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "client/core/GameSetting.h"
#include "client/world/CollapseInfoEx.h"
#include "client/world/TriangleFixEx.h"
#include "client/world/Trianglefier.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/Loop.h"

using namespace client;

namespace {

// The costs have to be computed before the record is read out, since the order of leaving rests on
// them.
stCollapseEx OrderOf(const engine::MeshData& mesh) {
    Trianglefier order(mesh);
    order.ComputeCosts();
    stCollapseEx record{.meshName = "Hill"};
    order.GetCollapsesInfoEx(record);
    return record;
}

/// A field of squares with soft hills, closed by a triangle fan below if it shall have no border.
engine::MeshData Hills(std::uint32_t side) {
    // Vertices lie row by row, so the neighbour in x is one index further and the one in y is side
    // indices further.
    engine::MeshData mesh;
    for (std::uint32_t y = 0; y < side; ++y)
        for (std::uint32_t x = 0; x < side; ++x)
            mesh.positions.emplace_back(x, std::sin(float(x) * 0.7f) * std::cos(float(y) * 0.4f), y);
    // Two triangles for each square, 2 * (side - 1) * (side - 1) in all; for side 100 that is
    // 19,602.
    for (std::uint32_t y = 0; y + 1 < side; ++y)
        for (std::uint32_t x = 0; x + 1 < side; ++x)
            for (const std::uint32_t corner : {0u, side, side + 1, 0u, side + 1, 1u})
                mesh.indices.push_back(y * side + x + corner);
    mesh.ComputeNormals();
    return mesh;
}

/// Of all triangles whose corners lie on the ground.
float AreaOfBase(const engine::MeshData& mesh) {
    float area = 0;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const glm::vec3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                        c = mesh.positions[mesh.indices[i + 2]];
        // Comparing with 0 exactly is enough here, as the corners of the base are given as 0 and
        // not calculated.
        if (a.z == 0 && b.z == 0 && c.z == 0) area += glm::length(glm::cross(b - a, c - a)) / 2;
    }
    return area;
}

TEST(CollapseOrder, BeginsWhereTheShapeSuffersLeast) {
    engine::MeshData pyramid;
    // A base of 4 by 3 with its tip at height 2. The last vertex lies inside the flat base, so the
    // shape loses nothing without it.
    pyramid.positions = {{0, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}, {2, 1.5f, 2}, {1, 1, 0}};
    pyramid.indices = {0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0, 0, 1, 5, 1, 2, 5, 2, 3, 5, 3, 0, 5};
    const stCollapseEx record = OrderOf(pyramid);
    EXPECT_EQ(record.iMax, 6);
    // The highest rank leaves first. The vertex falls onto corner 0, the nearest one, sqrt(2)
    // away.
    EXPECT_EQ(record.vertexFixedNum[5], 5);
    EXPECT_EQ(record.vertexCollapse[5], 0);

    const engine::MeshData reduced = ConsolidateMesh(pyramid, record, 5);
    EXPECT_EQ(reduced.positions.size(), 5u);
    // Of eight triangles, the two that hold both vertex 5 and corner 0 collapse. The other six
    // still cover the whole base, 4 * 3 = 12.
    EXPECT_EQ(reduced.indices.size(), 6u * 3);
    EXPECT_FLOAT_EQ(AreaOfBase(reduced), 12);
}

TEST(CollapseOrder, DoesNotDependOnTheUnitOfTheModel) {
    engine::MeshData large = Hills(12), small = large;
    // Dividing by a power of two keeps the float digits exact, so a different order could only
    // come from a measure that depends on size.
    for (glm::vec3& place : small.positions) place /= 1024;
    EXPECT_EQ(OrderOf(small).vertexFixedNum, OrderOf(large).vertexFixedNum);
}

TEST(CollapseOrder, HasEachRankOnceAndLeadsToLowerOnes) {
    engine::MeshData holes = Hills(30);
    // A triangle without an area, one that names a corner twice, and vertices of no triangle.
    holes.indices.insert(holes.indices.end(), {0, 1, 2, 7, 7, 8});
    holes.positions.resize(holes.positions.size() + 40, {3, 3, 3});
    // More vertices than triangles: what has left must not come back.
    engine::MeshData sparse = Hills(12);
    sparse.indices.resize(sparse.indices.size() / 3);
    engine::MeshData square;
    square.positions = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}};
    square.indices = {0, 1, 2, 0, 2, 3};

    for (const engine::MeshData& mesh : {holes, sparse, square}) {
        const stCollapseEx record = OrderOf(mesh);
        std::vector<int> ranks = record.vertexFixedNum, all(ranks.size());
        std::iota(all.begin(), all.end(), 0);
        for (std::size_t i = 0; i < ranks.size(); ++i) {
            const int target = record.vertexCollapse[i];
            // Since each target ranks lower than its vertex, a walk along the targets must end. No
            // target, -1, counts as lower than rank 0.
            EXPECT_LT(target == -1 ? -1 : ranks[std::size_t(target)], ranks[i]);
        }
        std::sort(ranks.begin(), ranks.end());
        // Sorted ranks that equal 0, 1, 2 and so on prove that none is missing or given twice.
        EXPECT_EQ(ranks, all);
        EXPECT_TRUE(record.Fits(mesh));
    }
    const stCollapseEx record = OrderOf(square);
    EXPECT_EQ(record.vertexFixedNum[2], 3);
    EXPECT_EQ(record.vertexFixedNum[3], 2);
    EXPECT_EQ(record.vertexCollapse[2], -1);
    EXPECT_EQ(record.vertexCollapse[3], -1);
}

/// Part by part, corner by corner, as each one walks by itself.
TEST(ReducedMesh, ConsistsOfTheTrianglesWhoseCornersStayApart) {
    engine::MeshData mesh = Hills(20);
    mesh.uvs.resize(mesh.positions.size());
    // Each vertex carries its own number as u, so a vertex of the reduced mesh can be traced back
    // to the one it came from.
    for (std::size_t i = 0; i < mesh.uvs.size(); ++i) mesh.uvs[i] = {i, 0};
    mesh.parts = {{0, 600}, {600, std::uint32_t(mesh.indices.size()) - 600}};
    const stCollapseEx record = OrderOf(mesh);
    // Follows the targets from a vertex until one ranks below 100 and is therefore kept.
    const auto walk = [&](std::uint32_t vertex) {
        auto on = int(vertex);
        while (on != -1 && record.vertexFixedNum[std::size_t(on)] >= 100) on = record.vertexCollapse[std::size_t(on)];
        return on;
    };
    const engine::MeshData reduced = ConsolidateMesh(mesh, record, 100);
    EXPECT_LE(reduced.positions.size(), 100u);
    ASSERT_EQ(reduced.parts.size(), 2u);
    std::size_t next = 0;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        // The first part ends at index 600, so the second part of the reduced mesh must begin
        // exactly where the triangles that survived so far end.
        if (i == 600) {
            EXPECT_EQ(next, reduced.parts[1].firstIndex);
        }
        const int corners[] = {walk(mesh.indices[i]), walk(mesh.indices[i + 1]), walk(mesh.indices[i + 2])};
        if (corners[0] == corners[1] || corners[1] == corners[2] || corners[2] == corners[0]) continue;
        for (const int corner : corners) {
            ASSERT_LT(next, reduced.indices.size());
            EXPECT_EQ(reduced.uvs[reduced.indices[next++]].x, float(corner));
        }
    }
    EXPECT_EQ(next, reduced.indices.size());
}

/// A node that shows a mesh of 100 by 100 vertices, of which 8,000 were measured.
class ReducedRenderer : public testing::Test {
protected:
    ReducedRenderer() {
        // The record carries the same name as the mesh, which ties the two together.
        full->SetAssetName("Sea_Hair");
        renderer->mesh = full;
        stCollapseEx& record = info->fpx.emplace_back();
        record = {.meshName = "Sea_Hair", .iMax = 8000};
        // A plain chain: each vertex falls onto the one before it, and vertex 0 has no target.
        for (int i = 0; i < 10000; ++i) {
            record.vertexFixedNum.push_back(i);
            record.vertexCollapse.push_back(i - 1);
        }
    }
    std::size_t Shown() const { return renderer->mesh->Data().positions.size(); }

    engine::Loop loop;
    std::shared_ptr<engine::Mesh> full = std::make_shared<engine::Mesh>(Hills(100));
    std::shared_ptr<CollapseInfoEx> info = std::make_shared<CollapseInfoEx>();
    engine::Ref<engine::MeshRenderer> renderer = engine::NewNode("Sea")->Add<engine::MeshRenderer>();
    engine::Ref<TriangleFixEx> reducer = renderer->GetNode().Add<TriangleFixEx>();
};

TEST_F(ReducedRenderer, KeepsAFifthOfWhatWasMeasured) {
    reducer->capInfo = info;
    loop.Step(0.1f);
    EXPECT_EQ(reducer->MiddlePersent, 90);
    EXPECT_EQ(renderer->mesh, full);

    // Ten percent would be 1,000 vertices, but the 2,000 that were not measured stay, and so does
    // a fifth of the 8,000: 2,000 + 1,600 = 3,600. The percentage is corrected to 36, in the
    // record as well.
    reducer->ChangePersent(10);
    EXPECT_EQ(Shown(), 3600u);
    EXPECT_EQ(reducer->FixEndVertexCout(), 3600);
    EXPECT_EQ(reducer->oriTriangleCount(), 2 * 99 * 99);
    EXPECT_LT(reducer->FixEndTriangleCout(), 2 * 3600);
    EXPECT_EQ(reducer->MiddlePersent, 36);
    EXPECT_EQ(info->fpx[0].midPer, 36);

    // At 100 percent the renderer gets the full mesh object back, not a copy of it.
    reducer->ChangePersent(100);
    EXPECT_EQ(renderer->mesh, full);
}

TEST_F(ReducedRenderer, FollowsItsPercentageAndKeepsWhatItBuilt) {
    reducer->capInfo = info;
    reducer->isInFight = true;
    loop.Step(0.1f);
    EXPECT_EQ(Shown(), 9000u);
    const auto middle = renderer->mesh;
    reducer->setOgriMesh();
    // Switching back and forth uses the same two objects; comparing the pointers shows that
    // nothing is built anew.
    EXPECT_EQ(renderer->mesh, full);
    reducer->setMiddleMesh();
    EXPECT_EQ(renderer->mesh, middle);

    reducer->MiddlePersent = 50;
    // A changed percentage is not taken up at once. With the first step above, the swap comes in
    // the thirtieth step of 0.1, after three seconds.
    for (int i = 0; i < 28; ++i) loop.Step(0.1f);
    EXPECT_EQ(renderer->mesh, middle);
    loop.Step(0.1f);
    EXPECT_EQ(Shown(), 5000u);
    EXPECT_EQ(info->fpx[0].midPer, 50);
}

TEST_F(ReducedRenderer, LeavesMeshesAloneWhoseRecordDoesNotFit) {
    std::vector<std::string> errors;
    engine::SetLogToConsole(false);
    const engine::LogSubscription log([&](const engine::LogEntry& entry) { errors.push_back(entry.text); });
    reducer->capInfo = info;
    // The targets now run 5, 9, 8, 7, 6 and 5 again, so a walk along them would never end; the
    // record has to be refused before it is used.
    info->fpx[0].vertexCollapse[5] = 9;  // and from there back to 5
    reducer->isInFight = true;
    loop.Step(0.1f);
    ASSERT_FALSE(errors.empty());
    EXPECT_EQ(errors[0], "Sea_Hair no mesh collapse info!!! ");
    reducer->ChangePersent(50);
    EXPECT_EQ(renderer->mesh, full);

    // The values just outside the valid range: -1 means no target, and 9,999 is the last vertex.
    for (const int target : {-2, 10000}) {
        info->fpx[0].vertexCollapse[5] = target;
        EXPECT_FALSE(info->fpx[0].Fits(full->Data()));
    }
    info->fpx[0].vertexCollapse[5] = 4;
    EXPECT_TRUE(info->fpx[0].Fits(full->Data()));
    // A mesh of 99 by 99 has 9,801 vertices, and the record lists 10,000.
    EXPECT_FALSE(info->fpx[0].Fits(Hills(99)));
}

}  // namespace
