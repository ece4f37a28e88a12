#pragma once

#include <cstdint>
#include <vector>

#include "client/render/ShadowTest.h"
#include "engine/object/Component.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Renderer.h"

namespace client {

enum class Setting;

/// Names what throws shadows, for a shadow box that does not know the characters itself.
class IShdowBoxCaster {
public:
    virtual ~IShdowBoxCaster() = default;
    /// Cascade 0 is the shadow on the scene, 1 that on the renderers themselves. The bounds stand in the order of the
    /// renderers; with `testAABB` only those in sight count. False when there are none.
    virtual bool ShadowCascade(engine::Camera& camera, int cascade, bool& testAABB,
                               std::vector<engine::Ref<engine::Renderer>>& renderers,
                               std::vector<engine::Bounds>& bounds) = 0;
    virtual void EnablePerObjShadow(engine::Renderer& renderer) = 0;
    virtual void DisablePerObjShadow(engine::Renderer& renderer) = 0;
};

/// The shadows of the characters. Before each camera it fits a box of light around them, marks them with bits of their
/// rendering-layer masks, and tells the camera's CustomShadowData; the passes draw the maps from that.
class ShadowBox : public engine::Component {
public:
    static inline engine::Ref<ShadowBox> instance;
    /// On in the materials of those who throw a finer shadow on themselves, while a camera draws them.
    static constexpr const char* SelfShadowKeyword = "_PEROBJECT_SHADOW";

    /// The renderers of characters, which throw their shadow wherever they are, and those of cut-scenes, which do so
    /// only in sight. Who is gone is forgotten.
    void AddCaster(engine::Renderer& renderer, bool testAABB = false);
    /// Renderers that also throw a finer shadow on themselves.
    void AddPerObjRenderers(engine::Renderer& renderer);
    void DelletPerObjRenderers(const engine::Renderer& renderer);

    /// Whether the camera draws the scene.
    static bool IsBaseCamera(const engine::Camera& camera);
    /// Whether shadows are drawn for it.
    bool ShadowCascade(const engine::Camera& camera) const { return IsBaseCamera(camera) || needUIRoleShadow; }

    /// Off: the renderers come from `shadowCasters` instead.
    bool skipCasters = true;
    std::vector<IShdowBoxCaster*> shadowCasters;
    /// Marks who throws a shadow on the scene, and who on itself: bits from 1 to 23.
    std::uint32_t renderingLayerMask = 1 << 1;
    std::uint32_t preObjMask = 1 << 2;
    /// Tells whether there is a finer shadow, as the setting has it.
    bool perOBjShadow = false;
    float shadowDistace = 0;
    int shadowQuality = 2;
    float DephtBias = 0, NormalBias = 0;
    /// Pixels of the finer map.
    int shadowResolution = 2048;
    /// Templates name it; the finer shadow fits itself to the characters.
    float PerObjectViewSize = 1;
    /// The models in windows throw shadows too.
    bool needUIRoleShadow = false;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Caster {
        engine::Ref<engine::Renderer> renderer;
        bool testAABB;
        /// The component that gave the caster; null for casters of our own lists.
        IShdowBoxCaster* source = nullptr;
    };

    void OnSetting(Setting what, float value);
    void BeginCamera(engine::Camera& camera);
    void EndCamera(engine::Camera& camera);
    /// Calls `visit(renderer, bounds, caster)` for all that may throw this shadow.
    template <class Visitor>
    void VisitCasters(engine::Camera& camera, int cascade, const Visitor& visit);
    void FitScene(engine::Camera& camera, engine::CustomShadowData& shadow);
    void FitPerObject(engine::Camera& camera, engine::CustomShadowData& shadow);

    std::vector<Caster> mCasters;
    std::vector<Caster> perObjRenderers;
    ShadowTest shadowTest;

    BOOST_DESCRIBE_CLASS(ShadowBox, (Component),
                         (skipCasters, renderingLayerMask, preObjMask, perOBjShadow, shadowDistace, shadowQuality,
                          DephtBias, NormalBias, shadowResolution, PerObjectViewSize, needUIRoleShadow),
                         (), ())
};

}  // namespace client
