/*
 * Starts the program from its command line and turns the outcome into an exit code: 0 for success,
 * 1 for a failed run and 2 when the options give nothing to run. A run without a window also has
 * to save its last picture to succeed.
 */
#include <cstdio>

#include "client/app/Application.h"
#include "engine/base/Log.h"

namespace {

/// A run without a screen ends after a few seconds.
constexpr int HeadlessFrames = 300;

int Run(const client::Options& options) {
    client::Application application(options);
    // A given frame count wins. With 0, a window runs until the player quits, and a run without
    // one gets 300.
    const bool isDone = application.Run(options.frames || application.HasWindow() ? options.frames : HeadlessFrames);
    if (application.HasWindow()) return !isDone;
    if (!application.GetDisplay().SaveLastFrame(options.picture)) return 1;
    std::printf("The last frame is in %s\n", std::filesystem::absolute(options.picture).c_str());
    return !isDone;
}

}  // namespace

int main(int count, char** arguments) {
    const auto options = client::ReadOptions(count, arguments);
    // ReadOptions gives nothing for the help list too, so a lone "--help" is told apart here and
    // ends with 0.
    if (!options) return count == 2 && std::string_view(arguments[1]) == "--help" ? 0 : 2;
    try {
        return Run(*options);
    } catch (...) {
        engine::LogCaught("start");
        return 1;
    }
}
