#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/math/Curve.h"
#include "engine/math/Types.h"
#include "engine/run/Routine.h"

namespace engine {
class Material;
class Node;
class Renderer;
}  // namespace engine

namespace client {

/// How an object shall look, whatever model it has just now.
struct ModelLooks {
    engine::Color tint{0, 0, 0, 1};
    float tintStrength = 0;
    /// Instead of its own; empty for none.
    std::string shader;
    bool isSilhouette = false;
};

/// Changes how one model looks, and puts its own materials back. Character shaders know these names: _AddColor and
/// _AddColorPower tint; _RimColor, _RimIntensity and the third number of _DissolveAndRimParam show while _RIMLIGHTFLASH
/// is on; the others of _DissolveAndRimParam, _BurnRamp and _DisolveGuide while _ROLEDISSOLVED is.
class ModelMaterials : public std::enable_shared_from_this<ModelMaterials> {
public:
    /// What stands below the node, also what is hidden there just now.
    explicit ModelMaterials(const engine::Node& model);

    std::vector<engine::Ref<engine::Renderer>> Renderers() const;

    void Show(const ModelLooks& looks);
    void SetTint(engine::Color tint, float strength);
    /// An unknown one changes nothing.
    void SetShader(const std::string& name);
    void SetSilhouette(bool on);

    /// 0: its own materials; 1: the one of that name; 2: flashes as a warning until any model goes back to 0. The state
    /// that it has already changes nothing.
    void Change(int state, const std::string& name);

    void FlashHit();
    void DisableRimLightKeyWord();

    /// Burns away. `mayGoOn` is asked in each frame; when it says no, the model is whole again. `end` comes after the
    /// last frame, or at once when there is nothing that can burn.
    void Dissolve(std::function<bool()> mayGoOn, std::function<void()> end);
    void RevertDissolvedMatData();

    /// Its own materials, as they were.
    void RevertMat();
    /// All of it, before the model goes.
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

    template <class Action>
    void ForEachFirst(const Action& action);
    /// Copies that this model has for itself; all slots count.
    Materials Instances() const;
    void WearEverywhere(const std::shared_ptr<engine::Material>& material);
    void Burn(const std::shared_ptr<engine::Asset>& dead, std::function<bool()> mayGoOn, std::function<void()> end);

    static engine::Routine RunHit(std::weak_ptr<ModelMaterials> model, Flash flash);
    static engine::Routine RunWarning(std::weak_ptr<ModelMaterials> model, Materials materials);
    static engine::Routine RunDissolve(Materials materials, glm::vec4 parameters, std::function<bool()> mayGoOn,
                                       std::function<void()> end);

    /// Skinned ones first.
    std::vector<Worn> mWorn;
    bool mHasSkin = false;
    int mChangeState = 0;
    engine::RoutineHandle mWarning;
    std::vector<LoadTicket> mLoads;
};

}  // namespace client
