/*
 * Fills two layouts with the same character and shows the one for its side. `ShowCharacter` gets
 * the portrait through `LoadSetUITexture`, which keeps the ticket in `mPicture`, so a new portrait
 * takes the place of the last. `ShowCharacter` follows its widget references without a test, so
 * they have to be set beforehand.
 */
#include "client/loading/CharacterShowcase.h"

#include "client/tables/TableHelper.h"
#include "engine/base/Log.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void CharacterShowcase::ShowCharacter(const Character& character) {
    leftMode->SetActive(character.isLeft);
    rightMode->SetActive(!character.isLeft);
    LoadSetUITexture(character.portrait, {roleTexture_1, roleTexture_2});
    for (const auto texture : {roleTexture_1, roleTexture_2}) {
        texture->GetNode().SetLocalPosition(character.position);
        texture->GetNode().SetLocalScale(glm::vec3(character.scale));
    }
    for (const auto label : {name_1, name_2}) label->SetText(character.name);
    for (const auto label : {introduction_1, introduction_2}) label->SetText(character.introduction);
    for (const auto label : {cVName_1, cVName_2}) label->SetText(character.cvName);
    for (const auto sprite : {roleType_1, roleType_2}) TableHelper::SetSpriteIconId(sprite, character.typeIcon);
    for (const auto sprite : {knightQuality_1, knightQuality_2})
        TableHelper::SetSpriteIconId(sprite, character.qualityIcon);
}

void CharacterShowcase::LoadSetUITexture(const std::string& path,
                                         std::initializer_list<engine::Ref<engine::WidgetTexture>> textures) {
    // The callback holds `path` and `textures` by reference, so it has to run before this method
    // returns. The old ticket is replaced after `Now` returns.
    mPicture = LoadTicket::Now(path, [&](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) engine::LogError("LoadSetUITexture res ==NULL  " + path);
        // Without a picture of its own it must not show that of the character before.
        const auto picture = std::dynamic_pointer_cast<engine::Texture>(asset);
        // An asset that is not a texture also ends up as null here, but without a line in the log.
        for (const auto widget : textures)
            if (widget) widget->SetMainTexture(picture);
    });
}

}  // namespace client
