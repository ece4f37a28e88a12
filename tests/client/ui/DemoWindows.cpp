/*
 * Runs the windows of the demo from end to end: touches and text go in through Input, a Lua script
 * takes the place of the game's logic, and colours of the rendered frame are compared. The script
 * stores values by path; when a window binds its paths, AddBinds2 answers with what is stored, and
 * a later Set reaches a bound cell at once. Taps go the other way, from a widget to a function in
 * the window's Lua table, which notes them in told. Errors logged from the moment the root is
 * built fail the test, with one exception.
 */
#include <gmock/gmock.h>

#include "client/core/GameSetting.h"
#include "client/core/Registration.h"
#include "client/loading/Registration.h"
#include "client/lua/LuaCall.h"
#include "client/render/Registration.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/Registration.h"
#include "client/ui/Registration.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/Registration.h"
#include "client/ui/events/Registration.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Picture.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"
#include "engine/text/Font.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetTypes.h"

using namespace client;
using namespace engine;

namespace {

/// The windows of the demo on a screen that no one sees, with a store of values that a script keeps.
class DemoWindows : public testing::Test {
protected:
    DemoWindows() {
        SetLogToConsole(false);
        // The component types have to be registered before the template at the end of this
        // constructor is instantiated, as it refers to them.
        Types& types = Types::All();
        RegisterRenderTypes(types);
        RegisterPhysicsTypes(types);
        RegisterTextTypes(types);
        RegisterWidgetTypes(types);
        RegisterRender(types);
        RegisterCore(types);
        RegisterResources(types);
        RegisterLoading(types);
        RegisterUi(types);
        RegisterBindings(types);
        RegisterEvents(types);
        RegisterBasicAssets(AssetKinds::All());
        RegisterRenderAssets(AssetKinds::All());
        RegisterTextAssets(AssetKinds::All());
        Content::Current().SetLooseFolder("demo/content");
        // Input is shared by the whole process, so a new one drops touches that an earlier test
        // left behind.
        Input::Current() = {};
        Input::Current().RunIn(loop);
        WidgetCamera::RunIn(loop);

        const auto start = NewNode("Start");
        const auto settings = start->Add<GameSetting>();
        settings->IsPrintTestLog = true;
        settings->assetBundleMode = false;
        start->Add<MBundleManager>();
        const auto behind = start->Add<Camera>();
        behind->clear = Camera::Clear::Color;
        behind->background = {0.35f, 0.5f, 0.6f, 1};
        // With no layer in its mask this camera draws no objects and merely clears the screen to
        // its colour.
        behind->cullingMask = 0;
        scripts = start->Add<LuaManager>();
        scripts->InitLua();
        // A path without a stored value adds nothing to changes, and a later Set fills it in.
        // RemoveBinds2 forgets a path only while it belongs to the guid being removed: additions
        // are told before removals, so when guid 5 has taken over a path from guid 4, the removal
        // of 4 must leave 5 in place.
        Run(R"(
            values, guids, told = {}, {}, {}
            function AddBinds2(binds)
                local changes = {}
                for guid, path in pairs(binds) do
                    guids[path] = guid
                    changes[guid] = values[path]
                end
                EngineFunction.SetChanges(changes)
            end
            function RemoveBinds2(binds)
                for guid, path in pairs(binds) do if guids[path] == guid then guids[path] = nil end end
            end
            function Set(path, value)
                values[path] = value
                if guids[path] then EngineFunction.SetChanges {[guids[path]] = value} end
            end
            function UiManagerOnShow(name) end
            local function tell(name) return function(...) told[#told + 1] = table.concat({name, ...}, " ") end end
            local function open() end
            UI_Login = {
                Open = open, OnEnter = tell "enter", OnName = function(text, isStart) if not isStart then name = text end end
            }
            UI_Main = {Open = open, OnPort = tell "port", OnRest = tell "rest"})");
        LuaCall::Init();
        // Listening starts before the root is instantiated, so that faults in its template count
        // too.
        faults = LogSubscription([](const LogEntry& entry) {
            // The root and the main window carry components of folders that stand above this one.
            const bool isAbove = entry.text.find("there is no component type") != std::string::npos;
            if (entry.kind >= LogKind::Error && !isAbove) ADD_FAILURE() << entry.text;
        });
        Instantiate(Content::Current().Find<Template>("UI2/UIRootLua.prefab")->Root());
    }
    // The content is shared like the input, so the folder must not stay set for tests that follow.
    ~DemoWindows() override { Content::Current().SetLooseFolder({}); }

    void Run(const std::string& script) { scripts->Lua()->DoString(script, "test"); }
    void Show(const char* name) { UIRootLua::Instance->ShowUiByType(0, name, 0, 0, 0, 0, 0, 0, 0); }
    // ToScreen counts from the middle of the screen and touches from its lower left corner, hence
    // half of 1334 by 750 is added: a node in the middle is touched at (667, 375).
    void Tap(const char* window, const char* path) {
        const auto node = UIRootLua::Instance->GetUIFrame(window)->UI->FindPath(path);
        const glm::vec2 place = glm::vec2(UIRootLua::ToScreen(node->Position())) + glm::vec2(667, 375);
        // Each event gets a step of its own, so the touch begins in one frame and ends in a later
        // one.
        for (const auto kind : {InputEvent::Kind::TouchBegan, InputEvent::Kind::TouchEnded}) {
            Input::Current().Push({.kind = kind, .position = place});
            loop.Step(0.1f);
        }
    }
    /// Looks at some points, counted from the top left.
    struct Spot {
        const char* what;
        int x, y;
        ByteColor color;
    };
    // Saves the frame to the temporary folder, where it can be looked at after a failure, and then
    // checks the spots.
    void Compare(const char* file, std::initializer_list<Spot> spots) {
        loop.Step();
        loop.Step();
        display.SaveLastFrame(testing::TempDir() + file);
        const Picture picture = display.LastFrame();
        for (const Spot& spot : spots) {
            // Rows of the picture count from the bottom, so a spot at y 100 is read from row 649
            // of 750. Each channel may be off by 6; alpha is not compared.
            const ByteColor seen = picture.At(spot.x, picture.height - 1 - spot.y);
            EXPECT_NEAR(seen.r, spot.color.r, 6) << spot.what;
            EXPECT_NEAR(seen.g, spot.color.g, 6) << spot.what;
            EXPECT_NEAR(seen.b, spot.color.b, 6) << spot.what;
        }
    }

    LogSubscription faults;
    Loop loop;
    // Refers to the loop, so it has to be declared after it and is destroyed before it. Its size
    // is the one that Tap halves.
    Display display{loop, {DeviceKind::Headless, 1334, 750, "Test"}};
    Ref<LuaManager> scripts;
};

TEST_F(DemoWindows, ThePlayerLogsIn) {
    // Stored before the window is shown, so that AddBinds2 finds the values when the cells are
    // bound.
    Run("values['Login/Server'], values['Login/CanEnter'] = '琥珀海岸', false");
    Show("UI2/Login");
    // The tap gives the input field the focus; the text event that follows carries no place of its
    // own.
    Tap("UI2/Login", "Account");
    Input::Current().Push({.kind = InputEvent::Kind::Text, .text = "海燕 Petrel"});
    loop.Step(0.1f);
    // CanEnter is still false, so this tap must not reach OnEnter, although the name has already
    // arrived through OnName.
    Tap("UI2/Login", "Enter");
    Run("assert(name == '海燕 Petrel' and #told == 0)");
    Run("Set('Login/CanEnter', true) Set('Login/Message', '正在起锚…… Weighing anchor…')");
    Tap("UI2/Login", "Enter");
    Run("assert(told[1] == 'enter')");
    // The touch moves from (1000, 200) to (1220, 365) in twelve steps and is not ended, so it is
    // still held when the frame is compared.
    Input::Current().Push({.kind = InputEvent::Kind::TouchBegan, .position = {1000, 200}});
    for (int i = 0; i < 12; ++i) {
        Input::Current().Push({.kind = InputEvent::Kind::TouchMoved, .position = {1000 + i * 20, 200 + i * 15}});
        loop.Step(0.016f);
    }
    Compare("login.png",
            {{"beside the window", 100, 100, {22, 38, 58}}, {"its golden edge", 360, 375, {232, 196, 118}}});
}

TEST_F(DemoWindows, TheMainWindowShowsWhatTheScriptsHold) {
    // AddBinds2 looks up the global values on each call, so the whole table can be replaced before
    // the window is shown. The loop spreads each port over three paths, such as Main/Ports/3/Name.
    Run(R"(
        values = {["Main/Name"] = "海燕 Petrel", ["Main/Level"] = 12, ["Main/Badge"] = "Wheel", ["Main/Energy"] = 0.65,
                  ["Main/EnergyText"] = "65/100", ["Main/Gold"] = 12800,
                  ["Main/News"] = "[FFC850]港务长[-]：东风三级，灯笼礁能见度良好。The reef is clear."}
        local ports = {{"盐湾 Salt Bay", "盐、鱼干", 12}, {"灯笼礁 Lantern Reef", "珍珠", 27},
                       {"旧港 Old Harbour", "木材、绳索", 41}, {"琥珀海岸 Amber Coast", "琥珀、香料", 66}}
        for i, port in ipairs(ports) do
            local path = "Main/Ports/" .. i .. "/"
            values[path .. "Name"], values[path .. "Goods"], values[path .. "Distance"] = unpack(port)
        end)");
    Show("UI2/Main");
    Tap("UI2/Main", "Ports/Port3");
    Tap("UI2/Main", "Rest");
    // The function's name and its arguments are joined by spaces, so the index of the tapped port
    // shows as "port 3".
    Run("assert(told[1] == 'port 3' and told[2] == 'rest')");
    // With an energy of 0.65 the end of the bar has to lie between x 200 and x 360.
    Compare("main.png", {{"the energy that is left", 200, 175, {58, 124, 190}},
                         {"the energy that is gone", 360, 175, {15, 28, 48}},
                         {"the cell of a port", 1150, 263, {54, 88, 130}}});
}

}  // namespace
