#pragma once
#include <string>
#include <string_view>

#include "data/SqlValue.h"

namespace ZSqlite {

// GreaterThan and LessThan include the value; Greater and Less don't.
enum class SqliteOperator : int32_t { Equals, Greater, Less, GreaterThan, LessThan, NotEqual };

// Builds what follows WHERE. Names and whole conditions are the program's own; values may be anything.
class SqliteQuery {
 public:
  void AppendStr(std::string_view condition);
  void AppendCondition(std::string_view fieldName, const SqlValue& value, SqliteOperator op);
  const std::string& ToString() const { return sb_; }
  void Clear() { sb_.clear(); }

 private:
  std::string sb_;
};

// "`name`": also names that are words of SQL.
std::string QuoteName(std::string_view name);

}  // namespace ZSqlite
