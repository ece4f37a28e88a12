/*
 * Moves the decorations of a ring-shaped list and builds a disc that fills by angle. The pointer,
 * the turning picture and the fillers read the grid's diff in each frame and do nothing without a
 * Grid. CircleMaker needs no grid; it rebuilds its mesh when the amount changes, after an edit, or
 * on a call of UpdateMesh.
 */
#include "client/lists/CircleDecorations.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/lists/GridCell.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "engine/math/Space.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/widget/Widget.h"

namespace client {
namespace {

glm::quat AboutZ(float degrees) {
    return engine::FromAxis(degrees, {0, 0, 1});
}

/// Where a ray from the middle of the square that reaches from -1 to 1 leaves it; 0 degrees is up, then to the left.
glm::vec2 EdgeAt(float degrees) {
    const glm::vec2 ray(-std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees)));
    // Dividing by the larger coordinate puts the point on the border: 45 degrees gives the corner
    // (-1, 1).
    return ray / std::max(std::abs(ray.x), std::abs(ray.y));
}

}  // namespace

void CirclePoint::OnFrame() {
    if (!Grid) return;
    // Small turns are not worth a new place.
    if (PointIndex == TargetPoint && std::abs(PointDiff - Grid->diff) <= 1) return;
    if (PointIndex == TargetPoint) PointDiff = Grid->diff;
    PointIndex = TargetPoint;
    // The node turns by half the entry's angle: diff 120, jiao 30 and entry 3 give (120 - 90) / 2
    // = 15 degrees.
    GetNode().SetLocalRotation(AboutZ((Grid->diff - Grid->jiao * float(PointIndex)) / 2));
}

void CircleRota::OnFrame() {
    if (Grid) GetNode().SetLocalRotation(AboutZ(Grid->diff * Rate));
}

void CircleEmpty::OnFrame() {
    if (!Grid) return;
    const auto fill = [this](const std::vector<engine::Ref<engine::Node>>& fillers, bool isShown, int first, int step) {
        int index = first;
        for (const auto& filler : fillers) {
            // The index moves on even for a missing filler, which leaves a gap. For Begins it runs
            // -1, -2 and so on: with diff 60 and jiao 30, they stand at 90 and 120 degrees.
            const float degrees = Grid->diff - Grid->jiao * float(std::exchange(index, index + step));
            if (!filler) continue;
            if (filler->Active() != isShown) filler->SetActive(isShown);
            if (isShown) Place(*filler, degrees);
        }
    };
    // Only near an end of the list is a part of the ring empty.
    fill(Begins, Grid->diff < 180, -1, -1);
    // With 20 entries and jiao 30, the fillers at the end show once diff is above 480.
    fill(Ends, Grid->diff > Grid->jiao * float(Grid->GetDataCount() - 4), Grid->GetDataCount(), 1);
}

void CircleEmpty::Place(engine::Node& filler, float degrees) const {
    filler.SetLocalPosition({Grid->GetPosByJiaoSin(-degrees), Grid->GetPosByJiaoCos(degrees), 0});
    filler.SetLocalRotation(AboutZ(degrees / 2));
    for (const auto& widget : filler.GetAllBelow<engine::Widget>(engine::Search::All))
        widget->SetDepth(DepthInCell(widget->Depth(), static_cast<int>(degrees / 2 + 90)));
}

CircleMaker::CircleMaker() : mMesh(std::make_shared<engine::Mesh>()) {}

void CircleMaker::OnCreate() {
    // The renderer shares the mesh, so later edits need no new assignment.
    if (const auto renderer = GetNode().Get<engine::MeshRenderer>()) renderer->mesh = mMesh;
}

void CircleMaker::SetFillAmount(float amount) {
    if (amount == mFillAmount) return;
    mFillAmount = amount;
    UpdateMesh();
}

void CircleMaker::UpdateMesh() {
    engine::MeshData& data = mMesh->Edit();
    data.Clear();
    for (int quadrant = 0; quadrant < 4; ++quadrant) {
        // An amount of 0.6 gives the quadrants 1, 1, 0.4 and 0. The parts never grow from one to
        // the next, so the loop can stop at the first empty one.
        const float part = engine::Clamp01(mFillAmount * 4 - float(quadrant)), start = float(quadrant) * 90;
        if (part < 0.001f) break;
        // Past half a quadrant the outline bends at the square's corner. Before that, corner
        // equals end and one triangle has no area.
        const glm::vec2 end = EdgeAt(start + part * 90), corner = part > 0.5f ? EdgeAt(start + 45) : end;
        for (glm::vec2 point : {glm::vec2(0), end, corner, EdgeAt(start)}) {
            if (IsInvert) point.x = -point.x;
            data.positions.emplace_back(point.x * Radius, 0, point.y * Radius);
            data.uvs.push_back(point * 0.5f + 0.5f);
            data.colors.emplace_back(Color);
        }
    }
    data.IndexQuads();
    if (!IsInvert) return;
    // Mirroring x reverses the winding of the triangles; swapping two corners of each makes them
    // face the same side as before.
    for (std::size_t i = 0; i + 2 < data.indices.size(); i += 3) std::swap(data.indices[i + 1], data.indices[i + 2]);
}

}  // namespace client
