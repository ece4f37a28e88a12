#pragma once

#include <array>
#include <memory>

#include "client/render/CustomForward.h"
#include "engine/render/RenderingLayers.h"

namespace engine {
class Material;
}

namespace client {

/// The layers and passes that the camera stack draws for a camera beside its scene. Made once and filled anew for each
/// frame.
class AdditionalCameraData {
public:
    void Reset();
    /// Above 0 the overlay sky is drawn; its own colour says how much of the scene it hides.
    void SetOverlaySkyboxAlpha(float alpha);
    void AddCustomSetting(const ICustomForward& model);
    void InsertBlur(const IInsertPost& blur);

    int AdditionalForwardsNum() const { return mForwardsNum; }
    const AddForwardsSettings& Settings(int pass) const { return mSettings[static_cast<std::size_t>(pass)]; }
    /// The blur runs before this pass; -1 for none.
    int InsertPostIndex() const { return mInsertPostIndex; }
    /// The post effects run after this pass; -1 for right after the scene.
    int FinalPostIndex() const { return mFinalPostIndex; }
    bool RenderInsertProcessing() const { return mInsertPostIndex >= 0; }
    bool RenderFinalProcessing() const { return mFinalPostIndex >= 0; }
    bool HasOverlaySkybox() const { return mHasOverlaySkybox; }

    /// Drawn over everything.
    std::shared_ptr<engine::Material> ScreenMeshMaterial;

private:
    void Grow(int count);

    int mForwardsNum = 0;
    std::array<AddForwardsSettings, engine::MostAdditionalForwards> mSettings;
    int mInsertPostIndex = -1;
    int mFinalPostIndex = -1;
    bool mHasOverlaySkybox = false;
};

}  // namespace client
