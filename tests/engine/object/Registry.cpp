/*
 * Checks the registry that lets types be used by name at run time. Boost.Describe lists the
 * members, DescribeProperties adds to them, and the fixture enters the types into Types under
 * names with a prefix. The tests look up fields, properties and methods, and read, write and call
 * them through untyped pointers. Collections are handled in the same way through functions chosen
 * by their kind.
 */
#include <gmock/gmock.h>

#include "engine/object/Types.h"
#include "engine/object/World.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// One byte wide and with a gap between its values, so that the range and the numbers themselves
// can be tested.
enum class Wind : std::uint8_t { Calm, Storm = 9 };
BOOST_DESCRIBE_ENUM(Wind, Calm, Storm)

std::string harbour = "Salt";

// Has one of each sort of member: plain, constant, static, private, an enum, a fixed array, and
// methods with and without arguments.
class Sail : public Component {
public:
    int area = 12;
    const int masts = 2;
    static inline float speed = 1.5f;

    int Width() const { return mWidth; }
    // Doubles the width, so a test can tell that a write went through the setter: 21 becomes 42.
    void SetWidth(int width) { mWidth = width * 2; }
    std::string Hoist(int height, std::string by) { return by + ToText(static_cast<std::int64_t>(height)); }
    glm::vec2 Corner() { return {1, 2.5f}; }
    static int Fleet() { return 3; }
    // Hide marks mWidth as secret, and the global variable becomes a field that needs no object.
    // "width" has a getter and a setter, "fleet" just a static getter.
    static void DescribeProperties(PropertyList<Sail>& list) {
        list.Hide<&Sail::mWidth>();
        list.AddVariable<&harbour>("harbour");
        list.Add<&Sail::Width, &Sail::SetWidth>("width").isDrawn = true;
        list.Add<&Sail::Fleet>("fleet");
    }

private:
    bool Furl() { return mWidth == 0; }
    int mWidth = 0;
    Wind mWind = Wind::Storm;
    std::array<float, 2> ropes{1, 2};
    BOOST_DESCRIBE_CLASS(Sail, (Component), (area, masts, speed, Hoist, Corner), (), (mWidth, mWind, ropes, Furl))
};

// Its `area` has the same name as the one in Sail but another type, which shows which of them a
// search finds.
class TopSail : public Sail {
public:
    float area = 0.5f;
    BOOST_DESCRIBE_CLASS(TopSail, (Sail), (area), (), ())
};

class Registry : public testing::Test {
protected:
    void SetUp() override {
        Types::All().Add<Wind>("Ship.Wind");
        Types::All().Add<Sail>("Ship.Sail");
        Types::All().Add<TopSail>("Ship.TopSail");
    }
    World world;
};

TEST_F(Registry, MembersAreFoundWithAccessAndKindThroughTheBases) {
    // The short name is enough, though the type was entered as "Ship.TopSail".
    const TypeInfo& type = *Types::All().Find("TopSail");
    EXPECT_EQ(type.name, "Ship.TopSail");
    EXPECT_TRUE(type.Is(*Types::All().Find("Ship.Sail")));
    EXPECT_EQ(type.FindField("area")->type->kind, ValueKind::Real);  // the class itself comes first
    EXPECT_TRUE(type.FindField("masts")->isConstant);
    EXPECT_TRUE(type.FindField("speed")->isStatic);
    EXPECT_FALSE(type.FindField("mWind")->isPublic);
    EXPECT_FALSE(type.FindField("Hoist"));
    EXPECT_EQ(type.FindMethod("Hoist")->parameters, 2);
    EXPECT_FALSE(type.FindMethod("Furl")->isPublic);
    EXPECT_TRUE(type.FindProperty("width")->isDrawn);
    EXPECT_TRUE(type.FindField("mWidth")->isSecret);
    EXPECT_FALSE(type.FindField("masts")->isSecret);
    // A variable outside the class has the same address for each object, so no object is needed.
    EXPECT_EQ(type.FindField("harbour")->In(static_cast<void*>(nullptr)), &harbour);
    EXPECT_THAT(Types::All().Find("Ship.Wind")->enumerators,
                ElementsAre(testing::Field(&Enumerator::value, 0), testing::Field(&Enumerator::value, 9)));
}

TEST_F(Registry, ValuesAreReadWrittenAndShownWithoutTheirType) {
    const Ref<Component> component = NewNode("ship")->Add(*Types::All().Find("Ship.Sail"));
    Sail& sail = dynamic_cast<Sail&>(*component);
    const TypeInfo& type = *Types::All().Of(sail);

    const int width = 21;
    // The pointer carries no type, so the type is passed beside it and has to match. An int
    // offered as a float is refused, and so is a write to a constant.
    EXPECT_TRUE(type.FindProperty("width")->Write(&sail, ValueTypeOf<int>(), &width));
    EXPECT_EQ(sail.Width(), 42);
    EXPECT_FALSE(type.FindProperty("width")->Write(&sail, ValueTypeOf<float>(), &width));
    EXPECT_FALSE(type.FindField("masts")->Write(&sail, ValueTypeOf<int>(), &width));
    int fleet = 0;
    type.FindProperty("fleet")->get(nullptr, &fleet);
    EXPECT_EQ(fleet, 3);
    const Field& wind = *type.FindField("mWind");
    EXPECT_EQ(ToText(*wind.type, wind.In(&sail)), "Storm");
    // 256 does not fit into the byte below Wind. It is refused, not cut down to 0, which would be
    // Calm.
    EXPECT_FALSE(wind.type->SetInteger(wind.In(&sail), 256));
    const Field& speed = *type.FindField("speed");
    EXPECT_EQ(ToText(*speed.type, speed.In(&sail)), "1.5");
    const Field& ropes = *type.FindField("ropes");
    EXPECT_EQ(ropes.type->collection->count(ropes.In(&sail)), 2u);
    EXPECT_FALSE(ropes.type->collection->resize);
}

/// The keys and values from `first` to before `end`, as texts.
template <class T>
std::string Walked(T& values, std::size_t first, std::size_t end) {
    // The key is null for collections without keys, so just the map prints "key:value".
    const CollectionType& collection = *ValueTypeOf<T>().collection;
    std::string text;
    collection.walk(&values, first, end, [&](const void* key, void* value) {
        text += (key ? ToText(collection.key(), key) + ":" : "") + ToText(collection.element(), value) + " ";
    });
    return text;
}

TEST(Collections, AreWalkedAndChangedByTheirKind) {
    std::vector<int> list{1, 2, 3};
    std::set<int> set{1, 2, 3};
    std::map<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}};
    Array<int> array{1, 2, 3};
    std::array<int, 3> fixed{1, 2, 3};
    // An end beyond the size is cut to it, and a walk that starts at the size gives nothing.
    EXPECT_EQ(Walked(list, 1, 9), "2 3 ");
    EXPECT_EQ(Walked(set, 1, 2), "2 ");
    EXPECT_EQ(Walked(map, 2, 3), "c:3 ");
    EXPECT_EQ(Walked(array, 3, 9), "");

    const int zero = 0;
    ValueTypeOf<std::vector<int>>().collection->add(&list, &zero);
    ValueTypeOf<std::set<int>>().collection->add(&set, &zero);
    ValueTypeOf<Array<int>>().collection->add(&array, &zero);
    // The same zero goes last in the vector but to the front in the set, which sorts, and in the
    // Array.
    EXPECT_EQ(Walked(list, 0, 9), "1 2 3 0 ");
    EXPECT_EQ(Walked(set, 0, 9), "0 1 2 3 ");
    EXPECT_EQ(Walked(array, 0, 9), "0 1 2 3 ");
    ValueTypeOf<Array<int>>().collection->remove(&array, 2);
    EXPECT_EQ(Walked(array, 0, 9), "0 1 3 ");
    const std::string key = "b";
    ValueTypeOf<std::map<std::string, int>>().collection->erase(&map, &key);
    EXPECT_EQ(Walked(map, 0, 9), "a:1 c:3 ");

    ValueTypeOf<Array<int>>().collection->clear(&array);
    ValueTypeOf<std::array<int, 3>>().collection->clear(&fixed);
    // Clearing sets the elements to zero here and keeps the length: three for the Array after the
    // removal, and three for the fixed one.
    EXPECT_EQ(Walked(array, 0, 9), "0 0 0 ");
    EXPECT_EQ(Walked(fixed, 0, 9), "0 0 0 ");
    // A fixed length leaves `add` empty, so it has to be tested before it is called.
    EXPECT_FALSE((ValueTypeOf<std::array<int, 3>>().collection->add));
}

TEST_F(Registry, CallsByNameTakeTextsAsWhatTheyMean) {
    const Ref<Sail> sail = NewNode("ship")->Add<Sail>();
    const TypeInfo& type = *Types::All().Of(*sail);
    const Value arguments[] = {std::string("7"), std::string("mate")};
    // "7" is turned into the int that Hoist takes, while "mate" stays a string. With no arguments
    // at all they become 0 and an empty string, which gives "0".
    EXPECT_EQ(ToText(type.FindMethod("Hoist")->call(sail.Get(), std::span(arguments))), "mate7");
    EXPECT_EQ(ToText(type.FindMethod("Hoist")->call(sail.Get(), {})), "0");
    // A private method can be called as well. The width is still 0, so it returns true.
    EXPECT_EQ(ToText(type.FindMethod("Furl")->call(sail.Get(), {})), "True");
    EXPECT_EQ(ToText(type.FindMethod("Corner")->call(sail.Get(), {})), "(1, 2.5)");
}

}  // namespace
