#pragma once

#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace client {

/// The list over the console's line: what could complete it, or the lines typed before.
class CandidateList {
public:
    /// More texts than `rows` are scrolled. The list ends at `bottom`.
    void Draw(const std::vector<std::string>& texts, int selected, float bottom, float width, int rows);
    /// Keeps the chosen text in sight, after one step up (-1) or down (1).
    void Follow(int chosen, int step, int rows);

private:
    glm::vec2 mScroll{0};
};

}  // namespace client
