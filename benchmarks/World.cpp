/*
 * Measures parts of the sea world: a frame of a dotted sailing line, the reduction of a mesh, and
 * the order in which its vertices collapse. The first group sends a route to SailLogic and times
 * whole loop steps against curve points and poses set by hand. The other two share a generated
 * ball and the collapse record made from it, with meshoptimizer doing the work of the floor.
 */
#include <benchmark/benchmark.h>
#include <meshoptimizer.h>

#include "benchmarks/Road.h"
#include "client/core/GameSetting.h"
#include "client/tracks/BezierData.h"
#include "client/world/CollapseInfoEx.h"
#include "client/world/SailLogic.h"
#include "client/world/Trianglefier.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/run/Loop.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;

namespace {

constexpr const char* Route = R"({"realPoints": [{"x": -0.3, "z": -1}, {"y": 0.2, "z": -1}, {"y": -0.1, "z": -1},
                                                 {"x": 0.3, "z": -1}]})";
constexpr int Markers = 5000;

const Roads sailing("world-sailing", [] {
    engine::Loop loop;
    const auto bundles = engine::NewNode("Bundles")->Add<TestBundles>();
    bundles->AddText("Table/BezierData/Far.txt", Route);
    bundles->assets["UI2/Sail/Line.prefab"] = engine::ReadTemplate(R"({"name": "Dot"})", "", {});
    engine::NewNode("Settings")->Add<GameSetting>();
    const auto sea = engine::NewNode("Sea")->Add<SailLogic>();
    // The four places need nodes before the first step, and the two cities become children of one
    // of them.
    for (auto* place : {&sea->Line, &sea->Boat, &sea->Citytrans, &sea->DottedLine}) *place = engine::NewNode("Place");
    for (const float x : {-200.0f, 200.0f}) engine::NewNode("City", sea->Citytrans)->SetLocalPosition({x, 0, 0});
    loop.Step(0.1f);
    // The last field names the route that was added above as Far.txt.
    sea->SendSailLine("1,2,Far");

    const auto route = BezierData::Read(Route, "");
    std::vector<engine::Ref<engine::Node>> nodes;
    const auto parent = engine::NewNode("Plain");
    for (int i = 0; i < Markers; ++i) nodes.push_back(engine::NewNode("Dot", parent));
    // The name counts the markers really laid, while the floor has a fixed 5,000. If a change to
    // the route or the cities moves that number, Markers has to follow, or the ratio compares
    // unequal work.
    Compare(
        "a step of " + std::to_string(sea->DottedLine->ChildCount()) + " markers", "as many cubic curves and poses",
        [&] { loop.Step(0.1f); },
        [&] {
            for (std::size_t i = 0; i < nodes.size(); ++i) {
                const glm::vec3 place = route->GetRealPoint(float(i) / Markers);
                nodes[i]->SetLocalPosition(place);
                nodes[i]->SetLocalRotation(engine::FromAxis(place.x, {0, 0, 1}));
            }
        });
});

/// A ball with hills, of 100 by 100 vertices.
engine::MeshData Hills() {
    engine::MeshData mesh;
    constexpr std::uint32_t Side = 100;
    for (std::uint32_t y = 0; y < Side; ++y)
        for (std::uint32_t x = 0; x < Side; ++x) {
            // Rows run from pole to pole: y = 0 gives -90 degrees and y = 99 gives 90. Columns go
            // round in steps of 3.6 degrees and stop at 356.4, as the next would be the first
            // again. The radius stays within 0.95 and 1.05.
            const glm::quat turn = engine::FromEuler({float(y) * 180 / (Side - 1) - 90, float(x) * 360 / Side, 0});
            mesh.positions.push_back(turn *
                                     glm::vec3(0, 0, 1 + 0.05f * std::sin(float(x)) * std::cos(float(y) * 0.7f)));
            // The last row has vertices but no row beyond it to join, so 99 rows of 100 squares
            // give 59,400 indices.
            if (y + 1 == Side) continue;
            // The remainder closes the ring: at x = 99, b is the first vertex of the same row.
            const std::uint32_t a = y * Side + x, b = y * Side + (x + 1) % Side;
            for (const std::uint32_t corner : {a, a + Side, b + Side, a, b + Side, b}) mesh.indices.push_back(corner);
        }
    mesh.ComputeNormals();
    // Filled with default values, so that the floor has these buffers to move as well.
    mesh.uvs.resize(mesh.positions.size());
    mesh.weights.resize(mesh.positions.size());
    return mesh;
}

// The costs must be computed before the record is taken, since the order of collapse follows from
// them.
stCollapseEx OrderOf(const engine::MeshData& mesh) {
    Trianglefier order(mesh);
    order.ComputeCosts();
    stCollapseEx record;
    order.GetCollapsesInfoEx(record);
    return record;
}

const Roads reducing("world-reduced-mesh", [] {
    const engine::MeshData mesh = Hills();
    const stCollapseEx record = OrderOf(mesh);
    const std::size_t count = mesh.positions.size();
    std::vector<unsigned> places(count);
    // A shuffle without duplicates, because 7919 and 10,000 have no common factor: vertex 1 goes
    // to 7919 and vertex 2 to 5838. Every place stays below count, as the remapping needs.
    for (std::size_t i = 0; i < count; ++i) places[i] = static_cast<unsigned>(i * 7919 % count);
    Compare(
        "a mesh of 10,000 vertices, reduced to half", "remapping its buffers with meshoptimizer",
        [&] { benchmark::DoNotOptimize(ConsolidateMesh(mesh, record, int(count / 2))); },
        [&] {
            engine::MeshData to;
            const auto take = [&]<class T>(const std::vector<T>& from, std::vector<T>& into) {
                // Sized first, because meshoptimizer writes through the bare pointer and does not
                // grow the vector.
                into.resize(count);
                meshopt_remapVertexBuffer(into.data(), from.data(), count, sizeof(T), places.data());
            };
            take(mesh.positions, to.positions);
            take(mesh.normals, to.normals);
            take(mesh.uvs, to.uvs);
            take(mesh.weights, to.weights);
            to.indices.resize(mesh.indices.size());
            meshopt_remapIndexBuffer(to.indices.data(), mesh.indices.data(), mesh.indices.size(), places.data());
            benchmark::DoNotOptimize(to);
        });
});

const Roads collapsing("world-collapse-order", [] {
    const engine::MeshData mesh = Hills();
    // As long as the full index list, which meshopt_simplify asks of its target whatever the
    // wanted size.
    std::vector<unsigned> reduced(mesh.indices.size());
    Compare(
        "the order in which 10,000 vertices leave", "nine levels of that mesh by meshoptimizer",
        [&] { benchmark::DoNotOptimize(OrderOf(mesh)); },
        [&] {
            // Each level starts from the full mesh. Dividing by 30 and multiplying by 3 keeps the
            // target a multiple of three: 59,400 indices give 53,460 at nine tenths and 5,940 at
            // one. The huge error limit leaves the index count as the aim.
            for (std::size_t tenths = 9; tenths > 0; --tenths)
                meshopt_simplify(reduced.data(), mesh.indices.data(), mesh.indices.size(), &mesh.positions[0].x,
                                 mesh.positions.size(), sizeof(glm::vec3), mesh.indices.size() * tenths / 30 * 3, 1e9f);
        });
});

}  // namespace
