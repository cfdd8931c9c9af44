/*
 * Turns one value into something SQLite can use, by visiting the variant value_. Bind hands it to
 * a prepared statement as a parameter, while Literal and Text write it out. Literal handles truth
 * values, NULL and texts itself and leaves the rest to Text.
 */
#include "data/SqlValue.h"

#include <sqlite3.h>

#include "data/SqliteException.h"
#include "host/base/Format.h"

namespace ZSqlite {

namespace {
// Makes one overloaded callable out of several lambdas, so that std::visit picks the case by the
// type held.
template <class... Cases>
struct Match : Cases... {
  using Cases::operator()...;
};
}  // namespace

void SqlValue::Bind(sqlite3_stmt* statement, int index) const {
  // A float has no case of its own and goes to the double one, as that promotion beats a
  // conversion to bool or int64_t.
  int result =
      std::visit(Match{
                     [&](std::nullptr_t) { return sqlite3_bind_null(statement, index); },
                     [&](bool value) { return sqlite3_bind_int(statement, index, value); },
                     [&](int64_t value) { return sqlite3_bind_int64(statement, index, value); },
                     [&](double value) { return sqlite3_bind_double(statement, index, value); },
                     [&](std::string_view text) {
                       // SQLITE_TRANSIENT makes SQLite copy the text at once, so the viewed string
                       // needn't live until the statement runs.
                       return sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
                     },
                     [&](std::span<const uint8_t> bytes) {
                       // Without data SQLite would bind NULL.
                       if (bytes.empty()) return sqlite3_bind_zeroblob(statement, index, 0);
                       return sqlite3_bind_blob64(statement, index, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
                     },
                     [&](const Unknown& other) -> int {
                       throw SqliteException(Format("SQLite bind error: unknown type={0} value={1}", other.type, other.value));
                     },
                 },
                 value_);
  // A statement may leave out the last fields of a record.
  if (result != SQLITE_OK && result != SQLITE_RANGE) throw SqliteException(sqlite3_errstr(result));
}

std::string SqlValue::Literal() const {
  if (auto* truth = std::get_if<bool>(&value_)) return *truth ? "1" : "0";
  if (std::holds_alternative<std::nullptr_t>(value_)) return "NULL";
  auto* text = std::get_if<std::string_view>(&value_);
  if (!text) return Text();
  std::string quoted = "'";
  // Doubling quotes keeps the value from ending the literal early: it's becomes 'it''s'.
  for (char c : *text) quoted.append(c == '\'' ? 2 : 1, c);
  return quoted + "'";
}

std::string SqlValue::Text() const {
  return std::visit(Match{
                        [](std::nullptr_t) { return std::string(); },
                        [](std::span<const uint8_t> bytes) { return Format("{0} bytes", bytes.size()); },
                        [](const Unknown& other) { return ToText(other.value); },
                        [](const auto& value) { return ToText(value); },
                    },
                    value_);
}

}  // namespace ZSqlite
