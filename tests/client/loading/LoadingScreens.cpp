#include "client/loading/LoadingLogic.h"
#include "client/loading/LoadingTypes.h"
#include "client/resources/UpdateLinks.h"
#include "client/resources/vessa/Asset.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/update/AutoUpdateLogic.h"
#include "client/update/UpdateTypes.h"
#include "engine/object/Template.h"
#include "engine/render/RenderTypes.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

const std::string Header = "INT\tSTRING\nId\tName\n";

std::string Row(int id, int columns, const std::map<int, std::string>& cells) {
    std::string line = std::to_string(id);
    for (int i = 2; i <= columns; ++i) line += "\t" + (cells.contains(i) ? cells.at(i) : "0");
    return line + "\n";
}

class Preloading : public ContentTree {
protected:
    void SetUp() override {
        for (const char* name : {"Fire", "Ice"})
            Write("Effect_/Skill/" + std::string(name) + ".prefab", R"({"name": "Effect"})");
        Write("Model/Hero.prefab", R"({"name": "Hero"})");
        Open();
        Table::FightEffect.Parse(Header + Row(1, 26, {{2, "Fire"}}) + Row(2, 26, {{2, "Ice"}}));
        const std::string none;
        std::map<int, std::string> attack;
        for (int i = 9; i <= 38; ++i) attack[i] = none;
        attack[10] = "s;1";
        const std::string first = Row(10, 38, attack);
        attack[10] = "s;2";
        Table::FightAttAction.Parse(Header + first + Row(11, 38, attack));
        Table::FightAction.Parse(Header + Row(1, 7, {{2, "Hero0"}, {4, "10"}, {5, "-1"}, {6, "-1"}}) +
                                 Row(2, 7, {{2, "Villain0"}, {4, "11"}, {5, "-1"}, {6, "-1"}}));
        TableHelper::InitDictionary();
    }
    int CountOf(const std::string& name) const {
        const auto found = manager->AssetDic.find(MBundleManager::SetAssetName(name));
        return found == manager->AssetDic.end() ? 0 : found->second->refCount;
    }
    Preloads preloads;
    const std::string fire = "Effect_/Skill/Fire.prefab", ice = "Effect_/Skill/Ice.prefab", hero = "Model/Hero.prefab";
};

TEST_F(Preloading, BatchesThatOverlapEndEachForItself) {
    int scene = 0;
    preloads.SetPreLoad({"Ani/Hero"}, {"Hero"}, {}, {}, {}, {});
    preloads.FightResourcePreLoad([&] { ++scene; });
    preloads.FightStartPreLoad({"Ani/Villain"}, "");
    EXPECT_EQ(scene, 0);
    Step(8);
    EXPECT_EQ(scene, 1);
    EXPECT_EQ(CountOf(fire), 1);
    EXPECT_EQ(CountOf(ice), 1);
    EXPECT_EQ(CountOf(hero), 1);

    // Without a new list there is nothing to load, not even models.
    preloads.FightResourcePreLoad([&] { ++scene; });
    EXPECT_EQ(scene, 2);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire) + CountOf(ice) + CountOf(hero), 0);
}

TEST_F(Preloading, ReservedAssetsOutliveOneFight) {
    preloads.SetPreLoad({"Ani/Hero"}, {"Hero"}, {}, {"Ani/Hero"}, {}, {});
    preloads.FightResourcePreLoad({});
    Step(8);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire), 1);
    EXPECT_EQ(CountOf(hero), 0);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire), 0);
}

TEST_F(Preloading, ALoadThatComesAfterTheFightIsLetGoOnce) {
    preloads.FightStartPreLoad({"Ani/Hero"}, "");
    preloads.FightEndUnLoad();
    EXPECT_TRUE(Logged("FightEndUnLoad Resource is loading resname:" + fire));
    Step(8);
    manager->LoadSync(fire);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire), 2);
}

TEST_F(Preloading, PlayersAndCavaliersAndTheHandbook) {
    preloads.SetPreLoad({"Ani/Player/Hero"}, {}, {}, {}, {}, {});
    preloads.FightResourcePreLoad({});
    Step(8);
    EXPECT_EQ(CountOf(fire), 0);

    preloads.PreLoadCallCavalier({"Ani/Hero"}, {"Hero"}, {"Hero0"});
    Step(8);
    EXPECT_EQ(CountOf(fire) + CountOf(hero), 2);
    preloads.UnLoadCallCavalier({"Ani/Hero"}, {"Hero"}, {"Hero0"});
    EXPECT_EQ(CountOf(fire) + CountOf(hero), 0);
    EXPECT_THROW(preloads.PreLoadCallCavalier({}, {}, {"Nobody0"}), std::invalid_argument);

    preloads.PreLoadHandBook({"Ani/Hero", ""}, {"Hero", "Hero"}, "");
    Step(8);
    EXPECT_EQ(CountOf(fire), 0);
    EXPECT_EQ(CountOf(hero), 2);
    preloads.UnLoadLoadHandBook();
    EXPECT_EQ(CountOf(hero), 0);
}

class LoadingScreens : public ContentTree {
protected:
    void SetUp() override {
        RegisterLoadingTypes(engine::Types::All());
        RegisterUpdateTypes(engine::Types::All());
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterWidgetTypes(engine::Types::All());
        engine::RegisterRenderAssets(engine::AssetKinds::All());
        const fs::path picture = folder / "tree/Assets/Res/Pic/Hero.png";
        fs::create_directories(picture.parent_path());
        fs::copy_file("tests/client/loading/Dot.png", picture);
        Write("UI2/Startup.prefab", R"({"name": "Startup"})");
        const std::string showcase = R"("leftMode": "W/left", "rightMode": "W/right",
            "roleTexture_1": "W/left", "roleTexture_2": "W/right", "name_1": "W/text", "name_2": "W/text",
            "introduction_1": "W/text", "introduction_2": "W/text", "cVName_1": "W/text", "cVName_2": "W/text",
            "roleType_1": "W/icon", "roleType_2": "W/icon", "knightQuality_1": "W/icon", "knightQuality_2": "W/icon")";
        const std::string children = R"("children": [
            {"name": "left", "components": [{"WidgetTexture": {}}]}, {"name": "right", "components": [{"WidgetTexture": {}}]},
            {"name": "text", "components": [{"WidgetLabel": {}}]}, {"name": "title", "components": [{"WidgetLabel": {}}]},
            {"name": "icon", "components": [{"WidgetSprite": {}}]}, {"name": "box"}, {"name": "one"}, {"name": "two"},
            {"name": "bar", "components": [{"WidgetProgressBar": {}}]}])";
        Write("UI2/AutoUpdate.prefab", R"({"name": "W", "components": [{"AutoUpdateLogic": {)" + showcase + R"(,
            "progress": "W/bar", "progressInfo": "W/text", "versionLabel": "W/text", "messageBox": "W/box",
            "messageBoxYesNo": "W/two", "messageBoxYes": "W/one", "messageTitle": "W/title", "messageContent": "W/title",
            "messageYesTitle": "W/text", "background": "W/box"}}], )" +
                                           children + "}");
        Write("UI2/Loading.prefab", R"({"name": "W", "components": [{"LoadingLogic": {)" + showcase + R"(,
            "Content": "W/box", "normalMode": "W/one", "characterMode": "W/two", "progressBar": "W/bar",
            "loadingTexture": "W/left", "loadingTex": "W/left", "loadingTip": "W/title", "switchGroup": "W/icon"}}], )" +
                                        children + "}");
        Open();
        engine::NewNode("Game")->Add<PlainGame>();
        Table::Dictionary.Parse("INT\tSTRING\tINT\nId\tDesc\tSplitId\n5\tTip\t0\n810007\tNo platform\t0\n");
    }
    engine::Ref<engine::Node> Show(const std::string& path) {
        engine::Ref<engine::Node> window;
        manager->LoadSync(path, [&](const auto& asset) {
            window = engine::Instantiate(std::dynamic_pointer_cast<engine::Template>(asset)->Root());
        });
        return window;
    }
};

TEST_F(LoadingScreens, TheUpdaterAsksAndGivesWay) {
    const auto failed = Show("UI2/AutoUpdate");
    Step();
    EXPECT_EQ(failed->FindPath("title")->Get<engine::WidgetLabel>()->Text(), "No platform");
    EXPECT_TRUE(failed->FindPath("one")->Active());
    EXPECT_FALSE(failed->FindPath("two")->Active());
    engine::DestroyNow(failed);

    const auto window = Show("UI2/AutoUpdate");
    engine::Ref<engine::Node> next;
    UpdateLinks::Current().Connect = [](auto&&, int, auto connected, auto&&, auto&&) { connected(); };
    UpdateLinks::Current().PlaceWindow = [&](auto placed) { next = placed; };
    Game::Links.checkVersion = [](auto...) {
        return std::make_shared<VersionCheck>(VersionCheck{true, true, 0, VersionReply{}});
    };
    window->Get<AutoUpdateLogic>()->sdkSuccess = true;
    Step(6);
    EXPECT_FALSE(window);
    ASSERT_TRUE(next);
    EXPECT_EQ(next->Name(), "Startup(Clone)");
    EXPECT_FALSE(manager->AssetDic.contains("Assets/Res/UI2/AutoUpdate.prefab"));
    UpdateLinks::Current() = {};
    Game::Links = {};
}

TEST_F(LoadingScreens, ShowAPictureOrACharacterAndLetGoOfIt) {
    const auto window = Show("UI2/Loading");
    const auto logic = LoadingLogic::Instance;
    ASSERT_TRUE(logic);
    const auto box = window->FindPath("box");
    const auto picture = window->FindPath("left")->Get<engine::WidgetTexture>();
    EXPECT_FALSE(box->Active());

    logic->ShowLoadingNormalMode("Pic/Hero.png", 5);
    EXPECT_TRUE(box->Active());
    EXPECT_TRUE(window->FindPath("one")->Active());
    EXPECT_TRUE(picture->MainTexture());
    EXPECT_EQ(window->FindPath("title")->Get<engine::WidgetLabel>()->Text(), "Tip");

    logic->ShowLoadingCharacterMode(true, {.isLeft = false, .portrait = "Pic/Hero.png", .name = "Hero"});
    EXPECT_TRUE(window->FindPath("two")->Active());
    EXPECT_EQ(manager->AssetDic["Assets/Res/Pic/Hero.png"]->refCount, 1);
    logic->HideLoading();
    EXPECT_FALSE(box->Active());
    EXPECT_FALSE(picture->MainTexture());
    EXPECT_FALSE(manager->AssetDic.contains("Assets/Res/Pic/Hero.png"));
}

}  // namespace
