/*
 * Joins conditions with AND and writes each value as a literal.
 */
#include "data/SqliteQuery.h"

#include <stdexcept>

namespace ZSqlite {

void SqliteQuery::AppendStr(std::string_view condition) {
  if (!sb_.empty()) sb_ += " AND ";
  sb_ += condition;
}

void SqliteQuery::AppendCondition(std::string_view fieldName, const SqlValue& value, SqliteOperator op) {
  static constexpr const char* texts[] = {" = ", " > ", " < ", " >= ", " <= ", " != "};
  // Checked before anything is appended; as size_t a negative op is too large as well.
  if (size_t(op) >= std::size(texts)) throw std::invalid_argument("Unknown SqliteOperator");
  AppendStr(fieldName);
  sb_ += texts[size_t(op)];
  sb_ += value.Literal();
}

std::string QuoteName(std::string_view name) {
  std::string quoted = "`";
  // Doubled backticks stay within the name: a`b becomes `a``b`.
  for (char c : name) quoted.append(c == '`' ? 2 : 1, c);
  return quoted + "`";
}

}  // namespace ZSqlite
