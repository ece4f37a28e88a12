#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class Asset;
class WidgetLabel;
class WidgetProgressBar;
}  // namespace engine

namespace client {

/// The loading screen between the updater and the scripts. It walks a fixed list of steps: the places of cut-scenes,
/// windows and fights, the script state and its phases, all tables; then the scripts take over. From the template
/// "UI2/Startup".
class StartupLogic : public engine::Component {
public:
    static inline engine::Ref<StartupLogic> Instance;

    void OnEventLoadOverProgress(const std::string& info, float progress);
    /// Hands over to the scripts.
    static void CallGameStart();
    /// The button of the failure.
    void Quit();

    engine::Ref<engine::WidgetProgressBar> loadingProgress;
    engine::Ref<engine::WidgetLabel> loadingInfo, versionLabel;
    /// Short asset paths that are loaded before the scripts start.
    std::vector<std::string> PreloadRes;
    /// Shown with its text when the client cannot go on.
    engine::Ref<engine::Node> failure;
    engine::Ref<engine::WidgetLabel> failureText;

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;
    void OnDestroy() override;

private:
    struct Step;
    /// An asset that a step needs.
    struct Needed {
        const char* path;
        /// The label of the log line that tells how long it took.
        const char* cost;
        const char* missing;
    };

    engine::Routine Load();
    static const std::vector<Step>& Steps();

    void Begin();
    void LoadTimeline();
    void LoadUIRoot();
    void LoadFightCamera();
    void LoadFightWindow();
    void LoadCameraStack();
    void Preload();
    void CopyTables();
    void StartScripts();
    void ResolveScripts();
    void LoadTables();

    void LoadNeeded(const Needed& needed, const std::function<void(const std::shared_ptr<engine::Asset>&)>& loaded);
    /// An exception counts as a failure.
    void Try(const std::function<void()>& work);
    /// Begins again with the package when a file of an update is damaged, or lacks what a step needs. False when not.
    bool BeginAgainIfDamaged();
    /// Puts the template's instance at the top of the scene.
    engine::Ref<engine::Node> Place(const std::shared_ptr<engine::Asset>& asset, const char* name);
    /// Ends the start with this step.
    void Fail(const std::string& line);
    void ShowFailure();
    void StartTimer();
    void LogCost(std::string_view label) const;

    /// Assets that the present step waits for.
    int mPending = 0;
    /// A file that the start needs, and that an update may have brought, is missing or damaged.
    bool mIsDamaged = false;
    std::string mFailure;
    /// When the present step began, in seconds.
    double t1 = 0;

    BOOST_DESCRIBE_CLASS(StartupLogic, (Component),
                         (loadingProgress, loadingInfo, versionLabel, PreloadRes, failure, failureText, Quit), (), ())
};

}  // namespace client
