/*
 * Turns stored JSON into a checked chain of cubic curves and finds points on it. Text goes through
 * BezierDataSave::Read into the BezierData constructor, which admits no points at all or a count
 * that forms whole curves. GetRealPoint relies on that check when it asks PlaceOnChain for a curve
 * and hands its four points to Bezier::GetPoint.
 */
#include "client/tracks/BezierData.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "client/resources/LoadTicket.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace client {

glm::vec3 Bezier::GetPoint(glm::vec3 p0, glm::vec3 p1, glm::vec3 p2, glm::vec3 p3, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
}

glm::vec3 Bezier::GetFirstDerivative(glm::vec3 p0, glm::vec3 p1, glm::vec3 p2, glm::vec3 p3, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return 3 * u * u * (p1 - p0) + 6 * u * t * (p2 - p1) + 3 * t * t * (p3 - p2);
}

// Needs at least 4 points, since points - 4 is unsigned. With 7 points, t = 0.75 gives way = 1.5:
// the second curve, from point 3, at 0.5. The end has its own case, because way would be 2 there,
// and a curve from point 6 would read past the chain.
ChainPlace PlaceOnChain(std::size_t points, float t) {
    if (t >= 1) return {points - 4, 1};
    const float way = std::max(t, 0.0f) * static_cast<float>((points - 1) / 3);
    const auto curve = static_cast<std::size_t>(way);
    return {3 * curve, way - static_cast<float>(curve)};
}

BezierDataSave BezierDataSave::Read(std::string_view text, const std::string& file) {
    const auto json = engine::ParseJson(text, file);
    if (!json) throw std::invalid_argument(file + " is no route");
    BezierDataSave save;
    save.name = json->value("name", "");
    const auto points = json->find("realPoints");
    if (points == json->end()) return save;
    for (const auto& point : *points)
        save.realPoints.emplace_back(point.value("x", 0.0f), point.value("y", 0.0f), point.value("z", 0.0f));
    return save;
}

std::string BezierDataSave::Write() const {
    engine::Json points = engine::Json::array();
    for (const glm::vec3& point : realPoints) points.push_back({{"x", point.x}, {"y", point.y}, {"z", point.z}});
    return engine::Json{{"name", name}, {"realPoints", points}}.dump() + "\n";
}

BezierData::BezierData(std::vector<glm::vec3> points) : mRealPoints(std::move(points)) {
    // 4, 7 or 10 points pass. A single one has the right remainder too, so the size is tested as
    // well.
    if (!mRealPoints.empty() && (mRealPoints.size() < 4 || mRealPoints.size() % 3 != 1))
        throw std::invalid_argument("A route cannot have " + std::to_string(mRealPoints.size()) + " points");
}

std::shared_ptr<const BezierData> BezierData::Read(std::string_view text, const std::string& file) {
    // Wrongly typed fields and bad point counts throw; both become null here.
    try {
        return std::make_shared<BezierData>(BezierDataSave::Read(text, file).realPoints);
    } catch (...) {
        engine::LogCaught(file);
        return nullptr;
    }
}

std::shared_ptr<const BezierData> BezierData::Load(const std::string& path,
                                                   const std::function<void(const engine::Asset*)>& refuse) {
    std::shared_ptr<const BezierData> route;
    // The callback writes to a local, so it has to run before Now returns. Text that holds no
    // route gives null without a call to refuse.
    LoadTicket::Now(path, [&](const std::shared_ptr<engine::Asset>& asset) {
        const auto text = std::dynamic_pointer_cast<engine::TextAsset>(asset);
        if (!text) return refuse(asset.get());
        route = Read(text->Text(), path);
    });
    return route;
}

glm::vec3 BezierData::GetRealPoint(float t) const {
    if (mRealPoints.empty()) return glm::vec3(0);
    const ChainPlace place = PlaceOnChain(mRealPoints.size(), t);
    const glm::vec3* p = &mRealPoints[place.first];
    return Bezier::GetPoint(p[0], p[1], p[2], p[3], place.t);
}

}  // namespace client
