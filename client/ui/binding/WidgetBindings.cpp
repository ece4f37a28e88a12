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
    label.GetNode().SetActive(isShown);
    if (isShown) label.SetText(value.Text());
    value.ResetLayout();
}

const BindingClass<WidgetLabel> LabelBinding = {
    "LabelBinding",
    {{"Text",
      [](WidgetLabel& label, const BoundValue& value) {
          label.SetText(value.Text());
          value.ResetLayout();
      }},
     // Visible only with a text that is among the sub-values, or that is not.
     {"TextAndView", [](WidgetLabel& label, const BoundValue& value) { ShowText(label, value, value.IsSubValue()); }},
     {"TextAndNotView",
      [](WidgetLabel& label, const BoundValue& value) { ShowText(label, value, !value.IsSubValue()); }},
     {"LabelColor",
      [](WidgetLabel& label, const BoundValue& value) {
          SetOpaqueColor(value, [&](Color color) { label.SetColor(color); });
      }},
     {"LabelEffectColor",
      [](WidgetLabel& label, const BoundValue& value) {
          SetOpaqueColor(value, [&](Color color) { label.SetEffectColor(color); });
      }},
     {"LabelGradientTopColor",
      [](WidgetLabel& label, const BoundValue& value) {
          SetOpaqueColor(value, [&](Color color) { label.SetGradientTop(color); });
      }},
     {"LabelGradientBottomColor",
      [](WidgetLabel& label, const BoundValue& value) {
          SetOpaqueColor(value, [&](Color color) { label.SetGradientBottom(color); });
      }}},
    "LabelBinding not find Label id ={0}"};

const BindingClass<SceneText> TextMeshBinding = {
    "TextMeshBinding",
    {{"TexMeshText", [](SceneText& text, const BoundValue& value) { text.SetText(value.Text()); }}},
    "TextMeshBinding not find TextMesh id ={0}"};

const BindingClass<WidgetTypewriterEffect> TypeWriteBinding = {
    "TypeWriteBinding",
    {{"TypeWriter",
      [](WidgetTypewriterEffect& typewriter, const BoundValue& value) {
          const std::string order = value.Text();
          if (order == "ResetToBeginning") typewriter.ResetToBeginning();
          if (order == "Finish") typewriter.Finish();
      }},
     {"TextTypeWriter",
      [](WidgetTypewriterEffect& typewriter, const BoundValue& value) {
          const auto label = typewriter.GetNode().Get<WidgetLabel>();
          label->DialogueReset();
          typewriter.ResetToBeginning();
          label->SetText(value.Text());
      }}},
    "TypeWriteBinding not find TypeWrite id ={0}",
    "TypeWriteBinding not find uiLabel id ={0}"};

// Pictures.

bool IsBlank(const std::string& text) {
    return Trimmed(text).empty();
}

const BindingClass<WidgetSprite> SpriteBinding = {
    "SpriteBinding",
    {{"spriteName",
      [](WidgetSprite& sprite, const BoundValue& value) {
          if (const std::string name = value.Text(); !IsBlank(name)) sprite.SetSpriteName(name);
      }},
     {"Atlas",
      [](WidgetSprite& sprite, const BoundValue& value) {
          if (IsBlank(std::get<std::string>(value.raw))) return;
          if (const std::string atlas = value.Text(); !IsBlank(atlas)) sprite.SetAtlas(atlas, "");
      }},
     {"IconId",
      [](WidgetSprite& sprite, const BoundValue& value) { TableHelper::SetSpriteIconId(sprite, value.Int()); }},
     {"CircleIconId",
      [](WidgetSprite& sprite, const BoundValue& value) {
          if (value.Int() != -1 && BaseBinding::TextOf(value.raw) != " ")
              TableHelper::SetCicleSpriteIconId(sprite, value.Int());
      }},
     {"spriteWidth", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetWidth(value.Int()); }},
     {"spriteHeigth", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetHeight(value.Int()); }},
     {"spriteDepth", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetDepth(value.Int()); }},
     {"spriteFillAmount", [](WidgetSprite& sprite, const BoundValue& value) { sprite.SetFillAmount(value.Float()); }},
     {"Filp", [](WidgetSprite& sprite,
                 const BoundValue& value) { sprite.SetFlip(static_cast<WidgetBasicSprite::Flip>(value.Int())); }},
     {"spriteColorTable",
      [](WidgetSprite& sprite, const BoundValue& value) {
          sprite.SetColor(ColorOfRow(value.Int()).value_or(Color{1, 1, 1, 1}));
      }}},
    nullptr,
    nullptr,
    true};

const BindingClass<WidgetTexture> TextureColorBinding = {
    "UITextureBinding",
    {{"TextureColor",
      [](WidgetTexture& texture, const BoundValue& value) {
          texture.SetColor(ColorOfRow(value.Int()).value_or(Color{1, 1, 1, 1}));
      }},
     {"TextureAlpha", [](WidgetTexture& texture, const BoundValue& value) { texture.SetAlpha(value.Float()); }}}};

// Rectangles.

void SetSize(Widget& widget, const BoundValue& value) {
    const auto parts = Split(value.Text(), ',');
    if (parts.size() == 2) widget.SetSize(StrictInt(parts[0]), StrictInt(parts[1]));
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
    {{"AlphaSet", [](Widget& widget, const BoundValue& value) { widget.SetAlpha(value.Float()); }},
     {"WidgetDepath", [](Widget& widget, const BoundValue& value) { widget.SetDepth(value.Int()); }},
     {"WidgetSize", SetSize},
     {"WidgetPivot", SetPivot}}};

const BindingClass<StackLayout> StackLayoutBinding = {
    "StackLayout",
    {{"SetStackLayout", [](StackLayout& stack, const BoundValue&) { stack.SetLayout(); }}},
    "StackLayout not find Label id ={0}"};

const BindingClass<WidgetPanel> UIPanelBinding = {
    "UIPanelBinding",
    {{"PanelDepath", [](WidgetPanel& panel, const BoundValue& value) { panel.SetDepth(value.Int()); }}}};

const BindingClass<UICameraPost> UICameraPostBinding = {
    "UICameraPostBinding",
    {{"UICameraPost", [](UICameraPost& post, const BoundValue& value) { post.SetBlurEnable(value.Flag()); }}}};

// Controls.

const BindingClass<WidgetButton> ButtonBinding = {
    "ButtonBinding",
    {{"ButtonSprite", [](WidgetButton& button, const BoundValue& value) { button.SetNormalSprite(value.Text()); }},
     {"ButtonEnable", [](WidgetButton& button, const BoundValue& value) { button.SetIsEnabled(value.IsTrue()); }},
     {"ButtonNotEnable", [](WidgetButton& button, const BoundValue& value) { button.SetIsEnabled(!value.IsTrue()); }}}};

const BindingClass<WidgetToggle> UIToggleBinding = {"UIToggleBinding",
                                                    {{"ToggleValue", [](WidgetToggle& toggle, const BoundValue& value) {
                                                          if (!value.IsTrue())
                                                              toggle.SetValueEx(false);
                                                          else if (toggle.IsStarted())
                                                              toggle.SetEx(true);
                                                          else
                                                              toggle.startsActive = true;
                                                      }}}};

const BindingClass<WidgetInput> UIInputBinding = {
    "UIInputBinding",
    {{"InputText", [](WidgetInput& input, const BoundValue& value) { input.SetValue(value.Text()); }},
     {"InputColor",
      [](WidgetInput& input, const BoundValue& value) {
          SetOpaqueColor(value, [&](Color color) { input.activeTextColor = color; });
          input.UpdateLabel();
      }},
     {"InputAutoSelect", [](WidgetInput& input, const BoundValue&) {
          if (input.isSelected()) return;
          input.SetIsSelected(true);
          input.UpdateLabel();
      }}}};

const BindingClass<WidgetPopupList> PopListBinding = {
    "PopListBinding", {{"PopListValue", [](WidgetPopupList& list, const BoundValue& value) {
                            const auto* text = std::get_if<std::string>(&value.raw);
                            list.SetValue(text ? std::optional(*text) : std::nullopt);
                        }}}};

// Times.

const BindingClass<LuaPercent> PercentBinding = {
    "PercentBinding",
    {{"PercentNow", [](LuaPercent& percent, const BoundValue& value) { percent.SetNowData(value.Float()); }},
     {"PercentMax", [](LuaPercent& percent, const BoundValue& value) { percent.SetMaxData(value.Float()); }}}};

const BindingClass<LuaTimeDiff> UITimeDiffBinding = {"UITimeDiffBinding",
                                                     {{"TimeDiff", [](LuaTimeDiff& time, const BoundValue& value) {
                                                           time.SetTime(value.Int(), value.binding.FormatStr());
                                                       }}}};

}  // namespace

void ProvideWidgetBindings() {
    Provide(LabelBinding);
    Provide(TextMeshBinding);
    Provide(TypeWriteBinding);
    Provide(SpriteBinding);
    Provide(TextureColorBinding);
    LuaBindManager::Provide("Texture", [](LuaBindData& node) { return std::make_shared<UITextureBinding>(node); });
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
