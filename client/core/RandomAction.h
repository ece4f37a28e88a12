#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Now and then starts one of several movements of the model on its node, by chance and weight.
class RandomAction : public engine::Component {
public:
    struct AniAction {
        /// A trigger of the animator.
        std::string param;
        int weight = 0;
        /// Seconds until the next choice.
        float time = 0;
        BOOST_DESCRIBE_CLASS(AniAction, (), (param, weight, time), (), ())
    };
    std::vector<AniAction> actionList;
    /// Seconds until the first choice.
    float time = 0;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    /// Whether some component here takes triggers.
    bool HasAnimator() const;

    /// The sum of the weights minus one: the first action comes a little more often than its weight says, the last one
    /// less.
    int allWeight = -1;
    int curIndex = -1;

    BOOST_DESCRIBE_CLASS(RandomAction, (Component), (actionList, time), (), ())
};

}  // namespace client
