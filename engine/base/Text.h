#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// ASCII letters in lower case; all else stays as it is, in every locale.
std::string Lower(std::string_view text);

/// The text without the white space around it.
std::string_view Trimmed(std::string_view text);

/// The parts between the separators, empty ones too; one empty part for an empty text.
std::vector<std::string> Split(std::string_view text, char separator);

/// Replaces from left to right; the new parts are not searched again. An empty `what` is found nowhere.
void ReplaceAll(std::string& text, std::string_view what, std::string_view by);

/// The text without the byte-order mark that some editors put before UTF-8.
std::string_view WithoutMark(std::string_view text);

/// The text of a file without its byte-order mark. Files that the mark declares as UTF-16 become UTF-8.
std::string DecodeText(std::string bytes);

}  // namespace engine
