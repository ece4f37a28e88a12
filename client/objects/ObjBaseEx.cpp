/*
 * Carries an object of the game from its data to its end, and sends calls on to its model,
 * animator, head board and action. InitByBase takes the data and builds the parts; loading then
 * passes in a chain through OnLoad, OnAniLoadBack and OnLoadModelBack to Show, which makes the
 * node active. Scale, freeze and visibility are kept here, so that they can be set while the model
 * is on its way and applied when it has come. RemoveSelf takes the parts away, so a part may be
 * null both early and late.
 */
#include "client/objects/ObjBaseEx.h"

#include <cmath>
#include <utility>

#include "client/camera/CameraManager.h"
#include "client/core/CoroutineMgr.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/lua/LuaCall.h"
#include "client/objects/FightPlayer.h"
#include "client/objects/HeadBoard.h"
#include "client/objects/ModelDataEx.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjAnimator.h"
#include "client/objects/ObjManagerEx.h"
#include "client/objects/UiPoint.h"
#include "client/render/ShadowBox.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/animate/Animator.h"
#include "engine/animate/NodeTween.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/widget/UIWidgetOffset.h"

namespace client {
namespace {

constexpr int NpcNameColor = 51, NameColor = 52;
constexpr int Resting = 20;

bool IsPreview(OBJ::TYPE type) {
    return type == OBJ::UIPlayer || type == OBJ::UIPlayerName;
}

bool HasNameBoard(OBJ::TYPE type) {
    return type == OBJ::OTHERPLAYER || type == OBJ::NPC || type == OBJ::RETINUE || type == OBJ::UIPlayerName ||
           type == OBJ::DROPITEM;
}

/// Ends the part; it may be running just now.
template <class Part>
void Remove(std::shared_ptr<Part>& part) {
    if (!part) return;
    // The member is null before RemoveSelf runs, so that code called from there cannot remove the
    // part twice.
    const auto removed = std::exchange(part, nullptr);
    removed->RemoveSelf();
    ObjManagerEx::Instance().Retire(removed);
}

constexpr int WholeModel = 100;

/// NaN would spread through all places and bounds.
bool IsFinite(glm::vec3 pose, std::uint64_t id) {
    const bool isFinite = engine::IsFinite(pose);
    if (!isFinite) Logger::Error("No pose for the object {0}: {1}, {2}, {3}", id, pose.x, pose.y, pose.z);
    return isFinite;
}

void ShowBelow(engine::Node& node, int layer) {
    // A node whose tag names an effect layer goes back to that layer; others take the object's
    // layer, whatever they had before.
    const bool isEffect = std::ranges::find(GAMELAYER::EffectLayers, node.Tag()) != GAMELAYER::EffectLayers.end();
    node.SetLayer(isEffect ? GAMELAYER::Number(node.Tag()) : layer);
    for (const auto& child : node.Children()) ShowBelow(*child, layer);
}

/// Effects note their layer in their tag, for the way back.
void HideBelow(engine::Node& node) {
    for (const std::string_view name : GAMELAYER::EffectLayers)
        if (node.Layer() == GAMELAYER::Number(name)) node.SetTag(std::string(name));
    // Comes after the tag, since the old layer is lost from here on.
    node.SetLayer(GAMELAYER::Number(GAMELAYER::InvisibleObj));
    for (const auto& child : node.Children()) HideBelow(*child);
}

}  // namespace

// An object has data from the beginning, of the type INVALID, so that its type can be asked before
// InitByBase. `mBuffs` reads `initData` here, so `initData` has to be declared before it.
ObjBaseEx::ObjBaseEx(std::uint64_t id)
    : mObjId(id),
      initData(std::make_shared<InitBaseData>(InitBaseData{.Type = OBJ::INVALID})),
      mBuffs(initData->Buffs) {}

ObjBaseEx::~ObjBaseEx() = default;

// Loading.

void ObjBaseEx::TakeData(std::shared_ptr<const InitBaseData> data) {
    // Fills the fields alone; the node and the head board do not change until the caller passes
    // the values on.
    initData = std::move(data);
    mObjId = initData->ObjId;
    mNowHp = initData->nowHp, mMaxHp = initData->maxHp;
    mNowSp = initData->nowSp, mMaxSp = initData->maxSp;
    mNowEp = initData->nowEp, mMaxEp = initData->maxEp;
    mMustCardType = initData->MustCardType;
    mScale = initData->Scale;
    mBuffs = initData->Buffs;
    mIsShowHp = initData->IsShowHp;
    mIsFreeze = false;
    mPos = {{initData->X, initData->Y, initData->Z}, {initData->DirX, 0, initData->DirZ}};
    // A fight that still plays on it ends first.
    const auto last = mAction;
    Remove(mAction);
    // Remove has emptied mAction, but `last` still holds the old action, whose SkipStateName is
    // handed to the new one.
    if (FightPlayer::Make) mAction = FightPlayer::Make(*this, last ? last->SkipStateName() : "");
}

// The order matters: ModelDataEx and ObjAnimator are made when the data is there, and OnLoad comes
// last, since with an empty ACPath the loading calls back at once and already needs mModelData.
void ObjBaseEx::InitByBase(engine::Ref<engine::Node> root, std::shared_ptr<const InitBaseData> data) {
    TakeData(std::move(data));
    mGameRoot = root;
    mModelData = std::make_shared<ModelDataEx>(*this);
    mAnimator = std::make_shared<ObjAnimator>(initData->ACPath);
    mMove.emplace();
    OnLoad();
}

void ObjBaseEx::OnLoad() {
    mGameObj = engine::NewNode("", mGameRoot);
    // Stays inactive until Show, so that nothing half loaded is seen.
    mGameObj->SetActive(false);
    NameNode();
    if (IsPreview(GetObjType())) {
        mGameObj->SetLocalPosition({initData->X, initData->Y, 0});
    } else {
        mGameObj->SetLocalPosition(GetPosition());
        mGameObj->SetRotation(GetRotation());
    }
    mGameObj->SetLayer(GetLayerByObjType(GetObjType()));
    // shared_from_this requires that a shared_ptr owns the object already, so loading cannot begin
    // in a constructor.
    ObjManagerEx::Instance().AddGo2ObjMap(mGameObj, shared_from_this());
    mAnimator->Load(mGameObj->Name(), [this](bool hasController) { OnAniLoadBack(hasController); });
}

void ObjBaseEx::NameNode() {
    mGameObj->SetName("[" + GetName() + "](" + initData->ResPath + ")_" + std::to_string(mObjId));
}

void ObjBaseEx::OnAniLoadBack(bool hasController) {
    if (mModelData) mModelData->CreateView([this] { OnLoadModelBack(); }, hasController);
}

void ObjBaseEx::OnLoadModelBack() {
    mModelData->ApplyScale(mScale);
    mModelData->InitCollider();
    ResetBlobShadow();
    // The object was hidden before its model came. The new nodes were not there then, so hiding is
    // done again.
    if (!mIsShow) SetObjVisible(false);
    ShowSoon();
}

void ObjBaseEx::ShowSoon() {
    // Once, also when another model has come meanwhile.
    mShowing.Stop();
    // Waits through a routine if there is a host for it; otherwise the object is shown at once.
    if (const auto host = CoroutineMgr::Instance)
        mShowing = engine::Start(host->Obj, ShowObjActive(weak_from_this()));
    else
        Show();
}

// Holds the object weakly, so that the wait does not keep a removed one alive.
engine::Routine ObjBaseEx::ShowObjActive(std::weak_ptr<ObjBaseEx> object) {
    co_await engine::FixedStep();
    if (const auto shown = object.lock()) shown->Show();
}

/// Each step may run scripts, which may remove the object.
void ObjBaseEx::Show() {
    if (mGameObj) mGameObj->SetActive(true);
    if (mGameObj) BindAnimator();
    if (mGameObj) CreateNameBoard();
    if (mGameObj) LuaCall::Do(LuaFunc::ObjLoadOver, mObjId);
    if (mGameObj) EnableParts();
}

/// A model that it has only turned into is not its own: that one does not move.
void ObjBaseEx::BindAnimator() {
    if (!ModelView() || !ModelView()->Model() || mModelData->IsMorpModel()) return;
    const auto animator = ModelView()->Model()->Get<engine::Animator>();
    // Connected first, since SetAnimator runs the waiting calls at once.
    if (animator && mAction) mAction->HearClipEvents(animator->GetNode());
    mAnimator->SetAnimator(animator);
    // SetAnimator puts the speed to 1 and the posture layer to 0, so both are set again from the
    // kept state.
    if (mIsFreeze) SpeedAniSpeed(0);
    if (postureState) OnSetPostureState(true);
}

void ObjBaseEx::EnableParts() {
    const auto model = ModelView() ? ModelView()->Model() : nullptr;
    const bool isPreview = GetObjType() == OBJ::UIPlayer;
    // There are too many of the others.
    if (model && GetObjType() != OBJ::OTHERPLAYER && GetObjType() != OBJ::NPC) ModelView()->EnableSprings();
    // A preview has its collider switched off, other objects have it on; a MAINSCENE keeps the
    // state it came with.
    if (GetObjType() != OBJ::MAINSCENE && model)
        if (const auto collider = model->Get<engine::Collider>()) collider->SetEnabled(!isPreview);
    // UIPlayerName counts as a preview in OnLoad but not here, so it is not added to the shadow
    // box.
    if (!isPreview) return;
    if (const auto window = mGameObj->GetAbove<engine::UIWidgetOffset>()) window->MarkAsChanged();
    AddShadowBoxObjRenderers();
}

void ObjBaseEx::RefreshObjData(std::shared_ptr<const InitBaseData> data) {
    // First, because a fade that ran on would remove the object at its end.
    if (ModelView()) ModelView()->CancelFadeOut();
    // Before TakeData, which clears mIsFreeze without touching the speed of the animator.
    if (mIsFreeze) SpeedAniSpeed(1);
    TakeData(std::move(data));
    // TakeData has set the fields already; these calls bring the values to the head board.
    ResetHpBar(mNowHp, mMaxHp);
    ResetEpBar(mNowEp, mMaxEp);
    ResetBuffList(mBuffs);
    ResetSpBar(mNowSp, mMaxSp);
    ShowNameBoard(mIsShowHp);
    SetObjMustType(mMustCardType);
    mObjState = ObjState::Normal;
    if (mAnimator) {
        // Puts the layers back to their starting weights, which is why the posture is set after
        // it.
        mAnimator->AnimatorStart();
        OnSetPostureState(postureState);
    }
    SetPosition({initData->X, 0, initData->Z});
    // Scripts hear of a refreshed object as of one that has just loaded.
    LuaCall::Do(LuaFunc::ObjLoadOver, mObjId);
}

void ObjBaseEx::SetObjId(std::uint64_t id) {
    mObjId = id;
    if (mGameObj) NameNode();
}

// The frame.

void ObjBaseEx::Update() {
    if (mModelData) mModelData->Update();
    // The action goes first, so that what it asks of the animator is there when that one updates.
    if (mAction) mAction->Update();
    if (mAnimator) mAnimator->Update();
}

void ObjBaseEx::LateUpdate(const Planes& view) {
    if (!mNameboard) return;
    bool isSeen = false;
    if (mIsShow && !mNameboard->bFightHide) {
        const auto model = ModelView() ? ModelView()->Model() : nullptr;
        const auto collider = model && view ? model->Get<engine::Collider>() : nullptr;
        // Without a model, a collider or a view there is nothing to test, and the board stays as
        // it is.
        if (!collider) return;
        isSeen = IsActive() && engine::MayTouch(*view, collider->WorldBounds());
    }
    if (isSeen != mNameboard->Visible()) mNameboard->SetVisible(isSeen);
}

void ObjBaseEx::RemoveSelf() {
    mShowing.Stop();
    // The animator goes before the model, as it still takes its controller off the model's
    // animator.
    Remove(mAnimator);
    RemoveNameBoard();
    mMove.reset();
    Remove(mModelData);
    if (mGameObj) engine::DestroyNow(mGameObj);
    Remove(mAction);
}

// Null before there is a view and after RemoveSelf, so it has to be tested at each use.
ModelViewEx* ObjBaseEx::ModelView() const {
    return mModelData ? mModelData->View() : nullptr;
}

// The head board.

void ObjBaseEx::CreateNameBoard() {
    if (!HasNameBoard(GetObjType())) return;
    // An existing board is used again and filled anew, since Show also runs for a later model.
    if (!mNameboard && HeadBoard::Make) mNameboard = HeadBoard::Make(*this);
    if (mNameboard) mNameboard->InitByBase(initData->HeadInfoHeight, CalculateNameColor());
}

engine::Color ObjBaseEx::CalculateNameColor() const {
    if (GetObjType() != OBJ::DROPITEM) return TTF::GetTableColor(GetObjType() == OBJ::NPC ? NpcNameColor : NameColor);
    // A dropped item is coloured by its camp number, and made opaque whatever alpha the table
    // gives.
    engine::Color color = GameUtils::GetTableColor(GetCamp());
    color.a = 1;
    return color;
}

void ObjBaseEx::RemoveNameBoard() {
    Remove(mNameboard);
}

void ObjBaseEx::ShowNameBoard(bool show) {
    // Kept also without a board. What is set on the board may last just until LateUpdate, which
    // decides by the view.
    mIsShowHp = show;
    if (mNameboard) mNameboard->SetVisible(show);
}
void ObjBaseEx::SetFightNameBoardHide(bool hide) {
    // Just a mark: the board goes and returns in LateUpdate, which reads it.
    if (mNameboard) mNameboard->bFightHide = hide;
}
void ObjBaseEx::ResetHpBar(std::uint64_t now, std::uint64_t max) {
    // The numbers belong to the object, so they outlast a board that DoDie removes and DoRelive
    // makes anew.
    mNowHp = now, mMaxHp = max;
    if (mNameboard) mNameboard->ResetHpBar(now, max);
}
void ObjBaseEx::ResetSpBar(std::uint64_t now, std::uint64_t max) {
    mNowSp = now, mMaxSp = max;
    if (mNameboard) mNameboard->ResetSpBar(now, max);
}
void ObjBaseEx::ResetEpBar(int now, int max) {
    mNowEp = now, mMaxEp = max;
    if (mNameboard) mNameboard->ResetEpBar(now, max);
}
void ObjBaseEx::ResetBuffList(std::shared_ptr<BuffLists> buffs) {
    mBuffs = std::move(buffs);
    // The list must not be null when there is a board.
    if (mNameboard) mNameboard->ResetBuffList(*mBuffs);
}
void ObjBaseEx::SetObjMustType(int type) {
    mMustCardType = type;
    if (mNameboard) mNameboard->SetObjMustType(type);
}

// Life.

void ObjBaseEx::PlayFadeOutAnimationAndRemove(int dieAnimation) {
    mObjState = ObjState::Dieing;
    // Without a view nothing can fade, so the object goes at once.
    if (ModelView())
        ModelView()->PlayFadeOutAnimationAndRemove(dieAnimation);
    else
        ObjManagerEx::Instance().RemoveObj(mObjId);
}

// The object itself stays: it may still fade through PlayFadeOutAnimationAndRemove, or come back
// through DoRelive.
void ObjBaseEx::DoDie(int effectId, int method, int hitFlyFlag) {
    mObjState = ObjState::Dieing;
    RemoveNameBoard();
    if (ModelView()) {
        ModelView()->CreateRagdoll(method, hitFlyFlag);
        ModelView()->DestroyBlobShadow();
    }
    if (effectId != -1) AddEffect(effectId, GetPosition(), 1, 1);
}

void ObjBaseEx::DoRelive() {
    mObjState = ObjState::Normal;
    if (ModelView() && ModelView()->Materials()) ModelView()->Materials()->StopDissolving();
    CreateNameBoard();
}

void ObjBaseEx::FlyToPlayer() {
    engine::LogError("FlyToPlayer 没有实现");
}

/// Also tells of an object that has gone meanwhile, and by the id that it has then.
engine::Routine ObjBaseEx::AnimationOver(std::shared_ptr<ObjBaseEx> object) {
    // The shared pointer keeps the object alive until the next frame, where ShowObjActive would
    // let it go.
    co_await engine::NextFrame();
    LuaCall::Do(LuaFunc::AnimationOver, object->mObjId, object->GetObjType() == OBJ::UIPlayer ? 0 : 1);
}

// Place.

bool ObjBaseEx::IsActive() const {
    return mGameObj && mGameObj->Active();
}

int ObjBaseEx::GetLayer() const {
    return mGameObj ? mGameObj->Layer() : 0;
}

void ObjBaseEx::SetPosition(glm::vec3 position) {
    if (!IsFinite(position, mObjId)) return;
    mPos.mPos = position;
    PosChange();
}

void ObjBaseEx::PosChange() {
    if (!mGameObj) return;
    // A tween that still runs would pull the node away from the new place.
    engine::StopTweens(*mGameObj);
    mGameObj->SetLocalPosition(mPos.mPos);
}

void ObjBaseEx::MoveToPosition(glm::vec3 position, float jumpPower, float seconds) {
    if (!IsFinite(position, mObjId) || !IsFinite({jumpPower, seconds, 0}, mObjId)) return;
    // The stored position is the goal from now on; the node alone takes `seconds` to get there.
    mPos.mPos = position;
    if (!mGameObj) return;
    // A jump that still runs would end where it was going.
    engine::StopTweens(*mGameObj);
    engine::Animate(*mGameObj,
                    {.to = position, .seconds = seconds, .jump = jumpPower, .onEnd = [this] { AniPlay("outwalk"); }});
}

glm::quat ObjBaseEx::GetRotation() const {
    glm::vec3 forward(mPos.mDir.x, 0, mPos.mDir.z);
    // A direction without length on the ground gives no rotation, so it becomes the x axis: (0, 1,
    // 0) is flattened to (0, 0, 0) and then set to (1, 0, 0).
    if (std::abs(forward.x) < 0.0001f && std::abs(forward.z) < 0.0001f) forward.x = 1;
    return engine::LookRotation(forward);
}

// Turns the node alone; mPos keeps its direction, so the next SetNexDirection overrides this.
void ObjBaseEx::SetRotation(glm::vec3 degrees) {
    if (mGameObj && IsFinite(degrees, mObjId)) mGameObj->SetLocalEuler(degrees);
}

void ObjBaseEx::SetNexDirection(glm::vec3 direction) {
    if (!IsFinite(direction, mObjId)) return;
    mPos.mDir = direction;
    if (mGameObj) mGameObj->SetRotation(GetRotation());
}

// The direction of movement from mMove, which is apart from the facing that SetNexDirection stores
// in mPos.
glm::vec3 ObjBaseEx::GetNextDirection() const {
    if (mMove) return mMove->Direction();
    engine::LogError("this Obj  cant move");
    return glm::vec3(0);
}

glm::vec3 ObjBaseEx::Direction() const {
    return mGameObj ? mGameObj->Forward() : glm::vec3(0);
}

glm::vec3 ObjBaseEx::GetHeadPosition() const {
    return GetPosition() + glm::vec3(0, mNameboard ? mNameboard->GetHeadHeight() : 0, 0);
}

glm::vec3 ObjBaseEx::GetModelCenterPos() const {
    const auto center = ModelView() ? ModelView()->GetMountPointDefault(MountPoint::Center) : nullptr;
    return GetPosition() + glm::vec3(0, center ? center->Position().y : 0, 0);
}

engine::Ref<engine::Node> ObjBaseEx::GetMountPoint(int mount) const {
    // The view falls back to the model itself, so a missing place alone does not lead to null. The
    // table is read below just to make the log more exact.
    if (const auto point = ModelView() ? ModelView()->GetMountPointDefault(mount) : nullptr) return point;
    if (const auto row = Table::AttachPoint.Get(mount))
        Logger::Error("Error : modelName = {0}, GetMountPoint mountId = {1}, path = {2}", initData->ResPath, mount,
                      row->Path);
    else
        Logger::Error("Error : GetMountPoint mountId = {0}, attachPointRecord = null", mount);
    return nullptr;
}

glm::vec2 ObjBaseEx::GetTopPointByUI() const {
    const auto top = GetMountPoint(MountPoint::Top);
    return top ? UiPointInUnits(top->Position()) : glm::vec2(0);
}

// Looks.

int ObjBaseEx::GetLayerByObjType(OBJ::TYPE type) {
    // ObjAnimator reads these layers to choose how a model rests: those on the UI layer do not
    // count as characters there.
    switch (type) {
        case OBJ::NPC:
        case OBJ::SCENEMODEL:
        case OBJ::MAINSCENE:
            return GAMELAYER::Number(GAMELAYER::Monster);
        case OBJ::UIPlayer:
        case OBJ::UIPlayerName:
            return GAMELAYER::Number(GAMELAYER::UI);
        case OBJ::INVISIBLE:
            return GAMELAYER::Number(GAMELAYER::InvisibleObj);
        default:
            return GAMELAYER::Number(GAMELAYER::ObjPlayer);
    }
}

void ObjBaseEx::SetObjVisible(bool isShow) {
    mIsShow = isShow;
    // Without a node the wish is kept, and OnLoadModelBack carries it out if it was to hide.
    if (!mGameObj) return;
    // Works by layer and not by SetActive, so that hidden nodes stay active.
    if (isShow)
        ShowBelow(*mGameObj, GetLayerByObjType(GetObjType()));
    else
        HideBelow(*mGameObj);
    if (ModelView()) ModelView()->EnableBlobShadow(isShow);
    ShowNameBoard(isShow);
}

void ObjBaseEx::Hide(float alpha) {
    if (ModelView()) ModelView()->Hide(alpha);
}

void ObjBaseEx::Hide(int mount, float alpha) {
    if (mount == WholeModel) return Hide(alpha);
    // A single place has no transparency: 0.99 switches it off, 1 switches it on.
    if (const auto point = GetMountPoint(mount)) point->SetActive(alpha >= 1);
}

void ObjBaseEx::SetScale(float scale, float seconds) {
    if (!mModelData || !IsFinite({scale, seconds, 0}, mObjId)) return;
    // OnLoadModelBack gives the kept scale to a model that comes later.
    mScale = scale;
    mModelData->SetScale(scale, seconds);
}

void ObjBaseEx::MorphModel(const std::string& name) {
    if (name.empty()) return RemoveMorphModel();
    if (!mModelData) return;
    // Calls wait from here on until BindAnimator finds the object's own model again, since a
    // morphed one is not bound.
    if (mAnimator) mAnimator->SetAnimator(nullptr);
    mModelData->MorphModel(name);
}

void ObjBaseEx::RemoveMorphModel() {
    if (!mModelData) return;
    if (mAnimator) mAnimator->SetAnimator(nullptr);
    mModelData->RemoveMorphModel();
}

void ObjBaseEx::OnHideOrShowWeapon(const std::string& names) {
    if (ModelView()) ModelView()->OnHideOrShowWeapon(names);
}

void ObjBaseEx::ResetBlobShadow() {
    if (!ModelView()) return;
    GameSetting::IsShowBlobShadow(GetLayer()) ? ModelView()->InitBlobShadow() : ModelView()->DestroyBlobShadow();
}

void ObjBaseEx::SetShadowBoxObjRenderers(bool areIn) {
    const auto shadows = ShadowBox::instance;
    const ModelMaterials* materials = ModelView() ? ModelView()->Materials() : nullptr;
    if (!initData->IsAddShadowBox || !shadows || !materials) return;
    for (const auto& renderer : materials->Renderers())
        areIn ? shadows->AddPerObjRenderers(*renderer) : shadows->DelletPerObjRenderers(*renderer);
}

std::uint64_t ObjBaseEx::AddEffect(int effectId, std::optional<glm::vec3> position, float speed, float scale) {
    return ModelView() ? ModelView()->AddEffect(effectId, position, speed, scale) : 0;
}

// Animation.

ObjAnimator* ObjBaseEx::CheckedAnimator() const {
    // Logs a missing animator. Methods that test mAnimator themselves pass over it in silence.
    if (!mAnimator) engine::LogError("animator mis");
    return mAnimator.get();
}

void ObjBaseEx::AniPlay(const std::string& trigger) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->Play(trigger);
    // The action hears of triggers, not of parameters, and does so even when no animator took
    // them.
    if (mAction) mAction->OnAniPlay(trigger);
}
void ObjBaseEx::AniPlay(const std::string& parameter, int value) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->Play(parameter, value);
}
void ObjBaseEx::AniPlay(const std::string& parameter, bool value) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->Play(parameter, value);
}
void ObjBaseEx::AniPlay(const std::string& parameter, float value) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->Play(parameter, value);
}
void ObjBaseEx::PlayByPer(const std::string& state, float normalizedTime) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->PlayByPer(state, normalizedTime);
}
void ObjBaseEx::SpeedAniSpeed(float speed) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->SetSpeed(speed);
}
void ObjBaseEx::SetFreezeState(bool state) {
    mIsFreeze = state;
    SpeedAniSpeed(state ? 0 : 1);
}
void ObjBaseEx::AnimPlayMouth(const std::string& keys) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->PlayMouth(keys);
}
void ObjBaseEx::AnimPlayMouthByID(int soundId) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->PlayMouth(soundId);
}
void ObjBaseEx::AnimPlayFace(const std::string& keys) {
    if (ObjAnimator* animator = CheckedAnimator()) animator->PlayFace(keys);
}
void ObjBaseEx::PlayFace(int face, float delay, float duration) {
    if (mAnimator) mAnimator->PlayFace(face, delay, duration);
}
void ObjBaseEx::OnSetPostureState(bool state) {
    // Kept here, since ObjAnimator does not store layer weights for a later animator.
    postureState = state;
    if (mAnimator) mAnimator->OnSetPostureState(state);
}
void ObjBaseEx::OnSetAnimatorLayerState(bool state, const std::string& layer) {
    if (mAnimator) mAnimator->OnSetAnimatorLayerState(layer, state);
}
void ObjBaseEx::OnDefFloatDown() {
    if (mAnimator) mAnimator->Play("floatdown");
}

void ObjBaseEx::OnPlayIdle() {
    AniPlay("actiontype", Resting);
    // Reports the end one frame later, so that scripts do not run within this call.
    if (const auto host = CoroutineMgr::Instance) engine::Start(host->Obj, AnimationOver(shared_from_this()));
    if (mAnimator) mAnimator->Play("mouthtype", 100);
}

void ObjBaseEx::OnIdleOver() {
    AniPlay("actiontype", Resting);
}
void ObjBaseEx::OnCollectOver() {
    AniPlay("actiontype", Resting);
}

void ObjBaseEx::ResetAnimator() {
    if (mAnimator) mAnimator->Reset();
}

}  // namespace client
