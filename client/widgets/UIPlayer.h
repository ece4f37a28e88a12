#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/lua/ProxyLuaCall.h"
#include "client/render/CustomForward.h"
#include "client/widgets/WantedLoad.h"
#include "engine/widget/UIWidgetOffset.h"

namespace engine {
class Renderer;
class WidgetTexture;
}  // namespace engine

namespace client {

/// A 3D model in a window, between the widgets under it and those over it. Scripts make it whenever this is enabled:
/// they get an id for it, and it is gone when this is disabled.
class UIPlayer : public engine::UIWidgetOffset, public ICustomForward {
public:
    /// Given to the scripts beside the id.
    int Index = -1;
    /// The post effects cover the model too.
    bool enableFinalPost = false;
    /// The model stands right over it. It is hardly seen itself.
    engine::Ref<engine::WidgetTexture> UITexture;
    /// The model is seen in the perspective of a camera of its own, with the values below.
    bool overrideCamera = false;
    /// The object, this one or one below it, that carries what CreateObj loads, and where that stands there.
    std::string rootName;
    glm::vec3 WeaponRootoffset{0};
    /// The field of view in degrees.
    float fov = 60;
    float nearClipPlane = 0.1f, farClipPlane = 20;
    /// Moves the picture; see AddForwardsSettings.
    glm::vec4 offset{0};

    /// Shows a model without asking the scripts, in place of the one before.
    void CreateObj(const std::string& path);
    /// The parent itself or the first of that name below it.
    static engine::Ref<engine::Node> FindHideChildObject(engine::Node& parent, const std::string& childName);
    std::uint64_t GetObjID() const { return objID; }
    const std::string& GetLuaFunctionName() const { return mLuaFunctionName; }

    bool IsActive(const engine::Camera& camera) const override;
    bool ClearDepth() const override { return true; }
    bool ResetDepth() const override { return true; }
    int Layering() const override;
    int LayeringOffset() const override { return 1; }
    bool EnablePost() const override { return enableFinalPost; }
    bool OverrideCamera(AddForwardsSettings& settings) const override;

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRender(const std::shared_ptr<engine::Material>& material, int layer) override;
    void OnRefreshSelf() override;
    void OnResetSelf() override;

private:
    void SetMask(int layer);

    std::string mLuaFunctionName = "EngineCallLuaForPlayer.InitPlayerForUI";
    std::uint64_t objID = 0;
    std::vector<engine::Ref<engine::Renderer>> renders;
    ProxyLuaCall mLuaFunction;
    WantedLoad mModel{"CreateObj resObj is null ; bundle:", "CreateObj GameObject is null ; bundle:"};

    BOOST_DESCRIBE_CLASS(UIPlayer, (UIWidgetOffset),
                         (Index, enableFinalPost, UITexture, overrideCamera, rootName, WeaponRootoffset, fov,
                          nearClipPlane, farClipPlane, offset, CreateObj),
                         (), (mLuaFunctionName))
};

}  // namespace client
