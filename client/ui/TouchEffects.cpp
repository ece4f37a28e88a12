/*
 * Shows a spark and a trail where a touch begins. Load makes the first spark and the trail, both
 * switched off. Show picks a spark through Take, puts both at the finger and plays them, and
 * Follow moves them for as long as mIsShowing is set. Without a spark, Show returns at once and
 * mIsShowing stays false, so Place is not reached before Load has set mRoot.
 */
#include "client/ui/TouchEffects.h"

#include <algorithm>

#include "client/render/ChangeRenderQueue.h"
#include "client/resources/MBundleManager.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/run/Clock.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetCamera.h"

namespace client {

using engine::Node;
using engine::Ref;
using engine::WidgetCamera;

namespace {

constexpr const char* SparkPath = "Effect_/UI/Effect_UI_jiemiandianji.prefab";
constexpr const char* TrailPath = "Effect_/UI/Effect_UI_jiemiantuowei_01.prefab";
/// Seconds after which a spark may be used again.
constexpr double SparkTime = 0.8;
constexpr std::size_t MostSparks = 8;

// Gives an empty Ref when the asset is no template. The result is read right after LoadSync, so
// the callback must have run by then.
Ref<Node> LoadEffect(const char* path, Ref<Node> root, Ref<engine::Widget> background) {
    Ref<Node> effect;
    MBundleManager::Instace->LoadSync(path, [&](const std::shared_ptr<engine::Asset>& asset) {
        const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
        if (!source) return engine::LogError("初始化点击、拖拽特效失败 " + std::string(path));
        effect = engine::Instantiate(source->Root(), root);
        effect->Add<ChangeRenderQueue>()->SetBackgroundWidget(background);
        effect->SetActive(false);
    });
    return effect;
}

std::vector<Ref<engine::ParticleSystem>> SystemsOf(Ref<Node> effect) {
    if (!effect) return {};
    return effect->GetAllBelow<engine::ParticleSystem>(engine::Search::All);
}

}  // namespace

void TouchEffects::Load(Ref<Node> root, Ref<engine::Widget> background) {
    if (!root || !MBundleManager::Instace) return;
    mRoot = root;
    if (const auto spark = LoadEffect(SparkPath, root, background)) mSparks = {{spark, engine::Time().Real()}};
    mTrail = LoadEffect(TrailPath, root, background);
}

// Needs at least one spark, as further ones are copied from the first. Sparks used at 10.0 and
// 10.3 are both busy at 10.5, so a third is made; at 10.9 the first has rested for 0.9 s and is
// taken again. With eight sparks, all busy, the one used longest ago starts over.
Ref<Node> TouchEffects::Take() {
    const double now = engine::Time().Real();
    auto spark = std::ranges::find_if(mSparks, [&](const Spark& used) { return now - used.lastUse > SparkTime; });
    if (spark == mSparks.end() && mSparks.size() < MostSparks)
        spark = mSparks.insert(spark, {engine::Instantiate(*mSparks.front().node, mRoot), now});
    else if (spark == mSparks.end())
        spark = std::ranges::min_element(mSparks, {}, &Spark::lastUse);
    spark->lastUse = now;
    return spark->node;
}

void TouchEffects::Show(bool isTouch) {
    if (mSparks.empty() || isTouch == mIsShowing) return;
    mIsShowing = isTouch;
    for (const auto& system : SystemsOf(mTrail)) system->loop = isTouch;
    if (!isTouch) return;
    mSpark = Take();
    // Placed before they are switched on, or they would start where the last touch was.
    if (WidgetCamera::TouchCount() > 0) Place(WidgetCamera::Touches().front().position);
    for (const Ref<Node>& effect : {mSpark, mTrail}) {
        if (effect) effect->SetActive(true);
        for (const auto& system : SystemsOf(effect)) system->Play(false);
    }
}

void TouchEffects::Follow() {
    if (mIsShowing) Place(WidgetCamera::LastEventPosition());
}

void TouchEffects::Place(glm::vec2 screenPoint) {
    glm::vec3 place = mRoot->ToLocal(WidgetCamera::MainCamera()->ScreenToWorld({screenPoint, 0}));
    // Keeps the effects in the plane of the root, whatever depth the camera gives.
    place.z = 0;
    for (const Ref<Node>& effect : {mSpark, mTrail})
        if (effect) effect->SetLocalPosition(place);
}

void TouchEffects::Close() {
    mIsShowing = false;
    if (mTrail) mTrail->SetActive(false);
    for (const Spark& spark : mSparks) spark.node->SetActive(false);
}

}  // namespace client
