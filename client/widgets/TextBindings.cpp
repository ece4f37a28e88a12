#include "client/ui/binding/ComponentBinding.h"
#include "client/widgets/Bindings.h"
#include "client/widgets/ExpressionString.h"
#include "client/widgets/Notices.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/TypewriterEffectEx.h"

namespace client {
namespace {

/// The only further value of the node, as the place of the value.
std::optional<int> PlaceOf(const BoundValue& value) {
    const auto& places = value.binding.SubValues();
    return places.size() == 1 ? engine::ParseInt32(*places.begin()) : std::nullopt;
}

const BindingClass<engine::WidgetLabel> LabelMoveBinding = {
    "LabelBinding", {{"LabelMoveAnimator", [](engine::WidgetLabel& label, const BoundValue& value) {
                          const auto animator = label.GetNode().Get<LabelMoveAnimator>();
                          if (animator) animator->LabelChangeStateInit(value.Text());
                      }}}};

const BindingClass<TypewriterEffectEx> TypeWriteExBinding = {
    "TypeWriteExBinding",
    {{"TypeWriterText",
      [](TypewriterEffectEx& typewriter, const BoundValue& value) { typewriter.SetContent(value.Text()); }},
     {"TypeWriterEx",
      [](TypewriterEffectEx& typewriter, const BoundValue& value) {
          const std::string order = value.Text();
          if (order == "ResetToBeginning") typewriter.ResetToBeginning();
          if (order == "Finish") typewriter.Finish();
      }}},
    "TypeWriteExBinding not find TypewriterEffectEx id ={0}"};

const BindingClass<ExpressionString> ExpressionStringBinding = {
    "ExpressionStringBinding", {{"Expression", [](ExpressionString& text, const BoundValue& value) {
                                     if (const auto place = PlaceOf(value)) text.SetValue(*place, value.raw);
                                 }}}};

const BindingClass<MoreStringLogic> MoreStringViewBinding = {
    "MoreStringViewBinding", {{"MoreString", [](MoreStringLogic& texts, const BoundValue& value) {
                                   if (const auto place = PlaceOf(value)) texts.SetString(*place, value.Text());
                               }}}};

const BindingClass<TextImageView> UITextImageViewBinding = {
    "UITextImageViewBinding", {{"TextImageView", [](TextImageView& view, const BoundValue& value) {
                                    // Any content changes its size.
                                    value.ResetLayout();
                                    view.SetContent(WithLineBreaks(value.Text()));
                                }}}};

const BindingClass<PlayVoiceAnim> PlayVoiceAnimBinding = {
    "PlayVoiceAnimBinding", {{"PlayVoiceAnim", [](PlayVoiceAnim& voice, const BoundValue& value) {
                                  voice.SetVoiceAnimState(value.Int() == 1);
                              }}}};

const BindingClass<SystemNoticeLogic> UISystemNoticeBinding = {
    "UISystemNoticeBinding", {{"SystemNotice", [](SystemNoticeLogic& notice, const BoundValue& value) {
                                   notice.ShowNoticeInfo(value.Text());
                               }}}};

const BindingClass<SystemNoticeForTextImage> UISystemNoticeForTextImageBinding = {
    "UISystemNoticeForTextImageBinding",
    {{"TextImageSystemNotice",
      [](SystemNoticeForTextImage& notice, const BoundValue& value) { notice.ShowNoticeInfo(value.Text()); }}}};

}  // namespace

void ProvideTextBindings() {
    Provide(LabelMoveBinding);
    Provide(TypeWriteExBinding);
    Provide(ExpressionStringBinding);
    Provide(MoreStringViewBinding);
    Provide(UITextImageViewBinding);
    Provide(PlayVoiceAnimBinding);
    Provide(UISystemNoticeBinding);
    Provide(UISystemNoticeForTextImageBinding);
}

}  // namespace client
