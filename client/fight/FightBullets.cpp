/*
 * Turns the firing points of an animation into bullets, follows their flights, and tells the
 * action's end once nothing is left in the air. OnCastBulletEnvet picks a table row, PlayBullet
 * orders the routine PlayBulletEx, and that makes a FightBullet for the target point or for the
 * targets through Fire. A bullet launches its waves through TrackManager, whose callbacks bring
 * the landings back to it. Scripts may run in the middle of this and remove bullets, so the order
 * in which state is cleared matters.
 */
#include "client/fight/FightBullets.h"

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightEffect.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/sound/SoundManager.h"
#include "client/tables/Table.h"
#include "engine/animate/Animator.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// How much slower the bullets fly whose number is 2 and more.
constexpr float MultiSpeeds[] = {1, 1, 0.95f, 0.91f, 0.85f, 0.77f, 0.71f, 0.66f};

void PlaySound(int id) {
    if (const auto sounds = SoundManager::Instance; sounds && id != 0) sounds->PlaySound(id);
}

glm::vec3 PlaceOf(const ObjBaseEx& object, int mount) {
    const auto point = object.GetMountPoint(mount);
    return point ? point->Position() : object.ObjTransform()->Position();
}

}  // namespace

float FanAngle(const FightBulletRecord& row, int number) {
    const int count = std::max(row.AngleCount, 1), place = number % count;
    const bool hasMiddle = count % 2 == 1;
    if (hasMiddle && place == 0) return row.StartAngle;
    // With StartAngle 0 and AllAngle 60, five angles are 15 apart: 0, -15, 15, -30, 30. Four have
    // no middle: -15, 15, -30, 30. A count of one has returned above, so the divisor is not 0.
    const float step = row.AllAngle / static_cast<float>(hasMiddle ? count - 1 : count);
    const float side = place % 2 == (hasMiddle ? 1 : 0) ? -1.0f : 1.0f;
    const int away = hasMiddle ? (place + 1) / 2 : place / 2 + 1;
    return row.StartAngle + side * step * static_cast<float>(away);
}

// A bullet.

void FightBullet::Play() {
    startBulletTime = engine::Time().Real();
    PlayBullet();
}

void FightBullet::BulletRun() {
    // Waves are timed from the start and not from one another, so a late frame does not push later
    // ones back: with Num 3 and NumTime 0.2 they are due at 0, 0.2 and 0.4.
    if (data && bulletNowNum < data->Num &&
        engine::Time().Real() - startBulletTime >= data->NumTime * static_cast<float>(bulletNowNum))
        PlayBullet();
    else
        // Its flights may have been stopped from outside.
        CheckOver();
}

void FightBullet::PlayBullet() {
    // Numbers run on through the waves: with Count 3 and AngleCount 5 the first wave takes places
    // 0, 1, 2 of the fan, the second 3, 4, 0.
    const int first = data->Count * bulletNowNum++;
    PlaySound(data->BeginSound);
    const bool isKnown = mAim.multi >= 0 && mAim.multi < std::ssize(MultiSpeeds);
    // Speed 10, lenPer 2 and multi 3 give 10 / 2 * 0.91 = 4.55.
    const float speed = data->Speed / mAim.lenPer * (isKnown ? MultiSpeeds[mAim.multi] : 1);
    // In the table, "Start" is the end at the target.
    const TrackBaseParameter parameter{
        .mTargetV3 = mAim.to + glm::vec3(data->StartOffx, data->StartOffy, data->StartOffz),
        .mOriginV3 = mAim.from + glm::vec3(data->EndOffx, data->EndOffy, data->EndOffz),
        .mShowResource = EffectPathOf(data->Name, mAim.multi),
        .mSpeed = speed};
    const bool isCurved = data->BulletName != "Line" && data->BulletName != "Rotate";
    // A curved bullet with a multi flies alone, since PlayBulletEx makes one bullet for each entry
    // of multiBullet.
    const int count = isCurved && mAim.multi != -1 ? 1 : data->Count;
    // At least one is due even when nothing can be launched, so that CheckOver reports the hits as
    // lost.
    mDue += std::max(count, 1);
    if (data->BulletName.empty() || data->BulletName == "NONE")
        Logger::Error("调用了一个没子弹的特效");
    else if (speed > 0 && TrackManager::Instance)
        for (int i = 0; i < count; ++i) Launch(first + i, parameter);
    // A bullet that cannot fly is over.
    CheckOver();
}

void FightBullet::Launch(int place, const TrackBaseParameter& parameter) {
    TrackManager& tracks = *TrackManager::Instance;
    // Flights do not keep the bullet alive. The locked pointer does, while the bullet takes itself
    // off the list.
    const auto landed = [weak = weak_from_this()] {
        if (const auto bullet = weak.lock()) bullet->OnBulletDestroy();
    };
    TrackManager::Flight flight;
    if (data->BulletName == "Line")
        flight = tracks.PlayLine(parameter, landed);
    else if (data->BulletName == "Rotate")
        flight = tracks.PlayRotate(parameter, data->Radius, data->FlyDis, data->RotateSpeed, landed);
    else
        flight = tracks.PlayBezierWithAngle(parameter, data->BulletName,
                                            mAim.multi == -1 ? FanAngle(*data, place) : mAim.angle, landed);
    if (flight.IsFlying()) mFlights.push_back(flight);
}

void FightBullet::OnBulletDestroy() {
    if (!data) return;
    --mDue;
    PlaySound(data->EndSound);
    Hit();
    CheckOver();
}

/// The scripts hear of it, and may remove anybody, this bullet too.
void FightBullet::Hit() {
    // Kept here because OnBulletHit may lead to RemoveSelf, which clears data. For the same reason
    // data and the target are looked at again afterwards.
    const int effect = data->EndEffect;
    const auto isThere = [this] { return !mAim.target || mAim.target->Player(); };
    if (mAim.target && isThere()) mAim.target->defence.OnBulletHit(mAction.Id(), mAim.multi);
    const auto row = isThere() && data && effect != -1 ? Table::FightEffect.Get(effect) : nullptr;
    if (row && !mAction.effects.LeaveToScripts(*row)) {
        if (mAim.target)
            mAim.target->effects.PlayDefEffect(effect, mAim.multi);
        else
            mAction.effects.PlayEffect(effect, mAim.multi);
    }
    if (data && !mAim.target) mAction.hits.OnAttackStartPoint("");
}

void FightBullet::CheckOver() {
    if (!data || bulletNowNum < data->Num || std::ranges::any_of(mFlights, &TrackManager::Flight::IsFlying)) return;
    // Cleared first, so that a call that comes back here while the end is told does nothing.
    data = nullptr;
    if (mDue > 0) mRun->request.LoseHits();
    mAction.bullets.OnBulletDestroy(*this);
}

void FightBullet::RemoveSelf() {
    // Cleared before the flights stop, so that a landing reported meanwhile goes unheard.
    data = nullptr;
    for (auto& flight : mFlights) flight.Stop();
    mRun->request.LoseHits();
}

// All of them.

void FightBullets::OnCastBulletEnvet() {
    FightRun& run = mAction.Run();
    const auto animator = mAction.Animator();
    const auto state = animator ? ObjManagerEx::GetAnimatorStateInfoName(animator->CurrentState(0)) : std::nullopt;
    const auto* ids = state ? run.fightActionData->bulletList.find(*state) : nullptr;
    if (!ids || !run.data || run.isTarget) return;
    // Counts the bullets fired in this state during the run. The first event plays the row whose
    // WhichBullet is 0, the next the one with 1; when no row has the number, nothing flies.
    int& fired = run.BulletIndexDic[*state];
    for (const int id : *ids) {
        const auto row = Table::FightBullet.Get(id);
        if (!row || row->WhichBullet != fired) continue;
        ++fired;
        return PlayBullet(id);
    }
}

void FightBullets::PlayBullet(int id) {
    const auto row = Table::FightBullet.Get(id);
    if (!row) return Logger::Error("bullet data Mising id + {0}", id);
    // Counted before the routine is ordered, so that IsEmpty is false during the delay and the end
    // waits.
    ++mFiring;
    mAction.Wake();
    mAction.Order(FightAction::Until::AnyReset,
                  PlayBulletEx(mAction.shared_from_this(), mAction.CurrentRun(), row, mRemovals));
}

engine::Routine FightBullets::PlayBulletEx(std::shared_ptr<FightAction> action, std::shared_ptr<FightRun> run,
                                           std::shared_ptr<const FightBulletRecord> row, unsigned removals) {
    if (row->Delay > 0) co_await engine::Seconds(row->Delay);
    FightBullets& bullets = action->bullets;
    const auto isRemoved = [&] { return bullets.mRemovals != removals; };
    // RemoveAll has set mFiring to 0 already; lowering it here would take away a point that began
    // since.
    if (isRemoved()) co_return run->request.LoseHits();
    if (row->TargetIsPerson == 0 && run->HasPoint()) {
        bullets.Fire(run, row, {.from = PlaceOf(*action->Player(), row->Mount), .to = {run->posX, 0, run->posZ}});
    } else if (row->TargetIsPerson == 1) {
        const std::vector<std::uint64_t> targets = run->Targets();
        ++run->hitPoints;
        const int count = std::max(static_cast<int>(run->multiBullet.size()), 1);
        float length = 0;
        bool isFirst = true;
        for (const std::uint64_t id : targets)
            for (int i = 0; i < count; ++i) {
                // The first bullet flies at once, and each later try waits a frame: two targets
                // with three entries need five waits. Bullets may be removed during a wait, hence
                // the test after it.
                if (!isFirst) co_await engine::NextFrame();
                if (isRemoved()) co_return run->request.LoseHits();
                // Targets that are gone by now, or have another id, are passed over.
                FightAction* target = FightAction::Of(id);
                if (!target) {
                    run->request.LoseHits();
                    break;
                }
                isFirst = false;
                const glm::vec3 from = PlaceOf(*action->Player(), row->Mount), to = PlaceOf(*target->Player(), 0);
                const float way = glm::distance(from, to);
                // The first way longer than 0 is the measure: ways of 10 and 15 give lenPer 1 and
                // 1.5. A way of 0 gets 1, because PlayBullet divides by it.
                if (length == 0) length = way;
                bullets.Fire(run, row,
                             {.from = from,
                              .to = to,
                              .target = target->shared_from_this(),
                              .multi = run->multiBullet.empty() ? -1 : run->multiBullet[static_cast<std::size_t>(i)],
                              .angle = static_cast<float>(360 / count * i),
                              .lenPer = way > 0 ? way / length : 1});
            }
    } else {
        run->request.LoseHits();
    }
    // Bullets that ended while others were still to come found mFiring above 0 and told nothing,
    // so the end is looked for once more.
    --bullets.mFiring;
    bullets.CheckOver();
}

void FightBullets::Fire(const std::shared_ptr<FightRun>& run, const std::shared_ptr<const FightBulletRecord>& row,
                        const FightBullet::Aim& aim) {
    const auto bullet = std::make_shared<FightBullet>(mAction, run, row, aim);
    // Listed before it plays, because a bullet that cannot fly takes itself off the list within
    // Play.
    curBulletList.push_back(bullet);
    bullet->Play();
}

void FightBullets::Update() {
    // Goes from the back, so that a bullet dropping out does not shift those still to run. The
    // test of i covers a list emptied by RemoveAll, and the copied pointer keeps the bullet alive
    // through its call.
    for (std::size_t i = curBulletList.size(); i-- > 0;) {
        if (i >= curBulletList.size()) continue;
        const auto bullet = curBulletList[i];
        bullet->BulletRun();
    }
}

void FightBullets::OnBulletDestroy(const FightBullet& bullet) {
    std::erase_if(curBulletList, [&](const auto& one) { return one.get() == &bullet; });
    CheckOver();
}

void FightBullets::CheckOver() {
    if (IsEmpty() && mAction.Player()) mAction.end.PlayOverToLua();
}

void FightBullets::RemoveAll() {
    mFiring = 0;
    ++mRemovals;
    // The list is emptied before the bullets are removed, so that a call made from RemoveSelf
    // finds none of them in it.
    for (const auto& bullet : std::exchange(curBulletList, {})) bullet->RemoveSelf();
}

}  // namespace client
