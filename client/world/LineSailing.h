#pragma once

#include <memory>
#include <string>

#include "engine/math/Types.h"

namespace client {

class BezierData;

/// A stored route laid between two cities of the globe.
class LineSailing {
public:
    /// Without a route, or between cities where it cannot lie, it leads nowhere; one log line says so.
    LineSailing(const std::string& name, std::shared_ptr<const BezierData> route, glm::vec3 stratPoint,
                glm::vec3 endPoint);
    /// Loads the route by its name.
    LineSailing(const std::string& name, glm::vec3 stratPoint, glm::vec3 endPoint);
    /// The same route between two other cities.
    LineSailing Between(glm::vec3 stratPoint, glm::vec3 endPoint) const;

    /// False when it leads nowhere.
    explicit operator bool() const { return mRatio > 0; }
    /// The place at a progress from 0 to 1, in the space of the globe.
    glm::vec3 At(float progress) const;
    /// How many markers show it.
    int PointNum() const;

private:
    std::shared_ptr<const BezierData> mBData;
    /// The length of the route as it is stored.
    double mLength = 0;
    float mRatio = 0;
};

}  // namespace client
