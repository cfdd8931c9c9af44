#pragma once
// Moves a column of a result row into a field:
//
//   numbers, true (1 and nothing else), TableText, bytes; std::vector of int32_t, int64_t, float and std::string_view;
//   TableMap from int32_t, int64_t or std::string_view to int32_t, int64_t or std::string_view
//
// Reader is a running query or a buffered result. A column index below 0 stands for a column that the database lacks:
// the field stays as it is, and the answer is false.
#include "config/TableCore.h"
#include "config/TableText.h"
#include "data/DataTable.h"

namespace SlgGame::TableMain::TableUtil {

struct TableFIeldParser {
  template <class Field, class Reader>
  static bool Parse(Field& field, const Reader& reader, int index);
  // Lists and maps are always read from the cell itself.
  template <class Field>
  static bool ParseUnsafe(Field& field, const ZSqlite::SqliteDatabase::QueryUtil& reader, int index) {
    return Parse(field, reader, index);
  }
  // The cell's own bytes, until the reader moves on.
  static bool Parse(const uint8_t*& field, int& size, const ZSqlite::SqliteDatabase::QueryUtil& reader, int index);

  // All columns of a table's row.
  static void ParseRow(std::byte* row, std::span<const Column> columns, const ZSqlite::SqliteDatabase::QueryUtil& reader);
  static bool SameRow(const std::byte* a, const std::byte* b, std::span<const Column> columns);
};

}  // namespace SlgGame::TableMain::TableUtil
