#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/widgets/Bindings.h"
#include "client/widgets/ExpressionString.h"
#include "client/widgets/Notices.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/TypewriterEffectEx.h"

namespace client {
namespace {

/// The only further value of the node, as the place of the value. Throws for any other.
int PlaceOf(const BoundValue& value) {
    const auto places = value.binding.SubValues();
    if (places.size() != 1) throw engine::FormatError("the subValue must be one number");
    return StrictInt(*places.begin());
}

const BindingClass<engine::WidgetLabel> LabelMoveBinding = {
    "LabelBinding",
    {
        // The text, which a LabelMoveAnimator beside it slides when it is too long
        {"LabelMoveAnimator",
         [](engine::WidgetLabel& label, const BoundValue& value) {
             const auto animator = label.GetNode().Get<LabelMoveAnimator>();
             if (animator) animator->LabelChangeStateInit(value.Text());
         }},
    },
};

const BindingClass<TypewriterEffectEx> TypeWriteExBinding = {
    "TypeWriteExBinding",
    {
        // The text
        {"TypeWriterText",
         [](TypewriterEffectEx& typewriter, const BoundValue& value) { typewriter.SetContent(value.Text()); }},
        // `ResetToBeginning` shows the text line by line, `Finish` shows the rest of it
        {"TypeWriterEx",
         [](TypewriterEffectEx& typewriter, const BoundValue& value) {
             const std::string order = value.Text();
             if (order == "ResetToBeginning") typewriter.ResetToBeginning();
             if (order == "Finish") typewriter.Finish();
         }},
    },
    "TypeWriteExBinding not find TypewriterEffectEx id ={0}",
};

const BindingClass<ExpressionString> ExpressionStringBinding = {
    "ExpressionStringBinding",
    {
        // One of its values; `subValue` says which, from 0
        {"Expression",
         [](ExpressionString& text, const BoundValue& value) { text.SetValue(PlaceOf(value), value.raw); }},
    },
};

const BindingClass<MoreStringLogic> MoreStringViewBinding = {
    "MoreStringViewBinding",
    {
        // One of its values; `subValue` says which, from 0
        {"MoreString",
         [](MoreStringLogic& texts, const BoundValue& value) { texts.SetString(PlaceOf(value), value.Text()); }},
    },
};

const BindingClass<TextImageView> UITextImageViewBinding = {
    "UITextImageViewBinding",
    {
        // The message
        {"TextImageView",
         [](TextImageView& view, const BoundValue& value) {
             // Any content changes its size.
             value.ResetLayout();
             view.SetContent(WithLineBreaks(value.Text()));
         }},
    },
};

const BindingClass<PlayVoiceAnim> PlayVoiceAnimBinding = {
    "PlayVoiceAnimBinding",
    {
        // 1 plays it, anything else stops it
        {"PlayVoiceAnim",
         [](PlayVoiceAnim& voice, const BoundValue& value) { voice.SetVoiceAnimState(value.Int() == 1); }},
    },
};

const BindingClass<SystemNoticeLogic> UISystemNoticeBinding = {
    "UISystemNoticeBinding",
    {
        // The text
        {"SystemNotice",
         [](SystemNoticeLogic& notice, const BoundValue& value) { notice.ShowNoticeInfo(value.Text()); }},
    },
};

const BindingClass<SystemNoticeForTextImage> UISystemNoticeForTextImageBinding = {
    "UISystemNoticeForTextImageBinding",
    {
        // The message
        {"TextImageSystemNotice",
         [](SystemNoticeForTextImage& notice, const BoundValue& value) { notice.ShowNoticeInfo(value.Text()); }},
    },
};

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
