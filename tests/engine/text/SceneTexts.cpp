/*
 * Draws texts that stand in the scene and compares the pixels. One case uses a font of plain
 * squares, so that the place and colour of each letter can be reckoned by hand. The other uses a
 * real font whose texture must take in 2000 characters, and draws the scene twice to see that
 * nothing changed.
 */
#include "engine/text/SceneText.h"

#include "engine/text/Characters.h"
#include "engine/text/DynamicFont.h"
#include "tests/engine/render/Stage.h"
#include "tests/engine/text/SquareFont.h"

using namespace engine;

namespace {

class SceneTexts : public Stage {};

TEST_F(SceneTexts, StandInTheScene) {
    const auto node = NewNode("Text");
    node->SetLocalPosition({100, 100, 0});
    const auto text = node->Add<SceneText>();
    text->SetFont(std::make_shared<SquareFont>());
    text->SetColor({1, 0, 0, 1});
    text->SetSize(20);
    text->SetText("海 [00FF00]上[-]");  // two squares with half of one between them
    const Picture picture = Draw();
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, black{0, 0, 0, 1};
    // At size 20 the text is 20 + 10 + 20 = 50 wide and centred on x 100. The red square covers 75
    // to 95 and the green one 105 to 125, both from y 90 to 110, so 113 is already black.
    for (const auto& [x, y, color] : {std::tuple(80, 100, red),
                                      {100, 100, black},
                                      {120, 108, green},
                                      {120, 92, green},
                                      {120, 113, black},
                                      {70, 100, black},
                                      {130, 100, black}})
        EXPECT_EQ(picture.At(x, y), ByteColor(color)) << x << " " << y;
    text->SetText("");
    EXPECT_EQ(Draw().At(80, 100), ByteColor(black));
}

TEST_F(SceneTexts, KeepTheirCharactersWhileTheTextureOfTheirFontGrows) {
    const auto font = std::make_shared<DynamicFont>();
    font->families = {"WenQuanYi Micro Hei"};
    std::vector<Ref<SceneText>> texts;
    char32_t character = 0x4E00;
    for (int i = 0; i < 200; ++i) {
        const auto node = NewNode("Text");
        node->SetLocalPosition({i % 5 * 64 + 32, i / 5 * 4.5f + 2, 0});
        texts.push_back(node->Add<SceneText>());
        texts.back()->SetFont(font);
        texts.back()->SetSize(4.5f);
        std::string letters;
        // The character counts on across the texts, so 200 * 10 different ones are asked for.
        for (int k = 0; k < 10; ++k) AppendCharacter(letters, character++);
        texts.back()->SetText(letters);
    }
    const Picture picture = Draw();
    // Built anew, when the texture has them all.
    for (const auto& text : texts) text->SetSize(4.5f);
    EXPECT_EQ(Draw().pixels, picture.pixels);
}

}  // namespace
