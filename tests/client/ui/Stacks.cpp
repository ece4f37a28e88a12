/*
 * Checks where StackLayout puts its children and which size it takes, using widgets of known
 * sizes. NewStack and AddWidget build the tree, SetLayout arranges it at once, and Places and Size
 * read the result. Where a bound text changes a label instead, the stacks around it follow in the
 * next step of the loop. The last tests switch backgrounds by height and let a script note the
 * size it is told.
 */
#include "client/ui/StackLayout.h"
#include "client/ui/binding/LuaBindData.h"
#include "engine/widget/WidgetLabel.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using Type = StackLayout::eLayoutType;

namespace {

class Stacks : public WithWindows {
protected:
    Ref<StackLayout> NewStack(Type type, Ref<Node> parent = nullptr) {
        // Without a parent the stack goes under the first entry of the root's list. An inner stack
        // gets the node of the outer one.
        const auto stack = NewNode("Stack", parent ? parent : root->list[0])->Add<StackLayout>();
        stack->SetPivot(WidgetPivot::TopLeft);
        stack->LayoutType = type;
        return stack;
    }
    static Ref<Widget> AddWidget(const Ref<StackLayout>& stack, int width, int height,
                                 WidgetPivot pivot = WidgetPivot::TopLeft) {
        const auto widget = NewNode("Widget", stack->GetNode())->Add<Widget>();
        widget->SetSize(width, height);
        widget->SetPivot(pivot);
        // Every widget starts at zero, so a place other than zero comes from the layout. A child
        // that the layout skips stays there.
        widget->GetNode().SetLocalPosition({0, 0, 0});
        return widget;
    }
    // Takes all children in their order, hidden ones too, and drops z.
    static std::vector<glm::vec2> Places(const Ref<StackLayout>& stack) {
        std::vector<glm::vec2> places;
        for (const auto& child : stack->GetNode().Children()) places.emplace_back(child->LocalPosition());
        return places;
    }
    static glm::ivec2 Size(const Ref<StackLayout>& stack) { return {stack->Width(), stack->Height()}; }
};

TEST_F(Stacks, StandInColumnsAndRows) {
    // One row of the table: the settings and what SetLayout must make of them. In the first row
    // each child is 20 + 5 = 25 below the one before, starting at the top margin of 1. The size is
    // 3 + 30 + 4 = 37 by 1 + 4 * 20 + 3 * 5 + 2 = 98. From the bottom the first y is 2 + 20 = 22,
    // because a place is that of the upper left corner.
    struct Case {
        Type type;
        int count;
        glm::ivec2 size;
        std::vector<glm::vec2> places;
    };
    // Four widgets of 30 by 20 with gaps of 5 and margins: top 1, bottom 2, left 3, right 4.
    const Case cases[] = {
        {Type::TopBottom, 0, {37, 98}, {{3, -1}, {3, -26}, {3, -51}, {3, -76}}},
        {Type::TopBottom, 2, {67, 52}, {{3, -1}, {3, -26}, {38, -1}, {38, -26}}},
        {Type::LeftRight, 0, {142, 23}, {{3, -1}, {38, -1}, {73, -1}, {108, -1}}},
        {Type::LeftRight, 2, {74, 53}, {{3, -1}, {38, -1}, {3, -26}, {38, -26}}},
        {Type::BottomTop, 0, {37, 98}, {{3, 22}, {3, 47}, {3, 72}, {3, 97}}},
        {Type::BottomTop, 2, {77, 48}, {{3, 22}, {3, 47}, {38, 22}, {38, 47}}},
        {Type::RightLeft, 0, {142, 23}, {{-34, 22}, {-69, 22}, {-104, 22}, {-139, 22}}},
        {Type::None, 0, {0, 0}, {{0, 0}, {0, 0}, {0, 0}, {0, 0}}},
        // Cells of 100 by 100 around the middle.
        {Type::HorizontalCenter, 2, {207, 203}, {{-50, 50}, {50, 50}, {-50, -50}, {50, -50}}},
        {Type::VerticalCenter, 0, {103, 407}, {{0, 150}, {0, 50}, {0, -50}, {0, -150}}},
        {Type::HorizontalCenterPadding, 0, {407, 103}, {{-52.5f, 0}, {-17.5f, 0}, {17.5f, 0}, {52.5f, 0}}},
    };
    for (const Case& c : cases) {
        const auto stack = NewStack(c.type);
        stack->mPadding = 5;
        // 0 sets no limit. With 2, the third child opens a new column or row: from top to bottom
        // it stands at x = 3 + 30 + 5 = 38.
        stack->mMaxCount = c.count;
        std::tie(stack->OffsetTop, stack->OffsetBottom, stack->OffsetLeft, stack->OffsetRight) = std::tuple(1, 2, 3, 4);
        for (int i = 0; i < 4; ++i) AddWidget(stack, 30, 20);
        stack->SetLayout();
        // The type and count are added to the message because all rows share these two checks.
        EXPECT_EQ(Places(stack), c.places) << static_cast<int>(c.type) << " by " << c.count;
        EXPECT_EQ(Size(stack), c.size) << static_cast<int>(c.type) << " by " << c.count;
    }
}

TEST_F(Stacks, PivotsAndHiddenChildren) {
    const auto row = NewStack(Type::LeftRight);
    row->SetPivot(WidgetPivot::Center);
    row->mPadding = 10;
    row->mSetPivot = true;
    AddWidget(row, 30, 20, WidgetPivot::Center);
    // The hidden child takes neither room nor a gap, however wide it is, and keeps its place at
    // zero.
    AddWidget(row, 500, 20)->GetNode().SetActive(false);
    // The scale counts: 15 by 10 at twice the size fills 30 by 20. The row is 30 + 10 + 30 = 70
    // wide and begins at -35, which puts the two middles at -20 and 20.
    AddWidget(row, 15, 10, WidgetPivot::Center)->GetNode().SetLocalScale({2, 2, 1});
    row->SetLayout();
    EXPECT_EQ(Places(row), (std::vector<glm::vec2>{{-20, 0}, {0, 0}, {20, 0}}));

    const auto feet = NewStack(Type::BottomTop);
    feet->mChildrenPivot = WidgetPivot::Bottom;
    AddWidget(feet, 30, 20);
    AddWidget(feet, 10, 20, WidgetPivot::Bottom);
    feet->SetLayout();
    // Both children stand with the middle of their lower edge on x = 0. The first has its pivot in
    // the upper left corner, so its place is half its width to the left and its height of 20 up.
    // The second has its pivot at the bottom and stands on top of the first, at 20.
    EXPECT_EQ(Places(feet), (std::vector<glm::vec2>{{-15, 20}, {0, 20}}));
}

TEST_F(Stacks, CurvesBendThem) {
    const auto column = NewStack(Type::TopBottom);
    column->IsIrregularOffset = true;
    column->OffsetCurve = Curve::Linear(0, 0, 1, 1);
    column->StaticHeight = 100;
    for (int i = 0; i < 3; ++i) AddWidget(column, 30, 25);
    column->SetLayout();
    // The straight curve over a length of 100 shifts each child as far to the right as it lies
    // down: 25 at 25, 50 at 50.
    EXPECT_EQ(Places(column), (std::vector<glm::vec2>{{0, 0}, {25, -25}, {50, -50}}));

    const auto fan = NewStack(Type::HorizontalCenter);
    fan->IsIrregularOffset = true;
    fan->RotateCurve = Curve::Linear(0, 1, 1, 1);
    fan->OffsetCurve = Curve::Linear(0, 0, 1, 1);
    for (int i = 0; i < 2; ++i) AddWidget(fan, 30, 25);
    fan->SetLayout();
    EXPECT_EQ(Places(fan), (std::vector<glm::vec2>{{-50, 25}, {50, 75}}));
    // 310 is a turn of -50 degrees, given in the range from 0 to 360. The curve is 1 throughout,
    // and the turns have the same numbers as the x of the children, -50 and 50.
    EXPECT_NEAR(fan->GetNode().Child(0)->LocalEuler().z, 310, 0.01f);
    EXPECT_NEAR(fan->GetNode().Child(1)->LocalEuler().z, 50, 0.01f);

    // Without a length nothing is shifted.
    fan->StaticHeight = 0;
    fan->SetLayout();
    EXPECT_EQ(Places(fan), (std::vector<glm::vec2>{{-50, 0}, {50, 0}}));
}

TEST_F(Stacks, ANewTextArrangesAllStacksAroundItOnce) {
    const auto outer = NewStack(Type::TopBottom);
    const auto inner = NewStack(Type::TopBottom, outer->GetNode());
    const auto below = AddWidget(outer, 30, 20);
    const auto text = NewNode("Text", inner->GetNode());
    text->Add<WidgetLabel>()->SetOverflow(WidgetLabel::Overflow::ResizeFreely);
    const auto cell = text->Add<LuaBindCell>();
    cell->PropertyName = "Text";
    cell->CreateBind("W");
    // Two steps let the new stacks and the binding settle, so that the move checked below comes
    // from the text.
    loop.Step();
    loop.Step();

    LuaBindManager::SetChanges({{cell->GetBindId(), std::string("One\nTwo\nThree")}});
    const int height = text->Get<Widget>()->Height();
    EXPECT_GT(height, 0);
    // The label has grown at once, but the stacks have not been arranged yet.
    EXPECT_NE(below->GetNode().LocalPosition().y, -static_cast<float>(height));
    // One step has to do for both: the outer stack can place the widget below only when the inner
    // one has its new height.
    loop.Step();
    EXPECT_EQ(inner->Height(), height);
    EXPECT_EQ(below->GetNode().LocalPosition().y, -static_cast<float>(height));
    EXPECT_EQ(outer->Height(), height + 20);
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Stacks, AFullOneShowsItsOtherBackgroundAndTellsItsSize) {
    Run(R"(
        function Resized(...)
            local sides = {...}
            for i, side in ipairs(sides) do sides[i] = math.floor(side + 0.5) end
            Note("size", unpack(sides))
        end)");
    const auto stack = NewStack(Type::TopBottom);
    const auto content = AddWidget(stack, 30, 280);
    stack->mMaxHeight = 300;
    stack->BgWidget2 = NewNode("Usual", root->list[0])->Add<Widget>();
    stack->BgWidgetMax = NewNode("Full", root->list[0])->Add<Widget>();
    // 280 fits below the limit of 300. 320 does not, so the stack stops at 300 and shows the other
    // background.
    for (const int height : {280, 320}) {
        content->SetHeight(height);
        stack->SetLayout();
        EXPECT_EQ(stack->BgWidget2->GetNode().Active(), height == 280);
        EXPECT_EQ(stack->BgWidgetMax->GetNode().Active(), height == 320);
        EXPECT_EQ(stack->Height(), std::min(height, 300));
    }
    loop.Step();
    // Drops earlier notes, so that those that follow come from the function named next.
    Calls();
    stack->NotifyBgSizeFuncName = "Resized";
    stack->SetLayout();
    stack->SetLayout();
    EXPECT_THAT(Calls(), IsEmpty());
    // Two layouts lead to a single call, made in the step and not in SetLayout.
    loop.Step(0.02f);
    EXPECT_THAT(Calls(), ElementsAre("size -50 50 50 -50"));
    stack->BgWidget2 = nullptr;
    stack->SetLayout();
    // Without this background the function is called at once and gets no sides, so the note is the
    // bare word.
    EXPECT_THAT(Calls(), ElementsAre("size"));
}

TEST_F(Stacks, OneMayStandInItsOnlyBackground) {
    const auto frame = NewNode("Frame", root->list[0])->Add<Widget>();
    const auto stack = NewStack(Type::TopBottom, &frame->GetNode());
    const auto content = AddWidget(stack, 30, 0);
    stack->mMaxHeight = 300;
    // Both roles go to the frame that holds the stack. Hiding the background that is not wanted
    // must not win over showing the other, or the stack would vanish with its frame.
    stack->BgWidget2 = stack->BgWidgetMax = frame;
    for (const int height : {280, 320}) {
        content->SetHeight(height);
        stack->SetLayout();
        EXPECT_TRUE(stack->IsRunning());
    }
}

}  // namespace
