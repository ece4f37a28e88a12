/*
 * Builds a mesh of coloured lines around one node and draws it onto the finished picture of a
 * camera. The first Show that finds a render pipeline makes the mesh and the material and
 * registers Draw with it; later calls just exchange the node. Draw then collects the lines anew
 * for each picture, so that they follow the node, and the destructor takes the registration back,
 * which holds a bare pointer to this object.
 */
#include "client/inspector/SelectionOutline.h"

#include "client/objects/ObjManagerEx.h"
#include "client/render/PlanarReflect.h"
#include "client/render/SpriteEffects.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderPipeline.h"

namespace client {
namespace {

using engine::ByteColor;
using engine::MeshData;
using engine::Node;

const ByteColor White(255, 255, 255);

/// In front of everything.
constexpr const char* LineShader = R"(
@pass Forward
@depth Disabled Off
@vertex
out vec4 color;
void main() { color = inColor; gl_Position = ClipPosition(); }
@fragment
in vec4 color;
void main() { outColor = color; }
)";

/// Joins each point with the next one, and the last with the first.
void AddRound(MeshData& lines, std::span<const glm::vec3> points, ByteColor color) {
    // Several shapes share one mesh, so indices count from the points already there. Three points
    // added behind eight others give the pairs 8-9, 9-10 and 10-8, the last one through the
    // remainder.
    const auto first = static_cast<std::uint32_t>(lines.positions.size()),
               count = static_cast<std::uint32_t>(points.size());
    for (std::uint32_t i = 0; i < count; ++i) {
        lines.positions.push_back(points[i]);
        lines.colors.push_back(color);
        lines.indices.insert(lines.indices.end(), {first + i, first + (i + 1) % count});
    }
}

// A round of two points: the same line there and back.
void AddLine(MeshData& lines, glm::vec3 from, glm::vec3 to) {
    AddRound(lines, std::array{from, to}, White);
}

// Sets 48 points 7.5 degrees apart on a circle around the y axis, then turns them so that this
// axis falls on the given one.
void AddRing(MeshData& lines, glm::vec3 middle, float radius, glm::vec3 axis, ByteColor color) {
    std::array<glm::vec3, 48> points;
    const glm::quat toAxis = engine::FromTo({0, 1, 0}, axis);
    for (std::size_t i = 0; i < points.size(); ++i) {
        const float angle = glm::radians(360.0f * float(i) / float(points.size()));
        points[i] = middle + toAxis * glm::vec3(std::sin(angle), 0, std::cos(angle)) * radius;
    }
    AddRound(lines, points, color);
}

// The size is the full length of the edges, so a corner lies half of it from the middle. Two
// rounds for bottom and top and four uprights make the twelve edges.
void AddBox(MeshData& lines, glm::vec3 middle, glm::vec3 size) {
    const auto corner = [&](float x, float y, float z) { return middle + size * glm::vec3(x, y, z) / 2.0f; };
    for (const float y : {-1, 1})
        AddRound(lines, std::array{corner(1, y, 1), corner(1, y, -1), corner(-1, y, -1), corner(-1, y, 1)}, White);
    for (const float x : {-1, 1})
        for (const float z : {-1, 1}) AddLine(lines, corner(x, -1, z), corner(x, 1, z));
}

/// The middle and the normal of a reflection, and the room that it shows.
void AddMirror(MeshData& lines, Node& node) {
    const auto surface = node.Get<PlanarReflect>();
    if (!surface) return;
    const PlanarReflectionSettings& settings = surface->m_settings;
    const glm::vec3 middle = node.Position() + settings.m_Center;
    // One unit long, and turned with the node, whereas the middle is only moved with it.
    AddLine(lines, middle, middle + node.Rotation() * engine::Normalized(settings.m_Normal));
    for (const glm::vec3 axis : {glm::vec3(1, 0, 0), glm::vec3(0, 1, 0), glm::vec3(0, 0, 1)})
        AddRing(lines, middle, 0.1f, axis, White);
    AddBox(lines, node.Position() + settings.m_Offset, settings.m_Size);
}

void AddPlane(MeshData& lines, Node& node) {
    if (!node.Get<PlaneEffect>()) return;
    std::array<glm::vec3, 4> corners{
        {{0.5f, 0.2f, 0.5f}, {0.5f, 0.2f, -0.5f}, {-0.5f, 0.2f, -0.5f}, {-0.5f, 0.2f, 0.5f}}};
    // The square is given in the node's own space, so it takes on its place, turn and scale.
    for (glm::vec3& corner : corners) corner = node.ToWorld(corner);
    AddRound(lines, corners, White);
}

/// Where it looks, and a ring for each metre around it.
void AddCharacter(MeshData& lines, Node& node) {
    if (!ObjManagerEx::Instance().GetObj(node)) return;
    static const ByteColor Colors[] = {{255, 64, 64}, {255, 160, 0}, {255, 255, 0}, {64, 255, 64}, {64, 160, 255}};
    float radius = 0;
    // The radius grows before it is used, so the five colours give rings of 1 to 5, and the line
    // that follows reaches the outermost one.
    for (const ByteColor color : Colors) AddRing(lines, node.Position(), ++radius, {0, 1, 0}, color);
    AddLine(lines, node.Position(), node.Position() + node.Forward() * radius);
}

}  // namespace

SelectionOutline::~SelectionOutline() {
    // Find instead of Current, because the pipeline may already be gone.
    if (auto* pipeline = engine::RenderPipeline::Find()) pipeline->onPicture.Remove(this);
}

void SelectionOutline::Show(engine::Ref<Node> node) {
    mNode = node;
    auto* pipeline = engine::RenderPipeline::Find();
    // Without a pipeline mLines stays empty, so the next call tries again. With mLines made, a
    // second registration is avoided.
    if (mLines || !pipeline) return;
    mLines = std::make_shared<engine::Mesh>();
    mMaterial = std::make_shared<engine::Material>(engine::Shader::Parse(LineShader, "SelectionOutline"));
    pipeline->onPicture.Add(this, [this](engine::Camera& camera, const auto& picture) { Draw(camera, picture); });
}

void SelectionOutline::Draw(const engine::Camera& camera, const std::shared_ptr<engine::Texture>& picture) {
    // The shift binds more strongly than the "and": for layer 5, bit 5 of the mask is moved to the
    // lowest place and tested. Cameras that leave out the node's layer get no lines.
    if (!mNode || !(camera.cullingMask >> mNode->Layer() & 1)) return;
    MeshData& lines = mLines->Edit();
    lines.Clear();
    for (const auto add : {AddMirror, AddPlane, AddCharacter}) add(lines, *mNode);
    if (lines.indices.empty()) return;
    lines.parts = {{0, static_cast<std::uint32_t>(lines.indices.size()), MeshData::Topology::Lines}};

    engine::RenderPipeline& pipeline = engine::RenderPipeline::Current();
    const engine::NestedDrawing nested(pipeline);
    pipeline.Context().SetTarget(picture);
    pipeline.Context().SetCamera(camera.WorldToCamera(), camera.Projection());
    // The points are in world space already, hence the identity matrix.
    pipeline.Context().DrawMesh(*mLines, glm::mat4(1), *mMaterial);
}

}  // namespace client
