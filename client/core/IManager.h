#pragma once

namespace client {

/// A manager that the root object runs.
class IManager {
public:
    virtual ~IManager() = default;
    virtual void Init() = 0;
    /// Forgets what belongs to the game that was played; the client goes on.
    virtual void Reset() = 0;
    /// Once a frame, with its time in seconds.
    virtual void Tick(float seconds) = 0;
    virtual void Destroy() = 0;
};

}  // namespace client
