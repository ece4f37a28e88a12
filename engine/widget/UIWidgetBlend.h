#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WarpCorners.h"

namespace engine {

class UIWidgetOffset;
class Widget;
class WidgetInput;
class WidgetPanel;

/// Bends all widgets below its own one into a free quadrilateral, with their colliders.
class UIWidgetBlend : public Component {
public:
    /// How far each corner moves, in hundredths of the blend widget's width and height.
    glm::vec2 leftTopOffest{0};
    glm::vec2 rightTopOffest{0};
    glm::vec2 leftBottomOffest{0};
    glm::vec2 rightBottomOffest{0};

    /// Takes hold of the present children. The warp shows in each when its geometry is next made.
    void OnInitWidgetList();
    void UnRegister();
    /// Takes hold of a widget that came later, with everything below it.
    void AddWid(Ref<Widget> wid);
    /// Lets go of such a widget, for example before its node goes back to a pool. Its geometry is made anew without the
    /// warp.
    void RemoveWid(Ref<Widget> wid);
    /// Effects that get the corners whenever their widget is bent. One that is destroyed leaves by itself.
    void AddNeedBlendEffect(Ref<UIWidgetOffset> effect);
    void RemoveNeedBlendEffect(Ref<UIWidgetOffset> effect) { std::erase(uiEffects, effect); }

    glm::vec3 BlendWorldPos(glm::vec3 worldPos);

protected:
    void OnEnable() override { OnInitWidgetList(); }
    void OnDisable() override { UnRegister(); }

private:
    struct Added {
        std::vector<Ref<Widget>> plain;
        std::vector<Ref<Widget>> drawn;
    };

    void onGeometryApplyTransform(Widget& widget, const glm::mat4& widgetToPanel, bool generateNormals);
    void onRectChanged();
    void onTransformChange(WidgetPanel& panel);
    void Hook(Widget& widget);
    void Unhook(Ref<Widget> widget);
    /// The corners in the world, worked out once a frame.
    void UpdateGeometry();
    WarpCorners CornersIn(const WidgetPanel& panel) const;
    /// The rectangle of the blend widget in a space, and the corners moved by the offsets times `unit`.
    WarpCorners Build(const glm::mat4& widgetToSpace, glm::vec2 unit) const;
    /// The collider stands where the widget is shown.
    void FollowWithCollider(Widget& widget, const WidgetPanel& panel, const WarpCorners& corners) const;
    void FollowWithPlainColliders(const WidgetPanel& panel, const WarpCorners& corners) const;

    Ref<Widget> mWidget;
    std::vector<Ref<Widget>> uIWidgetList;
    std::vector<Ref<WidgetInput>> uiInputList;
    /// Widgets that draw nothing: only their colliders follow.
    std::vector<Ref<Widget>> uIRealWidgetList;
    std::map<Ref<Widget>, Added> addWidDic;
    std::set<Ref<WidgetPanel>> panels;
    std::vector<Ref<UIWidgetOffset>> uiEffects;
    WarpCorners mCorners;
    /// The corners in the space of each panel, for the present frame.
    std::map<Ref<WidgetPanel>, WarpCorners> UIGeometryDict;
    std::uint64_t frame = UINT64_MAX;

    BOOST_DESCRIBE_CLASS(UIWidgetBlend, (Component),
                         (leftTopOffest, rightTopOffest, leftBottomOffest, rightBottomOffest, OnInitWidgetList), (),
                         (mWidget))
};

}  // namespace engine
