#include <gmock/gmock.h>

#include "engine/object/Types.h"
#include "engine/object/World.h"

using namespace engine;
using testing::ElementsAre;

namespace {

enum class Wind : std::uint8_t { Calm, Storm = 9 };
BOOST_DESCRIBE_ENUM(Wind, Calm, Storm)

class Sail : public Component {
public:
    int area = 12;
    const int masts = 2;
    static inline float speed = 1.5f;

    int Width() const { return mWidth; }
    void SetWidth(int width) { mWidth = width * 2; }
    std::string Hoist(int height, std::string by) { return by + ToText(static_cast<std::int64_t>(height)); }
    glm::vec2 Corner() { return {1, 2.5f}; }
    static int Fleet() { return 3; }
    static void DescribeProperties(PropertyList<Sail>& list) {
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
    EXPECT_THAT(Types::All().Find("Ship.Wind")->enumerators,
                ElementsAre(testing::Field(&Enumerator::value, 0), testing::Field(&Enumerator::value, 9)));
}

TEST_F(Registry, ValuesAreReadWrittenAndShownWithoutTheirType) {
    const Ref<Component> component = NewNode("ship")->Add(*Types::All().Find("Ship.Sail"));
    Sail& sail = dynamic_cast<Sail&>(*component);
    const TypeInfo& type = *Types::All().Of(sail);

    const int width = 21;
    EXPECT_TRUE(type.FindProperty("width")->Write(&sail, ValueTypeOf<int>(), &width));
    EXPECT_EQ(sail.Width(), 42);
    EXPECT_FALSE(type.FindProperty("width")->Write(&sail, ValueTypeOf<float>(), &width));
    EXPECT_FALSE(type.FindField("masts")->Write(&sail, ValueTypeOf<int>(), &width));
    int fleet = 0;
    type.FindProperty("fleet")->get(nullptr, &fleet);
    EXPECT_EQ(fleet, 3);
    const Field& wind = *type.FindField("mWind");
    EXPECT_EQ(ToText(*wind.type, wind.In(&sail)), "Storm");
    EXPECT_FALSE(wind.type->SetInteger(wind.In(&sail), 256));
    const Field& speed = *type.FindField("speed");
    EXPECT_EQ(ToText(*speed.type, speed.In(&sail)), "1.5");
    const Field& ropes = *type.FindField("ropes");
    EXPECT_EQ(ropes.type->collection->count(ropes.In(&sail)), 2u);
    EXPECT_FALSE(ropes.type->collection->resize);
}

TEST_F(Registry, CallsByNameTakeTextsAsWhatTheyMean) {
    const Ref<Sail> sail = NewNode("ship")->Add<Sail>();
    const TypeInfo& type = *Types::All().Of(*sail);
    const Value arguments[] = {std::string("7"), std::string("mate")};
    EXPECT_EQ(ToText(type.FindMethod("Hoist")->call(sail.Get(), std::span(arguments))), "mate7");
    EXPECT_EQ(ToText(type.FindMethod("Hoist")->call(sail.Get(), {})), "0");
    EXPECT_EQ(ToText(type.FindMethod("Furl")->call(sail.Get(), {})), "True");
    EXPECT_EQ(ToText(type.FindMethod("Corner")->call(sail.Get(), {})), "(1, 2.5)");
}

}  // namespace
