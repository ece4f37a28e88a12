/*
 * Follows effects from a table row to their end: SetRow writes the row, Create asks the manager
 * for an effect and gets an id, and Shown turns that id into the node. Time moves only through
 * Step, which drives the game object and with it the manager. A stub bundle source counts in held
 * how often the template is out, so the tests can see that every end gives it back.
 */
#include <gmock/gmock.h>

#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/render/EffectDelay.h"
#include "client/render/EffectManager.h"
#include "client/render/Registration.h"
#include "client/tables/Table.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;
using engine::Node;
using engine::Ref;

namespace {

/// Steps the manager as the root object does.
class GameWithEffects : public PlainGame {
protected:
    void OnCreate() override {
        PlainGame::OnCreate();
        mMgrList = {&EffectManager::Instance()};
    }
    void OnFrame() override { TickManagers(); }
};

/// Does what the test wants while the template is being instantiated.
class Meddler : public engine::Component {
public:
    // Static, because the template makes the instance and the test cannot reach it beforehand. Set
    // it before a Meddler is created: calling an empty std::function throws.
    static inline std::function<void()> onCreate;

protected:
    void OnCreate() override { onCreate(); }

private:
    BOOST_DESCRIBE_CLASS(Meddler, (Component), (), (), ())
};

class Effects : public testing::Test {
protected:
    Effects() {
        engine::SetLogToConsole(false);
        engine::RegisterRenderTypes(engine::Types::All());
        RegisterRender(engine::Types::All());
        settings->assetBundleMode = false;
        settings->IsPrintTestLog = true;
        // Read after the types are registered, since it names components as text. Tests rely on
        // the order: child 0 has the particles and a layer, child 1 the delay and no layer.
        bundles->assets["Fire"] = engine::ReadTemplate(R"({"name": "Fire", "children": [
            {"name": "Flame", "layer": 11, "components": [{"ParticleSystem": {}}]},
            {"name": "Smoke", "components": [{"EffectDelay": {}}]}]})",
                                                       "Fire", {});
    }
    ~Effects() override {
        // The game's list holds the manager's address, so the game has to go first.
        engine::DestroyNow(game);
        EffectManager::DestroyInstance();
    }

    /// Sets the cells of row 1.
    void SetRow(const std::map<std::string, std::string>& cells) {
        // Cells are found by place, so this order is that of the columns. A key in cells that is
        // missing here is silently ignored.
        const std::vector<std::string> names = {"DelayDisplayTime", "X",         "Y",         "Z",        "RotationX",
                                                "RotationY",        "RotationZ", "Duration",  "LoopTime", "MountPoint",
                                                "Follow",           "IsZoom",    "SpeedType", "PlayLevel"};
        std::string line = "1\tFire";
        for (const auto& name : names) {
            line += "\t" + (cells.contains(name) ? cells.at(name) : "0");
            // Unused columns lie between DelayDisplayTime and X. With id and name the row has 2 +
            // 14 + 27 = 43 cells.
            if (name == "DelayDisplayTime")
                for (int unused = 0; unused < 27; ++unused) line += "\t0";
        }
        Table::Effect.Parse("INT\nId\n" + line + "\n");
    }
    // The {1, 0, 0} is the way the effect looks, the empty vector its place, and the closing 2 its
    // scale, which shows when the row sets IsZoom.
    std::uint64_t Create(float speed = 1, GetMountDelegate mount = {}) {
        return manager.CreateEffect(1, std::move(mount), {1, 0, 0}, {}, speed, 2);
    }
    Ref<Node> Shown(std::uint64_t id) { return manager.TryGet(id)->mGameObject; }
    void Step(int frames, float seconds = 0.25f) {
        for (int i = 0; i < frames; ++i) loop.Step(seconds);
    }

    engine::Loop loop;
    Ref<Game> game = engine::NewNode("Game")->Add<GameWithEffects>();
    Ref<GameSetting> settings = engine::NewNode("Settings")->Add<GameSetting>();
    Ref<TestBundles> bundles = engine::NewNode("Bundles")->Add<TestBundles>();
    EffectManager& manager = EffectManager::Instance();
    LogCapture log;
};

TEST_F(Effects, PlayLingerAndGo) {
    SetRow({{"Duration", "0.5"}});
    const auto id = Create();
    const Ref<Node> node = Shown(id);
    // Five frames make 1.25 s, past the Duration of 0.5, and the node still lingers. It goes with
    // the sixth, at 1.5 s, and its id one frame later.
    Step(5);
    EXPECT_TRUE(node);
    EXPECT_EQ(bundles->held["Fire"], 1);
    Step(1);
    EXPECT_FALSE(node);
    EXPECT_EQ(bundles->held["Fire"], 0);
    EXPECT_TRUE(manager.Contains(id));
    Step(1);
    EXPECT_FALSE(manager.Contains(id));
    EXPECT_EQ(manager.CreateEffect(2, {}, {}, {}, 1, 1), Effect::INVALID_ID);
}

TEST_F(Effects, WaitOutOfSightAndPlayAtTheirSpeed) {
    SetRow({{"DelayDisplayTime", "1"}, {"LoopTime", "0.5"}});
    const auto id = Create(2);
    const auto flame = Shown(id)->GetBelow<engine::ParticleSystem>();
    const Ref<Node> smoke = Shown(id)->Child(1);
    Step(3);
    EXPECT_FALSE(flame->IsPlaying());
    Step(1);
    EXPECT_TRUE(flame->IsPlaying());
    EXPECT_EQ(flame->simulationSpeed, 2);
    EXPECT_FALSE(smoke->Active());
    Step(2);
    EXPECT_TRUE(smoke->Active());

    // With false the effect is not torn away at once: it is still there after 0.75 s and gone
    // after 1 s.
    manager.DestroyEffect(id, false);
    Step(3);
    EXPECT_TRUE(flame);
    Step(1);
    EXPECT_FALSE(flame);
}

TEST_F(Effects, StartTheirDelayedPartsAnew) {
    const auto smoke = engine::NewNode("Smoke");
    const auto delay = smoke->Add<EffectDelay>();
    delay->Reset(2);
    Step(4, 0.1f);
    delay->Reset(2);
    Step(4, 0.1f);
    // By now 0.8 s have passed since the first Reset but 0.4 s since the second. Without a fresh
    // start Smoke would be active already.
    EXPECT_FALSE(smoke->Active());
    Step(2, 0.1f);
    EXPECT_TRUE(smoke->Active());
}

TEST_F(Effects, StandWhereTheirRowSays) {
    SetRow({{"X", "1"}, {"RotationY", "90"}, {"Follow", "1"}, {"MountPoint", "4"}});
    const auto hand = engine::NewNode("Hand");
    hand->SetLocalScale({2, 4, 1});
    int asked = 0;
    const auto mount = [&](int id) {
        asked = id;
        return hand;
    };
    const auto held = Shown(Create(1, mount));
    EXPECT_EQ(asked, 4);
    EXPECT_EQ(held->Parent(), hand);
    EXPECT_EQ(held->LocalPosition(), glm::vec3(1, 0, 0));
    // The inverse of the hand's scale, 1/2 and 1/4, cancels it, so the effect is not stretched by
    // what carries it.
    EXPECT_EQ(held->LocalScale(), glm::vec3(0.5f, 0.25f, 1));
    EXPECT_NEAR(held->LocalEuler().y, 90, 0.001f);

    SetRow({{"X", "1"}, {"IsZoom", "1"}});
    const auto free = Shown(Create());
    EXPECT_EQ(free->Parent(), game->EffectRoot);
    EXPECT_EQ(free->LocalScale(), glm::vec3(2));
    EXPECT_NEAR(free->Forward().x, 1, 0.001f);
}

TEST_F(Effects, GiveTheirTemplateBackOnceHoweverTheyEnd) {
    SetRow({{"Follow", "1"}});
    // The mount point is missing.
    Create(1, [](int) { return nullptr; });
    Step(1);
    EXPECT_EQ(bundles->held["Fire"], 0);
    // An effect ends with its carrier.
    const auto model = engine::NewNode("Model");
    const auto id = Create(1, [=](int) { return model; });
    engine::DestroyNow(model);
    // The node has already gone with the model. A second release would bring the count to -1.
    manager.DestroyEffect(id, false);
    EXPECT_EQ(bundles->held["Fire"], 0);
    // The effect ends before its template has come.
    bundles->isSlow = true;
    manager.DestroyEffect(Create(), false);
    // A template still on its way counts as held. It can be given back only on arrival, and no
    // node may come of it.
    EXPECT_EQ(bundles->held["Fire"], 1);
    bundles->Arrive("Fire");
    EXPECT_EQ(bundles->held["Fire"], 0);
    EXPECT_EQ(game->EffectRoot->ChildCount(), 0);
}

TEST_F(Effects, LeaveNothingWhenTheyAreEndedWhileTheirTemplateIsInstantiated) {
    engine::Types::All().Add<Meddler>();
    bundles->assets["Fire"] = engine::ReadTemplate(R"({"name": "Fire", "components": [{"Meddler": {}}]})", "Fire", {});
    // Slow bundles put the instantiation off until Arrive. Otherwise Meddler would run inside
    // Create, before id has its new value.
    bundles->isSlow = true;
    SetRow({});
    std::uint64_t id = 0;
    for (const std::function<void()>& end : {std::function<void()>([&] { manager.DestroyEffect(id, false); }),
                                             std::function<void()>([&] { manager.StopAllEffect(); })}) {
        Meddler::onCreate = end;
        id = Create();
        bundles->Arrive("Fire");
        Step(1);
        EXPECT_EQ(game->EffectRoot->ChildCount(), 0);
        EXPECT_EQ(bundles->held["Fire"], 0);
        EXPECT_FALSE(manager.Contains(id));
    }
}

TEST_F(Effects, OfWhichOneIsBrokenDoNotStopTheOthers) {
    SetRow({{"DelayDisplayTime", "0.25"}});
    const auto broken = Create(), whole = Create();
    // Takes the particle system away before the delay runs out, so that this effect has nothing to
    // start when its turn comes.
    engine::DestroyNow(Shown(broken)->Child(0));
    Step(3);
    EXPECT_TRUE(Shown(whole)->GetBelow<engine::ParticleSystem>()->IsPlaying());
    game->BeforeStartLoading();
    EXPECT_FALSE(manager.Contains(broken) || manager.Contains(whole));
}

TEST_F(Effects, ComeBackOnTheirLayer) {
    SetRow({});
    const auto id = Create();
    const Ref<Node> flame = Shown(id)->Child(0), smoke = Shown(id)->Child(1);
    // Hiding changes the layer, so the old one has to be remembered: Flame returns to 11. Smoke
    // named none in the template and has EffectLayer.
    manager.SetAllCellEffectVisible(id, false);
    EXPECT_EQ(flame->Layer(), GAMELAYER::Number("InvisibleObj"));
    manager.SetAllCellEffectVisible(id, true);
    EXPECT_EQ(flame->Layer(), 11);
    EXPECT_EQ(smoke->Layer(), GAMELAYER::EffectLayer);
}

TEST_F(Effects, RefuseWhatIsNoNumber) {
    SetRow({});
    EXPECT_EQ(manager.CreateEffect(1, {}, {}, glm::vec3(NAN, 0, 0), 1, 1), Effect::INVALID_ID);
    const auto id = Create(0);
    EXPECT_EQ(Shown(id)->GetBelow<engine::ParticleSystem>()->simulationSpeed, 1);
    manager.TryGet(id)->ChangePostion({INFINITY, 0, 0});
    EXPECT_EQ(Shown(id)->Position(), glm::vec3(0));
    // Drops what the calls above logged, since ElementsAre accepts exactly one message.
    log.Take();
    manager.SetEffectScale(99, 1, true);
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("effectDicId is Missing : 99")));
}

}  // namespace
