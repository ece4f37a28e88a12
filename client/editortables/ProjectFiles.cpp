/*
 * Collects the files with one ending below a project folder, parses each as JSON and hands it to a
 * callback. The walk is over before the first file is parsed, since the paths pass through a
 * sorted set.
 */
#include "client/editortables/ProjectFiles.h"

#include <filesystem>
#include <set>

#include "client/editortables/TalbeHelper.h"
#include "engine/base/Files.h"

namespace client::DataTableEditor {

void ForEachJson(const std::string& folder, std::string_view ending,
                 const std::function<void(const std::string& name, const engine::Json& json)>& visit) {
    namespace fs = std::filesystem;
    constexpr auto Links = fs::directory_options::follow_directory_symlink;
    const fs::path data = TalbeHelper::DataPath();
    std::set<fs::path> files;
    std::error_code missing;
    // A folder that does not exist gives an empty walk, not an exception.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(data / folder, Links, missing))
        if (entry.path().extension() == ending) files.insert(entry.path());
    for (const fs::path& file : files)
        if (const auto json = engine::ParseJson(engine::ReadFile(file).value_or(""), file.string()))
            visit(file.lexically_relative(data).generic_string(), *json);
}

}  // namespace client::DataTableEditor
