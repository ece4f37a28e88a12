#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/run/Clock.h"

union SDL_Event;

namespace engine {

class Loop;

/// Keys that print something are named by it, in lower case: Key('a').
enum class Key : int {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,  ///< also the back key of a phone
    Space = 32,
    Delete = 127,
    Left = 256,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    Insert,
    Shift,
    Control,
    Alt,
    F1,
    F12 = F1 + 11
};

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

/// Points are pixels from the bottom left of the screen.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Stationary;
    glm::vec2 position{0};
    /// Since the frame before.
    glm::vec2 delta{0};
    /// The pointer follows it.
    bool isFirst = false;
    /// When it came down, and when it was last heard of.
    Moment began, now;

    float HeldFor() const { return static_cast<float>(now.Since(began)); }
};

/// The mouse, or the finger that came first.
struct Pointer {
    glm::vec2 position{0};
    bool held = false;
    bool pressed = false;
    bool released = false;
    /// The system has broken the touch off: its release is no tap.
    bool cancelled = false;
};

/// An input event of the player.
struct InputEvent {
    enum class Kind {
        TouchBegan,
        TouchMoved,
        TouchEnded,
        TouchCancelled,
        Hover,  ///< a mouse moved without a button
        Scroll,
        KeyDown,
        KeyRepeat,
        KeyUp,
        Text,
        Rotation  ///< of the device, in radians a second about its axes
    };
    Kind kind;
    int finger = 0;
    Key key = Key::None;
    /// The place of the event; for a scroll, its distance.
    glm::vec2 position{0};
    glm::vec3 rotation{0};
    std::string text;
    /// Without one it happens when it is pushed.
    std::optional<Moment> moment;
    /// Keys that are held with this one; Input fills them in.
    bool withShift = false, withControl = false;
};

/// The touches and keys of a frame, as one listener hears them.
class InputState {
public:
    /// Touches on the screen, and those that ended in this frame, in the order in which they began.
    const std::vector<Touch>& Touches() const { return mTouches; }
    const Pointer& GetPointer() const { return mPointer; }
    glm::vec2 Scroll() const { return mScroll; }

    /// At any time in this frame.
    bool IsHeld(Key key) const { return mHeld.contains(key) || IsPressed(key); }
    /// Went down in this frame.
    bool IsPressed(Key key) const { return mPressed.contains(key); }
    bool AnyHeld() const { return !mHeld.empty() || !mPressed.empty() || mPointer.held; }
    /// Text typed in this frame.
    const std::string& Text() const { return mText; }

    /// All events of this frame, in order.
    const std::vector<InputEvent>& Events() const { return mEvents; }

private:
    friend class Input;
    void Begin(const Moment& now);
    void Apply(const InputEvent& event);
    void ApplyTouch(const InputEvent& event);

    std::vector<InputEvent> mEvents;
    std::vector<Touch> mTouches;
    Pointer mPointer;
    /// The finger that the pointer follows.
    std::optional<int> mPrimary;
    glm::vec2 mScroll{0};
    std::set<Key> mHeld;
    std::set<Key> mPressed;
    std::string mText;
};

/// Samples the player's input frame by frame, and is itself what the game hears of it. A finger that goes down and up
/// between two frames is seen going down in one frame and up in the next, and later events wait with it: nothing is
/// lost or told out of order.
class Input : public InputState {
public:
    static Input& Current();

    /// Takes what concerns the player out of the window's events. With Control held, the mouse is two fingers that
    /// mirror each other at the middle of the screen.
    void Handle(const SDL_Event& event);
    void Push(InputEvent event);
    /// Breaks off all touches, as the system does when the application goes out of sight.
    void CancelTouches();
    /// Plays events back, one list in each of the next frames.
    void Play(std::vector<std::vector<InputEvent>> frames);
    /// Makes what has come the state of a new frame.
    void NextFrame();
    /// From now on the loop does that at the start of each frame, with all that the window has told. Closing the window
    /// ends the loop, and putting the application away pauses it. Minimising the window cancels the touches.
    void RunIn(Loop& loop);

    /// What lies over the game. The game hears no touch that begins in one of the places, in pixels from the bottom
    /// left, and no key while `takesKeys` is set.
    struct Cover {
        std::vector<Rect> places;
        bool takesKeys = false;
    };
    void SetCover(Cover cover) { mCover = std::move(cover); }
    /// All that the player does, for whatever lies over the game.
    const InputState& All() const { return mAll; }

    /// While off, widgets hear only of the first finger.
    void SetMultiTouch(bool on) { mMultiTouch = on; }
    /// Lets other fingers touch for a while, whatever the setting says. Each call with true needs one with false.
    void NeedMultiTouch(bool on) { mMultiTouchNeeds += on ? 1 : -1; }
    bool MultiTouch() const { return mMultiTouch || mMultiTouchNeeds > 0; }
    /// Shows the keyboard of a phone while there is something to type into, in the game or over it.
    void SetTextInput(bool on) { UpdateKeyboard(mWantsText, on); }
    void SetTextInputOverGame(bool on) { UpdateKeyboard(mWantsTextOverGame, on); }
    /// There is something to type into in the game.
    bool WantsText() const { return mWantsText; }

    void SetGyroscope(bool on);
    bool Gyroscope() const { return mGyroscope; }
    /// In seconds: RotationRate changes no more often.
    void SetGyroscopeInterval(float seconds) { mGyroscopeInterval = seconds; }
    glm::vec3 RotationRate() const { return mRotation; }

private:
    void PushMouse(InputEvent::Kind kind, glm::vec2 position);
    void TakeWindowEvents(Loop& loop);
    /// False for an event that has to wait for the next frame, because it would hide another one of this frame or be
    /// heard before it.
    bool Fits(const InputEvent& event) const;
    bool FitsTyping(const InputEvent& event) const;
    bool IsCovered(glm::vec2 point) const;
    bool ReachesGame(const InputEvent& event);
    void ApplyRotation(glm::vec3 rate);
    void UpdateKeyboard(bool& wantsText, bool on);

    std::deque<InputEvent> mWaiting;
    std::deque<std::vector<InputEvent>> mPlayed;
    /// When the window was last asked for its events.
    double mAsked = 0;

    InputState mAll;
    Cover mCover;
    /// Fingers that began over the game.
    std::set<int> mCoveredFingers;
    bool mMultiTouch = true;
    int mMultiTouchNeeds = 0;
    bool mIsMirrored = false;
    bool mWantsText = false, mWantsTextOverGame = false;

    bool mGyroscope = false;
    float mGyroscopeInterval = 0;
    double mRotationTime = -1;
    glm::vec3 mRotation{0};
};

}  // namespace engine
