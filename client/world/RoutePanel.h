#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

class BezierSpline;
class BezierViewToolHandle;

/// Draws the routes of ships on a globe: points and handles are dragged over its face, cubes fly along the curve, and
/// the file is written that the game reads.
class RoutePanel : public engine::Component {
public:
    engine::Ref<BezierSpline> spline;
    /// Stands in the middle of the globe.
    engine::Ref<BezierViewToolHandle> tool;
    /// The names of the routes. The first one shows at first.
    std::vector<std::string> routes;
    /// The radius of the globe in this scene.
    float radius = 1;

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnGui() override;

private:
    void Load(const std::string& name);
    /// A short curve on the side of the globe that the author sees.
    std::vector<glm::vec3> NewRoute() const;
    void Drag();
    /// A point of the route in pixels from the bottom left; empty on the far side of the globe.
    std::optional<glm::vec2> OnScreen(glm::vec3 point) const;
    /// The control point there, or -1.
    int PointAt(glm::vec2 place) const;
    void DrawRoute() const;
    void ShowPoint();
    void ShowPieces();
    /// Lets the cubes begin anew.
    void Fly();

    int mPoint = 0;
    bool mIsDragging = false;
    int mCubes = 0;
    float mSinceCube = 0;

    BOOST_DESCRIBE_CLASS(RoutePanel, (Component), (spline, tool, routes, radius), (), ())
};

}  // namespace client
