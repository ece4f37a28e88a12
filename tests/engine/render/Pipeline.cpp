/*
 * Draws small scenes on the stage and checks what the render pipeline does with them: the order of
 * its callbacks and passes, overlays, volumes, textures of the scene and the way it gets over
 * errors. A test sets up cameras, squares and passes, steps the loop once for each frame, and then
 * looks at single pixels, at the trace text or at the shared list of calls. Components, pipeline
 * callbacks and passes write to that list while a frame runs.
 */
#include <SDL.h>
#include <gmock/gmock.h>

#include <csignal>

#include "engine/render/CameraPipelineData.h"
#include "engine/render/Tonemapping.h"
#include "tests/engine/render/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
// Outlives the single test, so the constructor of Pipeline empties it; otherwise the entries of an
// earlier test would show up in the next.
std::vector<std::string> calls;

/// Notes what the pipeline tells the components of a renderer's node.
class Witness : public Component {
public:
    // May stay empty. It runs inside the camera's frame, after the call was noted, so a test can
    // change or destroy things while the pipeline is at work.
    std::function<void(Camera&)> onRender;

protected:
    void OnWillRender(Camera& camera) override {
        calls.push_back("render " + camera.GetNode().Name());
        if (onRender) onRender(camera);
    }
    void OnBecameVisible() override { calls.push_back("visible"); }
    void OnBecameInvisible() override { calls.push_back("invisible"); }

private:
    BOOST_DESCRIBE_CLASS(Witness, (Component), (), (), ())
};

class Pipeline : public Stage {
protected:
    explicit Pipeline(DeviceKind kind = DeviceKind::Headless) : Stage(kind) { calls.clear(); }

    /// A camera that draws over the main one.
    Ref<Camera> AddOverlay(const std::string& name, std::uint32_t mask) {
        const auto overlay = AddCamera(name);
        overlay->cullingMask = mask;
        const auto data = overlay->GetNode().Add<CameraPipelineData>();
        data->cameraType = CameraType::Overlay;
        // The data is added only when the main camera has none yet, so a test may call this
        // several times and each overlay goes to the end of the same stack.
        camera->GetNode().GetOrAdd<CameraPipelineData>()->cameraStack.push_back(overlay);
        return overlay;
    }
};

// For tests that look at calls and traces but never at a pixel: the Null device takes the place of
// the headless one.
class PipelineWithoutPixels : public Pipeline {
protected:
    PipelineWithoutPixels() : Pipeline(DeviceKind::Null) {}
};

TEST_F(PipelineWithoutPixels, TellsInOrderAndTracesEachPass) {
    AddSquare({20, 20, 0}, 10, Red)->GetNode().Add<Witness>();
    AddSquare({40, 20, 0}, 10, Red, "Blended")->GetNode().SetLayer(5);
    AddOverlay("Top", 1 << 5);
    // The main camera skips layer 5 and the overlay shows nothing else, so each square belongs to
    // just one camera. That is why the trace counts one opaque draw for Main and one transparent
    // draw for Top.
    camera->cullingMask = ~(1u << 5);
    RenderPipeline& pipeline = display.Pipeline();
    pipeline.onBeginFrame.Add(this,
                              [](const auto& cameras) { calls.push_back("frame " + std::to_string(cameras.size())); });
    pipeline.onBeginCamera.Add(this, [](Camera& begun) { calls.push_back("begin " + begun.GetNode().Name()); });
    pipeline.onEndCamera.Add(this, [](Camera& ended) { calls.push_back("end " + ended.GetNode().Name()); });
    pipeline.onEndFrame.Add(this, [](const auto&) { calls.push_back("done"); });
    loop.Step();
    // Both cameras count in the frame, but only the first square has a witness, so Top adds no
    // render entry. Becoming visible is told before the first render call.
    EXPECT_THAT(calls, ElementsAre("frame 2", "begin Main", "visible", "render Main", "end Main", "begin Top",
                                   "end Top", "done"));
    EXPECT_EQ(pipeline.TraceText(),
              "Main: Opaques 250 -> Screen (1)\n"
              "Main: Skybox 400 -> Screen (0)\n"
              "Main: Transparents 450 -> Screen (0)\n"
              "Main: Post 550 -> Screen (0)\n"
              "Top: Opaques 250 -> Screen (0)\n"
              "Top: Skybox 400 -> Screen (0)\n"
              "Top: Transparents 450 -> Screen (1)\n"
              "Top: Post 550 -> Screen (0)\n");
}

TEST_F(PipelineWithoutPixels, LetsASignalEndTheProgram) {
    // The statement runs in a process of its own. SDL can turn SIGTERM into a quit event, with
    // which the process would live on; dying by the signal itself proves that this does not
    // happen.
    EXPECT_EXIT((SDL_InitSubSystem(SDL_INIT_SENSOR), raise(SIGTERM)), testing::KilledBySignal(SIGTERM), "");
}

TEST_F(PipelineWithoutPixels, ComponentsHearWhenNoCameraSeesThemAnyMore) {
    const auto square = AddSquare({20, 20, 0}, 10, Red);
    // A disabled component gets no render call but still hears about its visibility, so the two
    // entries below are all that three frames leave.
    square->GetNode().Add<Witness>()->SetEnabled(false);
    loop.Step();
    // The square now reaches from x = -25 to -15, wholly to the left of the screen. The second
    // step after this shows that the news comes only once.
    square->GetNode().SetLocalPosition({-20, 20, 0});
    loop.Step();
    loop.Step();
    EXPECT_THAT(calls, ElementsAre("visible", "invisible"));
}

TEST_F(Pipeline, NothingStaysOnTheScreenWithoutACamera) {
    camera->background = Red;
    EXPECT_EQ(Draw().At(160, 90), ByteColor(255, 0, 0));
    camera->GetNode().SetActive(false);
    EXPECT_EQ(Draw().At(160, 90), ByteColor(0, 0, 0));
}

TEST_F(Pipeline, CallbacksOfARendererChangeTheSameFrame) {
    const auto square = AddSquare({20, 20, 0}, 10, Red, "Blended");
    AddSquare({20, 20, 0}, 10, Green, "Blended")->SharedMaterial()->SetQueue(3005);
    // Both squares cover the same place and the higher queue is drawn later. Red wins with 3006
    // over 3005 only if the pipeline reads the queues after this callback.
    square->GetNode().Add<Witness>()->onRender = [=](Camera&) { square->SharedMaterial()->SetQueue(3006); };
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
}

TEST_F(Pipeline, ANestedCameraLeavesTheOuterOneAlone) {
    const auto target = std::make_shared<RenderTexture>(32, 18, 24);
    const auto inner = AddCamera("Inner");
    // Keeps the loop from drawing this camera by itself; only the nested call below renders it.
    inner->SetEnabled(false);
    inner->targetTexture = target;
    inner->background = Blue;
    const auto square = AddSquare({20, 20, 0}, 20, Red);
    AddSquare({300, 170, 0}, 20, Green);
    square->GetNode().Add<Witness>()->onRender = [&](Camera& outer) {
        // The inner camera sees the same square and calls this too. Without the check of the name
        // it would render itself again and again.
        if (outer.GetNode().Name() == "Main") display.Pipeline().RenderSingle(*inner);
    };
    int begun = 0;
    display.Pipeline().onBeginCamera.Add(this, [&](Camera&) { ++begun; });
    const Picture picture = Draw();
    // RenderSingle tells nobody that a camera begins, so only the main camera counts.
    EXPECT_EQ(begun, 1);
    EXPECT_EQ(picture.At(20, 20), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(300, 170), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(100, 100), ByteColor(0, 0, 0));
    const Picture seen = target->Read();
    // The texture has a tenth of the screen's size in both directions, so the square around (20,
    // 20) lies around (2, 2) here, and the one around (300, 170) around (30, 17).
    EXPECT_EQ(seen.At(2, 2), ByteColor(255, 0, 0));
    EXPECT_EQ(seen.At(30, 17), ByteColor(0, 255, 0));
    EXPECT_EQ(seen.At(16, 9), ByteColor(0, 0, 255));
}

TEST_F(Pipeline, OverlaysKeepThePictureAndOnlyTheirLayersShow) {
    AddSquare({20, 20, 0}, 10, Red);
    // Farther away, and still on top.
    AddSquare({20, 20, 50}, 4, Green)->GetNode().SetLayer(5);
    camera->cullingMask = ~(1u << 5);
    AddOverlay("Top", 1 << 5);
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 20), ByteColor(0, 255, 0));
    // The green square covers 18 to 22 and the red one 15 to 25, so at 16 the picture of the main
    // camera must still be there.
    EXPECT_EQ(picture.At(16, 20), ByteColor(255, 0, 0));
}

TEST_F(Pipeline, ACameraThatIsDestroyedBeforeItDrawsTakesNothingElseAway) {
    AddSquare({20, 20, 0}, 10, Red);
    const auto trigger = AddSquare({40, 20, 0}, 10, Green);
    trigger->GetNode().SetLayer(5);
    // The trigger is on layer 5, which the main camera leaves out, so only an overlay can set off
    // its witness.
    const auto witness = trigger->GetNode().Add<Witness>();
    camera->cullingMask = ~(1u << 5);
    const auto destroy = [](Camera& drawn) {
        if (drawn.GetNode().Name() == "Top") DestroyNow(drawn);
    };
    // The overlay dies once as it begins and once later, when its renderers are told. The stack is
    // not tidied here, so in the second turn it still lists the first, dead overlay.
    for (const bool isBegun : {true, false}) {
        const auto overlay = AddOverlay("Top", 1 << 5);
        if (isBegun)
            display.Pipeline().onBeginCamera.Add(this, destroy);
        else
            witness->onRender = destroy;
        EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0)) << isBegun;
        // A reference turns false as soon as its object is destroyed, which proves that the
        // callback really ran.
        EXPECT_FALSE(overlay);
        display.Pipeline().onBeginCamera.Remove(this);
    }
    // Without the base camera the last frame stays once more.
    AddOverlay("Last", 1 << 5);
    // The base camera begins first, so it goes together with its node before it has drawn
    // anything.
    display.Pipeline().onBeginCamera.Add(this, [](Camera& drawn) { DestroyNow(drawn.GetNode()); });
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
}

TEST_F(Pipeline, CamerasFillTheirPartOfTheScreen) {
    camera->viewport = {0, 0, 0.5f, 1};
    camera->background = Red;
    const auto right = AddCamera("Right");
    right->viewport = {0.5f, 0, 0.5f, 1};
    right->background = Green;
    // Keeps what is there.
    const auto last = AddCamera("Last");
    last->viewport = right->viewport;
    last->clear = Camera::Clear::Depth;
    const Picture picture = Draw();
    // Half of 320 is 160, so 159 is the last column of the left camera and 160 the first of the
    // right one. The third camera clears only depth and leaves the green.
    EXPECT_EQ(picture.At(159, 90), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(160, 90), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(319, 90), ByteColor(0, 255, 0));
}

TEST_F(Pipeline, VolumesBlendByPriorityAndWeight) {
    const auto add = [](int layer, float priority, float weight, float aces) {
        const auto node = NewNode("Volume");
        node->SetLayer(layer);
        const auto volume = node->Add<Volume>();
        volume->priority = priority;
        volume->weight = weight;
        volume->Profile()->Add<Tonemapping>()->ACESWeight.Override(aces);
        return volume;
    };
    const auto first = add(0, 1, 1, 0.2f);
    add(0, 2, 0.5f, 0.6f);
    add(3, 9, 1, 0.9f);
    VolumeStack stack;
    stack.Update({}, 1);
    // Volumes are applied by rising priority: the first sets 0.2, the second goes half the way to
    // 0.6, which gives 0.4. The third is on layer 3, outside the mask 1, and does not count.
    EXPECT_FLOAT_EQ(stack.Get<Tonemapping>().ACESWeight.value, 0.4f);
    EXPECT_EQ(stack.Get<Tonemapping>().mode.value, TonemappingMode::None);
    first->Profile()->Add<Tonemapping>()->mode.Override(TonemappingMode::ACES);
    // The mask is now 9 and lets layer 3 in. Its volume has the highest priority and full weight,
    // so 0.9 replaces what came before.
    stack.Update({}, 1 | 1 << 3);
    EXPECT_FLOAT_EQ(stack.Get<Tonemapping>().ACESWeight.value, 0.9f);
    EXPECT_TRUE(stack.Get<Tonemapping>().IsActive());
    // The switch is static and holds for all stacks, so it has to be put back for the tests that
    // follow.
    Tonemapping::freeze = true;
    EXPECT_FALSE(stack.Get<Tonemapping>().IsActive());
    Tonemapping::freeze = false;

    // Halfway from 350 to 10 degrees is 0 by the short way, where plain averaging would give 180.
    EulerParameter turn({0, 350, 0}), other({0, 10, 0});
    turn.Blend(other, 0.5f);
    // The result may be 0, 360 or a trace below either. Adding 1 first keeps the remainder away
    // from the jump at 360.
    EXPECT_NEAR(std::fmod(turn.value.y + 1, 360), 1, 1e-3);
}

TEST_F(Pipeline, VolumesWithABoxFadeWithTheDistance) {
    const auto node = NewNode("Volume");
    node->SetLocalPosition({10, 0, 0});
    node->SetLocalScale(glm::vec3(2));
    const auto volume = node->Add<Volume>();
    volume->isGlobal = false;
    volume->size = {4, 1, 1};
    volume->blendDistance = 2;
    volume->weight = 0.5f;
    // The box is 4 x 2 = 8 wide and reaches from 6 to 14. At 13 the full 0.5 holds, at 15 half of
    // the fading distance of 2 is used up, and at 16 and at 3 nothing is left.
    for (const auto& [x, weight] : {std::pair(13, 0.5f), {15, 0.25f}, {16, 0.0f}, {3, 0.0f}})
        EXPECT_FLOAT_EQ(volume->WeightAt({x, 0, 0}), weight) << x;
    volume->blendDistance = 0;
    // Half the height is 1, so this point lies exactly on the face and still counts as inside,
    // even with no distance to fade over.
    EXPECT_FLOAT_EQ(volume->WeightAt({13, 1, 0}), 0.5f);
    EXPECT_FLOAT_EQ(volume->WeightAt({15, 0, 0}), 0);
    volume->Profile()->Add<Tonemapping>()->ACESWeight.Override(0);
    VolumeStack stack;
    stack.Update({10, 0, 0}, 1);
    // The value starts at 1, as the last check shows outside the box, and half the weight brings
    // it halfway to 0.
    EXPECT_FLOAT_EQ(stack.Get<Tonemapping>().ACESWeight.value, 0.5f);
    stack.Update({20, 0, 0}, 1);
    EXPECT_FLOAT_EQ(stack.Get<Tonemapping>().ACESWeight.value, 1);
}

TEST_F(Pipeline, ShadersSeeTheSceneBehindThemAndTheGlobalSwitches) {
    const auto add = [&](glm::vec3 place, const std::string& result) {
        AddSquare(place, 10, Red)
            ->SetSharedMaterial(std::make_shared<Material>(Shader::Parse(
                "@queue 3000\n@pass Forward\n@vertex\nvoid main() { gl_Position = ClipPosition(); }\n@fragment\n"
                "uniform sampler2D _SceneColor, _SceneDepth;\n"
                "void main() { vec2 at = gl_FragCoord.xy * _Screen.zw; outColor = " +
                    result + "; }",
                "Glass")));
    };
    // In the middle between the near and the far plane.
    AddSquare({100, 100, 490.15f}, 90, Red);
    // The swizzle moves red to the blue channel. A blue square therefore proves that the shader
    // read the red one behind it and did not merely draw a color of its own.
    add({80, 100, 0}, "texture(_SceneColor, at).gbra");
    add({100, 100, 0}, "vec4(vec3(texture(_SceneDepth, at).r), 1.0)");
    // The first switch follows the fog setting and the second carries the number of pixel lights,
    // which comes out as the byte 3 after the division by 255.
    add({120, 100, 0}, "vec4(_Switches.x, _Switches.y / 255.0, 0.0, 1.0)");
    display.Pipeline().settings.pixelLightCount = 3;
    EXPECT_EQ(Draw().At(120, 100), ByteColor(255, 3, 0));

    const auto data = camera->GetNode().Add<CameraPipelineData>();
    data->requiresColorTexture = data->requiresDepthTexture = true;
    display.Pipeline().settings.fog = false;
    // The second time with textures that were used before.
    for (int i = 0; i < 2; ++i) {
        const Picture picture = Draw();
        EXPECT_EQ(picture.At(80, 100), ByteColor(0, 0, 255));
        // Depth grows evenly with distance in an orthographic view, so the middle between the
        // planes reads as 0.5, or 127.5 of 255.
        EXPECT_NEAR(picture.At(100, 100).r, 127.5, 1);
        EXPECT_EQ(picture.At(120, 100), ByteColor(0, 3, 0));
    }
    EXPECT_THAT(display.Pipeline().TraceText(), testing::HasSubstr("Main: SceneCopies 425 -> Screen (0)"));
    // The camera still asks for both textures, but without any renderer the pass that copies them
    // has to drop out.
    for (const auto& renderer : loop.GetWorld().FindAll<MeshRenderer>()) renderer->SetEnabled(false);
    Draw();
    EXPECT_THAT(display.Pipeline().TraceText(), testing::Not(testing::HasSubstr("SceneCopies"))) << "nobody reads them";
}

TEST_F(Pipeline, TheLastCameraBringsBrightColorsDown) {
    camera->background = {0.5f, 0.5f, 0.5f, 1};
    const auto data = camera->GetNode().Add<CameraPipelineData>();
    data->renderPostProcessing = true;
    const auto tone = NewNode("Volume")->Add<Volume>()->Profile()->Add<Tonemapping>();
    // The volume is there but its mode is not set yet, so 0.5 passes unchanged and is rounded to
    // 128.
    EXPECT_EQ(Draw().At(5, 5), ByteColor(128, 128, 128));
    tone->mode.Override(TonemappingMode::ACES);
    // 0.5 (2.51 x 0.5 + 0.03) / (0.5 (2.43 x 0.5 + 0.59) + 0.14) = 0.6163
    EXPECT_NEAR(Draw().At(5, 5).r, 157, 1);
    tone->ACESWeight.Override(0.5f);
    // Half the weight lies halfway between 0.5 and 0.6163: 0.558 x 255 = 142.
    EXPECT_NEAR(Draw().At(5, 5).r, 142, 1);
}

TEST_F(Pipeline, HalfResolutionIsScaledUpBeforeTheOverlay) {
    AddSquare({160, 90, 0}, 40, Red);
    // The square reaches from 19 to 22 and fills the pixels 19, 20 and 21. At half the size a
    // pixel covers two columns that begin at an even number, so the edge at 19 would be lost.
    AddSquare({20.5f, 20.5f, 0}, 3, Green)->GetNode().SetLayer(5);
    camera->cullingMask = ~(1u << 5);
    const auto overlay = AddOverlay("Top", 1 << 5);
    // AddOverlay has already given the main camera its data, so it is fetched here and not added.
    const auto data = camera->GetNode().Get<CameraPipelineData>();
    data->m_ResolutionType = CameraResolutionType::Half;
    data->m_HalfWidth = 160;
    data->m_HalfHeight = 90;
    overlay->GetNode().Get<CameraPipelineData>()->m_ResolutionType = CameraResolutionType::Full;
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(160, 90), ByteColor(255, 0, 0));
    // Three whole pixels, which half the size could not show.
    EXPECT_EQ(picture.At(18, 20), ByteColor(0, 0, 0));
    EXPECT_EQ(picture.At(19, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(21, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(22, 20), ByteColor(0, 0, 0));
    // The base camera draws into one target and the overlay into another, which is how the two can
    // differ in size within a single stack.
    EXPECT_THAT(display.Pipeline().TraceText(), testing::HasSubstr("Main: Opaques 250 -> Color (1)"));
    EXPECT_THAT(display.Pipeline().TraceText(), testing::HasSubstr("Top: Opaques 250 -> Color2D (1)"));
}

/// Fills a small square of the target that it is given, or of the camera's.
class StampPass : public RenderPass {
public:
    StampPass(std::string name, int event, Color color) : RenderPass(std::move(name), event), mColor(color) {}
    // May stay empty; then the pass draws into the target that is set when its turn comes.
    std::function<std::shared_ptr<Texture>(RenderingData&)> target;

    void Configure(RenderContext& context, RenderingData& data) override {
        if (target) context.SetTarget(target(data), data.targets.depth2D);
    }
    void Execute(RenderContext& context, RenderingData&) override {
        // The clear fills only the scissor rectangle, so the stamp is 4 x 4 pixels of whatever
        // target is set, large or small.
        context.SetScissor(Rect{0, 0, 4, 4});
        context.Clear(mColor, false);
    }
    void Cleanup() override { calls.push_back("clean " + Name()); }

private:
    Color mColor;
};

// Hands its passes to the renderer in the order of the list. It keeps plain pointers, so the
// passes, which the tests hold as local variables, have to live until the last frame is drawn.
class StampFeature : public RenderFeature {
public:
    std::vector<RenderPass*> passes;
    void AddRenderPasses(ForwardRenderer& renderer, RenderingData&) override {
        for (RenderPass* pass : passes) renderer.Enqueue(*pass);
    }
};

/// Does whatever the test wants.
class FreePass : public RenderPass {
public:
    FreePass(int event, std::function<void(RenderContext&)> work) : RenderPass("Free", event), mWork(std::move(work)) {}
    void Execute(RenderContext& context, RenderingData&) override { mWork(context); }

private:
    std::function<void(RenderContext&)> mWork;
};

TEST_F(Pipeline, PassesPutBackWhatTheyChangeButTheCameraThatTheyHandOn) {
    const auto upset = [](RenderContext& context) {
        context.SetScissor(Rect{0, 0, 1, 1});
        context.SetViewport({0, 0, 1, 1});
        context.SetInvertedWinding(true);
        // The scale of 2 in the view matrix is the mark by which a later pass can tell whether it
        // got this camera or the usual one with 1.
        context.SetCamera(glm::mat4(2), glm::mat4(3));
    };
    std::vector<float> scales;
    const auto note = [&](RenderContext& context) { scales.push_back(context.View()[0][0]); };
    FreePass early(50, upset), late(450, upset), next(450, note), last(450, note);
    const auto feature = std::make_shared<StampFeature>();
    // The three passes at 450 run in the order in which they are listed, so next directly follows
    // late, and last follows next.
    feature->passes = {&early, &late, &next, &last};
    display.Pipeline().DefaultRenderer().features.push_back(feature);
    late.handsOnCamera = true;
    AddSquare({20, 20, 0}, 10, Red);
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
    // Next still sees the camera that late hands on. It hands on nothing itself, so last is back
    // at the usual one. The exchange empties the list for the part below.
    EXPECT_THAT(std::exchange(scales, {}), ElementsAre(2, 1));

    // A failing pass hands on nothing.
    FreePass broken(450, [&](RenderContext& context) {
        // The state is changed before the error is thrown, so the pipeline has to put it back on
        // the way of the exception too.
        upset(context);
        throw std::runtime_error("broken");
    });
    broken.handsOnCamera = true;
    feature->passes = {&broken, &next};
    Draw();
    EXPECT_THAT(scales, ElementsAre(1));

    // The next frame begins as always, whatever the last pass does.
    FreePass end(RenderEvent::AfterRendering, upset);
    for (FreePass* pass : {&end, &broken}) {
        pass->event = RenderEvent::AfterRendering;
        feature->passes = {pass};
        for (int frame = 0; frame < 2; ++frame) EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0)) << pass->Name();
    }
}

/// Fails at every question.
class BrokenRenderer : public MeshRenderer {
public:
    // While false, the renderer already fails when asked for its bounds. With true it gets past
    // that question, and the later ones fail.
    bool isSeen = false;
    void GetReady() override { throw std::runtime_error("ready"); }
    const Bounds& WorldBounds() const override {
        return isSeen ? MeshRenderer::WorldBounds() : throw std::runtime_error("bounds");
    }
    const Mesh* ShownMesh() const override { throw std::runtime_error("mesh"); }

private:
    BOOST_DESCRIBE_CLASS(BrokenRenderer, (MeshRenderer), (), (), ())
};

TEST_F(Pipeline, OneErrorTakesOnlyWhatCausedIt) {
    class BrokenFeature : public RenderFeature {
        void AddRenderPasses(ForwardRenderer&, RenderingData&) override { throw std::runtime_error("feature"); }
    };
    display.Pipeline().DefaultRenderer().features.push_back(std::make_shared<BrokenFeature>());
    // It shares the node with a healthy red square, so the red pixel below proves that an error
    // does not even take the neighbor on the same node.
    const auto broken = AddSquare({20, 20, 0}, 10, Red)->GetNode().Add<BrokenRenderer>();
    broken->mesh = Mesh::Quad();
    broken->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Unlit")));
    AddSquare({40, 20, 0}, 10, Green);
    int ended = 0;
    display.Pipeline().onEndCamera.Add(this, [&](Camera&) { ++ended; });
    for (const bool isSeen : {false, true}) {
        broken->isSeen = isSeen;
        const Picture picture = Draw();
        EXPECT_EQ(picture.At(20, 20), ByteColor(255, 0, 0));
        EXPECT_EQ(picture.At(40, 20), ByteColor(0, 255, 0));
    }
    // The end of the camera is told in both frames, although the feature and the renderer threw.
    EXPECT_EQ(ended, 2);
}

TEST_F(Pipeline, FeaturesAddPassesToTheRendererThatACameraNames) {
    StampPass first("First", 450, Red), second("Second", 450, Green), early("Early", 50, Blue),
        late("Late", 1000, Blue);
    // Takes the stamp past the camera's own target; the trace names this one Screen.
    late.target = [](RenderingData& data) { return data.targets.color2D; };
    const auto feature = std::make_shared<StampFeature>();
    // The list is out of order on purpose. Passes are sorted by their event, and at the same event
    // First stays before Second as listed, both ahead of the transparents.
    feature->passes = {&first, &late, &second, &early};
    ForwardRendererConfig config;
    // With empty masks this renderer draws no squares. The zeros in the trace and the black pixel
    // at (100, 100) show that it was used in place of the default one.
    config.opaqueLayerMask = config.transparentLayerMask = 0;
    const auto renderer = std::make_shared<ForwardRenderer>(config);
    renderer->features.push_back(feature);

    AddSquare({100, 100, 0}, 20, Red);
    const auto data = camera->GetNode().Add<CameraPipelineData>();
    data->m_OverrideRenderer = renderer;
    data->renderPostProcessing = true;
    const auto tone = NewNode("Volume")->Add<Volume>()->Profile()->Add<Tonemapping>();
    tone->mode.Override(TonemappingMode::ACES);
    // A weight of 0 mixes in nothing of the curve, so the stamps keep their exact colors although
    // a mode is set.
    tone->ACESWeight.Override(0);
    data->m_ResolutionType = CameraResolutionType::All;
    data->m_HalfWidth = 160;
    data->m_HalfHeight = 90;
    ByteColor captured;
    // The texture is read within the callback, which comes before the late pass: the corner is
    // still green.
    display.Pipeline().onCapture.Add(
        this, [&](Camera&, const std::shared_ptr<Texture>& color) { captured = color->Read().At(1, 1); });
    const Picture picture = Draw();
    EXPECT_EQ(display.Pipeline().TraceText(),
              "Main: Early 50 -> Color (0)\n"
              "Main: Opaques 250 -> Color (0)\n"
              "Main: Skybox 400 -> Color (0)\n"
              "Main: First 450 -> Color (0)\n"
              "Main: Second 450 -> Color (0)\n"
              "Main: Transparents 450 -> Color (0)\n"
              "Main: Post 550 -> Color (0)\n"
              "Main: Late 1000 -> Screen (0)\n");
    EXPECT_THAT(calls, ElementsAre("clean Early", "clean First", "clean Second", "clean Late"));
    EXPECT_EQ(captured, ByteColor(0, 255, 0));
    // The late stamp is small and blue, the one before the post effects was scaled up.
    EXPECT_EQ(picture.At(1, 1), ByteColor(0, 0, 255));
    // Four pixels at half the size become eight on the screen, so (5, 5) is green just beyond the
    // blue stamp, which ends at 4.
    EXPECT_EQ(picture.At(5, 5), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(100, 100), ByteColor(0, 0, 0));

    feature->active = false;
    EXPECT_EQ(Draw().At(1, 1), ByteColor(0, 0, 0));
}

}  // namespace
