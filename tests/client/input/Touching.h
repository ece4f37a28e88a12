/*
 * Gives tests a scene in which fingers on the screen can be played and heard. The constructor
 * replaces the fight singletons, puts an input manager and a camera into the world and defines the
 * script functions that report touches. A test then builds boxes or widgets, opens a fight if it
 * needs one, and sends touches. The calls that reach the scripts end up in the log as names with
 * their arguments.
 */
#pragma once

#include "client/camera/ScriptFunctions.h"
#include "client/core/TarvoSceneManager.h"
#include "client/field/FightCellSelectMgr.h"
#include "client/field/RoundFightCamera.h"
#include "client/input/InputManagerEx.h"
#include "engine/math/Space.h"
#include "engine/physics/Collider.h"
#include "tests/client/story/Theatre.h"

namespace client {

/// A camera looks down on the ground from (0, 10, -10), with (0, 0, 0) in the middle of its picture. Scripts note what
/// they hear of touches.
class Touching : public Theatre {
protected:
    // Drives the input manager: DoUpdate runs once for each frame that this component gets, so a
    // pushed touch has no effect before the loop steps.
    struct FirstPass : engine::Component {
        void OnFrame() override { InputManagerEx::Instance->DoUpdate(); }
    };

    Touching() {
        // Both singletons would otherwise carry their state over from the test before.
        FightCellSelectMgr::DestroyInstance();
        TarvoSceneManager::DestroyInstance();
        UIMainIsOpen = false;
        touches = engine::NewNode("Touches")->Add<InputManagerEx>();
        touches->GetNode().Add<FirstPass>();
        eye = engine::NewNode("Eye")->Add<engine::Camera>();
        eye->GetNode().SetPosition({0, 10, -10});
        // Ten up and ten back make a slope of 45 degrees, so this pitch points the view at the
        // origin.
        eye->GetNode().SetRotation(engine::FromEuler({45, 0, 0}));
        // Each name becomes a global function that notes its call. Numbers are cut to four
        // significant digits, so 0.123456 is noted as 0.1235. ipairs ends at the first nil, and
        // arguments behind one are not noted. A test may set a global table named also, whose
        // function of the same name then gets the untouched arguments.
        Run(R"(for _, name in ipairs {"SelectTargetInFight", "FightClickBlank", "ClickUIInFight", "DragCellEnd",
                                      "FightDragModel", "CheckIsPosHaveObj", "PrepareDragModel", "PrepareChangePos",
                                      "FightObjOut", "PerpareUIClickUp", "OnModelClick", "TellLuaFightCameraParam"} do
                   _G[name] = function(...)
                       local texts = {}
                       for i, value in ipairs {...} do
                           texts[i] = type(value) == "number" and string.format("%.4g", value) or tostring(value)
                       end
                       -- The last one is the frame.
                       if name == "SelectTargetInFight" or name == "FightClickBlank" then table.remove(texts) end
                       Note(name, unpack(texts))
                       if also and also[name] then also[name](...) end
                   end
               end)");
        LuaCall::Init();
        log.Take();
    }

    void OpenFight(eFightStage stage) {
        cameras->AddCamera(RoundFightCamera::mCameraManagerName, eye, true);
        TarvoSceneManager::Instance().SetFightStage(stage);
    }

    // The size goes to the collider and not into the scale of the node. Without a parent the node
    // stands by itself.
    static engine::Ref<engine::BoxCollider> Box(std::string_view layer, glm::vec3 place, glm::vec3 size,
                                                engine::Ref<engine::Node> parent = nullptr) {
        const auto node = engine::NewNode("Box", parent);
        node->SetLayer(GAMELAYER::Number(layer));
        node->SetPosition(place);
        const auto box = node->Add<engine::BoxCollider>();
        box->size = size;
        return box;
    }
    /// Of so many pixels, from the middle of the screen.
    engine::Ref<engine::Node> AddWidget(glm::vec2 place, glm::vec2 size) const {
        // Box places the node in the world first; the local position set next replaces that, so
        // the place counts from the parent.
        const auto box = Box(GAMELAYER::UI, {0, 0, 0}, {size, 0}, root->list[0]);
        box->GetNode().SetLocalPosition({place, 0});
        return box->GetNode();
    }

    /// From the middle of the screen.
    void Touch(engine::InputEvent::Kind kind, glm::vec2 place, int finger = 0) {
        // One touch takes one frame of 0.05 seconds, so a press with ten moves lasts 0.55 seconds.
        Push(kind, place, finger);
        loop.Step(0.05f);
    }
    // Does not step, which lets several fingers arrive in the same frame. The middle of the screen
    // is at (667, 375), so a place of (-667, -375) becomes the corner (0, 0).
    static void Push(engine::InputEvent::Kind kind, glm::vec2 place, int finger) {
        engine::Input::Current().Push({.kind = kind, .finger = finger, .position = place + glm::vec2(667, 375)});
    }
    void Press(glm::vec2 place) { Touch(engine::InputEvent::Kind::TouchBegan, place); }
    void Move(glm::vec2 place) { Touch(engine::InputEvent::Kind::TouchMoved, place); }
    void Release(glm::vec2 place) { Touch(engine::InputEvent::Kind::TouchEnded, place); }

    engine::Ref<InputManagerEx> touches;
    engine::Ref<engine::Camera> eye;
};

}  // namespace client
