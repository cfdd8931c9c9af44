/*
 * Reads the rows of a config table from SQLite and, between two Clears, gives out the same address
 * for an id whichever way it is asked for. Find looks up a single id; Select and LoadCache pass
 * what a query yields through Shared; both ways end in Build, which fills the struct. Rows and
 * misses are cached until Clear, which frees no row, so pointers held elsewhere stay readable.
 * Errors of a query are reported through SQLiteHelper::Error instead of reaching the caller.
 */
#include "config/TableCore.h"

#include <tsl/robin_map.h>

#include <memory_resource>
#include <stdexcept>

#include "config/CloneConfig.h"
#include "config/TableFIeldParser.h"
#include "config/TableManager.h"
#include "config/TableText.h"
#include "data/SQLiteHelper.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "util/text/StringEx.h"

using ZSqlite::SQLiteHelper;
using ZSqlite::SqlValue;

namespace SlgGame::TableMain {

namespace {

// Where rows and arrays stay for good.
std::pmr::monotonic_buffer_resource& Memory() {
  static auto& memory = *new std::pmr::monotonic_buffer_resource(1 << 16);
  return memory;
}

TableCore::Rows NewArray(size_t size) {
  // At least one slot, so that data isn't null even for an empty table: RowArray's bool takes null
  // to mean that the table couldn't be read.
  auto* data = static_cast<void**>(Memory().allocate(std::max<size_t>(size, 1) * sizeof(void*)));
  std::fill_n(data, size, nullptr);
  return {data, size};
}

std::vector<TableCore*>& Tables() {
  // Local to the function, so it exists as soon as the first TableCore registers, in whatever
  // order statics are built.
  static std::vector<TableCore*> tables;
  return tables;
}

// Rows are never freed, and each restart clears the tables. So a row that says the same as before the Clear isn't kept a second
// time: the old one is given out again.
struct KeptRows {
  tsl::robin_map<size_t, std::byte*> beforeClear;  // the last one of each id, under IdNumber
  std::byte* spare = nullptr;                      // the next row is read into this one, and takes it only where it is new
};
KeptRows& KeptRowsOf(const TableCore& table) {
  static auto& all = *new std::unordered_map<const TableCore*, KeptRows>;
  return all[&table];
}

// The row's id as a number. For a text it is the address: equal texts of all rows lie at one place.
size_t IdNumber(const std::byte* row, const TableCore::Layout& layout) {
  const Column& column = layout.columns[layout.idIndex];
  const std::byte* id = row + column.offset;
  if (column.type == ColumnType::Text) return size_t(reinterpret_cast<const TableText*>(id)->data());
  return size_t(column.type == ColumnType::Int ? *reinterpret_cast<const int32_t*>(id) : *reinterpret_cast<const int64_t*>(id));
}

template <class... Args>
void Report(std::string_view format, const Args&... args) {
  SQLiteHelper::Error(Format(format, args...));
}

}  // namespace

TableText TableText::Keep(std::string_view text) { return TableText(Tessaly::Utils::StringEx::Intern(text)); }

TableCore::TableCore(const Layout& layout) : layout_(layout), textKey_(layout.columns[layout.idIndex].type == ColumnType::Text) {
  // The SELECT follows the order of the layout, so a column has the same index in both; Shared
  // reads the id that way.
  for (const Column& column : layout.columns) columnNames_ += (columnNames_.empty() ? "" : ",") + ZSqlite::QuoteName(column.name);
  SqlName(layout.name);
  Tables().push_back(this);
}

const std::vector<TableCore*>& TableCore::All() { return Tables(); }

void TableCore::SqlName(std::string name) {
  sqlName_ = std::move(name);
  // Contains the table's name, so it is rebuilt with it. Cached rows aren't touched here.
  selectById_ = "SELECT " + columnNames_ + " FROM " + sqlName_ + " WHERE id=?";
}

int TableCore::Count() {
  // 0 stands for not counted yet, so an empty or unreadable table is queried again each time.
  if (count_) return count_;
  try {
    auto query = SQLiteHelper::StartQuery("SELECT COUNT() FROM " + sqlName_);
    bool found = query.Step();
    if (found) count_ = int(query.Long(0));
    query.Dispose();
    if (!found) Report("找不到{0}表", sqlName_);
  } catch (...) {
    Report("{0} 表查询时报错\n{1}", sqlName_, host::ExceptionText());
  }
  return count_;
}

TableCore::Rows TableCore::Array() {
  LoadCache("");
  return loaded_ ? array_ : Rows();
}

void TableCore::LoadCache(const std::string& clause) {
  // A read with a clause is done each time, and what it leaves is then what Array returns.
  if (loaded_ && clause.empty()) return;
  size_t count = size_t(Count());
  try {
    auto query = SQLiteHelper::StartQuery("SELECT " + columnNames_ + " FROM " + sqlName_ + " " + clause);
    array_ = NewArray(count);
    textKey_ ? texts_.reserve(count) : numbers_.reserve(count);
    size_t read = 0;
    for (; query.Step(); ++read) {
      // The count may be an older, cached one. With 3 counted, a fourth row stops here before
      // data[3] is written.
      if (read == count) throw std::out_of_range("More rows than were counted");
      array_.data[read] = Shared(query);
    }
    query.Dispose();
    loaded_ = true;
    // Once as many rows as counted were read, Find answers an unknown id with null and no query. A
    // later clause that leaves fewer rows doesn't undo this.
    complete_ |= read == count;
  } catch (...) {
    Report("{0} GetArrrayList error\n{1}", sqlName_, host::ExceptionText());
  }
}

template <class Id>
void* TableCore::Find(Cache<Id>& dic, Id id, bool logNotFound) {
  if (auto known = dic.find(id); known != dic.end()) return known->second;
  if (complete_) return nullptr;
  void* row = nullptr;
  std::string fault;  // told last: whoever hears of it may ask this table, or clear it
  try {
    auto query = SQLiteHelper::StartQuery(selectById_);
    query.Bind(id, 1);
    if (query.Step()) row = Build(query);
    query.Dispose();
    if (!row && logNotFound && printNotFoundError) fault = Format("{0} 表找不到 id={1} 的数据", sqlName_, id);
  } catch (...) {
    fault = Format("{0} 表查询时报错 id={1}\n{2}", sqlName_, id, host::ExceptionText());
  }
  // The key stays in the map after the caller's text may be gone, so it must be the interned copy.
  if constexpr (std::is_same_v<Id, std::string_view>) id = TableText::Keep(id);
  // Null is stored too, even after a failed query, so the same id isn't queried or reported again
  // until Clear.
  dic.emplace(id, row);
  if (!fault.empty()) SQLiteHelper::Error(fault);
  return row;
}

void* TableCore::Get(int64_t id, bool logNotFound) { return Find(numbers_, id, logNotFound); }

void* TableCore::Get(std::string_view id, bool logNotFound) {
  if (!id.data()) throw std::invalid_argument(sqlName_ + ": absent id");
  return Find(texts_, id, logNotFound);
}

// Parses into the spare row and compares it with the one that had this id before a Clear. If they
// agree, the old address is returned and the spare stays for the next call; otherwise the spare
// itself is given out and the next call allocates another. So a row 7 that is unchanged after a
// restart keeps its address.
void* TableCore::Build(Query& query) {
  using Parser = TableUtil::TableFIeldParser;
  auto& [beforeClear, spare] = KeptRowsOf(*this);
  if (!spare) layout_.make(spare = static_cast<std::byte*>(Memory().allocate(layout_.rowSize)), nullptr);
  Parser::ParseRow(spare, layout_.columns, query);
  const auto known = beforeClear.find(IdNumber(spare, layout_));
  if (known != beforeClear.end() && Parser::SameRow(known->second, spare, layout_.columns)) return known->second;
  return std::exchange(spare, nullptr);
}

// Reads the id alone first, so a row that is already cached isn't parsed again. The result is null
// where Get has cached a miss for this id.
void* TableCore::Shared(Query& query) {
  int idIndex = int(layout_.idIndex);
  const Column& id = layout_.columns[layout_.idIndex];
  if (textKey_) {
    std::string_view text;
    query.Text(idIndex, text);
    if (!text.data()) throw std::invalid_argument("A row without id");
    if (auto known = texts_.find(text); known != texts_.end()) return known->second;
    auto* row = static_cast<std::byte*>(Build(query));
    // `text` comes from the query, so the key is taken from the row, which stays for good.
    return texts_[*reinterpret_cast<TableText*>(row + id.offset)] = row;
  }
  int64_t number = query.Long(idIndex);
  // Callers ask for an Int id as an int32_t, so a stored 4294967301 goes under 5.
  if (id.type == ColumnType::Int) number = int32_t(number);
  if (auto known = numbers_.find(number); known != numbers_.end()) return known->second;
  return numbers_[number] = Build(query);
}

// The first rows, `most` of them.
std::vector<void*> TableCore::Select(const std::string& sql, const SqlValue* value, size_t most) {
  std::vector<void*> rows;
  auto query = SQLiteHelper::StartQuery(sql);
  if (value) query.Bind(*value, 1);
  while (rows.size() < most && query.Step()) rows.push_back(Shared(query));
  query.Dispose();
  return rows;
}

void* TableCore::GetBy(std::string_view column, const SqlValue& value, bool logNotFound) {
  try {
    auto rows = Select("SELECT " + columnNames_ + " FROM " + sqlName_ + " WHERE " + ZSqlite::QuoteName(column) + "=?", &value, 1);
    if (!rows.empty() && rows[0]) return rows[0];
    if (logNotFound && printNotFoundError) Report("{0} 表找不到列={1} 值={2} 的数据", sqlName_, column, value.Text());
  } catch (...) {
    Report("{0} 表查询时报错 列={1} 值={2}\n{3}", sqlName_, column, value.Text(), host::ExceptionText());
  }
  return nullptr;
}

std::vector<void*> TableCore::GetAllBy(std::string_view column, const SqlValue& value, bool logNotFound) {
  try {
    auto rows =
        Select("SELECT " + columnNames_ + " FROM " + sqlName_ + " WHERE " + ZSqlite::QuoteName(column) + "=?", &value, SIZE_MAX);
    if (rows.empty() && logNotFound && printNotFoundError)
      Report("{0} not found key={1} value={2}", sqlName_, column, value.Text());
    return rows;
  } catch (...) {
    Report("{0} 表查询时报错 列={1} 值={2}的数据\n{3}", sqlName_, column, value.Text(), host::ExceptionText());
    return {};
  }
}

TableCore::Rows TableCore::Read(int addSize, bool logNotFound) {
  if (auto known = results_.find(query.ToString()); known != results_.end()) return known->second;
  const std::string condition = query.ToString();
  std::vector<void*> rows;
  std::string fault;
  try {
    rows = Select("SELECT " + columnNames_ + " FROM " + sqlName_ + " WHERE " + condition, nullptr, SIZE_MAX);
    if (rows.empty() && logNotFound && printNotFoundError) fault = Format("{0} not found condition={1}", sqlName_, condition);
  } catch (...) {
    fault = Format("{0} condition={1}\n{2}", sqlName_, condition, host::ExceptionText());
  }
  // Stored before the error goes out, as its handler may use or clear this table. `result` is a
  // copy and its memory isn't freed, so it survives that. The slots past the rows stay null for
  // the caller.
  const Rows result = results_[condition] = NewArray(rows.size() + size_t(addSize));
  std::copy(rows.begin(), rows.end(), result.data);
  if (!fault.empty()) SQLiteHelper::Error(fault);
  return result;
}

void* TableCore::ReadOne(bool logNotFound) {
  if (auto known = firstResults_.find(query.ToString()); known != firstResults_.end()) return known->second;
  const std::string condition = query.ToString();
  const Rows rows = Read(0, logNotFound);
  // An earlier Read may have left spare slots alone; data[0] is null then, which again means no
  // row.
  void* first = rows.size ? rows.data[0] : nullptr;
  if (results_.contains(condition)) firstResults_[condition] = first;  // else the table was cleared as it complained
  return first;
}

void* TableCore::Clone(const void* row, int32_t id) {
  // Refers to the slot in the map, which is filled at the end; if the copying throws, it stays
  // null and the next call tries again.
  void*& clone = clones_[id];
  if (clone) return clone;
  auto* copy = static_cast<std::byte*>(Memory().allocate(layout_.rowSize));
  layout_.make(copy, row);
  for (const Column& column : layout_.columns) {
    if (column.type != ColumnType::Text) continue;
    auto& text = *reinterpret_cast<TableText*>(copy + column.offset);
    text = CloneConfigStringUtil::CloneString(text);
  }
  *reinterpret_cast<int32_t*>(copy + layout_.columns[layout_.idIndex].offset) = id;
  return clone = copy;
}

void TableCore::UpdateTestGroup() {
  if (testGroups.empty()) return;
  // Starts from the layout's name, not the current one, so suffixes don't pile up and a table
  // without a matching group gets its plain name back. Only the first type with a match counts:
  // type "A" with group "b" adds "$A$b".
  std::string name = layout_.name;
  for (const auto& [type, groups] : testGroups) {
    auto group = std::find_if(groups.begin(), groups.end(),
                              [&](const std::string& one) { return TableUtil::TableManager::CheckTestGroup(type, one); });
    if (group == groups.end()) continue;
    name += "$" + type + "$" + *group;
    break;
  }
  if (name == sqlName_) return;
  SqlName(name);
  // The cached rows come from the table of the old name, so they must go with it.
  Clear();
}

void TableCore::Clear() {
  // Must run before the maps are emptied, as they hold the addresses that Build compares with
  // later. Cached misses are null and leave nothing to keep.
  auto keep = [&beforeClear = KeptRowsOf(*this).beforeClear, this](const auto& rows) {
    for (const auto& [id, row] : rows)
      if (auto* known = static_cast<std::byte*>(row)) beforeClear[IdNumber(known, layout_)] = known;
  };
  keep(numbers_);
  keep(texts_);
  numbers_.clear();
  texts_.clear();
  results_.clear();
  firstResults_.clear();
  // Clones aren't kept for reuse: the next Clone makes a new copy, without the changes made to the
  // old one.
  clones_.clear();
  array_ = {};
  count_ = 0;
  loaded_ = complete_ = false;
}

}  // namespace SlgGame::TableMain
