/*
 * Checks how volumes blend their values and when single effects count as active. No stage or
 * camera is needed: the tests make volumes, update the stack for a mask of layers and read the
 * values that come out.
 */
#include <gtest/gtest.h>

#include "client/render/Registration.h"
#include "client/render/VolumeComponents.h"
#include "client/render/VolumeManager.h"
#include "engine/object/Types.h"
#include "engine/render/PostEffects.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"

using namespace client;
using engine::RadialBlur;
using engine::VolumeStack;

namespace {

class Volumes : public testing::Test {
protected:
    Volumes() {
        engine::RegisterRenderTypes(engine::Types::All());
        RegisterRender(engine::Types::All());
    }

    engine::Loop loop;
};

// Seen together, priority 3 gives 0.4 first, then 999 goes half of the way from there to 1: 0.4 +
// 0.6 * 0.5 = 0.7.
TEST_F(Volumes, QuickOnesBlendByPriorityForWhoeverSeesTheirLayer) {
    const auto usual = VolumeManager::QuickVolume(3, 3);
    usual->Profile()->Add<RadialBlur>()->BlurRadius.Override(0.4f);
    const auto frozen = VolumeManager::QuickVolume(5, 999);
    frozen->Profile()->Add<RadialBlur>()->BlurRadius.Override(1);
    frozen->weight = 0.5f;
    const auto radius = [](std::uint32_t layers) {
        VolumeStack::Current().Update({}, layers);
        return VolumeStack::Current().Get<RadialBlur>().BlurRadius.value;
    };
    EXPECT_FLOAT_EQ(radius(1 << 3 | 1 << 5), 0.7f);
    EXPECT_FLOAT_EQ(radius(1 << 3), 0.4f);
    VolumeManager::DestroyVolume(usual);
    EXPECT_FALSE(usual);
    // No volume is left on layer 3, so the component's default shows again.
    EXPECT_FLOAT_EQ(radius(1 << 3), 0.6f);
    // The reference is already empty here, and a second call has to bear that.
    VolumeManager::DestroyVolume(usual);
}

TEST_F(Volumes, GrabbingGivesTheBlendedValuesOfWhatSharedProfilesHave) {
    const auto shared = std::make_shared<engine::VolumeProfile>();
    shared->Add<SceneExposure>()->exposure.Override(1);
    // Lies in the volume's own profile, not a shared one, so it must be missing from the result.
    VolumeManager::QuickVolume(0, 1)->Profile()->Add<RadialBlur>(true);
    const auto place = engine::NewNode("Place");
    const auto volume = place->Add<engine::Volume>();
    volume->sharedProfile = shared;
    volume->weight = 0.5f;
    const auto grabbed = VolumeManager::GrabComponents(*place, 1);
    ASSERT_EQ(grabbed.size(), 1u);
    // Half the weight brings the exposure halfway from 0 to 1.
    EXPECT_FLOAT_EQ(static_cast<const SceneExposure*>(grabbed.at(typeid(SceneExposure)))->exposure.value, 0.5f);
    EXPECT_TRUE(VolumeManager::GrabComponents(*place, 2).empty());
}

TEST_F(Volumes, FogFadesBetweenItsHeightsAndWithoutThemHasNone) {
    Fog fog;
    fog.fogStartDistance.value = 5;
    fog.fogIntensity.value = 0.5f;
    // Top and bottom are equal, so there is no height to divide by and the last two values stay 0.
    EXPECT_EQ(fog.GetFogParam(), glm::vec4(5, 0.5f, 0, 0));
    fog.fogHeightTop.value = 10;
    // The last two are a slope and a start: height * -0.1 + 1 gives 1 at height 0 and 0 at height
    // 10.
    EXPECT_EQ(fog.GetFogParam(), glm::vec4(5, 0.5f, -0.1f, 1));
}

TEST_F(Volumes, EffectsRestWhileTheyAreFrozenOrHaveNothingToDo) {
    engine::DepthOfField depth;
    EXPECT_FALSE(depth.IsActive());
    depth.mode.value = engine::DepthOfFieldMode::Bokeh;
    EXPECT_TRUE(depth.IsActive());
    engine::DepthOfField::freeze = true;
    EXPECT_FALSE(depth.IsActive());
    // Static, and this fixture does not reset it, so the test must.
    engine::DepthOfField::freeze = false;
    EXPECT_FALSE(RadialBlur().IsActive());
    EXPECT_FALSE(engine::Distortion().IsActive());
}

}  // namespace
