#pragma once

#include <algorithm>

namespace client {

/// Counts those who have begun their part of an action and not ended it: the last one tells the scripts.
class FightActionManager {
public:
    static void OnResetData() { gActionCount = 0; }
    static void OnActionStartBack() { ++gActionCount; }
    static void OnActionOverBack() { gActionCount = std::max(gActionCount - 1, 0); }
    static bool ActionIsOver() { return gActionCount == 0; }

private:
    static inline int gActionCount = 0;
};

}  // namespace client
