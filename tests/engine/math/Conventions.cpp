/*
 * Pins down the conventions of the maths: which way angles turn and in which order, where a camera
 * looks, how depth runs and how curves behave between and beyond their keys. Points are pushed
 * through a rotation or matrix, and the place where they land is compared with one worked out by
 * hand.
 */
#include <gtest/gtest.h>

#include "engine/math/Curve.h"
#include "engine/math/Space.h"

using namespace engine;

namespace {

// Prints just the first vector on failure, so the measured value goes first.
void ExpectNear(glm::vec3 a, glm::vec3 b) {
    EXPECT_LT(glm::length(a - b), 1e-4) << a.x << " " << a.y << " " << a.z;
}

TEST(Conventions, PositiveAnglesTurnAsInALeftHandedWorld) {
    const struct {
        glm::vec3 euler, point, turned;
    } cases[] = {
        {{0, 90, 0}, {0, 0, 1}, {1, 0, 0}},                                        // looking ahead, turned to the right
        {{90, 0, 0}, {0, 0, 1}, {0, -1, 0}},                                       // looking ahead, bowed down
        {{0, 0, 90}, {1, 0, 0}, {0, 1, 0}},  {{90, 90, 0}, {0, 1, 0}, {1, 0, 0}},  // x before y
        {{0, 90, 90}, {1, 0, 0}, {0, 1, 0}},                                       // z before y
    };
    // Where two angles are set, their order decides. For {90, 90, 0}, x first tips up to ahead,
    // and y then turns ahead to (1, 0, 0); with y first the point would end at (0, 0, 1).
    for (const auto& c : cases) ExpectNear(FromEuler(c.euler) * c.point, c.turned);
}

TEST(Conventions, EulerAnglesReadBackInAFullTurn) {
    // At a bow of 90 the turns about y and z cannot be told apart, so the last row expects all of
    // it in y.
    for (const glm::vec3 angles :
         {glm::vec3(10, 20, 30), glm::vec3(350, 200, 0), glm::vec3(0, 359, 90), glm::vec3(90, 40, 0)})
        ExpectNear(ToEuler(FromEuler(angles)), angles);
    ExpectNear(ToEuler(FromEuler({0, -90, 0})), {0, 270, 0});
}

TEST(Conventions, ZeroVectorsAreHarmless) {
    EXPECT_EQ(Normalized(glm::vec3(0)), glm::vec3(0));
    EXPECT_EQ(LookRotation({0, 0, 0}), glm::quat(1, 0, 0, 0));
    // Straight up leaves the sideways direction open, and opposite vectors leave the axis open;
    // both must still reach their goal.
    ExpectNear(LookRotation({0, 1, 0}) * glm::vec3(0, 0, 1), {0, 1, 0});
    ExpectNear(FromTo({1, 0, 0}, {-1, 0, 0}) * glm::vec3(1, 0, 0), {-1, 0, 0});
}

TEST(Conventions, AnObliqueNearPlaneCutsWhereItLies) {
    // Everything right of x = 1 in view space, a little slanted.
    const Plane wall{glm::normalize(glm::vec3(1, 0, -0.2f)), -1};
    for (const glm::mat4& usual : {Perspective(90, 1, 1, 100), Orthographic(10, 1, 1, 100)}) {
        const glm::mat4 oblique = Oblique(usual, wall);
        // Two points lie on each side. The slant counts: (0.5, 0, -20) is left of x = 1 yet kept,
        // as 4.5 / 1.02 - 1 is above 0.
        for (const glm::vec3 point : {glm::vec3(5, 1, -9), {-5, 1, -9}, {0.5f, 0, -20}, {-6, 0, -20}}) {
            const glm::vec4 before = usual * glm::vec4(point, 1), after = oblique * glm::vec4(point, 1);
            ExpectNear({after.x, after.y, after.w}, {before.x, before.y, before.w});
            EXPECT_EQ(after.z > -after.w, glm::dot(wall.normal, point) + wall.distance > 0);
            EXPECT_LE(after.z, after.w);
        }
    }
}

TEST(Conventions, CamerasSeeRightOnTheRightAndFarBehindNear) {
    const glm::mat4 view = ViewMatrix({0, 0, -10}, {1, 0, 0, 0});
    ExpectNear(TransformPoint(view, {1, 2, 0}), {1, 2, -10});
    const glm::mat4 clip = Perspective(90, 1, 1, 100) * view;
    // At 90 degrees the view reaches as far to each side as it is deep, so 10 ahead, x = 10 is the
    // right edge.
    const glm::vec4 point = clip * glm::vec4(10, 0, 0, 1);
    EXPECT_NEAR(point.x / point.w, 1, 1e-5);
    const glm::vec4 near = clip * glm::vec4(0, 0, -9, 1), far = clip * glm::vec4(0, 0, 90, 1);
    EXPECT_NEAR(near.z / near.w, -1, 1e-4);
    EXPECT_NEAR(far.z / far.w, 1, 1e-4);

    const auto planes = FrustumPlanes(clip);
    // The first box reaches back over that edge and the second does not. The third is behind the
    // camera, and a default Bounds touches nothing.
    EXPECT_TRUE(MayTouch(planes, Bounds::At({10.4f, 0, 0}, glm::vec3(1))));
    EXPECT_FALSE(MayTouch(planes, Bounds::At({12, 0, 0}, glm::vec3(1))));
    EXPECT_FALSE(MayTouch(planes, Bounds::At({0, 0, -20}, glm::vec3(1))));
    EXPECT_FALSE(MayTouch(planes, Bounds()));
}

TEST(Curves, FollowTheirTangentsAndHoldTheirEnds) {
    const Curve ease = Curve::EaseInOut(0, 0, 2, 4);
    EXPECT_FLOAT_EQ(ease.At(-1), 0);
    // A quarter of the way: 3tt - 2ttt with t = 0.5 / 2, times the height of 4.
    EXPECT_FLOAT_EQ(ease.At(0.5f), 4 * (3 * 0.0625f - 2 * 0.015625f));
    EXPECT_FLOAT_EQ(ease.At(9), 4);
    EXPECT_FLOAT_EQ(Curve::Linear(1, 1, 3, 5).At(2), 3);
    // An infinite tangent on leaving a key holds its value until the next key is reached.
    const Curve step({{0, 1, 0, INFINITY}, {1, 2, 0, 0}});
    EXPECT_FLOAT_EQ(step.At(0.99f), 1);
    EXPECT_FLOAT_EQ(step.At(1), 2);
}

}  // namespace
