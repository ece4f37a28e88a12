/*
 * Checks how assets are read beside the running loop and handed over by it. A reader for ".note"
 * files waits at a gate that the tests open, which lets them look at the time between a request
 * and its result. Reading may happen on other threads, while results, callbacks and log lines come
 * when the loop steps or when somebody cannot wait. The fields made, lines and read record what
 * happened and in which order.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/AssetLoading.h"
#include "engine/asset/Bundle.h"
#include "engine/asset/Content.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

class Note : public Asset {};
class Half : public Asset {};

/// Files of the kind ".note" keep their reader waiting until the gate opens, and write down who made them.
class Background : public testing::Test {
protected:
    Background() {
        RegisterBasicAssets(AssetKinds::All());
        // The reader holds this fixture, so each test registers the kind anew. It gives back two
        // things: the function that makes the asset, and the names of the files needed for it,
        // here the one name that is the text of the note.
        AssetKinds::All().Add(typeid(Note), {".note"}, [this](const AssetFile& file) -> PreparedAsset {
            while (!isOpen) std::this_thread::yield();
            if (file.bytes == "broken") LogError("a broken note");
            if (file.bytes == "broken") return {};
            ++read;
            // The file is copied into the function, because making comes after the reader has
            // returned.
            const auto make = [this, file](const AssetSource& assets) {
                if (!file.bytes.empty()) assets(file.bytes, typeid(Note));
                made.push_back(file.name);
                return std::make_shared<Note>();
            };
            return {make, {file.bytes}};
        });
        SetLogToConsole(false);
        loop.FollowMachineClock();
    }
    ~Background() override {
        // Opened first, so that a reader still waiting at the gate can end.
        isOpen = true;
        Content::Current().SetLooseFolder({});
        SetLogToConsole(true);
        fs::remove_all(folder);
    }
    std::shared_ptr<AssetLoading> Load(const std::string& name) { return Content::Current().LoadLater(name); }
    void Write(const std::string& name, const std::string& text) {
        // A failed ASSERT leaves Write but not the test that called it.
        ASSERT_TRUE(WriteFile(folder / "Assets/Res" / name, text));
        Content::Current().SetLooseFolder(folder);
    }

    const fs::path folder = fs::temp_directory_path() / ("client-background-" + std::to_string(getpid()));
    std::atomic<bool> isOpen = false;
    std::atomic<int> read = 0;
    std::vector<std::string> made, lines;
    // The vector has no lock; this relies on log lines being told by the main thread, as
    // FaultsAreToldOnceAndByTheMainThread expects.
    LogSubscription log{[this](const LogEntry& entry) { lines.push_back(entry.text); }};
    // Declared last and so destroyed first, while the fields used by the reader and the log still
    // live.
    Loop loop;
};

TEST_F(Background, FramesGoOnAndResultsKeepTheOrderOfTheRequests) {
    Write("Slow.note", "");
    Write("Quick.txt", "");
    const auto slow = Load("Slow.note");
    const auto quick = Load("Quick.txt");
    std::vector<int> ended;
    slow->WhenDone([&] { ended.push_back(1); });
    quick->WhenDone([&] { ended.push_back(2); });
    // Quick.txt has no gate to wait at, but its result stays behind that of Slow.note, which was
    // asked for earlier.
    for (int i = 0; i < 20; ++i) loop.StepNow();
    EXPECT_THAT(ended, ElementsAre());
    isOpen = true;
    while (!quick->IsDone()) loop.StepNow();
    EXPECT_THAT(ended, ElementsAre(1, 2));
}

TEST_F(Background, WhoeverCannotWaitGetsItAtOnceAndItIsReadOnlyOnce) {
    Write("A.note", "");
    const auto loading = Load("A.note");
    // Find blocks this thread until the note is read, so another thread has to open the gate.
    std::thread opener([this] {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        isOpen = true;
    });
    const auto note = Content::Current().Find("A.note");
    opener.join();
    EXPECT_TRUE(note);
    // The note exists by now, but the earlier request ends only through a step or Finish, and then
    // gives the same object.
    EXPECT_FALSE(loading->IsDone());
    loading->Finish();
    EXPECT_EQ(loading->Result(), note);
    EXPECT_EQ(read, 1);
}

TEST_F(Background, PartsOfWhatCannotWaitAreReadSideBySide) {
    std::atomic<int> begun = 0, alone = 0;
    AssetKinds::All().Add(typeid(Half), {".half"}, [&](const AssetFile&) -> PreparedAsset {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        // Each reader counts itself and waits up to five seconds for the other. Read one after the
        // other, the first would give up with begun at 1 and raise alone to 1; side by side both
        // see 2 and alone stays 0.
        for (++begun; begun < 2 && std::chrono::steady_clock::now() < end;) std::this_thread::yield();
        alone += begun < 2;
        return {};
    });
    for (const char* name : {"A.half", "B.half"}) Write(name, "");
    Write("Whole.prefab", R"({"children": [{"template": "A.half"}, {"template": "B.half"}]})");
    EXPECT_TRUE(Content::Current().Find("Whole.prefab"));
    EXPECT_EQ(begun, 2);
    EXPECT_EQ(alone, 0);
}

TEST_F(Background, WhatAFileNamesIsMadeBeforeIt) {
    Write("Top.note", "Middle.note");
    Write("Middle.note", "Low.note");
    Write("Low.note", "");
    Write("Round.note", "Round.note");
    isOpen = true;
    const auto loading = Load("Top.note");
    // Results keep the order of the requests, so once Round.note is done, Top.note is done too.
    const auto round = Load("Round.note");
    while (!round->IsDone()) loop.StepNow();
    EXPECT_THAT(made, ElementsAre("Low.note", "Middle.note", "Top.note", "Round.note"));
    EXPECT_THAT(lines, ElementsAre("Round.note needs itself"));
}

TEST_F(Background, FaultsAreToldOnceAndByTheMainThread) {
    Write("A.note", "broken");
    isOpen = true;
    const auto loading = Load("A.note");
    while (!loading->IsReady()) std::this_thread::yield();
    // The reading is over and has met its fault, but the loop has not stepped since, so the line
    // is still held back.
    EXPECT_THAT(lines, ElementsAre());
    while (!loading->IsDone()) loop.StepNow();
    EXPECT_FALSE(loading->Result());
    EXPECT_THAT(lines, ElementsAre("a broken note"));
}

TEST_F(Background, ABundleThatClosesMeanwhileStillGivesWhatWasAskedFor) {
    Write("Text/A.txt", "a");
    ASSERT_TRUE(Pack(folder, folder / "packed"));
    // Without the loose folder the text can come from the bundle alone.
    Content::Current().SetLooseFolder({});
    const auto opening = Bundle::OpenLater(folder / "packed/text.bundle");
    while (!opening->IsDone()) loop.StepNow();
    const auto loading = opening->Result()->LoadLater("A.txt");
    // Unloaded between the request and its result, which must still arrive.
    opening->Result()->Unload();
    while (!loading->IsDone()) loop.StepNow();
    EXPECT_EQ(std::dynamic_pointer_cast<TextAsset>(loading->Result())->Text(), "a");
}

}  // namespace
