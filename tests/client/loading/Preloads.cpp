/*
 * Follows fight assets from lists of animation and model names to reference counts in the bundle
 * manager. SetUp writes two effects, a model and three linked tables, through which an animation
 * name leads to an effect. The tests start batches with Preloads, let them finish with Step, and
 * then compare counts before and after the matching unload call.
 */
#include "client/loading/Preloads.h"

#include "client/resources/vessa/Asset.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "tests/client/resources/Tree.h"

using namespace client;

namespace {

const std::string Header = "INT\tSTRING\nId\tName\n";

// Columns without a cell of their own are filled with 0, counting from 1 with the id as the first.
// Row(1, 7, {{2, "Hero0"}, {4, "10"}, {5, "-1"}, {6, "-1"}}) gives 1, Hero0, 0, 10, -1, -1, 0,
// separated by tabs.
std::string Row(int id, int columns, const std::map<int, std::string>& cells) {
    std::string line = std::to_string(id);
    for (int i = 2; i <= columns; ++i) line += "\t" + (cells.contains(i) ? cells.at(i) : "0");
    return line + "\n";
}

// The tables form two chains. Ani/Hero finds action Hero0, whose column 4 names attack row 10,
// whose column 10 holds s;1, and effect 1 is Fire. Ani/Villain goes by Villain0, row 11 and s;2 to
// Ice.
class Preloading : public ContentTree {
protected:
    void SetUp() override {
        for (const char* name : {"Fire", "Ice"})
            Write("Effect_/Skill/" + std::string(name) + ".prefab", R"({"name": "Effect"})");
        Write("Model/Hero.prefab", R"({"name": "Hero"})");
        Open();
        Table::FightEffect.Parse(Header + Row(1, 26, {{2, "Fire"}}) + Row(2, 26, {{2, "Ice"}}));
        const std::string none;
        std::map<int, std::string> attack;
        // Columns 9 to 38 get cells of their own so that Row does not fill them with 0.
        for (int i = 9; i <= 38; ++i) attack[i] = none;
        attack[10] = "s;1";
        // Row 10 is turned into text before the map changes, so s;2 only reaches row 11.
        const std::string first = Row(10, 38, attack);
        attack[10] = "s;2";
        Table::FightAttAction.Parse(Header + first + Row(11, 38, attack));
        Table::FightAction.Parse(Header + Row(1, 7, {{2, "Hero0"}, {4, "10"}, {5, "-1"}, {6, "-1"}}) +
                                 Row(2, 7, {{2, "Villain0"}, {4, "11"}, {5, "-1"}, {6, "-1"}}));
        TableHelper::InitDictionary();
    }
    // An asset that was released and one that was never loaded both count as 0. Using find keeps
    // the question from adding an entry.
    int CountOf(const std::string& name) const {
        const auto found = manager->AssetDic.find(MBundleManager::SetAssetName(name));
        return found == manager->AssetDic.end() ? 0 : found->second->refCount;
    }
    Preloads preloads;
    const std::string fire = "Effect_/Skill/Fire.prefab", ice = "Effect_/Skill/Ice.prefab", hero = "Model/Hero.prefab";
};

TEST_F(Preloading, BatchesThatOverlapEndEachForItself) {
    int scene = 0;
    preloads.SetPreLoad({"Ani/Hero"}, {"Hero"}, {}, {}, {}, {});
    preloads.FightResourcePreLoad([&] { ++scene; });
    // The second batch starts while the first is still loading. The callback of the first must run
    // once, and neither batch may take a second reference to an asset.
    preloads.FightStartPreLoad({"Ani/Villain"}, "");
    EXPECT_EQ(scene, 0);
    Step(8);
    EXPECT_EQ(scene, 1);
    EXPECT_EQ(CountOf(fire), 1);
    EXPECT_EQ(CountOf(ice), 1);
    EXPECT_EQ(CountOf(hero), 1);

    // Without a new list there is nothing to load, not even models.
    preloads.FightResourcePreLoad([&] { ++scene; });
    EXPECT_EQ(scene, 2);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire) + CountOf(ice) + CountOf(hero), 0);
}

// Of the three sounds only 7 leads to a file: 8 has no path in its row and 9 has no row. The buff
// list names Ice twice, yet one reference is taken.
TEST_F(Preloading, SoundsAndBuffsStayForTheFight) {
    Write("Sound/Hit.txt", "");
    Open();
    Table::Sound.Parse(Header + Row(7, 14, {{3, "Sound/Hit.txt"}}) + Row(8, 14, {{3, ""}}));
    preloads.PreLoadFightSound({7, 8, 9});
    preloads.PreLoadBuffEffect({"Effect_/Skill/Ice", "", "Effect_/Skill/Ice"});
    Step(8);
    EXPECT_EQ(CountOf("Sound/Hit.txt"), 1);
    EXPECT_EQ(CountOf(ice), 1);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf("Sound/Hit.txt") + CountOf(ice), 0);
}

// The fourth list reserves what Ani/Hero needs. Fire therefore survives the first unload and goes
// with the second, while the model, which is not reserved, goes at once.
TEST_F(Preloading, ReservedAssetsOutliveOneFight) {
    preloads.SetPreLoad({"Ani/Hero"}, {"Hero"}, {}, {"Ani/Hero"}, {}, {});
    preloads.FightResourcePreLoad({});
    Step(8);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire), 1);
    EXPECT_EQ(CountOf(hero), 0);
    preloads.FightEndUnLoad();
    EXPECT_EQ(CountOf(fire), 0);
}

// Unloading during a load only logs the name. The asset is released when it arrives, and the
// callback still runs once.
TEST_F(Preloading, ALoadThatComesAfterTheFightIsLetGoOnce) {
    int fights = 0;
    preloads.SetPreLoad({"Ani/Hero"}, {}, {}, {}, {}, {});
    preloads.FightResourcePreLoad([&] { ++fights; });
    preloads.FightEndUnLoad();
    EXPECT_TRUE(Logged("FightEndUnLoad Resource is loading resname:" + fire));
    Step(8);
    EXPECT_EQ(CountOf(fire), 0);
    EXPECT_EQ(fights, 1);
}

TEST_F(Preloading, PlayersAndCavaliersAndTheHandbook) {
    preloads.SetPreLoad({"Ani/Player/Hero"}, {}, {}, {}, {}, {});
    preloads.FightResourcePreLoad({});
    Step(8);
    EXPECT_EQ(CountOf(fire), 0);

    preloads.PreLoadCallCavalier({"Ani/Hero"}, {"Hero"}, {"Hero0"});
    Step(8);
    EXPECT_EQ(CountOf(fire) + CountOf(hero), 2);
    preloads.UnLoadCallCavalier({"Ani/Hero"}, {"Hero"}, {"Hero0"});
    EXPECT_EQ(CountOf(fire) + CountOf(hero), 0);
    EXPECT_THROW(preloads.PreLoadCallCavalier({}, {}, {"Nobody0"}), std::invalid_argument);

    // Unlike the buffs, a model named twice takes two references here, and the unload has to give
    // back both.
    preloads.PreLoadHandBook({"Ani/Hero", ""}, {"Hero", "Hero"}, "");
    Step(8);
    EXPECT_EQ(CountOf(fire), 0);
    EXPECT_EQ(CountOf(hero), 2);
    preloads.UnLoadLoadHandBook();
    EXPECT_EQ(CountOf(hero), 0);
}

}  // namespace
