#pragma once

#include <gtest/gtest.h>

#include "engine/gui/Controls.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"

/// Touches the controls of the immediate GUI as a player does. Make it when the GUI is there.
class GuiTester {
public:
    explicit GuiTester(engine::Loop& loop) : mLoop(loop) { engine::gui::RememberControls(); }

    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) mLoop.Step();
    }
    bool Shows(const std::string& text) const { return Count(text) > 0; }
    int Count(const std::string& text) const {
        const auto& drawn = engine::gui::DrawnControls();
        return static_cast<int>(std::count_if(drawn.begin(), drawn.end(), [&](auto& one) { return one.text == text; }));
    }
    /// The control that was drawn so many places behind the one with this text, such as the field behind its label.
    engine::gui::DrawnControl After(const std::string& text, std::ptrdiff_t distance = 1) const {
        const auto& drawn = engine::gui::DrawnControls();
        const auto found = std::find_if(drawn.begin(), drawn.end(), [&](auto& one) { return one.text == text; });
        if (drawn.end() - found > distance) return found[distance];
        ADD_FAILURE() << "No control is drawn " << distance << " behind \"" << text << '"';
        return {};
    }

    void Tap(const std::string& text) { TapOn(After(text, 0).place); }
    void TapAfter(const std::string& text, std::ptrdiff_t distance = 1) { TapOn(After(text, distance).place); }
    void TapOn(engine::Rect place) { TapAt({place.x + place.width / 2, place.y + place.height / 2}); }
    /// Counted from the top left, as the controls are.
    void TapAt(glm::vec2 point) { Drag(point, point); }
    void Drag(glm::vec2 from, glm::vec2 to) {
        Hold(from);
        if (from != to) Move(to);
        Release(to);
    }
    /// Without letting go.
    void Hold(glm::vec2 point) {
        Play({{.kind = Kind::Hover, .position = OnScreen(point)}});
        Play({{.kind = Kind::TouchBegan, .position = OnScreen(point)}});
    }
    void Move(glm::vec2 point) { Play({{.kind = Kind::TouchMoved, .position = OnScreen(point)}}); }
    void Release(glm::vec2 point) {
        Play({{.kind = Kind::TouchEnded, .position = OnScreen(point)}});
        Step();
    }
    void Press(engine::Key key) {
        Play({{.kind = Kind::KeyDown, .key = key}});
        Play({{.kind = Kind::KeyUp, .key = key}});
    }
    void Type(const std::string& text) { Play({{.kind = Kind::Text, .text = text}}); }
    /// Replaces what stands in the field behind a label.
    void TypeAfter(const std::string& label, const std::string& text, std::ptrdiff_t distance = 1) {
        TapAfter(label, distance);
        for (const Kind kind : {Kind::KeyDown, Kind::KeyUp})
            for (const engine::Key key : {engine::Key::Control, engine::Key('a')}) Play({{.kind = kind, .key = key}});
        Type(text);
        Step();
    }

private:
    using Kind = engine::InputEvent::Kind;
    static glm::vec2 OnScreen(glm::vec2 point) {
        return {point.x, static_cast<float>(engine::ScreenSize().y) - point.y};
    }
    void Play(std::vector<engine::InputEvent> events) {
        engine::Input::Current().Play({std::move(events)});
        Step();
    }

    engine::Loop& mLoop;
};
