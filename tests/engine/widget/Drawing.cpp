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

TEST_F(Drawing, RoomIsLeftAfterOrBeforeADrawCall) {
    AddPicture(0);
    const auto middle = AddPicture(1);
    AddPicture(2);
    const auto offset = Reserve(middle, 2);
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000, 3001, 3004));
    offset->forward = true;
    offset->MarkAsChanged();
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000, 3003, 3004));
    offset->SetEnabled(false);
    loop.Step();
    EXPECT_THAT(Queues(), ElementsAre(3000));
}

}  // namespace
