#pragma once

#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// How the two handles of a knot hang together when one of them is moved.
enum class BezierControlPointMode {
    Free,
    Aligned,  ///< the other one points the opposite way, and keeps its length
    Mirrored
};
BOOST_DESCRIBE_ENUM(BezierControlPointMode, Free, Aligned, Mirrored)

/// A route in the making. Its points are a knot, two handles, a knot, two handles and so on; the game gets them scaled
/// so that the greatest z is 1.
class BezierSpline : public engine::Component {
public:
    using Points = std::vector<glm::vec3>;

    /// 3n + 1, in the space of the node.
    Points points;
    /// One mode for each knot.
    std::vector<BezierControlPointMode> modes;
    /// Parts of the route that are cut finer, from one curve up to another one (x to y); z is their share in percent of
    /// `num` pieces. A single one cuts nothing.
    Points PointTimes;
    int num = 10;
    /// Where a curve is split by hand.
    float pushPoint = 0;
    /// The points for the game, as they were made last.
    Points realPoints;

    bool Loop() const { return loop; }
    /// The ends of a closed route are one knot.
    void SetLoop(bool isClosed);

    int ControlPointCount() const { return static_cast<int>(points.size()); }
    int CurveCount() const { return (ControlPointCount() - 1) / 3; }
    glm::vec3 GetControlPoint(int index) const { return points.at(static_cast<std::size_t>(index)); }
    /// A knot takes its handles along.
    void SetControlPoint(int index, glm::vec3 point);
    BezierControlPointMode GetControlPointMode(int index) const { return modes.at(KnotOf(index)); }
    void SetControlPointMode(int index, BezierControlPointMode mode);
    void SetPushPoint(float value) { pushPoint = value; }
    void SetPointNum(const std::string& str);

    /// Splits the curve that begins there at `pushPoint`; the route keeps its shape.
    void AddCurve(int index);
    static Points AddCurve(int index, Points obj, float t);
    /// Takes a knot out of the middle, which makes two curves one.
    void DelCurve(int index);

    /// Adds a part behind another one. The first part is the whole route.
    void AddPointTime(int index);
    void DelPointTime(int index);
    /// `nType` 1 sets x, 3 sets z and any other y. Text that is no whole number changes nothing.
    void SetPointTime(int nType, const std::string& str, int index);

    /// Makes the points for the game anew.
    void gen();
    /// Writes them into the file that the game reads as the route with the name of this node. False, after an error
    /// line, when there is nothing sound to write.
    bool Save();
    /// Back to a single straight curve.
    void Reset();

    // `t` runs from 0 to 1 over the route. The results are in the world, but for getProgressPoint, which stays in the
    // space of the node.

    glm::vec3 GetPoint(float t) const;
    glm::vec3 GetVelocity(float t) const;
    glm::vec3 GetDirection(float t) const;
    glm::vec3 getProgressPoint(float t) const;
    /// A point of the route as the game has it, scaled.
    glm::vec3 GetRealPoint(float t);

protected:
    void OnCreate() override;

private:
    static std::size_t KnotOf(int index) { return static_cast<std::size_t>((index + 1) / 3); }
    bool HasPointTime(int index) const { return index >= 0 && index < static_cast<int>(PointTimes.size()); }
    glm::vec3& At(int index) { return points.at(static_cast<std::size_t>(index)); }
    void EnforceMode(int index);
    std::vector<int> PieceCounts() const;

    bool loop = false;

    BOOST_DESCRIBE_CLASS(BezierSpline, (Component),
                         (points, modes, PointTimes, num, pushPoint, realPoints, gen, Save, Reset), (), (loop))
};

}  // namespace client
