#pragma once

#include "client/core/Game.h"
#include "engine/platform/Device.h"

namespace client {

/// The root object with its steps at start-up and in each frame, in their order. Templates know it as "Game".
class RunningGame : public Game {
public:
    void openDownload() override;
    void closeDownload() override;
    void EnterStartup() override;
    /// Ends the game at once and loads the start-up scene.
    static void BeginAgain();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    void TellOrientation();

    engine::Orientation mOrientation = engine::ThisDevice().orientation;

    BOOST_DESCRIBE_CLASS(RunningGame, (Game), (), (), ())
};

}  // namespace client
