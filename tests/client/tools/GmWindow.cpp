/*
 * Builds the GM panel by hand inside a window and checks how it follows the console. Text goes
 * from the panel to the console through direct calls; history and output come back when numbered
 * events are pushed, and show up in the rows and labels. The events act at once, so results are
 * read right after a push without stepping the loop. The panel listens only while its window is
 * active.
 */
#include "client/core/EventSystem.h"
#include "client/tables/Table.h"
#include "client/tools/Console.h"
#include "client/tools/DebugHelper.h"
#include "client/tools/Gmlogic.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using testing::ElementsAre;

namespace {

class GmWindow : public WithWindows {
protected:
    engine::Ref<engine::WidgetLabel> AddLabel(const char* name) {
        return engine::NewNode(name, window)->Add<engine::WidgetLabel>();
    }
    void Open() {
        window = engine::NewNode("GM", root->list[0]);
        // The window stays inactive until the fields are filled, so that the panel wakes up with
        // its widgets in place.
        window->SetActive(false);
        panel = window->Add<Gmlogic>();
        panel->input = AddLabel("Log");
        panel->inputTips = AddLabel("Description");
        panel->GmContent = AddLabel("Parameter");
        const auto line = AddLabel("Line");
        panel->gminput = line->GetNode().Add<engine::WidgetInput>();
        panel->gminput->label = line;
        panel->Container = engine::NewNode("Tips", window);
        panel->TipGrid = engine::NewNode("Rows", panel->Container)->Add<engine::WidgetGrid>();
        panel->TipScrollBar = engine::NewNode("Bar", panel->Container)->Add<engine::WidgetProgressBar>();
        // A single row to start from; SetGrid makes the others when it has more texts than rows.
        engine::NewNode("Row", panel->TipGrid->GetNode())->Add<engine::WidgetLabel>();
        window->SetActive(true);
    }
    static void Push(std::uint64_t code) { EventSystem::Instance().PushEventExt(EventID::Event_SetGMEvent, code); }
    /// The texts of all rows; those of inactive ones in brackets.
    std::vector<std::string> Rows() const {
        // Inactive rows are listed too, so that a test can see they were kept and not destroyed.
        std::vector<std::string> texts;
        for (const auto row : panel->TipGrid->GetNode().Children()) {
            const std::string text = row->Get<engine::WidgetLabel>()->Text();
            texts.push_back(row->Active() ? text : "(" + text + ")");
        }
        return texts;
    }

    engine::Ref<engine::Node> window;
    engine::Ref<Gmlogic> panel;
};

TEST_F(GmWindow, UsesItsRowsAgain) {
    Open();
    panel->SetGrid(*panel->TipGrid, {"a", "b", "c", "d", "e"});
    EXPECT_THAT(Rows(), ElementsAre("a", "b", "c", "d", "e"));
    EXPECT_EQ(panel->TipGrid->GetNode().Child(4)->LocalScale().x, 0.5f);
    // Five rows give the bar 1/5, a value of 0.2.
    EXPECT_FLOAT_EQ(panel->TipScrollBar->Value(), 0.2f);
    panel->SetGrid(*panel->TipGrid, {"f", "g"});
    // Rows that are not needed are only switched off. They keep their old texts, so a reader must
    // look at whether a row is active.
    EXPECT_THAT(Rows(), ElementsAre("f", "g", "(c)", "(d)", "(e)"));
    panel->Container->SetActive(false);
    // An empty list switches off all rows but still opens the container again.
    panel->SetGrid(*panel->TipGrid, {});
    EXPECT_THAT(Rows(), ElementsAre("(f)", "(g)", "(c)", "(d)", "(e)"));
    EXPECT_TRUE(panel->Container->Active());
}

TEST_F(GmWindow, MirrorsTheConsole) {
    // Two lines of heading come before the row, and the table is filled before the console is
    // made.
    Table::GMCommand.Parse(
        "INT\tSTRING\nId\tCommand\tType\tCount\tContent\tDesc\n1\tgold\t1\t1\tamount\tFills the purse\n");
    DebugHelper::helperInstance = engine::NewNode("DebugHelper");
    const auto console = DebugHelper::helperInstance->Add<Console>();
    Open();
    EXPECT_TRUE(panel->gminput->isSelected());
    // A change is passed on to the console at once, while the end of editing stays in the panel:
    // the console keeps HE and the panel holds HEL.
    panel->ChangeStr("HE");
    panel->EndEditor("HEL");
    EXPECT_EQ(console->GMInputText(), "HE");
    EXPECT_EQ(panel->inputGmStr(), "HEL");

    console->PrintInput("HELP");
    console->PrintInput("HV_INFO");
    Push(3);
    // The history stands newest first, so HELP, typed before HV_INFO, is in the second row.
    EXPECT_EQ(Rows().at(1), "HELP");
    Push(4);
    EXPECT_EQ(panel->gminput->Value(), "HV_INFO");
    EventSystem::Instance().PushEventExt(EventID::Event_SetGMText, 0);
    // The output text moves the entered line into the log label and empties the input.
    EXPECT_EQ(panel->input->Text(), "\nHV_INFO");
    EXPECT_EQ(panel->gminput->Value(), "");
    Push(8);
    EXPECT_FALSE(panel->Container->Active());

    // Closed, it hears nothing more.
    window->SetActive(false);
    // Filling the rows would open the container again, so its staying closed shows that the event
    // was not heard.
    Push(3);
    EXPECT_FALSE(panel->Container->Active());
}

TEST_F(GmWindow, StaysEmptyWithoutAConsole) {
    Open();
    panel->ChangeStr("HELP");
    // None of these codes may fail, log or write a text when there is no console to ask.
    for (std::uint64_t code = 0; code < 12; ++code) Push(code);
    EXPECT_EQ(panel->input->Text(), "");
    EXPECT_THAT(Rows(), ElementsAre(""));
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

}  // namespace
