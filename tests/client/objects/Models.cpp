/*
 * Checks what becomes of the models of objects: their materials in death, hits, warnings and
 * tints, their shadows, mount points and effects, and their height in a jump. The fixture puts
 * materials among the stage's assets and dresses the model templates before anything is made from
 * them. The tests then call the object manager or run script functions, let frames pass and look
 * at the renderers. With slow bundles an asset arrives only when the test says so, which fixes the
 * order of events. Lives goes further and compares whole lives frame by frame.
 */
#include "client/objects/AniHeightManager.h"
#include "client/objects/RoleFightEffect.h"
#include "client/objects/SkinMeshRenderBind.h"
#include "client/render/BlobShadow.h"
#include "client/render/EffectManager.h"
#include "client/render/Registration.h"
#include "client/render/SpringBones.h"
#include "client/scenes/GameLogic.h"
#include "client/tables/Table.h"
#include "engine/math/Space.h"
#include "engine/render/Display.h"
#include "tests/client/objects/Stage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* Keyword = "_ROLEDISSOLVED";

class Models : public Stage {
protected:
    Models() {
        // Place 9 names a node that the model does not have, and 23 is a path instead of a single
        // name; HavePlacesForOthers needs both.
        Table::AttachPoint.Parse(
            "Places\nINT\tSTRING\nId\tPath\n1\tTop\n3\tWeapon\n4\tQuiver\n9\tNowhere\n23\tModel/root\n");
        AddMaterial("Skin", true);
        AddMaterial("Dead", true);
        for (const char* name : {"Gold", "Blue", "Men_In_Black"}) AddMaterial(name, false);
        // Comes after the materials, because it looks Skin up among the assets.
        Dress("Anna");
    }
    ~Models() override {
        // The table and the two flags are static, so they are put back for the next test.
        Table::AttachPoint.Parse("\n\n\n");
        RoleFightEffect::warningSignOnLoop = RoleFightEffect::isPauseWarningSign = false;
    }
    // Changes the template itself, so each model made from it later has hair with two material
    // slots. Both hold the same material, which shows whether a change reaches the second slot
    // too.
    void Dress(const std::string& name) {
        const auto body = std::dynamic_pointer_cast<engine::Template>(bundles->assets["Model/" + name + ".prefab"]);
        const auto hair =
            const_cast<engine::Node&>(body->Root()).GetBelow<engine::SkinnedMeshRenderer>(engine::Search::All);
        hair->SetSharedMaterials({Material("Skin"), Material("Skin")});
    }
    void AddMaterial(const std::string& name, bool burns) {
        const auto made = std::make_shared<engine::Material>();
        made->SetAssetName("Material/" + name + ".mat");
        // Gives the material the vector whose y tells how far it has dissolved, and the rim colour
        // that a warning changes. Gold and its like have neither.
        if (burns) {
            made->SetVector("_DissolveAndRimParam", {0.5f, 0, 0, 0});
            made->SetColor("_RimColor", {});
        }
        bundles->assets[made->AssetName()] = made;
    }
    std::shared_ptr<engine::Material> Material(const std::string& name) {
        return std::dynamic_pointer_cast<engine::Material>(bundles->assets["Material/" + name + ".mat"]);
    }
    engine::Renderer& Hair(std::uint64_t id) { return *Part(*objects.GetObj(id), "Hair")->Get<engine::Renderer>(); }
    // Reads the second slot, since a dissolve has to reach more than the first.
    glm::vec4 Burnt(std::uint64_t id) { return Hair(id).SharedMaterial(1)->GetVector("_DissolveAndRimParam"); }
};

TEST_F(Models, DissolveUnlessTheyAreRevived) {
    for (std::uint64_t id : {1, 2}) Make(id);
    // The last argument chooses the death: 0 dissolves the model and 1 sinks it.
    Run("for id = 1, 2 do CharacterFunction.DeleteObj(id, 2, 0) end");
    for (int i = 0; i < 7; ++i) Step();
    // Seven frames take the dissolve about halfway; the tolerance leaves room for the frame in
    // which it begins.
    EXPECT_NEAR(Burnt(1).y, 0.5f, 0.04f);
    EXPECT_TRUE(Hair(1).SharedMaterial(1)->HasKeyword(Keyword));
    EXPECT_FALSE(Hair(1).SharedMaterial()->IsPassEnabled("Outline"));
    EXPECT_FALSE(Material("Skin")->HasKeyword(Keyword));  // others share it
    // Object 1 is called back halfway and regains its looks. Object 2 dissolves to its end within
    // the same twelve frames and is removed.
    Run("CharacterFunction.DoRelive(1, 0, 0)");
    Step(12);
    EXPECT_FALSE(Hair(1).SharedMaterial()->HasKeyword(Keyword));
    EXPECT_TRUE(Hair(1).SharedMaterial()->IsPassEnabled("Outline"));
    EXPECT_EQ(objects.GetObj(2), nullptr);
}

TEST_F(Models, SinkAndTakeNobodyElseAlong) {
    Make(1);
    const auto node = objects.GetObj(1)->ObjTransform();
    Run("CharacterFunction.DeleteObj(1, 2, 1)");
    Step(10);
    EXPECT_LT(node->LocalPosition().y, -1);
    // The sinking object becomes 5 and a new one takes its old id. When the sinking ends, it must
    // remove the object that sank and not the one that is called 1 by then.
    objects.ChangeObjId({1}, {5});
    Make(1);
    Step(15);
    EXPECT_FALSE(node);
    EXPECT_EQ(objects.GetObj(5), nullptr);
    EXPECT_NE(objects.GetObj(1), nullptr);

    objects.RemoveObj(1, 2, 7);  // no such death
    Step();
    // With an unknown kind of death the object takes on the state but is still there a step later.
    EXPECT_EQ(objects.GetObj(1)->GetObjState(), ObjState::Dieing);
}

/// A life with a load in each frame until the model stands, and all that scripts do to it.
class Lives : public Models {
protected:
    Lives() {
        AddModel("Ben");
        Dress("Ben");
        engine::NewNode("Effects")->Add<RoleFightEffect>()->flashTime = 0.3f;
        // Assets now wait until Frame lets them in, one in each frame.
        bundles->isSlow = true;
        // Keys are frame numbers. The first life changes its looks while loads are still coming in
        // and dissolves from frame 20 on; the second begins at 37 and sinks from 42 on. Both
        // deaths have to be over within the 70 frames.
        mCourse = {{0, Create},
                   {1, "ChangeObjMaterial(1, 2, '')"},
                   {5, "SetColor(1, 255, 0, 0, 0.5)"},
                   {6, "Morph(1, 'Ben')"},
                   {8, "SetObjVisible(1, false)"},
                   {9, "Morph(1)"},
                   {12, "SetObjVisible(1, true)"},
                   {13, "ChangeObjMaterial(1, 0, '')"},
                   {14, "SetScale(1, 2, 0.3)"},
                   {15, "MoveToPosition(1, 3, 0, 1, 0.4)"},
                   {20, "DeleteObj(1, 2, 0)"},
                   {37, Create},
                   {42, "DeleteObj(1, 2, 1)"}};
    }

    /// The picture and the calls of one frame.
    std::string Frame(int frame) {
        // The order matters: first the script, then at most one asset, then the step. A load that
        // the script asks for can thus arrive in the same frame if no other is waiting before it.
        if (const auto script = mCourse.find(frame); script != mCourse.end()) Do(script->second);
        if (mArrived < bundles->asked.size()) bundles->Arrive(std::string(bundles->asked[mArrived++]));
        Step();
        // The calls are part of the picture even while there is no model, so an extra or missing
        // call shows up in those frames too.
        std::string seen = testing::PrintToString(Calls());
        const ObjBaseEx* anna = objects.GetObj(1);
        const auto model = anna && anna->ObjTransform() ? Part(*anna, "Model") : nullptr;
        if (!model) return seen;
        const auto material = Hair(1).SharedMaterial();
        // Puts a space and the printed value behind the text for each argument, from left to
        // right.
        const auto write = [&seen](const auto&... values) { ((seen += " " + testing::PrintToString(values)), ...); };
        write(anna->IsActive(), model->Layer(), Part(*anna, "Spark")->Layer(), model->LocalScale().x,
              material->GetFloat("_AddColorPower"), material->HasKeyword(Keyword),
              material->HasKeyword("_RIMLIGHTFLASH"), Burnt(1).y, anna->ObjTransform()->LocalPosition().y);
        return seen;
    }
    void Do(const std::string& script) { Run("CharacterFunction." + script); }
    // Counts the node itself too, so one without children gives 1.
    static int NodesBelow(const engine::Node& node) {
        int count = 1;
        for (const auto& child : node.Children()) count += NodesBelow(*child);
        return count;
    }
    // Goes through the roots of each scene, so a node left over anywhere among them raises the
    // count.
    static int Nodes() {
        int count = 0;
        for (const auto& scene : engine::World::Current().Scenes())
            for (const auto& root : scene.Roots()) count += NodesBelow(*root);
        return count;
    }

    static constexpr const char* Create = "CreateObjAsync(7, 'Anna', 1, 'Anna', 1, 'Model/Anna')";
    static constexpr int Frames = 70;
    std::map<int, std::string> mCourse;
    // Starts behind the loads asked for before this member was set, so Frame lets in just what
    // came after them.
    std::size_t mArrived = bundles->asked.size();
};

// Records one undisturbed course, then breaks a course off in each frame from 1 to 69 and in each
// of thirteen ways, 897 rounds in all. After each break the whole course is played again and has
// to look the same in every frame, with no node, held asset or log line left over.
TEST_F(Lives, AreAsAlwaysWhateverBrokeOffTheLastOne) {
    // What is left of object 1 thirty frames after the break: nothing, an object, or either of
    // them, depending on the moment.
    enum End { Gone, Stands, Either };
    const std::tuple<const char*, End, std::function<void()>> interruptions[] = {
        {"removed", Gone, [this] { Do("DeleteObj(1, 0, 0)"); }},
        {"dissolves", Gone, [this] { Do("DeleteObj(1, 2, 0)"); }},
        {"sinks", Gone, [this] { Do("DeleteObj(1, 2, 1)"); }},
        {"made again", Stands, [this] { Do(Create); }},
        {"revived", Either,
         [this] {
             // Between the two lives there is no object to revive.
             if (objects.GetObj(1)) Do("DoRelive(1, 0, 0)");
         }},
        {"another model", Either, [this] { Do("Morph(1, 'Ben')"); }},
        {"its own model", Either, [this] { Do("Morph(1)"); }},
        {"hidden", Either, [this] { Do("SetObjVisible(1, false)"); }},
        {"tinted", Either, [this] { Do("SetColor(1, 0, 255, 0, 1)"); }},
        {"golden", Either, [this] { Do("ChangeObjMaterial(1, 1, 'Gold')"); }},
        {"renamed", Either, [this] { objects.ChangeObjId({1}, {2}); }},
        {"scene gone", Either,
         [this] {
             if (objects.GetObj(1)) engine::DestroyNow(objects.GetObj(1)->ObjTransform());
         }},
        {"replay", Gone, [this] { objects.RemovefAllObj(); }},
    };
    // Taken before the first course, as the measure for what later ones leave behind.
    const int nodes = Nodes();
    std::vector<std::string> usual;
    for (int frame = 0; frame < Frames; ++frame) usual.push_back(Frame(frame));
    // The undisturbed course has to clear up after itself before it can serve as a measure.
    ASSERT_EQ(objects.GetObj(1), nullptr);
    ASSERT_EQ(Nodes(), nodes);

    for (const auto& [name, end, interrupt] : interruptions)
        for (int moment = 1; moment < Frames; ++moment) {
            SCOPED_TRACE(std::string(name) + " in frame " + std::to_string(moment));
            for (int frame = 0; frame < moment; ++frame) Frame(frame);
            interrupt();
            // The course has no entry for frame 70, so these thirty frames bring no new script.
            // They let in waiting loads and give a death that has begun the time to end.
            for (int frame = 0; frame < 30; ++frame) Frame(Frames);
            const ObjBaseEx *anna = objects.GetObj(1), *renamed = objects.GetObj(2);
            EXPECT_TRUE(end == Either || (anna != nullptr) == (end == Stands));
            // Holds for each kind of break: nobody may be stuck halfway through a death, under the
            // old id or the new one.
            for (const ObjBaseEx* left : {anna, renamed}) EXPECT_FALSE(left && left->GetObjState() == ObjState::Dieing);
            // An object whose node went with the scene is not cleared away here, so the next
            // course has to cope with it.
            if (anna && anna->ObjTransform()) objects.RemoveObj(1);
            objects.RemoveObj(2);
            for (int frame = 0; frame < Frames; ++frame)
                ASSERT_EQ(Frame(frame), usual[static_cast<std::size_t>(frame)]) << "frame " << frame;
            ASSERT_EQ(Nodes(), nodes);
            ASSERT_EQ(Held(), 0);
            ASSERT_THAT(Lines(), testing::IsEmpty());
        }
}

TEST_F(Models, KeepTheirTintOnEachBody) {
    AddModel("Ben");
    Make(1);
    // 51 of 255 is 0.2, the blue that is checked below.
    Run("CharacterFunction.SetColor(1, 255, 0, 51, 0.5)");
    EXPECT_EQ(Hair(1).SharedMaterial()->GetFloat("_AddColorPower"), 0.5f);
    // Goes to another body and back. The tint belongs to the object, so the new body has to get it
    // again, just as the old material does when Gold is taken off.
    Run("CharacterFunction.Morph(1, 'Ben') CharacterFunction.Morph(1)");
    EXPECT_EQ(Hair(1).SharedMaterial()->GetColor("_AddColor"), (engine::Color{1, 0, 0.2f, 1}));
    Run("CharacterFunction.ChangeObjMaterial(1, 1, 'Gold') CharacterFunction.ChangeObjMaterial(1, 0, '')");
    EXPECT_EQ(Hair(1).SharedMaterial()->GetFloat("_AddColorPower"), 0.5f);
    // A power of 0 ends the tint.
    Run("CharacterFunction.SetColor(1, 0, 0, 0, 0)");
    EXPECT_EQ(Hair(1).SharedMaterial()->GetFloat("_AddColorPower"), 0);
}

TEST_F(Models, WearWhatWasAskedForBeforeTheyCame) {
    bundles->isSlow = true;
    for (std::uint64_t id : {1, 2, 3}) objects.AddObj(Data(id));
    // The wishes come before there is a body to wear them. Object 2 takes its own back in time and
    // ends in Skin.
    Run(R"(for id = 1, 3 do CharacterFunction.ChangeObjMaterial(id, 1, 'Gold') end
           CharacterFunction.ChangeObjMaterial(2, 0, ''))");
    bundles->Arrive("Model/Anna.controller");
    bundles->Arrive("Model/Anna.controller");
    bundles->Arrive("Model/Anna.controller");
    // Asks for a body anew while loads are still open; the wish for Gold has to outlast that.
    Run("CharacterFunction.Morph(3, 'Anna')");
    bundles->ArriveAll();
    EXPECT_EQ(Hair(1).SharedMaterial(), Material("Gold"));
    EXPECT_EQ(Hair(2).SharedMaterial(), Material("Skin"));
    EXPECT_EQ(Hair(3).SharedMaterial(), Material("Gold"));
}

TEST_F(Models, WarnUntilOneOfThemStops) {
    const auto settings = engine::NewNode("Effects")->Add<RoleFightEffect>();
    settings->flashTime = 0.3f;
    settings->flashStepTime = 0.1f;
    // Runs from black to white, so the red part read below is the position on the gradient.
    settings->warningColor.colors = {{{0, 0, 0, 1}, 0}, {{1, 1, 1, 1}, 1}};
    for (std::uint64_t id : {1, 2}) Make(id);
    // State 2 begins a warning and state 0 ends it.
    const auto warn = [this](int id, int state) {
        Run("CharacterFunction.ChangeObjMaterial(" + std::to_string(id) + ", " + std::to_string(state) + ", '')");
    };
    const auto color = [this] { return Hair(1).SharedMaterial()->GetColor("_RimColor").r; };
    warn(1, 2), warn(2, 2);
    Step();
    EXPECT_NEAR(color(), 2 / 3.0f, 1e-3);

    settings->totalTime = 0.3f;
    // The hit is on object 2, yet object 1's colour stands still as well, because the pause is
    // shared by all. After 0.3 seconds the warnings go on.
    objects.GetObj(2)->ModelView()->Materials()->FlashHit();
    const float held = color();
    Step(2);
    EXPECT_EQ(color(), held);
    Step(4);
    EXPECT_NE(color(), held);

    settings->flashStepTime = 1;
    Step();
    // Ending the warning of object 2 ends that of object 1 too, which is back in Skin a step
    // later.
    warn(2, 0);
    Step();
    EXPECT_EQ(Hair(1).SharedMaterial(), Material("Skin"));
    warn(1, 2), warn(2, 2);  // are no repetitions
    Step();
    objects.GetObj(2)->ModelView()->Materials()->FlashHit();
    Step();
    // This end falls into the pause of a hit flash. It must not get lost: object 1 has to stop
    // once the pause is over.
    warn(2, 0);
    Step(4);
    EXPECT_EQ(Hair(1).SharedMaterial(), Material("Skin")) << "a hit flash only holds it up";
    warn(1, 2);
    Step();
    EXPECT_TRUE(Hair(1).SharedMaterial()->HasKeyword("_RIMLIGHTFLASH"));

    objects.GetObj(1)->ModelView()->Materials()->FlashHit();
    // Removes the objects in the middle of a hit flash, which then cannot reach its own end and
    // lift the pause.
    objects.RemoveEverything();
    EXPECT_FALSE(RoleFightEffect::isPauseWarningSign);  // the next game warns too
}

TEST_F(Models, FlashWhereTheyAreHit) {
    // Lamp has the same parameters as Skin and still stays dark in the third slot, so the flash
    // goes by the slot and not by what a material could do.
    AddMaterial("Lamp", true);
    const auto body = std::dynamic_pointer_cast<engine::Template>(bundles->assets["Model/Anna.prefab"]);
    const_cast<engine::Node&>(body->Root())
        .GetBelow<engine::SkinnedMeshRenderer>(engine::Search::All)
        ->SetSharedMaterials({Material("Skin"), Material("Gold"), Material("Lamp")});
    Make(1);
    objects.GetObj(1)->ModelView()->Materials()->FlashHit();
    Step();
    EXPECT_TRUE(Hair(1).SharedMaterial()->HasKeyword("_RIMLIGHTFLASH"));
    for (const int behind : {1, 2}) EXPECT_FALSE(Hair(1).SharedMaterial(behind)->HasKeyword("_RIMLIGHTFLASH"));
}

TEST_F(Models, HaveARoundShadowWhileThereAreNoOthers) {
    const auto scene = engine::NewNode("Scene")->Add<GameLogic>();
    scene->Scene = scene->GetNode().Add<TarvoScene>();
    // Set by hand, as the shadow depends on a running scene.
    GameLogic::Instance = scene;
    GameSetting::SetShadowQuality(0);
    ObjBaseEx& anna = Make(1);
    Step();
    const auto shadow = Part(anna, "Model")->Get<BlobShadow>();
    ASSERT_TRUE(shadow);
    // The shadow goes dark with its object but is kept; only a change of quality takes it away.
    anna.SetObjVisible(false);
    EXPECT_FALSE(shadow->Enabled());
    GameSetting::SetShadowQuality(2);
    objects.ResetBlobShadow();
    EXPECT_FALSE(shadow);

    // Changes to round shadows and back without a frame in between. A shadow made for the first
    // must not outlast the second.
    for (const int quality : {0, 2}) {
        GameSetting::SetShadowQuality(quality);
        objects.ResetBlobShadow();
    }
    Step();
    EXPECT_FALSE(Part(anna, "Model")->Get<BlobShadow>()) << "two shadows";
}

TEST_F(Models, SwingUnlessThereAreManyOfThem) {
    RegisterRender(engine::Types::All());
    // Replaces the usual model by one with a spring component.
    AddTemplate("Model/Anna.prefab", R"({"name": "Anna", "components": [{"SpringManagerExtend": {}}]})");
    for (const OBJ::TYPE type : {OBJ::RETINUE, OBJ::NPC}) {
        const auto model = Part(Make(static_cast<std::uint64_t>(type), type), "Model");
        // Both kinds keep the component; for an NPC it is merely switched off.
        EXPECT_EQ(model->Get<Ribbon::SpringManagerExtend>()->Enabled(), type == OBJ::RETINUE);
    }
}

TEST_F(Models, HavePlacesForOthers) {
    ObjBaseEx& anna = Make(1);
    const auto model = Part(anna, "Model");
    // A second Weapon directly below the object must not win over the one within the model.
    engine::NewNode("Weapon", anna.ObjTransform());
    EXPECT_EQ(anna.GetMountPoint(3), Part(anna, "Model/root/Weapon"));
    EXPECT_EQ(anna.GetMountPoint(23), Part(anna, "Model/root"));
    // The table knows the place but the model lacks the node, so the model itself stands in.
    // Number 77 is not in the table and ends the same way.
    EXPECT_EQ(anna.GetMountPoint(9), model);
    engine::NewNode("Nowhere", model);  // a miss is not remembered
    EXPECT_EQ(anna.GetMountPoint(9)->Name(), "Nowhere");
    EXPECT_EQ(anna.GetMountPoint(77), model);
    // Bones are matched by name. An empty or unknown one gives null in its own position, so the
    // result keeps the order and length of the list.
    EXPECT_THAT(anna.ModelView()->FindBones({engine::NewNode("Weapon"), nullptr, engine::NewNode("Bow")}),
                ElementsAre(Part(anna, "Model/root/Weapon"), nullptr, nullptr));

    anna.OnHideOrShowWeapon("Weapon|Bow");
    EXPECT_FALSE(Part(anna, "Bow")->Active());
    anna.Hide(0.5f);
    // Hiding lifts the model by a million. The second call must not add another, or showing it
    // would not bring it back to 0.
    anna.Hide(0.5f);
    EXPECT_EQ(model->LocalPosition().y, 1000000);
    anna.Hide(1);
    EXPECT_EQ(model->LocalPosition().y, 0);
    // With a place in front only that part is hidden: 3 is Weapon in the table.
    anna.Hide(3, 0.5f);
    EXPECT_FALSE(Part(anna, "Model/root/Weapon")->Active());
}

TEST_F(Models, TakeTheirEffectsAlong) {
    std::string row = "1\tEffect_/Spark.prefab";
    // Fills the row up to 43 columns, of which the first two are the id and the path.
    for (int column = 2; column < 43; ++column) row += "\t0";
    Table::Effect.Parse("INT\nId\n" + row + "\n");
    ObjBaseEx& anna = Make(1);
    EffectManager& effects = EffectManager::Instance();
    const std::uint64_t id = anna.AddEffect(1, glm::vec3(0), 1, 1);
    EXPECT_TRUE(effects.Contains(id));
    // There is no row 99, so no effect is made and the id is 0.
    EXPECT_EQ(anna.AddEffect(99, {}, 1, 1), 0);
    objects.RemoveObj(1);
    effects.Tick(0.1f);
    effects.Tick(0.1f);
    EXPECT_FALSE(effects.Contains(id));
}

TEST_F(Models, GetEffectsFromScripts) {
    Register(*manager->Lua(), ObjectEffectFunctions);
    std::string row = "1\tEffect_/Spark.prefab";
    for (int column = 2; column < 43; ++column) row += "\t0";
    Table::Effect.Parse("INT\nId\n" + row + "\n");
    AddTemplate("Effect_/Spark.prefab", R"({"name": "Spark"})");
    Make(1);
    Make(2).SetPosition({5, 0, 0});
    // Asking again with the id of an effect that still runs gives that effect back. The last call
    // names 3, which is neither an object nor an effect here, and yields 0.
    Run(R"(effect = FightFunction.CreateEffectForPlayer(1, 1, 1)
           same = FightFunction.TryCreateEffectForPlayer(effect, 1, 1, 1)
           FightFunction.SetEffectOrientation(effect, 2, 0)
           assert(same == effect and tostring(FightFunction.CreateEffectForPlayer(1, 3, 1)) == "0"))");
    EffectManager& effects = EffectManager::Instance();
    // The id stays in Lua, so it is worked out: this call takes the next number, and the effect
    // has the one before.
    const std::uint64_t last = Effect::GenerateNextId() - 1;
    ASSERT_TRUE(effects.Contains(last));
    // Object 2 stands at 5 on the x axis, so turning towards it makes x the forward direction.
    EXPECT_NEAR(effects.TryGet(last)->mGameObject->Forward().x, 1, 0.001f);
    effects.StopAllEffect();
}

TEST_F(Models, WearAMaterialOnEachPart) {
    const auto node = engine::NewNode("Anna");
    const auto parts = node->Add<SkinMeshRenderBind>();
    for (int i = 0; i < 3; ++i)
        parts->skinMeshList.push_back({.type = static_cast<SkinMeshRenderBindType>(i),
                                       .meshRenderer = engine::NewNode("Part", node)->Add<engine::MeshRenderer>()});
    int done = 0;
    // Each name is for the part at its position. The second has no asset, and the last two have no
    // part. Loading still reports its end once, and the third part gets its material.
    const SkinMeshRenderBind::Names names = {"Gold", "Missing", "Blue", "Unused", ""};
    parts->StartLoad(names, [&] { ++done; });
    EXPECT_EQ(done, 1);
    EXPECT_EQ(parts->skinMeshList[2].meshRenderer->SharedMaterial(), Material("Blue"));
    EXPECT_THAT(Lines(),
                ElementsAre("error Mesh Load Error name = Material/Missing.mat    material == null True    pm == "
                            "null True"));
    // A material that could not be found keeps the set from counting as loaded, whereas an empty
    // name asks for nothing and does no harm.
    EXPECT_FALSE(parts->IsLoad(names));
    EXPECT_TRUE(parts->IsLoad({"Gold", "", "Blue"}));
    // No part wears it, so it must not be kept.
    EXPECT_EQ(bundles->held["Material/Unused.mat"], 0);

    bundles->isSlow = true;
    parts->StartLoad(names, [&] { ++done; });
    // The parts go while their materials are on the way. What arrives then must neither report an
    // end nor write to the log, and it must be given back.
    engine::DestroyNow(node);
    bundles->ArriveAll();  // still in the frame in which it goes
    EXPECT_EQ(done, 1);
    EXPECT_THAT(Lines(), IsEmpty());
    Step();
    EXPECT_EQ(Held(), 0);
}

TEST_F(Models, OfAnySizeJumpEquallyHigh) {
    // With the hips at height 1 the root goes to 1 / scale - 1, which brings the hips to 1 /
    // scale. At scale 2 that is -0.5 and 0.5, at scale 0.5 it is 1 and 2, and at scale 1 nothing
    // moves.
    for (const auto& [scale, root, pelvis] : {std::tuple(2.0f, -0.5f, 0.5f), {0.5f, 1.0f, 2.0f}, {1.0f, 0.0f, 1.0f}}) {
        const auto model = engine::NewNode("Anna");
        model->SetLocalScale(glm::vec3(scale));
        const auto bone = engine::NewNode("root", model), hips = engine::NewNode("Bip001 Pelvis", bone);
        AniHeightManager::Instance().Add(model);
        hips->SetPosition({0, 1, 0});
        AniHeightManager::Instance().Update();
        EXPECT_NEAR(bone->Position().y, root, 1e-5) << scale;
        EXPECT_NEAR(hips->Position().y, pelvis, 1e-5) << scale;
        AniHeightManager::Instance().Del(model);
        // Taking the model out has to put the root back to 0.
        EXPECT_NEAR(bone->Position().y, 0, 1e-5) << scale;
    }
}

TEST(ModelMaterials, AreReadyForHitsAndDeathBeforeTheyCome) {
    engine::Loop loop;
    const engine::Display display(loop, {engine::DeviceKind::Headless, 8, 8, "Test"});
    // Each of the three keywords changes the code of this shader, so the forms that use them
    // cannot all be one program.
    const auto skin = std::make_shared<engine::Material>(engine::Shader::Parse(R"(
@keywords _RIMLIGHTFLASH _ROLEDISSOLVED _PEROBJECT_SHADOW
@pass Forward
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
void main() {
#if defined(_RIMLIGHTFLASH) || defined(_ROLEDISSOLVED) || defined(_PEROBJECT_SHADOW)
    discard;
#endif
    outColor = vec4(1.0);
}
)",
                                                                               "Skin"));
    const auto hair = engine::NewNode("Hair")->Add<engine::SkinnedMeshRenderer>();
    hair->SetSharedMaterial(skin);
    const auto materials = std::make_shared<ModelMaterials>(std::make_shared<ModelLooks>());
    // On only while the model is set, so the forms with a shadow have to be prepared from there.
    GameSetting::SetPerOBjShadow(true);
    materials->SetModel(hair->GetNode());
    GameSetting::SetPerOBjShadow(false);
    loop.Step();
    const std::vector<std::string> forms[] = {{Keyword}, {"_RIMLIGHTFLASH"}, {Keyword, "_RIMLIGHTFLASH"}};
    // Taken by value, as the shadow keyword is added to it. Three forms, each without and with the
    // shadow, make six checks.
    for (std::vector<std::string> form : forms) {
        EXPECT_FALSE(skin->ColdPass(engine::VertexForm::Skinned, form)) << testing::PrintToString(form);
        form.push_back("_PEROBJECT_SHADOW");
        EXPECT_FALSE(skin->ColdPass(engine::VertexForm::Skinned, form))
            << "its finer shadow would go out: " << testing::PrintToString(form);
    }
}

}  // namespace
