/*
 * Checks that 3D models, camera pictures and particle effects shown inside UI windows take their
 * proper place, load their templates and let go of them again. The tests share one fixture: it
 * registers the widgets, puts small templates into the bundles and has a Lua function note which
 * models ask to be filled. Components are mostly configured first and then driven by loop steps,
 * since much of their work is done in a step. Asset requests, held counts and log lines serve as
 * evidence beside the visible nodes.
 */
#include "client/core/GameSetting.h"
#include "client/objects/ObjManagerEx.h"
#include "client/widgets/Registration.h"
#include "client/widgets/UIEffects.h"
#include "client/widgets/UIPlayer.h"
#include "client/widgets/UIRenderTexture.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/RenderingLayers.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Models : public WithWindows {
protected:
    Models() {
        RegisterWidgets(Types::All());
        const auto settings = NewNode("Settings")->Add<GameSetting>();
        settings->assetBundleMode = false;
        settings->IsPrintTestLog = true;
        AddTemplate("Effect_/UI/Spark.prefab",
                    R"({"name": "Spark", "components": [{"ParticleSystem": {"prewarm": true, "startLifetime": [8, 8],
                        "startSize": [2, 2]}}]})");
        AddTemplate("Glow.prefab", R"({"name": "Glow", "components": [{"ParticleSystem": {}}]})");
        // Stands in for the game's script: a model that becomes active calls it with its object id
        // and its Index, and the note lets a test see how often and in which order that happened.
        Run("EngineCallLuaForPlayer = {InitPlayerForUI = function(id, index) Note('asked', id, index) end}");
    }

    Ref<WidgetTexture> AddPicture(int depth) {
        const auto picture = NewNode("Picture", root->list[0])->Add<WidgetTexture>();
        picture->SetMainTexture(std::make_shared<Texture>(2, 2));
        picture->SetDepth(depth);
        return picture;
    }
    /// With one renderer below it.
    Ref<UIPlayer> AddModel(int depth) {
        const auto node = NewNode("Model", root->list[0]);
        // The node is inactive while the model is put together, so that the activation at the end
        // finds the texture, the Index and the renderer in place. The Lua call carries the Index,
        // which would be missing if the component woke as soon as it was added.
        node->SetActive(false);
        const auto model = node->Add<UIPlayer>();
        model->UITexture = AddPicture(depth);
        model->Index = depth;
        NewNode("Root", node)->Add<MeshRenderer>();
        node->SetActive(true);
        return model;
    }
    void Draw() {
        loop.Step(0.1f);
        pipeline.RenderSingle(*root->GetUICamara());
    }

    RenderPipeline pipeline{device};
    Ref<PlainGame> game = NewNode("Game")->Add<PlainGame>();
};

// The depths 1 and 5 lead to the passes 1 and 3, so a pass is not simply the depth of the widget.
// The renderer below a model gets the layer mask of that pass, and goes back to mask 1 when the
// model is hidden.
TEST_F(Models, EachHasAPassBetweenTheWidgets) {
    const auto first = AddModel(1), second = AddModel(5);
    Draw();
    for (const auto& [model, pass] : {std::pair(first, 1), std::pair(second, 3)}) {
        EXPECT_EQ(model->Layering(), pass);
        EXPECT_EQ(model->GetNode().GetBelow<Renderer>()->renderingLayerMask, GetAdditionalRenderlayerMask(pass));
        EXPECT_TRUE(model->IsActive(*root->GetUICamara()));
    }
    // The id has to be kept before hiding: a model that is shown again gets a new one, beyond that
    // of the second model, and the script is asked once more. The old id then finds no object.
    const std::uint64_t before = first->GetObjID();
    first->GetNode().SetActive(false);
    EXPECT_EQ(first->GetNode().GetBelow<Renderer>(Search::All)->renderingLayerMask, 1u);
    EXPECT_FALSE(ObjManagerEx::Instance().GetParentObjForUI(before));
    first->GetNode().SetActive(true);
    EXPECT_GT(first->GetObjID(), before + 1);
    const auto id = [](const Ref<UIPlayer>& model) { return std::to_string(model->GetObjID()); };
    EXPECT_THAT(Calls(), ElementsAre("asked " + std::to_string(before) + " 1", "asked " + id(second) + " 5",
                                     "asked " + id(first) + " 1"));
}

TEST_F(Models, AModelMakesRoomForTheNext) {
    const auto model = AddModel(1);
    model->rootName = "Root";
    const Ref<Node> place = model->GetNode().Child(0);
    // One name is the beginning of the other, so a comparison by prefix would take Hero10 for
    // Hero1 and leave the wrong model standing.
    for (const char* name : {"Hero1", "Hero10"})
        AddTemplate("Model/" + std::string(name) + ".prefab", R"({"name": ")" + std::string(name) + R"("})");
    for (const char* name : {"Hero1", "Hero10", "Hero10", "Hero1"}) {
        model->CreateObj("Model/" + std::string(name) + ".prefab");
        ASSERT_EQ(place->ChildCount(), 1);
        EXPECT_EQ(place->Child(0)->Name(), name + std::string("(Clone)"));
    }
    // Four calls make three requests, because the second Hero10 in a row finds its model already
    // there. Going back to Hero1 drops the hold on Hero10, hence the 0 below.
    EXPECT_EQ(bundles->asked.size(), 3u);
    EXPECT_EQ(bundles->held["Model/Hero10.prefab"], 0);
    // Without the "(Clone)" ending the child still counts as the model asked for, so the number of
    // requests stays at 3.
    place->Child(0)->SetName("Hero10");  // as one that came with the template
    model->CreateObj("Model/Hero10.prefab");
    EXPECT_EQ(bundles->asked.size(), 3u);
    model->CreateObj("Model/Nobody.prefab");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("CreateObj resObj is null ; bundle:Model/Nobody.prefab")));
}

TEST_F(Models, AWidgetShowsWhatACameraSees) {
    const auto eye = NewNode("Eye");
    eye->SetActive(false);
    const auto node = NewNode("Formation");
    node->SetActive(false);
    const auto formation = node->Add<UIFormationRenderTexture>();
    formation->mCamera = eye->Add<Camera>();
    formation->mTexture = node->Add<WidgetTexture>();
    formation->mTexture->SetSize(200, 100);
    formation->mRenderTextureSize = 64;
    // Activated before it has a window above it; the step after the change of parent is what the
    // expectations rely on.
    node->SetActive(true);
    // As a window that is built.
    node->SetParent(root->list[0], Keep::LocalPose);
    loop.Step(0.1f);
    EXPECT_TRUE(eye->Active());
    EXPECT_EQ(formation->mTexture->MainTexture(), formation->mCamera->targetTexture);
    EXPECT_EQ(formation->mCamera->targetTexture->Width(), 64);
    // The middle of the screen, and the upper right corner of the widget.
    for (const auto& [place, seen] : {std::pair(glm::vec3(667, 375, 0), 0.5f), {{767, 425, 0}, 1.0f}}) {
        // The widget is 200 by 100 around the screen's middle at (667, 375). Its upper right
        // corner is therefore (767, 425), which must give 1 on both axes, and the middle gives
        // 0.5.
        EXPECT_NEAR(formation->ViewPos(place).x, seen, 0.001f);
        EXPECT_NEAR(formation->ViewPos(place).y, seen, 0.001f);
    }
}

TEST_F(Models, EffectsFitTheScreenAndBeginOnceItIsDrawn) {
    device.Resize(1000, 750);
    const auto effect = NewNode("Place", root->list[0])->Add<UIEffectLoad>();
    effect->EffPath = "UI/Spark.prefab";
    loop.Step(0.1f);
    const auto spark = effect->GetNode().GetBelow<ParticleSystem>();
    // The size 2 becomes 1.5, a factor of 0.75, which is the ratio of this 4:3 screen to 16:9. The
    // lifetime of 8 is cut to 5, with a line in the log.
    EXPECT_FLOAT_EQ(spark->startSize.x, 1.5f);
    EXPECT_EQ(spark->startLifetime, glm::vec2(5));
    EXPECT_TRUE(spark->IsPlaying());
    EXPECT_THAT(log.Take(), Contains(HasSubstr("特效的:UI/Spark.prefab的startLifetime时间太长 ")));

    const auto inCell = NewNode("Cell", root->list[0])->Add<UIEffectInstance>();
    inCell->EffPath = "UI/Spark.prefab";
    loop.Step(0.1f);
    // An effect in a cell keeps the size of its template on the same narrow screen, unlike the one
    // above.
    EXPECT_EQ(inCell->GetNode().GetBelow<ParticleSystem>()->startSize.x, 2);
}

// Requests can be answered in another order than they were made. Glow is asked for last but
// arrives first; the late Spark must neither replace it nor stay held. A path of one space takes
// the effect away and frees its bundle.
TEST_F(Models, OnlyTheLastEffectThatWasAskedForComes) {
    const auto effect = NewNode("Place", root->list[0])->Add<UIEffectLoad>();
    const auto shown = [&] {
        loop.Step(0.1f);
        std::vector<std::string> names;
        for (const auto& child : effect->GetNode().Children()) names.push_back(child->Name());
        return names;
    };
    bundles->isSlow = true;
    effect->EffPath = "UI/Spark.prefab";
    effect->LoadEffext("Effect_/UI/Spark.prefab");
    effect->LoadEffext("Glow.prefab");
    bundles->Arrive("Glow.prefab");
    bundles->Arrive("Effect_/UI/Spark.prefab");
    EXPECT_THAT(shown(), ElementsAre("Glow(Clone)"));
    EXPECT_EQ(bundles->held["Effect_/UI/Spark.prefab"], 0);
    effect->LoadEffext(" ");
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_EQ(bundles->held["Glow.prefab"], 0);
}

TEST_F(Models, EachEffectEndsAtTheEdgeOfItsOwnPanel) {
    const auto shared = std::make_shared<Material>();
    std::vector<std::shared_ptr<Material>> materials;
    for (const float width : {200.0f, 400.0f}) {
        const auto panel = NewNode("Panel", root->list[0])->Add<WidgetPanel>();
        panel->SetClipping(WidgetPanel::Clipping::SoftClip);
        panel->SetBaseClipRegion({0, 0, width, 100});
        panel->SetClipSoftness({20, 0});
        const auto effect = NewNode("Place", panel->GetNode())->Add<UIEffectInstance>();
        const auto spark = NewNode("Spark");
        spark->Add<MeshRenderer>()->SetSharedMaterial(shared);
        effect->RefeshEffect(spark);
        spark->Add<UIEffectClip>();
        // Taken right after the clip was added, when the effect must already own a copy of the
        // material. With one material for both panels the two entries would be the same object,
        // and one of the sharpness values below could not hold.
        materials.push_back(spark->Get<Renderer>()->SharedMaterial());
    }
    loop.Step(0.1f);
    EXPECT_TRUE(materials[0]->HasKeyword("_UICLIP"));
    // Half the width over the softness: 100 / 20 = 5 here and 200 / 20 = 10 for the wider panel. A
    // softness of 0 on the other axis gives 1000 instead of a division by zero.
    EXPECT_EQ(materials[0]->GetVector("_UIClipSharpness"), glm::vec4(5, 1000, 0, 0));
    EXPECT_EQ(materials[1]->GetVector("_UIClipSharpness"), glm::vec4(10, 1000, 0, 0));
    EXPECT_NEAR(materials[0]->GetVector("_UIClipRange").z, 1334 / 100.0f, 0.01f);
}

}  // namespace
