#pragma once

#include <ostream>
#include <string>

namespace client::DataTableEditor {

// The output of the program for authors, about the project of TalbeHelper.

/// Loads every table that it knows into EditorTable, and the fight actions by name, and checks what they and the
/// cut-scenes name. One line for each table, and one for each fault. False when there is any.
bool CheckTables(std::ostream& out);

/// The files that all fight actions with this text in their names need, kind by kind, and the rows that are missing for
/// them, unless CheckTables has told of those. False when anything is not there, or no action has such a name. After
/// CheckTables.
bool PrintNeeds(const std::string& actions, std::ostream& out, bool tellsRows = true);

}  // namespace client::DataTableEditor
