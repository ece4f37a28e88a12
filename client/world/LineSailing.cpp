/*
 * Scales a stored route so that it spans the distance between two cities. The constructor measures
 * the route and then lets Between work out the ratio, which At and PointNum apply to points and
 * length. A ratio of 0 marks a line that leads nowhere.
 */
#include "client/world/LineSailing.h"

#include <cmath>

#include "client/tracks/BezierData.h"
#include "client/tracks/TrackManager.h"
#include "engine/base/Log.h"

namespace client {
namespace {

constexpr double MarkerDistance = 0.02;
/// A longer line has them further apart.
constexpr double MostMarkers = 5000;
constexpr int SEG_COUNT = 60;

/// Routes are measured as a map shows them.
float DistanceOnMap(glm::vec3 a, glm::vec3 b) {
    return glm::distance(glm::vec2(a), glm::vec2(b));
}

std::shared_ptr<const BezierData> Load(const std::string& name) {
    const std::string path = TrackManager::bezierDataPath + name + ".txt";
    return BezierData::Load(path, [&](const engine::Asset* asset) {
        engine::LogError(asset ? name : "LineSailing resObj is null ; bundle:" + path);
    });
}

double LengthOnMap(const BezierData& route) {
    double length = 0;
    const auto at = [&](int sample) { return route.GetRealPoint(static_cast<float>(sample) / SEG_COUNT); };
    for (int i = 1; i < SEG_COUNT; ++i) length += DistanceOnMap(at(i), at(i - 1));
    return length;
}

}  // namespace

LineSailing::LineSailing(const std::string& name, glm::vec3 stratPoint, glm::vec3 endPoint)
    : LineSailing(name, Load(name), stratPoint, endPoint) {}

LineSailing::LineSailing(const std::string& name, std::shared_ptr<const BezierData> route, glm::vec3 stratPoint,
                         glm::vec3 endPoint)
    : mBData(std::move(route)) {
    if (!mBData) return;
    mLength = LengthOnMap(*mBData);
    *this = Between(stratPoint, endPoint);
    if (!*this) engine::LogError("The route " + name + " cannot lie between its cities");
}

LineSailing LineSailing::Between(glm::vec3 stratPoint, glm::vec3 endPoint) const {
    LineSailing line = *this;
    if (!mBData) return line;
    const float ratio =
        DistanceOnMap(stratPoint, endPoint) / DistanceOnMap(mBData->GetRealPoint(0), mBData->GetRealPoint(1));
    // A route whose two ends coincide on the map divides by zero; the ratio becomes 0 and the line
    // tests false.
    line.mRatio = std::isfinite(ratio) ? ratio : 0;
    return line;
}

int LineSailing::PointNum() const {
    // At ratio 2 a length of 100 would need 10000 markers and gets 5000.
    return static_cast<int>(std::min(mRatio * mLength / MarkerDistance, MostMarkers));
}

glm::vec3 LineSailing::At(float progress) const {
    // Needs a route, so test the line first: a ratio above 0 implies one.
    return mBData->GetRealPoint(progress) * mRatio;
}

}  // namespace client
