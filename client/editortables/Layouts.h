/*
 * Ties each record type to its table at compile time: file name, folder, whether the game reads it
 * too, and the rules for its rows. LayoutOf picks the entry by type, so loaders, checks and log
 * lines take a table's name and place from the same list. A new table needs exactly one entry
 * here: with none, or with two for the same type, LayoutOf does not compile.
 */
#pragma once

#include <string_view>
#include <tuple>

#include "client/editortables/Records.h"
#include "client/tables/RowReader.h"

namespace client::DataTableEditor {

/// Where a table lies in a project; see TalbeHelper.
enum class TableFolder { Config, Game, NoBuild, CreateTimeline };

/// Properties of a table beyond the columns of its rows.
template <class Row>
struct TableLayout {
    /// The name of its file, without the ending.
    std::string_view name;
    // Loader takes this folder unless its caller names another. Most entries below give their
    // values by position, so the order of these fields matters.
    TableFolder folder;
    /// The game reads the same file, and ends at the first line of fewer than two characters.
    bool isOfGame = false;
    // Holds for entries that give no rules. Rules in an entry replace this value as a whole:
    // CreateTimeline sets only refuses, and so does not get exactWidth from here.
    RowRules rules{.exactWidth = true};
};

// For the list below.
inline constexpr bool OfGame = true;
// RowRules with its own defaults, in place of the exactWidth that TableLayout sets.
inline constexpr RowRules AnyWidth{};

/// All tables that authoring tools know.
inline constexpr std::tuple TableLayouts{
    TableLayout<CreateTimelineRecord>{
        .name = "CreateTimeline", .folder = TableFolder::CreateTimeline, .rules = {.refuses = true}},
    TableLayout<TimelineDialogueRecord>{"TimelineDialogue", TableFolder::Game},
    TableLayout<SoundRecord>{"Sound", TableFolder::Game, OfGame},
    TableLayout<CharModelRecord>{"CharModel", TableFolder::Game},
    TableLayout<AttachPointRecord>{"AttachPoint", TableFolder::Game, OfGame},
    TableLayout<LoadingDataRecord>{"LoadingData", TableFolder::Game, OfGame},
    TableLayout<DictionaryRecord>{"Dictionary", TableFolder::Game, OfGame},
    TableLayout<FightAniStateRecord>{"FightAniState", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightActionRecord>{"FightAction", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightAttActionRecord>{"FightAttAction", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightDefActionRecord>{"FightDefAction", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightEffectRecord>{"FightEffect", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightTextureRecord>{"FightTexture", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightTextureActionRecord>{"FightTextureAction", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightCameraExRecord>{"FightCameraEx", TableFolder::Game, OfGame, AnyWidth},
    TableLayout<FightBulletRecord>{"FightBullet", TableFolder::Game, OfGame},
    TableLayout<CharacterBaseRecord>{"CharacterBase", TableFolder::Config},
    TableLayout<CharacterVoiceRecord>{"CharacterVoice", TableFolder::NoBuild},
    TableLayout<FaceRecord>{"Face", TableFolder::NoBuild},
    TableLayout<IconRecord>{"Icon", TableFolder::NoBuild, OfGame},
    TableLayout<AnimationRecord>{"Animation", TableFolder::NoBuild},
    TableLayout<EffectRecord>{"Effect", TableFolder::NoBuild, OfGame},
    TableLayout<BuffRecord>{"Buff", TableFolder::NoBuild},
    TableLayout<SkillArea2Record>{"SkillArea2", TableFolder::NoBuild},
    TableLayout<PhotoFrameRecord>{"PhotoFrame", TableFolder::NoBuild},
    TableLayout<CavalierDressRecord>{"CavalierDress", TableFolder::NoBuild},
    TableLayout<EpisodelPositionRecord>{"EpisodelPosition", TableFolder::NoBuild},
    TableLayout<LookBackSublistRecord>{"LookBackSublist", TableFolder::NoBuild},
    TableLayout<FightRecord>{"Fight", TableFolder::NoBuild}};

// A reference into the list, not a copy. The names are literals, so views of them, as in
// DamagedRows, stay valid as long as the program runs.
template <class Row>
inline constexpr const TableLayout<Row>& LayoutOf = std::get<TableLayout<Row>>(TableLayouts);

}  // namespace client::DataTableEditor
