#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/object/Node.h"

/// Ribbons, hair and skirts that swing with the motion of their model, over the pose that its clips give it. A clip
/// must hold the bones still, or nothing brings them back to rest.
namespace client::Ribbon {

class SpringManagerExtend;

/// Spheres in a row along a bone, which push ribbons out. Without a child the bone has no direction: they are one
/// sphere at its own place.
class SpringColliderExtend : public engine::Component {
public:
    float _Radius = 0.5f;
    int _Count = 1;
    /// Distance from one sphere to the next.
    float _ColliderDis = 1;
    /// Distance from the bone to the first sphere.
    float _AxisOffset = 0;

    /// The centre of a sphere, counted from 0. Zero, after an error in the log, for one that there is not.
    glm::vec3 GetColliderPos(int nIndex) const;
    /// Of the length 1; zero without a child.
    glm::vec3 GetBoneDirection() const;
    /// The way to the first sphere before it is scaled for the second time, see GetColliderPos.
    glm::vec3 GetBoneOffset() const { return GetBoneDirection() * (_AxisOffset * GetNode().Scale().x); }

private:
    BOOST_DESCRIBE_CLASS(SpringColliderExtend, (Component), (_Radius, _Count, _ColliderDis, _AxisOffset), (), ())
};

/// A bone of a ribbon, whose tip is the next bone. Its manager moves it.
class SpringBoneExtend : public engine::Component {
public:
    engine::Ref<engine::Node> child;
    /// Where the tip lies, in the space of the bone.
    glm::vec3 boneAxis{-1, 0, 0};
    /// Radius of the tip, against the colliders.
    float radius = 0.05f;
    /// Keeps the next two as they are, in place of what the manager's curves say.
    bool isUseEachBoneForceSettings = false;
    float stiffnessForce = 0.01f;
    float dragForce = 0.4f;
    /// Always pulls, in the space of the bone at rest.
    glm::vec3 springForce{0};
    /// The bone swings in the wind of the scene.
    bool bWind = false;

    /// Measures its length, and lets the tip rest where it is.
    void Init();
    /// Back to how it was made.
    void Clear();
    /// The step of one frame; `ratio` says how much of it shows.
    void UpdateSpring(float ratio, const std::vector<engine::Ref<SpringColliderExtend>>& colliders);

    /// For authors: the first bone of a ribbon hands its radius on to the others. The first call only remembers it.
    bool OnRidusChange(float value);

protected:
    void OnCreate() override;
    void OnStart() override { Init(); }

private:
    friend class SpringManagerExtend;
    glm::vec3 AtLength(glm::vec3 start, glm::vec3 tip) const;

    engine::Ref<SpringManagerExtend> mManager;
    /// The radius that OnRidusChange saw last.
    std::optional<float> mRadius;

    float mSpringLength = 0;
    glm::vec3 mAxis{0};
    glm::quat mLocalRotation{1, 0, 0, 0};
    glm::vec3 mCurrTipPos{0}, mPrevTipPos{0};
    /// Follows that of the scene.
    glm::vec3 windForce{0};

    BOOST_DESCRIBE_CLASS(SpringBoneExtend, (Component),
                         (child, boneAxis, radius, isUseEachBoneForceSettings, stiffnessForce, dragForce, springForce,
                          bWind, OnRidusChange),
                         (), ())
};

/// A ribbon: its bones from the first down, without the last, which is only a tip.
struct RibbonBoneData {
    std::string _BoneTitle = "飘带骨骼数组";
    engine::Ref<engine::Node> m_BeginBone;
    std::vector<engine::Ref<SpringBoneExtend>> _ListSpringBones;

    // For authors.

    /// Makes the ribbon of a bone and all first children below it. False without a bone.
    bool AddSpringBones(engine::Ref<engine::Node> trans);
    /// Lets a bone end at that node, without forces of its own.
    static void InitSpringBoneData(SpringBoneExtend& bone, engine::Ref<engine::Node> child);
    /// Takes its bones' components away.
    void ClearListData();

    BOOST_DESCRIBE_CLASS(RibbonBoneData, (), (_BoneTitle, m_BeginBone, _ListSpringBones), (), ())
};

/// The author's settings of one collider.
struct RibbonBoneColliderData {
    std::string _Title = "碰撞体对象";
    float _Radius = 0.25f;
    int _Count = 1;
    float _ColliderDis = 0.5f;
    float _AxisOffset = 0;
    engine::Ref<engine::Node> _BoneCollider;

    BOOST_DESCRIBE_CLASS(RibbonBoneColliderData, (),
                         (_Title, _Radius, _Count, _ColliderDis, _AxisOffset, _BoneCollider), (), ())
};

/// Swings the ribbons of a model, the more the faster its own node moves and turns: at rest the clips alone show.
class SpringManagerExtend : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::SpringBones;
    /// A longer step counts as a teleport.
    static constexpr float MoveSpeedThreshold = 5;

    /// How much of the swing shows at full speed.
    float _DynamicRatio = 1;
    /// The speed lost in each frame, and the speed at which the effect is full.
    float _DynamicSpeed = 25;
    float _ForceThreshold = 900;
    // Along each ribbon, from the first key to the last.
    float _StiffnessForce = 2;
    engine::Curve _StiffnessCurve;
    float _DragForce = 2;
    engine::Curve _DragCurve;
    std::vector<RibbonBoneData> _ListRibbonBoneData;
    std::vector<RibbonBoneColliderData> _ListCollider;
    std::vector<engine::Ref<SpringColliderExtend>> _ListAllCollider;

    /// Begins from the present pose, such as after a change of the model's size.
    void Init();
    /// All bones back to how they were made.
    void Clear();

    // For authors.

    /// Gives the bones of these records their colliders, and takes away all others that this had.
    bool ReFreshColliders(std::vector<RibbonBoneColliderData>& listCollider);
    void ClearListData();
    void ReverseStiffnessCurve();
    void ReverseDragCurve();

    float CurrentSpeed() const { return mCurrentSpeed; }
    float CurrentDynamicRatio() const { return mCurrentDynamicRatio; }

protected:
    void OnStart() override;
    void OnLate() override { UpdateAllBone(); }

private:
    friend class SpringBoneExtend;
    void InitAllBone();
    void UpdateAllBone();
    /// False, after a log line, when the curve is missing that all bones need.
    bool HasCurve() const;
    void ForEachBone(const auto& action) const;

    /// As the bones know them, since the last Init.
    std::vector<engine::Ref<SpringColliderExtend>> mColliders;
    glm::vec3 mPrePos{0};
    glm::quat mPreRotation{1, 0, 0, 0};
    float mCurrentSpeed = 0;
    float mCurrentDynamicRatio = 0;
    /// Set when the last frame's step was a teleport.
    bool mWarp = false;

    BOOST_DESCRIBE_CLASS(SpringManagerExtend, (Component),
                         (_DynamicRatio, _DynamicSpeed, _ForceThreshold, _StiffnessForce, _StiffnessCurve, _DragForce,
                          _DragCurve, _ListRibbonBoneData, _ListCollider, _ListAllCollider, ClearListData,
                          ReverseStiffnessCurve, ReverseDragCurve),
                         (), ())
};

}  // namespace client::Ribbon
