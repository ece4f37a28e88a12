/*
 * Checks the floating numbers and hints, from the Lua call that asks for them to the label that
 * shows them. The fixture fills the combat text table with rows it composes itself, and a test
 * picks a row by its id to get a certain timing, interval or limit. Time passes through Step, at
 * 0.1 s each, and Texts reads what is showing under a node. Numbers live under the manager's node
 * and hints under root->list[1], so the two are counted apart.
 */
#include "client/boards/DamageBoard2Logic.h"
#include "client/boards/DamageBoardLogic.h"
#include "client/boards/DamageBoardManager.h"
#include "client/boards/Registration.h"
#include "client/boards/ScriptFunctions.h"
#include "client/boards/UIHintBoardManager.h"
#include "client/camera/CameraManager.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/tables/Table.h"
#include "engine/text/BitmapFont.h"
#include "engine/widget/WidgetLabel.h"
#include "tests/client/objects/Stage.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;
using testing::ElementsAre;

namespace {

class Numbers : public Stage {
protected:
    // Both managers share a node, and both hint roots are the same layer, so one call to Texts
    // sees high and low hints together. Objects 1 and 2 are the targets that the Lua calls name.
    Numbers() {
        RegisterBoards(engine::Types::All());
        Register(*manager->Lua(), WindowFunction);
        AddTemplate("UI2/DamageBoard.prefab", R"({"name": "Number", "components": [{"DamageBoardLogic": {
            "Label": "Number/Label"}}], "children": [{"name": "Label", "components": [{"WidgetLabel": {}}]}]})");
        bundles->assets["UI/Font/Main.asset"] = std::make_shared<engine::BitmapFont>();
        // Rises for 0.2 s by 50 units a second, rests for 0.1 s, fades for 0.2 s.
        std::string rows = "INT\nId\n";
        for (const int id : {3, 5, 6, 7, 8, 10, 12, 42, 43}) rows += Row(id, 0, -1, id);
        // Both rows belong to group 1: row 50 has an interval of 2000 ms and a limit of 2, row 51
        // no interval and a limit of 3.
        rows += Row(50, 2000, 2, 1) + Row(51, 0, 3, 1);
        // Row 60 loses its font name but keeps the tabs around it, so the later columns stay in
        // place.
        std::string withoutFont = Row(60, 0, -1, 60);
        rows += withoutFont.erase(withoutFont.find("Main"), 4);
        Table::CombatText.Parse(rows);

        cameras = NewNode("Cameras")->Add<CameraManager>();
        cameras->AddCamera("Eye", NewNode("Eye")->Add<engine::Camera>(), true);
        numbers = NewNode("Numbers", root->list[0])->Add<DamageBoardManager>();
        numbers->UiCamera = root->UiCamera->Get<engine::WidgetCamera>();
        const auto hints = numbers->GetNode().Add<UIHintBoardManager>();
        hints->HighRoot = hints->LowRoot = root->list[1];
        Make(1);
        Make(2);
    }
    // The pool, the table and HeadBoard::Make are static, so they are reset here to keep this
    // test's rows and boards out of the next one.
    ~Numbers() override {
        ComplexObjectPool::Destroy();
        Table::CombatText.Parse("");
        HeadBoard::Make = {};
    }
    // Joins the cells by position, so a cell added or left out shifts all that follow. Tests that
    // edit a row search for its text and depend on this order too.
    static std::string Row(int id, int interval, int limit, int group) {
        const std::string place = "\t0\t0\t0\t0", color = "\t-1\t-1\t-1", size = "\t20";
        return std::to_string(id) + "\tText\t0\t0\tMain" + place + color + size + "\t0\t50\t0\t0\t0\t0\t200\t500\t100" +
               "\t0\t0\t0\t0\t200\t0\t" + std::to_string(interval) + "\t" + std::to_string(limit) + "\t" +
               std::to_string(group) + "\t0\t0\n";
    }
    /// The texts of all that show, in their order.
    static std::vector<std::string> Texts(const Ref<Node>& below) {
        std::vector<std::string> texts;
        for (const auto board : below->GetAllBelow<DamageBoardLogic>()) texts.push_back(board->Label->Text());
        return texts;
    }
    std::vector<std::string> Shown() const { return Texts(&numbers->GetNode()); }

    Ref<CameraManager> cameras;
    Ref<DamageBoardManager> numbers;
};

TEST_F(Numbers, RiseRestAndFade) {
    objects.GetObj(1)->SetPosition({0, 0, 10});
    // The second call names object 99, which doesn't exist, and must show nothing.
    Run("windowfunction.DamageShow(0, 1, 0, 25, 0) windowfunction.DamageShow(0, 99, 0, 26, 0)");
    EXPECT_THAT(Shown(), ElementsAre("25"));
    const auto label = numbers->GetNode().GetBelow<engine::WidgetLabel>();
    const float start = label->GetNode().LocalPosition().y;
    Step();
    // One step of 0.1 s at 50 units a second gives 5 units.
    EXPECT_NEAR(label->GetNode().LocalPosition().y - start, 5, 0.01f);
    EXPECT_NEAR(label->GetNode().LocalScale().x, 1.05f, 1e-4);
    // Behind the camera it hides, and its time goes on.
    Node& eye = cameras->GetCurCamera()->GetNode();
    eye.SetRotation(engine::FromEuler({0, 180, 0}));
    Step();
    EXPECT_FALSE(label->GetNode().Active());
    eye.SetRotation({1, 0, 0, 0});
    // These steps lead to 0.4 s. The rise ended at 0.2 s with 10 units, the rest at 0.3 s, and
    // half of the 0.2 s fade is over, hence the alpha of 0.5. One more step reaches 0.5 s, the
    // end.
    Step(2);
    EXPECT_TRUE(label->GetNode().Active());
    EXPECT_NEAR(label->GetNode().LocalPosition().y - start, 10, 0.01f);
    EXPECT_NEAR(label->Alpha(), 0.5f, 1e-4);
    Step();
    EXPECT_THAT(Shown(), ElementsAre());
}

TEST_F(Numbers, RestWhileNoCameraShowsTheScene) {
    objects.GetObj(1)->SetPosition({0, 0, 10});
    Run("windowfunction.DamageShow(0, 1, 0, 25, 0)");
    const Ref<Node> label = &numbers->GetNode().GetBelow<engine::WidgetLabel>()->GetNode();
    const float start = label->LocalPosition().y;
    // Unlike a number behind the camera, one without a camera stands still in time: of the two
    // steps only the second counts, which gives 5 units instead of 10.
    cameras->CloseCurCamera(false);
    Step();
    cameras->OpenCamera("Eye");
    Step();
    EXPECT_NEAR(label->LocalPosition().y - start, 5, 0.01f);
}

TEST_F(Numbers, OfBuffsComeOneByOneForEachTarget) {
    // Target 1 gets three numbers and target 2 one. The first of each show together, then the
    // other two of target 1 follow singly.
    Run("for _, row in ipairs {42, 43, 42} do windowfunction.DamageShow(0, 1, 3, row, 0) end "
        "windowfunction.DamageShow(0, 2, 3, 43, 0)");
    std::vector<std::size_t> counts;
    for (int i = 0; i < 27; ++i) {
        Step();
        // Records a count only when it changes, so the expected list gives the sequence without
        // fixing the length of each phase.
        if (counts.empty() || counts.back() != Shown().size()) counts.push_back(Shown().size());
    }
    EXPECT_THAT(counts, ElementsAre(0, 2, 0, 1, 0, 1, 0));
}

TEST_F(Numbers, StopAt256AndStartAgain) {
    // The last argument differs from the other tests, and the limit of 256 applies to these
    // numbers. DamageShow2 below adds its three on top of it.
    Run("function Many(count) for i = 1, count do windowfunction.DamageShow(0, 1, 0, i, 1) end end Many(300)");
    EXPECT_EQ(Shown().size(), 256u);
    Run("for i = 1, 3 do windowfunction.DamageShow2(3, 'x') end");
    EXPECT_EQ(Shown().size(), 259u);
    // Eight steps are 0.8 s, longer than the 0.5 s a number lasts. The 256 places must then be
    // free again.
    Step(8);
    EXPECT_EQ(Shown().size(), 0u);
    Run("Many(300)");
    EXPECT_EQ(Shown().size(), 256u);
    Step(8);

    // A number that never comes takes no place for good.
    ComplexObjectPool::Destroy();
    const auto board = std::exchange(bundles->assets["UI2/DamageBoard.prefab"], nullptr);
    Run("Many(300)");
    bundles->assets["UI2/DamageBoard.prefab"] = board;
    Run("Many(300)");
    EXPECT_EQ(Shown().size(), 256u);
}

TEST_F(Numbers, LookAsTheirTypeSays) {
    const struct {
        int type, damageType;
        const char* line;
    } dropped[] = {{2, 0, "id= -1"}, {20, 0, "DamageType = 20"}, {3, 0, ""}};
    for (const auto& [type, damageType, line] : dropped) {
        // Drops earlier log lines, so that what is found below comes from this case.
        log.Take();
        numbers->LuaDamageShow({{}, 1, type, 99, damageType});
        EXPECT_TRUE(Shown().empty());
        std::string lines;
        for (const auto& one : log.Take()) lines += one;
        EXPECT_NE(lines.find(line), std::string::npos) << type;
    }
    Run("windowfunction.DamageShow(0, 1, 9, 7, 0) windowfunction.DamageShow(0, 1, 29, -7, 0)");
    EXPECT_THAT(Shown(), ElementsAre("", "-7"));
    EXPECT_THROW(Run("windowfunction.DamageShow(0, 1, '9', 7, 0)"), std::exception);
    // Numbers without a row end by themselves.
    Run("windowfunction.DamageShow2(999, 'x')");
    Step();
    // The number without a row is gone after one step, while the two from before are still
    // showing.
    EXPECT_EQ(Shown().size(), 2u);
    // Numbers without a font keep that of the last number.
    Step(8);
    log.Take();
    Run("windowfunction.DamageShow2(60, 'x')");
    EXPECT_THAT(Shown(), ElementsAre("x"));
    EXPECT_THAT(log.Take(), ElementsAre());

    // Of two colours the first is at the top.
    Table::ColorBase.Parse("INT\tINT\tINT\tINT\tINT\nId\tRed\tGreen\tBlue\tAlpha\n1\t255\t0\t0\t255\n");
    std::string row = Row(61, 0, -1, 61);
    // The first edit sets the cell before the font to 1, the second points the middle colour cell
    // at row 1 of ColorBase, which is red. The first edit keeps the length, so the position of the
    // second holds in either case.
    row.replace(row.find("0\tMain"), 1, "1").replace(row.find("-1\t-1"), 5, "-1\t1");
    Table::CombatText.Parse("INT\nId\n" + row);
    Run("windowfunction.DamageShow2(61, 'y')");
    // The destructor doesn't reset ColorBase, so it's done here. The label already has its colours
    // by then.
    Table::ColorBase.Parse("");
    const auto label = numbers->GetNode().GetAllBelow<DamageBoardLogic>().back()->Label;
    // Reads the gradient through the type's field table. The cast is right only as long as the
    // field is an engine::Color.
    const engine::Field& top = *engine::Types::All().Of(*label)->FindField("mGradientTop");
    EXPECT_EQ(*static_cast<const engine::Color*>(top.In(label.Get())), engine::Color(1, 0, 0));
}

TEST_F(Numbers, HintsKeepTheirDistance) {
    // The hint of row 3 shows at once, those of row 50 from the next step on.
    Run("for i = 1, 4 do windowfunction.TipShow2(50, 'waits ' .. i, 0) end windowfunction.TipShow2(3, 'now', 9)");
    const Ref<Node> layer = root->list[1];
    EXPECT_THAT(Texts(layer), ElementsAre("now"));
    Step();
    EXPECT_THAT(Texts(layer), ElementsAre("now", "waits 1"));
    // By now 1.9 s are over: the first hint has ended, and the second isn't due until 2000 ms
    // after it. Three more steps bring it.
    Step(18);
    EXPECT_TRUE(Texts(layer).empty());
    Run("windowfunction.TipShow2(51, 'same group', 0)");
    Step(3);
    EXPECT_THAT(Texts(layer), ElementsAre("waits 2"));
    Step(20);
    // Row 50 has a limit of 2, so "waits 3" doesn't come. The hint of row 51 is next, and it too
    // keeps the 2 s distance of the group.
    EXPECT_THAT(Texts(layer), ElementsAre("same group"));
    Run("function UICommonTipsWindowFunction(text) Note('tip', text) end");
    // Called after the Lua function is defined. TipShow hands its text to that function.
    LuaCall::Init();
    Run("windowfunction.TipShow(7, 'Ahoy')");
    EXPECT_THAT(Calls(), ElementsAre("tip Ahoy"));
}

TEST_F(Numbers, DigitsJumpOneAfterAnother) {
    const auto board = NewNode("Digits", root->list[0])->Add<DamageBoard2Logic>();
    board->Label = NewNode("Digit", &board->GetNode())->Add<engine::WidgetLabel>();
    // The label is the pattern for the digits and stays child 0, so the digits are children 1 to 3
    // and height adds 1.
    board->Label->GetNode().SetActive(false);
    board->StartAction(123, {}, 3, 0);
    const auto height = [&](int digit) { return board->GetNode().Child(digit + 1)->LocalPosition().y; };
    Step(11);
    // The first digit is at 30 after 11 steps and back at 0 after 22. The second runs behind it
    // and is at 21 when the first is at 30.
    EXPECT_EQ(height(0), 30);
    EXPECT_EQ(height(1), 21);
    EXPECT_TRUE(board->GetNode().Child(3)->Active());
    Step(11);
    EXPECT_EQ(height(0), 0);
    Step(12);
    EXPECT_TRUE(board);
    Step(2);
    // The board may be destroyed or merely switched off, so the reference is tested before its
    // node is touched.
    EXPECT_FALSE(board && board->GetNode().Active());

    const auto withoutDigit = NewNode("Digits", root->list[0])->Add<DamageBoard2Logic>();
    EXPECT_ANY_THROW(withoutDigit->SetValue(123));
    // After the failed SetValue, a frame must still pass without an error.
    Step();
}

}  // namespace
