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
    {LuaFunc::SelectTargetInFight, "SelectTargetInFight", "dffi"},
    {LuaFunc::ObjLoadOver, "ObjLoadOver", "l"},
    {LuaFunc::CreateSceneOver, "CreateSceneOver", "i"},
    {LuaFunc::FightClickBlank, "FightClickBlank", "ffi"},
    {LuaFunc::LongTouchObj, "LongTouchObj", "d"},
    {LuaFunc::DragCellEnd, "DragCellEnd", "fffl iiil"},
    {LuaFunc::FightDragModel, "FightDragModel", "fffl"},
    {LuaFunc::CheckIsPosHaveObj, "CheckIsPosHaveObj", "fff"},
    {LuaFunc::PrepareDragModel, "PrepareDragModel", "fffi fffl"},
    {LuaFunc::PrepareChangePos, "PrepareChangePos", "lii"},
    {LuaFunc::FightObjOut, "FightObjOut", "l"},
    {LuaFunc::PerpareUIClickUp, "PerpareUIClickUp", "ii"},
    {LuaFunc::ClickUIInFight, "ClickUIInFight", ""},
    {LuaFunc::TellLuaFightCameraParam, "TellLuaFightCameraParam", "ssf"},
    {LuaFunc::UICommonTipsWindowFunction, "UICommonTipsWindowFunction", "s"},
    {LuaFunc::SpeechPlayOver, "SpeechPlayOver", ""},
    {LuaFunc::FightOnhit, "FightOnhit", "llisi"},
    {LuaFunc::OnCurePoint, "OnCurePoint", "l"},
    {LuaFunc::FightCellOnHit, "FightCellOnHit", "lffsff"},
    {LuaFunc::OnCastOver, "OnCastOver", "l"},
    {LuaFunc::OnHitObjAnimOver, "OnHitObjAnimOver", "l"},
    {LuaFunc::CheckDead, "CheckDead", "l"},
    {LuaFunc::HitOver, "HitOver", "l"},
    {LuaFunc::OnHitSound, "OnHitSound", "l"},
    {LuaFunc::OnHideOtherPlayer, "OnHideOtherPlayer", ""},
    {LuaFunc::OnShowOtherPlayer, "OnShowOtherPlayer", ""},
    {LuaFunc::AnimationOver, "AnimationOver", "li"},
    {LuaFunc::OnDeadOver, "OnDeadOver", "l"},
    {LuaFunc::UiManagerOnShow, "UiManagerOnShow", "si"},
    {LuaFunc::GuidOnClickNext, "GuidOnClickNext", "if"},
    {LuaFunc::GuidPushEffectPos, "GuidPushEffectPos", nullptr},
    {LuaFunc::TimelineClose, "TimelineClose", ""},
    {LuaFunc::TimelineStop, "TimelineStop", ""},
    {LuaFunc::MainSceneUIInit, "MainSceneUIInit", nullptr},
    {LuaFunc::UpdataCamPos, "UpdataCamPos", nullptr},
    {LuaFunc::SetUICameraOver, "SetUICameraOver", ""},
    {LuaFunc::FightStartReady, "FightStartReady", ""},
    {LuaFunc::TimelineLoadOver, "TimelineLoadOver", ""},
    {LuaFunc::OnModelClick, "OnModelClick", "iiii ilif"},
    {LuaFunc::GetInfoByPathResult, "GetInfoByPathResult", "s"},
    {LuaFunc::OnGiveName, "OnGiveName", nullptr},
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
    {LuaFunc::OnTimelinePlayerDialogInput, "OnTimelinePlayerDialogInput", ""},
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
