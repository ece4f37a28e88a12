/*
 * Turns JSON text into data records and node templates, then templates into living nodes, and
 * checks both what is made and what is complained about. The tests register small types with
 * `Types::All()`, read text through `ReadRecord` or `ReadTemplate`, and gather log entries in a
 * `faults` list. A type has to be registered before text that names it is read. Console output is
 * off while faults are provoked; the subscription still gets the entries.
 */
#include <gmock/gmock.h>

#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"

using namespace engine;

namespace {

class Buoy : public Component {
public:
    int size = 1;
    Color color;
    std::map<std::string, int> chains;
    Ref<Node> anchor;
    // Text calls this field `lamps`: the list of fields in the fault about `sise` shows it without
    // the m.
    int mLamps = 0;
    BOOST_DESCRIBE_CLASS(Buoy, (Component), (size, color, chains, anchor, mLamps), (), ())
};

class Cargo : public DataRecord {
public:
    int weight = 0;
    BOOST_DESCRIBE_CLASS(Cargo, (DataRecord), (weight), (), ())
};
class Barrel : public Cargo {
public:
    std::string content;
    BOOST_DESCRIBE_CLASS(Barrel, (Cargo), (content), (), ())
};
class Chest : public Cargo {
public:
    // Held by the base type, so an element in the text has to name its own type, as in `{"Barrel":
    // {...}}`.
    std::vector<std::shared_ptr<Cargo>> inside;
    Ref<Node> owner;
    BOOST_DESCRIBE_CLASS(Chest, (Cargo), (inside, owner), (), ())
};
// Registered and a `DataRecord`, but no `Cargo`: a known type that still may not stand in
// `Chest::inside`.
class Hold : public DataRecord {
    BOOST_DESCRIBE_CLASS(Hold, (DataRecord), (), (), ())
};

TEST(Templates, RecordsOfDifferentTypesStandInsideOthers) {
    Types::All().Add<Cargo>();
    Types::All().Add<Barrel>();
    Types::All().Add<Chest>();
    Types::All().Add<Hold>();
    SetLogToConsole(false);
    std::vector<std::string> faults;
    const LogSubscription log([&](const LogEntry& entry) { faults.push_back(entry.text); });
    // Elements 0 and 1 can be made, though the barrel within 1 has a number as its content. Then
    // come a type of the wrong kind, an unknown type, a string, which is taken as the name of an
    // asset, and a chest that names a node.
    const auto chest = std::dynamic_pointer_cast<Chest>(ReadRecord(R"({"Chest": {"inside": [
        {"Barrel": {"content": "rum", "weight": 3}}, {"Chest": {"inside": [{"Barrel": {"content": 5, "weight": 2}}]}},
        {"Hold": {}}, {"Parrot": {}}, "Other.asset", {"Chest": {"owner": "Captain"}}]}})",
                                                                   "f", {}));
    SetLogToConsole(true);
    ASSERT_TRUE(chest);
    // Elements that could not be made keep their place, so the indexes here and in the faults
    // match the text.
    ASSERT_EQ(chest->inside.size(), 6u);
    EXPECT_EQ(dynamic_cast<const Barrel&>(*chest->inside[0]).content, "rum");
    EXPECT_EQ(chest->inside[0]->weight, 3);
    EXPECT_EQ(dynamic_cast<const Chest&>(*chest->inside[1]).inside[0]->weight, 2);
    EXPECT_THAT(faults, testing::ElementsAre(
                            testing::StartsWith("f: Chest.inside[1].Chest.inside[0].Barrel.content: "),
                            "f: Chest.inside[2]: Hold is not of the wanted kind",
                            testing::StartsWith("f: Chest.inside[3]: needs {"),
                            "f: Chest.inside[4]: there is no asset Other.asset",
                            "f: Chest.inside[5].Chest.owner: only the components of a template can name a node"));
}

TEST(Templates, ANodeBeginsAsACopyOfAnotherTemplate) {
    Types::All().Add<Buoy>();
    World world;
    const auto mast = ReadTemplate(R"({"name": "mast", "position": [0, 3, 0], "components": [{"Buoy": {"size": 4}}],
        "children": [{"name": "yard", "children": [
            {"name": "end", "components": [{"Buoy": {"size": 5, "anchor": "mast/yard"}}]}]}]})",
                                   "Mast.prefab", {});
    // Stands in for the asset loader: a name it does not know gives null, which is how
    // `None.prefab` becomes a fault below.
    const AssetSource source = [&](const std::string& name, std::type_index) {
        return name == "Mast.prefab" ? mast : nullptr;
    };
    SetLogToConsole(false);
    std::vector<std::string> faults;
    const LogSubscription log([&](const LogEntry& entry) { faults.push_back(entry.text); });
    // `fore` starts as a copy of the mast, and its child named `yard/end` is a path to a node of
    // that copy, to be changed rather than added. `yard/middle` leads nowhere and is a fault.
    // `template` stands last in `fore`, so the order of keys must not matter.
    const auto ship = ReadTemplate(R"({"name": "ship", "components": [{"Buoy": {"anchor": "ship/fore/yard/end/flag"}}],
        "children": [
            {"name": "fore", "children": [
                {"name": "yard/end", "components": [{"Buoy": {"size": 6}}, {"Buoy": {}}],
                 "children": [{"name": "flag"}, {"name": "flag"}]},
                {"name": "yard/middle"}],
             "layer": 5, "template": "Mast.prefab"},
            {"template": "Mast.prefab"},
            {"name": "aft", "template": "None.prefab", "tag": "t"}]})",
                                   "f", source);
    SetLogToConsole(true);
    EXPECT_THAT(faults, testing::ElementsAre("f: ship/fore: there is no node yard/middle",
                                             "f: ship/aft.template: there is no template None.prefab with one root"));

    // Copied twice, from the template and then from a living node; references must point into the
    // newest copy both times.
    const Ref<Node> living = Instantiate(ship->Root());
    const Ref<Node> copy = Instantiate(*living);
    // One on the ship, three in `fore` (the mast's, the changed one at the end, the one added
    // there) and two in the plain mast.
    EXPECT_EQ(copy->GetAllBelow<Buoy>().size(), 6u);
    const Ref<Node> end = copy->FindPath("fore/yard/end");
    EXPECT_EQ(end->ChildCount(), 2);
    // The layer was written at `fore` alone and reaches the nodes below it.
    EXPECT_EQ(end->Layer(), 5);
    EXPECT_EQ(end->Get<Buoy>()->size, 6);
    // The mast's text says `mast/yard`, yet the reference follows the copy, whose root is now
    // called `fore`. Changing `size` to 6 left the anchor as it was.
    EXPECT_EQ(end->Get<Buoy>()->anchor, copy->FindPath("fore/yard"));
    // Two children are called `flag`; a path means the first.
    EXPECT_EQ(copy->Get<Buoy>()->anchor, end->Child(0));
    EXPECT_EQ(copy->FindPath("mast")->Position().y, 3);
    EXPECT_EQ(copy->FindPath("aft")->Tag(), "t");
}

TEST(Templates, WhatDoesNotFitLeavesTheRestInPlace) {
    Types::All().Add<Buoy>();
    SetLogToConsole(false);
    std::vector<std::string> faults;
    const LogSubscription log([&](const LogEntry& entry) { faults.push_back(entry.text); });
    // Each stands before a last child; its one fault is told with its place.
    const struct {
        std::string part, fault;
    } cases[] = {
        {R"("name": 5)", "f: Node.name: "},
        {R"("layer": 32)", "f: Node.layer: there is no such layer"},
        {R"("components": 5)", "f: Node.components: needs a list"},
        {R"("components": [{"Buoy": {"enabled": 3, "size": 7}}])", "f: Node.Buoy.enabled: "},
        {R"("components": [{"Buoy": {"sise": 3, "size": 7}}])",
         "f: Node.Buoy: there is no field sise, only enabled size color chains anchor lamps"},
        {R"("components": [{"Buoy": {"color": "#GG0000", "size": 7}}])", "f: Node.Buoy.color: needs a colour"},
        {R"("components": [{"Buoy": {"chains": {"a": "x", "b": 2}, "size": 7}}])", "f: Node.Buoy.chains.a: "},
    };
    for (const auto& [part, fault] : cases) {
        faults.clear();
        // Adds two more faults to each case: the 5 is dropped, while the child with a wrong name
        // stays under the name `Node`. So `Last` is child 1, not 2.
        const auto made = ReadTemplate("{" + part + R"(, "children": [5, {"name": 6}, {"name": "Last"}]})", "f", {});
        ASSERT_TRUE(made) << part;
        EXPECT_EQ(made->Root().Child(1)->Name(), "Last") << part;
        // Cases that make no buoy skip this loop; in the others the 7 beside the fault must have
        // arrived.
        for (const Ref<Buoy> buoy : made->Root().GetAll<Buoy>()) EXPECT_EQ(buoy->size, 7) << part;
        EXPECT_THAT(faults,
                    testing::UnorderedElementsAre(testing::StartsWith(fault), "f: Node: a node must be an object",
                                                  testing::StartsWith("f: Node/Node.name: ")));
    }

    std::string deep;
    // Opens 100,000 levels and closes none. A reader that called itself for each level without a
    // limit could run out of stack here instead of reporting one fault.
    for (int i = 0; i < 100'000; ++i) deep += R"({"children": [)";
    for (const std::string& text : {deep, std::string("[]"), std::string()}) {
        faults.clear();
        EXPECT_FALSE(ReadTemplate(text, "f", {}));
        EXPECT_EQ(faults.size(), 1u);
    }
    SetLogToConsole(true);
}

}  // namespace
