#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/tables/KeyedRows.h"
#include "client/tables/TableText.h"

namespace client {

/// The common part of all tables.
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

    /// Null, after a line in the log, when there is none.
    std::shared_ptr<const Row> Get(int id) const {
        auto row = mRows.Find(id);
        if (!row) LogMissing(id);
        return row;
    }
    /// In the order in which the ids first came in the text.
    const std::vector<std::shared_ptr<const Row>>& Rows() const { return mRows.Rows(); }

private:
    void Clear() override { mRows.Clear(); }
    void Add(const TableCells& cells) override {
        auto row = mReader(cells, Name() + ".txt");
        mRows.Set(StrictInt(cells[0]), std::move(row));
    }

    Reader mReader;
    KeyedRows<int, const Row> mRows;
};

}  // namespace client
