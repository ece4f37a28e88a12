/*
 * Tests the viewers for colours, pictures and materials by drawing their fields in a window on the
 * right, tapping them as a finger would, and reading back values, texts and pixels of the viewer
 * that opens on the left. A colour field hands its result back as a return value, so the drawing
 * lambdas store it again whenever they run. A tap is followed by a step where its effect must be
 * drawn before the next check. The tests without the fixture cover the arithmetic of hues and the
 * record of what shaders declare.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/Hues.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/Registration.h"
#include "client/inspector/TextureViewer.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/base/Files.h"
#include "engine/object/Types.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Sprite.h"
#include "tests/client/inspector/Shown.h"

using namespace engine;
using namespace client;
using testing::Contains;
using testing::ElementsAre;

namespace {

/// The viewers stand on the left, and what opens them on the right.
class Viewers : public Shown {
protected:
    Viewers() : Shown({800, 600}, {560, 15, 230, 570}) { RegisterInspector(Types::All()); }
    template <class T>
    Ref<T> Add() {
        // The viewer shares its node with the window of Shown, whose ID is 1, so it takes 2. It
        // starts disabled, and a tap on one of its fields is what opens it.
        const auto viewer = node->Add<T>();
        viewer->windowID = 2;
        viewer->SetEnabled(false);
        return viewer;
    }
    /// Shows a colour from now on, and the picker for it.
    void OpenPicker(Color& color) {
        // The lambda keeps its own reference to the picker but holds the colour by reference, so
        // the caller's variable must outlive the frames that follow.
        Draw([&color, picker = Add<ColorViewer>()] { color = picker->DrawColorField("Color##1.color", color); });
        tester.Tap("(Click To Change)");
        tester.Step();
    }
    // Rows of the frame count from the bottom: 36 from the top is row 563. The 599 holds for a
    // screen 600 high.
    ByteColor PixelAt(int x, int fromTop) const { return display.LastFrame().At(x, 599 - fromTop); }

    /// Blends are off by a little.
    void ExpectColor(int x, int fromTop, ByteColor color) const {
        const ByteColor pixel = PixelAt(x, fromTop);
        for (const auto channel : {&ByteColor::r, &ByteColor::g, &ByteColor::b})
            EXPECT_NEAR(pixel.*channel, color.*channel, 10) << x << ", " << fromTop;
    }
};

TEST(Hues, AreFoundForEveryColour) {
    struct Case {
        ByteColor color, hue;
        float height;
        glm::vec2 place;
    };
    // For {100, 50, 20} the largest channel becomes 255, the smallest 0 and the middle one stays,
    // which gives {255, 50, 0}. That lies 50 / 255 into the first sixth of the line. In the field
    // x is 1 - 20 / 255 and y is 100 / 255. Greys have x 0, and red gets the height 1 although the
    // line is red at both ends.
    for (const auto& [color, hue, height, place] :
         {Case{{255, 0, 0}, {255, 0, 0}, 1, {1, 1}},
          Case{{100, 50, 20}, {255, 50, 0}, 50 / 255.0f / 6, {1 - 20 / 255.0f, 100 / 255.0f}},
          Case{{10, 200, 30}, {0, 255, 30}, 1 - (4 - 30 / 255.0f) / 6, {1 - 10 / 255.0f, 200 / 255.0f}},
          Case{{128, 128, 128}, {255, 0, 128}, 1 - 128 / 255.0f / 6, {0, 128 / 255.0f}},
          Case{{0, 0, 0}, {255, 0, 0}, 1, {0, 0}}, Case{{255, 255, 255}, {255, 0, 0}, 1, {0, 1}}}) {
        EXPECT_EQ(GetCurrentColorMax(color), hue);
        EXPECT_NEAR(GetLineColorToY(hue), height, 1e-6f);
        const glm::vec2 found = ColorFieldColorToCoord(color);
        EXPECT_NEAR(found.x, place.x, 1e-6f);
        EXPECT_NEAR(found.y, place.y, 1e-6f);
    }
    // 1 / 12 is halfway through the first sixth, where green climbs from 0 to 255: 127.5 is cut to
    // 127.
    for (const auto& [height, hue] : {std::pair{0.0f, ByteColor(255, 0, 0)},
                                      {1 / 12.0f, {255, 127, 0}},
                                      {0.5f, {0, 255, 255}},
                                      {5 / 6.0f, {255, 0, 255}},
                                      {1.0f, {255, 0, 0}}})
        EXPECT_EQ(GetColorLine(height), hue) << height;
    // Halfway between white and green is {127.5, 255, 127.5}; half as bright, that is {63.75,
    // 127.5, 63.75}, cut to whole numbers.
    EXPECT_EQ(ColorFieldColor({0, 255, 0}, {0.5f, 0.5f}), ByteColor(63, 127, 63));
    EXPECT_EQ(ColorFieldColor({255, 50, 0}, {1, 1}), ByteColor(255, 50, 0));
}

TEST_F(Viewers, APickedColourGoesWhereThePickerWasOpened) {
    const auto picker = Add<ColorViewer>();
    constexpr Color Start{100 / 255.0f, 50 / 255.0f, 20 / 255.0f, 0.3f};
    Color first = Start, second = Start;
    Draw([&] {
        first = picker->DrawColorField("Color##1.color", first);
        second = picker->DrawColorField("Color##2.color", second);
    });
    EXPECT_FALSE(tester.Shows("Close"));
    tester.Tap("(Click To Change)");
    tester.Step();
    // Opening the picker must not write anything back.
    EXPECT_EQ(first, Start);
    // Corners of the field, two places on the line, and the end of the last slider.
    ExpectColor(26, 36, {255, 255, 255});
    ExpectColor(273, 36, {255, 50, 0});
    // The line's top, at y 36, is height 1 and red; y 160 is about its middle, 0.5, which is cyan.
    ExpectColor(285, 36, {255, 0, 0});
    ExpectColor(285, 160, {0, 255, 255});
    ExpectColor(268, 410, {255, 255, 255});

    // The slider of red begins at 30 and counts 236 pixels.
    tester.Hold({30 + 118, 310});
    tester.Step();
    // 118 is half of 236, so red becomes 127.5, cut to 127. The alpha of 0.3 comes back as 76,
    // since a picked colour is made of bytes.
    EXPECT_EQ(first, Color(ByteColor(127, 50, 20, 76)));
    const int edits = gui::Edits();
    // The finger leaves the slider's row at 310 but still holds the slider, so its x keeps
    // counting: 236 of 236 is 255.
    tester.Move({30 + 236, 350});
    tester.Step();
    EXPECT_EQ(first, Color(ByteColor(255, 50, 20, 76)));
    EXPECT_GT(gui::Edits(), edits);
    tester.Release({30 + 236, 350});
    // Both fields began with the same colour, so the picker can't tell them apart by value.
    EXPECT_EQ(second, Start);

    tester.Tap("(Click To Change)");
    tester.TapAt({150, 160});
    EXPECT_EQ(first, Color(ByteColor(121, 71, 59, 76)));
    tester.Tap("Close");
    EXPECT_FALSE(picker->Enabled());
}

TEST_F(Viewers, ALightBrighterThanWhiteStaysSoUntilAColourIsPicked) {
    Color light{3, 2, 1, 1};
    OpenPicker(light);
    EXPECT_EQ(light, Color(3, 2, 1, 1));
    // A picked colour goes through bytes: red is set to half, and the 2 of green is cut to 255
    // along with it.
    tester.TapAt({30 + 118, 310});
    EXPECT_EQ(light, Color(ByteColor(127, 255, 255, 255)));
}

TEST_F(Viewers, AFingerFromElsewhereDragsThePickerAndPicksNothing) {
    Color color{1, 0, 0, 1};
    OpenPicker(color);
    const Rect before = tester.After("Close", 0).place;
    // Starts on bare ground of the picker's window, so the window follows by 170 - 160 = 10 and
    // the controls under the finger's way ignore it.
    tester.Drag({160, 455}, {170, 300});
    EXPECT_EQ(color, Color(1, 0, 0, 1));
    EXPECT_EQ(tester.After("Close", 0).place.x, before.x + 10);
    // Starts in the window on the right and ends over the colour field.
    tester.Drag({700, 400}, {150, 100});
    EXPECT_EQ(color, Color(1, 0, 0, 1));
}

TEST_F(Viewers, TwoPickersHaveColoursOfTheirOwn) {
    const auto first = Add<ColorViewer>(), second = NewNode("another")->Add<ColorViewer>();
    // Windows of the immediate GUI are told apart by their IDs, so the two pickers can't share the
    // 2.
    second->windowID = 3;
    Color red{1, 0, 0, 1}, green{0, 1, 0, 1};
    Draw([&] {
        red = first->DrawColorField("Color##1.color", red);
        green = second->DrawColorField("Color##2.color", green);
    });
    tester.TapAfter("RGBA(1.000, 0.000, 0.000, 1.000)");
    tester.TapAfter("RGBA(0.000, 1.000, 0.000, 1.000)");
    tester.Step(2);
    EXPECT_EQ(tester.Count("Close"), 2);
    EXPECT_EQ(red, Color(1, 0, 0, 1));
    EXPECT_EQ(green, Color(0, 1, 0, 1));
}

TEST_F(Viewers, AFingerHasLeftThePickerWhenTheGameWasPaused) {
    Color color{1, 0, 0, 1};
    OpenPicker(color);
    const Rect before = tester.After("Close", 0).place;
    // The first place is the end of the red slider, where red already is 255, so pressing there
    // changes nothing; the second is bare ground that drags the window. Had the press outlived the
    // pause, moving 50 to the left would set red to 186 / 236 of 255, or shift the window.
    for (const glm::vec2 place : {glm::vec2(30 + 236, 310), {160, 455}}) {
        tester.Hold(place);
        loop.Pause(true);
        loop.Pause(false);
        tester.Move(place - glm::vec2(50, 0));
        tester.Release(place);
    }
    EXPECT_EQ(color, Color(1, 0, 0, 1));
    EXPECT_EQ(tester.After("Close", 0).place.x, before.x);
}

TEST_F(Viewers, NumbersOfThePickerOnlyMoveItsMarkers) {
    Color color{0, 0, 0, 1};
    OpenPicker(color);
    // In whole numbers 230 * 200 / 255 is 180, so the marker for 200 is looked for at x 215, and
    // the one for 0 at 35.
    const auto isMarked = [&](int red) { return PixelAt(30 + 230 * red / 255 + 5, 326) == ByteColor(0, 0, 0); };
    EXPECT_TRUE(isMarked(0));
    // A text that is no number gives way to the last number read: "-" to 200, and "2.5." to the 1
    // that "1." had set. The "1." itself stays as typed, so that decimals can follow.
    for (const auto& [typed, shown] : {std::pair{"200", "200"}, {"-", "200"}, {"1.", "1."}, {"2.5.", "1"}}) {
        tester.TypeAfter("O", typed);
        EXPECT_EQ(tester.After("O").text, shown);
    }
    tester.TypeAfter("O", "200");
    EXPECT_TRUE(isMarked(200));
    EXPECT_EQ(color, Color(0, 0, 0, 1));
}

TEST_F(Viewers, APictureOpensAndClosesWithItsField) {
    const auto viewer = Add<TextureViewer>();
    // Two pixels side by side, of which the sprite's rect takes the left one.
    const auto texture = std::make_shared<Texture>(Picture(2, 1, {200, 0, 0}));
    texture->SetAssetName("Red.png");
    const auto sprite = std::make_shared<Sprite>(), empty = std::make_shared<Sprite>();
    sprite->name = "half";
    sprite->texture = texture;
    sprite->rect = {0, 0, 1, 1};
    Draw([&] {
        viewer->DrawTextureField(nullptr);
        viewer->DrawSpriteField(empty);
        viewer->DrawTextureField(texture);
        viewer->DrawSpriteField(sprite);
    });
    EXPECT_TRUE(tester.Shows("Texture is null") && tester.Shows("Sprite is null"));
    const auto touch = [&](const char* text) {
        tester.Tap(text);
        tester.Step();
    };
    constexpr auto Whole = "Red.png (Texture)  (Click to view)", Half = "half (Sprite)  (Click to view)";
    touch(Whole);
    EXPECT_EQ(PixelAt(31, 46), ByteColor(200, 0, 0));
    EXPECT_FALSE(tester.Shows("View Full Texture"));
    // Touching the other field while the viewer is open switches what it shows; touching the field
    // it already shows closes it, as at the end of this test.
    touch(Half);
    touch("View Full Texture");
    touch("Draw Rect");
    // The edges of the left half: 15, 150, 30 and 300 in the window.
    const ByteColor green(0, 255, 0);
    // The window begins at 15, 15, so 15 and 150 across are 30 and 165 on the screen, and 30 and
    // 300 down are 45 and 315. The outline is one pixel wide here: at 166 the picture's red is
    // back.
    for (const auto& [x, y] : {std::pair{30, 100}, {165, 100}, {100, 45}, {100, 315}}) EXPECT_EQ(PixelAt(x, y), green);
    EXPECT_EQ(PixelAt(166, 100), ByteColor(200, 0, 0));
    touch("Close");
    EXPECT_FALSE(viewer->Enabled());
    touch(Half);
    // Opening anew goes back to the sprite alone, so no edge shows. Draw Rect has stayed on, as
    // the green edge tells once the full texture is back.
    EXPECT_EQ(PixelAt(165, 100), ByteColor(200, 0, 0));
    touch("View Full Texture");
    EXPECT_EQ(PixelAt(165, 100), green);
    touch(Half);
    EXPECT_FALSE(viewer->Enabled());
}

TEST_F(Viewers, AMaterialIsEditedInItsWindow) {
    const auto viewer = Add<MaterialViewer>();
    const auto wood = std::make_shared<Material>(Shader::BuiltIn("Blended")), glass = std::make_shared<Material>(*wood);
    wood->SetAssetName("Wood");
    glass->SetAssetName("Glass");
    Draw([&] {
        viewer->DrawMaterialField(nullptr);
        viewer->DrawMaterialField(wood);
        viewer->DrawMaterialField(glass);
    });
    EXPECT_TRUE(tester.Shows("null material"));
    tester.Tap("Wood (Click to view)");
    tester.Step();
    EXPECT_NEAR(tester.After("Close", 0).place.width, 800 * 2 / 3 - 30, 1);
    tester.TypeAfter("_SrcBlend", "1");
    EXPECT_EQ(wood->GetFloat("_SrcBlend"), 1);
    // Typing into one property must not give the material values of its own for the others.
    EXPECT_FALSE(wood->FindOwn("_DstBlend"));

    tester.Tap("(Click To Change)");
    tester.Step();
    tester.TapAt({30 + 118, 310});
    EXPECT_EQ(wood->GetColor("_Color"), Color(ByteColor(127, 255, 255)));
    tester.Tap("Glass (Click to view)");
    tester.Step(2);
    // The picker was opened from wood's field, and the colour it holds must not land in glass.
    EXPECT_EQ(glass->GetColor("_Color"), Color());
    // The picker has a Close of its own, while the tap on Close below is meant for the material's
    // window.
    node->Get<ColorViewer>()->SetEnabled(false);

    tester.TapAfter("Blended");
    tester.Step();
    tester.Tap("Sky");
    tester.Step();
    EXPECT_EQ(glass->GetShader(), Shader::BuiltIn("Sky"));
    EXPECT_TRUE(tester.Shows("_TopColor"));
    EXPECT_FALSE(tester.Shows("_SrcBlend"));
    tester.Tap("Close");
    EXPECT_FALSE(tester.Shows("_TopColor"));
    tester.Tap("Glass (Click to view)");
    tester.Step();
    EXPECT_TRUE(tester.Shows("_TopColor"));
    tester.Tap("Glass (Click to view)");
    EXPECT_FALSE(viewer->Enabled());
}

TEST(MaterialRecord, KnowsWhatTheShadersOfTheDemoDeclare) {
    Loop loop;
    RegisterInspector(Types::All());
    RegisterBasicAssets(AssetKinds::All());
    RegisterRenderAssets(AssetKinds::All());
    Content::Current().SetLooseFolder("demo/content");
    const auto record = Content::Current().Find<MaterialData>("Material/MaterialData.asset");
    // Content is shared by the tests of a process, so the folder is cleared before the assertion,
    // which leaves the test at once when it fails.
    Content::Current().SetLooseFolder({});
    ASSERT_TRUE(record);
    using enum MaterialData::PropertyType;
    // In this test Color and Texture are the enumerators brought in above, which hide the engine's
    // types of the same names.
    const std::map<std::string, MaterialData::PropertyType> kinds{
        {"@color", Color}, {"@vector", Vector}, {"@float", Float}, {"@texture", Texture}};
    for (const auto& file : std::filesystem::directory_iterator("demo/content/Assets/Res/Shader")) {
        EXPECT_THAT(record->shaderNames, Contains("Shader/" + file.path().filename().string()));
        std::ifstream lines(file.path());
        for (std::string line, kind, name; std::getline(lines, line);) {
            std::istringstream(line) >> kind >> name;
            if (!kinds.contains(kind)) continue;
            EXPECT_TRUE(std::ranges::any_of(record->propertyDatas,
                                            [&](const auto& property) {
                                                return property.propertyName == name &&
                                                       property.propertyType == kinds.at(kind);
                                            }))
                << file.path() << ": " << line;
        }
    }
}

TEST(MaterialRecord, FindsTheNamesOfShadersInTheirSources) {
    const auto folder = std::filesystem::temp_directory_path() / "shader names";
    // The comment line must be passed over although it has the word in it, and the first name
    // found ends the search, so Other isn't listed.
    WriteFile(folder / "a.shader", "// A shader\n  Shader \"Sea/Deep\" {\nshader \"Other\"");
    // A line that begins with the word but has no quoted name gives none, and Late below it isn't
    // taken instead.
    WriteFile(folder / "below/b.shader", "shader without a name\nShader \"Late\"");
    WriteFile(folder / "c.txt", "Shader \"Text\"");
    std::set<std::string> names;
    MaterialData::GetShaderNamesRecursively(folder, names);
    // A folder that doesn't exist must add no names and throw nothing.
    MaterialData::GetShaderNamesRecursively(folder / "missing", names);
    EXPECT_THAT(names, ElementsAre("Sea/Deep"));
    EXPECT_FALSE(MaterialData::ContainsProperty({{"_Color"}}, "_MainTex"));
    std::filesystem::remove_all(folder);
}

}  // namespace
