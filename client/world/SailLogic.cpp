/*
 * Shows sea routes as lines of creeping markers and puts boats on them. Both kinds of command find
 * their routes by name in SailingList, so a boat and a line of one name share a course. A line
 * command first gathers its routes, then fits the number of markers, places them and starts the
 * routine that moves them on. Markers are copies of a node loaded in OnStart; until it is there,
 * none are made.
 */
#include "client/world/SailLogic.h"

#include <cmath>
#include <stdexcept>

#include "client/core/GameSetting.h"
#include "client/resources/LoadTicket.h"
#include "client/world/Boat.h"
#include "client/world/CommandFields.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace client {
namespace {

using engine::Node;
using engine::Ref;

constexpr glm::vec3 MarkerScale(0.00035f);
/// The radius of the globe: markers lie on its face.
const float Radius = glm::length(glm::vec3(0.5421f, 0.1184f, -4.2687f));
// Serves as the wait and as the advance in marker distances, so the markers creep one distance a
// second.
constexpr float StepSeconds = 0.1f;

// Throws for an empty parent as for a bad index, so the callers get a node or an exception. The
// message gives the index from 0: city 0 is reported as -1.
Ref<Node> ChildOf(Ref<Node> parent, int index, const char* what) {
    if (parent && index >= 0 && index < parent->ChildCount()) return parent->Child(index);
    throw std::out_of_range("There is no " + std::string(what) + " " + std::to_string(index));
}

/// Turned about z as SailLogic::GetAngle says, without working out the angle.
glm::quat Along(glm::vec3 way) {
    const float length = glm::length(way);
    // A zero vector counts as no turn. The clamp keeps rounding from putting a negative number
    // under the roots.
    const float cosine = length > 0 ? std::clamp(way.x / length, -1.0f, 1.0f) : 1;
    // Half-angle formulas give the quaternion directly: for (0, 1, 0) the cosine is 0 and both
    // roots are 0.707, a turn of 90 degrees. For (0, -1, 0) the sign of z flips, which is 270.
    const float half = std::sqrt((1 - cosine) / 2);
    return {std::sqrt((1 + cosine) / 2), 0, 0, way.y > 0 ? half : -half};
}

}  // namespace

void SailLogic::OnStart() {
    if (!GameSetting::Instance) return;
    LoadTicket::Now("UI2/Sail/Line.prefab", [this](const std::shared_ptr<engine::Asset>& asset) {
        const auto marker = std::dynamic_pointer_cast<engine::Template>(asset);
        if (!marker) return engine::LogError("SailGen resObj is null ; bundle:UI2/Sail/Line.prefab");
        // This copy stays inactive and serves as the pattern for the markers, which is why each
        // marker is switched on after copying.
        lineRes = engine::Instantiate(marker->Root(), Line);
        lineRes->SetLocalScale(MarkerScale);
        lineRes->SetActive(false);
    });
}

// The sign of z in the cross product tells the side: from (1, 0, 0) to (0, -1, 0) it is negative,
// so 90 becomes 270. Equal directions give 360, not 0.
float SailLogic::GetAngle(glm::vec3 from, glm::vec3 to) {
    const float angle = engine::AngleBetween(from, to);
    return glm::cross(from, to).z > 0 ? angle : 360 - angle;
}

Ref<Node> SailLogic::City(int number) const {
    return ChildOf(Citytrans, number - 1, "city");
}

// A name seen for the first time gets a new line. A known line that is valid comes back unchanged,
// whatever cities are asked for.
SailLogic::Route SailLogic::RouteOf(const std::string& name, int from, int to) {
    // Looked up before the map is touched: an unknown city throws and leaves no empty entry
    // behind.
    const glm::vec3 start = City(from)->Position(), end = City(to)->Position();
    Route& route = SailingList[name];
    if (!route)
        route = std::make_shared<LineSailing>(name, start, end);
    else if (!*route)  // cities between which it cannot lie don't keep it from others
        route = std::make_shared<LineSailing>(route->Between(start, end));
    return route;
}

// Lines.

void SailLogic::SendSailLine(std::string_view routes) {
    // Gathered aside, so that an unknown city throws while the old lines still stand untouched.
    std::vector<Route> shown;
    int count = 0;
    for (const std::string& item : engine::Split(routes, '|')) {
        if (item.empty()) continue;
        const CommandFields fields(item, ',');
        shown.push_back(RouteOf(fields.Text(2), fields.Int(0), fields.Int(1)));
        count += shown.back()->PointNum();
    }
    mShown = std::move(shown);
    SetMarkerCount(count);
    // A second routine beside the old one would advance SetSailing twice as fast.
    engine::StopRoutines(*this);
    PlaceMarkers();
    // While the node is inactive the markers are placed once and rest.
    if (GetNode().ActiveInHierarchy()) engine::Start(*this, Sail());
}

void SailLogic::SetMarkerCount(int count) {
    if (!DottedLine) throw std::logic_error("The sailing on " + GetNode().Name() + " has no DottedLine");
    // At once: the next command of this frame counts them anew.
    for (int i = DottedLine->ChildCount(); i-- > count;) engine::DestroyNow(DottedLine->Child(i));
    // Without the pattern there may be fewer markers than places; PlaceMarkers then stops at the
    // last one.
    for (int i = DottedLine->ChildCount(); i < count && lineRes; ++i) {
        const Ref<Node> marker = engine::Instantiate(*lineRes, DottedLine);
        marker->SetLocalScale(MarkerScale);
        marker->SetActive(true);
    }
}

void SailLogic::PlaceMarkers() const {
    // The face of the globe, as the markers see it.
    const glm::vec3 middle = DottedLine->ToLocal(glm::vec3(0));
    // Takes the world radius into the holder's measure. Just x is read, so the scale must be even.
    const float radius = Radius / DottedLine->Scale().x;
    // Undoes the holder's turn, so that the markers are turned about the axes of the world.
    const glm::quat upright = glm::conjugate(DottedLine->Rotation());
    const std::vector<Ref<Node>> markers = DottedLine->Children();
    auto marker = markers.begin();
    for (const Route& route : mShown) {
        const auto count = static_cast<float>(route->PointNum());
        // Wrapped for each route by its own count, so SetSailing itself stays whole: 23.5 on 10
        // places is 3.5.
        const float crept = SetSailing > count ? std::fmod(SetSailing, count) : SetSailing;
        glm::vec3 next{0};
        float last = count + 1;
        // The marker iterator runs on from route to route, so each route takes the next markers in
        // line.
        for (float i = 0; i < count && marker != markers.end(); ++i, ++marker) {
            // With 10 places and 3.5 crept, marker 7 would stand at 10.5 and goes to 0.5. That is
            // less than the 9.5 before it, so its position is worked out afresh.
            const float place = crept + i > count ? crept + i - count : crept + i;
            // Each stands where the one before it looks, but for the first, and the first beyond the end.
            const glm::vec3 here = place < last ? route->At(place / count) : next;
            last = place;
            next = route->At((place + 1) / count);
            (*marker)->SetLocalPosition(middle + engine::Normalized(here - middle) * radius);
            (*marker)->SetLocalRotation(upright * Along(here - next));
        }
    }
}

// Has no end of its own: OnDisable or the next line command stops it. It waits before placing, as
// SendSailLine has just placed the markers.
engine::Routine SailLogic::Sail() {
    while (true) {
        SetSailing += StepSeconds;
        co_await engine::Seconds(StepSeconds);
        PlaceMarkers();
    }
}

// Boats.

Ref<client::Boat> SailLogic::BoatAt(int index) const {
    // The member Boat hides the class of that name here, hence client::Boat.
    return ChildOf(Boat, index, "boat")->Get<client::Boat>();
}

void SailLogic::SendBoat(std::string_view command) {
    const CommandFields fields(command, '|');
    if (fields.Text(0) == "SetMove")
        return PutBoat(fields.Int(1), fields.Int(2), fields.Int(3), fields.Text(4), fields.Float(5), true);
    // Any other first word is read as the short form, whose first field is a city and whose last
    // is the boat.
    if (fields.Text(0) != "Move") {
        // The short form is passed over while there are no boats; the other two throw in ChildOf.
        if (!Boat || Boat->ChildCount() == 0) return;
        return PutBoat(fields.Int(4), fields.Int(0), fields.Int(1), fields.Text(2), fields.Float(3), false);
    }
    if (const auto boat = BoatAt(fields.Int(1))) boat->LookAt();
}

void SailLogic::PutBoat(int index, int from, int to, const std::string& name, float progress, bool isShown) {
    const auto boat = BoatAt(index);
    if (!boat) return;
    const Ref<Node> origin = City(from), target = City(to);
    // The named route may have been fixed by other cities, so the boat gets the course between its
    // own two.
    boat->PutOn(RouteOf(name, from, to)->Between(origin->Position(), target->Position()), origin, target);
    boat->LineName = name;
    boat->progress = progress;
    // The short form leaves an earlier request to turn the globe as it is.
    if (isShown) boat->NeedMove = true;
}

}  // namespace client
