/*
 * Measures the game's own widgets on a null device: nested stacks, messages of text and pictures,
 * and a label whose text comes from an expression. Each group builds its nodes first, then times
 * the game's call against a floor that does the arithmetic, the wrapping or the script call by
 * hand on plain widgets. The groups that read templates or evaluate expressions register the types
 * first. In the stacks and the expression, a counter shared by both sides changes the input from
 * round to round.
 */
#include "benchmarks/Road.h"
#include "client/core/GameLayer.h"
#include "client/lua/LuaManager.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/Table.h"
#include "client/ui/Registration.h"
#include "client/ui/StackLayout.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/Registration.h"
#include "client/widgets/Registration.h"
#include "client/widgets/TextImageView.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/text/WidgetText.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/core/PlainGame.h"

using namespace client;
using namespace engine;

namespace {

void RegisterTypes() {
    GAMELAYER::Register();
    RegisterPhysicsTypes(Types::All());
    RegisterWidgetTypes(Types::All());
    RegisterUi(Types::All());
    RegisterBindings(Types::All());
    RegisterWidgets(Types::All());
}

const Roads stacks("widgets-stacks", [] {
    constexpr int inner = 100, each = 10;
    RenderDevice device({.kind = DeviceKind::Null, .width = 1334, .height = 750});
    Loop loop;
    const auto newStack = [](Ref<Node> parent) {
        const auto stack = NewNode("stack", parent)->Add<StackLayout>();
        stack->LayoutType = StackLayout::eLayoutType::TopBottom;
        return stack;
    };
    const auto outer = newStack(nullptr);
    std::vector<std::vector<Ref<Widget>>> widgets(inner);
    std::vector<Ref<StackLayout>> nested;
    for (auto& row : widgets) {
        nested.push_back(newStack(outer->GetNode()));
        for (int i = 0; i < each; ++i) row.push_back(NewNode("widget", nested.back()->GetNode())->Add<Widget>());
    }
    int round = 0;
    Compare(
        "1,000 widgets in 100 nested stacks", "adding their sizes and setting their positions",
        [&] {
            // The padding runs through 0 to 6, so that a layout finds other distances than the
            // last one left. SetLayout is then called on the outer stack alone.
            for (const auto& stack : nested) stack->mPadding = round % 7;
            ++round;
            outer->SetLayout();
        },
        [&] {
            int outerY = 0;
            for (std::size_t row = 0; row < widgets.size(); ++row) {
                int y = 0;
                for (const auto& widget : widgets[row]) {
                    // Places a widget by its centre, 50 below its upper edge, with y growing
                    // downwards. With heights of 100 and a padding of 2, the first three go to
                    // -50, -152 and -254.
                    widget->GetNode().SetLocalPosition({50, -y - 50, 0});
                    y += widget->Height() + round % 7;
                }
                // Moves on with each row here, so neighbouring rows differ in their padding, while
                // the other side gives one padding to all rows of a round.
                ++round;
                nested[row]->SetSize(100, y);
                // The stack's centre lies half its height below what is already filled. Ten
                // widgets of 100 with a padding of 2 make y = 1020, so the first stack goes to
                // -510 and the next one starts at 1020.
                nested[row]->GetNode().SetLocalPosition({50, -outerY - y / 2, 0});
                outerY += y;
            }
            outer->SetSize(100, outerY);
        });
});

/// Has the pieces of messages.
class Pieces : public MBundleManager {
public:
    // Chooses by the end of the name, spelt Lable as in the code that asks; any name but the two
    // prefabs gets the atlas. The callback has its piece before this returns, and the null result
    // means that there is no asset to hold.
    std::shared_ptr<vessa::Asset> LoadSync(std::string_view name, Callback callback) override {
        if (name.ends_with("Lable.prefab"))
            callback(text);
        else if (name.ends_with("Sprite.prefab"))
            callback(picture);
        else
            callback(atlas);
        return nullptr;
    }
    void Unload(std::string_view) override {}

    // Read when the object is made, with components given by name, so the types must be registered
    // before Pieces is added to a node.
    std::shared_ptr<Template> text = ReadTemplate(R"({"name": "T", "layer": "UI", "components": [
        {"WidgetLabel": {"pivot": "TopLeft", "overflow": "ResizeFreely"}}, {"TextImageNodeLable": {"Lable": "T"}}]})",
                                                  "Text", {});
    std::shared_ptr<Template> picture = ReadTemplate(R"({"name": "P", "layer": "UI", "components": [
        {"WidgetSprite": {"pivot": "TopLeft"}}, {"TextImageNodeSprite": {}}]})",
                                                     "Picture", {});
    std::shared_ptr<WidgetAtlas> atlas = std::make_shared<WidgetAtlas>();
};

const Roads texts("widgets-texts", [] {
    RegisterTypes();
    RenderDevice device({.kind = DeviceKind::Null, .width = 1334, .height = 750});
    Loop loop;
    NewNode("game")->Add<PlainGame>();
    NewNode("bundles")->Add<Pieces>();
    const auto view = NewNode("view")->Add<TextImageView>();
    view->BackGround = NewNode("back", view->GetNode())->Add<Widget>();
    std::string content, words;
    for (int i = 0; i < 20; ++i) words += "Ahoy ";
    // Twenty times five characters make 100 for each part, 500 in all, with a picture after each.
    // The 105 equals the length of text, the \b and the words together, and the 012 that of the
    // picture's part; other words would break this match.
    for (int i = 0; i < 5; ++i) content += "105text\b" + words + "0010012image\bA\bcoin0010";
    std::vector<Ref<WidgetLabel>> labels;
    for (int i = 0; i < 20; ++i) {
        labels.push_back(NewNode("label", view->GetNode())->Add<WidgetLabel>());
        labels.back()->SetOverflow(WidgetLabel::Overflow::ResizeFreely);
        labels.back()->SetFontSize(20);
    }
    Compare(
        "a message of 500 characters and five pictures", "wrapping it and setting as many labels",
        [&] { view->SetContent(content); },
        [&] {
            std::size_t next = 0;
            for (int i = 0; i < 5; ++i) {
                // Puts the label's font into the shared settings. The width has to be set after
                // it, or the label's own would replace the 390.
                labels[0]->UpdateTextSettings();
                WidgetText::settings.regionWidth = 390;
                std::string wrapped;
                WidgetText::WrapText(words, wrapped, false, true, false, 390);
                // Cuts the text at its line breaks. For "ab\ncd" it takes 0 to 2, then 3 to 5,
                // where find has no match and the size serves as the end; at = 6 ends the loop.
                // The second condition stops at the twentieth label.
                for (std::size_t at = 0; at < wrapped.size() && next < labels.size();) {
                    const std::size_t end = std::min(wrapped.find('\n', at), wrapped.size());
                    // Emptied first, since the label still holds this very line from the round
                    // before, and setting an equal text would be no change.
                    labels[next]->SetText("");
                    labels[next++]->SetText(wrapped.substr(at, end - at));
                    at = end + 1;
                }
            }
        });
    // The pool is static, so it is emptied while the loop still lives, and later groups find no
    // pieces of this one.
    ComplexObjectPool::ChangeSceneClearPool();
});

const Roads expressions("widgets-expressions", [] {
    RegisterTypes();
    // Rows 3 and 4 are the red and the green that the expression names; the script function writes
    // the same colours as FF0000 and 00FF00.
    Table::ColorBase.Parse(
        "INT\tINT\tINT\tINT\tINT\nId\tRed\tGreen\tBlue\tAlpha\n3\t255\t0\t0\t255\n4\t0\t255\t0\t9\n");
    RenderDevice device({.kind = DeviceKind::Null, .width = 1334, .height = 750});
    Loop loop;
    const auto scripts = NewNode("scripts")->Add<LuaManager>();
    scripts->InitLua();
    scripts->Lua()->DoString(R"(
        function AddBinds2() end RemoveBinds2 = AddBinds2
        function Show(hp) return "[" .. (hp < 20 and "FF0000" or "00FF00") .. "]" .. hp .. " HP[-]" end)",
                             "benchmark");
    const auto label = NewNode("label")->Add<WidgetLabel>();
    const auto cell = label->GetNode().Add<LuaBindCell>();
    cell->PropertyName = "Text";
    // The bound value takes the place of {0}: 5 is below 20 and gets colour 3, while 20 and above
    // get colour 4.
    cell->formatStr = "#[ChangeColor({0} < 20, '{0} HP', 3, 4)]";
    cell->CreateBind("W");
    std::map<int, ScriptScalar> changes{{cell->GetBindId(), 0.0}};
    double hp = 0;
    lua_State* state = scripts->Lua()->Current();
    Compare(
        "a text with an expression", "a protected function of the scripts that writes the same",
        [&] {
            // Runs from 0 to 40 and starts again, so both colours come up and the value differs
            // from the last one. The map has one entry, which begin() reaches without a search.
            changes.begin()->second = hp = hp < 40 ? hp + 1 : 0;
            LuaBindManager::SetChanges(changes);
        },
        [&] {
            hp = hp < 40 ? hp + 1 : 0;
            lua_getglobal(state, "Show");
            lua_pushnumber(state, hp);
            // Takes the function and its argument off the stack and leaves one value, a result or
            // an error message. The text belongs to Lua, so the label is set before the pop, which
            // leaves the stack as it was.
            lua_pcall(state, 1, 1, 0);
            label->SetText(lua_tostring(state, -1));
            lua_pop(state, 1);
        });
});

}  // namespace
