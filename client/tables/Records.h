#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// Rows of the tables outside the fights. The fields are the columns of their files, in order: whoever adds a column to
// a table adds it here.

/// A text of the game; a "\n" that is written out in the table is a line break here.
class LocalText : public std::string {
public:
    using std::string::string;
};

/// A text whose line breaks are written out as "\n".
class OneLineText : public std::string {
public:
    using std::string::string;
};

/// As std::array, for elements that hold texts or lists: in rows the compiler fails over a std::array of these.
template <class T, std::size_t N>
class Columns {
public:
    Columns() {}
    T& operator[](std::size_t index) { return mElements[index]; }
    const T& operator[](std::size_t index) const { return mElements[index]; }
    auto begin() { return mElements.begin(); }
    auto end() { return mElements.end(); }

private:
    std::array<T, N> mElements;
};

/// A colour whose parts go from 0 to 255.
struct ColorBaseRecord {
    int Id = 0;
    int Red = 0, Green = 0, Blue = 0, Alpha = 0;
};

/// The value of a skill for each level; see TableHelper::GetSkillUpgradingValue.
struct SkillUpgradingRecord {
    int Id = 0;
    int Type = 0;
    std::vector<int> Values;
    std::array<int, 5> Param{};
};

struct SoundRecord {
    int Id = 0;
    int IsAccelerate = 0;  ///< 1: left out at double speed
    std::string FullPathName;
    int SoundType = 0;   ///< 0 music, 1 interface, 2 dialogue, 3 effect
    float PanLevel = 0;  ///< 0 flat, 1 in space
    float Volume = 0;
    float MinDistance = 0;
    float Spread = 0;
    int IsLoop = 0;
    float Delay = 0;
    float FadeInTime = 0, FadeOutTime = 0;
    int CurMaxPlayingCount = 0;
    int Priority = 0;
};

struct IconRecord {
    int Id = 0;
    std::string Atlas;
    std::string Sprite;
};

/// An effect that scripts and scenes create. Times are in seconds.
struct EffectRecord {
    struct Shake {
        int ShakeType = 0;
        int ShakeDelayTime = 0;
        float ShakeMagnitude = 0, ShakeCount = 0, ShakeSpeed = 0, ShakeReduction = 0;
    };

    int Id = 0;
    std::string Path;
    float DelayDisplayTime = 0;
    float DelayLoadTime = 0;
    int MaxOwnNum = 0;
    int BroadcastType = 0;
    std::array<Shake, 4> Shakes;
    float X = 0, Y = 0, Z = 0;
    float RotationX = 0, RotationY = 0, RotationZ = 0;
    float Duration = 0;  ///< 0: until it is destroyed
    float LoopTime = 0;
    int MountPoint = 0;  ///< AttachPoint
    int Follow = 0;
    int IsZoom = 0;
    int SpeedType = 0;
    int PlayLevel = 0;
};

/// How a text floats up in a fight: it moves, rests, moves on and fades. Times are in milliseconds.
struct CombatTextRecord {
    int Id = 0;
    std::string Desc;
    int FontAdd = 0;   ///< DictionaryFight text in front
    int FontType = 0;  ///< 1: a gradient
    std::string FontPath;
    int StartX = 0, StartY = 0;              ///< the bounds of the random place to the side, both of x
    int MinY = 0, MaxY = 0;                  ///< the same upwards
    int Shadow = 0, Color1 = 0, Color2 = 0;  ///< ColorBase, -1 for none
    int FontSize1 = 0;
    int SpeedX1 = 0, SpeedY1 = 0;
    int AddSpeedXMin = 0, AddSpeedXMax = 0;
    int AddSpeedYMin = 0, AddSpeedYMax = 0;
    int MoveTime1 = 0;
    int EndFontSize1 = 0;
    int StopTime1 = 0;
    int SpeedX2 = 0, SpeedY2 = 0;
    int AddSpeedX2 = 0, AddSpeedY2 = 0;
    int MoveTime2 = 0;
    int EndFontSize2 = 0;
    int IntervalTime = 0;  ///< between hints of one group
    int QueueLimit = 0;    ///< -1: none
    int Group = 0;
    int IsShowShade = 0;
    int TextLayer = 0;
};

/// The effects of a place in the summoning scene.
struct LuckyCardEffectRecord {
    int Id = 0;
    std::string Path;
    int EffectId = 0;
};

/// A bone or child of models to which effects are fixed.
struct AttachPointRecord {
    int Id = 0;
    std::string Path;
};

/// A character who is shown while an update loads. Texts and icons are named by id.
struct LoadingDataRecord {
    int Id = 0;
    int LoadingType = 0;
    int LihuiPos = 0;    ///< 0: on the left
    std::string Param1;  ///< portrait
    std::string Param2;  ///< name
    std::string Param3;  ///< introduction
    std::string Param4;  ///< voice
    std::string Param5;  ///< icon of the role
    std::string Param6;  ///< icon of the quality
    float Scale = 0;
    float PosX = 0, PosY = 0;
    float FightScale = 0;
    float FightPosX = 0, FightPosY = 0;
};

/// A command of the developer console.
struct GMCommandRecord {
    int Id = 0;
    std::string Command;
    int Type = 0;
    int Count = 0;
    std::vector<std::string> Content;  ///< names of the parameters
    std::string Desc;
};

/// A text by id. Several tables have this form.
struct DictionaryRecord {
    int Id = 0;
    LocalText Desc;
    int SplitId = 0;
};

/// A text in several languages, for authoring tools; the client does not load this table.
struct FullDictionaryRecord {
    int Id = 0;
    OneLineText Desc, ChineseContent, EnglishContent;

    /// Fills it without a line of the table.
    void OnInitByData(int id, std::string_view desc, std::string_view content);
};

/// A window, for authoring tools; the client does not load this table.
struct UIRecord {
    int Id = 0;
    std::string Name;
    std::string Path;
    int GroupId = 0;
    std::vector<int> HuchiGroupId;
    int IsStack = 0;
    int DadId = 0;
    float posX = 0, posY = 0, posZ = 0;
    int CleanRes = 0;
    int Swallow = 0;
    int IsShowBg = 0;
    int IsHideSceneCamera = 0;
};

}  // namespace client
