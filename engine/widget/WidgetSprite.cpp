/*
 * Finds one named picture in an atlas and describes its place, border and padding for the base
 * class. The atlas is set directly or loaded by name through the load hook, whose answer may come
 * after the sprite has begun to want another one. The wanted names are therefore kept apart from
 * the present ones until TakeAtlas makes them current. A loaded path stays in bundleName until the
 * next loaded atlas replaces it or UnLoadBundle gives it back.
 */
#include "engine/widget/WidgetSprite.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetMaterial.h"

namespace engine {

void WidgetSprite::SetAtlas(std::shared_ptr<WidgetAtlas> atlas) {
    if (atlas == mAtlas) return;
    mAtlas = std::move(atlas);
    // Without a name, AtlasName falls back to the file name of the asset. The missing sprite is
    // forgotten too, since the new atlas may lack it as well and that deserves its own message.
    mAtlasName.clear();
    mToldMissing.clear();
    MarkAsChanged();
}

std::string WidgetSprite::AtlasName() const {
    return mAtlasName.empty() && mAtlas ? std::filesystem::path(mAtlas->AssetName()).stem().string() : mAtlasName;
}

void WidgetSprite::SetAtlas(const std::string& _atlas, const std::string& _spriteName) {
    if (_atlas.empty()) return;
    if (_atlas == mAtlasName) {
        // The present atlas is wanted again: clearing the wanted name makes the answer of a load
        // still under way count as unwanted.
        mWantedAtlas.clear();
        if (!_spriteName.empty()) SetSpriteName(_spriteName);
        return;
    }
    // Asking again for the atlas being loaded with an empty sprite name keeps the earlier wish:
    // ("A", "x") and then ("A", "") still shows "x". For another atlas the empty name replaces it.
    if (!_spriteName.empty() || _atlas != mWantedAtlas) mWantedSprite = _spriteName;
    const auto& load = WidgetHooks::Current().load;
    if (_atlas == mWantedAtlas || !load) return;
    // Set before the call, because the callback compares it to tell whether its answer is still
    // wanted.
    mWantedAtlas = _atlas;
    const std::string path = "UI/AtlasNew/" + _atlas + ".asset";
    load(path, [self = Ref<WidgetSprite>(this), _atlas, path](std::shared_ptr<Asset> asset) {
        const bool isWanted = self && self->mWantedAtlas == _atlas;
        if (isWanted) self->mWantedAtlas.clear();
        const auto atlas = std::dynamic_pointer_cast<WidgetAtlas>(asset);
        if (!asset)
            LogError("bundle:" + path + " load Failed");
        else if (!atlas)
            LogError("bundle:" + path + " load ok, but as Failed");
        // What is not taken goes back under its path, be it a late answer, a sprite that is gone,
        // a failed load or an asset of another type.
        if (isWanted && atlas)
            self->TakeAtlas(_atlas, path, atlas);
        else if (const auto& unload = WidgetHooks::Current().unload)
            unload(path);
    });
}

void WidgetSprite::TakeAtlas(const std::string& name, const std::string& path, std::shared_ptr<WidgetAtlas> atlas) {
    const std::string before = std::exchange(bundleName, path);
    // SetAtlas clears mAtlasName, so the name is stored after it. The old path is given back last,
    // when the sprite no longer uses that atlas.
    SetAtlas(std::move(atlas));
    if (!mWantedSprite.empty()) SetSpriteName(mWantedSprite);
    mAtlasName = name;
    const auto& unload = WidgetHooks::Current().unload;
    if (!before.empty() && unload) unload(before);
}

void WidgetSprite::UnLoadBundle() {
    const std::string held = std::exchange(bundleName, {});
    const auto& unload = WidgetHooks::Current().unload;
    if (!held.empty() && unload) unload(held);
}

bool WidgetSprite::FindPicture(Picture& picture) const {
    if (!mAtlas || !mAtlas->texture || mSpriteName.empty()) return false;
    const WidgetSpriteData* sprite = mAtlas->GetSprite(mSpriteName);
    if (!sprite) {
        // Logs a missing name once, not at each lookup, until another name is missing or the atlas
        // changes.
        if (mToldMissing != mSpriteName)
            LogError(GetNode().Path() + ": the atlas " + mAtlas->AssetName() + " has no sprite " + mSpriteName);
        mToldMissing = mSpriteName;
        return false;
    }
    picture.place = {float(sprite->x), float(sprite->y), float(sprite->width), float(sprite->height)};
    picture.unitsPerPixel = mAtlas->pixelSize;
    picture.border =
        glm::vec4(sprite->borderLeft, sprite->borderBottom, sprite->borderRight, sprite->borderTop) * mAtlas->pixelSize;
    // Padding becomes a share of the untrimmed size: a sprite 80 wide with 10 on either side
    // counts as 100, which gives 0.1 left and 0.1 right. An empty size skips the division.
    const float width = float(sprite->width + sprite->paddingLeft + sprite->paddingRight);
    const float height = float(sprite->height + sprite->paddingTop + sprite->paddingBottom);
    if (width > 0 && height > 0)
        picture.padding = {float(sprite->paddingLeft) / width, float(sprite->paddingBottom) / height,
                           float(sprite->paddingRight) / width, float(sprite->paddingTop) / height};
    picture.textureSize = {mAtlas->texture->Width(), mAtlas->texture->Height()};
    return true;
}

std::shared_ptr<Material> WidgetSprite::GetMaterial() const {
    return mAtlas && mAtlas->spriteMaterial ? mAtlas->spriteMaterial : DefaultWidgetMaterial();
}

std::shared_ptr<Texture> WidgetSprite::GetTexture() const {
    return mAtlas ? mAtlas->texture : nullptr;
}

void WidgetSprite::DescribeProperties(PropertyList<WidgetSprite>& list) {
    list.Add<&WidgetSprite::SpriteName, &WidgetSprite::SetSpriteName>("spriteName");
}

}  // namespace engine
