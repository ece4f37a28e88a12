#pragma once

#include <cstdint>

#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class Camera;
class Material;
class MeshRenderer;
class Volume;
}  // namespace engine

namespace client {

struct LightData;
struct ShieldData;

/// The cameras of a fight. While a skill shields the fighters, their scene drops out of the picture and a coloured sky
/// takes its place. The second camera is for the other half of a split screen.
class SplitScreenCameraMgr : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::SplitScreen;
    static inline engine::Ref<SplitScreenCameraMgr> Instance;

    engine::Ref<engine::Camera> MainCamera, SecondCamera;
    /// Masks of layers: the fighters, their scene, the sky, the virtual cameras. Nothing asks for those of the second
    /// camera.
    std::uint32_t l_role = 0, l_scene = 0, l_skybox = 0, l_cam1 = 0, l_cam2 = 0;
    /// Its material has a `_Tint` and an `_Exposure`.
    engine::Ref<engine::MeshRenderer> skybox;
    /// Has the light of the fighters.
    engine::Ref<engine::Volume> replaceVolume;
    /// Parent of the models that skills bring into the scene.
    engine::Ref<engine::Node> SkillModelParent;

    /// Begins or ends a shield. Throws when its colour is none; nothing has changed then.
    void Shield(const ShieldData& data);
    void EndShield();
    /// Pop lets go of the culling mask, which a shield otherwise sets in each frame; Push takes it again.
    void Push();
    void Pop() { suspend = true; }
    void OnShieldMainScene() { EnableCamStack(); }
    void OnShowMainScene() { DisableCamStack(); }

    /// Turns the light of the fighters for a while.
    void ChangeLight(const LightData& data);
    void OnClearLight();

protected:
    void OnStart() override { Instance = this; }
    void OnLate() override;

private:
    struct Look {
        engine::Color color{0, 0, 0, 1};
        float exposure = 1;
    };

    void Recover(float seconds);
    void EnableCamStack();
    void DisableCamStack();
    void ShowLayers(std::uint32_t layers);
    void LoadSky(const std::string& name);
    void OnLoadSkyBoxBack(const engine::Material& loaded);
    Look SkyLook() const;
    void SetSky(const Look& look);
    void OnSetOverlaySkyboxAlpha(float alpha);
    void FadeColor(float seconds);
    void FadeOut(float seconds);
    engine::Routine TurnLight(float delay, glm::vec3 rotation, float time);
    void StopChangeLight();

    /// `run`: a shield is on; `bMove`: its sky fades out.
    bool run = false, suspend = false, bMove = false;
    float time = 0, RecoverTime = 2;

    /// The fade from one sky to the next; a FuseTime of 0 means none.
    Look mFrom, mTarget;
    float FuseTime = 0, CurFuseTime = 0;
    LoadTicket mSky;

    engine::RoutineHandle LightCoroutine;

    BOOST_DESCRIBE_CLASS(SplitScreenCameraMgr, (Component),
                         (MainCamera, SecondCamera, l_role, l_scene, l_skybox, l_cam1, l_cam2, skybox, replaceVolume,
                          SkillModelParent),
                         (), ())
};

}  // namespace client
