/*
 * Checks the boards that float over objects: their bars, icons, texts, loading, place on screen
 * and depth order. The fixture builds a small interface from a JSON template and adds a scene
 * camera and a depth manager. Tests then make objects, let frames pass with Step and read the
 * result off the live node tree through Live and Shown. Where late loading matters, a test sets
 * bundles->isSlow and lets assets arrive by hand, so the order of arrival becomes part of the
 * test.
 */
#include "client/boards/FollowConstraint.h"
#include "client/boards/NameBoard.h"
#include "client/boards/NameBoardDepth.h"
#include "client/boards/Registration.h"
#include "client/camera/CameraManager.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/widgets/Registration.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/objects/Stage.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;

namespace {

// References are paths that start at the root's name, so renaming a child means changing its path
// here too. The order of the children is the order in which Shown lists them, and the expected
// strings depend on it.
constexpr const char* Template = R"({"name": "Board", "components": [
    {"NameBoard": {"mConstraint": "Board", "hpSlider": "Board/Hp", "shieldSlider": "Board/Shield",
                   "PreDamageIcon": "Board/Damage", "PreDieIcon": "Board/Die", "RoleTypeIcon": "Board/Role",
                   "SkillNameLabel": "Board/Skill", "PopTalkLabel": "Board/Talk",
                   "BuffListIcon": ["Board/Buff"], "BelongIconList": ["Board/One"],
                   "EnergyList": ["Board/E1", "Board/E2", "Board/E3", "Board/E4"]}},
    {"FollowConstraint": {}}, {"NameBoardDepth": {"Constraint": "Board", "Widgets0": ["Board/Damage"],
                                                  "Widgets3": ["Board/Skill"]}}],
    "children": [{"name": "Hp", "components": [{"UITarvoSlider": {}}]},
                 {"name": "Shield", "components": [{"UISliderNormal": {}}]},
                 {"name": "Damage", "components": [{"WidgetSprite": {"type": "Filled"}}]},
                 {"name": "Die", "components": [{"WidgetSprite": {}}]},
                 {"name": "Role", "components": [{"WidgetSprite": {}}]}, {"name": "One"},
                 {"name": "Skill", "components": [{"WidgetLabel": {}}]},
                 {"name": "Talk", "components": [{"Widget": {}}, {"TextImageView": {"BackGround": "Board/Talk"}}]},
                 {"name": "Buff", "components": [{"WidgetSprite": {}},
                     {"NameBoardBuffLogic": {"BuffCount": "Board/Buff/Count", "BuffTime": ["Board/Buff/T1", "Board/Buff/T2"]}}],
                  "children": [{"name": "Count", "components": [{"WidgetLabel": {}}]},
                               {"name": "T1", "components": [{"WidgetSprite": {}}]},
                               {"name": "T2", "components": [{"WidgetSprite": {}}]}]},
                 {"name": "E1", "children": [{"name": "Full"}, {"name": "Glow"}]},
                 {"name": "E2", "children": [{"name": "Full"}, {"name": "Glow"}]},
                 {"name": "E3", "children": [{"name": "Full"}, {"name": "Glow"}]},
                 {"name": "E4", "children": [{"name": "Full"}, {"name": "Glow"}]}]})";

class HeadBoards : public Stage {
protected:
    // The component types are registered before the template is added, because the template names
    // them. The closing Step lets the cameras and the depth manager run a frame before the test
    // body starts.
    HeadBoards() {
        RegisterWidgets(engine::Types::All());
        RegisterBoards(engine::Types::All());
        AddTemplate("UI2/NameBoardNew.prefab", Template);
        root->HeadBoardRoot = root->list[0];
        cameras = NewNode("Cameras")->Add<CameraManager>();
        NewNode("Depths")->Add<NameBoardDepthMgr>();
        eye = NewNode("Eye")->Add<engine::Camera>();
        cameras->AddCamera("Eye", eye, true);
        Step();
    }
    // The pool and HeadBoard::Make are static and outlive the fixture. Without this reset the next
    // test would start with what this one left in them.
    ~HeadBoards() override {
        ComplexObjectPool::Destroy();
        HeadBoard::Make = {};
    }
    /// The boards that are in use.
    std::vector<Ref<NameBoard>> Live() const {
        return root->HeadBoardRoot->GetAllBelow<NameBoard>(engine::Search::All);
    }
    // Takes the last board in the tree as the new one, so it relies on a new board being added
    // behind the others. Call it once for each object, in order; the reference holds as long as
    // that board lives.
    NameBoard& BoardOf(std::uint64_t id) {
        Make(id).ShowNameBoard(true);
        return *Live().back();
    }
    /// The visible parts, in the order of the template.
    static std::string Shown(const NameBoard& board) {
        std::string shown;
        for (const Ref<Node> part : board.GetNode().Children())
            if (part->Active()) shown += (shown.empty() ? "" : " ") + part->Name();
        return shown;
    }

    Ref<CameraManager> cameras;
    Ref<engine::Camera> eye;
};

TEST_F(HeadBoards, ShowWhatTheirObjectKnows) {
    auto data = Data(1);
    // The health bar is 30 / 100 = 0.3. The shield's expected 0.5 equals 50 over the maxHp of 100;
    // 50 over maxSp would be 0.05.
    data->nowHp = 30, data->maxHp = 100, data->nowSp = 50, data->maxSp = 1000;
    data->nowEp = 2, data->maxEp = 4, data->playerIndex = 1;
    // Two buffs meet a template with a single buff icon, so the second one has no icon to go to.
    data->Buffs->buffList = {5, 6}, data->Buffs->timeList = {1, 1}, data->Buffs->countList = {3, 1};
    objects.AddObj(data);
    Step();
    ASSERT_EQ(Live().size(), 1u);
    NameBoard& board = *Live()[0];
    EXPECT_EQ(Shown(board), "Hp Shield Role One Buff E1 E2 E3 E4");
    EXPECT_FLOAT_EQ(board.hpSlider->Value(), 0.3f);
    EXPECT_FLOAT_EQ(board.shieldSlider->Value(), 0.5f);
    EXPECT_EQ(board.RoleTypeIcon->SpriteName(), "RoleType_0");
    // Child 0 of a pip is Full and child 1 is Glow, as the template orders them.
    const auto pip = [&](std::size_t i) {
        return std::string(board.EnergyList[i]->Child(0)->Active() ? "full" : "") +
               (board.EnergyList[i]->Child(1)->Active() ? " glows" : "");
    };
    EXPECT_EQ(pip(0) + "|" + pip(2), "full|");
    // With 2 of 4 points the first pip is full without a glow; with 3 of 4, and below with 2 of 2,
    // the filled pips that are checked glow as well.
    board.ResetEnergyPoint(3, 4);
    EXPECT_EQ(pip(0) + "|" + pip(3), "full glows|");
    board.ResetEnergyPoint(2, 2);
    EXPECT_EQ(pip(1), "full glows");
    const auto buff = board.BuffListIcon[0]->GetNode().Get<NameBoardBuffLogic>();
    EXPECT_EQ(buff->BuffCount->Text(), "3");
    EXPECT_FALSE(buff->BuffTime[1]->GetNode().Active());
    // Without its time and count, a buff still has its icon.
    BuffLists icons{.buffList = {5}};
    board.ResetBuffList(icons);
    EXPECT_FALSE(buff->BuffTime[0]->GetNode().Active());

    // Objects without hit points have no other bar either.
    ObjBaseEx& anna = *objects.GetObj(1);
    anna.ResetHpBar(0, 100);
    EXPECT_EQ(Shown(board), "");
    // The list that is passed in comes back empty while the object has no hit points, so a caller
    // can't count on its contents afterwards.
    anna.ResetBuffList(data->Buffs);
    EXPECT_TRUE(data->Buffs->buffList.empty());
}

TEST_F(HeadBoards, TellWhatAHitWouldTake) {
    NameBoard& board = BoardOf(1);
    // Health stands at 0.3 throughout. Kind 0 takes the rate off the bar: 0.3 - 0.2 leaves 0.1
    // with the overlay up to the old 0.3, while 0.5 is more than is left, so the bar is 0 and Die
    // shows. Kind 1 keeps the bar and extends the overlay: 0.3 + 0.9 is capped at 1. Kind 2 keeps
    // the bar and shows no overlay.
    const struct {
        int kind;
        float rate, bar, overlay;
        const char* shown;
    } cases[] = {{0, 0.5f, 0, 0.3f, "Hp Damage Die Role"},
                 {0, 0.2f, 0.1f, 0.3f, "Hp Damage Role"},
                 {2, 0.2f, 0.3f, 0.3f, "Hp Role"},
                 {1, 0.9f, 0.3f, 1, "Hp Damage Role"}};
    board.ResetHpBar(30, 100);
    // The health isn't set again between cases, so each preview has to start from the real 0.3.
    // Taking the previous preview's bar of 0 would spoil the second case.
    for (const auto& [kind, rate, bar, overlay, shown] : cases) {
        board.SetPreDamageValue(kind, rate);
        EXPECT_NEAR(board.hpSlider->Value(), bar, 1e-5) << kind;
        EXPECT_NEAR(board.PreDamageIcon->FillAmount(), overlay, 1e-5) << kind;
        EXPECT_EQ(Shown(board), shown);
    }
}

TEST_F(HeadBoards, TheIconIsAsGreyAsItWasLastTold) {
    for (const char* atlas : {"Common", "CommonGrey"})
        bundles->assets["UI/AtlasNew/" + std::string(atlas) + ".asset"] = std::make_shared<engine::WidgetAtlas>();
    NameBoard& board = BoardOf(1);
    board.RoleTypeIcon->SetAtlas("Common", "");
    bundles->isSlow = true;
    // State 1 asks for Common and state 0 for CommonGrey. All five requests are made before an
    // atlas arrives, so the last state has to win whatever the loads do in between.
    for (const int state : {0, 1, 0, 0, 1}) board.SetObjTypeIconState(state);
    bundles->ArriveAll();
    EXPECT_EQ(board.RoleTypeIcon->AtlasName(), "Common");
    board.SetObjTypeIconState(0);
    bundles->ArriveAll();
    EXPECT_EQ(board.RoleTypeIcon->AtlasName(), "CommonGrey");
}

TEST_F(HeadBoards, TextsStayUntilTheLastOneIsOver) {
    NameBoard& board = BoardOf(1);
    // A step is 0.1 s. The first text would end at 0.3 s, but the second one, set at 0.2 s, lasts
    // until 0.5 s. The label is therefore still there at 0.4 s, when the first time is over, and
    // gone at 0.6 s.
    board.SetSkillName("Slash", 300);
    Step(2);
    TimeInstance::instance().Update();
    board.SetSkillName("Parry", 300);
    Step(2);
    TimeInstance::instance().Update();
    EXPECT_TRUE(board.SkillNameLabel->GetNode().Active());
    Step(2);
    TimeInstance::instance().Update();
    EXPECT_FALSE(board.SkillNameLabel->GetNode().Active());

    // A damaged one, too.
    EXPECT_THROW(board.SetMissionDesc("no message", 100), std::exception);
    EXPECT_TRUE(board.PopTalkLabel->GetNode().Active());
    Step(2);
    TimeInstance::instance().Update();
    EXPECT_FALSE(board.PopTalkLabel->GetNode().Active());
}

TEST_F(HeadBoards, AnObjectHasOneWhateverComesLate) {
    bundles->isSlow = true;
    objects.AddObj(Data(1));
    for (const char* asset : {"Model/Anna.controller", "Model/Anna.prefab"}) bundles->Arrive(asset);
    Step();
    // Reviving while the board's prefab is still on its way must not lead to a second board, even
    // though the prefab arrives twice below.
    objects.GetObj(1)->DoRelive();
    bundles->Arrive("UI2/NameBoardNew.prefab");
    bundles->Arrive("UI2/NameBoardNew.prefab");
    EXPECT_EQ(Live().size(), 1u);
    objects.GetObj(1)->DoRelive();
    EXPECT_EQ(Live().size(), 1u);
    objects.RemoveObj(1);
    EXPECT_TRUE(Live().empty());
}

TEST_F(HeadBoards, StandOverTheirObjectsAndNearOnesInFront) {
    // The first board has to exist before the second is made, since BoardOf picks the last one in
    // the tree.
    NameBoard &near = BoardOf(1), &far = BoardOf(2);
    objects.GetObj(1)->SetPosition({0, 0, 5});
    objects.GetObj(2)->SetPosition({1, 0, 10});
    Step(2);
    // Each board here takes a block of four depths, the farthest first, and the widget's group is
    // added: far has 0 + 0 and 0 + 3, near has 4 + 0.
    EXPECT_EQ(far.PreDamageIcon->Depth(), 0);
    EXPECT_EQ(far.SkillNameLabel->Depth(), 3);
    EXPECT_EQ(near.PreDamageIcon->Depth(), 4);
    // A point goes from the scene camera's viewport to the world of the interface camera. Only x
    // and y are compared.
    const glm::vec3 place = far.GetNode().Position(),
                    wanted = root->GetUICamara()->ViewportToWorld(eye->WorldToViewport({1, 0, 10}));
    EXPECT_NEAR(place.x, wanted.x, 1e-4);
    EXPECT_NEAR(place.y, wanted.y, 1e-4);

    // Seen from z = 12 looking back, the object at z = 10 is 2 away and the one at z = 5 is 7
    // away, so the two boards swap their depths.
    eye->GetNode().SetPosition({0, 0, 12});
    eye->GetNode().SetRotation(engine::FromEuler({0, 180, 0}));
    Step();
    // However often a board opens, it has one place.
    const auto depth = far.GetNode().Get<NameBoardDepth>();
    depth->Open();
    depth->Stop();
    depth->Open();
    Step();
    EXPECT_EQ(far.PreDamageIcon->Depth(), 4);
    EXPECT_EQ(near.PreDamageIcon->Depth(), 0);
}

TEST_F(HeadBoards, FollowWhoeverTurnsIntoSomethingElse) {
    AddModel("Ben");
    BoardOf(1).ResetHpBar(30, 100);
    Run("CharacterFunction.Morph(1, 'Ben')");
    Step(2);
    // The morph must leave one board, and that board needs a target again to follow.
    ASSERT_EQ(Live().size(), 1u);
    EXPECT_TRUE(Live()[0]->mConstraint->target);
}

TEST_F(HeadBoards, AtTheEdgeOfThePictureTheConstraintDecides) {
    const auto target = NewNode("Target");
    const auto follower = NewNode("Follower")->Add<FollowConstraint>();
    follower->target = target;
    follower->uiCamera = root->GetUICamara();
    // Runs the constraint by hand instead of waiting for a frame. The follower keeps its position
    // from one call to the next, so the order of the calls matters.
    const auto x = [&](FollowConstraint::OffScreen mode, glm::vec3 place) {
        follower->offScreen = mode;
        target->SetPosition(place);
        follower->Run();
        return follower->GetNode().Position().x;
    };
    using enum FollowConstraint::OffScreen;
    const float edge = x(Limit, {100, 0, 10});
    EXPECT_GT(x(Constrain, {100, 0, 10}), edge);
    // This call puts the follower at 0. The next two, with the target beside the picture and
    // behind the camera, must leave it there, and the last shows that it still moves for a target
    // in view.
    EXPECT_EQ(x(DoNothing, {0, 0, 10}), 0);
    EXPECT_EQ(x(DoNothing, {100, 0, 10}), 0);
    EXPECT_EQ(x(DoNothing, {1, 0, -10}), 0);
    EXPECT_GT(x(DoNothing, {1, 0, 10}), 0);
}

}  // namespace
