/*
 * Moves or scales an object frame by frame in a coroutine, from the value it has at the start to
 * the target.
 */
#include "client/ui/binding/NodeAnimation.h"

#include "client/ui/binding/LuaBindData.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/run/Routine.h"

namespace client {
namespace {

// Gives 0 at 0 and 1 at 1; at 0.5 it is 0.75, or about 1.09 when it overshoots.
float Ease(float time, bool overshoots) {
    constexpr float overshoot = 1.70158f;
    const float rest = time - 1;
    return overshoots ? 1 + rest * rest * ((overshoot + 1) * rest + overshoot) : time * (2 - time);
}

// The animation is taken by value because the coroutine goes on after the caller's reference may
// be gone.
engine::Routine Run(engine::Ref<engine::Node> object, NodeAnimation animation) {
    const glm::vec3 from = animation.isScale ? object->LocalScale() : object->LocalPosition();
    for (float time = 0; time < 1;) {
        co_await engine::NextFrame();
        // Without a duration the first step goes straight to the end instead of dividing by 0.
        time = animation.seconds > 0 ? std::min(time + engine::Time().unscaledDelta / animation.seconds, 1.0f) : 1;
        glm::vec3 now = from + (animation.to - from) * Ease(time, animation.overshoots);
        // A parabola over the time: 0 at both ends, the full jump at 0.5.
        now.y += animation.jump * 4 * time * (1 - time);
        if (animation.isScale)
            object->SetLocalScale(now);
        else
            object->SetLocalPosition(now);
    }
}

}  // namespace

void Animate(engine::Node& object, const NodeAnimation& animation) {
    engine::Start(object.Get<LuaBindData>(), Run(object, animation));
}

}  // namespace client
