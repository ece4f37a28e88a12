/*
 * Checks the tracks that change how things look: materials, property blocks, lens effects, the
 * light of characters, the sky and animator layers. Each test builds nodes and tracks on the
 * TrackStage, shows a time inside a clip, one in a gap and often stops the director, reading the
 * result after each. Expected values are mostly the clip's value times its weight, which
 * AddFading() makes 0.5 at the time 0.5. What a gap leaves behind and what a stop restores differ
 * from track to track.
 */
#include "client/render/CameraStackManager.h"
#include "client/story/tracks/MaterialTracks.h"
#include "client/story/tracks/SceneTracks.h"
#include "client/story/tracks/VolumeTracks.h"
#include "engine/animate/Animator.h"
#include "tests/client/story/tracks/TrackStage.h"

using namespace client;
using namespace client::TarvoTimeline;
using engine::Color;
using engine::MeshRenderer;
using engine::NewNode;
using engine::Ref;
using engine::VolumeStack;

namespace {

class PictureTracks : public TrackStage {
protected:
    // Meshes share the one material of the fixture, so a track that wrote into it would be seen on
    // meshes it is not bound to.
    Ref<MeshRenderer> AddMesh(Ref<engine::Node> parent = nullptr) {
        const auto mesh = NewNode("Mesh", parent)->Add<MeshRenderer>();
        mesh->SetSharedMaterial(material);
        return mesh;
    }
    /// Half of the clip is seen in the middle of a second.
    template <class Clip>
    typename Clip::Behaviour& AddFading(const engine::Track& track) {
        auto& data = AddClip<Clip>(track, 0, 2);
        // The clip just added must be the last in Clips(), so tests call this before they add
        // later clips to the same track.
        track.Clips().back()->easeIn = 1;
        return data;
    }
    template <class Effect>
    static const Effect& Seen() {
        // Volumes are blended on Update(), so it has to run before an effect is read. Read the
        // reference before the next call, which may change what it shows.
        VolumeStack::Current().Update({}, GAMELAYER::PostMask);
        return VolumeStack::Current().Get<Effect>();
    }

    std::shared_ptr<engine::Material> material = std::make_shared<engine::Material>();
};

TEST_F(PictureTracks, ColoursReachTheMeshesOfTheirNodeAloneAndGoWithTheCutScene) {
    material->SetColor("_TintColor", {0, 1, 0, 1});
    const auto card = NewNode("Card");
    const auto hidden = AddMesh(card), other = AddMesh();
    hidden->GetNode().SetActive(false);
    const auto track = AddTrack<TL_MaterialColorTrack>(card);
    AddFading<TL_MaterialColorClip>(*track).color = {1, 0, 0, 1};
    AddClip<TL_MaterialColorClip>(*track, 3, 4);
    Show(0.5);
    // Half of red gives 0.5, but the opacity is 1 + 0.5 * 1 = 1.5: the weighted sum is added to an
    // opaque black, which is also what the gap at 2.5 shows. A hidden mesh is coloured as well.
    EXPECT_EQ(hidden->SharedMaterial()->GetColor("_TintColor"), (Color{0.5f, 0, 0, 1.5f}));
    Show(2.5);
    EXPECT_EQ(hidden->SharedMaterial()->GetColor("_TintColor"), (Color{0, 0, 0, 1}));
    director->Stop();
    EXPECT_EQ(hidden->SharedMaterial()->GetColor("_TintColor"), (Color{0, 1, 0, 1}));
    EXPECT_EQ(other->SharedMaterial(), material);
    // The shared material has kept its green, so the colours went into another one.
    EXPECT_EQ(material->GetColor("_TintColor"), (Color{0, 1, 0, 1}));
}

TEST_F(PictureTracks, CardsFlowAsTheirClipsSayAndAfterwardsAsBefore) {
    material->SetFloat("_FlowSpeed", 7);
    const auto mesh = AddMesh();
    const auto track = AddTrack<CardShaderParamTrack>(Ref<engine::Node>(&mesh->GetNode()));
    AddFading<CardShaderParamClip>(*track).param.color = {1, 1, 1, 1};
    AddClip<CardShaderParamClip>(*track, 3, 4);
    Show(0.5);
    const auto shown = mesh->SharedMaterial();
    EXPECT_FLOAT_EQ(shown->GetFloat("_FlowSpeed"), -0.3f);
    EXPECT_FLOAT_EQ(shown->GetFloat("_Scale"), 1.8f);
    EXPECT_EQ(shown->GetVector("_Setting"), glm::vec4(-0.25f, 0.75f, 0.3f, 1.5f));
    // Here the opacity is halved like the other channels, unlike in the colour track above. In the
    // gap the sum of no clips leaves 0, and stopping brings back the 7.
    EXPECT_EQ(shown->GetColor("_TintColor"), (Color{0.5f, 0.5f, 0.5f, 0.5f}));
    Show(2.5);
    EXPECT_EQ(shown->GetFloat("_BloomScale"), 0);
    director->Stop();
    EXPECT_EQ(shown->GetFloat("_FlowSpeed"), 7);
}

TEST_F(PictureTracks, PropertiesAreWrittenAsTheKindOfTheLastClipAndStay) {
    const auto mesh = AddMesh();
    const auto track = AddTrack<TL_MaterialPropertyTrack>(Ref<engine::Node>(&mesh->GetNode()));
    track->PropertyName = "_Glow";
    auto& number = AddFading<TL_MaterialPropertyClip>(*track);
    number.shaderPropertyType = ShaderPropertyType::Range;
    // A Range takes just the first number: 4 * 0.5 = 2. The later clip sets no kind and is written
    // as a whole vector. Neither the gap nor the stop takes a written value back.
    number.Vector4Property = {4, 5, 6, 7};
    AddClip<TL_MaterialPropertyClip>(*track, 3, 4).Vector4Property = {1, 2, 3, 4};
    // The node of the director has no mesh, so this track finds nothing to write to and must bear
    // that.
    const auto nothing = AddTrack<TL_MaterialPropertyTrack>(Ref<engine::Node>(&director->GetNode()));
    nothing->PropertyName = "_Glow";
    AddClip<TL_MaterialPropertyClip>(*nothing, 0, 4);
    Show(0.5);
    EXPECT_EQ(mesh->Block().GetFloat("_Glow"), 2);
    Show(2.5);
    EXPECT_EQ(mesh->Block().GetFloat("_Glow"), 2);
    Show(3.5);
    EXPECT_EQ(mesh->Block().GetVector("_Glow"), glm::vec4(1, 2, 3, 4));
    director->Stop();
    EXPECT_EQ(mesh->Block().GetVector("_Glow"), glm::vec4(1, 2, 3, 4));
}

TEST_F(PictureTracks, EffectsOfTheLensComeAndGoWithTheirClips) {
    // This volume stands for what is there without a cut-scene. In the gap the ACES weight falls
    // back to its 0.25, but the focus turns Off instead of going back to Gaussian, and keeps the
    // distance 3.
    const auto usual = VolumeManager::QuickVolume(GAMELAYER::PostLayer, 1);
    usual->Profile()->Add<engine::Tonemapping>()->ACESWeight.Override(0.25f);
    usual->Profile()->Add<engine::DepthOfField>()->mode.Override(engine::DepthOfFieldMode::Gaussian);
    AddFading<TL_ACESClip>(*AddTrack<TL_ACESTrack>()).ACESWeight = 1;
    const auto focus = AddTrack<TL_DOFTrack>();
    AddClip<TL_DOFClip>(*focus, 0, 2).focusDistance = 3;
    AddClip<TL_DOFClip>(*focus, 3, 4);
    Show(0.5);
    EXPECT_EQ(Seen<engine::Tonemapping>().mode.value, engine::TonemappingMode::ACES);
    EXPECT_FLOAT_EQ(Seen<engine::Tonemapping>().ACESWeight.value, 0.5f);
    EXPECT_EQ(Seen<engine::DepthOfField>().mode.value, engine::DepthOfFieldMode::Bokeh);
    EXPECT_EQ(Seen<engine::DepthOfField>().focusDistance.value, 3);
    Show(2.5);
    EXPECT_EQ(Seen<engine::Tonemapping>().mode.value, engine::TonemappingMode::ACES);
    EXPECT_FLOAT_EQ(Seen<engine::Tonemapping>().ACESWeight.value, 0.25f);
    EXPECT_EQ(Seen<engine::DepthOfField>().mode.value, engine::DepthOfFieldMode::Off);
    EXPECT_EQ(Seen<engine::DepthOfField>().focusDistance.value, 3);
    director->Stop();
    // The volumes of the tracks are gone after the stop, and the usual one is left alone.
    EXPECT_EQ(VolumeStack::Seen(GAMELAYER::PostMask), std::vector{usual.Get()});
}

TEST_F(PictureTracks, TheLightOfCharactersTurnsFullyAtAnyWeight) {
    const auto light = AddTrack<TL_RoleLightTrack>();
    AddFading<TL_RoleLightClip>(*light);
    AddClip<TL_RoleLightClip>(*light, 3, 4);
    auto& shadow = AddFading<TL_RoleShadowClip>(*AddTrack<TL_RoleShadowTrack>());
    // The opacity 0 of this colour does not count: ShadowAlpha gives it, 0.5 * 0.5 = 0.25. The
    // rotation is not scaled by the weight, while the colours are.
    shadow.ShadowColor = {1, 0, 0.5f, 0};
    shadow.ShadowAlpha = 0.5f;
    Show(0.5);
    const RoleLight& seen = Seen<RoleLight>();
    EXPECT_NEAR(glm::distance(seen.LightRotation.value, {30, 25, 0}), 0, 0.001f);
    EXPECT_EQ(seen.LightColor.value, (Color{0.5f, 0.5f, 0.5f, 1.5f}));
    EXPECT_EQ(seen.ShadowColor.value, (Color{0.5f, 0, 0.25f, 0.25f}));
    Show(2.5);
    EXPECT_EQ(Seen<RoleLight>().LightRotation.value, DefaultlightDir);
    EXPECT_EQ(Seen<RoleLight>().ShadowColor.value, (Color{0, 0, 0, 1}));
}

TEST_F(PictureTracks, TheSkyHidesTheSceneWhileAClipRuns) {
    const auto stack = CameraStackManager::RuntimeInitializeModule();
    AddClip<TL_HideSceneClip>(*AddTrack<TL_HideSceneTrack>(), 0, 2);
    // The front track is the one made above, as the empty one is added after this. The empty one
    // must not write a 0 over the 1 of the first.
    AddClip<TL_HideSceneClip>(*director->Tracks().front(), 3, 4);
    AddTrack<TL_HideSceneTrack>();  // an empty one says nothing
    Show(1);
    EXPECT_EQ(stack->OverlaySkyboxAlpha, 1);
    Show(2.5);
    EXPECT_EQ(stack->OverlaySkyboxAlpha, 0);
    Show(3.5);
    // The second clip still runs at 3.5, so the stop itself has to uncover the scene.
    director->Stop();
    EXPECT_EQ(stack->OverlaySkyboxAlpha, 0);
}

TEST_F(PictureTracks, LayersOfAnAnimatorAreSeenAsFarAsTheirClips) {
    const auto actor = NewNode("Actor")->Add<engine::Animator>();
    auto controller = std::make_shared<engine::AnimatorController>();
    controller->layers = {{.name = "Base Layer"}, {.name = "Face Layer"}};
    actor->SetController(controller);
    actor->SetLayerWeight(1, 0.25f);
    const auto track = AddTrack<TL_AnimatorLayerWeightTrack>(Ref<engine::Node>(&actor->GetNode()));
    AddClip<TL_AnimatorLayerWeightClip>(*track, 0, 1).LayerName = "Base Layer";
    AddClip<TL_AnimatorLayerWeightClip>(*track, 1, 2).LayerName = "Face Layer";
    AddClip<TL_AnimatorLayerWeightClip>(*track, 2, 3).LayerName = "Tail";
    for (const auto clip : track->GetNode().GetAll<TL_AnimatorLayerWeightClip>()) clip->data.weight = 0.5f;
    Show(0.5);
    // The base layer stays at 1 although its clip asks for 0.5. An unknown layer such as "Tail"
    // changes nothing, so the face layer still has 0.5 at 2.5, until the stop restores 0.25.
    EXPECT_EQ(actor->LayerWeight(0), 1);
    Show(1.5);
    EXPECT_EQ(actor->LayerWeight(1), 0.5f);
    Show(2.5);
    EXPECT_EQ(actor->LayerWeight(1), 0.5f);
    director->Stop();
    EXPECT_EQ(actor->LayerWeight(1), 0.25f);
}

}  // namespace
