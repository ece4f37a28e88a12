#include "benchmarks/Road.h"
#include "client/core/GameSetting.h"
#include "client/fight/FightAction.h"
#include "client/objects/InitBaseData.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Asset.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/tracks/TrackManager.h"
#include "engine/object/Template.h"
#include "engine/run/Loop.h"

using namespace client;

namespace {

constexpr int Count = 1000;

/// Everything is an empty node.
struct EmptyNodes : MBundleManager {
    std::shared_ptr<vessa::Asset> LoadSync(std::string_view, Callback callback) override {
        callback(empty);
        return std::make_shared<vessa::Asset>();
    }
    void Unload(std::string_view) override {}
    std::shared_ptr<engine::Asset> empty = std::make_shared<engine::Template>(std::make_unique<engine::Node>("Empty"));
};

struct Counter {
    virtual ~Counter() = default;
    virtual void Update() { left -= engine::Time().delta; }
    float left = 1e9f;
};

struct Tracks : TrackManager {
    using TrackManager::OnFixed;
};

const Roads fights("fight", [] {
    engine::Loop loop;
    engine::NewNode("Settings")->Add<GameSetting>()->assetBundleMode = false;
    engine::NewNode("Bundles")->Add<EmptyNodes>();
    FightPlayer::Make = [](ObjBaseEx& owner, const std::string& skipStateName) {
        return std::make_shared<FightAction>(owner, skipStateName);
    };
    ObjManagerEx& objects = ObjManagerEx::Instance();
    objects.AddObj(std::make_shared<InitBaseData>(InitBaseData{.Type = OBJ::NPC, .ObjId = 1, .ResPath = "Anna"}));
    FightAction& action = *FightAction::Of(1);
    loop.Step(0.001f);

    Table::FightEffect.Parse("INT\nId\n1\tSpark\t0\t1000000000\t0\t0\t-1" + std::string(19, '\t') + "\n");
    for (int i = 0; i < Count; ++i) action.effects.PlayEffect(1, -1);
    std::vector<std::unique_ptr<Counter>> counters;
    for (int i = 0; i < Count; ++i) counters.push_back(std::make_unique<Counter>());
    Compare(
        "a frame of 1,000 running effects", "counting down 1,000 numbers through a virtual call",
        [&] { action.effects.Update(); },
        [&] {
            for (const auto& counter : counters) counter->Update();
        });
    action.effects.RemoveAll();

    std::vector<std::shared_ptr<FightPlayer>> players;
    for (int i = 0; i < Count; ++i) players.push_back(std::make_shared<FightAction>(*action.Player(), ""));
    Compare(
        "a frame of 1,000 objects that do not fight", "1,000 virtual calls that count down a number",
        [&] {
            for (const auto& player : players) player->Update();
        },
        [&] {
            for (const auto& counter : counters) counter->Update();
        });
    players.clear();

    const auto tracks = engine::NewNode("Game")->Add<Tracks>();
    std::vector<engine::Ref<engine::Node>> flying, moved;
    for (int i = 0; i < Count; ++i) {
        tracks->PlayLine({.mTargetV3 = {1, 0, 0}, .mShowResource = "Bolt", .mSpeed = 1e-6f}, {});
        flying.push_back(tracks->GetNode().Child(i)->Child(0));
        moved.push_back(engine::NewNode("Moved", engine::NewNode("Frame")));
        engine::NewNode("Bolt", moved.back());
    }
    // Reads every place, as drawing would.
    const auto look = [](const auto& nodes) {
        for (const auto& node : nodes) node->WorldMatrix();
    };
    float way = 0;
    Compare(
        "a fixed step of 1,000 straight flights", "moving 1,000 nodes",
        [&] {
            tracks->OnFixed();
            look(flying);
        },
        [&] {
            way += 0.001f;
            for (const auto& node : moved) node->SetLocalPosition({0, 0, way});
            look(moved);
        });

    Table::FightAniState.Parse("INT\nId\n1\tIdleattack\n2\tSkill01\n");
    TableHelper::InitDictionary();
    const std::string state = "Idleattack";
    int known = 0;
    Compare(
        "entering 1,000 states that show nothing", "looking up their names",
        [&] {
            for (int i = 0; i < Count; ++i) action.show.OnPlayEffect(state);
        },
        [&] {
            for (int i = 0; i < Count; ++i) known += TableHelper::IsFightAniState(state);
        });
    objects.RemoveEverything();
    FightPlayer::Make = {};
});

}  // namespace
