#pragma once

#include <chrono>

#include "client/app/Options.h"
#include "client/app/Visit.h"
#include "client/core/Setting.h"
#include "engine/audio/AudioDevice.h"
#include "engine/gui/Gui.h"
#include "engine/render/Display.h"
#include "engine/run/Loop.h"

namespace client {

/// The running program: the engine with its devices, and the client in its start-up scene. One exists at a time.
class Application {
public:
    /// Throws when the start-up scene cannot be loaded.
    explicit Application(const Options& options);
    ~Application();

    engine::Loop& GetLoop() { return mLoop; }
    engine::Display& GetDisplay() { return mDisplay; }
    bool HasWindow() const { return mHasWindow; }

    /// Runs until the player quits, or for so many frames, at the pace that the settings ask for. False when it could
    /// not open what it should.
    bool Run(int frames);

private:
    /// Folders and everything that is registered stand before the first part of the engine.
    struct Preparation {
        explicit Preparation(const Options& options);
    };

    void OpenScene(const Options& options);
    /// Puts the player's settings to use that are the engine's own.
    void ApplySetting(Setting what, float value);

    Preparation mPreparation;
    engine::Loop mLoop;
    engine::Display mDisplay;
    bool mHasWindow;
    engine::AudioDevice mAudio;
    engine::Gui mGui;
    Visit mVisit;
    std::chrono::microseconds mFrameTime{1'000'000 / 60};
    /// Of the screen, for each frame.
    int mRefreshes = 1;
};

}  // namespace client
