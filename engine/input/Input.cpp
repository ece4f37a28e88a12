/*
 * Turns SDL's window events into InputEvents and deals them out to frames. Handle and Push only
 * append to one queue; played events and cancelled touches go through it too. NextFrame readies
 * both states, then takes events from the front while they fit, applies each to mAll and, unless
 * something over the game keeps it, to the inherited state that the game reads. The first event
 * that does not fit holds back all behind it, which keeps their order.
 */
#include "engine/input/Input.h"

#include <SDL.h>

#include <algorithm>
#include <map>

#include "engine/platform/Device.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

using Kind = InputEvent::Kind;

constexpr int MouseFinger = -1, MirroredFinger = -2;

/// From shares of the window, counted from its top left, to our pixels.
glm::vec2 ScreenPoint(float x, float y) {
    const Device& device = ThisDevice();
    return {x * static_cast<float>(device.screenWidth), (1 - y) * static_cast<float>(device.screenHeight)};
}

// The window may count in other units than the screen's pixels, so the mouse goes by shares: 250,
// 100 in a window of 1000 by 500 is 500, 800 on a screen of 2000 by 1000. If the window is not
// found, the screen's size serves; a size of 0 counts as 1 to avoid dividing by it.
glm::vec2 MousePoint(std::uint32_t window, int x, int y) {
    int width = ThisDevice().screenWidth;
    int height = ThisDevice().screenHeight;
    if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &width, &height);
    return ScreenPoint(static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                       static_cast<float>(y) / static_cast<float>(std::max(height, 1)));
}

Key KeyOf(SDL_Keycode code) {
    static constexpr std::pair<SDL_Keycode, Key> table[] = {
        {SDLK_AC_BACK, Key::Escape},    {SDLK_KP_ENTER, Key::Return}, {SDLK_LEFT, Key::Left},
        {SDLK_RIGHT, Key::Right},       {SDLK_UP, Key::Up},           {SDLK_DOWN, Key::Down},
        {SDLK_HOME, Key::Home},         {SDLK_END, Key::End},         {SDLK_PAGEUP, Key::PageUp},
        {SDLK_PAGEDOWN, Key::PageDown}, {SDLK_INSERT, Key::Insert},   {SDLK_LSHIFT, Key::Shift},
        {SDLK_RSHIFT, Key::Shift},      {SDLK_LCTRL, Key::Control},   {SDLK_RCTRL, Key::Control},
        {SDLK_LALT, Key::Alt},          {SDLK_RALT, Key::Alt},
    };
    // SDL gives these keys their ASCII code, as Key does: 'a' is 97 in both.
    if (code > 0 && code < 128) return Key(code);
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(static_cast<int>(Key::F1) + code - SDLK_F1);
    for (const auto& [theirs, ours] : table)
        if (theirs == code) return ours;
    return Key::None;
}

Orientation OrientationOf(int theirs) {
    switch (theirs) {
        case SDL_ORIENTATION_LANDSCAPE:
            return Orientation::LandscapeLeft;
        case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
            return Orientation::LandscapeRight;
        case SDL_ORIENTATION_PORTRAIT:
            return Orientation::Portrait;
        case SDL_ORIENTATION_PORTRAIT_FLIPPED:
            return Orientation::PortraitUpsideDown;
        default:
            return Orientation::Unknown;
    }
}

bool HasLeft(const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
}

/// Gives a text, or makes a letter or sign with the text that follows.
bool IsCharacter(const InputEvent& event) {
    return event.kind == Kind::Text || event.key == Key::Shift || (event.key >= Key::Space && event.key < Key::Delete);
}

/// What is typed next may go elsewhere.
bool EndsTyping(const InputEvent& event) {
    return event.kind == Kind::KeyDown &&
           (event.key == Key::Return || event.key == Key::Escape || event.key == Key::Tab);
}

}  // namespace

Input& Input::Current() {
    static Input input;
    return input;
}

void Input::Handle(const SDL_Event& event) {
    const auto touch = [&](Kind kind) {
        // A mouse that pretends to be a finger is heard as a mouse already.
        if (event.tfinger.touchId == SDL_MOUSE_TOUCHID) return;
        Push({.kind = kind,
              .finger = static_cast<int>(event.tfinger.fingerId),
              .position = ScreenPoint(event.tfinger.x, event.tfinger.y)});
    };
    const auto button = [&](Kind kind) {
        // SDL also makes mouse events out of touches; those are heard as fingers already.
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return;
        PushMouse(kind, MousePoint(event.button.windowID, event.button.x, event.button.y));
    };
    switch (event.type) {
        case SDL_FINGERDOWN:
            return touch(Kind::TouchBegan);
        case SDL_FINGERMOTION:
            return touch(Kind::TouchMoved);
        case SDL_FINGERUP:
            return touch(Kind::TouchEnded);
        case SDL_MOUSEBUTTONDOWN:
            return button(Kind::TouchBegan);
        case SDL_MOUSEBUTTONUP:
            return button(Kind::TouchEnded);
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return;
            return PushMouse(event.motion.state & SDL_BUTTON_LMASK ? Kind::TouchMoved : Kind::Hover,
                             MousePoint(event.motion.windowID, event.motion.x, event.motion.y));
        case SDL_MOUSEWHEEL:
            return Push({.kind = Kind::Scroll, .position = {event.wheel.preciseX, event.wheel.preciseY}});
        case SDL_KEYDOWN:
            return Push(
                {.kind = event.key.repeat ? Kind::KeyRepeat : Kind::KeyDown, .key = KeyOf(event.key.keysym.sym)});
        case SDL_KEYUP:
            return Push({.kind = Kind::KeyUp, .key = KeyOf(event.key.keysym.sym)});
        case SDL_TEXTINPUT:
            return Push({.kind = Kind::Text, .text = event.text.text});
        case SDL_SENSORUPDATE:
            if (SDL_SensorGetType(SDL_SensorFromInstanceID(event.sensor.which)) != SDL_SENSOR_GYRO) return;
            return Push({.kind = Kind::Rotation,
                         .rotation = {event.sensor.data[0], event.sensor.data[1], event.sensor.data[2]}});
        case SDL_DISPLAYEVENT:
            if (event.display.event == SDL_DISPLAYEVENT_ORIENTATION)
                ThisDevice().orientation = OrientationOf(event.display.data1);
    }
}

void Input::PushMouse(Kind kind, glm::vec2 position) {
    // Settled when the button goes down: letting go of Control during a drag must not leave the
    // second finger without its end.
    if (kind == Kind::TouchBegan) mIsMirrored = mAll.IsHeld(Key::Control);
    Push({.kind = kind, .finger = MouseFinger, .position = position});
    if (!mIsMirrored || kind == Kind::Hover) return;
    const glm::vec2 screen(ThisDevice().screenWidth, ThisDevice().screenHeight);
    // On a screen of 1000 by 800 a mouse at 300, 200 has its other finger at 700, 600.
    Push({.kind = kind, .finger = MirroredFinger, .position = screen - position});
}

void Input::CancelTouches() {
    // Also touches whose beginning still waits for its frame.
    std::map<int, glm::vec2> held;
    for (const Touch& touch : mAll.mTouches)
        if (!HasLeft(touch)) held[touch.finger] = touch.position;
    // Gone through in order, so that a finger which lifts and comes down again while waiting
    // counts as held. The map gives each finger one cancel.
    for (const InputEvent& event : mWaiting) {
        if (event.kind == Kind::TouchBegan) held[event.finger] = event.position;
        if (event.kind == Kind::TouchEnded || event.kind == Kind::TouchCancelled) held.erase(event.finger);
    }
    // Joins the end of the queue: the touches end in a coming frame, not during this call.
    for (const auto& [finger, place] : held) Push({.kind = Kind::TouchCancelled, .finger = finger, .position = place});
}

void Input::Play(std::vector<std::vector<InputEvent>> frames) {
    for (auto& frame : frames) mPlayed.push_back(std::move(frame));
}

void Input::RunIn(Loop& loop) {
    loop.Add(Phase::Input, [this, &loop] {
        TakeWindowEvents(loop);
        NextFrame();
    });
}

void Input::TakeWindowEvents(Loop& loop) {
    const std::uint32_t ticks = SDL_GetTicks();
    const double now = Time().Real(), asked = std::exchange(mAsked, now);
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // Handle and CancelTouches may add none, one or several events; those behind this mark get
        // the time of the window event in place of the one from Push.
        const std::size_t known = mWaiting.size();
        if (event.type == SDL_QUIT) loop.Quit();
        if (event.type == SDL_APP_WILLENTERBACKGROUND) loop.Pause(true);
        if (event.type == SDL_APP_DIDENTERFOREGROUND) loop.Pause(false);
        Handle(event);
        const bool isMinimized = event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MINIMIZED;
        if (isMinimized || event.type == SDL_APP_WILLENTERBACKGROUND) CancelTouches();

        // On a phone events come by themselves and know their time. Others were fetched just now, and are as old as the
        // last frame at most.
        const auto age = static_cast<std::int32_t>(ticks - event.common.timestamp);
        // The signed difference stays right when the 32-bit counter wraps. With ticks at 5000 and
        // a stamp of 4980 the event lies 0.02 seconds before now; without an age its two times are
        // the last poll and this one.
        const Moment moment = age > 0 ? Moment{now - age / 1000.0, now - age / 1000.0} : Moment{asked, now};
        for (std::size_t i = known; i < mWaiting.size(); ++i) mWaiting[i].moment = moment;
    }
}

void Input::Push(InputEvent event) {
    if (!event.moment) event.moment = Moment{Time().Real(), Time().Real()};
    mWaiting.push_back(std::move(event));
}

void Input::NextFrame() {
    const Moment now{Time().Real(), Time().Real()};
    mAll.Begin(now);
    Begin(now);
    if (!mPlayed.empty()) {
        for (InputEvent& event : mPlayed.front()) Push(std::move(event));
        mPlayed.pop_front();
    }
    // After Begin no touch is new or gone and no event is noted, so the first one always fits and
    // the queue cannot get stuck.
    while (!mWaiting.empty() && Fits(mWaiting.front())) {
        InputEvent event = std::move(mWaiting.front());
        mWaiting.pop_front();
        // Read before the event is applied: a Shift that went down earlier in this frame counts,
        // but not for its own press.
        event.withShift = mAll.mHeld.contains(Key::Shift);
        event.withControl = mAll.mHeld.contains(Key::Control);
        if (event.kind == Kind::Rotation) ApplyRotation(event.rotation);
        mAll.Apply(event);
        // Ask this once for each event, as it keeps track of the covered fingers, and after mAll
        // has the newest pointer, which a scroll is judged by.
        if (ReachesGame(event)) Apply(event);
    }
}

// Judges by mAll, whatever the game hears. Down, move, move and up of one finger in a single poll
// take three frames: the down, both moves together, the up.
bool Input::Fits(const InputEvent& event) const {
    const auto touch = std::ranges::find(mAll.mTouches, event.finger, &Touch::finger);
    const bool known = touch != mAll.mTouches.end();
    switch (event.kind) {
        // The end of a finger's last touch has to be seen for a frame before the same finger may
        // come down again.
        case Kind::TouchBegan:
            // Widgets hear touches before keys: what was typed would miss its text field.
            return (!known || !HasLeft(*touch)) && std::ranges::none_of(mAll.mEvents, [](const InputEvent& before) {
                       return before.kind == Kind::KeyDown || before.kind == Kind::Text;
                   });
        case Kind::TouchMoved:
            return !known || touch->phase != TouchPhase::Began;
        case Kind::TouchEnded:
        case Kind::TouchCancelled:
            // Waits behind a move as well, because a touch shows one phase in a frame. A second
            // end changes no touch and may pass.
            return !known || touch->phase == TouchPhase::Stationary || HasLeft(*touch);
        case Kind::KeyDown:
        case Kind::KeyUp:
        case Kind::Text:
            return FitsTyping(event);
        default:
            return true;
    }
}

bool Input::FitsTyping(const InputEvent& event) const {
    // While the game has the keys, 'a' and Return share a frame and a 'b' behind them waits. While
    // the cover takes them, 'a' and its text share one, but Backspace waits for the next, and its
    // release for the one after.
    return std::ranges::none_of(mAll.mEvents, [&](const InputEvent& before) {
        if (before.kind != Kind::KeyDown && before.kind != Kind::KeyUp && before.kind != Kind::Text) return false;
        // The immediate GUI takes the characters of a frame before its other keys, and hears those once.
        return mCover.takesKeys ? !IsCharacter(before) || !IsCharacter(event) : EndsTyping(before);
    });
}

bool Input::IsCovered(glm::vec2 point) const {
    return std::ranges::any_of(mCover.places, [&](const Rect& place) { return place.Contains(point); });
}

bool Input::ReachesGame(const InputEvent& event) {
    switch (event.kind) {
        case Kind::TouchBegan:
            // Decided where the touch begins and kept until it ends: a drag that leaves the cover
            // stays hidden from the game, one that enters it is still heard.
            if (IsCovered(event.position)) mCoveredFingers.insert(event.finger);
            return !mCoveredFingers.contains(event.finger);
        case Kind::TouchMoved:
            return !mCoveredFingers.contains(event.finger);
        case Kind::TouchEnded:
        case Kind::TouchCancelled:
            return mCoveredFingers.erase(event.finger) == 0;
        case Kind::Scroll:
            return !IsCovered(mAll.mPointer.position);
        case Kind::KeyDown:
        case Kind::KeyRepeat:
        case Kind::Text:
            // KeyUp is not among these: a key that was held when the cover took the keys would
            // otherwise stay down for the game.
            return !mCover.takesKeys;
        default:
            return true;
    }
}

void InputState::Begin(const Moment& now) {
    // Touches that left stay listed until here, so the whole frame can see them go.
    std::erase_if(mTouches, HasLeft);
    for (Touch& touch : mTouches) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {0, 0};
        touch.now = now;
    }
    mPointer.pressed = mPointer.released = mPointer.cancelled = false;
    mScroll = {0, 0};
    mPressed.clear();
    mText.clear();
    mEvents.clear();
}

void InputState::Apply(const InputEvent& event) {
    mEvents.push_back(event);
    switch (event.kind) {
        case Kind::TouchBegan:
        case Kind::TouchMoved:
        case Kind::TouchEnded:
        case Kind::TouchCancelled:
            return ApplyTouch(event);
        case Kind::Hover:
            // While a finger leads the pointer, a mouse passing by does not pull it away.
            if (!mPrimary) mPointer.position = event.position;
            return;
        case Kind::Scroll:
            mScroll += event.position;
            return;
        case Kind::KeyDown:
            if (mHeld.insert(event.key).second) mPressed.insert(event.key);
            return;
        case Kind::KeyUp:
            // It stays in mPressed, so a key that went down and up in one frame still counts as
            // held for that frame.
            mHeld.erase(event.key);
            return;
        case Kind::Text:
            mText += event.text;
            return;
        case Kind::KeyRepeat:
        case Kind::Rotation:
            return;
    }
}

void InputState::ApplyTouch(const InputEvent& event) {
    auto touch = std::find_if(mTouches.begin(), mTouches.end(),
                              [&](const Touch& known) { return known.finger == event.finger && !HasLeft(known); });
    if (event.kind == Kind::TouchBegan) {
        if (touch != mTouches.end()) return;
        mTouches.push_back({.finger = event.finger,
                            .phase = TouchPhase::Began,
                            .position = event.position,
                            .isFirst = !mPrimary,
                            .began = *event.moment,
                            .now = *event.moment});
        if (mPrimary) return;
        mPrimary = event.finger;
        // Keeps released: when one finger leaves and another comes in the same frame, the pointer
        // reports both.
        mPointer = {.position = event.position, .held = true, .pressed = true, .released = mPointer.released};
        return;
    }
    // So it is with the real lift of a finger after CancelTouches: the event is listed but changes
    // no touch.
    if (touch == mTouches.end()) return;
    touch->phase = event.kind == Kind::TouchMoved   ? TouchPhase::Moved
                   : event.kind == Kind::TouchEnded ? TouchPhase::Ended
                                                    : TouchPhase::Cancelled;
    // Added up before the position moves on: going from 100 to 104 and then 110 gives 4 + 6 = 10.
    touch->delta += event.position - touch->position;
    touch->position = event.position;
    touch->now = *event.moment;
    if (mPrimary != event.finger) return;
    mPointer.position = event.position;
    if (!HasLeft(*touch)) return;
    mPointer.held = false;
    mPointer.released = true;
    mPointer.cancelled = touch->phase == TouchPhase::Cancelled;
    // Fingers that are still down do not inherit the pointer; the next touch that begins does.
    mPrimary.reset();
}

void Input::ApplyRotation(glm::vec3 rate) {
    const double now = Time().Real();
    // Events may still wait when the gyroscope goes off. With an interval of 0.1, a rate taken at
    // 1.00 keeps out one at 1.05 but not one at 1.12; a time of -1 lets the first in at once.
    if (!mGyroscope || (mRotationTime >= 0 && now - mRotationTime < mGyroscopeInterval)) return;
    mRotationTime = now;
    mRotation = rate;
}

void Input::UpdateKeyboard(bool& wantsText, bool on) {
    // Writes through the reference first, so that the choice at the end sees the new wish.
    const bool isNew = std::exchange(wantsText, on) != on;
    // The player may have put the keyboard away, and taps the field to get it back.
    const bool isTapped = on && std::ranges::count(mAll.mTouches, TouchPhase::Began, &Touch::phase) > 0;
    if (!isNew && !isTapped) return;
    // Real keys always give their text: on a slow device some are pressed before the frame that chooses the field.
    if (!SDL_HasScreenKeyboardSupport()) return;
    // Either wish is enough to keep the keyboard: it goes away when both are off.
    mWantsText || mWantsTextOverGame ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Input::SetGyroscope(bool on) {
    // SDL counts the starts of a subsystem and wants a quit for each, so repeated calls must not
    // get through.
    if (on == mGyroscope) return;
    mGyroscope = on;
    mRotation = {0, 0, 0};
    mRotationTime = -1;
    if (!on) return SDL_QuitSubSystem(SDL_INIT_SENSOR);
    SDL_InitSubSystem(SDL_INIT_SENSOR);
    for (int i = 0; i < SDL_NumSensors(); ++i)
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) SDL_SensorOpen(i);
}

}  // namespace engine
