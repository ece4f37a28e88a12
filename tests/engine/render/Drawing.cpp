#include "tests/engine/render/Stage.h"

using namespace engine;

namespace {

class Drawing : public Stage {};

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

TEST_F(Drawing, AQuadKeepsItsExactColorAndPlace) {
    AddSquare({20, 30, 0}, 10, {1, 0.5f, 0, 1});
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 30), ByteColor(255, 128, 0));
    EXPECT_EQ(picture.At(15, 25), ByteColor(255, 128, 0));
    EXPECT_EQ(picture.At(14, 30), ByteColor(0, 0, 0));
    EXPECT_EQ(picture.At(20, 35), ByteColor(0, 0, 0));
}

TEST_F(Drawing, OnlyClockwiseFacesShow) {
    AddSquare({20, 20, 0}, 10, Red)->GetNode().SetLocalEuler({0, 180, 0});
    AddSquare({40, 20, 0}, 10, Green);
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 20), ByteColor(0, 0, 0));
    EXPECT_EQ(picture.At(40, 20), ByteColor(0, 255, 0));
}

}  // namespace
