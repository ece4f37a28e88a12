/*
 * Times scrolling lists whose cells show texts bound to scripts. The first two runs compare them
 * with the bare work beneath, binding texts or moving cells, and the last compares a long grid
 * with a short one. Stage sets up what they share: registered types, a Lua state, a single cell
 * prefab, a clipped panel and a data root. SetDiff scrolls a list; cells that come into view bind
 * their texts by path below the data root, and the scripts answer through SetChanges.
 */
#include <cmath>

#include "benchmarks/Road.h"
#include "client/lists/Registration.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lists/UITarvoRoundScaleGridLua.h"
#include "client/lua/LuaManager.h"
#include "client/resources/MBundleManager.h"
#include "client/ui/Registration.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "client/ui/binding/Registration.h"
#include "client/widgets/Registration.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetTypes.h"

using namespace client;
using namespace engine;

namespace {

constexpr int Columns = 5;

/// Has one cell, with three bound texts.
class OneCell : public MBundleManager {
public:
    // Hands out the same cell whatever name is asked for, and calls back before returning, so a
    // list has its prefab at once. No asset is made, hence the null result.
    std::shared_ptr<vessa::Asset> LoadSync(std::string_view, Callback callback) override {
        callback(cell);
        return nullptr;
    }
    // Nothing to let go: the member keeps the cell for as long as the component lives.
    void Unload(std::string_view) override {}

    // The OutType of the cell's root and the InType of its three texts have to agree, and so do
    // the W here and the OutType that Stage gives its data root.
    std::shared_ptr<Template> cell = ReadTemplate(R"({"name": "Cell", "components": [
        {"LuaBindIndex": {"InType": "W", "PropertyName": "BindRoot", "luaValuePath": "Items/{0}"}},
        {"LuaBindRoot": {"OutType": "Item"}}, {"Widget": {}}], "children": [
        {"name": "A", "components": [{"WidgetLabel": {}}, {"LuaBindCell": {"InType": "Item", "PropertyName": "Text", "luaValuePath": "A"}}]},
        {"name": "B", "components": [{"WidgetLabel": {}}, {"LuaBindCell": {"InType": "Item", "PropertyName": "Text", "luaValuePath": "B"}}]},
        {"name": "C", "components": [{"WidgetLabel": {}}, {"LuaBindCell": {"InType": "Item", "PropertyName": "Text", "luaValuePath": "C"}}]}]})",
                                                  "Cell", {});
};

/// Lists on a panel of 1,000 units, with scripts that answer each new binding with a text.
class Stage {
public:
    Stage() {
        // The types come first, since the template that is read along with OneCell names its
        // components by type.
        RegisterWidgetTypes(Types::All());
        RegisterUi(Types::All());
        RegisterBindings(Types::All());
        RegisterWidgets(Types::All());
        RegisterLists(Types::All());
        manager = NewNode("manager")->Add<LuaManager>();
        manager->InitLua();
        // The number grows with each binding, so no two answers are alike and a label cannot keep
        // its old text: the first gets 港口1, the second 港口2.
        manager->Lua()->DoString(R"(
            local number = 0
            function AddBinds2(paths)
                local changes = {}
                for guid, path in pairs(paths) do
                    number = number + 1
                    changes[guid] = "港口" .. number
                end
                EngineFunction.SetChanges(changes)
            end
            function RemoveBinds2() end)",
                                 "benchmark");
        NewNode("bundles")->Add<OneCell>();
        panel = NewNode("panel")->Add<WidgetPanel>();
        panel->SetClipping(WidgetPanel::Clipping::SoftClip);
        panel->SetBaseClipRegion({0, 0, 1004, 1004});
        data = NewNode("data")->Add<LuaBindRoot>();
        data->OutType = "W";
        data->SetDadPath("Bag");
    }

    template <class T>
    Ref<T> NewList(int count, const std::function<void(T&)>& prepare) {
        const auto scroll = NewNode("scroll", panel->GetNode())->Add<UITarvoScrollViewLua>();
        scroll->movement = TarvoMovement::Vertical;
        const auto node = NewNode("list", scroll->GetNode());
        // Inactive while its fields are filled, so that the list does not start with an empty
        // prefab path or data root. The count follows once it is active.
        node->SetActive(false);
        node->Add<Widget>();
        const auto list = node->Add<T>();
        list->PrefabPath = "Cell";
        list->DataRoot = data;
        list->cellWidth = list->cellHeight = 100;
        // Called after the common fields are set, so a caller can still change them, such as the
        // size of a cell.
        prepare(*list);
        node->SetActive(true);
        list->SetDataCount(count);
        return list;
    }
    Ref<UITarvoGridLua> NewGrid(int count) {
        return NewList<UITarvoGridLua>(count, [](UITarvoGridLua& grid) { grid.maxPerLine = Columns; });
    }

    // The members are built in this order, so device and loop exist before the constructor makes
    // nodes, and they outlive the references below.
    RenderDevice device{{.kind = DeviceKind::Null, .width = 1334, .height = 750}};
    Loop loop;
    Ref<LuaManager> manager;
    Ref<WidgetPanel> panel;
    Ref<LuaBindRoot> data;
};

const Roads lines("lists-lines", [] {
    Stage stage;
    const auto grid = stage.NewGrid(5000);
    // As many texts as a line has.
    std::vector<Ref<LuaBindCell>> cells;
    for (int i = 0; i < Columns * 3; ++i) {
        const auto label = NewNode("label", stage.panel->GetNode());
        label->Add<WidgetLabel>();
        const auto cell = label->Add<LuaBindCell>();
        cell->PropertyName = "Text";
        cells.push_back(cell);
    }
    int line = 2, entry = 0;
    Compare(
        "100 lines of 5 cells that come into view", "binding as many texts anew, line by line",
        [&] {
            for (int i = 0; i < 100; ++i) {
                line = line < 900 ? line + 1 : 2;
                grid->SetDiff(float(line) * 100, false);
            }
        },
        [&] {
            for (int i = 0; i < 100; ++i) {
                for (const auto& cell : cells) {
                    // The old binding goes before the new one comes. As entry keeps growing, the
                    // next path differs from the last.
                    cell->RemoveBind(true, false);
                    cell->CreateBind("Bag/Items/" + std::to_string(++entry));
                }
                // One flush for 15 bindings, as many as a line needs; flushing after each cell
                // would make the floor dearer.
                LuaBindManager::Flush2Lua();
            }
        });
});

const Roads drums("lists-drums", [] {
    Stage stage;
    const auto drum = stage.NewList<UITarvoRoundScaleGridLua>(1000, [](UITarvoRoundScaleGridLua& drum) {
        drum.radius = 300;
        drum.jiao = 10;
        drum.minScale = 0.5f;
        drum.posXRef = 1;
    });
    drum->SetDiff(4000, false);
    // Fetched after SetDiff has filled the drum, because the floor moves these very cells.
    const auto cells = drum->GetNode().Children();
    std::vector<std::vector<Ref<Widget>>> widgets;
    for (const auto& cell : cells) widgets.push_back(cell->GetAllBelow<Widget>(Search::All));
    float turn = 0;
    // Climbs from 0 to a little over 4 and starts again, which stays below the 10 degrees between
    // two cells. Both sides advance the same turn.
    const auto next = [&] { return turn = turn > 4 ? 0 : turn + 0.1f; };
    Compare(
        "a frame of a turning drum of 19 cells", "a loop that moves, scales and re-depths the same cells",
        [&] {
            drum->SetDiff(4000 + next(), false);
            WidgetPanel::UpdateAll();
        },
        [&] {
            const float now = 4000 + next();
            for (std::size_t i = 0; i < cells.size(); ++i) {
                // With now at 4000, the first of the 19 cells stands at 90 degrees, the tenth at 0
                // and the last at -90. Front is then 0, 90 and 0, which gives scales of 0.5, 1 and
                // 0.5.
                const float degrees = now - 3910 - float(i) * 10, front = 90 - std::abs(degrees);
                cells[i]->SetLocalPosition({50 + degrees, 300 * std::sin(glm::radians(degrees)), 0});
                cells[i]->SetLocalScale(glm::vec3(0.5f + front / 180));
                // The cell in the middle gets the highest depths, while the remainder keeps the
                // order of the widgets inside it: at a front of 90, a widget of depth 3 gets 9003.
                for (const auto& widget : widgets[i]) widget->SetDepth(int(front) * 100 + widget->Depth() % 100);
            }
            WidgetPanel::UpdateAll();
        });
});

const Roads counts("lists-counts", [] {
    Stage stage;
    const auto many = stage.NewGrid(100'000), few = stage.NewGrid(100);
    // Covers 29 moves of 30 units, 870 in total. The short list has 20 lines or 2,000 units, so
    // from 100 it ends at 970 with the view still inside it. The long one starts near its middle,
    // also at the edge of a line, so both cross equally many lines.
    const auto scroll = [](const Ref<UITarvoGridLua>& grid, float start) {
        for (int step = 0; step < 30; ++step) grid->SetDiff(start + float(step) * 30, false);
    };
    Compare(
        "30 steps of scrolling among 100,000 entries", "the same among 100", [&] { scroll(many, 1'000'100); },
        [&] { scroll(few, 100); });
});

}  // namespace
