#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "client/core/GameSteps.h"
#include "engine/base/DateTime.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace client {

class IManager;

/// The root of the running client, on the start-up scene's node "Game". It makes the places for everything that is
/// created later, and runs the frame in its fixed order. Routines that must outlive their starter run on it.
class Game : public engine::Component {
public:
    /// The first living one.
    static inline engine::Ref<Game> Instance;
    /// Filled by the parts of the client above this one.
    static inline GameLinks Links;

    engine::DateTime ServerTime() const { return engine::DateTime::Now() + -ServerTimeDiff; }

    void openDownload();
    void closeDownload();
    bool isOpenDownloading() const { return isOpenDownload; }

    void QuitGame();
    /// Logs the player out and begins again with the start-up scene.
    void EnterStartup();
    /// Resets all managers; what one of them throws comes through.
    void BeforeStartLoading();
    /// The platform calls it when the player gave up logging in: the login screen is still there.
    void ExitToLogin() {}
    /// Asks the directory server for a new version and tells the scripts: its answer, -1 for an error, -2 for no
    /// answer.
    engine::Routine SendCheckVersionCoroutine(std::string language, std::string platform, std::string channel,
                                              std::string bigVersion);

    const std::vector<IManager*>& MgrList() const { return mMgrList; }

    /// In steps of 100 nanoseconds.
    std::int64_t ServerTimeDiff = 0;
    std::int64_t ServerZoneDiff = 0;
    engine::DateTime LoginTime;

    /// Carries the script host and the input manager.
    engine::Ref<engine::Node> managerObj;
    engine::Ref<engine::Node> CacheTransform;
    engine::Ref<engine::Node> FightCellRoot;
    engine::Ref<engine::Node> FightArrowRoot;
    engine::Ref<engine::Node> ShadowRoot;
    // These survive a new start-up scene, unless the template brings its own.
    engine::Ref<engine::Node> OtherPlayerRoot;
    engine::Ref<engine::Node> NpcRoot;
    engine::Ref<engine::Node> EffectRoot;

    /// The component that draws the shadow of the characters, and the volume that it works in.
    engine::Ref<engine::Component> ShadowBox;
    engine::Ref<engine::Component> volume;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    void TickManagers();

    /// Empty in a second root object, which does nothing.
    std::vector<IManager*> mMgrList;
    bool isOpenDownload = true;

    BOOST_DESCRIBE_CLASS(Game, (Component), (OtherPlayerRoot, NpcRoot, EffectRoot, ShadowBox, volume, QuitGame), (), ())
};

}  // namespace client
