/*
 * Loads what a fight or the handbook needs ahead of time and reports when a whole batch has
 * arrived. `SetPreLoad` stores the lists and `FightResourcePreLoad` uses them up. Fight assets go
 * through `Request`, which enters them in `loadedRes` and in a batch that `Load` then starts.
 * `FightEndUnLoad` empties `loadedRes` except for the paths in `reserveRes`. Kept assets and those
 * of the handbook have lists of their own, which it does not touch, and cavaliers go straight to
 * the bundle manager.
 */
#include "client/loading/Preloads.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "client/lua/TarvoLua.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/base/Log.h"

namespace client {
namespace {

std::string ControllerPath(const std::string& name) {
    return name + ".controller";
}
std::string EffectPath(const std::string& name) {
    return "Effect_/Skill/" + name + ".prefab";
}

/// The fight actions of a controller share the last part of its name.
const FightResource& ResourcesOf(const std::string& controller) {
    // For "A/B/C" this looks up "C". Without a slash `rfind` gives `npos`, and adding 1 wraps to
    // 0, so the whole name is used.
    return TableHelper::GetFightResource(controller.substr(controller.rfind('/') + 1));
}

/// Assets: the line of the log for a missing one, and its path.
using Needed = std::vector<std::pair<std::string, std::string>>;

// Loading and unloading both build their paths here, so equal lists give equal paths. Duplicates
// stay in: an effect that occurs in two states is loaded twice and unloaded twice. An unknown
// action throws while the list is still being built, before the caller has loaded or unloaded
// anything.
Needed NeedsOfCavaliers(const Preloads::Names& controllers, const Preloads::Names& models,
                        const Preloads::Names& actions) {
    Needed needed;
    for (const std::string& model : models) {
        const std::string path = Resource::GetModelPath(model);
        needed.emplace_back("PreLoadCallCavalier resObj is null ; bundle:" + path, path);
    }
    for (const std::string& name : controllers)
        needed.emplace_back("LoadModelAnimcontroller resObj is null ; bundle:" + name, ControllerPath(name));
    for (const std::string& action : actions) {
        const auto data = TableHelper::GetFightActionData(action);
        if (!data) throw std::invalid_argument("There is no fight action " + action);
        for (const auto& [state, effects] : data->attEffectList)
            for (const int id : effects)
                if (const auto row = Table::FightEffect.Get(id); row && !row->Name.empty())
                    needed.emplace_back("LoadSkill resObj is null ; bundle:" + EffectPath(row->Name),
                                        EffectPath(row->Name));
    }
    return needed;
}

constexpr const char* MissingInFight = "FightStartPreLoad resObj is null ; bundle:";

void CallScript(const std::string& funName) {
    if (!funName.empty()) TarvoLua::instance().CallLua(funName);
}

}  // namespace

// Starts a batch and calls `done` once, when the last asset has reported. A missing asset counts
// like a found one, so a failure does not hold up the fight. An empty batch is done at once, and
// an empty `missing` turns the log off.
void Preloads::Load(const Batch& batch, const std::string& missing, std::function<void()> done) {
    if (batch.empty()) return done();
    // Batches may overlap: each counts for itself.
    const auto left = std::make_shared<std::size_t>(batch.size());
    for (const auto& asset : batch) {
        // Assets that are released meanwhile still arrive, are counted, and go with this callback.
        const auto arrive = [=](const std::shared_ptr<engine::Asset>& found) {
            asset->hasArrived = true;
            if (!found && !missing.empty()) engine::LogError(missing + asset->path);
            if (--*left == 0) done();
        };
        asset->load = LoadTicket(asset->path, arrive);
    }
}

void Preloads::Request(const std::string& path, Batch& batch) {
    // `[]` makes an empty slot for a new path, which is filled below. A known path is not put in
    // the batch, so `done` does not wait for it even if it is still on its way.
    auto& asset = loadedRes[path];
    if (asset) return;
    asset = std::make_shared<Requested>(Requested{path});
    batch.push_back(asset);
}

// Requests the attack effects of a controller. Those of a controller in `mReserveAniList` are
// reserved too, so `SetPreLoad` has to come first.
void Preloads::Preload(const std::string& aniStr, Batch& batch) {
    const bool isReserved = std::find(mReserveAniList.begin(), mReserveAniList.end(), aniStr) != mReserveAniList.end();
    for (const FightResourceData& effect : ResourcesOf(aniStr).EffList) {
        if (!effect.IsAttack || effect.Path.empty()) continue;
        const std::string path = EffectPath(effect.Path);
        if (loadedRes.contains(path)) continue;
        Request(path, batch);
        if (isReserved) reserveRes.insert(path);
    }
}

void Preloads::SetPreLoad(const Names& aniStrList, const Names& modelStrList, const Names& reserveModelList,
                          const Names& reserveAniList, const std::vector<int>& reserveSoundList,
                          const Names& reserveEffectList) {
    // The two lists replace those of an earlier call, while `reserveRes` keeps growing until
    // `FightEndUnLoad`.
    mAniStrList = aniStrList;
    mModelStrList = modelStrList;
    mReserveAniList = reserveAniList;
    // Names are turned into the same full paths that serve as keys in `loadedRes`; otherwise
    // `FightEndUnLoad` would not find them. Reserved effects are taken as they come, so they must
    // already be full paths.
    for (const std::string& name : reserveAniList) reserveRes.insert(ControllerPath(name));
    for (const std::string& name : reserveModelList) reserveRes.insert(Resource::GetModelPath(name));
    for (const int id : reserveSoundList)
        if (const auto sound = Table::Sound.Get(id)) reserveRes.insert(sound->FullPathName);
    reserveRes.insert(reserveEffectList.begin(), reserveEffectList.end());
}

void Preloads::FightResourcePreLoad(std::function<void()> action) {
    // Taking the lists out means that a second call without a new `SetPreLoad` loads nothing and
    // goes straight to `action`. Without controllers the models are dropped as well.
    const Names controllers = std::exchange(mAniStrList, {});
    const Names models = std::exchange(mModelStrList, {});
    if (controllers.empty()) {
        if (action) action();
        return;
    }
    Batch batch;
    // The kept assets join the first batch that has controllers. They are not entered in
    // `loadedRes`, so the end of a fight does not release them.
    if (mKept.empty()) {
        for (const std::string& path : mKeptPaths) mKept.push_back(std::make_shared<Requested>(Requested{path}));
        batch = mKept;
    }
    for (const std::string& name : controllers) {
        const std::string path = ControllerPath(name);
        // A known controller is passed over together with its effects.
        if (loadedRes.contains(path)) continue;
        Request(path, batch);
        // The effects of players come with the start of the fight.
        if (name.find("/Player") == std::string::npos) Preload(name, batch);
    }
    for (const std::string& name : models) Request(Resource::GetModelPath(name), batch);
    // `Load` calls `done` without a test, so an empty `action` is caught here.
    Load(batch, "[FightResourcePreLoad] obj is null; bundle: ", [action] {
        if (action) action();
    });
}

void Preloads::FightStartPreLoad(const Names& aniStrList, const std::string& funName) {
    Batch batch;
    for (const std::string& name : aniStrList) Preload(name, batch);
    // If all effects are known already, the batch is empty and the script is called at once.
    Load(batch, MissingInFight, [funName] { CallScript(funName); });
}

void Preloads::PreLoadFightSound(const std::vector<int>& soundIdList) {
    Batch batch;
    for (const int id : soundIdList)
        if (const auto sound = Table::Sound.Get(id); sound && !sound->FullPathName.empty())
            Request(sound->FullPathName, batch);
    Load(batch, MissingInFight, [] {});
}

void Preloads::PreLoadBuffEffect(const Names& effectPath) {
    Batch batch;
    for (const std::string& path : effectPath)
        if (!path.empty()) Request(path + ".prefab", batch);
    Load(batch, MissingInFight, [] {});
}

// Releases the assets of a fight. A reservation holds for one end of fight: if A is reserved now
// it stays, but it goes at the next end unless it is reserved again.
void Preloads::FightEndUnLoad() {
    std::erase_if(loadedRes, [this](const auto& entry) {
        const auto& [path, asset] = entry;
        if (!asset->hasArrived) engine::LogError("[Warning] FightEndUnLoad Resource is loading resname:" + path);
        // Reserved ones stay, and are not told again.
        asset->hasArrived = true;
        return !reserveRes.contains(path);
    });
    reserveRes.clear();
}

void Preloads::PreLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList) {
    // No handle is kept here, so the same three lists have to be given to `UnLoadCallCavalier`
    // later.
    for (const auto& [missing, path] : NeedsOfCavaliers(aniStrList, modelStrList, actionStrList))
        MBundleManager::Instace->LoadAsync(path, [missing](const auto& asset) {
            if (!asset) engine::LogError(missing);
        });
}

void Preloads::UnLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList) {
    for (const auto& [missing, path] : NeedsOfCavaliers(aniStrList, modelStrList, actionStrList))
        MBundleManager::Instace->Unload(path);
}

void Preloads::PreLoadHandBook(const Names& aniStrList, const Names& modelStrList, const std::string& funName) {
    Batch batch;
    // These bypass `loadedRes`: a path that a fight has loaded is requested again, and the end of
    // a fight does not release it.
    const auto add = [&](const std::string& path) { batch.push_back(std::make_shared<Requested>(Requested{path})); };
    for (const std::string& name : modelStrList)
        if (!name.empty()) add(Resource::GetModelPath(name));
    for (const std::string& name : aniStrList) {
        if (name.empty()) continue;
        add(ControllerPath(name));
        const FightResource& resources = ResourcesOf(name);
        const auto addAll = [&](const ResourcePaths& paths, const auto& full) {
            // The handbook takes the effects that are not attacks, the opposite of `Preload`.
            for (const FightResourceData& one : paths)
                if (!one.IsAttack && !one.Path.empty()) add(full(one.Path));
        };
        addAll(resources.EffList, EffectPath);
        addAll(resources.TextureList, [](const std::string& path) { return "Texture/Card/" + path; });
        addAll(resources.SoundList, [](const std::string& path) { return path; });
    }
    // The batch ends with this method, so `ResHandBook` is what holds the assets from here on.
    ResHandBook.insert(ResHandBook.end(), batch.begin(), batch.end());
    Load(batch, "", [funName] { CallScript(funName); });
}

}  // namespace client
