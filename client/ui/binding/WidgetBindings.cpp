#include "client/ui/binding/WidgetBindings.h"

#include <optional>

#include "client/render/UICameraPost.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/ui/StackLayout.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/ui/binding/LuaPercent.h"
#include "client/ui/binding/LuaTimeDiff.h"
#include "client/ui/binding/UITextureBinding.h"
#include "engine/base/Text.h"
#include "engine/text/SceneText.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetPopupList.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetToggle.h"
#include "engine/widget/WidgetTypewriterEffect.h"

namespace client {

using namespace engine;

namespace {

std::optional<Color> ColorOfRow(int id) {
    const auto row = id == -1 ? nullptr : Table::ColorBase.Get(id);
    if (!row) return std::nullopt;
    return Color{row->Red / 255.0f, row->Green / 255.0f, row->Blue / 255.0f, row->Alpha / 255.0f};
}

// Labels.

/// Rows for labels and inputs say nothing of the opacity.
template <class Set>
void SetOpaqueColor(const BoundValue& value, const Set& set) {
    if (const auto color = ColorOfRow(value.Int())) set(Color(color->r, color->g, color->b, 1));
}

void ShowText(WidgetLabel& label, const BoundValue& value, bool isShown) {
    // Scripts that hear of its object may give it a newer text.
    if (isShown) label.SetText(value.Text());
    label.GetNode().SetActive(isShown);
    value.ResetLayout();
}

const BindingClass<WidgetLabel> LabelBinding = {
    "LabelBinding",
    {
        // The text
        {"Text",
         [](WidgetLabel& label, const BoundValue& value) {
             label.SetText(value.Text());
             value.ResetLayout();
         }},
        // The text; it only shows when it is in `subValue`
        {"TextAndView",
         [](WidgetLabel& label, const BoundValue& value) { ShowText(label, value, value.IsSubValue()); }},
        // The text; it only shows when it is not in `subValue`
        {"TextAndNotView",
         [](WidgetLabel& label, const BoundValue& value) { ShowText(label, value, !value.IsSubValue()); }},
        // A row of the table ColorBase
        {"LabelColor",
         [](WidgetLabel& label, const BoundValue& value) {
             SetOpaqueColor(value, [&](Color color) { label.SetColor(color); });
         }},
        // A row of the table ColorBase, for the shadow or outline
        {"LabelEffectColor",
         [](WidgetLabel& label, const BoundValue& value) {
             SetOpaqueColor(value, [&](Color color) { label.SetEffectColor(color); });
         }},
        // A row of the table ColorBase
        {"LabelGradientTopColor",
         [](WidgetLabel& label, const BoundValue& value) {
             SetOpaqueColor(value, [&](Color color) { label.SetGradientTop(color); });
         }},
        // A row of the table ColorBase
        {"LabelGradientBottomColor",
         [](WidgetLabel& label, const BoundValue& value) {
             SetOpaqueColor(value, [&](Color color) { label.SetGradientBottom(color); });
         }},
    },
    "LabelBinding not find Label id ={0}",
};

const BindingClass<SceneText> TextMeshBinding = {
    "TextMeshBinding",
    {
        // The text
        {"TexMeshText", [](SceneText& text, const BoundValue& value) { text.SetText(value.Text()); }},
    },
    "TextMeshBinding not find TextMesh id ={0}",
};

const BindingClass<WidgetTypewriterEffect> TypeWriteBinding = {
    "TypeWriteBinding",
    {
        // `ResetToBeginning` types the text anew, `Finish` shows the rest of it
        {"TypeWriter",
         [](WidgetTypewriterEffect& typewriter, const BoundValue& value) {
             const std::string order = value.Text();
             if (order == "ResetToBeginning") typewriter.ResetToBeginning();
             if (order == "Finish") typewriter.Finish();
         }},
        // A text to type
        {"TextTypeWriter",
         [](WidgetTypewriterEffect& typewriter, const BoundValue& value) {
             const auto label = typewriter.GetNode().Get<WidgetLabel>();
             label->DialogueReset();
             typewriter.ResetToBeginning();
             label->SetText(value.Text());
         }},
    },
    "TypeWriteBinding not find TypeWrite id ={0}",
    "TypeWriteBinding not find uiLabel id ={0}",
};

// Pictures.

const BindingClass<WidgetSprite> SpriteBinding = {
    "SpriteBinding",
    {
        // A picture of its atlas; a button with a `normalSprite` needs ButtonSprite
        {"spriteName",
         [](WidgetSprite& sprite, const BoundValue& value) {
             if (!value.IsBlank()) sprite.SetSpriteName(value.Text());
         }},
        // The name of another atlas
        {"Atlas",
         [](WidgetSprite& sprite, const BoundValue& value) {
             const auto* text = std::get_if<std::string>(&value.raw);
             if (!text) throw FormatError("no name of an atlas: " + value.Text());
             if (!Trimmed(*text).empty() && !value.IsBlank()) sprite.SetAtlas(value.Text(), "");
         }},
        // A row of the table Icon
        {"IconId",
         [](WidgetSprite& sprite, const BoundValue& value) { TableHelper::SetSpriteIconId(sprite, value.Int()); }},
        // A row of the table Icon, for its round form, in the atlas with "Circle" behind its name
        {"CircleIconId",
         [](WidgetSprite& sprite, const BoundValue& value) {
             if (value.Int() != -1 && BaseBinding::TextOf(value.raw) != " ")
                 TableHelper::SetCicleSpriteIconId(sprite, value.Int());
         }},
        // Units
        {"spriteWidth", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetWidth(value.Int()); }},
        // Units
        {"spriteHeigth", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetHeight(value.Int()); }},
        // The greater, the further in front
        {"spriteDepth", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetDepth(value.Int()); }},
        // How much of it shows, from 0 to 1
        {"spriteFillAmount",
         [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetFillAmount(value.Float()); }},
        // 0 as it is, 1 mirrored, 2 upside down, 3 both
        {"Filp", [](WidgetSprite& sprite,
                    const BoundValue& value) { sprite.SetFlip(static_cast<WidgetBasicSprite::Flip>(value.Int())); }},
        // A row of the table ColorBase; white for -1
        {"spriteColorTable",
         [](WidgetSprite& sprite, const BoundValue& value) {
             sprite.SetColor(ColorOfRow(value.Int()).value_or(Color{1, 1, 1, 1}));
         }},
    },
    /*missing=*/nullptr,
    /*missingLabel=*/nullptr,
    /*isOptional=*/true,
};

const BindingClass<WidgetTexture> TextureColorBinding = {
    "UITextureBinding",
    {
        // A row of the table ColorBase; white for -1
        {"TextureColor",
         [](WidgetTexture& texture, const BoundValue& value) {
             texture.SetColor(ColorOfRow(value.Int()).value_or(Color{1, 1, 1, 1}));
         }},
        // From 0 to 1
        {"TextureAlpha", [](WidgetTexture& texture, const BoundValue& value) { texture.SetAlpha(value.Float()); }},
    },
};

// Rectangles.

void SetSize(Widget& widget, const BoundValue& value) {
    const auto parts = value.ExactParts(2);
    if (!parts.empty()) widget.SetSize(StrictInt(parts[0]), StrictInt(parts[1]));
}

/// The node stays, the picture moves.
void SetPivot(Widget& widget, const BoundValue& value) {
    const int pivot = value.Int();
    if (pivot < 0 || pivot > static_cast<int>(WidgetPivot::BottomRight))
        return Logger::Error("UIWidgetBinding: there is no pivot {0}", pivot);
    const glm::vec3 place = widget.GetNode().LocalPosition();
    widget.SetPivot(static_cast<WidgetPivot>(pivot));
    widget.GetNode().SetLocalPosition(place);
}

const BindingClass<Widget> UIWidgetBinding = {
    "UIWidgetBinding",
    {
        // From 0 to 1
        {"AlphaSet", [](Widget& widget, const BoundValue& value) { widget.SetAlpha(value.Float()); }},
        // The greater, the further in front
        {"WidgetDepath", [](Widget& widget, const BoundValue& value) { widget.SetDepth(value.Int()); }},
        // width,height
        {"WidgetSize", SetSize},
        // From 0 at the top left, row by row, to 8 at the bottom right; the object stays where it is
        {"WidgetPivot", SetPivot},
    },
};

const BindingClass<StackLayout> StackLayoutBinding = {
    "StackLayout",
    {
        // Any value arranges it anew
        {"SetStackLayout", [](StackLayout& stack, const BoundValue&) { stack.SetLayout(); }},
    },
    "StackLayout not find Label id ={0}",
};

const BindingClass<WidgetPanel> UIPanelBinding = {
    "UIPanelBinding",
    {
        // The greater, the further in front
        {"PanelDepath", [](WidgetPanel& panel, const BoundValue& value) { panel.SetDepth(value.Int()); }},
    },
};

const BindingClass<UICameraPost> UICameraPostBinding = {
    "UICameraPostBinding",
    {
        // Changes nothing
        {"UICameraPost", [](UICameraPost& post, const BoundValue& value) { post.SetBlurEnable(value.Flag()); }},
    },
};

// Controls.

const BindingClass<WidgetButton> ButtonBinding = {
    "ButtonBinding",
    {
        // A picture of its atlas
        {"ButtonSprite", [](WidgetButton& button, const BoundValue& value) { button.SetNormalSprite(value.Text()); }},
        // True lets it be pressed, anything else does not
        {"ButtonEnable", [](WidgetButton& button, const BoundValue& value) { button.SetIsEnabled(value.IsTrue()); }},
        // True keeps it from being pressed, anything else does not
        {"ButtonNotEnable",
         [](WidgetButton& button, const BoundValue& value) { button.SetIsEnabled(!value.IsTrue()); }},
    },
};

const BindingClass<WidgetToggle> UIToggleBinding = {
    "UIToggleBinding",
    {
        // True switches it on, anything else off
        {"ToggleValue",
         [](WidgetToggle& toggle, const BoundValue& value) {
             if (!value.IsTrue())
                 toggle.SetValueEx(false);
             else if (toggle.IsStarted())
                 toggle.SetEx(true);
             else
                 toggle.startsActive = true;
         }},
    },
};

const BindingClass<WidgetInput> UIInputBinding = {
    "UIInputBinding",
    {
        // What is written in it
        {"InputText", [](WidgetInput& input, const BoundValue& value) { input.SetValue(value.Text()); }},
        // A row of the table ColorBase
        {"InputColor",
         [](WidgetInput& input, const BoundValue& value) {
             SetOpaqueColor(value, [&](Color color) { input.activeTextColor = color; });
             input.UpdateLabel();
         }},
        // Any value gives it the keyboard
        {"InputAutoSelect",
         [](WidgetInput& input, const BoundValue&) {
             if (input.isSelected()) return;
             input.SetIsSelected(true);
             input.UpdateLabel();
         }},
    },
};

const BindingClass<WidgetPopupList> PopListBinding = {
    "PopListBinding",
    {
        // The chosen text
        {"PopListValue",
         [](WidgetPopupList& list, const BoundValue& value) {
             const auto* text = std::get_if<std::string>(&value.raw);
             list.SetValue(text ? std::optional(*text) : std::nullopt);
         }},
    },
};

// Times.

const BindingClass<LuaPercent> PercentBinding = {
    "PercentBinding",
    {
        // When it is over, in the seconds of the game that `GameUpdata` tells
        {"PercentNow", [](LuaPercent& percent, const BoundValue& value) { percent.SetNowData(value.Float()); }},
        // How many seconds all of it takes
        {"PercentMax", [](LuaPercent& percent, const BoundValue& value) { percent.SetMaxData(value.Float()); }},
    },
};

const BindingClass<LuaTimeDiff> UITimeDiffBinding = {
    "UITimeDiffBinding",
    {
        // Seconds from now, written into its `lable` as 1m:5s, in the place of the {0} that `formatStr` must have
        {"TimeDiff",
         [](LuaTimeDiff& time, const BoundValue& value) { time.SetTime(value.Int(), value.binding.FormatStr()); }},
    },
};

}  // namespace

void ProvideWidgetBindings() {
    Provide(LabelBinding);
    Provide(TextMeshBinding);
    Provide(TypeWriteBinding);
    Provide(SpriteBinding);
    Provide(TextureColorBinding);
    // WidgetTexture: a picture by its path; an empty text gives it back, but goes on showing it
    LuaBindManager::Provide("Texture", TextureColorBinding.name,
                            [](LuaBindData& node) { return std::make_shared<UITextureBinding>(node); });
    Provide(UIWidgetBinding);
    Provide(StackLayoutBinding);
    Provide(UIPanelBinding);
    Provide(UICameraPostBinding);
    Provide(ButtonBinding);
    Provide(UIToggleBinding);
    Provide(UIInputBinding);
    Provide(PopListBinding);
    Provide(PercentBinding);
    Provide(UITimeDiffBinding);
}

}  // namespace client
