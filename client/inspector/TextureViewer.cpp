/*
 * Draws inspector buttons for textures and sprites, and a window that shows the picked one over a
 * checkered ground. A click stores the picture and enables the component; OnGui then draws the
 * window until the same button or Close disables it. At most one of inspectorTexture and
 * inspectorSprite is set, as each field clears the other one, and OnDisable drops both, so a
 * closed window keeps neither alive.
 */
#include "client/inspector/TextureViewer.h"

#include "client/inspector/Utility.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

namespace client {
namespace {

using namespace engine;

// In window coordinates. 15 + 270 leaves a margin of 15 in the window's width of 300, and the
// picture ends at y 300, above the buttons that start at 315.
constexpr Rect PicturePlace{15, 30, 270, 270};

std::string NameOf(const Texture& texture) {
    const auto* target = dynamic_cast<const RenderTexture*>(&texture);
    return target ? target->Name() : texture.AssetName();
}

bool IsPressed(const std::string& name, const char* type) {
    return gui::Button(Format("{0} ({1})  (Click to view)", {name, type}), {}, Utility::ButtonStyle);
}

bool IsPressed(const char* text, float y) {
    return gui::Button(text, {.at = Rect{PicturePlace.x, y, PicturePlace.width, 25}}, Utility::ButtonStyle);
}

std::shared_ptr<Texture> MakeChecks() {
    Picture picture(16, 16, {192, 192, 192});
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if ((x + y) % 2 != 0) picture.At(x, y) = {128, 128, 128};
    auto texture = std::make_shared<Texture>(std::move(picture));
    // 16 pixels are stretched over 270, and a smoothing filter would blur the squares into each
    // other.
    texture->SetFilter(TextureFilter::Point);
    return texture;
}

}  // namespace

void TextureViewer::DrawTextureField(const std::shared_ptr<Texture>& texture) {
    if (!texture) return gui::Label("Texture is null", {}, Utility::YelloLabelStyle);
    const bool isTarget = dynamic_cast<const RenderTexture*>(texture.get());
    if (!IsPressed(NameOf(*texture), isTarget ? "RenderTexture" : "Texture")) return;
    // A second click on the shown picture closes the window; OnDisable then clears the reference.
    if (texture == inspectorTexture) return SetEnabled(false);
    SetEnabled(true);
    inspectorTexture = texture;
    inspectorSprite = nullptr;
}

void TextureViewer::DrawSpriteField(const std::shared_ptr<Sprite>& sprite) {
    if (!sprite || !sprite->texture) return gui::Label("Sprite is null", {}, Utility::YelloLabelStyle);
    if (!IsPressed(sprite->name, "Sprite")) return;
    if (sprite == inspectorSprite) return SetEnabled(false);
    SetEnabled(true);
    inspectorTexture = nullptr;
    inspectorSprite = sprite;
    // The sprite's rectangle is divided by the texture's size: x 64 and width 32 in a texture 256
    // wide become 0.25 and 0.125.
    const glm::vec2 size(sprite->texture->Width(), sprite->texture->Height());
    const auto [x, y, width, height] = sprite->rect;
    spriteRect = {x / size.x, y / size.y, width / size.x, height / size.y};
    viewSpriteFull = false;
}

std::string TextureViewer::WindowName() const {
    return inspectorTexture ? NameOf(*inspectorTexture) : inspectorSprite ? inspectorSprite->name : std::string();
}

void TextureViewer::OnDisable() {
    inspectorTexture = nullptr;
    inspectorSprite = nullptr;
}

void TextureViewer::OnGui() {
    if (!inspectorTexture && !inspectorSprite) return;
    textureWindowPos =
        gui::Window(windowID, textureWindowPos, WindowName(), Utility::GrayWindowStyle, true, [this] { DrawWindow(); });
}

void TextureViewer::DrawWindow() {
    // Made on the first drawing and kept when the window closes. It has to be drawn before the
    // picture, or it would cover it.
    if (!background) background = MakeChecks();
    gui::Draw(PicturePlace, background);
    if (inspectorTexture)
        gui::Draw(PicturePlace, inspectorTexture);
    else
        DrawSprite();
    if (!IsPressed("Close", 405)) return;
    viewSpriteFull = false;
    SetEnabled(false);
}

void TextureViewer::DrawSprite() {
    // A caller may have taken it away since.
    if (!inspectorSprite->texture) return;
    if (viewSpriteFull) {
        gui::Draw(PicturePlace, inspectorSprite->texture);
        if (IsPressed("Draw Rect", 360)) drawLines = !drawLines;
        if (drawLines) DrawEdges();
    } else {
        gui::Draw(PicturePlace, inspectorSprite->texture, spriteRect);
    }
    // Asked after the drawing, so a click changes what the next pass shows.
    if (IsPressed("View Full Texture", 315)) viewSpriteFull = !viewSpriteFull;
}

void TextureViewer::DrawEdges() const {
    constexpr Color Green{0, 1, 0, 1};
    const auto [left, top, width, height] = PicturePlace;
    // With y 0.25 and height 0.5, the horizontal lines stand at 30 + 0.75 * 270 = 232.5 and 30 +
    // 0.25 * 270 = 97.5.
    const auto [x, y, ownWidth, ownHeight] = spriteRect;
    for (const float edge : {x, x + ownWidth}) gui::Fill({left + edge * width, top, 1, height}, Green);
    // The GUI counts from the top.
    for (const float edge : {y, y + ownHeight}) gui::Fill({left, top + (1 - edge) * height, width, 1}, Green);
    LogInfo(Format("({0}, {1}, {2}, {3})", {x, y, ownWidth, ownHeight}));
}

}  // namespace client
