#pragma once

#include <cstdint>

#include "engine/object/Ref.h"

namespace engine {

/// How far an object is on its way out.
enum class Life : std::uint8_t {
    Living,
    Dying,   ///< asked to go at the end of this frame: it still runs
    Ending,  ///< hears its last hooks: it never runs again
    Gone     ///< its memory waits for the end of the frame
};

/// The base of everything that a Ref can name: nodes and components. Belongs to the main thread.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    /// Never reused.
    std::uint32_t Id() const { return mId; }
    /// Asked to go at the end of this frame. References still hold, searches pass it over.
    bool IsDying() const { return mLife != Life::Living; }
    /// Nothing names it any more; only its memory is still there.
    bool IsGone() const { return mLife == Life::Gone; }

protected:
    Object();

private:
    friend class Node;
    friend class RefBase;
    friend class World;

    /// From here on every reference to it is empty, although its memory may stay until the frame ends.
    void Forget();

    std::uint32_t mIndex;
    std::uint32_t mId;
    Life mLife = Life::Living;
};

}  // namespace engine
