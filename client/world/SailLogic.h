#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/world/LineSailing.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace client {

class Boat;

/// The lines of markers that creep over the sea of the globe from city to city, and the boats that lie on them. The
/// globe stands at the origin of the world; cities, boats and markers stand below it.
class SailLogic : public engine::Component {
public:
    static inline engine::Ref<SailLogic> Instance;

    /// Takes the template of the markers.
    engine::Ref<engine::Node> Line;
    /// Its children are boats, counted from 0.
    engine::Ref<engine::Node> Boat;
    /// Its children are the cities, counted from 1.
    engine::Ref<engine::Node> Citytrans;
    /// Holds the markers.
    engine::Ref<engine::Node> DottedLine;

    /// "1,2,SaltLantern|2,3,LanternHarbour": the lines that show from now on, each with its cities and its route. The
    /// first command that names a route fixes its cities.
    void SendSailLine(std::string_view routes);
    /// "SetMove|0|1|2|SaltLantern|0.25" puts boat 0 on the route between cities 1 and 2, and turns the globe to it;
    /// "1|2|SaltLantern|0.25|0" only puts it there; "Move|0" only turns the globe.
    void SendBoat(std::string_view command);

    /// The angle from one vector to the other about the z axis, anticlockwise, from 0 to 360 degrees.
    static float GetAngle(glm::vec3 from, glm::vec3 to);

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;
    /// The markers rest until the next command.
    void OnDisable() override { engine::StopRoutines(*this); }

private:
    using Route = std::shared_ptr<const LineSailing>;

    engine::Ref<engine::Node> City(int number) const;
    Route RouteOf(const std::string& name, int from, int to);
    engine::Ref<client::Boat> BoatAt(int index) const;
    void PutBoat(int boat, int from, int to, const std::string& name, float progress, bool isShown);
    void SetMarkerCount(int count);
    void PlaceMarkers() const;
    engine::Routine Sail();

    engine::Ref<engine::Node> lineRes;
    std::map<std::string, Route> SailingList;
    std::vector<Route> mShown;
    /// How far the markers have crept, counted in their distances.
    float SetSailing = 0.5f;

    BOOST_DESCRIBE_CLASS(SailLogic, (Component), (Line, Boat, Citytrans, DottedLine), (), ())
};

}  // namespace client
