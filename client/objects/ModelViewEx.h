#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "client/objects/ModelMaterials.h"

namespace client {

class BlobShadow;
class ModelDataEx;
class ObjBaseEx;
namespace Ribbon {
class SpringManagerExtend;
}

/// Places on a model by their ids in the table "AttachPoint", which has more of them. Up to 22 they are part of the
/// model; from 23 on they belong to the object.
struct MountPoint {
    enum : int {
        Center = 0,
        Top = 1,
        Bottom = 2,
        Weapon = 3,
        Body = 4,
        Hair = 5,
        CP = 6,
        Thing2 = 7,
        HpBar = 9,
        Special05 = 20,
        Special06 = 21,
        Special07 = 22,
        PlayerCount = 23
    };
};

/// One model of an object, from its load to its end. Another model is another view.
class ModelViewEx : public std::enable_shared_from_this<ModelViewEx> {
public:
    /// What scripts have asked for with FightFunction.setMeshFix.
    static inline bool bFixTriangle = true;

    /// Makes a copy of a model's template below `parent` and puts the materials on its parts. Calls back when it is
    /// complete, or with nothing when there is no such template. What it has loaded is given back when the copy goes;
    /// with its parent goes also what is on its way.
    static void BundleLoadModel(const std::string& path, const std::array<std::string, 5>& meshes,
                                engine::Ref<engine::Node> parent,
                                std::function<void(engine::Ref<engine::Node> model)> loaded);

    ModelViewEx(ModelDataEx& data, std::shared_ptr<ModelMaterials> materials)
        : mModelData(&data), mMaterials(std::move(materials)) {}
    /// Called once. Without `hasModel` an empty node takes the model's place.
    void Load(std::function<void()> loaded, bool hasModel);
    void RemoveSelf();

    /// The node "Model" below the root of the object; null while it is on its way.
    engine::Ref<engine::Node> Model() const { return mModel; }
    /// The model itself when it has no such place, after an error line when no model has.
    engine::Ref<engine::Node> GetMountPointDefault(int mount);
    /// Finds a bone by its name in the table of mount points.
    engine::Ref<engine::Node> FindBones(const std::string& name) const;
    /// Finds the bones of this model that are named like those of another. Where there is none, the result has a gap.
    std::vector<engine::Ref<engine::Node>> FindBones(const std::vector<engine::Ref<engine::Node>>& bones) const;

    void SetScale(float scale);
    /// Puts a blob shadow under it in the next frame, if the scene and the settings want one then.
    void InitBlobShadow();
    void DestroyBlobShadow();
    void EnableBlobShadow(bool show);
    /// Lets its ribbons and hair swing, if it has some.
    void EnableSprings();
    /// Below 1, moves the model far away from everything that cameras see.
    void Hide(float alpha);
    bool IsHide() const { return mIsHide; }
    /// "sword,shield|bow" shows the first two and hides the third.
    void OnHideOrShowWeapon(const std::string& names);
    void HalfCollider();
    /// Plays a row of the table "Effect", at its mount point or that place, and ends it with the model. See
    /// EffectManager.
    std::uint64_t AddEffect(int effectId, std::optional<glm::vec3> position, float speed, float scale);

    /// Null before the model has come.
    ModelMaterials* Materials() const { return mModel ? mMaterials.get() : nullptr; }

    /// 0: dissolves, 1: sinks into the ground, -1: goes at once; anything else: stays as it is. The object is removed
    /// when that is over.
    void PlayFadeOutAnimationAndRemove(int dieAnimation);
    bool IsFadingOut() const { return mSinking.IsRunning() || mMaterials->IsDissolving(); }
    /// The object stays, and its model is whole again.
    void CancelFadeOut();
    /// Puts a ragdoll in the place of the model, if bit 0 of `method` is set and `hitFlyFlag` is above 0.
    void CreateRagdoll(int method, int hitFlyFlag);

private:
    void SetModel(engine::Ref<engine::Node> model);
    static engine::Routine PutBlobShadow(std::weak_ptr<ModelViewEx> view);
    static engine::Routine RestartSprings(std::weak_ptr<ModelViewEx> view);
    void AddBones(const engine::Node& node, std::unordered_set<std::string>& wanted);
    void PutRagdoll(const std::string& path, const std::shared_ptr<engine::Asset>& asset);
    static engine::Routine MoveDownAndRemove(std::weak_ptr<ObjBaseEx> object);

    /// Null once the object has let go of this view.
    ModelDataEx* mModelData;
    engine::Ref<engine::Node> mModel;
    std::shared_ptr<ModelMaterials> mMaterials;
    engine::Ref<BlobShadow> mBlobShadow;
    std::vector<engine::Ref<Ribbon::SpringManagerExtend>> springManagerExtends;
    /// Mount points that were found, by their ids.
    std::map<int, engine::Ref<engine::Node>> mMountPoints;
    std::unordered_map<std::string, engine::Ref<engine::Node>> mBones;
    bool mIsHide = false;
    std::string hideOrShowStr;
    std::vector<std::uint64_t> mEffects;
    engine::RoutineHandle mSinking;
    LoadTicket mRagdoll;
};

}  // namespace client
