/*
 * Checks the life of nodes and components in a World: when hooks run, when things end, and how
 * copies, parents, siblings, searches, messages and scenes behave. NewNode names no world, yet its
 * nodes land in the active scene of the fixture's one. Recorders write each hook into the shared
 * list `calls`, and a test compares that list after changing nodes or running a Frame. No loop
 * drives the world here, so what Destroy has marked stays until a test calls Sweep, by itself or
 * through Frame.
 */
#include <gmock/gmock.h>

#include <random>

#include "engine/object/Roster.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Shared by all recorders and outlives a test, so SetUp empties it.
std::vector<std::string> calls;

// Writes down each of its hooks in the order they come. Its references also show what a copy does
// with pointers to nodes and components.
class Recorder : public Component {
public:
    std::string label;
    Ref<Node> friendNode;
    std::vector<Ref<Recorder>> others;

    void Hear(std::string text) { calls.push_back(label + " heard " + text); }

protected:
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFrame() override { Note("frame"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }

private:
    // Without a label the name of the node stands in, so tests with one recorder on each node need
    // not set it.
    void Note(const std::string& what) { calls.push_back((label.empty() ? GetNode().Name() : label) + " " + what); }
    // Members are found by name through this list: `SendMessage("Hear", ...)` depends on Hear
    // being in it.
    BOOST_DESCRIBE_CLASS(Recorder, (Component), (label, friendNode, others, Hear), (), ())
};

class Thrower : public Component {
protected:
    void OnFrame() override { throw std::runtime_error("always"); }
};

class Nodes : public testing::Test {
protected:
    void SetUp() override {
        calls.clear();
        Types::All().Add<Recorder>();
    }
    // New components start before the frame hook runs, so a component's "start" comes before its
    // first "frame". Sweeping comes last, so what a hook destroys with Destroy is still there for
    // the rest of that frame.
    void Frame() {
        world.StartNew();
        world.Run(Hook::Frame);
        Sweep();
    }
    // Ends what Destroy has marked, and then frees what is gone.
    void Sweep() {
        world.DestroyDying();
        world.FreeGone();
    }
    World world;
};

TEST_F(Nodes, HooksRunInTheirOrderAndInsideTheCall) {
    Ref<Node> parent = NewNode("parent");
    Ref<Node> child = NewNode("child", parent);
    parent->SetActive(false);
    parent->Add<Recorder>();
    child->Add<Recorder>();
    // Under an inactive parent even "create" waits, for the child as well as for the parent.
    EXPECT_THAT(calls, ElementsAre());

    parent->SetActive(true);
    // Create and enable come as a pair for each component, parent before child. Start differs:
    // below, both components start before either has a frame.
    EXPECT_THAT(calls, ElementsAre("parent create", "parent enable", "child create", "child enable"));
    calls.clear();
    Frame();
    EXPECT_THAT(calls, ElementsAre("parent start", "child start", "parent frame", "child frame"));
    calls.clear();
    parent->SetActive(false);
    Frame();
    // Switching off the parent also disables the child, and the Frame after it adds nothing.
    EXPECT_THAT(calls, ElementsAre("parent disable", "child disable"));
}

TEST_F(Nodes, DestroyWaitsForTheFrameAndDestroyNowDoesNot) {
    Ref<Node> parent = NewNode("parent");
    Ref<Node> child = NewNode("child", parent);
    Ref<Recorder> recorder = child->Add<Recorder>();
    calls.clear();

    Destroy(child);
    // Until the sweep the component still lives and its reference holds, but the child has already
    // left its parent's list and cannot be found there.
    EXPECT_TRUE(recorder);
    EXPECT_EQ(parent->ChildCount(), 0);
    EXPECT_FALSE(parent->FindChild("child"));
    Sweep();
    EXPECT_FALSE(recorder);
    // A reference to something gone equals null, yet using it throws instead of reading freed
    // memory.
    EXPECT_TRUE(recorder == nullptr);
    EXPECT_THROW(recorder->label.size(), MissingReference);
    EXPECT_THAT(calls, ElementsAre("child disable", "child destroy"));

    Ref<Node> second = NewNode("second", parent);
    // Takes the children along at once, with no sweep between.
    DestroyNow(parent);
    EXPECT_FALSE(second);
}

TEST_F(Nodes, AThrowingComponentDoesNotStopTheOthers) {
    std::vector<LogEntry> log;
    // The log is declared before the subscription, so it outlives the lambda that writes to it.
    LogSubscription subscription([&](const LogEntry& entry) { log.push_back(entry); });
    Ref<Node> node = NewNode("node");
    node->Add<Thrower>();
    node->Add<Recorder>();
    Frame();
    // The recorder was added after the thrower and still had its frame. The exception ends up as
    // one log entry with its own text.
    EXPECT_EQ(calls.back(), "node frame");
    ASSERT_EQ(log.size(), 1u);
    EXPECT_EQ(log[0].text, "always");
}

TEST_F(Nodes, CopiesPointIntoThemselves) {
    Ref<Node> original = NewNode("original");
    Ref<Node> part = NewNode("part", original);
    Ref<Node> outside = NewNode("outside");
    Ref<Recorder> first = original->Add<Recorder>();
    Ref<Recorder> second = part->Add<Recorder>();
    first->friendNode = part;
    // Points at a component of the child and at itself, so that references within a list are
    // tested too.
    first->others = {second, first};
    second->friendNode = outside;

    Ref<Node> copy = Instantiate(*original);
    EXPECT_EQ(copy->Name(), "original(Clone)");
    Ref<Recorder> copied = copy->Get<Recorder>();
    // References into the copied tree are turned to the matching part of the copy. The one to
    // `outside` has no match there and stays as it was.
    EXPECT_EQ(copied->friendNode, copy->Child(0));
    EXPECT_EQ(copied->others[0], copy->Child(0)->Get<Recorder>());
    EXPECT_EQ(copied->others[1], copied);
    EXPECT_EQ(copied->others[0]->friendNode, outside);
}

TEST_F(Nodes, ReparentingKeepsTheWorldOrTheLocalPose) {
    Ref<Node> parent = NewNode("parent");
    parent->SetLocalPosition({10, 0, 0});
    parent->SetLocalEuler({0, 90, 0});
    parent->SetLocalScale(glm::vec3(2));
    Ref<Node> child = NewNode("child");
    child->SetLocalPosition({10, 0, 4});

    child->SetParent(parent);
    EXPECT_NEAR(glm::length(child->Position() - glm::vec3(10, 0, 4)), 0, 1e-5);
    // Seen from a parent that looks along +x, +z lies to the left.
    EXPECT_NEAR(glm::length(child->LocalPosition() - glm::vec3(-2, 0, 0)), 0, 1e-5);
    // The world size of 1 is kept under a parent of scale 2, hence 0.5. The place is halved the
    // same way: 4 to the left become 2.
    EXPECT_NEAR(child->LocalScale().x, 0.5f, 1e-5);

    // Now the local numbers stay and the world place changes: (-2, 0, 0) is read without the
    // parent.
    child->SetParent(nullptr, Keep::LocalPose);
    EXPECT_NEAR(glm::length(child->Position() - glm::vec3(-2, 0, 0)), 0, 1e-5);
}

TEST_F(Nodes, SearchesByPathAndName) {
    Ref<Node> a = NewNode("a");
    Ref<Node> b = NewNode("b", a);
    Ref<Node> deep = NewNode("x", NewNode("deep", b));
    Ref<Node> hidden = NewNode("x", a);
    hidden->SetActive(false);

    // The direct child wins over the "x" further down, although the branch of `b` comes first
    // among the siblings. Passing over inactive nodes leaves the deep one.
    EXPECT_EQ(a->FindChild("x"), hidden);
    EXPECT_EQ(a->FindChild("x", Search::OnlyActive), deep);
    EXPECT_EQ(a->FindChild("b/deep/x"), deep);
    EXPECT_EQ(world.Find("a/b"), b);
    // A path may begin at a node in the middle of the tree, but a leading slash ties it to the
    // roots, where there is no "b". The world's search also passes over inactive nodes, so "a/x"
    // finds nothing.
    EXPECT_EQ(world.Find("deep/x"), deep);
    EXPECT_FALSE(world.Find("/b"));
    EXPECT_FALSE(world.Find("a/x"));
}

TEST_F(Nodes, SiblingsChangeTheirOrder) {
    Ref<Node> parent = NewNode("parent");
    Ref<Node> a = NewNode("a", parent), gone = NewNode("gone", parent), b = NewNode("b", parent),
              c = NewNode("c", parent);
    DestroyNow(gone);
    // The destroyed sibling leaves no gap: a, b and c count 0, 1 and 2.
    EXPECT_EQ(c->SiblingIndex(), 2);
    c->SetFirstSibling();
    a->SetLastSibling();
    EXPECT_THAT(parent->Children(), ElementsAre(c, b, a));
    b->SetSiblingIndex(2);
    EXPECT_EQ(b->SiblingIndex(), 2);
}

// Does random changes to the children and the same changes to a plain vector, and compares the
// two. The seed is fixed, so a failing step comes again on the next run.
TEST_F(Nodes, SiblingsKeepTheirOrderThroughAnyChange) {
    const Ref<Node> parent = NewNode("parent"), other = NewNode("other");
    std::vector<Ref<Node>> expected;
    std::mt19937 random(7);
    const auto below = [&](std::size_t most) { return random() % (most + 1); };
    for (int step = 0; step < 5000; ++step) {
        const std::size_t place = expected.empty() ? 0 : below(expected.size() - 1);
        // With fewer than three children a new one is made, so the other actions have something to
        // work on.
        const unsigned action = expected.size() < 3 ? 0 : random() % 6;
        const auto chosen = expected.begin() + static_cast<std::ptrdiff_t>(place);
        // Taken before the erase below, which makes `chosen` invalid.
        const Ref<Node> node = expected.empty() ? nullptr : *chosen;
        if (action > 1) expected.erase(chosen);
        if (action <= 1) expected.push_back(NewNode("child", parent));
        if (action == 2 || action == 3) {
            // The node is already out of `expected`, so the index may equal its size, which means
            // the last place.
            const std::size_t index = below(expected.size());
            node->SetSiblingIndex(static_cast<int>(index));
            expected.insert(expected.begin() + static_cast<std::ptrdiff_t>(index), node);
        }
        // Both ways must take the child out of the list at once, though Destroy leaves the node
        // alive until a sweep.
        if (action == 4) step % 2 ? Destroy(node) : DestroyNow(node);
        if (action == 5) node->SetParent(step % 2 ? other : nullptr);
        if (step % 10 == 0) Sweep();
        ASSERT_EQ(parent->ChildCount(), std::ssize(expected)) << step;
        if (random() % 4) continue;  // several may go before anyone looks
        ASSERT_EQ(parent->Children(), expected) << step;
        if (!expected.empty()) {
            const std::size_t any = below(expected.size() - 1);
            ASSERT_EQ(parent->Child(static_cast<int>(any)), expected[any]);
            ASSERT_EQ(expected[any]->SiblingIndex(), any);
        }
    }
}

TEST_F(Nodes, NothingIsMadeForAParentThatIsGone) {
    const Ref<Node> source = NewNode("source"), parent = NewNode("parent");
    DestroyNow(parent);
    const std::size_t before = world.ActiveScene().Roots().size();
    // A parent that is gone is not the same as no parent: the call throws instead of making a
    // root. The count of roots shows that no half-made node is left behind.
    EXPECT_THROW(NewNode("effect", parent), MissingReference);
    EXPECT_THROW(Instantiate(*source, parent), MissingReference);
    EXPECT_THROW(source->SetParent(parent), MissingReference);
    EXPECT_EQ(world.ActiveScene().Roots().size(), before);
}

// Joins a shared roster while enabled. The roster is a friend because the place it keeps in each
// component is private.
class Listed : public Component {
public:
    static inline Roster<Listed> all;

protected:
    void OnEnable() override { all.Join(*this); }
    void OnDisable() override { all.Leave(*this); }

private:
    friend class Roster<Listed>;
    int mRosterPlace = -1;
};

TEST_F(Nodes, ARosterIsWalkedWhileItsComponentsComeAndGo) {
    std::vector<Ref<Node>> nodes;
    const auto add = [&] {
        nodes.push_back(NewNode(std::to_string(nodes.size())));
        nodes.back()->Add<Listed>();
    };
    const auto names = [] {
        std::string names;
        Listed::all.ForEach([&](Listed& listed) { names += listed.GetNode().Name(); });
        return names;
    };
    for (int i = 0; i < 4; ++i) add();
    std::string seen;
    Listed::all.ForEach([&](Listed& listed) {
        seen += listed.GetNode().Name();
        // True just once, as `seen` grows with each visit. While the walk stands at 0, node 1
        // goes, node 0 leaves and joins again at the end, node 4 is added, and a second walk runs
        // inside the first.
        if (seen == "0") {
            DestroyNow(nodes[1]);
            nodes[0]->SetActive(false);
            nodes[0]->SetActive(true);
            add();
            names();
        }
    });
    // Node 1 is skipped, and neither the rejoined 0 nor the new 4 is visited by a walk that had
    // already begun.
    EXPECT_EQ(seen, "023");
    // An exception must end the walk properly, or the changes and the walk after it would go
    // wrong. The order is then 2, 3, 0, 4, and without 2 it reads "304".
    EXPECT_THROW(Listed::all.ForEach([](Listed&) { throw std::runtime_error("any"); }), std::runtime_error);
    nodes[2]->SetActive(false);
    EXPECT_EQ(names(), "304");
}

TEST_F(Nodes, MessagesReachComponentsByName) {
    Ref<Node> node = NewNode("node");
    node->Add<Recorder>()->label = "one";
    calls.clear();
    // The result tells whether a component took the message. The text "words" becomes the string
    // that Hear takes.
    EXPECT_TRUE(node->SendMessage("Hear", "words"));
    EXPECT_FALSE(node->SendMessage("Unknown"));
    EXPECT_THAT(calls, ElementsAre("one heard words"));
}

TEST_F(Nodes, ScenesEndWithTheirNodesButNotWithThoseThatSurvive) {
    SceneHandle scene = world.AddScene("level");
    world.FinishScene(scene);
    world.SetActiveScene(scene);
    Ref<Node> staying = NewNode("staying");
    // Makes the first scene active again, so that "level" is no longer the active one when it is
    // removed. `leaving` is therefore put into its scene by hand.
    world.SetActiveScene(world.Scenes().front());
    Ref<Node> leaving = world.Create("leaving", scene);
    world.KeepThroughLoads(*staying);
    // Keeping a node moves it out of the roots of its scene, which is why it outlives the removal.
    EXPECT_THAT(scene.Roots(), ElementsAre(leaving));
    world.RemoveScene(scene);
    EXPECT_FALSE(scene.IsValid());
    EXPECT_TRUE(staying);
    EXPECT_FALSE(leaving);
    EXPECT_EQ(world.Find("staying"), staying);
}

}  // namespace
