/*
 * Checks three things that hang on the whole scene: the shadow direction returning after a quality
 * event, grass that waves on per camera, and a view that makes overdraw visible. The first needs a
 * root object with a volume profile, built before the event is pushed. The others draw frames and
 * read back shader values or pixels.
 */
#include "client/core/EventSystem.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/render/OverdrawRendererFeature.h"
#include "client/render/TarvoScene.h"
#include "client/render/TerrainDetails.h"
#include "client/render/VolumeComponents.h"
#include "tests/client/render/StackStage.h"

using namespace client;
using namespace engine;

namespace {

class SceneRoot : public StackStage {};

class RootObject : public Game {
public:
    void openDownload() override {}
    void closeDownload() override {}
    void EnterStartup() override {}

protected:
    // Leaves out the base OnCreate, so the object becomes the instance without starting the game.
    void OnCreate() override { BecomeInstance(); }

private:
    BOOST_DESCRIBE_CLASS(RootObject, (Game), (), (), ())
};

TEST_F(SceneRoot, TurnsTheShadowsBackWhenTheyChange) {
    const auto game = NewNode("Game")->Add<RootObject>();
    game->volume = game->GetNode().Add<Volume>();
    game->volume->sharedProfile = std::make_shared<VolumeProfile>();
    const auto light = game->volume->sharedProfile->Add<RoleLight>();
    const auto scene = NewNode("Scene")->Add<TarvoScene>();
    int resets = 0;
    TarvoScene::onShadowReset.Add(this, [&] { ++resets; });
    EventSystem::Instance().PushEventExt(EventID::Event_QualityShadowUpdate, 1);
    // The delegate is static and the handler refers to a local counter, so it must not stay
    // behind.
    TarvoScene::onShadowReset.Remove(this);
    EXPECT_EQ(light->ShadowRotation.value, glm::vec3(50, 139, 1.67f));
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(scene->SceneRoot, scene->GetNode());
    DestroyNow(scene);
    DestroyNow(game->GetNode());
}

TEST_F(SceneRoot, GrassWavesOnWithEachCameraThatSeesIt) {
    const auto grass = AddSquare({160, 90, 0}, 10, {0, 1, 0, 1});
    // Inactive while the component is added and filled, so that it wakes with WaveDistance already
    // set.
    grass->GetNode().SetActive(false);
    const auto terrain = grass->GetNode().Add<TerrainDetailCellManager>();
    terrain->WaveDistance = {2, 0.24f, 1.2f, 100};
    grass->GetNode().SetActive(true);
    loop.Step(0.25f);
    EXPECT_FLOAT_EQ(terrain->WaveDistance.x, 0.5f);
    AddCamera("Second");
    AddCamera("Elsewhere")->cullingMask = 2;
    loop.Step(0.25f);
    // A camera that sees the grass adds 0.5 in a quarter second. Two do so here, 0.5 + 2 * 0.5 =
    // 1.5; the third has a mask that leaves the grass out.
    EXPECT_FLOAT_EQ(grass->Block().GetVector("_WaveAndDistance").x, 1.5f);
    EXPECT_FLOAT_EQ(grass->Block().GetVector("_CameraPosition").w, 0.01f);
}

TEST_F(SceneRoot, TheOverdrawViewAddsUpWhatLiesBehind) {
    const auto solid = std::make_shared<Material>(Shader::BuiltIn("Unlit"));
    solid->SetColor("_Color", {0, 0, 1, 1});
    const auto added = std::make_shared<Material>(Shader::BuiltIn("Blended"));
    added->SetColor("_Color", {0.2f, 0, 0, 1});
    added->SetFloat("_SrcBlend", static_cast<float>(BlendFactor::One));
    added->SetFloat("_DstBlend", static_cast<float>(BlendFactor::One));
    ForwardRenderer& renderer = display.Pipeline().DefaultRenderer();
    // Empty masks keep the renderer's own objects out, so what is seen comes from the feature.
    renderer.opaqueLayerMask = renderer.transparentLayerMask = 0;
    renderer.features = {std::make_shared<OverdrawRendererFeature>(solid, added)};
    AddSquare({160, 90, 5}, 50, {1, 1, 1, 1});
    AddSquare({160, 90, 3}, 20, {0, 1, 0, 1}, "Blended");
    AddSquare({160, 90, 1}, 10, {0, 1, 0, 1}, "Blended");
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(140, 90), ByteColor(0, 0, 255));
    // Eight from the middle lies within the square of 20 but outside that of 10, so red is added
    // once: 0.2 * 255 = 51. In the middle both add, which makes 102.
    EXPECT_EQ(picture.At(152, 90), ByteColor(51, 0, 255));
    EXPECT_EQ(picture.At(160, 90), ByteColor(102, 0, 255));
}

}  // namespace
