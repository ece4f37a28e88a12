#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/math/Types.h"

namespace engine {
class Node;
}

namespace client {

class FightActionData;
class ObjBaseEx;

/// Plays the fight actions of one scene object. This is all that objects, and the cameras that look at them, know of
/// fights; whoever has a fight player of his own kind at hand finds the rest there.
class FightPlayer {
public:
    /// Gives each new object its player. Until somebody sets it, objects have none.
    static inline std::function<std::shared_ptr<FightPlayer>(ObjBaseEx& owner)> Make;

    virtual ~FightPlayer() = default;

    /// Once a frame.
    virtual void Update() = 0;
    /// The object goes, or gets another player.
    virtual void RemoveSelf() = 0;

    /// Gives the node of the object's animator what hears the events of its clips.
    virtual void HearClipEvents(engine::Node& animator) = 0;
    /// The animator state in which a skill was skipped: leaving it means nothing.
    virtual const std::string& SkipStateName() const = 0;

    /// Somebody attacks the object: how it will react, from that entry on.
    virtual void SetDefData(std::shared_ptr<const FightActionData> data, int index, bool defense,
                            std::uint64_t attacker, bool isLastHit) = 0;
    /// The attack goes on to the next target.
    virtual void OnAttactOther(float seconds) = 0;
    /// Those whom the object attacks come down again.
    virtual void OnFloatDown() = 0;
    /// Where the action aims: at its point, or at that mount point of its first target.
    virtual glm::vec3 GetTargetPointPositionDefault(int mount) const = 0;
};

}  // namespace client
