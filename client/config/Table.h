#pragma once
// The face of a config table. Row is its row struct, which also names the table:
//
//   if (auto* skill = TableBattle_Skill::Get(id)) Play(skill->SkillAction);
//   auto* trap = TableAlliance_Boss_Main::Query().Key_State(state).ReadOne();
#include <type_traits>

#include "config/TableCore.h"
#include "config/TableText.h"

namespace SlgGame::TableMain {

// Rows of one table; an entry may be empty. False where the table couldn't be read.
template <class Row>
struct RowArray : std::span<Row*> {
  RowArray() = default;
  RowArray(TableCore::Rows rows) : std::span<Row*>(reinterpret_cast<Row**>(rows.data), rows.size) {}
  explicit operator bool() const { return this->data(); }
};

template <class Row, class Key>
struct Table {
  using Id = std::conditional_t<std::is_integral_v<Key>, Key, std::string_view>;

  static int count() { return Row::Core.Count(); }
  static RowArray<Row> array() { return Row::Core.Array(); }
  // Reads the rows that a clause (" WHERE ...", " ORDER BY ...") leaves, into an array as long as the table.
  static void LoadCache(const std::string& sqlStatement = "") { Row::Core.LoadCache(sqlStatement); }

  static Row* Get(Id id, bool logNotFoundError = true) { return static_cast<Row*>(Row::Core.Get(id, logNotFoundError)); }
  static bool GetConfig(Id id, Row*& config, bool logNotFoundError = true) {
    config = Get(id, logNotFoundError);
    return config;
  }
  // The first row with this value in a column.
  static bool GetConfig(std::string_view fieldName, const ZSqlite::SqlValue& fieldValue, Row*& config,
                        bool logNotFoundError = true) {
    config = static_cast<Row*>(Row::Core.GetBy(fieldName, fieldValue, logNotFoundError));
    return config;
  }
  // All of them, from arr[arrOffset] on. The array has arrAddSize slots more, for the caller.
  static bool GetConfig(std::string_view fieldName, const ZSqlite::SqlValue& fieldValue, std::vector<Row*>& arr, int arrAddSize = 0,
                        int arrOffset = 0, bool logNotFoundError = true) {
    auto rows = Row::Core.GetAllBy(fieldName, fieldValue, logNotFoundError);
    arr.assign(rows.size() + size_t(arrAddSize), nullptr);
    for (size_t i = 0; i < rows.size(); ++i) arr.at(i + size_t(arrOffset)) = static_cast<Row*>(rows[i]);
    return !rows.empty();
  }

  static void UpdateTestGroup() { Row::Core.UpdateTestGroup(); }
  static void Clear() { Row::Core.Clear(); }
  // A table is ready from the start.
  static void Init() {}
  static void CheckInit() {}

  static std::string TAG() { return std::string("Table") + _Tag(); }
  static const char* _Tag() { return Row::Core.layout().name; }
  // The SQL table that is read. Rows from the one before stay until Clear.
  static const std::string& SqlName() { return Row::Core.SqlName(); }
  static void SqlName(std::string name) { Row::Core.SqlName(std::move(name)); }
  static const std::string& columnNames() { return Row::Core.ColumnNames(); }  // "`Rewards`,`id`"
  static int idIndex() { return int(Row::Core.layout().idIndex); }
  static bool resLoaded() { return Row::Core.Loaded(); }
  static bool printNotFoundError() { return Row::Core.printNotFoundError; }
  static void printNotFoundError(bool print) { Row::Core.printNotFoundError = print; }
  // A copy of what was asked for so far, with none for the ids that the table lacks.
  static auto dic() {
    if constexpr (std::is_integral_v<Key>) return Typed(Row::Core.ByNumber());
    else return Typed(Row::Core.ByText());
  }

 protected:
  static auto Typed(const auto& rows) {
    TableMap<Id, Row*> typed;
    for (auto [id, row] : rows) typed.emplace(Id(id), static_cast<Row*>(row));
    return typed;
  }
};

// Rows of these tables are copied where one holder needs other values than the rest.
template <class Row>
struct ClonedTable : Table<Row, int32_t> {
  static constexpr int32_t IDAddNumber = 100000000;
  // One copy a row, shared by all who ask for it, under the row's id plus IDAddNumber. Get doesn't find it.
  static Row* Clone(const Row* inTable) {
    return static_cast<Row*>(Row::Core.Clone(inTable, int32_t(uint32_t(inTable->id) + IDAddNumber)));
  }
  static auto CloneTableDic() { return ClonedTable::Typed(Row::Core.Clones()); }
};

// Conditions of a table's one query; asking for the query empties it.
template <class Row, class Self>
struct TableQuery {
  Self AppendCondition(std::string_view condition) const {
    Row::Core.query.AppendStr(condition);
    return {};
  }
  const std::string& ToString() const { return Row::Core.query.ToString(); }
  void Clear() const { Row::Core.query.Clear(); }
  // With arrAddSize empty slots at the end, unless this condition was read before.
  RowArray<Row> Read(int arrAddSize = 0, bool logNotFoundError = true) const {
    return Row::Core.Read(arrAddSize, logNotFoundError);
  }
  Row* ReadOne(bool logNotFoundError = true) const { return static_cast<Row*>(Row::Core.ReadOne(logNotFoundError)); }

 protected:
  static Self Where(const char* column, const ZSqlite::SqlValue& value, ZSqlite::SqliteOperator op) {
    Row::Core.query.AppendCondition(column, value, op);
    return {};
  }
};

}  // namespace SlgGame::TableMain
