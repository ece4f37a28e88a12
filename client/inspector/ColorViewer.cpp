/*
 * Shows colours as fields and lets one at a time be picked in a window. A click in DrawColorField
 * makes its name current and loads the colour into resultColor; OnGui then draws the window, whose
 * field, hue line and sliders change resultColor, and a later DrawColorField with the same name
 * returns it to the owner. SetResultColor brings the controls in line with resultColor, while
 * PickInField goes the other way, from the place in the field to the colour. A texture that
 * depends on a changed colour is dropped and made again when next drawn.
 */
#include "client/inspector/ColorViewer.h"

#include <algorithm>
#include <cmath>

#include "client/inspector/Hues.h"
#include "client/inspector/Utility.h"
#include "engine/base/Format.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Texture.h"

namespace client {
namespace {

using namespace engine;

constexpr std::uint8_t ByteColor::*Channels[] = {&ByteColor::r, &ByteColor::g, &ByteColor::b, &ByteColor::a};
constexpr int Alpha = 3;
constexpr Color Black{0, 0, 0, 1};

std::string WholeText(float value) {
    return ToText(static_cast<std::int64_t>(value));
}

/// Colours that flow into each other, row by row from the bottom left.
void DrawBlend(Rect place, std::shared_ptr<Texture>& texture, int width, std::vector<ByteColor> colors) {
    // The size of the list gives the height: four colours at width 2 make two rows, so the list
    // must fill whole rows.
    const int height = static_cast<int>(colors.size()) / width;
    if (!texture) {
        Picture picture(width, height);
        picture.pixels = std::move(colors);
        texture = std::make_shared<Texture>(std::move(picture));
        texture->SetWrap(TextureWrap::Clamp);
    }
    // Colours flow from the middle of one pixel to that of the next: half of the outer ones stays away.
    const glm::vec2 half = 0.5f / glm::vec2(width, height);
    // For a picture of 2 by 2, half is 0.25, and the part from 0.25 to 0.75 is stretched over the
    // place.
    gui::Draw(place, texture, {half.x, half.y, 1 - 2 * half.x, 1 - 2 * half.y});
}

/// Where the finger is that holds a control: from 0 to 1, across and up. It is felt a little lower than it is, and the
/// last pixels count as the edge.
std::optional<glm::vec2> Touched(Rect place) {
    constexpr float Edge = 4;
    const auto point = gui::Pad({place.x, place.y - Edge, place.width, place.height});
    if (!point) return {};
    // On a control 250 wide, a touch at 246 or beyond counts as 1.
    const glm::vec2 part = glm::clamp(*point / glm::vec2(place.width - Edge, place.height - Edge), 0.0f, 1.0f);
    // The GUI counts downwards, the textures and markers from the bottom, hence the flip.
    return glm::vec2(part.x, 1 - part.y);
}

}  // namespace

MadeStyle ColorViewer::ColorFieldIStyle(
    {.base = &GuiSkin::label, .texts = {GuiStyle::Normal}, .text = Black, .fontSize = 26});

bool ColorViewer::IsFloat(const std::string& text) {
    const auto points = std::ranges::count(text, '.');
    // Digits and points must make up the whole text, so signs, spaces and exponents fail. Empty
    // text passes, as 0 equals 0.
    return points <= 1 && std::ranges::count_if(text, NumberOnly) + points == std::ssize(text);
}

Rect ColorViewer::ConvertToScreenSpace(Rect place) {
    // On a screen 1080 high, a place at y 100 with height 50 moves to 1080 - 100 - 50 = 930.
    place.y = std::ceil(static_cast<float>(ScreenSize().y) - place.y - place.height);
    return place;
}

Color ColorViewer::DrawColorField(const std::string& colorName, Color color) {
    static MadeStyle numbers = Utility::YelloLabelStyle.OfSize(16);
    gui::Label(Format("RGBA({0:F3}, {1:F3}, {2:F3}, {3:F3})", {color.r, color.g, color.b, color.a}), {.width = 250},
               numbers);
    const Rect place = gui::Reserve({.minWidth = 50}, Utility::ColorStyle);
    gui::Fill(place, {color.r, color.g, color.b, 1});
    // The lowest fifth shows the alpha as a grey, from black for 0 to white for 1.
    gui::Fill({place.x, place.y + place.height * 0.8f, place.width, place.height * 0.2f},
              {color.a, color.a, color.a, 1});
    gui::Label("(Click To Change)", {.at = Rect{place.x, place.y - place.height * 0.2f, place.width, place.height * 2}},
               color.g > 0 ? Utility::BlackLabelStyle : Utility::LabelStyle);
    // A click on the colour that is already being picked does not load it again.
    if (gui::Button("", {.at = place}, Utility::YelloLabelStyle) && currentName != colorName) {
        currentName = colorName;
        SetEnabled(true);
        resultColor = ByteColor(color);
        SetResultColor();
    }
    // Bytes would cut off a light that is brighter than white.
    if (currentName != colorName || ByteColor(color) == resultColor) return color;
    gui::CountEdit();
    return Color(resultColor);
}

void ColorViewer::SetResultColor() {
    currentColorMax = GetCurrentColorMax(resultColor);
    // The hue is one corner of the field's picture, so the old texture no longer fits.
    colorFieldTexture = nullptr;
    colorFieldLineY = GetLineColorToY(currentColorMax);
    colorFieldInput = ColorFieldColorToCoord(resultColor);
    ResetSubColors();
}

void ColorViewer::ResetSubColors() {
    for (int channel = 0; channel < 4; ++channel) {
        Slider& slider = sliders[static_cast<std::size_t>(channel)];
        slider.value = resultColor.*Channels[channel];
        slider.text = WholeText(slider.value);
        // The alpha slider runs from black to white for every colour and keeps its texture. The
        // others show the remaining channels too and must be made anew.
        if (channel != Alpha) slider.texture = nullptr;
    }
}

void ColorViewer::OnPause(bool) {
    // The finger has left the picker once the player is back in the game, whatever the screen says.
    if (!currentName.empty()) gui::ReleaseTouch();
}

void ColorViewer::OnGui() {
    if (currentName.empty()) return;
    static MadeStyle style = Utility::GrayWindowStyle.OfSize(15);
    // "Color##17.light.color" becomes "Color"; a name without the mark is shown whole.
    const std::string title = currentName.substr(0, currentName.find("##"));
    colorWindowPos = gui::Window(windowID, colorWindowPos, title, style, true, [this] { ColorFieldWindow(); });
}

void ColorViewer::ColorFieldWindow() {
    const auto [x, y, width, height] = colorWindowPos;
    // At 300 by 500 the field has sides of 250, the sliders start at 285, 320, 355 and 390, and
    // the Close button is at 460.
    const float side = height / 2;
    DrawField({10, 20, side, side});
    DrawLine({side + 15, 20, 20, side});
    for (int channel = 0; channel < 4; ++channel)
        DrawSlider(channel, {15, side + 35 * static_cast<float>(channel + 1), width - 60, 25});
    if (gui::Button("Close", {.at = Rect{15, height - 40, width - 30, 25}}, Utility::ButtonStyle)) SetEnabled(false);
}

void ColorViewer::DrawField(Rect place) {
    // The bottom row is black, and the top row runs from white to the pure hue.
    DrawBlend(place, colorFieldTexture, 2, {{0, 0, 0}, {0, 0, 0}, {255, 255, 255}, currentColorMax});
    if (const auto touched = Touched(place)) {
        colorFieldInput = *touched;
        PickInField();
    }
    gui::Label("O", {.at = Rect{place.x + colorFieldInput.x * (place.height - 11),
                                place.y - 4 + (1 - colorFieldInput.y) * (place.height - 15), 15, 20}});
}

void ColorViewer::DrawLine(Rect place) {
    DrawBlend(place, lineColorFieldTexture, 1,
              {{255, 0, 0}, {255, 255, 0}, {0, 255, 0}, {0, 255, 255}, {0, 0, 255}, {255, 0, 255}, {255, 0, 0}});
    if (const auto touched = Touched(place)) {
        colorFieldLineY = touched->y;
        currentColorMax = GetColorLine(colorFieldLineY);
        colorFieldTexture = nullptr;
        // The place in the field is kept and read with the new hue. SetResultColor would instead
        // work out the line's marker from the colour, and could move it away from the finger.
        PickInField();
    }
    gui::Fill({place.x, place.y + (place.height - 10) * (1 - colorFieldLineY), 27, 10}, Black);
}

void ColorViewer::PickInField() {
    // The field knows no alpha, so the old one is put back after the whole colour is replaced.
    const auto alpha = resultColor.a;
    resultColor = ColorFieldColor(currentColorMax, colorFieldInput);
    resultColor.a = alpha;
    ResetSubColors();
}

void ColorViewer::DrawSlider(int channel, Rect place) {
    Slider& slider = sliders[static_cast<std::size_t>(channel)];
    ByteColor least(0, 0, 0), most(255, 255, 255);
    if (channel != Alpha) {
        // Both ends share the two other channels, so the slider shows what moving this one would
        // give.
        least = most = {resultColor.r, resultColor.g, resultColor.b};
        least.*Channels[channel] = 0;
        most.*Channels[channel] = 255;
    }
    DrawBlend(place, slider.texture, 2, {least, most});

    if (const auto touched = Touched(place)) {
        // The fraction is cut off: the middle, 0.5, gives 127.
        resultColor.*Channels[channel] = static_cast<std::uint8_t>(touched->x * 255);
        // Alpha changes neither the hue nor the place in the field, so refreshing the sliders is
        // enough.
        if (channel == Alpha)
            ResetSubColors();
        else
            SetResultColor();
    }

    static MadeStyle box = Utility::TextFieldStyle.OfSize(12);
    slider.text = gui::TextField(slider.text, {.at = Rect{colorWindowPos.width - 38, place.y, 30, 25}}, box);
    // Text that is no number falls back to the current value; a number such as 300 puts the marker
    // at 255 and leaves resultColor alone.
    if (!IsFloat(slider.text))
        slider.text = WholeText(slider.value);
    else if (const auto number = ParseReal(slider.text))
        slider.value = std::clamp(static_cast<float>(*number), 0.0f, 255.0f);
    // At a window width of 300, the value 255 moves the marker by 230; with its own width of 10 it
    // ends flush with the slider, which is 240 wide.
    gui::Fill({place.x + (colorWindowPos.width - 70) * slider.value / 255, place.y, 10, 27}, Black);
}

}  // namespace client
