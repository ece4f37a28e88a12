/*
 * Shows a translucent box, 15 by 15 units and of adjustable height, at its node while that is
 * selected in the inspector. Mesh and material are made once; each late update then rewrites the
 * bounds and the matrix that the renderer's overrides hand out.
 */
#include "client/tools/checks/Visual.h"

#include "client/inspector/RuntimeHierarchy.h"
#include "engine/math/Space.h"
#include "engine/render/Mesh.h"

namespace client {
namespace {

/// Draws only the sides that face the camera: the others would show through them.
constexpr const char* BoxShader = R"(
@queue 3000
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual Off
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
void main() { outColor = vec4(1.0, 1.0, 1.0, 0.5); }
)";

}  // namespace

void Visual::OnCreate() {
    mBox = engine::Mesh::Cube();
    materials = {std::make_shared<engine::Material>(engine::Shader::Parse(BoxShader, "Visual"))};
}

void Visual::OnLate() {
    constexpr float Side = 15;
    const auto inspector = RuntimeHierarchy::Instance;
    const bool isSelected = inspector && inspector->Selected() == GetNode();
    const glm::vec3 size(Side, DontChangeThis, Side);
    mBounds = isSelected ? engine::Bounds::At(GetNode().Position(), size) : engine::Bounds();
    // The identity rotation keeps the box upright however the node is turned.
    mBoxToWorld = engine::PoseMatrix(GetNode().Position(), glm::quat(1, 0, 0, 0), size);
}

}  // namespace client
