/*
 * Writes asset files as JSON or text, packs them into bundles or reads them loose, and checks the
 * objects that come out. The component Lamp has a field of each kind that the tests need,
 * described through Boost.Describe so that files can name them. The log subscription gathers
 * warnings and errors, and the tests compare these with the faults they have put in. The last test
 * loads and unloads scenes through the loop.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/Bundle.h"
#include "engine/asset/Content.h"
#include "engine/asset/Manifest.h"
#include "engine/asset/Packer.h"
#include "engine/asset/Scenes.h"
#include "engine/base/Files.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

// The values leave a gap, so that a number such as 2 lies between them and still names no mood.
enum class Mood { Calm = 1, Angry = 5 };
BOOST_DESCRIBE_ENUM(Mood, Calm, Angry)

struct Item {
    std::string name;
    int count = 1;
    Ref<Node> place;
    // The lists are the bases and then the public, protected and private members; what is missing
    // here cannot be reached by name.
    BOOST_DESCRIBE_CLASS(Item, (), (name, count, place), (), ())
};

class Lamp : public Component {
public:
    // Files call this field width, without the m in front.
    float mWidth = 3;
    // Holds 0 to 255, so the 300 in Bad.prefab does not fit.
    std::uint8_t small = 0;
    Mood mood = Mood::Calm, second = Mood::Calm;
    Color color;
    glm::quat turn{1, 0, 0, 0};
    std::vector<Item> items;
    std::map<std::string, int> prices;
    Ref<Lamp> other;
    std::shared_ptr<TextAsset> text;
    std::shared_ptr<Template> next;
    Curve curve;
    BOOST_DESCRIBE_CLASS(Lamp, (Component),
                         (mWidth, small, mood, second, color, turn, items, prices, other, text, next, curve), (), ())
};

class Bundles : public testing::Test {
protected:
    void SetUp() override {
        Types& types = Types::All();
        RegisterAssetTypes(types);
        types.Add<Mood>();
        types.Add<Item>();
        types.Add<Lamp>();
        RegisterBasicAssets(AssetKinds::All());
        SetLogToConsole(false);
        fs::remove_all(folder);
    }
    void TearDown() override {
        // The folder is given up before it is deleted, so the content of a later test does not
        // look there.
        Content::Current().SetLooseFolder({});
        fs::remove_all(folder);
        SetLogToConsole(true);
    }
    void Write(const std::string& name, std::string_view text) {
        ASSERT_TRUE(WriteFile(folder / "Assets/Res" / name, text));
    }

    const fs::path folder = fs::temp_directory_path() / ("client-bundles-" + std::to_string(getpid()));
    Loop loop;
    std::vector<std::string> errors;
    // Plain lines are left out, so errors can be compared as a whole. The subscription stands
    // behind the vector and is destroyed before it, so no line can reach a dead vector.
    LogSubscription log{[this](const LogEntry& entry) {
        if (entry.kind != LogKind::Plain) errors.push_back(entry.text);
    }};
};

// Covers references within the file and to another one. Paths such as Lamps/Second start at the
// root, and the second item leaves out its name and place, which keep their defaults. The text
// makes light.bundle depend on text.bundle.
constexpr std::string_view lamps = R"({"name": "Lamps", "components": [{"Lamp": {
    "width": 7, "mood": "Angry", "color": "#FF0000", "turn": [0, 90, 0], "text": "Text/Story.txt",
    "items": [{"name": "a", "place": "Lamps/Second"}, {"count": 9}], "prices": {"oil": 3}, "other": "Lamps/Second",
    "curve": [[0, 1, 0, 0], [1, 5, 0, 0]]}}],
    "children": [{"name": "Second", "active": false, "position": [1, 2, 3], "components": [{"Lamp": {"enabled": false}}]}]})";

TEST_F(Bundles, TemplatesComeBackFromPackedBundles) {
    Write("Light/Lamps.prefab", lamps);
    // The first three bytes are the UTF-8 byte order mark, which must not show up in the text.
    Write("Text/Story.txt", "\xEF\xBB\xBFonce");
    ASSERT_TRUE(Pack(folder, folder / "packed"));

    // The platform's own bundle holds the manifest, which knows the dependencies and hashes of the
    // others.
    const auto platform = Bundle::Open(folder / "packed/AssetBundles");
    const auto manifest =
        std::dynamic_pointer_cast<BundleManifest>(platform->Load("AssetBundleManifest", typeid(BundleManifest)));
    ASSERT_TRUE(manifest);
    EXPECT_THAT(manifest->AllDependencies("light.bundle"), ElementsAre("text.bundle"));
    EXPECT_NE(manifest->HashOf("light.bundle"), manifest->HashOf("text.bundle"));

    // Both bundles are open before the template is loaded, because its text lies in the other one.
    const auto texts = Bundle::Open(folder / "packed/text.bundle");
    const auto light = Bundle::Open(folder / "packed/light.bundle");
    // The case of the letters differs from the file's name on purpose; it must not matter.
    const auto source = std::dynamic_pointer_cast<Template>(light->Load("lamps.PREFAB"));
    ASSERT_TRUE(source);
    EXPECT_THAT(errors, ElementsAre());

    // The copy's references have to lead to nodes of the copy, not of the template, which the
    // checks of place and other show.
    const Ref<Node> node = Instantiate(source->Root());
    const Ref<Lamp> lamp = node->Get<Lamp>();
    const Ref<Node> second = node->Child(0);
    EXPECT_EQ(lamp->mWidth, 7);
    EXPECT_EQ(lamp->mood, Mood::Angry);
    EXPECT_EQ(lamp->color, (Color{1, 0, 0, 1}));
    // A quarter turn about y takes the direction z to x; the rounding of the quaternion needs the
    // tolerance.
    EXPECT_NEAR((lamp->turn * glm::vec3(0, 0, 1)).x, 1, 1e-5);
    EXPECT_EQ(lamp->text->Text(), "once");
    EXPECT_EQ(lamp->items[0].place, second);
    EXPECT_EQ(lamp->items[1].count, 9);
    EXPECT_EQ(lamp->prices["oil"], 3);
    EXPECT_EQ(lamp->other, second->Get<Lamp>());
    // Behind the last key, at time 1, the curve keeps that key's value 5.
    EXPECT_EQ(lamp->curve.At(2), 5);
    EXPECT_FALSE(second->Active());
    EXPECT_FALSE(second->Get<Lamp>()->Enabled());
    EXPECT_EQ(second->LocalPosition(), glm::vec3(1, 2, 3));

    // A file can be of two kinds, each read once.
    const auto bytes = light->Load("Lamps.prefab", typeid(TextAsset));
    EXPECT_TRUE(std::dynamic_pointer_cast<TextAsset>(bytes));
    // The same pointer, so the second request did not make another asset.
    EXPECT_EQ(light->Load("Lamps.prefab", typeid(TextAsset)), bytes);

    // Held assets outlive their bundle.
    texts->Unload();
    EXPECT_EQ(lamp->text->Text(), "once");
}

TEST_F(Bundles, FaultsOfATemplateGiveOneLineEachAndTheRestLoads) {
    // Eight faults of different kinds stand beside parts that are right: the price of oil and the
    // child must still arrive.
    Write("Bad.prefab",
          R"({"name": "Bad", "colour": 1, "components": [{"Lamp": {"small": 300, "mood": "Sad", "second": 2, "what": 1,
        "other": "Bad/None", "text": "Text/None.txt", "prices": {"oil": 3}}}, {"Nothing": {}}], "children": [{"name": "Child"}]})");
    Content::Current().SetLooseFolder(folder);
    const auto bad = Content::Current().Find<Template>("Bad.prefab");
    ASSERT_TRUE(bad);
    // The order of the lines is left open; what counts is that there is one for each fault and no
    // more.
    EXPECT_THAT(errors,
                testing::UnorderedElementsAre("Bad.prefab: Bad.colour: a node has no such part",
                                              HasSubstr("Bad: there is no component type Nothing"),
                                              HasSubstr("Bad.Lamp.small: needs a whole number that fits"),
                                              HasSubstr("Bad.Lamp.mood: there is no value Sad, only Calm Angry"),
                                              HasSubstr("Bad.Lamp.second: there is no value 2"),
                                              HasSubstr("Bad.Lamp: there is no field what"),
                                              HasSubstr("Bad.Lamp.other: there is no node Bad/None"),
                                              HasSubstr("Bad.Lamp.text: there is no asset Text/None.txt")));
    EXPECT_EQ(bad->Root().ChildCount(), 1);
    EXPECT_EQ(bad->Root().Get<Lamp>()->prices["oil"], 3);
}

TEST_F(Bundles, TemplatesThatNeedEachOtherLoadWithoutThat) {
    Write("A.prefab", R"({"name": "A", "components": [{"Lamp": {"next": "B.prefab"}}]})");
    Write("B.prefab", R"({"name": "B", "components": [{"Lamp": {"next": "A.prefab"}}]})");
    Content::Current().SetLooseFolder(folder);
    const auto a = Content::Current().Find<Template>("A.prefab");
    ASSERT_TRUE(a);
    // While A is being loaded it needs B, and B finds no A yet. So B loads with an empty field and
    // A gets its B, at the price of two log lines.
    EXPECT_EQ(a->Root().Get<Lamp>()->next->Root().Name(), "B");
    EXPECT_THAT(errors, ElementsAre("A.prefab needs itself", HasSubstr("B.Lamp.next: there is no asset A.prefab")));
}

TEST_F(Bundles, DamagedAndMissingFilesGiveALineAndNothing) {
    Write("Text/Story.txt", std::string(1000, 'x'));
    ASSERT_TRUE(Pack(folder, folder / "packed"));
    std::string bytes = *ReadFile(folder / "packed/text.bundle");
    // One changed byte leaves the bundle fit to open, and the fault shows when the file is loaded.
    // A bundle cut to 500 bytes does not even open, nor does one that is not there: three cases,
    // three lines.
    bytes[200] = 'y';
    ASSERT_TRUE(WriteFile(folder / "packed/text.bundle", bytes));
    EXPECT_FALSE(Bundle::Open(folder / "packed/text.bundle")->Load("Story.txt"));
    ASSERT_TRUE(WriteFile(folder / "packed/text.bundle", bytes.substr(0, 500)));
    EXPECT_FALSE(Bundle::Open(folder / "packed/text.bundle"));
    EXPECT_FALSE(Bundle::Open(folder / "packed/none.bundle"));
    EXPECT_EQ(errors.size(), 3u);
}

TEST_F(Bundles, AnEntryThatPromisesTooMuchIsDamaged) {
    // Takes the lowest bytes of the value, as zip files want them; this holds on a machine that
    // stores the lowest byte first.
    const auto number = [](std::uint64_t value, std::size_t size) {
        return std::string(reinterpret_cast<const char*>(&value), size);
    };
    const std::string none4(4, '\0'), name = "a.txt", text = "hello";
    const std::string sizes = number(0x3610A686, 4) + number(text.size(), 4);  // behind the checksum
    // Version 45 is the one that knows 64-bit sizes. The eight zeros behind it are flags, method,
    // time and date, and method 0 means stored.
    const std::string start = number(45, 2) + none4 + none4;
    // The length of the name is written with four bytes, which also fills the two bytes for the
    // length of the extra field with zero. The entry takes 30 + 5 + 5 = 40 bytes and tells its
    // true size of 5.
    const std::string entry = "PK\3\4" + start + sizes + number(text.size(), 4) + number(name.size(), 4) + name + text;
    // An exabyte, as large files say it.
    const std::string list = "PK\1\2" + number(45, 2) + start + sizes + number(0xFFFFFFFF, 4) + number(name.size(), 2) +
                             number(12, 2) + std::string(14, '\0') + name + number(1, 2) + number(8, 2) +
                             number(1ULL << 60, 8);
    // The end record says one entry, a list of 46 + 5 + 12 = 63 bytes and its start at 40. In the
    // list the size 0xFFFFFFFF sends the reader to the extra field, where 2 to the power of 60
    // stands.
    ASSERT_TRUE(WriteFile(folder / "a.bundle", entry + list + "PK\5\6" + none4 + number(1, 2) + number(1, 2) +
                                                   number(list.size(), 4) + number(entry.size(), 4) +
                                                   std::string(2, '\0')));
    const auto bundle = Bundle::Open(folder / "a.bundle");
    // Opening believes the list; the false size must be noticed on loading, before anybody asks
    // for that much memory.
    ASSERT_TRUE(bundle);
    EXPECT_FALSE(bundle->Load("a.txt"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("is damaged at a.txt")));
}

TEST_F(Bundles, PackerRefusesTwoFilesOfOneName) {
    Write("Text/Story.txt", "a");
    // Names in a bundle do not heed case, so these two would be one. The test needs a file system
    // that does tell them apart, or the second Write replaces the first file.
    Write("Text/story.TXT", "b");
    EXPECT_FALSE(Pack(folder, folder / "packed"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Two files of the bundle text.bundle")));
}

TEST_F(Bundles, PackerTellsOfBundlesThatNeedEachOther) {
    // One needs Two, but nothing needs One, so it is no part of the ring. Only Two and Three get a
    // line, and packing still succeeds.
    Write("One/A.json", R"({"next": "Two/B.json"})");
    Write("Two/B.json", R"({"next": "Three/C.json"})");
    Write("Three/C.json", R"({"next": "Two/B.json"})");
    EXPECT_TRUE(Pack(folder, folder / "packed"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("three.bundle stays"), HasSubstr("two.bundle stays")));
}

TEST_F(Bundles, ScenesLoadBesideEachOtherOrAlone) {
    Write("Scene/Harbour.scene", R"({"roots": [{"name": "Sea"}, {"name": "Ship"}]})");
    Content::Current().SetLooseFolder(folder);
    const Ref<Node> before = NewNode("before");
    const auto loading = LoadSceneLater("Scene/Harbour");
    // Nothing happens to the world at the request itself; the next step brings the scene.
    EXPECT_FALSE(loading->IsDone());
    loop.Step();
    ASSERT_TRUE(loading->IsDone());
    EXPECT_EQ(loading->Result().Name(), "Harbour");
    EXPECT_EQ(loading->Result().Roots().size(), 2u);
    EXPECT_EQ(loading->Result().Roots()[1]->Name(), "Ship");
    // By default a scene comes beside what is there, so the older node lives on.
    EXPECT_TRUE(before);

    const auto missing = LoadSceneLater("Scene/None");
    // A failed load counts as done too, so whoever waits for it must look at IsValid.
    missing->Finish();
    EXPECT_TRUE(missing->IsDone());
    EXPECT_FALSE(missing->Result().IsValid());
    EXPECT_EQ(errors.size(), 1u);

    // Single takes away what was there before, so the reference to the older node turns empty.
    LoadSceneLater("Scene/Harbour", SceneMode::Single)->Finish();
    EXPECT_FALSE(before);
    EXPECT_EQ(loop.GetWorld().Scenes().size(), 1u);
    // The last scene left cannot be unloaded, and the answer is null.
    EXPECT_FALSE(UnloadSceneLater("Harbour"));

    // A new one of the same name is preferred to one that is going.
    const auto newer = LoadSceneLater("Scene/Harbour");
    newer->Finish();
    const auto unloading = UnloadSceneLater("Harbour");
    ASSERT_TRUE(unloading);
    // Two scenes are called Harbour here. The older is going, so the name finds the newer, and a
    // second unloading is refused because the newer would be the last.
    EXPECT_EQ(loop.GetWorld().FindScene("Harbour"), newer->Result());
    EXPECT_FALSE(UnloadSceneLater("Harbour"));
    loop.Step();
    EXPECT_TRUE(unloading->IsDone());
    EXPECT_TRUE(newer->Result().IsLoaded());
}

}  // namespace
