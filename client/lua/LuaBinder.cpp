/*
 * Collects the host tables that other code provides and registers them in a script state. Bind
 * sees only what has been provided by then, so Provide has to come first. Addresses are kept, not
 * copies, so the tables must outlive their use here.
 */
#include "client/lua/LuaBinder.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr std::string_view Names[] = {"scenefunction",    "soundfunction",    "windowfunction",    "EngineFunction",
                                      "TimelineFunction", "CameraFunction",   "CharacterFunction", "FightFunction",
                                      "UIFunction",       "CallCardFunction", "SDKFunction"};

std::vector<const HostTable*> provided;

}  // namespace

void LuaBinder::Provide(const HostTable& rows) {
    if (std::ranges::find(Names, rows.name) == std::end(Names))
        throw std::invalid_argument("no script table " + std::string(rows.name));
    // Compared by address: providing the same table twice has no effect, while two tables with one
    // name both stay.
    if (std::ranges::find(provided, &rows) == provided.end()) provided.push_back(&rows);
}

const std::vector<const HostTable*>& LuaBinder::Provided() {
    return provided;
}

void LuaBinder::Bind(LuaState& state) {
    const double start = engine::Time().Real();
    // Goes by the order of Names, then by the order of providing, so of two equal function names
    // in one script table the one provided later wins.
    for (const std::string_view table : Names)
        for (const HostTable* rows : provided)
            if (rows->name == table) Register(state, *rows);
    Logger::Debug("Register lua type cost time: {0}", static_cast<float>(engine::Time().Real() - start));
}

}  // namespace client
