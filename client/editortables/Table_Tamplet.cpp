/*
 * Turns the text of cells into numbers and lists. Single values pass through Expect, which makes
 * one kind of exception of all that does not fit, and flat lists through Refill, which differs
 * only in the conversion of a piece.
 */
#include "client/editortables/Table_Tamplet.h"

#include <cmath>

#include "client/tables/TableText.h"
#include "engine/base/Format.h"
#include "engine/base/Numbers.h"

namespace client::DataTableEditor {
namespace {

/// The number as a T. Throws for text that is no number, and for a number too large for a float.
template <class T, class Number>
T Expect(const std::optional<Number>& number, const char* fault, std::string_view cell) {
    // The test comes after the cast: 1e39 is finite as a double but infinite as a float, so only
    // Convert_Float refuses it.
    if (number && std::isfinite(static_cast<T>(*number))) return static_cast<T>(*number);
    throw engine::FormatError(engine::Format(fault, {cell}));
}

template <class T, class Convert>
void Refill(std::vector<T>& list, std::string_view cell, char separator, const Convert& convert) {
    if (cell.empty()) return;
    // The old list is gone before the first piece is converted, so "1|x|3" throws and leaves just
    // the 1.
    list.clear();
    for (const std::string_view piece : SplitText(cell, separator)) list.push_back(convert(piece));
}

}  // namespace

int Table_Tamplet::Convert_Int(std::string_view cell) {
    return Expect<int>(engine::ParseInt32(cell), "Convert_Int Error!  {0}", cell);
}
float Table_Tamplet::Convert_Float(std::string_view cell) {
    return Expect<float>(engine::ParseReal(cell), "Convert_Float Error!  {0}", cell);
}
double Table_Tamplet::Convert_Double(std::string_view cell) {
    return Expect<double>(engine::ParseReal(cell), "Convert_Double Error!  {0}", cell);
}

void Table_Tamplet::Convert_Value(std::vector<int>& list, std::string_view cell) {
    Refill(list, cell, '|', StrictInt);
}
void Table_Tamplet::Convert_Value(std::vector<float>& list, std::string_view cell) {
    Refill(list, cell, '|', StrictFloat);
}
void Table_Tamplet::Convert_Value(std::vector<std::string>& list, std::string_view cell) {
    Refill(list, cell, '|', Convert_String);
}

void Table_Tamplet::Convert_Value(std::vector<std::vector<int>>& groups, std::string_view cell) {
    if (cell.empty()) return;
    groups.clear();
    // "1,2;3" is first cut into "1,2" and "3", which gives a list of two numbers and one of a
    // single number.
    for (const std::string_view group : SplitText(cell, ';')) {
        auto& list = groups.emplace_back();
        for (const std::string_view piece : SplitText(group, ',')) list.push_back(StrictInt(piece));
    }
}

}  // namespace client::DataTableEditor
