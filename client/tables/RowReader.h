#pragma once

#include <boost/pfr/core.hpp>
#include <memory>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "client/core/Logger.h"
#include "client/tables/Records.h"
#include "client/tables/TableText.h"

namespace client {

struct RowRules {
    /// A line must have as many cells as the row has columns; another one is logged, and stored all the same.
    bool exactWidth = false;
    /// A damaged row ends the table instead of being logged and stored.
    bool refuses = false;
};

/// Fills a row from its cells: the fields of the struct are the columns, in their order. Arrays and structs inside it
/// stand for as many columns as they have elements.
class RowReader {
public:
    explicit RowReader(const TableCells& cells) : mCells(cells) {}

    template <class Row>
    void Read(Row& row) {
        boost::pfr::for_each_field(row, [this](auto& field) { ReadField(field); });
    }
    /// The number of the column that was read last, or that failed; the first is 1.
    std::size_t Column() const { return mColumn; }

private:
    template <class T>
    void ReadField(T& field) {
        if constexpr (requires { std::tuple_size<T>::value; }) {
            std::apply([this](auto&... elements) { (ReadField(elements), ...); }, field);
        } else if constexpr (std::is_aggregate_v<T>) {
            Read(field);
        } else {
            ++mColumn;
            if (mColumn > mCells.size()) throw std::out_of_range("The line is too short.");
            Convert(field, mCells[mColumn - 1]);
        }
    }

    static void Convert(int& field, std::string_view cell) { field = Table_Tamplet::Convert_Int(cell); }
    static void Convert(float& field, std::string_view cell) { field = Table_Tamplet::Convert_Float(cell); }
    static void Convert(std::string& field, std::string_view cell) { field = cell; }
    static void Convert(LocalText& field, std::string_view cell) { field.assign(Table_Tamplet::Convert_String(cell)); }
    template <class T>
    static void Convert(std::vector<T>& field, std::string_view cell) {
        Table_Tamplet::Convert_Value(field, cell);
    }

    const TableCells& mCells;
    std::size_t mColumn = 0;
};

/// A new row, as far as the line could be read.
template <class Row, RowRules Rules>
std::shared_ptr<const Row> ReadRow(const TableCells& cells, const std::string& file) {
    static constexpr const char* damaged = "ERROR:Load table[{0}] id=[{1}] column=[{2}]";
    auto row = std::make_shared<Row>();
    RowReader reader(cells);
    try {
        reader.Read(*row);
        if (Rules.exactWidth && cells.size() != reader.Column()) throw std::length_error("The line is too long.");
    } catch (const std::exception&) {
        if (Rules.refuses) {
            Logger::Debug(damaged, file, cells[0], reader.Column());
            throw;
        }
        Logger::Error(damaged, file, cells[0], reader.Column());
    }
    return row;
}

}  // namespace client
