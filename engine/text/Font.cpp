/*
 * Builds the default font, warns about missing characters and registers fonts and texts with the
 * asset and type systems.
 */
#include "engine/text/Font.h"

#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/render/Texture.h"
#include "engine/text/BitmapFont.h"
#include "engine/text/Characters.h"
#include "engine/text/DynamicFont.h"
#include "engine/text/SceneText.h"
#include "engine/text/WidgetText.h"

namespace engine {

const std::shared_ptr<Font>& Font::Default() {
    // Made on the first call and shared from then on; the second family serves characters that the
    // first lacks.
    static const std::shared_ptr<Font> font = [] {
        auto made = std::make_shared<DynamicFont>();
        made->families = {"WenQuanYi Micro Hei", "DejaVu Sans"};
        return made;
    }();
    return font;
}

void Font::TellMissing(char32_t character) {
    // The insertion fails for a character told before, which keeps a text that is drawn again and
    // again from flooding the log.
    if (!mMissing.insert(character).second) return;
    std::string shown;
    AppendCharacter(shown, character);
    LogWarning("The font " + AssetName() + " has no character " + shown);
}

void RegisterTextAssets(AssetKinds& kinds) {
    kinds.Add(typeid(Font), {".ttf", ".ttc", ".otf"}, [](AssetFile file) -> PreparedAsset {
        // Font files never begin with a brace.
        if (file.bytes.starts_with('{')) return RecordReader()(std::move(file));
        // No face is opened here: a damaged file is reported when the font is first measured or
        // drawn.
        const auto font = std::make_shared<DynamicFont>(std::move(file.bytes));
        return {[font](const AssetSource&) { return font; }, {}};
    });
}

void RegisterTextTypes(Types& types) {
    types.Add<FontStyle>();
    types.Add<TextAlignment>();
    types.Add<Font>();
    types.Add<DynamicFont>();
    types.Add<BitmapFont::Character>("BitmapFont.Character");
    types.Add<BitmapFont>();
    types.Add<SceneText>();
}

}  // namespace engine
