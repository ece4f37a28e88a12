/*
 * Loads, shows, hides and unloads engine scenes, and holds the bundle of each scene it loads. Load
 * gathers callbacks by scene name in mComing, gets the bundle through a LoadTicket, has the engine
 * load the scene and answers the waiting callers in OnLoaded. PrepareScene builds on Load, but
 * first waits until no scene is closing. CloseOtherScenes and UnloadAllScenes both go through
 * Close, which keeps the count for that wait in mClosing. Scenes are told apart by the last part
 * of their path, so two of them must not share it.
 */
#include "client/scenes/SceneLoader.h"

#include <algorithm>
#include <utility>

#include "client/camera/CameraManager.h"
#include "client/scenes/GameLogic.h"
#include "engine/asset/Scenes.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"

namespace client {

using engine::Node;
using engine::Ref;
using engine::SceneHandle;

namespace {

constexpr const char* StartScene = "Startup";

// "Fight/Deck" gives "Deck". Without a slash rfind returns npos, and npos + 1 wraps to 0, which
// keeps the whole string.
std::string LastPart(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

/// The scenes of the world map are kept, hidden: they take too long to load.
bool IsKept(const std::string& name) {
    return name.find("S_ZJMCD") != std::string::npos || name.find("MapWorld") != std::string::npos;
}

}  // namespace

void SceneLoader::Load(const std::string& path, Loaded loaded) {
    if (const SceneHandle scene = GetSceneByName(path); scene.IsLoaded()) return loaded(scene);
    const std::string name = LastPart(path);
    auto& waiting = mComing[name];
    waiting.push_back(std::move(loaded));
    // Only the first caller starts the loading; later ones just join the list.
    if (waiting.size() > 1) return;
    // The ticket is in mBundles before it is filled, so LoadEngineScene finds it there even if the
    // bundle is ready at once.
    const auto bundle = mBundles[name] = std::make_shared<LoadTicket>();
    *bundle = LoadTicket::Scene(Resource::GetScenePath(path), [=, this](const auto&) { LoadEngineScene(path, name); });
}

void SceneLoader::LoadEngineScene(const std::string& path, const std::string& name) {
    const auto loading = engine::LoadSceneLater("Scene/" + path);
    // The callback holds the ticket itself, so the bundle stays until the engine is through, even
    // if this loader has gone.
    loading->WhenDone([self = Ref(this), operation = loading.get(), name, bundle = mBundles[name]] {
        // The caller may have gone with the game that was left for the start-up scene.
        if (self)
            self->OnLoaded(name, operation->Result());
        else
            engine::World::Current().RemoveScene(operation->Result());
    });
}

void SceneLoader::OnLoaded(const std::string& name, SceneHandle scene) {
    // A failed load gives up its bundle, but the callers are still answered, with a scene that is
    // not loaded.
    if (!scene.IsLoaded()) mBundles.erase(name);
    // The list is taken out before the calls: a callback that loads the same name again starts a
    // new list instead of growing the one being walked.
    const auto waiting = mComing.extract(name);
    for (const Loaded& loaded : waiting.mapped()) {
        // One callback that throws must not keep the others from being answered.
        try {
            loaded(scene);
        } catch (...) {
            engine::LogCaught("scene " + name);
        }
    }
}

void SceneLoader::Unload(SceneHandle scene, Action gone) {
    const std::string name = scene.Name();
    const auto unloading = scene.IsLoaded() ? engine::UnloadSceneLater(name) : nullptr;
    // A scene that is not loaded, or that the engine does not start to unload, counts as gone at
    // once.
    if (!unloading) return gone();
    // The next one of that name may come before this one has gone, with a hold of its own.
    unloading->WhenDone([self = Ref(this), bundle = std::exchange(mBundles[name], nullptr), gone] {
        if (self) gone();
    });
}

void SceneLoader::PrepareScene(const std::string& sceneName, Action afterLoaded, bool onlyLoad) {
    const auto [coming, isFirst] = sceneLoad.try_emplace(sceneName, onlyLoad);
    if (!isFirst && SceneIsFullyLoaded(sceneName)) return afterLoaded();
    loadedSceneFunDic[sceneName].push_back(std::move(afterLoaded));
    // The flag stays true only while all callers want the scene just loaded. One call with false
    // turns it to false, and a later true does not turn it back.
    coming->second = coming->second && onlyLoad;
    if (isFirst) engine::Start(this, PrepareSceneCo(sceneName));
}

// The name is taken by value because the routine outlives the call that started it. Waiting for
// closing scenes first makes the check below see what is left after they have gone.
engine::Routine SceneLoader::PrepareSceneCo(std::string sceneName) {
    while (mClosing > 0) co_await engine::EndOfFrame();
    // Read after the wait, so that a PrepareScene call made meanwhile still counts.
    if (!sceneLoad[sceneName]) {
        GameLogic::Instance = nullptr;
        onSceneGivesWay();
    }
    const bool isLoaded = SceneIsFullyLoaded(sceneName);
    engine::LogInfo(std::string("sceneName isLoaded = ") + (isLoaded ? "True" : "False"));
    if (isLoaded) {
        sceneLoad.erase(sceneName);
        co_return;
    }
    engine::LogInfo("load scene : " + sceneName);
    Load(sceneName, [this, sceneName](SceneHandle scene) { OnPrepared(sceneName, scene); });
}

void SceneLoader::OnPrepared(const std::string& sceneName, SceneHandle scene) {
    if (sceneLoad[sceneName]) Hide(scene);
    // Extracting a name that is not there gives an empty node, whose mapped() must not be touched;
    // hence the test in the loop.
    const auto waiting = loadedSceneFunDic.extract(sceneName);
    engine::LogInfo("load scene completed : " + sceneName + " ContainsKey=" + (waiting ? "True" : "False"));
    for (const Action& action : waiting ? waiting.mapped() : std::vector<Action>()) {
        try {
            if (action) action();
        } catch (...) {
            engine::LogCaught("scene " + sceneName);
        }
    }
    // Last: an action may ask for the same scene, and is answered at once.
    sceneLoad.erase(sceneName);
}

void SceneLoader::UnloadAllScenes(Action callback) {
    std::vector<SceneHandle> scenes = engine::World::Current().Scenes();
    // Filtered before counting, because the count must equal the number of Close calls that will
    // answer.
    std::erase_if(scenes, [](SceneHandle scene) { return !scene.IsLoaded() || scene.Name() == StartScene; });
    if (scenes.empty()) return callback();
    // The full count is set before the first Close, since a kept scene answers at once. With three
    // scenes, one of them kept, it falls to 2 immediately and reaches 0 when the last of the other
    // two has gone.
    const auto left = std::make_shared<std::size_t>(scenes.size());
    for (const SceneHandle scene : scenes)
        Close(scene, [left, callback] {
            if (--*left == 0) callback();
        });
}

void SceneLoader::Close(SceneHandle scene, Action closed) {
    // The windows would be drawn over its camera, and vanish with it.
    const auto cameras = CameraManager::Instance;
    const Ref<Node> camera = CameraOf(scene);
    if (cameras && camera && cameras->HasCurCamera() && cameras->GetCurCamera() == camera->Get<engine::Camera>())
        cameras->CloseCurCamera(true);
    // A kept scene is only hidden: it stays loaded, does not enter mClosing, and closed() runs
    // before Close returns.
    if (IsKept(scene.Name())) {
        Hide(scene);
        return closed();
    }
    // Raised before Unload, which may call back at once and lower it again.
    ++mClosing;
    Unload(scene, [this, closed] {
        --mClosing;
        closed();
    });
}

void SceneLoader::OnChangeScene() {
    if (MBundleManager::Instace) MBundleManager::Instace->UnloadUnusedAssets();
    onChangeScene();
}

bool SceneLoader::CloseOtherScenes(const std::vector<std::string>& names) {
    if (names.empty()) return false;
    for (const SceneHandle scene : engine::World::Current().Scenes()) {
        const std::string own = scene.Name();
        // Names may carry folders while the engine's do not: "Fight/Deck" protects the scene
        // "Deck".
        const auto isOwn = [&](const std::string& name) { return LastPart(name) == own; };
        if (scene.IsLoaded() && own != StartScene && std::ranges::none_of(names, isOwn)) Close(scene, [] {});
    }
    // True when nothing is left to load. The other scenes may still be closing by then.
    return SceneIsFullyLoaded(names);
}

bool SceneLoader::SceneIsFullyLoaded(const std::vector<std::string>& names) {
    if (names.empty()) {
        engine::LogError("SceneIsFullyLoaded ERROR!!! needOpenScenes == null || needOpenScenes.Count == 0");
        return false;
    }
    return std::ranges::all_of(names, [](const std::string& name) { return SceneIsFullyLoaded(name); });
}

std::vector<std::string> SceneLoader::GetNeedLoadScene(const std::vector<std::string>& names) {
    if (names.empty()) engine::LogError("GetLoadScene needOpenScenes == null || needOpenScenes.Count <= 0");
    std::vector<std::string> needed;
    // The result is in reverse order: of A, B and C with B loaded, it is C, A.
    std::copy_if(names.rbegin(), names.rend(), std::back_inserter(needed),
                 [](const std::string& name) { return !SceneIsFullyLoaded(name); });
    return needed;
}

SceneHandle SceneLoader::GetSceneByName(const std::string& name) {
    return engine::World::Current().FindScene(LastPart(name));
}

void SceneLoader::OperatingSceneObjs(SceneHandle scene, const std::function<void(Ref<Node>)>& action) {
    if (!action) return engine::LogError("OperatingSceneObjs() operatingObj == null");
    for (const Ref<Node> root : scene.Roots())
        if (root) action(root);
}

Ref<Node> SceneLoader::CameraOf(SceneHandle scene) {
    // Looks at the roots themselves, not at their children; the first with a Camera is taken.
    for (const Ref<Node> root : scene.Roots())
        if (root->Get<engine::Camera>()) return root;
    return nullptr;
}

void SceneLoader::Show(SceneHandle scene, bool showCamera) {
    const Ref<Node> camera = CameraOf(scene);
    OperatingSceneObjs(scene, [&](Ref<Node> root) {
        // Without showCamera the camera's root is switched off, not just left alone. In a scene
        // that has no camera, camera is null and all roots are switched on.
        root->SetActive(showCamera || root != camera);
        if (const Ref<GameLogic> logic = root->Get<GameLogic>()) GameLogic::Instance = logic;
    });
    engine::World::Current().SetActiveScene(scene);
}

// GameLogic::Instance and the engine's active scene stay as they were; only Show changes them to
// another scene's.
void SceneLoader::Hide(SceneHandle scene) {
    OperatingSceneObjs(scene, [](Ref<Node> root) { root->SetActive(false); });
}

}  // namespace client
