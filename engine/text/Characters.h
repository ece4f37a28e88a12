#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

struct CharacterStep {
    char32_t code;
    /// How many bytes it takes.
    std::size_t length;
};

/// The character that begins at a byte of a UTF-8 text. A damaged byte counts as one replacement character.
CharacterStep CharacterAt(std::string_view text, std::size_t index);
void AppendCharacter(std::string& text, char32_t character);
/// How many characters a text has.
std::size_t CountCharacters(std::string_view text);

/// Whether it is a punctuation mark in any script.
bool IsPunctuation(char32_t character);
/// Whether it is a letter of any script, or a mark on one.
bool IsLetter(char32_t character);
/// Whether a line may be broken on both sides of it: ideographs, kana, Korean syllables, full-width forms.
bool StandsAlone(char32_t character);

}  // namespace engine
