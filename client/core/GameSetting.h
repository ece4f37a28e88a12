#pragma once

#include <boost/describe/class.hpp>

#include "client/core/Logger.h"
#include "engine/object/Component.h"

namespace client {

/// The settings of the player and of the deployment. Stands in the start-up scene.
class GameSetting : public engine::Component {
public:
    static inline engine::Ref<GameSetting> Instance;

    Logger::LogLevelType LogLevel = Logger::LogLevelType::Warning;
    /// Off: nothing is logged through Logger, whatever the level.
    bool IsPrintTestLog = false;
    bool IsNetMessageDebug = false;
    /// The developer overlay.
    bool IsEnableDebugMode = true;
    bool IsEnableGuidance = true;
    bool IsEnableFunctionTip = true;
    /// Whether updates are looked for and the directory server is asked.
    bool UpdateEnable = false;
    /// Assets and scripts come from bundles, else from the loose content tree.
    bool assetBundleMode = false;

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(GameSetting, (Component), (LogLevel, IsPrintTestLog, IsNetMessageDebug, IsEnableDebugMode), (),
                         ())
};

}  // namespace client
