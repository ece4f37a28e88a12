#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "client/core/Logger.h"

namespace client {

/// The command line options.
struct Options {
    /// The folder that came with the application: bundles and version files.
    std::filesystem::path content;
    /// A content tree whose files are read as they are, instead of bundles.
    std::filesystem::path loose;
    /// Where the player's files are kept; the usual place when empty.
    std::filesystem::path data;
    /// A scene to look at, such as "Courtyard", instead of the game.
    std::string scene;
    /// A window or stage that the game opens by itself.
    std::string place;
    /// Touches to play; see client/app/Touches.h.
    std::filesystem::path touches;
    /// The picture that a run without a screen leaves behind.
    std::filesystem::path picture = "picture.png";
    int width = 1280;
    int height = 720;
    /// Ends after so many; 0 goes on until the player quits.
    int frames = 0;
    /// The port of the directory servers, if not the usual one.
    std::optional<int> port;
    std::optional<std::uint32_t> seed;
    std::optional<Logger::LogLevelType> logLevel;
    bool headless = false;
    /// Nobody is there to answer the updater.
    bool yes = false;
};

/// Nothing, after a line on the error stream, when something cannot be understood. "--help" prints the list and gives
/// nothing too.
std::optional<Options> ReadOptions(int count, const char* const* arguments);

}  // namespace client
