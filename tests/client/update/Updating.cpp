/*
 * Lets the updater fetch, check, unpack and put in place real archives from servers on this
 * machine. Directory names the new version and the path, the simulated platform names the file
 * servers, and FileServer hands out the list and the archive. Begin starts a run, Screen stands in
 * for the player's view, and NextBox steps the loop until a question or the start of the game
 * comes. Tests then compare files, the stamp in Game.ver, requests and reported events. Some of
 * them stop a run halfway and let UndoUnfinishedUpdate and InitGameVersion play the next start.
 */
#include <sys/inotify.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include <chrono>
#include <csignal>
#include <random>

#include "client/core/GameSetting.h"
#include "client/net/NetManager.h"
#include "client/platform/PlatformListener.h"
#include "client/resources/vessa/Asset.h"
#include "client/tables/Table.h"
#include "client/update/CdnBases.h"
#include "client/update/UpdateView.h"
#include "client/update/Updater.h"
#include "demo/server/FileServer.h"
#include "engine/base/Digest.h"
#include "engine/base/Text.h"
#include "engine/platform/SimulatedPlugin.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"
#include "tests/client/update/Directory.h"

using namespace client;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
namespace fs = std::filesystem;

namespace {

/// Remembers which files of some folders come into place or go, in their order.
class FolderWatch {
public:
    FolderWatch(std::initializer_list<fs::path> folders) {
        for (const fs::path& folder : folders) inotify_add_watch(mHandle, folder.c_str(), IN_MOVED_TO | IN_DELETE);
    }
    // A copy would close the same handle a second time.
    FolderWatch(const FolderWatch&) = delete;
    ~FolderWatch() { close(mHandle); }
    std::vector<std::string> Changes() const {
        // The bytes are read as inotify_event below, so the buffer needs the alignment of that
        // type.
        alignas(inotify_event) char bytes[4096];
        std::vector<std::string> names;
        // The handle does not block: with nothing to report, read gives -1, the loop is skipped
        // and the list is empty.
        const ssize_t end = read(mHandle, bytes, sizeof bytes);
        for (ssize_t at = 0; at < end;) {
            const auto& event = *reinterpret_cast<const inotify_event*>(bytes + at);
            // The end of a folder itself has no name.
            if (event.len > 0) names.emplace_back(event.name);
            // A name of event.len bytes, padding included, follows each event, so the next one
            // begins behind both.
            at += static_cast<ssize_t>(sizeof event) + event.len;
        }
        return names;
    }

private:
    const int mHandle = inotify_init1(IN_NONBLOCK);
};

/// Remembers what the player sees.
class Screen : public engine::Component, public UpdateView {
public:
    void MessageBox(UpdateQuestion asked) override { question = std::move(asked); }
    void CloseMessageBox() override { question = {}; }
    void DisplayProgress(const std::string& info, float) override {
        // Progress comes again and again with the same text. It is kept once until the text
        // changes.
        if (progress.empty() || progress.back() != info) progress.push_back(info);
    }
    void DisplayVersion(const std::string& text) override { version = text; }
    void ShowBackground() override {}
    void InitCharacterTips() override {}
    void startup() override { isStarted = true; }

    /// "671007/671031" while a box is open that needs an answer.
    std::string Box() const { return question.yesAction ? question.title + "/" + question.content : ""; }
    // The question is taken out before its action runs, because the action may put up the next
    // box, which must not be wiped afterwards.
    void Press() { std::exchange(question, {}).yesAction(); }

    UpdateQuestion question;
    std::vector<std::string> progress;
    std::string version;
    bool isStarted = false;
    // The last member, so that it is destroyed before the fields its callbacks write to.
    Updater updater{this, *this};
};

class Updating : public ContentTree {
protected:
    // The client is opened on the tree with "old" in it. After that the tree changes and is packed
    // a second time into "new", from which the archive is made. So a test can tell by the text of
    // A.txt which files are in use.
    void SetUp() override {
        Write("Table/A.txt", "old");
        for (const char* name : {"Scene/Startup.scene", "UI2/AutoUpdate.prefab", "UI2/Startup.prefab"})
            Write(name, R"({"name": "Root"})");
        Open();
        Write("Table/A.txt", "new");
        // Makes the archive large enough to be cut in the middle, and gives the size in the
        // question: 300,000 / 1,048,576 is about 0.29.
        Write("Table/Large.bin.txt", std::string(300'000, 'x'));
        Pack(folder / "new");
        engine::NewNode("Game")->Add<PlainGame>();
        // These settings are static and may still hold what an earlier test left in them.
        CdnBases::URLIndex = 0;
        Define::IsPlainHttpAllowed = true;
        GameSetting::Channel = "chan";
        // The client has version 5 and Directory offers 7 by default, which is why the list is
        // called md5diff5.7.txt.
        Define::SetGameVersion("Cn", "Android", "chan", "1.2.3", "5", "77");
        engine::NewNode("Network")->Add<NetManager>();
        engine::Plugin::DeliverIn(loop);
        Table::Dictionary.Parse(Texts("810005"));
        Offer(Zip(folder / "new"));
    }
    void TearDown() override { engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>()); }

    /// Every text is its own id, but for the one that has a placeholder.
    static std::string Texts(const std::string& rest) {
        std::string table = "INT\tSTRING\tINT\nId\tDesc\tSplitId\n";
        for (int id = 671000; id < 671032; ++id) table += std::to_string(id) + "\t" + std::to_string(id) + "\t0\n";
        for (int id : {810006, 810007, 810008}) table += std::to_string(id) + "\t" + std::to_string(id) + "\t0\n";
        return table + "810005\t" + rest + "\t0\n";
    }
    static std::string Zip(const fs::path& from) {
        const fs::path file = from.parent_path() / "made.zip";
        // The same file is used for each archive, so the entries of the one before have to go.
        zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const auto& entry : fs::directory_iterator(from)) {
            const auto index = zip_file_add(archive, entry.path().filename().c_str(),
                                            zip_source_file(archive, entry.path().c_str(), 0, -1), 0);
            // Stored without compression, so the size of the archive follows that of its files,
            // and a test can find and change a byte of their content.
            zip_set_file_compression(archive, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0);
        }
        // libzip reads the source files here and not when they are added, so they must still exist
        // at this point.
        zip_close(archive);
        return *engine::ReadFile(file);
    }
    void Offer(const std::string& archive, const std::string& name = "a.zip", const std::string& versions = "5.7") {
        std::istringstream bytes(archive);
        // The list has one line with the name, the sum and a 0. The name goes in as given, while
        // the archive is saved under its last part. With "../a.zip" the list therefore points
        // outside of the folder, but the file stays within.
        engine::WriteFile(served / ("res/Md5Diff/md5diff" + versions + ".txt"),
                          name + "," + *engine::Md5Of(bytes) + ",0\n");
        engine::WriteFile(served / "res/Resources" / fs::path(name).filename(), archive);
    }
    /// By version: what the client finds in the files A/a.txt, B/b.txt and C/c.txt.
    using Versions = std::map<std::string, std::string>;
    /// The first one becomes that of the package. From each one there are updates to all later ones.
    void Offer(const Versions& versions) {
        // The map is sorted, so its first key is the oldest version.
        const std::string first = versions.begin()->first;
        const auto packed = [&](const std::string& version) {
            return version == first ? folder / "packaged" : folder / ("packed" + version);
        };
        for (const auto& [version, content] : versions) {
            const auto texts = engine::Split(content, ' ');
            for (std::size_t i = 0; i < texts.size(); ++i) {
                const std::string name = std::array{"A/a.txt", "B/b.txt", "C/c.txt"}[i];
                Write(name, texts[i]);
                // "nothing" stands for a file that this version does not have. Its folder goes
                // too, so that nothing is packed for it.
                if (texts[i] == "nothing") fs::remove_all((folder / "tree/Assets/Res" / name).parent_path());
            }
            Pack(packed(version));
            for (const auto& [older, ignored] : versions) {
                // Thanks to the order, the older versions come first. Versions 5, 6 and 7 give the
                // archives 56.zip, 57.zip and 67.zip with the lists 5.6, 5.7 and 6.7.
                if (older >= version) break;
                const fs::path changed = folder / "changed";
                fs::remove_all(changed);
                fs::create_directory(changed);
                for (const auto& file : fs::directory_iterator(packed(version)))
                    if (engine::ReadFile(file.path()) != engine::ReadFile(packed(older) / file.path().filename()))
                        fs::copy(file.path(), changed);
                Offer(Zip(changed), older + version + ".zip", older + "." + version);
            }
        }
        engine::WriteFile(folder / "packaged/Game.ver", "Cn,Android,chan,1.2.3," + first);
    }
    static std::string BaseOf(const demo::FileServer& server) {
        return "http://127.0.0.1:" + std::to_string(server.Port()) + "/";
    }

    /// A platform that names the servers when it is asked.
    void OpenPlatform() {
        // Two servers become "num": 2 with "path1" and "path2". No servers leave just "num": 0.
        std::string data = "\"num\": " + std::to_string(bases.size());
        for (std::size_t i = 0; i < bases.size(); ++i)
            data += ", \"path" + std::to_string(i + 1) + "\": \"" + bases[i] + "\"";
        auto own = std::make_unique<engine::SimulatedPlugin>(
            R"({"functions": {"getUpdateCDNPath": {"messages": [{"FuncName": ")" + cdnEvent + R"(", "jsondata": {)" +
            data + "}}]}" + otherAnswers + "}}");
        // The engine takes over ownership in the next line. This pointer serves to read the calls,
        // and holds until another plugin is set.
        plugin = own.get();
        engine::Plugin::SetCurrent(std::move(own));
        engine::NewNode("Platform")->Add<PlatformListener>();
    }
    void Begin() {
        OpenPlatform();
        screen = engine::NewNode("AutoUpdate")->Add<Screen>();
        screen->updater.Begin(true);
    }
    template <class Condition>
    bool Until(const Condition& condition) {
        // Real time, as the servers answer over real connections. The condition is tried once more
        // at the end, so a caller learns whether it came true or the time ran out.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }
    std::string NextBox() {
        // An empty result means that the game has started or the time is up, so tests that need
        // certainty also look at isStarted or at the files.
        Until([&] { return !screen->Box().empty() || screen->isStarted; });
        return screen->Box();
    }
    /// Events of the update that the platform was told: "4001 4002".
    std::string Events() const {
        std::string events;
        for (const auto& call : plugin->Calls())
            if (call.function == "UpLoadGameInfo" && call.argument.starts_with("40"))
                events += (events.empty() ? "" : " ") + call.argument.substr(0, 4);
        return events;
    }
    // Empty as long as no update has left a stamp. The stamp of the package lies in another folder
    // and does not count here.
    std::string Stamp() const { return engine::ReadFile(updates / "Game.ver").value_or(""); }
    std::string Loaded(const char* name = "Table/A.txt") {
        std::string text;
        manager->LoadSync(name, [&](const auto& asset) { text = TextOf(asset); });
        // Given back at once, so that a later call can see files that were replaced in the
        // meantime.
        manager->Unload(name);
        return text;
    }

    const fs::path updates = Define::AutoUpdateDownLoadPath();
    const fs::path archive = updates / ".archive/a.zip";
    const fs::path served = folder / "served";
    const std::string list = "res/Md5Diff/md5diff5.7.txt";
    // Port 0 picks a free one. The server needs served before it, and bases below needs the port
    // of the server, so the order of these members matters.
    demo::FileServer server{0, served};
    std::vector<std::string> bases{BaseOf(server)};
    std::string cdnEvent = "GetUpdateCDNPathSuccess", otherAnswers;
    Directory directory;
    const engine::SimulatedPlugin* plugin = nullptr;
    engine::Ref<Screen> screen;
};

TEST_F(Updating, FetchesUnpacksStampsAndStartsOnTheNewFiles) {
    Begin();
    EXPECT_EQ(screen->version, "GameVersion:Cn.Android.chan.1.2.3.5.77");
    // The content is put together from the text 671002, the size 0.29 and the text 671004, all
    // under the title 671000.
    EXPECT_THAT(NextBox(), HasSubstr("671000/6710020.29671004"));
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_TRUE(screen->isStarted);
    // The stamp differs from the version of the client in its last part, which is now the 7 that
    // the directory named.
    EXPECT_EQ(Stamp(), "Cn,Android,chan,1.2.3,7");
    EXPECT_EQ(Loaded(), "new");
    EXPECT_FALSE(fs::exists(archive));
    EXPECT_EQ(Events(), "4001 4002 4004 4005");
    // The HEAD request gives the size for the question. The archive itself is asked for after the
    // player has agreed, from byte 0 on.
    EXPECT_THAT(server.Requests(),
                ElementsAre("GET " + list, "HEAD res/Resources/a.zip", HasSubstr("GET res/Resources/a.zip 0-")));
}

TEST_F(Updating, GoesOnWhereTheConnectionBroke) {
    const std::string total = std::to_string(fs::file_size(served / "res/Resources/a.zip"));
    engine::WriteFile(updates / ".archive/older.zip", "half");
    Begin();
    NextBox();
    EXPECT_FALSE(fs::exists(updates / ".archive/older.zip")) << "nobody will go on with it";
    // The connection ends after 100,000 bytes. They stay on the disk, and the second try asks for
    // the range from byte 100,000 on, so what was fetched is not fetched twice.
    server.CutNext(100'000);
    screen->Press();
    EXPECT_EQ(NextBox(), "671011/671010");
    EXPECT_EQ(fs::file_size(archive), 100'000u);
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_THAT(server.Requests().back(), "GET res/Resources/a.zip 100000-" + total);
    EXPECT_EQ(Loaded(), "new");
    EXPECT_EQ(Events(), "4001 4003 4002 4004 4005");
}

TEST_F(Updating, WhatIsFetchedStaysUntilTheNewFilesDo) {
    // The whole archive is there already, so 0.00 is left to fetch, and the requests contain no
    // GET for it.
    engine::WriteFile(archive, *engine::ReadFile(served / "res/Resources/a.zip"));
    Begin();
    EXPECT_EQ(NextBox(), "671000/6710020.00671004");
    screen->Press();
    ASSERT_TRUE(Until([&] { return Events().ends_with("4005"); }));  // it is unpacked
    const FolderWatch watch{updates / ".unpacking", archive.parent_path()};
    EXPECT_EQ(NextBox(), "");
    // The list in .unpacking marks an update that can be undone, so it goes first. If the archive
    // went before it and the client ended in between, the next start would restore the old files
    // and have to fetch everything again.
    EXPECT_THAT(watch.Changes(), ElementsAre("list", "a.zip"));
    EXPECT_FALSE(fs::exists(archive));
    EXPECT_THAT(server.Requests(), Not(Contains(HasSubstr("GET res/Resources"))));
}

TEST_F(Updating, ADamagedDownloadBeginsAgainFromNothing) {
    // Fourteen bytes could be the start of the real archive by their number alone. The sum tells
    // that they are not, and the next try must not build on them.
    engine::WriteFile(archive, "something else");
    Begin();
    NextBox();
    screen->Press();
    EXPECT_EQ(NextBox(), "671011/671012");
    EXPECT_EQ(Events(), "4001");
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_EQ(Loaded(), "new");
}

TEST_F(Updating, AnArchiveThatWasReplacedByAShorterOneIsFetchedAnew) {
    // Longer than the archive on offer, so it cannot be a part of it. The question has to name the
    // full 0.29 again instead of a remainder below zero.
    engine::WriteFile(archive, std::string(9'000'000, 'x'));
    Begin();
    EXPECT_EQ(NextBox(), "671000/6710020.29671004");
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_EQ(Loaded(), "new");
}

TEST_F(Updating, AnArchiveThatCannotBeUnpackedChangesNothing) {
    std::string bytes = *engine::ReadFile(served / "res/Resources/a.zip");
    // Changes one byte within the long run of x. Offer then computes the sum of the changed
    // archive, so the download passes its check and the error comes up during the unpacking,
    // through the checksum inside the zip.
    bytes[bytes.find("xxxx") + 9] = 'y';
    Offer(bytes);
    Begin();
    NextBox();
    screen->Press();
    EXPECT_EQ(NextBox(), "671011/671010");
    EXPECT_EQ(Events(), "4001 4002 4004 4006");
    EXPECT_EQ(Stamp(), "");
    // Neither stamp nor files may have changed, and the archive is kept, since it matches its sum.
    EXPECT_EQ(Loaded(), "old");
    EXPECT_TRUE(fs::exists(archive));
    fs::remove(archive);
    screen->Press();
    EXPECT_EQ(NextBox(), "671011/671010");
    EXPECT_TRUE(fs::exists(archive)) << "whoever has deleted it to make room can go on only with the next start";
}

TEST_F(Updating, ABrokenUpdateKeepsNobodyOut) {
    const std::string good = Zip(folder / "new");
    engine::WriteFile(folder / "packaged/Game.ver", "Cn,Android,chan,1.2.3,5");
    for (const char* manifest : {"AssetBundles", "manifest.bundle"}) {
        // Overwrites both manifests with the good ones, so that each round has exactly one that is
        // damaged.
        fs::copy(folder / "new", folder / "broken", fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        engine::WriteFile(folder / "broken" / manifest, "damaged");
        Offer(Zip(folder / "broken"));
        Begin();
        NextBox();
        screen->Press();
        // The files are in place by the time the manifest turns out to be damaged, so the updater
        // has to refuse them at that point.
        EXPECT_EQ(NextBox(), "671011/671012") << manifest;
        engine::DestroyNow(screen);

        // The next start finds its way, and the repaired update.
        Define::UndoUnfinishedUpdate();
        Define::InitGameVersion();
        vessa::Assets::Clear();
        manager->IsInitOver = false;
        manager->LoadInitialize();
        Step(8);
        ASSERT_TRUE(manager->IsInitOver) << manifest;
        EXPECT_EQ(Define::smallVersion, "5");
        EXPECT_EQ(Loaded(), "old");
    }
    Offer(good);
    Begin();
    NextBox();
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_EQ(Loaded(), "new");
}

TEST_F(Updating, AnUpdateThatWouldKeepThePlayerOutIsRefused) {
    const std::string good = Zip(folder / "new");
    const auto fetch = [&] {
        // An update that succeeds changes this static version, and the list on offer is for
        // clients with version 5.
        Define::smallVersion = "5";
        Begin();
        NextBox();
        screen->Press();
        const std::string box = NextBox();
        engine::DestroyNow(screen);
        Define::UndoUnfinishedUpdate();  // with the next start
        return box;
    };
    // Each of these is needed to get as far as the next update. One is damaged in the tree at a
    // time, packed and offered with a correct sum, so the client has to notice it by loading the
    // file.
    for (const char* needed : {"Scene/Startup.scene", "UI2/AutoUpdate.prefab", "UI2/Startup.prefab"}) {
        Write(needed, "damaged");
        Pack(folder / "new");
        Offer(Zip(folder / "new"));
        EXPECT_EQ(fetch(), "671011/671012") << needed;
        EXPECT_EQ(Stamp(), "");
        // Repairs the tree before the next file has its turn.
        Write(needed, R"({"name": "Root"})");
    }
    Offer(good);
    EXPECT_EQ(fetch(), "");
    // The undoing at the end of fetch leaves a finished update alone.
    EXPECT_EQ(Stamp(), "Cn,Android,chan,1.2.3,7");
}

TEST_F(Updating, ServersMayCallTheirArchivesAsTheyLike) {
    fs::copy(served / "res/Resources/a.zip", served / "res/Resources/Game.ver");
    // The archive has the same name as the stamp. It must neither overwrite the stamp nor be taken
    // for it.
    Offer(*engine::ReadFile(served / "res/Resources/a.zip"), "Game.ver");
    Begin();
    NextBox();
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_EQ(Stamp(), "Cn,Android,chan,1.2.3,7");
}

TEST_F(Updating, ASizeThatWasWrongIsAskedAgain) {
    const std::string good = *engine::ReadFile(served / "res/Resources/a.zip");
    Offer(good + "more");
    Begin();
    NextBox();
    // The shorter archive replaces the other one after its size was asked. The download then
    // misses four bytes and fails like a broken connection.
    Offer(good);
    screen->Press();
    EXPECT_EQ(NextBox(), "671011/671010");
    // An empty list would give another message if it were read again. So the client still goes by
    // the sum it knows, but has asked for the size anew, as the download now counts as complete.
    engine::WriteFile(served / list, "");
    screen->Press();
    EXPECT_EQ(NextBox(), "671011/671012");  // the sum of the longer one
}

TEST_F(Updating, WhatIsLeftOfTheLastUpdateGoesWithTheNextStart) {
    engine::WriteFile(archive, "whole");
    // The same version as that of the client, so there is no update that could still need the
    // archive.
    directory.smallVersion = 5;
    Begin();
    EXPECT_EQ(NextBox(), "");
    EXPECT_FALSE(fs::exists(archive));
}

TEST_F(Updating, WhatAnUnfinishedUpdateHasReplacedComesBack) {
    engine::WriteFile(folder / "packaged/Game.ver", "Cn,Android,chan,1.2.3,5");
    Begin();
    NextBox();
    screen->Press();
    ASSERT_TRUE(Until([&] { return Events().ends_with("4005"); }));  // the new files are in place
    EXPECT_EQ(Stamp(), "Cn,Android,chan,1.2.3,7");
    // Ends the run after the files were replaced but before the game could start on them.
    engine::DestroyNow(screen);

    // Has to bring back the files as well as the stamp: the version is 5 again and A.txt reads
    // "old".
    Define::UndoUnfinishedUpdate();
    Define::InitGameVersion();
    EXPECT_EQ(Define::smallVersion, "5");
    vessa::Assets::Restart([] {}, [](const std::string& text) { FAIL() << text; });
    Step(4);
    EXPECT_EQ(Loaded(), "old");
    EXPECT_TRUE(fs::exists(archive)) << "it need not be fetched again";
}

TEST_F(Updating, WhatCannotComeBackStandsInNobodysWay) {
    engine::WriteFile(folder / "packaged/Game.ver", "Cn,Android,chan,1.2.3,5");
    engine::WriteFile(updates / "Game.ver", "Cn,Android,chan,1.2.3,6");
    // A folder that is not empty stands where the undoing expects its list, so it can neither be
    // read as a file nor be removed like one. The client must then fall back to the package with
    // version 5 instead of the 6 in the updates, and the next update has to work all the same.
    fs::create_directories(updates / ".unpacking/list/inside");
    Define::UndoUnfinishedUpdate();
    Define::InitGameVersion();
    EXPECT_EQ(Define::smallVersion, "5");
    Begin();
    NextBox();
    screen->Press();
    EXPECT_EQ(NextBox(), "");
    EXPECT_EQ(Loaded(), "new");
}

TEST_F(Updating, TheNextServerHelpsOut) {
    // Its folder does not exist, so its requests fail. The list and the size are each asked of
    // both servers.
    const demo::FileServer broken(0, folder / "nothing");
    bases = {BaseOf(broken), BaseOf(server)};
    Begin();
    EXPECT_THAT(NextBox(), HasSubstr("671002"));
    EXPECT_THAT(broken.Requests(), ElementsAre("GET " + list, "HEAD res/Resources/a.zip"));
    EXPECT_THAT(server.Requests(), ElementsAre("GET " + list, "HEAD res/Resources/a.zip"));
    EXPECT_EQ(Events(), "4001 4003 4001");

    // The next run in this process gets a shorter list.
    bases = {BaseOf(server)};
    engine::DestroyNow(screen);
    // The first run may have left the client at the second server. With one server in the list
    // that index no longer fits.
    Define::smallVersion = "5";
    Begin();
    EXPECT_THAT(NextBox(), HasSubstr("671002"));
}

// Each case breaks one thing and names the box that must come up. In "67102812" the error code 12
// follows the text 671028, and in "6710280" the code is 0, since the answer itself was fine but
// had no path. A new application is announced even if the path is missing too.
TEST_F(Updating, WhatCannotGoOnSaysSo) {
    const struct {
        const char* what;
        std::function<void()> change;
        std::string box;
    } cases[] = {
        {"no reply", [&] { directory.manner = Directory::Manner::IsSilent; }, "671007/671031"},
        {"no version", [&] { directory.error = 12; }, "671007/67102812"},
        {"new application", [&] { directory.hasNewVersion = true; }, "671000/671005"},
        {"new application, and no path",
         [&] {
             directory.hasNewVersion = true;
             directory.resourceUrls.clear();
         },
         "671000/671005"},
        {"no path", [&] { directory.resourceUrls.clear(); }, "671007/6710280"},
        {"no servers", [&] { bases.clear(); }, "671008/671009"},
        {"plain servers are not allowed", [&] { Define::IsPlainHttpAllowed = false; }, "671008/671009"},
        {"a path to another host",
         [&] {
             const std::string port = std::to_string(server.Port());
             // The base has no slash at its end. Joined with the path, its host and port would
             // turn into a user name and password in front of the @, and localhost would become
             // the host.
             bases = {"http://127.0.0.1:" + port};
             directory.resourceUrls = {"@localhost:" + port + "/res"};
         },
         "671008/671009"},
        {"no list", [&] { fs::remove(served / list); }, "671008/671009"},
        {"a list that goes on",
         [&] {
             const std::string line = *engine::ReadFile(served / list);
             // The first line is still correct, but 65,536 line breaks follow it. The list as a
             // whole has to be refused.
             engine::WriteFile(served / list, line + std::string(64 * 1024, '\n'));
         },
         "671008/671009"},
        {"an archive outside", [&] { Offer("x", "../a.zip"); }, "671008/671009"},
        {"the platform fails", [&] { cdnEvent = "GetUpdateCDNPathFail"; }, "671008/671009"},
        {"the platform is silent", [&] { cdnEvent = "Other"; }, "671008/671009"},
    };
    // Hides the member of the same name: these are the bytes of the good archive, from which Offer
    // renews list and file after each case.
    const std::string archive = *engine::ReadFile(served / "res/Resources/a.zip");
    for (const auto& [what, change, box] : cases) {
        change();
        Begin();
        EXPECT_EQ(NextBox(), box) << what;
        engine::DestroyNow(screen);
        // Puts back everything that any of the cases may have changed, so that their order does
        // not matter.
        directory.manner = Directory::Manner::Answers;
        directory.error = 0;
        directory.hasNewVersion = false;
        directory.resourceUrls = {"res"};
        Offer(archive);
        cdnEvent = "GetUpdateCDNPathSuccess";
        bases = {BaseOf(server)};
        Define::IsPlainHttpAllowed = true;
        Define::smallVersion = "5";
    }
}

TEST_F(Updating, ItsFilesAreThoseOfOneVersionWhateverIsOfferedAndWheneverItIsKilled) {
    // The texts are those of A, B and C. Version 7 returns A to "5" and has no C, so files left
    // over from 6 would show. Loaded has to give "nothing" for a file that is missing.
    const Versions versions{{"5", "5 5 nothing"}, {"6", "6 5 6"}, {"7", "5 7 nothing"}};
    Offer(versions);

    // A client that starts on what the one before has left, and brings itself up to date. Returns what is wrong.
    const auto run = [&] {
        // The child inherits the world and the assets of the test. They are cleared so that it
        // starts from the files on the disk, like a new process.
        loop.GetWorld().Clear();
        vessa::Assets::Clear();
        engine::Loop fresh;
        engine::NewNode("Game")->Add<PlainGame>();
        engine::NewNode("Network")->Add<NetManager>();
        manager = engine::NewNode("Start")->Add<MBundleManager>();
        Define::UndoUnfinishedUpdate();
        Define::InitGameVersion();
        manager->LoadInitialize();
        for (int i = 0; i < 3; ++i) fresh.Step(0.1f);
        const auto isWhole = [&] {
            // Compares the three texts with those of the version the client believes it has. For 6
            // they must be "6 5 6", and a mixture such as "6 7 6" fails.
            return Loaded("A/a.txt") + " " + Loaded("B/b.txt") + " " + Loaded("C/c.txt") ==
                   versions.at(Define::smallVersion);
        };
        // The result becomes the exit code: 1 if the resources did not load, 2 for a mixture found
        // at the start, 3 for one after the update.
        if (!manager->IsInitOver) return 1;
        if (!isWhole()) return 2;
        engine::Plugin::DeliverIn(fresh);
        Begin();
        // Agrees to each question until the game starts, so a failed try is repeated.
        while (!screen->isStarted) {
            fresh.Step(0.1f);
            if (!screen->Box().empty()) screen->Press();
        }
        return isWhole() ? 0 : 3;
    };
    // The seed is fixed, but the moments of the kills still depend on how fast the machine is.
    std::minstd_rand random(1);
    const auto sleep = [&](int most) {
        std::this_thread::sleep_for(std::chrono::microseconds(random() % static_cast<unsigned>(most)));
    };
    const auto start = [&](bool isKilled) {
        // Gives 5, 6 or 7, so the version on offer can also be older than the one the client has
        // reached. It is set before the child can ask.
        directory.smallVersion = static_cast<int>(5 + random() % 3);
        const pid_t child = fork();
        // The child has its own copy of the memory, but the files in updates are shared, and they
        // are what the next child starts on. _exit keeps it from running destructors and the rest
        // of the tests.
        if (child == 0) _exit(run());
        if (isKilled) {
            // Half of them while it puts the new files in place.
            if (random() % 2) {
                // Waits at most about a tenth of a second for the folder to appear, as there may
                // be no update to unpack, and kills up to 5 milliseconds later. The other half is
                // killed at a random moment in the first 60 milliseconds.
                for (int i = 0; i < 1000 && !fs::exists(updates / ".unpacking"); ++i) sleep(100);
                sleep(5000);
            } else {
                sleep(60'000);
            }
            kill(child, SIGKILL);
        }
        int status = 0;
        waitpid(child, &status, 0);
        // A child that was killed has no exit code and counts as fine. One that finished before
        // the kill still reports its own.
        return WIFEXITED(status) ? WEXITSTATUS(status) : 0;
    };
    // Four killed runs in a row work on each other's remains, then one runs to its end and has to
    // clean up. Removing updates takes the next course back to the package with version 5.
    for (int course = 0; course < 6; ++course) {
        for (int i = 0; i < 4; ++i) ASSERT_EQ(start(true), 0) << course;
        ASSERT_EQ(start(false), 0) << course;
        EXPECT_FALSE(fs::exists(updates / ".unpacking")) << course;
        EXPECT_TRUE(!fs::exists(archive.parent_path()) || fs::is_empty(archive.parent_path())) << course;
        fs::remove_all(updates);
    }
}

TEST_F(Updating, ACurrentClientStartsAtOnce) {
    directory.smallVersion = 5;
    Begin();
    EXPECT_EQ(NextBox(), "");
    EXPECT_TRUE(screen->isStarted);
    EXPECT_EQ(Stamp(), "");
    // The directory has named the version the client already has, so no file server is asked.
    EXPECT_THAT(server.Requests(), ElementsAre());
}

TEST_F(Updating, TheRestOfTheResourcesIsAnnounced) {
    directory.smallVersion = 5;
    // 3,145,728 - 524,288 = 2,621,440 bytes are missing, which is 2.5 MB of 1,048,576 bytes each.
    // The number replaces the {0} in the text 810005.
    otherAnswers = R"(, "isDownloadFinished": {"answer": false}, "getTotalSize": {"answer": 3145728},
                      "getCurrentDlSize": {"answer": 524288})";
    Table::Dictionary.Parse(Texts("{0} MB"));
    Begin();
    EXPECT_EQ(NextBox(), "810008/2.5 MB");
    EXPECT_EQ(screen->question.yesTitle, "OK");
    screen->Press();
    EXPECT_TRUE(screen->isStarted);
}

TEST_F(Updating, AnOldQuestionDoesNotDisturbTheNewOne) {
    // The connection breaks instead of staying silent, so the question comes up while the time
    // limit of the request may still be running. When it runs out later, it must not replace the
    // question of the second try.
    directory.manner = Directory::Manner::HangsUp;
    Begin();
    EXPECT_EQ(NextBox(), "671000/671006");
    directory.manner = Directory::Manner::Answers;
    screen->Press();
    EXPECT_THAT(NextBox(), HasSubstr("671002"));
    Step(120);  // until the old one's time is up
    EXPECT_THAT(screen->Box(), HasSubstr("671002"));
}

}  // namespace
