#pragma once
// The one config database of the game.
#include <memory>
#include <optional>
#include <string>

#include "data/DataTable.h"
#include "data/SqliteDatabase.h"
#include "host/base/Action.h"

namespace ZSqlite {

class SQLiteHelper {
 public:
  using Report = Func<void, const std::string&>;
  static Report OnLog, OnError;
  static std::unique_ptr<SqliteDatabase> sqlConnection;

  // Opens the database. There is an Instance afterwards even where that failed.
  static bool Initialize(const std::string& dbname, Report onLog, Report onError, bool inMemory);
  static SQLiteHelper* Instance();
  // Drops the text where nobody listens.
  static void Error(const std::string& text);

  SQLiteHelper(const std::string& connectionStr, bool inMemory) { OpenSql(connectionStr, inMemory); }
  void OpenSql(const std::string& connectionStr, bool inMemory);
  void CloseSql();
  bool isSuccess() const { return isSuccess_; }

  // Failures go to OnError.
  std::optional<DataTable> ExecuteQuery(const std::string& sqlQuery);
  std::optional<DataTable> GetReadFullTable(const std::string& name, const std::string& columns);
  void ExecuteScript(const std::string& script);

  // Failures go to the caller.
  static SqliteDatabase::QueryUtil StartQuery(const std::string& sqlQuery) { return Connection().StartQuery(sqlQuery); }
  static SqliteDatabase::LockUtil Lock() { return Connection().Lock(); }

 private:
  static SqliteDatabase& Connection();

  bool isSuccess_ = false;
};

}  // namespace ZSqlite
