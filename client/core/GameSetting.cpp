#include "client/core/GameSetting.h"

namespace client {

void GameSetting::OnCreate() {
    Instance = this;
    UpdateEnable = true;
    assetBundleMode = true;
}

}  // namespace client
