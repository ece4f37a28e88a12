/*
 * Checks what a panel makes of its widgets: how many draw calls, in which render queues, and where
 * corners and colliders lie once they are warped, anchored or pivoted. Most of it is read after a
 * step of the loop, because draw calls and geometry are brought up to date there. When the field
 * of an offset is changed after such a step, MarkAsChanged has to follow, or the panel would not
 * learn of it.
 */
#include "engine/render/Texture.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/UIWidgetOffset.h"
#include "engine/widget/WidgetDrawCall.h"
#include "tests/engine/widget/Ui.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Drawing : public Ui {
protected:
    Ref<WidgetTexture> AddPicture(int depth) {
        const auto picture = AddWidget<WidgetTexture>("picture", depth);
        // The pictures share one texture, so that neighbours can share a draw call.
        picture->SetMainTexture(texture);
        return picture;
    }
    Ref<UIWidgetOffset> Reserve(Ref<Widget> widget, int count, bool forward = false) {
        const auto offset = widget->GetNode().Add<UIWidgetOffset>();
        offset->renderQueueOffset = count;
        offset->forward = forward;
        offset->SetBackgroundWidget(widget);
        return offset;
    }
    std::vector<int> Queues() {
        std::vector<int> queues;
        for (const auto& drawCall : panel->DrawCalls()) queues.push_back(drawCall->RenderQueue());
        return queues;
    }
    std::shared_ptr<Texture> texture = std::make_shared<Texture>(Picture(4, 4));
};

TEST_F(Drawing, NeighboursShareADrawCall) {
    const auto first = AddPicture(0), second = AddPicture(1);
    AddLabel("text")->SetDepth(2);
    const auto last = AddPicture(3);
    loop.Step();
    // The label needs a draw call of its own and keeps the last picture from joining the first
    // two. Once that picture lies below the label, one call serves all three.
    EXPECT_THAT(Queues(), ElementsAre(3000, 3001, 3002));
    EXPECT_EQ(first->DrawCall(), second->DrawCall());
    EXPECT_NE(first->DrawCall(), last->DrawCall());

    last->SetDepth(1);
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000, 3001));
    panel->SetAlpha(0);
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre());
}

TEST_F(Drawing, AnythingAboveDimsAWidget) {
    // A window often has its size and its panel on one node.
    const auto size = panel->GetNode().Add<Widget>();
    const auto group = AddWidget<Widget>("group");
    const auto picture = Make("picture", group->GetNode())->Add<WidgetTexture>();
    picture->SetMainTexture(texture);
    const auto shown = [&] {
        loop.Step();
        // A widget that cannot be seen may have no colours at all, which counts as 0 here.
        return picture->Geometry().colors.empty() ? 0 : int(picture->Geometry().colors[0].a);
    };
    EXPECT_EQ(shown(), 255);
    panel->SetAlpha(0.8f);
    group->SetAlpha(0.5f);
    // Alphas multiply on the way down: 0.8 * 0.5 * 255 = 102.
    EXPECT_EQ(shown(), 102);
    size->SetAlpha(0);
    EXPECT_EQ(shown(), 0);
    EXPECT_THAT(Queues(), ElementsAre());
}

TEST_F(Drawing, RoomIsLeftAfterOrBeforeADrawCall) {
    AddPicture(0);
    const auto middle = AddPicture(1);
    AddPicture(2);
    const auto offset = Reserve(middle, 2);
    loop.Step();
    // The offset splits the middle picture off into 3001 and keeps 2 queues free behind it: 3001 +
    // 1 + 2 = 3004. Forward puts the room before it instead, 3001 + 2 = 3003. Without the offset
    // the three share a call again.
    EXPECT_THAT(Queues(), ElementsAre(3000, 3001, 3004));
    offset->forward = true;
    offset->MarkAsChanged();
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000, 3003, 3004));
    offset->SetEnabled(false);
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000));
}

TEST_F(Drawing, TheLargestWishCountsAndALayerTakesAQueueToo) {
    const auto background = AddPicture(0);
    AddPicture(1);
    Reserve(background, 3);
    Reserve(background, 5);
    loop.Step();
    // The larger wish counts and the two are not added up: 3000 + 1 + 5 = 3006.
    EXPECT_THAT(Queues(), ElementsAre(3000, 3006));

    for (const auto& offset : background->GetNode().GetAll<UIWidgetOffset>()) offset->SetEnabled(false);
    const auto layer = Reserve(background, 0);
    layer->layerOffset = true;
    loop.Step();
    // The layer takes one queue although no room is asked for: 3000 + 1 + 1 = 3002.
    EXPECT_THAT(Queues(), ElementsAre(3000, 3002));
    EXPECT_EQ(panel->DrawCalls()[1]->RenderingLayer(), 2);
    EXPECT_EQ(panel->DrawCalls()[1]->renderingLayerMask, 1u << 25);
}

TEST_F(Drawing, PanelsCountOnFromEachOther) {
    AddPicture(0);
    const auto last = Make("last", rootNode)->Add<WidgetPanel>();
    last->SetDepth(2);
    const auto middle = Make("middle", rootNode)->Add<WidgetPanel>();
    middle->SetDepth(1);
    middle->renderQueue = WidgetPanel::RenderQueue::Explicit;
    middle->startingRenderQueue = 3500;
    for (const auto& [owner, text] : {std::pair(middle, "a"), {last, "b"}}) {
        Make("label", owner->GetNode())->Add<WidgetLabel>()->SetText(text);
        Make("picture", owner->GetNode())->Add<WidgetTexture>()->SetMainTexture(texture);
    }
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000));
    // The second call of the explicit panel still has the starting queue, so its queues do not
    // count up. The next panel by depth goes on at 3501, although it was made before this one.
    EXPECT_EQ(middle->DrawCalls()[1]->RenderQueue(), 3500);
    EXPECT_EQ(last->DrawCalls()[0]->RenderQueue(), 3501);
    EXPECT_EQ(last->DrawCalls()[1]->RenderQueue(), 3502);
}

/// Counts how often its renderers are given back and collected.
class Counting : public UIWidgetOffset {
public:
    std::string calls;

protected:
    void OnRefreshSelf() override { calls += "refresh "; }
    void OnResetSelf() override { calls += "reset "; }

private:
    BOOST_DESCRIBE_CLASS(Counting, (UIWidgetOffset), (), (), ())
};

TEST_F(Drawing, RenderersAreCollectedAnewOnlyWhenMarked) {
    const auto picture = AddPicture(0);
    const auto offset = picture->GetNode().Add<Counting>();
    offset->SetEnabled(false);
    // Adding the offset may have called the hooks already, so the record starts empty from here.
    offset->calls.clear();
    offset->SetBackgroundWidget(picture);
    loop.Step();
    EXPECT_EQ(offset->calls, "");
    offset->SetEnabled(true);
    offset->Register();
    loop.Step();
    loop.Step();
    // Two steps give one round: the second step finds no mark and leaves the renderers alone.
    EXPECT_EQ(offset->calls, "reset refresh ");
    offset->MarkAsChanged();
    loop.Step();
    EXPECT_EQ(offset->calls, "reset refresh reset refresh ");
}

TEST_F(Drawing, WidgetsBelowAWarpBendWithTheirColliders) {
    const auto frame = AddWidget<Widget>("frame");
    frame->SetSize(200, 100);
    const auto blend = frame->GetNode().Add<UIWidgetBlend>();
    const auto picture = Make("picture", frame->GetNode(), {150, 0, 0})->Add<WidgetTexture>();
    picture->SetMainTexture(texture);
    picture->SetSize(100, 100);
    picture->SetPivot(WidgetPivot::Left);
    MakeTouchable(picture);
    blend->leftTopOffest = {0, 10};
    blend->OnInitWidgetList();
    loop.Step();
    // The frame spans x from -100 to 100, and the warp goes on beyond it. The 10 of the left top
    // corner count fully at x -100 and not at all at x 100, so by -0.5 at x 200: 50 - 5 = 45. At
    // (150, 0) that is -0.25 * 0.5 * 10 = -1.25, and in the middle of the frame 0.5 * 0.5 * 10 =
    // 2.5.
    const glm::vec3 corner = picture->Geometry().transformed[TopRight];
    EXPECT_NEAR(corner.x, 200, 0.01);
    EXPECT_NEAR(corner.y, 45, 0.01);
    // Half as high as the corner above it: the point (150, 0) goes to (150, -1.25).
    EXPECT_NEAR(picture->Collider()->center.x, 50, 0.01);
    EXPECT_NEAR(picture->Collider()->center.y, -1.25f, 0.01);
    const glm::vec3 center = blend->BlendWorldPos(panel->GetNode().ToWorld({0, 0, 0}));
    EXPECT_NEAR(panel->GetNode().ToLocal(center).y, 2.5f, 0.01);

    blend->SetEnabled(false);
    picture->MarkAsChanged();
    loop.Step();
    EXPECT_NEAR(picture->Geometry().transformed[TopRight].y, 50, 0.01);
}

TEST_F(Drawing, WidgetsJoinAndLeaveAWarp) {
    const auto frame = AddWidget<Widget>("frame");
    const auto blend = frame->GetNode().Add<UIWidgetBlend>();
    blend->rightTopOffest = {0, 50};
    const auto pooled = AddPicture(1);
    const auto top = [&] {
        loop.Step();
        return pooled->Geometry().transformed[TopRight].y;
    };
    blend->AddWid(pooled);
    // Added twice, it is still bent once, from 50 to 100, and a single removal sets it free.
    blend->AddWid(pooled);
    pooled->MarkAsChanged();
    EXPECT_NEAR(top(), 100, 0.01);
    blend->RemoveWid(pooled);
    EXPECT_NEAR(top(), 50, 0.01);
}

TEST_F(Drawing, APanelBendsTheWholeScreen) {
    panel->GetNode().SetParent(nullptr);
    panel->GetNode().SetLocalScale(glm::vec3(1));
    panel->SetPanelVertOffset({10, 0}, {}, {}, {});
    const WarpCorners corners = panel->OnGetPanelVert(true);
    // Offsets are percents of half the screen: 10 percent of 667 is 66.7 outwards at the corner,
    // and half of that, 33.35, at middle height. The middle of the screen gets a quarter, the
    // 16.675 by which the collider moves below.
    EXPECT_NEAR(corners.Bend({-667, 0, 0}).x, -700.35f, 0.01);
    EXPECT_NEAR(corners.Bend({667, 0, 0}).x, 667, 0.01);
    const auto picture = AddPicture(0);
    picture->SetPivot(WidgetPivot::Left);
    MakeTouchable(picture);
    loop.Step();
    EXPECT_NEAR(picture->Collider()->center.x, 50 - 16.675f, 0.01);
    device.Resize(800, 750);
    loop.Step();
    EXPECT_NEAR(panel->Corners().DefaultRightTop.x, 400, 0.01);

    panel->SetPanelVertOffset({}, {}, {}, {});
    // Zeros switch the warp off but leave the stored offsets as they were. Ask enableBlendPoint
    // whether a panel is bent, not leftTopOffest.
    EXPECT_FALSE(panel->enableBlendPoint);
    EXPECT_EQ(panel->leftTopOffest, glm::vec2(10, 0));
    loop.Step();
    EXPECT_NEAR(picture->Collider()->center.x, 50, 0.01);
}

TEST_F(Drawing, AnchorsFollowTheirTargets) {
    const auto bar = AddPicture(0);
    bar->SetSize(50, 20);
    bar->leftAnchor = {panel->GetNode(), 0, 10};
    bar->rightAnchor = {panel->GetNode(), 1, -10};
    bar->topAnchor = {panel->GetNode(), 1, 0};
    bar->ResetAndUpdateAnchors();
    // An anchor is a share of its target's size plus a distance, so the bar reaches from 0 + 10 to
    // 1334 - 10. Of the upright sides only the top is anchored: the height stays 20, and the
    // centre lies at 375 - 10 = 365.
    EXPECT_EQ(bar->Width(), 1314);
    EXPECT_EQ(bar->Height(), 20);
    EXPECT_NEAR(bar->GetNode().LocalPosition().y, 365, 0.01);
    loop.Step();
    device.Resize(1500, 750);
    loop.Step();
    EXPECT_EQ(bar->Width(), 1480);
}

TEST_F(Drawing, ThePivotMovesTheNodeAndNotTheRectangle) {
    const auto picture = AddPicture(0);
    picture->SetSize(40, 20);
    picture->SetPivot(WidgetPivot::TopLeft);
    // The rectangle stays centred on 0, so its top left corner, and with it the node, comes to
    // (-20, 10). A later change of width grows away from the pivot.
    EXPECT_EQ(picture->GetNode().LocalPosition(), glm::vec3(-20, 10, 0));
    picture->SetWidth(60);
    const auto corners = picture->LocalCorners();
    EXPECT_EQ(corners[BottomLeft], glm::vec3(0, -20, 0));
    EXPECT_EQ(corners[TopRight], glm::vec3(60, 0, 0));
}

}  // namespace
