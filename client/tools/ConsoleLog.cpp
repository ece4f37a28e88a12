/*
 * Keeps the console's output as one string of colour-tagged lines and limits its length. Print
 * goes through Append, which also counts lines and prints, and then measures the whole text to
 * warn or to start over. Clear resets the text and its line count but not the count of prints, so
 * that number keeps growing.
 */
#include "client/tools/ConsoleLog.h"

#include <algorithm>

#include "engine/base/DateTime.h"
#include "engine/base/Format.h"
#include "engine/text/Characters.h"

namespace client {
namespace {

constexpr std::size_t WARNING_THRESHOLD = 15000;
constexpr std::size_t DANGER_THRESHOLD = 16000;
constexpr std::size_t AUTOCLEAR_THRESHOLD = 18000;

std::string ShortTime() {
    const engine::DateTime::Parts now = engine::DateTime::Now().Split();
    return engine::Format("{0:D2}:{1:D2}", {now.hour, now.minute});
}

}  // namespace

void ConsoleLog::Print(const std::string& text, const std::string& color) {
    Append("> " + text + "\n", color);

    // Counting takes time, and no text has more characters than bytes.
    if (mText.size() < WARNING_THRESHOLD) return;
    const std::size_t length = engine::CountCharacters(mText);
    if (length >= AUTOCLEAR_THRESHOLD) {
        Clear();
        Append("Buffer cleared automatically\n", Yellow);
    } else if (length >= WARNING_THRESHOLD) {
        Append("Buffer size too large. You should clear the console\n", length >= DANGER_THRESHOLD ? Red : Yellow);
    }
}

void ConsoleLog::Clear() {
    mText.clear();
    mLines = 0;
}

// Counts the newlines inside the text too, so a print of "a\nb" adds two lines.
void ConsoleLog::Append(const std::string& line, const std::string& color) {
    ++mPrints;
    mLines += static_cast<int>(std::ranges::count(line, '\n'));
    if (showTimeStamp) mText += "[" + ShortTime() + "]  ";
    mText += "<color=#" + color + ">" + line + "</color>";
}

// The newline stands before its "</color>", so the rest begins inside a colour. The last tag
// opened before the cut is put in front again. Needs skippedLines to be no more than Lines().
std::string ConsoleLog::TextBehind(int skippedLines) const {
    std::size_t start = 0;
    for (int i = 0; i < skippedLines; ++i) start = mText.find('\n', start) + 1;
    if (start == 0) return mText;
    constexpr std::string_view Tag = "<color=#FFFFFF>";
    return mText.substr(mText.rfind("<color=#", start), Tag.size()) + mText.substr(start);
}

}  // namespace client
