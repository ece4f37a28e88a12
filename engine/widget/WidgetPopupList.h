#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

class WidgetAtlas;
class WidgetLabel;

/// Opens a list below its widget when it is clicked, and keeps what is chosen there.
class WidgetPopupList : public Component, public WidgetEvents {
public:
    /// The list whose change is being told.
    static inline Ref<WidgetPopupList> current;

    std::vector<std::string> items;
    /// Shows the chosen text.
    Ref<WidgetLabel> label;
    std::shared_ptr<WidgetAtlas> atlas;
    std::string backgroundSprite;
    int fontSize = 24;
    Color textColor{1, 1, 1, 1};
    Color backgroundColor{0.2f, 0.2f, 0.2f, 1};
    WidgetEventDelegate::List onChange;

    /// Empty when nothing is chosen.
    const std::optional<std::string>& Value() const { return mValue; }
    void SetValue(std::optional<std::string> value);

    bool IsOpen() const { return bool(mList); }
    void Open();
    void Close();

    void OnClick() override { IsOpen() ? Close() : Open(); }
    void OnSelect(bool selected) override;

protected:
    void OnDisable() override { Close(); }

private:
    void AddRow(const std::string& item, int index, int width);

    std::optional<std::string> mValue;
    Ref<Node> mList;

    BOOST_DESCRIBE_CLASS(WidgetPopupList, (Component),
                         (items, label, atlas, backgroundSprite, fontSize, textColor, backgroundColor, onChange), (),
                         ())
};

}  // namespace engine
