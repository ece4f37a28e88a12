/*
 * Times the drawing of a runtime inspector against bare ImGui rows, once for a tree of 10,000
 * nodes and once for a component with 50 fields. Both runs build a Bench, fill its shown node,
 * open the inspector through simulated touches and hand a draw function to BareRows as the floor.
 * Compare lets the two sides take turns in the same loop, with one switched off while the other is
 * timed. Controls are found by the text they show, so a changed caption in the inspector makes a
 * run throw.
 */
#include <imgui.h>

#include "benchmarks/Road.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/inspector/Utility.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/render/Display.h"
#include "engine/run/Loop.h"

using namespace engine;
using namespace client;

namespace {

/// Draws what the floor draws, in a window of its own.
class BareRows : public Component {
public:
    std::function<void()> draw;

protected:
    void OnGui() override {
        ImGui::SetNextWindowSize({600, 1000});
        ImGui::Begin("Bare");
        // ImGui wants End after Begin whatever Begin returns, so draw runs between them without a
        // condition.
        draw();
        ImGui::End();
    }

private:
    BOOST_DESCRIBE_CLASS(BareRows, (Component), (), (), ())
};

class Fifty : public Component {
public:
    float f0 = 0.5f, f1 = 1.5f, f2 = 2.5f, f3 = 3.5f, f4 = 4.5f, f5 = 5.5f, f6 = 6.5f, f7 = 7.5f, f8 = 8.5f, f9 = 9.5f,
          f10 = 10.5f, f11 = 11.5f, f12 = 12.5f, f13 = 13.5f, f14 = 14.5f, f15 = 15.5f, f16 = 16.5f, f17 = 17.5f,
          f18 = 18.5f, f19 = 19.5f, f20 = 20.5f, f21 = 21.5f, f22 = 22.5f, f23 = 23.5f, f24 = 24.5f, f25 = 25.5f,
          f26 = 26.5f, f27 = 27.5f, f28 = 28.5f, f29 = 29.5f, f30 = 30.5f, f31 = 31.5f, f32 = 32.5f, f33 = 33.5f,
          f34 = 34.5f, f35 = 35.5f, f36 = 36.5f, f37 = 37.5f, f38 = 38.5f, f39 = 39.5f, f40 = 40.5f, f41 = 41.5f,
          f42 = 42.5f, f43 = 43.5f, f44 = 44.5f, f45 = 45.5f, f46 = 46.5f, f47 = 47.5f, f48 = 48.5f, f49 = 49.5f;

private:
    // A field has to stand in this list too, or reflection does not report it; declaring it above
    // is not enough.
    BOOST_DESCRIBE_CLASS(Fifty, (Component),
                         (f0, f1, f2, f3, f4, f5, f6, f7, f8, f9, f10, f11, f12, f13, f14, f15, f16, f17, f18, f19, f20,
                          f21, f22, f23, f24, f25, f26, f27, f28, f29, f30, f31, f32, f33, f34, f35, f36, f37, f38, f39,
                          f40, f41, f42, f43, f44, f45, f46, f47, f48, f49),
                         (), ())
};

void Tap(Loop& loop, const std::string& text) {
    using Kind = InputEvent::Kind;
    // Comes before the step, so that the controls of that frame are there to be searched.
    gui::RememberControls();
    loop.Step();
    for (const gui::DrawnControl& control : gui::DrawnControls()) {
        if (control.text != text) continue;
        // Controls are placed from the top of the screen and input from the bottom, so y is turned
        // over, and 5 units lead inside the control. A control at (10, 20) on a screen 1080 high
        // is touched at (15, 1055).
        const glm::vec2 point(control.place.x + 5, static_cast<float>(ScreenSize().y) - control.place.y - 5);
        for (const Kind kind : {Kind::Hover, Kind::TouchBegan, Kind::TouchEnded}) {
            Input::Current().Play({{{.kind = kind, .position = point}}});
            loop.Step();
        }
        // The steps above have drawn anew, so the walk over the drawn controls ends here and does
        // not go on.
        return loop.Step();
    }
    throw std::runtime_error("Nothing shows " + text);
}

// Counts the node itself and, by recursion, what lies below it: a leaf gives 1, a node with 10,000
// leaves gives 10,001.
int CountBelow(const Node& node) {
    int count = 1;
    for (int i = 0; i < node.ChildCount(); ++i) count += CountBelow(*node.Child(i));
    return count;
}

/// An inspector with one node in its tree, beside the same made of bare rows.
struct Bench {
    // Stands first because display and gui are built on it, and so it is also destroyed after
    // them.
    Loop loop;
    Display display{loop, {DeviceKind::Null, 1920, 1080, "Bench"}};
    Gui gui{loop};
    Ref<Node> shown = NewNode("shown");
    Ref<Node> place = NewNode("inspector");
    Ref<BareRows> bare = NewNode("bare")->Add<BareRows>();

    void Open() {
        Input::Current().RunIn(loop);
        const auto inspector = place->Add<RuntimeHierarchy>();
        loop.Step();
        inspector->ShowWindows();
        loop.Step();
        Tap(loop, "►  Scene : Untitled");
    }
    void Compare(const std::string& road, const std::string& floor) {
        const auto show = [&](bool ours) {
            place->SetActive(ours);
            bare->SetEnabled(!ours);
            // These two frames are not timed, so the cost of switching sides stays out of the 20
            // that are.
            for (int i = 0; i < 2; ++i) loop.Step();
            return Seconds([&] {
                for (int i = 0; i < 20; ++i) loop.Step();
            });
        };
        CompareTimes(
            road, floor, [&] { return show(true); }, [&] { return show(false); });
    }
};

const Roads tree("tools-inspector-tree", [] {
    Bench bench;
    for (int i = 0; i < 10'000; ++i) NewNode("member", bench.shown);
    bench.Open();
    Tap(bench.loop, "► shown");
    int count = 0;
    bench.bare->draw = [&] {
        count += CountBelow(*bench.shown);
        for (int i = 0; i < 40; ++i) {
            // ImGui tells widgets apart by label and ID stack; without the pushed number the 40
            // equal buttons would share one ID.
            ImGui::PushID(i);
            ImGui::Button("member");
            ImGui::SameLine();
            ImGui::Button("Destroy");
            ImGui::PopID();
        }
    };
    bench.Compare("a tree of 10,000 unfolded nodes", "walking over them, and 40 rows of the GUI library");
});

const Roads fields("tools-inspector-fields", [] {
    Bench bench;
    Types::All().Add<Fifty>();
    bench.shown->Add<Fifty>();
    bench.Open();
    // Tap compares whole texts, so this does not press a control that reads "► shown".
    Tap(bench.loop, "shown");
    float values[50] = {};
    bench.bare->draw = [&] {
        for (int i = 0; i < 50; ++i) {
            ImGui::PushID(i);
            ImGui::Text("f%d", i);
            ImGui::SameLine(150);
            // Steps of 0 leave out the plus and minus buttons, and "##" shows no label.
            ImGui::InputFloat("##", &values[i], 0, 0, "%g");
            ImGui::PopID();
        }
    };
    bench.Compare("a component of 50 fields", "50 rows of the GUI library");
});

}  // namespace
