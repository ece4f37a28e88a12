#include "client/tools/checks/Visual.h"

#include "client/inspector/RuntimeHierarchy.h"
#include "engine/math/Space.h"
#include "engine/render/Mesh.h"

namespace client {

void Visual::OnCreate() {
    mBox = engine::Mesh::Cube();
    materials = {std::make_shared<engine::Material>(engine::Shader::BuiltIn("Blended"))};
    materials[0]->SetColor("_Color", {1, 1, 1, 0.5f});
}

void Visual::OnLate() {
    constexpr float Side = 15;
    const auto inspector = RuntimeHierarchy::Instance;
    const bool isSelected = inspector && inspector->Selected() == GetNode();
    const glm::vec3 size(Side, DontChangeThis, Side);
    mBounds = isSelected ? engine::Bounds::At(GetNode().Position(), size) : engine::Bounds();
    mBoxToWorld = engine::PoseMatrix(GetNode().Position(), glm::quat(1, 0, 0, 0), size);
}

}  // namespace client
