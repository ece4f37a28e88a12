#pragma once

#include <chrono>
#include <functional>
#include <thread>

/// Waits for the machine, not for the game's clock.
inline bool Eventually(const std::function<bool()>& done) {
    for (int i = 0; i < 5000; ++i) {
        if (done()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}
