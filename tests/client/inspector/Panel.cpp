#include <gmock/gmock.h>

#include "client/inspector/RuntimeHierarchy.h"
#include "engine/base/Log.h"
#include "engine/gui/Gui.h"
#include "engine/object/World.h"
#include "engine/render/Display.h"
#include "tests/engine/gui/Tester.h"

using namespace engine;
using namespace client;
using testing::ElementsAre;

namespace {

struct Cargo {
    int crates = 3;
    BOOST_DESCRIBE_CLASS(Cargo, (), (crates), (), ())
};

class Ship : public Component {
public:
    std::int16_t masts = 2;
    const int keels = 1;
    float speed = 1.5f;
    std::string flag = "red";
    std::string password = "secret";
    Cargo cargo;
    Color paint{1, 0.5f, 0, 1};
    static inline int fleet = 7;

    std::vector<int> log;
    Array<int> sails{1, 2, 3};
    std::map<std::string, int> crew{{"Anna", 1}, {"Ben", 2}};
    std::map<std::string, std::string> ports;

    /// How often it was told that a field has changed.
    int edits = 0;
    std::string Name() const { return mName; }
    void SetName(std::string name) { mName = std::move(name); }

    static void DescribeProperties(PropertyList<Ship>& list) {
        list.Hide<&Ship::password>();
        list.Add<&Ship::Name, &Ship::SetName>("title").isDrawn = true;
        list.Add<&Ship::Name>("shownOnly").isDrawn = true;
        list.Add<&Ship::Name, &Ship::SetName>("unmarked");
        list.Add<&Ship::Name>("old").isObsolete = true;
    }

protected:
    void OnEdited() override { ++edits; }

private:
    void Anchor() { LogInfo("dropped"); }
    std::string Cheer() { return mName + "!"; }
    std::string mName = "Gull";

    BOOST_DESCRIBE_CLASS(Ship, (Component),
                         (masts, keels, speed, flag, password, cargo, paint, fleet, log, sails, crew, ports), (),
                         (Anchor, Cheer))
};

class InspectorPanel : public testing::Test {
protected:
    InspectorPanel() : display(loop, {DeviceKind::Headless, 1600, 2600, "Test"}), gui(loop), tester(loop) {
        Input::Current().RunIn(loop);
        Types& types = Types::All();
        types.SetOrigin(TypeOrigin::Game);
        types.Add<Cargo>("Cargo");
        types.Add<Ship>("Ship");
        ship = NewNode("harbour")->Add<Ship>();
        inspector = NewNode("inspector")->Add<RuntimeHierarchy>();
        inspector->ShowWindows();
        tester.Step(2);
        tester.Tap("►  Scene : Untitled");
    }
    void Select() { Open("harbour"); }
    /// What appears then has its place some frames later.
    void Open(const std::string& text) {
        tester.Tap(text);
        tester.Step(4);
    }
    std::string Logged(const std::function<void()>& action) {
        std::string text;
        const LogSubscription log([&](const LogEntry& entry) { text += entry.text + "\n"; });
        action();
        return text;
    }

    Loop loop;
    Display display;
    Gui gui;
    GuiTester tester;
    Ref<Ship> ship;
    Ref<RuntimeHierarchy> inspector;
};

TEST_F(InspectorPanel, EditsMembersByTheirDeclaredType) {
    Select();
    EXPECT_EQ(ship->edits, 0);
    tester.TypeAfter("masts", "3");
    EXPECT_EQ(ship->masts, 3);
    EXPECT_GT(ship->edits, 0);
    tester.TypeAfter("masts", "70000");  // does not fit
    EXPECT_EQ(ship->masts, 3);
    tester.TypeAfter("keels", "9");
    EXPECT_EQ(ship->keels, 1);
    tester.TypeAfter("speed", "2.5");
    EXPECT_EQ(ship->speed, 2.5f);
    tester.TypeAfter("crates", "8");
    EXPECT_EQ(ship->cargo.crates, 8);
    tester.TypeAfter("title", "Tern");
    EXPECT_EQ(ship->Name(), "Tern");
    tester.TypeAfter("shownOnly", "Hawk");
    EXPECT_EQ(ship->Name(), "Tern");
    for (const char* hidden : {"password", "secret", "unmarked", "old", "fleet"}) EXPECT_FALSE(tester.Shows(hidden));
    Open("Static datas");
    tester.TypeAfter("fleet", "4");
    EXPECT_EQ(Ship::fleet, 4);
}

TEST_F(InspectorPanel, CallsMethodsWithoutParameters) {
    Select();
    tester.Tap("Ship Methods:");
    EXPECT_EQ(Logged([&] { tester.TapAfter("Anchor"); }), "dropped\nMethod (Anchor) Call Succeed.\n");
    EXPECT_EQ(Logged([&] { tester.TapAfter("Cheer"); }), "Method (Cheer) Result: Gull!\n");
}

TEST_F(InspectorPanel, ShowsLongListsInParts) {
    ship->log.assign(120, 5);
    Select();
    for (const char* part : {"►  0~49", "►  50~99", "►  100~119"}) EXPECT_TRUE(tester.Shows(part));
    Open("►  0~49");
    Open("►  100~119");
    EXPECT_TRUE(tester.Shows("►  0~49"));
    tester.TypeAfter("Element 118", "7");
    EXPECT_EQ(ship->log[118], 7);
    tester.TapAfter("Element 119", 2);
    EXPECT_EQ(ship->log.size(), 119u);
    EXPECT_EQ(ship->log[117], 7);  // the first that equals it went
    tester.TapAfter("log", 3);
    EXPECT_TRUE(ship->log.empty());
    EXPECT_FALSE(tester.Shows("▼  100~119"));
}

TEST_F(InspectorPanel, ReplacesArraysByLongerOnes) {
    Select();
    tester.TapAfter("sails", 2);
    EXPECT_THAT(ship->sails, ElementsAre(0, 1, 2, 3));
    tester.TapAfter("sails", 3);
    EXPECT_THAT(ship->sails, ElementsAre(0, 0, 0, 0));
}

TEST_F(InspectorPanel, AddsAndRemovesEntriesOfMaps) {
    ship->sails = {};
    Select();
    tester.TapAfter("crew", 2);
    tester.TypeAfter("Key (Text):", "Cleo");
    tester.TypeAfter("Value (Integer):", "9");
    tester.Tap("Add New Object");
    EXPECT_EQ(ship->crew["Cleo"], 9);
    EXPECT_FALSE(tester.Shows("Key (Text):"));
    // Another map has other entries, wherever it stands.
    tester.TapAfter("ports", 2);
    EXPECT_TRUE(tester.Shows("Value (Text):"));

    tester.TapAfter("crew", 2);
    tester.TypeAfter("Key (Text):", "Ben");
    EXPECT_EQ(Logged([&] { tester.Tap("Add New Object"); }), "Key:Ben, already existed.\n");
    Open("►  0~2");
    tester.TapAfter("value", 2);
    EXPECT_EQ(ship->crew.size(), 2u);
    EXPECT_FALSE(ship->crew.contains("Anna"));
}

TEST_F(InspectorPanel, WatchesPropertiesWhateverIsSelected) {
    const Ref<Node> node = ship->GetNode();
    EXPECT_FALSE(inspector->AddProperty(node, ship, "masts"));  // a field
    EXPECT_FALSE(inspector->AddProperty(node, ship, "old"));
    EXPECT_TRUE(inspector->AddProperty(node, ship, "unmarked"));
    EXPECT_FALSE(inspector->AddProperty(node, ship, "unmarked"));
    tester.Step(2);
    tester.Tap("Watch List");
    tester.TypeAfter("harbour.Ship.unmarked", "Tern");
    EXPECT_EQ(ship->Name(), "Tern");

    tester.TypeAfter("Static Class Name : ", "Ship");
    Open("Inspect");
    tester.TypeAfter("fleet", "12");
    EXPECT_EQ(Ship::fleet, 12);
}

TEST_F(InspectorPanel, AddsAndRemovesComponents) {
    Select();
    tester.Tap("Add Component");
    tester.TypeAfter("Component Name : ", "Cargo");
    tester.TapAfter("Component Name : ", 2);
    EXPECT_EQ(ship->GetNode().Components().size(), 1u);
    tester.TypeAfter("Component Name : ", "Ship");
    tester.TapAfter("Component Name : ", 2);
    EXPECT_EQ(ship->GetNode().Components().size(), 2u);
    tester.Tap("Close");
    EXPECT_FALSE(tester.Shows("Component Name : "));
    tester.Tap("Remove Component");
    EXPECT_FALSE(ship);
}

}  // namespace
