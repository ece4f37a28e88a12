#pragma once

#include <functional>

/// What the graphics driver is asked during some work.
struct DriverCalls {
    int all = 0;
    /// Those that draw, or bring something that is not there yet: another number, picture or state. The rest only
    /// choose where the next one goes, or repeat what was said before.
    int needed = 0;
};

/// While one lives, the driver draws nothing: what a frame takes is our own work, and that of compiling.
class NothingDrawn {
public:
    NothingDrawn();
    ~NothingDrawn();
    NothingDrawn(const NothingDrawn&) = delete;
    NothingDrawn& operator=(const NothingDrawn&) = delete;
};

/// Knows only what it saw in the last work that it counted, so the first one seems to need more.
DriverCalls CountDriverCalls(const std::function<void()>& work);
