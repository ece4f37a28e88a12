#pragma once

#include <memory>

#include "engine/widget/WidgetBasicSprite.h"

namespace engine {

/// Shows a whole picture of its own, and keeps it alive.
class WidgetTexture : public WidgetBasicSprite {
public:
    const std::shared_ptr<Texture>& MainTexture() const { return mTexture; }
    void SetMainTexture(std::shared_ptr<Texture> texture) { Change(mTexture, std::move(texture)); }
    /// Null for the default one of widgets.
    const std::shared_ptr<Material>& OwnMaterial() const { return mMaterial; }

    static void DescribeProperties(PropertyList<WidgetTexture>& list);

protected:
    bool FindPicture(Picture& picture) const override;
    std::shared_ptr<Material> GetMaterial() const override;
    std::shared_ptr<Texture> GetTexture() const override { return mTexture; }

private:
    std::shared_ptr<Texture> mTexture;
    std::shared_ptr<Material> mMaterial;
    /// The part of the picture that it shows, in 0..1.
    Rect mUvRect{0, 0, 1, 1};

    BOOST_DESCRIBE_CLASS(WidgetTexture, (WidgetBasicSprite), (), (), (mTexture, mMaterial, mUvRect))
};

}  // namespace engine
