/*
 * Shows one row of full-screen pictures and effects at a time. Show ends the previous one, loads
 * the pictures at once and the effects through callbacks, and turns the row's Display text into
 * timed steps. OnFrame advances the clock, applies the steps that have begun and finishes those
 * that are over, until LastTime leads to End. `data` is set exactly while something shows, and
 * OnFrame and End do nothing without it. Whatever a step changes outside this node, the game's
 * time or the camera, is given back by Finish, on whichever way the show ends.
 */
#include "client/fight/FightTextureShow.h"

#include <algorithm>
#include <utility>

#include "client/camera/CameraManager.h"
#include "client/core/TimeScaleMgr.h"
#include "client/field/RoundFightCamera.h"
#include "client/lua/LuaCall.h"
#include "client/render/ChangeRenderQueue.h"
#include "client/render/MaterialAnimations.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/tables/Table.h"
#include "client/tables/TableText.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/ParticleSystem.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {
namespace {

/// For which screen authors place the pictures.
constexpr glm::vec2 AuthorScreen{1920, 1080};

// Table rows hold these numbers, so the order is fixed. EFFECT1 to EFFECT3 must stay neighbours:
// Apply subtracts EFFECT1 to get the place in mEffects, so EFFECT2 gives 1.
enum OperationObjType { TEXTURE, EFFECT1, EFFECT2, EFFECT3, TEXTURE1, OperationCount };

/// With children, and without beginning anew.
void Advance(engine::ParticleSystem& system, float seconds) {
    system.Simulate(seconds, true, false);
}

}  // namespace

void FightTextureShow::OnCreate() {
    RoundFightCamera::onClose.Add(this, [this] { Reset(); });
}

void FightTextureShow::OnDestroy() {
    // The handler captures `this`, so it must not outlive the component.
    RoundFightCamera::onClose.Remove(this);
}

void FightTextureShow::Show(std::shared_ptr<const FightTextureRecord> row, const std::string& TextureName) {
    End();
    // "a|b" replaces both pictures, "|b" only the second and "a" only the first. With three parts
    // the second comes from the row. names[0] is read unchecked, so SplitText has to return a part
    // even for empty text.
    const auto names = SplitText(TextureName, '|');
    const std::string first(names[0].empty() ? std::string_view(row->Icon) : names[0]);
    const std::string second(names.size() == 2 && !names[1].empty() ? names[1] : std::string_view(row->Icon1));
    // Must be set before the check of IsRunning below, since End does nothing without it and would
    // leave the node on.
    data = row;
    time = 0;
    TextureUvUpdate::SetShowTime(0);
    // Steps of the show before may have left another scale or alpha on the pictures.
    for (const auto& picture : {texture, texture1}) {
        picture->GetNode().SetLocalScale(glm::vec3(1));
        picture->SetAlpha(1);
    }
    GetNode().SetActive(true);
    // In a hidden window it would never end, nor give back the time.
    if (!IsRunning()) return End();

    const bool hasPicture = LoadPicture(*texture, first);
    // The row decides whether there is a second picture at all: with an empty Icon1, a second name
    // in TextureName is not loaded.
    if (!row->Icon1.empty()) LoadPicture(*texture1, second);
    LoadEffect(0, row->Effect);
    LoadEffect(1, row->EffectExtra.first);
    LoadEffect(2, row->EffectExtra.second);
    // Comes after the pictures, because steps that start at 0 are applied right here and not with
    // the next frame.
    AddSteps(row->Display);
    // Depends on the first picture alone; a missing second one does not hold the scripts back.
    if (hasPicture) LuaCall::Do(LuaFunc::FightTextureLoadOver);
}

// Pictures and effects.

glm::vec2 FightTextureShow::WindowSize() const {
    // Without a panel the author's screen stands in, which makes all the factors for positions and
    // widths 1.
    const auto panel = GetNode().GetAbove<engine::WidgetPanel>();
    return panel ? panel->WindowSize() : AuthorScreen;
}

bool FightTextureShow::LoadPicture(engine::WidgetTexture& shown, const std::string& name) {
    const std::string path = "Texture/Card/" + name;
    std::shared_ptr<engine::Texture> picture;
    // The callback writes to locals by reference and `picture` is read right after, so this load
    // must be finished when Now returns.
    LoadTicket load = LoadTicket::Now(path, [&](const auto& asset) {
        if (!asset) engine::LogError("OnInitTexture resObj is null ; bundle:" + path);
        picture = std::dynamic_pointer_cast<engine::Texture>(asset);
    });
    // Also taken when the asset is there but is no texture. The widget is not touched in that
    // case.
    if (!picture) return false;
    OnAddTexture(path, std::move(load));
    shown.SetMainTexture(picture);
    const glm::ivec2 size = SizeOn(WindowSize());
    shown.SetSize(size.x, size.y);
    if (bg) bg->SetSize(size.x, size.y);
    return true;
}

// Keeps 16:9 and lets one side stick out. For 2400x1080, covering is 1920x1350 and the result
// 2400x1350; for 1024x768 the result is 1365x768, with the fraction dropped.
glm::ivec2 FightTextureShow::SizeOn(glm::vec2 screen) {
    // Multiplied first, so that no pixel is lost at the edge.
    const glm::vec2 covering = glm::vec2(screen.y, screen.x) * AuthorScreen / glm::vec2(AuthorScreen.y, AuthorScreen.x);
    return glm::max(screen, covering);
}

engine::Ref<engine::Node> FightTextureShow::OnGetEffectParent(int layer) const {
    switch (layer) {
        case FORWARD:
            return ForwardEffectRoot;
        case CENTRE:
            return EffectRoot;
        case BEHIND:
            return BehindEffectRoot;
        default:
            return nullptr;
    }
}

void FightTextureShow::LoadEffect(std::size_t place, const std::string& name) {
    if (name.empty()) return;
    const std::string path = "Effect_/Skill/" + name + ".prefab";
    // OnInitEffect reads `data`, so it must not run after the show has ended. That is why the
    // ticket lies in the slot, which End empties along with `data`.
    mEffects[place].load = LoadTicket(path, [=, this](const auto& asset) { OnInitEffect(place, asset, path); });
}

void FightTextureShow::OnInitEffect(std::size_t place, const std::shared_ptr<engine::Asset>& asset,
                                    const std::string& path) {
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) {
        const char* who = place == 0 ? "FightTextureShow" : "FightTextureShowEffectExtra";
        return engine::LogError(std::string(who) + " resObj is null ; bundle:" + path);
    }
    // A second ticket for the same path. The one in the slot goes with End, while this one keeps
    // the effect loaded for the next show, until Reset.
    if (!mLoadedEffects.contains(path)) mLoadedEffects[path] = LoadTicket(path);
    // An unknown layer gives a null root: the effect is then created without a parent and gets no
    // background widget.
    const engine::Ref<engine::Node> root = OnGetEffectParent(data->EffectLay[place]);
    const engine::Ref<engine::Node> node = engine::Instantiate(source->Root(), root);
    node->SetLocalPosition(glm::vec3(0));
    node->SetLocalScale(glm::vec3(1));
    // A first child named "1" is fitted to the width of the window: at 2400 its x scale becomes
    // 2400 / 1920 = 1.25, whatever it was before.
    if (node->ChildCount() > 0 && node->Child(0)->Name() == "1") {
        const glm::vec3 scale = node->Child(0)->LocalScale();
        node->Child(0)->SetLocalScale({WindowSize().x / AuthorScreen.x, scale.y, scale.z});
    }
    node->SetActive(true);
    mEffects[place].node = node;
    mEffects[place].particle = node->GetBelow<engine::ParticleSystem>(engine::Search::All);
    const auto order = node->Add<ChangeRenderQueue>();
    if (root) order->SetBackgroundWidget(root->Get<engine::Widget>());
    // Animators run by themselves and get the speed once, here. Particles are moved on by OnFrame
    // with the same factor.
    for (const auto& animator : node->GetAllBelow<engine::Animator>(engine::Search::All))
        animator->speed = TimeScaleMgr::Instance.GetTimeScaleExitTextureScale();
}

// Steps.

void FightTextureShow::AddSteps(const std::string& display) {
    for (const auto cell : SplitText(display, ';')) {
        // A ';' at the end of the text leaves an empty part, which is no error.
        if (cell.empty()) continue;
        const auto id = engine::ParseInt32(cell);
        const auto row = id ? Table::FightTextureAction.Get(*id) : nullptr;
        if (!row) {
            engine::LogError("FightTextureAction 配置文件不匹配，请检查是否同步完整!");
            continue;
        }
        // Apply uses this number as an index, so a row outside the range is dropped here.
        if (row->OperationType < 0 || row->OperationType >= OperationCount) continue;
        // Listed before it is applied, so that End finds it and can give back what it changed.
        actionList.push_back({row, row->StartTime == 0});
        if (row->StartTime == 0) Apply(*row);
    }
}

void FightTextureShow::Apply(const FightTextureActionRecord& step) {
    const float length = step.EndTime - step.StartTime;
    // From 1 to 3 seconds with parameters 0 to 10, time 1.5 gives a share of 0.25 and the value
    // 2.5. A step without length takes its end value at once, which also avoids dividing by zero.
    const float share = length == 0 ? 1 : std::clamp((time - step.StartTime) / length, 0.0f, 1.0f);
    const float value = step.StartParam + (step.EndParam - step.StartParam) * share;
    const auto type = static_cast<TextureActionType>(step.Type);
    if (type == TextureActionType::TimeStop) return TimeScaleMgr::Instance.SetFightTextureScale(0);
    if (type == TextureActionType::HideMainRole) {
        if (const auto cameras = CameraManager::Instance) cameras->CloseCurCamera(true);
        return;
    }
    const bool isPicture = step.OperationType == TEXTURE || step.OperationType == TEXTURE1;
    // For an effect this yields texture1, which is then not used: each use below asks isPicture
    // first.
    const auto picture = step.OperationType == TEXTURE ? texture : texture1;
    if (type == TextureActionType::Alpha) {
        if (isPicture) picture->SetAlpha(value);
        return;
    }
    // An effect may arrive at any time.
    const engine::Ref<engine::Node> target =
        isPicture ? &picture->GetNode() : mEffects[static_cast<std::size_t>(step.OperationType - EFFECT1)].node.Get();
    // While the effect is still loading, the step is tried again each frame until it ends. The
    // value comes from the time, so a late effect joins at the right point.
    if (!target) return;
    const glm::vec3 place = target->LocalPosition(), turn = target->LocalEuler();
    // Positions are written for the author's screen: 960 becomes 1200 in a window 2400 wide.
    const glm::vec2 unit = WindowSize() / AuthorScreen;
    if (type == TextureActionType::Zoom) target->SetLocalScale(glm::vec3(value));
    if (type == TextureActionType::PosX) target->SetLocalPosition({value * unit.x, place.y, place.z});
    if (type == TextureActionType::PosY) target->SetLocalPosition({place.x, value * unit.y, place.z});
    if (type == TextureActionType::Rotate) target->SetLocalEuler({turn.x, turn.y, value});
}

// The other types change only pictures and effects and simply keep their last value.
void FightTextureShow::Finish(const FightTextureActionRecord& step) {
    const auto type = static_cast<TextureActionType>(step.Type);
    if (type == TextureActionType::TimeStop) TimeScaleMgr::Instance.SetFightTextureScale(1);
    if (type == TextureActionType::HideMainRole && CameraManager::Instance)
        CameraManager::Instance->OpenCamera(RoundFightCamera::mCameraManagerName);
}

void FightTextureShow::OnFrame() {
    if (!data) return;
    // The stop made by a TimeStop step must not count here, or the time would not reach that
    // step's own end.
    const float passed = engine::Time().unscaledDelta * TimeScaleMgr::Instance.GetTimeScaleExitTextureScale();
    time += passed;
    TextureUvUpdate::SetShowTime(time);
    for (const ShownEffect& effect : mEffects)
        if (effect.particle) Advance(*effect.particle, passed);
    // Backwards, so that erasing an entry does not move those still to come. Of two steps that set
    // the same value, the one earlier in the list is applied last and wins.
    for (std::size_t i = actionList.size(); i-- > 0;) {
        Step& step = actionList[i];
        step.hasBegun = step.hasBegun || time >= step.data->StartTime;
        if (!step.hasBegun) continue;
        // Before the check of the end, so that even a step that a long frame jumps over is applied
        // once with its end value.
        Apply(*step.data);
        if (time < step.data->EndTime) continue;
        // `step` refers into the list and is no longer valid after the erase, so the row is held
        // separately.
        const auto ended = step.data;
        actionList.erase(actionList.begin() + static_cast<std::ptrdiff_t>(i));
        Finish(*ended);
    }
    if (time >= data->LastTime) End();
}

// The end.

void FightTextureShow::End() {
    // Cleared first: switching the node off below leads to OnDisable and back here, and that
    // second call must return at once.
    if (!std::exchange(data, nullptr)) return;
    // Covers all steps that are left, begun or not. The list is already empty while they finish.
    for (const Step& step : std::exchange(actionList, {})) Finish(*step.data);
    for (ShownEffect& effect : mEffects) {
        if (effect.node) ComplexObjectPool::Release(effect.node);
        effect = {};
    }
    // Only the widgets let go of the pictures. Their tickets stay in TextureDic until
    // OnReleaseTexture.
    for (const auto& picture : {texture, texture1})
        if (picture) picture->SetMainTexture(nullptr);
    GetNode().SetActive(false);
}

void FightTextureShow::Reset() {
    // The shown effects have to go before the tickets that keep them loaded.
    End();
    mLoadedEffects.clear();
}

}  // namespace client
