/*
 * Walks the JSON files below the timeline folder, gathers the dicId numbers of their
 * ConversationShot objects, and tells of those that have no row in the Dictionary table. That
 * table has to be loaded before.
 */
#include "client/editortables/CutSceneCheck.h"

#include <nlohmann/json.hpp>
#include <set>

#include "client/editortables/EditorTable.h"
#include "client/editortables/ProjectFiles.h"
#include "engine/base/Format.h"

namespace client::DataTableEditor {
namespace {

void AddTextIds(const engine::Json& json, std::set<int>& ids) {
    // A plain number or text would yield itself as its only item below, and the recursion would
    // not end.
    if (!json.is_structured()) return;
    for (const auto& [name, value] : json.items()) {
        if (name == "ConversationShot" && value.is_object())
            if (const auto id = value.find("dicId"); id != value.end() && id->is_number()) ids.insert(id->get<int>());
        AddTextIds(value, ids);
    }
}

}  // namespace

void CheckCutScenes(const DamagedRows& damaged, const std::function<void(const std::string& fault)>& tell) {
    const std::string_view table = LayoutOf<DictionaryRecord>.name;
    // With rows lost from the table, good ids would be told as faults.
    if (damaged.tables.contains(table)) return;
    ForEachJson("Res/Timeline", EditorTable::ResEndPath, [&](const std::string& name, const engine::Json& json) {
        // One set for each file: an id that a file repeats is told once, but again for the next
        // file.
        std::set<int> ids;
        AddTextIds(json, ids);
        ids.erase(-1);  // none
        for (const int id : ids)
            if (!EditorTable::RowsOf<DictionaryRecord>.Find(id))
                tell(engine::Format("{0}: {1} has no row {2}", {name, table, id}));
    });
}

}  // namespace client::DataTableEditor
