#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

/// Of a renderer's rendering-layer mask, bit 0 stands for the scene's forward passes and the bits 24 to 31 for the
/// extra ones, which draw between the layers of the UI. A renderer has one of these nine.
constexpr int MostAdditionalForwards = 8;

constexpr std::uint32_t GetAdditionalRenderlayerMask(int layer) {
    layer = std::clamp(layer, 0, MostAdditionalForwards);
    return layer == 0 ? 1u : 1u << (23 + layer);
}

/// Keeps the other bits.
constexpr std::uint32_t SetAdditionalRenderlayerMask(std::uint32_t mask, int layer) {
    return (mask & 0x00FFFFFEu) | GetAdditionalRenderlayerMask(layer);
}

}  // namespace engine
