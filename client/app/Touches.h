#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <vector>

#include "engine/input/Input.h"

namespace client {

/// Touches that somebody wrote down, one a line: the second, the finger, "down", "move", "up" or "cancel", and the
/// place in pixels from the top left of the picture.
///
///     0.5  0  down  640 360
///     0.7  0  up    640 360
class Touches {
public:
    Touches() = default;
    /// Throws with the number of the line that it does not understand.
    Touches(const std::filesystem::path& file, int pictureHeight);

    /// Hands on what is due after so many seconds. Fingers are held for as long as is written, however slow the frames.
    void Play(double seconds);

private:
    struct Row {
        double second;
        engine::InputEvent event;
    };
    std::vector<Row> mRows;
    std::size_t mNext = 0;
    /// The real time of second 0.
    std::optional<double> mStart;
};

}  // namespace client
