/*
 * Turns database cells into typed fields, from a running statement or from a buffered DataTable.
 * Parse turns away a negative index and hands the rest to the Read overload that fits field and
 * source; lists and maps end in Decode. ParseRow and SameRow know their fields only by ColumnType
 * and offset, so WithType first turns that type into a C++ one.
 */
#include "config/TableFIeldParser.h"

#include <sqlite3.h>

#include <stdexcept>

#include "util/codecs/SimpleCollectionSerializer.h"

namespace SlgGame::TableMain::TableUtil {

namespace {

using ZSqlite::Bytes;
using ZSqlite::DataTable;
using Reader = ZSqlite::SqliteDatabase::QueryUtil;

// A list or a map. One that ends early fails, so that no row holds half of it.
template <class Field>
void Decode(Field& field, std::span<const uint8_t> cell) {
  int offset = 0;
  if (!Tessaly::Utils::SimpleCollectionSerializer::Read(cell, offset, field))
    throw std::out_of_range("The cell ends before its values.");
}

// The blob is fetched before its size, since SQLite may convert the cell in the first call. NULL
// and an empty blob both give an empty span. The bytes belong to the statement and are gone after
// its next step or reset.
std::span<const uint8_t> Blob(sqlite3_stmt* row, int index) {
  auto* bytes = static_cast<const uint8_t*>(sqlite3_column_blob(row, index));
  return {bytes, size_t(sqlite3_column_bytes(row, index))};
}

// SQLite reads NULL as 0, so the numbers need no test for it. The cast keeps the low 32 bits:
// 4294967297 becomes 1.
void Read(int32_t& field, sqlite3_stmt* row, int index) { field = int32_t(sqlite3_column_int64(row, index)); }
void Read(int64_t& field, sqlite3_stmt* row, int index) { field = sqlite3_column_int64(row, index); }
void Read(bool& field, sqlite3_stmt* row, int index) { field = sqlite3_column_int64(row, index) == 1; }
void Read(float& field, sqlite3_stmt* row, int index) { field = float(sqlite3_column_double(row, index)); }
void Read(double& field, sqlite3_stmt* row, int index) { field = sqlite3_column_double(row, index); }
void Read(TableText& field, sqlite3_stmt* row, int index) {
  // NULL comes back as a null pointer and turns into an absent text. Anything else is copied by
  // Keep, because the statement's memory doesn't outlast the row.
  auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, index));
  field = text ? TableText::Keep({text, size_t(sqlite3_column_bytes(row, index))}) : TableText();
}
void Read(Bytes& field, sqlite3_stmt* row, int index) {
  auto cell = Blob(row, index);
  field.assign(cell.begin(), cell.end());
}
template <class Field>
void Read(Field& field, sqlite3_stmt* row, int index) {
  Decode(field, Blob(row, index));
}

template <class Field>
void Read(Field& field, const Reader& reader, int index) {
  Read(field, reader.Statement(), index);
}

// Calls `use` with a null pointer to what a column of this type is in a row.
auto WithType(ColumnType type, auto use) {
  // Without a default, a compiler can warn of a new ColumnType that has no case. The type must be
  // the field's real one, as the callers reinterpret memory by it.
  switch (type) {
    case ColumnType::Int: return use((int32_t*)nullptr);
    case ColumnType::Long: return use((int64_t*)nullptr);
    case ColumnType::Bool: return use((bool*)nullptr);
    case ColumnType::Float: return use((float*)nullptr);
    case ColumnType::Text: return use((TableText*)nullptr);
    case ColumnType::Ints: return use((std::vector<int32_t>*)nullptr);
    case ColumnType::Longs: return use((std::vector<int64_t>*)nullptr);
    case ColumnType::Floats: return use((std::vector<float>*)nullptr);
    case ColumnType::Texts: return use((std::vector<std::string_view>*)nullptr);
    case ColumnType::IntToInt: return use((TableMap<int32_t, int32_t>*)nullptr);
    case ColumnType::IntToText: return use((TableMap<int32_t, std::string_view>*)nullptr);
    case ColumnType::LongToInt: return use((TableMap<int64_t, int32_t>*)nullptr);
    case ColumnType::TextToInt: return use((TableMap<std::string_view, int32_t>*)nullptr);
  }
  throw std::logic_error("A column of no type");
}

void Read(int32_t& field, const DataTable& reader, int index) { field = reader.GetInt32(index); }
void Read(int64_t& field, const DataTable& reader, int index) { field = reader.GetInt64(index); }
void Read(bool& field, const DataTable& reader, int index) { field = reader.GetBoolean(index); }
void Read(float& field, const DataTable& reader, int index) { field = reader.GetFloat(index); }
void Read(double& field, const DataTable& reader, int index) { field = reader.GetDouble(index); }
void Read(TableText& field, const DataTable& reader, int index) { field = TableText::Keep(reader.GetString(index)); }
void Read(Bytes& field, const DataTable& reader, int index) { field = reader.GetBytes(index); }
template <class Field>
void Read(Field& field, const DataTable& reader, int index) {
  Decode(field, reader.GetBytes(index));
}

}  // namespace

// False means only that the column is lacking; a collection that can't be decoded throws. The
// template stands below the Read overloads because lookup for plain types such as int32_t finds
// only those declared before it.
template <class Field, class Reader>
bool TableFIeldParser::Parse(Field& field, const Reader& reader, int index) {
  if (index < 0) return false;
  Read(field, reader, index);
  return true;
}

// The template's body is in this file, so others can link only to the field types listed here,
// each for both sources. The macro is variadic because the comma between a map's key and value
// types would split its argument.
#define FIELD(...)                                                                     \
  template bool TableFIeldParser::Parse(__VA_ARGS__& field, const Reader&, int index); \
  template bool TableFIeldParser::Parse(__VA_ARGS__& field, const DataTable&, int index)
#define COLLECTIONS(T)         \
  FIELD(std::vector<T>);       \
  FIELD(TableMap<T, int32_t>); \
  FIELD(TableMap<T, int64_t>); \
  FIELD(TableMap<T, std::string_view>)
FIELD(int32_t);
FIELD(int64_t);
FIELD(bool);
FIELD(float);
FIELD(double);
FIELD(TableText);
FIELD(Bytes);
FIELD(std::vector<float>);
COLLECTIONS(int32_t);
COLLECTIONS(int64_t);
COLLECTIONS(std::string_view);
#undef COLLECTIONS
#undef FIELD

bool TableFIeldParser::Parse(const uint8_t*& field, int& size, const Reader& reader, int index) {
  if (index < 0) return false;
  std::span<const uint8_t> cell;
  reader.Blob(index, cell);
  field = cell.data();
  size = int(cell.size());
  return true;
}

void TableFIeldParser::ParseRow(std::byte* row, std::span<const Column> columns, const Reader& reader) {
  sqlite3_stmt* cells = reader.Statement();
  // Cells are matched by position, not by name: the third column is read from cell 2, wherever its
  // field lies. So the query must select the columns in layout order, and the row must already be
  // constructed, since Read assigns to its fields.
  for (int index = 0; const Column& column : columns) {
    WithType(column.type, [&]<class Field>(Field*) { Read(*reinterpret_cast<Field*>(row + column.offset), cells, index); });
    ++index;
  }
}

bool TableFIeldParser::SameRow(const std::byte* a, const std::byte* b, std::span<const Column> columns) {
  return std::ranges::all_of(columns, [&](const Column& column) {
    return WithType(column.type, [&]<class Field>(Field*) {
      auto& own = *reinterpret_cast<const Field*>(a + column.offset);
      auto& other = *reinterpret_cast<const Field*>(b + column.offset);
      // Comparing addresses also keeps an absent text apart from an empty one, which == would call
      // equal. It needs texts that went through Keep: one made from a literal has the literal's
      // address.
      if constexpr (std::same_as<Field, TableText>) return own.data() == other.data();  // equal texts are one
      else return own == other;
    });
  });
}

}  // namespace SlgGame::TableMain::TableUtil
