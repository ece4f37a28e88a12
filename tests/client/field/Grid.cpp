/*
 * Tests the fight's grid of cells and the arrows drawn between them, mostly through the Lua
 * functions that scripts use. The fixture writes materials and prefabs, starts a game with a Lua
 * state, sets the grid's measures and creates cells and arrows; the tests then run script lines
 * and inspect the nodes. The two managers are singletons that outlive a game, so SetUp drops them
 * before it starts one, while some tests replace the game and keep them.
 */
#include "client/field/ArrowRenderer.h"
#include "client/field/FightArrowManager.h"
#include "client/field/FightCellSelectMgr.h"
#include "client/field/FightCellShadow.h"
#include "client/field/ScriptFunctions.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaManager.h"
#include "client/render/BatchedShadowRender.h"
#include "engine/math/Space.h"
#include "engine/physics/Collider.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/Tree.h"

using namespace client;

namespace {

class FightGrid : public ContentTree {
protected:
    void SetUp() override {
        FightCellSelectMgr::DestroyInstance();
        FightArrowManager::DestroyInstance();
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterRenderAssets(engine::AssetKinds::All());
        for (const char* name : {"Cell", "Way", "Turn", "FightCellWhite3"})
            Write("Material/" + std::string(name) + ".mat", R"({"shader": "Blended"})");
        for (const char* name : {"Head", "Segment"})
            Write(std::string(name) + ".prefab", R"({"name": ")" + std::string(name) + R"("})");
        Open();
        StartGame();
    }
    void StartGame() {
        game = engine::NewNode("Game")->Add<PlainGame>();
        const auto scripts = game->managerObj->Add<LuaManager>();
        // The Lua state has to exist before the field functions are registered in it, and those
        // before the first script runs.
        scripts->InitLua();
        Register(*scripts->Lua(), FightFieldFunction);
        lua = scripts->Lua();
        // Six rows and five columns around (36, 0, 30.5).
        Run("scenefunction.ModifyCellDynamicParam(23, 20.5, 2, 5, 3, 2, 4)");
        // Rows run along x, columns along z. With cells 4 wide, rows 0 to 2 cover x from 23 to 35
        // and rows 3 to 5 from 37 to 49; the strip between belongs to no row.
        Run("scenefunction.CreateCellsAndBorder({'Material/Cell.mat', 'Material/Way.mat', 'Material/Turn.mat'}, "
            "{'Head.prefab', 'Segment.prefab'}, 4, 4)");
    }
    void Run(const std::string& script) { lua->DoString(script, "test"); }
    /// The numbers of the cells that show.
    static std::string Shown(std::size_t group) {
        std::string shown;
        for (const auto& cell : grid().Groups()[group].FightCells)
            if (cell->GetNode().ActiveInHierarchy()) shown += cell->GetNode().Name() + " ";
        return shown;
    }
    static FightCellSelectMgr& grid() { return FightCellSelectMgr::Instance(); }
    engine::Ref<engine::Node> Arrow(int index) const { return game->FightArrowRoot->Child(index); }

    engine::Ref<PlainGame> game;
    LuaState* lua = nullptr;
};

TEST_F(FightGrid, PlacesBecomeCellsAndCellsPlaces) {
    // Row 3 is centred at 23 + 3 * 4 + 2 for the strip + 2 for half a cell = 39, column 2 at 20.5
    // + 2 * 4 + 2 = 30.5. Indices outside the field are calculated too, not refused.
    EXPECT_EQ(grid().GetCellPostion(3, 2), glm::vec3(39, 0, 30.5f));
    EXPECT_EQ(grid().GetCellPostion(2, 0), glm::vec3(33, 0, 22.5f));
    EXPECT_EQ(grid().GetCellPostion(-1, -1), glm::vec3(21, 0, 18.5f));
    EXPECT_EQ(grid().MaxCol, 5);
    // The far side is not clamped: x = 100 gives row 18, from (100 - 23 - 2) / 4, and z = 41 gives
    // column 5, one past the last. Slightly below the origin counts as 0. The strip with both its
    // edges, and NaN, give row -1.
    const struct {
        float x, z;
        FightCell cell;
    } cases[] = {{36, 30.5f, {-1, 2}}, {34.9f, 20.5f, {2, 0}}, {35, 20.5f, {-1, 0}}, {37, 20.5f, {-1, 0}},
                 {37.1f, 41, {3, 5}},  {20, 17, {0, 0}},       {100, 30, {18, 2}},   {NAN, 30, {-1, 2}}};
    for (const auto& [x, z, cell] : cases) EXPECT_EQ(grid().GetRowCol({x, 7, z}), cell) << x << " " << z;
    // A NaN is refused before anything is stored, so MaxCol keeps its 5.
    Run("assert(not pcall(scenefunction.ModifyCellDynamicParam, 0 / 0, 1, 1, 1, 1, 1, 1))");
    EXPECT_EQ(grid().MaxCol, 5);
    // Widths of zero must yield (-1, -1) instead of a division by zero.
    grid().RWidth = grid().CWidth = 0;
    EXPECT_EQ(grid().GetRowCol({40, 0, 30}), (FightCell{-1, -1}));
}

TEST_F(FightGrid, CellsLieWhereScriptsPutThem) {
    Run("scenefunction.CreateCells3(1, {0, 1, 2, 3, 4}, {0, 0, 0, 0, 0}, {0, 0, 0, 0, 0}, 2)");
    EXPECT_EQ(Shown(2), "0 1 2 3 4 ");
    Run("scenefunction.CreateCells3(1, {3, 4, 5}, {2, 2, 2}, {90}, 2)");
    // The last argument names a second group, which gets one cell per angle: three places but one
    // angle show three cells here and one there. Cells left over from the call before are hidden.
    EXPECT_EQ(Shown(1), "0 1 2 ");
    EXPECT_EQ(Shown(2), "0 ");
    const engine::Node& turned = grid().Groups()[2].FightCells[0]->GetNode();
    // Row 3, column 2, raised by 0.05; the angle of 90 turns its forward axis to +x.
    EXPECT_EQ(turned.Position(), glm::vec3(39, 0.05f, 30.5f));
    EXPECT_NEAR(turned.Forward().x, 1, 1e-5);
    Step();
    EXPECT_FALSE(grid().Groups()[1].ShadowRender->IsEmpty());

    // With the group that hears touches, the other one is only prepared.
    Run("scenefunction.RemoveCells(2) scenefunction.CreateCells3(0, {0, 1}, {0, 0}, {90, 90}, 2)");
    EXPECT_EQ(Shown(0) + Shown(2), "0 1 ");
    EXPECT_EQ(grid().Groups()[0].FightCells[0]->ColliderEx->WorldBounds().Size().x, 6);
    Run("scenefunction.CreateCells3(0, {}, {}, {}, -1)");
    EXPECT_EQ(Shown(0), "");

    // Group numbers outside the list are ignored without a Lua error.
    Run("scenefunction.ActiveCells(7, true) scenefunction.RemoveCells(-1)");
    // A group holds 40 cells, so 41 places raise an error, as does creating cells in a group that
    // does not exist.
    Run("local many = {} for i = 1, 41 do many[i] = 1 end "
        "assert(not pcall(scenefunction.CreateCells3, 1, many, many, {}, -1)) "
        "assert(not pcall(scenefunction.CreateCells3, 9, {1}, {1}, {}, -1))");
}

TEST_F(FightGrid, AnArrowPointsFromCellToCell) {
    EXPECT_FALSE(Arrow(0)->Active());
    Run("scenefunction.SetArrowPos(1, 0, 0, 2, 0) scenefunction.SetArrowPos(2, 0, 0, 2, 0)");
    EXPECT_TRUE(Arrow(1)->Active());
    // 8 units: a head of one, and seven segments.
    EXPECT_EQ(Arrow(1)->ChildCount(), 8);
    const auto head = Arrow(1)->Child(0);
    // The head sits one unit short of the target cell's centre, so its tip touches it.
    EXPECT_NEAR(glm::distance(head->Position() + head->Forward(), {33, 0, 22.5f}), 0, 1e-4);
    Run("scenefunction.SetArrowPos(1, 0, 0, 1, 0)");
    EXPECT_EQ(Arrow(1)->ChildCount(), 8);
    // 4 units need the head and three segments. The others are switched off and kept for a longer
    // arrow.
    EXPECT_FALSE(Arrow(1)->Child(4)->Active());
    // From a cell to itself there is no length to draw, so even the head goes off.
    Run("scenefunction.SetArrowPos(1, 1, 1, 1, 1) scenefunction.ActiveArrows(1, false)");
    EXPECT_FALSE(head->Active() || Arrow(1)->Active());
}

TEST_F(FightGrid, AnotherGameHasCellsAndArrowsToo) {
    // The singletons stay alive here and must not hold on to nodes of the destroyed game.
    engine::DestroyNow(game->GetNode());
    StartGame();
    EXPECT_EQ(game->FightCellRoot->ChildCount(), 6);
    EXPECT_EQ(game->FightArrowRoot->ChildCount(), 2);
    Run("scenefunction.CreateCells3(1, {0}, {0}, {}, -1)");
    EXPECT_EQ(Shown(1), "0 ");
    // Existing cells stay as they are.
    Run("scenefunction.CreateCellsAndBorder({'Missing.mat'}, {'Missing.prefab'}, 2, 2)");
    EXPECT_EQ(grid().Groups().size(), 3u);
    // The cell width is still taken over, although no new cells are made.
    EXPECT_EQ(grid().RWidth, 2);
}

TEST_F(FightGrid, WhatIsMissingIsLoggedAndTheOthersStand) {
    engine::DestroyNow(game->GetNode());
    game = engine::NewNode("Game")->Add<PlainGame>();
    // The managers are called directly, because lua is not renewed for this game.
    grid().CreateCell({"Missing.mat", "Material/Way.mat"});
    EXPECT_TRUE(Logged("CreateCell resObj is null ; bundle:Missing.mat"));
    EXPECT_EQ(grid().Groups()[0].FightCells.size() + grid().Groups()[1].FightCells.size(), 40u);
    FightArrowManager::Instance().CreateArrow({"Missing.prefab"});
    EXPECT_TRUE(Logged("LoadSync resObj is null ; bundle:Missing.prefab"));
    // An arrow whose prefab failed to load must still accept a position.
    FightArrowManager::Instance().SetArrowPos(0, {0, 0, 0}, {5, 0, 0});
}

}  // namespace
