/*
 * Moves, turns or scales a node over several frames, with one routine for each tween. Animate
 * starts the routine and notes it with its tween in the NodeTweens component of the node, where
 * the other two functions find it. StopTweens leaves the node as it is and calls no onEnd;
 * FinishTweens puts it at the targets first and then calls them.
 */
#include "engine/animate/NodeTween.h"

#include <algorithm>
#include <utility>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

using Part = NodeTween::Part;

// Each curve runs from 0 to 1. Halfway, Soft is at 0.75, and Overshoot is already past the target
// at about 1.09 before it comes back.
float Eased(float time, NodeTween::Ease ease) {
    constexpr float overshoot = 1.70158f;
    const float rest = time - 1;
    switch (ease) {
        case NodeTween::Ease::Soft:
            return time * (2 - time);
        case NodeTween::Ease::Overshoot:
            return 1 + rest * rest * ((overshoot + 1) * rest + overshoot);
        default:
            return time;
    }
}

bool Turns(const NodeTween& tween) {
    return tween.part == Part::Rotation || tween.part == Part::WorldRotation;
}

void Place(Node& node, Part part, glm::vec3 place) {
    if (part == Part::Scale)
        node.SetLocalScale(place);
    else if (part == Part::WorldPosition)
        node.SetPosition(place);
    else
        node.SetLocalPosition(place);
}

void Turn(Node& node, Part part, glm::quat rotation) {
    part == Part::Rotation ? node.SetLocalRotation(rotation) : node.SetRotation(rotation);
}

// Both parameters are taken by value and so live in the coroutine, which keeps `tween` valid after
// Animate has returned.
Routine Run(Ref<Node> node, std::shared_ptr<const NodeTween> kept) {
    const NodeTween& tween = *kept;
    const glm::quat turnedFrom = tween.part == Part::WorldRotation ? node->Rotation() : node->LocalRotation();
    const glm::vec3 from = tween.part == Part::Scale           ? node->LocalScale()
                           : tween.part == Part::WorldPosition ? node->Position()
                                                               : node->LocalPosition();
    for (float time = 0; time < 1;) {
        co_await NextFrame();
        const float passed = tween.inRealTime ? Time().unscaledDelta : Time().delta;
        // Without a duration the first step goes straight to 1, which also avoids the division.
        // The cap makes the last step land on exactly 1, where the jump is 0.
        time = tween.seconds > 0 ? std::min(time + passed / tween.seconds, 1.0f) : 1;
        const float share = Eased(time, tween.ease);
        if (Turns(tween)) {
            Turn(*node, tween.part, Slerp(turnedFrom, FromEuler(tween.to), share));
        } else {
            // A parabola over the plain time, not the eased one: 0 at both ends and the full
            // `jump` at 0.5.
            const glm::vec3 jump(0, tween.jump * 4 * time * (1 - time), 0);
            Place(*node, tween.part, from + (tween.to - from) * share + jump);
        }
    }
    if (tween.onEnd) tween.onEnd();
}

}  // namespace

RoutineHandle Animate(Node& node, NodeTween tween) {
    const auto host = node.GetOrAdd<NodeTweens>();
    const auto kept = std::make_shared<const NodeTween>(std::move(tween));
    const RoutineHandle routine = Start(host, Run(node, kept));
    // Drops ended tweens so that the list does not grow with each call. Those that still run go on
    // beside the new one.
    std::erase_if(host->tweens, [](const auto& each) { return !each.routine.IsRunning(); });
    host->tweens.push_back({routine, kept});
    return routine;
}

void StopTweens(Node& node) {
    if (const auto host = node.Get<NodeTweens>()) StopRoutines(host);
}

void FinishTweens(Node& node) {
    const auto host = node.Get<NodeTweens>();
    if (!host) return;
    // Taken out first, as an onEnd below may call Animate and change the host's list.
    auto tweens = std::exchange(host->tweens, {});
    // Must come before StopTweens, after which none would count as running. Ended tweens have had
    // their onEnd and must not get it twice.
    std::erase_if(tweens, [](const auto& each) { return !each.routine.IsRunning(); });
    StopTweens(node);
    // All targets are set before the first onEnd runs. Where two tweens share a part, the one
    // started later wins.
    for (const auto& [routine, tween] : tweens)
        Turns(*tween) ? Turn(node, tween->part, FromEuler(tween->to)) : Place(node, tween->part, tween->to);
    for (const auto& [routine, tween] : tweens)
        if (tween->onEnd) tween->onEnd();
}

}  // namespace engine
