/*
 * Measures the update of widget panels and the layout of text. One group changes a single label
 * among many and updates all panels, against a forced rebuild of them. The other wraps and places
 * mixed Chinese and Latin text, against FreeType's bare advance look-ups for the same characters.
 */
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

#include "benchmarks/Road.h"
#include "engine/platform/SystemFonts.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/text/Characters.h"
#include "engine/text/WidgetText.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"

using namespace engine;

namespace {

const Roads panels("widget-panels", [] {
    constexpr int panelCount = 20, widgetCount = 100;
    RenderDevice device({.kind = DeviceKind::Null, .width = 1334, .height = 750});
    Loop loop;
    const Ref<Node> root = NewNode("root");
    root->Add<WidgetRoot>();
    std::vector<Ref<WidgetLabel>> labels;
    for (int p = 0; p < panelCount; ++p) {
        const Ref<Node> panel = NewNode("panel", root);
        panel->Add<WidgetPanel>()->SetDepth(p);
        for (int w = 0; w < widgetCount; ++w) {
            labels.push_back(NewNode("label", panel)->Add<WidgetLabel>());
            labels.back()->SetOverflow(WidgetLabel::Overflow::ResizeFreely);
            labels.back()->SetText("港口 " + std::to_string(w));
        }
    }
    // Builds everything once before the timing, so that the first round has one change to handle
    // and not 2,000 new labels.
    WidgetPanel::UpdateAll();
    int count = 0;
    // Label 700 is the first of panel 7, at 100 labels a panel. The shared count keeps the new
    // text different from the last one.
    const auto change = [&] { labels[700]->SetText("港口 " + std::to_string(++count % 100)); };
    Compare(
        "2,000 widgets in 20 panels, one label changed", "rebuilding everything",
        [&] {
            change();
            WidgetPanel::UpdateAll();
        },
        [&] {
            change();
            for (const Ref<WidgetLabel>& label : labels) {
                label->MarkAsChanged();
                label->Panel()->RebuildAllDrawCalls();
            }
            WidgetPanel::UpdateAll();
        });
});

const Roads layout("text-layout", [] {
    std::string text;
    std::u32string characters;
    for (int i = 0; i < 10'000; ++i) {
        // Twelve characters make a pattern: seven Chinese ones, four letters and a space. At i =
        // 12 the code point is 0x4E00 + 84; the remainder keeps the offset below 3,000.
        characters += i % 12 < 7 ? char32_t(0x4E00 + i * 7 % 3000) : i % 12 == 11 ? U' ' : char32_t('a' + i % 26);
        AppendCharacter(text, characters.back());
    }
    FT_Library library;
    FT_Face face;
    const SystemFont file = FindSystemFont("WenQuanYi Micro Hei");
    // Without the font there is no floor to compare with, so the group ends here and prints
    // nothing.
    if (FT_Init_FreeType(&library) || FT_New_Face(library, file.path.c_str(), file.index, &face)) return;
    FT_Set_Pixel_Sizes(face, 0, 24);

    // These settings are shared state that the wrapping works from; the size is the one given to
    // FreeType above.
    WidgetText::settings = {.font = Font::Default(), .fontSize = 24, .regionWidth = 600};
    std::string wrapped;
    FT_Fixed sum = 0;
    Compare(
        "wrapping and placing 10,000 characters", "FreeType's look-ups of their advances",
        [&] {
            WidgetText::WrapText(text, wrapped);
            WidgetText::Lay(wrapped);
        },
        [&] {
            for (const char32_t character : characters) {
                FT_Fixed advance = 0;
                FT_Get_Advance(face, FT_Get_Char_Index(face, character), FT_LOAD_NO_HINTING, &advance);
                sum += advance;
            }
        });
    // Frees the face along with the library, so it must wait until the comparison is over.
    FT_Done_FreeType(library);
});

}  // namespace
