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
FightResource ResourcesOf(const std::string& controller) {
    return TableHelper::GetFightResource(controller.substr(controller.rfind('/') + 1));
}

/// What is told of a missing asset, and its path.
using Needed = std::vector<std::pair<std::string, std::string>>;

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

void CallScript(const std::string& funName) {
    if (!funName.empty()) TarvoLua::instance().CallLua(funName);
}

}  // namespace

void Preloads::LoadAll(const Names& paths, const Arrived& arrived, std::function<void()> done) {
    if (paths.empty()) return done();
    // Batches may overlap: each counts for itself.
    const auto left = std::make_shared<std::size_t>(paths.size());
    for (const std::string& path : paths)
        MBundleManager::Instace->LoadAsync(path,
                                           [path, arrived, done, left](const std::shared_ptr<engine::Asset>& asset) {
                                               arrived(path, asset != nullptr);
                                               if (--*left == 0) done();
                                           });
}

void Preloads::LoadFightBatch(const Names& paths, const std::string& missing, std::function<void()> done) {
    const auto arrived = [loaded = loadedRes, batch = mBatch, missing](const std::string& path, bool isFound) {
        // A fight may have ended meanwhile: then the path is not held any more, or by a later batch.
        const auto requested = loaded->find(path);
        if (requested != loaded->end() && requested->second.batch == batch)
            requested->second.state = LoadState::STATE_LOADED;
        if (!isFound) engine::LogError(missing + path);
    };
    LoadAll(paths, arrived, std::move(done));
}

void Preloads::Request(const std::string& path, Names& batch) {
    if (loadedRes->try_emplace(path, Requested{LoadState::STATE_LOADING, mBatch}).second) batch.push_back(path);
}

void Preloads::Preload(const std::string& aniStr, Names& batch) {
    const bool isReserved = std::find(mReserveAniList.begin(), mReserveAniList.end(), aniStr) != mReserveAniList.end();
    for (const FightResourceData& effect : ResourcesOf(aniStr).EffList) {
        if (!effect.IsAttack || effect.Path.empty()) continue;
        const std::string path = EffectPath(effect.Path);
        if (loadedRes->contains(path)) continue;
        Request(path, batch);
        if (isReserved) reserveRes.insert(path);
    }
}

void Preloads::SetPreLoad(const Names& aniStrList, const Names& modelStrList, const Names& reserveModelList,
                          const Names& reserveAniList, const std::vector<int>& reserveSoundList,
                          const Names& reserveEffectList) {
    mAniStrList = aniStrList;
    mModelStrList = modelStrList;
    mReserveAniList = reserveAniList;
    for (const std::string& name : reserveAniList) reserveRes.insert(ControllerPath(name));
    for (const std::string& name : reserveModelList) reserveRes.insert(Resource::GetModelPath(name));
    for (const int id : reserveSoundList)
        if (const auto sound = Table::Sound.Get(id)) reserveRes.insert(sound->FullPathName);
    reserveRes.insert(reserveEffectList.begin(), reserveEffectList.end());
}

void Preloads::FightResourcePreLoad(std::function<void()> action) {
    const Names controllers = std::exchange(mAniStrList, {});
    const Names models = std::exchange(mModelStrList, {});
    if (controllers.empty()) {
        if (action) action();
        return;
    }
    ++mBatch;
    Names batch = std::exchange(mKept, {});
    for (const std::string& name : controllers) {
        const std::string path = ControllerPath(name);
        if (loadedRes->contains(path)) continue;
        Request(path, batch);
        // The effects of players come with the start of the fight.
        if (name.find("/Player") == std::string::npos) Preload(name, batch);
    }
    for (const std::string& name : models) Request(Resource::GetModelPath(name), batch);
    LoadFightBatch(batch, "[FightResourcePreLoad] obj is null; bundle: ", [action] {
        if (action) action();
    });
}

void Preloads::FightStartPreLoad(const Names& aniStrList, const std::string& funName) {
    ++mBatch;
    Names batch;
    for (const std::string& name : aniStrList) Preload(name, batch);
    LoadFightBatch(batch, "FightStartPreLoad resObj is null ; bundle:", [funName] { CallScript(funName); });
}

void Preloads::FightEndUnLoad() {
    for (auto entry = loadedRes->begin(); entry != loadedRes->end();) {
        if (entry->second.state == LoadState::STATE_LOADING)
            engine::LogError("[Warning] FightEndUnLoad Resource is loading resname:" + entry->first);
        if (reserveRes.contains(entry->first)) {
            entry->second.state = LoadState::STATE_LOADED;
            ++entry;
        } else {
            MBundleManager::Instace->Unload(entry->first);
            entry = loadedRes->erase(entry);
        }
    }
    reserveRes.clear();
}

void Preloads::PreLoadCallCavalier(const Names& aniStrList, const Names& modelStrList, const Names& actionStrList) {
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
    ResHandBook.clear();
    for (const std::string& name : modelStrList)
        if (!name.empty()) ResHandBook.push_back(Resource::GetModelPath(name));
    for (const std::string& name : aniStrList) {
        if (name.empty()) continue;
        ResHandBook.push_back(ControllerPath(name));
        const FightResource resources = ResourcesOf(name);
        const auto add = [this](const ResourcePaths& paths, const auto& full) {
            for (const FightResourceData& one : paths)
                if (!one.IsAttack && !one.Path.empty()) ResHandBook.push_back(full(one.Path));
        };
        add(resources.EffList, EffectPath);
        add(resources.TextureList, [](const std::string& path) { return "Texture/Card/" + path; });
        add(resources.SoundList, [](const std::string& path) { return path; });
    }
    const Names batch = ResHandBook;
    LoadAll(
        batch, [](const std::string&, bool) {}, [funName] { CallScript(funName); });
}

void Preloads::UnLoadLoadHandBook() {
    for (const std::string& path : std::exchange(ResHandBook, {})) MBundleManager::Instace->Unload(path);
}

}  // namespace client
