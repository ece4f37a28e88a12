/*
 * Plays a text line by line over the labels of the node's children. SetContent splits the text and
 * blanks the labels it needs, ResetToBeginning starts the playback, and OnFrame steps it until the
 * lines or the labels run out; Finish cuts it short. In either case End stops the playback and
 * tells the listeners.
 */
#include "client/widgets/TypewriterEffectEx.h"

#include "client/ui/StackLayout.h"
#include "client/ui/binding/BaseBinding.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

void TypewriterEffectEx::SetContent(const std::string& value) {
    std::erase_if(labels, [](const auto& label) { return !label; });
    if (labels.empty()) {
        for (const auto& child : GetNode().Children())
            if (const auto label = child->Get<engine::WidgetLabel>()) labels.push_back(label);
        if (!labels.empty()) size = labels.back()->FontSize();
    }
    bStart = false;
    strs = engine::Split(WithLineBreaks(value), '\n');
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const bool isUsed = i < strs.size();
        if (isUsed) labels[i]->SetText("");
        labels[i]->GetNode().SetActive(isUsed);
    }
    if (layout) layout->ResetLayout();
}

void TypewriterEffectEx::ResetToBeginning() {
    bStart = true;
    index = 0;
    count = tweenCount;
    curSize = tweenStartSize;
    ShowLine(0);
}

void TypewriterEffectEx::ShowLine(std::size_t line) {
    if (line >= strs.size() || line >= labels.size() || !labels[line]) return;
    labels[line]->SetFontSize(size);
    labels[line]->SetText(strs[line]);
    labels[line]->GetNode().SetLocalScale({0.5f, 0.5f, 0.5f});
    if (layout) layout->ResetLayout();
}

void TypewriterEffectEx::OnFrame() {
    if (!bStart) return;
    if (--count < 1) {
        // This size only times the lines and is not given to a label. With the defaults and a font
        // of size 400, 80 grows to 320, then to 1280: two steps of two frames for a line.
        curSize *= tweenSpeed;
        if (curSize > size) {
            ++index;
            curSize = tweenStartSize;
        }
        ShowLine(index);
        count = tweenCount;
    }
    if (index >= strs.size() || index >= labels.size()) End();
}

void TypewriterEffectEx::Finish() {
    for (std::size_t line = 0; line < strs.size(); ++line) ShowLine(line);
    End();
}

void TypewriterEffectEx::End() {
    // Cleared first, so that a listener may start the playback again.
    bStart = false;
    engine::WidgetEventDelegate::Execute(onFinished);
}

}  // namespace client
