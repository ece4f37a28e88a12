/*
 * Loads the demo's tables from its content folder and follows the ids in them from table to table,
 * so that a number naming nothing fails here and not in the running demo. Loading comes first and
 * fills the shared tables; the checks then work on those rows, and the captured log must end up
 * empty.
 */
#include <gmock/gmock.h>

#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/tables/TableProtocol.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "tests/client/core/LogCapture.h"

using namespace client;

namespace {

/// The demo's tables are whole, and what they name in each other is there.
TEST(DemoTables, FitTogether) {
    LogCapture log;
    engine::RegisterBasicAssets(engine::AssetKinds::All());
    engine::Content::Current().SetLooseFolder("demo/content");
    Table::Init();
    TableHelper::InitDictionary();
    // The folder belongs to the shared Content, so it is taken back as soon as the rows are in
    // memory; the checks below need no more files.
    engine::Content::Current().SetLooseFolder({});
    TableProtocol::DestroyInstance();
    // Records have fields of message classes that are read later.
    std::erase_if(log.lines, [](const std::string& line) { return line.find("not find Type") != line.npos; });

    for (const int id : {671000, 671001, 671002, 671004, 671005, 671006, 671007, 671008, 671009, 671010, 671011, 671012,
                         671014, 671026, 671027, 671028, 671029, 671030, 671031, 810005, 810006, 810007, 810008})
        EXPECT_TRUE(TTF::getLocalText(id)) << id;
    // The Values of row 600 are ids of LoadingData rows here. Those rows hold further ids as text:
    // Param2 to Param4 lead to the Dictionary, Param5 and Param6 to Icon.
    for (const int card : Table::SkillUpgrading.Get(600)->Values) {
        const auto row = Table::LoadingData.Get(card);
        ASSERT_TRUE(row);
        for (const auto& text : {row->Param2, row->Param3, row->Param4})
            EXPECT_TRUE(TTF::getLocalText(StrictInt(text)));
        for (const auto& icon : {row->Param5, row->Param6}) EXPECT_TRUE(Table::Icon.Get(StrictInt(icon)));
    }
    for (const auto& row : Table::Effect.Rows()) EXPECT_TRUE(Table::AttachPoint.Get(row->MountPoint));
    for (const auto& row : Table::LuckyCardEffect.Rows()) EXPECT_TRUE(Table::Effect.Get(row->EffectId));
    for (const auto& row : Table::FightAction.Rows()) {
        const auto action = TableHelper::GetFightActionData(row->Name);
        ASSERT_TRUE(action) << row->Name;
        EXPECT_FALSE(action->attList.empty()) << row->Name;
    }
    const auto& all = TableHelper::GetFightResource("Anna");
    // The product is above zero when none of the four lists is empty.
    EXPECT_GT(all.EffList.Count() * all.SoundList.Count() * all.CamList.Count() * all.TextureList.Count(), 0u);
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

}  // namespace
