/*
 * Describes the part of a texture chosen by mUvRect as a picture in pixels for the base class.
 */
#include "engine/widget/WidgetTexture.h"

#include "engine/render/Texture.h"
#include "engine/widget/WidgetMaterial.h"

namespace engine {

bool WidgetTexture::FindPicture(Picture& picture) const {
    if (!mTexture) return false;
    const float width = float(mTexture->Width()), height = float(mTexture->Height());
    picture.textureSize = {width, height};
    // The vertical axis is turned over: on a picture 200 high, a rect with y 0.75 and height 0.25
    // starts at 0 and is 50 high.
    picture.place = {mUvRect.x * width, (1 - mUvRect.y - mUvRect.height) * height, mUvRect.width * width,
                     mUvRect.height * height};
    return true;
}

std::shared_ptr<Material> WidgetTexture::GetMaterial() const {
    return mMaterial ? mMaterial : DefaultWidgetMaterial();
}

void WidgetTexture::DescribeProperties(PropertyList<WidgetTexture>& list) {
    list.Add<&WidgetTexture::MainTexture, &WidgetTexture::SetMainTexture>("mainTexture");
}

}  // namespace engine
