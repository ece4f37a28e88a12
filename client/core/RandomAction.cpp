/*
 * Counts down a timer and, when it runs out, draws an action by weight and sends its trigger to
 * the node. OnStart must have summed the weights before OnFrame draws. The chosen action also sets
 * the wait until the next draw.
 */
#include "client/core/RandomAction.h"

#include <algorithm>

#include "client/core/Random.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// The operation by which animators take triggers.
constexpr const char* Trigger = "SetTrigger";

}  // namespace

bool RandomAction::HasAnimator() const {
    return std::ranges::any_of(GetNode().Components(), [](const auto& component) {
        // Looks for the operation by name among the registered types, so any component that offers
        // it counts, whatever its class.
        const auto* type = engine::Types::All().Of(*component);
        return type && type->FindMethod(Trigger);
    });
}

void RandomAction::OnStart() {
    // Without actions or a receiver the whole node is switched off, not just this component.
    if (actionList.empty() || !HasAnimator()) return GetNode().SetActive(false);
    for (const AniAction& action : actionList) allWeight += action.weight;
}

void RandomAction::OnFrame() {
    time -= engine::Time().delta;
    if (time > 0) return;
    const int drawn = MyRandom::Random(allWeight);
    int sum = 0;
    // Takes the first action whose running sum reaches the number drawn. Weights 2, 3 and 5 make
    // allWeight 9 and draws from 0 to 8: 0 to 2 choose the first, 3 to 5 the second, 6 to 8 the
    // third.
    const auto chosen =
        std::ranges::find_if(actionList, [&](const AniAction& action) { return (sum += action.weight) >= drawn; });
    if (chosen == actionList.end()) return;
    time = chosen->time;
    const int index = static_cast<int>(chosen - actionList.begin());
    // Drawing the current action again only restarts the wait; its trigger is not sent a second
    // time.
    if (index == curIndex) return;
    curIndex = index;
    GetNode().SendMessage(Trigger, chosen->param);
}

}  // namespace client
