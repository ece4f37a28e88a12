#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "client/scenes/SceenNode.h"

namespace client {

/// The scenes that a place of the game needs together, of which one is shown. Scenes are named by their path below the
/// folder of scenes.
class SceneSets : public engine::Component {
public:
    static inline engine::Ref<SceneSets> Instance;

    using Action = std::function<void()>;

    /// Unloads the scenes that are not named, loads the named ones and shows the one at that place. Calls back when the
    /// last one stands, maybe at once, unless another set is asked for before.
    void CreateAllSceneFunc(const std::vector<std::string>& paths, int showIndex, Action loaded);
    /// Unloads the whole set. Calls back when the last one has gone, maybe at once.
    void RemoveALLSceneFunc(Action unloaded);
    /// Shows a scene in place of the one that was shown before, as soon as it is loaded.
    void SetNowScene(const std::string& path, bool showCamera);
    /// Null before the first.
    SceenNode* GetNowShow() const { return nowShow; }

    // Told by the scenes.
    void CheckAllLoad();
    void CheckAllUnLoad();

protected:
    void OnCreate() override { Instance = this; }

private:
    SceenNode& GetScene(const std::string& path);

    /// All scenes that were ever asked for.
    std::map<std::string, std::unique_ptr<SceenNode>> Scenes;
    std::set<std::string> ResLoad;
    std::set<std::string> ResUnLoad;
    SceenNode* nowShow = nullptr;
    Action mLoaded, mUnloaded;

    BOOST_DESCRIBE_CLASS(SceneSets, (Component), (), (), ())
};

}  // namespace client
