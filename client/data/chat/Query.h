#pragma once
// A kept statement while it is in use: bound at the start, ready for the next user at the end.
//
//   Query rows(database, "SELECT name FROM tUser WHERE id=?", id);
//   while (rows.Next()) Add(rows->Text(0));
//
// Values are texts, bytes, numbers, enumerations, and tuples, ranges and optionals of those. The same text must not be
// in use twice at a time.
#include <optional>
#include <tuple>

#include "data/chat/Database.h"

namespace Tessaly::Sqlite::Handle {

class Query {
 public:
  template <class... Values>
  Query(Database& database, std::string_view sql, const Values&... values) : use_(&database.Kept(sql)) {
    (Bind(values), ...);
  }

  // False when there is no further row.
  bool Next() { return !use_->Step(); }
  const Statement* operator->() const { return use_.get(); }
  const Statement& operator*() const { return *use_; }

 private:
  template <class T>
  void Bind(const T& value) {
    if constexpr (std::is_enum_v<T>) Bind(int64_t(value));
    else if constexpr (std::is_constructible_v<ZSqlite::SqlValue, const T&>) use_->Bind(value, ++bound_);
    else if constexpr (requires { value.has_value(); }) value ? Bind(*value) : Bind(nullptr);
    else if constexpr (std::ranges::range<T>)
      for (const auto& one : value) Bind(one);
    else std::apply([&](const auto&... each) { (Bind(each), ...); }, value);
  }
  struct Release {
    void operator()(Statement* statement) const { statement->Release(); }
  };

  std::unique_ptr<Statement, Release> use_;
  int bound_ = 0;
};

// All that is written until Commit, or nothing of it. They may lie in one another.
class Transaction {
 public:
  explicit Transaction(Database& database) : database_(&database) { Query(database, "SAVEPOINT changes").Next(); }
  Transaction(const Transaction&) = delete;
  ~Transaction();
  void Commit();

 private:
  Database* database_;  // until it is committed
};

}  // namespace Tessaly::Sqlite::Handle
