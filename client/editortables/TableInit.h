#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/core/Logger.h"
#include "client/editortables/Layouts.h"
#include "client/editortables/Table_Tamplet.h"
#include "client/tables/KeyedRows.h"
#include "client/tables/RowReader.h"
#include "engine/base/Log.h"

namespace client::DataTableEditor {

/// The text of a file, in UTF-8 whatever it was saved in. Throws when it cannot be read.
std::string ReadTable(const std::string& path);

/// A fault in a row, reported to authors.
struct Damage {
    std::string id;
    /// The first is 1. The name is that of the second line of the table.
    std::size_t column;
    std::string name;
    std::string cell;
    std::string reason;
};

/// Loads tables of any row of Records.h from files:
///
///     KeyedRows<int, FaceRecord> faces;
///     TableInit<FaceRecord>::Table_Init("Table/Face.txt", faces);
template <class T>
struct TableInit {
    using Table = KeyedRows<int, T>;
    /// Told of each damaged row, and then the log is not.
    using Tell = std::function<void(const Damage&)>;

    /// Replaces all that the table held. A damaged row is logged, and stored as far as it could be read. An id that
    /// is no number ends the table: that is logged and thrown, and the rows before it stay.
    static void Table_Init(const std::string& path, Table& table, const Tell& tell = {}) {
        table.Clear();
        Guard("Load {0} Error!! {1}", path, [&] {
            ForEachRow(path, tell, [&](const TableCells& cells, const auto& fill) {
                auto row = std::make_shared<T>();
                fill(*row);
                table.Set(StrictInt(cells[0]), std::move(row));
            });
        });
    }
    /// Fills the rows that are there anew, so that whoever holds one sees the new values. Others stay.
    static void Table_Reload(const std::string& path, Table& table, const Tell& tell = {}) {
        Guard("reLoad {0} Error!! {1}", path, [&] {
            ForEachRow(path, tell, [&](const TableCells& cells, const auto& fill) {
                const int id = StrictInt(cells[0]);
                auto row = table.Find(id);
                if (!row) table.Set(id, row = std::make_shared<T>());
                fill(*row);
            });
        });
    }
    /// Makes no copy: gives the row itself.
    static std::shared_ptr<T> Table_Copy(std::shared_ptr<T> row) { return row; }

private:
    template <class Load>
    static void Guard(const char* line, const std::string& path, const Load& load) {
        try {
            load();
        } catch (...) {
            Logger::Error(line, path, engine::CaughtText());
            throw;
        }
    }

    /// Calls `take(cells, fill)` for each row.
    template <class Take>
    static void ForEachRow(const std::string& path, const Tell& tell, const Take& take) {
        constexpr const TableLayout<T>& layout = LayoutOf<T>;
        const std::string text = ReadTable(path);
        TableCells names;
        ForEachTableRow(
            text, TableEnd::Text,
            [&](const TableCells& cells) {
                take(cells, [&](T& row) {
                    const auto fault = FillRow<Table_Tamplet>(row, cells, layout.rules);
                    if (!fault) return;
                    const auto at = [&](const TableCells& line) {
                        return std::string(fault->column <= line.size() ? line[fault->column - 1] : "");
                    };
                    if (!tell) return ReportRow(*fault, layout.rules, std::string(layout.name) + ".txt", cells[0]);
                    tell({std::string(cells[0]), fault->column, at(names), at(cells), fault->reason});
                    if (layout.rules.refuses) throw engine::FormatError(fault->reason);
                });
            },
            [&](const TableCells& line) { names = line; });
    }
};

}  // namespace client::DataTableEditor
