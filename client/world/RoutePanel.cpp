/*
 * Edits one route at a time on a globe. Load turns a file into the control points of the shared
 * spline, the pointer drags them, and the ImGui widgets change knots, modes and pieces. Changes to
 * the curve end in Fly, which resets the counters that OnFrame reads to send out the tool's cubes
 * again. The chosen point, mPoint, ties dragging, drawing and the knot widgets together. Points
 * are kept relative to the spline's node, and OnScreen takes them to pixels.
 */
#include "client/world/RoutePanel.h"

#include <imgui.h>

#include <cmath>

#include "client/core/GameLayer.h"
#include "client/tracks/BezierData.h"
#include "client/world/BezierSpline.h"
#include "client/world/TrackTools.h"
#include "engine/asset/Content.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/physics/Casts.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

// TouchWidth is a radius in pixels: a press exactly 16 away already misses. SurfaceRay limits how
// far a drag looks for the surface.
constexpr float TouchWidth = 16, SurfaceRay = 1000;
constexpr int Cubes = 4;
constexpr ImU32 CurveColor = IM_COL32(255, 236, 170, 255), HandleColor = IM_COL32(140, 210, 255, 255),
                ChosenColor = IM_COL32(255, 120, 90, 255);

engine::Ref<engine::Camera> Eye() {
    return engine::Camera::All().First();
}

/// The GUI counts from the top.
ImVec2 ToGui(glm::vec2 place) {
    // Camera and pointer count y from the bottom: at a height of 600, y = 100 becomes 500.
    return {place.x, ImGui::GetIO().DisplaySize.y - place.y};
}

}  // namespace

void RoutePanel::OnStart() {
    if (!routes.empty()) Load(routes[0]);
}

// Replaces what the spline holds by the route of that name. The points go in after Reset, so that
// it cannot undo them, and Fly comes last because it measures the new points.
void RoutePanel::Load(const std::string& name) {
    const auto file = engine::AppFolders().application / "Res" / TrackManager::bezierDataPath / (name + ".txt");
    const auto text = engine::ReadFile(file);
    // Without a text the list stays empty, and the size check below turns that into a new route.
    const auto stored = text ? BezierDataSave::Read(*text, file.string()).realPoints : BezierSpline::Points();
    // Not before the file is known to be sound: the last route would be saved as this one.
    spline->GetNode().SetName(name);
    // Settings of the last route would bend this one, or cut it again.
    spline->SetLoop(false);
    spline->PointTimes.clear();
    spline->Reset();
    // A split at the beginning of a curve would spoil it unseen.
    spline->pushPoint = 0.5f;
    // Joined cubic curves share their ends, so n curves have 3n + 1 points: 4, 7, 10. A list of 6
    // fails, as 6 % 3 is 0.
    if (stored.size() < 4 || stored.size() % 3 != 1) {
        engine::LogWarning(file.string() + " holds no route yet");
        spline->points = NewRoute();
    } else {
        // The first point alone sets the scale, which keeps the shape of the route: with a radius
        // of 2 and a first point 4 away from the middle, each point is halved. A first point at
        // the middle has no length to divide by, so the factor is then the radius itself.
        const float length = glm::length(stored[0]);
        spline->points = stored;
        for (glm::vec3& point : spline->points) point *= length > 0 ? radius / length : radius;
        // One mode for each knot: 7 points give 7 / 3 + 1 = 3.
        spline->modes.assign(stored.size() / 3 + 1, BezierControlPointMode::Free);
    }
    // The old index could lie beyond the end of a shorter route.
    mPoint = 0;
    spline->gen();
    Fly();
}

// Builds one cubic curve as an arc of 18 degrees about the y axis, centred on the direction of the
// camera, or on -z when there is none.
std::vector<glm::vec3> RoutePanel::NewRoute() const {
    const auto eye = Eye();
    const engine::Node& globe = tool->GetNode();
    const glm::vec3 towards = eye ? eye->GetNode().Position() - globe.Position() : glm::vec3(0, 0, -1);
    std::vector<glm::vec3> points;
    // Four points are the least that Load accepts.
    for (const float degrees : {-9.0f, -3.0f, 3.0f, 9.0f})
        points.push_back(engine::FromAxis(degrees, {0, 1, 0}) * engine::Normalized(towards) * radius);
    return points;
}

// Must follow each change of the points, since the distance of the target is measured from them
// here.
void RoutePanel::Fly() {
    tool->tSpline = spline;
    // As far away as the points are scaled: then the cubes are on the curve.
    float most = 0;
    // The sign of z doesn't matter: for -0.9 and 0.4 the distance is 0.9.
    for (const glm::vec3& point : spline->points) most = std::max(most, std::abs(point.z));
    tool->target->SetPosition(tool->GetNode().Position() + glm::vec3(0, 0, most));
    // Flights on the old curve would otherwise go on beside the new ones. The tool's OnCreate has
    // made a manager if there was none.
    TrackManager::Instance->Clear();
    mCubes = 0;
    // Makes the first cube due at once: at a speed of 0.5 this is 2 seconds, and 2 * 0.5 * 4 = 4
    // passes the test for more than 1 in OnFrame.
    mSinceCube = 1 / tool->speed;
}

// Dragging.

std::optional<glm::vec2> RoutePanel::OnScreen(glm::vec3 point) const {
    const glm::vec3 place = spline->GetNode().ToWorld(point), middle = tool->GetNode().Position();
    const auto eye = Eye();
    // A plane through the middle of the globe parts the near half from the far one: the product is
    // negative when the point and the camera lie on opposite sides of it.
    if (!eye || glm::dot(place - middle, eye->GetNode().Position() - middle) < 0) return std::nullopt;
    return glm::vec2(eye->WorldToScreen(place));
}

// The limit shrinks with each closer point, so the nearest one wins. Of points equally near the
// lowest index stays, as with a knot and a handle that lie on each other.
int RoutePanel::PointAt(glm::vec2 place) const {
    int nearest = -1;
    float least = TouchWidth;
    for (int i = 0; i < spline->ControlPointCount(); ++i) {
        const auto point = OnScreen(spline->GetControlPoint(i));
        if (!point || glm::distance(*point, place) >= least) continue;
        nearest = i;
        least = glm::distance(*point, place);
    }
    return nearest;
}

// Dragging comes first, so that a Fly at its end resets the counters before this frame counts.
void RoutePanel::OnFrame() {
    Drag();
    mSinceCube += engine::Time().delta;
    // One way takes 1 / speed seconds, and the cubes share it evenly: at a speed of 0.5 the next
    // one follows after half a second. Four are enough, since each run loops until the manager is
    // cleared.
    if (mCubes < Cubes && mSinceCube * tool->speed * Cubes > 1) {
        ++mCubes;
        mSinceCube = 0;
        tool->Run();
    }
}

// A press picks a point, holding moves it, and letting go restarts the cubes once rather than in
// each frame of the drag.
void RoutePanel::Drag() {
    const engine::Pointer& pointer = engine::Input::Current().GetPointer();
    if (pointer.pressed) {
        const int point = PointAt(pointer.position);
        mIsDragging = point >= 0;
        // A press beside all points keeps the old choice, so the panel goes on showing its knot.
        if (mIsDragging) mPoint = point;
    }
    if (mIsDragging && pointer.held) {
        // A drag begins on a point that OnScreen could place, and that takes a camera.
        const engine::Ray ray = Eye()->ScreenToRay(pointer.position);
        // Where the ray meets nothing, the point waits at its last place and the drag goes on.
        if (const auto hit = engine::Cast(ray, SurfaceRay, GAMELAYER::Mask(GAMELAYER::Default)))
            spline->SetControlPoint(mPoint, spline->GetNode().ToLocal(hit->point));
    }
    // The exchange ends the drag in the same step, and a release without a drag restarts nothing.
    if (pointer.released && std::exchange(mIsDragging, false)) Fly();
}

// The panel.

void RoutePanel::DrawRoute() const {
    // The background list lies behind the windows, so the panel covers the route.
    ImDrawList& picture = *ImGui::GetBackgroundDrawList();
    const auto line = [&](glm::vec3 a, glm::vec3 b, ImU32 color, float width) {
        const auto from = OnScreen(a), to = OnScreen(b);
        // A piece with one end on the far side is left out whole.
        if (from && to) picture.AddLine(ToGui(*from), ToGui(*to), color, width);
    };
    // Progress runs from 0 to 1 over the whole route, so the steps grow with the curves: two
    // curves give 48 lines, each 1/48 long in progress.
    const int steps = 24 * spline->CurveCount();
    for (int i = 0; i < steps; ++i)
        line(spline->getProgressPoint(float(i) / float(steps)), spline->getProgressPoint(float(i + 1) / float(steps)),
             CurveColor, 3);
    for (int i = 0; i < spline->ControlPointCount(); ++i) {
        // The order is knot, handle, handle, knot: point 1 hangs on knot 0, and point 2 on knot 3.
        const bool isKnot = i % 3 == 0;
        if (!isKnot)
            line(spline->GetControlPoint(i), spline->GetControlPoint(i % 3 == 1 ? i - 1 : i + 1), HandleColor, 1);
        if (const auto place = OnScreen(spline->GetControlPoint(i)))
            picture.AddCircleFilled(ToGui(*place), isKnot ? 8 : 6,
                                    i == mPoint ? ChosenColor
                                    : isKnot    ? CurveColor
                                                : HandleColor);
    }
}

void RoutePanel::OnGui() {
    DrawRoute();
    // The pivot {0, 1} puts the lower left corner of the window there. The author may move it
    // afterwards.
    ImGui::SetNextWindowPos({10, ImGui::GetIO().DisplaySize.y - 10}, ImGuiCond_FirstUseEver, {0, 1});
    if (ImGui::Begin("Route", nullptr, ImGuiWindowFlags_AlwaysAutoResize)) {
        // A click on the route already shown reads its file again and drops what wasn't saved.
        for (const std::string& route : routes)
            if (ImGui::RadioButton(engine::Gui::Current().Text(route), route == spline->GetNode().Name())) Load(route);
        ImGui::Separator();
        ShowPoint();
        ImGui::Separator();
        ShowPieces();
        if (engine::Content::Current().LooseFolder().empty())
            ImGui::TextUnformatted("Start with --loose to read and save routes");
        else if (ImGui::Button("Save"))
            spline->Save();
    }
    // ImGui wants End even when Begin returned false.
    ImGui::End();
}

void RoutePanel::ShowPoint() {
    // Takes a handle to its own knot: points 2, 3 and 4 all give 3, and point 5 gives 6.
    const int knot = (mPoint + 1) / 3 * 3;
    ImGui::Text("Knot %d of %d", knot / 3 + 1, spline->CurveCount() + 1);
    // The buttons come from the registered enumerators, so a mode registered there gets its button
    // without a change here.
    const auto& modes = engine::Types::All().Find(typeid(BezierControlPointMode))->enumerators;
    for (const engine::Enumerator& row : modes) {
        const auto mode = static_cast<BezierControlPointMode>(row.value);
        if (ImGui::RadioButton(row.name.c_str(), spline->GetControlPointMode(knot) == mode)) {
            spline->SetControlPointMode(knot, mode);
            Fly();
        }
        // The last button leaves the line open for the slider below.
        if (&row != &modes.back()) ImGui::SameLine();
    }
    ImGui::SliderFloat("Split at", &spline->pushPoint, 0, 0.99f);
    if (ImGui::Button("Split behind")) {
        spline->AddCurve(knot);
        Fly();
    }
    ImGui::SameLine();
    if (ImGui::Button("Merge here")) {
        spline->DelCurve(knot);
        // The chosen point may be gone: if 7 points become 4, point 6 becomes 3.
        mPoint = std::min(mPoint, spline->ControlPointCount() - 1);
        Fly();
    }
    if (bool isClosed = spline->Loop(); ImGui::Checkbox("Closed", &isClosed)) {
        spline->SetLoop(isClosed);
        Fly();
    }
}

void RoutePanel::ShowPieces() {
    ImGui::InputInt("Pieces", &spline->num);
    // The size is read anew in each round, because a button inside the loop may shorten the list.
    for (int i = 0; i < static_cast<int>(spline->PointTimes.size()); ++i) {
        // The rows have the same labels, and ImGui tells widgets apart by label and pushed id.
        ImGui::PushID(i);
        const glm::vec3 part = spline->PointTimes[std::size_t(i)];
        int values[] = {int(part.x), int(part.y), int(part.z)};
        // One edited field writes all three again, with types 1 to 3 for x, y and z. Fractions are
        // cut off: 49.9 shows as 49.
        if (ImGui::InputInt3("from, to, percent", values))
            for (int type = 1; type <= 3; ++type) spline->SetPointTime(type, std::to_string(values[type - 1]), i);
        ImGui::SameLine();
        if (ImGui::Button("-")) spline->DelPointTime(i);
        ImGui::PopID();
    }
    // Passes the index of the last piece, or -1 while there is none.
    if (ImGui::Button("Cut a part finer")) spline->AddPointTime(static_cast<int>(spline->PointTimes.size()) - 1);
}

}  // namespace client
