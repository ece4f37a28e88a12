/*
 * Measures the parsing of big tables and a walk over linked fight records. The first group builds
 * one text and gives it to the game's parser, then to the authors' reader by way of a file, each
 * against a plain split of the same lines. The second fills three row tables, links them once, and
 * compares the collecting of effect paths with bare loops over the linked lists.
 */
#include <benchmark/benchmark.h>

#include <boost/algorithm/string/split.hpp>
#include <fstream>
#include <sstream>
#include <unordered_set>

#include "benchmarks/Road.h"
#include "client/editortables/EditorTable.h"
#include "client/tables/Table.h"
#include "engine/base/Files.h"

using namespace client;

namespace {

enum class Cells { Texts, Numbers };

// Takes an rvalue, so that a caller can hand over a temporary stream. The cells are reused from
// line to line, which spares allocations. With Numbers each cell goes through strtod, which gives
// 0 for a path such as Sound/Fight/Slash.wav.
void Split(std::istream&& lines, Cells wanted = Cells::Texts) {
    std::string line;
    std::vector<std::string> cells;
    while (std::getline(lines, line)) {
        boost::split(cells, line, [](char c) { return c == '\t'; });
        if (wanted == Cells::Numbers)
            for (const std::string& cell : cells) benchmark::DoNotOptimize(std::strtod(cell.c_str(), nullptr));
        benchmark::DoNotOptimize(cells);
    }
}

const Roads tables("tables", [] {
    std::string text = "INT\nId\n";
    for (int i = 1; i <= 100'000; ++i)
        text += std::to_string(i) + "\t0\tSound/Fight/Slash.wav\t3\t1\t0.75\t5\t0\t0\t0.25\t0\t0\t3\t128\n";
    Compare(
        "a table of 100,000 rows and 14 columns", "reading its lines and splitting them",
        [&] { Table::Sound.Parse(text); }, [&] { Split(std::istringstream(text)); });
    Table::Sound.Parse("");

    const std::string file = std::filesystem::temp_directory_path() / "Sound.txt";
    engine::WriteFile(file, text);
    KeyedRows<int, SoundRecord> sounds;
    Compare(
        "the same for authors, from its file", "reading that file, splitting its lines and parsing their numbers",
        [&] { DataTableEditor::TableInit<SoundRecord>::Table_Init(file, sounds); },
        [&] { Split(std::ifstream(file), Cells::Numbers); });
    std::filesystem::remove(file);
});

const Roads needs("tables-needs", [] {
    using namespace DataTableEditor;
    constexpr int count = 10'000;
    // Links the rows by number: action 7 names attack 7, whose text Attack;7;3 names effects 7 and
    // 3. As i / 2 stays below count, no effect is named that has no row.
    for (int i = 0; i < count; ++i) {
        const std::string id = std::to_string(i);
        const auto action = std::make_shared<FightActionRecord>();
        action->Name = "Action" + id;
        action->AttStr = id;
        action->DefId = action->AssistID = -1;
        const auto attack = std::make_shared<FightAttActionRecord>();
        attack->EffStr = "Attack;" + id + ";" + std::to_string(i / 2);
        const auto effect = std::make_shared<FightEffectRecord>();
        effect->Name = "Effect" + id;
        EditorTable::RowsOf<FightActionRecord>.Set(i, action);
        EditorTable::RowsOf<FightAttActionRecord>.Set(i, attack);
        EditorTable::RowsOf<FightEffectRecord>.Set(i, effect);
    }
    // Needs the rows above, and must come before the floor's loops, which walk the linked lists.
    EditorTable::InitFightActionDictionaryEx();
    Compare(
        "what 10,000 fight actions need", "reading the same lists, and putting the paths into a hash set",
        [] { benchmark::DoNotOptimize(EditorTable::GetFightResource("")); },
        [] {
            // Duplicates fall together in the set: effect 3 is named by actions 3, 6 and 7.
            std::unordered_set<std::string> paths;
            for (const auto& action : EditorTable::DicFightActionData)
                for (const auto& [state, effects] : action->attEffectList)
                    for (const int id : effects)
                        paths.insert(EditorTable::EffectPathBase +
                                     EditorTable::RowsOf<FightEffectRecord>.Find(id)->Name + EditorTable::ResEndPath);
            benchmark::DoNotOptimize(paths);
        });
});

}  // namespace
