/*
 * Brings one model into the world below its object's node and looks after its mount points,
 * springs, shadows and effects, up to the ways in which a dead one leaves. Load fetches the
 * template and copies it, then SetModel prepares the copy: springs off, bones gathered, materials
 * and shadow casters set up. Until then mModel is empty, and calls such as SetScale or Hide do
 * nothing. RemoveSelf clears mModelData, which tells a load that arrives later that the view is
 * dead. The routines hold the view or the object weakly and look again after they have waited.
 */
#include "client/objects/ModelViewEx.h"

#include "client/core/CoroutineMgr.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/objects/AniHeightManager.h"
#include "client/objects/ModelDataEx.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/objects/SkinMeshRenderBind.h"
#include "client/render/BlobShadow.h"
#include "client/render/EffectManager.h"
#include "client/render/ShadowBox.h"
#include "client/render/SpringBones.h"
#include "client/scenes/GameLogic.h"
#include "client/tables/Table.h"
#include "engine/base/Text.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr const char* ModelName = "Model";
constexpr glm::vec3 FarAway{0, 1000000, 0};
// Mount points up to this number are looked for inside the model, those above it by path from the
// model's parent.
constexpr int LastPointOfModel = 22;
constexpr float SinkSeconds = 2.3f;

/// Holds the load of the template that its node is a copy of.
class ModelSource : public engine::Component {
public:
    std::shared_ptr<LoadTicket> load;
    BOOST_DESCRIBE_CLASS(ModelSource, (Component), (), (), ())
};

/// Removes the object, unless another one has its id by now.
void RemoveOnly(const std::shared_ptr<ObjBaseEx>& object) {
    ObjManagerEx& objects = ObjManagerEx::Instance();
    if (object && objects.GetObj(object->GetObjId()) == object.get()) objects.RemoveObj(object->GetObjId());
}

}  // namespace

// Loading.

void ModelViewEx::BundleLoadModel(const std::string& path, const std::array<std::string, 5>& meshes,
                                  engine::Ref<engine::Node> parent,
                                  std::function<void(engine::Ref<engine::Node>)> loaded) {
    // The callback holds its own ticket, so the load still has an owner when this function
    // returns. Later the ModelSource on the copy holds it too.
    const auto load = std::make_shared<LoadTicket>();
    *load = LoadTicket(path, [=](const std::shared_ptr<engine::Asset>& asset) {
        // An Id without a node means that the parent was destroyed during the load; the callback
        // is not called then. A parent that was null from the start is allowed.
        if (parent.Id() && !parent) return;
        const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
        if (!source) {
            Logger::Error("OnLoadModel Faild! Path={0}, for {1}", path, parent ? parent->Name() : "");
            return loaded(nullptr);
        }
        const auto model = engine::Instantiate(source->Root(), parent);
        model->Add<ModelSource>()->load = load;
        for (const auto& child : model->Children()) child->SetActive(true);
        const auto parts = model->Get<SkinMeshRenderBind>();
        // If meshes are still to be loaded, the callback waits for them, although the model is
        // already below its parent.
        if (!parts || parts->IsLoad(meshes)) return loaded(model);
        parts->StartLoad(meshes, [=] { loaded(model); });
    });
}

void ModelViewEx::Load(std::function<void()> loaded, bool hasModel) {
    const ObjBaseEx& object = mModelData->Obj();
    const engine::Ref<engine::Node> root = object.ObjTransform();
    // Serves a loaded model, a failed load and an object without a model; the last two pass null
    // and get an empty node. If RemoveSelf came first, this view will not remove the late copy any
    // more, so it is destroyed here and the callback left out.
    const auto arrive = [view = weak_from_this(), root, loaded](engine::Ref<engine::Node> model) {
        const auto self = view.lock();
        if (!self || !self->mModelData) {
            if (model) engine::DestroyNow(model);
            return;
        }
        self->SetModel(model ? model : engine::NewNode(ModelName, root));
        loaded();
    };
    if (!hasModel) return arrive(nullptr);

    const std::string& name = mModelData->ModelName();
    // The name of a dropped item is used as the path itself.
    const std::string path = object.GetObjType() == OBJ::DROPITEM ? name : Resource::GetModelPath(name);
    BundleLoadModel(path, object.InitData().Meshes, root,
                    [arrive, path, start = engine::Time().Real()](engine::Ref<engine::Node> model) {
                        arrive(model);
                        if (model) Logger::Info("{0} load cost:{1}", path, engine::Time().Real() - start);
                    });
}

void ModelViewEx::SetModel(engine::Ref<engine::Node> model) {
    const engine::Ref<engine::Node> root = mModelData->Obj().ObjTransform();
    mModel = model;
    mModel->SetName(ModelName);
    // The place, turn and size of the template's root are discarded: the object's node decides
    // where the model stands, and its size comes through SetScale.
    mModel->SetLocalPosition(glm::vec3(0));
    mModel->SetLocalRotation(glm::quat(1, 0, 0, 0));
    mModel->SetLocalScale(glm::vec3(1));
    springManagerExtends = mModel->GetAllBelow<Ribbon::SpringManagerExtend>(engine::Search::All);
    for (const auto& springs : springManagerExtends) springs->SetEnabled(false);

    // AddBones strikes out each name that it finds, so it needs a set of its own. The search
    // starts at the object's node, so nodes outside the model count as well.
    std::unordered_set<std::string> wanted = ObjManagerEx::Instance().OnGetSpecialBonesList();
    AddBones(*root, wanted);
    root->SetLayerBelow(root->Layer(), GAMELAYER::EffectMask);
    mMaterials->SetModel(*mModel);

    const ObjBaseEx& object = mModelData->Obj();
    const bool isOfTheWorld = ObjManagerEx::Instance().GetObj(object.GetObjId()) == &object;
    if (const auto shadows = ShadowBox::instance; shadows && isOfTheWorld)
        for (const auto& renderer : mMaterials->Renderers()) shadows->AddCaster(*renderer);
}

/// The first of each name; nothing is looked for below a second one.
void ModelViewEx::AddBones(const engine::Node& node, std::unordered_set<std::string>& wanted) {
    if (wanted.empty() || mBones.contains(node.Name())) return;
    if (wanted.erase(node.Name())) mBones[node.Name()] = const_cast<engine::Node&>(node);
    for (const auto& child : node.Children()) AddBones(*child, wanted);
}

void ModelViewEx::RemoveSelf() {
    // Comes first, because a model that is still loading and a blob shadow that still waits test
    // it.
    mModelData = nullptr;
    mSinking.Stop();
    // PutRagdoll uses mModel unchecked, so its load is given up before the model goes.
    mRagdoll = {};
    for (const std::uint64_t effect : mEffects) EffectManager::Instance().DestroyEffect(effect, true);
    if (!mModel) return;
    if (!hideOrShowStr.empty()) {
        // With commas alone all parts are in the first group, the shown one: a,b|c becomes a,b,c,
        // and c is switched on again as well.
        std::ranges::replace(hideOrShowStr, '|', ',');
        OnHideOrShowWeapon(hideOrShowStr);
    }
    AniHeightManager::Instance().Del(mModel);
    engine::DestroyNow(mModel);
}

// Places.

engine::Ref<engine::Node> ModelViewEx::FindBones(const std::string& name) const {
    const auto bone = mBones.find(name);
    return bone == mBones.end() ? nullptr : bone->second;
}

std::vector<engine::Ref<engine::Node>> ModelViewEx::FindBones(
    const std::vector<engine::Ref<engine::Node>>& bones) const {
    std::vector<engine::Ref<engine::Node>> found;
    // A null takes the place of a bone that is not found, so both lists match index by index.
    for (const auto& bone : bones) found.push_back(bone ? FindBones(bone->Name()) : nullptr);
    return found;
}

// Tries the points found before, then the special bones, then the path from the table. An unknown
// number or path gives the model itself, which is not stored, so the search is repeated next time.
// Null comes only when there is no model.
engine::Ref<engine::Node> ModelViewEx::GetMountPointDefault(int mount) {
    const std::string name = mModelData ? mModelData->ModelName() : std::string();
    if (!mModel) {
        Logger::Error("Error : GetMountPointDefault Model =  null, mModelPath = {0}, ", name);
        return nullptr;
    }
    if (const auto known = mMountPoints.find(mount); known != mMountPoints.end() && known->second) return known->second;
    const auto row = Table::AttachPoint.Get(mount);
    if (!row) {
        Logger::Error("Error : GetMountPointDefault AttachPointTb = null  mModelPath = {0},mountID = {1} ", name,
                      mount);
        return mModel;
    }
    engine::Ref<engine::Node> point = FindBones(row->Path);
    if (!point)
        point = mount <= LastPointOfModel ? TTF::FindChildTransform(*mModel, row->Path)
                                          : mModel->Parent()->FindPath(row->Path);
    if (!point) return mModel;
    return mMountPoints[mount] = point;
}

// Looks.

void ModelViewEx::SetScale(float scale) {
    if (!mModel) return;
    mModel->SetLocalScale(glm::vec3(scale));
    if (CoroutineMgr::Instance && !springManagerExtends.empty())
        engine::Start(CoroutineMgr::Instance->Obj, RestartSprings(weak_from_this()));
}

void ModelViewEx::InitBlobShadow() {
    if (CoroutineMgr::Instance) engine::Start(CoroutineMgr::Instance->Obj, PutBlobShadow(weak_from_this()));
}

engine::Routine ModelViewEx::PutBlobShadow(std::weak_ptr<ModelViewEx> view) {
    co_await engine::NextFrame();
    const auto self = view.lock();
    if (!self || !self->mModelData || !self->mModel || self->mBlobShadow) co_return;
    if (!GameLogic::Instance || !GameLogic::Instance->Scene) co_return;
    // The player may have asked for other shadows meanwhile.
    if (!GameSetting::IsShowBlobShadow(self->mModelData->Obj().GetLayer())) co_return;
    self->mBlobShadow = TarvoScene::CreateBlobShadow(self->mModel, 1);
    self->EnableBlobShadow(self->mModelData->Obj().IsShow());
}

void ModelViewEx::DestroyBlobShadow() {
    if (mBlobShadow) engine::DestroyNow(mBlobShadow);
}

void ModelViewEx::EnableBlobShadow(bool show) {
    if (mBlobShadow) mBlobShadow->SetEnabled(show);
}

void ModelViewEx::EnableSprings() {
    for (const auto& springs : springManagerExtends) {
        if (!springs) continue;
        springs->SetEnabled(true);
        springs->Init();
    }
}

/// Restarts the springs a frame later, when the bones stand where the new size puts them.
engine::Routine ModelViewEx::RestartSprings(std::weak_ptr<ModelViewEx> view) {
    co_await engine::NextFrame();
    const auto self = view.lock();
    if (!self) co_return;
    for (const auto& springs : self->springManagerExtends)
        if (springs && springs->Enabled()) springs->Init();
}

void ModelViewEx::Hide(float alpha) {
    // Hiding moves the model far up and leaves it active. Hide(0.5) moves it, Hide(0.3) after that
    // changes nothing, and Hide(1) brings it back to its parent's origin. Without a model the call
    // is not remembered.
    if (!mModel || mIsHide == (alpha < 1)) return;
    mIsHide = alpha < 1;
    mModel->SetLocalPosition(mIsHide ? FarAway : glm::vec3(0));
}

void ModelViewEx::OnHideOrShowWeapon(const std::string& names) {
    if (!mModel) return;
    hideOrShowStr = names;
    // Only the first group is shown: sword,shield|bow switches the first two parts on and the bow
    // off. The text is kept for RemoveSelf, which shows them all again.
    bool isShown = true;
    for (const std::string& group : engine::Split(names, '|')) {
        for (const std::string& name : engine::Split(group, ','))
            if (const auto part = name.empty() ? nullptr : TTF::FindChildTransform(*mModel, name))
                part->SetActive(isShown);
        isShown = false;
    }
}

void ModelViewEx::HalfCollider() {
    if (!mModel) return;
    // Each call halves the radius again, from 0.4 to 0.2 to 0.1, so it belongs once to each model.
    for (const auto& capsule : mModel->GetAllBelow<engine::CapsuleCollider>(engine::Search::All))
        capsule->radius *= 0.5f;
}

std::uint64_t ModelViewEx::AddEffect(int effectId, std::optional<glm::vec3> position, float speed, float scale) {
    const auto mount = [view = weak_from_this()](int point) {
        const auto self = view.lock();
        return self ? self->GetMountPointDefault(point) : nullptr;
    };
    // Needs mModelData, so no effect may be added after RemoveSelf, which ends those whose ids are
    // noted below.
    const glm::vec3 direction = mModelData->Obj().GetNextDirection();
    const std::uint64_t id = EffectManager::Instance().CreateEffect(effectId, mount, direction, position, speed, scale);
    if (id != Effect::INVALID_ID) mEffects.push_back(id);
    return id;
}

// The end.

void ModelViewEx::PlayFadeOutAnimationAndRemove(int dieAnimation) {
    const std::weak_ptr<ObjBaseEx> object = mModelData->Obj().weak_from_this();
    // -1 removes the object at once, 0 dissolves the model, 1 lets it sink, and other numbers
    // leave everything as it is. Without a model there is nothing to dissolve or sink, so the
    // object goes immediately.
    if (dieAnimation == -1 || (!mModel && (dieAnimation == 0 || dieAnimation == 1))) return RemoveOnly(object.lock());
    if (dieAnimation == 0) mMaterials->Dissolve([object] { RemoveOnly(object.lock()); });
    // A second request while it sinks must not start another routine, which would lower the node
    // twice in a frame.
    if (dieAnimation != 1 || mSinking.IsRunning()) return;
    mModel->SetLayerBelow(GAMELAYER::Number(GAMELAYER::Default), GAMELAYER::EffectMask);
    if (CoroutineMgr::Instance) mSinking = engine::Start(CoroutineMgr::Instance->Obj, MoveDownAndRemove(object));
}

/// Removes the object once it has sunk, and at once when it is revived meanwhile.
engine::Routine ModelViewEx::MoveDownAndRemove(std::weak_ptr<ObjBaseEx> object) {
    for (float time = 0; time < SinkSeconds; co_await engine::NextFrame()) {
        const auto dying = object.lock();
        if (!dying || dying->GetObjState() != ObjState::Dieing) break;
        time += engine::Time().delta;
        const engine::Ref<engine::Node> root = dying->ObjTransform();
        // The step grows with time: after 1.15 of the 2.3 seconds one frame lowers the node by
        // 0.5.
        if (root) root->SetLocalPosition(root->LocalPosition() - glm::vec3(0, time / SinkSeconds, 0));
    }
    RemoveOnly(object.lock());
}

void ModelViewEx::CancelFadeOut() {
    mMaterials->StopDissolving();
    // Sinking moved the model to the default layer, dissolving did not, so only a stopped sinking
    // has layers to set back.
    if (!mSinking.IsRunning()) return;
    mSinking.Stop();
    const engine::Ref<engine::Node> root = mModelData->Obj().ObjTransform();
    root->SetLayerBelow(root->Layer(), GAMELAYER::EffectMask);
}

void ModelViewEx::CreateRagdoll(int method, int hitFlyFlag) {
    // Bit 0 of the method asks for a ragdoll: 1 and 3 pass, 2 does not.
    if (!(method & 1) || hitFlyFlag <= 0 || !mModel) return;
    const std::string path = Resource::GetModelPath(mModelData->ModelName() + "Ragdoll");
    mRagdoll = LoadTicket(path, [this, path](const auto& asset) { PutRagdoll(path, asset); });
}

void ModelViewEx::PutRagdoll(const std::string& path, const std::shared_ptr<engine::Asset>& asset) {
    if (!asset) return Logger::Error("Load resource {0} failed.", path);
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) return Logger::Error("goTemp is null, BundleName:{0}", path);
    // Below the same parent, the model's local values put the ragdoll exactly in its place. The
    // model is switched off rather than destroyed, so mModel stays valid.
    const auto ragdoll = engine::Instantiate(source->Root(), mModel->Parent());
    ragdoll->SetLocalPosition(mModel->LocalPosition());
    ragdoll->SetLocalRotation(mModel->LocalRotation());
    ragdoll->SetLocalScale(mModel->LocalScale());
    mModel->SetActive(false);
}

}  // namespace client
