/*
 * Runs the real update window, first alone and without a platform, then as part of the way from
 * GameStart to the start of the game. The fixture writes small prefabs into a content tree, opens
 * it and creates the game and network nodes that the updater works with. Show puts up the window
 * by itself, while the second half leaves that to GameStart.
 */
#include "client/net/NetManager.h"
#include "client/resources/LoadTicket.h"
#include "client/tables/Table.h"
#include "client/update/AutoUpdateLogic.h"
#include "client/update/GameStart.h"
#include "client/update/Registration.h"
#include "engine/object/Template.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"
#include "tests/client/update/Directory.h"

using namespace client;

namespace {

class UpdateWindow : public ContentTree {
protected:
    void SetUp() override {
        engine::RegisterWidgetTypes(engine::Types::All());
        RegisterUpdate(engine::Types::All());
        Write("UI2/Startup.prefab", R"({"name": "Startup"})");
        // The fields name nodes by their path from the root "W". The labels for version and title
        // share one node, since the test reads the text alone.
        Write("UI2/AutoUpdate.prefab", R"({"name": "W", "components": [{"AutoUpdateLogic": {
            "versionLabel": "W/title", "messageTitle": "W/title", "messageContent": "W/text", "messageBox": "W/box",
            "messageBoxYesNo": "W/two", "messageBoxYes": "W/one"}}], "children": [
            {"name": "text", "components": [{"WidgetLabel": {}}]}, {"name": "title", "components": [{"WidgetLabel": {}}]},
            {"name": "box"}, {"name": "one"}, {"name": "two"}]})");
        Open();
        engine::NewNode("Game")->Add<PlainGame>();
        engine::NewNode("Network")->Add<NetManager>();
        // The one text in the table is the one that the first half expects to see.
        Table::Dictionary.Parse("INT\tSTRING\tINT\nId\tDesc\tSplitId\n810007\tNo platform\t0\n");
    }
    engine::Ref<engine::Node> Show() {
        engine::Ref<engine::Node> window;
        // The callback has run when Now returns, so window is filled in time for the return.
        const LoadTicket load = LoadTicket::Now("UI2/AutoUpdate", [&](const auto& asset) {
            window = engine::Instantiate(std::dynamic_pointer_cast<engine::Template>(asset)->Root());
        });
        return window;
    }
};

TEST_F(UpdateWindow, AsksAndGivesWay) {
    const auto failed = Show();
    Step();
    EXPECT_EQ(failed->FindPath("text")->Get<engine::WidgetLabel>()->Text(), "No platform");
    // There is nothing to choose between here, so the box with a single button has to be shown.
    EXPECT_TRUE(failed->FindPath("one")->Active());
    EXPECT_FALSE(failed->FindPath("two")->Active());
    // Removed at once, so that the second half starts without another updater at work.
    engine::DestroyNow(failed);

    // The whole way: from the first scene through the updater to the start of the game.
    Directory directory;
    // Version 0 offers nothing newer. No file server runs in this test, so the way has to lead on
    // without a download.
    directory.smallVersion = 0;
    const auto start = engine::NewNode("Start")->Add<GameStart>();
    start->UIRoot = engine::NewNode("Windows");
    const auto opened = [&] { return start->UIRoot->ChildCount() ? start->UIRoot->Child(0)->Name() : ""; };
    // The directory answers over a real connection, so real time has to pass between the steps.
    // The limit of 2000 rounds ends a run that hangs.
    for (int i = 0; i < 2000 && opened() != "Startup(Clone)"; ++i) {
        Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(opened(), "Startup(Clone)");
    // The update window has made room for the next one, and its prefab is no longer loaded.
    EXPECT_EQ(start->UIRoot->ChildCount(), 1);
    EXPECT_FALSE(manager->AssetDic.contains("Assets/Res/UI2/AutoUpdate.prefab"));
}

}  // namespace
