/*
 * Turns spaced hexadecimal text into bytes and bytes into such text.
 */
#pragma once

#include <string>
#include <string_view>

/// "0A ff" as bytes, and back.
inline std::string FromHex(std::string_view text) {
    std::string bytes;
    int digits = 0;
    int value = 0;
    for (const char c : text) {
        if (c == ' ') continue;
        // 'F' | 0x20 is 'f', so either case gives 15. A digit without a partner adds no byte: "0A
        // f" gives one.
        value = value << 4 | (c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10);
        if (++digits % 2) continue;
        bytes.push_back(static_cast<char>(value));
        value = 0;
    }
    return bytes;
}

inline std::string ToHex(std::string_view bytes) {
    std::string text;
    for (const char byte : bytes) {
        if (!text.empty()) text += ' ';
        for (const int digit : {(byte >> 4) & 15, byte & 15}) text += "0123456789ABCDEF"[digit];
    }
    return text;
}
