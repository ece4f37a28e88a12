/*
 * Keeps the name, size and looks of an object's model while the view that shows it is replaced. A
 * first load, a morph and the end of a morph all go through Load, which retires the old view,
 * starts a new one and hands it the materials object. The looks are written to mLooks first and
 * then passed to the present materials, so the next model starts with the same ones. A gradual
 * change of size advances only while Update is called.
 */
#include "client/objects/ModelDataEx.h"

#include <algorithm>
#include <utility>

#include "client/objects/HeadBoard.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "engine/run/Clock.h"

namespace client {

const std::string& ModelDataEx::ModelName() const {
    return IsMorpModel() ? nowModelPath : mObj.InitData().ResPath;
}

void ModelDataEx::CreateView(Action loaded, bool hasModel) {
    mLoaded = std::move(loaded);
    Load(mLoaded, hasModel);
}

void ModelDataEx::Load(Action loaded, bool hasModel) {
    // A deleted object goes with the model that dissolves or sinks.
    if (mModelView && mModelView->IsFadingOut()) return ObjManagerEx::Instance().RemoveObj(mObj.GetObjId());
    // A ModelMaterials serves one model, so it is replaced once a model has worn it. If none has
    // come yet, the unused one is kept, and with it a request that waits there.
    if (mModelView && mModelView->Model()) {
        mMaterials->RevertAll();
        mMaterials = std::make_shared<ModelMaterials>(mLooks);
    }
    RemoveView();
    mModelState = ModelState::Loading;
    mModelView = std::make_shared<ModelViewEx>(*this, mMaterials);
    mIsAwaited = loaded != nullptr;
    // A second owner, since the callback can run before view->Load returns and may replace
    // mModelView.
    const auto view = mModelView;
    view->Load(
        [this, loaded] {
            mModelState = ModelState::LoadOver;
            mIsAwaited = false;
            if (loaded) return loaded();
            if (!mObj.IsShow()) mObj.SetObjVisible(false);
            if (HeadBoard* board = mObj.Board()) board->OnMorphed();
        },
        hasModel);
}

void ModelDataEx::RemoveView() {
    if (!mModelView) return;
    mModelView->RemoveSelf();
    ObjManagerEx::Instance().Retire(std::exchange(mModelView, nullptr));
}

void ModelDataEx::RemoveSelf() {
    mModelState = ModelState::WillDelte;
    mMaterials->RevertAll();
    RemoveView();
}

// Size.

void ModelDataEx::Update() {
    if (mSetScaleTime <= mSetScaleTick) return;
    // From 1 to 2 in 0.5 seconds the speed is 2, and a first frame of 0.1 gives 1.2. The limit by
    // mScale prevents an overshoot, and the last step takes mScale itself, free of rounding
    // errors.
    const float delta = engine::Time().delta, scale = mCurrentScale + delta * mSetScaleSpeed;
    mSetScaleTick += delta;
    const bool isOver = mSetScaleTick >= mSetScaleTime;
    ApplyScale(isOver ? mScale : mSetScaleSpeed > 0 ? std::min(scale, mScale) : std::max(scale, mScale));
}

void ModelDataEx::SetScale(float scale, float seconds) {
    const float target = scale > 0 ? scale : mObj.GetScale();
    if (target == mScale) return;
    if (seconds <= 0) return ApplyScale(target);
    mScale = target;
    mSetScaleTime = seconds;
    mSetScaleTick = 0;
    mSetScaleSpeed = (target - mCurrentScale) / seconds;
}

void ModelDataEx::ApplyScale(float scale) {
    mCurrentScale = scale > 0 ? scale : mObj.GetScale();
    if (mModelView) mModelView->SetScale(mCurrentScale);
}

void ModelDataEx::InitCollider() {
    if (mModelView && mObj.GetObjType() == OBJ::MAINSCENE) mModelView->HalfCollider();
}

// Other models.

void ModelDataEx::MorphModel(const std::string& name) {
    nowModelPath = name;
    // Callbacks that still wait for the object's own model get this one.
    if (mModelView) Load(mIsAwaited ? mLoaded : Action());
}

void ModelDataEx::RemoveMorphModel() {
    nowModelPath.clear();
    if (mModelView) Load(mLoaded);
}

// Looks.

void ModelDataEx::ChangeColor(int r, int g, int b, float a) {
    if (!mModelView) return;
    // Only the low eight bits count: 300 becomes 44, and -1 becomes 255.
    const auto share = [](int value) { return static_cast<float>(static_cast<std::uint8_t>(value)) / 255; };
    mLooks->tint = {share(r), share(g), share(b), 1};
    mLooks->tintStrength = a;
    if (a != 0) mLooks->shader.clear();
    mMaterials->SetTint(mLooks->tint, a);
}

void ModelDataEx::ChangeShader(const std::string& name) {
    mLooks->shader = name;
    mLooks->tintStrength = 0;
    mMaterials->SetShader(name);
}

void ModelDataEx::CallChangeMaterail(int type) {
    // Written before the call, as taking the silhouette off runs ShowLooks, which would otherwise
    // put it on again.
    mLooks->isSilhouette = type == 0;
    mMaterials->SetSilhouette(mLooks->isSilhouette);
}

void ModelDataEx::ChangeObjMaterial(int state, const std::string& name) {
    mMaterials->Change(state, name);
}

}  // namespace client
