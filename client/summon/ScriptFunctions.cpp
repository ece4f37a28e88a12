#include "client/summon/ScriptFunctions.h"

#include "client/field/SplitScreenCameraMgr.h"
#include "client/fight/FightPresentation.h"
#include "client/lua/HostTable.h"
#include "client/summon/CallKnightLogic.h"

namespace client {
namespace {

/// Does nothing without the scene.
template <class Work>
void InScene(const Work& work) {
    if (CallKnightLogic::Instance) work(*CallKnightLogic::Instance);
}

}  // namespace

const HostTable CallCardFunction = {
    "CallCardFunction",
    OnError::Raise,
    {
        // CallCardFunction.ResetCardFaZhenBloom(): nothing
        {"ResetCardFaZhenBloom", [] {}},
        // CallCardFunction.CallInitSceneCamera(): the scene's own camera shows
        {"CallInitSceneCamera", [] { InScene([](CallKnightLogic& scene) { scene.SetSceneCamera(); }); }},
        // CallCardFunction.CallSetFrameSet(anything, {3, 1, 2}): plays the shots through the cameras "VCam 3" and so
        // on; NotifyCallSetFramePlayOver() comes at the end
        {"CallSetFrameSet",
         [](double, std::vector<int> cameras) {
             InScene([&](CallKnightLogic& scene) { scene.randomVirCameraSetClip(cameras); });
         }},
        // CallCardFunction.CallChangeCardBack(card): it becomes a better one; 1 is the first of the draw
        {"CallChangeCardBack",
         [](int card) { InScene([=](CallKnightLogic& scene) { scene.ChangeCardBackTextureAndFaZhen(card); }); }},
        // CallCardFunction.CloseCallCardEffect(): hides the effects 0 and 1 of all cards
        {"CloseCallCardEffect", [] { InScene([](CallKnightLogic& scene) { scene.CloseFirstAndSecondEffect(); }); }},
        // CallCardFunction.SetCallCardVolume(weight): of the tone mapping
        {"SetCallCardVolume",
         [](float weight) { InScene([=](CallKnightLogic& scene) { scene.SetACESWeight(weight); }); }},
        // CallCardFunction.ResetCardBackList(anything): the cards lie as at first
        {"ResetCardBackList", [](double) { InScene([](CallKnightLogic& scene) { scene.ResetCardBackList(); }); }},
        // CallCardFunction.DisableOneCallEffect(effect, card): effects count from 0, 0 is the large card
        {"DisableOneCallEffect",
         [](int effect, int card) {
             InScene([=](CallKnightLogic& scene) { scene.DisableOneCallEffect(effect, card); });
         }},
        // CallCardFunction.PlayCallEffect(effect, card)
        {"PlayCallEffect",
         [](int effect, int card) { InScene([=](CallKnightLogic& scene) { scene.PlayOneCallEffect(effect, card); }); }},
        // CallCardFunction.CallCardBackTimelinePlay(): the cards turn; NotifyCardBackPlayOver() comes at the end
        {"CallCardBackTimelinePlay", [] { InScene([](CallKnightLogic& scene) { scene.PlayCardBackTimeline(); }); }},
        // CallCardFunction.NotifyCallKnightResult(best, {grades}, {changes}, {areItems}, type): what was drawn: the
        // grade of the large card, from 0; that of each other card, from 1; the one, from 0, that CallChangeCardBack
        // turns it into, or 0; 1 for an item; 0 for a draw of characters, 1 for one of items
        {"NotifyCallKnightResult",
         [](int grade, std::vector<int> states, std::vector<int> changes, std::vector<int> items, int type) {
             InScene([&](CallKnightLogic& scene) {
                 scene.TimelineFirstPlayPause({grade, states, changes, items, type});
             });
         }},
        // CallCardFunction.ChangeCallknightDrawState(1): the player may paint
        {"ChangeCallknightDrawState",
         [](float state) { InScene([=](CallKnightLogic& scene) { scene.IsCanDraw = state == 1; }); }},
        // CallCardFunction.CloseCardSkillSkyBox(): what a skill has put in the place of the scene goes
        {"CloseCardSkillSkyBox",
         [] {
             if (SplitScreenCameraMgr::Instance) SplitScreenCameraMgr::Instance->EndShield();
         }},
        // CallCardFunction.SetFrameTimelineJump(): skips the shots
        {"SetFrameTimelineJump", [] { InScene([](CallKnightLogic& scene) { scene.SetFrameTimelineStopped(); }); }},
        // hasPainting = CallCardFunction.GetTickBackPaintSaveState(): 1 or 0; it shows then
        {"GetTickBackPaintSaveState",
         [] { return CallKnightLogic::Instance && CallKnightLogic::Instance->GetTickBackPaint() ? 1 : 0; }},
        // CallCardFunction.ForceCloseCardBackTimeline(): the cards lie at once
        {"ForceCloseCardBackTimeline", [] { InScene([](CallKnightLogic& scene) { scene.CardBackStopped(false); }); }},
        // CallCardFunction.PlayBgFormationTimeline(): nothing
        {"PlayBgFormationTimeline", [] {}},
        // CallCardFunction.PlayCardBackTimelineSet(): the painting comes onto the cards
        {"PlayCardBackTimelineSet", [] { InScene([](CallKnightLogic& scene) { scene.PlayCardBackTimelineSet(); }); }},
        // CallCardFunction.CallAgainResetScene(): for another draw
        {"CallAgainResetScene", [] { InScene([](CallKnightLogic& scene) { scene.CallAgainResetScene(); }); }},
        // CallCardFunction.SetIsNeedJumpAoYi(on): fights leave their cut-in pictures out
        {"SetIsNeedJumpAoYi",
         [](bool on) { InScene([=](CallKnightLogic&) { FightPresentation::isNeedJumpAoYi = on; }); }},
    }};

}  // namespace client
