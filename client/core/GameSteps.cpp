/*
 * Keeps one callable for each game step in a table and runs it on request, alone or as part of a
 * range in enum order. A step whose work is not set is skipped.
 */
#include "client/core/GameSteps.h"

#include <array>
#include <boost/describe/enum_to_string.hpp>
#include <utility>

#include "engine/base/Log.h"

namespace client {
namespace {

auto& Table() {
    static std::array<GameSteps::Work, static_cast<std::size_t>(GameStep::Count)> table;
    return table;
}

}  // namespace

void GameSteps::Set(GameStep step, Work work) {
    Table()[static_cast<std::size_t>(step)] = std::move(work);
}

void GameSteps::Run(GameStep step, Game& game) {
    if (const Work& work = Table()[static_cast<std::size_t>(step)]) work(game);
}

// Both ends are included. The try block sits inside the loop, so a step that throws is logged by
// its name and the next one still runs.
void GameSteps::RunGuarded(GameStep first, GameStep last, Game& game) {
    for (int step = static_cast<int>(first); step <= static_cast<int>(last); ++step) {
        try {
            Run(static_cast<GameStep>(step), game);
        } catch (...) {
            engine::LogCaught(boost::describe::enum_to_string(static_cast<GameStep>(step), "step"));
        }
    }
}

}  // namespace client
