/*
 * Draws a button that unfolds a list of names and turns the chosen entry into a number. Popup
 * gives back the value of one entry, while MaskPopup takes a choice as a click that switches flags
 * and then forgets it. Fields of one enumeration share a popup, so DrawPopup first takes over the
 * caller's selection and then draws; the open state and the scroll position stay with the shared
 * popup.
 */
#include "client/inspector/Popup.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "client/inspector/Utility.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/Layers.h"

namespace client {

using namespace engine;
using gui::Place;

namespace {

std::string Text(int value) {
    return ToText(std::int64_t{value});
}

struct Entries {
    std::vector<std::string> names;
    std::vector<int> values;
};

// Sorted as unsigned numbers, so negative values come last: -1, 0, 2 becomes 0, 2, -1. Entries of
// equal value keep their order.
Entries EntriesOf(const TypeInfo& enumType) {
    std::vector<Enumerator> all = enumType.enumerators;
    std::ranges::stable_sort(all, {}, [](const Enumerator& one) { return static_cast<std::uint32_t>(one.value); });
    Entries entries;
    for (const Enumerator& one : all) {
        entries.names.push_back(one.name);
        entries.values.push_back(one.value);
    }
    return entries;
}

// Layers without a name are left out, so an index is not a layer: with names for 0, 1 and 5, index
// 2 stands for layer 5.
Entries NamedLayers() {
    Entries entries;
    for (int layer = 0; layer < 32; ++layer) {
        if (LayerName(layer).empty()) continue;
        entries.names.push_back(LayerName(layer));
        entries.values.push_back(layer);
    }
    return entries;
}

/// The entries of a mask begin with those for no flag and for all.
std::vector<std::string> WithWholeMasks(std::vector<std::string> names) {
    // Only the names grow by two, so the value of entry i stands at i - 2.
    names.insert(names.begin(), {"Nothing", "Everything"});
    return names;
}

/// The popup that all fields of an enumeration share, one of each kind.
template <class Kind>
Kind& Shared(const TypeInfo* enumType, int start) {
    // There is one map for each Kind. The start value counts only when the popup of a type is
    // first made.
    static std::unordered_map<const TypeInfo*, std::unique_ptr<Kind>> popups;
    if (!enumType || !enumType->isEnumeration) {
        constexpr const char* Message = "Type is null or Type is not a Enum.";
        LogError(Message);
        throw std::invalid_argument(Message);
    }
    auto& popup = popups[enumType];
    if (!popup) popup = std::make_unique<Kind>(*enumType, start, Popup::Options());
    return *popup;
}

}  // namespace

Popup::Popup(std::vector<std::string> names, std::vector<int> values, int defaultValue, Options options)
    : mAllNames(std::move(names)),
      mEnumValues(std::move(values)),
      mMainStyle(options.buttonStyle ? *options.buttonStyle : Utility::ButtonStyle.Get()),
      mBackgroundStyle(options.boxStyle ? *options.boxStyle : Utility::BoxStyle.Get()),
      mListStyle(options.listStyle ? *options.listStyle : Utility::BackgroundedWhiteLabelStyle.Get()) {
    // Must happen before captions are made, so that the dropped entry leaves neither a name nor a
    // value.
    if (options.endIsCount && !mEnumValues.empty()) {
        mAllNames.pop_back();
        mEnumValues.pop_back();
    }
    if (options.addTitle)
        for (std::size_t i = 0; i < mAllNames.size(); ++i)
            mAllNames[i] = Text(static_cast<int>(i) + 1) + ". " + mAllNames[i];
    mAllContent = mAllNames;
    // A default that is not among the values gives -1 and falls back to the first entry.
    SetSelectedIndex(std::max(IndexOf(defaultValue), 0));
}

Popup::Popup(const TypeInfo& enumType, int defaultValue, Options options)
    : Popup(EntriesOf(enumType).names, EntriesOf(enumType).values, defaultValue, options) {}

Popup& Popup::GetPopup(const TypeInfo* enumType, int defaultValue) {
    return Shared<Popup>(enumType, defaultValue);
}

// Layer names and the default are taken at the first call; later calls get the same popup,
// whatever they pass.
Popup& Popup::GetLayerPopup(int defaultLayer) {
    static Popup layers = [&] {
        Entries entries = NamedLayers();
        return Popup(std::move(entries.names), std::move(entries.values), defaultLayer);
    }();
    return layers;
}

// Searches from the end, so the last of equal values wins: 7 in {3, 7, 7} gives 2. Without a match
// the difference is 0 and the result -1.
int Popup::IndexOf(int value) const {
    const auto found = std::find(mEnumValues.rbegin(), mEnumValues.rend(), value);
    return static_cast<int>(mEnumValues.rend() - found) - 1;
}

// An index outside the list is stored too, but leaves the caption as it was.
void Popup::SetSelectedIndex(int index) {
    mSelectedIndex = index;
    if (index >= 0 && index < std::ssize(mAllContent)) mCurrentContent = mAllContent[static_cast<std::size_t>(index)];
}

void Popup::DrawGUI(const Place& place) {
    const gui::Column box(place, &mBackgroundStyle);
    if (gui::Button(mCurrentContent, {}, mMainStyle)) mIsExpand = !mIsExpand;
    if (!mIsExpand) return;
    constexpr int Few = 5, Many = 15;
    const int count = static_cast<int>(mAllContent.size());
    // Up to five entries stand without scrolling. Beyond that the height follows the count up to
    // fifteen: 8 entries give 200, 40 give 375.
    std::optional<gui::ScrollView> view;
    if (count > Few)
        view.emplace(mScrollViewPos, Place{.height = 25 * static_cast<float>(std::min(count, Many))}, std::nullopt,
                     Utility::VerticalScrollbarStyle, Utility::VerticalScrollbarThumbStyle);
    const int chosen = gui::Choices(mSelectedIndex, mAllContent, mListStyle);
    // Choosing the current entry again leaves the list open.
    if (chosen == mSelectedIndex) return;
    mSelectedIndex = chosen;
    mIsExpand = false;
}

int Popup::DrawPopup(int selection, const Place& place) {
    const int index = IndexOf(selection);
    if (index != mSelectedIndex) SetSelectedIndex(index);
    // A value without an entry is shown as its number and handed back unchanged until an entry is
    // chosen.
    if (index < 0) mCurrentContent = Text(selection);
    DrawGUI(place);
    if (mSelectedIndex < 0) return selection;
    // DrawGUI changes only the index, so the caption is brought up to date here.
    SetSelectedIndex(mSelectedIndex);
    return mEnumValues[static_cast<std::size_t>(mSelectedIndex)];
}

MaskPopup::MaskPopup(std::vector<std::string> names, std::vector<int> values, int defaultMask, Options options)
    : Popup(WithWholeMasks(std::move(names)), std::move(values), 0, options), mFlags(defaultMask) {
    // The base has already dropped a closing count entry, so its value does not get into the mask.
    for (const int value : mEnumValues) mAllSelected |= value;
    // Means that no click is waiting; the entry 0 chosen by the base would count as one on
    // "Nothing".
    mSelectedIndex = -1;
    UpdateCurrentContect();
}

MaskPopup::MaskPopup(const TypeInfo& enumType, int defaultMask, Options options)
    : MaskPopup(EntriesOf(enumType).names, EntriesOf(enumType).values, defaultMask, options) {}

MaskPopup& MaskPopup::GetMaskPopup(const TypeInfo* enumType, int defaultMask) {
    return Shared<MaskPopup>(enumType, defaultMask);
}

MaskPopup& MaskPopup::GetLayerMaskPopup(int defaultMask) {
    static MaskPopup layers = [&] {
        Entries entries = NamedLayers();
        // Turns a layer into its bit, 5 into 32. The shift is unsigned so that layer 31 works too.
        for (int& value : entries.values) value = static_cast<int>(1u << value);
        return MaskPopup(std::move(entries.names), std::move(entries.values), defaultMask);
    }();
    return layers;
}

void MaskPopup::UpdateCurrentContect() {
    // With -1 all entries but "Nothing" are ticked, with 0 just that one. An entry of several bits
    // is ticked as soon as one of them is set.
    const auto isIn = [this](std::size_t entry) {
        if (mFlags == -1) return entry > 0;
        if (mFlags == 0) return entry == 0;
        return entry > 1 && (mFlags & mEnumValues[entry - 2]) != 0;
    };
    for (std::size_t i = 0; i < mAllNames.size(); ++i) mAllContent[i] = (isIn(i) ? "✓ " : "") + mAllNames[i];
    mCurrentContent = mFlags == -1 ? "Everything" : mFlags == 0 ? "Nothing" : "Mixed ...";
}

int MaskPopup::Toggled(int entry) const {
    if (entry < 2) return entry == 0 ? 0 : -1;
    const int value = mEnumValues[static_cast<std::size_t>(entry - 2)];
    // Starts from the known flags instead of -1, so no unnamed bits remain: with 1, 2 and 4,
    // taking 2 away from everything gives 5.
    if (mFlags == -1) return mAllSelected & ~value;
    return (mFlags & value) == 0 ? mFlags | value : mFlags & ~value;
}

int MaskPopup::DrawPopup(int selection, const Place& place) {
    if (selection != mFlags) {
        mFlags = selection;
        UpdateCurrentContect();
    }
    DrawGUI(place);
    if (mSelectedIndex < 0) return mFlags;
    // The click is used up here; otherwise it would count again in the next pass, and the same
    // entry could not be clicked twice in a row.
    const int flags = Toggled(std::exchange(mSelectedIndex, -1));
    // A full set becomes -1: adding 2 to 5 gives 7, which is then shown as "Everything".
    mFlags = flags == mAllSelected ? -1 : flags;
    UpdateCurrentContect();
    return mFlags;
}

}  // namespace client
