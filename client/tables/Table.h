#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/codec/TarvoProtocol.h"
#include "client/tables/FightRecords.h"
#include "client/tables/Records.h"
#include "client/tables/RowTable.h"

/// The tables of the game, in the order in which they are loaded.
namespace client::Table {

extern RowTable<ColorBaseRecord> ColorBase;
extern RowTable<SkillUpgradingRecord> SkillUpgrading;
extern RowTable<SoundRecord> Sound;
extern RowTable<IconRecord> Icon;
extern RowTable<EffectRecord> Effect;
extern RowTable<CombatTextRecord> CombatText;
extern RowTable<LuckyCardEffectRecord> LuckyCardEffect;
extern RowTable<AttachPointRecord> AttachPoint;
extern RowTable<LoadingDataRecord> LoadingData;
extern RowTable<GMCommandRecord> GMCommand;
extern RowTable<FightActionRecord> FightAction;
extern RowTable<FightAniStateRecord> FightAniState;
extern RowTable<FightAttActionRecord> FightAttAction;
extern RowTable<FightDefActionRecord> FightDefAction;
extern RowTable<FightEffectRecord> FightEffect;
extern RowTable<FightBulletRecord> FightBullet;
extern RowTable<FightCameraExRecord> FightCameraEx;
extern RowTable<FightTextureRecord> FightTexture;
extern RowTable<FightTextureActionRecord> FightTextureAction;
extern RowTable<FightSplitScreenRecord> FightSplitScreen;
extern RowTable<DictionaryRecord> Dictionary;
extern RowTable<DictionaryRecord> DictionaryFight;
extern RowTable<DictionaryRecord> DictionaryItem;
extern RowTable<DictionaryRecord> DictionaryStory;
extern RowTable<DictionaryRecord> DictionaryLevel;
extern RowTable<ProtocolRow> Protocol;
extern RowTable<ScCallRecord> ScCall;

/// Layouts of the stored records; see TableProtocol, which loads it when it is first asked.
extern RowTable<ProtocolRow> ProtocolTable;
/// Stays empty: only authoring tools read it.
extern RowTable<UIRecord> UI;

/// Loads the tables that the first screens need, before updates are looked for.
void InitForLoading();
/// All of them. One that cannot be loaded is logged, and the others still load.
void Init();
/// Loads one table from "Table/NAME.txt". What fails is logged.
void Load(AnyTable& table);

}  // namespace client::Table
