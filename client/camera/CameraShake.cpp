/*
 * Runs timed sine shakes on a set of cameras. Shake adds one state per camera to m_States and
 * steps it at once; after that a single routine steps the states frame by frame. Advance drops
 * ended states and removes cameras left without any, so an empty m_States means rest and lets the
 * routine finish. Displace moves no state on: it applies the averages of the last step to the
 * camera it is given.
 */
#include "client/camera/CameraShake.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <tuple>

#include "client/camera/CameraManager.h"
#include "client/core/Random.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace client {

using engine::Camera;
using engine::Ref;

namespace {

/// How many pixels a unit of the world has right behind the camera.
float GetPixelWidth(const Camera& camera) {
    // Projects a point just behind the camera, steps one pixel along both screen axes and measures
    // in node space how far from the camera that lands; the inverse gives pixels per unit.
    const engine::Node& node = camera.GetNode();
    glm::vec3 point = camera.WorldToScreen(node.Position() - node.Forward() * 0.01f);
    point.x += point.x > 0 ? -1 : 1;
    point.y += point.y > 0 ? -1 : 1;
    return 1 / glm::distance(node.ToLocal(node.Position()), node.ToLocal(camera.ScreenToWorld(point)));
}

float RandomSign() {
    return MyRandom::Random(0, 1) == 0 ? -1.0f : 1.0f;
}

}  // namespace

std::vector<Ref<CameraShake>> CameraShake::GetComponents() {
    auto all = engine::World::Current().FindAll<CameraShake>();
    std::erase_if(all, [](const auto& shake) { return !shake->IsRunning() || shake->m_Cameras.empty(); });
    return all;
}

void CameraShake::OnEnable() {
    if (m_Cameras.empty()) {
        const auto& registry = CameraManager::Instance;
        Ref<Camera> camera = GetNode().Get<Camera>();
        if (!camera && registry && registry->HasCurCamera()) camera = registry->GetCurCamera();
        if (camera) m_Cameras.push_back(camera);
    }
    if (m_Cameras.empty())
        engine::LogError(engine::Format("[{0}] ({1}): {2}",
                                        {"Camera Shake", "CameraShake", "No cameras assigned in the inspector!"}));
}

void CameraShake::OnDestroy() {
    // The map is emptied before the callbacks run, so one that starts a new shake does not disturb
    // this loop.
    for (const auto& [camera, states] : std::exchange(m_States, {}))
        for (const ShakeState& state : states)
            if (state.callback) engine::Guarded(*this, state.callback);
}

void CameraShake::Shake(const Motion& motion, std::function<void()> callback) {
    glm::vec2 uiScale(0);
    if (motion.uiShakeModifier != 0 && !m_Cameras.empty() && m_Cameras.front())
        uiScale = glm::vec2(RandomSign(), RandomSign()) * GetPixelWidth(*m_Cameras.front()) * motion.uiShakeModifier;
    for (const Ref<Camera> camera : m_Cameras)
        if (camera) m_States[camera].push_back({motion, callback, engine::Time().game, uiScale});
    // Stepping now gives the shake its first values in this frame; a motion without time or swings
    // ends here and calls back before Shake returns.
    Advance();
    if (IsShaking() && !mRun.IsRunning()) mRun = engine::Start(this, Run());
}

engine::Routine CameraShake::Run() {
    while (IsShaking()) {
        co_await engine::NextFrame();
        Advance();
    }
}

void CameraShake::Advance() {
    std::vector<std::function<void()>> callbacks;
    m_ShakeRect = {};
    for (auto entry = m_States.begin(); entry != m_States.end();) {
        const Ref<Camera> camera = entry->first;
        StateList& states = entry->second;
        std::size_t running = states.size();
        // Survivors go back in their old order, since Displace takes the last state for the newest
        // shake.
        for (ShakeState& state : std::exchange(states, {})) {
            if (camera && OpenShake && state.Advance()) {
                states.push_back(std::move(state));
                continue;
            }
            // Of 3 shakes broken off on one camera, running goes 2, 1, 0, and the third alone
            // finds OpenShake true again and calls back. After the loop running equals the number
            // of survivors, the divisor below.
            if (--running == 0) OpenShake = true;
            if (OpenShake && state.callback) callbacks.push_back(std::move(state.callback));
        }
        for (const ShakeState& state : states) {
            m_ShakeRect.x += state.uiPosition.x / static_cast<float>(running);
            m_ShakeRect.y += state.uiPosition.y / static_cast<float>(running);
        }
        if (states.empty() && camera) camera->ResetWorldToCamera();
        entry = states.empty() ? m_States.erase(entry) : std::next(entry);
    }
    // Callbacks may start the next shake or take the camera away.
    for (const auto& callback : callbacks) engine::Guarded(*this, callback);
}

bool CameraShake::ShakeState::Advance() {
    if (endedShakes >= motion.numberOfShakes || !(motion.vAllTime > 0)) return false;
    const auto time = static_cast<float>(engine::Time().game - start);
    const float share = time / motion.vAllTime;
    // With vAllTime 2 and 4 shakes, a time of 0.125 gives a share of 0.0625 and a quarter turn:
    // wave 1, shifted 0. Without vLoseState these become 0.5 and 1.
    const float angle = 2 * glm::pi<float>() * share * static_cast<float>(motion.numberOfShakes);
    float wave = std::sin(angle), shifted = std::cos(angle);
    // From rest to one side and back.
    if (!motion.vLoseState) std::tie(wave, shifted) = std::pair((1 - shifted) / 2, (1 + wave) / 2);

    const bool hasCurve = motion.vRangeType != 0 && !motion.vAnimationCurve.Keys().empty();
    const float strength = motion.distance * (hasCurve ? motion.vAnimationCurve.At(share) : 1);
    position = wave * strength * motion.shakeAmount;
    rotation = engine::FromEuler(glm::vec3(shifted, wave, wave) * strength * motion.rotationAmount);
    fieldOfView = wave * strength * motion.fovAmount;
    uiPosition = -glm::vec2(wave, shifted) * glm::vec2(motion.shakeAmount) * motion.distance * uiScale;
    // Counts at most one swing per call. With vAllTime 2 and 4 shakes the first counts past 0.5
    // and the fourth past 2; the call after that reports the end.
    if (time > motion.vAllTime / static_cast<float>(motion.numberOfShakes) * static_cast<float>(endedShakes + 1))
        ++endedShakes;
    return true;
}

glm::quat CameraShake::GetAvgRotation(const StateList& states) {
    glm::quat sum(0, 0, 0, 0);
    // A quaternion and its negative are the same rotation, so the sign is chosen that adds to the
    // sum instead of cancelling it. The list must not be empty, as the fallback takes its front.
    for (const ShakeState& state : states)
        sum = sum + (glm::dot(sum, state.rotation) > 0 ? state.rotation : -state.rotation);
    return glm::length(sum) > 0.0001f ? glm::normalize(sum) : states.front().rotation;
}

void CameraShake::Displace(Camera& camera) {
    // This check also keeps the index below from inserting an empty list, which would count as a
    // running shake and leave back() without an element.
    if (!OnGetCameraShakeState(camera)) return;
    const StateList& states = m_States[camera];
    glm::vec3 position(0);
    for (const ShakeState& state : states) position -= state.position / static_cast<float>(states.size());
    const glm::quat rotation = GetAvgRotation(states);

    engine::Node& node = camera.GetNode();
    const auto moves = [](const ShakeState& state) { return state.motion.shakeType == ShakeType::LocalPosition; };
    const auto mover = std::find_if(states.rbegin(), states.rend(), moves);
    if (mover != states.rend()) {
        // Adds to the pose and field of view found at the call and takes nothing back, so the
        // caller has to set them afresh before the next one.
        node.SetPosition(node.Position() + position);
        node.SetRotation(node.Rotation() * rotation);
        camera.fieldOfView += mover->fieldOfView;
    }
    if (moves(states.back())) {
        // Once more: the amounts of the effects are made for that.
        node.SetLocalPosition(node.LocalPosition() + position);
        node.SetLocalEuler(node.LocalEuler() + engine::ToEuler(rotation));
        camera.ResetWorldToCamera();
    } else {
        // Reads the node after the move above, so a mix of both shake types shows the moved camera
        // through the bent view.
        camera.SetWorldToCamera(engine::PoseMatrix(position, rotation, {1, 1, -1}) * glm::inverse(node.WorldMatrix()));
    }
}

}  // namespace client
