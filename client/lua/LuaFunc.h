#pragma once

#include <cstdint>
#include <string>

namespace client {

/// The functions that the scripts define for us. The names are the scripts' names, the numbers are theirs too.
enum class LuaFunc : std::int32_t {
    GameInit,
    GameStart,
    GameUpdata,
    OnGameProcEvent,
    RecvMessage,
    OnDisconnected,
    OnConnectFault,
    OnConneted,
    OnDirectoryCheck,
    OnDirectoryDisconnected,
    OnDirectoryConnectFault,
    OnDirectoryServerList,
    AddBinds2,
    RemoveBinds2,
    SelectTargetInFight,
    ObjLoadOver,
    CreateSceneOver,
    FightClickBlank,
    LongTouchObj,
    DragCellEnd,
    FightDragModel,
    CheckIsPosHaveObj,
    PrepareDragModel,
    PrepareChangePos,
    FightObjOut,
    PerpareUIClickUp,
    ClickUIInFight,
    TellLuaFightCameraParam,
    UICommonTipsWindowFunction,
    SpeechPlayOver,
    FightOnhit,
    OnCurePoint,
    FightCellOnHit,
    OnCastOver,
    OnHitObjAnimOver,
    CheckDead,
    HitOver,
    OnHitSound,
    OnHideOtherPlayer,
    OnShowOtherPlayer,
    AnimationOver,
    OnDeadOver,
    UiManagerOnShow,
    GuidOnClickNext,
    GuidPushEffectPos,
    TimelineClose,
    TimelineStop,
    MainSceneUIInit,
    UpdataCamPos,
    SetUICameraOver,
    FightStartReady,
    TimelineLoadOver,
    OnModelClick,
    GetInfoByPathResult,
    OnGiveName,
    GetModelInfo,
    NotifyCallDrawEnd,
    NotifyCallScreenTouch,
    PlayCardShowCut,
    PlayArchiveCut,
    NotifyCallSetFramePlayOver,
    NotifyCardBackPlayOver,
    FightTextureLoadOver,
    GuidMarkFalse,
    NotifyDrawTimelineInitOver,
    NotifyShotSaveOver,
    NotifyShotDenied,
    MicrophoneStateNotify,
    OnTimelinePlayerDialogInput,
    OnTimelineOpenDialog,
    OnTimelineCloseDialog,
    OnDialogClickAutoBtn,
    SDKLoginDataSuccess,
    SDKLoginDataFail,
    LogoutSuccess,
    SwitchAccount,
    SDKSwitchAccountSuccess,
    CheckGiftCodeResult,
    OnClickExitBtn,
    SDKLoginNoticeCallback = 80,
    SDKActivityNoticeCallback,
    GetCidAndSerialBack,
    OnPingPacketBack,
    OnDialogSoundEndBack,
    NotifyIOSMaskOrientation,
    ScreenCaptureOver,
    DissolveOver,
    OnTimelinePauseCallLua,
    PlayChainLightningEffect = 90,
    EffectBindCallBack,
    OnGetPushToken,
    OnGetPackageName,
    LuaFunc_Size = 94
};

/// Describes a script function: its name, and its arguments by one letter each: b flag, i int, u unsigned, f float, d
/// double, l id, s text, e enumeration member, o native object. Blanks part alternatives.
struct EntryPoint {
    LuaFunc function;
    const char* name;
    /// Null when no native code calls it through LuaCall.
    const char* arguments;
};

/// Null for the numbers that no function has.
const EntryPoint* FindEntryPoint(LuaFunc function);
/// The name that the scripts know it by; the number for those without one.
std::string NameOf(LuaFunc function);

}  // namespace client
