/*
 * Shakes the object kernel with random operations, called from outside and from within its own
 * callbacks, and checks that its promises still hold. Act picks an entry of the table acts; many
 * entries set off callbacks of Actor, which call Act again up to a fixed depth. Each Actor notes
 * the calls it hears, and CheckNode compares these notes with the tree after each frame. All of
 * this shares one Turmoil, reached through a global pointer that must be set before the first Act.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <random>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/asset/Scenes.h"
#include "engine/base/Files.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

/// Calls that a component has heard so far.
struct Heard {
    bool created = false, running = false, started = false, destroyed = false;
};

/// Runs random operations on the kernel in any order, also from inside its callbacks.
struct Turmoil {
    explicit Turmoil(unsigned seed) : random(seed) {}
    // The count must not be zero, as the remainder would divide by it; callers look for empty
    // lists first.
    int Below(std::size_t count) { return static_cast<int>(random() % count); }
    template <class T>
    Ref<T> Any(const std::vector<Ref<T>>& all) {
        return all.empty() ? nullptr : all[static_cast<std::size_t>(Below(all.size()))];
    }

    // The standard fixes the numbers of this generator, so a seed that fails can be run again with
    // the same choices.
    std::mt19937 random;
    /// Living and gone ones.
    std::vector<Ref<Node>> nodes;
    // The word class declares Actor in the namespace, as its definition follows further down.
    std::vector<Ref<class Actor>> actors;
    std::vector<RoutineHandle> routines;
    std::shared_ptr<Template> source;
    // Notes stay after their component has gone, so a call that comes too late or a missing
    // OnDestroy can be seen.
    std::map<std::uint32_t, Heard> heard;
    int depth = 0;
};
// The entries of acts and the hooks take no argument for it, so they find the current run here.
Turmoil* turmoil = nullptr;

void Act();

class Actor : public Component {
public:
    Ref<Node> node;
    Ref<Actor> other;
    // With 37 letters the text usually lies on the heap, so touching a destroyed actor is likely
    // to show.
    std::string text = "long enough to need memory of its own";

    void Pulse() {
        EXPECT_EQ(text.size(), 37u);
        Act();
    }
    Routine Walk(int kind) {
        // Its end still finds the object.
        const std::unique_ptr<Actor, void (*)(Actor*)> last(this,
                                                            [](Actor* actor) { EXPECT_EQ(actor->text.size(), 37u); });
        for (int i = 0; i < 5; ++i) {
            Pulse();
            // Five steps run through five of the seven waits: kind 5 gives 5, 6, 0, 1, 2, which is
            // Rest, NextFrame, EndOfFrame, FixedStep and Seconds.
            switch ((kind + i) % 7) {
                case 0:
                    co_await EndOfFrame();
                    break;
                case 1:
                    co_await FixedStep();
                    break;
                case 2:
                    co_await Seconds(0.03);
                    break;
                case 3: {
                    // The condition acts each time it is asked, so the world changes while the
                    // kernel looks at its waiting routines. One answer in three is yes.
                    auto acts = [] { return Act(), turmoil->Below(3) == 0; };
                    co_await Until(acts);
                    break;
                }
                case 4:
                    // Waits for a walk on another actor, which may be destroyed meanwhile. Without
                    // another actor the step passes at once.
                    if (const Ref<Actor> there = other) co_await there->Walk(kind + 1);
                    break;
                case 5:
                    co_await Rest();
                    break;
                default:
                    co_await NextFrame();
            }
        }
    }
    static Routine Rest() {
        co_await NextFrame();
        Act();
        co_await NextFrame();
    }

protected:
    void OnCreate() override {
        // Remembered before Act, so the actor may be picked, and even destroyed, inside its own
        // OnCreate.
        turmoil->actors.push_back(this);
        Hear(!MyHeard().created && !MyHeard().destroyed);
        // In each hook the note is written before Act, because Act may bring the next call to this
        // same actor, and that call checks the note.
        MyHeard().created = true;
        Act();
    }
    void OnEnable() override {
        Hear(MyHeard().created && !MyHeard().running && !MyHeard().destroyed);
        MyHeard().running = true;
        Act();
    }
    void OnStart() override {
        Hear(MyHeard().running && !MyHeard().started);
        MyHeard().started = true;
        Act();
    }
    void OnFixed() override { Run(); }
    void OnFrame() override { Run(); }
    void OnLate() override { Run(); }
    void OnDisable() override {
        Hear(MyHeard().running);
        MyHeard().running = false;
        Act();
    }
    void OnDestroy() override {
        // A running component must hear OnDisable before OnDestroy.
        Hear(MyHeard().created && !MyHeard().running && !MyHeard().destroyed);
        MyHeard().destroyed = true;
        Act();
    }

private:
    // Makes an empty entry for an id that has none.
    Heard& MyHeard() const { return turmoil->heard[Id()]; }
    void Hear(bool isRight) const { EXPECT_TRUE(isRight) << Description(); }
    void Run() {
        Hear(MyHeard().running && MyHeard().started);
        if (turmoil->Below(4) == 0) Act();
    }
    // Pulse stands in the list because SendMessage and the delayed calls look for it by name.
    BOOST_DESCRIBE_CLASS(Actor, (Component), (node, other, text, Pulse), (), ())
};

Ref<Node> AnyNode() {
    return turmoil->Any(turmoil->nodes);
}
Ref<Actor> AnyActor() {
    return turmoil->Any(turmoil->actors);
}
bool OneIn(std::size_t count) {
    return turmoil->Below(count) == 0;
}
void Remember(Ref<Node> node) {
    if (node) turmoil->nodes.push_back(node);
}

void LoadScene() {
    const auto loading = LoadSceneLater("Small", OneIn(3) ? SceneMode::Single : SceneMode::Additive);
    // Holds a reference and not the shared pointer, as a callback that owns its own loading would
    // keep it alive.
    loading->WhenDone([&loading = *loading] {
        for (const Ref<Node> root : loading.Result().Roots()) Remember(root);
        Act();
    });
    // Half of the loads are finished at once, possibly in the middle of some other callback.
    if (OneIn(2)) loading->Finish();
}
void UnloadScene() {
    const auto unloading = UnloadSceneLater(OneIn(2) ? "Small" : "");
    if (unloading && OneIn(2)) unloading->Finish();
}
void StartRoutine() {
    // Two separate picks: the actor that owns the routine need not be the one it walks on.
    turmoil->routines.push_back(Start(AnyActor(), AnyActor()->Walk(turmoil->Below(7))));
}
void StopRoutine() {
    // Handles are never taken out, so a routine that has ended long ago may be stopped again.
    if (!turmoil->routines.empty())
        turmoil->routines[static_cast<std::size_t>(turmoil->Below(turmoil->routines.size()))].Stop();
}

// The order matters: when there are enough actors, Act leaves out the last makingActs entries.
// Here these are 7 of 25, so Below(18) picks among the rest.
void (*const acts[])() = {
    [] { Destroy(AnyNode()); },
    [] { DestroyNow(AnyNode()); },
    [] { Destroy(AnyActor()); },
    [] { DestroyNow(AnyActor()); },
    [] { AnyNode()->SetActive(false); },
    [] { AnyNode()->SetActive(true); },
    [] { AnyActor()->SetEnabled(OneIn(2)); },
    [] { AnyNode()->SetParent(AnyNode(), OneIn(2) ? Keep::WorldPose : Keep::LocalPose); },
    [] { AnyNode()->SetParent(nullptr); },
    [] { AnyNode()->SetSiblingIndex(turmoil->Below(4)); },
    [] { OneIn(4) ? AnyNode()->DetachChildren() : StopRoutine(); },
    [] { OneIn(8) ? World::Current().KeepThroughLoads(*AnyNode()) : CancelCalls(AnyActor()); },
    [] { OneIn(8) ? UnloadScene() : StopRoutines(AnyActor()); },
    [] { OneIn(50) ? Loop::Current().Quit() : throw std::runtime_error("a hook may throw"); },
    [] { AnyNode()->SendMessage("Pulse"); },
    [] { CallLater(AnyActor(), "Pulse", turmoil->Below(3) * 0.02); },
    [] { CallRepeatedly(AnyActor(), "Pulse", 0, 0.05); },
    StartRoutine,
    // Operations that make more nodes stand behind the rest.
    [] { Remember(NewNode("made", AnyNode())); },
    [] { Remember(NewNode("made")); },
    [] { AnyNode()->Add<Actor>()->other = AnyActor(); },
    [] { AnyNode()->Add<Actor>()->node = AnyNode(); },
    [] { Remember(Instantiate(turmoil->source->Root(), AnyNode())); },
    [] { Remember(Instantiate(*AnyNode(), AnyNode())); },
    [] { OneIn(4) ? LoadScene() : Remember(AnyNode()->Add<Actor>()->GetNode()); },
};
// Must match the number of entries behind the comment in acts.
constexpr std::size_t makingActs = 7;

void Act() {
    // Lets six calls run inside each other; without a limit they could go on until the stack is
    // full.
    if (turmoil->depth > 5) return;
    ++turmoil->depth;
    // Counts down on every way out, also when the act throws.
    const std::unique_ptr<int, void (*)(int*)> leave(&turmoil->depth, [](int* depth) { --*depth; });
    // Actors that are switched off count too, as they also take up room.
    const bool isFull = World::Current().FindAll<Actor>(Search::All).size() > 150;
    acts[turmoil->Below(std::size(acts) - (isFull ? makingActs : 0))]();
}

// A component must run exactly when it is enabled and all nodes above it are active, and its last
// call must say the same.
void CheckNode(const Node& node, bool parentActive) {
    EXPECT_EQ(node.ActiveInHierarchy(), parentActive && node.Active()) << node.Path();
    for (const Ref<Actor> actor : node.GetAll<Actor>()) {
        EXPECT_EQ(actor->IsRunning(), actor->Enabled() && node.ActiveInHierarchy()) << actor->Description();
        EXPECT_EQ(turmoil->heard[actor->Id()].running, actor->IsRunning()) << actor->Description();
    }
    for (const Ref<Node> child : node.Children()) {
        EXPECT_EQ(child->Parent(), node);
        CheckNode(*child, node.ActiveInHierarchy());
    }
}

TEST(Kernel, HoldsWhateverIsAskedOfItFromInside) {
    const auto folder = std::filesystem::temp_directory_path() / ("client-turmoil-" + std::to_string(getpid()));
    // Four actors, one of them disabled and one on an inactive node, with references up and down
    // the tree. The scene holds this part twice.
    const std::string part = R"({"name": "part", "components": [{"Actor": {"other": "part/low"}}], "children": [
        {"name": "low", "components": [{"Actor": {"node": "part"}}, {"Actor": {"enabled": false}}]},
        {"name": "off", "active": false, "components": [{"Actor": {}}]}]})";
    ASSERT_TRUE(WriteFile(folder / "Assets/Res/Small.scene", R"({"roots": [)" + part + "," + part + "]}"));
    Types::All().Add<Actor>();
    RegisterBasicAssets(AssetKinds::All());
    Content::Current().SetLooseFolder(folder);
    SetLogToConsole(false);

    for (unsigned seed = 1; seed <= 3; ++seed) {
        SCOPED_TRACE(seed);
        // Lives longer than the loop in the inner block, because destroying the world still calls
        // hooks that write their notes here.
        Turmoil run(seed);
        turmoil = &run;
        run.source = ReadTemplate(part, "part", {});
        {
            Loop loop;
            for (int i = 0; i < 10; ++i) Remember(NewNode("first")), run.nodes.back()->Add<Actor>();
            for (int frame = 0; frame < 100; ++frame) {
                // The tree is checked right after the step, before the acts from outside disturb
                // it again.
                loop.Step(0.03f);
                for (const SceneHandle scene : loop.GetWorld().Scenes())
                    for (const Ref<Node> root : scene.Roots()) CheckNode(*root, true);
                // Here no loop stands between an act and the test, so what it throws has to be
                // caught on the spot.
                for (int i = 0; i < 3; ++i) try {
                        Act();
                    } catch (const std::exception&) {
                    }
            }
        }
        // Guards against a run in which almost nothing happened and the other checks would mean
        // little.
        EXPECT_GT(run.heard.size(), 100u);
        // The world has gone, so whatever was created must have been destroyed. An entry without
        // created can come from CheckNode, which looks up each actor it meets.
        for (const auto& [id, heard] : run.heard) EXPECT_TRUE(heard.destroyed || !heard.created) << id;
    }
    turmoil = nullptr;
    SetLogToConsole(true);
    Content::Current().SetLooseFolder({});
    std::filesystem::remove_all(folder);
}

}  // namespace
