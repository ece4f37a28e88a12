#include "client/world/LineSailing.h"

#include <cmath>

#include "client/resources/LoadTicket.h"
#include "client/tracks/BezierData.h"
#include "client/tracks/TrackManager.h"
#include "engine/asset/AssetKinds.h"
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
    std::shared_ptr<const BezierData> route;
    LoadTicket::Now(path, [&](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) return engine::LogError("LineSailing resObj is null ; bundle:" + path);
        const auto text = std::dynamic_pointer_cast<engine::TextAsset>(asset);
        if (!text) return engine::LogError(name);
        route = BezierData::Read(text->Text(), path);
    });
    return route;
}

}  // namespace

LineSailing::LineSailing(const std::string& name, glm::vec3 stratPoint, glm::vec3 endPoint)
    : LineSailing(name, Load(name), stratPoint, endPoint) {}

LineSailing::LineSailing(const std::string& name, std::shared_ptr<const BezierData> route, glm::vec3 stratPoint,
                         glm::vec3 endPoint)
    : mBData(std::move(route)) {
    if (!mBData) return;
    const float ratio =
        DistanceOnMap(stratPoint, endPoint) / DistanceOnMap(mBData->GetRealPoint(0), mBData->GetRealPoint(1));
    if (!std::isfinite(ratio) || ratio == 0) {
        engine::LogError("The route " + name + " cannot lie between its cities");
        return;
    }
    mRatio = ratio;
    double length = 0;
    const auto at = [&](int sample) { return mBData->GetRealPoint(static_cast<float>(sample) / SEG_COUNT); };
    for (int i = 1; i < SEG_COUNT; ++i) length += DistanceOnMap(at(i), at(i - 1));
    pointNum = static_cast<int>(std::min(ratio * length / MarkerDistance, MostMarkers));
}

glm::vec3 LineSailing::At(float progress) const {
    return mBData->GetRealPoint(progress) * mRatio;
}

}  // namespace client
