#include "engine/animate/NodeTween.h"

#include <algorithm>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

using Part = NodeTween::Part;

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

void Place(Node& node, Part part, glm::vec3 place) {
    if (part == Part::Scale)
        node.SetLocalScale(place);
    else if (part == Part::WorldPosition)
        node.SetPosition(place);
    else
        node.SetLocalPosition(place);
}

Routine Run(Ref<Node> node, NodeTween tween) {
    const bool turns = tween.part == Part::Rotation || tween.part == Part::WorldRotation;
    const glm::quat turnedFrom = tween.part == Part::WorldRotation ? node->Rotation() : node->LocalRotation();
    const glm::vec3 from = tween.part == Part::Scale           ? node->LocalScale()
                           : tween.part == Part::WorldPosition ? node->Position()
                                                               : node->LocalPosition();
    for (float time = 0; time < 1;) {
        co_await NextFrame();
        const float passed = tween.inRealTime ? Time().unscaledDelta : Time().delta;
        time = tween.seconds > 0 ? std::min(time + passed / tween.seconds, 1.0f) : 1;
        const float share = Eased(time, tween.ease);
        if (turns) {
            const glm::quat now = Slerp(turnedFrom, FromEuler(tween.to), share);
            tween.part == Part::Rotation ? node->SetLocalRotation(now) : node->SetRotation(now);
        } else {
            const glm::vec3 jump(0, tween.jump * 4 * time * (1 - time), 0);
            Place(*node, tween.part, from + (tween.to - from) * share + jump);
        }
    }
    if (tween.onEnd) tween.onEnd();
}

}  // namespace

RoutineHandle Animate(Node& node, NodeTween tween) {
    return Start(node.GetOrAdd<NodeTweens>(), Run(node, std::move(tween)));
}

void StopTweens(Node& node) {
    if (const auto tweens = node.Get<NodeTweens>()) StopRoutines(tweens);
}

}  // namespace engine
