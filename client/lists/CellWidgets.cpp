/*
 * Shows numbers in list cells, as a row of stars or as a shortened text. The setters store the
 * value and update the widgets at once; a change to the public fields shows only after the next
 * setter call.
 */
#include "client/lists/CellWidgets.h"

#include <algorithm>

#include "client/tables/TableHelper.h"
#include "client/ui/StackLayout.h"
#include "client/widgets/SpriteHelper.h"
#include "engine/base/Format.h"
#include "engine/base/Numbers.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

int StarArrange::MaxCount() const {
    const int stars = static_cast<int>(StarList.size());
    return mMaxCount < 0 ? stars : std::min(mMaxCount, stars);
}

void StarArrange::SetMaxCount(int count) {
    mMaxCount = std::max(count, 0);
    Refresh();
}

void StarArrange::SetLightCount(int count) {
    mLightCount = count;
    Refresh();
}

void StarArrange::Refresh() {
    int place = 0;
    for (const auto& star : StarList) {
        const bool isLit = place < mLightCount, isShown = place < MaxCount() && (isLit || IsShowDark);
        // Counted before the check, so a missing star still takes up its place.
        ++place;
        if (!star) continue;
        star->GetNode().SetActive(isShown);
        if (isShown && IsShowDark) SpriteHelper::SetSpriteGrey(star, !isLit);
    }
    if (Grid) Grid->Reposition();
    if (Layout) Layout->ResetLayout();
}

void BigValueLogic::SetCount(std::int64_t count) {
    mCount = count;
    if (!Label) return;
    // The shortest list decides, so no index runs past the end of another.
    const std::size_t forms = std::min({ViewLimit.size(), Rate.size(), DicId.size()});
    std::string text = engine::ToText(count);
    for (std::size_t i = 0; i < forms; ++i) {
        // The first limit reached wins, hence the falling order: with limits 1000000 and 1000,
        // 12300 takes the second form, and a rate of 1000 makes it 12.3.
        if (count < ViewLimit[i]) continue;
        // A rate of 0 keeps the plain number and is not divided by.
        if (Rate[i] != 0) text = engine::Format(TableHelper::GetDictionaryInfo(DicId[i]), {float(count) / Rate[i]});
        break;
    }
    Label->SetText(text);
}

}  // namespace client
