#pragma once

#include <string>

namespace client {

/// The text of the developers' console: lines with colour tags. It begins anew when it gets too long.
class ConsoleLog {
public:
    // Colours as six hexadecimal digits.
    static constexpr const char* White = "FFFFFF";
    static constexpr const char* Cyan = "00FFFF";
    static constexpr const char* Yellow = "FFEB04";
    static constexpr const char* Red = "FF0000";
    static constexpr const char* Green = "00FF00";

    /// Adds "> " and the text, as a line of its own.
    void Print(const std::string& text, const std::string& color);
    void Clear();

    const std::string& Text() const { return mText; }
    int Lines() const { return mLines; }
    /// The text behind the first lines, in its colours.
    std::string TextBehind(int skippedLines) const;
    /// Grows with each line.
    int Prints() const { return mPrints; }

    /// Begins each line with the time.
    bool showTimeStamp = false;

private:
    void Append(const std::string& line, const std::string& color);

    std::string mText;
    int mLines = 0;
    int mPrints = 0;
};

}  // namespace client
