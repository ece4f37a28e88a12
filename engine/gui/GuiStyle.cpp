/*
 * Gives the controls their default look, with backgrounds made from one color each and shared
 * between the states that look alike.
 */
#include "engine/gui/GuiStyle.h"

namespace engine {

GuiSkin::GuiSkin() {
    // Adding OnNormal to a plain state gives its switched-on counterpart, which gets the same
    // texture. This relies on both groups of states having the same order in looks.
    const auto ground = [](GuiStyle& style, std::initializer_list<GuiStyle::State> states, ByteColor color) {
        const auto texture = std::make_shared<PixelTexture>(color);
        for (const GuiStyle::State state : states) {
            style.looks[state].background = texture;
            style.looks[state + GuiStyle::OnNormal].background = texture;
        }
    };
    using enum GuiStyle::State;
    for (GuiStyle* style : {&button, &textField, &textArea}) {
        ground(*style, {Normal, Focused}, {50, 54, 60, 220});
        ground(*style, {Hover}, {80, 86, 96, 230});
        ground(*style, {Active}, {120, 130, 145, 240});
    }
    button.textPlace = box.textPlace = TextPlace::Center;
    toggle.hasTick = true;
    ground(window, {Normal}, {35, 37, 42, 240});
    for (GuiStyle* style : {&box, &verticalScrollbar}) ground(*style, {Normal}, {30, 32, 36, 170});
    ground(verticalScrollbarThumb, {Normal}, {110, 116, 128, 200});
    ground(verticalScrollbarThumb, {Hover, Active}, {160, 168, 180, 230});
}

}  // namespace engine
