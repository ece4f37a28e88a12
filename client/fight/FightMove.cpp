/*
 * Moves one object over the ground towards a goal, a step in each frame. GoTarget and Back set the
 * direction and share Begin, which turns the wished speed or time into units a second; Update
 * walks and Arrive calls the end action. The optional data tells whether a move runs, and is empty
 * again before the end action is called.
 */
#include "client/fight/FightMove.h"

#include <limits>
#include <utility>

#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/objects/ObjBaseEx.h"
#include "engine/math/Space.h"
#include "engine/run/Loop.h"

namespace client {
namespace {

/// An object that is so near to its goal has arrived.
constexpr float Near = 0.1f;
/// A speed that no way is too long for.
constexpr float AtOnce = std::numeric_limits<float>::max();

glm::vec3 OnGround(glm::vec3 place) {
    return {place.x, 0, place.z};
}

}  // namespace

void FightMove::GoTarget(const FightPosInfo& posInfo, float speed, MoveType type, Action endAction,
                         MoveActionType moveType) {
    // The refused move is dropped together with its end action, which is not called.
    if (data) return Logger::Warn("play action moving : {0}", player.GetObjId());
    const glm::vec3 way = OnGround(posInfo.mPos - player.GetPosition());
    // At the goal already there is no way and so no direction to turn to.
    if (way != glm::vec3(0)) player.SetNexDirection(way);
    Begin(posInfo, speed, type, std::move(endAction), moveType);
}

void FightMove::Back(const FightPosInfo& posInfo, float speed, MoveType type, Action endAction,
                     MoveActionType moveType) {
    if (data) Logger::Error("检查状态机movego脚本   检查时间 : {0}", player.GetObjId());
    player.SetNexDirection(posInfo.mRotation * glm::vec3(0, 0, 1));
    // A move that still runs is overwritten, and its end action with it.
    Begin(posInfo, speed, type, std::move(endAction), moveType);
}

void FightMove::Begin(const FightPosInfo& posInfo, float speed, MoveType type, Action endAction,
                      MoveActionType moveType) {
    data = {posInfo, moveType};
    this->endAction = std::move(endAction);
    const float distance = TTF::Vector3PlaneDistance(player.GetPosition(), posInfo.mPos);
    // As a time, 2 seconds for 6 units make a speed of 3. A distance of 0 makes a speed of 0,
    // which still arrives, because nothing is left to go.
    this->speed = speed <= 0 ? AtOnce : type == MoveType::Speed ? speed : distance / speed;
}

void FightMove::Update() {
    if (!data) return;
    const glm::vec3 place = player.GetPosition();
    // Flat, so the object keeps its own height whatever the goal's height is.
    const glm::vec3 rest = OnGround(data->mPosInfo.mPos - place);
    const float left = glm::length(rest), step = speed * engine::Time().delta;
    const bool isHome = data->mType == MoveActionType::Back;
    // Home is reached exactly: the next action begins there.
    if (left <= step || (isHome && left - step <= Near)) {
        player.SetPosition(place + rest);
    } else {
        // More is left than one step here, so the divisor can't be 0. With 0.55 left and a step of
        // 0.5, a move that is not homeward stops 0.05 short and counts as arrived; a homeward one
        // was set on the goal above.
        player.SetPosition(place + rest * (step / left));
        if (left - step > Near) return;
    }
    // While locked, the move keeps its data and is looked at again in each frame until the lock is
    // gone.
    if (!isHome || !MoveBackIsLock) Arrive();
}

void FightMove::Arrive() {
    // Cleared first, or a GoTarget from the end action would be refused. The action is taken out
    // of its member for the same reason: a new one may be stored there during the call.
    data.reset();
    // The action may begin the next move.
    if (const Action arrived = std::exchange(endAction, {})) arrived();
}

void FightMove::OnClear() {
    data.reset();
    endAction = {};
}

}  // namespace client
