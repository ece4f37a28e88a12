/*
 * Tests the console's commands, history and log without opening its window. MakeConsole replaces
 * the console as a new start of the program would, so saved state can be told from state in
 * memory. Typed lines go through PrintInput, which echoes them, runs commands and keeps the
 * history; the tests then read the marked-up log text.
 */
#include "tests/client/tools/WithConsole.h"

using namespace client;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

using ConsoleTest = WithConsole;

std::string White(const std::string& line) {
    return "<color=#FFFFFF>> " + line + "\n</color>";
}
std::string Green(const std::string& line) {
    return "<color=#00FF00>> " + line + "\n</color>";
}
std::string Red(const std::string& line) {
    return "<color=#FF0000>> " + line + "\n</color>";
}

TEST_F(ConsoleTest, TenLinesOutliveTheProgramTheLastOneFirst) {
    for (int i = 1; i <= 12; ++i) console->PrintInput("line " + std::to_string(i));
    console->PrintInput("line 3");
    EXPECT_EQ(console->History().size(), 12u);
    MakeConsole();
    const std::vector<std::string> lines = {"line 3", "line 12", "line 11", "line 10", "line 9",
                                            "line 8", "line 7",  "line 6",  "line 5",  "line 4"};
    EXPECT_EQ(console->History(), lines);

    // A second one gives way, and neither forgets nor saves anything.
    log.Take();
    const auto second = engine::NewNode("Second")->Add<Console>();
    EXPECT_FALSE(second);
    EXPECT_THAT(log.Take(), ElementsAre("warning There can only be one Console per project"));
    MakeConsole();
    EXPECT_EQ(console->History(), lines);
}

TEST_F(ConsoleTest, ALineRunsEveryCommandThatItBeginsWith) {
    // The commands capture this list by reference, so they may run within this test alone.
    std::vector<std::string> ran;
    Console::AddCommand("GO", [&] { ran.push_back("GO"); });
    Console::AddCommand(
        "GOTO", [&](const std::string& place) { ran.push_back("GOTO " + place); }, "Goes there");
    // LEAVE changes the set of commands while a line is being matched against it, so running a
    // line must stand both a removal and an addition.
    Console::AddCommand(
        "LEAVE",
        [&] {
            ran.push_back("LEAVE");
            Console::RemoveCommand("LEAVE");
            Console::AddCommand("LEAVE2", [] {});
        },
        [&] { ran.push_back("help"); });
    const auto run = [&](const std::string& line) {
        ran.clear();
        console->PrintInput(line);
        return ran;
    };
    // GO is a prefix of GOTO, so it runs as well. The rest of the line becomes the argument, less
    // one space or comma in front; the full-width comma takes three bytes in UTF-8.
    EXPECT_THAT(run("GOTO ship"), ElementsAre("GO", "GOTO ship"));
    EXPECT_THAT(run("GOTOship"), ElementsAre("GO", "GOTO ship"));
    EXPECT_THAT(run("GOTO,the ship"), ElementsAre("GO", "GOTO the ship"));
    EXPECT_THAT(run("GOTO，the ship"), ElementsAre("GO", "GOTO the ship"));
    EXPECT_THAT(run("GOTO"), ElementsAre("GO", "GOTO "));
    EXPECT_THAT(run("goto ship"), IsEmpty());
    EXPECT_THAT(run("LEAVE?"), ElementsAre("help"));
    EXPECT_THAT(run("LEAVE"), ElementsAre("LEAVE"));
    EXPECT_THAT(run("LEAVE"), IsEmpty());

    EXPECT_EQ(Type("GO?"), White("GO?") + "<color=#00FFFF>> Command Info: There's no help for this command\n</color>");
    EXPECT_THAT(Type("GOTO?"), EndsWith("Command Info: Goes there\n</color>"));
    EXPECT_THAT(Type("HELP me"), HasSubstr("\nHV_CLEAR\n"));

    // An exception in a command must end in the log and not reach the caller.
    Console::AddCommand("SINK", [] { throw std::runtime_error("leak"); });
    log.Take();
    console->PrintInput("SINK");
    EXPECT_THAT(log.Take(), ElementsAre("exception leak"));
}

TEST_F(ConsoleTest, NamesOfCommandsAreUniqueInEveryLetterCase) {
    Console::Clear();
    // Adding ignores letter case, so Help collides with the existing HELP, but removing needs the
    // exact name.
    Console::AddCommand("Help", [] {});
    EXPECT_EQ(console->Text(), Red("The command Help already exists"));
    Console::Clear();
    Console::RemoveCommand("help");
    EXPECT_EQ(console->Text(), "<color=#FFEB04>> The command help could not be found\n</color>");
    Console::Clear();
    Console::RemoveCommand("HELP");
    EXPECT_EQ(console->Text(), Green("Command HELP removed successfully"));
    EXPECT_FALSE(Console::CommandExists("HELP"));
}

TEST_F(ConsoleTest, ReadsFlags) {
    for (const char* text : {"true", "TRUE", "1", "Yes"}) EXPECT_EQ(Console::StringToBool(text), true) << text;
    for (const char* text : {"False", "0", "no"}) EXPECT_EQ(Console::StringToBool(text), false) << text;
    for (const char* text : {"2", "", "on", "1.0"}) EXPECT_EQ(Console::StringToBool(text), std::nullopt) << text;

    EXPECT_EQ(Type("HV_SHOW_TIMESTAMP 2"),
              White("HV_SHOW_TIMESTAMP 2") + Red("The entered value is not a valid boolean value"));
    Type("HV_SHOW_TIMESTAMP yes");
    EXPECT_THAT(Type("x"), testing::MatchesRegex(R"(\[[0-9]+:[0-9]+\]  <color=#FFFFFF>> x.*)"));
}

TEST_F(ConsoleTest, ColoursBecomeDigits) {
    // Parts are clamped to the range 0 to 1 and cut, not rounded: 0.5 * 255 = 127.5 gives 7F.
    // Small values keep two digits, as 0.06 * 255 = 15.3 gives 0F, and alpha is left out.
    EXPECT_EQ(Console::ColorToHex({1, 0.5f, 0, 0.2f}), "FF7F00");
    EXPECT_EQ(Console::ColorToHex({-1, 235 / 255.0f, 4 / 255.0f}), "00EB04");
    EXPECT_EQ(Console::ColorToHex({2, 0.06f, 1}), "FF0FFF");
}

TEST_F(ConsoleTest, ALongLogWarnsAndThenBeginsAnew) {
    const std::string warning = "Buffer size too large. You should clear the console\n</color>";
    Console::Clear();
    // The markup counts too, so it is subtracted to hit the lengths exactly: no warning at 14999,
    // yellow at 15000, red at 16000, cleared at 18000.
    const std::size_t frame = White("").size();
    Console::Log(std::string(14999 - frame, 'x'));
    EXPECT_THAT(console->Text(), Not(EndsWith(warning)));
    // Characters count, not bytes.
    Console::Clear();
    std::string line;
    // This character takes three bytes, so a count of bytes would come to about 45000 and clear
    // the log.
    for (std::size_t i = 0; i < 15000 - frame; ++i) line += "船";
    Console::Log(line);
    EXPECT_THAT(console->Text(), EndsWith("<color=#FFEB04>" + warning));
    Console::Clear();
    Console::Log(std::string(16000 - frame, 'x'));
    EXPECT_THAT(console->Text(), EndsWith("<color=#FF0000>" + warning));
    Console::Clear();
    Console::Log(std::string(18000 - frame, 'x'));
    EXPECT_EQ(console->Text(), "<color=#FFEB04>Buffer cleared automatically\n</color>");
}

}  // namespace
