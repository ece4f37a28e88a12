#pragma once

// Lets ImVec2 be added.
#define IMGUI_DEFINE_MATH_OPERATORS
#include <imgui_internal.h>

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/gui/Controls.h"

namespace engine::gui {

/// The state of a GUI's controls: within a pass the place of the next one; between passes the sizes that their rows
/// need.
class ControlPass {
public:
    /// Between two controls.
    static constexpr float Gap = 4;
    struct Needs {
        float width = 0;
        int sharers = 0;
        /// How much narrower it can become.
        float slack = 0;
    };
    struct Group {
        bool isRow = false;
        /// In a rectangle of its own, which takes no place in the group around it.
        bool isPlaced = false;
        /// The sizes of the last pass.
        Needs* known = nullptr;
        ImVec2 start = {};
        /// The width for its controls.
        float width = 0;
        /// The extra width of each control that shares.
        float share = 0;
        /// The share of its spare width that each control has to give up.
        float loss = 0;
        /// Where the next control begins, along the row or down the column.
        float next = 0;
        /// The largest extent of a control across that direction.
        float extent = 0;
        /// The needs of its controls, as this pass finds them.
        Needs needs = {};
        bool isEmpty = true;
        /// The needs of the last row in it: a new row is likely to need the same.
        Needs row = {};
    };

    void Begin();
    /// Whether a window is that of gui::Ground, which lets touches beside its controls through to the game.
    bool IsGround(const ImGuiWindow& window) const { return window.ID == mGround; }
    /// Places on the ground where touches belong to controls and not to the game.
    const std::vector<ImRect>& OnGround() const { return mOnGround; }

    ImGuiID NextId();
    /// Names the next id without taking it.
    ImGuiID PeekId() const;
    /// Where a rectangle of the current window is on the screen.
    static ImRect OnScreen(const Rect& place);
    /// Keeps a place free for a control that needs this much.
    ImRect Take(const Place& place, float neededWidth, bool shares, float height, float margin = 0);
    struct Touch {
        GuiStyle::State state;
        /// True when it was pressed and released.
        bool isPressed;
        /// By a finger that may have left it.
        bool isHeld;
    };
    /// Makes a place react to touches as a button does.
    Touch Press(const ImRect& box, bool isOn = false);
    /// Keeps touches of a place from the game, if it is on the ground.
    void Touchable(const ImRect& box);
    /// False when a control is out of sight; otherwise it counts as drawn.
    bool Shows(const std::string& text, const ImRect& box);

    void BeginGroup(bool isRow, const Place& place, float padding);
    ImRect EndGroup(float padding);
    /// The controls of a window or scroll view begin at its top left.
    void BeginRoot(ImGuiID scope, ImVec2 start, float width);
    void EndRoot();
    void Skip(float height);
    Group& Innermost() { return mGroups.back(); }
    /// The scroll view in which controls are drawn now follows the finger that began on it.
    void FollowFinger();
    void BeginScope(std::uint32_t id);
    void PushScope(ImGuiID id) { mScopes.push_back({id, 0}); }
    void PopScope() { mScopes.pop_back(); }

    std::shared_ptr<GuiSkin> skin;
    const std::shared_ptr<GuiSkin> ownSkin = std::make_shared<GuiSkin>();
    bool focusesNext = false;
    int edits = 0;
    bool remembers = false;
    std::vector<DrawnControl> drawn;
    struct Scroll {
        glm::vec2 position{0};
        /// Nothing of it is out of sight.
        bool isShort = true;
    };
    /// How scroll views stood when their pass ended.
    std::unordered_map<ImGuiID, Scroll> scrolls;

private:
    struct ScopeState {
        ImGuiID id;
        int controls;
    };
    /// Where the next control begins, and its width.
    std::pair<ImVec2, float> Offer(const Place& place, float neededWidth, bool shares);
    void Advance(ImVec2 start, ImVec2 size);

    std::vector<Group> mGroups;
    std::vector<ScopeState> mScopes;
    std::unordered_map<ImGuiID, Needs> mNeeds;
    std::vector<ImRect> mOnGround;
    ImGuiID mGround = 0;
    /// The scroll view on which the finger began, and where that stood; none once the finger goes where all is in view.
    ImGuiID mTouchedView = 0;
    ImVec2 mTouchedScroll;
    ImGuiAxis mScrolledAxis = ImGuiAxis_None;
    friend class Ground;
};

}  // namespace engine::gui
