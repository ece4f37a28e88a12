/*
 * Gives each row of the authors' tables a struct, partly by taking in structs of the client
 * itself. TableInit creates or finds a row, and FillRow turns the cells of a line into its fields
 * by the conversions of Table_Tamplet. These depend on the type: an int refuses text, a string
 * takes the cell as it is, a list is split. A new column therefore needs a field of the right type
 * at the same place. The defaults matter too, since a damaged new row is stored as far as it could
 * be read, and the rest keeps them.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "client/editortables/Table_Tamplet.h"
#include "client/tables/FightRecords.h"
#include "client/tables/Records.h"

/// The tables as authoring tools read them.
namespace client::DataTableEditor {

// The fields are the columns of the files, in order. Columns that repeat are an array of a struct with their names.

using client::AttachPointRecord;
using client::DictionaryRecord;
using client::EffectRecord;
using client::FightActionRecord;
using client::FightAniStateRecord;
using client::FightAttActionRecord;
using client::FightBulletRecord;
using client::FightCameraExRecord;
using client::FightDefActionRecord;
using client::FightEffectRecord;
using client::FightTextureActionRecord;
using client::FightTextureRecord;
using client::IconRecord;
using client::LoadingDataRecord;
using client::SoundRecord;

// Cut-scenes.

/// A step of a cut-scene that is being made.
struct CreateTimelineRecord {
    // The id stands first in each struct because TableInit takes the key of the row from the first
    // cell of the line, not from this field.
    int Id = 0;
    std::string ParentName;
    int SkipId = 0;
    int StepIndex = 0;
    std::string CharModelId;
    int DialogTime = 0;
    int CameraType = 0;
    // A number too large for a float is a fault and not an infinite position: 1e39 is refused.
    float PosX = 0, PosY = 0, PosZ = 0;
    float RotateY = 0;
};

/// A line of a dialogue, by group and step.
struct TimelineDialogueRecord {
    int Id = 0;
    int GroupId = 0;
    int StepId = 0;
    int Dic = 0;
    int Prop = 0;
    int FrameEffect = 0;
    // The name is a number here, so text typed into this column is a fault. FaceRecord, by
    // contrast, takes any text as its Name.
    int NpcName = 0;
    int NpcIcon = 0;
    int ActSoundId = 0;
    int NameBoard = 0;
};

// Voices and looks.

/// Lines and movements of a character for each occasion.
struct CharacterVoiceRecord {
    struct PartCountLine {
        int PartCountTip = 0, PartCountTime = 0, PartCountAction = 0;
        std::string PartCountMouth, PartCountFace;
        int PartCount = 0;
    };
    struct FriendLine {
        int FriendTip = 0, FriendTime = 0, FriendAction = 0;
        std::string FriendMouth, FriendFace;
        int Friend = 0;
    };
    struct GiftLine {
        int GiftTip = 0, GiftTime = 0, GiftAction = 0;
        std::string GiftMouth, GiftFace;
        int Gift = 0;
    };
    struct ThankLine {
        int GiftTipThank = 0, GiftTimeThank = 0, GiftActionThank = 0;
        std::string GiftMouthThank, GiftFaceThank;
        int GiftThank = 0;
    };
    // Here the action comes first, and the tip and time last. One struct shared with the lines
    // above would put the cells into the wrong fields.
    struct CorrectLine {
        int AnswerCorrectAct = 0;
        std::string AnswerCorrectMouth, AnswerFace;
        int AnswerCorrectTip = 0, AnswerCorrectTime = 0;
    };
    struct WrongLine {
        int AnswerWrongAct = 0;
        std::string AnswerWrongMouth, AnswerWrongFace;
        int AnswerWrongTip = 0, AnswerWrongTime = 0;
    };

    int Id = 0;
    int IntroduceTip = 0, Introduce = 0;
    int ObtainTip = 0, ObtainTime = 0, ObtainAction = 0;
    std::string ObtainMouth, ObtainFace;
    int RewardCard = 0;
    int FightSuccessTip = 0, FightSuccessTime = 0, FightSuccessAct = 0, FightSuccessVoice = 0;
    std::string FightSuccessMouth, FightSuccessFace;
    // Six columns for each of the five lines. Fifteen columns stand before them, so they take
    // columns 16 to 45, and the second line begins at 22.
    Columns<PartCountLine, 5> PartCounts;
    int ChangeMainTip = 0, ChangeMainTime = 0, ChangeMainAction = 0;
    std::string ChangeMainMouth, ChangeMainFace;
    int ChangeMain = 0;
    int UpStarTip = 0, UpStarTime = 0, UpStarAction = 0;
    std::string UpStarMouth, UpStarFace;
    int UpStar = 0;
    int StarMaxTip = 0, StarMaxTime = 0, StarMaxAction = 0;
    std::string StarMaxMouth, StarMaxFace;
    int StarMax = 0;
    int SkillTip = 0, SkillTime = 0, SkillAction = 0;
    std::string SkillMouth, SkillFace;
    int Skill = 0;
    int LevelTip = 0, LevelTime = 0, LevelAction = 0;
    std::string LevelMouth, LevelFace;
    int Level = 0;
    Columns<FriendLine, 4> Friends;
    Columns<GiftLine, 3> Gifts;
    // Table_Reload fills the same row again. An empty cell empties a FreshList, so a group that
    // the author has deleted is gone after that, while a plain vector would keep its old texts.
    Columns<FreshList<std::string>, 6> ActivityDialogueGroup, ActivityDialogueGroup1;
    Columns<ThankLine, 4> Thanks;
    int CardFight = 0;
    Columns<CorrectLine, 2> CorrectAnswers;
    Columns<WrongLine, 2> WrongAnswers;
    int AnswerFailedTip = 0, AnswerSuccessTip = 0;
    int FashionTip = 0, FashionTipTime = 0, FashionAction = 0;
    std::string FashionMouth, FashionExpression;
    int FashionVoice = 0;
};

// Two columns: the key, and a text that is stored as it stands.
struct FaceRecord {
    int Id = 0;
    std::string Name;
};

struct AnimationRecord {
    /// A part of the model that fades for a while.
    struct HidePart {
        int HideModelPart = 0;
        float HideModelDelay = 0, HideModelAlpha = 0, HideModelTime = 0;
    };

    int Id = 0;
    std::string AinmName;
    int WrapMode = 0;
    // A double also takes numbers that are too large for a float field.
    double SPEED = 0;
    double TransitTime = 0;
    int LoopTime = 0;
    int LoopOverAnimId = 0;
    int IsCanBreak = 0;
    // Without the braces, the numbers of a row that is declared as a plain local variable would be
    // unset.
    std::array<int, 6> StartEffect{};
    std::array<int, 2> TargetEffect{};
    int IsCallEnd = 0;
    int NextAnimId = 0;
    int SoundID = 0;
    int UpLayer = 0, DownLayer = 0;
    // Four columns for each part, behind 21 others, so columns 22 to 33. A fault told for column
    // 28 is the HideModelAlpha of the second part, which begins at 26.
    std::array<HidePart, 3> HideParts;
};

// Fights.

/// A fight of the story: its place, its cut-scenes, who takes part, and what it brings.
struct FightRecord {
    int Id = 0;
    std::string Name;
    int SceneId = 0;
    // A cell such as "3|4" gives two numbers. An empty cell leaves the list as it was: empty in
    // the new row of Table_Init, but with its former numbers after Table_Reload.
    std::vector<int> RowCols, RowLimits;
    int EnterCG = 0, EnterDialogue = 0;
    int OutCG = 0, OutDialogue = 0;
    int IsSaveArray = 0;
    int BattleArray = 0;
    int IsShowWinPage = 0;
    int IsAutoCamera = 0;
    int PreViewIndex = 0, ViewIndex = 0;
    int TransTime = 0;
    int ScriptId = 0;
    int IsShowCardUI = 0;
    int CardCount = 0;
    // The two lists come from separate cells that are split on their own, so their lengths need
    // not agree. Whoever pairs them by index has to look at both sizes. The same holds for the
    // other lists with positions below.
    std::vector<int> MustCardsId, MustCardsPos;
    std::vector<int> ForbiddenCards;
    std::vector<int> SystemCards, SystemCardsPos;
    std::vector<int> NpcIds, NpcIdsPos;
    int NextFightId = 0;
    int EventId = 0;
    // Each of the sixteen cells is a list of its own, and an empty cell empties it on a reload
    // too. They take columns 29 to 44 and MainId follows in 45 to 60, so the first entries of both
    // stand sixteen columns apart.
    Columns<FreshList<int>, 16> pos;
    std::array<int, 16> MainId{};
    int Exp = 0;
    int FirstReward = 0;
    int First4Select1 = 0;
    int FirstFlag = 0;
    int GuideFlag = 0;
    int JumpStoryFlag = 0;
    int Reward = 0;
    int MultiReward = 0, MultiRewardCount = 0;
    int ContentType = 0, ContentId = 0;
    int VictoryCon = 0;
    std::array<int, 3> Star{}, StarFlag{};
    int FaildCon = 0;
    int LimitRound = 0;
    int SuccessBackUI = 0;
    std::array<int, 3> AchieveCon{}, AchieveId{};
    // Split like the lists of whole numbers, but with fractions: "1.5|0|2" gives three values. One
    // bad piece makes the whole cell a fault.
    std::vector<float> FightMIdPos;
    int SingleActConsume = 0, TeamActConsume = 0;
    int FailedActBack = 0, TeamFailedActBack = 0;
    int IsSaveVideo = 0;
};

struct BuffRecord {
    // Nine columns: the two single numbers and the seven of the array.
    struct Part {
        int effectid = 0;
        int effectpoint = 0;
        std::array<int, 7> effectparam{};
    };

    int Id = 0;
    int Name = 0, Desc = 0;
    int Icon = 0;
    int IsView = 0;
    int Sound = 0;
    std::array<int, 3> Effect{};
    int BuffDelayType = 0, BuffDelay = 0;
    int WindIcon = 0, BuffTipIcon = 0;
    int EffectOwner = 0;
    int EnterBuff = 0, EnterBuffMissType = 0;
    int DurationType = 0, Duration = 0;
    int GetBuffLayer = 0;
    int WaveDisappear = 0;
    int BigEffectType = 0, EffectType = 0, EffectAddType = 0;
    int CanDispel = 0;
    int Die = 0, DieDisappear = 0;
    int HuchiId = 0, TihuanId = 0, PriorityId = 0;
    int BearMax = 0, LayerMax = 0;
    int BeforBuff = 0, BeforeDisappear = 0;
    // Six parts of nine columns behind 33 others, so columns 34 to 87. The second part begins at
    // 43.
    std::array<Part, 6> Parts;
};

/// The cells around a target that a skill reaches.
struct SkillArea2Record {
    struct Area {
        int Row = 0, Col = 0;
        int BuffId = 0, BuffDelay = 0;
        int EffectId = 0, EffectDelay = 0;
    };

    int Id = 0;
    std::string Name;
    int CellType = 0;
    int Count = 0, CountLimit = 0;
    int FindContion = 0;
    int SortParam = 0;
    int CellCountLimit = 0, CellFindContion = 0;
    std::vector<int> CellSortParam;
    // Twenty areas of six columns behind ten others, so columns 11 to 130. The third area begins
    // at 11 + 2 * 6 = 23.
    std::array<Area, 20> Areas;
};

// Characters.

struct CharModelRecord {
    int Id = 0;
    int BaseFightAnimPath = 0;
    int Desc = 0;
    int NewFlag = 0;
    std::string ResPath, ResPathShow;
    std::string AnimPath, AnimPathFight, AnimPathUI;
    std::string PicName;
    std::string SkillResPath, CombinationSkillPic;  ///< pictures below "Texture/Card"
    double HeadInfoHeight = 0;
    double Scale = 0, EffectScale = 0;
    int FightSound = 0, BeatMusic = 0, DeadSound = 0;
    std::vector<int> NormalAttSound;
    int NormalAttDelay = 0;
    std::vector<int> SkillAttSound;
    int SkillAttDelay = 0;
    int DieAnimation = 0;
    int BornEffectId = 0, DieEffectId = 0;
    int UIOffcet = 0, UIHightOffcet = 0;
    int LeftModelOffset = 0, RightModelOffset = 0;
    int HallPos = 0, HallRotation = 0, HallZoom = 0;
    int Xoffset = 0, Yoffset = 0;
    std::string MeshHead, MeshFace, MeshBody, MeshOther1, MeshOther2;
    // Empty pieces stay as empty texts, so the later ones keep their index: in "a||b", "b" is at
    // 2.
    std::vector<std::string> FightOutPoint, FightInPoint;
};

struct CharacterBaseRecord {
    int Id = 0;
    int Name = 0;
    int CharModelID = 0;
    std::string CardPic;
    int HeadIcon = 0, SpeedLineIcon = 0, AutoIconId = 0, HalfIcon = 0, SquareIcon = 0;
    int FightIcon = 0, RailIcon = 0, ListPic = 0, BossHeadIcon = 0, FragmentHeadIcon = 0;
    std::string BGTexture;
    int Type = 0;
    int InitEnery = 0, MaxEnery = 0;
    int ExdataId = 0;
    int Sex = 0, BloodType = 0;
    int DieRemove = 0;
    int CharacterDetail = 0;
    int Title = 0;
    int HandBookId = 0;
    int CompanySkillID = 0;
    std::vector<int> CompanyCard;
    float Scale = 0, PosX = 0, PosY = 0;
    float FightScale = 0, FightPosX = 0, FightPosY = 0;
    int Fade2DCardIcon = 0;
};

struct CavalierDressRecord {
    struct Attribute {
        int AttrType = 0;
        // Both lists empty themselves for an empty cell, so a reload leaves no numbers of an
        // attribute that was removed.
        FreshList<int> AttrId, AttrValue;
        int AttrDesc = 0;
    };

    int Id = 0;
    int FashionName = 0, FashionDesc = 0, PreDesc = 0;
    int Flag = 0;
    int FashionItemId = 0, FashionCV = 0, FashionHead = 0, FashionFrame = 0, FashionCharacter = 0, FashionVioce = 0;
    int GetWayType = 0;
    std::array<int, 2> GetWay{};
    // Four columns for each attribute, each list being one cell, behind fourteen others: columns
    // 15 to 22, with the second attribute from 19.
    Columns<Attribute, 2> Attributes;
    int Exdata64TimeType = 0;
};

struct PhotoFrameRecord {
    int Id = 0;
    int Name = 0, Desc = 0;
    int Res = 0;
    int Animation = 0;
    int ConId = 0;
    int BgId = 0;
    int IsClientShow = 0;
    int EffectId = 0, EffectIcon = 0;
    int TimeTpye = 0;
    int EffectTime = 0;
    int Exdata = 0;
};

// The story's screens.

struct EpisodelPositionRecord {
    int Id = 0;
    int CapterId = 0, ContentId = 0;
    float PosX = 0, PoxY = 0;
    // Size and rotation are texts as well. Loading copies them unchanged and does not look at
    // whether they hold numbers, so whoever uses them has to parse them.
    std::string LineAtlas, LineSpriteName, LineSize, LineRotate;
};

struct LookBackSublistRecord {
    struct Entry {
        int Type = 0, TypeId = 0;
    };

    int Id = 0;
    int CapterId = 0;
    int FlagId = 0, JumpStoryFlag = 0, FlagIdGuide = 0;
    int Name = 0, Title = 0;
    int ShowBg = 0;
    // Pairs of type and id, side by side, in columns 9 to 18: the third pair is in 13 and 14.
    std::array<Entry, 5> Entries;
    int DialoguePic = 0, ScenePic = 0;
    std::string RelationPic;
    int Reward = 0, Count = 0, RewardFlagId = 0;
    int PageCount = 0, PageIndex = 0;
    int LeftOrRight = 0;
    std::string PicPos, PopPos;
    int PopRotation = 0;
    std::string TitlePos;
    int TitleRotation = 0;
    std::string BgIcon, BgIconName, BgSize;
    std::string CharacterIcon, CharacterIconName, CharacterPos;
    int CharacterRotation = 0;
    std::string PopIcon, PopIconName, PopSize;
    int PopContent = 0;
    std::string PopLabelSize, PopLabelPos, CharacterSize, TitleLabelPos;
    int TitleCenterPos = 0;
    std::string TitleNumPos, TitleBGSize;
    int FlagId2 = 0, FlagId2IsWithFlagId = 0;
    int FlagId3 = 0, FlagId3IsWithFlagId = 0;
};

}  // namespace client::DataTableEditor
