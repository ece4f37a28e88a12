#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/object/Asset.h"
#include "engine/object/Ref.h"

namespace engine {

class Node;

/// Callbacks of the toolkit into the application that uses it. Empty ones do nothing.
struct WidgetHooks {
    static WidgetHooks& Current();

    /// The text of a dictionary id, for a label on that node, if it has one.
    std::function<std::optional<std::string>(int id, Ref<Node> label)> localText;
    /// The name that stands in for the placeholder in texts.
    std::function<std::string()> playerName;
    /// Whether a name may hold a character.
    std::function<bool(char32_t character)> checkNameBox;
    /// Loads an asset by its name and calls `loaded` with it or with null, inside the call or later. Each load needs an
    /// unload.
    std::function<void(const std::string& path, std::function<void(std::shared_ptr<Asset>)> loaded)> load;
    std::function<void(const std::string& path)> unload;
    std::function<void(int soundId)> playSound;
    /// A touch of the UI begins or ends.
    std::function<void(bool isTouch)> showTouchEffect;
};

}  // namespace engine
