#include "client/lua/LuaFunc.h"

#include <algorithm>

namespace client {
namespace {

constexpr EntryPoint entryPoints[] = {
    // GameInit(ticks, width, height): after GameStart, with the universal time and the pixels of the screen
    {LuaFunc::GameInit, "GameInit", "dii"},
    // GameStart(): all scripts and tables are there; show the first window
    {LuaFunc::GameStart, "GameStart", ""},
    // GameUpdata(time, 0, 0, seconds, 0, ticks): each frame, with the seconds of the game so far, and since the last
    // frame
    {LuaFunc::GameUpdata, "GameUpdata", "fiifid"},
    // OnGameProcEvent(): never called
    {LuaFunc::OnGameProcEvent, "OnGameProcEvent", nullptr},
    // RecvMessage(frame): a message that SendMessage can pass on; all others come to newRecvMessage
    {LuaFunc::RecvMessage, "RecvMessage", "o"},
    // OnDisconnected(): the connection of ConnectToGate has closed
    {LuaFunc::OnDisconnected, "OnDisconnected", ""},
    // OnConnectFault(): ConnectToGate has failed
    {LuaFunc::OnConnectFault, "OnConnectFault", ""},
    // OnConneted(): ConnectToGate has succeeded
    {LuaFunc::OnConneted, "OnConneted", ""},
    // OnDirectoryCheck(result): the answer to ConnectToDirectory: 1 there is a new version of the application, 0 none,
    // -1 an error, -2 no answer
    {LuaFunc::OnDirectoryCheck, "OnDirectoryCheck", "i"},
    // OnDirectoryDisconnected(): the connection of ConnectToDirectory has closed
    {LuaFunc::OnDirectoryDisconnected, "OnDirectoryDisconnected", ""},
    // OnDirectoryConnectFault(): ConnectToDirectory has failed
    {LuaFunc::OnDirectoryConnectFault, "OnDirectoryConnectFault", ""},
    // OnDirectoryServerList(result): the answer to ConnectToServerList: 0 it is connected, -1 there is no address, -2
    // it has failed, -3 the connection has closed
    {LuaFunc::OnDirectoryServerList, "OnDirectoryServerList", "i"},
    // AddBinds2({[bindingId] = path, …}): widgets have come that want what is there; answer with SetChanges
    {LuaFunc::AddBinds2, "AddBinds2", nullptr},
    // RemoveBinds2({[bindingId] = path, …}): these have gone
    {LuaFunc::RemoveBinds2, "RemoveBinds2", nullptr},
    // SelectTargetInFight(id, x, z, frame): a finger comes down in a fight, beside the widgets, on a unit or its cell;
    // the id is 0 for nobody
    {LuaFunc::SelectTargetInFight, "SelectTargetInFight", "dffi"},
    // ObjLoadOver(id): the character stands, or has taken new data
    {LuaFunc::ObjLoadOver, "ObjLoadOver", "l"},
    // CreateSceneOver(id): the scenes of CreateAllScene stand
    {LuaFunc::CreateSceneOver, "CreateSceneOver", "i"},
    // FightClickBlank(0, 0, frame): a finger comes down in a fight, beside the widgets; SelectTargetInFight follows
    {LuaFunc::FightClickBlank, "FightClickBlank", "ffi"},
    // LongTouchObj(id): never called
    {LuaFunc::LongTouchObj, "LongTouchObj", "d"},
    // DragCellEnd(x, y, z, id): in the fight, a dragged unit is let go over the cell there; -1, -1, -1 beside all
    {LuaFunc::DragCellEnd, "DragCellEnd", "fffl iiil"},
    // FightDragModel(x, y, z, id): in the fight, a unit is dragged to that place
    {LuaFunc::FightDragModel, "FightDragModel", "fffl"},
    // CheckIsPosHaveObj(x, y, z): in the fight, a finger comes down on the cell there
    {LuaFunc::CheckIsPosHaveObj, "CheckIsPosHaveObj", "fff"},
    // PrepareDragModel(x, y, z, id): before the fight, a unit is dragged over that point of a cell; the id is 0 for a
    // card of a window
    {LuaFunc::PrepareDragModel, "PrepareDragModel", "fffi fffl"},
    // PrepareChangePos(id, row, column): before the fight, a unit is let go over that cell, or is back on it
    {LuaFunc::PrepareChangePos, "PrepareChangePos", "lii"},
    // FightObjOut(id): before the fight, a unit is let go beside the cells
    {LuaFunc::FightObjOut, "FightObjOut", "l"},
    // PerpareUIClickUp(row, column): before the fight, a card of a window is let go over that cell; -1, -1 beside all
    {LuaFunc::PerpareUIClickUp, "PerpareUIClickUp", "ii"},
    // ClickUIInFight(): a finger comes down on a widget in a fight
    {LuaFunc::ClickUIInFight, "ClickUIInFight", ""},
    // TellLuaFightCameraParam("(x, y, z)", "(angleX, angleY, angleZ)", fieldOfView): a finger has swung the fight's
    // camera, or SetFightCameraFixIndex has
    {LuaFunc::TellLuaFightCameraParam, "TellLuaFightCameraParam", "ssf"},
    // UICommonTipsWindowFunction(text): show it as a hint
    {LuaFunc::UICommonTipsWindowFunction, "UICommonTipsWindowFunction", "s"},
    // SpeechPlayOver(): a voice message has ended
    {LuaFunc::SpeechPlayOver, "SpeechPlayOver", ""},
    // FightOnhit(attacker, target, hit, delays, number): a bullet; answer with CallBulletHit
    {LuaFunc::FightOnhit, "FightOnhit", "llisi"},
    // OnCurePoint(attacker): its clip has the event OnCurePoint
    {LuaFunc::OnCurePoint, "OnCurePoint", "l"},
    // FightCellOnHit(attacker, x, z, delays, stillFor, stillAfter): a stroke; answer with CallPlayHit for each target
    {LuaFunc::FightCellOnHit, "FightCellOnHit", "lffsff"},
    // OnCastOver(attacker): the action has ended
    {LuaFunc::OnCastOver, "OnCastOver", "l"},
    // OnHitObjAnimOver(target): it has taken all hits of an action that waits for them
    {LuaFunc::OnHitObjAnimOver, "OnHitObjAnimOver", "l"},
    // CheckDead(id): its animator comes to a state with AnimatorCheckDead
    {LuaFunc::CheckDead, "CheckDead", "l"},
    // HitOver(attacker): no more hits come in this action
    {LuaFunc::HitOver, "HitOver", "l"},
    // OnHitSound(attacker): a moment that the column "SoundHitStr" of its action names
    {LuaFunc::OnHitSound, "OnHitSound", "l"},
    // OnHideOtherPlayer(): units without a part in the action make way
    {LuaFunc::OnHideOtherPlayer, "OnHideOtherPlayer", ""},
    // OnShowOtherPlayer(): they come back
    {LuaFunc::OnShowOtherPlayer, "OnShowOtherPlayer", ""},
    // AnimationOver(id, 1): a movement has led back to rest; 0 for a preview
    {LuaFunc::AnimationOver, "AnimationOver", "li"},
    // OnDeadOver(id): its animator comes to a state with AnimatorDead
    {LuaFunc::OnDeadOver, "OnDeadOver", "l"},
    // UiManagerOnShow(name, uiId): a window shows
    {LuaFunc::UiManagerOnShow, "UiManagerOnShow", "si"},
    // GuidOnClickNext(control, delay): the player has pressed what the tutorial shows
    {LuaFunc::GuidOnClickNext, "GuidOnClickNext", "if"},
    // GuidPushEffectPos(): never called
    {LuaFunc::GuidPushEffectPos, "GuidPushEffectPos", nullptr},
    // TimelineClose(): the cut-scene has come to its end; answer with CloseTimeline
    {LuaFunc::TimelineClose, "TimelineClose", ""},
    // TimelineStop(): it has closed
    {LuaFunc::TimelineStop, "TimelineStop", ""},
    // MainSceneUIInit(): never called
    {LuaFunc::MainSceneUIInit, "MainSceneUIInit", nullptr},
    // UpdataCamPos(): never called
    {LuaFunc::UpdataCamPos, "UpdataCamPos", nullptr},
    // SetUICameraOver(): a move of SetCameraPosition has ended
    {LuaFunc::SetUICameraOver, "SetUICameraOver", ""},
    // FightStartReady(): the camera of StartBeforeReadyCam has ended
    {LuaFunc::FightStartReady, "FightStartReady", ""},
    // TimelineLoadOver(): the cut-scene begins
    {LuaFunc::TimelineLoadOver, "TimelineLoadOver", ""},
    // OnModelClick(0, id, 1, height): a tap on a character, from its feet, at 0, to its top, at 1; (1, -1, -1, 0) while
    // a finger moves
    {LuaFunc::OnModelClick, "OnModelClick", "iiii ilif"},
    // GetInfoByPathResult(text): the answer to GetInfoByPath
    {LuaFunc::GetInfoByPathResult, "GetInfoByPathResult", "s"},
    // OnGiveName(): never called
    {LuaFunc::OnGiveName, "OnGiveName", nullptr},
    // GetModelInfo(charModelID): who plays at that place of a cut-scene? Answer with SetModelInfo
    {LuaFunc::GetModelInfo, "GetModelInfo", "s"},
    // NotifyCallDrawEnd(): the painting for a draw of cards is finished
    {LuaFunc::NotifyCallDrawEnd, "NotifyCallDrawEnd", ""},
    // NotifyCallScreenTouch(): it begins
    {LuaFunc::NotifyCallScreenTouch, "NotifyCallScreenTouch", ""},
    // PlayCardShowCut(): 0.35 s before the moment that the column "DrawTime" of an action names; also when an action
    // can't be played
    {LuaFunc::PlayCardShowCut, "PlayCardShowCut", ""},
    // PlayArchiveCut(): 0.4 s before the moment that the column "HandBookNode" names
    {LuaFunc::PlayArchiveCut, "PlayArchiveCut", ""},
    // NotifyCallSetFramePlayOver(): the shots of CallSetFrameSet have ended
    {LuaFunc::NotifyCallSetFramePlayOver, "NotifyCallSetFramePlayOver", ""},
    // NotifyCardBackPlayOver(): the cards have turned
    {LuaFunc::NotifyCardBackPlayOver, "NotifyCardBackPlayOver", ""},
    // FightTextureLoadOver(): the cut-in picture of an action shows
    {LuaFunc::FightTextureLoadOver, "FightTextureLoadOver", ""},
    // GuidMarkFalse(false): the tutorial finds no such control
    {LuaFunc::GuidMarkFalse, "GuidMarkFalse", "b"},
    // NotifyDrawTimelineInitOver(): never called
    {LuaFunc::NotifyDrawTimelineInitOver, "NotifyDrawTimelineInitOver", nullptr},
    // NotifyShotSaveOver(file): the picture of ScreenShotTextureSave is saved
    {LuaFunc::NotifyShotSaveOver, "NotifyShotSaveOver", "s"},
    // NotifyShotDenied(): the player does not let the game save it
    {LuaFunc::NotifyShotDenied, "NotifyShotDenied", ""},
    // MicrophoneStateNotify(state): the answer to StartRecording: 0 it records, 1 there is no microphone; anything
    // else: the player does not allow it
    {LuaFunc::MicrophoneStateNotify, "MicrophoneStateNotify", "i e"},
    // OnTimelinePlayerDialogInput(): a tap on a line
    {LuaFunc::OnTimelinePlayerDialogInput, "OnTimelinePlayerDialogInput", ""},
    // OnTimelineOpenDialog(dialogId, stepId, playerId): a line begins
    {LuaFunc::OnTimelineOpenDialog, "OnTimelineOpenDialog", "iii"},
    // OnTimelineCloseDialog(): it has ended, and the cut-scene goes on
    {LuaFunc::OnTimelineCloseDialog, "OnTimelineCloseDialog", ""},
    // OnDialogClickAutoBtn(): never called
    {LuaFunc::OnDialogClickAutoBtn, "OnDialogClickAutoBtn", nullptr},
    // SDKLoginDataSuccess("platform__channel__token__number", system, device, deviceUdid, ip, serviceCode, serviceId,
    // locale, user): the player has signed in
    {LuaFunc::SDKLoginDataSuccess, "SDKLoginDataSuccess", "sssssssss"},
    // SDKLoginDataFail(platform, channel, errorCode): UserLogin has failed
    {LuaFunc::SDKLoginDataFail, "SDKLoginDataFail", "sss"},
    // LogoutSuccess(): the player has logged out
    {LuaFunc::LogoutSuccess, "LogoutSuccess", ""},
    // SwitchAccount(): never called
    {LuaFunc::SwitchAccount, "SwitchAccount", ""},
    // SDKSwitchAccountSuccess("platform__channel__token__number", …): another player has signed in; as
    // SDKLoginDataSuccess
    {LuaFunc::SDKSwitchAccountSuccess, "SDKSwitchAccountSuccess", "sssssssss"},
    // CheckGiftCodeResult(code): the answer to CheckGiftCode: "1" it is good, else the code of the error
    {LuaFunc::CheckGiftCodeResult, "CheckGiftCodeResult", "s"},
    // OnClickExitBtn(): the back key of the device
    {LuaFunc::OnClickExitBtn, "OnClickExitBtn", ""},
    // SDKLoginNoticeCallback(state): the answer to GameNotice: 0 there is none, 1 it opens, 2 it closes
    {LuaFunc::SDKLoginNoticeCallback, "SDKLoginNoticeCallback", "i"},
    // SDKActivityNoticeCallback(state): the same for OpenActivityNotice
    {LuaFunc::SDKActivityNoticeCallback, "SDKActivityNoticeCallback", "i"},
    // GetCidAndSerialBack(cid, serial): the answer to GetCidAndSerial
    {LuaFunc::GetCidAndSerialBack, "GetCidAndSerialBack", "ss"},
    // OnPingPacketBack(milliseconds): the way to the server and back takes so long
    {LuaFunc::OnPingPacketBack, "OnPingPacketBack", "i"},
    // OnDialogSoundEndBack(tag): a spoken line has ended; the tag is that of PlaySound
    {LuaFunc::OnDialogSoundEndBack, "OnDialogSoundEndBack", "u"},
    // NotifyIOSMaskOrientation(): never called
    {LuaFunc::NotifyIOSMaskOrientation, "NotifyIOSMaskOrientation", nullptr},
    // ScreenCaptureOver(): CreateScreenCaptureEffect shows the old picture
    {LuaFunc::ScreenCaptureOver, "ScreenCaptureOver", ""},
    // DissolveOver(): OpenScreenCaptureEffect has let it go
    {LuaFunc::DissolveOver, "DissolveOver", ""},
    // OnTimelinePauseCallLua(): a line has ended, and the cut-scene waits for a tap
    {LuaFunc::OnTimelinePauseCallLua, "OnTimelinePauseCallLua", ""},
    // PlayChainLightningEffect(gap, row): an action wants a row of "FightEffect" that leaps from one to the next: show
    // it
    {LuaFunc::PlayChainLightningEffect, "PlayChainLightningEffect", "fi"},
    // EffectBindCallBack(object, effect): such an effect hangs on the object
    {LuaFunc::EffectBindCallBack, "EffectBindCallBack", "li"},
    // OnGetPushToken(token): after GameInit, the device's address for messages of the publisher
    {LuaFunc::OnGetPushToken, "OnGetPushToken", "s"},
    // OnGetPackageName(name): after GameInit, the name under which the application is installed
    {LuaFunc::OnGetPackageName, "OnGetPackageName", "s"},
};

}  // namespace

const EntryPoint* FindEntryPoint(LuaFunc function) {
    const auto* found = std::ranges::lower_bound(entryPoints, function, {}, &EntryPoint::function);
    return found != std::end(entryPoints) && found->function == function ? found : nullptr;
}

std::string NameOf(LuaFunc function) {
    const EntryPoint* point = FindEntryPoint(function);
    std::string name = point ? point->name : std::to_string(static_cast<int>(function));
    std::ranges::replace(name, '_', '.');
    return name;
}

}  // namespace client
