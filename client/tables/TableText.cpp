#include "client/tables/TableText.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <cmath>

#include "engine/base/Format.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

/// Calls back for each piece, empty ones included.
template <class Piece>
void ForEachPiece(std::string_view text, char separator, const Piece& piece) {
    std::size_t begin = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != separator) continue;
        piece(text.substr(begin, i - begin));
        begin = i + 1;
    }
    piece(text.substr(begin));
}

/// Cuts a text into lines.
class Lines {
public:
    Lines(std::string_view text, TableEnd end) : mText(text), mHasReturns(end == TableEnd::Text) {}

    bool HasMore() const { return mNext < mText.size(); }
    std::string_view Take() {
        Find(mFeed, '\n');
        // A pair "\r\n" then ends two lines, the second of which is empty: a comment.
        if (mHasReturns) Find(mReturn, '\r');
        const std::size_t end = mHasReturns ? std::min(mFeed, mReturn) : mFeed;
        std::string_view line = mText.substr(mNext, end - mNext);
        mNext = end + 1;
        if (line.ends_with('\r')) line.remove_suffix(1);
        return line;
    }

private:
    /// Each of them is looked for once, however seldom it comes.
    void Find(std::size_t& place, char what) const {
        if (mNext == 0 || place < mNext) place = std::min(mText.find(what, mNext), mText.size());
    }

    std::string_view mText;
    bool mHasReturns;
    std::size_t mNext = 0, mFeed = 0, mReturn = 0;
};

bool HasTwoCharacters(std::string_view line) {
    // None is longer than four bytes.
    if (line.size() > 4) return true;
    const auto isFirstByte = [](unsigned char byte) { return (byte & 0xC0) != 0x80; };
    return std::ranges::count_if(line, isFirstByte) >= 2;
}

}  // namespace

void ForEachTableRow(std::string_view text, TableEnd end, const TableLine& row, const TableLine& names,
                     const TableLine& comment) {
    enum { Preamble, Names, Rows } stage = Preamble;
    TableCells cells;
    for (Lines lines(text, end); lines.HasMore();) {
        const std::string_view line = lines.Take();
        if (end == TableEnd::ShortLine && !HasTwoCharacters(line)) return;
        cells.clear();
        ForEachPiece(line, '\t', [&](std::string_view cell) { cells.push_back(cell); });
        const std::string_view first = cells[0];
        if (stage == Preamble) {
            if (first == "INT") stage = Names;
        } else if (first.empty() || first == " " || first[0] == '#') {
            if (comment) comment(cells);
        } else if (stage == Names) {
            stage = Rows;
            if (names) names(cells);
        } else {
            row(cells);
        }
    }
}

std::vector<std::string_view> SplitText(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    ForEachPiece(text, separator, [&](std::string_view piece) { pieces.push_back(piece); });
    return pieces;
}

std::string OnOneLine(std::string_view text) {
    std::string line = boost::replace_all_copy(std::string(text), "\n", "\\n");
    std::erase(line, '\r');
    return line;
}

int StrictInt(std::string_view cell) {
    if (const auto number = engine::ParseInt32(cell)) return *number;
    throw engine::FormatError("Not a whole number: " + std::string(cell));
}

float StrictFloat(std::string_view cell) {
    const auto number = engine::ParseReal(cell);
    if (number && std::isfinite(static_cast<float>(*number))) return static_cast<float>(*number);
    throw engine::FormatError("Not a number: " + std::string(cell));
}

int Table_Tamplet::Convert_Int(std::string_view cell) {
    return engine::ParseInt32(cell).value_or(0);
}
float Table_Tamplet::Convert_Float(std::string_view cell) {
    return static_cast<float>(Convert_Double(cell));
}
double Table_Tamplet::Convert_Double(std::string_view cell) {
    return engine::ParseReal(cell).value_or(0);
}

std::string Table_Tamplet::Convert_String(std::string_view cell) {
    return boost::replace_all_copy(std::string(cell), "\\n", "\n");
}

void Table_Tamplet::Convert_Value(std::vector<int>& list, std::string_view cell) {
    if (!cell.empty()) ForEachPiece(cell, '|', [&](std::string_view piece) { list.push_back(StrictInt(piece)); });
}

void Table_Tamplet::Convert_Value(std::vector<std::vector<int>>& groups, std::string_view cell) {
    if (cell.empty()) return;
    ForEachPiece(cell, ';', [&](std::string_view group) {
        auto& list = groups.emplace_back();
        ForEachPiece(group, ',', [&](std::string_view piece) { list.push_back(StrictInt(piece)); });
    });
}

void Table_Tamplet::Convert_Value(std::vector<std::string>& list, std::string_view cell) {
    if (!cell.empty()) ForEachPiece(cell, '|', [&](std::string_view piece) { list.emplace_back(piece); });
}

}  // namespace client
