/*
 * Checks how widget text is broken into lines, cut, measured and turned into quads, and how fonts
 * supply glyphs. The layout cases work through the static settings of WidgetText: they set a
 * region, spacing or alignment there and then call a function that reads it. Their font has plain
 * squares, so widths can be added up by hand. The font cases stand outside the fixture and use
 * real fonts.
 */
#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/text/DynamicFont.h"
#include "engine/text/WidgetText.h"
#include "tests/engine/text/SquareFont.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Texts : public testing::Test {
protected:
    void SetUp() override {
        // The settings are static and outlive a case, so they return to their defaults before the
        // font and size are set. At size 20 a Latin letter is 10 wide and an ideograph 20.
        WidgetText::settings = {};
        WidgetText::settings.font = std::make_shared<SquareFont>();
        WidgetText::settings.fontSize = 20;
    }
    std::string Wrap(const std::string& text, int width, float newLineWidth = -1) {
        WidgetText::settings.regionWidth = width;
        std::string wrapped;
        mFits = WidgetText::WrapText(text, wrapped, false, false, false, newLineWidth);
        return wrapped;
    }
    bool mFits = false;
};

TEST_F(Texts, SomeMarksMayNotBeginALine) {
    struct Case {
        char32_t character, previous;
        bool stays;
    };
    // True means that the character stays on the line although there is no room. A full stop stays
    // after a letter but not after an exclamation mark, and an ellipsis stays after another
    // ellipsis but not after an ideograph.
    for (const Case& c : {Case{U'。', U'a', true},
                          {U',', U'字', true},
                          {U'…', U'…', true},
                          {U'—', U'—', true},
                          {U'…', U'字', false},
                          {U'【', U'a', false},
                          {U'“', U'a', false},
                          {U'[', U'a', false},
                          {U'。', U'！', false},
                          {U'b', U'a', false}})
        EXPECT_EQ(WidgetText::CheckIsNeedChangeLine(c.character, c.previous), c.stays) << std::uint32_t(c.character);
}

TEST_F(Texts, LinesBreakBetweenWordsAndIdeographs) {
    struct Case {
        std::string text;
        int width;
        std::string lines;
        bool fits = true;
    };
    for (const Case& c : {Case{"one two three", 70, "one two\nthree"},
                          {"one two", 30, "one\ntwo"},
                          {"abcdef", 30, "abc\ndef", false},
                          {"海上的风", 40, "海上\n的风"},
                          {"海上ab风", 50, "海上\nab风"},
                          {"abc。海", 30, "abc。\n海"},
                          {"海上。的", 40, "海上。\n的"},
                          {"海上【的】", 40, "海上\n【的】"},
                          {"海……上", 40, "海……\n上"},
                          {"a\n\nb", 40, "a\n\nb"},
                          {"[FF0000]海上[-]的风", 40, "[FF0000]海上[-]\n的风"},
                          {"ab [d]1.5[d]cd", 50, "ab [d]1.5[d]cd"}}) {
        EXPECT_EQ(Wrap(c.text, c.width), c.lines);
        EXPECT_EQ(mFits, c.fits) << c.text;
    }
}

TEST_F(Texts, LaterLinesMayHaveAnotherWidth) {
    // The first line holds 40 / 20 = 2 ideographs, the later ones 60 / 20 = 3. A line break in the
    // text itself also switches to the later width, as the next case shows.
    EXPECT_EQ(Wrap("一二三四五六七", 40, 60), "一二\n三四五\n六七");
    EXPECT_EQ(Wrap("一\n二三四", 80, 40), "一\n二三\n四");
}

TEST_F(Texts, ColoursAreClosedAndOpenedAgainAtLineBreaks) {
    WidgetText::settings.regionWidth = 40;
    std::string wrapped;
    WidgetText::WrapText("一[00FF00]二三四[-]五", wrapped, true);
    EXPECT_EQ(wrapped, "一[00FF00]二[-]\n[00FF00]三四[-]\n五");
}

TEST_F(Texts, WhatHasNoRoomIsCut) {
    WidgetText::settings.regionWidth = 60;
    WidgetText::settings.regionHeight = 45;
    std::string wrapped;
    // Two lines of 20 fit into a height of 45. With the fifth argument set, the last line ends in
    // three dots: 20 + 3 * 10 = 50 of 60.
    EXPECT_FALSE(WidgetText::WrapText("一二三四五六七八", wrapped, false, false, true, -1));
    EXPECT_EQ(wrapped, "一二三\n四...");
    WidgetText::settings.maxLines = 1;
    EXPECT_FALSE(WidgetText::WrapText("一二三四", wrapped));
    EXPECT_EQ(wrapped, "一二三");
    WidgetText::settings.regionHeight = 10;
    EXPECT_FALSE(WidgetText::WrapText("一", wrapped));
}

TEST_F(Texts, MeasuresWithoutMarkup) {
    std::vector<Color> colors;
    EXPECT_EQ(WidgetText::GetGlyphWidthString(WidgetText::settings.font, "a[FF0000]海[-][url=x]b[/url]", colors), 40);
    EXPECT_THAT(colors, ElementsAre(Color{1, 0, 0, 1}));
    EXPECT_EQ(WidgetText::GetGlyphWidthString(nullptr, "a", colors), 0);
    EXPECT_EQ(WidgetText::StripSymbols("[80]a[-][x]"), "a[x]");
    WidgetText::settings.spacingY = 5;
    // The widest line gives the width. The spacing stands between the lines only: 20 + 5 + 20 =
    // 45.
    EXPECT_EQ(WidgetText::PrintedSize("海\nab"), glm::vec2(20, 45));
    // A mark that hangs over the edge does not break the line again.
    WidgetText::settings.regionWidth = 20;
    EXPECT_EQ(WidgetText::PrintedSize("海。\n海"), glm::vec2(40, 45));
}

TEST_F(Texts, PrintsAlignedAndColoured) {
    WidgetText::settings.regionWidth = 100;
    WidgetText::settings.alignment = TextAlignment::Right;
    WidgetText::settings.tint = {1, 1, 1, 0.5f};
    std::vector<GlyphQuad> quads;
    WidgetText::Print("a\n[00FF00]海", quads);
    ASSERT_EQ(quads.size(), 2u);
    // Right-aligned in 100, the letter begins at 100 - 10 and the ideograph at 100 - 20. Lines go
    // down from 0, and y is their lower edge. The markup replaces the colour of the tint but keeps
    // its alpha.
    EXPECT_EQ(quads[0].place, (Rect{90, -20, 10, 20}));
    EXPECT_EQ(quads[1].place, (Rect{80, -40, 20, 20}));
    EXPECT_EQ(quads[1].top, (Color{0, 1, 0, 0.5f}));
}

TEST(Fonts, DrawWhatTheFirstFamilyLacksWithTheNext) {
    Font& font = *Font::Default();
    EXPECT_NEAR(font.Advance(U'海', FontStyle::Normal), 1, 0.01);
    EXPECT_GT(font.Advance(U'i', FontStyle::Normal), 0);
    EXPECT_EQ(font.Advance(0xE123, FontStyle::Normal), 0);
    // Armenian is in no Chinese font.
    ASSERT_NE(font.Find(U'\u0531', 30, FontStyle::Normal), nullptr);
    int told = 0;
    // Subscribed after the lookups above, so it counts what printing logs: a missing character is
    // told of once, not at each print.
    LogSubscription subscription([&](const LogEntry&) { ++told; });
    WidgetText::settings = {.font = Font::Default()};
    std::vector<GlyphQuad> quads;
    for (int i = 0; i < 2; ++i) WidgetText::Print("a\uE123", quads);
    EXPECT_EQ(quads.size(), 2u);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(font.Find(U' ', 30, FontStyle::Normal), nullptr);
    const Glyph* glyph = font.Find(U'海', 30, FontStyle::Normal);
    ASSERT_NE(glyph, nullptr);
    EXPECT_NEAR(glyph->place.width, 29, 3);
}

TEST(Fonts, CharactersStayApartWhenTheTextureGrowsAndBeginsAnew) {
    DynamicFont font;
    font.families = {"WenQuanYi Micro Hei"};
    const int before = font.Generation();
    std::vector<Rect> shown;
    int generation = before;
    for (char32_t character = 0x4E00; character < 0x4E00 + 4000; ++character) {
        const Glyph* glyph = font.Find(character, 40, FontStyle::Normal);
        // Find itself may begin a new generation, and the glyph it returns then belongs to that
        // one. Older places are dropped first, as they say nothing about the present texture.
        if (font.Generation() != generation) shown.clear();
        generation = font.Generation();
        if (glyph) shown.push_back(glyph->uv);
    }
    EXPECT_GT(generation, before + 2);
    for (std::size_t i = 1; i < shown.size(); ++i) {
        const Rect &a = shown[i - 1], &b = shown[i];
        // Glyphs fill the texture in rows: the next one stands to the right of the last with a
        // gap, or in a row further on.
        EXPECT_TRUE(a.x + a.width < b.x || b.y > a.y) << i;
        EXPECT_LE(b.x + b.width, 1);
        EXPECT_LE(b.y + b.height, 1);
    }
}

}  // namespace
