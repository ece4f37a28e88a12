#include "engine/text/SceneText.h"

#include <cmath>

#include "engine/object/Node.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/text/WidgetText.h"

namespace engine {
namespace {

/// Characters are drawn so large in the font's texture, and scaled from there.
constexpr int PixelsOfLine = 48;
const PropertyId MainTexture("_MainTex");

}  // namespace

void SceneText::OnCreate() {
    if (!mFont) mFont = Font::Default();
    mMesh = std::make_shared<Mesh>();
    const auto renderer = GetNode().GetOrAdd<MeshRenderer>();
    renderer->mesh = mMesh;
    if (!renderer->SharedMaterial())
        renderer->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Blended")));
    Build();
}

void SceneText::SetText(std::string text) {
    if (std::exchange(mText, std::move(text)) != mText) Build();
}

void SceneText::SetFont(std::shared_ptr<Font> font) {
    mFont = font ? std::move(font) : Font::Default();
    Build();
}

void SceneText::SetSize(float size) {
    mSize = size;
    Build();
}

void SceneText::SetColor(Color color) {
    mColor = color;
    Build();
}

void SceneText::Build() {
    if (!mMesh) return;
    WidgetText::settings = {.font = mFont, .fontSize = PixelsOfLine, .tint = mColor};
    const glm::vec2 size = WidgetText::PrintedSize(mText);
    // Rounded up: in a narrower region the last letter would begin a new line.
    WidgetText::settings.regionWidth = static_cast<int>(std::ceil(size.x));
    WidgetText::settings.alignment = TextAlignment::Center;
    std::vector<GlyphQuad> quads;
    WidgetText::Print(mText, quads);
    mGeneration = mFont->Generation();

    MeshData& data = mMesh->Edit();
    data.Clear();
    for (const GlyphQuad& quad : quads)
        // Clockwise from the lower left.
        for (const glm::vec2 corner : {glm::vec2(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
            const glm::vec2 place =
                glm::vec2(quad.place.x, quad.place.y) + corner * glm::vec2(quad.place.width, quad.place.height);
            data.positions.emplace_back((place + glm::vec2(-size.x, size.y) / 2.0f) * (mSize / PixelsOfLine), 0);
            data.uvs.push_back(glm::vec2(quad.uv.x, quad.uv.y) + corner * glm::vec2(quad.uv.width, quad.uv.height));
            data.colors.emplace_back(corner.y > 0 ? quad.top : quad.bottom);
        }
    data.IndexQuads();
}

void SceneText::OnWillRender(Camera&) {
    // The pictures of its characters may have moved, to make room for others.
    if (mFont->Generation() != mGeneration) Build();
    GetNode().Get<MeshRenderer>()->Block().SetTexture(MainTexture, mFont->GetTexture());
}

}  // namespace engine
