/*
 * Builds the table that pairs key values with readable names and group headings. The table is
 * written as runs, each a first key with a string of names, and MakeNames unrolls them by counting
 * the value up by one per name. KeyNames does this on its first call and afterwards hands out a
 * view of the same kept vector.
 */
#include "engine/input/Keys.h"

#include <vector>

namespace engine {
namespace {

struct Run {
    /// The first key of the range.
    Key first;
    std::string_view group;
    /// Divided by blanks, for keys that follow each other.
    std::string_view names;
};

// The rows come out in this order, so they must ascend by value, with the rows of one group
// together.
constexpr Run Runs[] = {
    {Key::None, "SPECIAL KEYS 1", "None"},
    {Key::Backspace, "SPECIAL KEYS 1", "Backspace Tab"},
    {Key::Return, "SPECIAL KEYS 1", "Return"},
    {Key::Escape, "SPECIAL KEYS 1", "Escape"},
    {Key::Space, "SPECIAL KEYS 1",
     "Space ExclamationMark QuotationMark NumberSign DollarSign PercentSign Ampersand Apostrophe LeftParenthesis "
     "RightParenthesis Asterisk PlusSign Comma Hyphen Dot Slash"},
    {Key('0'), "NUMERIC KEYS", "Digit0 Digit1 Digit2 Digit3 Digit4 Digit5 Digit6 Digit7 Digit8 Digit9"},
    {Key(':'), "SPECIAL KEYS 2", "Colon Semicolon LessThan EqualsSign GreaterThan QuestionMark AtSign"},
    {Key('['), "SPECIAL KEYS 2", "LeftBracket Backslash RightBracket Caret Underscore Backquote"},
    {Key('a'), "ALPHA KEYS", "A B C D E F G H I J K L M N O P Q R S T U V W X Y Z"},
    {Key('{'), "SPECIAL KEYS 3", "LeftBrace VerticalBar RightBrace Tilde Delete"},
    {Key::Left, "SPECIAL KEYS 3", "Left Right Up Down Home End PageUp PageDown Insert Shift Control Alt"},
    {Key::F1, "F KEYS", "F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12"},
};

std::vector<KeyName> MakeNames() {
    std::vector<KeyName> keys;
    for (const Run& run : Runs) {
        int value = static_cast<int>(run.first);
        // The second name after Key('0') gets 48 + 1 = 49, which is '1'.
        for (std::string_view rest = run.names; !rest.empty(); ++value) {
            const auto end = std::min(rest.find(' '), rest.size());
            keys.push_back({std::string(rest.substr(0, end)), Key(value), run.group});
            // Behind the last name there is no blank, and end + 1 would pass the end of the view.
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
    }
    return keys;
}

}  // namespace

std::span<const KeyName> KeyNames() {
    static const std::vector<KeyName> names = MakeNames();
    return names;
}

}  // namespace engine
