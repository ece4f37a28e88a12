/*
 * Checks the components that fit widgets, pictures, panels and effects to the size of the screen.
 * The fixture resizes the device and steps the loop, since fits and anchors follow within a step;
 * the tests then compare sizes, places and scales. Expected numbers are in UI units, where the
 * height of the screen is 750 in most of the cases.
 */
#include "client/core/EventSystem.h"
#include "client/ui/fit/MainStoryEffectAdaptation.h"
#include "client/ui/fit/ScreenFits.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;

namespace {

class Fits : public WithWindows {
protected:
    void Resize(int width, int height) {
        device.Resize(width, height);
        loop.Step(0.02f);
    }
    /// A fit on a widget of its own, which is its target.
    template <class T>
    Ref<T> Add(auto prepare) {
        const auto node = NewNode("Fit", root->list[0]);
        node->SetActive(false);
        node->Add<WidgetTexture>();
        const auto fit = node->Add<T>();
        prepare(*fit);
        node->SetActive(true);
        loop.Step(0.02f);
        return fit;
    }
    static glm::ivec2 SizeOf(const ScreenFit& fit) {
        const auto widget = fit.GetNode().Get<Widget>();
        return {widget->Width(), widget->Height()};
    }
};

TEST_F(Fits, SizesFollowTheScreen) {
    struct Case {
        glm::ivec2 screen, content, picture, upright, fullScreen;
    };
    // Content is the screen plus a margin of 2: 1000 by 750 gives 1002 by 752. The picture keeps
    // its shape and covers the content, so 1626 in width brings 916 in height, and it does not
    // shrink below 1336 by 752.
    const auto content = Add<ContentResolution>([](auto&) {});
    const auto newPicture = [&](bool isUpright) {
        return Add<BackGroundResolution>([&](auto& fit) {
            fit.Target = fit.GetNode();
            fit.IsVerticalResolution = isUpright;
        });
    };
    const auto picture = newPicture(false), upright = newPicture(true);
    // 667 is half of the design width of 1334, so the part keeps half of the screen's width: 812
    // on 1624.
    const auto part = Add<ContentSizeResolution>([](auto& fit) {
        fit.Target = fit.GetNode().template Get<Widget>();
        fit.TargetWidth = 667;
    });
    for (const Case& c : {Case{{1624, 750}, {1626, 752}, {1626, 916}, {750, 1624}, {815, 626}},
                          {{1920, 1080}, {1336, 752}, {1336, 752}, {750, 1334}, {993, 763}},
                          {{1000, 750}, {1002, 752}, {1336, 752}, {750, 1000}, {1324, 1018}}}) {
        Resize(c.screen.x, c.screen.y);
        EXPECT_EQ(SizeOf(*content), c.content) << c.screen.x;
        EXPECT_EQ(SizeOf(*picture), c.picture) << c.screen.x;
        EXPECT_EQ(SizeOf(*upright), c.upright) << c.screen.x;
        // Made anew for each screen, so this checks the first fit. It goes the other way from the
        // content, growing as the screen gets narrower.
        EXPECT_EQ(SizeOf(*Add<FullScreenBg>([](auto&) {})), c.fullScreen) << c.screen.x;
        part->Fix();
        EXPECT_NEAR(SizeOf(*part).x, c.content.x / 2 - 1, 1) << c.screen.x;
    }
}

TEST_F(Fits, WhatIsTiedToFittedContentFollowsItsEdges) {
    const auto content = Add<ContentResolution>([](auto&) {});
    const auto page = NewNode("Page", content->GetNode());
    const auto panel = NewNode("Button", page)->Add<WidgetPanel>();
    const auto button = panel->GetNode().Add<Widget>();
    button->SetSize(100, 50);
    button->rightAnchor = {content->GetNode(), 1, -10};
    // It comes before what it is tied to.
    const auto mark = NewNode("Mark", page)->Add<Widget>();
    // Anchors worked out in the order of the nodes would give the mark the button's old place, one
    // step behind.
    mark->GetNode().SetFirstSibling();
    mark->leftAnchor = {button->GetNode(), 0, 0};
    for (const int width : {1000, 1750, 1334}) {
        // Some of it may be hidden meanwhile.
        page->SetActive(width != 1750);
        Resize(width, 750);
        page->SetActive(true);
        // The right edge of the content is half its width, less the distance of 10 and half the
        // button's 100: for 1000 that is 501 - 60 = 441. After 1750 the page is shown without a
        // further step and has to be right at once.
        EXPECT_EQ(button->GetNode().LocalPosition().x, float(width + 2) / 2 - 60) << width;
        EXPECT_EQ(mark->GetNode().LocalPosition().x, button->GetNode().LocalPosition().x) << width;
    }
}

TEST_F(Fits, ContentIsFittedAnewWhenTheDeviceIsTurned) {
    const auto content = Add<ContentResolution>([](auto&) {});
    // Spoils the width so that a new fit can be seen. The event has to act at once, as no step
    // follows.
    content->Target->SetWidth(10);
    EventSystem::Instance().PushEvent(EventID::Event_OrientationChange, 4);
    EXPECT_EQ(content->Target->Width(), 1336);
}

TEST_F(Fits, PlacesFollowTheScreen) {
    const auto tween = Add<TweenResolution>([](auto&) {});
    const auto backdrop = Add<BackGroundResolutionEx>([](auto&) {});
    const auto role = Add<MainUIRoleResolution>([](auto& fit) {
        fit.NormalResolutionData = {{1600, 800}, 100};
        fit.WidthResolutionData = {{2400, 800}, 300};
        fit.HeightResolutionData = {{800, 800}, -100};
    });
    EXPECT_EQ(tween->GetNode().LocalPosition().y, 165);
    EXPECT_NEAR(backdrop->GetNode().LocalScale().x, 1446.0 / 1334, 0.001);
    EXPECT_EQ(backdrop->GetNode().LocalScale().z, 1);
    // With the root's panel gone the scale has to come out the same; the panel is put back for the
    // resizing below.
    DestroyNow(root->GetNode().Get<WidgetPanel>());
    backdrop->GetNode().SetLocalScale(glm::vec3(1));
    backdrop->Fix();  // by the panel of its layer
    EXPECT_NEAR(backdrop->GetNode().LocalScale().x, 1446.0 / 1334, 0.001);
    root->GetNode().Add<WidgetPanel>();
    // The place follows the ratio of the screen between the three sets of data. 2000 by 800 lies
    // halfway between 1600 and 2400, so x is 200; beyond the outer sets it stays at 300 or -100.
    for (const auto& [width, x] : {std::pair(1600, 100.0f), {2000, 200}, {4000, 300}, {1200, 0}, {400, -100}}) {
        Resize(width, 800);
        EXPECT_NEAR(role->GetNode().LocalPosition().x, x, 0.5) << width;
    }
}

TEST_F(Fits, EffectsOfTheStoryKeepTheirSizeOnTheirSprite) {
    Resize(1600, 900);
    const auto sprite = NewNode("Sprite", root->list[0])->Add<WidgetTexture>();
    sprite->SetSize(400, 300);
    const auto effect = NewNode("Effect", sprite->GetNode())->Add<MainStoryEffectAdaptation>();
    loop.Step(0.02f);
    EXPECT_EQ(effect->GetNode().LocalScale(), glm::vec3(1));
    // The scale grows with the sprite against its starting size: 5 * 400 / 200 = 10 across and 5 *
    // 300 / 300 = 5 upwards.
    effect->startWidth = 200;
    effect->startHeight = 300;
    effect->startScaleX = effect->startScaleY = 5;
    for (int i = 0; i < 10; ++i) loop.Step(0.02f);
    EXPECT_LT(glm::distance(effect->GetNode().LocalScale(), glm::vec3(10, 5, 1)), 0.01f);
    // Twice the width at the same height halves the scale on all three axes, z included.
    Resize(3200, 900);
    for (int i = 0; i < 10; ++i) loop.Step(0.02f);
    EXPECT_LT(glm::distance(effect->GetNode().LocalScale(), glm::vec3(5, 2.5f, 0.5f)), 0.01f);
}

TEST_F(Fits, PanelsClipWhereTheirWidgetIs) {
    // Defined first, because the fit calls it as soon as it wakes.
    Run("function Clipped(y, width, height) Note(y, width, height) end");
    const auto target = NewNode("Target", root->list[0])->Add<Widget>();
    target->SetSize(500, 300);
    target->GetNode().SetLocalPosition({0, 20, 0});
    const auto fit = Add<CallPanelResolution>([&](auto& fit) {
        fit.panel = fit.GetNode().template Add<WidgetPanel>();
        fit.TargetWidget = target;
        fit.FuncName = "Clipped";
    });
    // The clip region takes only the size of the target and stays centred on 0; the height of 20
    // at which the target sits goes to the script.
    EXPECT_EQ(fit->panel->BaseClipRegion(), glm::vec4(0, 0, 500, 300));
    EXPECT_THAT(Calls(), ElementsAre("20 500 300"));

    // Not before the anchors have followed.
    const auto later = Add<ScrollViewScaleResolution>([&](auto& fit) {
        fit.ScrollView = fit.GetNode().template Add<WidgetPanel>();
        fit.TargetWidget = target;
    });
    target->SetSize(600, 400);
    later->ScreenSizeChanged();
    // Still the old width: the change of the screen is noted and applied in the next step.
    EXPECT_EQ(later->ScrollView->BaseClipRegion().z, 500);
    loop.Step(0.02f);
    EXPECT_EQ(later->ScrollView->BaseClipRegion(), glm::vec4(0, 0, 600, 400));
}

}  // namespace
