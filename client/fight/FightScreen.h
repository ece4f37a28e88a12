#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/fight/FightRun.h"
#include "client/resources/LoadTicket.h"
#include "engine/run/Routine.h"

namespace client {

class FightAction;

/// Effects of an object's actions on the whole picture and on time: shakes, tone mapping, blurs, slow motion.
class FightScreen {
public:
    explicit FightScreen(FightAction& action) : mAction(action) {}

    /// Loads what the shakes of the present run name.
    void OnInitShakeCurve();
    void PlayShake(const ShakeParentData& shake, const std::shared_ptr<const ShakeCurves>& curves);
    void PlayACES(const ACESData& data);
    void PlayRadialBlur(const RadialBlurData& data);
    void PlaySlowDown(const SlowDownData& data);

    /// The tones that this object's actions have opened close.
    void GiveBack();
    /// The picture has no blur and no tones any more, whoever brought them.
    void Reset();

private:
    using Run = std::shared_ptr<const FightRun>;

    static engine::Routine RunShake(ShakeChildData shake, std::shared_ptr<const ShakeCurves> curves);
    static engine::Routine RunACES(std::shared_ptr<FightAction> action, Run run, ACESData data);
    static engine::Routine RunRadialBlur(Run run, RadialBlurData data);
    static engine::Routine RunSlowDown(SlowDownData data);

    FightAction& mAction;
    int mOpenTones = 0;
    /// All that this object's actions have named so far: the next strike need not read them again.
    std::map<std::string, LoadTicket> mCurves;
};

}  // namespace client
