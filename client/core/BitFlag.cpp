/*
 * Stores bit i in word i / 32 at place i % 32, so index 70 is bit 6 of word 2. Reads and writes
 * check the index against mCount first.
 */
#include "client/core/BitFlag.h"

#include <algorithm>
#include <utility>

namespace client {

void BitFlag::Init(std::int32_t maxCount, std::int32_t word) {
    mCount = std::max(maxCount, 0);
    // Rounds up to whole words: 33 bits need (33 + 31) / 32 = 2 words, and 0 bits need none.
    mFlag.insert(mFlag.end(), (static_cast<std::size_t>(mCount) + 31) / 32, word);
}

void BitFlag::InitByItems(std::vector<std::int32_t> items) {
    mFlag = std::move(items);
    mCount = static_cast<std::int32_t>(mFlag.size() * 32);
}

int BitFlag::GetFlag(std::int32_t index) const {
    // GetLow uses only the low five bits of the index, so it needs no remainder here.
    return Contains(index) ? GetLow(mFlag[static_cast<std::size_t>(index / 32)], index) : -1;
}

void BitFlag::Write(std::int32_t index, bool value) {
    if (!Contains(index)) return;
    std::int32_t& word = mFlag[static_cast<std::size_t>(index / 32)];
    word = IntSetFlag(word, index % 32, value);
}

void BitFlag::ReSetAllFlag(bool on) {
    // As a word, -1 has all 32 bits set.
    std::ranges::fill(mFlag, on ? -1 : 0);
}

std::int32_t BitFlag::IntSetFlag(std::int32_t data, std::int32_t index, bool value) {
    if (index < 0 || index > 31) return data;
    const std::uint32_t bit = 1u << index;
    const auto bits = static_cast<std::uint32_t>(data);
    return static_cast<std::int32_t>(value ? bits | bit : bits & ~bit);
}

std::string BitFlag::GetShow(std::int32_t data) {
    std::string digits(32, '0');
    // For 5 the text begins with "101" and 29 zeros follow.
    for (int i = 0; i < 32; ++i)
        if (GetLow(data, i)) digits[static_cast<std::size_t>(i)] = '1';
    return digits;
}

}  // namespace client
