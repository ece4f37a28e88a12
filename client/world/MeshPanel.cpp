/*
 * Shows a small window that reduces a model by a slider and reports the result. OnStart sets up
 * the copies once, each with its own percentage. After that OnGui drives everything: the slider
 * calls Reduce, which changes the model, takes the time and refreshes the edges, while the
 * checkbox only calls ShowEdges.
 */
#include "client/world/MeshPanel.h"

#include <imgui.h>

#include "client/world/TriangleFixEx.h"
#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// The sides of all triangles, a little above them.
engine::MeshData EdgesOf(const engine::MeshData& mesh) {
    constexpr float Above = 0.004f;
    engine::MeshData edges{.positions = mesh.positions, .weights = mesh.weights, .bindMatrices = mesh.bindMatrices};
    // Needs a normal for each position.
    for (std::size_t i = 0; i < edges.positions.size(); ++i) edges.positions[i] += mesh.normals[i] * Above;
    // Each triangle gives three lines, so a side that two triangles share is drawn twice.
    for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
        for (const std::size_t corner : {0, 1, 1, 2, 2, 0}) edges.indices.push_back(mesh.indices[i + corner]);
    edges.parts = {{0, static_cast<std::uint32_t>(edges.indices.size()), engine::MeshData::Topology::Lines}};
    return edges;
}

}  // namespace

void MeshPanel::OnStart() {
    // Stops at the shorter of the two lists.
    for (std::size_t i = 0; i < others.size() && i < percentages.size(); ++i) {
        others[i]->setOgriMesh();
        others[i]->ChangePersent(percentages[i]);
    }
    model->setOgriMesh();
}

void MeshPanel::OnGui() {
    ImGui::SetNextWindowPos({10, ImGui::GetIO().DisplaySize.y - 10}, ImGuiCond_FirstUseEver, {0, 1});
    if (ImGui::Begin("Mesh", nullptr, ImGuiWindowFlags_AlwaysAutoResize)) {
        if (ImGui::SliderInt("Percent", &mPercentage, 1, 100)) Reduce();
        if (ImGui::Checkbox("Edges", &mHasEdges)) ShowEdges();
        const engine::MeshData &shown = model->ShownMesh()->Data(), &whole = model->mesh->Data();
        ImGui::Text("%zu of %zu vertices (%zu %%)", shown.positions.size(), whole.positions.size(),
                    shown.positions.size() * 100 / whole.positions.size());
        ImGui::Text("%zu of %zu triangles", shown.indices.size() / 3, whole.indices.size() / 3);
        ImGui::Text("%.2f ms for the last change", mMilliseconds);
    }
    // ImGui wants End after each Begin, even when Begin returns false.
    ImGui::End();
}

void MeshPanel::Reduce() {
    const double start = engine::Time().Real();
    model->ChangePersent(mPercentage);
    // Taken before the edges are built, so their cost is not counted.
    mMilliseconds = static_cast<float>(engine::Time().Real() - start) * 1000;
    ShowEdges();
}

void MeshPanel::ShowEdges() {
    const auto renderer = model->GetNode().Get<engine::SkinnedMeshRenderer>();
    if (!mEdges) {
        mEdges = engine::NewNode("Edges", model->GetNode())->Add<engine::SkinnedMeshRenderer>();
        // With the same bones the edges follow the movement of the model.
        mEdges->bones = renderer->bones;
        mEdges->SetSharedMaterial(edgeMaterial);
    }
    mEdges->GetNode().SetActive(mHasEdges);
    // Hidden edges are not rebuilt; switching them on builds them from the mesh shown then.
    if (mHasEdges) mEdges->mesh = std::make_shared<engine::Mesh>(EdgesOf(model->ShownMesh()->Data()));
}

}  // namespace client
