/*
 * Checks the small helpers of the client one by one: random numbers, bit flags, lists, text,
 * encryption, node search, render queues and device rating. Most tests call static functions with
 * fixed input and compare the result, often at the edge of the allowed range. Tests that need
 * nodes keep a Loop alive while they run. Some helpers hold static state, such as the seed, the
 * cipher key and the device, so a test sets what it needs first.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "client/core/BitFlag.h"
#include "client/core/Encryption.h"
#include "client/core/Extensions.h"
#include "client/core/GameLayer.h"
#include "client/core/GameUtils.h"
#include "client/core/ListExtension.h"
#include "client/core/TTF.h"
#include "engine/object/Layers.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;

namespace {

TEST(SeededRandom, RepeatsItsRow) {
    LogCapture log;
    RandomSeed::SetSeed(1);
    EXPECT_EQ(RandomSeed::Next(), 1807u);
    // An empty range gives 0, logs a line and draws nothing: the next number is still the second
    // of the row, 1807 * 1807 = 3265249.
    EXPECT_EQ(RandomSeed::Random(0), 0);
    EXPECT_THAT(log.lines, ElementsAre("error random 0 ，可能配置有错误"));
    EXPECT_EQ(RandomSeed::Next(), 3265249u);
    // By another program: 1807^3 mod (2^31 - 1).
    EXPECT_EQ(RandomSeed::Next(), 1605337649u);
    // Both are 0 modulo 2^31 - 1, and multiplying 0 would give 0 for good. They start the same row
    // as seed 1.
    for (const std::uint32_t seed : {0u, 2147483647u}) {
        RandomSeed::SetSeed(seed);
        EXPECT_EQ(RandomSeed::Next(), 1807u);
    }
    std::set<int> drawn;
    // The upper bound comes first, and both bounds can be drawn.
    for (int i = 0; i < 200; ++i) drawn.insert(RandomSeed::Random(5, 2));
    EXPECT_THAT(drawn, ElementsAre(2, 3, 4, 5));
    // The upper bound lies below the lower one, so it is returned as it is. The difference of
    // these two would not fit an int.
    EXPECT_EQ(RandomSeed::Random(INT32_MIN, INT32_MAX), INT32_MIN);
}

TEST(BitSet, KnowsItsBounds) {
    BitFlag flags(40);
    flags.SetFlag(33);
    // Valid flags run from 0 to 39, so 40 and -1 change nothing. Flag 33 is bit 1 of the second
    // number, hence the 2.
    flags.SetFlag(40);
    flags.SetFlag(-1);
    EXPECT_THAT(flags.GetData(), ElementsAre(0, 2));
    EXPECT_EQ(flags.GetFlag(33), 1);
    EXPECT_EQ(flags.GetFlag(32), 0);
    EXPECT_EQ(flags.GetFlag(40), -1);
    // Fills both numbers completely, also past flag 39, which gives -1. Clearing bit 31 of the
    // first then leaves INT32_MAX.
    flags.ReSetAllFlag(true);
    flags.CleanFlag(31);
    EXPECT_THAT(flags.GetData(), ElementsAre(INT32_MAX, -1));
    EXPECT_EQ(BitFlag(10, -1).GetFlag(5), 1);
    // The lowest bit is shown first, so the 29 zeros come last.
    EXPECT_EQ(BitFlag::GetShow(5), "101" + std::string(29, '0'));
    EXPECT_EQ(BitFlag::IntSetFlag(7, 32, true), 7);
}

TEST(Lists, AreDrawnFromAndCompared) {
    // Asking for more than there is gives each index once.
    EXPECT_THAT(ListExtension::Random(3, 5), ElementsAre(0, 1, 2));
    EXPECT_THAT(ListExtension::Random(0, 1), ElementsAre());
    const std::vector<int> list{1, 2, 2, 3};
    // The last argument is a count, not an end: three elements from index 1 on, and below three of
    // the four from index 0.
    EXPECT_THAT(ListExtension::RandRange(list, 1, 3), ElementsAre(2, 2, 3));
    EXPECT_EQ(ListExtension::RandRange(list, 0, 3).size(), 3u);
    EXPECT_THROW(ListExtension::Range(std::vector<int>{}), std::out_of_range);
    // Duplicates of the first list are kept.
    EXPECT_THAT(ListExtension::And(list, {2, 9}), ElementsAre(2, 2));
    EXPECT_EQ(ListExtension::GetDataString(std::vector<int>{1, 2}), "<1,2,>");
}

TEST(Extensions, ReadWhatServersPack) {
    EXPECT_EQ(Extension::FromUlong(100002000050000), glm::vec2(-89.9998f, 5));
    // Alpha is left out, and 0.5 * 255 = 127.5 is cut to 127, which is 7F.
    EXPECT_EQ(StringExtension::ColorToString({1, 0.5f, 0, 0}), "FF7F00");
    EXPECT_FALSE(VectorExtension::Equal({0, 0, 0}, {0, 0.01f, 0}));
    EXPECT_FLOAT_EQ(VectorExtension::GetAngle({1, 0}, {0, 2}), 1.5707964f);
    const engine::DateTime time({2024, 2, 29, 12}, engine::DateKind::Utc);
    EXPECT_EQ(Extension::FromServerBinary(Extension::ToServerBinary(time)), time);
}

TEST(Cipher, IsTheWellKnownOne) {
    // Relies on no key being set yet. The key is static, so it is cleared again at the end of the
    // test.
    EXPECT_THROW(EncryptyAndDecryptyFromMD5::Encrypty("x"), std::runtime_error);
    EncryptyAndDecryptyFromMD5::key = "\x13\x34\x57\x79\x9B\xBC\xDF\xF1";
    EncryptyAndDecryptyFromMD5::iv = std::string(8, '\0');
    const std::string plain = "\x01\x23\x45\x67\x89\xAB\xCD\xEF";
    const std::string secret = EncryptyAndDecryptyFromMD5::Encrypty(plain);
    EXPECT_EQ(secret.substr(0, 8), "\x85\xE8\x13\x54\x0F\x0A\xB4\x05");
    EXPECT_EQ(EncryptyAndDecryptyFromMD5::Decrypty(secret), plain);
    EXPECT_THROW(EncryptyAndDecryptyFromMD5::Decrypty("short"), std::runtime_error);
    EncryptyAndDecryptyFromMD5::key.clear();
}

TEST(Texts, AreJoinedAndCompleted) {
    EXPECT_EQ(TTF::combineString({"a", nullptr, 5, std::string("b")}), "a5b");
    EXPECT_EQ(TTF::AutoUrlHead("x.org/?u=http://y"), "x.org/?u=http://y");
    EXPECT_EQ(TTF::AutoUrlHead("x.org"), "http://x.org");
    // Two decimals are kept as a whole number and the rest is cut towards zero: 123.9 becomes 123
    // and -1.9 becomes -1.
    EXPECT_EQ(GameUtils::MultiplyPrecision(1.239f), 123);
    EXPECT_EQ(GameUtils::MultiplyPrecision(-0.019f), -1);
}

TEST(Streams, AreCopiedWithinTheArray) {
    std::istringstream input("abcd");
    std::string array(4, ' ');
    TTF::MemStreamCopy(input, array);
    EXPECT_EQ(array, "abcd");
    // One byte more than the array holds must throw and not write past its end.
    std::istringstream longer("abcde");
    EXPECT_THROW(TTF::MemStreamCopy(longer, array), std::length_error);
}

TEST(Places, AreFoundLevelByLevel) {
    engine::Loop loop;
    const auto root = engine::NewNode("root");
    const auto deep = engine::NewNode("x", engine::NewNode("a1", engine::NewNode("a", root)));
    // Made after a1 but one level higher than deep. A search that went down a1 first would return
    // deep, so this tells the two orders apart.
    const auto near = engine::NewNode("x", root->FindPath("a"));
    EXPECT_EQ(TTF::FindChildTransform(*root, "x"), near);
    EXPECT_EQ(TTF::FindChildTransform(*root, "a1/x"), deep);
    EXPECT_FALSE(TTF::FindChildTransform(*root, ""));

    // The children leave the root at once, but a reference to them is checked for being dead only
    // after the next step.
    GameUtils::CleanGrid(root);
    EXPECT_EQ(root->ChildCount(), 0);
    loop.Step();
    EXPECT_FALSE(deep);
}

TEST(RenderQueues, ArePackedInTheirOrder) {
    engine::Loop loop;
    const auto root = engine::NewNode("root");
    std::vector<engine::Ref<engine::MeshRenderer>> renderers;
    for (const int queue : {3100, 3000, 3000}) {
        auto material = std::make_shared<engine::Material>();
        material->SetQueue(queue);
        renderers.push_back(engine::NewNode("part", root)->Add<engine::MeshRenderer>());
        renderers.back()->SetSharedMaterial(material);
    }
    const auto queues = [&] {
        std::vector<int> all;
        for (const auto& renderer : renderers) all.push_back(renderer->OwnMaterial()->Queue());
        return all;
    };
    // A negative queue changes nothing.
    GameObjectExtension::SetRenderQueue(root, -1);
    EXPECT_THAT(queues(), ElementsAre(3100, 3000, 3000));
    // The lowest queue becomes 4000 and the next higher one 4001: the gap of 100 closes, while
    // order and equal queues are kept.
    GameObjectExtension::SetRenderQueue(root, 4000);
    EXPECT_THAT(queues(), ElementsAre(4001, 4000, 4000));
}

TEST(Cameras, SeeTheirEdges) {
    engine::Loop loop;
    const auto camera = engine::NewNode("camera")->Add<engine::Camera>();
    camera->fieldOfView = 90;
    camera->SetAspect(1);
    EXPECT_TRUE(GameUtils::CheckLook(*camera, {0, 0, 5}));
    EXPECT_TRUE(GameUtils::CheckLook(*camera, {0, 0, -5}));
    // At 90 degrees the view reaches 5 to the side at a distance of 5, so 5.1 is just outside.
    EXPECT_FALSE(GameUtils::CheckLook(*camera, {5.1f, 0, 5}));
}

TEST(Device, IsJudgedByWhatIsKnown) {
    engine::Device device;
    device.shaderLevel = 20;
    device.processors = 2;
    device.graphicsMemory = 100;
    device.screenWidth = 1920;
    device.screenHeight = 1080;
    // Puts the made-up device in the global place and keeps the real one in the local variable
    // until the second swap. The checks between are EXPECT, which goes on after a failure, so the
    // swap back is reached.
    std::swap(device, engine::ThisDevice());
    EXPECT_EQ(TTF::CalcQualityLevel(), 1);
    engine::ThisDevice().fillRate = 4000;
    EXPECT_EQ(TTF::CalcQualityLevel(), 3);
    std::swap(device, engine::ThisDevice());
}

TEST(Layers, HaveTheNumbersOfTheEngine) {
    // The names must be registered before the engine can look them up.
    GAMELAYER::Register();
    EXPECT_EQ(engine::LayerNumber("PostProcessing"), GAMELAYER::PostLayer);
    EXPECT_EQ(engine::LayerMask({"Timeline", "PostProcessing"}), GAMELAYER::TimelineMask);
}

}  // namespace
