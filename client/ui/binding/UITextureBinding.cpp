/*
 * Turns a bound path into the main texture of the WidgetTexture on the same object, which is
 * looked up once on construction.
 */
#include "client/ui/binding/UITextureBinding.h"

#include "client/core/Logger.h"
#include "client/ui/binding/LuaBindData.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

UITextureBinding::UITextureBinding(LuaBindData& node)
    : BaseBinding(node), mWidget(node.GetNode().Get<engine::WidgetTexture>()) {}

void UITextureBinding::DoChange(const ScriptScalar& value) {
    if (!mWidget) {
        Logger::Error("UITextureBinding obj is null");
        return LogNoComponent();
    }
    const std::string path = GetValueString(value);
    // Dropped before the path is checked, so an empty text or a single space also ends the earlier
    // load.
    mLoad = {};
    if (path.empty() || path == " ") return;
    // Not later: a cell that scrolls into view would show another entry's picture until then.
    mLoad = LoadTicket::Now(path, [this, &path](const std::shared_ptr<engine::Asset>& asset) {
        // `path` is a local held by reference, so this must run before DoChange returns.
        if (asset)
            mWidget->SetMainTexture(std::dynamic_pointer_cast<engine::Texture>(asset));
        else
            engine::LogError("res is null, Path:" + path);
    });
}

}  // namespace client
