#pragma once

#include <vector>

#include "client/lists/UITarvoIrregularityIndexGridLua.h"
#include "client/lists/UITarvoRoundGridLua.h"
#include "client/lists/UITarvoRoundScaleGridLua.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "client/lists/UITarvoScrollViewLua.h"
#include "engine/widget/WidgetEvents.h"

// Touches concern the object under the finger, which is a cell or something inside one. These hand them to the list.
namespace client {

/// A movement in pixels as UI units.
glm::vec2 InUnits(glm::vec2 pixels);

class UITarvoDragScrollViewLua : public engine::Component, public engine::WidgetEvents {
public:
    engine::Ref<UITarvoScrollViewLua> mScroll;

    /// Finds the nearest above, unless the template or a list has named another one.
    void ResetDragScrollView();
    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;
    void OnDragOut() override;

protected:
    void OnCreate() override;

private:
    /// The one that was found above. What stands in a text serves one list after the other.
    engine::Ref<UITarvoScrollViewLua> mFound;

    BOOST_DESCRIBE_CLASS(UITarvoDragScrollViewLua, (Component), (mScroll, ResetDragScrollView), (), ())
};

/// Forwards touches to pickers. Drums that turn take pixels as they are.
template <class Grid, bool TakesUnits>
class GridForwarder : public engine::Component, public engine::WidgetEvents {
public:
    engine::Ref<Grid> mGrid;

    /// Finds the nearest above, unless it has one.
    void ResetDragScrollView() {
        if (!mGrid) mGrid = GetNode().template GetAbove<Grid>();
    }
    void OnPress(bool pressed) override {
        if (mGrid) mGrid->Press(pressed);
    }
    void OnDrag(glm::vec2 delta) override {
        if constexpr (TakesUnits) delta = InUnits(delta);
        if (mGrid) mGrid->MovePos(delta.x, delta.y);
    }

protected:
    void OnCreate() override {
        if (!mGrid) mGrid = GetNode().template GetBelow<Grid>();
    }

private:
    BOOST_DESCRIBE_CLASS(GridForwarder, (Component), (mGrid, ResetDragScrollView), (), ())
};
using UITarvoDragIrregularityGridLua = GridForwarder<UITarvoIrregularityIndexGridLua, true>;
using UITarvoDragRoundGridLua = GridForwarder<UITarvoRoundGridLua, false>;
using UITarvoDragRoundScaleGridLua = GridForwarder<UITarvoRoundScaleGridLua, false>;
using UITarvoDragRoundSectorGridLua = GridForwarder<UITarvoRoundSectorGridLua, true>;

/// Turns several drums at once.
class UITarvoDragRoundScaleGridListLua : public engine::Component, public engine::WidgetEvents {
public:
    std::vector<engine::Ref<UITarvoRoundScaleGridLua>> mGridList;

    /// Does nothing; templates may name it.
    void ResetDragScrollView() {}
    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;

private:
    BOOST_DESCRIBE_CLASS(UITarvoDragRoundScaleGridListLua, (Component), (mGridList, ResetDragScrollView), (), ())
};

/// Stands on the cells of an irregular ring: the cell that is dragged follows the finger.
class UITarvoDragRoundSectorCircelGridLua : public UITarvoDragRoundSectorGridLua {
public:
    void OnDrag(glm::vec2 delta) override;

protected:
    void OnCreate() override { ResetDragScrollView(); }

private:
    BOOST_DESCRIBE_CLASS(UITarvoDragRoundSectorCircelGridLua, (UITarvoDragRoundSectorGridLua), (), (), ())
};

/// Lets all forwarders of a kind in a new cell serve its own list.
template <class Forwarder>
void Forward(const engine::Node& cell, const auto& grid) {
    for (const auto& forwarder : cell.GetAllBelow<Forwarder>(engine::Search::All)) forwarder->mGrid = grid;
}

}  // namespace client
