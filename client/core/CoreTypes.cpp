/*
 * Registers the log level enumeration and the settings component with the engine's types under
 * fixed names.
 */
#include "client/core/CoreTypes.h"

#include "client/core/GameSetting.h"
#include "engine/object/Types.h"

namespace client {

void RegisterCoreTypes(engine::Types& types) {
    types.Add<Logger::LogLevelType>("Logger.LogLevelType");
    types.Add<GameSetting>("GameSetting");
}

}  // namespace client
