/*
 * Lets chains of bones swing behind their animation. Each bone keeps the place of its tip between
 * frames, moves it by its last step and the forces, holds it at a fixed length, pushes it out of
 * spheres and turns the node towards it. The manager spreads forces along each ribbon by curves,
 * and its own movement decides how much of the swing shows. A bone's Init must have set tip and
 * length before UpdateSpring; after a jump the manager does that again.
 */
#include "client/render/SpringBones.h"

#include <algorithm>
#include <utility>

#include "client/render/WindManager.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/run/Clock.h"

namespace client::Ribbon {
namespace {

/// The value at a bone's place in its ribbon, the first key for a ribbon of one bone.
float Along(const engine::Curve& curve, std::size_t bone, std::size_t count) {
    if (curve.Keys().empty()) return 0;
    const float first = curve.Keys().front().time;
    // Bone 2 of 5 gives 2 / 4 = 0.5, the middle between the first key and the curve's end.
    const float share = count > 1 ? static_cast<float>(bone) / static_cast<float>(count - 1) : 0;
    return curve.At(first + (curve.Length() - first) * share);
}

}  // namespace

glm::vec3 SpringColliderExtend::GetColliderPos(int nIndex) const {
    // Index 0 is answered even when `_Count` is 0; other indices from `_Count` on are logged and
    // give the origin.
    nIndex = std::max(nIndex, 0);
    if (nIndex > 0 && nIndex >= _Count) {
        engine::LogError("错误");
        return glm::vec3(0);
    }
    // With scale 2, `_AxisOffset` 0.1, `_ColliderDis` 0.3 and index 2, the sphere lies 0.1 * 4 +
    // 0.3 * 2 * 2 = 1.6 along the bone.
    const float scale = GetNode().Scale().x;
    // The offset grows with the square of the scale: models are made for that.
    return GetNode().Position() + GetBoneDirection() * (_AxisOffset * scale * scale + _ColliderDis * scale * nIndex);
}

glm::vec3 SpringColliderExtend::GetBoneDirection() const {
    const engine::Node& node = GetNode();
    return node.ChildCount() > 0 ? engine::Normalized(node.Child(0)->Position() - node.Position()) : glm::vec3(0);
}

void SpringBoneExtend::OnCreate() {
    // This is the rest pose: Clear puts it back, and UpdateSpring swings away from it.
    mLocalRotation = GetNode().LocalRotation();
}

void SpringBoneExtend::Init() {
    mAxis = engine::Normalized(boneAxis);
    if (!child) return;
    // Both tips are the same, so the bone starts without speed.
    mCurrTipPos = mPrevTipPos = child->Position();
    mSpringLength = glm::distance(GetNode().Position(), mCurrTipPos);
}

void SpringBoneExtend::Clear() {
    GetNode().SetLocalRotation(mLocalRotation);
}

glm::vec3 SpringBoneExtend::AtLength(glm::vec3 start, glm::vec3 tip) const {
    return start + engine::Normalized(tip - start) * mSpringLength;
}

void SpringBoneExtend::UpdateSpring(float ratio, const std::vector<engine::Ref<SpringColliderExtend>>& colliders) {
    engine::Node& node = GetNode();
    const auto parent = node.Parent();
    const glm::quat around = parent ? parent->Rotation() : glm::quat(1, 0, 0, 0);
    const glm::quat animated = around * node.LocalRotation(), rest = around * mLocalRotation;
    // The bone's own matrix is not needed before it has turned.
    const glm::vec3 start = parent ? parent->ToWorld(node.LocalPosition()) : node.LocalPosition();
    const glm::vec3 aim = rest * mAxis;

    // Forces count for each frame, however long it was: models are tuned to that.
    glm::vec3 force = aim * stiffnessForce + (mPrevTipPos - mCurrTipPos) * dragForce + rest * springForce;
    if (bWind && WindManager::Instance) {
        // The wind eases in: a frame of 0.02 seconds goes 2% of the way to the current wind.
        windForce = engine::Lerp(windForce, WindManager::Instance->WindForce(), engine::Time().delta);
        force += windForce;
    }
    const glm::vec3 before = mCurrTipPos;
    // The last step carries on as speed. After a step of 0.1 with `dragForce` 0.4, the drag takes
    // back 0.04 and 0.06 remains, before the other forces and the fixed length.
    mCurrTipPos = AtLength(start, mCurrTipPos + (mCurrTipPos - mPrevTipPos) + force);
    for (const auto& collider : colliders) {
        if (!collider) continue;
        const float reach = (radius + collider->_Radius) * node.Scale().x;
        for (int i = 0; i < collider->_Count; ++i) {
            const glm::vec3 center = collider->GetColliderPos(i);
            if (glm::distance(mCurrTipPos, center) > reach) continue;
            // Moved to the sphere's surface, then back to the bone's length. The next sphere sees
            // the moved tip, so the order of the colliders counts.
            mCurrTipPos = AtLength(start, center + engine::Normalized(mCurrTipPos - center) * reach);
        }
    }
    // Taken from before the step, so a push by a collider also counts as speed in the next frame.
    mPrevTipPos = before;

    const glm::quat swung = engine::FromTo(aim, mCurrTipPos - start) * rest;
    // A quaternion and its negative are the same turn; flipping the sign makes the blend take the
    // short way.
    const float side = glm::dot(animated, swung) < 0 ? -1.0f : 1.0f;
    const glm::quat shown = glm::normalize(animated * (1 - ratio) + swung * (ratio * side));
    node.SetLocalRotation(glm::conjugate(around) * shown);
}

// Empty slots are skipped but still count in place and number. A bone reads its parent's current
// rotation, so parents should stand before their children in the lists.
void SpringManagerExtend::ForEachBone(const auto& action) const {
    for (const RibbonBoneData& ribbon : _ListRibbonBoneData)
        for (std::size_t i = 0; i < ribbon._ListSpringBones.size(); ++i)
            if (const auto& bone = ribbon._ListSpringBones[i]) action(*bone, i, ribbon._ListSpringBones.size());
}

bool SpringManagerExtend::HasCurve() const {
    if (!_StiffnessCurve.Keys().empty()) return true;
    engine::LogError(GetNode().Name() + " 的曲线参数未配置");
    return false;
}

void SpringManagerExtend::OnStart() {
    InitAllBone();
    mPrePos = GetNode().Position();
    mPreRotation = GetNode().Rotation();
    mWarp = false;
}

void SpringManagerExtend::Init() {
    InitAllBone();
    ForEachBone([](SpringBoneExtend& bone, std::size_t, std::size_t) { bone.Init(); });
}

void SpringManagerExtend::Clear() {
    ForEachBone([](SpringBoneExtend& bone, std::size_t, std::size_t) { bone.Clear(); });
}

void SpringManagerExtend::InitAllBone() {
    if (_ListRibbonBoneData.empty() || !HasCurve()) return;
    mColliders = _ListAllCollider;
    ForEachBone([this](SpringBoneExtend& bone, std::size_t place, std::size_t count) {
        // Set before the return, so bones with their own forces know their manager too.
        bone.mManager = this;
        if (bone.isUseEachBoneForceSettings) return;
        bone.stiffnessForce = Along(_StiffnessCurve, place, count) * _StiffnessForce;
        bone.dragForce = Along(_DragCurve, place, count) * _DragForce;
    });
}

void SpringManagerExtend::UpdateAllBone() {
    const float delta = engine::Time().delta, squared = std::max(delta * delta, 0.000001f);
    const glm::vec3 position = GetNode().Position();
    const glm::quat rotation = GetNode().Rotation();
    // The exchange stores the new place as it hands out the old one, so the measure stays frame to
    // frame even when a jump returns early.
    const float moved = glm::distance(std::exchange(mPrePos, position), position);
    const float turned = engine::AngleBetween(std::exchange(mPreRotation, rotation), rotation);
    if (moved > MoveSpeedThreshold) {
        mWarp = true;
        return;
    }
    // The first frame without a jump sets the tips anew; otherwise the bones would whip across the
    // whole distance.
    if (std::exchange(mWarp, false)) return Init();

    // The degrees are turned into degrees once more: models are tuned to that.
    const float motion = moved / squared + glm::degrees(turned);
    // Speed rises at once but falls slowly. With threshold 100, `_DynamicSpeed` 5 and a speed of
    // 300, standing still gives 100, then 95, then 90.
    mCurrentSpeed = std::max(motion, std::min(mCurrentSpeed - _DynamicSpeed, _ForceThreshold));
    mCurrentDynamicRatio = std::min(mCurrentSpeed / _ForceThreshold, 1.0f) * _DynamicRatio;
    if (_ListRibbonBoneData.empty() || !HasCurve()) return;
    const float ratio = engine::Clamp01(mCurrentDynamicRatio);
    ForEachBone([&](SpringBoneExtend& bone, std::size_t, std::size_t) { bone.UpdateSpring(ratio, mColliders); });
}

}  // namespace client::Ribbon
