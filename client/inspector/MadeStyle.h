#pragma once

#include <optional>
#include <vector>

#include "engine/gui/GuiStyle.h"

namespace client {

/// A style that is made at its first use, in a GUI pass, and is the same object from then on. When its ground is lost,
/// it gets a new one.
class MadeStyle {
public:
    using States = std::vector<engine::GuiStyle::State>;
    struct Ground {
        States states;
        engine::ByteColor color;
    };
    struct Recipe {
        /// The style of the skin to begin with; null: an empty one.
        engine::GuiStyle engine::GuiSkin::*base = nullptr;
        std::vector<Ground> grounds;
        /// The states whose text has the colour `text`; the others keep the skin's.
        States texts;
        engine::Color text;
        /// 0 keeps the skin's.
        float fontSize = 24;
        std::optional<engine::TextPlace> textPlace;
        float margin = 0;
        /// The state whose background tells whether the grounds are lost.
        engine::GuiStyle::State tested = engine::GuiStyle::Normal;
    };

    explicit MadeStyle(Recipe recipe) : mRecipe(std::move(recipe)) {}
    /// A copy for a place that is too small for the texts of this style.
    MadeStyle OfSize(float fontSize) const {
        Recipe recipe = mRecipe;
        recipe.fontSize = fontSize;
        return MadeStyle(std::move(recipe));
    }
    engine::GuiStyle& Get();
    operator engine::GuiStyle&() { return Get(); }

private:
    void Paint();

    Recipe mRecipe;
    std::optional<engine::GuiStyle> mStyle;
};

}  // namespace client
