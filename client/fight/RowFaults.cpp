/*
 * Checks the names and numbers in an action's row against the animator and the tables, and logs
 * what has no match. It changes nothing in the run, so the action goes on with its faults. Each
 * finding becomes a complete line of text, and that text decides whether it was logged before.
 */
#include "client/fight/RowFaults.h"

#include <algorithm>
#include <set>
#include <string>

#include "client/core/Logger.h"
#include "client/fight/FightRun.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/animate/Animator.h"
#include "engine/base/Format.h"

namespace client {
namespace {

void TellOnce(const std::string& line) {
    // The whole line is the key: the same state missing for rows 7 and 8 gives two lines, a replay
    // of row 7 none.
    static std::set<std::string> told;
    if (told.insert(line).second) Logger::Error("{0}", line);
}

}  // namespace

void TellRowFaults(const FightRun& run, const engine::Animator& animator) {
    const FightActionData& data = *run.fightActionData;
    const int id = run.data->Id;
    // "inplace" passes even if the animator has no parameter of that name.
    const auto isKnown = [&](const std::string& name) {
        return name == "inplace" || std::ranges::any_of(animator.Parameters(),
                                                        [&](const auto& parameter) { return parameter.name == name; });
    };
    for (const auto& entry : data.attList)
        for (const auto& [name, value] : entry)
            if (!isKnown(name))
                TellOnce(engine::Format("FightAttAction[{0}] ActStr: {1} has no parameter \"{2}\"",
                                        {id, animator.Controller()->AssetName(), name}));
    const auto check = [&](const std::string& state) {
        // Pictures may come before the first animation.
        if (!TableHelper::IsFightAniState(state) && state != run.data->SkillBeginPic)
            TellOnce(engine::Format("FightAttAction[{0}]: \"{1}\" is no state in FightAniState", {id, state}));
    };
    // A state named both here and in bulletList yields the same text, so it is logged once.
    for (const std::string& state : data.States()) check(state);
    for (const auto& [state, bullets] : data.bulletList) check(state);
    // Without the one that leads back to the usual camera, the action would never end.
    for (const auto& [state, cameras] : data.camList)
        for (const int camera : cameras)
            if (!Table::FightCameraEx.Get(camera))
                TellOnce(engine::Format("FightAttAction[{0}] CamStr: FightCameraEx has no row {1}", {id, camera}));
}

}  // namespace client
