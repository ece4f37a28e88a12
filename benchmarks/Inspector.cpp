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
        draw();
        ImGui::End();
    }

private:
    BOOST_DESCRIBE_CLASS(BareRows, (Component), (), (), ())
};

void Tap(Loop& loop, const std::string& text) {
    using Kind = InputEvent::Kind;
    gui::RememberControls();
    loop.Step();
    for (const gui::DrawnControl& control : gui::DrawnControls()) {
        if (control.text != text) continue;
        const glm::vec2 point(control.place.x + 5, static_cast<float>(ScreenSize().y) - control.place.y - 5);
        for (const Kind kind : {Kind::Hover, Kind::TouchBegan, Kind::TouchEnded}) {
            Input::Current().Play({{{.kind = kind, .position = point}}});
            loop.Step();
        }
        return loop.Step();
    }
    throw std::runtime_error("Nothing shows " + text);
}

int CountBelow(const Node& node) {
    int count = 1;
    for (int i = 0; i < node.ChildCount(); ++i) count += CountBelow(*node.Child(i));
    return count;
}

const Roads tree("tools-inspector", [] {
    Loop loop;
    Display display(loop, {DeviceKind::Null, 1920, 1080, "Bench"});
    Gui gui(loop);
    Input::Current().RunIn(loop);
    const Ref<Node> crowd = NewNode("crowd");
    for (int i = 0; i < 10'000; ++i) NewNode("member", crowd);
    const Ref<Node> place = NewNode("inspector");
    const auto inspector = place->Add<RuntimeHierarchy>();
    loop.Step();
    inspector->ShowWindows();
    loop.Step();
    Tap(loop, "►  Scene : Untitled");
    Tap(loop, "► crowd");
    const Ref<BareRows> bare = NewNode("bare")->Add<BareRows>();
    int count = 0;
    bare->draw = [&] {
        count += CountBelow(*crowd);
        for (int i = 0; i < 40; ++i) {
            ImGui::PushID(i);
            ImGui::Button("member");
            ImGui::SameLine();
            ImGui::Button("Destroy");
            ImGui::PopID();
        }
    };
    const auto show = [&](bool ours) {
        place->SetActive(ours);
        bare->SetEnabled(!ours);
        loop.Step();
        loop.Step();
        return Seconds([&] {
            for (int i = 0; i < 20; ++i) loop.Step();
        });
    };
    CompareTimes(
        "a tree of 10,000 unfolded nodes", "walking over them, and 40 rows of the GUI library",
        [&] { return show(true); }, [&] { return show(false); });
});

}  // namespace
