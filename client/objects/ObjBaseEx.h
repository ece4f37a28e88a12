#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "client/objects/InitBaseData.h"
#include "client/objects/MoveDataEx.h"
#include "engine/math/Types.h"
#include "engine/run/Routine.h"

namespace client {

class FightPlayer;
class HeadBoard;
class ModelDataEx;
class ModelViewEx;
class ObjAnimator;

enum class ObjState : std::int32_t { Uninited, LogicDataInited, LoadingResource, Normal, Dieing, Deleted };

/// A scene object: a character, a model of the scene, a preview in a window or an actor of a cut-scene. It has the
/// data that scripts gave it, and the parts that do the work; most operations only pass something on to one of them,
/// and do nothing while it is missing.
///
/// It loads its controller, then its model, shows after the next fixed step, and then tells the scripts by ObjLoadOver.
/// Whatever is missing of it, that call comes. It may be removed at any time before.
class ObjBaseEx : public std::enable_shared_from_this<ObjBaseEx> {
public:
    using Planes = std::optional<std::array<engine::Plane, 6>>;

    explicit ObjBaseEx(std::uint64_t id);
    ~ObjBaseEx();

    // For the registry.

    /// Begins to load, below that node.
    void InitByBase(engine::Ref<engine::Node> root, std::shared_ptr<const InitBaseData> data);
    /// Takes new data and keeps its model, at height 0. Ends a dissolve or a sinking.
    void RefreshObjData(std::shared_ptr<const InitBaseData> data);
    void Update();
    /// Shows the head board while the model is in the view, if there is one.
    void LateUpdate(const Planes& view);
    void RemoveSelf();
    void SetObjId(std::uint64_t id);
    bool IsAboutToShow() const { return mShowing.IsRunning(); }
    void ShowSoon();

    // Data.

    std::uint64_t GetObjId() const { return mObjId; }
    OBJ::TYPE GetObjType() const { return initData->Type; }
    const std::string& GetName() const { return initData->Name; }
    std::int32_t GetCamp() const { return initData->Camp; }
    std::uint64_t GetNowHp() const { return mNowHp; }
    std::uint64_t GetMaxHp() const { return mMaxHp; }
    std::uint64_t GetNowMp() const { return initData->nowMp; }
    std::uint64_t GetMaxMp() const { return initData->maxMp; }
    std::int32_t GetNowEp() const { return mNowEp; }
    std::int32_t GetMaxEp() const { return mMaxEp; }
    std::uint64_t GetNowSp() const { return mNowSp; }
    std::uint64_t GetMaxSp() const { return mMaxSp; }
    BuffLists& GetBuffs() const { return *mBuffs; }
    std::int32_t GetBloodType() const { return initData->bloodType; }
    std::int32_t GetObjRoleType() const { return initData->RoleType; }
    std::int32_t GetObjMustCardType() const { return mMustCardType; }
    std::int32_t GetPlayerIndex() const { return initData->playerIndex; }
    MissionState GetMissionState() const { return initData->Mission; }
    /// The scale that it was made with; see SetScale.
    float GetScale() const { return initData->Scale; }
    const InitBaseData& InitData() const { return *initData; }
    ObjState GetObjState() const { return mObjState; }
    void SetObjState(ObjState state) { mObjState = state; }
    bool IsAgressive() const { return true; }
    /// Seen from this side only: camp 1 has an enemy in camp 3, and not the other way round.
    bool IsMyEnemy(std::int32_t camp) const { return GetCamp() % 10 + 2 == camp % 10; }

    // Place. The game's position is the end of a jump as soon as that begins; the node is where it is seen.

    engine::Ref<engine::Node> ObjTransform() const { return mGameObj; }
    /// The parent under which its node was made.
    engine::Ref<engine::Node> GameRoot() const { return mGameRoot; }
    bool IsActive() const;
    int GetLayer() const;
    glm::vec3 GetPosition() const { return mPos.mPos; }
    /// Ends a jump.
    void SetPosition(glm::vec3 position);
    void MoveToPosition(glm::vec3 position, float jumpPower, float seconds);
    glm::vec3 GetDir() const { return mPos.mDir; }
    /// Where it faces for the game.
    glm::quat GetRotation() const;
    /// Turns its node only.
    void SetRotation(glm::vec3 degrees);
    /// Turns at once, whatever the name says.
    void SetNexDirection(glm::vec3 direction);
    /// The direction of the present move; logs when the object cannot move.
    glm::vec3 GetNextDirection() const;
    MoveDataEx* Move() { return mMove ? &*mMove : nullptr; }
    /// Where its node faces.
    glm::vec3 Direction() const;
    glm::vec3 GetHeadPosition() const;
    glm::vec3 GetModelCenterPos() const;
    /// Null, after an error line, when there is none; see ModelViewEx::GetMountPointDefault.
    engine::Ref<engine::Node> GetMountPoint(int mount) const;
    /// Above the model on the screen, in units of windows; zero when that is unknown.
    glm::vec2 GetTopPointByUI() const;

    // Looks.

    static int GetLayerByObjType(OBJ::TYPE type);
    bool IsShow() const { return mIsShow; }
    /// Moves it between layers, so that everything in it goes on. Effects keep layers of their own.
    void SetObjVisible(bool isShow);
    /// Below 1, moves the model away. IsShow() does not tell of that.
    void Hide(float alpha);
    /// Hides only what hangs on a mount point; 100 stands for the whole model.
    void Hide(int mount, float alpha);
    void SetScale(float scale, float seconds);
    void MorphModel(const std::string& name);
    void RemoveMorphModel();
    void OnHideOrShowWeapon(const std::string& names);
    /// A round shadow under it while the player wants no others.
    void ResetBlobShadow();
    /// Lets its model throw a finer shadow on itself, if it was made so.
    void AddShadowBoxObjRenderers() { SetShadowBoxObjRenderers(true); }
    void RemoveShadowBoxObjRenderers() { SetShadowBoxObjRenderers(false); }
    /// See ModelViewEx; 0 before there is a model. EffectManager can end the effect earlier.
    std::uint64_t AddEffect(int effectId, std::optional<glm::vec3> position, float speed, float scale);

    // Life.

    /// The dissolving or sinking object is removed when that is over, or as soon as it gets another model: see
    /// ModelViewEx.
    void PlayFadeOutAnimationAndRemove(int dieAnimation);
    /// Takes the head board and the blob shadow away, and may leave a ragdoll: see ModelViewEx::CreateRagdoll. Plays
    /// the effect, unless it is -1.
    void DoDie(int effectId, int method, int hitFlyFlag);
    /// Revives an object that dissolves; one that sinks is removed all the same.
    void DoRelive();
    /// Only logs that there is no such flight.
    void FlyToPlayer();

    // Animation. What comes before the model is done when that stands.

    void AniPlay(const std::string& trigger);
    void AniPlay(const std::string& parameter, int value);
    void AniPlay(const std::string& parameter, bool value);
    void AniPlay(const std::string& parameter, float value);
    void PlayByPer(const std::string& state, float normalizedTime);
    void SpeedAniSpeed(float speed);
    void SetFreezeState(bool state);
    bool IsFreeze() const { return mIsFreeze; }
    /// "200,101|150,100": milliseconds and shape. See ObjAnimatorAction.
    void AnimPlayMouth(const std::string& keys);
    void AnimPlayMouthByID(int soundId);
    void AnimPlayFace(const std::string& keys);
    void PlayFace(int face, float delay, float duration);
    void OnSetPostureState(bool state);
    void OnSetAnimatorLayerState(bool state, const std::string& layer);
    void OnDefFloatDown();
    /// Back to rest; the scripts hear of it a frame later.
    void OnPlayIdle();
    // The end of a rest, and of gathering something.

    void OnIdleOver();
    void OnCollectOver();
    /// Forgets what was asked of the animator, and rests.
    void ResetAnimator();

    // Head board. Bars and buffs are kept for a board that comes later.

    bool IsShowHp() const { return mIsShowHp; }
    void ShowNameBoard(bool show);
    void SetFightNameBoardHide(bool hide);
    void ResetHpBar(std::uint64_t now, std::uint64_t max);
    void ResetSpBar(std::uint64_t now, std::uint64_t max);
    void ResetEpBar(int now, int max);
    void ResetBuffList(std::shared_ptr<BuffLists> buffs);
    void SetObjMustType(int type);
    /// May be missing.
    HeadBoard* Board() const { return mNameboard.get(); }

    // Parts, each of which may be missing.

    FightPlayer* Action() const { return mAction.get(); }
    ObjAnimator* Animator() const { return mAnimator.get(); }
    ModelDataEx* ModelData() const { return mModelData.get(); }
    ModelViewEx* ModelView() const;

private:
    // The steps of loading, in their order.

    void TakeData(std::shared_ptr<const InitBaseData> data);
    void OnLoad();
    void OnAniLoadBack(bool hasController);
    void OnLoadModelBack();
    static engine::Routine ShowObjActive(std::weak_ptr<ObjBaseEx> object);
    void Show();
    void BindAnimator();
    void CreateNameBoard();
    void EnableParts();

    engine::Color CalculateNameColor() const;
    void RemoveNameBoard();
    void SetShadowBoxObjRenderers(bool areIn);
    void NameNode();
    /// Puts the node where the game has the object.
    void PosChange();
    /// Logs when there is none.
    ObjAnimator* CheckedAnimator() const;
    static engine::Routine AnimationOver(std::shared_ptr<ObjBaseEx> object);

    std::uint64_t mObjId;
    std::shared_ptr<const InitBaseData> initData;
    std::uint64_t mNowHp = 0, mMaxHp = 0;
    std::uint64_t mNowSp = 0, mMaxSp = 0;
    std::int32_t mNowEp = 0, mMaxEp = 0;
    std::int32_t mMustCardType = 0;
    std::shared_ptr<BuffLists> mBuffs;
    /// The scale that was last asked for.
    float mScale = 0;
    ObjState mObjState = ObjState::Uninited;
    bool mIsShowHp = false;
    bool mIsFreeze = false;
    bool mIsShow = true;
    /// Comes back when the animator begins anew.
    bool postureState = false;

    engine::Ref<engine::Node> mGameObj, mGameRoot;
    PosEx mPos;
    std::optional<MoveDataEx> mMove;
    std::shared_ptr<HeadBoard> mNameboard;
    std::shared_ptr<ModelDataEx> mModelData;
    std::shared_ptr<ObjAnimator> mAnimator;
    std::shared_ptr<FightPlayer> mAction;
    engine::RoutineHandle mShowing;
};

}  // namespace client
