/*
 * Runs the checking tools on a null device: particle reports and totals, searches for nodes, and
 * the folder copy with its path rules. A test builds nodes or writes files into its own folder,
 * lets the loop take steps of 0.02 seconds where a tool works over time, and then compares files,
 * logged lines and fields. Effects come from one template text, so their particle numbers are
 * known in advance. The dictionary table and the log level outlive a test, so they are set again
 * after use.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "client/tools/checks/CopyFile2Local.h"
#include "client/tools/checks/EffectQueue.h"
#include "client/tools/checks/ParticleCheckReport.h"
#include "client/tools/checks/ParticleTotal.h"
#include "client/tools/checks/ReferenceTool.h"
#include "client/tools/checks/Registration.h"
#include "engine/object/Template.h"
#include "engine/render/ParticleSystem.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/core/PlainGame.h"
#include "tests/engine/render/Stage.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class Checks : public Stage {
protected:
    Checks() : Stage(engine::DeviceKind::Null) {
        engine::SetLogToConsole(false);
        engine::RegisterWidgetTypes(engine::Types::All());
        RegisterChecks(engine::Types::All());
        Table::Dictionary.Parse("Texts\nINT\tSTRING\tINT\nId\tDesc\tSplitId\n671801\tGame: \t0\n671809\tScenes: \t0\n");
    }
    ~Checks() override { Table::Dictionary.Parse(""); }

    /// All particles come at once, and stay.
    static std::shared_ptr<engine::Template> Effect(const std::string& name, int particles) {
        // The child Late holds the same burst but is inactive, so it must add nothing: an effect
        // made with 2 counts as 2, not 4.
        const std::string system = R"({"ParticleSystem": {"rate": 0, "startLifetime": [99, 99], "startSpeed": [0, 0],
            "burst": )" + std::to_string(particles) +
                                   "}}";
        auto effect = engine::ReadTemplate(R"({"name": "Effect", "position": [100, 90, 0], "components": [)" + system +
                                               R"(], "children": [{"name": "Late", "active": false, "components": [)" +
                                               system + "]}]}",
                                           name, {});
        effect->SetAssetName(name);
        return effect;
    }
    void Pass(int steps) {
        for (int i = 0; i < steps; ++i) loop.Step(0.02f);
    }

    FolderOfTest folder;
    LogCapture log;
};

TEST_F(Checks, ReportWhatEachEffectCosts) {
    const auto node = NewNode("Report");
    // The node wakes after both components and the list of effects are in place, so the report
    // does not start on an empty queue.
    node->SetActive(false);
    const auto report = node->Add<ParticleCheckReport>();
    const auto small = Effect("Effect_/Small.prefab", 2);
    node->Add<EffectQueue>()->effects = {small, Effect("Effect_/Large.prefab", 10), small};
    node->SetActive(true);
    // Three effects take 60 steps apiece, and one more sees the report written. Small shows its 2
    // particles in 59 of them, so the sum is 59 * 2 = 118, and four vertices a particle make 472
    // and 8. The second Small gets a row of its own.
    Pass(181);
    // Particles come in the frame in which the effect does, behind its first step.
    const std::string written =
        "\uFEFF文件\t粒子累计数量\t最大粒子数量\t顶点累计数量\t顶点最大数量\n"
        "Assets/Res/Effect_/Small.prefab\t118\t2\t472\t8\n"
        "Assets/Res/Effect_/Large.prefab\t590\t10\t2360\t40\n"
        "Assets/Res/Effect_/Small.prefab\t118\t2\t472\t8\n";
    EXPECT_EQ(folder.Read("EffectReport.txt"), written);
    EXPECT_FALSE(report->goPs);
    // Emptying the file shows that a finished report is not written a second time.
    folder.Write("EffectReport.txt", "");
    Pass(50);
    EXPECT_EQ(folder.Read("EffectReport.txt"), "");

    // Files are named as seen from the project, and nothing needs to be shown.
    report->psFileList = {(folder.root.parent_path() / "Assets\\New.prefab").string()};
    Pass(61);
    EXPECT_THAT(folder.Read("EffectReport.txt"), HasSubstr("\nAssets/New.prefab\t0\t0\t0\t0\n"));
}

TEST_F(Checks, TellAReportThatCannotBeWrittenOnce) {
    NewNode("Report")->Add<ParticleCheckReport>()->psFileList = {"Effect.prefab"};
    // A folder of that name keeps the file from being opened for writing.
    std::filesystem::create_directories(folder.root / "EffectReport.txt");
    Pass(60);
    // The attempt to write falls into the steps after this one. Earlier lines are dropped, and a
    // single new one is expected although 50 steps follow.
    log.Take();
    Pass(50);
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("EffectReport.txt")));
}

TEST_F(Checks, CountParticlesBelowTheRootsOfTheGame) {
    const auto game = NewNode("Game")->Add<PlainGame>();
    engine::Instantiate(Effect("", 3)->Root(), &game->GetNode());
    engine::Instantiate(Effect("", 4)->Root(), game->EffectRoot);
    engine::Instantiate(Effect("", 5)->Root());
    const auto total = NewNode("Total")->Add<ParticleTotal>();
    // The dictionary has no text for the 4 particles below EffectRoot, so they get no line but
    // count in the sum, 3 + 4 + 5 = 12.
    Pass(2);
    // Roots without a text count, too.
    EXPECT_THAT(total->OutPut, ElementsAre("Game: 3", "Scenes: 5"));
    EXPECT_EQ(total->TotalCount, 12);
}

TEST_F(Checks, FindWhatUsesSomething) {
    const auto parent = NewNode("Parent");
    const auto a = NewNode("A", parent);
    const auto a1 = NewNode("A1", a);
    const auto b = NewNode("A1", parent);
    std::vector<Ref<Node>> list;
    // Children come before their parent, and the node at which the search starts is left out.
    ReferenceTool::FindChildGameObject(*parent, list);
    EXPECT_THAT(list, ElementsAre(a1, a, b));

    a->SetActive(false);
    a1->Add<engine::WidgetSprite>()->SetAtlas(std::make_shared<engine::WidgetAtlas>());
    a1->Get<engine::WidgetSprite>()->uiAtlas()->SetAssetName("UI/AtlasNew/Common.asset");
    b->Add<engine::WidgetSprite>();
    const auto tool = NewNode("Tool")->Add<ReferenceTool>();
    tool->TargetObject = parent;
    // Sets the search text, calls the overload without parameters by its name and returns the file
    // it leaves. The overload used at the end takes parent and text directly.
    const auto found = [&](const char* operation, auto& field, const std::string& value) {
        field = value;
        // As the inspector does.
        for (const engine::Method& method : engine::Types::All().Of(*tool)->methods)
            if (method.name == operation && method.parameters == 0) method.call(tool.Get(), {});
        return folder.Read("OutPut/脚本查找结果.txt");
    };
    EXPECT_EQ(found("FindNodeName", tool->NodeString, "A1"), "Parent/A/A1\nParent/A1\n");
    // Both nodes hold a WidgetSprite, so the search for a type must match more than the exact
    // class name.
    EXPECT_EQ(found("FindTypeName", tool->ClassName, "WidgetBasicSprite"), "Parent/A/A1\nParent/A1\n");
    // A search without a match must still write the file, or the result of the one before would
    // stay in it.
    EXPECT_EQ(found("FindTypeName", tool->ClassName, "Nothing"), "");
    EXPECT_EQ(found("FindAtlasName", tool->AtlasString, "Common"), "Parent/A/A1\n");
    EXPECT_EQ(found("FindAtlasName", tool->AtlasString, ""), "");

    Logger::LogLevel = Logger::LogLevelType::Debug;
    log.Take();
    // Names are compared whole: A finds Parent/A but neither of the nodes called A1.
    engine::Types::All()
        .Of(*tool)
        ->FindMethod("FindNodeName")
        ->call(tool.Get(), std::vector<engine::Value>{parent, "A"});
    Logger::LogLevel = Logger::LogLevelType::Warning;
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("TransformFullPath:Parent/A"), HasSubstr("查找完成，共有1条数据")));
}

TEST_F(Checks, CopyAFolderIntoItsOwnPart) {
    // The application's folder lies in the one that is copied.
    const auto tool = NewNode("Tool")->Add<CopyFile2Local>();
    engine::Folders folders = engine::AppFolders();
    folders.application = folder.root / "Source/Assets";
    engine::SetAppFolders(folders);
    folder.Write("Source/New_1.png", "new");
    folder.Write("Source/Sub/文件.txt", "word");
    folder.Write("Source/Sub/Bad name.txt", "bad");
    folder.Write("Source/Assets/New_1.png", "old");
    tool->Path = (folder.root / "Source").string();
    tool->CheckName = true;
    log.Take();
    tool->OnClickCopy();
    EXPECT_EQ(folder.Read("Source/Assets/New_1.png"), "new");
    EXPECT_EQ(folder.Read("Source/Assets/Sub/文件.txt"), "word");
    // Walking into the target would copy it into itself and leave an Assets folder inside Assets.
    EXPECT_FALSE(std::filesystem::exists(folders.application / "Assets"));
    EXPECT_EQ(log.lines.front(), "plain CopyDirectory Begin ");
    // New_1.png was there with other content, the two files in Sub were not. The one with a space
    // in its name breaks the rule, yet it is copied and counted.
    EXPECT_THAT(log.lines, Contains("plain 修改文件数 = 1"));
    EXPECT_THAT(log.lines, Contains("plain 新增文件数 = 2"));
    const std::string bad = (folders.application / "Sub/Bad name.txt").string();
    EXPECT_THAT(log.lines, Contains("plain 源目录:" + tool->Path + "/Sub/Bad name.txt   新增到:" + bad));
    EXPECT_THAT(log.lines, Contains(HasSubstr("文件名不符合规则")).Times(1));
    EXPECT_THAT(log.lines, Contains("plain 文件名不符合规则: " + bad));

    // A folder that does not exist throws, while a path left empty is told in the log instead.
    tool->Path = "/nowhere";
    EXPECT_ANY_THROW(tool->OnClickCopy());
    tool->Path = "";
    log.Take();
    tool->OnClickCopy();
    EXPECT_THAT(log.lines, Contains("error 源目录没有填写！！！！"));
}

TEST_F(Checks, SortRulesByTheirKind) {
    // The tree nests path, extension and kind, and committing turns it into a flat list for a
    // kind. UIAtlas appears under PNG and under SCENE, so its list has two entries, the second
    // with the path UI and the extension SCENE.
    const auto asset = engine::ReadTemplate(R"({"name": "Tool", "components": [{"CopyFile2Local": {"AllSpecialPath": [
        {"CheckPath": "UI", "ExtensionDataList": [
            {"CurExtensionType": "PNG", "PathTypeDataList": [{"CurPathType": "UIMipMap"}, {"CurPathType": "UIAtlas"}]},
            {"CurExtensionType": "SCENE", "PathTypeDataList": [{"CurPathType": "UIAtlas"}]}]}]}}]})",
                                            "Tool.prefab", {});
    const auto tool = engine::Instantiate(asset->Root())->Get<CopyFile2Local>();
    tool->OnCommitCheck({"a-b.png"});
    ASSERT_EQ(tool->UIMipMapPath.size(), 1u);
    ASSERT_EQ(tool->UIAtlasPath.size(), 2u);
    EXPECT_EQ(tool->UIAtlasPath[1].CheckPath, "UI");
    EXPECT_EQ(tool->UIAtlasPath[1].AllowExtension.CurExtensionType, ExtensionType::SCENE);

    // ALL lets b.png through, and FILE stands for a name without an extension, so e fits and f.txt
    // does not.
    for (const auto& [file, type] : {std::pair("a.png", ExtensionType::PNG),
                                     {"b.png", ExtensionType::ALL},
                                     {"c.png", ExtensionType::SCENE},
                                     {"d.scene", ExtensionType::SCENE},
                                     {"e", ExtensionType::FILE},
                                     {"f.txt", ExtensionType::FILE}})
        tool->CheckFileValidityPaths.push_back({.CheckPath = file, .AllowExtension = {type, {}}});
    log.Take();
    tool->OnCheckAllPath();
    EXPECT_THAT(log.lines, ElementsAre("plain 不符合文件夹要求格式:c.png", "plain 不符合文件夹要求格式:f.txt"));
}

TEST_F(Checks, NameTheWayDownFromAParent) {
    const auto root = NewNode("Root");
    const auto child = NewNode("Child", NewNode("Parent", root));
    EXPECT_EQ(CopyFile2Local::OnFindParentPath(child->Parent(), child), "Parent/Child");
    EXPECT_EQ(CopyFile2Local::OnFindParentPath(root, child), "Root/Parent/Child");
    // The walk up begins above the child, so it does not meet the child as its own parent. It runs
    // past the root, which leaves the slash in front.
    EXPECT_EQ(CopyFile2Local::OnFindParentPath(child, child), "/Root/Parent/Child");
}

}  // namespace
