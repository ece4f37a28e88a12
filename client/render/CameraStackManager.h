#pragma once

#include <memory>
#include <vector>

#include "client/render/AdditionalCameraData.h"
#include "client/render/VolumeManager.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Volume.h"

namespace client {

class CameraStackData;
class CameraStackFeatures;
class RoleLight;
class RoleSelfShadow;
enum class Setting;

/// Decides in each frame how the scene's camera and the one of the windows over it are drawn: with which extra passes,
/// at which size, and which of the two has the post effects. It also owns the volumes for looks that come and go.
/// Until FillResources succeeds, cameras are drawn as usual, and the setters are only remembered.
class CameraStackManager : public engine::Component {
public:
    static inline engine::Ref<CameraStackManager> Instance;
    /// Made by the root object. Takes the one of the game before away.
    static engine::Ref<CameraStackManager> RuntimeInitializeModule();

    /// Does nothing when a part of the data is missing.
    void FillResources(const std::shared_ptr<CameraStackData>& data);

    /// Registers what draws itself between widgets, once. Destroyed ones are dropped.
    template <class T>
    void AddForward(T& model) {
        Join<ICustomForward>(mForwards, {&model, &model});
    }
    void RemoveForward(const ICustomForward& model) { Leave(mForwards, model); }
    template <class T>
    void AddPost(T& blur) {
        Join<IInsertPost>(mBlurs, {&blur, &blur});
    }
    void RemovePost(const IInsertPost& blur) { Leave(mBlurs, blur); }

    /// Blurs the picture away from a point in 0..1, at once.
    void QuickRadialBlur(float blurRadius, float startRadius, float x, float y);
    /// Blurs over some time, from the radius that was applied last.
    void OnPlayRadialBlur(float fuseTime, float blurRadius, float startRadius, float x, float y);
    void OnResetRadialBlur() { OnPlayRadialBlur(0, 0, 0, 0.5f, 0.5f); }

    /// Switches the look of memories, which is CameraStackData::memoryProfile.
    void SetMemoryFormatEnable(bool enable);
    void DistortionFlag(bool enable);

    // The light of the models in windows; angles as in RoleLight.

    void SetUIRoleLight(engine::Color light, engine::Color ambient, glm::vec3 lightRotation);
    void SetUIRoleShadow(engine::Color shadow, glm::vec3 shadowRotation, glm::vec3 selfShadowRotation,
                         float shadowStart);

    /// A component of the volume for passing looks, with all its values overridden.
    template <class T>
    std::shared_ptr<T> GetPostSetting() {
        return GeneralVolume().Profile()->template Add<T>(true);
    }

    bool RenderPostProcessing() const;
    /// Whether any camera of the frame that is being drawn has post effects; false between frames.
    bool HasPostEffects() const;

    /// How much of the scene the sky hides.
    float OverlaySkyboxAlpha = 0;
    /// Drawn over the whole picture of the scene.
    std::shared_ptr<engine::Material> ScreenMeshMaterial;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    /// A component that draws itself between widgets, or blurs what lies below it, and its interface for that.
    template <class T>
    struct Guest {
        engine::Ref<engine::Component> component;
        T* asked;
        bool isReported = false;
    };
    template <class T>
    static void Join(std::vector<Guest<T>>& guests, Guest<T> guest) {
        Leave(guests, *guest.asked);
        guests.push_back(guest);
    }
    template <class T>
    static void Leave(std::vector<Guest<T>>& guests, const T& asked) {
        std::erase_if(guests, [&](const Guest<T>& guest) { return guest.asked == &asked; });
    }

    /// The scene's camera, or the one over it.
    struct Side {
        std::shared_ptr<engine::ForwardRenderer> renderer;
        std::shared_ptr<CameraStackFeatures> features;
        AdditionalCameraData wanted;
        /// The camera of this frame.
        engine::Ref<engine::Camera> camera;
        engine::Ref<engine::CameraPipelineData> data;
        /// The camera that was given our renderer, until another one is chosen.
        engine::Ref<engine::CameraPipelineData> dressed;
    };

    void OnSetting(Setting what, float value);
    void Build(Side& side, const CameraStackData& data);
    void BeginFrame(const engine::RenderPipeline::Cameras& cameras);
    void FindCameras(const engine::RenderPipeline::Cameras& cameras);
    void Prepare(Side& side, bool isBase);
    static void ReportHidden(Guest<ICustomForward>& guest);
    void SetLowerSize();
    void DividePost();
    void BeginCamera(const engine::Camera& camera);
    void EndFrame();
    void MoveRadialBlur();
    engine::Volume& GeneralVolume();

    bool mIsReady = false;
    Side mBase, mOverlay;
    std::uint32_t mBaseVolumes = 0, mOverlayVolumes = 0;
    std::vector<Guest<ICustomForward>> mForwards;
    std::vector<Guest<IInsertPost>> mBlurs;

    // Settings of the player.
    bool mHdr = true, mColorGrading = true, mAntiAliasing = true;
    bool mRequiresColorTexture = false, mRequiresDepthTexture = false;
    int mHalfHeight = 720;
    bool mHalfResolution = false;

    RuntimeVolume mMemoryFormat, mUiLight, mDistortion;
    std::shared_ptr<RoleLight> mRoleLight;
    std::shared_ptr<RoleSelfShadow> mSelfShadow;
    engine::Ref<engine::Volume> mGeneral;
    bool mMemoryFormatEnabled = false;

    struct Blur {
        float radius = 0, start = 0, x = 0.5f, y = 0.5f;
    };
    /// The goal of the blur, and its present state.
    Blur mWantedBlur;
    float mBlurRadius = 0;
    float mBlurTime = 0, mPastTime = 0;

    BOOST_DESCRIBE_CLASS(CameraStackManager, (Component), (OverlaySkyboxAlpha), (), ())
};

}  // namespace client
