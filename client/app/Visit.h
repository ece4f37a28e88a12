#pragma once

#include <string>

#include "client/app/Touches.h"

namespace engine {
class Loop;
}

namespace client {

struct Options;

/// Stands in for the player: has the scripts open a place, and plays touches there. Scripts define OpenPlace(name),
/// which raises an error for an unknown name, and IsPlaceOpen().
class Visit {
public:
    /// Throws when the touches cannot be read. Works in every frame of the loop, which must not run on without it.
    Visit(engine::Loop& loop, const Options& options, bool isWatched);

    /// Frames and touches count from then on. A run that opens no place is there from the start.
    bool IsThere() const { return mState == State::There; }
    /// The place is not known, or took too long in a run that nobody watches. The loop quits then.
    bool HasFailed() const { return mState == State::Failed; }

private:
    enum class State { Starting, Opening, There, Failed };

    void Advance();
    void Open();
    void Fail();

    std::string mPlace;
    bool mIsWatched;
    State mState;
    /// Of the touches, since it is there.
    double mSeconds = 0;
    Touches mTouches;
};

}  // namespace client
