#pragma once

#include <boost/describe/class.hpp>
#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Copies of an icon fly to a place, one after the other, so that they don't cover each other at the start.
class StrongIconMove : public engine::Component {
public:
    /// The icon; flights begin where it stands.
    engine::Ref<engine::Node> moveCell;
    engine::Ref<engine::Node> target;
    /// How far one must be before the next one starts.
    float minDiff = 43;
    float finalScale = 0.5f;
    float moveTime = 0.3f;

    /// Starts a flight, or notes a new one when the start is not free. `isAdd` is for one that was noted.
    void AddOrRefreshOneCellMove(bool isAdd);
    /// Ends all flights, noted ones too.
    void clearAdd();

protected:
    void OnFrame() override;

private:
    bool IsStartFree() const;
    engine::Ref<engine::Node> NewFlight();

    std::vector<engine::Ref<engine::Node>> lsitMoveCell;
    /// Flights that wait.
    int canAddCount = 0;

    BOOST_DESCRIBE_CLASS(StrongIconMove, (Component),
                         (moveCell, target, minDiff, finalScale, moveTime, AddOrRefreshOneCellMove, clearAdd), (), ())
};

}  // namespace client
