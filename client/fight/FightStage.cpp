// How actions clear the stage and dress it: the others hidden, another sky and light, models of their own.

#include "client/core/Logger.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/fight/FightAction.h"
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

// The others. Scripts hide and show them; meanwhile the action does not end.

engine::Routine FightPresentation::RunShield(Player action, ShieldData data) {
    // The delay may outlast the unit's object, so the player is held by the routine and asked for
    // its object only after the wait.
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    if (!action->Player()) co_return;
    // Taken after the delay, so the flag goes to the run that is current when the shield really
    // changes.
    const auto run = action->CurrentRun();
    run->bShielding = data.isShield;
    const bool isPresent = action->Tell(data.isShield ? LuaFunc::OnHideOtherPlayer : LuaFunc::OnShowOtherPlayer);
    // When a shield rises and the call reports the unit as no longer present, boards and cameras
    // stay untouched. A falling shield goes on regardless, so that the boards come back.
    if (data.isShield && !isPresent) co_return;
    // An action whose end was held up by the shield gives its answer now. The flag has been
    // lowered before, so it no longer counts as shielding.
    if (!data.isShield && isPresent && run->isWaitSheiding) action->PlayOverToLuaEx();
    ObjManagerEx::Instance().SetFightNameBoardHide(data.isShield);
    if (const auto screens = SplitScreenCameraMgr::Instance) screens->Shield(data);
}

// Raises and lowers the shield in one routine: with a delay of 1 and a time of 3, the others are
// hidden from second 1 to second 4. Unlike RunShield it leaves name boards and split screens
// alone.
engine::Routine FightPresentation::RunHide(Player action, HidePlayer data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    if (!action->Player()) co_return;
    const auto run = action->CurrentRun();
    run->bShielding = true;
    if (!action->Tell(LuaFunc::OnHideOtherPlayer)) co_return;
    co_await engine::Seconds(data.time);
    run->bShielding = false;
    // The run was remembered before the wait. If another has taken its place since, that one must
    // not be answered for by this hide.
    if (action->Tell(LuaFunc::OnShowOtherPlayer) && action->IsPresent(run) && run->isWaitSheiding)
        action->PlayOverToLuaEx();
}

// Calls the scripts directly instead of through a player, so the cut comes even if the unit has
// gone. A time of 0 or less calls without waiting.
engine::Routine FightPresentation::RunCut(LuaFunc cut, float time) {
    if (time > 0) co_await engine::Seconds(time);
    LuaCall::Do(cut);
}

// Sky and light.

void FightPresentation::PlaySkyAndAmbientLight(const SkyAndAmbientLightData& data) {
    engine::RenderSettings& settings = engine::RenderPipeline::Current().settings;
    const auto parts = SplitText(data.AmbientLight, ',');
    // Three parts from 0 to 255 become a colour from 0 to 1: "51,102,255" gives 0.2, 0.4 and 1.
    // With fewer parts the light stays as it is, and so it does if one of them is no number, since
    // the colour is assigned only once all three are read.
    if (parts.size() >= 3) {
        try {
            const auto part = [&](int i) { return StrictFloat(parts[i]) / 255; };
            settings.ambientLight = {part(0), part(1), part(2), 1};
        } catch (const std::exception&) {
            Logger::Error("AmbientLight is no colour : {0}", data.AmbientLight);
        }
    }
    const std::string& name = data.skyBoxName;
    // The light has changed already when the skybox arrives. If the load fails, the old skybox
    // stays with the new light.
    mSky = LoadTicket("Material/SkyBox/" + name + ".mat", [name, &settings](const auto& asset) {
        if (!asset) return engine::LogError("SkyAndAmbientLight resObj is null ; bundle:Material/SkyBox/" + name);
        settings.skybox = std::dynamic_pointer_cast<engine::Material>(asset);
    });
}

void FightPresentation::PlayShowMainLight(bool state) {
    if (GameLogic::Instance && GameLogic::Instance->MainLight) GameLogic::Instance->MainLight->SetActive(state);
}

// Models.

void FightPresentation::OnInitSceneModel() {
    // Models of the previous action go first, so that the names below start from an empty map.
    ReleaseSceneModels();
    for (const auto& [state, models] : mAction.Run().fightActionData->sceneModelDataList)
        for (const SceneModelData& model : models) {
            const std::string& name = model.modelName;
            // A name that occurs in several states gets one entry and one load. The entry has to
            // be there before the load begins, because the callback stores the node in it.
            const auto [place, isNew] = sceneModel.try_emplace(name);
            if (!isNew) continue;
            LoadTicket load("Model/Skill/" + name,
                            [this, name](const auto& asset) { OnInitSceneModelBack(asset, name); });
            place->second.load = std::move(load);
        }
}

void FightPresentation::OnInitSceneModelBack(const std::shared_ptr<engine::Asset>& asset, const std::string& name) {
    if (!asset) return engine::LogError("OnInitSceneModel resObj is null ; bundle:Model/Skill/" + name);
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    // An asset that is no template is passed over without a message; its entry stays without a
    // node, and showing it has no visible effect.
    if (!source) return;
    const auto screens = SplitScreenCameraMgr::Instance;
    const auto model = engine::Instantiate(source->Root(), screens ? screens->SkillModelParent : nullptr);
    // The place is set in world space after the parent is given, so the model stands at the origin
    // wherever the parent is.
    model->SetPosition(glm::vec3(0));
    model->SetRotation(glm::quat(1, 0, 0, 0));
    model->SetLocalScale(glm::vec3(1));
    model->SetActive(isPlayingSceneEffect);
    sceneModel[name].obj = model;
}

// The model is looked up by name at both ends of the wait, not held, so it may be released in
// between: ShowSceneModel ignores names it doesn't find.
engine::Routine FightPresentation::RunSceneModel(Player action, SceneModelData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    action->show.ShowSceneModel(data.modelName, true);
    co_await engine::Seconds(data.time);
    action->show.ShowSceneModel(data.modelName, false);
}

void FightPresentation::ShowSceneModel(const std::string& name, bool state) {
    const auto model = sceneModel.find(name);
    if (model == sceneModel.end()) return;
    if (model->second.obj)
        model->second.obj->SetActive(state);
    else if (state)
        isPlayingSceneEffect = true;
}

void FightPresentation::ReleaseSceneModels() {
    // The nodes belong to the pool again after this, so the map is emptied first. The flag is
    // cleared as well, or the next action's models would show as soon as they load.
    for (const auto& [name, model] : std::exchange(sceneModel, {}))
        if (model.obj) ComplexObjectPool::Release(model.obj);
    isPlayingSceneEffect = false;
}

}  // namespace client
