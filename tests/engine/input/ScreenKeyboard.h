#pragma once

#include <SDL_keyboard.h>

/// The keyboard of a phone, in place of the library's. The player may put it away at any time.
inline bool isKeyboardShown = false;

// One file of a program includes this.
SDL_bool SDL_HasScreenKeyboardSupport() {
    return SDL_TRUE;
}
void SDL_StartTextInput() {
    isKeyboardShown = true;
}
void SDL_StopTextInput() {
    isKeyboardShown = false;
}
