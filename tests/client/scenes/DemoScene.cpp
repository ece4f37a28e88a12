/*
 * Loads the demo's courtyard scene from the loose content folder, draws it and checks that it is
 * complete and alive. Sample pixels vouch for sky and floor, a bone for the animation and a count
 * for the particles.
 */
#include "client/render/Registration.h"
#include "client/scenes/Registration.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/render/ParticleSystem.h"
#include "tests/engine/render/Stage.h"

using namespace engine;

namespace {

/// The scene of the demo, as it stands in the content tree.
class DemoScene : public Stage {
protected:
    DemoScene() {
        // The stage's own camera would otherwise draw beside the one in the scene.
        camera->GetNode().SetActive(false);
        RegisterBasicAssets(AssetKinds::All());
        RegisterRenderAssets(AssetKinds::All());
        client::RegisterRender(Types::All());
        client::RegisterScenes(Types::All());
        // A relative path, so the test must run from the folder that contains "demo".
        Content::Current().SetLooseFolder("demo/content");
    }
    ~DemoScene() override { Content::Current().SetLooseFolder({}); }
};

TEST_F(DemoScene, StandsCompleteAndMoves) {
    std::string errors;
    // Collects entries of any level, so a mere notice during loading or drawing fails the test
    // too.
    const LogSubscription subscription([&](const LogEntry& entry) { errors += entry.text + "\n"; });
    const auto scene = Content::Current().Find<Template>("Scene/Courtyard.scene");
    ASSERT_TRUE(scene);
    loop.GetWorld().InstantiateAll(scene->Roots(), loop.GetWorld().ActiveScene());
    for (int i = 0; i < 20; ++i) Draw();
    const Picture first = Draw();
    display.SaveLastFrame(testing::TempDir() + "/Courtyard.png");
    EXPECT_EQ(errors, "");

    // The sky above is blue, the floor below grey.
    EXPECT_GT(first.At(20, 178).b, first.At(20, 178).r + 50);
    EXPECT_NEAR(first.At(160, 3).r, first.At(160, 3).g, 12);

    const Ref<Node> walker = loop.GetWorld().Find("Walker");
    const Ref<Node> hand = walker->FindChild("Bip001 L Hand");
    const glm::vec3 before = hand->Position();
    for (int i = 0; i < 60; ++i) loop.Step();
    EXPECT_GT(glm::distance(before, hand->Position()), 0.005f);
    // at(0) throws when the scene has no particle system, so that also fails.
    EXPECT_GT(loop.GetWorld().FindAll<ParticleSystem>().at(0)->ParticleCount(), 50);
}

}  // namespace
