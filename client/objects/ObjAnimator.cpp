/*
 * Passes an object's calls on to the animator of its model, and keeps them while there is none.
 * Load fetches the controller, SetAnimator puts it on the model's animator and writes the starting
 * parameters, and AnimatorStart sets `init` and the layer weights and runs what has waited. A call
 * that finds bInit() false stores itself in a slot of mWaiting, where a later call for the same
 * slot replaces it. Update has to run every frame, since timed faces and mouths count down there.
 */
#include "client/objects/ObjAnimator.h"

#include <utility>

#include "client/core/GameLayer.h"
#include "client/core/LipSyncSequence.h"
#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace client {
namespace {

// CrossFade takes its layer by index, so controllers that blend need the mouth states on this
// layer.
constexpr int MouthLayer = 3;
/// In milliseconds. Shapes that are held so long blend over all of it, shorter ones follow at once.
constexpr float LeastBlend = 99;

// The order counts: a mouth number less FirstMouth is the index, so 103 is "u". Numbers below 100
// or above 105 have no name.
constexpr const char* MouthStates[] = {"mouthidle", "a", "i", "u", "e", "o"};
constexpr int FirstMouth = 100, DefaultFace = 20;

constexpr std::pair<const char*, float> StartWeights[] = {{"Face Layer", 1},
                                                          {"Head Layer", 0},
                                                          {"mouth layer", 1},
                                                          {"Posture Layer", 0},
                                                          {"Dizzy Layer", 0},
                                                          {"CG Layer", 0},
                                                          {"a", 0},
                                                          {"e", 0},
                                                          {"u", 0},
                                                          {"o", 0},
                                                          {"i", 0}};

std::string GetNameById(int mouth) {
    const int place = mouth - FirstMouth;
    return place >= 0 && place < static_cast<int>(std::size(MouthStates)) ? MouthStates[place] : "";
}

}  // namespace

void OnInitAnimatorParam(engine::Animator& animator) {
    animator.SetInteger("actiontype", 20);
    animator.SetInteger("facetype", DefaultFace);
    animator.SetInteger("mouthtype", FirstMouth);
    animator.SetInteger("skillid", 0);
}

ObjAnimator::ObjAnimator(const std::string& path) : resPath(path.empty() ? path : path + ".controller") {}

// Coming and going.

void ObjAnimator::Load(const std::string& owner, std::function<void(bool)> loadBack) {
    // An object without a controller is not a failure, and its callback runs before Load returns.
    if (resPath.empty()) return loadBack(true);
    mLoad = LoadTicket(resPath, [this, owner, loadBack](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) engine::LogError("MBundleManager.Instace.LoadAsync res == null " + resPath + ", for " + owner);
        ac = std::dynamic_pointer_cast<engine::AnimatorController>(asset);
        loadBack(asset != nullptr);
    });
}

void ObjAnimator::PlayMouth(int soundId) {
    if (soundId == 0) return;
    const auto sound = Table::Sound.Get(soundId);
    if (!sound) return Logger::Debug("sound clip {0} is null", soundId);
    std::string path = sound->FullPathName;
    // The shapes lie beside the sound: "a/b.mp3" becomes "a/b_lipSync.asset". A path without
    // ".mp3" is loaded as it stands.
    if (const auto ending = path.find(".mp3"); ending != path.npos) path.replace(ending, 4, "_lipSync.asset");
    mSequenceLoad = LoadTicket(path, [this, path](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) return engine::LogError("soundClip load clip error   fullsoundName = " + path);
        const auto sequence = std::dynamic_pointer_cast<LipSyncSequence>(asset);
        if (!sequence) return Logger::Debug("sound clip {0} is null", path);
        mouthAniAction.currentSequence = sequence;
    });
}

void ObjAnimator::SetAnimator(engine::Ref<engine::Animator> animator) {
    ani = animator;
    init = false;
    if (!ani || !ac) return;
    ani->SetController(ac);
    ani->speed = 1;
    ani->rootMotion = false;
    // Written before the waiting calls run, so that those can override the starting values.
    OnInitAnimatorParam(*ani);
    AnimatorStart();
}

/// Actions that waited may run scripts, which may take the animator away. A controller that the model itself brings is
/// not ours.
void ObjAnimator::AnimatorStart() {
    if (!ani || !ac || !ani->Controller()) return;
    // Has to be set before the slots run: their calls ask bInit() again and would go back to
    // waiting.
    init = true;
    for (const auto& [layer, weight] : StartWeights) ani->SetLayerWeight(ani->LayerIndex(layer), weight);

    bool hasAction = Run(action);
    // `|=` and not `||`, since this slot has to run even when an earlier one held a call.
    hasAction |= Run(perAction);
    bool hasFace = Run(faceAction);
    hasFace |= Run(fightFaceAction);
    hasAction |= Run(speedAction);
    hasAction |= Run(waitAction);
    if (!bInit()) return;

    // The layer of the node decides how it rests: players and monsters go to a state, others, such
    // as previews on the UI layer, to a parameter value.
    const int layer = ani->GetNode().Layer();
    const bool isCharacter =
        layer == GAMELAYER::Number(GAMELAYER::ObjPlayer) || layer == GAMELAYER::Number(GAMELAYER::Monster);
    if (!hasAction && isCharacter) {
        ani->Play("Idleattack");
        ani->SetInteger("skillid", -1);
    } else if (!hasAction) {
        Play("actiontype", 20);
    }
    // A list of faces begins anew and comes before the default, which also gives way to a face
    // that has waited.
    if (!faceAniAction.OnRestart() && !hasFace) Play("facetype", isCharacter ? 0 : DefaultFace);
    if (!mouthAniAction.OnRestart() && !isCharacter) Play("mouthtype", FirstMouth);
}

bool ObjAnimator::Run(Slot slot) {
    // Empties the slot first, so that a call which stores another while it runs does not lose it.
    const auto waiting = std::exchange(mWaiting[slot], {});
    if (waiting) waiting();
    return waiting != nullptr;
}

void ObjAnimator::RemoveSelf() {
    if (ani) ani->SetController(nullptr);
    ani = nullptr;
    ac = nullptr;
    mLoad = {};
}

void ObjAnimator::Update() {
    if (!bInit()) return;
    face.Update();
    faceAniAction.Update();
    mouthAniAction.Update();
}

// Parameters and states.

void ObjAnimator::Play(const std::string& parameter, int value) {
    if (!bInit()) {
        // Faces have their own slot, so that a face and an action can both wait without one
        // replacing the other.
        mWaiting[parameter == "facetype" ? faceAction : action] = [=, this] { Play(parameter, value); };
        return;
    }
    parameter == "mouthtype" ? ShowMouth(value) : ani->SetInteger(parameter, value);
}

void ObjAnimator::Play(const std::string& trigger) {
    if (bInit()) return ani->SetTrigger(trigger);
    mWaiting[action] = [=, this] { Play(trigger); };
}

void ObjAnimator::Play(const std::string& parameter, bool value) {
    if (bInit()) return ani->SetSwitch(parameter, value);
    mWaiting[action] = [=, this] { Play(parameter, value); };
}

void ObjAnimator::Play(const std::string& parameter, float value) {
    if (bInit()) return ani->SetReal(parameter, value);
    mWaiting[action] = [=, this] { Play(parameter, value); };
}

void ObjAnimator::PlayByPer(const std::string& state, float normalizedTime) {
    if (bInit()) {
        const auto& layers = ani->Controller()->layers;
        // The check is for the log alone; the state is played either way.
        if (layers.empty() || layers[0].FindState(state) < 0)
            Logger::Info("{0}: there is no state {1}", resPath, state);
        return ani->Play(state, 0, normalizedTime);
    }
    mWaiting[perAction] = [=, this] { PlayByPer(state, normalizedTime); };
}

void ObjAnimator::SetSpeed(float speed) {
    if (bInit())
        ani->speed = speed;
    else
        mWaiting[speedAction] = [=, this] { SetSpeed(speed); };
}

void ObjAnimator::PlayFace(int id, float delay, float duration) {
    if (bInit()) return face.Play(id, delay, duration);
    mWaiting[fightFaceAction] = [=, this] { PlayFace(id, delay, duration); };
}

void ObjAnimator::ShowFace(int id) {
    Play("facetype", id);
    // Face numbers serve as mouth numbers too, except at rest: face 20 goes with mouth 100.
    if (!mouthAniAction.IsPlaying()) Play("mouthtype", id == DefaultFace ? FirstMouth : id);
}

/// A blend leaves the parameter as it is, so that the same shape can blend again.
void ObjAnimator::ShowMouth(int mouth) {
    if (ac->FindParameter("mouthtype") < 0) return;
    // The length comes from the list of mouths: with "200,101" it is 200, so "a" blends in over
    // 0.2 seconds; with "50,101" the parameter is set at once. Without a list it is 0.
    const float duration = mouthAniAction.Duration();
    if (duration >= LeastBlend && ani->Integer("mouthtype") != mouth)
        ani->CrossFade(GetNameById(mouth), duration / 1000, MouthLayer);
    else
        ani->SetInteger("mouthtype", mouth);
}

void ObjAnimator::Reset() {
    if (!ani) return;
    for (const auto& parameter : ani->Parameters()) ani->ResetTrigger(parameter.name);
    ani->Play("Idleattack");
}

void ObjAnimator::OnSetAnimatorLayerState(const std::string& layer, bool on) {
    // Not kept without an animator, and AnimatorStart sets these weights anew. Whoever needs one
    // to last has to set it again, as ObjBaseEx does for the posture.
    if (ani) ani->SetLayerWeight(ani->LayerIndex(layer), on ? 1 : 0);
}

}  // namespace client
