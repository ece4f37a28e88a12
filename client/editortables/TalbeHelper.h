#pragma once

#include <string>

#include "client/editortables/Layouts.h"

namespace client::DataTableEditor {

/// The folders of a project in which its tables lie. All hang on the one that holds its folder "Res".
struct TalbeHelper {
    /// Before anything else. The path is made absolute.
    static void SetDataPath(const std::string& folder);

    /// The folder that was set, without a "/" at its end.
    static const std::string& DataPath() { return mDataPath; }

    // With a "/" at their end.

    /// The folder of the data editor's tables.
    static inline std::string Path;
    /// The tables of the game.
    static inline std::string Path1;
    /// The folder of the tables that only authors need.
    static inline std::string Path2;

    // The file of a table by its name, without the ending.

    static std::string GetLoadPath(const std::string& name) { return Path + name + ".txt"; }
    static std::string GetCharModelLoadPath(const std::string& name) { return Path1 + name + ".txt"; }
    static std::string GetNoBuildLoadPath(const std::string& name) { return Path2 + name + ".txt"; }
    /// The folder itself for no name. Empty when no folder "Client" holds the project.
    static std::string GetCreateTimelineLoadPath(const std::string& name);

    static std::string GetPath(TableFolder folder, const std::string& name);

private:
    static inline std::string mDataPath;
};

}  // namespace client::DataTableEditor
