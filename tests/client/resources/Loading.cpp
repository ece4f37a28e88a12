/*
 * Puts the asset loader, its tickets and the bundles beneath them through their paces on real
 * packed files. A test writes a small content tree, opens a manager on it and then moves time on
 * by hand, so it decides what happens between a request and its arrival. Callbacks leave the texts
 * they receive in one list, which shows their order as well as their number. The other evidence is
 * the reference count that the manager keeps for a full path, and weak or shared pointers that
 * show when an asset or bundle has really been dropped.
 */
#include <sys/resource.h>

#include "client/resources/LoadTicket.h"
#include "client/resources/vessa/Asset.h"
#include "client/resources/vessa/Bundle.h"
#include "client/resources/vessa/Bundles.h"
#include "engine/object/Template.h"
#include "engine/platform/SimulatedPlugin.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

class Loading : public ContentTree {
protected:
    // The callback holds the fixture by pointer and turns the asset into text at once, so the list
    // keeps no asset alive. An asset that did not come is recorded as "nothing".
    MBundleManager::Callback Note() {
        return [this](const std::shared_ptr<engine::Asset>& asset) { heard.push_back(TextOf(asset)); };
    }
    // Looks the path up with find, because operator[] would add an entry and spoil the checks that
    // the dictionary is empty. The key is the full path from "Assets/Res/" on, not the short one
    // that loads are given.
    std::int32_t CountOf(const std::string& path) const {
        const auto found = manager->AssetDic.find(path);
        return found == manager->AssetDic.end() ? 0 : found->second->refCount;
    }
    std::vector<std::string> heard;
};

TEST_F(Loading, ShortPathsBecomeFullOnes) {
    EXPECT_EQ(MBundleManager::SetAssetName("UI2/AutoUpdate"), "Assets/Res/UI2/AutoUpdate.prefab");
    EXPECT_EQ(MBundleManager::SetAssetName("Table/Icon.txt"), "Assets/Res/Table/Icon.txt");
    // A dot anywhere in the path, even in a folder name, keeps ".prefab" from being appended, so
    // "v1.2/Icon" gets nothing but the prefix.
    EXPECT_EQ(MBundleManager::SetAssetName("v1.2/Icon"), "Assets/Res/v1.2/Icon");
}

TEST_F(Loading, OneAssetServesAllWhoAskForItsPath) {
    Write("Table/A.txt", "a");
    Open();
    manager->LoadAsync("Table/A.txt", Note());
    manager->LoadAsync("Table/A.txt", Note());
    // Nothing may be called back inside LoadAsync here, although the file exists.
    EXPECT_THAT(heard, ElementsAre());
    // A synchronous load brings the waiting ones to their end.
    manager->LoadSync("Table/A.txt", Note());
    // Just the synchronous caller has heard by now. The two waiting callbacks come with the next
    // frames, even though the asset is already there.
    EXPECT_THAT(heard, ElementsAre("a"));
    Step(2);
    EXPECT_THAT(heard, ElementsAre("a", "a", "a"));
    // Two asynchronous loads and one synchronous load make three references on a single entry, so
    // it takes three unloads to remove it.
    EXPECT_EQ(CountOf("Assets/Res/Table/A.txt"), 3);
    EXPECT_EQ(manager->AssetLoading["Assets/Res/Table/A.txt"], 0);

    // A weak pointer, since a shared one would itself keep the asset alive and the check below
    // could not succeed.
    const std::weak_ptr<engine::Asset> loaded = manager->AssetDic["Assets/Res/Table/A.txt"]->asset;
    for (int i = 0; i < 3; ++i) manager->Unload("Table/A.txt");
    EXPECT_TRUE(manager->AssetDic.empty());
    Step(2);
    EXPECT_TRUE(loaded.expired());
    // One unload more than there were loads must not queue anything for removal.
    manager->Unload("Table/A.txt");
    EXPECT_TRUE(manager->AssetRemoveing.empty());
}

TEST_F(Loading, AnUnloadThatOvertakesItsLoadWaitsForTheNextOne) {
    Write("Table/A.txt", "a");
    Open();
    manager->LoadAsync("Table/A.txt", Note());
    // Comes before the load has arrived. The load still completes, calls back and counts 1, so
    // this early unload takes nothing away, and the entry goes with the unload that follows the
    // arrival.
    manager->Unload("Table/A.txt");
    Step(5);
    EXPECT_THAT(heard, ElementsAre("a"));
    EXPECT_EQ(CountOf("Assets/Res/Table/A.txt"), 1);
    manager->Unload("Table/A.txt");
    EXPECT_TRUE(manager->AssetDic.empty());
}

TEST_F(Loading, ATicketGivesBackItsOwnLoadWheneverThatArrives) {
    Write("Table/A.txt", "a");
    Open();
    const std::string path = "Assets/Res/Table/A.txt";
    LoadTicket kept("Table/A.txt", Note());
    // This ticket is a temporary that dies at the end of the statement, before its load arrives.
    // Its callback is therefore never heard, and the count settles at 1, for the ticket that was
    // kept.
    LoadTicket("Table/A.txt", Note());
    Step(5);
    EXPECT_THAT(heard, ElementsAre("a"));
    EXPECT_EQ(CountOf(path), 1);

    // The callback comes inside the call, and what it throws leaves nothing behind.
    EXPECT_THROW(LoadTicket("Table/A.txt", [](const auto&) { throw std::runtime_error("broken"); }), std::exception);
    // Moving hands the load over without touching the count: the source becomes empty and the
    // count stays 1.
    LoadTicket moved = std::move(kept);
    EXPECT_FALSE(kept);
    EXPECT_EQ(CountOf(path), 1);
    const std::weak_ptr<engine::Asset> loaded = manager->AssetDic[path]->asset;
    // The new ticket is made before the old load is given back, so the count goes from 1 to 2 and
    // back to 1. It never touches 0, and the asset is not dropped in between.
    moved = LoadTicket::Now("Table/A.txt", Note());
    Step(2);
    EXPECT_FALSE(loaded.expired());
    moved = {};
    EXPECT_EQ(CountOf(path), 0);
    // The failed load reports "nothing", and the temporary ticket gives it back at once, so no
    // entry for the missing path remains.
    LoadTicket::Now("Table/None.txt", Note());
    EXPECT_THAT(heard, ElementsAre("a", "a", "nothing"));
    EXPECT_TRUE(manager->AssetDic.empty());
}

TEST_F(Loading, WhatIsMissedKeepsNothingFromComingLater) {
    Write("Table/A.txt", "a");
    Write("Table/B.txt", "b");
    // The reference makes one.bundle depend on table.bundle, so loading this asset also asks for
    // the bundle that is about to be absent.
    Write("One/User.asset", R"({"Plugins.Vessa.AssetsManifest": {"downloadURL": "Table/A.txt"}})");
    Open();
    // The platform fetches some bundles while the game runs.
    const fs::path bundle = folder / "packaged/table.bundle";
    // Taken away after Open, so the manifest still lists the bundle while its file is gone.
    fs::rename(bundle, folder / "later");
    const LoadTicket user = LoadTicket::Now("One/User.asset");
    const LoadTicket soon("Table/B.txt", Note());
    Step(5);
    // The three tickets stay alive to the end of the test. Their failed loads are still held when
    // the file returns, and the loads below must succeed in spite of them.
    const LoadTicket now = LoadTicket::Now("Table/A.txt", Note());
    fs::rename(folder / "later", bundle);
    for (const char* name : {"Table/A.txt", "Table/B.txt"}) manager->LoadSync(name, Note());
    EXPECT_THAT(heard, ElementsAre("nothing", "nothing", "a", "b"));
}

TEST_F(Loading, AManagerThatGoesGivesItsLoadsBack) {
    Write("Table/A.txt", "a");
    Write("Table/B.txt", "b");
    Open();
    LoadTicket old = LoadTicket::Now("Table/A.txt");
    // A load without a ticket, which nobody gives back. The manager has to release it when it is
    // destroyed, or the asset below would not expire.
    manager->LoadSync("Table/A.txt");
    const std::weak_ptr<vessa::Asset> held = manager->AssetDic["Assets/Res/Table/A.txt"];
    manager->LoadAsync("Table/B.txt", Note());
    // The load of B is still on its way here, and its callback is nevertheless heard once.
    engine::DestroyNow(manager->GetNode());
    Step(5);
    EXPECT_TRUE(held.expired());
    EXPECT_THAT(heard, ElementsAre("b"));

    manager = engine::NewNode("Start")->Add<MBundleManager>();
    const LoadTicket next = LoadTicket::Now("Table/A.txt");
    // This ticket's load belonged to the destroyed manager. Letting go of it must not lower the
    // count that the new manager keeps for the same path, which therefore stays 1.
    old = {};
    EXPECT_EQ(CountOf("Assets/Res/Table/A.txt"), 1);
}

TEST_F(Loading, WhatNoBundleHoldsComesWithoutObject) {
    Write("Table/A.txt", "a");
    Open();
    manager->LoadAsync("Table/B.txt", Note());
    // No frame has passed: for a path that no bundle holds, the callback comes inside LoadAsync
    // itself.
    EXPECT_THAT(heard, ElementsAre("nothing"));
    EXPECT_TRUE(Logged("检查文件是否在bundle里Assets/Res/Table/B.txt"));
    // The lookup ignores upper and lower case.
    EXPECT_TRUE(manager->ContainsRes("TABLE/a.TXT"));
    EXPECT_FALSE(manager->ContainsRes("Table/B.txt"));
}

TEST_F(Loading, OneFailingCallbackKeepsNobodyElseWaiting) {
    Write("Table/A.txt", "a");
    Open();
    // Both callbacks wait for the same asset and the throwing one was registered first, so the
    // second is reached only if the exception is caught between them.
    manager->LoadAsync("Table/A.txt", [](const auto&) { throw std::runtime_error("broken"); });
    manager->LoadAsync("Table/A.txt", Note());
    Step(5);
    EXPECT_THAT(heard, ElementsAre("a"));
}

TEST_F(Loading, ACallbackMayLoadMore) {
    Write("Table/A.txt", "a");
    Write("Other/B.txt", "b");
    Open();
    manager->LoadAsync("Table/A.txt", [this](const auto&) {
        // Fifty requests for paths that do not exist, made from within a callback, enter the
        // loader while it is still delivering a result. The one real request after them must still
        // be served.
        for (int i = 0; i < 50; ++i) manager->LoadAsync("Other/" + std::to_string(i) + ".txt");
        manager->LoadAsync("Other/B.txt", Note());
    });
    Step(8);
    EXPECT_THAT(heard, ElementsAre("b"));
}

TEST_F(Loading, BundlesBringWhatTheyNeedAndTakeItAway) {
    Write("Share/Note.txt", "shared");
    // Bundles are named after the folder in lower case, so this file lands in one.bundle and its
    // reference makes share.bundle a dependency.
    Write("One/A.asset", R"({"Plugins.Vessa.AssetsManifest": {"downloadURL": "Share/Note.txt"}})");
    Write("Two/B.asset", R"({"Plugins.Vessa.AssetsManifest": {"downloadURL": "Share/Note.txt"}})");
    Open();
    const auto one = vessa::Bundles::LoadAsync("one.bundle");
    const auto two = vessa::Bundles::LoadAsync("two.bundle");
    ASSERT_EQ(one->dependencies.size(), 1u);
    // Holding the Bundle object does not count as a use. It merely lets the test see when its
    // assetBundle is dropped.
    const auto shared = one->dependencies[0];
    EXPECT_EQ(shared, two->dependencies[0]);
    // One reference for each bundle that depends on it. Unloading the first leaves 1 and the
    // content stays; unloading the second lets it go two frames later.
    EXPECT_EQ(shared->refCount, 2);
    Step(3);
    vessa::Bundles::Unload(one);
    Step(2);
    EXPECT_TRUE(shared->assetBundle);
    vessa::Bundles::Unload(two);
    Step(2);
    EXPECT_FALSE(shared->assetBundle);
}

TEST_F(Loading, AReloadedBundleHasItsNewContent) {
    Write("Table/A.txt", "old");
    Open();
    // Keeps hold of the object from before the reload, to show that the reload empties it instead
    // of leaving the old content open beside the new.
    const auto before = vessa::Bundles::Load("table.bundle");
    Write("Table/A.txt", "new");
    Pack(folder / "packaged");
    vessa::Bundles::ReLoadBundles("table.bundle");
    EXPECT_FALSE(before->assetBundle);
    manager->LoadSync("Table/A.txt", Note());
    EXPECT_THAT(heard, ElementsAre("new"));
}

TEST_F(Loading, EightBundlesOpenAtATimeAndFinishedOnesBlockNobody) {
    for (int i = 0; i < 20; ++i) Write("F" + std::to_string(i) + "/A.txt", std::to_string(i));
    Open();
    std::vector<std::shared_ptr<vessa::Bundle>> bundles;
    for (int i = 0; i < 20; ++i) bundles.push_back(vessa::Bundles::LoadAsync("f" + std::to_string(i) + ".bundle"));
    // A single update by hand, without a frame of the loop, shows how many are started in one go:
    // 8 of the 20.
    vessa::Bundles::Update();
    const auto started = [&] {
        return std::count_if(bundles.begin(), bundles.end(),
                             [](const auto& b) { return b->loadState != vessa::LoadState::Init; });
    };
    EXPECT_EQ(started(), 8);
    // Synchronous requests for the next ones finish them while they are still queued.
    for (int i = 8; i < 18; ++i) EXPECT_TRUE(vessa::Bundles::Load("f" + std::to_string(i) + ".bundle")->assetBundle);
    Step(4);
    // After the first 8 and the 10 finished synchronously, just f18 and f19 are left. They stand
    // in the queue behind the ten finished ones and must still get their turn.
    EXPECT_EQ(started(), 20);
}

TEST_F(Loading, UpdatesWinOverThePackage) {
    Write("Table/A.txt", "packaged");
    Open();
    const auto own = fs::path(vessa::Assets::updatePath);
    const auto background = folder / "background";
    // The simulated platform answers getResCachePath with the background folder, whose "assets"
    // subfolder is then searched for bundles.
    engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>(
        R"({"functions": {"getResCachePath": {"answer": ")" + background.string() + "\"}}}"));
    for (const auto& [place, text] : {std::pair(own, "own"), std::pair(background / "assets", "background"),
                                      std::pair(Define::AutoUpdateDownLoadPath(), "update")}) {
        // Overwrites the one source file before each packing, so the text of a loaded asset tells
        // which folder its bundle came from.
        Write("Table/A.txt", text);
        Pack(place);
    }
    // Goes from the strongest place to the weakest and removes the bundle from each after using
    // it, so that the next load has to fall back one place further.
    for (const auto& place : {Define::AutoUpdateDownLoadPath(), background / "assets", own, folder / "packaged"}) {
        manager->LoadSync("Table/A.txt", Note());
        manager->Unload("Table/A.txt");
        // Without the unload and these frames the asset would still be in memory, and the next
        // load would return the previous text.
        Step(2);
        fs::remove(place / "table.bundle");
    }
    EXPECT_THAT(heard, ElementsAre("update", "background", "own", "packaged"));
    // The loop has removed the packaged file as well, so the packaged folder is the answer even
    // when the bundle is found nowhere.
    EXPECT_EQ(vessa::Bundles::GetDataPath("table.bundle"), (folder / "packaged").string() + "/");
    // The current plugin is shared by the whole process, so the answer with this test's folder
    // must not stay behind.
    engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>());
}

TEST_F(Loading, VariantsAreChosenByPreference) {
    Write("Table/A.txt", "a");
    Open();
    auto manifest = std::make_shared<engine::BundleManifest>();
    // A manifest made by hand: the part after the dot is the variant, and "icons" has none, so its
    // name comes back unchanged.
    for (const char* name : {"ui.low", "ui.high", "icons"}) manifest->bundles.push_back({name, {}, {}});
    vessa::Bundles::manifest = manifest;
    // The order is the preference: both variants of "ui" exist, and "high" wins because it stands
    // first.
    vessa::Bundles::activeVariants = {"high", "low"};
    EXPECT_EQ(vessa::Bundles::RemapVariantName("ui"), "ui.high");
    EXPECT_EQ(vessa::Bundles::RemapVariantName("icons"), "icons");
    vessa::Bundles::activeVariants = {"other"};
    // No variant in the manifest is active now. The requested "high" does not count either: the
    // first entry with the base name "ui" is taken, and a warning is logged.
    EXPECT_EQ(vessa::Bundles::RemapVariantName("ui.high"), "ui.low");
    EXPECT_TRUE(Logged("Ambiguous asset bundle variant"));
}

TEST_F(Loading, AnAssetLivesAsLongAsItsUsers) {
    Write("Table/A.txt", "a");
    Open();
    const auto user = engine::NewNode("User");
    const auto asset = manager->LoadSync("Table/A.txt");
    // Ties the asset to the node. The unload below brings the load count down, but the content
    // stays until the node is destroyed too.
    asset->Require(user);
    manager->Unload("Table/A.txt");
    Step(2);
    EXPECT_TRUE(asset->asset);
    engine::DestroyNow(user);
    Step(2);
    EXPECT_FALSE(asset->asset);
}

TEST_F(Loading, AfterAnUpdateNewLoadsFindWhatItBrought) {
    Write("Table/A.txt", "old");
    Write("Same/A.txt", "same");
    Write("Share/Note.txt", "old note");
    Write("One/A.asset", R"({"Plugins.Vessa.AssetsManifest": {"downloadURL": "Share/Note.txt"}})");
    Open();
    const auto held = manager->LoadSync("Table/A.txt");
    const auto same = manager->LoadSync("Same/A.txt");
    const auto user = manager->LoadSync("One/A.asset");
    // Asked for before it exists. This failure must not be remembered after the update, and the
    // load still has to be given back.
    const auto missing = manager->LoadSync("New/B.txt");

    Write("Table/A.txt", "new");
    Write("Share/Note.txt", "new note");
    Write("New/B.txt", "b");
    // Packed beside the packaged content, so that just the chosen bundles reach the update folder.
    // one.bundle is not among them, though the share.bundle it depends on is.
    Pack(folder / "new");
    for (const char* changed : {"table.bundle", "share.bundle", "new.bundle", "AssetBundles", "manifest.bundle"})
        fs::copy(folder / "new" / changed, Define::AutoUpdateDownLoadPath());
    // Something that bears the bundle's name but is no file must not hide the packaged bundle, so
    // "same" still loads.
    fs::create_directory(Define::AutoUpdateDownLoadPath() / "same.bundle");  // which is no bundle
    bool isReady = false;
    vessa::Assets::Restart([&] { isReady = true; }, [](const std::string& text) { FAIL() << text; });
    Step(3);
    ASSERT_TRUE(isReady);

    for (const char* name : {"Table/A.txt", "Same/A.txt", "New/B.txt"}) manager->LoadSync(name, Note());
    EXPECT_THAT(heard, ElementsAre("new", "same", "b"));
    // Whoever held the asset before the update keeps the old content; only new loads see the new
    // one.
    EXPECT_EQ(TextOf(held->asset), "old");
    // Its bundle did not change, so the very same object is handed out again.
    EXPECT_EQ(manager->LoadSync("Same/A.txt"), same);
    // Assets that need a new one are loaded anew, too.
    EXPECT_NE(manager->LoadSync("One/A.asset"), user);

    // Each load is given back once, whichever it was.
    for (const char* name : {"Table/A.txt", "One/A.asset", "New/B.txt"})
        for (int i = 0; i < 2; ++i) manager->Unload(name);
    // Loaded three times: before the update, in the loop after it and in the comparison. The other
    // three paths were loaded twice each, in part before the update and in part after it.
    for (int i = 0; i < 3; ++i) manager->Unload("Same/A.txt");
    EXPECT_TRUE(manager->AssetDic.empty());
    Step(2);
    for (const auto& asset : {held, same, user}) EXPECT_FALSE(asset->asset);
}

TEST_F(Loading, ADamagedUpdateIsFetchedAnewOnceForEachVersion) {
    Write("Scene/A.scene", R"({"roots": []})");
    Open();
    const auto updates = Define::AutoUpdateDownLoadPath(), bundle = updates / "scene_a.bundle";
    // Plays one start with the given version: writes the version file, loads the scene from the
    // update folder and lets the loader clear up. The result tells whether the version file
    // survived, as its removal is what makes the update be fetched again.
    const auto isKept = [&](const std::string& version) {
        Define::smallVersion = version;
        engine::WriteFile(updates / "Game.ver", "Cn,Android,chan,1.0.0," + version);
        const LoadTicket scene = LoadTicket::Scene("Scene/A.scene");
        Step(3);
        vessa::Assets::RenewDamagedUpdates();
        return fs::exists(updates / "Game.ver");
    };
    fs::copy(folder / "packaged/scene_a.bundle", bundle);
    EXPECT_TRUE(isKept("1"));
    // The ticket inside isKept is gone by now. These frames let its bundle go before the file is
    // overwritten, so that the next load reads it from disk.
    Step(3);
    engine::WriteFile(bundle, "damaged");
    EXPECT_FALSE(isKept("2"));
    // Still damaged, but this version has been renewed once already, so it is kept this time.
    // Otherwise a bundle that always arrives broken would be fetched without end.
    EXPECT_TRUE(isKept("2"));
    // As if worn-out storage had lost it: its first byte is an I/O error.
    fs::remove(bundle);
    fs::create_symlink("/proc/self/mem", bundle);
    EXPECT_FALSE(isKept("3"));
    // The version is static and would otherwise reach the tests that follow.
    Define::smallVersion.clear();
}

TEST_F(Loading, UpdatesThatOnlyCannotBeReadNowAreKept) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizers look at objects by way of a pipe, which needs files";
#endif
    Write("Table/A.txt", "a");
    Pack(folder / "packaged");
    const auto updates = Define::AutoUpdateDownLoadPath();
    for (const char* file : {"AssetBundles", "table.bundle"}) fs::copy(folder / "packaged" / file, updates);
    // Made by hand instead of by Open, because the first initialization has to run under the limit
    // set below.
    manager = engine::NewNode("Start")->Add<MBundleManager>();
    // The process may open no more files.
    rlimit usual;
    getrlimit(RLIMIT_NOFILE, &usual);
    // Lowers the soft limit and leaves the hard one, so the process may raise it again without
    // special rights.
    const rlimit none{0, usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    manager->LoadInitialize();
    Step(10);
    setrlimit(RLIMIT_NOFILE, &usual);
    EXPECT_FALSE(manager->IsInitOver);
    // The failure is reported and the update files stay: an error that may pass is no proof of
    // damage.
    EXPECT_NE(manager->InitFailure, "");
    EXPECT_TRUE(fs::exists(updates / "table.bundle"));

    // The same manager can be initialized again after a failure and then succeeds.
    manager->LoadInitialize();
    Step(3);
    EXPECT_TRUE(manager->IsInitOver);
}

}  // namespace
