/*
 * Plays what the lists of an action hold for a state of the animator, or for a hit that a defender
 * has taken. OnPlayEffect walks the lists in a fixed order and hands the entries to effects,
 * screen, scene, cameras and sounds, or orders a routine for those that wait. OnPlayTexture may
 * show the pictures of a state beforehand and leaves its name in the run, so that OnPlayEffect
 * leaves them out once. OnPlayHit does the like on the defender's side, with the attacker's data.
 */
#include "client/fight/FightPresentation.h"

#include "client/core/GameSetting.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightCameras.h"
#include "client/fight/FightTextureShow.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/sound/SoundManager.h"
#include "client/tables/Table.h"

namespace client {
namespace {

constexpr int textrueSound = 1003;
/// The scripts begin their cut-ins so much earlier, in seconds.
constexpr float CardShowLead = 0.35f, ArchiveLead = 0.4f;

}  // namespace

void FightPresentation::OnPlayEffect(const std::string& stateName) {
    if (!mAction.Run().fightActionData->ShowsIn(stateName)) return;
    // This pointer keeps the run, and with it the lists walked below, alive even if the scripts
    // end the run midway.
    const auto run = mAction.CurrentRun();
    if (!run->data || run->isTarget) return;
    const FightActionData& data = *run->fightActionData;
    const auto self = mAction.shared_from_this();
    using enum FightAction::Until;
    // An entry may call the scripts, which may end the run. Then the rest does not come.
    const auto forEach = [&](const auto& lists, const auto& show) {
        // No entry for the state gives a null pointer and an empty loop. The run is checked before
        // each entry and not once per list.
        const auto* entries = lists.find(stateName);
        for (std::size_t i = 0; entries && i < entries->size() && mAction.IsPresent(run); ++i) show((*entries)[i]);
    };

    forEach(data.attEffectList, [&](int id) { PlayEffect(id); });
    // The mark is used up by the first entry into the state. After OnPlayTexture("Atk") the first
    // "Atk" shows no pictures, a second one does.
    if (run->startTextureStateName == stateName)
        run->startTextureStateName = "null";
    else if (!run->request.wish.isSkipSkill)
        forEach(data.textureList, [&](int id) { PlayTexture(id); });
    forEach(data.acesList, [&](const ACESData& fade) { mAction.screen.PlayACES(fade); });
    forEach(data.radialBlurList, [&](const RadialBlurData& blur) { mAction.screen.PlayRadialBlur(blur); });
    forEach(data.camList, [&](int id) {
        // Noted before the camera plays, so the run already has the new id during that call.
        run->curCamID = id;
        FightCameras::PlayCam(mAction, id);
    });
    forEach(data.lightList, [](const LightData& light) {
        if (const auto screens = SplitScreenCameraMgr::Instance) screens->ChangeLight(light);
    });
    forEach(data.soundList, [&](int id) { PlaySound(id); });
    // Each entry is a time and not an id: the scripts hear of the hit sound so many seconds after
    // the state begins.
    forEach(data.soundHitList, [&](float time) { mAction.Order(FullReset, RunSoundHit(self, time)); });
    forEach(data.faceList,
            [&](const FaceData& face) { mAction.Player()->PlayFace(face.id, face.delay, face.duration); });
    forEach(data.shieldList, [&](const ShieldData& shield) { mAction.scene.PlayShield(shield); });
    forEach(data.hideList, [&](const HidePlayer& hide) { mAction.scene.PlayHide(hide); });
    forEach(data.slowDownList, [&](const SlowDownData& slow) { mAction.screen.PlaySlowDown(slow); });
    // A state has at most one moment of each kind. With a lead of 0.35 a moment at 1.0 is told
    // after 0.65 seconds; one at 0.2 gives a negative wait, and RunCut tells it at once.
    const auto cut = [&](const auto& moments, LuaFunc function, float lead) {
        const float* time = moments.find(stateName);
        if (time && mAction.IsPresent(run)) mAction.Order(FullReset, RunCut(function, *time - lead));
    };
    cut(data.cardShowCut, LuaFunc::PlayCardShowCut, CardShowLead);
    cut(data.archiveCut, LuaFunc::PlayArchiveCut, ArchiveLead);
    FightScene& scene = mAction.scene;
    forEach(data.sceneModelDataList, [&](const SceneModelData& model) { scene.PlayShowSceneModel(model); });
    forEach(data.skyAndAmbientLightList, [&](const SkyAndAmbientLightData& sky) { scene.PlaySkyAndAmbientLight(sky); });
    forEach(data.showMainLightList, [&](bool state) { scene.PlayShowMainLight(state); });
    forEach(data.shakeList, [&](const ShakeParentData& shake) { mAction.screen.PlayShake(shake, run->shakeCurveDic); });
}

void FightPresentation::OnPlayHit(const FightDefence::Attack& attack, int hit) {
    // The data comes from the attack, since the defender's own run may be another action. For that
    // reason the loop checks that the object is there, not that a run is present.
    const FightActionData& data = *attack.fightActionData;
    const auto forEach = [&](const auto& lists, const auto& show) {
        const auto* entries = lists.find(hit);
        for (std::size_t i = 0; entries && i < entries->size() && mAction.Player(); ++i) show((*entries)[i]);
    };
    forEach(data.defEffectList, [this](int id) {
        const auto row = Table::FightEffect.Get(id);
        if (row && !mAction.effects.LeaveToScripts(*row)) mAction.effects.PlayDefEffect(id, -1);
    });
    forEach(data.defShakeList,
            [&](const ShakeParentData& shake) { mAction.screen.PlayShake(shake, attack.shakeCurveDic); });
    // The tags are not kept, so StopSounds does not end the sounds of a hit.
    forEach(data.defSoundList, [](int id) {
        if (const auto sounds = SoundManager::Instance) sounds->PlaySound(id);
    });
}

void FightPresentation::PlayEffect(int id) {
    const auto row = Table::FightEffect.Get(id);
    // LeaveToScripts decides first: where it says yes, the effect is not played here.
    if (row && !mAction.effects.LeaveToScripts(*row)) mAction.effects.PlayEffect(id, -1);
}

// Pictures.

void FightPresentation::OnPlayTexture(const std::string& stateName) {
    const auto run = mAction.CurrentRun();
    const auto* pictures = run->fightActionData->textureList.find(stateName);
    // Returns before the mark is set, so a state without pictures changes nothing for
    // OnPlayEffect.
    if (!pictures || run->request.wish.isSkipSkill) return;
    // Set before the pictures are shown, and also when isNeedJumpAoYi then keeps them back.
    run->startTextureStateName = stateName;
    for (const int id : *pictures)
        if (mAction.IsPresent(run)) PlayTexture(id);
}

void FightPresentation::PlayTexture(int id) {
    if (isNeedJumpAoYi) return;
    if (const auto row = Table::FightTexture.Get(id))
        mAction.Order(FightAction::Until::FullReset, RunTexture(mAction.shared_from_this(), mAction.CurrentRun(), row));
}

engine::Routine FightPresentation::RunTexture(Player action, std::shared_ptr<const FightRun> run,
                                              std::shared_ptr<const FightTextureRecord> row) {
    if (row->Delay > 0) co_await engine::Seconds(row->Delay);
    // Only a run that was left drops its picture; one that ended in the usual way during the delay
    // still shows it.
    if (run->phase == FightRun::Phase::Left) co_return;
    if (const auto sounds = SoundManager::Instance) sounds->PlaySound(textrueSound);
    // The object may have gone during the delay. The sound does not need it, but the boards and
    // the picture are left out.
    if (!action->Player()) co_return;
    action->scene.HideBoards(true);
    const auto pictures = FuncMgr::Instance;
    if (pictures && pictures->fightTextureShow) pictures->fightTextureShow->Show(row, run->request.wish.textureName);
}

// Sounds.

void FightPresentation::PlaySound(int id) {
    // The tag is kept for StopSounds until ForgetSounds drops it.
    if (const auto sounds = SoundManager::Instance) SoundTagList.push_back(sounds->PlaySound(id));
}

engine::Routine FightPresentation::RunSoundHit(Player action, float time) {
    if (time > 0) co_await engine::Seconds(time);
    if (action->Player()) action->Tell(LuaFunc::OnHitSound, action->Id());
}

void FightPresentation::StopSounds() {
    // Taking the whole list out means that a second call finds nothing to stop.
    for (const std::uint32_t tag : std::exchange(SoundTagList, {}))
        if (const auto sounds = SoundManager::Instance) sounds->StopSoundEffectByTag(tag);
}

// Holds neither player nor run and checks nothing after the wait: the reset given to Order is what
// keeps a late cut from the scripts.
engine::Routine FightPresentation::RunCut(LuaFunc cut, float time) {
    if (time > 0) co_await engine::Seconds(time);
    LuaCall::Do(cut);
}

}  // namespace client
