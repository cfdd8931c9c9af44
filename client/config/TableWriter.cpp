#include "config/TableWriter.h"

#include <tsl/ordered_map.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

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

void WriteRow(ZSqlite::SqliteDatabase& database, const TableCore& table, const Json& row) {
  auto columns = table.layout().columns;
  for (const auto& [name, value] : row.items())
    if (std::ranges::none_of(columns, [&](const Column& column) { return name == column.name; }))
      throw std::invalid_argument(table.SqlName() + " has no column " + name);

  std::string places = "?";
  for (size_t i = 1; i < columns.size(); ++i) places += ",?";
  auto query = database.StartQuery("REPLACE INTO " + table.SqlName() + " VALUES(" + places + ")");
  for (int index = 1; const Column& column : columns) {
    Json value = row.value(column.name, Json());
    switch (column.type) {
      case ColumnType::Int:
      case ColumnType::Long: query.Bind(value.is_null() ? 0 : value.get<int64_t>(), index); break;
      case ColumnType::Bool: query.Bind(!value.is_null() && value.get<bool>(), index); break;
      case ColumnType::Float: query.Bind(value.is_null() ? 0 : value.get<double>(), index); break;
      case ColumnType::Text:
        if (!value.is_null()) query.Bind(value.get<std::string>(), index);
        break;
      default: query.Bind(Collection(column.type, value), index);
    }
    ++index;
  }
  query.Step();
  query.Dispose();
}

}  // namespace

std::string TableWriter::CreateStatement(const TableCore& table) {
  std::string columns;
  const auto& layout = table.layout();
  for (const Column& column : layout.columns) {
    columns += (columns.empty() ? "" : ", ") + ZSqlite::QuoteName(column.name) + " " + SqlType(column.type);
    if (&column == &layout.columns[layout.idIndex]) columns += " PRIMARY KEY NOT NULL";
  }
  return "CREATE TABLE IF NOT EXISTS " + table.SqlName() + "(" + columns + ")";
}

void TableWriter::Write(ZSqlite::SqliteDatabase& database, std::string_view json) {
  const Json tables = Json::parse(json);
  for (const auto& [name, rows] : tables.items()) {
    auto table = std::ranges::find_if(TableCore::All(), [&](const TableCore* one) { return name == one->layout().name; });
    if (table == TableCore::All().end()) throw std::invalid_argument("No table " + name);
    database.ExecuteNonQuery(CreateStatement(**table));
    for (const Json& row : rows) WriteRow(database, **table, row);
  }
}

}  // namespace SlgGame::TableMain::TableUtil
