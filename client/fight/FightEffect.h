#pragma once

#include <memory>
#include <string>

#include "client/render/EffectParts.h"
#include "client/resources/LoadTicket.h"
#include "client/tables/FightRecords.h"
#include "engine/math/Types.h"

namespace client {

class FightAction;

/// An effect of an action, from a row of the table "FightEffect". It waits, plays, lingers and goes; its template may
/// arrive at any time, or not at all.
class FightEffect : public std::enable_shared_from_this<FightEffect> {
public:
    /// Effects of bullets and defenders hang on the object itself. See FightEffects::PlayEffect for `multi`.
    FightEffect(int id, FightAction& action, int multi, bool vIsBullet);

    /// Begins to load. It may play inside this call.
    void Init();
    /// Once a frame, with its length. Most of them only run on.
    void Update(float seconds) {
        if (mStep == &FightEffect::Run && duration >= 0 && !mMayBreakAway)
            duration -= seconds;
        else if (mStep)
            (this->*mStep)(seconds);
    }
    void RemoveSelf();

    void OnSetParticleLoopState(bool state);
    /// Towards a place on another object; these two do nothing until it has arrived.
    void ChangeEffectOrientation(std::uint64_t targetObjId, int mountId);
    void ChangeEffectScale(float scale, bool needShape);
    void SetSlowdownSpeed(float speed) { mParts.SetSpeed(speed); }

    const int ID;
    /// Nothing without a row, or when it was removed.
    std::shared_ptr<const FightEffectRecord> data;

private:
    void Wait(float seconds);
    void Run(float seconds);
    void Destroy(float seconds);

    void Arrive(const std::shared_ptr<engine::Asset>& asset);
    void Play();
    void Stop();
    void BreakAway();
    void Bind();

    static inline int idx = 0;

    FightAction& mAction;
    int multi;
    bool mIsOnTarget = false;
    void (FightEffect::*mStep)(float seconds) = nullptr;
    // Seconds that are left. A step ends when its time has fallen below 0.
    float delay = 0, duration = 0, destroyDelay = 0;

    std::string mPath;
    LoadTicket mLoad;
    engine::Ref<engine::Node> mEffectObject;
    EffectParts mParts;
    /// Leaves its mount before it ends.
    bool mMayBreakAway = false;
};

/// "Hit1_multi" for the third target is "Hit3_multi"; names without that ending stay.
std::string EffectPathOf(const std::string& name, int multi);

}  // namespace client
