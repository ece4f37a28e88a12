/*
 * Finds sprites by name through an index that is rebuilt whenever the number of sprites has
 * changed; of equal names the first wins.
 */
#include "engine/widget/WidgetAtlas.h"

namespace engine {

const WidgetSpriteData* WidgetAtlas::GetSprite(const std::string& name) const {
    if (mIndexed != sprites.size()) {
        mIndexed = sprites.size();
        mByName.clear();
        for (std::size_t i = 0; i < sprites.size(); ++i) mByName.emplace(sprites[i].name, i);
    }
    const auto found = mByName.find(name);
    return found == mByName.end() ? nullptr : &sprites[found->second];
}

}  // namespace engine
