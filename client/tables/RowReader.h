#pragma once

#include <boost/pfr/core.hpp>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>

#include "client/tables/Records.h"
#include "client/tables/TableText.h"
#include "engine/base/Format.h"

namespace client {

struct RowRules {
    /// A line must have as many cells as the row has columns; another one is logged, and stored all the same.
    bool exactWidth = false;
    /// A damaged row ends the table instead of being logged and stored.
    bool refuses = false;
};

/// Why a row could not be read to its end.
struct RowFault {
    /// The first is 1.
    std::size_t column;
    std::string reason;
};

/// Fills a row from its cells: the fields of the struct are the columns, in their order. Arrays and structs inside it
/// stand for as many columns as they have elements. `Converters` are those of Table_Tamplet, or stricter ones.
template <class Converters>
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
    template <class T, std::size_t N>
    void ReadField(Columns<T, N>& field) {
        for (T& element : field) ReadField(element);
    }

    static void Convert(int& field, std::string_view cell) { field = Converters::Convert_Int(cell); }
    static void Convert(float& field, std::string_view cell) { field = Converters::Convert_Float(cell); }
    static void Convert(double& field, std::string_view cell) { field = Converters::Convert_Double(cell); }
    static void Convert(std::string& field, std::string_view cell) { field = cell; }
    static void Convert(LocalText& field, std::string_view cell) { field.assign(Converters::Convert_String(cell)); }
    static void Convert(OneLineText& field, std::string_view cell) {
        field.assign(OnOneLine(Converters::Convert_String(cell)));
    }
    template <class List>
    static void Convert(List& field, std::string_view cell) {
        Converters::Convert_Value(field, cell);
    }

    const TableCells& mCells;
    std::size_t mColumn = 0;
};

/// Fills the row as far as the line can be read; the other fields keep their values.
template <class Converters, class Row>
std::optional<RowFault> FillRow(Row& row, const TableCells& cells, const RowRules& rules) {
    RowReader<Converters> reader(cells);
    try {
        reader.Read(row);
        if (rules.exactWidth && cells.size() != reader.Column())
            throw std::length_error(
                engine::Format("column count error,table count:{0},txt count:{1}", {reader.Column(), cells.size()}));
    } catch (const std::exception& error) {
        return RowFault{reader.Column(), error.what()};
    }
    return std::nullopt;
}

/// Logs the fault, or throws it after a line for developers, as the rules say.
void ReportRow(const RowFault& fault, const RowRules& rules, const std::string& file, std::string_view id);

/// A new row, as far as the line could be read.
template <class Row, RowRules Rules>
std::shared_ptr<const Row> ReadRow(const TableCells& cells, const std::string& file) {
    auto row = std::make_shared<Row>();
    if (const auto fault = FillRow<Table_Tamplet>(*row, cells, Rules)) ReportRow(*fault, Rules, file, cells[0]);
    return row;
}

}  // namespace client
