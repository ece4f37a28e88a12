#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/base/Signal.h"
#include "engine/object/World.h"
#include "engine/run/Routine.h"

namespace client {

/// Loads game scenes beside the start-up scene and unloads them. A scene is named by its path below the folder of
/// scenes, or by the last part of that alone. Goes with the root object: what it was still loading is dropped.
class SceneLoader : public engine::Component {
public:
    static inline engine::Ref<SceneLoader> Instance;

    /// Emitted when the shown scene makes way for one that was prepared.
    static inline engine::Signal<> onSceneGivesWay;
    static inline engine::Signal<> onChangeScene;

    using Loaded = std::function<void(engine::SceneHandle scene)>;
    using Action = std::function<void()>;

    /// Calls back at once when the scene stands, and with no scene when there is none. Its bundle is held until Unload.
    void Load(const std::string& path, Loaded loaded);
    /// Calls back when the scene has gone, maybe at once.
    void Unload(engine::SceneHandle scene, Action gone);

    /// Loads a scene in place of the game's, or only beside it and hidden; then runs the action. For a scene that
    /// stands already it runs when that is loaded again.
    void PrepareScene(const std::string& sceneName, Action afterLoaded, bool onlyLoad);
    /// All but "Startup". Calls back when the last one is gone.
    void UnloadAllScenes(Action callback);
    /// Unloads the assets that nobody uses, and emits onChangeScene so that others drop theirs.
    static void OnChangeScene();

    /// Closes all scenes but "Startup" and these. Whether these are all loaded.
    bool CloseOtherScenes(const std::vector<std::string>& names);
    static bool SceneIsFullyLoaded(const std::vector<std::string>& names);
    static bool SceneIsFullyLoaded(const std::string& name) { return GetSceneByName(name).IsLoaded(); }
    /// The names that are not loaded yet, the last first.
    static std::vector<std::string> GetNeedLoadScene(const std::vector<std::string>& names);

    static engine::SceneHandle GetSceneByName(const std::string& name);
    static void OperatingSceneObjs(engine::SceneHandle scene,
                                   const std::function<void(engine::Ref<engine::Node>)>& action);
    /// The first root that carries a camera.
    static engine::Ref<engine::Node> CameraOf(engine::SceneHandle scene);
    /// Switches all nodes of a scene on, but for its camera where that is not wanted.
    static void Show(engine::SceneHandle scene, bool showCamera);
    static void Hide(engine::SceneHandle scene);

protected:
    void OnCreate() override { Instance = this; }

private:
    void LoadEngineScene(const std::string& path, const std::string& name);
    void OnLoaded(const std::string& name, engine::SceneHandle scene);
    engine::Routine PrepareSceneCo(std::string sceneName);
    void OnPrepared(const std::string& sceneName, engine::SceneHandle scene);
    void Close(engine::SceneHandle scene, Action closed);

    /// Callbacks that wait for scenes on their way, by the names of these.
    std::map<std::string, std::vector<Loaded>> mComing;
    std::map<std::string, std::shared_ptr<LoadTicket>> mBundles;

    /// Prepared scenes on their way, and whether they stay hidden.
    std::map<std::string, bool> sceneLoad;
    std::map<std::string, std::vector<Action>> loadedSceneFunDic;
    /// Scenes that are being closed. Until they are gone no other one is prepared.
    int mClosing = 0;

    BOOST_DESCRIBE_CLASS(SceneLoader, (Component), (), (), ())
};

}  // namespace client
