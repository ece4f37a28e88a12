/*
 * Copies what one camera draws into two textures, one at each of two pipeline events, and holds
 * its look still meanwhile. StartCapture registers for both events; the first finished picture
 * ends the listening, while textures and look stay until EndCapture.
 */
#include "client/render/CaptureBase.h"

#include <bit>

#include "client/render/VolumeManager.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Texture.h"
#include "engine/render/Volume.h"

namespace client {

using engine::RenderPipeline;
using engine::TextureFormat;

// Without a camera, a capture that is already there stays untouched. Otherwise it is ended first,
// which also sets mIsDone, so the flag is cleared only afterwards.
void CaptureBase::StartCapture(engine::Ref<engine::Camera> camera) {
    if (!camera) return;
    EndCapture();
    mCamera = camera;
    mIsDone = false;
    FreezeLook();
    const glm::ivec2 size = camera->PixelSize();
    const bool isBright = camera->allowHdr && engine::RenderDevice::Current().HasFloatTargets();
    mTexture = std::make_shared<engine::RenderTexture>(size.x, size.y, 0,
                                                       isBright ? TextureFormat::Rgb11Float : TextureFormat::Rgba8);
    mFinished = std::make_shared<engine::RenderTexture>(size.x, size.y);
    RenderPipeline& pipeline = RenderPipeline::Current();
    using Picture = std::shared_ptr<engine::Texture>;
    pipeline.onCapture.Add(this, [this, &pipeline](const engine::Camera& drawn, const Picture& picture) {
        // The events come for other cameras too.
        if (mCamera != drawn) return;
        // A camera has a look only from its first frame on.
        if (!mLook) FreezeLook();
        pipeline.Context().Blit(picture, mTexture);
    });
    pipeline.onPicture.Add(this, [this, &pipeline](const engine::Camera& drawn, const Picture& picture) {
        if (mCamera != drawn) return;
        pipeline.Context().Blit(picture, mFinished);
        mIsDone = true;
        StopListening();
    });
}

void CaptureBase::StopListening() {
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!pipeline) return;
    pipeline->onCapture.Remove(this);
    pipeline->onPicture.Remove(this);
}

void CaptureBase::FreezeLook() {
    constexpr float priority = 999;
    const auto data = mCamera->GetNode().Get<engine::CameraPipelineData>();
    // An empty mask has no highest layer to put the volume on.
    if (!data || !data->volumeLayerMask) return;
    // Grabbed before the new volume exists, so that it cannot find itself.
    const auto grabbed = VolumeManager::GrabComponents(mCamera->GetNode(), data->volumeLayerMask);
    // The highest layer of the mask, which the camera is sure to look at: 0b0110 gives layer 2.
    mLook = VolumeManager::QuickVolume(std::bit_width(data->volumeLayerMask) - 1, priority);
    for (const auto& [type, component] : grabbed) {
        const auto copy = component->Copy();
        // Otherwise values that were not overridden could still come from other volumes and
        // change.
        copy->SetAllOverrides(true);
        mLook->Profile()->components.push_back(copy);
    }
}

void CaptureBase::CheckCapture() const {
    // Silent after EndCapture, which clears the camera but sets mIsDone.
    if (!mIsDone && !mCamera) engine::LogError("抓屏镜头已经被销毁");
}

void CaptureBase::EndCapture() {
    StopListening();
    VolumeManager::DestroyVolume(mLook);
    mTexture.reset();
    mFinished.reset();
    mCamera = nullptr;
    mIsDone = true;
}

}  // namespace client
