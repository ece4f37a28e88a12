#include "engine/text/SceneText.h"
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

}  // namespace
