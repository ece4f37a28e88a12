/*
 * Pins down the exact results of the base helpers: number conversion, text decoding, digests,
 * formatting, signals, dates, the log and file access. Most tests compare a call with a literal
 * result, so a changed rounding rule or padding shows at once. The date source is shared by the
 * whole process and has to be put back by the test that replaces it. The file tests work in
 * temporary folders named after the process id, which keeps parallel runs apart.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/base/DateTime.h"
#include "engine/base/Digest.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Signal.h"
#include "engine/base/Text.h"

using namespace engine;

namespace {

TEST(Numbers, OutOfRangeIsDefined) {
    EXPECT_EQ(ToInteger(-2.9), -2);
    EXPECT_EQ(ToInteger(NAN), 0);
    // Whole numbers wrap modulo 2^64. A double as large as 1e300 is a multiple of 2^64, which
    // leaves 0, and the next value is 2^64 - 2048, which leaves -2048.
    EXPECT_EQ(ToInteger(1e300), 0);
    EXPECT_EQ(ToInteger(18446744073709549568.0), -2048);
    // 2^32 + 1 keeps only its lower 32 bits.
    EXPECT_EQ(ToInt32(4294967297.0), 1);
    EXPECT_EQ(RoundToEven(2.5), 2);
    EXPECT_EQ(RoundToEven(-3.5), -4);
}

TEST(Numbers, TextsAreTheShortestThatReadBack) {
    // The float needs its own shortest form: widened to double first, it would read
    // 0.10000000149011612.
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(1e6), "1000000");
    EXPECT_EQ(ToText(-0.5), "-0.5");
    EXPECT_EQ(ParseReal(" +1.5 "), 1.5);
    EXPECT_EQ(ParseReal("1,5"), std::nullopt);
    EXPECT_EQ(ParseInteger("12a"), std::nullopt);
    EXPECT_EQ(ParseInteger("+-1"), std::nullopt);
}

TEST(TextFiles, AreReadByTheMarkAtTheirStart) {
    const std::string text = "a\u00e9\U0001F600";
    using namespace std::string_literals;
    EXPECT_EQ(DecodeText(text), text);
    EXPECT_EQ(DecodeText("\xEF\xBB\xBF" + text), text);
    // The literal is split after the mark because the letter `a` would otherwise count as a
    // further hex digit of the escape. The `s` suffix keeps the zero bytes. The last four bytes
    // are the surrogate pair D83D DE00 for U+1F600, low byte first.
    EXPECT_EQ(DecodeText("\xFF\xFE"
                         "a\0\xE9\0\x3D\xD8\x00\xDE"s),
              text);
    EXPECT_EQ(DecodeText("\xFE\xFF"
                         "\0a\0\xE9\xD8\x3D\xDE\x00"s),
              text);
}

TEST(Digests, AreThePublishedOnes) {
    std::istringstream none, text("abc"), large(std::string(1'000'000, 'a'));
    EXPECT_EQ(Md5Of(none), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Md5Of(text), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Md5Of(large), "7707d6ae4e027c70eea2a935c2296f21");
    // A folder can't be read as a file, so there is no digest rather than that of empty input.
    EXPECT_EQ(Md5OfFile("/"), std::nullopt);
}

// Halves round away from zero, and on the decimal digits: 2.675 gives 2.68 although the nearest
// double lies slightly below it. A result that rounds to zero loses its minus sign. Widths count
// characters, not bytes, so two Chinese characters in a field of five get three spaces. An unknown
// format such as `K2` falls back to the plain number.
TEST(Formats, Table) {
    const struct {
        const char* format;
        FormatArgument argument;
        const char* text;
    } cases[] = {
        {"{0}", 1.5f, "1.5"},           {"{0:F1}", 2.25, "2.3"},
        {"{0:F1}", 2.675, "2.7"},       {"{0:F2}", 2.675, "2.68"},
        {"{0:G15}", 2.5, "2.5"},        {"{0:G15}", 1e15, "1E+15"},
        {"{0:G15}", 0.1 + 0.2, "0.3"},  {"{0:F0}", -0.4, "0"},
        {"{0:X2}", 10, "0A"},           {"{0:x}", 255, "ff"},
        {"{0:X}", -1, "FFFFFFFF"},      {"{0,5}|", 7, "    7|"},
        {"{0,-5}|", "ab", "ab   |"},    {"{0:0.##}", 1.5, "1.5"},
        {"{0:0.#}", 3.0, "3"},          {"{0:000}", 7, "007"},
        {"{{{0}}}", 1, "{1}"},          {"{0}", nullptr, ""},
        {"{0:N2}", 1234.5, "1,234.50"}, {"{0:N0}", -1234567, "-1,234,567"},
        {"{0:P1}", 0.125, "12.5%"},     {"{0:#,##0}", 1234.5, "1,235"},
        {"{0:0%}", 1234.5, "123450%"},  {"{0:0.0s}", 1234.5, "1234.5s"},
        {"{0:第0章}", 3, "第3章"},      {"{0:K2}", 5, "5"},
        {"{0:0,000}", 7, "0,007"},      {"{0:D3}", -5, "-005"},
        {"{0}", true, "True"},          {"{0,-5}|", "战士", "战士   |"},
    };
    for (const auto& c : cases) EXPECT_EQ(Format(c.format, {c.argument}), c.text) << c.format;
}

TEST(Formats, FaultsThrowUnlessTolerated) {
    EXPECT_THROW(Format("{1}", {1}), FormatError);
    EXPECT_THROW(Format("a } b", {}), FormatError);
    const FormatArgument one[] = {1};
    // Only `{0}` names an argument that exists; the other braces stay as they are, so JSON text
    // can pass through.
    EXPECT_EQ(FormatTolerant(R"({"a": {0}} {7} {x)", one), R"({"a": 1} {7} {x)");
    const FormatArgument half[] = {0.5};
    // `D2` does not suit a real number, so that placeholder stays in the text while the next one
    // is still filled.
    EXPECT_EQ(FormatTolerant("{0:D2} {0}", half), "{0:D2} 0.5");
}

TEST(Signals, ListenersComeAndGoDuringACall) {
    Signal<int> signal;
    int first = 0, leaving = 0, joining = 0;
    // The address given to Add is the listener's key: Remove finds it by that, and adding under
    // the same key again leaves one listener. One removed during a call is not reached any more,
    // and one added waits for the next call.
    const auto onFirst = [&](int n) {
        first += n;
        signal.Remove(&leaving);
        signal.Add(&joining, [&](int m) { joining += m; });
    };
    signal.Add(&first, onFirst);
    signal.Add(&leaving, [&](int n) { leaving += n; });
    signal(1);
    EXPECT_EQ(leaving, 0);
    EXPECT_EQ(joining, 0);
    signal.Add(&first, onFirst);  // never doubles
    signal(1);
    EXPECT_EQ(first, 2);
    // The second call adds `joining` once more while it is already listening, and it still hears
    // that call just once.
    EXPECT_EQ(joining, 1);
}

TEST(Dates, TicksKindsAndPackedForm) {
    // The source gives a fixed UTC moment and an offset of 19800 seconds, or 5:30 hours. 22:13:20
    // UTC on the 14th therefore becomes 3:43:20 on the 15th.
    SetDateSource({[] { return DateTime(638355968000000000, DateKind::Utc); }, [](DateTime) { return 19800; }});
    const DateTime local = DateTime::Now();
    EXPECT_EQ(local.Split(), (DateTime::Parts{2023, 11, 15, 3, 43, 20, 0}));
    EXPECT_EQ(local.ToUtc().Ticks(), 638355968000000000);
    // The packed form holds the UTC ticks, with the kind in the top two bits; 2 marks a local
    // time.
    EXPECT_EQ(local.ToBinary(), static_cast<std::int64_t>(638355968000000000ull | 2ull << 62));
    EXPECT_EQ(DateTime::FromBinary(local.ToBinary()), local);
    EXPECT_EQ(DateTime(DateTime::Parts{1970, 1, 1}).Ticks(), DateTime::UnixEpoch);
    SetDateSource(MachineDates());
}

TEST(Console, CountsErrorsOfEveryFrame) {
    testing::internal::CaptureStderr();
    for (int frame = 0; frame < 120; ++frame) {
        LogError("Main.lua:7: no port\nstack traceback: …");
        LogWrite({LogKind::Exception, "gone", "Ship"});
        if (frame < 2) LogInfo("rest");
    }
    // A repeated error is written in full once, then only at its 10th and 100th time, with its
    // count and first line. Plain information is not counted, so both `rest` lines appear.
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "error: Main.lua:7: no port\nstack traceback: …\nexception: gone (Ship)\nrest\nrest\n"
              "error: 10 times: Main.lua:7: no port\nexception: 10 times: gone (Ship)\n"
              "error: 100 times: Main.lua:7: no port\nexception: 100 times: gone (Ship)\n");
}

TEST(Files, HaveOneOfTheirWritersContents) {
    const auto file = std::filesystem::temp_directory_path() / ("client-written-" + std::to_string(getpid()));
    std::vector<std::thread> writers;
    std::atomic<int> failures = 0;
    for (const char letter : {'a', 'b', 'c'})
        writers.emplace_back([&, letter] {
            for (int i = 0; i < 20; ++i) failures += !WriteFile(file, std::string(100'000, letter));
        });
    for (std::thread& writer : writers) writer.join();
    EXPECT_EQ(failures, 0);
    const std::string written = ReadFile(file).value_or("");
    // Whichever writer came last, all bytes must be the same letter, so the first one serves as
    // the measure. An empty file is compared with blanks and fails.
    EXPECT_EQ(written, std::string(100'000, written.empty() ? ' ' : written[0]));
    std::filesystem::remove(file);
}

TEST(Files, OfKilledWritersAreRemoved) {
    const auto folder = std::filesystem::temp_directory_path() / ("client-killed-" + std::to_string(getpid()));
    // No thread has an id as high as the second one's.
    const auto busy = folder / ("a.writing" + std::to_string(getpid())), killed = folder / "below/b.writing99999999";
    for (const auto& file : {busy, killed}) EXPECT_TRUE(WriteFile(file, "half"));
    DropUnfinished(folder);
    EXPECT_TRUE(std::filesystem::exists(busy));
    EXPECT_FALSE(std::filesystem::exists(killed));
    std::filesystem::remove_all(folder);
}

TEST(Files, PathsStayBelowTheirFolder) {
    const auto folder = std::filesystem::temp_directory_path() / ("client-paths-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "inside");
    std::error_code error;
    // `link/etc` looks like a path inside the folder, but following the link leads out of it.
    std::filesystem::create_directory_symlink("/", folder / "link", error);
    EXPECT_TRUE(PathBelow(folder, "inside/../new.txt"));
    for (const char* bad : {"../x", "/etc/passwd", "inside/../../x", "link/etc"})
        EXPECT_FALSE(PathBelow(folder, bad)) << bad;
    EXPECT_TRUE(WriteFile(folder / "deep/er/file", "bytes"));
    EXPECT_EQ(ReadFile(folder / "deep/er/file"), "bytes");
    EXPECT_FALSE(WriteFile(folder / "inside", "a folder stands there"));
    EXPECT_FALSE(ReadFile(folder / "inside"));
    std::filesystem::remove_all(folder);
}

}  // namespace
