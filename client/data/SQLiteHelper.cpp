#include "data/SQLiteHelper.h"

#include "data/SqliteException.h"
#include "host/base/Log.h"
#include "host/base/Raised.h"

namespace ZSqlite {

SQLiteHelper::Report SQLiteHelper::OnLog, SQLiteHelper::OnError;
std::unique_ptr<SqliteDatabase> SQLiteHelper::sqlConnection;

namespace {
std::unique_ptr<SQLiteHelper> instance;

void Log(const std::string& text) {
  if (SQLiteHelper::OnLog) SQLiteHelper::OnLog(text);
}
}  // namespace

bool SQLiteHelper::Initialize(const std::string& dbname, Report onLog, Report onError, bool inMemory) {
  OnLog = std::move(onLog);
  OnError = std::move(onError);
  instance = std::make_unique<SQLiteHelper>(dbname, inMemory);
  return instance->isSuccess();
}

SQLiteHelper* SQLiteHelper::Instance() { return instance.get(); }

// Who hears of it may ask the tables himself. What fails then stands only in the log, or it would never end.
void SQLiteHelper::Error(const std::string& text) {
  thread_local bool telling = false;
  if (!OnError) return;
  if (telling) return host::Console::Write(host::LogType::Error, text);
  const host::Raised now(telling);
  OnError(text);
}

void SQLiteHelper::OpenSql(const std::string& connectionStr, bool inMemory) {
  try {
    sqlConnection = std::make_unique<SqliteDatabase>(connectionStr, inMemory);
    sqlConnection->Open();
    // The game is alone with this file: without taking and dropping the file's lock each time, reads by id are several
    // times as fast.
    sqlConnection->ExecuteNonQuery("PRAGMA locking_mode=EXCLUSIVE");
    isSuccess_ = true;
    Log("数据库: " + connectionStr + " 连接成功!!!");
  } catch (...) {
    std::string text = "数据库打开异常" + host::ExceptionText();
    host::Console::Write(host::LogType::Log, text);
    Error(text);
  }
}

void SQLiteHelper::CloseSql() {
  sqlConnection.reset();
  Log("数据库关闭。");
}

SqliteDatabase& SQLiteHelper::Connection() {
  if (!sqlConnection) throw SqliteException("SQLite database is not open.");
  return *sqlConnection;
}

std::optional<DataTable> SQLiteHelper::ExecuteQuery(const std::string& sqlQuery) {
  try {
    return Connection().ExecuteQuery(sqlQuery);
  } catch (...) {
    Error("sqlQuery:" + sqlQuery + "    sqlCommand.ExecuteQuery -> Exception:" + host::ExceptionText());
    return std::nullopt;
  }
}

std::optional<DataTable> SQLiteHelper::GetReadFullTable(const std::string& name, const std::string& columns) {
  auto table = ExecuteQuery("SELECT " + columns + " FROM " + name);
  if (!table) Error("SqliteDataReader 数据库读取为空 !!!");
  return table;
}

void SQLiteHelper::ExecuteScript(const std::string& script) {
  try {
    Connection().ExecuteScript(script);
  } catch (...) {
    Error("sql:" + script + "    sqlCommand.ExecuteReader -> Exception:" + host::ExceptionText());
  }
}

}  // namespace ZSqlite
