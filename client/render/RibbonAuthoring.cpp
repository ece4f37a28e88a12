// How authors set up the ribbons of a model; a running game only swings them.

#include <algorithm>
#include <utility>

#include "client/render/SpringBones.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"

namespace client::Ribbon {
namespace {

/// The key times stay.
void Reverse(engine::Curve& curve) {
    std::vector<engine::CurveKey> keys = curve.Keys();
    // Reads the values from the curve, which is still whole, and not from keys, whose first half
    // is overwritten by the time the second needs it. Values 1, 0.5, 0 at times 0, 0.2, 1 become
    // 0, 0.5, 1 at the same times.
    for (std::size_t i = 0; i < keys.size(); ++i) {
        keys[i].value = curve.Keys()[keys.size() - 1 - i].value;
        keys[i].inTangent *= -1;
        keys[i].outTangent *= -1;
    }
    curve = engine::Curve(std::move(keys));
}

template <class T>
void DestroyAll(std::vector<engine::Ref<T>>& components) {
    // The list is emptied before the first component goes, so nothing that runs during the
    // destruction finds a half-destroyed list.
    for (const auto& component : std::exchange(components, {}))
        if (component) engine::DestroyNow(component);
}

}  // namespace

bool RibbonBoneData::AddSpringBones(engine::Ref<engine::Node> trans) {
    _BoneTitle.clear();
    if (!trans) return false;
    _BoneTitle = trans->Name();
    m_BeginBone = trans;
    _ListSpringBones.clear();
    // Follows first children only, and stops at the last node, which has no child to point to: a
    // chain of three nodes gets two bones. A node without children gives an empty list and still
    // returns true.
    for (auto node = trans; node->ChildCount() > 0; node = node->Child(0)) {
        const auto bone = node->GetOrAdd<SpringBoneExtend>();
        InitSpringBoneData(*bone, node->Child(0));
        _ListSpringBones.push_back(bone);
    }
    return true;
}

void RibbonBoneData::InitSpringBoneData(SpringBoneExtend& bone, engine::Ref<engine::Node> child) {
    const engine::Node& node = bone.GetNode();
    bone.child = child;
    // The direction to the child in the bone's own space, so that it holds however the bone is
    // turned.
    bone.boneAxis = engine::Normalized(glm::inverse(node.Rotation()) * (child->Position() - node.Position()));
    bone.isUseEachBoneForceSettings = false;
}

void RibbonBoneData::ClearListData() {
    DestroyAll(_ListSpringBones);
    m_BeginBone = nullptr;
}

bool SpringManagerExtend::ReFreshColliders(std::vector<RibbonBoneColliderData>& listCollider) {
    // The old colliders are set aside, those still named below are taken out again, and the rest
    // are destroyed. An empty list therefore destroys them all.
    auto unclaimed = std::exchange(_ListAllCollider, {});
    for (RibbonBoneColliderData& data : listCollider) {
        data._Title.clear();
        if (!data._BoneCollider) continue;
        data._Title = data._BoneCollider->Name();
        const auto collider = data._BoneCollider->GetOrAdd<SpringColliderExtend>();
        collider->_Radius = data._Radius;
        collider->_Count = data._Count;
        collider->_ColliderDis = data._ColliderDis;
        collider->_AxisOffset = data._AxisOffset;
        std::erase(unclaimed, collider);
        // Two entries with the same bone share one collider, which is listed once and keeps the
        // values of the later entry.
        if (std::ranges::count(_ListAllCollider, collider) == 0) _ListAllCollider.push_back(collider);
    }
    DestroyAll(unclaimed);
    return true;
}

void SpringManagerExtend::ClearListData() {
    DestroyAll(_ListAllCollider);
}

void SpringManagerExtend::ReverseStiffnessCurve() {
    Reverse(_StiffnessCurve);
}

void SpringManagerExtend::ReverseDragCurve() {
    Reverse(_DragCurve);
}

bool SpringBoneExtend::OnRidusChange(float value) {
    // A radius not yet set counts as 0, so a first value of 0 changes nothing and leaves it unset.
    if (value == mRadius.value_or(0)) return true;
    const bool isFirst = !mRadius;
    mRadius = value;
    // Climbs from this node towards the root, letting the managers on the way set up their bones,
    // until this bone has its manager.
    for (engine::Ref<engine::Node> node = GetNode(); node && !mManager; node = node->Parent())
        for (const auto& manager : node->GetAll<SpringManagerExtend>()) manager->InitAllBone();
    // The first value stays with this bone. A later one goes on to the whole ribbon, but only from
    // the ribbon's first bone.
    if (isFirst || !mManager) return true;
    for (const RibbonBoneData& ribbon : mManager->_ListRibbonBoneData)
        if (!ribbon._ListSpringBones.empty() && ribbon._ListSpringBones.front() == *this)
            for (const auto& bone : ribbon._ListSpringBones)
                if (bone) bone->radius = radius;
    return true;
}

}  // namespace client::Ribbon
