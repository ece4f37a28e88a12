#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <memory>
#include <string>

#include "client/resources/LoadTicket.h"
#include "engine/object/Component.h"

namespace engine {
class Widget;
}  // namespace engine

namespace client {

/// An area of a window whose content is a template of its own. The window loads it when it comes.
class UiLoadPrefab : public engine::Component {
public:
    /// The short path of the template.
    std::string luaPath;
    /// Where the content goes. Without one it is made, but placed nowhere.
    engine::Ref<engine::Node> dadRoot;
    /// Called when the content has been placed.
    std::function<void()> callBack;

    /// Loads the content. Works once, even when it failed.
    void LoadPrefab();
    void UnLoadBundle() { mLoad = {}; }
    /// Gives the content the present size of the area, if it wants it.
    void ScreenSizeChanged();

private:
    void OnLoaded(const std::shared_ptr<engine::Asset>& asset);
    void Fit(engine::Node& content);
    bool FollowArea();

    bool isLoaded = false;
    LoadTicket mLoad;
    /// The part of the content that follows the size of the area.
    engine::Ref<engine::Widget> TargetWidget;

    BOOST_DESCRIBE_CLASS(UiLoadPrefab, (Component), (luaPath, dadRoot, UnLoadBundle, ScreenSizeChanged), (), ())
};

}  // namespace client
