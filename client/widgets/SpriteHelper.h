#pragma once

#include <string>

#include "engine/object/Ref.h"

namespace engine {
class WidgetSprite;
}

namespace client::SpriteHelper {

/// Atlases may have a grey twin: "Common" and "CommonGrey".
std::string GreyName(const std::string& atlas, bool grey);
/// Shows the sprite in the grey twin of its atlas, or in the coloured one again.
void SetSpriteGrey(const engine::Ref<engine::WidgetSprite>& sprite, bool grey);

}  // namespace client::SpriteHelper
