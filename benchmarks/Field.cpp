#include <algorithm>
#include <functional>

#include "benchmarks/Road.h"
#include "client/boards/DamageBoardLogic.h"
#include "client/boards/DamageBoardManager.h"
#include "client/boards/FollowConstraint.h"
#include "client/boards/NameBoardDepth.h"
#include "client/camera/CameraManager.h"
#include "client/field/ScriptFunctions.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaManager.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/Table.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;

namespace {

struct Stage {
    Stage() {
        cameras->AddCamera("Eye", eye, true);
        ui->orthographic = true;
        ui->GetNode().Add<engine::WidgetCamera>();
        panel->Add<engine::WidgetPanel>();
    }
    engine::Loop loop;
    Ref<CameraManager> cameras = NewNode("Cameras")->Add<CameraManager>();
    Ref<engine::Camera> eye = NewNode("Eye")->Add<engine::Camera>(), ui = NewNode("Ui")->Add<engine::Camera>();
    Ref<Node> panel = NewNode("Panel");
};

const Roads boards("field-boards", [] {
    constexpr int Count = 200;
    Stage stage;
    NewNode("Depths")->Add<NameBoardDepthMgr>();
    std::vector<Ref<Node>> anchors, nodes;
    for (int i = 0; i < Count; ++i) {
        anchors.push_back(NewNode("Anchor"));
        anchors.back()->SetPosition({i % 20 - 10, i % 3, 10 + i / 20});
        const auto board = NewNode("Board", stage.panel)->Add<FollowConstraint>();
        board->target = anchors.back();
        board->uiCamera = stage.ui;
        board->GetNode().Add<NameBoardDepth>()->Constraint = board;
        nodes.push_back(NewNode("Node", stage.panel));
    }
    stage.loop.Step(0.1f);
    for (const auto depth : engine::World::Current().FindAll<NameBoardDepth>()) depth->Open();
    float turn = 0;
    const auto move = [&] { stage.eye->GetNode().SetPosition({turn = turn > 1 ? 0 : turn + 0.01f, 0, 0}); };

    std::vector<std::pair<float, int>> order(Count);
    Compare(
        "the late frame of 200 head boards", "projecting 200 points, sorting them and moving 200 nodes",
        [&] {
            move();
            engine::World::Current().Run(engine::Hook::Late);
        },
        [&] {
            move();
            const glm::vec3 eye = stage.eye->GetNode().Position();
            for (int i = 0; i < Count; ++i) {
                const auto place = static_cast<std::size_t>(i);
                const glm::vec3 point = anchors[place]->Position(), way = point - eye;
                nodes[place]->SetPosition(stage.ui->ViewportToWorld(stage.eye->WorldToViewport(point)));
                order[place] = {glm::dot(way, way), i};
            }
            std::ranges::sort(order, std::greater());
        });
});

const Roads numbers("field-numbers", [] {
    constexpr int Count = 256;
    engine::RenderDevice device({.kind = engine::DeviceKind::Null, .width = 1334, .height = 750});
    Stage stage;
    const auto others = NewNode("Others")->Add<engine::WidgetPanel>();
    // Rises, grows and fades for an hour.
    Table::CombatText.Parse(
        "INT\nId\n1\tText\t0\t0\t\t0\t0\t0\t0\t-1\t-1\t-1\t20\t0\t0\t0\t0\t0\t0\t0\t0\t0\t1\t1\t0\t0\t3600000\t1\t0\t-"
        "1\t0\t0\t0\n");
    const auto manager = NewNode("Numbers", stage.panel)->Add<DamageBoardManager>();
    manager->UiCamera = stage.ui->GetNode().Get<engine::WidgetCamera>();
    stage.loop.Step(0.1f);
    std::vector<Ref<engine::WidgetLabel>> labels;
    for (int i = 0; i < Count; ++i) {
        const auto board = NewNode("Board", manager->GetNode())->Add<DamageBoardLogic>();
        board->Label = NewNode("Label", board->GetNode())->Add<engine::WidgetLabel>();
        board->StartAction({}, 1, "256", DamageBoardLogic::BoardShowType::UI, false);
        labels.push_back(NewNode("Label", others->GetNode())->Add<engine::WidgetLabel>());
        labels.back()->SetOverflow(engine::WidgetLabel::Overflow::ResizeFreely);
        labels.back()->SetFontSize(20);
        labels.back()->SetText("256");
    }
    for (int i = 0; i < 3; ++i) stage.loop.Step(0.1f);
    Compare(
        "256 numbers in motion", "moving, scaling and fading 256 labels, both with the geometry that follows",
        [&] {
            engine::World::Current().Run(engine::Hook::Late);
            engine::WidgetPanel::UpdateAll();
        },
        [&] {
            for (const auto& label : labels) {
                Node& node = label->GetNode();
                node.SetLocalPosition(node.LocalPosition() + glm::vec3(0.1f, 0.1f, 0));
                node.SetLocalScale(node.LocalScale() + glm::vec3(0.0001f, 0.0001f, 0));
                label->SetAlpha(label->Alpha() - 0.00001f);
            }
            engine::WidgetPanel::UpdateAll();
        });
});

using Function = std::function<int(lua_State*)>;

/// Finds what it stands for and protects it, as the functions of the host tables do.
int CallKept(lua_State* lua) {
    try {
        return (*static_cast<const Function*>(lua_touserdata(lua, lua_upvalueindex(1))))(lua);
    } catch (...) {
        return 0;
    }
}

const Roads arrows("field-scripts", [] {
    Stage stage;
    const auto scripts = NewNode("Scripts")->Add<LuaManager>();
    scripts->InitLua();
    lua_State* lua = scripts->Lua()->Current();
    Register(*scripts->Lua(), FightFieldFunction);
    Function readFive = [](lua_State* lua) {
        double sum = 0;
        for (int i = 1; i <= 5; ++i) sum += lua_tonumber(lua, i);
        return sum < 0 ? 1 : 0;
    };
    lua_pushlightuserdata(lua, &readFive);
    lua_pushcclosure(lua, CallKept, 1);
    lua_setglobal(lua, "ReadFive");
    scripts->Lua()->DoString(R"(
        function Ours() local set = scenefunction.SetArrowPos for i = 1, 1000 do set(1, 1, 2, 3, 4) end end
        function Theirs() local set = ReadFive for i = 1, 1000 do set(1, 1, 2, 3, 4) end end)",
                             "roads");
    const auto call = [&](const char* function) {
        lua_getglobal(lua, function);
        lua_call(lua, 0, 0);
    };
    Compare(
        "scenefunction.SetArrowPos", "a kept function, protected, that reads five numbers", [&] { call("Ours"); },
        [&] { call("Theirs"); });
});

}  // namespace
