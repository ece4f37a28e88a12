/*
 * Draws a small scene with coloured boxes and checks what its mirrors show, by reading single
 * pixels and counting exact colours in the reflection textures. Red stands on the visible side of
 * the ground and green on the hidden one, so green in a reflection means that the mirror plane did
 * not cut the view. The textures exist only after Draw, and are reached through the material of
 * the mirror's surface.
 */
#include "client/core/GameSetting.h"
#include "client/render/EFMirror.h"
#include "client/render/PlanarReflect.h"
#include "client/render/Reflection.h"
#include "engine/math/Space.h"
#include "tests/client/render/StackStage.h"

using namespace client;
using namespace engine;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, White{1, 1, 1, 1};

/// A red box above the ground and a green one below it, before a camera that stands three above.
class Reflections : public StackStage {
protected:
    Reflections() {
        camera->orthographic = false;
        camera->GetNode().SetLocalPosition({0, 3, -10});
        AddBox({0, 1, 0}, glm::vec3(1), Red);
        AddBox({0, -1, 0}, glm::vec3(1), Green);
    }
    // The setting is static and outlives a test, and one of the tests turns it off.
    ~Reflections() override { GameSetting::SetPlanarReflection(true); }

    static Ref<MeshRenderer> AddBox(glm::vec3 middle, glm::vec3 size, Color color) {
        const auto box = AddSquare(middle, 1, color);
        box->mesh = Mesh::Cube();
        box->GetNode().SetLocalScale(size);
        return box;
    }
    static Ref<MeshRenderer> AddFloor() {
        // Half the thickness of 0.02 is 0.01, so the upper face lies exactly at y = 0, between the
        // two boxes.
        const auto floor = AddBox({0, -0.01f, 0}, {40, 0.02f, 40}, White);
        floor->GetNode().SetLayer(GAMELAYER::Number(GAMELAYER::Mirror));
        return floor;
    }
    static int Count(const Picture& picture, ByteColor color) {
        int count = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) count += picture.At(x, y) == color;
        // Compares whole colours, so a pixel blended at an edge does not count.
        return count;
    }
};

TEST_F(Reflections, TurnTheWorldOverAtAPlane) {
    // The plane is y - 2.07 = 0. A point at height 5 goes to 2 * 2.07 - 5 = -0.86, while x and z
    // stay.
    const glm::mat4 matrix = CalculateReflectionMatrix({{0, 1, 0}, -2.07f});
    EXPECT_LT(glm::distance(TransformPoint(matrix, {1, 5, 3}), glm::vec3(1, -0.86f, 3)), 1e-4f);
}

TEST_F(Reflections, OfWaterShowWhatStandsAboveIt) {
    const auto floor = AddFloor();
    const auto plain = std::make_shared<Material>(Shader::BuiltIn("Unlit"));
    // Taken before the component is added, because that one swaps the floor's material later on.
    const auto shining = floor->SharedMaterial();
    const auto water = NewNode("Later")->Add<PlanarReflect>();
    EXPECT_FALSE(water->Enabled()) << "it needs a shader and a surface";
    const auto reflect = floor->GetNode().Add<PlanarReflect>();
    reflect->CubeMapReflectShader = Shader::BuiltIn("Unlit");
    reflect->LowQualityMat = plain;
    reflect->m_settings.m_ReflectLayers = 1;
    reflect->m_settings.m_BackGroundLayers = 1 << 9;
    // Added without a shader, the component has switched itself off, as the one above did, so it
    // must be enabled once its fields are set.
    reflect->SetEnabled(true);
    display.Pipeline().settings.lodBias = 3;
    Draw();
    const auto picture = shining->GetTexture("_PlanarReflectionTexture");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width(), 160);
    EXPECT_EQ(picture->Read().At(80, 13), ByteColor(255, 0, 0));
    // Seen from the mirrored eye at y = -3, the green box stands in front of the ground. Only
    // clipping at the plane keeps it out.
    EXPECT_EQ(Count(picture->Read(), ByteColor(0, 255, 0)), 0);
    EXPECT_EQ(display.Pipeline().settings.lodBias, 3);
    EXPECT_FALSE(display.Pipeline().Context().HasInvertedWinding());
    EXPECT_EQ(camera->cullingMask, ~(1u << 9)) << "the viewer loses what only the mirror shows";

    GameSetting::SetPlanarReflection(false);
    Draw();
    EXPECT_EQ(floor->SharedMaterial(), plain);
    DestroyNow(reflect);
    EXPECT_EQ(floor->SharedMaterial(), shining);
}

TEST_F(Reflections, OfAFloorShowWhatStandsOnIt) {
    const auto floor = AddFloor();
    const auto mirror = floor->GetNode().Add<EFMirror>();
    mirror->m_TextureSize = 128;
    Draw();
    const auto picture = floor->SharedMaterial()->GetTexture("_ReflectionTex");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width(), 128);
    EXPECT_EQ(picture->Read().At(64, 19), ByteColor(255, 0, 0));
    EXPECT_EQ(Count(picture->Read(), ByteColor(0, 255, 0)), 0);
}

TEST_F(Reflections, OfAStandingMirrorShowWhatIsBeforeIt) {
    const auto glass = AddBox({0, 3, 0}, {6, 6, 0.01f}, White);
    glass->GetNode().SetLayer(GAMELAYER::Number(GAMELAYER::Mirror));
    glass->GetNode().Add<EFMirror>()->m_IsFlatMirror = false;
    // Blue stands before the glass and yellow behind it. Mirrored at z = 0, blue appears at z = 4,
    // fourteen from the camera and still two to the right.
    AddBox({2, 3, -4}, glm::vec3(1), {0, 0, 1, 1});
    AddBox({-2, 3, 4}, glm::vec3(1), {1, 1, 0, 1});
    Draw();
    const Picture picture = glass->SharedMaterial()->GetTexture("_ReflectionTex")->Read();
    EXPECT_EQ(picture.At(146, 128), ByteColor(0, 0, 255)) << "on the side where it stands";
    EXPECT_EQ(Count(picture, ByteColor(255, 255, 0)), 0);
}

TEST_F(Reflections, OfTwoMirrorsStayApartWhenTheyHaveOneMaterial) {
    const auto shader = Shader::Parse(R"(
@texture _ReflectionTex black Clamp
@pass Forward
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _ReflectionTex;
void main() { outColor = texture(_ReflectionTex, gl_FragCoord.xy * _Screen.zw); }
)",
                                      "Mirror.shader");
    const auto shining = std::make_shared<Material>(shader);
    const auto low = AddFloor(), high = AddFloor();
    // Right above the box, so that it has nothing to show.
    high->GetNode().SetLocalPosition({0, 2, 0});
    high->GetNode().SetLocalScale({1, 0.02f, 1});
    for (const auto& floor : {low, high}) {
        floor->SetSharedMaterial(shining);
        floor->GetNode().Add<EFMirror>();
    }
    // Counts the box itself and its image in the low floor. If the mirrors shared one texture, the
    // empty view of the high one could replace that image, and the count would change once it is
    // gone.
    const int both = Count(Draw(), ByteColor(255, 0, 0));
    high->GetNode().SetActive(false);
    EXPECT_EQ(Count(Draw(), ByteColor(255, 0, 0)), both);
}

}  // namespace
