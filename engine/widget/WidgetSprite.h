#pragma once

#include <memory>
#include <string>

#include "engine/widget/WidgetBasicSprite.h"

namespace engine {

class WidgetAtlas;

/// Shows one picture of an atlas.
class WidgetSprite : public WidgetBasicSprite {
public:
    const std::shared_ptr<WidgetAtlas>& uiAtlas() const { return mAtlas; }
    /// The name of the sprite stays.
    void SetAtlas(std::shared_ptr<WidgetAtlas> atlas);
    /// The plain name of the present atlas, such as "Common", whoever set it.
    std::string AtlasName() const;
    const std::string& SpriteName() const { return mSpriteName; }
    void SetSpriteName(std::string name) { Change(mSpriteName, std::move(name)); }

    /// Loads an atlas by its name and holds it until the next one is there. An empty sprite name keeps the present one.
    void SetAtlas(const std::string& _atlas, const std::string& _spriteName);
    void UnLoadBundle();

    static void DescribeProperties(PropertyList<WidgetSprite>& list);

protected:
    void OnDestroy() override { UnLoadBundle(); }
    bool FindPicture(Picture& picture) const override;
    std::shared_ptr<Material> GetMaterial() const override;
    std::shared_ptr<Texture> GetTexture() const override;

private:
    void TakeAtlas(const std::string& name, const std::string& path, std::shared_ptr<WidgetAtlas> atlas);

    std::shared_ptr<WidgetAtlas> mAtlas;
    std::string mSpriteName;
    /// The name by which the present atlas was set; empty when it was set without one.
    std::string mAtlasName;
    /// The path of the atlas that is held for it. Copies of the sprite hold nothing.
    std::string bundleName;
    /// The atlas that is being loaded.
    std::string mWantedAtlas;
    std::string mWantedSprite;
    /// The missing sprite that was logged last.
    mutable std::string mToldMissing;

    BOOST_DESCRIBE_CLASS(WidgetSprite, (WidgetBasicSprite), (UnLoadBundle), (), (mAtlas, mSpriteName, mAtlasName))
};

}  // namespace engine
