/*
 * Checks, in a folder made for each case, how the client treats files that come with its package
 * and files that were downloaded later. The version tests decide whether the downloaded update is
 * kept or dropped, and in which order it is deleted. The others cover copying packaged files,
 * reading them as text, and the tuning logs that are written in blocks. Paths are relative to the
 * test folder, where "package" and "files" play the two sources.
 */
#include <gmock/gmock.h>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/core/TTF.h"
#include "engine/run/Loop.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"

using namespace client;

namespace {

// The downloaded update lies here, next to its own Game.ver.
constexpr const char* Cached = "files/temporaryCacheRes/";

TEST(VersionFiles, TheNewerOneCounts) {
    struct Case {
        const char *package, *update, *small;
        bool keepsUpdates;
    };
    const char* packaged = "Cn,Android,chan,1.2.5,7";
    // An update counts when its three-part version equals the packaged one, even if its last
    // number is lower, as 3 against 7. One for 1.3.0 is dropped, and so is one whose version
    // cannot be read. If the package's own line cannot be read, nothing is dropped. The byte order
    // mark has a literal of its own because the C of Cn would be taken as another digit of the hex
    // escape.
    for (const auto& [package, update, small, keepsUpdates] : {
             Case{packaged, "Cn,Android,chan,1.2.5,3", "3", true},
             {packaged, "Cn,Android,chan,1.3.0,9", "7", false},
             {packaged, nullptr, "7", false},
             {"\xEF\xBB\xBF"
              "Cn,Android,chan,1.2.5,7\r\n",
              "Cn,Android,chan,1.2.5,3\n", "3", true},
             {"\xEF\xBB\xBF"
              "Cn,Android,chan,1.2.5,7\r\n",
              nullptr, "7", false},
             {packaged, "", "7", false},
             {packaged, "Cn,Android,chan,1.2", "7", false},
             {packaged, "Cn,Android,chan,1.x.5,9", "7", false},
             {"a,b,c,1.0.0,1,2", nullptr, "", true},
             {"a,b,c,1.0.0,1,2", "Cn,Android,chan,1.2.5,3", "3", true},
             {nullptr, nullptr, "", true},
         }) {
        FolderOfTest folder;
        // Define keeps its values in statics, so they are cleared to keep one case from answering
        // for the next.
        Define::SetGameVersion("", "", "", "", "", "");
        if (package) folder.Write("package/Game.ver", package);
        if (update) folder.Write(Cached + std::string("Game.ver"), update);
        folder.Write(Cached + std::string("sub/part.zip"), "half");
        folder.Write("package/SVN.ver", "r5");
        folder.Write(Cached + std::string("SVN.ver"), "r4");
        Define::InitGameVersion();
        const std::string name = std::string(package ? package : "-") + " " + (update ? update : "-");
        EXPECT_EQ(Define::smallVersion, small) << name;
        // With no known version SVN.ver is not used at all. Otherwise it comes from the side that
        // won: r4 from the update, r5 from the package.
        EXPECT_EQ(Define::svnVersion, !*small ? "" : keepsUpdates ? "r4" : "r5") << name;
        EXPECT_EQ(folder.Read(Cached + std::string("sub/part.zip")), keepsUpdates ? "half" : "(none)") << name;
        if (keepsUpdates) continue;
        // The next start keeps what is there by then.
        folder.Write(Cached + std::string("part.zip"), "half");
        Define::InitGameVersion();
        EXPECT_EQ(folder.Read(Cached + std::string("part.zip")), "half") << name;
        EXPECT_EQ(GameSetting::Channel, "chan");
        EXPECT_EQ(Define::language, "Cn") << name;
    }
    Define::SetGameVersion("", "", "", "", "", "");
}

TEST(VersionFiles, GoBeforeTheUpdateThatTheyNameIsDropped) {
    FolderOfTest folder;
    folder.Write("package/Game.ver", "Cn,Android,chan,1.2.5,7");
    folder.Write(Cached + std::string("Game.ver"), "Cn,Android,chan,1.2.5,8");
    // A folder is listed in no fixed order. With eight bundles it is unlikely that Game.ver comes
    // first by chance.
    for (const char name : std::string("abcdefgh")) folder.Write(Cached + std::string(1, name) + ".bundle", "new");
    // The deletions are seen through their log lines, which need the Info level.
    const auto level = std::exchange(Logger::LogLevel, Logger::LogLevelType::Info);
    {
        int count = 0;
        const engine::LogSubscription log([&](const engine::LogEntry& entry) {
            if (entry.text.find("delete: ") == std::string::npos || !entry.text.ends_with(".bundle")) return;
            ++count;
            // Game.ver must be gone before the first bundle. If deleting stopped halfway, a
            // remaining Game.ver would still name an update that is no longer whole.
            EXPECT_EQ(folder.Read(Cached + std::string("Game.ver")), "(none)") << entry.text;
        });
        Define::DropUpdates();
        EXPECT_EQ(count, 8);
    }
    Logger::LogLevel = level;
    EXPECT_EQ(Define::smallVersion, "7");
    Define::SetGameVersion("", "", "", "", "", "");
}

TEST(PackagedFiles, AreCopiedOnceAndWhole) {
    FolderOfTest folder;
    LogCapture log;
    TTF::CopyLuaDatabase("a.dat");
    // A file that the package lacks is reported and leaves no empty copy behind.
    EXPECT_EQ(log.lines.size(), 2u);
    EXPECT_EQ(folder.Read(Cached + std::string("a.dat")), "(none)");
    folder.Write("package/a.dat", " one ");
    TTF::CopyLuaDatabase("a.dat");
    folder.Write("package/a.dat", " two ");
    // The copy exists by now, so the changed package does not replace it.
    TTF::CopyLuaDatabase("a.dat");
    EXPECT_EQ(folder.Read(Cached + std::string("a.dat")), " one ");

    // The path counts from behind "assets/", and the text is trimmed, while the copy above kept
    // its spaces.
    EXPECT_EQ(TTF::GetStringFromPackage("jar:x!/assets/a.dat"), "two");
    // The file exists, but the path leaves the package folder, so nothing is returned.
    EXPECT_FALSE(TTF::GetStringFromPackage("assets/../files/temporaryCacheRes/a.dat"));
    // Sizes are whole kilobytes rounded up: 1024 bytes give 1 and 1025 give 2.
    for (const auto& [bytes, size] : {std::pair{0, 0}, {1, 1}, {1024, 1}, {1025, 2}}) {
        folder.Write("size", std::string(static_cast<std::size_t>(bytes), 'x'));
        EXPECT_EQ(TTF::GetFileSize(folder.root / "size"), size);
    }
}

TEST(TuningFiles, AreWrittenElevenLinesAtATime) {
    FolderOfTest folder;
    engine::Loop loop;
    const auto settings = engine::NewNode("settings")->Add<GameSetting>();
    // With the test log off these lines are dropped and not collected, or the file would be
    // written too early below.
    for (int i = 0; i < 11; ++i) Logger::TestInfo(0.5, "off");
    settings->IsPrintTestLog = true;
    const auto count = [&](const char* file) { return std::ranges::count(folder.Read(file), '\n'); };
    for (int i = 0; i < 10; ++i) {
        Logger::TestInfo(0.5, "UI_Main");
        Logger::RecordUpdateBindingDataCount(1.5, 3);
    }
    // Ten lines are still held back; the eleventh writes them all. Where a backslash is no
    // separator, it is part of the file name.
    EXPECT_EQ(count("files\\A_UIOpenTime.log"), 0);
    Logger::TestInfo(0.5, "UI_Main");
    Logger::RecordUpdateBindingDataCount("last");
    EXPECT_EQ(count("files\\A_UIOpenTime.log"), 11);
    EXPECT_THAT(folder.Read("files\\A_UIOpenTime.log"), testing::HasSubstr(" : consume_time:0.5,UI_Name:UI_Main\r\n"));
    const std::string bindings = folder.Read("files\\bindrecording\\bindingcount1.log");
    EXPECT_THAT(bindings, testing::HasSubstr(" : consume_time:1.5,    DataCount:3\r\n"));
    EXPECT_THAT(bindings, testing::EndsWith(" : last\r\n"));

    // Lines that cannot be written do not wait for better times.
    const auto file = engine::AppFolders().persistent.string() + "\\A_UIOpenTime.log";
    std::filesystem::remove(file);
    // A folder of the same name makes the writing fail.
    std::filesystem::create_directory(file);
    for (int i = 0; i < 11; ++i) Logger::TestInfo(0.5, "lost");
    std::filesystem::remove(file);
    for (int i = 0; i < 11; ++i) Logger::TestInfo(0.5, "kept");
    // The eleven lost lines were discarded when their writing failed, otherwise there would be 22
    // here.
    EXPECT_EQ(count("files\\A_UIOpenTime.log"), 11);
}

}  // namespace
