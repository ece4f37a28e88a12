/*
 * Fetches files, bundles and assets over HTTP from a server in the same process and checks what
 * arrives and what was asked for. Fetch drives one download by hand, while bundles and assets run
 * with the steps of the loop. The server's list of requests shows whether a file was resumed, left
 * alone or taken from the cache.
 */
#include <thread>

#include "client/resources/vessa/Bundle.h"
#include "client/resources/vessa/Bundles.h"
#include "client/resources/vessa/Download.h"
#include "client/resources/vessa/Utility.h"
#include "client/resources/vessa/Versions.h"
#include "client/resources/vessa/WebAsset.h"
#include "client/resources/vessa/WebBundle.h"
#include "demo/server/FileServer.h"
#include "engine/platform/Device.h"
#include "tests/client/resources/Tree.h"

using namespace client::vessa;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Downloads : public ContentTree {
protected:
    template <class Condition>
    void Until(const Condition& condition) {
        // Gives up after 10,000 rounds without a word, so a stuck download shows up in the checks
        // that follow and not as a hang.
        for (int i = 0; i < 10'000 && !condition(); ++i) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    /// Its error, or "completed".
    std::string Fetch(const std::string& name, const std::string& version) {
        Download download(base + name, target, version);
        std::string result;
        download.completed = [&] { result = "completed"; };
        download.Start();
        Until([&] {
            download.Update();
            return download.isDone;
        });
        // Both parts are joined, so exactly "completed" also means that there was no error.
        return result + download.error;
    }

    const std::string target = (folder / "kept/file").string();
    // Port 0 lets the system choose a free one. The address below needs that port, so the server
    // has to be declared first.
    demo::FileServer server{0, folder / "served"};
    const std::string base = "http://127.0.0.1:" + std::to_string(server.Port()) + "/";
};

TEST_F(Downloads, GoOnWithTheSameVersionAndBeginAnewWithAnother) {
    engine::WriteFile(folder / "served/a", "0123456789");
    Versions::Clear();
    // No version is on record for this file, so its bytes must not be continued.
    engine::WriteFile(target, "an old and longer file");
    EXPECT_EQ(Fetch("a", "1"), "completed");
    EXPECT_EQ(engine::ReadFile(target), "0123456789");
    engine::WriteFile(target, "0123");
    EXPECT_EQ(Fetch("a", "1"), "completed");
    EXPECT_EQ(engine::ReadFile(target), "0123456789");
    EXPECT_EQ(Fetch("a", "1"), "completed");
    // The first fetch begins at 0, the second goes on after the four bytes of "0123", and the
    // third finds all ten there and asks only for the head.
    EXPECT_THAT(server.Requests(), ElementsAre("HEAD a", "GET a 0-", "HEAD a", "GET a 4-", "HEAD a"));
    // Longer than the served file, so it cannot be a beginning of it and is fetched anew.
    engine::WriteFile(target, "0123456789 and more");
    EXPECT_EQ(Fetch("a", "1"), "completed");
    EXPECT_EQ(engine::ReadFile(target), "0123456789");

    server.CutNext(3);
    EXPECT_THAT(Fetch("a", "2"), testing::Not(HasSubstr("completed")));
    // Another version: the old ten bytes are gone, and the three that came before the cut are
    // kept.
    EXPECT_EQ(engine::ReadFile(target), "012");
    EXPECT_THAT(Fetch("missing", "3"), HasSubstr("404"));
}

TEST_F(Downloads, VersionsAreKeptLineByLine) {
    engine::WriteFile(Utility::GetRelativePath4Update("download.txt"), "a=1\n\nb\nc=2=3\n");
    Versions::Load();
    // "b" has no value and gives nothing; "c=2=3" gives only the 2 between the signs.
    EXPECT_EQ(Versions::Get("a") + Versions::Get("b") + Versions::Get("c"), "12");
    Versions::Set("a", "5");
    Versions::Save();
    // Emptied in between, so that the 5 can come only from the file.
    Versions::Clear();
    Versions::Load();
    EXPECT_EQ(Versions::Get("a"), "5");
}

TEST_F(Downloads, HaveAFolderForEachPlatform) {
    Utility::downloadURL = "https://host";
    // A reference into the shared device. Its value is copied next and put back at the end for the
    // other tests.
    std::string& system = engine::ThisDevice().system;
    const std::string own = system;
    for (const auto& [here, folder] : {std::pair{"Mac OS X", "OSX"}, {"Emscripten", "WebGL"}, {"Linux", "Linux"}}) {
        system = here;
        EXPECT_EQ(Utility::GetDownloadURL("a.bundle"), "https://host/" + std::string(folder) + "/a.bundle");
    }
    system = own;
}

TEST_F(Downloads, BundlesAndAssetsComeFromTheWebToo) {
    Write("Table/A.txt", "a");
    Open();
    Pack(folder / "served");
    // Without the packaged copy the bundle has to come from the address below.
    std::filesystem::remove(folder / "packaged/table.bundle");
    Bundles::dataPath = base;
    for (int i = 0; i < 2; ++i) {
        std::string text;
        manager->LoadAsync("Table/A.txt", [&](const auto& asset) { text = TextOf(asset); });
        Until([&] { return !text.empty(); });
        EXPECT_EQ(text, "a");
        manager->Unload("Table/A.txt");
        // Gives the unloading time to finish, so the second round really loads again.
        Step(2);
    }
    // The second time it was in the cache.
    EXPECT_THAT(server.Requests(), ElementsAre("GET table.bundle"));
    WebBundle::ClearCache();
    // With the cache empty this has to fetch too, and the text must be there without any step.
    manager->LoadSync("Table/A.txt", [&](const auto& asset) { EXPECT_EQ(TextOf(asset), "a"); });

    engine::WriteFile(folder / "served/note.txt", "note");
    const auto note = Assets::LoadAsync(base + "note.txt", typeid(engine::TextAsset));
    Until([&] { return note->isDone(); });
    EXPECT_EQ(note->text, "note");
    const auto missing = Assets::LoadAsync(base + "missing", typeid(engine::Asset));
    Until([&] { return missing->isDone(); });
    EXPECT_THAT(missing->error(), HasSubstr("404"));
}

}  // namespace
