/*
 * Sets up a headless screen, the immediate GUI and a tester on one loop, with a node whose window
 * draws whatever content a test hands over. Draw swaps that content in and steps the loop; the
 * content runs again in later frames, so what it captures by reference must outlive them.
 */
#pragma once

#include <functional>

#include "client/inspector/Utility.h"
#include "engine/gui/Gui.h"
#include "engine/object/Node.h"
#include "engine/render/Display.h"
#include "tests/engine/gui/Tester.h"

/// Shows what a test draws, in a window of the immediate GUI.
class Shown : public testing::Test {
protected:
    explicit Shown(glm::ivec2 screen = {800, 600}, engine::Rect window = {0, 0, 800, 600})
        : display(loop, {engine::DeviceKind::Headless, screen.x, screen.y, "Test"}), gui(loop), tester(loop) {
        engine::Input::Current().RunIn(loop);
        node->Add<Window>()->place = window;
    }
    void Draw(std::function<void()> content) {
        node->Get<Window>()->content = std::move(content);
        tester.Step(3);
    }

    // Comes first because the display, the GUI and the tester are built on it and must be gone
    // before it.
    engine::Loop loop;
    engine::Display display;
    engine::Gui gui;
    GuiTester tester;
    engine::Ref<engine::Node> node = engine::NewNode("shown");

private:
    class Window : public engine::Component {
    public:
        engine::Rect place;
        std::function<void()> content = [] {};

    protected:
        void OnGui() override { engine::gui::Window(1, place, "", client::Utility::DarkWindowStyle, false, content); }

    private:
        BOOST_DESCRIBE_CLASS(Window, (engine::Component), (), (), ())
    };
};
