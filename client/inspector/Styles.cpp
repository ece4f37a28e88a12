/*
 * Describes the looks of the inspector as recipes and turns each into a real style when it is
 * first asked for. The static styles hold just their recipe, so no skin is needed while the
 * program starts. Get copies the style of the skin that the recipe names, applies the changes and
 * lets Paint fill in the backgrounds; later calls give back the same style.
 */
#include "client/inspector/Utility.h"

namespace client {
namespace {

using namespace engine;
using enum GuiStyle::State;
using Recipe = MadeStyle::Recipe;
using States = MadeStyle::States;

// The states with "On" belong to controls that are switched on; the groups below pair each state
// with its counterpart, so that both look alike.
const States EachState{Normal, Hover, Active, Focused, OnNormal, OnHover, OnActive, OnFocused};
const States Resting{Normal, OnNormal};
const States Hovered{Hover, OnHover};
const States Calm{Normal, OnNormal, Hover, OnHover};
const States Pressed{Active, OnActive};
const States Chosen{Focused, OnFocused};

constexpr Color Orange{1, 0.6f, 0, 1};
constexpr Color White{1, 1, 1, 1};
constexpr Color Black{0, 0, 0, 1};
// An alpha of 128 out of 255 lets about half of the game shine through.
const ByteColor Dark(52, 52, 52, 128);
const ByteColor Middle(128, 128, 128, 128);
const ByteColor Bright(255, 255, 255, 128);
const ByteColor Red(255, 0, 0, 128);

Recipe Label(Color text, std::vector<MadeStyle::Ground> grounds = {}) {
    return {.base = &GuiSkin::label, .grounds = std::move(grounds), .texts = {Normal}, .text = text};
}

Recipe Window(ByteColor ground, Color text) {
    return {.base = &GuiSkin::window, .grounds = {{EachState, ground}}, .texts = EachState, .text = text};
}

// Adds the grounds for pressed and chosen buttons to those of the caller, who has to cover the
// resting and hovered states. OnNormal is the state by which Get notices that the backgrounds are
// missing.
Recipe Button(std::vector<MadeStyle::Ground> calm) {
    calm.push_back({Pressed, Bright});
    calm.push_back({Chosen, Red});
    return {.base = &GuiSkin::button, .grounds = std::move(calm), .textPlace = TextPlace::Left, .tested = OnNormal};
}

Recipe PlainButton() {
    return Button({{Resting, {28, 28, 28, 128}}, {Hovered, Middle}});
}

Recipe SelectedButton() {
    return Button({{Calm, Middle}});
}

// Works on its own copy and greys the text in all states, leaving the grounds as they were.
Recipe Inactivated(Recipe recipe) {
    recipe.texts = EachState;
    recipe.text = {0.5f, 0.5f, 0.5f, 1};
    return recipe;
}

// The font size of 0 leaves that of the skin, as Get takes over sizes above 0 only.
Recipe Bar(GuiStyle GuiSkin::*base, ByteColor calm) {
    return {.base = base, .grounds = {{Calm, calm}, {Pressed, Middle}, {Chosen, Red}}, .fontSize = 0};
}

// Names no style of the skin, so Get starts from an empty one.
Recipe Strip(float fontSize) {
    return {.grounds = {{{Normal}, {255, 255, 255}}}, .fontSize = fontSize, .margin = 7};
}

}  // namespace

MadeStyle Utility::LabelStyle({.base = &GuiSkin::label});
MadeStyle Utility::YelloLabelStyle(Label(Orange));
MadeStyle Utility::WhiteLabelStyle(Label(White));
MadeStyle Utility::BackgroundedWhiteLabelStyle(Label(White, {{Resting, Dark}, {Hovered, Middle}}));
MadeStyle Utility::BlackLabelStyle(Label(Black, {{{Normal}, {0, 0, 0, 0}}}));
MadeStyle Utility::TextFieldStyle({.base = &GuiSkin::textField});
MadeStyle Utility::TextAreaStyle({.base = &GuiSkin::textField});
MadeStyle Utility::ToggleStyle({.base = &GuiSkin::toggle});
MadeStyle Utility::WindowStyle(Window(Dark, Black));
MadeStyle Utility::DarkWindowStyle(Window({52, 52, 52}, Orange));
MadeStyle Utility::GrayWindowStyle(Window({128, 128, 128}, White));
MadeStyle Utility::WhiteWindowStyle(Window({255, 255, 255}, Orange));
// The order matters: the first ground covers all states, and the second then replaces it for the
// resting ones. Swapped, the bar would look the same at rest as when it is touched.
MadeStyle Utility::ResizeLine({.base = &GuiSkin::box,
                               .grounds = {{EachState, {200, 200, 200, 200}}, {Resting, {52, 52, 52, 200}}},
                               .fontSize = 0});
MadeStyle Utility::BoxStyle({.base = &GuiSkin::box, .grounds = {{Calm, Dark}, {Pressed, Middle}, {Chosen, Red}}});
MadeStyle Utility::ButtonStyle(PlainButton());
MadeStyle Utility::InactivatedButtonStyle(Inactivated(PlainButton()));
MadeStyle Utility::InactivatedSelectedButtonStyle(Inactivated(SelectedButton()));
MadeStyle Utility::SelectedButtonStyle(SelectedButton());
MadeStyle Utility::VerticalScrollbarStyle(Bar(&GuiSkin::verticalScrollbar, Middle));
MadeStyle Utility::VerticalScrollbarThumbStyle(Bar(&GuiSkin::verticalScrollbarThumb, Dark));
MadeStyle Utility::HorizontalScrollbarStyle(Bar(&GuiSkin::verticalScrollbar, Middle));
MadeStyle Utility::HorizontalScrollbarThumbStyle(Bar(&GuiSkin::verticalScrollbarThumb, Dark));
MadeStyle Utility::ColorStyle(Strip(24));
MadeStyle Utility::Line(Strip(0));

GuiStyle& MadeStyle::Get() {
    if (!mStyle) {
        // A copy, so the changes below do not reach the skin itself.
        mStyle = mRecipe.base ? gui::Skin().*mRecipe.base : GuiStyle();
        mStyle->textPlace = mRecipe.textPlace.value_or(mStyle->textPlace);
        mStyle->margin = mRecipe.margin;
        for (const GuiStyle::State state : mRecipe.texts) mStyle->looks[state].text = mRecipe.text;
        if (mRecipe.fontSize > 0) mStyle->fontSize = mRecipe.fontSize;
        Paint();
    } else if (!mRecipe.grounds.empty() && !mStyle->looks[mRecipe.tested].background) {
        Paint();
    }
    return *mStyle;
}

// The states of one ground share a texture. Where two grounds name the same state, the later one
// wins.
void MadeStyle::Paint() {
    for (const Ground& ground : mRecipe.grounds) {
        const auto texture = Utility::CreateTextureInColour(ground.color);
        for (const GuiStyle::State state : ground.states) mStyle->looks[state].background = texture;
    }
}

std::shared_ptr<Texture> Utility::CreateTextureInColour(ByteColor color) {
    return std::make_shared<PixelTexture>(color);
}

void Utility::DrawLine(float height) {
    gui::Fill(gui::Reserve({.height = height}, Line), LineColor);
}

// The caller keeps the position, which is passed by reference, so that the view stays scrolled
// from one pass to the next.
gui::ScrollView Utility::BeginScrollView(glm::vec2& position, const gui::Place& place) {
    return gui::ScrollView(position, place, {}, VerticalScrollbarStyle, VerticalScrollbarThumbStyle);
}

}  // namespace client
