/*
 * Defines the global tables, loads them from text and passes the protocol rows on. Each table
 * pairs a name with a reader whose rules are fixed at compile time. Load fetches the text and
 * Parse sends its lines through that reader, which builds the rows. Init depends on its order: the
 * protocol tables have to be filled before their rows are copied into TarvoProtocol at the end.
 */
#include "client/tables/Table.h"

#include <stdexcept>

#include "client/core/Logger.h"
#include "client/resources/AssetFile.h"
#include "client/tables/RowReader.h"
#include "client/tables/TableProtocol.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"

namespace client::Table {
namespace {

/// Lines of another width are logged.
constexpr RowRules Exact{.exactWidth = true};
// Cells beyond the last column pass without a word here. A line that is too short is still logged,
// because the reader runs out of cells.
constexpr RowRules Loose{};
/// A damaged row ends the table.
constexpr RowRules Strict{.refuses = true};

// A fault is thrown through Parse to Load: if the third row is damaged, the first two stay and
// nothing after them is read.
std::shared_ptr<const ProtocolRow> ReadProtocol(const TableCells& cells, const std::string&) {
    // Both tables have this name in the log.
    return ReadRow<ProtocolRow, Strict>(cells, "Protocol.txt");
}

// The comma fold runs from left to right, so the order of the arguments is the order of loading.
template <class... Tables>
void LoadAll(Tables&... tables) {
    (Load(tables), ...);
}

// Copies the rows themselves, not the pointers, so loading a table again later does not change
// what the receiver holds.
template <class Row>
std::vector<Row> Copy(const RowTable<Row>& table) {
    std::vector<Row> rows;
    for (const auto& row : table.Rows()) rows.push_back(*row);
    return rows;
}

}  // namespace

// The name serves three purposes: "Sound" becomes the path "Table/Sound.txt" in Load, "Sound.txt"
// in reports of faulty rows, and stands alone in the message about a missing id.
RowTable<ColorBaseRecord> ColorBase{"ColorBase", ReadRow<ColorBaseRecord, Exact>};
RowTable<SkillUpgradingRecord> SkillUpgrading{"SkillUpgrading", ReadRow<SkillUpgradingRecord, Exact>};
RowTable<SoundRecord> Sound{"Sound", ReadRow<SoundRecord, Exact>};
RowTable<IconRecord> Icon{"Icon", ReadRow<IconRecord, Exact>};
RowTable<EffectRecord> Effect{"Effect", ReadRow<EffectRecord, Exact>};
RowTable<CombatTextRecord> CombatText{"CombatText", ReadRow<CombatTextRecord, Exact>};
RowTable<LuckyCardEffectRecord> LuckyCardEffect{"LuckyCardEffect", ReadRow<LuckyCardEffectRecord, Exact>};
RowTable<AttachPointRecord> AttachPoint{"AttachPoint", ReadRow<AttachPointRecord, Exact>};
RowTable<LoadingDataRecord> LoadingData{"LoadingData", ReadRow<LoadingDataRecord, Exact>};
RowTable<GMCommandRecord> GMCommand{"GMCommand", ReadRow<GMCommandRecord, Exact>};
RowTable<FightActionRecord> FightAction{"FightAction", ReadRow<FightActionRecord, Loose>};
RowTable<FightAniStateRecord> FightAniState{"FightAniState", ReadRow<FightAniStateRecord, Loose>};
RowTable<FightAttActionRecord> FightAttAction{"FightAttAction", ReadRow<FightAttActionRecord, Loose>};
RowTable<FightDefActionRecord> FightDefAction{"FightDefAction", ReadRow<FightDefActionRecord, Loose>};
RowTable<FightEffectRecord> FightEffect{"FightEffect", ReadRow<FightEffectRecord, Loose>};
RowTable<FightBulletRecord> FightBullet{"FightBullet", ReadRow<FightBulletRecord, Exact>};
RowTable<FightCameraExRecord> FightCameraEx{"FightCameraEx", ReadRow<FightCameraExRecord, Loose>};
RowTable<FightTextureRecord> FightTexture{"FightTexture", ReadRow<FightTextureRecord, Loose>};
RowTable<FightTextureActionRecord> FightTextureAction{"FightTextureAction", ReadRow<FightTextureActionRecord, Loose>};
RowTable<FightSplitScreenRecord> FightSplitScreen{"FightSplitScreen", ReadRow<FightSplitScreenRecord, Loose>};
RowTable<DictionaryRecord> Dictionary{"Dictionary", ReadRow<DictionaryRecord, Exact>};
RowTable<DictionaryRecord> DictionaryFight{"DictionaryFight", ReadRow<DictionaryRecord, Exact>};
RowTable<DictionaryRecord> DictionaryItem{"DictionaryItem", ReadRow<DictionaryRecord, Exact>};
RowTable<DictionaryRecord> DictionaryStory{"DictionaryStory", ReadRow<DictionaryRecord, Exact>};
RowTable<DictionaryRecord> DictionaryLevel{"DictionaryLevel", ReadRow<DictionaryRecord, Exact>};
RowTable<ProtocolRow> Protocol{"Protocol", ReadProtocol};
RowTable<ProtocolRow> ProtocolTable{"ProtocolTable", ReadProtocol};
RowTable<ScCallRecord> ScCall{"ScCall", ReadRow<ScCallRecord, Strict>};
RowTable<UIRecord> UI{"UI", ReadRow<UIRecord, Strict>};

void Load(AnyTable& table) {
    try {
        const std::string path = "Table/" + table.Name() + ".txt";
        const auto text = ReadText(path);
        // Thrown before Parse clears anything, so the table keeps its former rows when there is no
        // text. A failure inside Parse leaves just the new rows read before it.
        if (!text) throw std::runtime_error("No text " + path);
        table.Parse(text->Text());
    } catch (...) {
        Logger::Error("{0} : {1}", engine::CaughtText(), table.Name());
    }
}

// Init reads these three once more and replaces their rows.
void InitForLoading() {
    LoadAll(Dictionary, SkillUpgrading, LoadingData);
}

void Init() {
    LoadAll(ColorBase, SkillUpgrading, Sound, Icon, Effect, CombatText, LuckyCardEffect, AttachPoint, LoadingData,
            GMCommand, FightAction, FightAniState, FightAttAction, FightDefAction, FightEffect, FightBullet,
            FightCameraEx, FightTexture, FightTextureAction, FightSplitScreen, Dictionary, DictionaryFight,
            DictionaryItem, DictionaryStory, DictionaryLevel, Protocol);
    // The first call fills ProtocolTable, which LoadAll leaves out; without it the copy below
    // would be empty.
    TableProtocol::Instance();
    Load(ScCall);
    TarvoProtocol::Instance().SetRows(Copy(Protocol), Copy(ProtocolTable), Copy(ScCall));
}

}  // namespace client::Table
