#pragma once

#include <string>
#include <vector>

#include "engine/gui/Controls.h"

namespace engine {
struct TypeInfo;
}

namespace client {

/// A button that unfolds a list of values, one of which is chosen. All fields of one enumeration share theirs: it opens
/// in each of them.
class Popup {
public:
    struct Options {
        /// Styles; null takes that of the inspector.
        const engine::GuiStyle* buttonStyle = nullptr;
        const engine::GuiStyle* boxStyle = nullptr;
        const engine::GuiStyle* listStyle = nullptr;
        /// The last name only counts the others.
        bool endIsCount = false;
        /// "1. Name"
        bool addTitle = false;
    };

    Popup(std::vector<std::string> names, std::vector<int> values, int defaultValue, Options options);
    Popup(std::vector<std::string> names, std::vector<int> values, int defaultValue)
        : Popup(std::move(names), std::move(values), defaultValue, Options()) {}
    /// The values of an enumeration.
    Popup(const engine::TypeInfo& enumType, int defaultValue, Options options);
    virtual ~Popup() = default;

    /// Throws for a type that is no enumeration.
    static Popup& GetPopup(const engine::TypeInfo* enumType, int defaultValue);
    static Popup& GetLayerPopup(int defaultLayer);

    /// Gives back the chosen value. One that has no entry is shown as a number and comes back as it is.
    virtual int DrawPopup(int selection, const engine::gui::Place& place = {});

    int SelectedIndex() const { return mSelectedIndex; }
    void SetSelectedIndex(int index);
    bool IsExpand() const { return mIsExpand; }
    /// The index of the last entry with this value; -1 when there is none.
    int IndexOf(int value) const;

protected:
    void DrawGUI(const engine::gui::Place& place);

    /// The text on the button.
    std::string mCurrentContent;
    /// The texts in the list.
    std::vector<std::string> mAllContent;
    std::vector<std::string> mAllNames;
    std::vector<int> mEnumValues;
    int mSelectedIndex = -1;

private:
    const engine::GuiStyle& mMainStyle;
    const engine::GuiStyle& mBackgroundStyle;
    const engine::GuiStyle& mListStyle;
    bool mIsExpand = false;
    glm::vec2 mScrollViewPos{0};
};

/// A popup for several values at once: each click adds or removes one.
class MaskPopup : public Popup {
public:
    MaskPopup(std::vector<std::string> names, std::vector<int> values, int defaultMask, Options options);
    MaskPopup(std::vector<std::string> names, std::vector<int> values, int defaultMask)
        : MaskPopup(std::move(names), std::move(values), defaultMask, Options()) {}
    MaskPopup(const engine::TypeInfo& enumType, int defaultMask, Options options);

    /// Throws for a type that is no enumeration.
    static MaskPopup& GetMaskPopup(const engine::TypeInfo* enumType, int defaultMask);
    static MaskPopup& GetLayerMaskPopup(int defaultMask);

    int DrawPopup(int selection, const engine::gui::Place& place = {}) override;

private:
    int Toggled(int entry) const;
    void UpdateCurrentContect();

    int mAllSelected = 0;
    /// -1 is every bit.
    int mFlags;
};

}  // namespace client
