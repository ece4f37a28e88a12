#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "client/tables/FightRecords.h"
#include "client/tracks/TrackManager.h"
#include "engine/run/Routine.h"

namespace client {

class FightAction;
struct FightRun;

/// A bullet from an attacker to one target, in waves of one or more flights.
class FightBullet : public std::enable_shared_from_this<FightBullet> {
public:
    struct Aim {
        glm::vec3 from{0}, to{0};
        /// Nobody for a bullet that flies to the target point.
        std::shared_ptr<FightAction> target;
        /// Chooses the effect and slows it down; -1 for none.
        int multi = -1;
        /// Of a curved way.
        float angle = 0;
        /// The length of its way, compared with that to the first target.
        float lenPer = 1;
    };

    FightBullet(FightAction& action, std::shared_ptr<FightRun> run, std::shared_ptr<const FightBulletRecord> row,
                const Aim& aim)
        : mAction(action), mRun(std::move(run)), data(std::move(row)), mAim(aim) {}

    void Play();
    /// Once a frame.
    void BulletRun();
    /// Its flights end, and nobody hears of them.
    void RemoveSelf();

private:
    /// Launches a wave.
    void PlayBullet();
    void Launch(int place, const TrackBaseParameter& parameter);
    void OnBulletDestroy();
    void Hit();
    void CheckOver();

    FightAction& mAction;
    std::shared_ptr<FightRun> mRun;
    /// Nothing once it is over.
    std::shared_ptr<const FightBulletRecord> data;
    Aim mAim;
    int bulletNowNum = 0;
    double startBulletTime = 0;
    std::vector<TrackManager::Flight> mFlights;
    /// Flights that have not arrived.
    int mDue = 0;
};

/// The bullets of one object. They begin where its animation says, and the end of the action waits for the last one.
class FightBullets {
public:
    explicit FightBullets(FightAction& action) : mAction(action) {}

    /// The animation comes to a point where it fires: the next bullet of its state flies.
    void OnCastBulletEnvet();
    void PlayBullet(int id);

    /// Nothing flies, and nothing is about to.
    bool IsEmpty() const { return curBulletList.empty() && mFiring == 0; }
    void Update();
    void OnBulletDestroy(const FightBullet& bullet);
    void RemoveAll();

private:
    static engine::Routine PlayBulletEx(std::shared_ptr<FightAction> action, std::shared_ptr<FightRun> run,
                                        std::shared_ptr<const FightBulletRecord> row, unsigned removals);
    void Fire(const std::shared_ptr<FightRun>& run, const std::shared_ptr<const FightBulletRecord>& row,
              const FightBullet::Aim& aim);
    void CheckOver();

    FightAction& mAction;
    std::vector<std::shared_ptr<FightBullet>> curBulletList;
    /// Bullet points whose last bullet has not begun yet.
    int mFiring = 0;
    /// Counts the calls of RemoveAll: bullet points from before the last one fire nothing more.
    unsigned mRemovals = 0;
};

/// Where the flight with that number goes, in a fan of `AngleCount` angles: the middle first, then from side to side.
float FanAngle(const FightBulletRecord& row, int number);

}  // namespace client
