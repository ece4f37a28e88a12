/*
 * Gathers numbered values, turns them into one text through a format with expressions, and writes
 * that text to a member of a target component. SetValue stores each value and goes no further
 * until the list is complete; then Text builds the result and Write passes it on. WriteTyped
 * handles the members that need a number, a boolean or a lookup, and the others are set by name. A
 * change of text or visibility also lays out the stack above anew.
 */
#include "client/widgets/ExpressionString.h"

#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/text/ExpressionHelper.h"
#include "client/ui/StackLayout.h"
#include "client/ui/binding/BaseBinding.h"
#include "client/widgets/SpriteHelper.h"
#include "client/widgets/UISliderDouble.h"
#include "client/widgets/UISliderNormal.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

/// The member that stands for the object itself.
constexpr std::string_view Visibility = "Null";

// A text that is no whole number is ignored. An id without a row in the icon table is logged, and
// the sprite stays as it is.
void SetIcon(const engine::Ref<engine::WidgetSprite>& sprite, const std::string& text) {
    const auto icon = engine::ParseInt32(text);
    if (!icon) return;
    if (Table::Icon.Get(*icon))
        TableHelper::SetSpriteIconId(sprite, *icon);
    else
        Logger::Error("----SpriteBinding---------IconId-----{0}", *icon);
}

/// Takes the name of an atlas, or whether the present one shall be grey.
void SetAtlas(engine::WidgetSprite& sprite, const std::string& text) {
    // Lower case lets orders such as "Grey" or "TRUE" count too, while an atlas name keeps its own
    // case in `wanted`.
    const std::string present = sprite.AtlasName(), order = engine::Lower(text);
    std::string wanted = text;
    if (order == "grey" || order == "true") wanted = SpriteHelper::GreyName(present, true);
    if (order == "notgrey" || order == "false") wanted = SpriteHelper::GreyName(present, false);
    // The grey twin of a grey atlas is itself.
    if (wanted.ends_with("GreyGrey")) wanted.resize(wanted.size() - 4);
    if (wanted != present) sprite.SetAtlas(wanted, "");
}

}  // namespace

void ExpressionString::SetValue(int index, const ScriptScalar& value) {
    if (!list.Set(index, NeedCount, value))
        return Logger::Warn("ExpressionString index overflow! name={0},index={1},value = {2}", GetNode().Name(), index,
                            BaseBinding::TextOf(value));
    if (!list.AreComplete()) return;
    if (const auto result = Text()) Write(*result);
    if (Target.mName != "text" && Target.mName != Visibility) return;
    if (const auto stack = GetNode().GetAbove<StackLayout>()) stack->ResetLayout();
}

std::optional<std::string> ExpressionString::Text() const {
    std::vector<engine::FormatArgument> values;
    // With an empty Format the first value is used up as the format, so of three values list[1]
    // and list[2] become arguments 0 and 1.
    for (std::size_t i = Format.empty() ? 1 : 0; i < list.Count(); ++i)
        values.push_back(BaseBinding::ArgumentOf(list[i]));
    return ExpressionHelper::GetExpressionString(Format.empty() ? BaseBinding::TextOf(list[0]) : Format, values);
}

void ExpressionString::Write(const std::string& result) {
    if (!WriteTyped(result)) Target.Set(result);
}

// True means that the member was recognised, not that something was written: a text that is no
// number leaves a slider alone and still keeps Write from setting it by name.
bool ExpressionString::WriteTyped(const std::string& result) {
    if (!Target.mTarget) return false;
    engine::Component* target = Target.mTarget.Get();
    const std::string& member = Target.mName;
    const auto number = engine::ParseReal(result);
    if (member == Visibility) {
        target->GetNode().SetActive(ExpressionHelper::CheckBoolean(result));
    } else if (auto* bar = dynamic_cast<UISliderNormal*>(target); bar && member == "value") {
        if (number) bar->SetValue(static_cast<float>(*number));
    } else if (auto* layers = dynamic_cast<UISliderDouble*>(target); layers && member == "TargetValue") {
        if (number) layers->SetTargetValue(static_cast<float>(*number));
    } else if (auto* button = dynamic_cast<engine::WidgetButton*>(target); button && member == "isEnabled") {
        button->SetIsEnabled(ExpressionHelper::CheckBoolean(result));
    } else if (auto* sprite = dynamic_cast<engine::WidgetSprite*>(target); sprite && member == "IconId") {
        SetIcon(sprite, result);
    } else if (sprite && member == "atlas") {
        if (!result.empty()) SetAtlas(*sprite, result);
    } else {
        return false;
    }
    return true;
}

}  // namespace client
