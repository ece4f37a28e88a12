#pragma once

#include "engine/math/Types.h"

namespace client {

/// The colours that content goes by. Those that Init leaves out stay clear until somebody sets them.
struct MColor {
    static constexpr engine::Color Unset{0, 0, 0, 0};
    static inline engine::Color red = Unset, green = Unset, greenlight = Unset, grey = Unset, white = Unset,
                                yellow = Unset, blue = Unset, magenta = Unset, cyan = Unset, clear = Unset,
                                black = Unset, purple = Unset, orange = Unset;

    static void Init() {
        magenta = {1, 0, 1, 1};
        cyan = {0, 1, 1, 1};
        clear = {0, 0, 0, 0};
        black = {0, 0, 0, 1};
        yellow = {1, 0.92156863f, 0.015686275f, 1};
    }
};

}  // namespace client
