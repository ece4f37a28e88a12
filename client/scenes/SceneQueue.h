#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace client {

enum class SceneOperationType : std::int32_t { Load, Unload };

struct SceneOperation {
    SceneOperationType sceneOperationType = SceneOperationType::Unload;
    /// The scenes of a set to load.
    std::vector<std::string> SceneNameList = {};
    std::int32_t sceneId = -1;
    /// The place in the list of the scene to show.
    std::int32_t state = -1;
};

/// Changes the scenes as scripts ask for it: one operation after another, each to its end. Goes with the root object,
/// and all that waits with it.
class SceneQueue : public engine::Component {
public:
    static inline engine::Ref<SceneQueue> Instance;

    /// Starts inside the call when nothing else is under way, and may end there too.
    void Push(SceneOperation operation);

protected:
    void OnCreate() override { Instance = this; }
    void OnDestroy() override;

private:
    /// Starts waiting operations, until one of them does not end at once.
    void DoSceneOperation();
    void Start(SceneOperation operation);
    /// `isSet`: a set of scenes stands.
    void OnOver(bool isSet);

    /// The first one is under way.
    std::deque<SceneOperation> sceneOperationQueue;
    /// The number of the last operation that was started: an end that is told twice, or too late, ends no other.
    int mStarted = 0;
    bool mIsUnderWay = false;
    bool mIsStarting = false;

    BOOST_DESCRIBE_CLASS(SceneQueue, (Component), (), (), ())
};

}  // namespace client
