/*
 * Switches sprites between an atlas and its grey twin by adding or cutting the suffix "Grey" on
 * the atlas name.
 */
#include "client/widgets/SpriteHelper.h"

#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

constexpr std::string_view Grey = "Grey";

}  // namespace

std::string SpriteHelper::GreyName(const std::string& atlas, bool grey) {
    const bool isGrey = atlas.find(Grey) != atlas.npos;
    if (isGrey == grey) return atlas;
    return grey ? atlas + std::string(Grey) : atlas.substr(0, atlas.size() - Grey.size());
}

void SpriteHelper::SetSpriteGrey(const engine::Ref<engine::WidgetSprite>& sprite, bool grey) {
    if (!sprite || !sprite->uiAtlas()) return;
    const std::string atlas = sprite->AtlasName(), wanted = GreyName(atlas, grey);
    // A sprite that already shows the wanted twin keeps its atlas and isn't set again.
    if (wanted != atlas) sprite->SetAtlas(wanted, "");
}

}  // namespace client
