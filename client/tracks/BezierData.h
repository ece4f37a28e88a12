#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace engine {
class Asset;
}

namespace client {

/// A cubic curve from p0 to p3; the two between pull it towards them.
struct Bezier {
    static glm::vec3 GetPoint(glm::vec3 p0, glm::vec3 p1, glm::vec3 p2, glm::vec3 p3, float t);
    static glm::vec3 GetFirstDerivative(glm::vec3 p0, glm::vec3 p1, glm::vec3 p2, glm::vec3 p3, float t);
};

/// A point of a chain of curves that share their ends: the curve begins with that point of the chain.
struct ChainPlace {
    std::size_t first;
    float t;
};
/// The place on a chain of `points` = 3n + 1 points, for `t` from 0 to 1. Each curve takes an equal share, however long
/// it is.
ChainPlace PlaceOnChain(std::size_t points, float t);

/// A route as it is stored: {"name": "Arc", "realPoints": [{"x": 0, "y": 0, "z": 0}, …]}.
struct BezierDataSave {
    std::string name;
    std::vector<glm::vec3> realPoints;

    /// Missing fields stay empty. Throws for text that is no route.
    static BezierDataSave Read(std::string_view text, const std::string& file);
    std::string Write() const;
};

/// A route of cubic curves, each of which begins where the one before it ends: 3n + 1 points. Each curve takes an equal
/// share of the way, however long it is.
class BezierData {
public:
    /// Throws for any other number of points; none at all are a route that stays at zero.
    explicit BezierData(std::vector<glm::vec3> points);
    /// Reads a stored route; null, after a log line, when the text holds none.
    static std::shared_ptr<const BezierData> Read(std::string_view text, const std::string& file);
    /// Loads a stored route by its path in the content. Null when there is none; then `refuse` gets the asset that is
    /// no text, or null for a missing one.
    static std::shared_ptr<const BezierData> Load(const std::string& path,
                                                  const std::function<void(const engine::Asset*)>& refuse);

    int CurveCount() const { return (static_cast<int>(mRealPoints.size()) - 1) / 3; }
    /// The point at `t`, from 0 to 1.
    glm::vec3 GetRealPoint(float t) const;

private:
    std::vector<glm::vec3> mRealPoints;
};

}  // namespace client
