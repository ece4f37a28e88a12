/*
 * Serves the scripts as the stage of a summoning: it hands a result to a CardDraw, plays two
 * timelines, shows and hides effect slots, and keeps the painting. Each timeline has a flag, set
 * at its start and cleared when its end is handled. That end comes from the director's onStopped,
 * from OnFrame, or from a direct call, and then goes on to Lua unless CardBackStopped is told not
 * to. CardDraw registers the nodes it creates here, and CallAgainResetScene destroys them, so that
 * call belongs before the next TimelineFirstPlayPause.
 */
#include "client/summon/CallKnightLogic.h"

#include <cmath>

#include "client/camera/CameraManager.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/fight/FightPresentation.h"
#include "client/lua/LuaCall.h"
#include "client/scenes/SceneSets.h"
#include "client/summon/TimelineController.h"
#include "engine/base/Files.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Tonemapping.h"

namespace client {

using engine::Director;
using engine::Node;
using engine::Ref;

namespace {

/// The camera of the shots in the registry.
constexpr const char* TimelineName = "Timeline_3Shoot_prefab";
// MostShots limits how many clips get a new camera. LastSlot is the highest index that Slot
// accepts: the large card at 0 and ten cards of the draw at 1 to 10.
constexpr int MostShots = 3, LastSlot = 10;
constexpr const char* Picture = "_MainTex";

/// Null before the first scene.
const SceenNode* NowShow() {
    return SceneSets::Instance ? SceneSets::Instance->GetNowShow() : nullptr;
}

Ref<Director> DirectorOf(const Ref<Node>& timeline) {
    return timeline ? timeline->GetBelow<Director>(engine::Search::All) : nullptr;
}

bool IsPlaying(const Ref<Node>& timeline) {
    const Ref<Director> director = DirectorOf(timeline);
    return director && director->IsPlaying();
}

// Null when the node, its renderer or the material is missing. The painting methods rely on
// getting the same material each time: GetDrawTexture reads back what SetTickBackPaint has set on
// it.
std::shared_ptr<engine::Material> MaterialOf(const Ref<Node>& node) {
    const auto renderer = node ? node->Get<engine::MeshRenderer>() : nullptr;
    return renderer ? renderer->SharedMaterial() : nullptr;
}

std::filesystem::path PaintFile() {
    // A PNG, whatever it is called.
    return engine::AppFolders().cache / "paint.JPG";
}

// Passes over an index beyond the list and an empty entry, so lists of different lengths can share
// one loop. The quaternion has w first; this one means no rotation.
void Reset(const CallKnightLogic::Nodes& nodes, std::size_t index) {
    if (index < nodes.size() && nodes[index]) nodes[index]->SetLocalRotation({1, 0, 0, 0});
}

}  // namespace

// Without the game settings Instance stays unset, and the light is left as it is.
void CallKnightLogic::OnCreate() {
    if (!GameSetting::Instance) return;
    Instance = this;
    if (onelight) onelight->SetEnabled(false);
}

void CallKnightLogic::OnStart() {
    const auto cameras = CameraManager::Instance;
    if (const SceenNode* scene = NowShow()) {
        // The camera is registered under the path of the scene, the key by which SetSceneCamera
        // and SetFrameTimelineStopped open it. What was registered under that path before has to
        // go first.
        cameras->RemoveCamera(scene->ScenPath);
        cameras->AddCamera(scene->ScenPath, sceneCamera, false);
    }
    cameras->AddCamera(TimelineName, setFrameCamera, false);
}

// A second way to notice the end. OnDisable takes the handlers off but leaves the flags set, so
// the first frame that finds the director stopped makes up for the missed call. Both end methods
// clear their flag, so this does not repeat.
void CallKnightLogic::OnFrame() {
    // The shots stopped while the scene was hidden.
    if (mAreShotsOpen && !IsPlaying(setFrameTimeline)) SetFrameTimelineStopped();
    if (mIsTurnOpen && !IsPlaying(tickBackTimeline)) CardBackStopped(true);
}

void CallKnightLogic::OnDisable() {
    // Directors that still play stop with the scene. Their end is told when it shows again.
    for (const Ref<Node>& timeline : {setFrameTimeline, tickBackTimeline})
        if (const auto director = DirectorOf(timeline)) director->onStopped.Remove(this);
}

void CallKnightLogic::OnDestroy() {
    // The callbacks of the draw use this object and its lists. Left to the destructor, the draw
    // would outlive needDestoryEffect, which is declared after it and so is destroyed before it.
    mDraw.reset();
    FightPresentation::isNeedJumpAoYi = false;
    if (CameraManager::Instance) CameraManager::Instance->RemoveCamera(TimelineName);
}

void CallKnightLogic::SetSceneCamera() {
    const SceenNode* scene = NowShow();
    if (!scene) return;
    constexpr float FieldOfView = 40;
    const auto cameras = CameraManager::Instance;
    cameras->OpenCamera(scene->ScenPath);
    cameras->SetCurCameraPosition(glm::vec3(0), scene->ScenPath);
    cameras->SetCurCameraLocalRotation({1, 0, 0, 0}, scene->ScenPath);
    cameras->SetCurCameraFOV(FieldOfView, scene->ScenPath);
}

// Writes into the shared profile, so the weight stays there until it is set again. NaN and
// infinity are ignored, but a finite weight is not limited to 0 to 1.
void CallKnightLogic::SetACESWeight(float weight) {
    const auto profile = volume ? volume->sharedProfile : nullptr;
    const auto tones = profile ? profile->Find<engine::Tonemapping>() : nullptr;
    if (tones && std::isfinite(weight)) tones->ACESWeight.Override(weight);
}

// The draw.

void CallKnightLogic::TimelineFirstPlayPause(CardResult result) {
    IsCanDraw = false;
    // The old draw must be gone before the new one is built. The assignment alone would run the
    // new constructor first, while loads of the old result could still arrive in the same slots.
    mDraw.reset();
    mDraw = std::make_unique<CardDraw>(*this, std::move(result));
}

void CallKnightLogic::ChangeCardBackTextureAndFaZhen(int nIndex) {
    if (mDraw) mDraw->ChangeCardBackTextureAndFaZhen(nIndex);
}

void CallKnightLogic::NeedDestoryEffectAdd(Ref<Node> newEffect) {
    needDestoryEffect.push_back(newEffect);
}

void CallKnightLogic::ClearCallEffect() {
    // The list is emptied before the loop, so each node is handled once and later effects start a
    // new list.
    for (const Ref<Node> effect : std::exchange(needDestoryEffect, {})) {
        if (!effect) continue;
        // Hidden at once, whenever the destruction takes effect.
        effect->SetActive(false);
        engine::Destroy(effect);
    }
    // Slots that were hidden for their effects are empty now and can be active again; LoadEffect
    // hides them anew when the next effect arrives.
    for (const Nodes* slots : Effects())
        for (const Ref<Node> slot : *slots)
            if (slot) slot->SetActive(true);
}

void CallKnightLogic::CallAgainResetScene() {
    ClearCallEffect();
    // CardBackStopped has hidden both at the end of the last turn.
    tickBackMask->SetActive(true);
    tickBackPaint->SetActive(true);
}

void CallKnightLogic::ResetCardBackList() {
    // The length of cardBackPos decides how many places are reset: with 11 entries i runs from 0
    // to 10, and entries of the other lists beyond that keep their state. Entries of the first
    // three lists must be filled; only those that go through Reset may be empty.
    for (std::size_t i = 0; i < cardBackPos.size(); ++i) {
        cardBackPos[i]->SetLocalPosition(glm::vec3(0));
        if (i < cardBackScale.size()) cardBackScale[i]->SetLocalScale(glm::vec3(3));
        if (i < cardBacklist.size()) cardBacklist[i]->GetNode().SetLocalRotation({1, 0, 0, 0});
        for (const Nodes* turned : {&cardBackRotation, &turnCardlist, &effect4}) Reset(*turned, i);
    }
}

// Effects in their slots.

std::array<const CallKnightLogic::Nodes*, 9> CallKnightLogic::Effects() const {
    // The order is the numbering that the scripts use as effectType: 0 is effect1, 7 is effect8,
    // and 8 is effect10, as there is no effect9. A new list belongs at the end, or the numbers
    // shift. The slots of itemCallEffect are not reached by type and not touched by
    // ClearCallEffect.
    return {&effect1, &effect2, &effect3, &effect4, &effect5, &effect6, &effect7, &effect8, &effect10};
}

Ref<Node> CallKnightLogic::Slot(int effectType, int cardIndex, const char* operation) const {
    const auto effects = Effects();
    // A negative number becomes a huge one here and fails the size checks below. Type 8 with card
    // 10 gives effect10[10], while type 9 or card 11 gives the error line and null. An empty entry
    // within the list comes back as null without a line.
    const auto type = static_cast<std::size_t>(effectType), card = static_cast<std::size_t>(cardIndex);
    if (cardIndex <= LastSlot && type < effects.size() && card < effects[type]->size()) return (*effects[type])[card];
    Logger::Error(std::string(operation) + " cardIndex ={0}", cardIndex);
    return nullptr;
}

void CallKnightLogic::PlayOneCallEffect(int effectType, int cardIndex) {
    if (const auto slot = Slot(effectType, cardIndex, "PlayOneCallEffect")) slot->SetActive(true);
}

void CallKnightLogic::DisableOneCallEffect(int effectType, int cardIndex) {
    if (const auto slot = Slot(effectType, cardIndex, "DisableOneCallEffect")) slot->SetActive(false);
}

void CallKnightLogic::CloseFirstAndSecondEffect() {
    for (const Nodes* slots : {&effect1, &effect2})
        for (const Ref<Node> slot : *slots)
            if (slot) slot->SetActive(false);
}

// The shots.

void CallKnightLogic::randomVirCameraSetClip(const std::vector<int>& randomList) {
    const Ref<Director> director = DirectorOf(setFrameTimeline);
    // The camera clips of all tracks, in the order of tracks and clips. The list {2, 1, 3} gives
    // the first clip "VCam 2", the second "VCam 1" and the third "VCam 3".
    std::vector<Ref<engine::CameraShot>> szFrameClip;
    for (const Ref<engine::Track> track : director->Tracks())
        if (engine::As<engine::CameraTrack>(track))
            for (const Ref<engine::TrackClip> clip : track->Clips())
                if (const auto shot = engine::As<engine::CameraShot>(clip)) szFrameClip.push_back(shot);
    // Ends with the shortest of clips, numbers and MostShots. Clips beyond that, and those whose
    // camera is not found, keep the camera they have.
    for (std::size_t i = 0; i < szFrameClip.size() && i < randomList.size() && i < MostShots; ++i) {
        const Ref<Node> camera = setFrameTimeline->FindChild("VCam " + std::to_string(randomList[i]));
        if (const auto view = camera ? camera->Get<engine::VirtualCamera>() : nullptr) szFrameClip[i]->camera = view;
    }
    // After the clips have changed and before Play, so that the director plays with the new
    // cameras.
    director->Rebuild();
    director->SetPlayTime(0);
    setFrameTimeline->SetActive(true);
    CameraManager::Instance->OpenCamera(TimelineName);
    director->Play();
    mAreShotsOpen = true;
    director->onStopped.Add(this, [this](Director&) { SetFrameTimelineStopped(); });
}

// Reached from the handler, from OnFrame and from scripts that skip the shots.
void CallKnightLogic::SetFrameTimelineStopped() {
    mAreShotsOpen = false;
    // Before the director stops with its node, or the end would be told twice.
    DirectorOf(setFrameTimeline)->onStopped.Remove(this);
    setFrameTimeline->SetActive(false);
    if (const SceenNode* scene = NowShow()) CameraManager::Instance->OpenCamera(scene->ScenPath);
    // Told last, with the flag cleared and the camera back on the scene, because the scripts may
    // go on to the next step within this call.
    LuaCall::Do(LuaFunc::NotifyCallSetFramePlayOver);
}

// The cards turn.

Ref<TimelineController> CallKnightLogic::CardBackController() const {
    return tickBackTimeline ? tickBackTimeline->GetBelow<TimelineController>(engine::Search::All) : nullptr;
}

void CallKnightLogic::PlayCardBackTimelineSet() {
    if (const auto controller = CardBackController()) controller->SetTimelineData();
}

void CallKnightLogic::PlayCardBackTimeline() {
    PlayCardBackTimelineSet();
    const Ref<Director> director = DirectorOf(tickBackTimeline);
    // CardBackStopped leaves the director disabled, so each turn has to enable it again.
    director->SetEnabled(true);
    director->SetPlayTime(0);
    director->Play();
    mIsTurnOpen = true;
    director->onStopped.Add(this, [this](Director&) { CardBackStopped(true); });
}

void CallKnightLogic::CardBackStopped(bool isNeedLuaCall) {
    mIsTurnOpen = false;
    const Ref<Director> director = DirectorOf(tickBackTimeline);
    // Before the director is disabled, so that a stop caused by this cannot call this method a
    // second time.
    director->onStopped.Remove(this);
    director->SetEnabled(false);
    tickBackMask->SetActive(false);
    tickBackPaint->SetActive(false);
    if (isNeedLuaCall) LuaCall::Do(LuaFunc::NotifyCardBackPlayOver);
}

// The painting.

void CallKnightLogic::SetTickBackPaint(const std::shared_ptr<engine::Texture>& painting) {
    // Null when the painting is not a render texture. It still shows then, but SaveTickBackPaint
    // has nothing to read and only writes an error line.
    havePaintTexture = std::dynamic_pointer_cast<engine::RenderTexture>(painting);
    if (const auto material = MaterialOf(tickBackPaint)) material->SetTexture(Picture, painting);
}

void CallKnightLogic::SaveTickBackPaint() {
    const auto material = MaterialOf(tickBackPaint);
    if (!material) return Logger::Error("SaveTickBackPaint Error oneMaterial == null");
    if (!havePaintTexture) return Logger::Error(" CallKnightLogic   havePaintTexture == null");
    // GetTickBackPaint may have put a copy from the file into the material. This brings back the
    // live texture, which is also the one that gets saved.
    material->SetTexture(Picture, havePaintTexture);
    engine::Picture picture = havePaintTexture->Read();
    // Makes the saved picture opaque. Only the pixels that were read change, not the texture on
    // the canvas.
    for (engine::ByteColor& pixel : picture.pixels) pixel.a = 255;
    if (!engine::WriteFile(PaintFile(), engine::WritePng(picture))) Logger::Error("SaveTickBackPaint Exception");
}

bool CallKnightLogic::GetTickBackPaint() {
    const auto bytes = engine::ReadFile(PaintFile());
    auto picture = bytes ? engine::ReadPicture(*bytes, "paint.JPG") : std::nullopt;
    const auto material = MaterialOf(tickBackPaint);
    if (!picture || !material) return false;
    // A texture of its own: havePaintTexture stays as it was, so a later save still writes the
    // live painting and not this copy.
    material->SetTexture(Picture, std::make_shared<engine::Texture>(std::move(*picture)));
    return true;
}

void CallKnightLogic::SetCallBackPaint(const std::shared_ptr<engine::Texture>& painting, glm::vec4 drawSetting,
                                       glm::vec4 canvasSetting) {
    for (const auto& card : cardBacklist) {
        const auto material = card ? card->SharedMaterial() : nullptr;
        if (!material) continue;
        material->SetVector("_DrawMap_ST", drawSetting);
        material->SetVector("_CavansSetting", canvasSetting);
        material->SetTexture("_DrawMap", painting);
        material->SetColor("_DrawColor", {1, 1, 1, 1});
    }
    // The given painting goes to the backs of the cards only; tickBackPaint shows the one from the
    // file. Without a file it keeps its picture, so the result does not matter here.
    GetTickBackPaint();
}

// What the canvas shows at the moment: the texture last given to SetTickBackPaint, or the copy
// from the file after GetTickBackPaint.
std::shared_ptr<engine::Texture> CallKnightLogic::GetDrawTexture() const {
    const auto material = MaterialOf(tickBackPaint);
    return material ? material->GetTexture(Picture) : nullptr;
}

}  // namespace client
