#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The cells of one line, as they stand in it.
using TableCells = std::vector<std::string_view>;

enum class TableEnd {
    ShortLine,  ///< the first line of fewer than two characters ends the table
    Text        ///< only the end of the text does; a lone carriage return ends a line, too
};

/// Calls back for each row of a table: tab-separated lines, the rows behind the header, which begins with "INT", and
/// the line of names after it. Lines that begin with "#", a tab or a single blank cell are comments. `names` gets the
/// line of names, `comment` the comments behind the header.
using TableLine = std::function<void(const TableCells& cells)>;
void ForEachTableRow(std::string_view text, TableEnd end, const TableLine& row, const TableLine& names = {},
                     const TableLine& comment = {});

/// All pieces, empty ones included; an empty text is one empty piece.
std::vector<std::string_view> SplitText(std::string_view text, char separator);

/// How cells become values. Numbers never fail: what is none is 0. The elements of lists must be whole numbers, else
/// engine::FormatError is thrown; those before it stay appended.
struct Table_Tamplet {
    static int Convert_Int(std::string_view cell);
    static float Convert_Float(std::string_view cell);
    static double Convert_Double(std::string_view cell);
    /// With a line break for each "\n" that is written out.
    static std::string Convert_String(std::string_view cell);
    /// "1|2|3"
    static void Convert_Value(std::vector<int>& list, std::string_view cell);
    /// "1,2;3"
    static void Convert_Value(std::vector<std::vector<int>>& groups, std::string_view cell);
    /// "a||b": empty texts count.
    static void Convert_Value(std::vector<std::string>& list, std::string_view cell);
};

/// With "\n" written out for each line break, and without carriage returns.
std::string OnOneLine(std::string_view text);

// The number in a cell; for anything else both throw engine::FormatError.
int StrictInt(std::string_view cell);
float StrictFloat(std::string_view cell);

}  // namespace client
