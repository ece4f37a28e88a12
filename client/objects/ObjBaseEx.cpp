#include "client/objects/ObjBaseEx.h"

#include <utility>

#include "client/core/CoroutineMgr.h"
#include "client/core/GameLayer.h"
#include "client/lua/LuaCall.h"
#include "client/objects/FightPlayer.h"
#include "client/objects/HeadBoard.h"
#include "client/objects/ModelDataEx.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjAnimator.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/animate/Animator.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/widget/UIWidgetOffset.h"

namespace client {
namespace {

constexpr int NpcNameColor = 51, NameColor = 52;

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
    const auto removed = std::exchange(part, nullptr);
    removed->RemoveSelf();
    ObjManagerEx::Instance().Retire(removed);
}

}  // namespace

ObjBaseEx::ObjBaseEx(std::uint64_t id)
    : mObjId(id),
      initData(std::make_shared<InitBaseData>(InitBaseData{.Type = OBJ::INVALID})),
      mBuffs(initData->Buffs) {}

ObjBaseEx::~ObjBaseEx() = default;

// Loading.

void ObjBaseEx::TakeData(std::shared_ptr<const InitBaseData> data) {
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
    Remove(mAction);
    if (FightPlayer::Make) mAction = FightPlayer::Make(*this);
}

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
    mGameObj->SetActive(false);
    NameNode();
    if (IsPreview(GetObjType())) {
        mGameObj->SetLocalPosition({initData->X, initData->Y, 0});
    } else {
        mGameObj->SetLocalPosition(GetPosition());
        mGameObj->SetRotation(GetRotation());
    }
    mGameObj->SetLayer(GetLayerByObjType(GetObjType()));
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
    if (!mIsShow) SetObjVisible(false);
    ShowSoon();
}

void ObjBaseEx::ShowSoon() {
    // Once, also when another model has come meanwhile.
    mShowing.Stop();
    if (const auto host = CoroutineMgr::Instance)
        mShowing = engine::Start(host->Obj, ShowObjActive(weak_from_this()));
    else
        Show();
}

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
    if (animator && mAction) mAction->HearClipEvents(animator->GetNode());
    mAnimator->SetAnimator(animator);
    if (mIsFreeze) SpeedAniSpeed(0);
    if (postureState) OnSetPostureState(true);
}

void ObjBaseEx::EnableParts() {
    const auto model = ModelView() ? ModelView()->Model() : nullptr;
    const bool isPreview = GetObjType() == OBJ::UIPlayer;
    // There are too many of the others.
    if (model && GetObjType() != OBJ::OTHERPLAYER && GetObjType() != OBJ::NPC) ModelView()->EnableSprings();
    if (GetObjType() != OBJ::MAINSCENE && model)
        if (const auto collider = model->Get<engine::Collider>()) collider->SetEnabled(!isPreview);
    if (!isPreview) return;
    if (const auto window = mGameObj->GetAbove<engine::UIWidgetOffset>()) window->MarkAsChanged();
    AddShadowBoxObjRenderers();
}

void ObjBaseEx::RefreshObjData(std::shared_ptr<const InitBaseData> data) {
    if (ModelView()) ModelView()->CancelFadeOut();
    if (mIsFreeze) SpeedAniSpeed(1);
    TakeData(std::move(data));
    ResetHpBar(mNowHp, mMaxHp);
    ResetEpBar(mNowEp, mMaxEp);
    ResetBuffList(mBuffs);
    ResetSpBar(mNowSp, mMaxSp);
    ShowNameBoard(mIsShowHp);
    SetObjMustType(mMustCardType);
    mObjState = ObjState::Normal;
    if (mAnimator) {
        mAnimator->AnimatorStart();
        OnSetPostureState(postureState);
    }
    SetPosition({initData->X, 0, initData->Z});
    LuaCall::Do(LuaFunc::ObjLoadOver, mObjId);
}

void ObjBaseEx::SetObjId(std::uint64_t id) {
    mObjId = id;
    if (mGameObj) NameNode();
}

// The frame.

void ObjBaseEx::Update() {
    if (mModelData) mModelData->Update();
    if (mAction) mAction->Update();
    if (mAnimator) mAnimator->Update();
}

void ObjBaseEx::LateUpdate(const Planes& view) {
    if (!mNameboard) return;
    bool isSeen = false;
    if (mIsShow && !mNameboard->bFightHide) {
        const auto model = ModelView() ? ModelView()->Model() : nullptr;
        const auto collider = model && view ? model->Get<engine::Collider>() : nullptr;
        if (!collider) return;
        isSeen = IsActive() && engine::MayTouch(*view, collider->WorldBounds());
    }
    if (isSeen != mNameboard->Visible()) mNameboard->SetVisible(isSeen);
}

void ObjBaseEx::RemoveSelf() {
    mShowing.Stop();
    Remove(mAnimator);
    RemoveNameBoard();
    mMove.reset();
    Remove(mModelData);
    if (mGameObj) engine::DestroyNow(mGameObj);
    Remove(mAction);
}

ModelViewEx* ObjBaseEx::ModelView() const {
    return mModelData ? mModelData->View() : nullptr;
}

// The head board.

void ObjBaseEx::CreateNameBoard() {
    if (!HasNameBoard(GetObjType())) return;
    if (!mNameboard && HeadBoard::Make) mNameboard = HeadBoard::Make(*this);
    if (mNameboard) mNameboard->InitByBase(initData->HeadInfoHeight, CalculateNameColor());
}

engine::Color ObjBaseEx::CalculateNameColor() const {
    if (GetObjType() != OBJ::DROPITEM) return TTF::GetTableColor(GetObjType() == OBJ::NPC ? NpcNameColor : NameColor);
    engine::Color color = GameUtils::GetTableColor(GetCamp());
    color.a = 1;
    return color;
}

void ObjBaseEx::RemoveNameBoard() {
    Remove(mNameboard);
}

// Life.

void ObjBaseEx::PlayFadeOutAnimationAndRemove(int dieAnimation) {
    mObjState = ObjState::Dieing;
    if (ModelView())
        ModelView()->PlayFadeOutAnimationAndRemove(dieAnimation);
    else
        ObjManagerEx::Instance().RemoveObj(mObjId);
}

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

engine::Routine ObjBaseEx::AnimationOver(std::uint64_t id, bool isPreview) {
    co_await engine::NextFrame();
    LuaCall::Do(LuaFunc::AnimationOver, id, isPreview ? 0 : 1);
}

}  // namespace client
