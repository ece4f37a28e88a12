#include <cmath>

#include "client/tools/Console.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Clock.h"

namespace client {

void Console::Show() {
    singleton->opening = !singleton->opening;
    engine::Start(singleton, singleton->Slide(singleton->opening));
}

engine::Routine Console::Slide(bool isOpening) {
    maxConsoleHeight = static_cast<float>(engine::ScreenSize().y / 3);
    closed = false;
    const float goal = isOpening ? maxConsoleHeight : 0;
    // Also while the game stands still. Whoever turns the window round starts another slide.
    while (opening == isOpening && currentConsoleHeight != goal) {
        const float step = fadeSpeed * engine::Time().unscaledDelta;
        currentConsoleHeight =
            isOpening ? std::min(currentConsoleHeight + step, goal) : std::max(currentConsoleHeight - step, goal);
        co_await engine::NextFrame();
    }
    if (opening || currentConsoleHeight > 0) co_return;
    closed = true;
    inputText.clear();
}

}  // namespace client
