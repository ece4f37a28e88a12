/*
 * Dresses the renderers of one model in tints, shaders, replacement materials, flashes and a
 * burning end, and puts the model's own materials back. SetModel notes the shared materials of
 * each renderer before anything is changed; WearOwn restores exactly those, and RevertMat then
 * lays the lasting looks over them again. The effects over time are static routines that hold the
 * model weakly, and warnings also obey flags in RoleFightEffect that all models share. RevertAll
 * has to come before the model is destroyed.
 */
#include "client/objects/ModelMaterials.h"

#include <utility>

#include "client/core/CoroutineMgr.h"
#include "client/core/GameSetting.h"
#include "client/objects/RoleFightEffect.h"
#include "client/render/ShadowBox.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/WarmUp.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

using engine::Material;
using engine::PropertyId;

const PropertyId AddColor = "_AddColor", AddColorPower = "_AddColorPower", RimColor = "_RimColor",
                 RimIntensity = "_RimIntensity", DissolveAndRim = "_DissolveAndRimParam", BurnRamp = "_BurnRamp",
                 DissolveGuide = "_DisolveGuide", MaskClip = "_MaskClipValue", BurnRange = "_BurnRange";
constexpr const char *RimKeyword = "_RIMLIGHTFLASH", *DissolveKeyword = "_ROLEDISSOLVED";

constexpr const char* Folder = "Material/";
constexpr float DissolveSeconds = 1.5f;

engine::RoutineHandle Start(engine::Routine routine) {
    const auto host = CoroutineMgr::Instance;
    return host ? engine::Start(host->Obj, std::move(routine)) : engine::RoutineHandle();
}

/// Lights the edges, as far as the material's shader knows how.
void SetRim(Material& material, float power, float intensity) {
    material.SetKeyword(RimKeyword, true);
    if (material.HasProperty(DissolveAndRim)) {
        // The other three numbers belong to the dissolve, so the vector is read first and only its
        // third part replaced.
        glm::vec4 parameters = material.GetVector(DissolveAndRim);
        parameters.z = power;
        material.SetVector(DissolveAndRim, parameters);
    }
    if (material.HasProperty(RimIntensity)) material.SetFloat(RimIntensity, intensity);
}

void SetWarningRim(const std::vector<std::shared_ptr<Material>>& materials, const RoleFightEffect& settings) {
    for (const auto& material : materials) SetRim(*material, settings.warningRimPower, settings.warningColorIntensity);
}

void SetDissolved(const std::vector<std::shared_ptr<Material>>& materials, bool on) {
    for (const auto& material : materials) {
        material->SetKeyword(DissolveKeyword, on);
        for (const char* pass : {"Outline", "ShadowCaster"}) material->SetPassEnabled(pass, !on);
    }
}

/// Better now than at its first hit. Who dies under it flashes and dissolves.
void WarmUp(const std::shared_ptr<Material>& worn, engine::VertexForm form) {
    const auto prepare = [&](auto... more) {
        engine::WarmUpLater({{worn, form, {RimKeyword, DissolveKeyword, more...}},
                             {worn, form, {DissolveKeyword, more...}},
                             {worn, form, {RimKeyword, more...}}});
    };
    prepare();
    // The finer shadow on itself waits for its programs, and would go out at the first hit.
    if (GameSetting::PerOBjShadow()) prepare(ShadowBox::SelfShadowKeyword);
}

/// Looks among the engine's own shaders, then in the content. Null for an unknown name, or an empty one.
std::shared_ptr<engine::Shader> FindShader(const std::string& name, std::vector<LoadTicket>& loads) {
    if (name.empty()) return nullptr;
    if (auto shader = engine::Shader::BuiltIn(name)) return shader;
    const std::string path = "Shader/" + name + ".shader";
    if (!MBundleManager::Instace || !MBundleManager::Instace->ContainsRes(path)) return nullptr;
    std::shared_ptr<engine::Shader> shader;
    // The callback writes to a local by reference, so it has to run before Now returns. The ticket
    // goes to the caller, who decides how long the load is held.
    loads.push_back(
        LoadTicket::Now(path, [&](const auto& asset) { shader = std::dynamic_pointer_cast<engine::Shader>(asset); }));
    return shader;
}

}  // namespace

void ModelMaterials::SetModel(const engine::Node& model) {
    const auto add = [this](const auto& renderers) {
        for (const auto& renderer : renderers) {
            renderer->receivesShadows = false;
            Worn& worn = mWorn.emplace_back(Worn{renderer, {}});
            for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
                worn.own.push_back(renderer->SharedMaterial(slot));
            for (const auto& material : worn.own) WarmUp(material, renderer->Vertices());
        }
    };
    add(model.GetAllBelow<engine::SkinnedMeshRenderer>(engine::Search::All));
    mHasSkin = !mWorn.empty();
    add(model.GetAllBelow<engine::MeshRenderer>(engine::Search::All));

    // A replacement covers the looks, so it comes after them. A warning asked for before the model
    // stood has been running without materials; Warn stops it and starts one with the copies that
    // exist now.
    ShowLooks();
    WearEverywhere(mReplacement);
    if (mChangeState == 2) Warn();
}

std::vector<engine::Ref<engine::Renderer>> ModelMaterials::Renderers() const {
    std::vector<engine::Ref<engine::Renderer>> all;
    for (const Worn& worn : mWorn)
        if (worn.renderer) all.push_back(worn.renderer);
    return all;
}

template <class Action>
void ModelMaterials::ForEachFirst(const Action& action) {
    for (const Worn& worn : mWorn) {
        if (!worn.renderer) continue;
        if (const auto material = worn.renderer->OwnMaterial())
            action(*material);
        else
            engine::LogError("material is null");
    }
}

ModelMaterials::Materials ModelMaterials::Instances(const Worn& worn) {
    Materials all;
    for (int slot = 0; worn.renderer && slot < worn.renderer->MaterialCount(); ++slot)
        if (auto material = worn.renderer->OwnMaterial(slot)) all.push_back(std::move(material));
    return all;
}

ModelMaterials::Materials ModelMaterials::Instances() const {
    Materials all;
    for (const Worn& worn : mWorn) std::ranges::move(Instances(worn), std::back_inserter(all));
    return all;
}

// Lasting changes.

void ModelMaterials::ShowLooks() {
    // ModelDataEx lets a tint and a shader exclude each other, so one branch is enough. The
    // silhouette replaces whole materials and therefore comes last. Only true is passed on: false
    // would lead through RevertMat back to here.
    if (mLooks->tintStrength != 0)
        SetTint(mLooks->tint, mLooks->tintStrength);
    else
        SetShader(mLooks->shader);
    if (mLooks->isSilhouette) SetSilhouette(true);
}

void ModelMaterials::SetTint(engine::Color tint, float strength) {
    ForEachFirst([&](Material& material) {
        if (strength != 0) material.SetColor(AddColor, tint);
        material.SetFloat(AddColorPower, strength);
    });
}

void ModelMaterials::SetShader(const std::string& name) {
    if (const auto shader = FindShader(name, mLoads))
        ForEachFirst([&](Material& material) { material.SetShader(shader); });
}

std::shared_ptr<engine::Shader> ModelMaterials::GetNowShader() const {
    std::vector<LoadTicket> loads;
    return FindShader(mLooks->shader, loads);
}

void ModelMaterials::SetSilhouette(bool on) {
    if (!on) return RevertMat();
    mLoads.push_back(LoadTicket::Now(std::string(Folder) + "Men_In_Black.mat", [this](const auto& asset) {
        if (!asset) engine::LogError("CallChangeMaterial resObj is null ; bundle:Material/ Men_In_Black.mat");
        WearEverywhere(std::dynamic_pointer_cast<Material>(asset));
    }));
}

void ModelMaterials::WearEverywhere(const std::shared_ptr<Material>& material) {
    if (!material) return;
    for (const Worn& worn : mWorn)
        if (worn.renderer) worn.renderer->SetSharedMaterial(material);
}

void ModelMaterials::WearOwn() {
    for (const Worn& worn : mWorn)
        if (worn.renderer) worn.renderer->SetSharedMaterials(worn.own);
}

void ModelMaterials::RevertMat() {
    mReplacement = nullptr;
    WearOwn();
    ShowLooks();
}

// StopDissolving resets the copies that are worn now, so it comes before WearOwn, and both need
// mWorn. A hit flash is not stopped, but after the clear it finds no renderer to change.
void ModelMaterials::RevertAll() {
    mWarning.Stop();
    StopDissolving();
    WearOwn();
    mWorn.clear();
}

void ModelMaterials::Change(int state, const std::string& name) {
    // The number alone is compared: Change(1, A) followed by Change(1, B) keeps A. To get B, go
    // through 0 first.
    if (state == std::exchange(mChangeState, state)) return;
    if (state == 0) {
        // The flag is shared, so this ends the warnings of all models; the others tidy up at the
        // end of RunWarning.
        RoleFightEffect::warningSignOnLoop = false;
        return RevertMat();
    }
    if (state == 2) {
        RoleFightEffect::warningSignOnLoop = true;
        return Warn();
    }
    const std::string path = Folder + name + ".mat";
    mLoads.emplace_back(path, [this, path, state](const auto& asset) {
        if (!asset) return engine::LogError("ChangeObjMaterial resObj is null ; bundle:" + path);
        // The state may have gone back to 0 during the load, and the late material must not be
        // worn then. Numbers other than 1 load a material but do not wear it.
        if (mChangeState == 0 || state != 1) return;
        mReplacement = std::dynamic_pointer_cast<Material>(asset);
        WearEverywhere(mReplacement);
    });
}

// Flashes.

void ModelMaterials::Warn() {
    mWarning.Stop();
    mWarning = Start(RunWarning(weak_from_this(), Instances()));
}

// One round of the outer loop is one flash and the pause after it. The flag and the settings are
// tested again after the waits, since either can be gone by then. With a flashTime of 0.5 and
// frames of 0.1 the first colour is read at 0.2, the next at 0.4.
engine::Routine ModelMaterials::RunWarning(std::weak_ptr<ModelMaterials> model, Materials materials) {
    while (RoleFightEffect::warningSignOnLoop && RoleFightEffect::instance) {
        // A hit in between has changed them.
        SetWarningRim(materials, *RoleFightEffect::instance);
        const float total = RoleFightEffect::instance->flashTime, pause = RoleFightEffect::instance->flashStepTime;
        float rest = total;
        while (rest > 0 && RoleFightEffect::warningSignOnLoop && RoleFightEffect::instance) {
            // A hit writes its own edge light and colour to the model's materials and switches the
            // keyword off when it ends. So the warning waits, sets its values again and starts the
            // flash from the beginning.
            if (RoleFightEffect::isPauseWarningSign) {
                co_await engine::Until([] { return !RoleFightEffect::isPauseWarningSign; });
                if (!RoleFightEffect::warningSignOnLoop) break;
                if (RoleFightEffect::instance) SetWarningRim(materials, *RoleFightEffect::instance);
                rest = total;
                co_await engine::Seconds(pause);
                continue;
            }
            rest -= engine::Time().delta;
            const engine::Color color = RoleFightEffect::instance->warningColor.At(1 - rest / total);
            for (const auto& material : materials) material->SetColor(RimColor, color);
            co_await engine::NextFrame();
        }
        if (!RoleFightEffect::warningSignOnLoop) break;
        co_await engine::Seconds(pause);
    }
    const auto shown = model.lock();
    if (!shown || shown->mChangeState != 2) co_return;
    // Another model has ended all warnings: the object can be warned of again.
    shown->mChangeState = 0;
    shown->RevertMat();
}

void ModelMaterials::FlashHit() {
    Flash flash;
    if (const auto settings = RoleFightEffect::instance)
        flash = {settings->totalTime, settings->rimPower, settings->colorIntensity, settings->rimColor};
    Start(RunHit(weak_from_this(), flash));
}

engine::Routine ModelMaterials::RunHit(std::weak_ptr<ModelMaterials> model, Flash flash) {
    RoleFightEffect::isPauseWarningSign = true;
    for (float rest = flash.seconds; rest > 0;) {
        rest -= engine::Time().delta;
        // Locked anew each frame and let go before the wait, so the flash does not keep a removed
        // model alive. With 0.3 seconds and frames of 0.1 the gradient is read at about 0.33, 0.67
        // and 1.
        if (const auto shown = model.lock()) shown->ShowRim(flash, flash.color.At(1 - rest / flash.seconds));
        co_await engine::NextFrame();
    }
    if (const auto shown = model.lock()) shown->DisableRimLightKeyWord();
    // Cleared even if the model has gone, as the warnings of other models wait for it.
    RoleFightEffect::isPauseWarningSign = false;
}

/// A material without such edges also keeps those behind it in its renderer from flashing.
void ModelMaterials::ShowRim(const Flash& flash, engine::Color color) {
    for (const Worn& worn : mWorn)
        for (const auto& material : Instances(worn)) {
            if (!material->HasProperty(RimColor)) break;
            SetRim(*material, flash.power, flash.intensity);
            material->SetColor(RimColor, color);
        }
}

void ModelMaterials::DisableRimLightKeyWord() {
    for (const auto& material : Instances()) material->SetKeyword(RimKeyword, false);
}

// The end.

void ModelMaterials::Dissolve(std::function<void()> end) {
    // The callback doubles as the mark that the model dissolves, so it must not be empty, and it
    // is stored before the load that leads to Burn begins. A second call meanwhile is ignored
    // together with its callback.
    if (IsDissolving()) return;
    mDissolved = std::move(end);
    mDead = LoadTicket(std::string(Folder) + "Dead.mat", [this](const auto& asset) { Burn(asset); });
}

void ModelMaterials::StopDissolving() {
    // Without a callback nothing burns and nothing needs to be undone. Dropping the ticket covers
    // a load that is still on its way, stopping the routine covers a burning that has begun.
    if (!std::exchange(mDissolved, {})) return;
    mDead = {};
    mBurning.Stop();
    RevertDissolvedMatData();
}

void ModelMaterials::Burn(const std::shared_ptr<engine::Asset>& asset) {
    const auto dead = std::dynamic_pointer_cast<Material>(asset);
    if (!asset)
        engine::LogError("Dead.mat Load Error");
    else if (!dead && mHasSkin)
        engine::LogError("Dead.mat Load Error !!! Load name = " + asset->AssetName());
    // Nothing can burn, so the end comes now. The callback is moved out before it is called: if it
    // leads back to StopDissolving, that finds nothing to do.
    if (!dead || !mHasSkin) return std::exchange(mDissolved, {})();

    Materials materials = Instances();
    for (const auto& material : materials)
        for (const PropertyId texture : {BurnRamp, DissolveGuide})
            if (material->HasProperty(texture) && dead->HasProperty(texture))
                material->SetTexture(texture, dead->GetTexture(texture));
    SetDissolved(materials, true);
    // The second number is the progress, which RunDissolve moves. The third is the one that SetRim
    // writes, so the power of a hit is set back to 0 while the model burns.
    const glm::vec4 parameters(dead->GetFloat(MaskClip), 0, 0, dead->GetFloat(BurnRange));
    mBurning = Start(RunDissolve(weak_from_this(), std::move(materials), parameters));
}

engine::Routine ModelMaterials::RunDissolve(std::weak_ptr<ModelMaterials> model, Materials materials,
                                            glm::vec4 parameters) {
    // With 0.9 of the 1.5 seconds left the progress is 1 - 0.9 / 1.5 = 0.4. The wait is the step
    // of the loop, so the last value also stands for a frame before the materials are restored.
    for (float rest = DissolveSeconds; rest > 0; co_await engine::NextFrame()) {
        rest -= engine::Time().delta;
        parameters.y = 1 - rest / DissolveSeconds;
        for (const auto& material : materials) material->SetVector(DissolveAndRim, parameters);
    }
    SetDissolved(materials, false);
    // mDissolved is already empty when the callback runs; otherwise a callback that leads to
    // StopDissolving would stop this very routine from inside.
    if (const auto gone = model.lock()) std::exchange(gone->mDissolved, {})();
}

void ModelMaterials::RevertDissolvedMatData() {
    SetDissolved(Instances(), false);
}

}  // namespace client
