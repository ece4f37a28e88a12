/*
 * Works out where the object of an action has to stand and has FightMove take it there. Begin
 * notes the home and must come before TakePlace, which may already move the object. Later moves
 * start when the animator leaves a state, and their arrival callbacks carry the action on. isAway
 * ties this together: while it is set, Begin keeps the old home, and it is cleared on arriving
 * home, by ReturnHome and by Stay.
 */
#include "client/fight/FightWays.h"

#include <cmath>

#include "client/core/Logger.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightCameras.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"

namespace client {

// 0 degrees looks along +z and 90 along +x. The result has length 1 and lies in the plane.
glm::vec3 FacingOf(float degrees) {
    return {std::sin(glm::radians(degrees)), 0, std::cos(glm::radians(degrees))};
}

void FightWays::Begin() {
    // A death in an earlier action must not count when Stay compares places.
    mFallen.reset();
    // Set even when the object is away, unlike the home below, which then stays what it was.
    mAction.Run().StartActionPos = mAction.Player()->GetPosition();
    if (isAway) return;
    mStartPos = mAction.Player()->GetPosition();
    mStartRotation = mAction.Player()->GetRotation();
}

void FightWays::TakePlace() {
    FightRun& run = mAction.Run();
    const FightWish& wish = run.request.wish;
    std::optional<glm::vec3> place;
    // Stays null unless this is an assist, so the branch that uses it below is for assists only.
    const FightAction* attacker = run.ActionType == eActionType::ASSIST ? FightAction::Of(wish.objId) : nullptr;
    // A start distance goes before the place beside the attacker. If PlaceBefore finds nothing,
    // the object stays where it is.
    if (run.data->StartDistance != 0)
        place = PlaceBefore(run.data->StartDistance);
    else if (attacker && !wish.bChangeShow && !wish.isSkipSkill)
        place = attacker->Player()->GetPosition() + run.fightActionData->AssistOffset;
    if (place) {
        mAction.Player()->SetPosition(*place);
        isAway = true;
    }

    if (const float distance = static_cast<float>(run.data->TargetDistance); distance != 0) {
        const ObjBaseEx* target = mAction.FirstTarget();
        // With neither point nor target the aim is the object's own x, which makes the gap 0.
        float aim = run.StartActionPos.x;
        if (run.HasPoint())
            aim = run.posX;
        else if (target)
            aim = target->GetPosition().x;
        // Reckoned from the place noted in Begin, not from the one the object may just have been
        // put at.
        run.StartActionPos = OnGetTrackVirtualCamResultPos(distance, run.StartActionPos, aim);
    }
    mAction.Player()->AniPlay("skillid", -1);
}

std::optional<glm::vec3> FightWays::PlaceBefore(float distance) const {
    const FightRun& run = mAction.Run();
    glm::vec3 place, forward = mAction.Player()->Direction();
    if (run.HasPoint()) {
        glm::vec3 facing = FacingOf(run.request.wish.y);
        // The x of the facing is turned against the object's own direction: with the object
        // looking along +1, a facing of 0.6 becomes -0.6. The place then lies on the side the
        // object comes from.
        if (facing.x * forward.x > 0) facing.x = -facing.x;
        forward = facing;
        place = glm::vec3(run.posX, 0, run.posZ) + forward * distance;
    } else if (const ObjBaseEx* target = mAction.FirstTarget()) {
        // For a target at x 10, a direction of +1 and a distance of 2, the place is x 8.
        place = target->GetPosition() - forward * distance;
    } else {
        return std::nullopt;
    }
    // Scaled by forward.x, so the offset is mirrored when the direction is reversed.
    if (run.ActionType == eActionType::ASSIST) place += run.fightActionData->AssistOffset * forward.x;
    return place;
}

glm::vec3 FightWays::OnGetTrackVirtualCamResultPos(float outNetDis, glm::vec3 startPos, float targetX) const {
    // From x 6 to a target at -4 with a distance of 3, the rest is 10 - 3 = 7. Camp 2 ends at 13,
    // any other camp at -1. Only x changes.
    const float rest = std::abs(startPos.x - targetX) - outNetDis;
    startPos.x += mAction.Player()->GetCamp() == 2 ? rest : -rest;
    return startPos;
}

void FightWays::OnStateExit(MoveActionType type) {
    const FightRun& run = mAction.Run();
    // The animator can leave a state while no row is set, and then there is nothing to move by.
    if (!run.data) return;
    mAction.Wake();
    switch (type) {
        case MoveActionType::Forword:
            return GoTo(run.data->Dis, run.data->GoParam, static_cast<MoveType>(run.data->GoType), type);
        case MoveActionType::TargetGo:
            return GoTo(run.data->ProcessDis, run.fightActionData->processGoSpeed, run.fightActionData->processGoType,
                        type);
        case MoveActionType::TargetBack:
            return GoToSecondStart();
        case MoveActionType::Back:
            return GoHome();
    }
}

/// To the target, but for the distance that is kept from it.
void FightWays::GoTo(float distance, float parameter, MoveType moveType, MoveActionType type) {
    const FightRun& run = mAction.Run();
    // Taken before the move, so that the object looks the same way after arriving as it did before
    // setting out.
    const glm::quat rotation = mAction.Player()->GetRotation();
    const auto arrived = Arrival(type, [this, rotation] {
        mAction.PlaySkill();
        Face(rotation);
    });
    // Its own place is the goal when there is neither point nor target. The move is still ordered,
    // because its arrival is what calls PlaySkill.
    glm::vec3 goal = mAction.Player()->GetPosition();
    if (run.HasPoint()) {
        goal = glm::vec3(run.posX, 0, run.posZ) + FacingOf(run.request.wish.y) * distance;
    } else if (const ObjBaseEx* target = mAction.FirstTarget()) {
        // On the side the target looks to: a target at x 5 looking along -1, with a distance of 2,
        // gives x 3.
        goal = target->GetPosition() + target->Direction() * distance;
    } else {
        Logger::Error("vq playaction defPlayIndex = {0}", run.defPlayIndex());
        Logger::Error("vq playaction playerID = {0}", run.Targets().empty() ? 0 : run.Targets()[0]);
        // The action goes on from where the object is.
        parameter = 0;
    }
    isAway = true;
    mAction.move.GoTarget({goal, rotation}, AtSpeed(parameter, moveType), moveType, arrived, type);
}

void FightWays::GoToSecondStart() {
    const FightRun& run = mAction.Run();
    const FightAction* attacker =
        run.ActionType == eActionType::ASSIST ? FightAction::Of(run.request.wish.objId) : nullptr;
    // The origin is the goal for an action that has no SecondStartDis and no attacker to assist.
    std::optional<glm::vec3> goal = glm::vec3(0);
    if (run.data->SecondStartDis != 0)
        goal = PlaceBefore(run.data->SecondStartDis);
    else if (attacker)
        goal = attacker->Player()->GetPosition() + run.fightActionData->AssistOffset;
    // PlaceBefore found neither point nor target. No move is ordered, so there is no arrival
    // either.
    if (!goal) return;
    isAway = true;
    const MoveType type = run.fightActionData->processBackType;
    // The arrival only tells the effects. Unlike the other moves ordered on leaving a state, it
    // does not call PlaySkill.
    mAction.move.Back({*goal, mStartRotation}, AtSpeed(run.fightActionData->processBackSpeed, type), type,
                      Arrival(MoveActionType::TargetBack, [] {}), MoveActionType::TargetBack);
}

void FightWays::GoHome() {
    // Held here because the row is still read after the move has been ordered, when another run
    // may have taken its place.
    const auto run = mAction.CurrentRun();
    // An action without bullets must first get a yes from PlayHitOver, or the object does not set
    // out. One with bullets is not asked.
    if (run->fightActionData->bulletList.empty() && !mAction.end.PlayHitOver()) return;
    const auto type = static_cast<MoveType>(run->data->BackType);
    mAction.move.Back({mStartPos, mStartRotation}, AtSpeed(run->data->BackParam, type), type,
                      Arrival(MoveActionType::Back,
                              [this] {
                                  // Cleared before the calls below, so that an action begun from
                                  // them takes its home anew.
                                  isAway = false;
                                  if (!mAction.Run().isStranded) mAction.PlaySkill();
                                  mAction.end.AttackPlayOver();
                              }),
                      MoveActionType::Back);
    if (mAction.IsPresent(run) && run->request.wish.isMoveBackCastOver) mAction.end.PlayOver(true);
}

// The effects hear of the arrival before the caller's own part runs. `then` is moved into the
// callback and belongs to it.
FightMove::Action FightWays::Arrival(MoveActionType type, FightMove::Action then) {
    return [this, type, then = std::move(then)] {
        mAction.effects.OnSetEffectLoop(type);
        then();
    };
}

float FightWays::AtSpeed(float parameter, MoveType type) const {
    // A speed is multiplied and a duration divided, so both get faster: at a pace of 2, speed 5
    // becomes 10 and 0.4 seconds become 0.2.
    return type == MoveType::Speed ? parameter * mAction.Speed() : parameter / mAction.Speed();
}

void FightWays::Face(glm::quat rotation) {
    mAction.Player()->SetNexDirection(rotation * glm::vec3(0, 0, 1));
}

void FightWays::ReturnHome() {
    // First of all, so that a move under way does not carry the object off again.
    mAction.move.OnClear();
    isAway = false;
    mAction.Player()->SetPosition(mStartPos);
    Face(mStartRotation);
}

void FightWays::Fall() {
    mFallen = mAction.Player()->GetPosition();
}

void FightWays::Stay() {
    // An empty mFallen equals no place, so without a fall the object is not sent back. The
    // comparison is exact: any shift since the fall counts as having been brought elsewhere.
    if (isAway && mFallen == mAction.Player()->GetPosition()) ReturnHome();
    isAway = false;
}

void FightWays::OnAttactOther(float time) {
    FightRun& run = mAction.Run();
    if (!run.data) return;
    const ObjBaseEx* target = nullptr;
    // Takes the first target that still exists; `target` stays null when none does.
    for (const std::uint64_t id : run.Targets())
        if ((target = ObjManagerEx::Instance().GetObj(id))) break;
    if (target && target != mAction.Player()) {
        const glm::vec3 place = target->GetPosition();
        const glm::vec3 goal = place + target->Direction() * run.data->Dis;
        const glm::quat rotation = mAction.Player()->GetRotation();
        mAction.Wake();
        isAway = true;
        // Put there at once, without an arrival, so the effects are not told and posX and posZ
        // keep their values.
        if (time == 0) {
            mAction.Player()->SetPosition(goal);
        } else {
            // The seconds shrink with the pace: 0.6 at 2 gives 0.3. The arrival only restores the
            // facing, since the skill is already playing.
            mAction.move.GoTarget({goal, rotation}, time / mAction.Speed(), MoveType::TIME,
                                  Arrival(MoveActionType::Forword, [this, rotation] { Face(rotation); }),
                                  MoveActionType::Forword);
            // The place of the target itself, not the goal in front of it.
            run.posX = place.x;
            run.posZ = place.z;
        }
    }
    // Reached without a move as well, so the group and the cameras are brought up to date even
    // when no target is left.
    mAction.hits.SetGroupDefData();
    FightCameras::OnRefreshBindCameraTargets(mAction);
}

}  // namespace client
