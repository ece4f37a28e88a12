#pragma once

#include <functional>
#include <utility>

#include "engine/base/Signal.h"

namespace engine {

/// Something that takes a while: a bundle, an asset, a scene, a web request. Belongs to the main thread.
class Operation {
public:
    virtual ~Operation() = default;

    bool IsDone() const { return mDone; }
    /// 0 to 1.
    virtual float Progress() const { return mDone ? 1.0f : 0.0f; }
    /// Does the rest at once and returns when it is done.
    virtual void Finish() = 0;
    /// Whether the next step can run without waiting for other threads. Asked in each frame until the operation is
    /// done.
    virtual bool IsReady() { return true; }
    /// Does a step, short enough for a frame. True when it was the last.
    virtual bool Advance() {
        Finish();
        return true;
    }
    /// Operations that keep their order end in the order in which they began.
    virtual bool KeepsOrder() const { return false; }

    /// Told once, when it is done; at once for one that is done already.
    void WhenDone(std::function<void()> handler) {
        if (mDone) return handler();
        mCompleted.Add(SignalKey(this, mHandlers++), std::move(handler));
    }

protected:
    void Complete() {
        if (mDone) return;
        mDone = true;
        std::exchange(mCompleted, {})();  // a handler may let go of the operation itself
    }

private:
    friend class Loop;

    bool mDone = false;
    int mHandlers = 0;
    Signal<> mCompleted;
};

}  // namespace engine
