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
#include "client/fight/FightEnd.h"
#include "client/fight/FightHits.h"
#include "client/fight/FightMove.h"
#include "client/fight/FightPresentation.h"
#include "client/fight/FightRun.h"
#include "client/fight/FightScene.h"
#include "client/fight/FightScreen.h"
#include "client/fight/FightWays.h"
#include "client/fight/HitStop.h"
#include "client/lua/LuaCall.h"
#include "client/objects/FightPlayer.h"
#include "engine/object/Ref.h"
#include "engine/run/Routine.h"

namespace engine {
class Animator;
}

namespace client {

/// Plays fight actions on one object. Its animator leads: entries of the action set parameters, states and clips tell
/// when something happens (FightStates.h), and moves go on to the next entries when they arrive. What else belongs to
/// an action is the work of the parts below.
class FightAction final : public FightPlayer, public std::enable_shared_from_this<FightAction> {
public:
    FightAction(ObjBaseEx& owner, const std::string& skipStateName);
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

    /// The reset that ends a routine which was ordered for later.
    enum class Until { AnyReset, FullReset };
    /// Starts a routine that shows something of the present action. Once that has ended by itself, the routine runs on
    /// to its own end.
    engine::RoutineHandle Order(Until until, engine::Routine routine);
    void LetRunOn() { mOrdered.clear(); }

    // From the start to the way home.

    /// Leaves the action before. The run begins now or when the animator stands.
    void PlayAction(const std::shared_ptr<FightRun>& run);
    /// Plays the entries up to the next "exit".
    void PlaySkill();
    void OnStateEnterLock() { move.MoveBackIsLock = true; }
    void OnStateExitUnLock() { move.MoveBackIsLock = false; }
    /// 1 switches a layer of the animator on, 0 off.
    void OnChangeLayer(const std::string& vLayerName, float vValue);
    /// The object plays no more animations, until it stands up or is at rest again.
    void OnDead();
    void OnRevived() { mIsDead = false; }
    void OnRest();
    bool IsDead() const { return mIsDead; }

    // Breaking off.

    /// Puts the animator at rest. Leaving the state that this breaks off means nothing.
    void BreakAnimation();
    /// The skipped state has been left.
    void ForgetSkipName() { mSkipStateName.clear(); }
    /// Breaks off what plays. With all operations the object goes back home, and the scene becomes what it was.
    void OnReplaySkill(bool vNeedAllOperation);
    /// The scene, its light and its boards are as before the action, which lets go of its pictures. Also called at its
    /// end.
    void OnInitAttackData();

    // Places by their ids, see ObjBaseEx::GetMountPoint: of the object, and of what it aims at.

    engine::Ref<engine::Node> GetMountPointDefault(int value) const;
    engine::Ref<engine::Node> GetTargetPointDefault(int value) const;
    glm::vec3 GetTargetPointPositionDefault(int value) const override;
    glm::quat GetQuaternion(bool ofTarget) const;
    /// The first of the present targets, or null.
    ObjBaseEx* FirstTarget() const;

    // Its animator.

    /// Nothing while there is no model.
    engine::Ref<engine::Animator> Animator() const;
    bool IsAtRest() const;
    /// Sets parameters.
    void PlayAni(const FightActionData::Step& entry);
    void SetSpeed(float value) { speed = value; }
    float Speed() const { return speed; }

    /// Something has begun that needs its frames. While it rests they cost nothing.
    void Wake() { mRests = false; }

    // For the object.

    void Update() override;
    void RemoveSelf() override;
    void OnAniPlay(const std::string& trigger) override;
    void HearClipEvents(engine::Node& animator) override;
    const std::string& SkipStateName() const override { return mSkipStateName; }

    FightMove move;
    FightWays ways{*this};
    FightHits hits{*this};
    FightDefence defence{*this};
    FightBullets bullets{*this};
    FightEffects effects{*this};
    FightPresentation show{*this};
    FightScene scene{*this};
    FightScreen screen{*this};
    HitStop hitStop{*this};
    FightEnd end{*this};

private:
    struct Ordered {
        Until end;
        engine::RoutineHandle routine;
    };

    // Steps of the start.

    static engine::Routine Play(std::shared_ptr<FightAction> action, std::shared_ptr<FightRun> run);
    void Begin();
    void Cast();

    // The animator leads the course. Once it rests, it can only begin that anew.

    bool IsOnCourse() const;
    /// A blow has taken it out of a strike, or off the way to the next one.
    bool IsLost() const;
    /// It rests, or its state does not heed the "exit", and the object does not move either.
    bool IsHeldUp() const;
    /// Begins the course anew if that helps, or gives it up.
    void GoOn();

    // Ends without an animator, or before the time.

    /// Looks whether an animator can still begin the action, or lead it on.
    void CheckAnimator();
    void Refuse();
    void Strand();
    /// The others who take part play on.
    void Leave();
    /// The picture becomes what it was before the action changed it, but for the camera.
    void GiveBack();
    /// Unless the unit's next action hides them again.
    static engine::Routine ShowOthersLater(std::shared_ptr<FightRun> run);
    void OnInitAnimAllParam();
    void StopOrdered(Until until);

    /// Something of the run is still to come: the end of its part, the answer, or the way home.
    bool IsBusy() const;
    bool MayRest() const;

    bool mRests = false;
    ObjBaseEx* player;
    std::shared_ptr<FightRun> mRun = FightRequest::Nothing();
    std::string mSkipStateName;
    std::vector<Ordered> mOrdered;
    unsigned mResets = 0;
    bool mIsDead = false;
    /// Told to act while dead: the animator may not know yet that the object is alive again.
    bool mMayStandUp = false;
    float speed = 1;
};

}  // namespace client
