#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace client {

class FightAction;
class FightEffect;
struct FightEffectRecord;
enum class MoveActionType;

/// The effects of an object's actions, rows of the table "FightEffect". They stay until their time is over or the
/// actions are reset.
class FightEffects {
public:
    explicit FightEffects(FightAction& action);
    ~FightEffects();

    /// Gives its number. `multi` chooses one of several templates, -1 for the usual one.
    int PlayEffect(int id, int multi);
    /// On the object itself, wherever the row puts it.
    void PlayDefEffect(int id, int multi);
    /// True for a chain of lightning: the scripts hear of it, and make it themselves.
    bool LeaveToScripts(const FightEffectRecord& row);
    /// Null for an unknown number.
    std::shared_ptr<FightEffect> GetEffect(int id) const;
    // Both log an unknown number.
    void SetEffectOrientation(int effectId, std::uint64_t targetObjId, int mountId);
    void SetEffectScale(int effectId, float scale, bool needShape);

    bool IsEmpty() const { return effList.empty() && mRemoved.empty(); }
    /// Once a frame.
    void Update();
    /// The object has arrived: what accompanied it runs out.
    void OnSetEffectLoop(MoveActionType moveType);
    /// Of those that hold still with the object.
    void SetSlowdownSpeed(float speed);
    void OnEffectDestroy(int id);
    void RemoveAll();

private:
    int Add(int id, int multi, bool isBullet);

    FightAction& mAction;
    std::vector<std::shared_ptr<FightEffect>> effList;
    /// In this frame.
    std::vector<std::shared_ptr<FightEffect>> mRemoved;
};

}  // namespace client
