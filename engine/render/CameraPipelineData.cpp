/*
 * Both setters ignore their argument and only log an error.
 */
#include "engine/render/CameraPipelineData.h"

#include "engine/base/Log.h"

namespace engine {

void CameraPipelineData::SetOverrideColor(Color) {
    LogError("overrideColor 未实现");
}

void CameraPipelineData::SetGrabTexture(bool) {
    LogError("grabTexture 未实现");
}

}  // namespace engine
