/*
 * Checks the panel that shows a selected component of a type the inspector has no special drawer
 * for. The type is described to the registry, and the panel builds rows for its fields, properties
 * and methods from that. Edits go from a typed text through the declared type into the live
 * object, whose fields the tests then read. Lists, maps and sets, the watch list and adding or
 * removing components are driven the same way, and messages are caught from the log.
 */
#include <gmock/gmock.h>

#include "client/inspector/RuntimeHierarchy.h"
#include "client/inspector/Utility.h"
#include "engine/base/Log.h"
#include "engine/gui/Gui.h"
#include "engine/object/World.h"
#include "engine/render/Display.h"
#include "tests/engine/gui/Tester.h"

using namespace engine;
using namespace client;
using testing::ElementsAre;

namespace {

// A value inside another object; its rows must lead back to the field of the ship that holds it.
struct Cargo {
    int crates = 3;
    BOOST_DESCRIBE_CLASS(Cargo, (), (crates), (), ())
};

// Its map is the first member, as in the struct that follows. Both maps thus sit at the same place
// within their owners, which one test relies on.
struct Hold {
    std::map<std::string, int> goods;
    BOOST_DESCRIBE_CLASS(Hold, (), (goods), (), ())
};

struct Desk {
    std::map<std::string, std::string> letters;
    BOOST_DESCRIBE_CLASS(Desk, (), (letters), (), ())
};

// Serves as the value of a map, so that several rows named "light" exist at once.
struct Buoy {
    Color light;
    BOOST_DESCRIBE_CLASS(Buoy, (), (light), (), ())
};

// Each member stands for a case the panel has to tell apart, such as a narrow integer, a constant,
// a static, a hidden field or a kind of container. Its fields are public so that tests can set
// them up and read them directly.
class Ship : public Component {
public:
    // Sixteen bits, at most 32767, so a larger typed number can be refused.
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
    std::set<int> marks{4, 5};
    std::vector<Color> lamps;
    std::map<int, Buoy> buoys;
    Hold hold;
    Desk desk;

    /// How often it was told that a field has changed.
    int edits = 0;
    std::string Name() const { return mName; }
    void SetName(std::string name) { mName = std::move(name); }

    static int Count() { return 1234; }
    // Fails at every reading, to see whether the panel draws the rest.
    int Depth() const { throw std::runtime_error("no water"); }

    // A property without a setter can be read only. Those marked isDrawn appear below the
    // component; the others can still be watched by name, unless they are obsolete. The function
    // given to isSecretOf gets the ship and hides the property while it returns true, here while
    // the password is empty.
    static void DescribeProperties(PropertyList<Ship>& list) {
        list.Add<&Ship::Count>("count");
        list.Add<&Ship::Depth>("depth").isDrawn = true;
        list.Hide<&Ship::password>();
        list.Add<&Ship::Name, &Ship::SetName>("title").isDrawn = true;
        list.Add<&Ship::Name>("shownOnly").isDrawn = true;
        list.Add<&Ship::Name, &Ship::SetName>("unmarked");
        list.Add<&Ship::Name>("old").isObsolete = true;
        list.Add<&Ship::Name>("code").isSecretOf = [](const void* ship) {
            return static_cast<const Ship*>(ship)->password.empty();
        };
    }

protected:
    void OnEdited() override { ++edits; }

private:
    void Anchor() { LogInfo("dropped"); }
    std::string Cheer() { return mName + "!"; }
    // Destroys the component while the panel is still in the middle of calling it.
    void Sink() { DestroyNow(Ref<Ship>(this)); }
    std::string mName = "Gull";

    // The last list names private methods, and these are the ones the panel can call.
    BOOST_DESCRIBE_CLASS(Ship, (Component),
                         (masts, keels, speed, flag, password, cargo, paint, fleet, log, sails, crew, marks, lamps,
                          buoys, hold, desk),
                         (), (Anchor, Cheer, Sink))
};

class InspectorPanel : public testing::Test {
protected:
    // Types and ship are in place before the inspector is made, so its first look finds them. The
    // scene is unfolded at the end, and a test has only to select the node.
    InspectorPanel() : display(loop, {DeviceKind::Null, 1600, 2600, "Test"}), gui(loop), tester(loop) {
        Input::Current().RunIn(loop);
        Types& types = Types::All();
        types.SetOrigin(TypeOrigin::Game);
        types.Add<Cargo>();
        types.Add<Hold>();
        types.Add<Desk>();
        types.Add<Buoy>();
        types.Add<Ship>();
        ship = NewNode("harbour")->Add<Ship>();
        inspector = NewNode("inspector")->Add<RuntimeHierarchy>();
        inspector->ShowWindows();
        tester.Step(2);
        tester.Tap("►  Scene : Untitled");
    }
    void Select() { Open("harbour"); }
    /// New controls get their place some frames later.
    void Open(const std::string& text) {
        tester.Tap(text);
        tester.Step(4);
    }
    std::string Logged(const std::function<void()>& action) {
        std::string text;
        // Listens for as long as it lives, so it needs its name and has to be made before the
        // action. Entries are joined with a line break after each.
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
    // Drawing alone must not count as an edit.
    EXPECT_EQ(ship->edits, 0);
    tester.TypeAfter("masts", "3");
    EXPECT_EQ(ship->masts, 3);
    EXPECT_GT(ship->edits, 0);
    // Refused as a whole. Cutting 70000 down to sixteen bits would store 4464.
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
    // This property reads the same name but has no setter, so the typing is lost.
    tester.TypeAfter("shownOnly", "Hawk");
    EXPECT_EQ(ship->Name(), "Tern");
    for (const char* hidden : {"password", "secret", "unmarked", "old", "fleet"}) EXPECT_FALSE(tester.Shows(hidden));
    // Unfolding the statics changes nothing in the ship, so the count must stand still.
    const int edits = ship->edits;
    Open("Static datas");
    EXPECT_EQ(ship->edits, edits);
    tester.TypeAfter("fleet", "4");
    EXPECT_EQ(Ship::fleet, 4);
}

TEST_F(InspectorPanel, CallsMethodsWithoutParameters) {
    Select();
    tester.Tap("Ship Methods:");
    // The method speaks first, then the panel reports. A method with a result has it shown instead
    // of the plain success, and its private access is no hindrance.
    EXPECT_EQ(Logged([&] { tester.TapAfter("Anchor"); }), "dropped\nMethod (Anchor) Call Succeed.\n");
    EXPECT_EQ(Logged([&] { tester.TapAfter("Cheer"); }), "Method (Cheer) Result: Gull!\n");
}

// The failing property is read in every frame. It is passed over silently unless the debug flag is
// set, which gives one line for one step.
TEST_F(InspectorPanel, GoesOnAfterFaults) {
    Select();
    EXPECT_EQ(Logged([&] { tester.Step(); }), "");
    Utility::SetDebugFlag(true);
    EXPECT_EQ(Logged([&] { tester.Step(); }), "Object:Ship property:depth throw errores:no water\n");
    // The flag is shared by the whole program and would fill the log of later tests.
    Utility::SetDebugFlag(false);
    Open("Ship Methods:");
    // The panel must not touch the component again after the call. It goes on with what is left of
    // the node.
    EXPECT_EQ(Logged([&] { tester.TapAfter("Sink"); }), "Method (Sink) Call Succeed.\n");
    EXPECT_FALSE(ship);
    EXPECT_FALSE(tester.Shows("Ship"));
    EXPECT_TRUE(tester.Shows("Add Component"));
}

// Parts hold fifty entries, so 120 make two full ones and a rest of twenty. Opening the last part
// folds the first again.
TEST_F(InspectorPanel, ShowsLongListsInParts) {
    ship->log.assign(120, 5);
    Select();
    for (const char* part : {"►  0~49", "►  50~99", "►  100~119"}) EXPECT_TRUE(tester.Shows(part));
    Open("►  0~49");
    Open("►  100~119");
    EXPECT_TRUE(tester.Shows("►  0~49"));
    tester.TypeAfter("Element 118", "7");
    EXPECT_EQ(ship->log[118], 7);
    // Removing goes by value: entry 119 is a 5, so entry 0 is taken, and the 7 moves from 118 to
    // 117.
    tester.TapAfter("Element 119", 2);
    EXPECT_EQ(ship->log.size(), 119u);
    EXPECT_EQ(ship->log[117], 7);  // the first that equals it went
    tester.TapAfter("log", 3);
    EXPECT_TRUE(ship->log.empty());
    EXPECT_FALSE(tester.Shows("▼  100~119"));
}

TEST_F(InspectorPanel, AColourThatMovesUpInItsListIsNotPickedOver) {
    constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1};
    ship->lamps = {Red, Green};
    // Emptied together with the others below, because a list of two would have a part with the
    // same name, 0~1.
    ship->sails = {};
    ship->crew = {};
    ship->marks = {};
    Select();
    Open("►  0~1");
    // Opens the picker for Red; the later tap removes that entry. Green then moves to place 0, and
    // a picker still bound to that place would paint it red.
    tester.TapAfter("Element 0", 3);
    tester.Step(2);
    tester.TapAfter("Element 0", 4);
    tester.Step(2);
    EXPECT_THAT(ship->lamps, ElementsAre(Green));
}

TEST_F(InspectorPanel, PicksTheColourOfOneEntryOfAMap) {
    constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1};
    ship->buoys = {{1, {Red}}, {2, {Green}}};
    ship->sails = {};
    ship->crew = {};
    ship->marks = {};
    Select();
    Open("►  0~1");
    tester.Step(2);
    // Finds the row of the first buoy. The picker must write to that entry alone, though the other
    // has a row of the same name.
    tester.TapAfter("light", 3);
    tester.Step(2);
    EXPECT_TRUE(tester.Shows("Close"));
    EXPECT_EQ(ship->buoys[2].light, Green);
}

// This array has a fixed length, so adding an entry puts a new and longer one in its place, with a
// 0 in front. Clearing keeps the length of four and sets all entries to 0, while the vector above
// becomes empty.
TEST_F(InspectorPanel, ReplacesArraysByLongerOnes) {
    Select();
    tester.TapAfter("sails", 2);
    EXPECT_THAT(ship->sails, ElementsAre(0, 1, 2, 3));
    tester.TapAfter("sails", 3);
    EXPECT_THAT(ship->sails, ElementsAre(0, 0, 0, 0));
}

TEST_F(InspectorPanel, AddsAndRemovesEntriesOfMaps) {
    // Its three entries would make a part 0~2, like the map after a name is added.
    ship->sails = {};
    Select();
    tester.TapAfter("crew", 2);
    tester.TypeAfter("Key (Text):", "Cleo");
    tester.TypeAfter("Value (Integer):", "9");
    tester.Tap("Add New Object");
    EXPECT_EQ(ship->crew["Cleo"], 9);
    EXPECT_FALSE(tester.Shows("Key (Text):"));
    tester.TapAfter("crew", 2);
    tester.TypeAfter("Key (Text):", "Ben");
    // A key that exists is reported, and its value is not replaced.
    EXPECT_EQ(Logged([&] { tester.Tap("Add New Object"); }), "Key:Ben, already existed.\n");
    Open("►  0~2");
    // The map is sorted, so the first value belongs to Anna, and she is removed.
    tester.TapAfter("value", 2);
    EXPECT_EQ(ship->crew.size(), 2u);
    EXPECT_FALSE(ship->crew.contains("Anna"));
}

// Both forms are open at once and must not share their state: one asks for a number, the other for
// a text. Telling them apart by their place in the owner alone would mix them up.
TEST_F(InspectorPanel, MapsAtTheSamePlaceHaveEntriesOfTheirOwnTypes) {
    Select();
    tester.TapAfter("goods", 2);
    EXPECT_EQ(tester.Count("Add New Object"), 1);
    tester.TapAfter("letters", 2);
    EXPECT_TRUE(tester.Shows("Value (Integer):"));
    EXPECT_TRUE(tester.Shows("Value (Text):"));
}

TEST_F(InspectorPanel, OnlyAddsToSets) {
    ship->sails = {};
    ship->crew = {};
    Select();
    Open("►  0~1");
    // An entry of a set cannot be changed in place, as that would break its order. Adding puts in
    // a 0, which sorts before 4.
    tester.TypeAfter("Element 1", "9");
    EXPECT_THAT(ship->marks, ElementsAre(4, 5));
    tester.TapAfter("marks", 2);
    EXPECT_THAT(ship->marks, ElementsAre(0, 4, 5));
}

// A watch is refused for a field, for an obsolete property and for one that is already watched. It
// is allowed for a property that is not drawn below the component.
TEST_F(InspectorPanel, WatchesPropertiesWhateverIsSelected) {
    const Ref<Node> node = ship->GetNode();
    EXPECT_FALSE(inspector->AddProperty(node, ship, "masts"));  // a field
    EXPECT_FALSE(inspector->AddProperty(node, ship, "old"));
    EXPECT_TRUE(inspector->AddProperty(node, ship, "unmarked"));
    EXPECT_FALSE(inspector->AddProperty(node, ship, "unmarked"));
    EXPECT_TRUE(inspector->AddProperty(node, ship, "code"));
    // An inspector that begins later forgets watch lists without a node.
    const auto other = NewNode("other")->Add<RuntimeHierarchy>();
    other->AddProperty(node, ship, "nobody");
    other->AddProperty(other->GetNode(), ship, "title");
    tester.Step(2);
    ASSERT_EQ(other->watchDatas.size(), 1u);
    EXPECT_EQ(other->watchDatas[0].targetObject, other->GetNode());
    tester.Tap("Watch List");
    tester.TypeAfter("harbour.Ship.unmarked", "Tern");
    EXPECT_EQ(ship->Name(), "Tern");
    EXPECT_TRUE(tester.Shows("harbour.Ship.code"));
    // Makes the function behind "code" return true, so the watched row disappears at the next
    // drawing.
    ship->password.clear();
    tester.Step();
    EXPECT_FALSE(tester.Shows("harbour.Ship.code"));
    EXPECT_FALSE(inspector->AddProperty(NewNode("twin"), ship, "code"));

    tester.TypeAfter("Static Class Name : ", "Ship");
    Open("Inspect");
    tester.TypeAfter("fleet", "12");
    EXPECT_EQ(Ship::fleet, 12);
    // Asking twice for the same property must still give one row, and the control behind its value
    // removes that row.
    for (const char* name : {"count", "count", "title"}) {
        tester.TypeAfter("Add property name : ", name);
        tester.TapAfter("Add property name : ", 2);
        tester.Step();
    }
    EXPECT_EQ(tester.Count("1234"), 1);
    tester.TapAfter("1234");
    EXPECT_FALSE(tester.Shows("1234"));
}

TEST_F(InspectorPanel, AddsAndRemovesComponents) {
    Select();
    tester.Tap("Add Component");
    // A registered type that is no component: the name is found, but nothing may be added.
    tester.TypeAfter("Component Name : ", "Cargo");
    tester.TapAfter("Component Name : ", 2);
    EXPECT_EQ(ship->GetNode().Components().size(), 1u);
    tester.TypeAfter("Component Name : ", "Ship");
    tester.TapAfter("Component Name : ", 2);
    EXPECT_EQ(ship->GetNode().Components().size(), 2u);
    tester.Tap("Close");
    EXPECT_FALSE(tester.Shows("Component Name : "));
    // With two ships on the node, the first button found belongs to the first, so the original one
    // goes.
    tester.Tap("Remove Component");
    EXPECT_FALSE(ship);
}

}  // namespace
