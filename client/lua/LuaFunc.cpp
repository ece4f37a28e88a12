#include "client/lua/LuaFunc.h"

#include <algorithm>

namespace client {
namespace {

constexpr EntryPoint entryPoints[] = {
    {LuaFunc::GameInit, "GameInit", "dii"},
    {LuaFunc::GameStart, "GameStart", ""},
    {LuaFunc::GameUpdata, "GameUpdata", "fiifid"},
    {LuaFunc::OnGameProcEvent, "OnGameProcEvent", nullptr},
    {LuaFunc::RecvMessage, "RecvMessage", "o"},
    {LuaFunc::OnDisconnected, "OnDisconnected", ""},
    {LuaFunc::OnConnectFault, "OnConnectFault", ""},
    {LuaFunc::OnConneted, "OnConneted", ""},
    {LuaFunc::OnDirectoryCheck, "OnDirectoryCheck", "i"},
    {LuaFunc::OnDirectoryDisconnected, "OnDirectoryDisconnected", ""},
    {LuaFunc::OnDirectoryConnectFault, "OnDirectoryConnectFault", ""},
    {LuaFunc::OnDirectoryServerList, "OnDirectoryServerList", "i"},
    {LuaFunc::AddBinds2, "AddBinds2", nullptr},
    {LuaFunc::RemoveBinds2, "RemoveBinds2", nullptr},
    // SelectTargetInFight(id, x, z, frame): a tap on a unit in a fight
    {LuaFunc::SelectTargetInFight, "SelectTargetInFight", "dffi"},
    // ObjLoadOver(id): the character stands
    {LuaFunc::ObjLoadOver, "ObjLoadOver", "l"},
    // CreateSceneOver(id): the scenes of CreateAllScene stand
    {LuaFunc::CreateSceneOver, "CreateSceneOver", "i"},
    // FightClickBlank(x, y, frame): a tap beside all units
    {LuaFunc::FightClickBlank, "FightClickBlank", "ffi"},
    // LongTouchObj(id): a finger rests on a unit
    {LuaFunc::LongTouchObj, "LongTouchObj", "d"},
    // DragCellEnd(x, y, z, id): a dragged unit is let go there; -1, -1, -1 beside the field
    {LuaFunc::DragCellEnd, "DragCellEnd", "fffl iiil"},
    {LuaFunc::FightDragModel, "FightDragModel", "fffl"},
    {LuaFunc::CheckIsPosHaveObj, "CheckIsPosHaveObj", "fff"},
    {LuaFunc::PrepareDragModel, "PrepareDragModel", "fffi fffl"},
    // PrepareChangePos(id, row, column): before the fight, a unit is let go over that cell
    {LuaFunc::PrepareChangePos, "PrepareChangePos", "lii"},
    // FightObjOut(id): a dragged unit is let go beside the field
    {LuaFunc::FightObjOut, "FightObjOut", "l"},
    {LuaFunc::PerpareUIClickUp, "PerpareUIClickUp", "ii"},
    {LuaFunc::ClickUIInFight, "ClickUIInFight", ""},
    {LuaFunc::TellLuaFightCameraParam, "TellLuaFightCameraParam", "ssf"},
    {LuaFunc::UICommonTipsWindowFunction, "UICommonTipsWindowFunction", "s"},
    {LuaFunc::SpeechPlayOver, "SpeechPlayOver", ""},
    // FightOnhit(attacker, target, hit, delays, number): a bullet; answer with CallBulletHit
    {LuaFunc::FightOnhit, "FightOnhit", "llisi"},
    {LuaFunc::OnCurePoint, "OnCurePoint", "l"},
    // FightCellOnHit(attacker, x, z, delays, stillFor, stillAfter): a stroke; answer with CallPlayHit for each target
    {LuaFunc::FightCellOnHit, "FightCellOnHit", "lffsff"},
    // OnCastOver(attacker): the action has ended
    {LuaFunc::OnCastOver, "OnCastOver", "l"},
    {LuaFunc::OnHitObjAnimOver, "OnHitObjAnimOver", "l"},
    {LuaFunc::CheckDead, "CheckDead", "l"},
    {LuaFunc::HitOver, "HitOver", "l"},
    {LuaFunc::OnHitSound, "OnHitSound", "l"},
    // OnHideOtherPlayer(): units without a part in the action make way
    {LuaFunc::OnHideOtherPlayer, "OnHideOtherPlayer", ""},
    // OnShowOtherPlayer(): they come back
    {LuaFunc::OnShowOtherPlayer, "OnShowOtherPlayer", ""},
    // AnimationOver(id, 1): a movement has led back to rest; 0 for a preview
    {LuaFunc::AnimationOver, "AnimationOver", "li"},
    {LuaFunc::OnDeadOver, "OnDeadOver", "l"},
    // UiManagerOnShow(name, uiId): a window shows
    {LuaFunc::UiManagerOnShow, "UiManagerOnShow", "si"},
    // GuidOnClickNext(control, delay): the player has pressed what the tutorial shows
    {LuaFunc::GuidOnClickNext, "GuidOnClickNext", "if"},
    {LuaFunc::GuidPushEffectPos, "GuidPushEffectPos", nullptr},
    {LuaFunc::TimelineClose, "TimelineClose", ""},
    // TimelineStop(): it has ended
    {LuaFunc::TimelineStop, "TimelineStop", ""},
    {LuaFunc::MainSceneUIInit, "MainSceneUIInit", nullptr},
    {LuaFunc::UpdataCamPos, "UpdataCamPos", nullptr},
    {LuaFunc::SetUICameraOver, "SetUICameraOver", ""},
    {LuaFunc::FightStartReady, "FightStartReady", ""},
    // TimelineLoadOver(): the cut-scene begins
    {LuaFunc::TimelineLoadOver, "TimelineLoadOver", ""},
    // OnModelClick(0, id, 1, height): a tap on a character, from its feet, at 0, to its top, at 1; (1, -1, -1, 0) while
    // a finger moves
    {LuaFunc::OnModelClick, "OnModelClick", "iiii ilif"},
    {LuaFunc::GetInfoByPathResult, "GetInfoByPathResult", "s"},
    {LuaFunc::OnGiveName, "OnGiveName", nullptr},
    // GetModelInfo(charModelID): who plays at that place of a cut-scene? Answer with SetModelInfo
    {LuaFunc::GetModelInfo, "GetModelInfo", "s"},
    {LuaFunc::NotifyCallDrawEnd, "NotifyCallDrawEnd", ""},
    {LuaFunc::NotifyCallScreenTouch, "NotifyCallScreenTouch", ""},
    {LuaFunc::PlayCardShowCut, "PlayCardShowCut", ""},
    {LuaFunc::PlayArchiveCut, "PlayArchiveCut", ""},
    {LuaFunc::NotifyCallSetFramePlayOver, "NotifyCallSetFramePlayOver", ""},
    {LuaFunc::NotifyCardBackPlayOver, "NotifyCardBackPlayOver", ""},
    {LuaFunc::FightTextureLoadOver, "FightTextureLoadOver", ""},
    {LuaFunc::GuidMarkFalse, "GuidMarkFalse", "b"},
    {LuaFunc::NotifyDrawTimelineInitOver, "NotifyDrawTimelineInitOver", nullptr},
    {LuaFunc::NotifyShotSaveOver, "NotifyShotSaveOver", "s"},
    {LuaFunc::NotifyShotDenied, "NotifyShotDenied", ""},
    {LuaFunc::MicrophoneStateNotify, "MicrophoneStateNotify", "i e"},
    // OnTimelinePlayerDialogInput(): a tap on a line
    {LuaFunc::OnTimelinePlayerDialogInput, "OnTimelinePlayerDialogInput", ""},
    // OnTimelineOpenDialog(dialogId, stepId, playerId): a line begins
    {LuaFunc::OnTimelineOpenDialog, "OnTimelineOpenDialog", "iii"},
    {LuaFunc::OnTimelineCloseDialog, "OnTimelineCloseDialog", ""},
    {LuaFunc::OnDialogClickAutoBtn, "OnDialogClickAutoBtn", nullptr},
    {LuaFunc::SDKLoginDataSuccess, "SDKLoginDataSuccess", "sssssssss"},
    {LuaFunc::SDKLoginDataFail, "SDKLoginDataFail", "sss"},
    {LuaFunc::LogoutSuccess, "LogoutSuccess", ""},
    {LuaFunc::SwitchAccount, "SwitchAccount", ""},
    {LuaFunc::SDKSwitchAccountSuccess, "SDKSwitchAccountSuccess", "sssssssss"},
    {LuaFunc::CheckGiftCodeResult, "CheckGiftCodeResult", "s"},
    {LuaFunc::OnClickExitBtn, "OnClickExitBtn", ""},
    {LuaFunc::SDKLoginNoticeCallback, "SDKLoginNoticeCallback", "i"},
    {LuaFunc::SDKActivityNoticeCallback, "SDKActivityNoticeCallback", "i"},
    {LuaFunc::GetCidAndSerialBack, "GetCidAndSerialBack", "ss"},
    {LuaFunc::OnPingPacketBack, "OnPingPacketBack", "i"},
    {LuaFunc::OnDialogSoundEndBack, "OnDialogSoundEndBack", "u"},
    {LuaFunc::NotifyIOSMaskOrientation, "NotifyIOSMaskOrientation", nullptr},
    {LuaFunc::ScreenCaptureOver, "ScreenCaptureOver", ""},
    {LuaFunc::DissolveOver, "DissolveOver", ""},
    {LuaFunc::OnTimelinePauseCallLua, "OnTimelinePauseCallLua", ""},
    {LuaFunc::PlayChainLightningEffect, "PlayChainLightningEffect", "fi"},
    {LuaFunc::EffectBindCallBack, "EffectBindCallBack", "li"},
    {LuaFunc::OnGetPushToken, "OnGetPushToken", "s"},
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
    // An underscore leads into a table of the scripts.
    std::ranges::replace(name, '_', '.');
    return name;
}

}  // namespace client
