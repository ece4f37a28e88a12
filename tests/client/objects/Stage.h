/*
 * Builds a small world in which tests create scene objects and read back what the scripts hear of
 * them. The constructor registers types, sets up the nodes the objects depend on, defines script
 * callbacks and adds a first model, Anna. From then on a loop step reaches the object manager
 * through a ticking node, and the callbacks write down their arguments with Note. Make() joins
 * these parts: it adds an object, steps once and drops the notes of its creation.
 */
#pragma once

#include "client/core/CoroutineMgr.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/objects/FightPlayer.h"
#include "client/objects/HeadBoard.h"
#include "client/objects/ModelDataEx.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjAnimator.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/objects/Registration.h"
#include "client/objects/ScriptFunctions.h"
#include "engine/animate/AnimateTypes.h"
#include "engine/animate/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/ui/Windows.h"

namespace client {

/// A game in which scene objects live. Scripts note what they hear of them, in frames of 0.1 s.
class Stage : public WithWindows {
protected:
    struct Ticking : PlainGame {
        void OnFrame() override { ObjManagerEx::Instance().Update(); }
        void OnLate() override { ObjManagerEx::Instance().LateUpdate(); }
    };

    Stage() {
        GAMELAYER::Register();
        // The template in AddModel() names Animator and CapsuleCollider as text, so these types
        // must be known before a model is made from it.
        engine::RegisterAnimateTypes(engine::Types::All());
        engine::RegisterPhysicsTypes(engine::Types::All());
        RegisterObjects(engine::Types::All());
        const auto settings = engine::NewNode("Settings")->Add<GameSetting>();
        settings->assetBundleMode = false;
        settings->IsPrintTestLog = true;
        engine::NewNode("Game")->Add<Ticking>();
        const auto routines = engine::NewNode("Routines")->Add<CoroutineMgr>();
        routines->Obj = routines->GetNode().Add<CoroutineProxy>();
        Register(*manager->Lua(), CharacterFunction);
        Run(R"(function ObjLoadOver(id) Note(id, "stands") end
               function AnimationOver(id, isReal) Note(id, "rests", isReal) end)");
        // Follows the script above, so that both functions exist by the time the calls are set up.
        LuaCall::Init();
        AddModel("Anna");
        // Drops what setting up has logged, so that Lines() shows a test only its own lines.
        log.Take();
    }
    // Runs before the base class is torn down, so the bundles still exist while the objects go.
    ~Stage() override {
        objects.RemoveEverything();
        ObjManagerEx::DestroyInstance();
    }

    /// Adds a model with the parts Hair and Body, and the usual controller.
    void AddModel(const std::string& name) {
        AddTemplate("Model/" + name + ".prefab", R"({"name": ")" + name + R"(", "layer": "ObjPlayer",
            "components": [{"Animator": {}}, {"CapsuleCollider": {"radius": 0.3}}],
            "children": [{"name": "root", "children": [{"name": "Bip001 Pelvis"}, {"name": "Weapon"}, {"name": "Bow"}]},
                         {"name": "Hair", "active": false, "components": [{"SkinnedMeshRenderer": {}}]},
                         {"name": "Spark", "layer": "EffectMid"}]})");
        const auto controller = std::make_shared<engine::AnimatorController>();
        using Kind = engine::AnimatorController::ParameterKind;
        controller->parameters = {{"actiontype"}, {"facetype"},           {"mouthtype"},
                                  {"skillid"},    {"hit", Kind::Trigger}, {"outwalk", Kind::Trigger}};
        const auto layer = [](std::string title, std::vector<std::string> states) {
            engine::AnimatorController::Layer made{.name = std::move(title)};
            for (std::string& state : states) made.states.push_back({.name = std::move(state)});
            return made;
        };
        // The order of the states counts: StateHooks.cpp reaches Slash as states[2] of layers[0].
        controller->layers = {layer("Base Layer", {"Born", "Idleattack", "Slash"}), layer("Face Layer", {"Calm"}),
                              layer("Posture Layer", {"Low"}),
                              layer("mouth layer", {"mouthidle", "a", "i", "u", "e", "o"})};
        // Data() leaves out the ending: its ACPath Model/Anna belongs to the asset
        // Model/Anna.controller.
        bundles->assets["Model/" + name + ".controller"] = controller;
    }

    static std::shared_ptr<InitBaseData> Data(std::uint64_t id, OBJ::TYPE type = OBJ::NPC) {
        InitBaseData data{.Type = type, .Name = "Anna", .ObjId = id, .ResPath = "Anna", .ACPath = "Model/Anna"};
        data.Scale = 1;
        return std::make_shared<InitBaseData>(data);
    }
    /// Makes an object and waits until it stands.
    ObjBaseEx& Make(std::uint64_t id, OBJ::TYPE type = OBJ::NPC) {
        // One frame must be enough for the object to exist, as the result is dereferenced below.
        // Calls() takes away the note that it stands, and the reference holds until the object is
        // removed.
        objects.AddObj(Data(id, type));
        loop.Step(0.1f);
        Calls();
        return *objects.GetObj(id);
    }
    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) loop.Step(0.1f);
    }
    static engine::Ref<engine::Node> Part(const ObjBaseEx& object, const std::string& name) {
        return object.ObjTransform()->FindChild(name);
    }
    /// How many loads are not given back.
    int Held() const {
        int count = 0;
        // Adds up counts, not paths: one asset held twice gives 2.
        for (const auto& [path, held] : bundles->held) count += held;
        return count;
    }
    /// Without what the loader itself says.
    std::vector<std::string> Lines() {
        std::vector<std::string> lines = log.Take();
        std::erase_if(lines, [](const std::string& line) { return line.find("LoadSync resObj") != line.npos; });
        return lines;
    }

    // Bound before the constructor body runs, and not to be used once the destructor has called
    // DestroyInstance().
    ObjManagerEx& objects = ObjManagerEx::Instance();
};

}  // namespace client
