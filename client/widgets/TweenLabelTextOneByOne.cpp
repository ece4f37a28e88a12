/*
 * Turns a tween's factor into a label's text: `from`, then the matching share of the characters of
 * `to`.
 */
#include "client/widgets/TweenLabelTextOneByOne.h"

#include "engine/object/Node.h"
#include "engine/text/Characters.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

engine::WidgetLabel& TweenLabelTextOneByOne::Label() {
    if (!mLabel) mLabel = GetNode().Get<engine::WidgetLabel>();
    return *mLabel;
}

void TweenLabelTextOneByOne::OnUpdate(float factor, bool) {
    if (to.empty()) return;
    const auto shown =
        static_cast<std::size_t>(engine::Clamp01(factor) * static_cast<float>(engine::CountCharacters(to)));
    // A character may take several units of the string, so their lengths add up to the place where
    // the text is cut. Of 5 characters, factor 0.5 shows 2.
    std::size_t length = 0;
    for (std::size_t i = 0; i < shown; ++i) length += engine::CharacterAt(to, length).length;
    Label().SetText(from + to.substr(0, length));
}

void TweenLabelTextOneByOne::SetEndToCurrentValue() {
    to = Label().Text();
}

void TweenLabelTextOneByOne::SetCurrentValueTo() {
    Label().SetText(to);
}

}  // namespace client
