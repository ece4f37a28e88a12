/*
 * Hides other units, changes sky and light and shows extra models for a fight action, and
 * remembers what it has changed so that it can be undone. The Play methods for shields, hides and
 * models hand routines to the player with Until::FullReset; these wait out their delay and then
 * work on whatever state they find. Sky and light change at once, except for the skybox, which has
 * to load first. Models must be registered by OnInitSceneModel before a routine can show them by
 * name. GiveBack reads the members set along the way and reverses those changes.
 */
#include "client/fight/FightScene.h"

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/fight/FightAction.h"
#include "client/fight/SceneLook.h"
#include "client/objects/ObjManagerEx.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/scenes/GameLogic.h"
#include "client/tables/TableText.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/Material.h"
#include "engine/render/RenderPipeline.h"

namespace client {

using Until = FightAction::Until;

// The others.

void FightScene::PlayShield(const ShieldData& data) {
    // The routine takes a shared pointer, as its delay may outlast the object. Only a lowering is
    // noted as a fall: a raised shield has no end of its own, so by itself it leaves
    // ShieldWillFall false.
    const auto run = mAction.Order(Until::FullReset, RunShield(mAction.shared_from_this(), mAction.CurrentRun(), data));
    if (!data.isShield) AddFall(run);
}

// A hide shows the others again after its time, so the whole routine counts as a fall, from its
// delay on.
void FightScene::PlayHide(const HidePlayer& data) {
    AddFall(mAction.Order(Until::FullReset, RunHide(mAction.shared_from_this(), mAction.CurrentRun(), data)));
}

void FightScene::AddFall(engine::RoutineHandle fall) {
    // Handles of finished routines go first, so the list doesn't grow with each shield over a long
    // fight.
    std::erase_if(mFalls, [](const auto& one) { return !one.IsRunning(); });
    mFalls.push_back(std::move(fall));
}

bool FightScene::ShieldWillFall() const {
    return std::ranges::any_of(mFalls, &engine::RoutineHandle::IsRunning);
}

engine::Routine FightScene::RunShield(Player action, Run ordered, ShieldData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    // Checked after the wait, because the unit may have gone or begun something else meanwhile. A
    // run that has merely ended does not stop the shield, only one that was left.
    if (!action->Player() || ordered->phase == FightRun::Phase::Left) co_return;
    // This may be another run than the one that ordered the shield; the flag has to hold back the
    // action that is current now.
    const auto run = action->CurrentRun();
    run->bShielding = data.isShield;
    const bool isPresent = action->Tell(data.isShield ? LuaFunc::OnHideOtherPlayer : LuaFunc::OnShowOtherPlayer);
    if (data.isShield && !isPresent) co_return;
    // bShielding is already false here. It has to be, since an action does not end while it is
    // set.
    if (!data.isShield && isPresent) action->end.OnShieldOver();
    FightScene& scene = action->scene;
    scene.HideBoards(data.isShield);
    scene.mHasShield = data.isShield;
    if (const auto screens = SplitScreenCameraMgr::Instance) screens->Shield(data);
}

engine::Routine FightScene::RunHide(Player action, Run ordered, HidePlayer data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    if (!action->Player() || ordered->phase == FightRun::Phase::Left) co_return;
    const auto run = action->CurrentRun();
    run->bShielding = true;
    if (!action->Tell(LuaFunc::OnHideOtherPlayer)) co_return;
    // The time starts after the delay: with a delay of 0.5 and a time of 2, the others show again
    // 2.5 seconds after the order.
    co_await engine::Seconds(data.time);
    // The next action has shown them, and may hide them itself.
    if (run->action.expired() && !run->bShielding) co_return;
    run->bShielding = false;
    // The flag falls on the run that hid the others, but the end hears of it only if that run is
    // still the present one.
    if (action->Tell(LuaFunc::OnShowOtherPlayer) && action->IsPresent(run)) action->end.OnShieldOver();
}

void FightScene::HideBoards(bool hide) {
    mHidesBoards = hide;
    ObjManagerEx::Instance().SetFightNameBoardHide(hide);
}

// Sky and light.

void FightScene::PlaySkyAndAmbientLight(const SkyAndAmbientLightData& data) {
    // Noted before anything changes, so that GiveBack has a look to compare with and return to.
    mLook = SceneLook::Note();
    engine::RenderSettings& settings = engine::RenderPipeline::Current().settings;
    const auto parts = SplitText(data.AmbientLight, ',');
    // Fewer than three parts leave the light as it is, and parts after the third are ignored.
    // "255,51,0" gives 1, 0.2 and 0. The assignment comes after all three have been read, so a bad
    // number changes nothing.
    if (parts.size() >= 3) {
        try {
            const auto part = [&](int i) { return StrictFloat(parts[i]) / 255; };
            settings.ambientLight = {part(0), part(1), part(2), 1};
        } catch (const std::exception&) {
            Logger::Error("AmbientLight is no colour : {0}", data.AmbientLight);
        }
    }
    const std::string& name = data.skyBoxName;
    // The name is captured by value, because data belongs to the caller and may be gone when the
    // skybox arrives.
    mSky = LoadTicket("Material/SkyBox/" + name + ".mat", [this, name, &settings](const auto& asset) {
        if (!asset) return engine::LogError("SkyAndAmbientLight resObj is null ; bundle:Material/SkyBox/" + name);
        // Another action may have ended meanwhile.
        mLook = SceneLook::Note();
        settings.skybox = std::dynamic_pointer_cast<engine::Material>(asset);
    });
}

void FightScene::PlayShowMainLight(bool state) {
    mIsDark = !state;
    if (GameLogic::Instance && GameLogic::Instance->MainLight) GameLogic::Instance->MainLight->SetActive(state);
}

// Models.

void FightScene::OnInitSceneModel() {
    ReleaseSceneModels();
    for (const auto& [state, models] : mAction.Run().fightActionData->sceneModelDataList)
        for (const SceneModelData& model : models) {
            const std::string& name = model.modelName;
            // States may name the same model, and one entry and one load serve them all. The entry
            // exists before the load starts, so the callback finds it even if it runs at once.
            const auto [place, isNew] = sceneModel.try_emplace(name);
            if (!isNew) continue;
            LoadTicket load("Model/Skill/" + name,
                            [this, name](const auto& asset) { OnInitSceneModelBack(asset, name); });
            place->second.load = std::move(load);
        }
}

void FightScene::OnInitSceneModelBack(const std::shared_ptr<engine::Asset>& asset, const std::string& name) {
    if (!asset) return engine::LogError("OnInitSceneModel resObj is null ; bundle:Model/Skill/" + name);
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) return;
    const auto screens = SplitScreenCameraMgr::Instance;
    const auto model = engine::Instantiate(source->Root(), screens ? screens->SkillModelParent : nullptr);
    model->SetPosition(glm::vec3(0));
    model->SetRotation(glm::quat(1, 0, 0, 0));
    model->SetLocalScale(glm::vec3(1));
    model->SetActive(isPlayingSceneEffect);
    sceneModel[name].obj = model;
}

void FightScene::PlayShowSceneModel(const SceneModelData& data) {
    mAction.Order(Until::FullReset, RunSceneModel(mAction.shared_from_this(), data));
}

engine::Routine FightScene::RunSceneModel(Player action, SceneModelData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    action->scene.ShowSceneModel(data.modelName, true);
    co_await engine::Seconds(data.time);
    action->scene.ShowSceneModel(data.modelName, false);
}

void FightScene::ShowSceneModel(const std::string& name, bool state) {
    const auto model = sceneModel.find(name);
    if (model == sceneModel.end()) return;
    // While the model is still loading there is no node to switch, so the wish to show it is kept
    // in a flag that OnInitSceneModelBack reads.
    if (model->second.obj)
        model->second.obj->SetActive(state);
    else if (state)
        isPlayingSceneEffect = true;
}

bool FightScene::CheckHaveSceneModelPlay() const {
    return std::ranges::any_of(sceneModel, [](const auto& one) { return one.second.obj && one.second.obj->Active(); });
}

void FightScene::ReleaseSceneModels() {
    // The map is emptied before the nodes go back to the pool, so no entry here still points to a
    // released one. Entries that never got a node are just dropped.
    for (const auto& [name, model] : std::exchange(sceneModel, {}))
        if (model.obj) ComplexObjectPool::Release(model.obj);
    isPlayingSceneEffect = false;
}

// The end.

void FightScene::GiveBack() {
    ReleaseSceneModels();
    mSky = {};
    // The noted look is forgotten in any case, but the scene is set back only if that look is
    // still present. The flags below are cleared as they are used too, so a second call undoes
    // nothing twice.
    if (const auto look = std::exchange(mLook, nullptr); look && look->IsPresent()) SceneLook::GiveBack();
    if (mIsDark) PlayShowMainLight(true);
    if (mHidesBoards) HideBoards(false);
    if (std::exchange(mHasShield, false) && SplitScreenCameraMgr::Instance) SplitScreenCameraMgr::Instance->EndShield();
}

}  // namespace client
