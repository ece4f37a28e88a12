#pragma once

#include <map>

#include "client/core/Singleton.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

/// Lets models of any size rise and fall as far as others when they jump: it moves their bone "root" against their
/// pelvis. The model itself may go, hide and grow meanwhile.
class AniHeightManager : public Singleton<AniHeightManager> {
public:
    /// Measures from the present pose. A model of scale 1 needs nothing, and is left alone.
    void Add(engine::Ref<engine::Node> model);
    void Del(engine::Ref<engine::Node> model);
    /// Once a frame, on the finished pose.
    void Update();

private:
    struct AniHeight {
        engine::Ref<engine::Node> changeTrans, byTrans;
        /// As the model measures them.
        float baseHeight, baseByHeight;
    };
    static void Follow(const engine::Node& model, const AniHeight& height);

    std::map<engine::Ref<engine::Node>, AniHeight> AniDic;
};

}  // namespace client
