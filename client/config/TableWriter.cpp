/*
 * Writes JSON into the config database: each top-level name is a table known to TableCore, each
 * entry below it a row. Write first runs CreateStatement for a table, then sends its rows through
 * WriteRow, which binds the columns by their ColumnType and packs collections into blobs. A row's
 * error gathers column, table and id on its way up. Rows that a table has already cached stay as
 * they were until its Clear.
 */
#include "config/TableWriter.h"

#include <tsl/ordered_map.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "data/SqliteException.h"
#include "host/base/Format.h"
#include "util/codecs/SimpleCollectionSerializer.h"

using Json = nlohmann::ordered_json;
using Tessaly::Utils::SimpleCollectionSerializer;
using ZSqlite::Bytes;

namespace SlgGame::TableMain::TableUtil {

namespace {

template <class T>
Bytes List(const Json& json) {
  Bytes cell;
  SimpleCollectionSerializer::Write(cell, json.is_null() ? std::vector<T>() : json.get<std::vector<T>>());
  return cell;
}

// Keys that are numbers stand in quotes.
template <class Key, class Value>
Bytes Map(const Json& json) {
  tsl::ordered_map<Key, Value> map;
  for (const auto& [name, value] : json.items()) {
    // stoll turns the key "12" into 12 and throws for a name that doesn't start with a number. A
    // null has no items and gives an empty map.
    if constexpr (std::is_same_v<Key, std::string>) map[name] = value.get<Value>();
    else map[Key(std::stoll(name))] = value.get<Value>();
  }
  Bytes cell;
  SimpleCollectionSerializer::Write(cell, map, false);
  return cell;
}

Bytes Collection(ColumnType type, const Json& value) {
  switch (type) {
    case ColumnType::Ints: return List<int32_t>(value);
    case ColumnType::Longs: return List<int64_t>(value);
    case ColumnType::Floats: return List<float>(value);
    case ColumnType::Texts: return List<std::string>(value);
    case ColumnType::IntToInt: return Map<int32_t, int32_t>(value);
    case ColumnType::IntToText: return Map<int32_t, std::string>(value);
    case ColumnType::LongToInt: return Map<int64_t, int32_t>(value);
    // Only TextToInt is left for this case, since Bind deals with the plain types itself.
    default: return Map<std::string, int32_t>(value);
  }
}

std::string SqlType(ColumnType type) {
  switch (type) {
    case ColumnType::Int:
    case ColumnType::Long:
    case ColumnType::Bool: return "INTEGER";
    case ColumnType::Float: return "REAL";
    case ColumnType::Text: return "TEXT";
    default: return "BLOB";
  }
}

// Throws for what the column would keep as another number.
int64_t Whole(ColumnType type, const Json& value) {
  if (value.is_null()) return 0;
  // get alone would cut 2.5 to 2, so the JSON type is tested as well, which also refuses 2.0. For
  // an Int, 3000000000 becomes -1294967296 in 32 bits, differs and throws.
  const auto number = value.get<int64_t>();
  if (!value.is_number_integer() || (type == ColumnType::Int && number != int32_t(number)))
    throw std::out_of_range(value.dump() + " is no whole number of this column's size");
  return number;
}

void Bind(ZSqlite::SqliteDatabase::QueryUtil& query, int index, ColumnType type, const Json& value) {
  switch (type) {
    case ColumnType::Int:
    case ColumnType::Long: return query.Bind(Whole(type, value), index);
    case ColumnType::Bool: return query.Bind(!value.is_null() && value.get<bool>(), index);
    case ColumnType::Float: return query.Bind(value.is_null() ? 0 : value.get<double>(), index);
    case ColumnType::Text:
      // A parameter that isn't bound is NULL in SQLite, so a null text is read back as absent, not
      // as empty.
      if (!value.is_null()) query.Bind(value.get<std::string>(), index);
      return;
    default: query.Bind(Collection(type, value), index);
  }
}

void WriteRow(ZSqlite::SqliteDatabase& database, const TableCore& table, const Json& row, const char* how) {
  auto columns = table.layout().columns;
  // Unknown names are refused first; the loop below goes by the table's columns and would pass
  // over a misspelt one.
  for (const auto& [name, value] : row.items())
    if (std::ranges::none_of(columns, [&](const Column& column) { return name == column.name; }))
      throw std::invalid_argument("there is no column " + name);

  // Three columns give "?,?,?". The statement names no columns, so the table must have them in
  // layout order, as CreateStatement lays them down.
  std::string places = "?";
  for (size_t i = 1; i < columns.size(); ++i) places += ",?";
  auto query = database.StartQuery(std::string(how) + " INTO " + table.SqlName() + " VALUES(" + places + ")");
  // SQLite counts parameters from 1. A column that the row leaves out is bound as null, so with
  // REPLACE it falls back to 0, NULL or an empty collection and doesn't keep its old value.
  for (int index = 1; const Column& column : columns) {
    try {
      Bind(query, index, column.type, row.value(column.name, Json()));
    } catch (const std::exception& e) {
      throw std::invalid_argument(std::string(column.name) + ": " + e.what());
    }
    ++index;
  }
  query.Step();
  try {
    query.Dispose();
  } catch (const ZSqlite::SqliteException&) {
    throw std::invalid_argument("a row needs an id, and one that no other row has");
  }
}

}  // namespace

std::string TableWriter::CreateStatement(const TableCore& table) {
  std::string columns;
  const auto& layout = table.layout();
  for (const Column& column : layout.columns) {
    columns += (columns.empty() ? "" : ", ") + ZSqlite::QuoteName(column.name) + " " + SqlType(column.type);
    // NOT NULL matters for a text id: SQLite would otherwise let NULL into such a primary key.
    if (&column == &layout.columns[layout.idIndex]) columns += " PRIMARY KEY NOT NULL";
  }
  return "CREATE TABLE IF NOT EXISTS " + table.SqlName() + "(" + columns + ")";
}

void TableWriter::Write(ZSqlite::SqliteDatabase& database, std::string_view json, bool replaces) {
  const Json tables = Json::parse(json);
  for (const auto& [name, rows] : tables.items()) {
    auto table = std::ranges::find_if(TableCore::All(), [&](const TableCore* one) { return name == one->layout().name; });
    if (table == TableCore::All().end()) throw std::invalid_argument("No table " + name);
    database.ExecuteNonQuery(CreateStatement(**table));
    const char* id = (*table)->layout().columns[(*table)->layout().idIndex].name;
    for (const Json& row : rows) {
      try {
        // The first bad row ends the whole call. Rows before it are not taken back here, so a
        // caller who wants all or none needs a transaction around it.
        WriteRow(database, **table, row, replaces ? "REPLACE" : "INSERT");
      } catch (const std::exception& e) {
        throw std::invalid_argument(Format("{0}, row {1}: {2}", name, row.value(id, Json()).dump(), e.what()));
      }
    }
  }
}

}  // namespace SlgGame::TableMain::TableUtil
