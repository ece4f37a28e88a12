#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client::DataTableEditor {

/// A list that an empty cell empties, also when the row is read anew. Others keep what they had.
template <class T>
class FreshList : public std::vector<T> {
public:
    using std::vector<T>::vector;
};

/// How cells become values: all throw engine::FormatError for a cell that does not fit. Lists begin anew, but an empty
/// cell leaves them as they are.
struct Table_Tamplet {
    static int Convert_Int(std::string_view cell);
    static float Convert_Float(std::string_view cell);
    static double Convert_Double(std::string_view cell);
    static std::string Convert_String(std::string_view cell) { return std::string(cell); }
    /// "1|2|3"
    static void Convert_Value(std::vector<int>& list, std::string_view cell);
    static void Convert_Value(std::vector<float>& list, std::string_view cell);
    /// "a||b": empty texts count.
    static void Convert_Value(std::vector<std::string>& list, std::string_view cell);
    /// "1,2;3"
    static void Convert_Value(std::vector<std::vector<int>>& groups, std::string_view cell);
    template <class T>
    static void Convert_Value(FreshList<T>& list, std::string_view cell) {
        list.clear();
        Convert_Value(static_cast<std::vector<T>&>(list), cell);
    }
};

}  // namespace client::DataTableEditor
