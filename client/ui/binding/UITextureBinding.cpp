#include "client/ui/binding/UITextureBinding.h"

#include "client/core/Logger.h"
#include "client/resources/MBundleManager.h"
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
        return LogPlace();
    }
    const std::string path = GetValueString(value);
    const int change = ++mChange;
    Release();
    if (path.empty() || path == " ") return;
    const auto load = [weak = weak_from_this(), path, change](const std::shared_ptr<engine::Asset>& asset) {
        const auto self = std::static_pointer_cast<UITextureBinding>(weak.lock());
        if (self && self->mChange == change)
            self->OnLoaded(path, asset);
        else
            MBundleManager::Instace->Unload(path);
    };
    MBundleManager::Instace->LoadSync(path, load);
}

void UITextureBinding::OnLoaded(const std::string& path, const std::shared_ptr<engine::Asset>& asset) {
    mHeldPath = path;
    if (!asset)
        engine::LogError("res is null, Path:" + path);
    else if (mWidget)
        mWidget->SetMainTexture(std::dynamic_pointer_cast<engine::Texture>(asset));
}

void UITextureBinding::Release() {
    if (!mHeldPath.empty() && MBundleManager::Instace) MBundleManager::Instace->Unload(mHeldPath);
    mHeldPath.clear();
}

}  // namespace client
