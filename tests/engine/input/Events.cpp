/*
 * Feeds events to an Input and checks, frame by frame, what a game then sees of touches, keys,
 * text and rotation. Events come in through Play, which takes a list for each frame, through Push,
 * or as SDL events through Handle. A test then calls Next, which steps the loop and returns the
 * touches as text, and asks the Input for the rest. Tests that set the screen size copy the shared
 * Device first and put it back at their end, since it outlives them.
 */
#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/input/Keys.h"
#include "engine/platform/Device.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;
using Kind = InputEvent::Kind;

namespace {

// y stays 0, as Next prints just the x of a place.
InputEvent At(Kind kind, float x, int finger = 0) {
    return {.kind = kind, .finger = finger, .position = {x, 0}};
}
InputEvent Of(Kind kind, Key key) {
    return {.kind = kind, .key = key};
}

// The body of the constructor runs when both members are there, so the input can join the loop.
// The loop is declared first and so outlives the input.
class Events : public testing::Test {
protected:
    Events() { input.RunIn(loop); }
    /// One line for each touch: its finger, phase, place and way.
    std::string Next() {
        loop.Step(0.1f);
        std::string lines;
        // The letter is picked by the number of the phase: began, moved, still, ended, cancelled.
        // The string has to keep the order of that enum. Places are cut to whole numbers, and the
        // plus is a mere separator: finger -2 that ends at 140 after moving by -10 reads
        // "-2E140+-10".
        for (const Touch& touch : input.Touches())
            lines += std::to_string(touch.finger) + "BMSEC"[static_cast<int>(touch.phase)] +
                     std::to_string(static_cast<int>(touch.position.x)) + "+" +
                     std::to_string(static_cast<int>(touch.delta.x)) + " ";
        return lines;
    }
    Loop loop;
    Input input;
};

TEST_F(Events, ATapWithinOneFrameIsSeenDownAndThenUp) {
    // Both moves are joined into one step from 10 to 15. A begin, an end and a cancel each get a
    // frame of their own; otherwise a quick tap would be lost to code that looks once a frame. The
    // six events thus take five frames, and the next one is empty.
    input.Play({{At(Kind::TouchBegan, 10), At(Kind::TouchMoved, 12), At(Kind::TouchMoved, 15), At(Kind::TouchEnded, 15),
                 At(Kind::TouchBegan, 20), At(Kind::TouchCancelled, 20)}});
    EXPECT_EQ(Next(), "0B10+0 ");
    EXPECT_TRUE(input.GetPointer().pressed && input.GetPointer().held);
    EXPECT_EQ(Next(), "0M15+5 ");
    EXPECT_EQ(Next(), "0E15+0 ");
    EXPECT_TRUE(input.GetPointer().released && !input.GetPointer().held);
    EXPECT_EQ(Next(), "0B20+0 ");
    EXPECT_EQ(Next(), "0C20+0 ");
    EXPECT_EQ(Next(), "");
    EXPECT_FALSE(input.GetPointer().released);
}

TEST_F(Events, TheFingerThatCameFirstIsThePointer) {
    input.Play({{At(Kind::TouchBegan, 1, 7), At(Kind::TouchBegan, 2, 8)},
                {At(Kind::TouchMoved, 5, 8)},
                {At(Kind::TouchEnded, 1, 7)}});
    EXPECT_EQ(Next(), "7B1+0 8B2+0 ");
    // Finger 7 has no event in this frame, so it is reported as still.
    EXPECT_EQ(Next(), "7S1+0 8M5+3 ");
    EXPECT_EQ(input.GetPointer().position.x, 1);
    EXPECT_EQ(Next(), "7E1+0 8S5+0 ");
    EXPECT_EQ(Next(), "8S5+0 ");
    // The pointer does not pass on to finger 8, though that one is still down.
    EXPECT_FALSE(input.GetPointer().held);
}

TEST_F(Events, WithControlHeldTheMouseIsTwoFingers) {
    const Device before = ThisDevice();
    ThisDevice().screenWidth = 200;
    ThisDevice().screenHeight = 100;
    const auto mouse = [&](std::uint32_t type, int x) {
        SDL_Event event{.type = type};
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        input.Handle(event);
    };
    input.Push(Of(Kind::KeyDown, Key::Control));
    Next();
    mouse(SDL_MOUSEBUTTONDOWN, 50);
    // The second finger mirrors the first across the middle of the screen: 200 - 50 = 150, and
    // later 200 - 60 = 140. Its way is therefore -10 where the first goes +10.
    EXPECT_EQ(Next(), "-1B50+0 -2B150+0 ");
    EXPECT_TRUE(input.Touches()[0].isFirst && !input.Touches()[1].isFirst);
    // Letting go of Control during the drag must not strand the second finger: both end together,
    // and the next press is a single finger again.
    input.Push(Of(Kind::KeyUp, Key::Control));
    mouse(SDL_MOUSEBUTTONUP, 60);
    EXPECT_EQ(Next(), "-1E60+10 -2E140+-10 ");
    mouse(SDL_MOUSEBUTTONDOWN, 60);
    EXPECT_EQ(Next(), "-1B60+0 ");
    ThisDevice() = before;
}

TEST_F(Events, MinimisingTheWindowCancelsTheTouches) {
    input.Play({{{.kind = Kind::TouchBegan, .finger = 1}, {.kind = Kind::TouchBegan, .finger = 2}}});
    Next();
    // One of them has left already, and another has just come.
    input.Push({.kind = Kind::TouchEnded, .finger = 1});
    input.Push({.kind = Kind::TouchBegan, .finger = 3});
    // The three fingers are in different states here: 1 has its end waiting, 2 is down, and 3 has
    // just its begin waiting. None may be left over, or the pointer would stay held.
    input.CancelTouches();
    for (int i = 0; i < 3; ++i) Next();
    EXPECT_THAT(input.Touches(), testing::IsEmpty());
    EXPECT_FALSE(input.GetPointer().held);
}

TEST_F(Events, AFrameHoldsAllThatIsTypedUntilItMayGoElsewhere) {
    // Backspace and Return are given no text and so make just a down and an up.
    const auto type = [](Key key, const std::string& text = "") {
        std::vector<InputEvent> events{Of(Kind::KeyDown, key)};
        if (!text.empty()) events.push_back({.kind = Kind::Text, .text = text});
        events.push_back(Of(Kind::KeyUp, key));
        return events;
    };
    const auto all = [&] {
        std::vector<InputEvent> events{Of(Kind::KeyDown, Key::Shift)};
        for (const auto& one : {type(Key('a'), "A"),
                                {Of(Kind::KeyUp, Key::Shift)},
                                type(Key('n'), "n"),
                                type(Key('n'), "n"),
                                type(Key::Backspace),
                                type(Key::Return),
                                type(Key('o'), "o")})
            events.insert(events.end(), one.begin(), one.end());
        // The touch comes last, to show that it waits until the typing before it has been heard.
        events.push_back(At(Kind::TouchBegan, 1));
        events.push_back(At(Kind::TouchEnded, 1));
        return events;
    };
    input.Play({all()});
    Next();
    // The first frame goes as far as Return, after which typing may belong elsewhere, so the "o"
    // waits for the second. N counts as held although its release came in the same frame.
    EXPECT_EQ(input.Text(), "Ann");
    EXPECT_TRUE(input.IsPressed(Key('n')) && input.IsHeld(Key('n')) && input.IsPressed(Key::Return));
    const auto& events = input.Events();
    // Event 1 is the press of A under Shift, event 5 the first press of N after Shift was let go.
    // Each keeps the Shift of its own time, not that of the frame.
    EXPECT_TRUE(events[1].withShift && !events[5].withShift);
    EXPECT_EQ(Next(), "") << "widgets hear touches first";
    EXPECT_EQ(input.Text(), "o");
    EXPECT_FALSE(input.IsHeld(Key('n')));
    EXPECT_EQ(Next(), "0B1+0 ");
    Next();

    // The immediate GUI hears the characters of a frame before its keys, and each key once.
    input.SetCover({.takesKeys = true});
    input.Play({all()});
    std::vector<std::string> texts;
    // Backspace has to come after "Ann", and Return before "o", so text and keys are spread over
    // the frames. `All()` still reads what the cover takes, while `input.Text()` stays empty.
    for (int i = 0; i < 8; ++i) {
        Next();
        texts.push_back(input.All().Text() + (input.All().IsPressed(Key::Backspace) ? "<" : "") +
                        (input.All().IsPressed(Key::Return) ? "|" : ""));
    }
    EXPECT_THAT(texts, ElementsAre("Ann", "<", "", "|", "", "o", "", ""));
    EXPECT_EQ(input.Text(), "");
}

TEST_F(Events, AFingerIsMeasuredByItsOwnTimes) {
    const auto at = [](Kind kind, Moment moment) { return InputEvent{.kind = kind, .moment = moment}; };
    // HeldFor counts from the second time of the down to the first time of the up, the least that
    // surely passed. Over several frames that is 1.5 - 1.25 = 0.25; where both meet at 1.25 it is
    // 0.
    struct {
        const char* what;
        Moment down, up;
        double held;
    } const cases[] = {{"a system that knows", {1, 1}, {1.15, 1.15}, 0.15},
                       {"one that only says what has come since the last frame", {1, 1.25}, {1.25, 1.5}, 0},
                       {"over several frames", {1, 1.25}, {1.5, 1.75}, 0.25}};
    for (const auto& [what, down, up, held] : cases) {
        input.Play({{at(Kind::TouchBegan, down), at(Kind::TouchEnded, up)}});
        Next();
        Next();
        ASSERT_EQ(input.Touches().size(), 1u);
        EXPECT_NEAR(input.Touches()[0].HeldFor(), held, 1e-6) << what;
        // Lets the ended touch leave, so that the next case finds just its own.
        Next();
    }
}

TEST_F(Events, KeysAreNamedInTheOrderOfTheirValues) {
    const auto keys = KeyNames();
    // With less_equal two equal neighbours count as unsorted, so this also shows that no key is
    // listed twice.
    EXPECT_TRUE(std::ranges::is_sorted(keys, std::ranges::less_equal(), &KeyName::key));
    const auto nameOf = [&](Key key) { return std::ranges::find(keys, key, &KeyName::key)->name; };
    for (const auto& [key, name] : {std::pair(Key('/'), "Slash"),
                                    {Key('@'), "AtSign"},
                                    {Key('\\'), "Backslash"},
                                    {Key('z'), "Z"},
                                    {Key::Delete, "Delete"},
                                    {Key::Alt, "Alt"},
                                    {Key::F12, "F12"}})
        EXPECT_EQ(nameOf(key), name);
}

TEST_F(Events, TheWindowsEventsAreCountedFromTheBottomLeft) {
    const Device before = ThisDevice();
    ThisDevice().screenWidth = 200;
    ThisDevice().screenHeight = 100;
    SDL_Event down{.type = SDL_MOUSEBUTTONDOWN};
    down.button.button = SDL_BUTTON_LEFT;
    down.button.x = 50;
    down.button.y = 10;
    // SDL can send the mouse as a touch too, under this id. It must be dropped, or one click would
    // make two fingers; hence two touches below, not three.
    SDL_Event shadow{.type = SDL_FINGERDOWN};
    shadow.tfinger.touchId = SDL_MOUSE_TOUCHID;
    SDL_Event finger{.type = SDL_FINGERDOWN};
    // SDL gives fingers as fractions of the window, from the top: 0.25 * 200 = 50 across and (1 -
    // 0.75) * 100 = 25 from the bottom. The mouse comes in pixels, so its 10 becomes 100 - 10 =
    // 90.
    finger.tfinger.fingerId = 3;
    finger.tfinger.x = 0.25f;
    finger.tfinger.y = 0.75f;
    SDL_Event back{.type = SDL_KEYDOWN};
    back.key.keysym.sym = SDLK_AC_BACK;
    for (const SDL_Event& event : {down, shadow, finger, back}) input.Handle(event);
    Next();
    ASSERT_EQ(input.Touches().size(), 2u);
    EXPECT_EQ(input.Touches()[0].position, glm::vec2(50, 90));
    EXPECT_EQ(input.Touches()[1].position, glm::vec2(50, 25));
    EXPECT_TRUE(input.IsPressed(Key::Escape));
    ThisDevice() = before;
}

TEST_F(Events, TheGyroscopeKeepsItsInterval) {
    const auto rotate = [](float x) {
        return std::vector<InputEvent>{{.kind = Kind::Rotation, .rotation = {x, 0, 0}}};
    };
    input.Play({rotate(1), rotate(2), rotate(3), rotate(4)});
    std::vector<float> rates;
    // Each frame lasts 0.1 and brings one reading. Switched off, the rate is 0. Reading 2 is taken
    // at once, reading 3 comes within 0.15 and is passed over, and reading 4, 0.2 after the
    // second, is taken.
    for (const bool on : {false, true, true, true}) {
        input.SetGyroscope(on);
        input.SetGyroscopeInterval(0.15f);
        Next();
        rates.push_back(input.RotationRate().x);
    }
    EXPECT_THAT(rates, ElementsAre(0, 2, 2, 4));
    input.SetGyroscope(false);
}

}  // namespace
