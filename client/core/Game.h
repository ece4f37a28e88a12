#pragma once

#include <boost/describe/class.hpp>
#include <vector>

#include "engine/base/DateTime.h"
#include "engine/object/Component.h"
#include "engine/render/Volume.h"

namespace client {

class IManager;

/// The root of the running client, on the start-up scene's node "Game": the places for everything that is created
/// later, and what any part may ask of the client as a whole. What it does in a frame is in client/app/RunningGame.cpp.
/// Routines that must outlive their starter run on it.
class Game : public engine::Component {
public:
    /// The first living one.
    static inline engine::Ref<Game> Instance;

    engine::DateTime ServerTime() const { return engine::DateTime::Now() + -ServerTimeDiff; }

    // The platform's download of resources beside the game.
    virtual void openDownload() = 0;
    virtual void closeDownload() = 0;
    bool isOpenDownloading() const { return isOpenDownload; }

    void QuitGame();
    /// Logs the player out and begins again with the start-up scene.
    virtual void EnterStartup() = 0;
    /// Resets all managers; what one of them throws comes through.
    void BeforeStartLoading();
    /// Called when the player gave up logging in. Nothing to do: the login screen is still there.
    void ExitToLogin() {}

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
    // Roots that survive a new start-up scene, unless the template brings its own.
    engine::Ref<engine::Node> OtherPlayerRoot;
    engine::Ref<engine::Node> NpcRoot;
    engine::Ref<engine::Node> EffectRoot;

    /// The component that draws the shadow of the characters, and the volume that it works in.
    engine::Ref<engine::Component> ShadowBox;
    engine::Ref<engine::Volume> volume;

    // Switches of the developers' overlay. Nothing depends on them.
    bool IsStaticCombine = false;
    int showtestscene = 0;

protected:
    /// Makes this the instance, with all its places. False when there is one: this one then does nothing.
    bool BecomeInstance();
    void TickManagers();
    void OnDestroy() override;

    std::vector<IManager*> mMgrList;
    bool isOpenDownload = true;

private:
    BOOST_DESCRIBE_CLASS(Game, (Component),
                         (Instance, ServerTimeDiff, ServerZoneDiff, OtherPlayerRoot, NpcRoot, EffectRoot, ShadowBox,
                          volume, IsStaticCombine, showtestscene, QuitGame),
                         (), ())
};

}  // namespace client
