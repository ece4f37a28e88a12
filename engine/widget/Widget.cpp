#include "engine/widget/Widget.h"

#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/widget/WarpCorners.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {
namespace {

/// The opacity below which a widget is not drawn.
constexpr float LeastAlpha = 0.001f;

/// Whether two matrices differ by more than the rounding of a moved panel.
bool Differs(const glm::mat4& a, const glm::mat4& b) {
    for (int column = 0; column < 4; ++column) {
        const glm::vec4 difference = glm::abs(a[column] - b[column]);
        const float most = std::max({difference.x, difference.y, difference.z});
        if (most > (column == 3 ? 0.01f : 0.00001f)) return true;
    }
    return false;
}

}  // namespace

void Widget::SetSize(int width, int height) {
    width = std::max(width, 0);
    height = std::max(height, 0);
    if (width == mWidth && height == mHeight) return;
    mWidth = width;
    mHeight = height;
    TakeSize();
}

void Widget::TakeSize() {
    MarkAsChanged();
    OnSizeChanged();
    if (autoResizeBoxCollider) ResizeCollider();
    onChange();
}

void Widget::SetDepth(int depth) {
    if (depth == mDepth) return;
    mDepth = depth;
    if (mPanel) mPanel->SortWidgets();
}

void Widget::SetColor(Color color) {
    if (color == mColor) return;
    mColor = color;
    MarkAsChanged();
}

void Widget::SetAlpha(float alpha) {
    mColor.a = alpha;
}

glm::vec2 OffsetOf(WidgetPivot pivot) {
    const int place = static_cast<int>(pivot);
    return {float(place % 3) * 0.5f, 1 - float(place / 3) * 0.5f};
}

void Widget::SetPivot(WidgetPivot pivot) {
    if (pivot == mPivot) return;
    const glm::vec2 before = PivotOffset();
    mPivot = pivot;
    const glm::vec2 step = (PivotOffset() - before) * glm::vec2(mWidth, mHeight);
    Node& node = GetNode();
    node.SetLocalPosition(node.LocalPosition() + node.LocalRotation() * (node.LocalScale() * glm::vec3(step, 0)));
    MarkAsChanged();
    if (autoResizeBoxCollider) ResizeCollider();
}

Rect Widget::LocalRect() const {
    const glm::vec2 offset = PivotOffset();
    return {-offset.x * float(mWidth), -offset.y * float(mHeight), float(mWidth), float(mHeight)};
}

std::array<glm::vec3, 4> Widget::LocalCorners() const {
    const Rect rect = LocalRect();
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    return {glm::vec3(rect.x, rect.y, 0), {rect.x, top, 0}, {right, top, 0}, {right, rect.y, 0}};
}

glm::vec4 Widget::AnchoredSides() const {
    const glm::vec3 position = GetNode().LocalPosition(), scale = GetNode().LocalScale();
    const Rect rect = LocalRect();
    return {position.x + rect.x * scale.x, position.y + rect.y * scale.y, position.x + (rect.x + rect.width) * scale.x,
            position.y + (rect.y + rect.height) * scale.y};
}

void Widget::ApplySides(glm::vec4 sides) {
    const glm::vec3 scale = GetNode().LocalScale();
    if (scale.x == 0 || scale.y == 0) return;
    SetSize(int(std::lround((sides.z - sides.x) / scale.x)), int(std::lround((sides.w - sides.y) / scale.y)));
    const glm::vec2 offset = PivotOffset();
    GetNode().SetLocalPosition({sides.x + (sides.z - sides.x) * offset.x, sides.y + (sides.w - sides.y) * offset.y,
                                GetNode().LocalPosition().z});
}

void Widget::OnEnable() {
    WidgetRect::OnEnable();
    MarkAsChanged();
}

void Widget::OnStart() {
    if (autoResizeBoxCollider) ResizeCollider();
}

void Widget::OnEdited() {
    mWidth = std::max(mWidth, 0);
    mHeight = std::max(mHeight, 0);
    TakeSize();
    if (mPanel) mPanel->SortWidgets();
    WidgetRect::OnEdited();
}

void Widget::OnDisable() {
    LeavePanel();
}

void Widget::ParentHasChanged() {
    WidgetRect::ParentHasChanged();
    const Ref<WidgetPanel> panel = GetNode().GetAbove<WidgetPanel>();
    if (panel == mPanel || !IsRunning()) return;
    LeavePanel();
    mPanel = panel;
    if (panel) panel->Join(*this);
    MarkAsChanged();
}

void Widget::LeavePanel() {
    if (mPanel) mPanel->Leave(*this);
    mPanel = nullptr;
    mDrawCall = nullptr;
    mIsVisible = false;
    mGeometry.Clear();
    mToPanel = glm::mat4(0);
    mPoseVersion = 0;
}

bool Widget::UpdateTransform(const glm::mat4& worldToPanel, bool panelMoved) {
    const unsigned pose = GetNode().PoseVersion();
    if (pose == mPoseVersion && !panelMoved) return false;
    mPoseVersion = pose;
    const glm::mat4 toPanel = worldToPanel * GetNode().WorldMatrix();
    if (!Differs(toPanel, mToPanel)) return false;
    mToPanel = toPanel;
    return true;
}

bool Widget::UpdateGeometry(const WidgetPanel& panel, bool moved) {
    const float alpha = FinalAlpha();
    mIsVisible = alpha > LeastAlpha;
    const bool hadVertices = mGeometry.HasVertices();
    if (mChanged || alpha != mShownAlpha || IsGeometryOld()) {
        mChanged = false;
        mShownAlpha = alpha;
        mGeometry.Clear();
        if (mIsVisible) OnFill(mGeometry, {mColor.r, mColor.g, mColor.b, alpha});
    } else if (!moved) {
        return false;
    }
    if (!mGeometry.vertices.empty()) {
        if (onGeometryApplyTransform.IsEmpty())
            mGeometry.ApplyTransform(mToPanel, panel.generateNormals);
        else
            onGeometryApplyTransform(*this, mToPanel, panel.generateNormals);
    }
    return hadVertices || mGeometry.HasVertices();
}

Ref<BoxCollider> Widget::Collider() {
    if (!mCollider) mCollider = GetNode().Get<BoxCollider>();
    return mCollider;
}

void Widget::ResizeCollider() {
    const Ref<BoxCollider> collider = Collider();
    if (!collider) return;
    collider->center = LocalMiddle();
    collider->size = {mWidth, mHeight, 0};
}

glm::vec3 Widget::LocalMiddle() const {
    return {(glm::vec2(0.5f) - PivotOffset()) * glm::vec2(mWidth, mHeight), 0};
}

void Widget::OnRefreshChildBox(const WarpCorners& corners) {
    const Ref<BoxCollider> collider = Collider();
    if (collider) collider->center = GetNode().ToLocal(corners.Bend(GetNode().ToWorld(LocalMiddle())));
}

void Widget::DescribeProperties(PropertyList<Widget>& list) {
    list.Add<&Widget::Width, &Widget::SetWidth>("width");
    list.Add<&Widget::Height, &Widget::SetHeight>("height");
    list.Add<&Widget::Depth, &Widget::SetDepth>("depth");
    list.Add<&Widget::GetColor, &Widget::SetColor>("color");
    list.Add<&Widget::Alpha, &Widget::SetAlpha>("alpha");
    list.Add<&Widget::Pivot, &Widget::SetPivot>("pivot");
}

}  // namespace engine
