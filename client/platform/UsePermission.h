#pragma once

#include <functional>
#include <string>

#include "engine/run/Routine.h"

namespace client::AndroidHelper {

/// Asks the player for a permission such as "android.permission.RECORD_AUDIO", unless it was given before. `granted`
/// hears whether it is new. Whoever starts the routine hosts it.
engine::Routine usePermission(std::string permission, std::function<void(bool isNew)> granted,
                              std::function<void()> refused);

}  // namespace client::AndroidHelper
