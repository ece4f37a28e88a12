/*
 * Tests an Animator that plays clips as a JSON controller tells it. The fixture builds a model
 * whose clips move one bone along x by known amounts, and a hero with bones of the same names.
 * Begin wraps the text of a layer into a controller and sets it; each loop step then moves states,
 * fades and events on. Behaviours and events write into the shared list told, so tests can check
 * both where the bones are and who was called in which order.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "engine/animate/Animator.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::vector<std::string> told;
/// Called in addition by a behaviour or an event.
std::function<void(Animator&)> act;

// Notes the word first and then runs act once. The exchange empties act before the call, so
// whatever the call sets off cannot run it a second time.
void Tell(Animator& animator, const std::string& what) {
    told.push_back(what);
    if (act) std::exchange(act, nullptr)(animator);
}

// Writes a plus on entering a state and a minus on leaving it. The described field word is filled
// from the controller, as in {"Telling": {"word": "i"}}.
class Telling : public StateBehaviour {
public:
    std::string word;

    void OnStateEnter(Animator& animator, const AnimatorState& state, int) override {
        Tell(animator, word + "+" + state.name);
    }
    void OnStateExit(Animator& animator, const AnimatorState& state, int layer) override {
        // By then the next state is the current one.
        Tell(animator, word + "-" + state.name + ">" + animator.CurrentState(layer).name);
    }
    BOOST_DESCRIBE_CLASS(Telling, (StateBehaviour), (word), (), ())
};

// Receives the events of clips by the name of the operation. OnPair takes two values and is here
// to be refused as the target of an event.
class Ears : public Component {
public:
    void OnStep(std::string foot) { Tell(*GetNode().Get<Animator>(), foot); }
    // The exact comparison shows that 0.1 from the JSON arrives as the same float; another value
    // would be told as a question mark.
    void OnBeat(float strength) { Tell(*GetNode().Get<Animator>(), strength == 0.1f ? "beat" : "?"); }
    void OnPair(int, int) {}
    BOOST_DESCRIBE_CLASS(Ears, (Component), (OnStep, OnBeat, OnPair), (), ())
};

// Asks for the same look in each call and notes the layer that called, so a test sees which layers
// do so and how often.
class Watcher : public LookAtComponent {
public:
    void OnAnimatorIK(int layer) override {
        told.push_back(std::to_string(layer));
        const auto animator = GetNode().Get<Animator>();
        animator->SetLookAtPosition({100, 0, 100});
        animator->SetLookAtWeight(0.5f);
    }
    BOOST_DESCRIBE_CLASS(Watcher, (LookAtComponent), (), (), ())
};

/// A bone goes from one place to another on a straight line.
std::shared_ptr<AnimationClip> Clip(const std::string& name, float length, const std::string& bone, float from,
                                    float to) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = name;
    clip->length = length;
    clip->tracks.push_back(
        {.node = bone, .times = {0, length}, .values = {glm::vec4(from, 0, 0, 0), glm::vec4(to, 0, 0, 0)}});
    return clip;
}

class Animators : public testing::Test {
protected:
    Animators() {
        Types& types = Types::All();
        types.Add<StateBehaviour>();
        types.Add<Telling>();
        types.Add<ClipPlayer>();
        types.Add<Ears>();
        // Both are globals and outlive a test, so each test must begin with them empty.
        told.clear();
        act = nullptr;
        auto root = std::make_unique<Node>("Model");
        root->Add<ClipPlayer>()->clips = {Clip("Rest", 1, "Hip", 0, 0), Clip("Run", 1, "Hip", 10, 10),
                                          Clip("Slash", 0.5f, "Hip", 20, 30), Clip("Nod", 0.1f, "Hip/Head", 4, 4)};
        model = std::make_shared<Template>(std::move(root));

        const auto node = NewNode("Hero");
        // Body stands between the hero and Hip, so a track for Hip has to find its bone below a
        // node that the clip does not name.
        hip = NewNode("Hip", NewNode("Body", node));
        head = NewNode("Head", hip);
        head->SetLocalPosition({1, 0, 0});
        node->Add<Ears>();
        animator = node->Add<Animator>();
    }

    std::shared_ptr<AnimatorController> Read(const std::string& json) {
        // Only Hero.glb is a model here. Texts come from others, where a name that was not put in
        // gives an empty text.
        const auto find = [this](const std::string& name, std::type_index kind) -> std::shared_ptr<Asset> {
            if (kind == typeid(TextAsset)) return std::make_shared<TextAsset>(others[name]);
            return name == "Hero.glb" ? model : nullptr;
        };
        return AnimatorController::Read(Json::parse(json), "Hero.controller", find);
    }
    /// One layer with these parts.
    void Begin(const std::string& layer) {
        // The layer text is pasted inside an open brace, so a test may close the layer itself and
        // open a second one. Event times are in seconds of the clip: the beat at 0.5 lies at the
        // very end of Slash.
        animator->SetController(Read(R"({"model": "Hero.glb", "parameters": {"hit": "trigger", "speed": 0.0, "id": 7},
            "events": {"Run": [[0, "OnStep", "left"], [0.5, "OnStep", "right"]], "Slash": [[0.5, "OnBeat", 0.1]],
                       "Nod": [[0.05, "OnStep", "nod"]]},
            "layers": [{"name": "Base", )" +
                                     layer + "}]}"));
    }
    std::string State() { return animator->CurrentState(0).name; }

    Loop loop;
    std::shared_ptr<Template> model;
    std::map<std::string, std::string> others;
    Ref<Animator> animator;
    Ref<Node> hip, head;
};

// Hurt can be reached from each state by the trigger, with a fade of 0.4 seconds, and goes back to
// Idle without a condition once its clip has ended.
constexpr const char* Fight = R"("start": "Idle", "any": [{"to": "Hurt", "when": ["hit"], "fade": 0.4}], "states": {
    "Idle": {"clip": "Rest", "behaviours": [{"Telling": {"word": "i"}}], "next": [{"to": "Run", "when": ["id == 8"]}]},
    "Run": {"clip": "Run", "behaviours": [{"Telling": {"word": "r"}}]},
    "Hurt": {"clip": "Slash", "loop": false, "behaviours": [{"Telling": {"word": "h"}}], "next": [{"to": "Idle"}]}})";

TEST(Clips, TurnEvenlyBetweenTheirKeys) {
    for (const float degrees : {1.0f, 7.0f, 8.0f, 170.0f})
        for (const float sign : {1.0f, -1.0f}) {  // both are the same rotation
            // Time 1.5 is a quarter of the way from 1 to 3, so 170 degrees must give 42.5. With
            // the sign turned, plain mixing would go the long way round, and small angles bring
            // the two keys close together.
            const glm::quat end = FromAxis(degrees, {1, 0, 0});
            const ClipData::Track track{.part = ClipData::Part::Rotation,
                                        .times = {1, 3},
                                        .values = {{0, 0, 0, 1}, glm::vec4(end.x, end.y, end.z, end.w) * sign}};
            const glm::quat expected = FromAxis(degrees / 4, {1, 0, 0});
            const glm::vec4 seen = track.At(1.5f);
            EXPECT_NEAR(seen.x, expected.x, 1e-5) << degrees << sign;
            EXPECT_NEAR(seen.w, expected.w, 1e-5) << degrees << sign;
        }
}

TEST_F(Animators, FadeFromStateToState) {
    Begin(Fight);
    loop.Step(0.1f);
    animator->SetTrigger("hit");
    loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre("i+Idle", "i-Idle>Hurt", "h+Hurt"));
    // A quarter of the way to 20 and a fifth of 10.
    EXPECT_NEAR(hip->LocalPosition().x, 5.5f, 1e-4);
    // Nothing else begins before the end of the fade; the trigger waits.
    animator->SetTrigger("hit");
    animator->SetInteger("id", 8);
    loop.Step(0.3f);
    // The fade is over after 0.1 + 0.3 seconds, and Slash at 0.4 of its 0.5 seconds stands at 20 +
    // 10 * 0.8.
    EXPECT_NEAR(hip->LocalPosition().x, 28, 1e-4);
    told.clear();
    // Slash passes its end at 0.5 and sends the beat; the way back to Idle is taken only in the
    // step after.
    loop.Step(0.2f);
    EXPECT_THAT(told, ElementsAre("beat"));
    loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre("beat", "h-Hurt>Idle", "i+Idle"));
    loop.Step(0.1f);
    // Idle could now go to Run, as id is 8, or to Hurt by the waiting trigger. The way from any
    // state wins.
    EXPECT_EQ(State(), "Hurt");
}

TEST_F(Animators, PlayAndCrossFadeInterruptEverything) {
    Begin(Fight);
    loop.Step(0.1f);
    animator->SetTrigger("hit");
    loop.Step(0.1f);
    // Play takes effect in the next step, so the state is still Hurt below. The unknown state and
    // the missing layer after it must not disturb this request.
    animator->Play("Run", 0, 0.25f);
    animator->Play("Nowhere");
    animator->Play("Run", 5);
    EXPECT_EQ(State(), "Hurt");
    told.clear();
    loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre("h-Hurt>Run", "r+Run"));
    // Play cuts the running fade off, so nothing of Hurt is left. Run began at 0.25 and is 0.1
    // seconds further, and no event lies between.
    EXPECT_EQ(hip->LocalPosition().x, 10);
    EXPECT_NEAR(animator->CurrentState(0).normalizedTime, 0.35f, 1e-5);

    animator->CrossFade("Idle", 0.2f);
    loop.Step(0.1f);
    // Halfway through the fade of 0.2 seconds, 10 and 0 mix to 5.
    EXPECT_NEAR(hip->LocalPosition().x, 5, 1e-4);
    animator->CrossFade("Run", 0.2f);
    loop.Step(0.1f);
    // Run is half there, Idle has come to its end, and the first Run is still under both.
    EXPECT_NEAR(hip->LocalPosition().x, 5, 1e-4);
    loop.Step(0.1f);
    EXPECT_NEAR(hip->LocalPosition().x, 10, 1e-4);
}

TEST_F(Animators, NothingMovesAtSpeedZero) {
    Begin(Fight);
    loop.Step(0.1f);
    animator->speed = 0;
    animator->SetTrigger("hit");
    loop.Step(0.1f);
    // At speed zero the trigger is not acted on, but it is kept and leads to Hurt at the end of
    // this test.
    EXPECT_EQ(State(), "Idle");
    animator->Play("Hurt", 0, 0.5f);
    loop.Step(0.1f);
    // A Play is shown even at speed zero: half of Slash lies between 20 and 30.
    EXPECT_EQ(hip->LocalPosition().x, 25);
    animator->speed = 1;
    animator->Play("Idle");
    loop.Step(0.1f);
    loop.Step(0.1f);
    EXPECT_EQ(State(), "Hurt");
}

TEST_F(Animators, LongFramesDeliverEveryEventInItsTime) {
    Begin(R"("states": {"Nod": {"clip": "Nod"}}}, {"name": "Legs", "states": {"Run": {"clip": "Run", "speed": 4}})");
    // One step covers three rounds of Nod, with events at 0.05, 0.15 and 0.25 seconds. Run at
    // speed 4 covers 1.2 seconds of its clip, so its events fall at 0, 0.125 and 0.25. The two
    // layers must be told in one common order of time, not one after the other.
    loop.Step(0.3f);
    EXPECT_THAT(told, ElementsAre("left", "nod", "right", "nod", "left", "nod"));

    // A state that does not loop stands at its end and tells nothing more.
    Begin(R"("states": {"Slash": {"clip": "Slash", "loop": false}})");
    told.clear();
    // Four seconds are eight times the length of Slash, yet its beat comes once.
    for (int i = 0; i < 40; ++i) loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre("beat"));
}

TEST_F(Animators, WhoeverIsToldMayEndIt) {
    Begin(Fight);
    // The controller goes away while its own state is being entered, so the animator must stop
    // there and tell nothing more.
    act = [](Animator& a) { a.SetController(nullptr); };
    loop.Step(0.1f);
    loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre("i+Idle"));
    EXPECT_EQ(animator->LayerCount(), 0);
    // Without a controller both calls have nothing to act on and must simply return.
    animator->SetInteger("id", 3);
    animator->Play("Run");

    Begin(R"("states": {"Run": {"clip": "Run"}, "Rest": {"clip": "Rest"}})");
    act = [](Animator& a) { a.Play("Rest"); };
    loop.Step(0.1f);
    loop.Step(0.1f);
    EXPECT_EQ(State(), "Rest");
    animator->Play("Run");
    // Here the event at the start of Run destroys the animator in the middle of its own step, and
    // the reference must turn empty.
    act = [](Animator& a) { DestroyNow(a.GetNode()); };
    loop.Step(0.1f);
    EXPECT_FALSE(animator);
}

TEST_F(Animators, LayersBlendAndMoveOnlyWhatTheyKnow) {
    Begin(R"("states": {"Move": {"blend": "speed", "clips": [[2, "Run"], [1, "Rest"]]}}},
        {"name": "Head", "weight": 0.5, "states": {"Nod": {"clip": "Nod"}, "Still": {}})");
    animator->SetReal("speed", 1.3f);
    animator->SetReal("unknown", 1);
    loop.Step(0.1f);
    // 1.3 lies three tenths of the way from Rest at 1 to Run at 2, which gives 0.3 * 10. The clips
    // are listed out of order on purpose of the check.
    EXPECT_NEAR(hip->LocalPosition().x, 3, 1e-4);
    // The head rests at 1 and Nod holds it at 4, so half the weight gives 2.5.
    EXPECT_EQ(head->LocalPosition().x, 2.5f);
    animator->SetLayerWeight(animator->LayerIndex("Head"), 1);
    loop.Step(0.1f);
    EXPECT_EQ(head->LocalPosition().x, 4);
    // Nodes that no clip moves any more return to their places.
    animator->Play("Still", 1);
    loop.Step(0.1f);
    EXPECT_EQ(head->LocalPosition().x, 1);
    EXPECT_EQ(animator->LayerIndex("Tail"), -1);
}

TEST_F(Animators, ShowClipsOfOthersForOneFrame) {
    const auto left = Clip("", 1, "Hip", 100, 100), right = Clip("", 1, "Hip", 200, 200), own = Clip("", 1, "", 7, 7);
    // No controller is set yet; a shown clip moves the bones on its own.
    animator->ShowClip(left, 0, 1);
    loop.Step(0.1f);
    EXPECT_EQ(hip->LocalPosition().x, 100);
    Begin(Fight);
    loop.Step(0.1f);
    animator->ShowClip(left, 0, 0.25f);
    animator->ShowClip(right, 0, 0.25f);
    animator->ShowClip(own, 0, 1);
    loop.Step(0.1f);
    // A quarter of 100 and a quarter of 200 make 75, and Rest fills the other half with 0. The
    // third clip moves another node and takes no share from the hip.
    EXPECT_NEAR(hip->LocalPosition().x, 75, 1e-4);
    EXPECT_EQ(animator->GetNode().LocalPosition().x, 0);
    // An empty node name means the animator's own node, which clips may move only with this switch
    // on.
    animator->rootMotion = true;
    animator->ShowClip(own, 0, 1);
    loop.Step(0.1f);
    EXPECT_EQ(hip->LocalPosition().x, 0);
    EXPECT_EQ(animator->GetNode().LocalPosition().x, 7);
}

TEST_F(Animators, HeadsTurnToWhatIsLookedAt) {
    animator->GetNode().Add<Watcher>();
    head->SetLocalEuler({0, 90, 0});  // bones may stand as they like
    animator->SetController(Read(R"({"model": "Hero.glb", "lookAt": {"head": ["Head"]}, "layers": [
        {"name": "Base", "states": {}}, {"name": "Look", "lookAt": true, "states": {}}]})"));
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    // Only the second layer has lookAt, so only index 1 is called, once in each step.
    EXPECT_THAT(told, ElementsAre("1", "1", "1"));
    // From x = 1 the target stands at atan(99 / 100), about 44.7 degrees. The turn comes on top of
    // the resting 90 and must not add up over the three steps.
    EXPECT_NEAR(head->LocalEuler().y, 90 + 22.4f, 0.2f);  // half of the way to 45 degrees, as seen from x = 1
}

TEST_F(Animators, ControllersAndTheirValuesMayDifferInAFewThings) {
    others["Villain.controller"] = R"({"model": "Villain.glb", "parameters": {"speed": 1, "id": 2},
        "layers": [{"name": "Base", "states": {"Run": {"clip": "Run"}}}]})";
    animator->startValues = {{"speed", 5}, {"unknown", 1}};
    // The layers and the speed come from the other controller, while model and id are replaced
    // here. The start value 5 in turn beats the speed of 1, and the unknown one has no effect.
    animator->SetController(Read(R"({"like": "Villain.controller", "model": "Hero.glb", "parameters": {"id": 3}})"));
    loop.Step(0.1f);
    EXPECT_EQ(hip->LocalPosition().x, 10);
    EXPECT_EQ(animator->Integer("speed"), 5);
    EXPECT_EQ(animator->Integer("id"), 3);
}

TEST_F(Animators, FaultsInAControllerAreToldOnce) {
    std::vector<std::string> lines;
    // The lambda writes to lines, so lines is declared first and outlives the subscription.
    const LogSubscription subscription([&](const LogEntry& entry) { lines.push_back(entry.text); });
    const auto controller = Read(R"({"model": "Hero.glb", "evnts": {}, "parameters": {"hit": "trigger", "bad": "word"},
        "events": {"Fly": [], "Run": [[0, "OnStep"], [0, "OnStp"], [0, "OnPair"]]},
        "layers": [{"name": "Base", "start": "Nowhere", "any": [{"to": "Run", "when": ["unknown"]}, {"to": "Run", "when": ["hit = 1"]}, {"to": "Run", "when": ["!hit"]}, {"to": "Run", "whn": ["hit"]}],
        "states": {"Idle": {"clip": "Fly", "behaviours": [{"Unknown": {}}, {"Telling": {"word": "w"}}]}, "Run": {"sped": 2}}}]})");
    // The matcher allows no extra line, so each fault must be told exactly once, in whatever
    // order.
    EXPECT_THAT(lines,
                testing::UnorderedElementsAre(
                    HasSubstr("Hero.controller: parameters.bad"), HasSubstr("events.Fly: there is no clip Fly"),
                    HasSubstr("events.Run: no component has the operation OnStp"),
                    HasSubstr("events.Run: no component has the operation OnPair"),
                    HasSubstr("Base.start: there is no state Nowhere"), HasSubstr("there is no parameter unknown"),
                    HasSubstr("not \"hit = 1\""), HasSubstr("Base.Idle: there is no clip Fly"),
                    HasSubstr("Base.Idle.behaviours"), HasSubstr("evnts: there is no such field"),
                    HasSubstr("Base.any.whn: there is no such"), HasSubstr("Base.Run.sped: there is no such field")));
    ASSERT_TRUE(controller);
    // One of the four ways and one of the two behaviours remain: faulty entries are dropped, and
    // the rest stays usable.
    EXPECT_EQ(controller->layers[0].any.size(), 1u);
    EXPECT_EQ(controller->layers[0].states[0].behaviours.size(), 1u);
    // An empty controller is no such small fault and throws.
    EXPECT_ANY_THROW(Read("{}"));
}

}  // namespace
