#include <filesystem>
#include <iostream>
#include <sstream>

#include "client/editortables/TableCheck.h"
#include "client/editortables/TalbeHelper.h"
#include "engine/base/Log.h"

// Checks the tables of a project, and tells what its fight actions need.

int main(int count, char** arguments) {
    using namespace client::DataTableEditor;
    std::error_code missing;
    if (count < 2 || count > 3 ||
        !std::filesystem::is_directory(std::filesystem::path(arguments[1]) / "Res", missing)) {
        std::cerr << "tables FOLDER [NAME]    FOLDER holds \"Res\"; NAME: what the fight actions with this name need\n";
        return 2;
    }
    // The lines of the log name no reasons.
    engine::SetLogToConsole(false);
    TalbeHelper::SetDataPath(arguments[1]);
    if (count == 2) return CheckTables(std::cout) ? 0 : 1;
    // Then the tables are of interest only when something is wrong in them.
    std::ostringstream tables;
    const bool isWell = CheckTables(tables);
    if (!isWell) std::cout << tables.str();
    return PrintNeeds(arguments[2], std::cout, isWell) && isWell ? 0 : 1;
}
