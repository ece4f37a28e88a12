/*
 * Reads materials, cube textures and volume profiles from short JSON texts and checks the asset
 * made as well as the log lines. `Read` goes through the shared `AssetKinds::All()`, where the
 * fixture's constructor first registers the kinds, and resolves picture names from two textures
 * held by the fixture. `lines` keeps growing during a test, so one with several readings has to
 * empty it or count across them.
 */
#include <gmock/gmock.h>

#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Tonemapping.h"
#include "tests/engine/render/Stage.h"

using namespace engine;

namespace {

class AssetFiles : public Stage {
protected:
    AssetFiles() : Stage(DeviceKind::Null) { RegisterRenderAssets(AssetKinds::All()); }

    template <class T>
    std::shared_ptr<T> Read(const std::string& name, const std::string& text) {
        const auto assets = [this](const std::string& wanted, std::type_index) {
            return wanted == "Dot.png" ? dot : wanted == "Large.png" ? large : nullptr;
        };
        // Null both when nothing could be made and when the result is not a `T`.
        return std::dynamic_pointer_cast<T>(AssetKinds::All().Read({name, text}, typeid(T), assets));
    }

    // Different sizes, so that one of them can spoil a cube made of the other.
    std::shared_ptr<Asset> dot = std::make_shared<Texture>(Picture(1, 1)),
                           large = std::make_shared<Texture>(Picture(2, 2));
    std::vector<std::string> lines;
    // Declared after `lines`, so it ends first and no entry can reach a destroyed list.
    LogSubscription subscription{[this](const LogEntry& entry) { lines.push_back(entry.text); }};
};

TEST_F(AssetFiles, MaterialsNameTheirShaderValuesAndKeywords) {
    const auto material = Read<Material>("Glow.mat", R"({"shader": "Blended", "queue": 3100, "keywords": ["_FADE"],
        "properties": {"_MainTex": "Dot.png", "_Color": [1, 0.5, 0], "_DstBlend": 1}})");
    ASSERT_TRUE(material);
    EXPECT_EQ(material->Queue(), 3100);
    EXPECT_TRUE(material->HasKeyword("_FADE"));
    EXPECT_EQ(material->GetTexture("_MainTex"), dot);
    // Three numbers are enough for a colour; the fourth becomes 1.
    EXPECT_EQ(material->GetColor("_Color"), (Color{1, 0.5f, 0, 1}));
    // Not given in the text, so it comes from the shader, unlike `_DstBlend`.
    EXPECT_EQ(material->GetFloat("_SrcBlend"), 5);
    EXPECT_TRUE(lines.empty());

    // `_Color` stands outside `properties` and `_MianTex` is misspelt; `_MainTex_ST` is accepted,
    // so two lines are expected.
    Read<Material>(
        "Typo.mat",
        R"({"shader": "Lit", "_Color": 1, "properties": {"_MianTex": "Dot.png", "_MainTex_ST": [2, 2, 0, 0]}})");
    EXPECT_THAT(std::exchange(lines, {}), testing::ElementsAre("Typo.mat: there is no field _Color",
                                                               "Typo.mat: the shader Lit has no property _MianTex"));

    Read<Material>("Edge.mat",
                   R"({"shader": "Lit", "properties": {"_MainTex": {"picture": "Dot.png", "wrap": "Clamp"}}})");
    // The wrap is set on the texture itself, so whatever else uses this picture gets it as well.
    EXPECT_EQ(std::static_pointer_cast<Texture>(dot)->Wrap(), TextureWrap::Clamp);

    // Materials without a shader show the error colour.
    EXPECT_TRUE(Read<Material>("Lost.mat", R"({"shader": "Lost.shader"})"));
    EXPECT_FALSE(Read<Material>("Broken.mat", "{"));
    // One from the lost shader and one from the broken text; the list was last emptied before
    // `Edge.mat`, which must add nothing.
    EXPECT_EQ(lines.size(), 2u);
}

TEST_F(AssetFiles, SixPicturesMakeACube) {
    // Leaves the picture of the back open, the one difference between the two readings.
    const std::string rest =
        R"("left": "Dot.png", "top": "Dot.png", "bottom": "Dot.png", "front": "Dot.png", "back": )";
    const auto cube = Read<Texture>("Sky.cube", "{\"right\": \"Dot.png\", " + rest + "\"Dot.png\"}");
    ASSERT_TRUE(cube);
    EXPECT_TRUE(cube->IsCube());
    EXPECT_FALSE(Read<Texture>("Sky.cube", "{\"right\": \"Dot.png\", " + rest + "\"Large.png\"}"));
    EXPECT_THAT(lines, testing::ElementsAre("Sky.cube: back: the sides of a cube are squares of one size"));
}

TEST_F(AssetFiles, ProfilesOverrideWhatTheyGive) {
    const auto profile = Read<VolumeProfile>("Look.volume", R"({"Tonemapping": {"mode": "ACES"}})");
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->Find<Tonemapping>()->mode.value, TonemappingMode::ACES);
    // A parameter given in the text is also marked as overriding; the next test shows that one
    // with a wrong value is not.
    EXPECT_TRUE(profile->Find<Tonemapping>()->mode.overrideState);

    const auto copy = profile->Copy();
    // The copy must own its components, or this change would reach the profile it came from.
    copy->Find<Tonemapping>()->mode.Override(TonemappingMode::Neutral);
    EXPECT_EQ(profile->Find<Tonemapping>()->mode.value, TonemappingMode::ACES);
}

TEST_F(AssetFiles, ProfilesLeaveOutWhatIsWrong) {
    // Neither `Glare` nor `Camera` is taken, but `RadialBlur` stays in spite of its own faults:
    // `radius` is unknown, and `StartRadius` is text where a number belongs.
    const auto profile = Read<VolumeProfile>("Wrong.volume", R"({"Glare": {"size": 2}, "Camera": {},
        "RadialBlur": {"radius": 1, "BlurRadius": 7, "StartRadius": "far"}})");
    ASSERT_TRUE(profile);
    ASSERT_EQ(profile->components.size(), 1u);
    const auto blur = profile->Find<RadialBlur>();
    // The 7 is brought down to the limit of 1 without a log line, so four lines remain below.
    EXPECT_EQ(blur->BlurRadius.value, 1) << "the most";
    EXPECT_FALSE(blur->StartRadius.overrideState);
    EXPECT_THAT(lines, testing::UnorderedElementsAre("Wrong.volume: there is no volume component Glare",
                                                     "Wrong.volume: there is no volume component Camera",
                                                     "Wrong.volume: RadialBlur has no parameter radius",
                                                     testing::HasSubstr("RadialBlur.StartRadius")));
}

}  // namespace
