/*
 * Checks how the cells of a window are bound to paths of script values, told to the scripts in
 * batches and given values by guid. The tests build nodes by hand, bind them by waking a window
 * with a LuaBindInit or directly with CreateBind or SetIndex, and let LuaBindManager flush. What
 * the scripts were told comes back through Calls, and what the bindings were given through a list
 * shared by the test bindings. Guids are handed out one after the other, so the tests name them by
 * their distance from one that the fixture notes.
 */
#include "client/ui/binding/BaseBinding.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindInit.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/object/Node.h"
#include "tests/client/ui/Scripts.h"

using namespace client;
using engine::Node;
using engine::Ref;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Notes what it is given. "throw" fails; "show" and "hide" put that off as visibility bindings do; "wake" has scripts
/// give the next one a value.
class Probe : public BaseBinding {
public:
    // Static because a factory makes the bindings and the tests hold none of them. It outlives a
    // test, so the fixture empties it.
    static inline std::vector<std::string> heard;
    // Goes up and down with the objects, so 0 shows that nobody holds a binding any longer.
    static inline int live = 0;

    explicit Probe(LuaBindData& node) : BaseBinding(node) { ++live; }
    ~Probe() override { --live; }
    std::string ClassName() const override { return "Probe"; }
    void DoChange(const ScriptScalar& value) override {
        const std::string text = GetValueString(value);
        // Thrown before the value is noted, so a failing value does not turn up in heard.
        if (text == "throw") throw std::runtime_error("as asked");
        if (text == "show" || text == "hide") LuaBindManager::ShowLater(*this, text == "show");
        // This batch runs inside the outer one, and its value is heard before "wake", which is
        // noted only afterwards.
        if (text == "wake") LuaBindManager::SetChanges({{Guid() + 1, "newer"}});
        heard.push_back(text);
    }
};

class Binding : public WithScripts {
protected:
    Binding() {
        // Each test provides the same pair again, which is accepted; another class under a name
        // already taken throws.
        LuaBindManager::Provide("Probe", "Probe", [](LuaBindData& node) { return std::make_shared<Probe>(node); });
        Probe::heard.clear();
        // A throwaway binding uses up one guid and dies with this statement. If it was given 7,
        // first is 8, and the next binding is told as "+0".
        first = Probe(*engine::NewNode("before")->Add<LuaBindCell>()).Guid() + 1;
        Run("base = " + std::to_string(first));
    }

    // The fields are set after Add, so binding has to wait: either the window is still inactive,
    // or the test calls CreateBind or SetIndex later.
    template <class T>
    static Ref<T> MakeNode(Ref<Node> object, const std::string& group, const std::string& path,
                           const std::string& property = "Probe") {
        const Ref<T> node = object->Add<T>();
        node->InType = group;
        node->luaValuePath = path;
        node->PropertyName = property;
        return node;
    }
    static Ref<LuaBindRoot> MakeRoot(Ref<Node> object, const std::string& in, const std::string& out) {
        const Ref<LuaBindRoot> root = object->Add<LuaBindRoot>();
        root->InType = in;
        root->OutType = out;
        return root;
    }

    /// An area of the window "W" whose root binds group A.
    Ref<Node> MakeWindow() {
        const Ref<Node> window = engine::NewNode("Window");
        // Stays inactive until the test has added its cells, so that waking finds roots, paths and
        // cells complete.
        window->SetActive(false);
        MakeRoot(window, "A", "A");
        const Ref<LuaBindInit> init = window->Add<LuaBindInit>();
        // Types and paths pair up by place. For a type listed twice the later path holds, so A
        // leads to W and not to Old.
        init->luaTypes = {"B", "A", "A"};
        init->luaPaths = {"Other", "Old", "W"};
        return window;
    }

    int first = 0;
};

TEST_F(Binding, ListCellsAreBoundUnderTheirPlaceInTheList) {
    const Ref<Node> window = MakeWindow();
    MakeNode<LuaBindCell>(engine::NewNode("Gold", window), "A", "Gold");
    const Ref<Node> cell = engine::NewNode("Cell", window);
    const auto index = MakeNode<LuaBindIndex>(cell, "A", "Items/{0}", "BindRoot");
    // Added to the index in the path: index 4 becomes Items/5.
    index->ModifyIndex = 1;
    MakeRoot(cell, "", "I");
    const Ref<Node> name = engine::NewNode("Name", cell);
    MakeNode<LuaBindCell>(name, "I", "Name");
    window->SetActive(true);
    // No flush is called, as waking the window hands over its batch. The cell of the list has no
    // index yet and so is not among the calls.
    EXPECT_THAT(Calls(), ElementsAre("+0 W/Gold"));

    struct {
        int index, count;
        std::vector<std::string> calls;
    } const steps[] = {{4, 10, {"+1 W/Items/5/Name"}},
                       {7, 10, {"+2 W/Items/8/Name", "-1 W/Items/5/Name"}},
                       // The list has shrunk: the scripts know that item 8 has gone.
                       {2, 5, {"+3 W/Items/3/Name"}},
                       {-1, 5, {"-3 W/Items/3/Name"}},
                       {0, 5, {"+4 W/Items/1/Name"}}};
    // Each place brings a new binding with a new guid, and additions are told before removals. A
    // removal is told only if the old index lies within the new count: going from 4 to 7 of 10
    // tells "-1", going from 7 to 2 of 5 tells nothing of guid 2. The index -1 unbinds without a
    // successor.
    for (const auto& step : steps) {
        index->SetIndex(step.index, step.count);
        LuaBindManager::Flush2Lua();
        EXPECT_EQ(Calls(), step.calls) << step.index;
    }
    EXPECT_EQ(LuaBindManager::GetNameGuid(first + 4), "Window.Cell.Name");

    // Destroying the window also tells without a flush, and just what is still bound.
    engine::DestroyNow(window);
    EXPECT_THAT(Calls(), ElementsAre("-0 W/Gold", "-4 W/Items/1/Name"));
    EXPECT_EQ(Probe::live, 0);
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Binding, NamesThatLeadNowhereAreTold) {
    const Ref<Node> window = MakeWindow();
    window->Get<LuaBindInit>()->UIInitLuaFunc = "UI_Shop.Opne";
    MakeNode<LuaBindCell>(engine::NewNode("Gold", window), "B", "Gold");
    MakeNode<LuaBindIndex>(engine::NewNode("Cell", window), "C", "Items/{0}");  // its list gives it a path
    // Groups differ by case, so a is not A. The window does list B, but no root gives it out, so
    // Gold is reported as well.
    MakeRoot(engine::NewNode("Shelf", window), "a", "D");
    window->SetActive(true);
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] The scripts have no function UI_Shop.Opne, which Window calls",
                                        "error [Error] Window/Shelf: the luaTypes of the window lack the InType a",
                                        "error [Error] Window/Gold: no LuaBindRoot here or above has the OutType B"));
}

TEST_F(Binding, AHiddenCellDropsEverythingNestedInIt) {
    // A cell with an area of group J and, in that, a list cell of group K.
    const Ref<Node> cell = engine::NewNode("Cell");
    const auto index = MakeNode<LuaBindIndex>(cell, "A", "List/{0}", "BindRoot");
    MakeRoot(cell, "", "I");
    const Ref<Node> area = engine::NewNode("Area", cell);
    MakeNode<LuaBindCell>(area, "I", "Area", "BindRoot");
    MakeRoot(area, "", "J");
    const Ref<Node> inner = engine::NewNode("Inner", area);
    const auto innerIndex = MakeNode<LuaBindIndex>(inner, "J", "Inner/{0}", "BindRoot");
    MakeRoot(inner, "", "K");
    MakeNode<LuaBindCell>(engine::NewNode("Text", inner), "K", "Text");

    // No window gives a path here, so the outermost one is set by hand. Each BindRoot cell passes
    // its path to the root beside it, down to W/List/1/Area/Inner/3/Text. Such cells take no guid,
    // so Text has the first one.
    index->SetDadPath("W");
    index->SetIndex(1, 2);
    innerIndex->SetIndex(3);
    LuaBindManager::Flush2Lua();
    EXPECT_THAT(Calls(), ElementsAre("+0 W/List/1/Area/Inner/3/Text"));
    // The inner list still holds index 3, yet its binding has to go with the outer cell.
    index->SetIndex(-1, 2);
    LuaBindManager::Flush2Lua();
    EXPECT_THAT(Calls(), ElementsAre("-0 W/List/1/Area/Inner/3/Text"));
    EXPECT_EQ(Probe::live, 0);
}

TEST_F(Binding, ScriptsHearOfBindingsOnceAndInOrder) {
    const auto cell = MakeNode<LuaBindCell>(engine::NewNode("Label"), "", "Name");
    cell->CreateBind("A");
    cell->RemoveBind(false, false);  // nobody has heard of it yet, nobody will
    cell->CreateBind("A");
    // Replaces first + 1 by first + 2 and is logged, as the path is the same; the move to B
    // further down is not.
    cell->CreateBind("A");
    EXPECT_THAT(log.Take(),
                ElementsAre(HasSubstr("UIBIND SetBind same!id=" + std::to_string(first + 1) + ",name=Label")));

    // Without a manager a flush has to keep what is queued, so that the next one can deliver it.
    LuaManager::Instance = nullptr;
    LuaBindManager::Flush2Lua();
    LuaManager::Instance = manager;
    EXPECT_THAT(Calls(), IsEmpty());
    LuaBindManager::Flush2Lua();
    // Additions go first, so the replaced binding is still announced before its removal is told.
    EXPECT_THAT(Calls(), ElementsAre("+1 A/Name", "+2 A/Name", "-1 A/Name"));

    // A script that fails loses its batch, and nothing else.
    Run("AddBinds2 = function() error('no room') end");
    cell->CreateBind("B");
    // The failing call must leave the Lua stack as high as it was, or every failure would use up
    // some of it.
    const int height = lua_gettop(manager->Lua()->Current());
    LuaBindManager::Flush2Lua();
    EXPECT_EQ(lua_gettop(manager->Lua()->Current()), height);
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("no room")));
    EXPECT_THAT(Calls(), ElementsAre("-2 A/Name"));
}

TEST_F(Binding, ABatchAppliesWhatItCan) {
    const Ref<Node> root = engine::NewNode("Root");
    for (const char* name : {"a", "b", "c", "d"})
        MakeNode<LuaBindCell>(engine::NewNode(name, root), "", name)->CreateBind("W");
    // The value that throws and the unknown guid are logged and passed over, and d, which comes
    // after b, still gets its 2.5.
    LuaBindManager::SetChanges({{first, "good"}, {first + 1, "throw"}, {first + 3, 2.5}, {first + 9, true}});
    EXPECT_THAT(Probe::heard, ElementsAre("good", "2.5"));
    const std::string bad = "SetChanges not find obj key=" + std::to_string(first + 1) + ",value=throw";
    const std::string unknown = "SetChanges not find obj key=" + std::to_string(first + 9) + ",value=True";
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("DoChanges:as asked"), HasSubstr("Root/b fails with this value"),
                                        HasSubstr(bad), HasSubstr(unknown)));

    // Visibility waits for the end of the batch; whoever is asked both ways is hidden.
    const Ref<Node> c = root->Child(2), d = root->Child(3);
    // A second cell on c takes guid first + 4, so the batch asks c both to hide and to show.
    MakeNode<LuaBindCell>(c, "", "again")->CreateBind("W");
    c->SetActive(false);
    d->SetActive(false);
    LuaBindManager::SetChanges({{first + 2, "hide"}, {first + 3, "show"}, {first + 4, "show"}});
    EXPECT_FALSE(c->Active());
    EXPECT_TRUE(d->Active());

    // A page that the batch shows may have given its title itself.
    Probe::heard.clear();
    // The cell of a gives first + 1 the value "newer" while "older" is still waiting. The nested
    // value is the more recent one, so "older" is dropped.
    LuaBindManager::SetChanges({{first, "wake"}, {first + 1, "older"}});
    EXPECT_THAT(Probe::heard, ElementsAre("newer", "wake"));
    // That precedence ends with its batch; the next value gets through.
    LuaBindManager::SetChanges({{first + 1, "next"}});
    EXPECT_THAT(Probe::heard, Contains("next"));
}

TEST_F(Binding, FaultsInTemplatesAreNamed) {
    const Ref<Node> label = engine::NewNode("Label", engine::NewNode("Panel", engine::NewNode("Root")));
    const auto node = MakeNode<LuaBindCell>(label, "", "x", "Unheard");
    node->CreateBind("W");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("not find lua name=Label, bind =Unheard,\r\nRoot/Panel/Label")));
    node->PropertyName = "BindRoot";
    node->CreateBind("W");
    node->RemoveBind(true, false);
    EXPECT_THAT(log.Take(),
                ElementsAre(HasSubstr("BindRoot not find name = Label"), HasSubstr("BindRoot not find3 name = Label")));
    node->PropertyName = "Probe";
    node->CreateBind("W");
    // Neither the unknown property nor the BindRoot without a root has used up a guid, so this
    // binding has the first one.
    EXPECT_EQ(LuaBindManager::GetNameGuid(first), "Root.Panel.Label");
    LuaBindManager::PushLogGuid(first);
    EXPECT_EQ(log.Take().size(), 3u);
    EXPECT_THROW(LuaBindManager::Provide("Probe", "Another", {}), std::logic_error);

    // A path that the scripts do not know, and one that they do.
    LuaBindManager::Flush2Lua();
    Logger::LogLevel = Logger::LogLevelType::Debug;
    // This binding goes without ever having had a value, which is logged. Its successor is given
    // "good" and goes silently.
    node->RemoveBind(true, false);
    node->CreateBind("W");
    LuaBindManager::Flush2Lua();
    LuaBindManager::SetChanges({{first + 1, "good"}});
    node->RemoveBind(true, false);
    Logger::LogLevel = Logger::LogLevelType::Warning;
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Root/Panel/Label: the scripts gave W/x no value")));
}

TEST_F(Binding, ValuesAreReadByTheirText) {
    // Numbers and flags are read from the value and not from the formatted text: 2.5 shown as
    // "2.5%" is still 2.5 as a float, but 0 as an integer, because its text is no whole number.
    // Just the word true counts as a set flag, whatever its case, so 3 does not. Spaces around a
    // format are trimmed, U+3000 among them, while those of a value stay. 1e50 is beyond a float
    // and gives 0.
    struct {
        ScriptScalar value;
        const char* format;
        const char* text;
        int integer;
        float real;
        bool flag;
    } const cases[] = {{-0.0, "", "0", 0, 0, false},          {-0.0, "#[{0}] {0}", "0 0", 0, 0, false},
                       {3.0, "", "3", 3, 3, false},           {2.5, "  {0}% ", "2.5%", 0, 2.5f, false},
                       {1e20, "", "1E+20", 0, 1e20f, false},  {0.1 + 0.2, "{0}\\n{0:F1}", "0.3\n0.3", 0, 0.3f, false},
                       {true, "", "True", 0, 0, true},        {" 12 ", "", " 12 ", 12, 12, false},
                       {"12a", "", "12a", 0, 0, false},       {"tRUE", "{{{0}}}", "{tRUE}", 0, 0, true},
                       {1.0, "{0,4}|", "   1|", 1, 1, false}, {"1e50", "\u3000{0}\u3000 ", "1e50", 0, 0, false}};
    for (const auto& c : cases) {
        const auto node = engine::NewNode("x")->Add<LuaBindCell>();
        node->formatStr = c.format;
        const Probe binding(*node);
        EXPECT_EQ(binding.GetValueString(c.value), c.text);
        EXPECT_EQ(binding.GetValueInt(c.value), c.integer) << c.text;
        EXPECT_EQ(binding.GetValueFloat(c.value), c.real) << c.text;
        EXPECT_EQ(binding.GetValueBoolen(c.value), c.flag) << c.text;
    }
    const auto node = engine::NewNode("x")->Add<LuaBindCell>();
    // Splits into "a", "", " " and "a". The parts come back sorted, the empty one kept and the
    // second "a" dropped.
    node->subValue = "a|| |a";
    EXPECT_THAT(Probe(*node).SubValues(), ElementsAre("", " ", "a"));
}

}  // namespace
