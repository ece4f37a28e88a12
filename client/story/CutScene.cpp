/*
 * Runs one cut-scene from loading its template to putting the scene back. Each finished load calls
 * Play, which begins only when the phase is Loading and nothing is pending. From then on the phase
 * tells whether time runs, stands still or is held for a tap, while mLine holds the dialogue line
 * whose end is being watched. Calls into Lua can close this cut-scene or open another, so code
 * that follows them checks IsShown or keeps a shared pointer to itself. Close undoes the changes
 * made to cameras, faces and scene objects and destroys the instantiated template.
 */
#include "client/story/CutScene.h"

#include <algorithm>
#include <utility>

#include "client/camera/CameraManager.h"
#include "client/core/TimeScaleMgr.h"
#include "client/lua/LuaCall.h"
#include "client/render/CameraStackManager.h"
#include "client/sound/SoundManager.h"
#include "client/story/DialogTrack.h"
#include "client/story/TimelineBinding.h"
#include "client/story/TimelineMgr.h"
#include "client/story/TimelinePlayer.h"
#include "client/story/TimelineSound.h"
#include "client/story/TrackBinding.h"
#include "client/ui/UIRootLua.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/Track.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

using engine::Animator;
using engine::Director;
using engine::Node;
using engine::Ref;
using engine::Search;

namespace {

constexpr const char* FaceLayer = "Face Layer";
constexpr const char* FaceType = "facetype";

void HidePopMask() {
    const auto windows = UIRootLua::Instance;
    if (windows && windows->PopMask) windows->PopMask->Get<engine::WidgetSprite>()->SetEnabled(false);
}

}  // namespace

CutScene::CutScene(TimelineMgr& manager, std::string name, int type)
    : mManager(manager), mName(std::move(name)), mType(type) {}

// The handler that Play adds holds a raw `this`, so it must be gone before the object is. The
// director is null if the cut-scene never began.
CutScene::~CutScene() {
    if (director) director->onStopped.Remove(this);
}

bool CutScene::IsShown() const {
    return TimelineMgr::Shown().get() == this;
}

// Loading.

void CutScene::Load() {
    HidePopMask();
    const std::string path = (IsStory() ? "Timeline/StroyTimeline/" : "Timeline/CG/") + mName + ".prefab";
    mLoad = LoadTicket(path, [this, path](const std::shared_ptr<engine::Asset>& asset) {
        // Scripts may close it while they answer.
        const auto self = shared_from_this();
        // The cast also yields null for a null asset, so a failed load and an asset of the wrong
        // type both end in the error below.
        if (const auto source = std::dynamic_pointer_cast<engine::Template>(asset)) return SetUp(source->Root());
        engine::LogError("TimeLineLoad resObj is null ; bundle:" + path);
        mManager.Close();
    });
}

// The phase stays Asking until the end of this method. Loads that finish meanwhile call Play
// without effect, and the last line catches the case in which everything is already there.
void CutScene::SetUp(const Node& source) {
    mObj = engine::Instantiate(source, mManager.GetNode());
    // It begins once everything is there.
    if (const Ref<Director> main = mObj->GetBelow<Director>()) main->Stop();
    mObj->SetLocalPosition(glm::vec3(0));
    mObj->SetLocalScale(glm::vec3(1));
    players = mObj->GetAllBelow<TimelinePlayer>(Search::All);
    sounds = mObj->GetAllBelow<TimelineSound>(Search::All);
    playableDirectors = mObj->GetAllBelow<Director>();
    mCamera = mObj->GetBelow<engine::Camera>();
    if (mCamera && CameraManager::Instance) CameraManager::Instance->AddCamera(mName, mCamera, false);

    // The result is dropped on purpose: the call starts the load and leaves a pending entry, for
    // which IsComplete waits.
    for (const Ref<engine::TrackClip> clip : mObj->GetAllBelow<engine::TrackClip>(Search::All))
        if (const auto* shows = dynamic_cast<const MaterialClip*>(clip.Get())) GetMaterial(shows->MaterialName());
    for (const Ref<TimelineSound> sound : sounds)
        sound->StartLoad([scene = weak_from_this()] {
            if (const auto self = scene.lock()) self->Play();
        });
    // Play returns before ForgetGone while the phase is Asking, so an answer that arrives at once
    // cannot shrink the list under this loop.
    for (const Ref<TimelinePlayer> player : players) {
        if (player) AskForModel(*player);
        // Scripts closed it during the question. The phase remains Asking, so it can't begin any
        // more.
        if (!IsShown()) return;
    }
    mPhase = Phase::Loading;
    Play();
}

// The scripts are expected to answer through SetModelInfo before LuaCall::Do returns, and
// mIsAnswered shows whether they did. mAsked stays set afterwards, so a later answer still reaches
// the actor asked for last.
void CutScene::AskForModel(TimelinePlayer& player) {
    mAsked = player;
    mIsAnswered = false;
    LuaCall::Do(LuaFunc::GetModelInfo, player.charModelID);
    // Nobody knows it: the cut-scene does without.
    if (!mIsAnswered) SetModelInfo("");
}

void CutScene::SetModelInfo(const std::string& modelInfo) {
    if (!mAsked) return;
    if (modelInfo.empty() && mAsked->ModelId() != 0)
        engine::LogWarning(mAsked->GetNode().Path() + ": GetModelInfo knows no actor " + mAsked->charModelID);
    mAsked->LoadModel(modelInfo, IsStory(), [scene = weak_from_this()] {
        if (const auto self = scene.lock()) self->OnModel();
    });
    mIsAnswered = true;
}

// Before the director is set, a model is just one more finished load. Afterwards it is a change of
// model during play, so the tracks have to be bound again.
void CutScene::OnModel() {
    if (!director) return Play();
    ForgetGone();
    TrackBinding::BindAutoLoad(*director, players, sounds);
}

void CutScene::ForgetGone() {
    const auto isGone = [](const auto& slot) { return !slot; };
    std::erase_if(players, isGone);
    std::erase_if(sounds, isGone);
}

// There is one load for each name: later calls find the entry and return its copy, or null while
// it is pending or after it failed. The callback may keep a reference to the entry because a
// std::map doesn't move its elements when others are added.
std::shared_ptr<engine::Material> CutScene::GetMaterial(const std::string& name) {
    if (name.empty()) return nullptr;
    const auto [entry, isNew] = TimelineMaterialMgr.try_emplace(name);
    LoadedMaterial& loaded = entry->second;
    if (isNew)
        loaded.load = LoadTicket(name, [this, name, &loaded](const std::shared_ptr<engine::Asset>& asset) {
            if (const auto source = std::dynamic_pointer_cast<engine::Material>(asset)) {
                loaded.material = std::make_shared<engine::Material>(*source);
            } else {
                engine::LogError("SkyBoxMixerBehaviour resObj is null ; bundle:" + name);
            }
            // Cleared after a failure too, or a missing material would keep the cut-scene from
            // ever beginning.
            loaded.isPending = false;
            Play();
        });
    return loaded.material;
}

// An empty slot counts as loaded, so a destroyed actor or sound doesn't block the start. Failed
// materials don't either, as they are no longer pending.
bool CutScene::IsComplete() const {
    const auto isLoaded = [](const auto& slot) { return !slot || slot->IsLoaded(); };
    return std::ranges::all_of(players, isLoaded) && std::ranges::all_of(sounds, isLoaded) &&
           std::ranges::none_of(TimelineMaterialMgr, [](const auto& entry) { return entry.second.isPending; });
}

// Playing.

void CutScene::Play() {
    // This makes repeated calls harmless. Loads and each fixed step call Play, but once the phase
    // is Playing they all return here.
    if (mPhase != Phase::Loading || !IsShown() || !IsComplete()) return;
    ForgetGone();
    director = mObj ? mObj->GetBelow<Director>() : nullptr;
    if (!director) return mManager.Close();
    if (!director->tracks) {
        engine::LogError("Timeline Playable Missing Timeline = " + mObj->Name());
        return mManager.Close();
    }
    if (mManager.timelineUI) mManager.timelineUI->SetActive(true);

    // An unset enableBGM counts as true.
    TrackBinding::SetAudio(*mObj, mManager.enableBGM.value_or(true));
    for (const Ref<TimelinePlayer> player : players) player->Bind();
    // Needs the director that was set above, and returns without binding anything otherwise.
    BindSceneObj();
    TrackBinding::BindAutoLoad(*director, players, sounds);
    TrackBinding::SetGroupTrackPlay(*director, mManager.playGroupTrackName);
    TrackBinding::BindVirCamLoad(*director);

    if (CameraManager::Instance) CameraManager::Instance->OpenCamera(mName);
    // Compares the objects that tracks are bound to, so it has to follow the binding above.
    ShowBeginning();
    // One that was shown anew meanwhile plays again.
    director->Stop();
    // Added after the Stop above, so that a signal raised within that call doesn't reach
    // OnStopped, which would tell the scripts that the timeline is over.
    director->onStopped.Add(this, [this](Director&) { OnStopped(); });
    director->Play();
    // Set before the scripts are called: if they pause it in that call, Pause must find Playing,
    // and its Paused must not be overwritten.
    mPhase = Phase::Playing;
    LuaCall::Do(LuaFunc::TimelineLoadOver);
}

// Looks only at clips of unmuted tracks that start at 0 or earlier. A camera shot counts only on a
// track bound to the cut-scene's own camera, and if several start there, the last one stays.
void CutScene::ShowBeginning() const {
    for (const Ref<engine::Track> track : director->Tracks()) {
        if (track->IsMuted()) continue;
        const bool isForCamera = mCamera && track->Bound() == mCamera->GetNode();
        const Ref<engine::CameraBrain> shown = isForCamera ? mCamera->GetNode().Get<engine::CameraBrain>() : nullptr;
        for (const Ref<engine::TrackClip> clip : track->Clips()) {
            if (clip->start > 0) continue;
            if (const auto* covering = dynamic_cast<const CoveringClip*>(clip.Get())) covering->Cover();
            const auto* shot = dynamic_cast<const engine::CameraShot*>(clip.Get());
            if (!shot || !shown) continue;
            shown->shots = {{shot->camera, 1}};
            shown->UpdateNow();
        }
    }
}

void CutScene::OnStopped() {
    // At the end of the program the scripts may go first.
    if (!LuaCall::IsInit) return;
    // Keeps the object alive while the scripts run, as they may drop the last other owner.
    const auto self = shared_from_this();
    EndLine(false);
    // The scripts may have opened another one then, which they would close now.
    if (const auto shown = TimelineMgr::Shown(); !shown || shown == self) LuaCall::Do(LuaFunc::TimelineClose);
}

// Sets the speed to 0 instead of stopping the director, which would raise onStopped. Only Playing
// turns into Paused, so a held cut-scene stays held when it is paused again.
void CutScene::Pause() {
    if (!director || !director->IsPlaying()) return;
    if (!brain) brain = mObj->GetBelow<engine::CameraBrain>(Search::All);
    if (brain) brain->SetEnabled(false);
    director->speed = 0;
    if (mPhase == Phase::Playing) mPhase = Phase::Paused;
}

void CutScene::Resume() {
    if (!director || IsHeld()) return;
    if (brain) brain->SetEnabled(true);
    director->speed = 1;
    mPhase = Phase::Playing;
}

void CutScene::GiveNameResume() {
    if (!director || IsHeld()) return;
    // Evaluated before the speed is set back to 1: dialogue clips ignore frames at speed 0, so
    // this opens no new line in a paused cut-scene.
    director->Evaluate();
    Resume();
}

void CutScene::Hold() {
    Pause();
    // Only a paused cut-scene can be held, so one that hasn't begun stays in its phase.
    if (mPhase == Phase::Paused) mPhase = Phase::Held;
}

// Leaves Held first, because Resume refuses a held cut-scene. One that is merely paused goes on
// too.
void CutScene::Release() {
    if (IsHeld()) mPhase = Phase::Paused;
    Resume();
}

void CutScene::OnDialogCallTimelineJump() {
    // Never jumps backwards: with a target of 6, a time of 4.2 goes on and 6.5 returns. The -1 for
    // nowhere falls out here as well, since times from 0 up lie past it.
    if (!director || director->PlayTime() > TimelineJumpTime) return;
    // The tag is copied because ForgetVoice clears it. That also sets the voice length to 0, so
    // Watch no longer waits for the rest of the spoken line.
    if (const std::uint32_t tag = mManager.DialogAudioTag) {
        ForgetVoice();
        if (SoundManager::Instance) SoundManager::Instance->StopSoundEffectByTag(tag);
        Resume();
    }
    director->SetPlayTime(TimelineJumpTime);
    // Read and cleared by the line's End, which then goes on without waiting for a tap.
    DontPause = true;
}

// Calls of scripts and players.

void CutScene::OnDialogCallTimelineResume() {
    TimelineDialogState = false;
    Resume();
}

void CutScene::OnSetTimelineAutoState(bool on) {
    TimelineDialogAutoState = on;
    // Release, not Resume, since the cut-scene may be held.
    if (mPhase == Phase::Paused || IsHeld()) Release();
}

void CutScene::OnSetTimelineMgrLabelState(bool on) {
    if (mManager.label) mManager.label->GetNode().SetActive(on && CurLabelNeedShow);
    if (mManager.effectLabel) mManager.effectLabel->GetNode().SetActive(on && CurSpecialLabelNeedShow);
}

void CutScene::OnTimelineStatePlayerInput() {
    if (DontInputState) return;
    const bool isPaused = mPhase == Phase::Paused || IsHeld();
    // Once a line has ended with a wait, mLine is null and the tap itself leads on, unless a track
    // group was chosen. While a line is still watched, even during a hold for its voice, the tap
    // goes to the scripts instead.
    if (isPaused && !mLine) {
        if (mManager.playGroupTrackName.empty()) Release();
    } else if (TimelineDialogState) {
        LuaCall::Do(LuaFunc::OnTimelinePlayerDialogInput);
    }
}

// The dialogue.

void CutScene::WatchLine(std::shared_ptr<TL_DialogBehaviour> line) {
    EndLine(false);
    // A skip before this line, such as that of a card, was not meant for it.
    DontPause = false;
    // Ending the previous line calls scripts. If they closed this cut-scene, the new line is not
    // kept.
    if (IsShown()) mLine = std::move(line);
}

void CutScene::EndLine(bool mayWait) {
    // Taken out before End calls the scripts, so a nested EndLine finds nothing and a line ends
    // only once.
    const auto line = std::exchange(mLine, nullptr);
    if (!line) return;
    ForgetVoice();
    line->End(*this, mayWait);
}

void CutScene::OnFixed(float seconds) {
    // An actor or a sound that it waited for may have been destroyed.
    Play();
    // The copy keeps the line alive while its own Watch calls EndLine, which clears mLine.
    const auto line = mLine;
    if (line) line->Watch(*this, seconds, mManager.DialogAudioTime);
}

void CutScene::ForgetVoice() {
    mManager.DialogAudioTag = 0;
    mManager.DialogAudioTime = 0;
}

// Services for clips.

Ref<Animator> CutScene::GetAnimParent(int objId) const {
    // If several actors share an ObjID, the first in the list wins.
    for (const Ref<TimelinePlayer> player : players)
        if (player && player->ObjID == objId) return player->ParentAnim();
    return nullptr;
}

// Tracks with the same object name share one Place. A later call keeps the stored start values
// while the object lives, and searches again only if it was not found or has been destroyed.
void CutScene::BindSceneObj() {
    const Ref<TimelineBinding> names = mObj ? mObj->GetBelow<TimelineBinding>() : nullptr;
    if (!director || !names) return;
    for (const Ref<engine::Track> track : director->Tracks()) {
        const std::string name = names->ObjectOf(track->GetNode().Name());
        if (name.empty()) continue;
        track->isBoundByName = true;
        Place& place = SceneObjDic[name];
        if (!place.transform) {
            const Ref<Node> object = engine::World::Current().Find(name);
            if (!object) continue;
            object->GetOrAdd<Animator>();
            // Has to be recorded before the director moves the object, because PutBack writes
            // these values back.
            place = {object, object->LocalPosition(), object->LocalRotation(), object->LocalScale()};
        }
        if (track->Bound() != place.transform) track->Bind(place.transform);
    }
}

void CutScene::OnSetDirectorMuteState(const std::string& name, bool on) {
    for (const Ref<Director> each : playableDirectors)
        if (each && each->GetNode().Name() == name) each->GetNode().SetActive(on);
}

// Only the first call for an animator counts. If the weight was 0 then and is 1 at a second call,
// 0 is still what comes back at the end.
void CutScene::KeepFace(Animator& animator) {
    FaceChangeWeight.try_emplace(
        animator, Face{animator.LayerWeight(animator.LayerIndex(FaceLayer)), animator.Integer(FaceType)});
}

// The end.

bool CutScene::Close() {
    // The scripts called below, and the director stopping in PutBack, can lead back here. The
    // nested call returns false and leaves the work to the outer one.
    if (std::exchange(mIsClosing, true)) return false;
    // Dropped without End, so the scripts get no OnTimelineCloseDialog, and OnStopped finds no
    // line to end later.
    mLine = nullptr;
    ForgetVoice();
    if (SoundManager::Instance) SoundManager::Instance->StopDialog(0);
    if (CameraStackManager::Instance) CameraStackManager::Instance->OverlaySkyboxAlpha = 0;
    // Cleared before the scripts hear of the end, so a group that they choose in that call for the
    // next cut-scene is kept.
    mManager.playGroupTrackName.clear();
    LuaCall::Do(LuaFunc::TimelineStop);
    PutBack();
    return true;
}

void CutScene::PutBack() {
    HidePopMask();
    if (mManager.timelineUI) mManager.timelineUI->SetActive(false);
    // Stops the director, of which the scripts hear.
    if (mObj) mObj->SetActive(false);
    // Clips that covered the picture may not have played yet.
    if (mManager.blackMask) mManager.blackMask->SetAlpha(0);
    for (const Ref<Node> background : {mManager.effectLabelBG, mManager.effectLabelTranslucenceBG})
        if (background) background->SetActive(false);

    // Faces and places follow the stop of the director, which could otherwise write over them, and
    // precede the destruction of mObj.
    GiveBackFaces();
    for (const auto& [name, place] : SceneObjDic) {
        // Empty when the name was not found or the object is gone.
        if (!place.transform) continue;
        place.transform->SetLocalPosition(place.startPos);
        place.transform->SetLocalRotation(place.startRot);
        place.transform->SetLocalScale(place.startScale);
    }
    TimeScaleMgr::Instance.SetGameScale(1);
    if (mCamera && CameraManager::Instance) CameraManager::Instance->RemoveCamera(mName);
    engine::Destroy(mObj);
}

// The saved face goes to the animator and also to the one on its parent node, if there is one.
// With a saved weight of 0.4 and a facetype of 3, both get these values; an animator without the
// layer is skipped.
void CutScene::GiveBackFaces() const {
    for (const auto& [animator, face] : FaceChangeWeight) {
        if (!animator) continue;
        const Ref<Node> parent = animator->GetNode().Parent();
        for (const Ref<Animator> changed : {animator, parent ? parent->Get<Animator>() : nullptr}) {
            const int layer = changed ? changed->LayerIndex(FaceLayer) : -1;
            if (layer < 0) continue;
            changed->SetInteger(FaceType, face.faceValue);
            changed->SetLayerWeight(layer, face.weightValue);
        }
    }
}

}  // namespace client
