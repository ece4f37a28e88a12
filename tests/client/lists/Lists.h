/*
 * Gives tests of lists a cell of known height and a fixture with everything that a list needs:
 * registered types, a cell template, a clipped panel and a data root. NewList and NewGrid build
 * lists under that panel and set them up before they become active. Bound and CellAt then read
 * which entries have cells and where, while Binds turns the recorded script calls into plain
 * paths. The statics of TestCell are shared by all tests, so whoever sets them has to think of the
 * next test.
 */
#pragma once

#include "client/lists/Registration.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "client/widgets/Registration.h"
#include "client/widgets/UIScrollViewSimpleCellLua.h"
#include "engine/widget/Widget.h"
#include "tests/client/ui/Windows.h"

namespace client {

/// A cell whose height is that of its entry.
struct TestCell : UIScrollViewSimpleCellLua {
    // Entries that are not in here have the usual height. The constructor of WithLists empties it
    // for each test.
    static inline std::map<int, float> heights;
    static inline float usual = 60;
    /// Called by every cell that shows up, as models in windows call the scripts.
    static inline std::function<void()> onShown;

    // The index is read from the LuaBindIndex on the same node, so the template has to put both
    // components there.
    float GetHeight() const override {
        const auto own = heights.find(GetNode().Get<LuaBindIndex>()->GetIndex());
        return own == heights.end() ? usual : own->second;
    }

protected:
    // It runs at each activation, so a cell that is hidden and used again calls onShown again.
    void OnEnable() override {
        if (onShown) onShown();
    }

private:
    BOOST_DESCRIBE_CLASS(TestCell, (UIScrollViewSimpleCellLua), (), (), ())
};

/// Lists in a view of 300 by 300 units. Each cell binds one text, "Items/3/Name".
class WithLists : public WithWindows {
protected:
    // The types are registered before the template that names them is used.
    WithLists() {
        RegisterWidgets(engine::Types::All());
        RegisterLists(engine::Types::All());
        engine::Types::All().Add<TestCell>();
        TestCell::heights = {};
        // "{0}" stands for the entry's index, and the label's "Name" is appended to the path of
        // the item around it. The widget's depth of 7 shows up again in the depths that tests of
        // pickers expect, such as 7007.
        AddTemplate("UI2/Cell/Item", R"({"name": "Item", "components": [
            {"LuaBindIndex": {"InType": "Window", "PropertyName": "BindRoot", "luaValuePath": "Items/{0}"}},
            {"LuaBindRoot": {"OutType": "Item"}}, {"Widget": {"depth": 7}}, {"TestCell": {}}], "children": [
            {"name": "Name", "components": [
                {"WidgetLabel": {"depth": 8}}, {"LuaBindCell": {"InType": "Item", "PropertyName": "Text", "luaValuePath": "Name"}}]}]})");
        panel = engine::NewNode("Panel", root->list[0])->Add<engine::WidgetPanel>();
        panel->SetClipping(engine::WidgetPanel::Clipping::SoftClip);
        panel->SetBaseClipRegion({0, 0, 304, 304});
        data = engine::NewNode("Data", root->list[0])->Add<LuaBindRoot>();
        // This matches the InType of the cell's LuaBindIndex, and the path set below puts "Bag" in
        // front of "Items/3".
        data->OutType = "Window";
        data->SetDadPath("Bag");
    }

    /// `prepare` sets what a template would.
    template <class T>
    engine::Ref<T> NewList(auto prepare) {
        const auto node = engine::NewNode("List", Below());
        // The node stays inactive until all fields are set, so that the list finds its prefab, its
        // data and the changes of prepare when it wakes. Calls made in prepare therefore reach a
        // list that has no cells yet.
        node->SetActive(false);
        node->Add<engine::Widget>();
        const auto list = node->Add<T>();
        list->PrefabPath = "UI2/Cell/Item";
        list->DataRoot = data;
        prepare(*list);
        node->SetActive(true);
        // Drops what was recorded during the set-up, so that a test sees only its own calls.
        Calls();
        return list;
    }
    engine::Ref<UITarvoGridLua> NewGrid(auto prepare) {
        // The scroll view has to exist before NewList runs, because Below then makes it the
        // parent. Another grid replaces it, and lists made later go under the newest one.
        scrollView = engine::NewNode("Scroll", panel->GetNode())->Add<UITarvoScrollViewLua>();
        scrollView->movement = TarvoMovement::Vertical;
        return NewList<UITarvoGridLua>([&](UITarvoGridLua& grid) {
            grid.cellWidth = grid.cellHeight = 100;
            prepare(grid);
        });
    }
    engine::Ref<UITarvoGridLua> NewGrid() {
        return NewGrid([](UITarvoGridLua&) {});
    }
    engine::Ref<engine::Node> Below() const { return scrollView ? scrollView->GetNode() : panel->GetNode(); }

    /// The bindings that have come and gone: "+ Bag/Items/3/Name".
    std::vector<std::string> Binds() {
        std::vector<std::string> binds = Calls();
        // Cuts what stands between the sign and the first space: "+12 Bag/Items/3/Name" becomes "+
        // Bag/Items/3/Name".
        for (std::string& bind : binds) bind.erase(1, bind.find(' ') - 1);
        return binds;
    }
    /// The entries that have a cell.
    static std::vector<int> Bound(const RecyclingGrid& list) {
        std::vector<int> bound;
        // Going through the indices in order makes the result ascending, which callers rely on
        // when they look at its front and back.
        for (int index = 0; index < list.GetDataCount(); ++index)
            if (list.GetObjByIndex(index)) bound.push_back(index);
        return bound;
    }
    // The entry must have a cell, since the result is dereferenced unchecked; ask Bound or
    // GetObjByIndex first.
    static engine::Node& CellAt(const RecyclingGrid& list, int index) { return list.GetObjByIndex(index)->GetNode(); }
    // Moves lists of type UITarvoGridLua only. Fixtures for other lists pump their own types.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            loop.Step(0.02f);
            UITarvoGridLua::DoUpdate();
        }
    }

    engine::Ref<engine::WidgetPanel> panel;
    engine::Ref<LuaBindRoot> data;
    // Null until the first NewGrid; lists made before that sit directly under the panel.
    engine::Ref<UITarvoScrollViewLua> scrollView;
};

}  // namespace client
