/*
 * Plays the states of an AnimatorController on the nodes below an avatar, along with clips that
 * other code shows directly. Each frame OnAnimate changes states, moves their times on, sends the
 * events that came due, mixes the pose and finally turns bones towards a point. Values and layers
 * lie at the same indexes as the controller's parameters and layers, and are made when first
 * needed. State behaviours, events and look-at components may call back into the animator, even to
 * replace the controller. Therefore loops that call out note mRun first and stop once StillRuns
 * denies it.
 */
#include "engine/animate/Animator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

/// The most states that are mixed on a layer; when more cross-fades follow each other, the oldest state goes.
constexpr std::size_t MostStates = 4;
/// Events come from so many runs of a clip at most, however long the frame is and however short the clip.
constexpr int MostRunsInAFrame = 100;
/// How far bones turn away from where the animator faces, in degrees.
constexpr float BodyLimit = 30, HeadLimit = 70, EyeLimit = 85;

/// Clips without a length, such as a single pose, count as one second.
float LengthOf(const AnimationClip& clip) {
    // Serves as a divisor, so it must not be zero.
    return clip.length > 0 ? clip.length : 1;
}

/// Calls the visitor with each clip of a state that is seen, and its weight. Nearer clips weigh more.
template <class Visitor>
void ForEachClip(const AnimatorController::State& state, const std::vector<double>& values, const Visitor& visit) {
    // The parts must be sorted by place. With places 0, 2 and 6 and the value 3, the share is (3 -
    // 2) / (6 - 2) = 0.25, so the second clip weighs 0.75 and the third 0.25. Below the first
    // place or from the last one on, a single clip gets the whole weight. Parts at equal places
    // cause no division by zero, as the next place is greater than the value.
    if (state.parts.empty()) return;
    if (state.blend < 0) return visit(state.parts.front().clip, 1.0f);
    const double value = values[static_cast<std::size_t>(state.blend)];
    const auto next = std::ranges::upper_bound(state.parts, value, {}, &AnimatorController::State::Part::place);
    if (next == state.parts.begin()) return visit(next->clip, 1.0f);
    const auto last = next - 1;
    if (next == state.parts.end()) return visit(last->clip, 1.0f);
    const auto share = static_cast<float>((value - last->place) / (next->place - last->place));
    visit(last->clip, 1 - share);
    visit(next->clip, share);
}

}  // namespace

// The controller with its parameters, layers and states.

void Animator::SetController(std::shared_ptr<AnimatorController> controller) {
    mController = std::move(controller);
    mValues.clear();
    mLayers.clear();
    mBegun = false;
    // Lets loops that are under way, perhaps the very one that called this, notice that their
    // states are no longer the current ones.
    ++mRun;
    HasBegun();
}

bool Animator::HasBegun() {
    if (!mBegun && mController) Begin();
    return mBegun;
}

// Numbers of each kind are kept as double, in the order of the controller's parameters. A start
// value set on this animator goes before the one of the controller.
void Animator::Begin() {
    mBegun = true;
    for (const auto& parameter : mController->parameters) {
        const auto own = startValues.find(parameter.name);
        mValues.push_back(own == startValues.end() ? parameter.start : own->second);
    }
    for (const auto& layer : mController->layers) mLayers.emplace_back().weight = Clamp01(layer.weight);
    Rebind();
}

// Bindings belong to the mixer and the avatar, so all of them are given up here, and shown clips
// with them. Those of the controller's clips stay empty until PoseLayer first needs them.
void Animator::Rebind() {
    mMixer.Reset();
    mShown.clear();
    mBindings.assign(mController ? mController->clips.size() : 0, {});
    const Ref<Node> root = Avatar();
    const auto bind = [&](const std::vector<std::string>& names) {
        std::vector<LookAtBone> bones;
        for (const std::string& name : names)
            if (const Ref<Node> node = mMixer.BindTurning(name, *root))
                bones.push_back({node, glm::inverse(node->Rotation()) * root->Forward()});
        return bones;
    };
    const auto names = mController ? mController->lookAt : AnimatorController::LookAtBones();
    mBody = bind(names.body);
    mHead = bind(names.head);
    mEyes = bind(names.eyes);
}

Ref<Node> Animator::Avatar() const {
    return mAvatar ? mAvatar : Ref<Node>(GetNode());
}

void Animator::SetAvatar(Ref<Node> root) {
    mAvatar = root;
    Rebind();
}

const std::vector<AnimatorController::Parameter>& Animator::Parameters() const {
    // Gives the returned reference something to refer to when there is no controller.
    static const std::vector<AnimatorController::Parameter> none;
    return mController ? mController->parameters : none;
}

// Null for an unknown name or another kind, which makes the getters return 0 or false and the
// setters do nothing. HasBegun comes first because it fills mValues. The pointer is good only
// until the controller is set again.
double* Animator::Value(std::string_view parameter, ParameterKind kind) {
    const int index = HasBegun() ? mController->FindParameter(parameter) : -1;
    if (index < 0 || Parameters()[std::size_t(index)].kind != kind) return nullptr;
    return &mValues[std::size_t(index)];
}

int Animator::Integer(std::string_view parameter) {
    const double* value = Value(parameter, ParameterKind::Integer);
    return value ? static_cast<int>(*value) : 0;
}
float Animator::Real(std::string_view parameter) {
    const double* value = Value(parameter, ParameterKind::Real);
    return value ? static_cast<float>(*value) : 0;
}
bool Animator::Switch(std::string_view parameter) {
    const double* value = Value(parameter, ParameterKind::Switch);
    return value && *value != 0;
}
void Animator::SetInteger(std::string_view parameter, int value) {
    if (double* place = Value(parameter, ParameterKind::Integer)) *place = value;
}
void Animator::SetReal(std::string_view parameter, float value) {
    if (double* place = Value(parameter, ParameterKind::Real)) *place = value;
}
void Animator::SetSwitch(std::string_view parameter, bool value) {
    if (double* place = Value(parameter, ParameterKind::Switch)) *place = value;
}
// The trigger stays set until a transition that asks for it is taken, or until ResetTrigger.
void Animator::SetTrigger(std::string_view parameter) {
    if (double* place = Value(parameter, ParameterKind::Trigger)) *place = 1;
}
void Animator::ResetTrigger(std::string_view parameter) {
    if (double* place = Value(parameter, ParameterKind::Trigger)) *place = 0;
}
bool Animator::Trigger(std::string_view parameter) {
    const double* value = Value(parameter, ParameterKind::Trigger);
    return value && *value != 0;
}

int Animator::LayerCount() const {
    return mController ? static_cast<int>(mController->layers.size()) : 0;
}
int Animator::LayerIndex(std::string_view name) const {
    return mController ? mController->FindLayer(name) : -1;
}

Animator::Layer* Animator::FindLayer(int layer) {
    return HasBegun() && layer >= 0 && layer < LayerCount() ? &mLayers[std::size_t(layer)] : nullptr;
}

float Animator::LayerWeight(int layer) {
    const Layer* found = FindLayer(layer);
    return found ? found->weight : 0;
}
void Animator::SetLayerWeight(int layer, float weight) {
    if (Layer* found = FindLayer(layer)) found->weight = Clamp01(weight);
}

// The newest state counts as the current one, even at the start of a cross-fade. Before the first
// frame it is the start state.
const Animator::State* Animator::FindState(int layer) {
    const Layer* found = FindLayer(layer);
    if (!found) return nullptr;
    const AnimatorController::Layer& source = mController->layers[std::size_t(layer)];
    const int state = found->playing.empty() ? source.start : found->playing.back().state;
    return source.states.empty() ? nullptr : &source.states[std::size_t(state)];
}

// The time counts runs of the clip and goes on growing in a loop: 2.25 is a quarter into the third
// run.
AnimatorState Animator::CurrentState(int layer) {
    const State* state = FindState(layer);
    if (!state) return {};
    const auto& playing = mLayers[std::size_t(layer)].playing;
    return {state->name, playing.empty() ? 0 : static_cast<float>(playing.back().time)};
}

// Looks only at the state's own transitions, not at those that the layer has for any state.
bool Animator::WaitsForClip(int layer) {
    const State* state = FindState(layer);
    const float time = CurrentState(layer).normalizedTime;
    return state && std::ranges::any_of(state->next, [=](const Transition& next) { return time < next.after; });
}

// For a blended state this is the first clip, whatever the parameter says.
std::shared_ptr<AnimationClip> Animator::CurrentClip(int layer) {
    const State* state = FindState(layer);
    return state && !state->parts.empty() ? mController->clips[std::size_t(state->parts.front().clip)].clip : nullptr;
}

// A time that is not finite would stay so with every step and spoil the pose, so the state starts
// at 0 instead.
void Animator::Play(std::string_view state, int layer, float normalizedTime) {
    Ask(state, layer, {.time = std::isfinite(normalizedTime) ? normalizedTime : 0});
}

void Animator::CrossFade(std::string_view state, float seconds, int layer) {
    // Without a positive duration the share is 1 from the start, so Advance does not divide by
    // fadeSeconds.
    Ask(state, layer, {.fadeSeconds = seconds, .share = seconds > 0 ? 0.0f : 1.0f});
}

// Only notes the wish; ChangeState carries it out in the next frame. A later wish replaces an
// earlier one, while an unknown name leaves it as it is.
void Animator::Ask(std::string_view state, int layer, Playing next) {
    Layer* found = FindLayer(layer);
    if (!found) return;
    next.state = mController->layers[std::size_t(layer)].FindState(state);
    if (next.state >= 0) found->asked = next;
}

// Has to be called again for each frame in which the clip is to be seen, as Pose uses up the
// weight. The entry from the last frame is taken again to save a new binding. Showing a clip twice
// in one frame makes two entries.
void Animator::ShowClip(std::shared_ptr<AnimationClip> clip, float seconds, float weight) {
    if (!clip || !IsRunning()) return;
    // Clips of the last frame wait with the weight 0.
    auto shown = std::ranges::find_if(mShown, [&](const auto& s) { return s.clip == clip && s.weight == 0; });
    if (shown == mShown.end()) {
        auto binding = mMixer.Bind(*clip, *Avatar());
        shown = mShown.insert(shown, {std::move(clip), std::move(binding)});
    }
    shown->seconds = seconds;
    shown->weight = Clamp01(weight);
}

// The frame.

void Animator::OnAnimate() {
    float passed = Time().delta * speed;
    if (!std::isfinite(passed)) passed = 0;
    if (HasBegun()) {
        // Callbacks may take the controller away.
        const std::shared_ptr<AnimatorController> controller = mController;
        bool runs = true;
        // While no time passes, transitions rest, but states that were asked for and start states
        // are still entered.
        for (int layer = 0; runs && layer < LayerCount(); ++layer) runs = ChangeState(layer, passed != 0);
        // The run has ended within a callback, so nothing is posed in this frame.
        if (!runs || !Advance(passed)) return mShown.clear();
    }
    Pose();
    // Comes after the pose, since it turns the bones from where the clips have put them.
    LookAt();
}

/// Changes the state at most once, so that transitions in a circle come to an end.
bool Animator::ChangeState(int index, bool mayChange) {
    Layer& layer = mLayers[std::size_t(index)];
    const AnimatorController::Layer& source = mController->layers[std::size_t(index)];
    // The wish is taken out before Enter, so that one made by a callback is kept for the next
    // frame.
    if (layer.asked) return Enter(index, *std::exchange(layer.asked, std::nullopt));
    if (source.states.empty()) return true;
    if (layer.playing.empty()) return Enter(index, {.state = source.start});
    // During a cross-fade transitions have to wait; only Play and CrossFade can step in.
    if (!mayChange || layer.playing.size() > 1) return true;
    const Transition* transition = FindTransition(source, layer.playing.back());
    if (!transition) return true;
    // A transition uses up the triggers it asks for, and only those. This happens before Enter, so
    // a trigger that a callback sets again is not lost.
    for (const auto& condition : transition->when)
        if (Parameters()[std::size_t(condition.parameter)].kind == ParameterKind::Trigger)
            mValues[std::size_t(condition.parameter)] = 0;
    return Enter(
        index, {.state = transition->to, .fadeSeconds = transition->fade, .share = transition->fade > 0 ? 0.0f : 1.0f});
}

// Transitions from any state go before those of the current one, and within each list the first
// that holds wins. One that leads to the current state counts only if it is marked with again.
const Animator::Transition* Animator::FindTransition(const AnimatorController::Layer& layer,
                                                     const Playing& current) const {
    const auto holds = [&](const Transition& transition) {
        return current.time >= transition.after && std::ranges::all_of(transition.when, [&](const auto& condition) {
                   return condition.Holds(mValues[std::size_t(condition.parameter)]);
               });
    };
    for (const Transition& transition : layer.any)
        if ((transition.to != current.state || transition.again) && holds(transition)) return &transition;
    for (const Transition& transition : layer.states[std::size_t(current.state)].next)
        if (holds(transition)) return &transition;
    return nullptr;
}

bool Animator::Enter(int index, Playing next) {
    const auto& states = mController->layers[std::size_t(index)].states;
    auto& playing = mLayers[std::size_t(index)].playing;
    const State* left = playing.empty() ? nullptr : &states[std::size_t(playing.back().state)];
    // Taken before the list changes, because CurrentState reports the newest entry.
    const AnimatorState leftAs = CurrentState(index);
    // A state with the full share hides the others, so they go at once.
    if (next.share >= 1) playing.clear();
    if (playing.size() == MostStates) playing.erase(playing.begin());
    playing.push_back(next);
    // The exit is told first, though the new state is already the current one by then. If a
    // callback ends the run, the rest is skipped and false is returned.
    return (!left || Tell(*left, &StateBehaviour::OnStateExit, leftAs, index)) &&
           Tell(states[std::size_t(next.state)], &StateBehaviour::OnStateEnter, CurrentState(index), index);
}

bool Animator::Tell(const State& state, Notice notice, const AnimatorState& as, int layer) {
    const unsigned run = mRun;
    for (const auto& behaviour : state.behaviours) {
        Guarded(*this, [&] { ((*behaviour).*notice)(*this, as, layer); });
        if (!StillRuns(run)) return false;
    }
    return true;
}

// Times count in runs, not seconds. Clips of 1 and 3 seconds at equal weights make a length of 2,
// so 0.5 seconds move both on by 0.25 and keep them in step.
bool Animator::Advance(float passed) {
    if (passed == 0) return true;
    std::vector<DueEvent> due;
    for (std::size_t i = 0; i < mLayers.size(); ++i) {
        std::vector<Playing>& playing = mLayers[i].playing;
        for (Playing& each : playing) {
            const State& state = mController->layers[i].states[std::size_t(each.state)];
            const double before = each.time;
            float length = 0;
            ForEachClip(state, mValues, [&](int clip, float weight) {
                length += weight * LengthOf(*mController->clips[std::size_t(clip)].clip);
            });
            each.time += passed * state.speed / (length > 0 ? length : 1);
            // A fade goes on even when time runs backwards: 0.1 seconds of a fade of 0.25 add 0.4.
            if (each.share < 1) each.share = Clamp01(each.share + std::abs(passed) / each.fadeSeconds);
            // States that are fading out send no events.
            if (&each == &playing.back()) FindEvents(state, each, before, due);
            each.isNew = false;
        }
        while (playing.size() > 1 && playing.back().share >= 1) playing.erase(playing.begin());
    }
    // Events are sent only after the loops, since a receiver may change the layers that they walk
    // through.
    return due.empty() || Send(std::move(due));
}

void Animator::FindEvents(const State& state, const Playing& playing, double before, std::vector<DueEvent>& due) const {
    // Of mixed clips only the one that is seen most.
    int seen = -1;
    float most = 0;
    ForEachClip(state, mValues, [&](int clip, float weight) {
        // At equal weights the earlier clip keeps its place.
        if (weight > most) {
            seen = clip;
            most = weight;
        }
    });
    const double after = playing.time;
    // Time that stands still or runs backwards brings no events.
    if (seen < 0 || after <= before) return;
    const AnimatorController::Clip& clip = mController->clips[std::size_t(seen)];
    for (const AnimatorController::Event& event : clip.events) {
        const double place = event.seconds / LengthOf(*clip.clip);
        // Begins with the last run of the event that is not after the old time. With the place
        // 0.25, from 2.5 to 3.5, it starts at 2.25, which is passed over; 3.25 is due at the
        // moment 0.75, and 4.25 ends the loop.
        double time = place + (state.loops ? std::max(std::floor(before - place), 0.0) : 0);
        for (int run = 0; run < MostRunsInAFrame && time <= after; ++run, ++time) {
            // An event exactly at the old time was sent in the frame that ended there, unless the
            // state is new.
            if (time > before || (playing.isNew && time == before))
                due.push_back({(time - before) / (after - before), &event});
            if (!state.loops) break;
        }
    }
}

bool Animator::Send(std::vector<DueEvent> due) {
    // The moment is the part of the frame that has passed, which puts events of different layers
    // in one order. Equal moments keep the order in which they were found.
    std::ranges::stable_sort(due, {}, &DueEvent::moment);
    const unsigned run = mRun;
    for (const DueEvent& each : due) {
        GetNode().SendMessage(each.event->operation, each.event->argument);
        if (!StillRuns(run)) return false;
    }
    return true;
}

void Animator::Pose() {
    if (!mBegun && mShown.empty()) return;
    mMixer.Begin();
    // A layer without weight is left out of the pose only; its states and events go on.
    for (std::size_t i = 0; i < mLayers.size(); ++i)
        if (mLayers[i].weight > 0) PoseLayer(mLayers[i], mController->layers[i]);
    // Shown clips form a last layer of their own, with the full weight.
    for (const ShownClip& shown : mShown) mMixer.Add(*shown.clip, shown.binding, shown.seconds, shown.weight);
    mMixer.EndLayer(1);
    // Drops the clips that were not shown again, then marks the others as used. The other way
    // round, all of them would go.
    std::erase_if(mShown, [](const ShownClip& shown) { return shown.weight == 0; });
    for (ShownClip& shown : mShown) shown.weight = 0;
    mMixer.Write(rootMotion);
}

void Animator::PoseLayer(const Layer& layer, const AnimatorController::Layer& source) {
    float rest = 1;
    // Goes from the newest state to the oldest, each taking its share of what is left. With shares
    // of 0.25 for the newest and 0.5 for the one before, these get 0.25 and 0.375, and the oldest
    // the remaining 0.375, so the sum is 1.
    for (std::size_t i = layer.playing.size(); i-- > 0;) {
        const Playing& playing = layer.playing[i];
        const State& state = source.states[std::size_t(playing.state)];
        // A loop keeps the fraction, so 2.25 becomes 0.25 and -0.25 becomes 0.75. Other states
        // stay on their first or last pose.
        const double time = state.loops ? playing.time - std::floor(playing.time) : std::clamp(playing.time, 0.0, 1.0);
        const float share = i == 0 ? rest : rest * playing.share;
        rest -= share;
        ForEachClip(state, mValues, [&](int index, float weight) {
            const AnimationClip& clip = *mController->clips[std::size_t(index)].clip;
            PoseMixer::Binding& binding = mBindings[std::size_t(index)];
            if (binding.empty()) binding = mMixer.Bind(clip, *Avatar());
            // Uses the clip's own length, so a clip without one is sampled at 0.
            mMixer.Add(clip, binding, static_cast<float>(time) * clip.length, share * weight);
        });
    }
    mMixer.EndLayer(layer.weight);
}

void Animator::LookAt() {
    const std::shared_ptr<AnimatorController> controller = mController;
    const unsigned run = mRun;
    for (int layer = 0; layer < LayerCount(); ++layer) {
        if (!controller->layers[std::size_t(layer)].looksAt) continue;
        // Each layer starts afresh, so a component has to ask for the look again in every call.
        mLookAt = {};
        for (const Ref<LookAtComponent> component : GetNode().GetAll<LookAtComponent>()) {
            if (component && component->IsRunning()) Guarded(*component, [&] { component->OnAnimatorIK(layer); });
            if (!StillRuns(run)) return;
        }
        // The body comes first because a turned node carries those below it along; head and eyes
        // then make up what is left.
        TurnBones(mBody, mLookAt.all * mLookAt.body, BodyLimit);
        TurnBones(mHead, mLookAt.all * mLookAt.head, HeadLimit);
        TurnBones(mEyes, mLookAt.all * mLookAt.eyes, EyeLimit);
    }
}

void Animator::TurnBones(const std::vector<LookAtBone>& bones, float weight, float limit) const {
    // Written this way round, the test also turns away a weight that is not a number.
    if (!(weight > 0)) return;
    const glm::quat unturned(1, 0, 0, 0);
    const glm::vec3 ahead = Avatar()->Forward();
    for (const LookAtBone& bone : bones) {
        if (!bone.node) continue;
        const glm::vec3 wanted = mLookAt.point - bone.node->Position();
        const float angle = AngleBetween(ahead, wanted);
        // The limit is measured from where the avatar faces, not from the bone's pose. For a head
        // with a limit of 70 and a point at 100 degrees, the direction goes 70 / 100 of the way.
        const glm::vec3 reached =
            angle > limit ? Slerp(unturned, FromTo(ahead, wanted), limit / angle) * ahead : wanted;
        const glm::quat now = bone.node->Rotation();
        // The turn from where the bone faces now is scaled by the weight, so 0.5 goes half the
        // way, and is applied on top of the pose.
        bone.node->SetRotation(Slerp(unturned, FromTo(now * bone.forward, reached), weight) * now);
    }
}

}  // namespace engine
