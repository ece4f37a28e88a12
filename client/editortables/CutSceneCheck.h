#pragma once

#include <functional>
#include <string>

#include "client/editortables/FightCheck.h"

namespace client::DataTableEditor {

/// Checks that the dictionary has the texts that the subtitles of cut-scenes name.
void CheckCutScenes(const DamagedRows& damaged, const std::function<void(const std::string& fault)>& tell);

}  // namespace client::DataTableEditor
