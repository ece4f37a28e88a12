/*
 * After the camera on this node has drawn, gathers the box colliders of the active windows into
 * one line mesh and draws it in a single call. OnEnable hooks Draw to the pipeline's end-of-camera
 * signal and OnDisable unhooks it, with `this` as the key for both. Draw empties the mesh,
 * AddWindow appends to it window by window, and the index range is set after that.
 */
#include "client/tools/checks/DrewBoxColliderEditor.h"

#include <array>

#include "client/ui/UIRootLua.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderPipeline.h"

namespace client {
namespace {

/// The corners of a collider in the world, in the order of its outline.
std::array<glm::vec3, 4> getboxcolliderpoints(const engine::BoxCollider& box) {
    // The depth of the box is left out: a size of 4 by 2 gives (2, -1), (-2, -1), (-2, 1) and (2,
    // 1) around the centre.
    const float x = box.size.x / 2, y = box.size.y / 2;
    std::array<glm::vec3, 4> corners{{{x, -y, 0}, {-x, -y, 0}, {-x, y, 0}, {x, y, 0}}};
    for (glm::vec3& corner : corners) corner = box.GetNode().ToWorld(box.center + corner);
    return corners;
}

}  // namespace

void DrewBoxColliderEditor::OnEnable() {
    if (auto* pipeline = engine::RenderPipeline::Find())
        pipeline->onEndCamera.Add(this, [this](engine::Camera& camera) {
            // Without this test the outlines would also be drawn after other cameras.
            if (&camera.GetNode() == &GetNode()) Draw(camera);
        });
}

void DrewBoxColliderEditor::OnDisable() {
    if (auto* pipeline = engine::RenderPipeline::Find()) pipeline->onEndCamera.Remove(this);
}

void DrewBoxColliderEditor::Draw(engine::Camera& camera) {
    if (!UIRootLua::Instance) return;
    if (!mat) mat = std::make_shared<engine::Material>(engine::Shader::BuiltIn("Unlit"));
    mat->SetColor("_Color", {0, 1, 0, 1});
    if (!mLines) mLines = std::make_shared<engine::Mesh>();
    engine::MeshData& lines = mLines->Edit();
    lines.Clear();
    for (const auto& [name, window] : UIRootLua::Instance->Frames())
        if (window.resState != UIRootLua::ResState::Loading && window.UI && window.UI->Active())
            AddWindow(*window.UI, UICamera ? *UICamera : camera);
    // Must follow the loop, since only then is the number of indices known.
    lines.parts = {{0, static_cast<std::uint32_t>(lines.indices.size()), engine::MeshData::Topology::Lines}};

    engine::RenderPipeline& pipeline = engine::RenderPipeline::Current();
    const engine::NestedDrawing nested(pipeline);
    // Both matrices are identity because AddWindow stores positions that are already projected.
    pipeline.Context().SetCamera(glm::mat4(1), glm::mat4(1));
    pipeline.Context().DrawMesh(*mLines, glm::mat4(1), *mat);
}

void DrewBoxColliderEditor::AddWindow(const engine::Node& window, const engine::Camera& camera) {
    // In clip space: before everything that the camera has drawn.
    constexpr float Nearest = -1;
    colliders = window.GetAllBelow<engine::BoxCollider>();
    engine::MeshData& lines = mLines->Edit();
    for (const auto box : colliders) {
        // Indices count from the start of the shared mesh: the second box begins at 4, so its
        // lines are 4-5, 5-6, 6-7 and 7-4.
        const auto first = static_cast<std::uint32_t>(lines.positions.size());
        for (const glm::vec3 corner : getboxcolliderpoints(*box)) {
            const glm::vec2 place = camera.WorldToViewport(corner);
            // Maps 0 to 1 onto -1 to 1, so 0.25 becomes -0.5.
            lines.positions.emplace_back(place * 2.0f - 1.0f, Nearest);
        }
        for (const std::uint32_t corner : {0, 1, 1, 2, 2, 3, 3, 0}) lines.indices.push_back(first + corner);
    }
}

}  // namespace client
