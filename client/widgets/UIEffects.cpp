/*
 * Loads particle effects into windows and fits them to the screen, the drawing order and the panel
 * that clips them. A load hands its new node to RefeshEffect, which attaches, scales and stops it,
 * then leaves the order to the Sort of the subclass. A routine calls Play at the end of the frame,
 * if both nodes were active when the load came back. UIEffectInstance can also bend with the
 * column of a list.
 */
#include "client/widgets/UIEffects.h"

#include <algorithm>

#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/render/ChangeRenderQueue.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/widgets/CellWarp.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/render/ParticleSystem.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

using engine::Node;
using engine::ParticleSystem;
using engine::Ref;
using engine::Search;

namespace {

constexpr float LongestPrewarmedLife = 5;

/// How much narrower the screen is than the design.
float ScreenFactor() {
    // A 1440 by 1080 screen gives 1.33 / 1.78 = 0.75. The cap at 1 keeps effects at their design
    // size on wider screens.
    const glm::vec2 screen = engine::WidgetCamera::ScreenSize();
    return std::min(screen.x / screen.y / (UIEffect::designWidth / UIEffect::designHeight), 1.0f);
}

/// The warp of the column that the cell stands in, for a list that bends columns: null for a straight one. Else the
/// nearest warp above.
Ref<engine::UIWidgetBlend> FindWarp(const Node& node, Ref<LuaBindIndex> cell) {
    // The first list above that knows the cell decides, even with a null warp: a straight column
    // ends the search, and the effect does not bend with a warp farther up.
    for (Ref<Node> above = cell ? cell->GetNode().Parent() : nullptr; above; above = above->Parent())
        for (const auto& component : above->Components())
            if (const auto* list = engine::AsKind<CellWarp>(*component))
                if (const auto warp = list->WarpOfCell(cell->GetIndex())) return *warp;
    return node.GetAbove<engine::UIWidgetBlend>();
}

void Join(Ref<engine::UIWidgetBlend> warp, Ref<ChangeRenderQueue> effect) {
    if (warp) warp->AddNeedBlendEffect(effect);
}

}  // namespace

void UIEffect::OnStart() {
    if (!EffPath.empty()) Load("Effect_/" + EffPath, EffPath);
}

void UIEffect::Load(const std::string& path, const std::string& shownName) {
    mEffect.Load(path, shownName, [this](Ref<Node> go) {
        RefeshEffect(go);
        // Added after RefeshEffect, so that the clip gathers the materials owned by this instance
        // and sets its edge on those.
        if (isEffectNeedClip) go->Add<UIEffectClip>();
        if (GetNode().ActiveInHierarchy() && go->ActiveInHierarchy())
            engine::Start(Game::Instance, PlayOnceDrawn(this, go));
    });
}

void UIEffect::RefeshEffect(Ref<Node> go) {
    // The search for particle systems below starts at this node, so the instance must be its child
    // first.
    go->SetParent(GetNode(), engine::Keep::LocalPose);
    go->SetLocalPosition(PlaceOfEffect());
    go->SetLocalRotation({1, 0, 0, 0});
    go->SetLocalScale(glm::vec3(ChangeScale ? designWidth / widthMeishu : 1));
    const float screenFactor = ScreenFactor();
    for (const auto& system : GetNode().GetAllBelow<ParticleSystem>(Search::All)) Scale(*system, screenFactor);
    // Their queues and edges are those of this window alone.
    for (const auto& renderer : go->GetAllBelow<engine::Renderer>(Search::All))
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot) renderer->OwnMaterial(slot);
    Sort(*go);
}

void UIEffect::Scale(ParticleSystem& system, float screenFactor) const {
    if (ChangeScale) system.GetNode().SetLocalScale(glm::vec3(designWidth / widthMeishu));
    glm::vec2& lifetime = system.startLifetime;
    if (system.prewarm && std::max(lifetime.x, lifetime.y) > LongestPrewarmedLife) {
        // Each bound is capped by itself: a range of 3 to 8 seconds becomes 3 to 5.
        lifetime = glm::min(lifetime, LongestPrewarmedLife);
        Logger::Warn("特效的:{0}的startLifetime时间太长 ", EffPath);
    }
    const float factor = FollowsScreen(system) ? screenFactor : 1;
    // Multiplies the values in place, so a second pass over the same system would shrink it again:
    // 0.75 twice leaves 0.5625.
    system.startSize *= factor;
    system.shape.scale *= factor;
    system.lengthScale *= factor;
    system.velocityScale *= factor;
    system.Clear(false);
    system.Stop(false);
}

engine::Routine UIEffect::PlayOnceDrawn(Ref<UIEffect> effect, Ref<Node> go) {
    co_await engine::EndOfFrame();
    if (effect) effect->Play(go);
}

void UIEffect::Play(Ref<Node>) {
    for (const auto& system : GetNode().GetAllBelow<ParticleSystem>(Search::All)) system->Play(false);
}

void UIEffectLoad::LoadEffext(const std::string& effPath) {
    // Set even for an empty path, so that a later OnStart does not bring EffPath back.
    mIsTold = true;
    mEffect.Drop();
    // The effect is taken to be the first child, so nothing else may stand before it.
    if (GetNode().ChildCount() > 0) engine::Destroy(GetNode().Child(0));
    if (!effPath.empty() && effPath != " ") Load(effPath, effPath);
}

void UIEffectLoad::Sort(Node& go) {
    // Only Next can bend here. Under NONE no component is added, so BackgroundWidget and
    // isNeedBlend change nothing.
    if (BindType == UIEFFECTBINDTYPE::Next) {
        const auto queue = go.Add<ChangeRenderQueue>();
        queue->SetBackgroundWidget(BackgroundWidget);
        if (isNeedBlend) Join(GetNode().GetAbove<engine::UIWidgetBlend>(), queue);
    } else if (BindType == UIEFFECTBINDTYPE::Cur) {
        const auto queue = go.Add<ChangeRenderQueueEx>();
        queue->BackgroundWidget = BackgroundWidget;
        if (go.ActiveInHierarchy()) queue->RefleshRenderQueue();
    }
}

bool UIEffectInstance::FollowsScreen(const ParticleSystem& system) const {
    return system.scaling == engine::ParticleScaling::Local;
}

void UIEffectInstance::Sort(Node& go) {
    const auto queue = go.Add<ChangeRenderQueue>();
    queue->SetBackgroundWidget(BackgroundWidget);
    ChangeEffectBlend(queue);
    queue->forward = BindType == UIEFFECTBINDTYPE::Cur;
}

void UIEffectInstance::ChangeEffectBlend(Ref<ChangeRenderQueue> rq) {
    if (isNeedBlend) Join(FindWarp(GetNode(), bindIndex), rq);
}

void UIEffectInstance::Play(Ref<Node> go) {
    if (GetNode().ActiveInHierarchy()) {
        UIEffect::Play(go);
        if (isChangeLayer) GetNode().SetLayerBelow(GetNode().Layer());
    } else if (go) {
        // This node went inactive while the routine waited, so the effect is hidden instead of
        // played.
        go->SetActive(false);
    }
}

void UIEffectClip::OnStart() {
    panel = GetNode().GetAbove<engine::WidgetPanel>();
}

void UIEffectClip::OnEnable() {
    materials.clear();
    for (const auto& renderer : GetNode().GetAllBelow<engine::Renderer>(Search::All))
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
            if (const auto material = renderer->SharedMaterial(slot)) materials.push_back(material);
}

void UIEffectClip::OnFrame() {
    if (!panel) return;
    // Read anew in each frame, so that the edge follows a panel that moves or changes size.
    const auto edge = PanelEdge::Of(panel);
    for (const auto& material : materials) PanelEdge::Set(*material, edge);
}

}  // namespace client
