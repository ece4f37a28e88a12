/*
 * Draws small scenes of widgets into a headless frame of 200 by 100 pixels and checks single
 * pixels of it. The fixture sets up a camera with a black background and one panel; a test adds
 * plain coloured areas, calls Draw and reads colours with At. Draw copies the frame into the
 * member that At reads, so a change to the scene is seen only after the next Draw. Points are
 * picked on either side of the edges that matter.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"
#include "engine/widget/UIWidgetOffset.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetTexture.h"

using namespace engine;

namespace {

/// A screen of 200 by 100 pixels whose middle is the origin. A unit is a pixel.
class Pixels : public testing::Test {
protected:
    Pixels() {
        WidgetCamera::RunIn(loop);
        const Ref<Node> eye = NewNode("camera");
        eye->SetPosition({0, 0, -10});
        const Ref<Camera> camera = eye->Add<Camera>();
        camera->orthographic = true;
        // This is half the height: 50 units above and 50 below the middle fill 100 pixels, which
        // keeps a unit equal to a pixel.
        camera->orthographicSize = 50;
        camera->clear = Camera::Clear::Color;
        camera->background = {0, 0, 0, 1};
        panel = NewNode("panel")->Add<WidgetPanel>();
    }
    Ref<WidgetTexture> AddArea(Color color, int width, int height, int depth = 0) {
        const Ref<Node> node = NewNode("area");
        node->SetParent(panel->GetNode());
        const Ref<WidgetTexture> area = node->Add<WidgetTexture>();
        area->SetMainTexture(white);
        area->SetColor(color);
        area->SetSize(width, height);
        area->SetDepth(depth);
        return area;
    }
    /// The red, green and blue of a point, in six hexadecimal digits.
    std::string At(int x, int y) const {
        // Tests count from the middle but the picture counts from its corner, so the origin is
        // read at (100, 50).
        const ByteColor color = picture.At(x + 100, y + 50);
        char text[8];
        std::snprintf(text, sizeof text, "%02X%02X%02X", color.r, color.g, color.b);
        return text;
    }
    void Draw() {
        loop.Step();
        picture = display.LastFrame();
    }

    // The display is built from the loop, so the loop has to be declared before it.
    Loop loop;
    Display display{loop, {DeviceKind::Headless, 200, 100, "Test"}};
    std::shared_ptr<Texture> white = std::make_shared<Texture>(Picture(2, 2));
    Ref<WidgetPanel> panel;
    Picture picture;
};

/// Moves a renderer right behind or before the widget that it follows.
class Follower : public UIWidgetOffset {
protected:
    void OnRender(const std::shared_ptr<Material>& material, int) override {
        // A forward follower takes the queue just before its widget's and is covered by it;
        // otherwise it takes the one just after and covers it.
        GetNode().Get<Renderer>()->OwnMaterial()->SetQueue(material->Queue() + (forward ? -1 : 1));
    }

private:
    BOOST_DESCRIBE_CLASS(Follower, (UIWidgetOffset), (), (), ())
};

TEST_F(Pixels, AModelStandsBetweenTwoWidgets) {
    // Going right from the middle, the blue area ends at 10, the model at 20 and this one at 40,
    // so the points 5, 15 and 35 each show another layer.
    const auto back = AddArea({1, 0.5f, 0}, 80, 80, 0);
    AddArea({0, 0, 1}, 20, 20, 1);
    const Ref<Node> model = NewNode("model");
    model->SetLocalScale(glm::vec3(40));
    const auto renderer = model->Add<MeshRenderer>();
    renderer->mesh = Mesh::Quad();
    renderer->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Blended")));
    renderer->SharedMaterial()->SetColor("_Color", {0, 1, 0, 1});
    const auto follower = model->Add<Follower>();
    follower->renderQueueOffset = 1;
    follower->SetBackgroundWidget(back);
    Draw();
    Draw();
    EXPECT_EQ(At(35, 0), "FF8000");
    EXPECT_EQ(At(15, 0), "00FF00");
    EXPECT_EQ(At(5, 0), "0000FF");

    follower->forward = true;
    follower->MarkAsChanged();
    Draw();
    Draw();
    // The model now draws one queue before the orange area, which hides it here.
    EXPECT_EQ(At(15, 0), "FF8000");
}

TEST_F(Pixels, NestedPanelsClipTogether) {
    panel->SetClipping(WidgetPanel::Clipping::SoftClip);
    // Clips to x from -50 to 50 and y from -20 to 20.
    panel->SetBaseClipRegion({0, 0, 100, 40});
    panel->SetClipSoftness({0, 0});
    const Ref<Node> inner = NewNode("inner");
    inner->SetParent(panel->GetNode());
    inner->SetLocalPosition({40, 0, 0});
    const auto innerPanel = inner->Add<WidgetPanel>();
    innerPanel->SetClipping(WidgetPanel::Clipping::SoftClip);
    // Centred on x = 40, this clips to x from 10 to 70. Together with the outer panel, x from 10
    // to 50 and y from -20 to 20 remain.
    innerPanel->SetBaseClipRegion({0, 0, 60, 90});
    innerPanel->SetClipSoftness({0, 0});
    const auto area = AddArea({1, 1, 1}, 200, 100);
    area->GetNode().SetParent(inner);
    area->ParentHasChanged();
    Draw();
    EXPECT_EQ(At(45, 15), "FFFFFF");
    EXPECT_EQ(At(45, 25), "000000");
    EXPECT_EQ(At(55, 15), "000000");
    EXPECT_EQ(At(5, 15), "000000");
}

TEST_F(Pixels, AMaskAndAWarpShapeWhatIsSeen) {
    Picture half(2, 2);
    // The left column becomes transparent, so the mask hides everything left of the middle.
    half.At(0, 0).a = half.At(0, 1).a = 0;
    panel->clipTexture = std::make_shared<Texture>(half);
    // Point filtering keeps the two columns from blending, which gives the mask a hard edge.
    panel->clipTexture->SetFilter(TextureFilter::Point);
    panel->SetClipping(WidgetPanel::Clipping::TextureMask);
    panel->SetBaseClipRegion({0, 0, 100, 100});
    AddArea({1, 1, 1}, 100, 40);
    Draw();
    EXPECT_EQ(At(40, 0), "FFFFFF");
    EXPECT_EQ(At(-40, 0), "000000");

    panel->SetClipping(WidgetPanel::Clipping::None);
    // The right side of the screen becomes twice as high.
    panel->SetPanelVertOffset({}, {0, 100}, {}, {0, 100});
    Draw();
    // The area itself ends at y = 20, so white at 30 can only come from the warp. The left side is
    // hardly stretched and stays black there.
    EXPECT_EQ(At(48, 30), "FFFFFF");
    EXPECT_EQ(At(-48, 30), "000000");
}

TEST_F(Pixels, AWarpedPanelStaysInsideTheOneAbove) {
    panel->SetClipping(WidgetPanel::Clipping::SoftClip);
    panel->SetBaseClipRegion({0, 0, 200, 50});
    panel->SetClipSoftness({0, 0});
    const Ref<Node> inner = NewNode("inner");
    inner->SetParent(panel->GetNode());
    // The warp alone would carry the area past y = 27 here, but the outer clip ends at 25.
    inner->Add<WidgetPanel>()->SetPanelVertOffset({}, {0, 100}, {}, {0, 100});
    const auto area = AddArea({1, 1, 1}, 100, 40);
    area->GetNode().SetParent(inner);
    area->ParentHasChanged();
    Draw();
    EXPECT_EQ(At(48, 23), "FFFFFF");
    EXPECT_EQ(At(48, 27), "000000");
}

TEST_F(Pixels, AFilledSpriteTurnsClockwiseFromTheTop) {
    const auto area = AddArea({1, 1, 1}, 80, 80);
    area->SetType(WidgetBasicSprite::Type::Filled);
    // 0.3 of a turn is 108 degrees. The point (30, -4) lies at about 98 degrees and is filled;
    // (20, -30) lies at about 146 and is not.
    area->SetFillAmount(0.3f);
    Draw();
    EXPECT_EQ(At(30, 30), "FFFFFF");
    EXPECT_EQ(At(30, -4), "FFFFFF");
    EXPECT_EQ(At(20, -30), "000000");
    EXPECT_EQ(At(-30, 30), "000000");
    // Inverted, the same 108 degrees run the other way round from the top, so the upper left is
    // filled and the upper right is empty.
    area->SetInvert(true);
    Draw();
    EXPECT_EQ(At(-30, 30), "FFFFFF");
    EXPECT_EQ(At(30, 30), "000000");
}

}  // namespace
