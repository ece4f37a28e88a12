#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/fight/FightBullets.h"
#include "client/fight/FightDefence.h"
#include "client/fight/FightEffects.h"
#include "client/fight/FightMove.h"
#include "client/fight/FightPresentation.h"
#include "client/fight/FightRun.h"
#include "client/lua/LuaCall.h"
#include "client/objects/FightPlayer.h"
#include "engine/object/Ref.h"
#include "engine/run/Routine.h"

namespace engine {
class Animator;
}

namespace client {

/// Plays fight actions on one object. Its animator leads: entries of the action set parameters, states and clips tell
/// when something happens (FightStates.h), and moves go on to the next entries when they arrive. What is seen and heard
/// on the way is the work of `show`, `effects` and `bullets`; how the object takes the hits of others that of
/// `defence`.
class FightAction final : public FightPlayer, public std::enable_shared_from_this<FightAction> {
public:
    explicit FightAction(ObjBaseEx& owner);
    ~FightAction() override;

    /// Null when there is no such object in the world.
    static FightAction* Of(std::uint64_t id);
    static FightAction* Of(const ObjBaseEx& object);
    /// Null once the object has gone.
    ObjBaseEx* Player() const { return player; }
    std::uint64_t Id() const;

    FightRun& Run() const { return *mRun; }
    std::shared_ptr<FightRun> CurrentRun() const { return mRun; }
    bool IsPresent(const std::shared_ptr<FightRun>& run) const { return player && mRun == run; }
    /// Calls the scripts, which may remove the object, skip its action or start the next one: false when that ended the
    /// present run.
    template <class... Arguments>
    bool Tell(LuaFunc function, const Arguments&... arguments) {
        const auto run = mRun;
        LuaCall::Do(function, arguments...);
        return IsPresent(run);
    }

    /// What ends what was ordered for later.
    enum class Until { AnyReset, FullReset };
    /// Starts a routine that shows something of the present action. Once that has ended by itself, the routine runs on
    /// to its own end.
    void Order(Until end, engine::Routine routine);

    // From the start to the way home.

    /// Begins the run, now or when the animator stands.
    void PlayAction(std::shared_ptr<FightRun> run);
    /// The animator leaves a state after which the object moves.
    void OnStateExit(MoveActionType move);
    void OnStateEnterLock() { move.MoveBackIsLock = true; }
    void OnStateExitUnLock() { move.MoveBackIsLock = false; }
    /// 1 switches a layer of the animator on, 0 off.
    void OnChangeLayer(const std::string& vLayerName, float vValue);

    // Hits. The scripts answer each one with FightDefence::OnHit.

    /// Goes on to the present group of targets in so many seconds.
    void OnAttactOther(float time);
    /// "0.1;0.5|0.2;0.3": after a delay the attacker stands still for a time; the same for the defender, which the
    /// scripts hear.
    void OnAttackStartPoint(const std::string& _slowdownData);
    void OnCurePoint();
    void OnFloatDown();
    void OnDefHitAnimFinish(std::uint64_t defender);
    void OnClearFightHitData();

    // The end. It comes when the animator leaves the state of the attack or is back at rest, and waits for the bullets,
    // the shield, the others who take part, the usual camera and the last reactions.

    void PlayOver(bool bEvent);
    /// The last bullet has ended.
    void PlayOverToLua();
    /// The end, once nothing of the action flies any more.
    void PlayOverToLuaEx();
    /// Remembers in which state the action is skipped.
    void OnSetSkipSkillName();
    /// The skipped state has been left.
    void ForgetSkipName() { mSkipStateName.clear(); }
    /// Breaks off what plays. With all operations the object goes back home, and the scene becomes what it was.
    void OnReplaySkill(bool vNeedAllOperation);

    // Places by their ids, see ObjBaseEx::GetMountPoint: of the object, and of what it aims at.

    engine::Ref<engine::Node> GetMountPointDefault(int value) const;
    engine::Ref<engine::Node> GetTargetPointDefault(int value) const;
    glm::vec3 GetTargetPointPositionDefault(int value) const;
    glm::quat GetQuaternion(bool ofTarget) const;
    /// The first of the present targets, or null.
    ObjBaseEx* FirstTarget() const;

    // Its animator.

    /// Nothing while there is no model.
    engine::Ref<engine::Animator> Animator() const;
    /// Sets parameters.
    void PlayAni(const std::vector<std::pair<std::string, float>>& entry);
    void SetSpeed(float value) { speed = value; }
    float Speed() const { return speed; }
    /// It stands still for so many seconds, after a delay, and so do the effects that go with it.
    void HoldStill(float seconds, float delay);
    bool BSlowDown() const { return bSlowdown; }

    /// Something has begun that needs its frames. While it rests they cost nothing.
    void Wake() { mRests = false; }

    // For the object.

    void Update() override;
    void RemoveSelf() override;
    void HearClipEvents(engine::Node& animator) override;
    const std::string& SkipStateName() const override { return mSkipStateName; }

    FightMove move;
    FightDefence defence{*this};
    FightEffects effects{*this};
    FightBullets bullets{*this};
    FightPresentation show{*this};

private:
    struct Ordered {
        Until end;
        engine::RoutineHandle routine;
    };

    // Steps of the start.

    static engine::Routine Play(std::shared_ptr<FightAction> action, std::shared_ptr<FightRun> run);
    void Begin(const std::shared_ptr<FightRun>& next);
    void TakePlace();
    void PrepareDefenders();
    void Cast();
    /// Plays the entries up to the next "exit".
    void PlaySkill();

    // Moves.

    void GoTo(float distance, float parameter, MoveType moveType, MoveActionType type);
    void GoToSecondStart();
    void GoHome();
    /// At once.
    void ReturnHome();
    /// In front of the target, if there is one.
    std::optional<glm::vec3> PlaceBefore(float distance) const;
    glm::vec3 OnGetTrackVirtualCamResultPos(float outNetDis, glm::vec3 startPos, float targetX) const;
    FightMove::Action Arrival(MoveActionType type, FightMove::Action then);
    float AtSpeed(float parameter, MoveType type) const;
    void Face(glm::quat rotation);

    // Hits.

    void SetDefData(std::uint64_t target, std::size_t index);
    void SetGroupDefData();
    void FightCellOnHit(float defSlowdown, float defDelay);
    void OnInitFightHitData();
    static engine::Routine StartSlowDown(std::shared_ptr<FightAction> action, float speed, bool bStart, float delay);
    void SetSlowdownSpeed(float speed, bool bStart, float delay);

    // Steps of the end.

    /// Until the animator is at rest.
    void AttackPlayOver();
    /// False when the scripts have ended the run.
    bool PlayHitOver();
    void BeHelpOver();
    void Finish();
    void TellLuaCastOver();
    void OnInitAttackData();
    void OnInitAnimAllParam();
    void StopOrdered(Until end);
    /// Those who wait for this one's end need not any more.
    void Leave();
    /// One who has ended in silence tells the scripts, in his next frame. False when there is none.
    bool HandOver();
    void GoOnWithoutOthers();

    bool MayRest() const;

    bool mRests = false;
    ObjBaseEx* player;
    std::shared_ptr<FightRun> mRun = std::make_shared<FightRun>();
    std::string mSkipStateName;
    std::vector<Ordered> mOrdered;
    unsigned mResets = 0;
    /// Who has the data of an action of this one.
    std::vector<std::weak_ptr<FightAction>> mDefenders;

    float speed = 1;
    bool bSlowdown = false;
    /// The animator stands still.
    bool isHeld = false;
    float slowdownTime = 0;
};

}  // namespace client
