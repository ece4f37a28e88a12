#include "client/world/WorldMapSphereControl.h"

#include <array>
#include <cmath>
#include <string_view>

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/net/NetManager.h"
#include "client/scenes/GameLogic.h"
#include "client/scenes/SceenNode.h"
#include "client/scenes/SceneSets.h"
#include "client/ui/UIRootLua.h"
#include "client/world/WorldMapCellClick.h"
#include "client/world/WorldMapInit.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

using engine::Node;
using engine::Ref;

constexpr glm::vec3 FirstView(0, -0.2597558f, -4.599556f);
/// Icons and boats stand at this share of the way from the camera to their place.
constexpr float IconShare = 0.5f, BoatShare = 0.4f;

/// Clamps an angle of 0 to 360 degrees to the range from -`below` to `above`.
float Held(float angle, float above, float below) {
    return angle > above && angle <= 180 ? above : angle > 180 && angle < 360 - below ? 360 - below : angle;
}

glm::vec3 Held(glm::vec3 angles) {
    return {Held(angles.x, 12, 9), Held(angles.y, 15, 15), angles.z};
}

/// Each child of `shown` on the line of sight to that child of `real`.
void PlaceBefore(const CameraManager& cameras, const Node& real, const Node& shown, float share) {
    for (int i = 0; i < std::min(real.ChildCount(), shown.ChildCount()); ++i) {
        const glm::vec3 place = real.Child(i)->Position();
        const glm::vec3 screen = cameras.CurCameraWorld2ScreenPoint(place);
        const float distance = glm::distance(place, cameras.GetCurCameraWorldPosition());
        shown.Child(i)->SetPosition(cameras.CurCameraScreenToWorldPoint({screen.x, screen.y, distance * share}));
    }
}

}  // namespace

int WorldMapSphereControl::getnum(const std::string& text) {
    if (text.empty()) return 0;
    std::string digits;
    for (const char c : text)
        if ((c >= '0' && c <= '9') || c == '.') digits += c;
    if (const auto number = engine::ParseInt32(digits)) return *number;
    if (std::ranges::count(digits, '.') < 2) engine::LogError("getnum Error str:" + digits);
    return 0;
}

std::string WorldMapSphereControl::PointText() const {
    if (!btnPoints) {
        Logger::Error("The globe {0} has no btnPoints", GetNode().Name());
        return {};
    }
    const auto has = [](const std::string& name, std::string_view part) {
        return name.find(part) != std::string::npos;
    };
    std::string text;
    if (!has(btnPoints->Name(), "EarthTestH_Edit") && !has(btnPoints->Name(), "Point")) return text;
    for (const Ref<Node>& point : btnPoints->Children()) {
        constexpr std::array Others = {"Next", "EventCell", "People", "Object"};
        if (std::ranges::any_of(Others, [&](const char* part) { return has(point->Name(), part); })) continue;
        text += WorldMapInit::PointRecord(std::to_string(getnum(point->Name())), *point);
    }
    return text;
}

void WorldMapSphereControl::OnStart() {
    mospos = engine::Input::Current().GetPointer().position;
    const std::string points = PointText();
    if (!GameSetting::Instance) return;
    TarvoLua::instance().CallLua("MainStory.PosDataInit", points);
    const auto sets = SceneSets::Instance;
    if (CameraManager::Instance && sets && sets->GetNowShow())
        CameraManager::Instance->SetCurCameraPosition(FirstView, sets->GetNowShow()->ScenPath);
    SetPos();
    if (FakeBoatPos) UIRootLua::InitDictionaryLable(*FakeBoatPos);
}

void WorldMapSphereControl::OnFrame() {
    const engine::Pointer& pointer = engine::Input::Current().GetPointer();
    if (pointer.released && !pointer.cancelled && !Tap()) return;
    cd = cd < 1 ? cd + 10 * engine::Time().delta : 1;
    if (earth) Limit();
    FollowMoves();
}

bool WorldMapSphereControl::Tap() {
    if (!CameraManager::Instance || !isOpenMove) return false;
    const glm::vec2 point = engine::Input::Current().GetPointer().position;
    if (!IsDrag) {
        if (WorldMapCellClick::IsWindowAt(point)) return false;
        WorldMapCellClick::ClickAt(point, GAMELAYER::Terrain, earth ? earth->Position() : glm::vec3(0));
    }
    IsDrag = false;
    return true;
}

void WorldMapSphereControl::Limit() {
    const glm::vec3 angles = engine::ToEuler(earth->Rotation());
    if (std::abs(engine::DeltaAngle(0, angles.z)) < 0.001f) return;
    const glm::vec3 held = Held(angles);
    const glm::vec2 moved = engine::Input::Current().GetPointer().position - mospos;
    // A finger that pushes further has to begin anew.
    const auto pushes = [](float from, float to, float way) { return to < from ? way < 0 : to > from && way > 0; };
    if (pushes(angles.y, held.y, moved.y) || pushes(angles.x, held.x, moved.x)) cd = 0;
    const glm::quat level = engine::FromEuler({held.x, held.y, 0});
    earth->SetRotation(engine::Slerp(engine::FromEuler(held), level, 30 * engine::Time().delta));
}

void WorldMapSphereControl::OnLate() {
    // Windows that heard of a release have done so, and cells have been tapped.
    const engine::Pointer& pointer = engine::Input::Current().GetPointer();
    if (pointer.released) cd = 0;
    // Not only in the frame of the release, which a hidden globe misses.
    if (!pointer.held) mIsHeld = IsDrag = false;
    const bool hasMoved = std::exchange(mFinger, pointer.position) != pointer.position;
    if (pointer.held && (pointer.pressed || hasMoved) && !IsDrag && earth && tempRoot) Hold();
    // Finger, camera and ships have moved since OnFrame: icons must not lag a frame behind.
    FollowMoves();
}

void WorldMapSphereControl::Hold() {
    const glm::vec2 point = engine::Input::Current().GetPointer().position;
    if (WorldMapCellClick::IsWindowAt(point)) {
        IsDrag = true;
        return;
    }
    const auto place = WorldMapCellClick::PointAt(point, GAMELAYER::Default);
    if (!place) return;
    mospos = point;
    if (cd != 1) return;
    const glm::quat before = tempRoot->Rotation();
    tempRoot->SetRotation(engine::LookRotation(*place - tempRoot->Position()));
    // The first time it only takes hold; from then on the globe turns as the look at the finger does.
    if (std::exchange(mIsHeld, true))
        earth->SetRotation(tempRoot->Rotation() * glm::conjugate(before) * earth->Rotation());
}

void WorldMapSphereControl::FollowMoves() {
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->HasCurCamera()) return;
    // Versions only grow, so that the sum is another one whenever something has moved.
    std::uint64_t poses = cameras->GetCurCamera()->GetNode().PoseVersion();
    for (const auto& places : {realIconPos, BoatPos})
        for (int i = 0; places && i < places->ChildCount(); ++i) poses += places->Child(i)->PoseVersion() + 1;
    if (std::exchange(mPoses, poses) != poses) SetPos();
}

void WorldMapSphereControl::SetPos() {
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->HasCurCamera() || !realIconPos || !FakeIconPos) return;
    PlaceBefore(*cameras, *realIconPos, *FakeIconPos, IconShare);
    if (BoatPos && FakeBoatPos) PlaceBefore(*cameras, *BoatPos, *FakeBoatPos, BoatShare);
}

void WorldMapSphereControl::SetDirection(glm::vec3 pos) {
    mTurn.Stop();
    if (!tempRoot || !GameLogic::Instance) return;
    const glm::vec3 way = engine::Normalized(GameLogic::Instance->GetNode().ToWorld(pos) - tempRoot->Position());
    // The middle of the globe faces nobody.
    if (way == glm::vec3(0)) return;
    const glm::vec3 look = engine::ToEuler(engine::LookRotation(way));
    // `Held` wants 0 to 360: places in the west come out below 0.
    const auto full = [](float angle) { return std::fmod(angle + 360, 360.0f); };
    auto turn = TurnTo(Held({full(look.x - 1.06f), full(180 - look.y), 0}));
    // The turn goes on while the globe is hidden.
    mTurn = NetManager::Instance ? NetManager::Instance->StartRoutineCall(std::move(turn))
                                 : engine::Start(*this, std::move(turn));
}

engine::Routine WorldMapSphereControl::TurnTo(glm::vec3 angles) {
    for (float t = 0; t < 1;) {
        t += 2 * engine::Time().delta;
        // A finger that holds the globe is stronger.
        if (earth && !mIsHeld) earth->SetRotation(engine::Slerp(earth->Rotation(), engine::FromEuler(angles), t));
        SetPos();
        co_await engine::NextFrame();
    }
}

}  // namespace client
