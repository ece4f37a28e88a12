/*
 * Brings an actor's model into its place and lets the animator of the place move it. LoadModel
 * asks for the model, OnModel receives it, Take swaps it for the old one, and in the story
 * LoadController follows; Finish then calls the waiting callback, also after a failure. That
 * callback marks the request as well: once mWaiting is replaced or cleared, a model that arrives
 * late is destroyed. Bind and UnBind move the place between its own parent and a named node
 * elsewhere.
 */
#include "client/story/TimelinePlayer.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "client/core/GameLayer.h"
#include "client/core/TTF.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjAnimator.h"
#include "client/render/ShadowBox.h"
#include "client/render/SpringBones.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/object/World.h"

namespace client {

using engine::Animator;
using engine::Node;
using engine::Ref;

void TimelinePlayer::OnEnable() {
    OnInitLayerWeight();
    if (const Ref<Animator> animator = GetNode().Get<Animator>()) OnInitAnimatorParam(*animator);
}

void TimelinePlayer::OnInitLayerWeight() {
    const Ref<Animator> animator = GetNode().Get<Animator>();
    if (!animator || !animator->Controller()) return;
    for (const char* layer : {"Face Layer", "mouth layer", "CG Layer"})
        animator->SetLayerWeight(animator->LayerIndex(layer), 1);
    for (const char* layer : {"Head Layer", "a", "e", "u", "o", "i"})
        animator->SetLayerWeight(animator->LayerIndex(layer), 0);
}

void TimelinePlayer::OnSetCgLayerWeight(float value) {
    const Ref<Animator> animator = GetNode().Active() ? GetNode().Get<Animator>() : nullptr;
    if (animator && animator->Controller()) animator->SetLayerWeight(animator->LayerIndex("CG Layer"), value);
}

int TimelinePlayer::ModelId() const {
    // "12" gives 12; an empty id gives 0, and LoadModel then loads nothing.
    return engine::ParseInt32(charModelID).value_or(0);
}

void TimelinePlayer::LoadModel(const std::string& modelInfo, bool isStory, std::function<void()> loaded) {
    // There is nothing to wait for: the callback runs at once, and a model that is already here
    // stays.
    if (modelInfo.empty() || ModelId() == 0) {
        isLoaded = true;
        return loaded();
    }
    const std::vector<std::string> fields = engine::Split(modelInfo, ',');
    // "Anna,,,,,,Model/Anna" has the name at 0, five empty parts at 1 to 5 and the controller at
    // 6. The check comes before any state changes, so after a throw an earlier request still
    // waits.
    if (fields.size() < 7) throw std::invalid_argument("The model of an actor needs seven fields: " + modelInfo);
    std::array<std::string, 5> meshes;
    std::copy_n(fields.begin() + 1, meshes.size(), meshes.begin());

    isLoaded = false;
    mWaiting = std::make_shared<std::function<void()>>(std::move(loaded));
    mController = {};
    // Watches the callback without owning it. It expires when another request, Finish or the end
    // of this object drops the callback, so a late answer doesn't touch an object that is gone.
    const std::weak_ptr request = mWaiting;
    const auto arrive = [=, this, controller = fields[6]](Ref<Node> model) {
        if (!request.expired()) return OnModel(model, controller, isStory);
        if (model) engine::DestroyNow(model);
    };
    ModelViewEx::BundleLoadModel(Resource::GetModelPath(fields[0]), meshes, GetNode(), arrive);
}

void TimelinePlayer::OnModel(Ref<Node> model, const std::string& controller, bool isStory) {
    if (!model) return Finish();
    Take(model);
    const Ref<Animator> own = GetNode().Get<Animator>(), animator = model->Get<Animator>();
    if (!own || !animator) return Finish();
    own->SetAvatar(animator->Avatar());
    // Without a controller neither animator is switched, and ParentAnim stays as it was.
    if (controller.empty()) return Finish();
    if (isStory) return LoadController(controller + ".controller");
    TakeOver(*animator);
    Finish();
}

void TimelinePlayer::Take(Ref<Node> model) {
    // Actors who ride on the old model change over to the new one.
    const auto riders =
        obj ? obj->GetAllBelow<TimelinePlayer>(engine::Search::All) : std::vector<Ref<TimelinePlayer>>();
    // Riders leave first, or they would be destroyed with the old model. That model goes before
    // they bind again, so their search by name can't find its nodes.
    for (const Ref<TimelinePlayer> rider : riders) rider->UnBind();
    if (obj) engine::DestroyNow(obj);
    obj = model;
    for (const Ref<TimelinePlayer> rider : riders) rider->Bind();
    for (const auto& springs : model->GetAllBelow<Ribbon::SpringManagerExtend>())
        springs->SetEnabled(isSpringManagerExtend);
    GetNode().SetLocalScale(glm::vec3(1));
    model->SetLocalPosition(glm::vec3(0));
    model->SetLocalRotation(glm::quat(1, 0, 0, 0));
    model->SetLocalScale(glm::vec3(1));
    model->SetLayerBelow(GAMELAYER::Timelinelayer);
    if (const auto shadows = ShadowBox::instance)
        for (const auto& renderer : model->GetAllBelow<engine::Renderer>(engine::Search::All))
            shadows->AddCaster(*renderer, true);
}

void TimelinePlayer::LoadController(const std::string& path) {
    mController = LoadTicket(path, [this, path](const std::shared_ptr<engine::Asset>& asset) {
        const auto controller = std::dynamic_pointer_cast<engine::AnimatorController>(asset);
        // The model may have gone meanwhile.
        const Ref<Animator> own = GetNode().Get<Animator>(), animator = obj ? obj->Get<Animator>() : nullptr;
        if (controller && own && animator) {
            own->SetController(controller);
            animator->SetController(controller);
            // Must come before the next line, which needs the mParentAnim set here.
            TakeOver(*animator);
            OnInitAnimatorParam(*mParentAnim);
            OnInitLayerWeight();
        } else if (!controller) {
            engine::LogError("LoadModelAnim resObj is null ; bundle:" + path);
        }
        Finish();
    });
}

// Both callers have checked that the place has an animator. The model's own one is switched off so
// that the two don't move the same bones.
void TimelinePlayer::TakeOver(Animator& model) {
    model.rootMotion = false;
    model.SetEnabled(false);
    mParentAnim = GetNode().Get<Animator>();
    mParentAnim->rootMotion = false;
    mParentAnim->SetEnabled(true);
}

// The callback leaves mWaiting before it runs, so it may call LoadModel again without losing the
// new callback.
void TimelinePlayer::Finish() {
    isLoaded = true;
    (*std::exchange(mWaiting, nullptr))();
}

void TimelinePlayer::Bind() {
    if (!bindGameObject || bindRootName.empty()) return;
    const Ref<Node> place = TTF::FindChildTransform(*bindGameObject, bindRootName);
    if (!place) return;
    // Kept from the first Bind on; a second one without UnBind would otherwise take the bound node
    // for the actor's home.
    if (!parent) parent = GetNode().Parent();
    Attach(place);
}

void TimelinePlayer::UnBind() {
    if (parent) Attach(parent);
}

void TimelinePlayer::Attach(Ref<Node> place) {
    GetNode().SetParent(place);
    GetNode().SetLocalPosition(glm::vec3(0));
    GetNode().SetLocalRotation(glm::quat(1, 0, 0, 0));
}

void TimelinePlayer::OnSetObjAnimatorState(bool state) {
    const Ref<Animator> animator = obj ? obj->Get<Animator>() : nullptr;
    if (!animator) return;
    const Ref<Animator> own = GetNode().Get<Animator>();
    // Idle starts at the progress of the place's animator, such as 0.4, and not at its beginning,
    // so the movement goes on without a jump in time.
    if (state && own && animator->Controller()) animator->Play("idle", 0, own->CurrentState(0).normalizedTime);
    animator->SetEnabled(state);
}

}  // namespace client
