/*
 * Builds a drop-down from nodes made on the spot: opening creates a panel with a row for each
 * item, and closing destroys it whole. A click on a row closes the list and then sets the value,
 * which updates the label and tells the handlers. The node of the open list is also what says that
 * it is open, so closing has to clear it.
 */
#include "engine/widget/WidgetPopupList.h"

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetSprite.h"

namespace engine {
namespace {

/// The open list lies over everything else of its window.
constexpr int ListDepth = 1000;
/// Around the text of a row.
constexpr int RowMargin = 8;

}  // namespace

void WidgetPopupList::SetValue(std::optional<std::string> value) {
    // Choosing the present value again ends here, and no handler hears of it.
    if (value == mValue) return;
    mValue = std::move(value);
    if (label) label->SetText(mValue.value_or(""));
    // The former `current` is put back afterwards, so a handler that sets the value of another
    // list leaves this one in place for the handlers after it.
    const Ref<WidgetPopupList> before = std::exchange(current, Ref<WidgetPopupList>(this));
    const engine::Value arguments[] = {mValue.value_or("")};
    WidgetEventDelegate::Execute(onChange, arguments);
    current = before;
}

void WidgetPopupList::Open() {
    const Ref<Widget> own = GetNode().Get<Widget>();
    if (IsOpen() || items.empty() || !own || !IsRunning()) return;
    mList = NewNode("Drop-down List");
    mList->SetParent(GetNode(), Keep::LocalPose);
    mList->SetLayer(GetNode().Layer());
    const auto corners = own->LocalCorners();
    // The rows hang down from the origin of the list, so it starts at the lower left corner of the
    // widget.
    mList->SetLocalPosition(corners[BottomLeft]);
    const Ref<WidgetPanel> above = own->Panel();
    mList->Add<WidgetPanel>()->SetDepth((above ? above->Depth() : 0) + ListDepth);
    for (std::size_t i = 0; i < items.size(); ++i) AddRow(items[i], int(i), own->Width());
}

void WidgetPopupList::AddRow(const std::string& item, int index, int width) {
    // A font size of 24 makes rows of 24 + 2 * 8 = 40 units, so the row with index 2 starts at
    // -80.
    const int height = fontSize + 2 * RowMargin;
    const Ref<Node> row = NewNode(item);
    row->SetParent(mList, Keep::LocalPose);
    row->SetLayer(mList->Layer());
    const Ref<WidgetSprite> background = row->Add<WidgetSprite>();
    background->SetPivot(WidgetPivot::TopLeft);
    background->SetType(WidgetBasicSprite::Type::Sliced);
    background->SetAtlas(atlas);
    background->SetSpriteName(backgroundSprite);
    background->SetColor(backgroundColor);
    background->SetSize(width, height);
    row->SetLocalPosition({0, -index * height, 0});
    row->Add<BoxCollider>();
    background->ResizeCollider();

    const Ref<Node> textNode = NewNode("Label");
    textNode->SetParent(row, Keep::LocalPose);
    textNode->SetLayer(mList->Layer());
    const Ref<WidgetLabel> text = textNode->Add<WidgetLabel>();
    text->SetPivot(WidgetPivot::TopLeft);
    text->SetDepth(1);
    text->SetColor(textColor);
    text->SetFontSize(fontSize);
    text->SetOverflow(WidgetLabel::Overflow::ResizeFreely);
    text->SetText(item);
    textNode->SetLocalPosition({RowMargin, -RowMargin, 0});

    // The list closes before the value is set, so handlers of the change find it shut and may open
    // it again.
    WidgetEventListener::Get(*row)->onClick.Add(this, [self = Ref<WidgetPopupList>(this), item] {
        if (!self) return;
        self->Close();
        self->SetValue(item);
    });
}

void WidgetPopupList::Close() {
    if (!mList) return;
    mList->SetActive(false);
    Destroy(mList);
    mList = nullptr;
}

void WidgetPopupList::OnSelect(bool selected) {
    // A press beside the list closes it; one on a row is heard by the row first.
    const Ref<Node> now = WidgetCamera::SelectedObject();
    // Closing when a row is selected would take the row away before its click could choose the
    // item.
    if (!selected && mList && (!now || !now->IsBelow(*mList))) Close();
}

}  // namespace engine
