/*
 * Gathers the characters and sizes that the GUI asks for and bakes them into one atlas and its
 * texture. Use and OfSize only note what is new and set mChanged; Prepare then rebuilds the whole
 * atlas once, however many requests came in.
 */
#include "engine/gui/GuiFont.h"

#include <imgui_internal.h>

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/platform/SystemFonts.h"
#include "engine/render/Texture.h"

namespace engine {

GuiFont::GuiFont(float size) : mSizes{size} {
    // The first font that has a character draws it.
    for (const char* family : {"DejaVu Sans", "WenQuanYi Micro Hei"}) {
        const SystemFont font = FindSystemFont(family);
        if (auto bytes = ReadFile(font.path))
            mSources.push_back({std::move(*bytes), font.index});
        else
            LogError(std::string("There is no font ") + family + " for the immediate GUI");
    }
    // Use passes over plain letters, so they have to come in here.
    mUsed.AddRanges(ImGui::GetIO().Fonts->GetGlyphRangesDefault());
    Use("▼►✓");
}

void GuiFont::Use(std::string_view text) {
    const char* next = text.data();
    const char* end = next + text.size();
    while (next < end) {
        // Plain letters are always there.
        if (*next > 0 && *next < 127) {
            ++next;
            continue;
        }
        unsigned character = 0;
        next += ImTextCharFromUtf8(&character, next, end);
        // A 0 would end the list of characters.
        if (character == 0 || mUsed.GetBit(character)) continue;
        mUsed.SetBit(character);
        mChanged = true;
    }
}

ImFont* GuiFont::OfSize(float size) {
    const ImVector<ImFont*>& fonts = ImGui::GetIO().Fonts->Fonts;
    const auto place = std::find(mSizes.begin(), mSizes.end(), size) - mSizes.begin();
    if (place == std::ssize(mSizes)) {
        mSizes.push_back(size);
        mChanged = true;
    }
    // With two fonts built, a new third size has place 2, which is not below 2, so font 0 is
    // given.
    return fonts[place < fonts.Size ? static_cast<int>(place) : 0];
}

void GuiFont::Prepare() {
    if (!std::exchange(mChanged, false)) return;
    mRanges.clear();
    mUsed.BuildRanges(&mRanges);
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    // This destroys the fonts as well: a pointer from OfSize must not be kept beyond the next
    // rebuild.
    atlas.Clear();
    for (const float size : mSizes) {
        for (Source& source : mSources) {
            ImFontConfig config;
            config.FontNo = source.index;
            // Only the first source starts a new font and the others merge into it, so font i of
            // the atlas stays size i of mSizes.
            config.MergeMode = &source != &mSources.front();
            atlas.AddFontFromMemoryTTF(source.bytes.data(), static_cast<int>(source.bytes.size()), size, &config,
                                       mRanges.Data);
            // Said only now, or the atlas would copy megabytes at each change.
            atlas.ConfigData.back().FontDataOwnedByAtlas = false;
        }
    }
    // Without any source, ImGui's built-in font stands in, and OfSize gives it for every size.
    if (atlas.Fonts.empty()) atlas.AddFontDefault();

    unsigned char* opacities = nullptr;
    int width = 0, height = 0;
    atlas.GetTexDataAsAlpha8(&opacities, &width, &height);
    mTexture = std::make_shared<Texture>(width, height, TextureFormat::Alpha8);
    mTexture->WritePart(0, 0, width, height, opacities);
    atlas.ClearTexData();
}

}  // namespace engine
