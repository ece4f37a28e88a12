/*
 * Reads and writes UTF-8 one code point at a time and sorts code points into classes. CharacterAt
 * gives the code together with its length in bytes, which is how CountCharacters walks a text.
 */
#include "engine/text/Characters.h"

#include <utf8proc.h>

namespace engine {

// The index must lie inside the text, at the start of a character.
CharacterStep CharacterAt(std::string_view text, std::size_t index) {
    const auto first = static_cast<unsigned char>(text[index]);
    if (first < 0x80) return {first, 1};
    utf8proc_int32_t code = 0;
    const auto length = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + index,
                                         static_cast<utf8proc_ssize_t>(text.size() - index), &code);
    // Malformed bytes count as one replacement character each; a length of at least 1 keeps walks
    // over the text from standing still.
    if (length < 1) return {0xFFFD, 1};
    return {static_cast<char32_t>(code), static_cast<std::size_t>(length)};
}

void AppendCharacter(std::string& text, char32_t character) {
    utf8proc_uint8_t bytes[4];
    // The length is 0 for a code beyond 0x10FFFF, and then nothing is appended.
    const auto length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes);
    text.append(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(length));
}

std::size_t CountCharacters(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t i = 0; i < text.size(); i += CharacterAt(text, i).length) ++count;
    return count;
}

bool IsPunctuation(char32_t character) {
    // Spares most characters the lookup.
    if ((character >= 0x4E00 && character <= 0x9FFF) || (character >= 'a' && character <= 'z')) return false;
    const auto category = utf8proc_category(static_cast<utf8proc_int32_t>(character));
    // Relies on the library numbering its punctuation categories in one unbroken run, from
    // connectors to other punctuation.
    return category >= UTF8PROC_CATEGORY_PC && category <= UTF8PROC_CATEGORY_PO;
}

bool IsLetter(char32_t character) {
    const auto category = utf8proc_category(static_cast<utf8proc_int32_t>(character));
    // The range also takes in combining marks, but no digits.
    return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_ME;
}

bool StandsAlone(char32_t character) {
    // Ranges of mostly East Asian characters: U+3042 passes, U+A000 falls in a gap and does not.
    return character >= 0x2E80 && (character <= 0x9FFF || (character >= 0xAC00 && character <= 0xD7AF) ||
                                   (character >= 0xF900 && character <= 0xFAFF) ||
                                   (character >= 0xFE30 && character <= 0xFFEF) || character >= 0x20000);
}

}  // namespace engine
