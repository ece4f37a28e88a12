/*
 * Turns the command line into Options by looking up each argument in one table, which also
 * supplies the help text. A row's reader checks the value and writes it straight into the result.
 * The first unknown name or refused value ends the reading with nothing, so a half-filled Options
 * does not reach the caller.
 */
#include "client/app/Options.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/Numbers.h"

namespace client {
namespace {

// An empty argument marks a switch, for which ReadOptions takes no value. The reader returns false
// to refuse a value; as a plain function pointer it can hold a lambda only if that captures
// nothing.
struct Row {
    std::string_view name;
    std::string_view argument;
    std::string_view text;
    bool (*read)(Options& options, const std::string& value);
};

// Both bounds are allowed values. They have 64 bits so that the full range of an unsigned 32-bit
// seed can be checked before the number is narrowed to the field's type. A refused number leaves
// the result as it was.
bool ReadWhole(const std::string& text, std::int64_t least, std::int64_t most, auto& result) {
    const auto number = engine::ParseInteger(text);
    if (!number || *number < least || *number > most) return false;
    result = static_cast<std::decay_t<decltype(result)>>(*number);
    return true;
}

/// Any text but an empty one.
template <auto Field>
bool ReadText(Options& options, const std::string& text) {
    options.*Field = text;
    return !text.empty();
}

template <auto Field>
bool SwitchOn(Options& options, const std::string&) {
    options.*Field = true;
    return true;
}

bool ReadSize(Options& options, const std::string& text) {
    const auto cross = text.find('x');
    // For "640x360" the cross is at 3, so the width is 640 and the height 360. "640" has no cross
    // and "8x600" is under the least of 16, so both are refused.
    return cross != std::string::npos && ReadWhole(text.substr(0, cross), 16, 8192, options.width) &&
           ReadWhole(text.substr(cross + 1), 16, 8192, options.height);
}

bool ReadLevel(Options& options, const std::string& text) {
    static constexpr std::string_view names[] = {"debug", "info", "warning", "error", "fatal", "none"};
    const auto found = std::find(std::begin(names), std::end(names), text);
    if (found == std::end(names)) return false;
    // The position becomes the level, so the names must keep the order of Logger::LogLevelType:
    // "warning" is at position 2 and gives the value 2.
    options.logLevel = static_cast<Logger::LogLevelType>(found - std::begin(names));
    return true;
}

// The help list follows the order of these rows. For port and seed, emplace() makes the empty
// optional hold a number that ReadWhole can write to.
const Row rows[] = {
    {"--content", "FOLDER", "the packed content; ./run packs the demo's", ReadText<&Options::content>},
    {"--loose", "FOLDER", "a content tree whose files are read as they are, while you work on it",
     ReadText<&Options::loose>},
    {"--data", "FOLDER", "where the player's files are kept", ReadText<&Options::data>},
    {"--scene", "NAME", "look at a scene, such as Courtyard, instead of playing", ReadText<&Options::scene>},
    {"--open", "NAME", "sign in and open a window or stage, such as ChartRoom", ReadText<&Options::place>},
    {"--touches", "FILE", "play touches, a line each, such as: 0.5 0 down 640 360", ReadText<&Options::touches>},
    {"--size", "WxH", "of the window or picture, 1280x720 if not given", ReadSize},
    {"--frames", "N", "end after N frames, counted from when --open is there; without a screen after 300 if not given",
     [](Options& o, const std::string& v) { return ReadWhole(v, 1, 1'000'000'000, o.frames); }},
    {"--port", "N", "where the directory server is, 19000 if not given",
     [](Options& o, const std::string& v) { return ReadWhole(v, 1, 65535, o.port.emplace()); }},
    {"--seed", "N", "make random choices the same in every run",
     [](Options& o, const std::string& v) { return ReadWhole(v, 0, 0xFFFFFFFF, o.seed.emplace()); }},
    {"--log", "LEVEL", "the least to show: debug, info, warning, error, fatal or none", ReadLevel},
    {"--picture", "FILE", "where a run without a screen leaves its last frame, picture.png if not given",
     ReadText<&Options::picture>},
    {"--headless", "", "open no window even where there is a display", SwitchOn<&Options::headless>},
    {"--yes", "", "answer the updater's questions with yes", SwitchOn<&Options::yes>},
};

void PrintHelp() {
    std::puts("Starts the game client.\n");
    // A string_view need not end in a zero, which printf expects, hence the copies.
    for (const Row& row : rows)
        std::printf("  %-11s %-7s %s\n", std::string(row.name).c_str(), std::string(row.argument).c_str(),
                    std::string(row.text).c_str());
}

}  // namespace

std::optional<Options> ReadOptions(int count, const char* const* arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (name == "--help") {
            PrintHelp();
            return std::nullopt;
        }
        const Row* row = std::find_if(std::begin(rows), std::end(rows), [&](const Row& r) { return r.name == name; });
        const bool known = row != std::end(rows);
        // Taking the value moves i on, so that the loop does not read it as an option. With
        // "--frames 5" the name is at i and "5" at i + 1. When the value is missing at the end,
        // the reader gets an empty text.
        const std::string value = known && !row->argument.empty() && i + 1 < count ? arguments[++i] : "";
        if (!known || !row->read(options, value)) {
            std::fprintf(stderr, "%s %s: see --help\n", name.c_str(), value.c_str());
            return std::nullopt;
        }
    }
    return options;
}

}  // namespace client
