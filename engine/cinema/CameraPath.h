#pragma once

#include <boost/describe/enum.hpp>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

/// A smooth line through some points, which are given in the space of its node.
class CameraPath : public Component {
public:
    /// How a position on it is counted.
    enum class Unit {
        Points,  ///< 1.5 is half-way from the second point to the third
        Metres,  ///< from its beginning, along the line
        Share    ///< 0 to 1 over the whole length
    };
    BOOST_DESCRIBE_NESTED_ENUM(Unit, Points, Metres, Share)

    struct Place {
        glm::vec3 position{0};
        /// Looks along the path.
        glm::quat rotation{1, 0, 0, 0};
    };

    const std::vector<glm::vec3>& Points() const { return mPoints; }
    void SetPoints(std::vector<glm::vec3> points);
    /// Whether the path leads back to its beginning.
    bool IsClosed() const { return mClosed; }
    void SetClosed(bool closed);

    float Length(Unit unit) const;
    /// Any position brought onto the path: held at its ends, or taken round again.
    float InRange(float position, Unit unit) const;
    /// In the world.
    Place At(float position, Unit unit) const;

protected:
    void OnEdited() override { mDistances.clear(); }

private:
    /// The position is in Unit::Points.
    glm::vec3 LocalAt(float position) const;
    float ToPoints(float position, Unit unit) const;
    const std::vector<float>& Distances() const;

    std::vector<glm::vec3> mPoints;
    bool mClosed = false;
    /// From the beginning to some places at equal steps between the points; made when it is first needed.
    mutable std::vector<float> mDistances;

    BOOST_DESCRIBE_CLASS(CameraPath, (Component), (), (), (mPoints, mClosed))
};

}  // namespace engine
