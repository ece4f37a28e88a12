/*
 * Loads the tables of a project, tells each fault in them, and lists the files that chosen fight
 * actions need. CheckTables finds a checker for each file by its name. The checker fills the rows
 * in EditorTable and notes in DamagedRows what could not be read, which the checks of fights and
 * cut-scenes get after all folders are done. PrintNeeds works on the rows that are left in
 * EditorTable, so CheckTables must have run before it.
 */
#include "client/editortables/TableCheck.h"

#include <algorithm>
#include <boost/locale/utf.hpp>
#include <filesystem>
#include <map>
#include <set>

#include "client/editortables/CutSceneCheck.h"
#include "client/editortables/EditorTable.h"
#include "client/editortables/FightCheck.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace client::DataTableEditor {
namespace {

namespace fs = std::filesystem;

/// The path as an author would type it in the current folder.
std::string Shown(const fs::path& path) {
    // In the folder /work, "/work/Res/a.txt" becomes "Res/a.txt". A path that would have to begin
    // with ".." is shown in full instead.
    const fs::path plain = path.lexically_normal(), below = plain.lexically_proximate(fs::current_path());
    return (*below.begin() == ".." ? plain : below).generic_string();
}

std::string Counted(std::size_t count, const char* what) {
    return std::to_string(count) + " " + what + (count == 1 ? "" : "s");
}

bool IsUtf8(std::string_view text) {
    namespace utf = boost::locale::utf;
    // decode moves `next` behind the character it has read. A sequence that is broken or cut off
    // gives a value that is no valid code point, so it fails here too.
    for (auto next = text.begin(); next != text.end();)
        if (!utf::is_valid_codepoint(utf::utf_traits<char>::decode(next, text.end()))) return false;
    return true;
}

/// Faults that the rows alone don't show. `isShort`: some row of the author is not among them.
std::vector<std::string> CheckLines(const std::string& path, bool isOfGame, bool& isShort) {
    std::size_t rows = 0, gameRows = 0;
    bool hasHeader = false, isUtf8 = true;
    std::set<int> ids;
    std::vector<std::string> faults;
    ForEachTableRow(
        ReadTable(path), TableEnd::Text,
        [&](const TableCells& cells) {
            ++rows;
            const std::string place = "[" + std::string(cells[0]) + "]: ";
            // This cannot throw for a bad id: Table_Init has read the same rows before, and such
            // an id would have ended it with an exception.
            if (!ids.insert(StrictInt(cells[0])).second) {
                isShort = true;
                faults.push_back(place + "another row before has this id");
            }
            if (!isUtf8 || std::ranges::all_of(cells, IsUtf8)) return;
            // Only the first such row is told, as one wrong encoding could otherwise fill the
            // output.
            isUtf8 = false;
            faults.push_back(place + "here begins text that is not UTF-8");
        },
        [&](const TableCells&) { hasHeader = true; },
        [&](const TableCells& cells) {
            // Lines with text in the first cell, or with none at all, are no fault. For the cells
            // "", "12", "abc" the message quotes "12".
            const auto text = std::ranges::find_if_not(cells, &std::string_view::empty);
            if (!cells[0].empty() || text == cells.end()) return;
            isShort = true;
            faults.push_back(": the row with \"" + std::string(*text) + "\" begins with a tab, so nobody reads it");
        });
    // This fault replaces all others, and there is nothing to compare with the game.
    if (!hasHeader) {
        isShort = true;
        return {": no line begins with INT, and has a line of names behind it"};
    }
    if (!isOfGame) return faults;
    // The bytes go in as they are, not through ReadTable, which would convert other encodings and
    // so hide what the game cannot read.
    const engine::TextAsset asOfGame(engine::ReadFile(path).value_or(""));
    ForEachTableRow(asOfGame.Text(), TableEnd::ShortLine, [&](const TableCells&) { ++gameRows; });
    // With ten rows and a short line behind the fourth, `rows` is 10 and `gameRows` is 4.
    if (gameRows != rows)
        faults.push_back(": the game reads only " + Counted(gameRows, "row") +
                         ": it reads UTF-8 with line feeds, up to the first line of fewer than two characters");
    return faults;
}

/// Loads one file, and gives back how many rows it has and what is wrong, to be read behind the name of the table.
template <class Row>
std::size_t Check(const std::string& path, DamagedRows& damaged, std::vector<std::string>& faults) {
    auto& rows = EditorTable::RowsOf<Row>;
    // Whether a fault has ended the table: the exception that follows says nothing new.
    bool isLast = false;
    const auto tell = [&](const Damage& damage) {
        // A bad id makes Table_Init throw, and so does any fault in a table whose rules refuse
        // damage. Other faults cost only the one row.
        isLast = damage.column == 1 || LayoutOf<Row>.rules.refuses;
        if (isLast)
            damaged.tables.insert(LayoutOf<Row>.name);
        else
            damaged.rows.emplace(LayoutOf<Row>.name, StrictInt(damage.id));
        // A fault begins with "[" or ":" because CheckTables writes it directly behind the name of
        // the table, as in "Face[7]: another row before has this id".
        faults.push_back("[" + damage.id + "] column " + std::to_string(damage.column) +
                         (damage.name.empty() ? "" : " " + damage.name) + ", \"" + damage.cell +
                         "\": " + damage.reason + (isLast ? "; the rest of the table is not read" : ""));
    };
    try {
        // Table_Init has to come first: CheckLines relies on ids that can be read.
        TableInit<Row>::Table_Init(path, rows, tell);
        bool isShort = false;
        std::ranges::copy(CheckLines(path, LayoutOf<Row>.isOfGame, isShort), std::back_inserter(faults));
        if (isShort) damaged.tables.insert(LayoutOf<Row>.name);
    } catch (...) {
        // Still to be told is an exception without a damaged cell before it, such as that of a
        // file that cannot be read.
        if (!isLast) faults.push_back(": " + engine::CaughtText());
        damaged.tables.insert(LayoutOf<Row>.name);
    }
    return rows.Rows().size();
}

using Checker = std::size_t (*)(const std::string& path, DamagedRows& damaged, std::vector<std::string>& faults);

const std::map<std::string, Checker, std::less<>>& Checkers() {
    // Built once, from the list of layouts: a table that is added to TableLayouts gets its
    // checker, and its clearing in ForgetRows, without a change here.
    static const auto all = std::apply(
        []<class... Row>(const TableLayout<Row>&... layouts) {
            return std::map<std::string, Checker, std::less<>>{{std::string(layouts.name), Check<Row>}...};
        },
        TableLayouts);
    return all;
}

/// The tables of a folder, by name. None when there is no such folder.
std::set<std::string> TablesIn(const fs::path& folder) {
    std::set<std::string> names;
    std::error_code missing;
    for (const fs::directory_entry& file : fs::directory_iterator(folder, missing))
        if (file.path().extension() == ".txt") names.insert(file.path().stem().string());
    return names;
}

/// Drops what a project checked before has left.
void ForgetRows() {
    std::apply([]<class... Row>(const TableLayout<Row>&...) { (EditorTable::RowsOf<Row>.Clear(), ...); }, TableLayouts);
}

}  // namespace

bool CheckTables(std::ostream& out) {
    std::size_t count = 0;
    std::string unknown;
    DamagedRows damaged;
    // Table_Init clears only tables that have a file, so those that this project lacks would keep
    // old rows.
    ForgetRows();
    // Some tables stand in several folders by a link.
    std::set<fs::path> known;
    for (const TableFolder folder :
         {TableFolder::Game, TableFolder::NoBuild, TableFolder::Config, TableFolder::CreateTimeline}) {
        // The name only serves to get at the folder. Without a path for CreateTimeline this is
        // empty, and TablesIn then finds nothing.
        const fs::path any = TalbeHelper::GetPath(folder, "Any");
        for (const std::string& name : TablesIn(any.parent_path())) {
            const auto checker = Checkers().find(name);
            if (checker == Checkers().end()) {
                // Unknown tables are listed at the end, but are no faults and don't change the
                // result.
                unknown += (unknown.empty() ? "" : ", ") + name;
                continue;
            }
            const std::string path = TalbeHelper::GetPath(folder, name);
            std::error_code broken;
            const fs::path file = fs::canonical(path, broken);
            // The first folder that reaches a file wins. When a link cannot be resolved the path
            // itself counts, so that the checker still tells of the file.
            if (!known.insert(broken ? fs::path(path) : file).second) continue;
            std::vector<std::string> faults;
            const std::size_t rows = checker->second(path, damaged, faults);
            out << Shown(path) << ": " << Counted(rows, "row") << ", " << Counted(faults.size(), "fault") << "\n";
            for (const std::string& fault : faults) out << "  " << name << fault << "\n";
            count += faults.size();
        }
    }
    const auto tell = [&](const std::string& fault) {
        ++count;
        out << "  " << fault << "\n";
    };
    // These need `damaged` complete, so they stay behind the loop.
    CheckFights(damaged, tell);
    CheckCutScenes(damaged, tell);
    if (TalbeHelper::GetCreateTimelineLoadPath("").empty())
        out << "CreateTimeline is left out: no folder Client holds the project.\n";
    if (!unknown.empty()) out << "Not checked: " << unknown << "\n";
    return count == 0;
}

bool PrintNeeds(const std::string& actions, std::ostream& out, bool tellsRows) {
    bool isWhole = true;
    std::set<std::pair<std::string, int>> told;
    // A missing row spoils the result even when it is not printed. `told` keeps a row that is
    // needed repeatedly to one line.
    const auto missing = [&](std::string_view table, int id) {
        isWhole = false;
        if (tellsRows && told.emplace(table, id).second) out << table << "[" << id << "]: there is no such row\n";
    };
    // The pictures of cards have a folder of their own.
    EditorTable::TexturePathBase = "Res/Texture/Card/";
    const FightResource all = EditorTable::GetFightResource(actions, missing);
    const fs::path data = TalbeHelper::DataPath();
    std::size_t count = 0;
    for (const ResourcePaths* paths : {&all.EffList, &all.SoundList, &all.CamList, &all.TextureList})
        for (const FightResourceData& file : *paths) {
            std::error_code broken;
            const bool isThere = fs::is_regular_file(data / file.Path, broken);
            out << file.Path << (isThere ? "" : ": there is no such file") << "\n";
            isWhole &= isThere;
            ++count;
        }
    // With a row missing, an empty list does not mean that nothing is needed, hence the test of
    // isWhole.
    if (count == 0 && isWhole) out << "No fight action with \"" << actions << "\" in its name needs anything.\n";
    return isWhole && count > 0;
}

}  // namespace client::DataTableEditor
