#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/widgets/WantedLoad.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class Material;
class ParticleSystem;
class Widget;
class WidgetPanel;
}  // namespace engine

namespace client {

class ChangeRenderQueue;
class LuaBindIndex;

/// The place of an effect in the drawing order. UIEffectLoad draws Next right after its widget, Cur there on a
/// rendering layer of its own, and NONE as its materials say. UIEffectInstance draws Cur right before its widget, and
/// all others right after it.
enum class UIEFFECTBINDTYPE { NONE, Cur, Next };
BOOST_DESCRIBE_ENUM(UIEFFECTBINDTYPE, NONE, Cur, Next)

/// An effect in a window, drawn in step with one widget. Particles that are large on a wide screen are smaller on a
/// narrow one. It begins once the window with it was drawn.
class UIEffect : public engine::Component {
public:
    static constexpr float widthMeishu = 1920, designWidth = 1920, designHeight = 1080;

    UIEFFECTBINDTYPE BindType = UIEFFECTBINDTYPE::NONE;
    engine::Ref<engine::Widget> BackgroundWidget;
    /// The effect that shows at first, by its path below "Effect_/".
    std::string EffPath;
    /// Keeps the design's size whatever scales the template has.
    bool ChangeScale = false;
    /// Clips the effect at the edge of its panel.
    bool isEffectNeedClip = false;
    /// Bends the effect with the widgets around it.
    bool isNeedBlend = false;

    /// Takes a new instance: places, scales and sorts it. It stands still until it is played.
    void RefeshEffect(engine::Ref<engine::Node> go);

protected:
    void OnStart() override;
    void Load(const std::string& path, const std::string& shownName);
    virtual glm::vec3 PlaceOfEffect() const { return glm::vec3(0); }
    virtual bool FollowsScreen(const engine::ParticleSystem&) const { return true; }
    virtual void Sort(engine::Node& go) = 0;
    virtual void Play(engine::Ref<engine::Node> go);

    WantedLoad mEffect{"UIEffectInstance resObj is null ; bundle:", "UIEffectInstance goRes is null ; bundle:"};

private:
    void Scale(engine::ParticleSystem& system, float screenFactor) const;
    static engine::Routine PlayOnceDrawn(engine::Ref<UIEffect> effect, engine::Ref<engine::Node> go);

    BOOST_DESCRIBE_CLASS(UIEffect, (Component),
                         (BindType, BackgroundWidget, EffPath, ChangeScale, isEffectNeedClip, isNeedBlend), (), ())
};

/// Shows any effect that it is told to.
class UIEffectLoad : public UIEffect {
public:
    /// Shows another effect, by its whole path. An empty path and " " only remove the present one.
    void LoadEffext(const std::string& effPath);

protected:
    /// Keeps an effect that the scripts asked for before the start.
    void OnStart() override {
        if (!mIsTold) UIEffect::OnStart();
    }
    void Sort(engine::Node& go) override;

private:
    bool mIsTold = false;

    BOOST_DESCRIBE_CLASS(UIEffectLoad, (UIEffect), (LoadEffext), (), ())
};

/// The effect of one place, such as the cell of a list.
class UIEffectInstance : public UIEffect {
public:
    /// The list cell that it stands in.
    engine::Ref<LuaBindIndex> bindIndex;
    /// Puts all nodes of the effect on the layer of this one.
    bool isChangeLayer = false;
    glm::vec3 CenterPosition{0};

    /// Bends the effect with its column of a list, or else with the nearest warp above.
    void ChangeEffectBlend(engine::Ref<ChangeRenderQueue> rq);

protected:
    glm::vec3 PlaceOfEffect() const override { return CenterPosition; }
    bool FollowsScreen(const engine::ParticleSystem& system) const override;
    void Sort(engine::Node& go) override;
    void Play(engine::Ref<engine::Node> go) override;

private:
    BOOST_DESCRIBE_CLASS(UIEffectInstance, (UIEffect), (bindIndex, isChangeLayer, CenterPosition), (), ())
};

/// Ends the effect below it at the edge of its panel, in shaders that know "_UICLIP".
class UIEffectClip : public engine::Component {
protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;

private:
    std::vector<std::shared_ptr<engine::Material>> materials;
    engine::Ref<engine::WidgetPanel> panel;

    BOOST_DESCRIBE_CLASS(UIEffectClip, (Component), (), (), ())
};

}  // namespace client
