#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/widget/WidgetEventDelegate.h"

namespace engine {
class WidgetLabel;
}

namespace client {

class StackLayout;

/// Shows a text line by line, each on one of the labels below.
class TypewriterEffectEx : public engine::Component {
public:
    /// Arranges the labels.
    engine::Ref<StackLayout> layout;
    /// Frames in a step.
    int tweenCount = 2;
    /// A line is through when this size, times the speed with each step, has passed the size of its font.
    int tweenStartSize = 80;
    int tweenSpeed = 4;
    engine::WidgetEventDelegate::List onFinished;

    /// The lines are shown from the next ResetToBeginning on. Those without a label never are.
    void SetContent(const std::string& value);
    void ResetToBeginning();
    /// Shows all that is left.
    void Finish();

protected:
    void OnFrame() override;

private:
    void ShowLine(std::size_t line);
    void End();

    std::vector<engine::Ref<engine::WidgetLabel>> labels;
    std::vector<std::string> strs;
    bool bStart = false;
    std::size_t index = 0;
    int count = 0;
    /// The size of the labels' font.
    int size = 0;
    int curSize = 0;

    BOOST_DESCRIBE_CLASS(TypewriterEffectEx, (Component),
                         (layout, tweenCount, tweenStartSize, tweenSpeed, onFinished, ResetToBeginning, Finish), (), ())
};

}  // namespace client
