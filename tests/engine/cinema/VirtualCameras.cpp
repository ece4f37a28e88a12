/*
 * Drives the virtual cameras of a scene and checks where the real camera ends up. The fixture
 * gives a main camera a CameraBrain; a test adds virtual cameras, lets time pass with loop.Step or
 * updates without time through brain->UpdateNow, and then reads X(). The blends that are measured
 * on the way are linear, so the expected positions follow from the elapsed time by proportion.
 * Later tests look at the view of a single camera, at a CameraList that plays its entries in turn,
 * at a CameraCart on its path and at a template that joins all of these.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CameraCart.h"
#include "engine/cinema/CameraList.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

void ExpectNear(glm::vec3 a, glm::vec3 b) {
    EXPECT_LT(glm::distance(a, b), 1e-2f) << a.x << " " << a.y << " " << a.z;
}

// The loop is declared before camera and brain, so it exists before the constructor body makes the
// first node and is destroyed after both references.
class VirtualCameras : public testing::Test {
protected:
    VirtualCameras() {
        RegisterRenderTypes(Types::All());
        RegisterCinemaTypes(Types::All());
        camera = NewNode("Main")->Add<Camera>();
        brain = camera->GetNode().Add<CameraBrain>();
        brain->defaultBlend = {CameraBlend::Style::Linear, 1};
    }
    static Ref<VirtualCamera> Add(const std::string& name, float x, Ref<Node> parent = nullptr) {
        const auto node = NewNode(name, parent);
        node->SetPosition({x, 0, 0});
        return node->Add<VirtualCamera>();
    }
    float X() const { return camera->GetNode().Position().x; }

    Loop loop;
    Ref<Camera> camera;
    Ref<CameraBrain> brain;
};

TEST_F(VirtualCameras, TheBrainShowsTheOneThatWasSwitchedOnLast) {
    camera->GetNode().SetPosition({7, 0, 0});
    loop.Step(0.1f);
    EXPECT_EQ(X(), 7);  // nobody shows anything

    const auto first = Add("First", 10);
    first->fieldOfView = 30;
    loop.Step(0.1f);
    EXPECT_EQ(X(), 10);  // at once: there was nothing to blend from
    EXPECT_EQ(camera->fieldOfView, 30);

    const auto unseen = Add("Unseen", 50);
    // This camera is newer and would win, but the mask clears bit 9, the layer of its node, so the
    // brain has to stay with First.
    unseen->GetNode().SetLayer(9);
    camera->cullingMask = ~(1u << 9);
    loop.Step(0.1f);
    EXPECT_EQ(X(), 10);

    // While the brain is off nothing overwrites the 7. Switched on again it returns to 10 in one
    // step of 0.1; a blend would stand at 7.3 by then.
    brain->SetEnabled(false);
    camera->GetNode().SetPosition({7, 0, 0});
    loop.Step(0.1f);
    EXPECT_EQ(X(), 7);
    brain->SetEnabled(true);
    loop.Step(0.1f);
    EXPECT_EQ(X(), 10);
}

TEST_F(VirtualCameras, ABlendGoesOnFromTheLastPicture) {
    const auto first = Add("First", 10);
    loop.Step(0.25f);
    Add("Second", 20);
    // First is gone before the blend begins, so the blend can only start from the picture that was
    // shown last. Two steps of 0.25 are half of the default second: 10 + 0.5 * 10 = 15.
    DestroyNow(first->GetNode());
    brain->UpdateNow();
    EXPECT_EQ(X(), 10);  // the frame of the switch has not jumped
    loop.Step(0.25f);
    loop.Step(0.25f);
    EXPECT_NEAR(X(), 15, 1e-3f);
    EXPECT_TRUE(brain->IsBlending());

    // A switch on the way goes on from there, with a blend of its own.
    brain->customBlends = {{"Second", "Third", {CameraBlend::Style::Linear, 0.5f}}, {.to = "Third"}};
    Add("Third", 25);
    brain->UpdateNow();
    EXPECT_NEAR(X(), 15, 1e-3f);
    // The entry from Second to Third applies, with its half second. A step of 0.25 is half of
    // that: 15 + 0.5 * (25 - 15) = 20, where the default blend would have reached 17.5.
    loop.Step(0.25f);
    EXPECT_NEAR(X(), 20, 1e-3f);
    loop.Step(0.25f);
    EXPECT_EQ(X(), 25);
    EXPECT_FALSE(brain->IsBlending());
}

TEST_F(VirtualCameras, FollowAndLookWhereTheyAreTold) {
    const auto hero = NewNode("Hero");
    hero->SetPosition({1, 0, 0});
    hero->SetLocalEuler({0, 90, 0});
    const auto view = Add("View", 5);
    view->offset = {0, 0, -4};
    struct Case {
        VirtualCamera::Body body;
        glm::vec3 position, forward;
    };
    // The hero is turned by 90 degrees and faces along x. Follows adds the offset along the axes
    // of the world, (1, 0, 0) + (0, 0, -4). Rides turns it with the hero into (-4, 0, 0), which
    // gives (-3, 0, 0), and looks where the hero looks.
    for (const Case& expected : {Case{VirtualCamera::Body::Stays, {5, 0, 0}, {0, 0, 1}},
                                 Case{VirtualCamera::Body::Follows, {1, 0, -4}, {0, 0, 1}},
                                 Case{VirtualCamera::Body::Rides, {-3, 0, 0}, {1, 0, 0}}}) {
        view->body = expected.body;
        view->follow = hero;
        view->lookAt = nullptr;
        ExpectNear(view->View().position, expected.position);
        ExpectNear(view->View().rotation * glm::vec3(0, 0, 1), expected.forward);
        // A target to look at replaces the rotation of each body but leaves its position.
        view->lookAt = hero;
        ExpectNear(view->View().rotation * glm::vec3(0, 0, 1), Normalized(hero->Position() - expected.position));
        // With nobody to follow, each body falls back to the place of its own node.
        view->follow = nullptr;
        ExpectNear(view->View().position, {5, 0, 0});
    }
}

TEST_F(VirtualCameras, AListBeginsAnewAndStaysWithItsLast) {
    const auto node = NewNode("List");
    node->SetActive(false);
    const auto list = node->Add<CameraList>();
    list->entries = {{Add("A", 10, node), {}, 1},
                     {nullptr, {}, 100},
                     {Add("B", 20, node), {CameraBlend::Style::Linear, 1}, 1},
                     {Add("C", 30, node), {CameraBlend::Style::Cut}, 1}};
    for (int round = 0; round < 2; ++round) {
        node->SetActive(true);
        // The samples lie 0.5 seconds apart. A holds for one second, the entry without a camera
        // takes no time despite its 100, B blends from second 1 to 2 and holds until 3, and C cuts
        // in and stays. The hold therefore counts from the end of the blend.
        for (const float x : {10, 10, 10, 15, 20, 20, 30, 30}) {
            brain->UpdateNow();
            EXPECT_NEAR(X(), x, 1e-3f);
            for (int i = 0; i < 2; ++i) loop.Step(0.25f);
        }
        node->SetActive(false);
        loop.Step(0.1f);
    }
}

TEST_F(VirtualCameras, ACartRidesToTheEndOfItsPath) {
    const auto way = NewNode("Way");
    way->SetPosition({0, 1, 0});
    const auto path = way->Add<CameraPath>();
    path->SetPoints({{0, 0, 0}, {0, 0, 4}, {0, 0, 12}});
    const auto cart = NewNode("Cart")->Add<CameraCart>();
    EXPECT_TRUE(cart->CheckOver());  // no path
    cart->path = path;
    struct Case {
        CameraPath::Unit unit;
        float speed, length;
    };
    // The points lie 4 and 8 apart, 12 in all. One second brings the cart 6 metres, half of the
    // whole, or one point further, which is z = 4. After 2.2 seconds each unit has run past its
    // length, and the cart stops at z = 12.
    for (const Case& each : {Case{CameraPath::Unit::Metres, 6, 12},
                             {CameraPath::Unit::Share, 0.5f, 1},
                             {CameraPath::Unit::Points, 1, 2}}) {
        cart->unit = each.unit;
        cart->speed = each.speed;
        cart->position = 0;
        EXPECT_NEAR(path->Length(each.unit), each.length, 1e-3f);
        for (int i = 0; i < 5; ++i) {
            EXPECT_FALSE(cart->CheckOver());
            loop.Step(0.2f);
        }
        ExpectNear(cart->GetNode().Position(), {0, 1, each.unit == CameraPath::Unit::Points ? 4 : 6});
        ExpectNear(cart->GetNode().Forward(), {0, 0, 1});
        for (int i = 0; i < 6; ++i) loop.Step(0.2f);
        EXPECT_TRUE(cart->CheckOver());
        ExpectNear(cart->GetNode().Position(), {0, 1, 12});
    }
    // A closed path has no end to arrive at: a share of -0.25 wraps round to 0.75, and the way
    // back to the first point doubles the length to about 24.
    path->SetClosed(true);
    cart->unit = CameraPath::Unit::Share;
    EXPECT_FALSE(cart->CheckOver());
    EXPECT_NEAR(path->InRange(-0.25f, cart->unit), 0.75f, 1e-5f);
    EXPECT_NEAR(path->Length(CameraPath::Unit::Metres), 24, 1);
}

TEST_F(VirtualCameras, StandInTemplates) {
    const auto source = ReadTemplate(R"({"name": "Intro", "components": [
        {"CameraList": {"entries": [{"camera": "Intro/View", "hold": 2, "blend": {"style": "HardOut", "time": 1}}]}}],
        "children": [{"name": "View", "components": [{"VirtualCamera": {"body": "Rides", "follow": "Intro/Cart"}}]},
            {"name": "Cart", "components": [{"CameraCart": {"path": "Intro/Way", "speed": 1}}]},
            {"name": "Way", "components": [{"CameraPath": {"points": [[0, 0, 3], [0, 0, 5]]}}]}]})",
                                     "Intro.prefab", {});
    Instantiate(source->Root());
    // The references begin with Intro, yet the instance is called Intro(Clone), so they must lead
    // to its own children. View rides on the cart, which stands at the first point of the path.
    // Shown() gives the list on the root and not the View inside it.
    brain->UpdateNow();
    ExpectNear(camera->GetNode().Position(), {0, 0, 3});
    EXPECT_EQ(brain->Shown()->GetNode().Name(), "Intro(Clone)");
}

}  // namespace
