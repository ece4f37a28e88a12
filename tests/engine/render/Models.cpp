/*
 * Checks that skinned meshes follow their bones and that binary glTF models are read, turned into
 * the space of the engine and played. Glb and Json build a small model in memory: Json describes
 * the layout, Numbers holds the data, and Glb packs both into the container. The same model serves
 * the reading test and, with a false count or a cut end, the test of broken files, where each
 * input must give one log line and no model.
 */
#include <gmock/gmock.h>

#include <cstring>

#include "engine/animate/AnimationClip.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/base/Log.h"
#include "engine/render/Model.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "tests/engine/render/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Models : public Stage {};

void ExpectNear(glm::vec3 a, glm::vec3 b) {
    EXPECT_LT(glm::distance(a, b), 1e-4f) << a.x << " " << a.y << " " << a.z;
}

TEST_F(Models, ATriangleBendsWithItsBonesWhereverItsRendererStands) {
    MeshData data;
    data.positions = {{0, 0, 0}, {0, 20, 0}, {20, 0, 0}};
    data.indices = {0, 1, 2};
    data.weights.resize(3);
    data.weights[1] = {{1, 0}, {0.6f, 0.4f}};
    data.bindMatrices = {glm::mat4(1), glm::mat4(1)};

    const Ref<Node> foot = NewNode("foot"), tip = NewNode("tip");
    foot->SetLocalPosition({100, 100, 0});
    tip->SetLocalPosition({100, 100, 0});
    const auto node = NewNode("skinned");
    // Far off the screen on purpose: the bones alone place a mesh with weights.
    node->SetLocalPosition({9999, 0, 0});
    const auto renderer = node->Add<SkinnedMeshRenderer>();
    renderer->mesh = std::make_shared<Mesh>(data);
    renderer->bones = {foot, tip};
    renderer->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Unlit")));

    const ByteColor white, black(0, 0, 0);
    Picture picture = Draw();
    EXPECT_EQ(picture.At(102, 112), white);
    EXPECT_EQ(picture.At(115, 112), black);

    // The upper corner goes 12 to the right: the triangle is now (100, 100), (112, 120), (120, 100).
    tip->SetLocalPosition({120, 100, 0});
    picture = Draw();
    // At height 112 the bent triangle reaches from 107.2 to 115.2, so 109 is inside while 102 and
    // 117 are not.
    EXPECT_EQ(picture.At(102, 112), black);
    EXPECT_EQ(picture.At(109, 112), white);
    EXPECT_EQ(picture.At(117, 112), black);
    EXPECT_EQ(renderer->WorldBounds(), (Bounds{{100, 100, 0}, {120, 120, 0}}));
    // Without its weaker bone it goes all the way.
    display.Pipeline().settings.boneCount = 1;
    picture = Draw();
    // The weight of 0.6 that is left counts as a whole, which puts the corner at (120, 120).
    EXPECT_EQ(picture.At(109, 112), black);
    EXPECT_EQ(picture.At(117, 112), white);

    DestroyNow(foot);
    EXPECT_EQ(Draw().At(117, 112), black);

    // Without any weights it stands where its node is.
    renderer->mesh->Edit().weights.clear();
    node->SetLocalPosition({50, 50, 0});
    EXPECT_EQ(Draw().At(52, 62), white);
}

/// A binary glTF file of one chunk of text and one of numbers.
std::string Glb(std::string json, const std::vector<float>& numbers) {
    const auto word = [](std::uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), 4); };
    // The text is padded with spaces to a multiple of 4 before its length is written; 5 bytes
    // become 8.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    const std::string bytes(reinterpret_cast<const char*>(numbers.data()), numbers.size() * 4);
    // The last tag is given with its length of 4 because a plain literal would end at the zero
    // byte.
    const std::string chunks = word(std::uint32_t(json.size())) + "JSON" + json + word(std::uint32_t(bytes.size())) +
                               std::string("BIN\0", 4) + bytes;
    return "glTF" + word(2) + word(std::uint32_t(12 + chunks.size())) + chunks;
}

// Nine, two and eight floats make 76 bytes, which Json divides at 36 and 44; change their number
// and the offsets there must follow.
const std::vector<float> Numbers = {1, 0, 0, 0, 2, 0,           0, 0,          3,  // corners
                                    0, 1,                                          // times
                                    0, 0, 0, 1, 0, 0.70710678f, 0, 0.70710678f};   // a quarter turn about y

std::string Json(const std::string& corners) {
    return R"({"asset":{"version":"2.0"},"buffers":[{"byteLength":76}],"bufferViews":[
        {"buffer":0,"byteOffset":0,"byteLength":36},{"buffer":0,"byteOffset":36,"byteLength":8},{"buffer":0,"byteOffset":44,"byteLength":32}],
        "accessors":[{"bufferView":0,"componentType":5126,"count":)" +
           corners + R"(,"type":"VEC3","min":[0,0,0],"max":[1,2,3]},
        {"bufferView":1,"componentType":5126,"count":2,"type":"SCALAR","min":[0],"max":[1]},{"bufferView":2,"componentType":5126,"count":2,"type":"VEC4"}],
        "meshes":[{"primitives":[{"attributes":{"POSITION":0}},{"attributes":{"POSITION":0}}]}],
        "nodes":[{"name":"Body","children":[1],"translation":[5,0,0]},{"name":"Part","mesh":0}],"scenes":[{"nodes":[0]}],"scene":0,
        "animations":[{"name":"Turn","samplers":[{"input":1,"output":2}],"channels":[{"sampler":0,"target":{"node":1,"path":"rotation"}}]}]})";
}

TEST_F(Models, FilesComeIntoOurSpaceWithTheirClips) {
    const auto model = Model::Read(Glb(Json("3"), Numbers), "Model/Thing.glb");
    ASSERT_TRUE(model);
    const MeshData& mesh = model->meshes.at(0)->Data();
    // Going from the right-handed space of glTF to the left-handed one here negates x. That
    // mirrors the triangle, so its indices go from 0, 1, 2 to 0, 2, 1 to keep the same front.
    ExpectNear(mesh.positions[0], {-1, 0, 0});
    ExpectNear(mesh.positions[2], {0, 0, 3});
    EXPECT_THAT(mesh.indices, ElementsAre(0, 2, 1, 0, 2, 1)) << "parts share their vertices";

    const Ref<Node> thing = Instantiate(model->Root());
    const Ref<Node> part = thing->FindPath("Body/Part");
    ASSERT_TRUE(part && part->Get<MeshRenderer>());
    ExpectNear(part->Position(), {-5, 0, 0});
    const Ref<ClipPlayer> player = thing->Get<ClipPlayer>();
    EXPECT_FALSE(player->Play("Jump"));
    ASSERT_TRUE(player->Play("Turn"));
    player->loops = false;
    loop.Step(0.25f);
    loop.Step(0.25f);
    // There +x goes to -z after the whole quarter; seen from here our +x turns to +z, half of it by now.
    ExpectNear(part->Right(), {0.70710678f, 0, 0.70710678f});
    for (int i = 0; i < 4; ++i) loop.Step(0.25f);
    // Six steps of a quarter pass the end of the clip at one second; without looping it holds its
    // last pose.
    EXPECT_FALSE(player->IsPlaying());
    ExpectNear(part->Right(), {0, 0, 1});
}

TEST_F(Models, BrokenFilesGiveOneLineAndNothing) {
    int lines = 0;
    const LogSubscription subscription([&](const LogEntry&) { ++lines; });
    const std::string good = Glb(Json("3"), Numbers);
    std::string chain = R"({"asset":{"version":"2.0"},"scenes":[{"nodes":[0]}],"nodes":[)";
    // Each node is the child of the one before, 20'000 levels with the last node added below.
    // Walking them with one call a level could use up the stack.
    for (int i = 1; i < 20'000; ++i) chain += R"({"children":[)" + std::to_string(i) + "]},";
    const std::string nested = R"({"asset":{"version":"2.0"},"extras":)" + std::string(100'000, '[');
    const std::string farPicture = R"({"asset":{"version":"2.0"},"buffers":[{"byteLength":4}],
        "bufferViews":[{"buffer":0,"byteOffset":4000000000,"byteLength":4}],
        "images":[{"bufferView":0,"mimeType":"image/png"}]})";
    // Besides the deep ones there are a count that needs 3600 bytes from a view of 36, an offset
    // past the end of its buffer, a file cut 20 bytes short, and text that holds no model.
    for (const std::string& bytes :
         {chain + "{}]}", nested, Glb(nested, {}), Glb(Json("300"), Numbers), Glb(farPicture, Numbers),
          good.substr(0, good.size() - 20), std::string("{}"), std::string("no model")}) {
        lines = 0;
        EXPECT_FALSE(Model::Read(bytes, "Broken.glb"));
        EXPECT_EQ(lines, 1);
    }
}

}  // namespace
