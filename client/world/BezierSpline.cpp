/*
 * Edits a route of joined cubic curves and turns it into the points that the game reads. The
 * editing methods work on points and modes, which must stay in step: one mode for each knot. gen
 * copies points to realPoints, cuts the copy finer by PieceCounts and scales it; Save runs gen and
 * writes the result. Moving a point runs gen by itself, while adding or deleting a curve leaves
 * realPoints as it was until gen is called. The queries read points, except GetRealPoint.
 */
#include "client/world/BezierSpline.h"

#include <cmath>

#include "client/tracks/BezierData.h"
#include "client/tracks/TrackManager.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Limits typed numbers to a route that the game can hold.
constexpr int MostPieces = 1000;

/// Cuts the curve that begins there into pieces of equal share, and gives back where the next one begins.
int InsertPoint(BezierSpline::Points& points, int index, int count) {
    // Each cut takes an equal share off the rest: for 4 pieces at 1/4, then 1/3, then 1/2. A cut
    // adds three points, so the rest begins three further on. A count of 1 or less cuts nothing.
    for (int left = std::min(count, MostPieces); left > 1; --left, index += 3)
        points = BezierSpline::AddCurve(index, std::move(points), 1 / static_cast<float>(left));
    return index + 3;
}

}  // namespace

void BezierSpline::OnCreate() {
    // Points that are already there are kept.
    if (points.empty()) Reset();
}

void BezierSpline::Reset() {
    points = {{0, 0, 0}, {0, 0, 1}, {0, 0, 19}, {0, 0, 20}};
    realPoints.clear();
    modes.assign(2, BezierControlPointMode::Mirrored);
}

// Points and modes.

void BezierSpline::SetLoop(bool isClosed) {
    loop = isClosed;
    if (!loop) return;
    // The last knot takes the mode of the first one. Setting point 0 to its own place then moves
    // the last knot onto it and lets EnforceMode fit the handles across the joint.
    modes.back() = modes.front();
    SetControlPoint(0, points[0]);
}

void BezierSpline::SetControlPoint(int index, glm::vec3 point) {
    const int last = ControlPointCount() - 1;
    if (index % 3 == 0) {
        const glm::vec3 delta = point - At(index);
        // Both ends are one knot here, so the handles on both sides of the joint move along, and
        // both copies of the knot get the new place.
        if (loop && (index == 0 || index == last)) {
            At(1) += delta;
            At(last - 1) += delta;
            At(0) = At(last) = point;
        } else {
            if (index > 0) At(index - 1) += delta;
            if (index < last) At(index + 1) += delta;
        }
    }
    At(index) = point;
    // Needed here too, since EnforceMode returns without a gen for free knots and for the ends of
    // an open route.
    gen();
    EnforceMode(index);
}

void BezierSpline::SetControlPointMode(int index, BezierControlPointMode mode) {
    const std::size_t knot = KnotOf(index);
    modes.at(knot) = mode;
    // The two ends of a closed route must agree, because either of them can be asked for the mode
    // of the joint.
    if (loop && (knot == 0 || knot + 1 == modes.size())) modes.front() = modes.back() = mode;
    EnforceMode(index);
}

void BezierSpline::EnforceMode(int index) {
    // A knot and its two handles share one mode: points 2, 3 and 4 belong to knot 1. The ends of
    // an open route have a single handle, so there is nothing to fit.
    const std::size_t knot = KnotOf(index);
    const BezierControlPointMode mode = modes.at(knot);
    if (mode == BezierControlPointMode::Free || (!loop && (knot == 0 || knot + 1 == modes.size()))) return;
    const int middle = 3 * static_cast<int>(knot), count = ControlPointCount();
    // The ends of a closed route have a neighbour at the other end.
    const int before = middle > 0 ? middle - 1 : count - 2, after = middle + 1 < count ? middle + 1 : 1;
    // The handle that was moved stays and the opposite one follows; if the knot itself was given,
    // the handle before it stays. Mirrored, with a knot at z 10 and the moved handle at 12, the
    // other one goes to 8.
    const int fixed = index <= middle ? before : after, enforced = index <= middle ? after : before;
    glm::vec3 tangent = At(middle) - At(fixed);
    if (mode == BezierControlPointMode::Aligned)
        tangent = engine::Normalized(tangent) * glm::distance(At(middle), At(enforced));
    At(enforced) = At(middle) + tangent;
    gen();
}

void BezierSpline::SetPointNum(const std::string& str) {
    if (const auto number = engine::ParseInt32(str)) num = *number;
}

// Curves.

BezierSpline::Points BezierSpline::AddCurve(int index, Points obj, float t) {
    index = std::max(index, 0);
    // Only a knot with a curve behind it can be split; otherwise the points come back unchanged.
    if (t >= 1 || index % 3 != 0 || index + 1 >= static_cast<int>(obj.size())) return obj;
    const auto start = obj.begin() + index;
    const glm::vec3 p0 = start[0], p1 = start[1], p2 = start[2], p3 = start[3];
    const float s = 1 - t;
    // Splits by de Casteljau's method, which keeps the shape. For z values 0, 1, 19, 20 and t 0.5
    // the result is 0, 0.5, 5.25, 10, 14.75, 19.5, 20.
    const glm::vec3 split[] = {p0 * s + p1 * t, p0 * s * s + 2.0f * p1 * s * t + p2 * t * t,
                               Bezier::GetPoint(p0, p1, p2, p3, t), p1 * s * s + 2.0f * p2 * s * t + p3 * t * t,
                               p2 * s + p3 * t};
    // The two old handles give way to five points, so the route grows by three. The new values
    // were worked out before, as erasing and inserting make start invalid.
    obj.insert(obj.erase(start + 1, start + 3), std::begin(split), std::end(split));
    return obj;
}

void BezierSpline::AddCurve(int index) {
    const std::size_t count = points.size();
    // The count shows whether the split took place; only then does the new knot get a mode. The
    // mode is not enforced here, which would move a handle and change the shape.
    points = AddCurve(index, std::move(points), pushPoint);
    if (points.size() > count)
        modes.insert(modes.begin() + std::max(index, 0) / 3 + 1, BezierControlPointMode::Mirrored);
}

void BezierSpline::DelCurve(int index) {
    engine::LogInfo("Del  " + std::to_string(index));
    // The first and the last knot cannot be taken out, as they have a curve on one side only.
    if (pushPoint >= 1 || index % 3 != 0 || index < 3 || index + 1 >= ControlPointCount()) return;
    const auto q = points.begin() + index - 3;
    // Undoes a split: the share at which the knot lies between its handles is taken as the t of
    // the cut. With 5.25, 10 and 14.75 it is 0.5, and 0.5 and 19.5 lead back to the handles 1 and
    // 19.
    const float share = glm::distance(q[2], q[3]) / glm::distance(q[4], q[2]);
    glm::vec3 first = (q[1] - q[0] * (1 - share)) / share, second = (q[5] - q[6] * share) / (1 - share);
    // Written as a negation so that NaN, from two handles in the same place, is caught as well.
    // The handles of the longer curve are then used.
    if (!(share > 0 && share < 1)) {
        // A handle without length leaves the other one as it is.
        const bool isFirst = glm::distance(q[0], q[3]) > glm::distance(q[3], q[6]);
        first = isFirst ? q[1] : q[4];
        second = isFirst ? q[2] : q[5];
    }
    q[1] = first;
    q[2] = second;
    // Removes the knot and the two points behind it. What remains is the first knot, the two new
    // handles and the last knot.
    points.erase(q + 3, q + 6);
    modes.erase(modes.begin() + index / 3);
    engine::LogInfo("Del  " + std::to_string(index));
}

// Parts that are cut finer.

void BezierSpline::AddPointTime(int index) {
    const auto curves = static_cast<float>(CurveCount());
    if (PointTimes.empty()) {
        PointTimes = {{0, curves, 100}};
        return;
    }
    if (!HasPointTime(index) || index >= CurveCount() || static_cast<int>(PointTimes.size()) >= CurveCount()) return;
    const auto place = PointTimes.begin() + index;
    // The new part fills the gap up to the next part or the end of the route. With 5 curves,
    // behind a part from 0 to 2 it runs from 2 to 5; behind one that reaches 5 it is empty.
    const float end = place + 1 == PointTimes.end() ? curves : place[1].x;
    PointTimes.insert(place + 1, {place->y, end, 100});
}

void BezierSpline::DelPointTime(int index) {
    if (HasPointTime(index)) PointTimes.erase(PointTimes.begin() + index);
}

void BezierSpline::SetPointTime(int nType, const std::string& str, int index) {
    const auto number = engine::ParseInt32(str);
    // x and y must name a place from 0 to CurveCount; the percentage has no such limit.
    if (!number || !HasPointTime(index) || (nType != 3 && (*number < 0 || *number > CurveCount()))) return;
    PointTimes[static_cast<std::size_t>(index)][nType == 3 ? 2 : nType == 1 ? 0 : 1] = static_cast<float>(*number);
}

std::vector<int> BezierSpline::PieceCounts() const {
    std::vector<int> counts;
    if (PointTimes.size() < 2) return counts;
    const auto pieces = static_cast<float>(num);
    for (const glm::vec3& part : PointTimes) {
        const int curves = std::min(static_cast<int>(part.y - part.x), CurveCount());
        // The share of a part is divided among its curves. With num 10, a part from 0 to 2 with 60
        // percent gives 3 pieces to each of its two curves. A part that ends before it starts adds
        // no counts.
        const float share = curves == 1 ? part.z * pieces / 100 : part.z / 100 / static_cast<float>(curves) * pieces;
        counts.insert(counts.end(), static_cast<std::size_t>(std::max(curves, 0)), engine::ToInt32(share));
    }
    return counts;
}

// For the game.

void BezierSpline::gen() {
    // Works on a copy, so the cuts and the scale do not touch the points being edited.
    realPoints = points;
    int index = 0;
    // There is one count for each curve, in order from the first. InsertPoint returns the start of
    // the next uncut curve, so the counts stay in step although the list grows.
    for (const int count : PieceCounts())
        if (index + 1 < static_cast<int>(realPoints.size())) index = InsertPoint(realPoints, index, count);
    float most = 0;
    for (const glm::vec3& point : realPoints) most = std::max(most, std::abs(point.z));
    // A route without any z would otherwise be divided by zero. All three coordinates get the same
    // divisor, which keeps the proportions.
    if (most == 0) most = 1;
    for (glm::vec3& point : realPoints) point /= most;
    const glm::vec3 second = realPoints.at(1);
    engine::LogInfo("le  ==" + engine::ToText(second.x) + ", " + engine::ToText(second.y) + ", " +
                    engine::ToText(second.z));
}

bool BezierSpline::Save() {
    engine::LogInfo("----Save----");
    gen();
    const std::string& name = GetNode().Name();
    // Checked after gen, so that infinite or NaN points do not get into the file.
    if (!std::ranges::all_of(realPoints, engine::IsFinite)) {
        engine::LogError("The route " + name + " has points that are nowhere; it is not saved");
        return false;
    }
    const std::filesystem::path& folder = engine::AppFolders().application;
    engine::LogInfo("aaa ==" + folder.string());
    const auto file = engine::PathBelow(folder / "Res", TrackManager::bezierDataPath + name + ".txt");
    if (file && engine::WriteFile(*file, BezierDataSave{name, realPoints}.Write())) return true;
    engine::LogError("The route " + name + " cannot be written");
    return false;
}

// Queries.

glm::vec3 BezierSpline::getProgressPoint(float t) const {
    const auto [first, local] = PlaceOnChain(points.size(), t);
    const glm::vec3* p = &points.at(first);
    return Bezier::GetPoint(p[0], p[1], p[2], p[3], local);
}

glm::vec3 BezierSpline::GetPoint(float t) const {
    return GetNode().ToWorld(getProgressPoint(t));
}

glm::vec3 BezierSpline::GetVelocity(float t) const {
    const auto [first, local] = PlaceOnChain(points.size(), t);
    const glm::vec3* p = &points.at(first);
    // ToWorld adds the position of the node, which has no place in a velocity, so it is taken off
    // again.
    return GetNode().ToWorld(Bezier::GetFirstDerivative(p[0], p[1], p[2], p[3], local)) - GetNode().Position();
}

glm::vec3 BezierSpline::GetDirection(float t) const {
    return engine::Normalized(GetVelocity(t));
}

glm::vec3 BezierSpline::GetRealPoint(float t) {
    // Makes the points only if there are none yet; after a change without gen the older ones are
    // used.
    if (realPoints.empty()) gen();
    return BezierData(realPoints).GetRealPoint(t);
}

}  // namespace client
