/*
 * Measures two costs of the game's UI: carrying values from scripts to bound widgets, and opening
 * and closing a window. The first group binds 1,000 labels and sends new texts by bind id; its
 * floor sets the same labels directly. The second lets UIRootLua open a window from a template in
 * memory; its floor instantiates and destroys that template. Both use a null device, so what
 * counts is the work of the processor.
 */
#include "benchmarks/Road.h"
#include "client/lua/LuaManager.h"
#include "client/resources/MBundleManager.h"
#include "client/ui/Registration.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/Registration.h"
#include "client/ui/events/Registration.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetTypes.h"

using namespace client;
using namespace engine;

namespace {

/// Has one window, of a panel with bound labels.
class OneWindow : public MBundleManager {
public:
    static constexpr int Widgets = 100;

    // Writes the window as JSON with a comma before each child but the first, closes the list and
    // the object, and reads it once. The components are given by name, so RegisterTypes has to run
    // before.
    OneWindow() {
        std::string json = R"({"name": "Window", "components": [{"WidgetPanel": {}},
            {"LuaBindInit": {"luaTypes": ["W"], "luaPaths": ["W"]}}, {"LuaBindRoot": {"InType": "W", "OutType": "W"}}],
            "children": [)";
        for (int i = 0; i < Widgets; ++i)
            json += std::string(i ? "," : "") +
                    R"({"name": "Label", "components": [{"WidgetLabel": {"text": "港口"}},
                        {"LuaBindCell": {"InType": "W", "PropertyName": "Text", "luaValuePath": "Port"}}]})";
        window = ReadTemplate(json + "]}", "Window", {});
    }
    // Hands over the template for whatever name is asked, before it returns; there is no asset to
    // hold.
    std::shared_ptr<vessa::Asset> LoadSync(std::string_view, Callback callback) override {
        callback(window);
        return nullptr;
    }
    void Unload(std::string_view) override {}

    std::shared_ptr<Template> window;
};

void RegisterTypes() {
    RegisterWidgetTypes(Types::All());
    RegisterUi(Types::All());
    RegisterBindings(Types::All());
    RegisterEvents(Types::All());
}

const Roads values("ui-values", [] {
    constexpr int count = 1000;
    RegisterTypes();
    RenderDevice device({.kind = DeviceKind::Null, .width = 1334, .height = 750});
    Loop loop;
    const Ref<Node> panel = NewNode("panel");
    panel->Add<WidgetPanel>();
    std::vector<Ref<WidgetLabel>> labels;
    std::map<int, ScriptScalar> changes;
    for (int i = 0; i < count; ++i) {
        labels.push_back(NewNode("label", panel)->Add<WidgetLabel>());
        const auto cell = labels.back()->GetNode().Add<LuaBindCell>();
        cell->PropertyName = "Text";
        cell->CreateBind("W");
        // Makes an entry under the bind's id; later batches just overwrite its value.
        changes[cell->GetBindId()];
    }
    int round = 0;
    // One counter serves both sides, so a label gets a text it did not have: the first batch
    // writes 1 to 1000, the next begins at 1001.
    const auto next = [&] { return std::to_string(++round); };
    Compare(
        "1,000 bound values changed in one batch", "setting the same widgets",
        [&] {
            for (auto& [guid, value] : changes) value = next();
            LuaBindManager::SetChanges(changes);
        },
        [&] {
            for (const auto& label : labels) label->SetText(next());
        });
});

const Roads windows("ui-windows", [] {
    RegisterTypes();
    RenderDevice device({.kind = DeviceKind::Null, .width = 1334, .height = 750});
    Loop loop;
    const auto scripts = NewNode("scripts")->Add<LuaManager>();
    scripts->InitLua();
    // Empty functions stand in for the scripts' bind handlers, so that no script work is measured
    // beyond the calls.
    scripts->Lua()->DoString("function AddBinds2() end RemoveBinds2 = AddBinds2", "benchmark");
    const auto bundles = NewNode("bundles")->Add<OneWindow>();
    const auto root = NewNode("root")->Add<UIRootLua>();
    root->list = {NewNode("layer", root->GetNode())};
    Compare(
        "a window of 100 widgets opened and closed", "instantiating its template",
        [&] {
            root->ShowUiByType(0, "Window", 0, 0, 0, 0, 0, 0, 0);
            root->CloseUI("Window", 0, 1, 0, "");
            // The loop takes no steps here, so the round itself destroys what was closed and then
            // frees it; otherwise windows would pile up from round to round.
            loop.GetWorld().DestroyDying();
            loop.GetWorld().FreeGone();
        },
        [&] {
            DestroyNow(Instantiate(bundles->window->Root()));
            loop.GetWorld().FreeGone();
        });
});

}  // namespace
