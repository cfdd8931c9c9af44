#pragma once
// What all config tables share: statements, caches, messages. Table.h puts each table's own types around it.
//
// A row is read once and then shared by everyone who asks, until Clear. Rows, arrays and texts are never freed, so that
// whoever still holds some after a Clear may go on reading them. For the main thread only.
#include <tsl/ordered_map.h>

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "data/SqlValue.h"
#include "data/SqliteDatabase.h"
#include "data/SqliteQuery.h"

namespace SlgGame::TableMain {

enum class ColumnType : uint8_t {
  Int,
  Long,
  Bool,
  Float,
  Text,
  Ints,
  Longs,
  Floats,
  Texts,
  IntToInt,
  IntToText,
  LongToInt,
  TextToInt
};

struct Column {
  const char* name;
  ColumnType type;
  uint32_t offset;  // of its field in the row
};

class TableCore {
 public:
  struct Layout {
    const char* name;
    std::span<const Column> columns;  // in the order in which they are read
    size_t idIndex, rowSize;
    void (*make)(void* memory, const void* source);  // an empty row, or a copy of `source`
  };
  struct Rows {
    void** data = nullptr;  // none: not loaded
    size_t size = 0;
  };

  explicit TableCore(const Layout& layout);
  TableCore(const TableCore&) = delete;
  static const std::vector<TableCore*>& All();

  int Count();
  Rows Array();
  void LoadCache(const std::string& clause);
  void* Get(int64_t id, bool logNotFound);
  void* Get(std::string_view id, bool logNotFound);
  void* GetBy(std::string_view column, const ZSqlite::SqlValue& value, bool logNotFound);
  std::vector<void*> GetAllBy(std::string_view column, const ZSqlite::SqlValue& value, bool logNotFound);
  // By the condition that stands in `query`. The answer is remembered under the condition's text.
  Rows Read(int addSize, bool logNotFound);
  void* ReadOne(bool logNotFound);
  // The one changeable copy of this row, under an id of its own.
  void* Clone(const void* row, int32_t id);

  void UpdateTestGroup();
  void Clear();

  const Layout& layout() const { return layout_; }
  const std::string& SqlName() const { return sqlName_; }
  void SqlName(std::string name);
  const std::string& ColumnNames() const { return columnNames_; }
  bool Loaded() const { return loaded_; }

  // By id: a row, or none for an id that the table lacks. One block of memory, so that a first read allocates nothing.
  template <class Id>
  using Cache = tsl::ordered_map<Id, void*, std::hash<Id>, std::equal_to<Id>, std::allocator<std::pair<Id, void*>>,
                                 std::vector<std::pair<Id, void*>>>;
  const Cache<int64_t>& ByNumber() const { return numbers_; }
  const Cache<std::string_view>& ByText() const { return texts_; }
  const std::unordered_map<int32_t, void*>& Clones() const { return clones_; }

  bool printNotFoundError = true;
  ZSqlite::SqliteQuery query;
  // Test types, and the groups of each that have a table of their own: "name$type$group".
  std::vector<std::pair<std::string, std::vector<std::string>>> testGroups;

 private:
  using Query = ZSqlite::SqliteDatabase::QueryUtil;

  template <class Id>
  void* Find(Cache<Id>& dic, Id id, bool logNotFound);
  // The row that the query stands on: the shared one where its id was read before.
  void* Shared(Query& query);
  void* Build(Query& query);
  std::vector<void*> Select(const std::string& sql, const ZSqlite::SqlValue* value, size_t most);

  const Layout layout_;
  const bool textKey_;
  std::string columnNames_, sqlName_, selectById_;
  Cache<int64_t> numbers_;
  Cache<std::string_view> texts_;
  std::unordered_map<std::string, Rows> results_;
  std::unordered_map<std::string, void*> firstResults_;
  std::unordered_map<int32_t, void*> clones_;
  Rows array_;
  int count_ = 0;  // 0: not counted yet
  bool loaded_ = false;
  bool complete_ = false;  // every row was read: an id that isn't there doesn't exist
};

}  // namespace SlgGame::TableMain
