/*
 * Copies the result of a query into memory, cell by cell with the type SQLite reports, and lets
 * callers step through it. A fresh table has no current row, so Read must succeed once before
 * cells are asked for.
 */
#include "data/DataTable.h"

#include <sqlite3.h>

#include <algorithm>
#include <stdexcept>

#include "data/SqliteDatabase.h"

namespace ZSqlite {

void DataTable::AddRow(Row values) {
  if (size_t(values.Count()) != Columns.size())
    throw std::out_of_range("The number of values in the row must match the number of column");
  Rows.push_back(std::move(values));
}

bool DataTable::Read() {
  hasCurrent_ = next_ < Rows.size();
  // Moves on just when there was a row. At the end next_ stays at the row count, so further calls
  // keep returning false.
  next_ += hasCurrent_;
  return hasCurrent_;
}

const Row& DataTable::Current() const {
  if (!HasRows()) throw std::out_of_range("No current row");
  return Rows.at(next_ - 1);
}

void DataTable::GetBytes(int idx, int64_t, std::span<uint8_t> buffer, size_t bufferOffset, size_t length) const {
  const Bytes& bytes = GetBytes(idx);
  // Must come before the subtraction below, which would wrap around to a huge size.
  if (bufferOffset > buffer.size()) throw std::out_of_range("Offset behind the buffer");
  // The smallest limit wins: length 10, a cell of 4 bytes and 2 places left in the buffer copy 2
  // bytes.
  std::copy_n(bytes.begin(), std::min({length, bytes.size(), buffer.size() - bufferOffset}),
              buffer.begin() + std::ptrdiff_t(bufferOffset));
}

DataTable SqliteDatabase::ExecuteQuery(const std::string& query) {
  QueryUtil running = StartQuery(query);
  DataTable table = CollectQuery(running);
  running.Dispose();
  return table;
}

DataTable SqliteDatabase::CollectQuery(QueryUtil& query) {
  DataTable table;
  int count = query.Count();
  for (int i = 0; i < count; ++i) table.Columns.emplace_back(query.Name(i) ? query.Name(i) : "");
  while (query.Step()) {
    Row row;
    for (int i = 0; i < count; ++i) {
      // SQLite types each cell, not each column, so the type is asked anew in every row.
      switch (query.Type(i)) {
        case SQLITE_INTEGER: row.Add(query.Long(i)); break;
        case SQLITE_FLOAT: row.Add(query.Double(i)); break;
        case SQLITE_TEXT: row.Add(query.Text(i)); break;
        case SQLITE_BLOB: row.Add(query.Blob(i)); break;
        default: row.Add();
      }
    }
    table.AddRow(std::move(row));
  }
  return table;
}

}  // namespace ZSqlite
