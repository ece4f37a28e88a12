#include "client/input/InputManagerEx.h"

#include "benchmarks/Road.h"
#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/core/TarvoSceneManager.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/RoundFightCamera_N.h"
#include "client/lua/LuaCall.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetCamera.h"

using namespace client;
using engine::NewNode;

namespace {

void AddBox(std::string_view layer, glm::vec3 place, glm::vec3 size) {
    const auto node = NewNode("Box");
    node->SetLayer(GAMELAYER::Number(layer));
    node->SetPosition(place);
    node->Add<engine::BoxCollider>()->size = size;
}

const Roads touches("input", [] {
    engine::RenderDevice device({.kind = engine::DeviceKind::Null, .width = 1334, .height = 750});
    engine::Loop loop;
    const auto scripts = NewNode("Scripts")->Add<LuaManager>();
    scripts->InitLua();
    scripts->Lua()->DoString(R"(
        function SelectTargetInFight() end function FightClickBlank() end function CheckIsPosHaveObj() end)",
                             "roads");
    LuaCall::Init();

    const auto cameras = NewNode("Cameras")->Add<CameraManager>();
    const auto eye = NewNode("Eye")->Add<engine::Camera>(), ui = NewNode("Ui")->Add<engine::Camera>();
    eye->GetNode().SetPosition({0, 10, -10});
    eye->GetNode().SetRotation(engine::FromEuler({45, 0, 0}));
    cameras->AddCamera(RoundFightCamera::mCameraManagerName, eye, true);
    ui->orthographic = true;
    ui->GetNode().Add<engine::WidgetCamera>();
    NewNode("Fight")->Add<RoundFightCamera>()->GetNode().Add<RoundFightCamera_N>();
    TarvoSceneManager::Instance().SetFightStage(eFightStage::Fight);

    // All widgets stand around the finger.
    for (int i = 0; i < 200; ++i) AddBox(GAMELAYER::UI, {2 + i % 20, i / 20, 5}, {0.9f, 0.9f, 0});
    for (int i = 0; i < 40; ++i) AddBox(GAMELAYER::FightCell, {i % 8 - 4, 0, i / 8 - 2}, {1, 0.01f, 1});

    const auto manager = NewNode("Touches")->Add<InputManagerEx>();
    engine::Input::Current() = {};
    engine::Input::Current().Push({.kind = engine::InputEvent::Kind::TouchBegan, .position = {667, 375}});
    engine::Input::Current().NextFrame();

    const std::uint32_t widgets = GAMELAYER::Mask(GAMELAYER::UI), cells = GAMELAYER::Mask(GAMELAYER::FightCell),
                        units = GAMELAYER::Mask(GAMELAYER::ObjPlayer) | GAMELAYER::Mask(GAMELAYER::Monster);
    const engine::Ray flat = ui->ScreenToRay({667, 375}), deep = eye->ScreenToRay({667, 375}),
                      up{{0, -3, 0}, {0, 1, 0}};
    constexpr int Frames = 100;
    Compare(
        "both passes of a frame with a finger on the field", "the eleven casts that they make",
        [&] {
            for (int i = 0; i < Frames; ++i) {
                manager->DoUpdate();
                manager->DoLateUpdate();
            }
        },
        [&] {
            std::size_t hits = 0;
            for (int i = 0; i < Frames; ++i) {
                // Whether the finger is on a widget, twice, and on what it taps there.
                for (int k = 0; k < 3; ++k) hits += engine::CastAll(flat, 100, widgets).size();
                // Whether it swings the camera, lifts a unit, and chooses one.
                for (int k = 0; k < 2; ++k) hits += engine::Cast(deep, 500, units).has_value();
                for (int k = 0; k < 3; ++k) hits += engine::Cast(deep, 400, cells).has_value();
                for (int k = 0; k < 2; ++k) hits += engine::Cast(up, 500, units).has_value();
                hits += engine::CastAll(deep, 40, units).size();
            }
            if (hits != 3 * Frames) std::abort();
        });
    engine::Input::Current() = {};
    TarvoSceneManager::DestroyInstance();
});

}  // namespace
