#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

class Game;
class IManager;

/// Where the root object calls the parts of the client above it, in the order in which that happens. Each part
/// registers its own at start-up, `GameSteps::Set(GameStep::Objects, [](Game&) { … })`; a step that nobody registered
/// does nothing.
enum class GameStep {
    // While the root object is created.
    ClearBundleCache,
    CreateCameraStack,
    AttachScriptHost,  ///< to the node "Manager"
    AttachInput,       ///< to the same
    StartPlatform,

    // Each frame.
    BackKey,   ///< asks the platform to leave, when the player does
    Managers,  ///< the root object's own list
    Grids,
    RoundGrids,
    RoundScaleGrids,
    RoundSectorGrids,
    Objects,
    Input,
    IrregularGrids,
    LipSync,

    // Each frame, after all of that.
    LateInput,
    LateObjects,
    HeadHeights,
    Clicks,  ///< those that widgets have put off until now

    // When the game asks for them.
    OpenDownload,
    CloseDownload,
    ExitPlatform,
    LogoutUser,
    LoadStartupScene,  ///< as the only scene
    BindCutScene,      ///< to the objects of a new game scene
    ClearTracks,

    Count
};
BOOST_DESCRIBE_ENUM(GameStep, ClearBundleCache, CreateCameraStack, AttachScriptHost, AttachInput, StartPlatform,
                    BackKey, Managers, Grids, RoundGrids, RoundScaleGrids, RoundSectorGrids, Objects, Input,
                    IrregularGrids, LipSync, LateInput, LateObjects, HeadHeights, Clicks, OpenDownload, CloseDownload,
                    ExitPlatform, LogoutUser, LoadStartupScene, BindCutScene, ClearTracks)

class GameSteps {
public:
    using Work = std::function<void(Game&)>;

    static void Set(GameStep step, Work work);
    static void Run(GameStep step, Game& game);
    /// All from `first` to `last`; one that throws is logged and the others still run.
    static void RunGuarded(GameStep first, GameStep last, Game& game);
};

/// What the directory server says of the newest version.
struct VersionReply {
    std::int32_t smallVersion = 0;
    /// The path of the resources on their servers comes first.
    std::vector<std::string> resourceUrls;
    /// 1 when the application itself must be replaced.
    std::int32_t hasNewVersion = 0;
    std::string newVersionUrl;
    /// "host:port" of the game's gate.
    std::string gateAddress;
    std::string announcementUrl;
    std::int32_t reviewState = 0;
};

/// A question to the directory server: is there a new version? Whoever answers fills it in, and sets `isDone` last.
struct VersionCheck {
    bool isDone = false;
    /// Not set after a time-out or a failed connection.
    bool hasReply = false;
    std::int32_t errorCode = 0;
    /// Missing when the reply had no content.
    std::optional<VersionReply> reply;
};

/// What the root object asks of the parts above it, or tells them. Each may be missing.
struct GameLinks {
    std::function<IManager*()> effectManager;
    /// The publisher's name for where this player came from.
    std::function<std::string()> serviceId;
    std::function<std::shared_ptr<VersionCheck>(std::string language, std::string platform, std::string channel,
                                                std::string bigVersion, std::string subChannel)>
        checkVersion;
    /// The script entry points of the same names.
    std::function<void(std::int32_t result)> onDirectoryCheck;
    std::function<void(std::int32_t sceneId)> createSceneOver;
    std::function<std::int32_t()> sceneId;
    /// The node that carries all windows; nothing while there is none.
    std::function<engine::Ref<engine::Node>()> windowRoot = [] { return nullptr; };
    /// How bright the device's screen is, from 0 to 1.
    std::function<float()> screenBrightness;
    std::function<void(float)> setScreenBrightness;
    /// Loads what the next fight needs, then calls back.
    std::function<void(std::function<void()> done)> preloadFight;
};

}  // namespace client
