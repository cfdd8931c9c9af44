#pragma once
// What the tables of the chat store have in common. Database errors pass through them as SqliteException.
#include <optional>
#include <vector>

#include "chat/proto/ConversationKey.h"
#include "data/chat/Query.h"

namespace Tessaly::IM::DB {

class DBLogic;
using Proto::ConversationKey;
using Proto::Held;

class Table {
 public:
  Table(const Table&) = delete;

 protected:
  using Query = Sqlite::Handle::Query;
  using Row = Sqlite::Handle::Statement;
  using Transaction = Sqlite::Handle::Transaction;

  explicit Table(DBLogic& db);
  ~Table() = default;

  // Each column is its name, a space and the rest. `key` is for keys of several columns.
  static std::string Columns(std::initializer_list<std::string_view> columns, std::initializer_list<std::string_view> key = {});
  void Create(std::string_view name, const std::string& columns);
  void Index(std::string_view name, std::string_view on);

  template <class... Values>
  void Run(std::string_view sql, const Values&... values) {
    Query(database_, sql, values...).Next();
  }
  // The first row as `convert` reads it; without a row, a Result as it starts.
  template <class Result, class Convert, class... Values>
  Result First(Convert convert, std::string_view sql, const Values&... values) {
    Query rows(database_, sql, values...);
    return rows.Next() ? Result(convert(*rows)) : Result();
  }
  template <class Convert, class... Values>
  auto Every(Convert convert, std::string_view sql, const Values&... values) {
    std::vector<std::invoke_result_t<Convert, const Row&>> list;
    for (Query rows(database_, sql, values...); rows.Next();) list.push_back(convert(*rows));
    return list;
  }
  // The first column of the first row; 0 without one.
  template <class... Values>
  int64_t Number(std::string_view sql, const Values&... values) {
    return First<int64_t>([](const Row& row) { return row.Long(0); }, sql, values...);
  }
  // For cached records: `sql` gives the version that is stored and the one that the service has announced.
  template <class... Values>
  bool Behind(std::string_view sql, const Values&... values) {
    Query rows(database_, sql, values...);
    return !rows.Next() || rows->Long(0) < rows->Long(1);
  }

  // Type, line, target: the order in which statements name a conversation.
  static auto Binds(const ConversationKey& conv) { return std::tie(conv.Type, conv.Line, conv.Target); }

  DBLogic& db_;
  Sqlite::Handle::Database& database_;
};

}  // namespace Tessaly::IM::DB
