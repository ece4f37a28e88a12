/*
 * Draws small scenes and checks single pixels, so that what materials, shaders, textures, lights
 * and fog do is pinned down by exact colours. A test usually places squares, sets up their
 * materials, calls Draw and reads the picture, in which one world unit is one pixel and y grows
 * upwards. Draw shows the state of that moment, so a test can change one value and draw again.
 * Properties and flags that belong to the whole program outlive a test, and whoever sets them
 * takes them back at its end.
 */
#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Light.h"
#include "engine/render/Tonemapping.h"
#include "tests/engine/render/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
const ByteColor Black(0, 0, 0);

class Drawing : public Stage {};

TEST_F(Drawing, AQuadKeepsItsExactColorAndPlace) {
    AddSquare({20, 30, 0}, 10, {1, 0.5f, 0, 1});
    const Picture picture = Draw();
    // A square of 10 around (20, 30) covers the pixels 15 to 24 across and 25 to 34 up, so 14 and
    // 35 lie just outside. Half of 255 is 127.5, which rounds to 128.
    EXPECT_EQ(picture.At(20, 30), ByteColor(255, 128, 0));
    EXPECT_EQ(picture.At(15, 25), ByteColor(255, 128, 0));
    EXPECT_EQ(picture.At(14, 30), Black);
    EXPECT_EQ(picture.At(20, 35), Black);
}

TEST_F(Drawing, OnlyClockwiseFacesShow) {
    AddSquare({20, 20, 0}, 10, Red)->GetNode().SetLocalEuler({0, 180, 0});
    AddSquare({40, 20, 0}, 10, Green);
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 20), Black);
    EXPECT_EQ(picture.At(40, 20), ByteColor(0, 255, 0));
}

TEST_F(Drawing, TransparentOnesFollowTheirQueuesAndBlend) {
    // The nearer one has the smaller queue and is drawn over all the same.
    AddSquare({20, 20, 5}, 10, {1, 0, 0, 0.5f}, "Blended")->SharedMaterial()->SetQueue(3002);
    AddSquare({20, 20, 0}, 10, Green, "Blended")->SharedMaterial()->SetQueue(3001);
    // In the same queue the far square comes first.
    AddSquare({40, 20, 0}, 10, Green, "Blended");
    AddSquare({40, 20, 5}, 10, Red, "Blended");
    // The sorting order comes before the queue.
    AddSquare({60, 20, 0}, 10, Blue, "Blended")->sortingOrder = -1;
    AddSquare({60, 20, 0}, 10, Red, "Blended")->SharedMaterial()->SetQueue(2600);
    const Picture picture = Draw();
    // Half of red goes over the full green: 128 of red, and 127 left of the green.
    EXPECT_EQ(picture.At(20, 20), ByteColor(128, 127, 0));
    EXPECT_EQ(picture.At(40, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(60, 20), ByteColor(255, 0, 0));
}

TEST_F(Drawing, TexturesStandUprightAndClipWhereTheShaderSays) {
    Picture corners(2, 2, {255, 255, 255});
    corners.At(0, 0) = {255, 0, 0};
    corners.At(1, 1) = {0, 0, 255};
    const auto texture = std::make_shared<Texture>(corners);
    texture->SetFilter(TextureFilter::Point);
    const auto shader = Shader::Parse(R"(
@texture _MainTex
@keywords _CLIP
@pass Forward
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() {
#ifdef _CLIP
    if (uv.x > 0.5) discard;
#endif
    outColor = texture(_MainTex, uv);
}
)",
                                      "Clip.shader");
    ASSERT_TRUE(shader);
    for (const float x : {20.0f, 60.0f}) {
        const auto material = AddSquare({x, 20, 0}, 20, Red)->SharedMaterial();
        material->SetShader(shader);
        material->SetTexture("_MainTex", texture);
        // Both squares share one shader, and the keyword picks its variant for each material: only
        // the one at 60 loses its right half.
        material->SetKeyword("_CLIP", x > 40);
    }
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(15, 15), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(25, 25), ByteColor(0, 0, 255));
    EXPECT_EQ(picture.At(25, 15), ByteColor(255, 255, 255));
    EXPECT_EQ(picture.At(55, 15), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(65, 25), Black);
}

TEST_F(Drawing, PicturesEndAsTheShaderSays) {
    Picture halves(2, 2, {255, 0, 0});
    halves.At(0, 1) = halves.At(1, 1) = {0, 0, 255};
    const auto texture = std::make_shared<Texture>(halves);
    const auto shader = [](const std::string& end) {
        return Shader::Parse("@texture _MainTex white " + end +
                                 "\n@pass Forward\n@vertex\nout vec2 uv;\n"
                                 "void main() { uv = inUv; gl_Position = ClipPosition(); }\n@fragment\n"
                                 "uniform sampler2D _MainTex;\nin vec2 uv;\n"
                                 "void main() { outColor = texture(_MainTex, uv); }\n",
                             end);
    };
    // The three squares share one texture, with the clamped one in the middle, so the clamping of
    // one shader must not stick to the texture for the others.
    for (const auto& [x, end] : {std::pair(20.0f, ""), {60.0f, "Clamp"}, {100.0f, ""}}) {
        const auto material = AddSquare({x, 20, 0}, 20, Red)->SharedMaterial();
        material->SetShader(shader(end));
        material->SetTexture("_MainTex", texture);
    }
    const Picture picture = Draw();
    // The lowest pixel is at 0.025 of the height, 0.45 texels below the middle of the lowest row.
    // Wrapping round mixes in 45% of the upper row there, about 115 of blue; clamping leaves pure
    // red.
    for (const int x : {20, 100}) EXPECT_GT(picture.At(x, 10).b, 100) << "its top, on the other side";
    EXPECT_EQ(picture.At(60, 10), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(60, 29), ByteColor(0, 0, 255));
}

TEST_F(Drawing, PicturesStaySharpOnSlopesIfWanted) {
    if (display.Device().MostAnisotropy() == 1) GTEST_SKIP() << "not with this driver";
    Picture stripes(256, 256, {0, 0, 0});
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x)
            if (x / 4 % 2) stripes.At(x, y) = {255, 255, 255};
    const auto road = AddSquare({160, 90, 0}, 256, {1, 1, 1, 1});
    // Tilted by 80 degrees, the road squeezes nearly 6 rows of texels into one pixel (1 / cos 80
    // is 5.8), while the columns stay one to one. Picking a smaller level for the rows blurs the
    // stripes too, unless the sampler treats the two directions apart.
    road->GetNode().SetLocalEuler({80, 0, 0});
    road->SharedMaterial()->SetTexture("_MainTex", std::make_shared<Texture>(stripes, true));
    // The road covers 32 to 288 across, so pixel 162 falls on texel 130, in a black stripe, and
    // pixel 166 on texel 134, in a white one.
    const auto contrast = [&] {
        const Picture picture = Draw();
        return picture.At(166, 90).g - picture.At(162, 90).g;
    };
    EXPECT_LT(contrast(), 100);
    Texture::isSharpOnSlopes = true;
    EXPECT_GT(contrast(), 250);
    Texture::isSharpOnSlopes = false;
}

TEST_F(Drawing, CubesAreReadByDirection) {
    // Each side has a colour of its own, and is white at its lower left.
    const int colors[] = {0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00, 0xFF00FF, 0x00FFFF};
    std::array<Picture, 6> sides;
    for (std::size_t i = 0; i < 6; ++i) {
        sides[i] = Picture(4, 4, {colors[i] >> 16, colors[i] >> 8 & 255, colors[i] & 255});
        sides[i].At(0, 0) = {255, 255, 255};
    }
    const auto shader = Shader::Parse(
        "@vector _Way 0 0 1 0\n@pass Forward\n@vertex\nvoid main() { gl_Position = ClipPosition(); }\n@fragment\n"
        "uniform samplerCube _Cube;\nuniform vec4 _Way;\n"
        "void main() { outColor = textureLod(_Cube, _Way.xyz, 0.0); }\n",
        "Cube");
    const auto cube = std::make_shared<Texture>(sides);
    cube->SetFilter(TextureFilter::Point);
    const auto show = [&](float x, glm::vec3 way) {
        const auto material = AddSquare({x, 20, 0}, 10, Red)->SharedMaterial();
        material->SetShader(shader);
        material->SetTexture("_Cube", cube);
        material->SetVector("_Way", glm::vec4(way, 0));
    };
    // The sides go in the order +x, -x, +y, -y, +z, -z, matching colors one by one. A way straight
    // along an axis hits the middle of its side, clear of the white corner texel.
    const glm::vec3 ways[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    for (int i = 0; i < 6; ++i) show(20.0f + 20 * float(i), ways[i]);
    // Looking ahead, -x is on the left; looking to the right, +z is.
    show(160, {-0.9f, -0.9f, 1});
    // At 0.9 of the way to the edge the sample falls on texel 0 of 4, since (1 - 0.9) / 2 * 4 is
    // 0.2. A side that is mirrored or turned would show its plain colour here.
    show(180, {1, -0.9f, 0.9f});
    const Picture picture = Draw();
    for (int i = 0; i < 6; ++i)
        EXPECT_EQ(picture.At(20 + 20 * i, 20), ByteColor(colors[i] >> 16, colors[i] >> 8 & 255, colors[i] & 255)) << i;
    EXPECT_EQ(picture.At(160, 20), ByteColor(255, 255, 255));
    EXPECT_EQ(picture.At(180, 20), ByteColor(255, 255, 255));
}

TEST_F(Drawing, ABrokenShaderShowsALoudColorAndOneLine) {
    std::vector<std::string> lines;
    const LogSubscription subscription([&](const LogEntry& entry) { lines.push_back(entry.text); });
    const auto broken = Shader::Parse(
        "@pass Forward\n@vertex\nvoid main() { gl_Position = ClipPosition(); }\n@fragment\nvoid main() { outColor = "
        "nothing; }\n",
        "Broken.shader");
    AddSquare({20, 20, 0}, 10, Red)->SharedMaterial()->SetShader(broken);
    AddSquare({40, 20, 0}, 10, Red)->SharedMaterial()->SetShader(nullptr);
    // Two draws, so that a shader failing in each frame would be seen to log twice.
    Draw();
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 20), ByteColor(255, 0, 255));
    EXPECT_EQ(picture.At(40, 20), ByteColor(255, 0, 255));
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_THAT(lines[0], testing::HasSubstr("Broken.shader"));
    EXPECT_THAT(lines[0], testing::HasSubstr(":5"));

    EXPECT_FALSE(Shader::Parse("\xEF\xBB\xBF@pass Forward\n@cull Sideways\n", "Wrong.shader"));
    EXPECT_THAT(lines.back(), testing::StartsWith("Wrong.shader:2: "));
    std::string many;
    for (int i = 0; i < 51; ++i) many += "@pass Forward\n";
    EXPECT_FALSE(Shader::Parse(many, "Many.shader"));
}

TEST_F(Drawing, ValuesComeFromTheBlockThenTheMaterialThenEverybody) {
    const auto shader = Shader::Parse(R"(
@color _Tint 0 0 1
@pass Forward
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
uniform vec4 _Tint;
void main() { outColor = _Tint; }
)",
                                      "Tint.shader");
    const auto add = [&](float x) {
        const auto renderer = AddSquare({x, 20, 0}, 10, Red);
        renderer->SetSharedMaterial(std::make_shared<Material>(shader));
        return renderer;
    };
    add(20);
    // Nobody has set _Tint yet, so the default in the source shows.
    EXPECT_EQ(Draw().At(20, 20), ByteColor(0, 0, 255));
    GlobalProperties().SetColor("_Tint", {0, 1, 1, 1});
    const auto own = add(40), block = add(60);
    own->SharedMaterial()->SetColor("_Tint", Green);
    block->SharedMaterial()->SetColor("_Tint", Green);
    block->Block().SetColor("_Tint", Red);
    const Picture picture = Draw();
    GlobalProperties().Remove("_Tint");
    EXPECT_EQ(picture.At(20, 20), ByteColor(0, 255, 255));
    EXPECT_EQ(picture.At(40, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(60, 20), ByteColor(255, 0, 0));
}

TEST_F(Drawing, AnOwnMaterialIsCopiedOnceAndSharedOnesReachAll) {
    const auto first = AddSquare({20, 20, 0}, 10, Red), second = AddSquare({40, 20, 0}, 10, Red);
    second->SetSharedMaterial(first->SharedMaterial());
    const auto own = first->OwnMaterial();
    EXPECT_EQ(first->OwnMaterial(), own);
    own->SetColor("_Color", Green);
    EXPECT_EQ(Draw().At(40, 20), ByteColor(255, 0, 0));
    second->SharedMaterial()->SetColor("_Color", Blue);
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(40, 20), ByteColor(0, 0, 255));
}

TEST_F(Drawing, ColorsOfAListAreReadByTheirNumber) {
    const auto shader = Shader::Parse(R"(
@pass Forward
@vertex
uniform vec4 _Colors[128];
out vec4 color;
void main() { color = _Colors[int(inColor.r * 255.0 + 0.5)]; gl_Position = ClipPosition(); }
@fragment
in vec4 color;
void main() { outColor = color; }
)",
                                      "List.shader");
    const auto renderer = AddSquare({20, 20, 0}, 10, Red);
    renderer->SharedMaterial()->SetShader(shader);
    renderer->SharedMaterial()->SetColor("_Colors100", Green);
    // A byte of 100 reaches the shader as 100 / 255. Times 255, plus 0.5 and cut to a whole
    // number, it is 100 again, even if the float came out slightly low.
    renderer->mesh->Edit().colors.assign(4, {100, 100, 100, 100});
    EXPECT_EQ(Draw().At(20, 20), ByteColor(0, 255, 0));
}

TEST_F(Drawing, ABlitGoesThroughItsMaterial) {
    const auto source = std::make_shared<Texture>(Picture(4, 4, {200, 100, 0}));
    const auto target = std::make_shared<RenderTexture>(8, 4);
    EXPECT_EQ(target->Read().At(0, 0), ByteColor(0, 0, 0, 0));
    Material swap(Shader::Parse(R"(
@pass Copy
@depth Disabled Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { outColor = uv.x < 0.5 ? texture(_MainTex, uv) : texture(_MainTex, uv).bgra; }
)",
                                "Swap.shader"));
    display.Pipeline().Context().Blit(source, target, &swap);
    EXPECT_EQ(target->Read().At(1, 2), ByteColor(200, 100, 0));
    EXPECT_EQ(target->Read().At(6, 2), ByteColor(0, 100, 200));
}

TEST_F(Drawing, ADepthMapAndAPictureCanBeReadInTheMiddle) {
    // A pass draws squares into a depth map, then shows it; reading pixels between two draws moves neither.
    const auto map = std::make_shared<RenderTexture>(320, 180, 0, TextureFormat::Depth16);
    const auto square = AddSquare({20, 20, 0}, 10, Red);
    RenderContext& context = display.Pipeline().Context();
    context.SetTarget(map);
    context.Clear(std::nullopt, true);
    context.SetCamera(camera->WorldToCamera(), camera->Projection());
    context.DrawMesh(*square->mesh, square->GetNode().WorldMatrix(), *square->SharedMaterial());
    const auto copy = std::make_shared<RenderTexture>(320, 180);
    context.Blit(map, copy);
    // The square is 10 in front of the camera, whose range is 0.3 to 1000: (10 - 0.3) / 999.7 of the way.
    EXPECT_NEAR(copy->Read().At(20, 20).r, 2, 1);
    // The clear put the far end of the range everywhere, so a place without a square reads as the
    // full 255.
    EXPECT_EQ(copy->Read().At(40, 20).r, 255);

    context.SetTarget(copy);
    context.Clear(Green, false);
    map->Read();
    std::make_shared<RenderTexture>(4, 4)->Read();
    // The reads above went to two other targets; the blue must still land in copy, the target set
    // before them.
    context.Clear(Blue, false);
    EXPECT_EQ(copy->Read().At(0, 0), ByteColor(0, 0, 255));
}

TEST_F(Drawing, TheLightOfASceneGoesOffWithItsNode) {
    RenderSettings& settings = display.Pipeline().settings;
    settings.ambientLight = {0, 0.2f, 0, 1};
    AddSquare({20, 20, 0}, 10, {1, 1, 1, 1}, "Lit");
    // The ambient light has no red, so red here shows that a scene without lights is given some
    // light all the same.
    EXPECT_GT(Draw().At(20, 20).r, 50) << "a world without lights";
    const auto sun = NewNode("Sun");
    const auto light = sun->Add<Light>();
    light->color = {0.4f, 0.2f, 0, 1};
    light->intensity = 2;
    // The sun adds 0.4 * 2 = 0.8 of red, 204, and 0.2 * 2 of green on top of the ambient 0.2, 153.
    EXPECT_EQ(Draw().At(20, 20), ByteColor(204, 153, 0));
    sun->SetLocalEuler({60, 0, 0});
    // Turned by 60 degrees the sun gives only half, cos 60: 0.4 of red and 0.2 + 0.2 of green,
    // both 102.
    EXPECT_EQ(Draw().At(20, 20), ByteColor(102, 102, 0));
    sun->SetActive(false);
    // Only the ambient 0.2 is left, 51 of green.
    EXPECT_EQ(Draw().At(20, 20), ByteColor(0, 51, 0));
}

TEST_F(Drawing, LightMapsFallOnWhoNamesThem) {
    display.Pipeline().settings.ambientLight = {1, 1, 1, 1};
    // A black light adds nothing, yet counts as a light and keeps away the one given to a world
    // without any.
    NewNode("Night")->Add<Light>()->color = {0, 0, 0, 1};
    const auto square = AddSquare({20, 20, 0}, 10, {1, 1, 1, 1}, "Lit");
    square->mesh = std::make_shared<Mesh>(Mesh::Quad()->Data());
    square->mesh->Edit().uvs2.assign(4, {0.5f, 0.5f});
    const auto scene = NewNode("Scene");
    // The maps are filled in while the node is off, so that they are complete when switching it on
    // hands them to the settings.
    scene->SetActive(false);
    scene->Add<LightMaps>()->maps = {std::make_shared<Texture>(Picture(1, 1, {0, 0, 0})),
                                     std::make_shared<Texture>(Picture(1, 1, {255, 102, 0}))};
    scene->SetActive(true);
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 255, 255));
    square->lightMapIndex = 1;
    // Index 1 picks the second map, whose colour replaces the white of the ambient light; index 0
    // would give black.
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 102, 0));
    scene->SetActive(false);
    EXPECT_TRUE(display.Pipeline().settings.lightMaps.empty());
}

TEST_F(Drawing, HazeGrowsWithTheDistanceAndLiesLow) {
    display.Pipeline().settings.ambientLight = {1, 1, 1, 1};
    NewNode("Night")->Add<Light>()->color = {0, 0, 0, 1};
    PropertySet& all = GlobalProperties();
    all.SetColor("_TARVO_FogDistColor", Blue);
    all.SetColor("_TARVO_FogAtmosphereColor", Green);
    // The fog begins at 50 and lies between the heights 60 and 50.
    all.SetVector("_TARVO_FogParam", {50, 1, -0.1f, 6});
    // The camera stands at z -10: squares at z 90 are 100 away and deep in the fog, those at z -2
    // only 8. For the height, -0.1 * y + 6 is 0 at 60 and 1 at 50, so a square at 20 is covered
    // and one at 90 is free.
    for (const float z : {-2.0f, 90.0f})
        for (const float y : {20.0f, 90.0f}) AddSquare({z + 150, y, z}, 10, Red, "Lit");
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(240, 90), ByteColor(0, 0, 255));
    EXPECT_EQ(picture.At(148, 90), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(148, 20), ByteColor(0, 255, 0));
    display.Pipeline().settings.fog = false;
    EXPECT_EQ(Draw().At(240, 90), ByteColor(255, 0, 0));
    all.Clear();
}

TEST_F(Drawing, OwnMaterialsThatNobodyShowsGo) {
    const auto square = AddSquare({20, 20, 0}, 10, Red);
    const auto shared = square->SharedMaterial();
    std::weak_ptr<Material> first = square->OwnMaterial();
    EXPECT_EQ(square->OwnMaterial(), first.lock());
    square->SetSharedMaterial(shared);
    // Going back to a shared material gives up the copy, and the next request makes a new one. The
    // test holds it weakly so as not to keep it alive itself.
    EXPECT_TRUE(first.expired());
    EXPECT_NE(square->OwnMaterial(), shared);
}

}  // namespace
