#pragma once

#include "client/resources/LoadTicket.h"
#include "client/ui/binding/BaseBinding.h"

namespace engine {
class WidgetTexture;
}

namespace client {

/// Shows a picture by its path ("Texture"), and holds its load as long as it is the one that is wanted. The widget
/// keeps what it shows, whatever becomes of the load.
class UITextureBinding : public BaseBinding {
public:
    explicit UITextureBinding(LuaBindData& node);

    void DoChange(const ScriptScalar& value) override;
    std::string ClassName() const override { return "UITextureBinding"; }

private:
    engine::Ref<engine::WidgetTexture> mWidget;
    LoadTicket mLoad;
};

}  // namespace client
