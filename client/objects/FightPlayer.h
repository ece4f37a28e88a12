#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/math/Types.h"

namespace engine {
class Node;
}

namespace client {

class ObjBaseEx;

/// Plays the fight actions of one scene object. This is all that objects know of fights; whoever makes the players
/// finds the rest in his own class.
class FightPlayer {
public:
    /// Gives each new object its player, and another one when it gets new data: this begins with the skipped state of
    /// the last one. Until somebody sets it, objects have none.
    static inline std::function<std::shared_ptr<FightPlayer>(ObjBaseEx& owner, const std::string& skipStateName)> Make;

    virtual ~FightPlayer() = default;

    /// Once a frame.
    virtual void Update() = 0;
    /// The object goes, or gets another player.
    virtual void RemoveSelf() = 0;

    /// The object's animator was given this trigger by name, as scripts do.
    virtual void OnAniPlay(const std::string& trigger) = 0;
    /// Gives the node of the object's animator what hears the events of its clips.
    virtual void HearClipEvents(engine::Node& animator) = 0;
    /// The animator state in which a skill was skipped: leaving it means nothing.
    virtual const std::string& SkipStateName() const = 0;
    /// The point at which its action is aimed, or that mount of the first target.
    virtual glm::vec3 GetTargetPointPositionDefault(int mount) const = 0;
};

}  // namespace client
