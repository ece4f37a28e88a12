/*
 * Changes offsets, colours and numbers of materials as time passes. UVAnimation and
 * RenderMaterilAnimate move a texture frame by frame, and UVColorAnimation follows the stages of
 * EffectLife. TextureUvUpdate does not count time itself: it hands on what SetShowTime is given,
 * through a list that all its instances share.
 */
#include "client/render/MaterialAnimations.h"

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Renderer.h"
#include "engine/run/Clock.h"

namespace client {

void UVAnimation::OnFrame() {
    const auto renderer = GetNode().Get<engine::Renderer>();
    // The renderer may never have been seen yet.
    if (!renderer || !renderer->IsVisible()) return;
    // The offset is worked out from the clock, not summed up, so a pause out of sight loses
    // nothing: SpeedX 0.5 gives 5 after 10 seconds.
    if (const auto material = renderer->OwnMaterial())
        material->SetTextureOffset("_MainTex", engine::Time().game * glm::dvec2(SpeedX, SpeedY));
}

void UVColorAnimation::OnEnable() {
    BeginLife();
    // Hidden during StartDelay; the first Apply switches the renderer on again.
    if (const auto renderer = GetNode().Get<engine::Renderer>()) renderer->SetEnabled(false);
}

void UVColorAnimation::OnFrame() {
    const Stage stage = Advance();
    if (stage == Stage::Waiting) return;
    // Once the life is over the progress is set to 1, so the end values are reached however long
    // the last frame was. Progress would not do here: with Loop, Advance has already put the time
    // back to 0.
    Apply(stage == Stage::Living ? Progress() : 1);
    if (stage == Stage::Over && !Loop && DisableAfterFinished) SetEnabled(false);
}

void UVColorAnimation::Apply(float progress) {
    EffectLife::Apply(progress);
    if (UseUOffsetOverLifetime) mOffset.x = UOffsetOverLifetime.At(progress);
    if (UseVOffsetOverLifetime) mOffset.y = VOffsetOverLifetime.At(progress);
    const auto renderer = GetNode().Get<engine::Renderer>();
    if (!renderer) return;
    renderer->SetEnabled(true);
    if (const auto material = renderer->OwnMaterial()) {
        material->SetTextureOffset(TextureName, mOffset);
        material->SetColor(ColorName, CurrentColor());
    }
}

void TextureUvUpdate::OnStart() {
    if (!material) return engine::LogError("TextureUvUpdate Material mising");
    sLiving.push_back(this);
    // One that starts late takes over the time that was set last.
    if (sShowTime) SetTime(*sShowTime);
}

void TextureUvUpdate::OnDestroy() {
    std::erase(sLiving, engine::Ref<TextureUvUpdate>(this));
}

void TextureUvUpdate::SetTime(float time) {
    if (material) material->SetFloat("_mTime", time);
}

void TextureUvUpdate::SetShowTime(float time) {
    sShowTime = time;
    for (const auto& update : sLiving)
        if (update) update->SetTime(time);
}

void RenderMaterilAnimate::OnEnable() {
    if (mCol < 0) mCol = ImageCols - 1;
    ShowNext();
}

void RenderMaterilAnimate::OnFrame() {
    mTime += engine::Time().delta;
    if (mTime >= 1 / fps) ShowNext();
}

void RenderMaterilAnimate::ShowNext() {
    mTime = 0;
    // mRow runs along x and mCol along y, counting down. With 4 by 4 pictures, (3, 3) is followed
    // by (0, 2), and (3, 0) by (0, 3).
    if (mRow > ImageRows - 1) {
        mRow = 0;
        --mCol;
    }
    if (mCol < 0) mCol = ImageCols - 1;
    const auto renderer = GetNode().Get<engine::Renderer>();
    const auto material = renderer ? renderer->SharedMaterial() : nullptr;
    if (material) {
        // At least 1 each, against a division by zero. With 4 by 4 the size is 0.25, and mRow 1,
        // mCol 3 gives the offset (0.25, 0.75).
        const glm::vec2 size = 1.0f / glm::vec2(std::max(ImageRows, 1), std::max(ImageCols, 1));
        material->SetTextureScale("_MainTex", size);
        material->SetTextureOffset("_MainTex", size * glm::vec2(mRow, mCol));
    }
    ++mRow;
}

}  // namespace client
