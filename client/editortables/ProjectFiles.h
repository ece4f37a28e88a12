#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace client::DataTableEditor {

/// Calls back for each JSON file with that ending in a folder of the project and all below it, in the order of their
/// names. The name of a file counts from the data path.
void ForEachJson(const std::string& folder, std::string_view ending,
                 const std::function<void(const std::string& name, const engine::Json& json)>& visit);

}  // namespace client::DataTableEditor
