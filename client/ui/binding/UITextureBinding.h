#pragma once

#include "client/ui/binding/BaseBinding.h"

namespace engine {
class Asset;
class WidgetTexture;
}  // namespace engine

namespace client {

/// Shows a picture by its path ("Texture"), and holds its load as long as it is the one that is wanted. The widget
/// keeps what it shows, whatever becomes of the load.
class UITextureBinding : public BaseBinding {
public:
    explicit UITextureBinding(LuaBindData& node);
    ~UITextureBinding() override { Release(); }

    void DoChange(const ScriptScalar& value) override;
    std::string ClassName() const override { return "UITextureBinding"; }

private:
    void OnLoaded(const std::string& path, const std::shared_ptr<engine::Asset>& asset);
    void Release();

    engine::Ref<engine::WidgetTexture> mWidget;
    /// Counts the changes: what was asked for before the last one is not wanted any more.
    int mChange = 0;
    std::string mHeldPath;
};

}  // namespace client
