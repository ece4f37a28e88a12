#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/tables/TableText.h"

namespace client {

/// What all tables have in common.
class AnyTable {
public:
    virtual ~AnyTable() = default;
    AnyTable(const AnyTable&) = delete;
    AnyTable& operator=(const AnyTable&) = delete;

    const std::string& Name() const { return mName; }
    /// Replaces all rows by those of the text. The first key that is no number ends it: that is logged and thrown, and
    /// the rows before it stay.
    void Parse(std::string_view text, TableEnd end = TableEnd::ShortLine);

protected:
    explicit AnyTable(std::string name) : mName(std::move(name)) {}
    void LogMissing(int id) const;

private:
    virtual void Clear() = 0;
    virtual void Add(const TableCells& cells) = 0;

    std::string mName;
};

/// The rows of one table, by id. Whoever works with a row may keep it, even when the table is read anew.
///
///     if (const auto sound = Table::Sound.Get(id)) Play(sound->FullPathName);
///     for (const auto& point : Table::AttachPoint.Rows()) …
template <class Row>
class RowTable final : public AnyTable {
public:
    using Reader = std::shared_ptr<const Row> (*)(const TableCells& cells, const std::string& file);

    RowTable(std::string name, Reader reader) : AnyTable(std::move(name)), mReader(reader) {}

    /// Nothing, after a line in the log, when there is none.
    std::shared_ptr<const Row> Get(int id) const {
        const auto place = mPlaces.find(id);
        if (place != mPlaces.end()) return mRows[place->second];
        LogMissing(id);
        return nullptr;
    }
    /// In the order in which the ids first came in the text.
    const std::vector<std::shared_ptr<const Row>>& Rows() const { return mRows; }

private:
    void Clear() override {
        mRows.clear();
        mPlaces.clear();
    }
    void Add(const TableCells& cells) override {
        auto row = mReader(cells, Name() + ".txt");
        const auto [place, isNew] = mPlaces.try_emplace(StrictInt(cells[0]), static_cast<std::uint32_t>(mRows.size()));
        if (isNew)
            mRows.push_back(std::move(row));
        else
            mRows[place->second] = std::move(row);
    }

    Reader mReader;
    std::vector<std::shared_ptr<const Row>> mRows;
    boost::unordered_flat_map<int, std::uint32_t> mPlaces;
};

}  // namespace client
