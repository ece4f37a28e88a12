#pragma once

#include <array>
#include <string>
#include <utility>

namespace client {

// Rows of the tables that describe fights. The fields are the columns of their files, in order: whoever adds a column
// to a table adds it here. Times are in seconds. The packed texts are taken apart by FightActionData.

/// An animator state of the fighters, by which the lists of FightAttActionRecord are found.
struct FightAniStateRecord {
    int Id = 0;
    std::string Name;
};

/// An action as scripts name it.
struct FightActionRecord {
    int Id = 0;
    std::string Name;
    std::string EditName;       ///< for authors
    std::string AttStr;         ///< FightAttAction ids; the first is the attacker's
    int DefId = 0;              ///< FightDefAction, -1 for none
    int AssistID = 0;           ///< FightAttAction of who assists, -1 for nobody
    std::string AssistIDGroup;  ///< the same for further assistants
};

/// How an attacker plays an action.
struct FightAttActionRecord {
    int Id = 0;
    int IsReady = 0;  ///< 1: goes to the target at once
    float Delay = 0;  ///< before it begins
    float GoParam = 0;
    float BackParam = 0;
    float Dis = 0;   ///< kept from the target
    int GoType = 0;  ///< MoveType: whether GoParam is a time or a speed
    int BackType = 0;
    std::string ActStr;
    std::string EffStr;
    std::string BulletStr;
    std::string CamStr;
    std::string SoundStr;
    std::string SoundHitStr;
    std::string Face;
    std::string Shield;
    std::string TextureStr;
    std::string ChangeScreen;
    std::string SlowSpeed;
    float StartDistance = 0;
    std::string LightControl;
    std::string DrawTime;
    std::string ShieldPlayer;
    std::string SceneModelData;
    std::string SkyAndAmbientLight;
    std::string ShowMainLight;
    int ActionType = 0;
    std::string SkillBeginPic;  ///< "null" for none
    std::string ACESData;
    int TargetDistance = 0;
    std::string Shock;
    float ProcessDis = 0;
    std::string AssistOffset;
    std::string ProcessMoveData;
    std::string RadialBlur;
    std::string HitDelay;
    std::string HandBookNode;
    float SecondStartDis = 0;
};

/// How defenders react, hit by hit.
struct FightDefActionRecord {
    int Id = 0;
    std::string DefStr;
    std::string EffStr;
    std::string ShakeStr;
    std::string HitSound;
};

struct FightEffectRecord {
    int Id = 0;
    std::string Name;
    float Delay = 0;
    float Duration = 0;  ///< -1: as long as the action
    int Target = 0;      ///< 0: on the attacker
    int Follow = 0;
    int Mount = 0;  ///< AttachPoint
    float DelayDestroy = 0;
    float PostionX = 0, PostionY = 0, PostionZ = 0;
    float DirectionX = 0, DirectionY = 0, DirectionZ = 0;
    float Speed = 0;
    int ShakeType = 0;
    float ShakeDelay = 0;
    float ShakeMagnitude = 0;
    int ShakeCount = 0;
    float ShakeSpeed = 0;
    float ShakeDecay = 0;
    float LeftFollowTime = 0;
    int EffectLoopType = 0;
    int SlowdownType = 0;
    int isOpenLightningChain = 0;
    float LightningChainGap = 0;
};

struct FightBulletRecord {
    int Id = 0;
    std::string Name;
    float Delay = 0;
    std::string BulletName;  ///< "Line", "Rotate", a track asset, or "NONE"
    int Mount = 0;
    float StartOffx = 0, StartOffy = 0, StartOffz = 0;  ///< added at the target, whatever the name says
    float EndOffx = 0, EndOffy = 0, EndOffz = 0;        ///< added at the attacker
    float Speed = 0;
    int Num = 0;  ///< of volleys
    float NumTime = 0;
    int Count = 0;  ///< in each volley
    float Radius = 0;
    float FlyDis = 0;
    float RotateSpeed = 0;
    float StartAngle = 0;
    float AllAngle = 0;
    int AngleCount = 0;
    int EndEffect = 0;  ///< FightEffect, -1 for none
    int BeginSound = 0;
    int EndSound = 0;
    int TargetIsPerson = 0;
    int WhichBullet = 0;
};

struct FightCameraExRecord {
    int Id = 0;
    std::string Name;
    float Delay = 0;
    std::string BindParam;
    std::string Setting;
    int LeftAttack = 0;
    int IsMoreScreen = 0;
};

/// A picture that cuts into the fight.
struct FightTextureRecord {
    int Id = 0;
    float LastTime = 0;
    float Delay = 0;
    std::string Icon;
    std::string Effect;
    float PosX = 0, PosY = 0;
    float Area = 0;
    std::string Display;  ///< FightTextureAction ids
    std::pair<std::string, std::string> EffectExtra;
    std::array<int, 3> EffectLay{};
    std::string Icon1;
};

/// A movement of a cut-in picture.
struct FightTextureActionRecord {
    int Id = 0;
    int Type = 0;
    float StartTime = 0, EndTime = 0;
    float StartParam = 0, EndParam = 0;
    int OperationType = 0;
};

struct FightSplitScreenRecord {
    int Id = 0;
    float Delay = 0;
    float LastTime = 0;
    float PosX = 0, PosY = 0;
    float OffsetTime = 0;
    float CutPos = 0;
};

}  // namespace client
