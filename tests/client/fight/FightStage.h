/*
 * Provides the stage on which the fight tests play: two fighters with a small animation
 * controller, table rows written as text, and script functions that note each call. A test fills
 * the tables through the helpers, starts an action by a script call, moves time on with Pass and
 * compares the noted calls, places and states. The tables and some instances are static and
 * outlive a test, so the destructor empties them. The controller and the tables must be in place
 * before the fighters are.
 */
#pragma once

#include <map>

#include "client/core/TimeScaleMgr.h"
#include "client/field/Registration.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightAction.h"
#include "client/fight/Registration.h"
#include "client/fight/ScriptFunctions.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/tracks/TrackManager.h"
#include "engine/animate/AnimationClip.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/base/Json.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/render/RenderPipeline.h"
#include "tests/client/objects/Stage.h"

namespace client {

/// Two fighters that face each other, 10 apart. Scripts note what they are told, and answer each hit.
class FightStage : public Stage {
protected:
    /// The cells of a row, by column; the others are empty.
    using Cells = std::map<std::string, std::string>;

    FightStage() {
        RegisterFight(engine::Types::All());
        Register(*manager->Lua(), FightFunction);
        // Each listed global notes its name and values and then gives its answer, if there is one.
        // Whole numbers are written with %d and others with four digits, so a float of 0.1 reads
        // "0.1" in the expectations. Answers is looked up anew in each call, which lets a test
        // replace an answer while a fight runs. The answer to FightCellOnHit always makes 2 react,
        // whereas FightOnhit passes on the defender it was given.
        Run(R"(
            -- What they do besides.
            Answers = {
                FightCellOnHit = function(attacker) FightFunction.CallPlayHit(2, attacker, 0, 0) end,
                FightOnhit = function(attacker, defender, _, _, multi)
                    FightFunction.CallBulletHit(defender, attacker, multi)
                end}
            for _, name in ipairs {"HitOver", "OnCastOver", "PlayCardShowCut", "PlayArchiveCut", "OnHideOtherPlayer",
                                   "OnShowOtherPlayer", "OnHitObjAnimOver", "OnDeadOver", "CheckDead", "OnCurePoint",
                                   "OnHitSound", "PlayChainLightningEffect", "EffectBindCallBack", "FightCellOnHit",
                                   "FightOnhit", "FightTextureLoadOver"} do
                _G[name] = function(...)
                    local values = {...}
                    for i, value in ipairs(values) do
                        if type(value) == "number" then values[i] = string.format(value % 1 == 0 and "%d" or "%.4g", value) end
                    end
                    Note(name, unpack(values))
                    if Answers[name] then Answers[name](...) end
                end
            end)");
        LuaCall::Init();
        Table::AttachPoint.Parse("INT\nId\n2\troot\n");
        // Ids follow the order of the names, from 1: Idleattack is 1 and Skill01 is 3.
        States({"Idleattack", "Run", "Skill01", "Back", "Hurt"});
        AddController(Fighter);
        Place(1, 30, 30);
        Place(2, 40, 30);
        Attack({});
        Defence({{"DefStr", "hit;1:hit;1"}});
        // Drops what the set-up itself noted and logged, so that a test begins with nothing.
        Calls();
        log.Take();
    }
    ~FightStage() override {
        // The objects go first, while the tables and TimeScaleMgr that their actions may use are
        // still there. Only then are the statics reset for the next test.
        objects.RemoveEverything();
        FightPlayer::Make = {};
        TimeScaleMgr::Instance = {};
        for (AnyTable* table : std::initializer_list<AnyTable*>{
                 &Table::FightAction, &Table::FightAttAction, &Table::FightDefAction, &Table::AttachPoint,
                 &Table::FightAniState, &Table::FightEffect, &Table::FightBullet})
            table->Parse("");
        TableHelper::InitDictionary();
    }

    // Tables.

    static std::string Row(int id, const std::string& columns, const Cells& cells) {
        // Writes a cell for each column, in the order of the names: id 5 with the columns "Name
        // Delay" and only Name given as Ball becomes "5", "Ball" and an empty cell, split by tabs.
        // The names do not get into the text, so their order must match that of the record. A key
        // that is not among the columns is left out without notice.
        std::string line = std::to_string(id);
        for (const auto name : SplitText(columns, ' ')) {
            const auto cell = cells.find(std::string(name));
            line += "\t" + (cell == cells.end() ? "" : cell->second);
        }
        return "INT\nId\n" + line + "\n";
    }
    static void States(const std::vector<std::string>& names) {
        std::string text = "INT\nId\n";
        for (std::size_t i = 0; i < names.size(); ++i) text += std::to_string(i + 1) + "\t" + names[i] + "\n";
        Table::FightAniState.Parse(text);
    }
    /// The action "Anna01": a strike, but for these cells.
    void Attack(Cells cells) {
        // Merging adds only the keys that are missing, so the caller's cells win:
        // Attack({{"IsReady", "0"}}) keeps the 0 and gets the rest from here. To empty a default
        // cell, pass it with an empty text. ActStr drives the controller below: skillid 1 leads
        // from Idleattack to Run, the first exit to Skill01, and the second exit from Back to
        // Idleattack, where skillid -1 keeps it from running again.
        cells.merge(Cells{{"IsReady", "1"},
                          {"GoParam", "0.3"},
                          {"BackParam", "0.3"},
                          {"Dis", "2"},
                          {"ActStr", "skillid;1:exit;1:actiontype;2:exit;1:skillid;-1"},
                          {"SkillBeginPic", "null"},
                          {"HitDelay", "Skill01;1;0.1"}});
        Table::FightAttAction.Parse(
            Row(1001,
                "IsReady Delay GoParam BackParam Dis GoType BackType ActStr EffStr BulletStr CamStr SoundStr "
                "SoundHitStr Face Shield TextureStr ChangeScreen SlowSpeed StartDistance LightControl DrawTime "
                "ShieldPlayer SceneModelData SkyAndAmbientLight ShowMainLight ActionType SkillBeginPic ACESData "
                "TargetDistance Shock ProcessDis AssistOffset ProcessMoveData RadialBlur HitDelay HandBookNode "
                "SecondStartDis",
                cells));
        // This row ties the name to attack 1001 and defence 2001. The assistant gets 1001 too, so
        // in a group it acts by the same cells as the attacker.
        Table::FightAction.Parse(
            Row(1, "Name EditName AttStr DefId AssistID AssistIDGroup",
                {{"Name", "Anna01"}, {"AttStr", "1001"}, {"DefId", "2001"}, {"AssistID", "1001"}}));
        // Comes last, when both tables hold their new rows.
        TableHelper::InitDictionary();
    }
    void Defence(const Cells& cells) {
        // There are no defaults here: a cell that is not given stays empty. The id must remain
        // 2001, as the action refers to it.
        Table::FightDefAction.Parse(Row(2001, "DefStr EffStr ShakeStr HitSound", cells));
        TableHelper::InitDictionary();
    }

    // Fighters.

    static constexpr const char* Fighter = R"({"model": "Anna.glb",
            "parameters": {"actiontype": 20, "facetype": 0, "mouthtype": 100, "skillid": 0, "exit": "trigger",
                           "hit": "trigger", "defenses": "trigger", "floatdown": "trigger"},
            "events": {"Strike": [[0.2, "OnAttackStartPoint", ""]]},
            "layers": [{"name": "Base Layer", "start": "Idleattack", "any": [{"to": "Hurt", "when": ["hit"]}],
              "states": {
                "Idleattack": {"clip": "Rest", "behaviours": [{"AnimatorDefaultState": {}}],
                               "next": [{"to": "Run", "when": ["skillid == 1"]}]},
                "Run": {"clip": "Rest", "next": [{"to": "Skill01", "when": ["exit"]}]},
                "Skill01": {"clip": "Strike", "loop": false,
                            "behaviours": [{"AnimatorPlayEffect": {}}, {"AnimatorMoveBack": {}}],
                            "next": [{"to": "Back"}]},
                "Back": {"clip": "Rest", "next": [{"to": "Idleattack", "when": ["exit"]}]},
                "Hurt": {"clip": "Flinch", "loop": false, "next": [{"to": "Idleattack"}]},
                "Fall": {"clip": "Flinch", "loop": false, "next": [{"to": "Idleattack"}]},
                "Ward": {"clip": "Flinch", "loop": false, "next": [{"to": "Idleattack"}]}}}]})";

    void AddController(const std::string& text) {
        // Clips are played by the ClipPlayer in the model, so its type has to be known before the
        // controller is read.
        engine::Types::All().Add<engine::ClipPlayer>();
        const auto clip = [](const char* name, float length) {
            const auto made = std::make_shared<engine::AnimationClip>();
            made->name = name;
            made->length = length;
            return made;
        };
        auto root = std::make_unique<engine::Node>("Model");
        // The lengths set the pace of the tests: the strike lasts 0.4 s with its event at 0.2 s,
        // and a flinch lasts 0.3 s.
        root->Add<engine::ClipPlayer>()->clips = {clip("Rest", 1), clip("Strike", 0.4f), clip("Flinch", 0.3f)};
        const auto model = std::make_shared<engine::Template>(std::move(root));
        // Stored under the asset's name in place of the former controller. Whatever asset the text
        // asks for, the reader is given the model made above.
        bundles->assets["Model/Anna.controller"] =
            engine::AnimatorController::Read(*engine::ParseJson(text, "Anna.controller"), "Anna.controller",
                                             [&](const auto&, std::type_index) { return model; });
    }
    /// Gives both another controller: this text stands there instead of that.
    void ChangeFighters(const std::string& from, const std::string& to) {
        // Starts from the original text each time, so changes do not add up: a second call undoes
        // the first.
        std::string text = Fighter;
        // Replaces only the first match: a change to "clip": "Flinch" affects Hurt, but not Fall
        // or Ward. The text must occur in Fighter exactly, line breaks and spaces included,
        // otherwise replace throws std::out_of_range.
        AddController(text.replace(text.find(from), from.size(), to));
        for (const std::uint64_t id : {1, 2}) {
            // Read before the removal, as the place is lost with the object. The fighters are new
            // objects afterwards, so references to their actions must be fetched again.
            const glm::vec3 place = PlaceOf(id);
            objects.RemoveObj(id);
            Place(id, place.x, place.z);
        }
        Calls();
    }
    void Place(std::uint64_t id, float x, float z) {
        const auto data = Data(id);
        data->X = x;
        data->Z = z;
        // The middle between 30 and 40 decides: whoever stands to the left of 35 looks right, and
        // the others look left. An attacker and its target therefore face each other.
        data->DirX = x < 35 ? 1.0f : -1.0f;
        objects.AddObj(data);
        Step();
    }
    /// The cameras of the fight: the default one shows.
    engine::Ref<VirCamManager> AddCameras() {
        // The types are registered before the first node uses them, and the main camera has its
        // brain before the manager is added.
        engine::RegisterCinemaTypes(engine::Types::All());
        RegisterField(engine::Types::All());
        const auto screens = engine::NewNode("Screens")->Add<SplitScreenCameraMgr>();
        screens->MainCamera = engine::NewNode("Main")->Add<engine::Camera>();
        screens->MainCamera->GetNode().Add<engine::CameraBrain>();
        const auto node = engine::NewNode("Cameras");
        // "Close" is a camera of the scene, so a test can play it without writing a prefab.
        for (const char* name : {FIGHTVCAM::DEFULT, "Close"}) engine::NewNode(name, node)->Add<engine::VirtualCamera>();
        const auto cameras = node->Add<VirCamManager>();
        Step();
        return cameras;
    }
    // The id must belong to a fighter that is on the stage, since the result is dereferenced at
    // once.
    FightAction& ActionOf(std::uint64_t id) { return *FightAction::Of(id); }
    std::string StateOf(std::uint64_t id) { return ActionOf(id).Animator()->CurrentState(0).name; }
    glm::vec3 PlaceOf(std::uint64_t id) { return objects.GetObj(id)->GetPosition(); }

    /// Against 2, at its place.
    void Strike(const std::string& skipped = "false") {
        // The flag is put into the script as text, which is why it is a string, "true" or "false",
        // and not a bool. The place 40, 30 is written out, so the strike still goes there if 2 has
        // been moved.
        Run("FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, " + skipped +
            ", false, '')");
    }
    /// Without what is only noted of each action.
    std::vector<std::string> Lines() {
        // The base has to be named here, as a bare Lines() would call this method again.
        auto lines = Stage::Lines();
        std::erase_if(lines, [](const std::string& line) { return line.starts_with("plain "); });
        return lines;
    }
    /// The only bullet of the table, which flies to each target within a second.
    static void Bullet(int id, Cells cells) {
        // As in Attack, the caller's cells win over these: Bullet(5, {{"Speed", "0.5"}}) flies at
        // 0.5 and not at 2. Parsing replaces the whole table, so a second call drops the bullet of
        // the first.
        cells.merge(Cells{{"Name", "Ball"},
                          {"BulletName", "Line"},
                          {"Speed", "2"},
                          {"Num", "1"},
                          {"Count", "1"},
                          {"EndEffect", "-1"},
                          {"TargetIsPerson", "1"}});
        Table::FightBullet.Parse(
            Row(id,
                "Name Delay BulletName Mount StartOffx StartOffy StartOffz EndOffx EndOffy EndOffz "
                "Speed Num NumTime Count Radius FlyDis RotateSpeed StartAngle AllAngle AngleCount "
                "EndEffect BeginSound EndSound TargetIsPerson WhichBullet",
                cells));
    }
    static void Effect(int id, Cells cells) {
        // Gives the effect no mount and no loop type unless the caller does. The name needs a
        // template to go with it, such as the Spark that a test adds under Effect_/Skill.
        cells.merge(Cells{{"Name", "Spark"}, {"Mount", "-1"}, {"EffectLoopType", "-1"}});
        Table::FightEffect.Parse(Row(id,
                                     "Name Delay Duration Target Follow Mount DelayDestroy PostionX PostionY PostionZ "
                                     "DirectionX DirectionY DirectionZ Speed ShakeType ShakeDelay ShakeMagnitude "
                                     "ShakeCount ShakeSpeed ShakeDecay LeftFollowTime EffectLoopType SlowdownType "
                                     "isOpenLightningChain LightningChainGap",
                                     cells));
    }
    /// In frames of 0.02 s.
    void Pass(float seconds) {
        // Rounds to whole frames, because a division of floats may end just below the whole
        // number, and cutting it off would lose a frame. Pass(0.1f) makes 5 frames, Pass(1.2f)
        // makes 60.
        for (int i = 0; i < std::lround(seconds / 0.02f); ++i) loop.Step(0.02f);
    }

    // Holds the settings for sky and light that the tests read. As a member it outlives the body
    // of the destructor, so actions that end in RemoveEverything can still give back what they
    // borrowed.
    engine::RenderPipeline pipeline{device};
};

}  // namespace client
