/*
 * Checks the pool that lends out nodes made from a prefab and takes them back, on top of the real
 * loader and a packed prefab. Nodes are taken, released and taken again, while the loader's
 * reference count shows whether the pool gives back exactly the loads it made. Idle pools shrink
 * with game time, so the clock is sped up instead of stepping through minutes of frames.
 */
#include "client/resources/ComplexObjectPool.h"
#include "client/resources/vessa/Asset.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/object/Layers.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using engine::Node;
using engine::Ref;

namespace {

class Pool : public ContentTree {
protected:
    void SetUp() override {
        engine::SetLayerNames({"Default", "", "", "", "", "UI"});
        // Layer 5 is the one named "UI" above, which is why released boards are expected under
        // UIHolder.
        Write("UI2/Board.prefab", R"({"name": "Board", "layer": 5})");
        Open();
        engine::NewNode("Game")->Add<PlainGame>();
    }
    // The pool is reached through static functions, so it is emptied here, while the loader and
    // the loop of this fixture still exist.
    void TearDown() override { ComplexObjectPool::ChangeSceneClearPool(); }
    Ref<Node> Take() { return ComplexObjectPool::NewObjectSync(board); }
    int Loads() const {
        const auto found = manager->AssetDic.find("Assets/Res/UI2/Board.prefab");
        return found == manager->AssetDic.end() ? 0 : found->second->refCount;
    }
    /// Of game time, in few frames.
    void Pass(float seconds) {
        for (; seconds > 0; seconds -= 10) {
            // A frame lasts 0.1 s, so a scale of 100 makes it 10 s of game time. Pass(59) thus
            // takes five frames at scale 100 and one at 90.
            loop.GetClock().scale = std::min(seconds, 10.0f) / 0.1f;
            Step();
        }
        loop.GetClock().scale = 1;
    }
    const std::string board = "UI2/Board.prefab";
};

TEST_F(Pool, TheLastReleasedComesFirst) {
    const Ref<Node> first = Take(), second = Take();
    EXPECT_TRUE(first->Active());
    first->SetLocalScale({2, 2, 2});
    ComplexObjectPool::Release(second);
    ComplexObjectPool::Release(first);
    EXPECT_FALSE(first->Active());
    EXPECT_EQ(first->Root(), ComplexObjectPool::UIHolder());

    EXPECT_EQ(Take(), first);
    // A reused node comes back inactive from NewObjectSync, unlike the fresh one above, but with
    // its scale reset. NewObject with a callback activates it, and calls back at once when a node
    // is idle.
    EXPECT_FALSE(first->Active());
    EXPECT_EQ(first->LocalScale(), glm::vec3(1));
    Ref<Node> heard;
    ComplexObjectPool::NewObject(board, [&](Ref<Node> go) { heard = go; });
    EXPECT_EQ(heard, second);
    EXPECT_TRUE(second->Active());
}

TEST_F(Pool, ANodeWithClipsIsNotDeactivated) {
    const Ref<Node> go = Take();
    const auto clips = go->Add<engine::ClipPlayer>();
    const auto other = go->Add<PlainGame>();
    const auto wave = std::make_shared<engine::AnimationClip>();
    wave->name = "Wave";
    clips->Add(wave);
    clips->Play("Wave");
    // True means that the node stays active: its clips are stopped and its other components
    // disabled instead. Without a ClipPlayer the node itself is deactivated and the result is
    // false.
    EXPECT_TRUE(ComplexObjectPool::SetTransformActive(go, false));
    EXPECT_TRUE(go->Active() && clips->Enabled());
    EXPECT_FALSE(clips->IsPlaying() || other->Enabled());
    engine::DestroyNow(clips);
    EXPECT_FALSE(ComplexObjectPool::SetTransformActive(go, false));
    EXPECT_FALSE(go->Active());
}

TEST_F(Pool, WhatIsReleasedTwiceIsNeverHandedOutAgain) {
    const Ref<Node> go = Take();
    ComplexObjectPool::Release(go);
    ComplexObjectPool::Release(go);
    const Ref<Node> next = Take();
    EXPECT_NE(next, go);
    Step();
    // The second release destroys the node, which is gone a frame later, and the pool hands out a
    // different one.
    EXPECT_FALSE(go);
    EXPECT_TRUE(next);
}

TEST_F(Pool, IdlePoolsShrinkAndGiveBackExactlyTheirLoads) {
    manager->LoadSync(board);
    std::vector<Ref<Node>> boards;
    for (int i = 0; i < 10; ++i) boards.push_back(Take());
    EXPECT_EQ(Loads(), 2) << "one holds the template for all";
    const auto alive = [&] {
        return std::count_if(boards.begin(), boards.end(), [](Ref<Node> go) { return bool(go); });
    };
    for (const Ref<Node> go : boards) ComplexObjectPool::Release(go);
    Pass(59);
    Pass(1.5f);
    // 60.5 s have passed and nothing is gone yet. After that each 15 s halve what is left,
    // rounding down: 10, 5, 2, 1, 0.
    EXPECT_EQ(alive(), 10);
    for (const int left : {5, 2, 1, 0}) {
        Pass(15);
        EXPECT_EQ(alive(), left);
    }
    // With the last node the pool gives back its single load, and the one made directly by this
    // test remains.
    EXPECT_EQ(Loads(), 1);
}

TEST_F(Pool, ALoadThatOutlivesThePoolIsGivenBack) {
    bool isCalled = false;
    ComplexObjectPool::NewObject(board, [&](Ref<Node>) { isCalled = true; });
    ComplexObjectPool::Destroy();
    Step(5);
    EXPECT_FALSE(isCalled);
    EXPECT_EQ(Loads(), 0);
}

TEST_F(Pool, FailuresGiveNothing) {
    int calls = 0;
    // Counts just the calls that bring no node. Both failures arrive inside NewObject, without a
    // frame.
    const auto count = [&](Ref<Node> go) { calls += !go; };
    ComplexObjectPool::NewObject("", count);
    ComplexObjectPool::NewObject("UI2/None.prefab", count);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(ComplexObjectPool::NewObjectSync("UI2/None.prefab"));
    EXPECT_TRUE(Logged("pool NewObject is null"));
    ComplexObjectPool::NewObject(board, [](Ref<Node>) { throw std::runtime_error("broken"); });
    Step(4);
    EXPECT_TRUE(Logged("Create object from pool failed.broken"));
}

}  // namespace
