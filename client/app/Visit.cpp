#include "client/app/Visit.h"

#include <algorithm>

#include "client/app/Options.h"
#include "client/app/StartupLogic.h"
#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "engine/run/Loop.h"

namespace client {
namespace {

/// Loading, signing in and opening take seconds even on a busy machine.
constexpr double LongestWay = 60;
/// Touches wait for slower frames: what one of them opens needs a few frames to be there for the next.
constexpr float LongestFrame = 0.08f;

bool IsPlaceOpen() {
    static constexpr const char* name = "IsPlaceOpen";
    LuaState* scripts = LuaManager::State();
    return scripts && scripts->Ask(TarvoLua::instance().GetFunction(name), {"{0}: {1}", name});
}

}  // namespace

Visit::Visit(engine::Loop& loop, const Options& options, bool isWatched)
    : mPlace(options.place), mIsWatched(isWatched), mState(mPlace.empty() ? State::There : State::Starting) {
    if (!options.touches.empty()) mTouches = Touches(options.touches, options.height);
    // Before the input of the same frame is taken.
    loop.Add(
        engine::Phase::Input, [this] { Advance(); }, -1);
}

void Visit::Advance() {
    const double now = engine::Time().Real();
    if (mState == State::Starting && LuaManager::State() && !StartupLogic::Instance) Open();
    if (mState == State::Opening && IsPlaceOpen()) mState = State::There;
    if (mState == State::There) return mTouches.Play(mSeconds += std::min(engine::Time().unscaledDelta, LongestFrame));
    if (mState != State::Failed && !mIsWatched && now > LongestWay) {
        Logger::Error("{0} has not opened after a minute.", mPlace);
        Fail();
    }
}

void Visit::Open() {
    mState = State::Opening;
    if (!TarvoLua::instance().CallLua("OpenPlace", mPlace)) Fail();
}

void Visit::Fail() {
    mState = State::Failed;
    engine::Loop::Current().Quit();
}

}  // namespace client
