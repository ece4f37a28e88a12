/*
 * Checks that effects and blob shadows are drawn in shared batches and still look right one by
 * one. Small squares are laid out facing the camera, a frame is drawn, and the tests compare
 * single pixels as well as the number of draws in the pipeline's trace. Materials come from test
 * bundles, which can hold a load back, so the time before a material arrives is covered too. The
 * rest is about lifetime: what happens when a renderer is destroyed, a component is disabled or
 * the shared state is cleared.
 */
#include "client/core/GameSetting.h"
#include "client/render/BlobShadow.h"
#include "client/render/SpriteEffects.h"
#include "client/render/TarvoScene.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/widget/WidgetAtlas.h"
#include "tests/client/resources/TestBundles.h"
#include "tests/engine/render/Stage.h"

using namespace client;
using engine::Node;
using engine::Ref;

namespace {

class Batches : public Stage {
protected:
    Batches() {
        engine::NewNode("Settings")->Add<GameSetting>()->assetBundleMode = false;
        bundles->assets["Material/BlobShadow.mat"] = std::make_shared<engine::Material>(engine::Shader::Parse(R"(
@pass Forward
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
void main() { outColor = vec4(1.0); }
)",
                                                                                                              "Blob"));
    }
    // The batches are shared through static functions, so they are cleared here or they would
    // reach into the next test.
    ~Batches() override { BlobShadow::Clear(); }

    /// Its upper side faces the camera.
    static Ref<Node> AddNode(float x, float scale = 1) {
        const auto node = engine::NewNode("Node");
        node->SetLocalPosition({x, 90, 0});
        node->SetLocalEuler({-90, 0, 0});
        node->SetLocalScale(glm::vec3(scale));
        return node;
    }
    static Ref<BlobShadow> AddShadow(float x) {
        const auto node = AddNode(x);
        // Inactive until size is set, so that the shadow starts with 5 when the node becomes
        // active.
        node->SetActive(false);
        const auto shadow = node->Add<BlobShadow>();
        shadow->size = 5;
        node->SetActive(true);
        return shadow;
    }
    // Sums up the trace of the latest Draw(), so it must be called after the frame in question.
    int Drawn() {
        int count = 0;
        for (const engine::TraceRow& row : display.Pipeline().Trace()) count += row.drawn;
        return count;
    }

    /// One white sprite, "dot", whose material shows the colours.
    static std::shared_ptr<engine::WidgetAtlas> MakeAtlas() {
        // The shader takes the red of a vertex not as a colour but as an index into _Colors: a
        // byte of 2 arrives as 2 / 255, and times 255 plus 0.5, cut to a whole number, is 2 again.
        // One draw can thus show up to 128 colours.
        const auto atlas = std::make_shared<engine::WidgetAtlas>();
        atlas->texture = std::make_shared<engine::Texture>(engine::Picture(4, 4));
        atlas->sprites.push_back({.name = "dot", .width = 4, .height = 4});
        atlas->spriteMaterial = std::make_shared<engine::Material>(engine::Shader::Parse(R"(
@pass Forward
@vertex
uniform vec4 _Colors[128];
out vec4 color;
void main() { color = _Colors[int(inColor.r * 255.0 + 0.5)]; gl_Position = ClipPosition(); }
@fragment
in vec4 color;
void main() { outColor = color; }
)",
                                                                                         "Sprite"));
        return atlas;
    }

    Ref<TestBundles> bundles = engine::NewNode("Bundles")->Add<TestBundles>();
};

const engine::ByteColor Black{0, 0, 0, 255}, White{255, 255, 255, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};

TEST_F(Batches, SpritesOfOneMaterialAreOneDrawAndKeepTheirColours) {
    const auto atlas = MakeAtlas();
    std::vector<Ref<PlaneEffect>> sprites;
    for (const engine::Color color : {engine::Color{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}}) {
        // The middles lie at 100, 120 and 140, which are the pixels read below.
        const auto node = AddNode(100 + 20 * static_cast<float>(sprites.size()), 10);
        node->SetActive(false);
        sprites.push_back(node->Add<PlaneEffect>());
        sprites.back()->mAtlas = atlas;
        sprites.back()->mSpriteName = "dot";
        sprites.back()->StartLifetime = 100;
        sprites.back()->StartColor = color;
        node->SetActive(true);
    }
    // Its shader compiles.
    Draw();
    EXPECT_EQ(Drawn(), 0);
    Draw();
    EXPECT_EQ(Drawn(), 1);
    // The others must keep their colours when the first sprite leaves the batch.
    sprites[0]->SetEnabled(false);
    const engine::Picture picture = Draw();
    EXPECT_EQ(picture.At(100, 90), Black);
    EXPECT_EQ(picture.At(120, 90), Green);
    EXPECT_EQ(picture.At(140, 90), Blue);

    // Another scene takes what draws them away.
    engine::DestroyNow(engine::World::Current().Find("PlaneEffectRenderer"));
    // The renderer is made anew by the sprites that are still enabled, with no call from the test.
    EXPECT_EQ(Draw().At(120, 90), Green);
}

TEST_F(Batches, MeshSpritesAreDrawnInPlaceOfTheirRenderer) {
    // Red of its own, so that a blue pixel proves that the sprite is shown and not the square's
    // renderer.
    const auto own = AddSquare({100, 90, 0}, 20, {1, 0, 0, 1});
    own->GetNode().SetActive(false);
    const auto sprite = own->GetNode().Add<MeshEffect>();
    sprite->mAtlas = MakeAtlas();
    sprite->mSpriteName = "dot";
    sprite->StartLifetime = 0.2f;
    sprite->StartColor = {0, 0, 1, 1};
    own->GetNode().SetActive(true);
    Draw();
    // Eight off the middle on both axes, still inside the square of 20, which reaches 10 each way.
    EXPECT_EQ(Draw().At(108, 98), Blue);
    EXPECT_EQ(Drawn(), 1);
    EXPECT_TRUE(engine::World::Current().Find("BatchedMeshEffectRenderer")) << "flat ones have a batch of their own";
    sprite->SetEnabled(false);
    EXPECT_EQ(Draw().At(108, 98), Blue);
    sprite->SetEnabled(true);
    // 0.25 s is longer than the lifetime of 0.2 s, so the sprite is gone, and the red square does
    // not come back in its place.
    loop.Step(0.25f);
    EXPECT_EQ(Draw().At(108, 98), Black);
}

TEST_F(Batches, BlobShadowsFollowWithoutARebuild) {
    // Holds the material back until Arrive(); before that the shadows must draw nothing.
    bundles->isSlow = true;
    AddShadow(100);
    const auto moving = AddShadow(150);
    EXPECT_EQ(Draw().At(100, 90), Black);
    bundles->Arrive("Material/BlobShadow.mat");
    EXPECT_EQ(Draw().At(100, 90), White);
    EXPECT_EQ(Drawn(), 1);
    const auto mesh =
        engine::World::Current().Find("BatchedBlobShadowRender_0_Default")->Get<engine::SkinnedMeshRenderer>()->mesh;
    // A rebuild of the mesh would raise its version. The shadow must move while the version stays
    // the same, so a move costs no new mesh.
    const unsigned version = mesh->Version();
    moving->GetNode().SetLocalPosition({200, 90, 0});
    const engine::Picture moved = Draw();
    EXPECT_EQ(moved.At(150, 90), Black);
    EXPECT_EQ(moved.At(200, 90), White);
    EXPECT_EQ(mesh->Version(), version);

    moving->SetEnabled(false);
    EXPECT_EQ(Draw().At(200, 90), Black);
}

TEST_F(Batches, ANodeHasOneBlobShadow) {
    const auto node = AddNode(100);
    const auto shadow = TarvoScene::CreateBlobShadow(node, 5);
    // The size counts from the middle to the edge: with 5 the shadow covers 104, and with 9,
    // below, also 108.
    EXPECT_EQ(Draw().At(104, 90), White);
    // A node whose shadow is enabled gets no second one. Once it is disabled, the same component
    // is returned with the new size.
    EXPECT_FALSE(TarvoScene::CreateBlobShadow(node, 9));
    shadow->SetEnabled(false);
    EXPECT_EQ(TarvoScene::CreateBlobShadow(node, 9), shadow);
    EXPECT_EQ(Draw().At(108, 90), White);
    EXPECT_FALSE(TarvoScene::CreateBlobShadow(nullptr, 9));
}

TEST_F(Batches, BlobShadowsOutliveTheSceneThatClearsThem) {
    AddShadow(100);
    Draw();
    BlobShadow::Clear();
    EXPECT_EQ(Draw().At(100, 90), White);
    // Clearing and drawing again must not leave the first load behind: the material is held once,
    // not twice.
    EXPECT_EQ(bundles->held["Material/BlobShadow.mat"], 1);
}

}  // namespace
