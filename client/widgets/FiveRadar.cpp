/*
 * Draws five values as a pentagon mesh around the node's origin. SetPro and Reset store the
 * values, and FlushMesh then rebuilds the whole mesh, on a child node that it makes at the first
 * call.
 */
#include "client/widgets/FiveRadar.h"

#include "client/core/GameLayer.h"
#include "client/core/Random.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace client {
namespace {

// Directions of length 1, 72 degrees apart.
constexpr std::array<glm::vec2, 5> pos{{{0, 1},
                                        {0.95105654f, 0.309017f},
                                        {0.58778524f, -0.809017f},
                                        {-0.58778524f, -0.809017f},
                                        {-0.95105654f, 0.309017f}}};

}  // namespace

void FiveRadar::SetPro(float p0, float p1, float p2, float p3, float p4) {
    pro = {p0, p1, p2, p3, p4};
    FlushMesh();
}

void FiveRadar::Reset() {
    for (float& value : pro) value = static_cast<float>(MyRandom::Random(30, 100)) / 100;
    FlushMesh();
}

void FiveRadar::FlushMesh() {
    if (!r) {
        const auto chart = engine::NewNode("Radar", GetNode());
        chart->SetLayer(GAMELAYER::Number(GAMELAYER::UI));
        chart->SetLocalPosition({0, 0, -2});
        r = chart->Add<engine::MeshRenderer>();
        r->mesh = std::make_shared<engine::Mesh>();
        r->SetSharedMaterial(m);
    }
    engine::MeshData& data = r->mesh->Edit();
    data.Clear();
    data.positions = {{0, 0, 0}};
    data.uvs = {{0, 0}};
    for (std::uint32_t i = 0; i < pos.size(); ++i) {
        // With the default lengths a value of 0.5 gives 10 + 90 * 0.5 = 55.
        const float length = MinLen + (MaxLen - MinLen) * pro[i];
        data.positions.emplace_back(pos[i] * length, 0);
        data.uvs.emplace_back(static_cast<float>(i) * 0.25f, length / MaxLen);
        // Vertex 0 is the centre, so corner i is vertex i + 1. The remainder closes the ring: for
        // i = 4 the triangle is 0, 5, 1.
        data.indices.insert(data.indices.end(), {0, i + 1, (i + 1) % 5 + 1});
    }
    data.ComputeNormals();
}

}  // namespace client
