/*
 * Casts rays at colliders and checks which are met, how far away, and in what order. The fixture's
 * `Place` puts a collider on a new node of its own, while `Cast` and `CastAll` get no list of
 * colliders, just a ray, a length and a layer mask. No test steps the loop, so a change of
 * position, scale or state has to count at the very next cast.
 */
#include "engine/physics/Casts.h"

#include <gmock/gmock.h>

#include "engine/math/Space.h"
#include "engine/object/Layers.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr std::uint32_t AllLayers = 0xFFFFFFFF;

class Casts : public testing::Test {
protected:
    template <class T>
    Ref<T> Place(std::string name, glm::vec3 position) {
        const Ref<Node> node = NewNode(std::move(name));
        node->SetPosition(position);
        return node->Add<T>();
    }
    static std::vector<std::string> Names(const std::vector<RayHit>& hits) {
        std::vector<std::string> names;
        for (const RayHit& hit : hits) names.push_back(hit.collider->GetNode().Name());
        return names;
    }
    Loop loop;
};

TEST_F(Casts, ShapesAreMetWhereTheyStand) {
    // The shapes stand 20 apart along x, so a ray of the table can meet no more than the one it is
    // aimed at.
    const auto box = Place<BoxCollider>("box", {0, 0, 10});
    // Sizes are whole lengths: 4 deep around z 10 reaches from 8 to 12, hence 8 from the front and
    // 20 - 12 = 8 from behind.
    box->size = {2, 2, 4};
    const auto turned = Place<BoxCollider>("turned", {20, 0, 10});
    // Left at its unit size, the turned box shows an edge, half a diagonal or sqrt(0.5) before its
    // centre.
    turned->GetNode().SetLocalEuler({0, 45, 0});
    const auto flat = Place<BoxCollider>("flat", {40, 0, 10});
    flat->size = {540, 960, 0};
    // Makes it 5.4 by 9.6 with no depth, so it ends at x 42.7 and y 4.8; the rays at 42.6 and 42.8
    // pass on either side of that edge.
    flat->GetNode().SetLocalScale({0.01f, 0.01f, 0});
    const auto sphere = Place<SphereCollider>("sphere", {60, 0, 10});
    sphere->center = {0, 1, 0};
    // The centre is scaled with the node, to y 2, and the radius 0.5 by the largest factor, to 1.
    // So the front is at z 9 and the top at y 3.
    sphere->GetNode().SetLocalScale({1, 2, 1});
    const auto capsule = Place<CapsuleCollider>("capsule", {80, 0, 10});
    // The radius is 0.5, so the caps are centred at y 1.5 and -1.5. A ray at y 1.8 is 0.3 off that
    // centre and meets the round sqrt(0.25 - 0.09) = 0.4 before z 10, at 9.6.
    capsule->height = 4;

    Place<CharacterController>("walker", {100, 0, 10});

    struct Case {
        const char* what;
        Ray ray;
        float distance;  // negative: none
    };
    const Case cases[] = {
        {"the near side of the box", {{0, 0, 0}, {0, 0, 5}}, 8},
        {"from behind", {{0, 0, 20}, {0, 0, -1}}, 8},
        {"past the box", {{1.01f, 0, 0}, {0, 0, 1}}, -1},
        {"away from the box", {{0, 0, 0}, {0, 0, -1}}, -1},
        {"from inside the box", {{0, 0, 10}, {0, 0, 1}}, -1},
        {"without direction", {{0, 0, 0}, {0, 0, 0}}, -1},
        {"an edge of the turned box", {{20, 0, 0}, {0, 0, 1}}, 10 - std::sqrt(0.5f)},
        {"a flat box near its corner", {{42.6f, 4.7f, 0}, {0, 0, 1}}, 10},
        {"past the flat box", {{42.8f, 0, 0}, {0, 0, 1}}, -1},
        {"the sphere, grown by its longest side", {{60, 2, 0}, {0, 0, 1}}, 9},
        {"past the sphere", {{60, 3.1f, 0}, {0, 0, 1}}, -1},
        {"the side of the capsule", {{80, 1.4f, 0}, {0, 0, 1}}, 9.5f},
        {"the cap from above", {{80, 10, 10}, {0, -1, 0}}, 8},
        {"the round of the cap", {{80, 1.8f, 0}, {0, 0, 1}}, 9.6f},
        {"who walks is a capsule", {{100, 5, 10}, {0, -1, 0}}, 4},
        {"from inside the capsule", {{80, 0, 10}, {0, 1, 0}}, -1},
        {"from inside its cap", {{80, -1.8f, 10}, {0, 1, 0}}, -1},
    };
    for (const Case& test : cases) {
        const auto hit = Cast(test.ray, 100, AllLayers);
        EXPECT_EQ(hit.has_value(), test.distance >= 0) << test.what;
        if (hit) {
            // Measured in world units whatever the length of the direction: the first ray has a
            // direction 5 long and still gives 8, not 1.6.
            EXPECT_NEAR(hit->distance, test.distance, 1e-4f) << test.what;
            EXPECT_NEAR(glm::distance(hit->point, test.ray.origin), test.distance, 1e-4f) << test.what;
        }
    }
    EXPECT_EQ(capsule->WorldBounds(), Bounds::At({80, 0, 10}, {1, 4, 1}));
    EXPECT_EQ(sphere->WorldBounds(), Bounds::At({60, 2, 10}, {2, 2, 2}));
}

TEST_F(Casts, NameTheirLayersLengthAndOrder) {
    SetLayerNames({"Default", "UI", "Terrain"});
    // Placed out of order, so that 1, 2, 3 in the result must come from the distance.
    for (const int place : {3, 1, 2}) Place<BoxCollider>(std::to_string(place), {0, 0, place * 10});
    RegisterPhysicsTypes(Types::All());
    // Nearer than the three boxes, so it would come first if the layer mask were not heeded.
    Instantiate(ReadTemplate(R"({"name": "other", "layer": "Terrain", "position": [0, 0, 5],
                                 "components": [{"BoxCollider": {"size": [2, 2, 0]}}]})",
                             "test", nullptr)
                    ->Root());

    const Ray ray{{0, 0, 0}, {0, 0, 1}};
    const std::uint32_t scene = LayerMask({"Default", "Unknown"});
    EXPECT_THAT(Names(CastAll(ray, 100, scene)), ElementsAre("1", "2", "3"));
    // The near sides are at 9.5, 19.5 and 29.5, so a length of 20 leaves out the third.
    EXPECT_THAT(Names(CastAll(ray, 20, scene)), ElementsAre("1", "2"));
    EXPECT_THAT(Names(CastAll(ray, 100, LayerMask({"UI", "Terrain"}))), ElementsAre("other(Clone)"));
    // Layer names outlive the fixture; the two extra ones are taken away for later tests.
    SetLayerNames({"Default"});
}

TEST_F(Casts, OnlyWhatRunsIsHitAndMovesCountAtOnce) {
    const auto collider = Place<SphereCollider>("ball", {0, 0, 10});
    const Ray ray{{0, 0, 0}, {0, 0, 1}};
    const auto isHit = [&] { return Cast(ray, 100, AllLayers).has_value(); };
    EXPECT_TRUE(isHit());
    collider->SetEnabled(false);
    EXPECT_FALSE(isHit());
    collider->SetEnabled(true);
    collider->GetNode().SetActive(false);
    EXPECT_FALSE(isHit());
    collider->GetNode().SetActive(true);
    // Five units beside the ray, which runs along x 0.
    collider->GetNode().SetPosition({5, 0, 0});
    EXPECT_FALSE(isHit());
    collider->GetNode().SetPosition({0, 0, 5});
    EXPECT_TRUE(isHit());
    DestroyNow(collider->GetNode());
    EXPECT_FALSE(isHit());
}

}  // namespace
