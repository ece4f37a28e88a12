/*
 * Works on text byte by byte, so that UTF-8 passes through whole: only ASCII letters, ASCII blanks
 * and given separators are touched. DecodeText brings the bytes of a file to that form, and uses
 * WithoutMark for those that are UTF-8 already.
 */
#include "engine/base/Text.h"

#include <boost/locale/encoding_utf.hpp>

namespace engine {

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    return lower;
}

std::string_view Trimmed(std::string_view text) {
    const auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return text;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t start = 0;;) {
        const auto end = text.find(separator, start);
        // Behind the last separator end is npos; the length is then far too large, and substr cuts
        // it to what is left.
        parts.emplace_back(text.substr(start, end - start));
        if (end == std::string_view::npos) return parts;
        start = end + 1;
    }
}

void ReplaceAll(std::string& text, std::string_view what, std::string_view by) {
    if (what.empty()) return;
    // Stepping over the inserted part lets "a" become "aa" without an endless loop.
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
}

std::string_view WithoutMark(std::string_view text) {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    return text.starts_with(mark) ? text.substr(mark.size()) : text;
}

std::string DecodeText(std::string bytes) {
    // WithoutMark gives back a tail of the same bytes, so the difference in size is the length of
    // the mark, or 0.
    bytes.erase(0, bytes.size() - WithoutMark(bytes).size());
    const bool isBigEnded = bytes.starts_with("\xFE\xFF");
    if (!isBigEnded && !bytes.starts_with("\xFF\xFE")) return bytes;
    std::u16string units;
    // Starts behind the two bytes of the mark; an odd byte at the end is dropped.
    for (std::size_t i = 2; i + 1 < bytes.size(); i += 2) {
        const auto first = static_cast<unsigned char>(bytes[i]), second = static_cast<unsigned char>(bytes[i + 1]);
        // After FE FF the bytes 00 41 give 0x0041, after FF FE the bytes 41 00 do.
        units.push_back(static_cast<char16_t>(isBigEnded ? first << 8 | second : second << 8 | first));
    }
    return boost::locale::conv::utf_to_utf<char>(units);
}

}  // namespace engine
