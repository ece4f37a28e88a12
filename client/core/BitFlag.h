#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace client {

/// A set of bits, kept in 32-bit words as tables and servers send them.
class BitFlag {
public:
    /// `word` is what each word begins as: -1 sets all bits.
    explicit BitFlag(std::int32_t maxCount, std::int32_t word = 0) { Init(maxCount, word); }

    /// Appends words; those that are there stay.
    void Init(std::int32_t maxCount, std::int32_t word);
    void InitByItems(std::vector<std::int32_t> items);
    const std::vector<std::int32_t>& GetData() const { return mFlag; }

    /// 0 or 1; -1 outside the set.
    int GetFlag(std::int32_t index) const;
    /// Indices outside the set are ignored.
    void SetFlag(std::int32_t index) { Write(index, true); }
    void CleanFlag(std::int32_t index) { Write(index, false); }
    void ReSetAllFlag(bool on);

    // The bits of one number.

    static bool GetLow(std::int32_t data, std::int32_t bit) {
        return (static_cast<std::uint32_t>(data) >> (bit & 31)) & 1;
    }
    /// The number with that bit changed; unchanged outside 0 to 31.
    static std::int32_t IntSetFlag(std::int32_t data, std::int32_t index, bool value);
    /// The bits as 32 digits, bit 0 first.
    static std::string GetShow(std::int32_t data);

private:
    bool Contains(std::int32_t index) const { return index >= 0 && index < mCount; }
    void Write(std::int32_t index, bool value);

    std::vector<std::int32_t> mFlag;
    std::int32_t mCount = 0;
};

}  // namespace client
