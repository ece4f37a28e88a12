#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/math/Curve.h"
#include "engine/math/Types.h"
#include "engine/run/Routine.h"

namespace engine {
class Material;
class Node;
class Renderer;
class Shader;
}  // namespace engine

namespace client {

/// How an object shall look, whatever model it has just now.
struct ModelLooks {
    engine::Color tint{0, 0, 0, 1};
    float tintStrength = 0;
    /// In place of the model's own shaders; empty for none.
    std::string shader;
    bool isSilhouette = false;
};

/// Changes how one model looks, and puts its own materials back. Character shaders know these names: _AddColor and
/// _AddColorPower tint; _RimColor, _RimIntensity and the third number of _DissolveAndRimParam show while _RIMLIGHTFLASH
/// is on; the others of _DissolveAndRimParam, _BurnRamp and _DisolveGuide while _ROLEDISSOLVED is.
class ModelMaterials : public std::enable_shared_from_this<ModelMaterials> {
public:
    explicit ModelMaterials(std::shared_ptr<const ModelLooks> looks) : mLooks(std::move(looks)) {}
    /// Called once: takes over the renderers below the node, hidden ones too, and gives them the looks.
    void SetModel(const engine::Node& model);

    std::vector<engine::Ref<engine::Renderer>> Renderers() const;

    void SetTint(engine::Color tint, float strength);
    /// An unknown one changes nothing.
    void SetShader(const std::string& name);
    /// The shader that it shall have in place of its own; null for none.
    std::shared_ptr<engine::Shader> GetNowShader() const;
    void SetSilhouette(bool on);

    /// 0: its own materials; 1: the one of that name; 2: flashes as a warning until any model goes back to 0. The state
    /// that it has already changes nothing. Before the model stands, the request waits for it.
    void Change(int state, const std::string& name);

    void FlashHit();
    void DisableRimLightKeyWord();

    /// Burns away. `end` comes after the last frame, or at once when there is nothing that can burn.
    void Dissolve(std::function<void()> end);
    bool IsDissolving() const { return mDissolved != nullptr; }
    /// Makes it whole again; Dissolve does not call `end` any more.
    void StopDissolving();
    void RevertDissolvedMatData();

    /// Puts its own materials back, with the tint and the shader that it shall have.
    void RevertMat();
    /// Ends whatever runs and puts its own materials back, before the model goes.
    void RevertAll();

private:
    using Materials = std::vector<std::shared_ptr<engine::Material>>;
    struct Worn {
        engine::Ref<engine::Renderer> renderer;
        Materials own;
    };
    struct Flash {
        float seconds = 0.3f;
        float power = 0.75f;
        float intensity = 1;
        engine::Gradient color;
    };

    void ShowLooks();
    /// Visits this model's own copy of the first material of each renderer.
    template <class Action>
    void ForEachFirst(const Action& action);
    /// Copies that this model has for itself; all slots count.
    Materials Instances() const;
    static Materials Instances(const Worn& worn);
    void ShowRim(const Flash& flash, engine::Color color);
    void WearEverywhere(const std::shared_ptr<engine::Material>& material);
    void WearOwn();
    void Warn();
    void Burn(const std::shared_ptr<engine::Asset>& asset);

    static engine::Routine RunHit(std::weak_ptr<ModelMaterials> model, Flash flash);
    static engine::Routine RunWarning(std::weak_ptr<ModelMaterials> model, Materials materials);
    static engine::Routine RunDissolve(std::weak_ptr<ModelMaterials> model, Materials materials, glm::vec4 parameters);

    std::shared_ptr<const ModelLooks> mLooks;
    /// Skinned ones first.
    std::vector<Worn> mWorn;
    bool mHasSkin = false;
    int mChangeState = 0;
    /// The material that the state 1 has set.
    std::shared_ptr<engine::Material> mReplacement;
    engine::RoutineHandle mWarning, mBurning;
    /// The callback of Dissolve; empty unless it dissolves.
    std::function<void()> mDissolved;
    LoadTicket mDead;
    std::vector<LoadTicket> mLoads;
};

}  // namespace client
