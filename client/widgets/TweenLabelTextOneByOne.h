/*
 * Ties a tween's factor to the text of a label on the same node, with `to` as the part that grows.
 */
#pragma once

#include "engine/widget/WidgetTweener.h"

namespace engine {
class WidgetLabel;
}

namespace client {

/// Writes `to` behind `from`, character by character.
class TweenLabelTextOneByOne : public engine::WidgetTweener {
public:
    std::string from;
    std::string to;

    void SetEndToCurrentValue() override;
    void SetCurrentValueTo() override;

protected:
    void OnUpdate(float factor, bool isFinished) override;

private:
    engine::WidgetLabel& Label();

    // Looked up by Label() at its first use, then kept.
    engine::Ref<engine::WidgetLabel> mLabel;

    BOOST_DESCRIBE_CLASS(TweenLabelTextOneByOne, (WidgetTweener), (from, to), (), ())
};

}  // namespace client
