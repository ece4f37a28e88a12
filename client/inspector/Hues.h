#pragma once

#include <glm/vec2.hpp>

#include "engine/render/Picture.h"

/// Where the colour picker has its colours. The line of hues runs from red at its bottom through yellow, green, cyan,
/// blue and magenta to red again: hues have one full channel, and one that is empty. In the field, a hue fades to white
/// on the left, and to black at the bottom.
namespace client {

engine::ByteColor GetCurrentColorMax(engine::ByteColor color);
/// `height` is from 0 to 1, as all places here.
engine::ByteColor GetColorLine(float height);
float GetLineColorToY(engine::ByteColor hue);

engine::ByteColor ColorFieldColor(engine::ByteColor hue, glm::vec2 place);
glm::vec2 ColorFieldColorToCoord(engine::ByteColor color);

}  // namespace client
