/*
 * Runs statements on one SQLite connection and turns SQLite's failures into SqliteException.
 * Operations take lockObj_ before they touch connection_; the mutex is recursive, so they may call
 * one another. Writer and QueryUtil hold the lock for as long as they own a statement. A reusable
 * query leaves prepared_ while it runs and returns there on release, unless the connection was
 * closed in between.
 */
#include "data/SqliteDatabase.h"

#include <sqlite3.h>

#include "data/SqliteException.h"
#include "host/base/Format.h"
#include "host/base/Log.h"

namespace ZSqlite {

namespace {
// The connection's own lock keeps threads apart; SQLite needn't lock every call once more.
constexpr int OpenFlags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;

sqlite3* OpenFile(const std::string& path, int flags = OpenFlags) {
  sqlite3* connection = nullptr;
  if (sqlite3_open_v2(path.c_str(), &connection, flags, nullptr) == SQLITE_OK) return connection;
  sqlite3_close(connection);
  return nullptr;
}

bool Copy(sqlite3* from, sqlite3* to) {
  sqlite3_backup* backup = to ? sqlite3_backup_init(to, "main", from, "main") : nullptr;
  // -1 copies all pages in one step; a locked or unreadable source ends in something other than
  // SQLITE_DONE.
  bool whole = backup && sqlite3_backup_step(backup, -1) == SQLITE_DONE;
  sqlite3_backup_finish(backup);
  return whole;
}
}  // namespace

SqliteDatabase::SqliteDatabase(std::string dbName, bool inMemory) : pathDB_(std::move(dbName)), dbInMemory_(inMemory) {}

SqliteDatabase::~SqliteDatabase() { Close(); }

void SqliteDatabase::Open() {
  std::lock_guard lock(lockObj_);
  if (connection_) throw SqliteException("There is already an open connection");
  // A file that isn't there has nothing to copy.
  sqlite3* file = OpenFile(pathDB_, dbInMemory_ ? OpenFlags & ~SQLITE_OPEN_CREATE : OpenFlags);
  if (!file) throw SqliteException("Could not open database file: " + pathDB_);
  if (!dbInMemory_) {
    connection_ = file;
    return;
  }
  sqlite3* memory = OpenFile(":memory:");
  bool copied = Copy(file, memory);
  sqlite3_close(file);
  if (!copied) {
    sqlite3_close(memory);
    throw SqliteException("Could not open database in memory");
  }
  connection_ = memory;
}

void SqliteDatabase::Close() {
  std::lock_guard lock(lockObj_);
  // A running query has left null in its place, which sqlite3_finalize ignores.
  for (auto& [query, statement] : prepared_) sqlite3_finalize(statement);
  prepared_.clear();
  // A query that this thread still reads keeps the connection alive until it is released.
  sqlite3_close_v2(connection_);
  // With null here, a query still running finalizes its statement in Release instead of writing
  // through keep_, which points into the cleared map.
  connection_ = nullptr;
}

bool SqliteDatabase::IsConnectionOpen() {
  std::lock_guard lock(lockObj_);
  return connection_;
}

SqliteDatabase::LockUtil SqliteDatabase::Lock() { return LockUtil(this); }

void SqliteDatabase::CheckOpen() const {
  if (!connection_) throw SqliteException("SQLite database is not open.");
}

void SqliteDatabase::Fail(const std::string& query) const {
  throw SqliteException(std::string(sqlite3_errmsg(connection_)) + "\n" + query);
}

sqlite3_stmt* SqliteDatabase::Prepare(const std::string& query) {
  CheckOpen();
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(connection_, query.data(), int(query.size()), &statement, nullptr) != SQLITE_OK) Fail(query);
  return statement;
}

void SqliteDatabase::ExecuteNonQuery(const std::string& query) {
  std::lock_guard lock(lockObj_);
  CheckOpen();
  char* error = nullptr;
  if (sqlite3_exec(connection_, query.c_str(), nullptr, nullptr, &error) == SQLITE_OK) return;
  std::string message = error ? error : "[ERR]";
  sqlite3_free(error);
  throw SqliteException(message + "\n" + query);
}

void SqliteDatabase::ExecuteSqlTransaction(const std::string& sql) {
  std::lock_guard lock(lockObj_);
  CheckOpen();
  // Inside a transaction of the caller BEGIN fails, and that transaction must not be rolled back
  // here.
  bool outer = !sqlite3_get_autocommit(connection_);
  try {
    ExecuteNonQuery("BEGIN;" + sql + "COMMIT;");
  } catch (...) {
    // SQLite rolls back by itself after some errors; autocommit is then on again and there is
    // nothing left to undo.
    if (!outer && !sqlite3_get_autocommit(connection_)) sqlite3_exec(connection_, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

void SqliteDatabase::ExecuteNonQuery(const std::string& query, const std::vector<Bytes>& datas) {
  Writer(*this, query).Write(std::vector<SqlValue>(datas.begin(), datas.end()));
}

// The lock is declared before the statement and so is taken before Prepare runs; query is kept by
// reference and must outlive the Writer.
SqliteDatabase::Writer::Writer(SqliteDatabase& database, const std::string& query)
    : database_(database), lock_(database.lockObj_), query_(query), statement_(database.Prepare(query)) {}

SqliteDatabase::Writer::~Writer() { sqlite3_finalize(statement_); }

void SqliteDatabase::Writer::Write(std::span<const SqlValue> values) {
  for (size_t i = 0; i < values.size(); ++i) values[i].Bind(statement_, int(i) + 1);
  sqlite3_step(statement_);
  // sqlite3_reset reports the failure of the step once more, which is why the step's own result is
  // dropped.
  if (sqlite3_reset(statement_) != SQLITE_OK) database_.Fail(query_);
}

SqliteDatabase::QueryUtil SqliteDatabase::StartQuery(const std::string& query) {
  try {
    return QueryUtil(this, query);
  } catch (const SqliteException&) {
    throw SqliteException(Format("SQLite execute query. sql={0} ----->   {1}", query, host::ExceptionText()));
  }
}

SqliteDatabase::QueryUtil::QueryUtil(SqliteDatabase* db, const std::string& query) : db_(db), lock_(db->lockObj_) {
  auto kept = db->prepared_.find(query);
  if (kept != db->prepared_.end() && kept->second) {
    keep_ = &kept->second;
    // The null left behind tells a nested query with the same text to prepare a statement of its
    // own, which is finalized at its end.
    stmt_.reset(std::exchange(kept->second, nullptr));
    return;
  }
  stmt_.reset(db->Prepare(query));
  // What "*" stands for is settled here, and the table may have other columns by the next time.
  const bool isReusable = sqlite3_bind_parameter_count(stmt_.get()) > 0 && query.find('*') == query.npos;
  // References to elements of an unordered_map survive later insertions, so keep_ stays valid
  // until prepared_ is cleared.
  if (isReusable && kept == db->prepared_.end()) keep_ = &db->prepared_[query];
}

bool SqliteDatabase::QueryUtil::Step() { return sqlite3_step(stmt_.get()) == SQLITE_ROW; }

// A second call finds neither statement nor lock and returns SQLITE_OK, so the destructor may
// follow Dispose.
int SqliteDatabase::QueryUtil::Release() {
  int result = SQLITE_OK;
  if (sqlite3_stmt* statement = stmt_.release()) {
    // Closed meanwhile: the place to keep it is gone.
    if (keep_ && sqlite3_db_handle(statement) == db_->connection_) {
      result = sqlite3_reset(statement);
      // Resetting alone would leave the old parameters bound for the next user.
      sqlite3_clear_bindings(statement);
      *keep_ = statement;
    } else {
      result = sqlite3_finalize(statement);
    }
  }
  if (lock_) lock_.unlock();
  return result;
}

void SqliteDatabase::QueryUtil::Dispose() {
  if (Release() != SQLITE_OK) throw SqliteException("Could not finalize SQL statement.");
}

}  // namespace ZSqlite
