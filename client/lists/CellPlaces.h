#pragma once

#include <optional>

#include "engine/math/Types.h"

namespace client {

class UITarvoGridLua;

/// Where the cells of a list stand in its content. The flags of the list choose between plain lines, a honeycomb, lines
/// along a curve, and columns that spread.
class CellPlaces {
public:
    explicit CellPlaces(const UITarvoGridLua& list) : mList(list) {}

    int LineOf(int index) const;
    /// The first entry of a line.
    int FirstOf(int line) const;
    /// The place of a cell of fixed size; nothing for arrangements that leave it where it is.
    std::optional<glm::vec3> PlaceOf(int index) const;
    /// Shifts a place in a list that begins at its top sideways, if there is a curve.
    glm::vec3 Bent(glm::vec3 place) const;

private:
    float Curve(float placeInView) const;
    /// The x of a column, whose place is counted in cells.
    float Spread(float across, float along) const;

    const UITarvoGridLua& mList;
};

}  // namespace client
