/*
 * Checks the drawers that show and edit the built-in components of a node. A test adds a component
 * to the crate, hands Draw a function that draws it, and then taps and types through the tester.
 * Controls are found by the text of a label and a count from there, so the order of the controls
 * in a row matters to these tests. The result is read back from the component itself or from the
 * texts on the screen.
 */
#include "client/inspector/Drawers.h"

#include <gmock/gmock.h>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/TextureViewer.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshCollider.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/render/VideoPlayer.h"
#include "engine/widget/RectTransform.h"
#include "tests/client/inspector/Shown.h"

using namespace engine;
using namespace client;

namespace {

class Drawers : public Shown {
protected:
    // The base class and the members below are ready before this body runs, so the viewers are
    // added before the types are registered.
    Drawers() : Shown({1000, 900}, {0, 0, 1000, 900}) {
        RegisterPhysicsTypes(Types::All());
        RegisterRenderTypes(Types::All());
    }
    template <class T>
    Ref<T> AddViewer() {
        // Uses the node of the base class, which exists by the time the members are initialised. A
        // viewer starts disabled and is handed to the drawers that need one.
        const auto viewer = node->Add<T>();
        viewer->SetEnabled(false);
        return viewer;
    }
    /// Opens the list of a row and takes one of its entries.
    void Choose(const std::string& row, const std::string& entry) {
        // The entries can only be found once the list is open, hence two taps in this order.
        tester.TapAfter(row);
        tester.Tap(entry);
    }

    Ref<Node> crate = NewNode("crate");
    Ref<ColorViewer> colors = AddViewer<ColorViewer>();
    Ref<TextureViewer> textures = AddViewer<TextureViewer>();
    Ref<MaterialViewer> materials = AddViewer<MaterialViewer>();
};

// The rotation is kept as a quaternion, and turning it into angles and back loses a little. Near a
// pitch of 90 degrees the angles are least stable. The drawer must therefore write nothing while
// nobody edits, and the comparison is exact on purpose.
TEST_F(Drawers, ANodeTurnsOnlyWhenItsAnglesAreEdited) {
    crate->SetLocalEuler({89, 0, 25});
    const glm::quat before = crate->LocalRotation();
    Draw([&] { DrawTransformComponent(*crate); });
    tester.Step(10);
    EXPECT_EQ(crate->LocalRotation(), before);

    // Every axis has a letter and a field after the label, so 2 is x, 4 is y and 6 is z.
    tester.TypeAfter("Position", "7", 4);
    EXPECT_EQ(crate->LocalPosition(), glm::vec3(0, 7, 0));
    // A tap on the label itself resets the row, here to no rotation.
    tester.Tap("Rotation");
    EXPECT_EQ(crate->LocalRotation(), glm::quat(1, 0, 0, 0));
    // Each key already turns the node: "235" passes through 2 and 23. The field has to keep the
    // typed text although other angles could describe the same rotation. If it showed those
    // instead, the next key would be added to the wrong number.
    for (const auto& [field, text] : {std::pair{4, "235"}, {6, "105"}, {2, "-25"}, {2, "89.5"}}) {
        tester.TypeAfter("Rotation", std::string(1, text[0]), field);
        for (const char* next = text + 1; *next; ++next) tester.Type({*next});
        tester.Step();
        EXPECT_EQ(tester.After("Rotation", field).text, text);
    }
    tester.TypeAfter("Scale", "3", 6);
    EXPECT_EQ(crate->LocalScale(), glm::vec3(1, 1, 3));
    tester.Tap("Scale");
    EXPECT_EQ(crate->LocalScale(), glm::vec3(1));
}

// Unlike the transform drawer, this one edits the raw parts of the quaternion. The sixth control
// after the label is z, and the value is stored as typed, without being normalised.
TEST_F(Drawers, ARectangleHasSizeAnchorsAndTheFourNumbersOfItsRotation) {
    const auto rect = crate->Add<RectTransform>();
    Draw([&] { DrawRectTransformComponent(*rect); });
    tester.TypeAfter("Height", "40");
    EXPECT_EQ(rect->sizeDelta, glm::vec2(100, 40));
    tester.TypeAfter("Max", "1", 4);
    EXPECT_EQ(rect->anchorMax, glm::vec2(0.5f, 1));
    tester.TypeAfter("Rotation", "0.5", 6);
    // The constructor of glm takes w first, so the last number is z.
    EXPECT_EQ(crate->LocalRotation(), glm::quat(1, 0, 0, 0.5f));
    tester.Tap("Rotation");
    EXPECT_EQ(crate->LocalRotation(), glm::quat(1, 0, 0, 0));
}

TEST_F(Drawers, ARendererThrowsShadowsAsChosen) {
    const auto renderer = crate->Add<MeshRenderer>();
    Draw([&] { DrawRendererComponent(*renderer, *materials); });
    EXPECT_TRUE(tester.Shows("Anchor Override : null"));
    EXPECT_FALSE(tester.Shows("null material"));
    renderer->probeAnchor = crate;
    // Two of the three slots are empty. An empty slot has to get a row of its own instead of being
    // skipped or followed through a null pointer.
    renderer->SetSharedMaterials({nullptr, nullptr, std::make_shared<Material>(Shader::BuiltIn("Lit"))});
    tester.Step();
    EXPECT_TRUE(tester.Shows("Anchor Override : crate"));
    EXPECT_EQ(tester.Count("null material"), 2);
    EXPECT_TRUE(tester.Shows("Lit (Click to view)"));
    Choose("Cast Shadows", "ShadowsOnly");
    EXPECT_EQ(renderer->shadowCasting, ShadowCasting::ShadowsOnly);
    tester.TapAfter("Receive Shadows");
    EXPECT_FALSE(renderer->receivesShadows);
}

// Draws the colliders one after another and looks for labels that belong to their shape, and for
// labels of other shapes that must stay away.
TEST_F(Drawers, EachColliderShowsItsShape) {
    struct Case {
        Ref<Component> component;
        std::vector<std::string> shown, hidden;
    };
    // Kept by name because its bounds are looked at again after the loop.
    const auto shaped = crate->Add<MeshCollider>();
    // Bounds is among the expected labels only for the mesh and for the plain Collider2D, which
    // has no shape of its own to show.
    const Case cases[] = {
        {crate->Add<CharacterController>(), {"Slope Limit", "Height"}, {"Is Trigger", "Physic Material", "Direction"}},
        {crate->Add<BoxCollider>(), {"Is Trigger", "Size"}, {"Radius", "Bounds"}},
        {crate->Add<SphereCollider>(), {"Is Trigger", "Radius"}, {"Height", "Bounds"}},
        {crate->Add<CapsuleCollider>(), {"Is Trigger", "Direction"}, {"Slope Limit", "Bounds"}},
        {shaped, {"Is Trigger", "Mesh", "Bounds"}, {"Center"}},
        {crate->Add<BoxCollider2D>(), {"Use By Effector", "Auto Tiling", "Size", "Edge Radius"}, {"Bounds"}},
        {crate->Add<CapsuleCollider2D>(), {"Use By Effector", "Vertical"}, {"Bounds", "Radius"}},
        {crate->Add<CompositeCollider2D>(), {"Outlines", "Synchronous", "Vertex Distance"}, {"Bounds", "Size"}},
        {crate->Add<PolygonCollider2D>(), {"Use By Composite", "Offset"}, {"Bounds", "Edge Radius"}},
        {crate->Add<Collider2D>(), {"Use By Effector", "Bounds"}, {"Offset"}},
    };
    for (const Case& test : cases) {
        Draw([&] {
            // The flat colliders have their own drawer. The pointer cast gives null for the
            // others; the reference cast below throws if a component is no collider at all, so a
            // wrong entry in the table cannot pass unnoticed.
            if (auto* flat = dynamic_cast<Collider2D*>(test.component.Get()))
                DrawCollider2DComponent(*flat);
            else
                DrawColliderComponent(dynamic_cast<Collider&>(*test.component));
        });
        for (const std::string& label : test.shown)
            EXPECT_TRUE(tester.Shows(label)) << label << ", " << test.component->Description();
        for (const std::string& label : test.hidden)
            EXPECT_FALSE(tester.Shows(label)) << label << ", " << test.component->Description();
    }
    Draw([&] { DrawColliderComponent(*shaped); });
    EXPECT_EQ(tester.After("Bounds").text, "null");
    // Without a mesh there are no bounds. With the unit cube they have size 1 and their centre
    // follows the node to (1, 2, 3).
    shaped->mesh = Mesh::Cube();
    crate->SetPosition({1, 2, 3});
    tester.Step();
    EXPECT_EQ(tester.After("Bounds").text, "Center: (1, 2, 3), Size: (1, 1, 1)");
}

// The constraints are bits in one number, and a toggle may change only its own. 66 is 64 + 2. The
// second position toggle adds 4 for 70 and takes it away again; the third rotation toggle then
// removes 64 and leaves 2.
TEST_F(Drawers, BodiesFreezeAxisByAxis) {
    const auto body = crate->Add<Rigidbody>();
    body->constraints = 66;
    Draw([&] { DrawRigidbodyComponent(*body); });
    tester.TapAfter("Freeze Position", 2);
    EXPECT_EQ(body->constraints, 70);
    tester.TapAfter("Freeze Position", 2);
    EXPECT_EQ(body->constraints, 66);
    tester.TapAfter("Freeze Rotation", 3);
    EXPECT_EQ(body->constraints, 2);
    Choose("Interpolate", "Extrapolate");
    EXPECT_EQ(body->interpolation, BodyInterpolation::Extrapolate);
}

// While the mass is worked out automatically, typing into its row has no effect and the 1 stays.
// After the second tap the same typing counts.
TEST_F(Drawers, AMassThatFollowsFromTheCollidersStays) {
    const auto body = crate->Add<Rigidbody2D>();
    Draw([&] { DrawRigidbody2DComponent(*body); });
    tester.Tap("Use Auto Mass");
    tester.TypeAfter("Mass", "5");
    EXPECT_EQ(body->mass, 1);
    tester.Tap("Use Auto Mass");
    tester.TypeAfter("Mass", "5");
    EXPECT_EQ(body->mass, 5);
    tester.TapAfter("Freeze Rotation");
    // A flat body has a single toggle for rotation, stored as 4. In the constraints of the other
    // kind of body, 4 belongs to a position axis.
    EXPECT_EQ(body->constraints, 4);
}

// After a choice there is no extra step before the rows are checked, so they must already fit the
// new mode.
TEST_F(Drawers, RowsFollowTheModeInTheSamePass) {
    const auto camera = crate->Add<Camera>();
    Draw([&] { DrawCameraComponent(*camera, *colors, *textures); });
    EXPECT_TRUE(tester.Shows("Background"));
    Choose("Clear Flags", "Depth");
    EXPECT_FALSE(tester.Shows("Background"));
    tester.TypeAfter("Field Of View", "90");
    EXPECT_EQ(camera->fieldOfView, 90);
    tester.TypeAfter("W", "0.5");
    EXPECT_EQ(camera->viewport, (Rect{0, 0, 0.5f, 1}));

    const auto light = crate->Add<Light>();
    light->range = 12.5f;
    Draw([&] { DrawLightComponent(*light, *colors, *textures); });
    EXPECT_FALSE(tester.Shows("Range"));
    EXPECT_TRUE(tester.Shows("No Halo Attach On This GameObject"));
    Choose("Type", "Area");
    // For an area light the range is part of the label, to be read only. The spot light has a
    // plain label with the value beside it.
    EXPECT_TRUE(tester.Shows("Range : 12.5"));
    Choose("Type", "Spot");
    EXPECT_TRUE(tester.Shows("Range"));
    EXPECT_TRUE(tester.Shows("Spot Angle"));
    const auto halo = crate->Add<Halo>();
    // The halo was added after the last drawing, so a frame has to pass before its toggle can be
    // found.
    tester.Step();
    tester.TapAfter("Draw Halo");
    EXPECT_FALSE(halo->Enabled());

    const auto video = crate->Add<VideoPlayer>();
    Draw([&] { DrawVideoPlayerComponent(*video, *textures); });
    EXPECT_EQ(tester.After("Video Clip").text, "null");
    // The row for the address is looked for only after the source was switched to it.
    Choose("Source", "Url");
    tester.TypeAfter("URL", "a.mp4");
    EXPECT_EQ(video->url, "a.mp4");
}

// The source has no clip, and its settings can be edited all the same.
TEST_F(Drawers, ASoundChangesWhileItIsLookedAt) {
    const auto source = crate->Add<AudioSource>();
    Draw([&] { DrawAudioSource(*source); });
    EXPECT_EQ(tester.After("Audio Clip").text, "null");
    tester.Tap("Mute");
    EXPECT_TRUE(source->mute);
    tester.TypeAfter("Priority", "7");
    EXPECT_EQ(source->priority, 7);
    tester.TypeAfter("Stereo Pan", "-0.5");
    EXPECT_EQ(source->stereoPan, -0.5f);
}

}  // namespace
