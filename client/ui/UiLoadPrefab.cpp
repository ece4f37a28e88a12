/*
 * Fills an area of a window with a template of its own. LoadPrefab loads it, OnLoaded makes the
 * copy and announces it through onWindowBuilt like a window, and Fit ties its size to the area.
 * ScreenSizeChanged later repeats only the sizing.
 */
#include "client/ui/UiLoadPrefab.h"

#include "client/core/Logger.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/fit/LoadPrefabSize.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/widget/Widget.h"

namespace client {

using engine::Node;
using engine::Ref;

void UiLoadPrefab::LoadPrefab() {
    if (std::exchange(isLoaded, true)) return;
    if (luaPath.empty()) return Logger::Error("{0} UiLoadPrefab path is nil ", GetNode().Path());
    try {
        mLoad = LoadTicket::Now(luaPath, [this](const auto& asset) { OnLoaded(asset); });
    } catch (...) {
        // The rest of the window still comes.
        Logger::Error("{0}", engine::CaughtText());
    }
}

void UiLoadPrefab::OnLoaded(const std::shared_ptr<engine::Asset>& asset) {
    if (!asset) return Logger::Error("{0}, resObj is null", luaPath);
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) return Logger::Error("{0}, goRes is null", luaPath);
    // Without a dadRoot the copy gets its texts but no parent, and neither Fit nor callBack
    // follows.
    const Ref<Node> content = dadRoot ? UIRootLua::PutUp(*source, dadRoot, glm::vec3(0), glm::quat(1, 0, 0, 0))
                                      : engine::Instantiate(source->Root(), nullptr, UIRootLua::InitDictionaryLable);
    UIRootLua::onWindowBuilt(*content);
    if (dadRoot) Fit(*content);
}

void UiLoadPrefab::Fit(Node& content) {
    if (const auto size = content.Get<LoadPrefabSize>()) {
        // Content that names no widget to resize falls back to the area's own.
        if (!size->Content) size->Content = GetNode().Get<engine::Widget>();
        TargetWidget = size->Content;
        if (FollowArea()) UIRootLua::ResolutionFix(content);
    }
    if (callBack) callBack();
}

bool UiLoadPrefab::FollowArea() {
    const auto area = GetNode().Get<engine::Widget>();
    if (!TargetWidget || !area) return false;
    // The anchors come first, or the size copied below would be the one from before the screen
    // changed.
    area->ResetAndUpdateAnchors();
    TargetWidget->SetSize(area->Width(), area->Height());
    return true;
}

void UiLoadPrefab::ScreenSizeChanged() {
    if (FollowArea()) UIRootLua::ResolutionFix(TargetWidget->GetNode());
}

}  // namespace client
