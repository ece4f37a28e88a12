#include "engine/widget/UIWidgetBlend.h"

#include <algorithm>
#include <typeinfo>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/run/Clock.h"
#include "engine/widget/UIWidgetOffset.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {
namespace {

/// Exactly the base class: a size or a place to touch.
bool IsPlain(const Widget& widget) {
    return typeid(widget) == typeid(Widget);
}

}  // namespace

void UIWidgetBlend::OnInitWidgetList() {
    UnRegister();
    if (!mWidget) mWidget = GetNode().Get<Widget>();
    if (!mWidget) return;
    mWidget->onChange.Add(this, [this] { onRectChanged(); });

    for (Ref<Widget> widget : GetNode().GetAllBelow<Widget>(Search::All)) {
        if (IsPlain(*widget)) {
            uIRealWidgetList.push_back(widget);
            continue;
        }
        uIWidgetList.push_back(widget);
        Hook(*widget);
        // The widget itself finds its panel only when it is enabled.
        if (const Ref<WidgetPanel> panel = widget->GetNode().GetAbove<WidgetPanel>()) panels.insert(panel);
    }
    for (Ref<WidgetPanel> panel : GetNode().GetAllBelow<WidgetPanel>(Search::All)) panels.insert(panel);
    for (const Ref<WidgetPanel>& panel : panels)
        panel->onTransformChange.Add(this, [this](WidgetPanel& moved) { onTransformChange(moved); });
    uiInputList = GetNode().GetAllBelow<WidgetInput>(Search::All);
    for (const Ref<WidgetInput>& input : uiInputList) input->blend = this;
}

void UIWidgetBlend::UnRegister() {
    if (mWidget) mWidget->onChange.Remove(this);
    for (const Ref<Widget>& widget : uIWidgetList) Unhook(widget);
    for (const auto& [root, added] : addWidDic)
        for (const Ref<Widget>& widget : added.drawn) Unhook(widget);
    for (const Ref<WidgetInput>& input : uiInputList)
        if (input) input->blend = nullptr;
    for (const Ref<WidgetPanel>& panel : panels)
        if (panel) panel->onTransformChange.Remove(this);
    addWidDic.clear();
    uIRealWidgetList.clear();
    uIWidgetList.clear();
    uiInputList.clear();
    panels.clear();
}

void UIWidgetBlend::Hook(Widget& widget) {
    widget.onGeometryApplyTransform.Add(this, [this](Widget& bent, const glm::mat4& toPanel, bool generateNormals) {
        onGeometryApplyTransform(bent, toPanel, generateNormals);
    });
}

void UIWidgetBlend::Unhook(Ref<Widget> widget) {
    if (widget) widget->onGeometryApplyTransform.Remove(this);
}

void UIWidgetBlend::AddWid(Ref<Widget> wid) {
    if (!wid || addWidDic.contains(wid)) return;
    Added& added = addWidDic[wid];
    for (Ref<Widget> widget : wid->GetNode().GetAllBelow<Widget>(Search::All)) {
        (IsPlain(*widget) ? added.plain : added.drawn).push_back(widget);
        if (!IsPlain(*widget)) Hook(*widget);
    }
}

void UIWidgetBlend::RemoveWid(Ref<Widget> wid) {
    const auto entry = addWidDic.find(wid);
    if (entry == addWidDic.end()) return;
    for (const Ref<Widget>& widget : entry->second.drawn) {
        Unhook(widget);
        if (widget) widget->MarkAsChanged();
    }
    for (const auto* widgets : {&entry->second.drawn, &entry->second.plain})
        for (const Ref<Widget>& widget : *widgets)
            if (widget) widget->OnRefreshChildBox({});
    addWidDic.erase(entry);
}

void UIWidgetBlend::AddNeedBlendEffect(Ref<UIWidgetOffset> effect) {
    std::erase_if(uiEffects, [](const Ref<UIWidgetOffset>& known) { return !known; });
    if (std::find(uiEffects.begin(), uiEffects.end(), effect) == uiEffects.end()) uiEffects.push_back(effect);
}

WarpCorners UIWidgetBlend::Build(const glm::mat4& widgetToSpace, glm::vec2 unit) const {
    const glm::vec2 center(TransformPoint(widgetToSpace, glm::vec3(0)));
    const glm::vec2 size(TransformDirection(widgetToSpace, {mWidget->Width(), mWidget->Height(), 0}));
    WarpCorners corners = WarpCorners::Around(center, glm::abs(size));
    corners.OffsetLeftTop = corners.DefaultLeftTop + unit * leftTopOffest;
    corners.OffsetLeftBottom = corners.DefaultLeftBottom + unit * leftBottomOffest;
    corners.OffsetRightTop = corners.DefaultRightTop + unit * rightTopOffest;
    corners.OffsetRightBottom = corners.DefaultRightBottom + unit * rightBottomOffest;
    return corners;
}

void UIWidgetBlend::UpdateGeometry() {
    if (!mWidget || frame == Time().frame) return;
    frame = Time().frame;
    UIGeometryDict.clear();
    const glm::mat4& toWorld = mWidget->GetNode().WorldMatrix();
    mCorners = Build(toWorld, 0.01f * glm::vec2(TransformDirection(toWorld, {mWidget->Width(), mWidget->Height(), 0})));
}

WarpCorners UIWidgetBlend::CornersIn(const WidgetPanel& panel) const {
    return Build(panel.WorldToLocal() * mWidget->GetNode().WorldMatrix(),
                 0.01f * glm::vec2(mWidget->Width(), mWidget->Height()));
}

void UIWidgetBlend::onGeometryApplyTransform(Widget& widget, const glm::mat4& widgetToPanel, bool generateNormals) {
    const Ref<WidgetPanel> panel = widget.Panel();
    if (!panel || !mWidget) return;
    UpdateGeometry();
    const auto [known, isNew] = UIGeometryDict.try_emplace(panel);
    if (isNew) known->second = CornersIn(*panel);
    const WarpCorners& corners = known->second;
    widget.Geometry().ApplyTransform(
        widgetToPanel, [&](glm::vec3 vertex) { return corners.Bend(vertex); }, generateNormals);
    FollowWithCollider(widget, *panel, corners);
    for (const Ref<UIWidgetOffset>& effect : uiEffects)
        if (effect && effect->BackgroundWidget == widget) effect->OnRefreshUIEffect(mCorners);
    if (isNew) FollowWithPlainColliders(*panel, corners);
}

void UIWidgetBlend::FollowWithCollider(Widget& widget, const WidgetPanel& panel, const WarpCorners& corners) const {
    const Ref<BoxCollider> collider = widget.Collider();
    if (!collider) return;
    const Node& node = widget.GetNode();
    const glm::vec3 middle = node.ToWorld(widget.LocalMiddle());
    const glm::vec3 bent = corners.Bend(TransformPoint(panel.WorldToLocal(), middle));
    collider->center = node.ToLocal(panel.GetNode().ToWorld(bent));
}

void UIWidgetBlend::FollowWithPlainColliders(const WidgetPanel& panel, const WarpCorners& corners) const {
    const auto follow = [&](const std::vector<Ref<Widget>>& widgets) {
        for (const Ref<Widget>& widget : widgets)
            if (widget && widget->Panel() == panel) FollowWithCollider(*widget, panel, corners);
    };
    follow(uIRealWidgetList);
    for (const auto& [root, added] : addWidDic) follow(added.plain);
}

glm::vec3 UIWidgetBlend::BlendWorldPos(glm::vec3 worldPos) {
    UpdateGeometry();
    return mCorners.Bend(worldPos);
}

void UIWidgetBlend::onRectChanged() {
    std::set<Ref<WidgetPanel>> changed;
    for (const Ref<Widget>& widget : uIWidgetList)
        if (widget && widget->Panel()) changed.insert(widget->Panel());
    for (const Ref<WidgetPanel>& panel : changed) onTransformChange(*panel);
}

void UIWidgetBlend::onTransformChange(WidgetPanel& panel) {
    for (const Ref<Widget>& widget : panel.Widgets())
        if (widget) widget->MarkAsChanged();
    panel.RebuildAllDrawCalls();
}

}  // namespace engine
