#include <imgui.h>

#include "benchmarks/Road.h"
#include "client/tools/Console.h"
#include "engine/gui/Gui.h"
#include "engine/object/Node.h"
#include "engine/render/Display.h"
#include "engine/run/Loop.h"

using namespace engine;
using client::Console;

namespace {

/// Prints a text at the end of a scroll view as wide as the screen.
class BareText : public Component {
public:
    std::string text;

protected:
    void OnGui() override {
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize({1920, 360});
        ImGui::Begin("Bare");
        ImGui::TextUnformatted(text.data(), text.data() + text.size());
        ImGui::SetScrollHereY(1);
        ImGui::End();
    }

private:
    BOOST_DESCRIBE_CLASS(BareText, (Component), (), (), ())
};

const Roads console("tools-console", [] {
    Loop loop;
    Display display(loop, {DeviceKind::Null, 1920, 1080, "Bench"});
    Gui gui(loop);
    NewNode("console")->Add<Console>();
    const auto bare = NewNode("bare")->Add<BareText>();
    loop.Step();
    Console::Show();
    for (int i = 0; i < 60; ++i) loop.Step();
    std::vector<std::string> lines;
    Console::Clear();
    while (Console::singleton->Text().size() < 14000) {
        lines.push_back("ship " + std::to_string(lines.size()) + " has reached its harbour");
        Console::Log(lines.back());
        bare->text += "> " + lines.back() + "\n";
    }
    // The window stays, with its box and its field.
    const auto show = [&](bool isLogged) {
        Console::Clear();
        if (isLogged)
            for (const std::string& line : lines) Console::Log(line);
        bare->SetEnabled(!isLogged);
        for (int i = 0; i < 2; ++i) loop.Step();
        return Seconds([&] {
            for (int i = 0; i < 50; ++i) loop.Step();
        });
    };
    CompareTimes(
        "a console with 14,000 characters", "an empty one, and the same text printed by the GUI library",
        [&] { return show(true); }, [&] { return show(false); });
});

}  // namespace
