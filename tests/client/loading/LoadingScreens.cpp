/*
 * Plays LoadingLogic against a window made from a small prefab that SetUp writes as text into a
 * temporary content tree. Show loads the prefab and instantiates it; the tests then reach the
 * logic through its static Instance and the nodes by path. One pass goes through picture mode,
 * character mode and closing, and watches which nodes are active, which textures are set and how
 * many references the picture still has.
 */
#include "client/loading/LoadingLogic.h"
#include "client/loading/Registration.h"
#include "client/resources/vessa/Asset.h"
#include "client/tables/Table.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/Template.h"
#include "engine/render/RenderTypes.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"

using namespace client;
namespace fs = std::filesystem;

namespace {

class LoadingScreens : public ContentTree {
protected:
    void SetUp() override {
        RegisterLoading(engine::Types::All());
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterWidgetTypes(engine::Types::All());
        engine::RegisterRenderAssets(engine::AssetKinds::All());
        const fs::path picture = folder / "tree/Assets/Res/Pic/Hero.png";
        fs::create_directories(picture.parent_path());
        fs::copy_file("tests/client/loading/Dot.png", picture);
        // Paths start with W, the name of the root node, and several fields may share one node:
        // leftMode, roleTexture_1 and loadingTexture all point to W/left. What a test reads back
        // separately, such as picture and title, has a node of its own.
        const std::string showcase = R"("leftMode": "W/left", "rightMode": "W/right",
            "roleTexture_1": "W/left", "roleTexture_2": "W/right", "name_1": "W/text", "name_2": "W/text",
            "introduction_1": "W/text", "introduction_2": "W/text", "cVName_1": "W/text", "cVName_2": "W/text",
            "roleType_1": "W/icon", "roleType_2": "W/icon", "knightQuality_1": "W/icon", "knightQuality_2": "W/icon")";
        const std::string children = R"("children": [
            {"name": "left", "components": [{"WidgetTexture": {}}]}, {"name": "right", "components": [{"WidgetTexture": {}}]},
            {"name": "picture", "components": [{"WidgetTexture": {}}]},
            {"name": "text", "components": [{"WidgetLabel": {}}]}, {"name": "title", "components": [{"WidgetLabel": {}}]},
            {"name": "icon", "components": [{"WidgetSprite": {}}]}, {"name": "box"}, {"name": "one"}, {"name": "two"},
            {"name": "bar", "components": [{"WidgetProgressBar": {}}]}])";
        Write("UI2/Loading.prefab", R"({"name": "W", "components": [{"LoadingLogic": {)" + showcase + R"(,
            "Content": "W/box", "normalMode": "W/one", "characterMode": "W/two", "progressBar": "W/bar",
            "loadingTexture": "W/left", "loadingTex": "W/picture", "loadingTip": "W/title", "switchGroup": "W/icon"}}], )" +
                                        children + "}");
        Open();
        engine::NewNode("Game")->Add<PlainGame>();
        // The text holds a line of types, a line of names and then the rows. The row with Id 5 is
        // the tip that the test asks for by that number.
        Table::Dictionary.Parse("INT\tSTRING\tINT\nId\tDesc\tSplitId\n5\tTip\t0\n");
    }
    // The window is filled in by the callback, which has to run before LoadSync returns because it
    // writes to a local variable. The path must name a prefab, as the result of the cast is used
    // directly.
    engine::Ref<engine::Node> Show(const std::string& path) {
        engine::Ref<engine::Node> window;
        manager->LoadSync(path, [&](const auto& asset) {
            window = engine::Instantiate(std::dynamic_pointer_cast<engine::Template>(asset)->Root());
        });
        return window;
    }
};

TEST_F(LoadingScreens, ShowAPictureOrACharacterAndLetGoOfIt) {
    const auto window = Show("UI2/Loading");
    const auto logic = LoadingLogic::Instance;
    ASSERT_TRUE(logic);
    const auto box = window->FindPath("box");
    const auto picture = window->FindPath("picture")->Get<engine::WidgetTexture>();
    EXPECT_FALSE(box->Active());

    // The second argument is a row of Dictionary: 5 finds the text Tip, which ends up on the title
    // label.
    logic->ShowLoadingNormalMode("Pic/Hero.png", 5);
    EXPECT_TRUE(box->Active());
    EXPECT_TRUE(window->FindPath("one")->Active());
    EXPECT_TRUE(picture->MainTexture());
    EXPECT_EQ(window->FindPath("title")->Get<engine::WidgetLabel>()->Text(), "Tip");

    // With isLeft false the portrait goes to the node right. The picture is the one that normal
    // mode showed, so a count of 1 means that the two modes do not add up their references.
    logic->ShowLoadingCharacterMode(true, {.isLeft = false, .portrait = "Pic/Hero.png", .name = "Hero"});
    EXPECT_TRUE(window->FindPath("two")->Active());
    EXPECT_EQ(manager->AssetDic["Assets/Res/Pic/Hero.png"]->refCount, 1);
    // Without a picture of its own the next one does not show that of the one before.
    const auto portrait = window->FindPath("right")->Get<engine::WidgetTexture>();
    EXPECT_TRUE(portrait->MainTexture());
    // SetUp puts no Nobody.png into the tree, so this portrait has nothing to show.
    logic->ShowLoadingCharacterMode(false, {.portrait = "Pic/Nobody.png"});
    EXPECT_FALSE(portrait->MainTexture());

    // Closing is delayed: the box is still active after 0.2 seconds and gone after 0.4. The
    // captured lines are cleared first so that the message looked for below can only come from the
    // closing.
    const auto windows = engine::NewNode("Windows")->Add<UIRootLua>();
    lines.clear();
    windows->CloseUI();
    loop.Step(0.2f);
    EXPECT_TRUE(box->Active());
    loop.Step(0.2f);
    EXPECT_TRUE(Logged("loading 时间 ---"));
    EXPECT_FALSE(box->Active());
    EXPECT_FALSE(picture->MainTexture());
    // Once the last reference is gone the manager drops the entry itself, not just its count. The
    // check uses contains because indexing the map would add the key.
    EXPECT_FALSE(manager->AssetDic.contains("Assets/Res/Pic/Hero.png"));
}

}  // namespace
