#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "client/core/Logger.h"
#include "client/editortables/TableInit.h"
#include "client/editortables/TalbeHelper.h"
#include "client/tables/FightActionData.h"
#include "client/tables/FightResource.h"

namespace client::DataTableEditor {

/// The packed texts of a fight action taken apart, as the game does it.
using FightActionDataEditor = FightActionData;

/// Files that a fight action needs, as paths below the data path.
struct FightResource {
    ResourcePaths EffList;
    ResourcePaths SoundList;
    ResourcePaths CamList;
    ResourcePaths TextureList;
};

/// For tools that list what a cut-scene needs.
struct TimelineResource {
    std::vector<std::string> ModelList;
    std::vector<std::string> AnimatorList;
};

/// The tables of a project, for authoring tools. They are empty until a tool loads them:
///
///     TalbeHelper::SetDataPath("demo/Client/Assets");
///     EditorTable::OnInitFaceTable();
///     EditorTable::ForeachFace([](const FaceRecord& face) { … return true; });
///
/// Loaders log and throw what they cannot read.
namespace EditorTable {

// Where the files lie that the tables name.

inline std::string ResPathBase = "Res/";
inline std::string ResEndPath = ".prefab";
inline std::string MatEndPath = ".mat";
inline std::string ControllerEndPath = ".controller";
inline std::string ModelPathBase = "Res/Model/";
inline std::string EffectPathBase = "Res/Effect_/Skill/";
inline std::string MatPathBase = "Res/Material/";
inline std::string CameraPathBase = "Res/Camera/Prefab/";
inline std::string TexturePathBase = "Res/Texture/Card";

/// Whether OnLog writes.
inline bool LogOpenState = false;
void OnLog(const std::string& text);

/// The rows of one table.
template <class Row>
inline KeyedRows<int, Row> RowsOf;

template <class Row>
struct Loader {
    void operator()() const { Load(); }
    static void Load(TableFolder folder = LayoutOf<Row>.folder) {
        const std::string path = TalbeHelper::GetPath(folder, std::string(LayoutOf<Row>.name));
        TableInit<Row>::Table_Init(path, RowsOf<Row>);
    }
};

/// Null for an id that is not there.
template <class Row>
struct Lookup {
    std::shared_ptr<Row> operator()(int id) const { return RowsOf<Row>.Find(id); }
};

/// Visits the rows in the order of their file, until the visitor answers false.
template <class Row>
struct Walk {
    const char* missing;

    void operator()(const std::function<bool(Row& row)>& act) const {
        if (!act) return Logger::Error("{0}", missing);
        for (const auto& row : RowsOf<Row>)
            if (!act(*row)) return;
    }
};

inline constexpr Loader<CharModelRecord> OnInitCharModelTable;
inline constexpr Loader<BuffRecord> OnInitBuffTable;
inline constexpr Loader<IconRecord> OnInitIconTable;
inline constexpr Loader<FaceRecord> OnInitFaceTable;
inline constexpr Loader<EpisodelPositionRecord> OnInitEpisodePositionTable;
inline constexpr Loader<SkillArea2Record> OnInitSkillArea2Table;
inline constexpr Loader<PhotoFrameRecord> OnInitPhotoFrameTable;
inline constexpr Loader<EffectRecord> OnInitEffectTable;
inline constexpr Loader<CharacterVoiceRecord> OnInitCharacterVoiceTable;
inline constexpr Loader<FightBulletRecord> OnInitFightBulletTable;
inline constexpr Loader<SoundRecord> OnInitSoundTable;
inline constexpr Loader<FightDefActionRecord> OnInitFightDefActionTable;
inline constexpr Loader<FightTextureRecord> OnInitFightTextureTable;
inline constexpr Loader<FightActionRecord> OnInitFightActionTable;
inline constexpr Loader<FightAttActionRecord> OnInitFightAttActionTable;
inline constexpr Loader<FightCameraExRecord> OnInitFightCameraExTable;
inline constexpr Loader<FightEffectRecord> OnInitFightEffectTable;

inline constexpr Lookup<FightBulletRecord> GetFightBullet;
inline constexpr Lookup<CharacterBaseRecord> GetCharacterBase;
inline constexpr Lookup<CharModelRecord> GetCharModel;
inline constexpr Lookup<CharacterVoiceRecord> GetCharacterVoiceData;
inline constexpr Lookup<SoundRecord> GetSound;
inline constexpr Lookup<EffectRecord> GetEffect;
inline constexpr Lookup<IconRecord> GetIcon;
inline constexpr Lookup<FightAttActionRecord> GetFightAttAction;
inline constexpr Lookup<FightDefActionRecord> GetFightDefAction;
inline constexpr Lookup<FightEffectRecord> GetFightEffect;
inline constexpr Lookup<FightTextureRecord> GetFightTexture;
inline constexpr Lookup<FightCameraExRecord> GetFightCameraEx;

inline constexpr Walk<CharModelRecord> ForeachCharModel{"Foreach CharModel act is null"};
inline constexpr Walk<CharacterBaseRecord> ForeachCharacterBase{"Foreach CharacterBase act is null"};
inline constexpr Walk<CreateTimelineRecord> ForeachCreateTimelineBase{"Foreach ForeachCreateTimelineBase act is null"};
inline constexpr Walk<TimelineDialogueRecord> ForeachTimelineDialogue{"Foreach TimelineDialogue act is null"};
inline constexpr Walk<FightActionRecord> ForeachFightAction{"Foreach FightAction act is null"};
inline constexpr Walk<BuffRecord> ForeachBuff{"Foreach buff act is null"};
inline constexpr Walk<SkillArea2Record> ForeachSkillArea2{"Foreach SkillArea2 act is null"};
inline constexpr Walk<PhotoFrameRecord> ForeachPhotoFrame{"Foreach PhotoFrame act is null"};
inline constexpr Walk<EffectRecord> ForeachEffect{"Foreach effect act is null"};
inline constexpr Walk<IconRecord> ForeachIcon{"Foreach icon act is null"};
inline constexpr Walk<FaceRecord> ForeachFace{"Foreach face act is null"};
inline constexpr Walk<EpisodelPositionRecord> ForeachEpisodePosition{"Foreach EpisodelPositionRecord  act is null"};

// Several tables at once.

/// Models and characters, as the data editor has them.
void Init();
/// Models, and the cut-scene that is being made.
void InitTimelineTable();
/// Models, also by the names of their files. Each call adds them to DicFileName2CharModel again.
void InitFileName2DataTable();
/// Sounds, and lines of dialogues, also by group and step.
void InitTimelineDialogueAndSound();
/// Loads the tables of fight actions, and then the actions by name.
void InitFightActionDictionary();
/// The loaded fight actions by name. Throws for the first one that cannot be read, or whose name another one has.
void InitFightActionDictionaryEx();
/// Adds one action. Throws for a row that cannot be read, and for a name that another action has.
void AddFightAction(const std::shared_ptr<FightActionRecord>& row);

/// The line that was loaded last for this step.
std::shared_ptr<TimelineDialogueRecord> GetTimelineDialogue(int group, int step);
inline std::shared_ptr<TimelineDialogueRecord> GetTimelineDialogue(int id) {
    return RowsOf<TimelineDialogueRecord>.Find(id);
}

// Paths of a model's files. Empty, after a line in the log, when there is no such model.

std::optional<std::string> GetCharModelPath(int id);
std::optional<std::string> GetCharModelTimelineAnimPath(int id);
/// The pictures of all models with this file, without folder and ending.
std::vector<std::string> GetCardTextureByModelName(const std::string& fileName);

inline KeyedRows<std::string, FightActionRecord> DicFightActionRecord;
/// An action that somebody assists is here twice: the second time as the assistant plays it, with "Assist" behind its
/// name.
inline KeyedRows<std::string, const FightActionDataEditor> DicFightActionData;
inline std::unordered_map<std::string, std::vector<std::shared_ptr<CharModelRecord>>> DicFileName2CharModel;

// Files that fight actions need.

/// Told of each id that stands in an action, but not in its table.
using MissingRow = std::function<void(std::string_view table, int id)>;
/// Finds the files of all actions whose names hold the text.
FightResource GetFightResource(const std::string& acName, const MissingRow& missing = {});
/// Adds the files of one action of DicFightActionData. Throws for a name that is not there.
void GetFightResourceOperation(const std::string& acName, FightResource& fr, const MissingRow& missing = {});

}  // namespace EditorTable

}  // namespace client::DataTableEditor
