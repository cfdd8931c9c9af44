#pragma once
// One SQLite connection that threads take turns with. Every operation holds its lock; a streaming query holds it until
// it is released, and Lock() holds it across any number of operations of the same thread.
//
//   auto query = database.StartQuery("SELECT id, name FROM hero WHERE level=?");
//   query.Bind(level, 1);
//   while (query.Step()) Add(query.Long(0), query.Text(1));
//   query.Dispose();   // reports what made Step stop early; a query that merely goes out of scope doesn't
#include <cstdint>
#include <deque>
#include <exception>
#include <mutex>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/Prepared.h"

struct sqlite3;

namespace ZSqlite {

class DataTable;

class SqliteDatabase {
 public:
  class LockUtil;
  class QueryUtil;

  // In memory: Open copies the whole file, and nothing reaches the file any more. Otherwise it makes a file that is missing.
  SqliteDatabase(std::string dbName, bool inMemory);
  ~SqliteDatabase();
  SqliteDatabase(const SqliteDatabase&) = delete;

  void Open();
  void Close();
  bool IsConnectionOpen();
  LockUtil Lock();

  // Any number of statements, up to the first that fails.
  void ExecuteNonQuery(const std::string& query);
  void ExecuteScript(const std::string& script) { ExecuteNonQuery(script); }
  // All of them or none. The text ends with ';'.
  void ExecuteSqlTransaction(const std::string& sql);
  // One execution with each item as a parameter.
  void ExecuteNonQuery(const std::string& query, const std::vector<Bytes>& datas);
  template <class Record>
    requires requires(const Record& record) { record.Values(); }
  void ExecuteNonQuery(const std::string& query, const Record& data) {
    Writer(*this, query).Write(data.Values());
  }
  // Writes each record and takes it off the queue. Those that can't be written stay, and the first failure is thrown
  // after the last record.
  template <class Record>
  void ExecuteNonQuery(const std::string& query, std::deque<Record>& datas) {
    Writer writer(*this, query);
    std::exception_ptr failure;
    for (size_t left = datas.size(); left > 0; --left) {
      Record record = std::move(datas.front());
      datas.pop_front();
      try {
        writer.Write(record.Values());
      } catch (...) {
        if (!failure) failure = std::current_exception();
        datas.push_back(std::move(record));
      }
    }
    if (failure) std::rethrow_exception(failure);
  }

  QueryUtil StartQuery(const std::string& query);
  DataTable ExecuteQuery(const std::string& query);
  static DataTable CollectQuery(QueryUtil& query);

 private:
  // A statement with parameters, run once a record.
  class Writer {
   public:
    Writer(SqliteDatabase& database, const std::string& query);
    ~Writer();
    void Write(std::span<const SqlValue> values);

   private:
    SqliteDatabase& database_;
    std::unique_lock<std::recursive_mutex> lock_;
    const std::string& query_;
    sqlite3_stmt* statement_;
  };

  void CheckOpen() const;
  sqlite3_stmt* Prepare(const std::string& query);
  [[noreturn]] void Fail(const std::string& query) const;

  std::recursive_mutex lockObj_;
  sqlite3* connection_ = nullptr;
  const std::string pathDB_;
  const bool dbInMemory_;
  // Queries with parameters come again and again, so most of them stay prepared. None while one is running.
  std::unordered_map<std::string, sqlite3_stmt*> prepared_;
};

class SqliteDatabase::LockUtil {
 public:
  void Dispose() {
    if (lock_) lock_.unlock();
  }
  SqliteDatabase& db() const { return *db_; }

 private:
  friend class SqliteDatabase;
  explicit LockUtil(SqliteDatabase* db) : db_(db), lock_(db->lockObj_) {}
  SqliteDatabase* db_;
  std::unique_lock<std::recursive_mutex> lock_;
};

class SqliteDatabase::QueryUtil : public Prepared {
 public:
  QueryUtil(QueryUtil&&) = default;
  ~QueryUtil() { Release(); }

  // False at the end, and also when SQLite failed: Dispose then tells.
  bool Step();
  // Ends the query and gives the lock back; throws when a Step had failed.
  void Dispose();
  SqliteDatabase& db() const { return *db_; }

 private:
  friend class SqliteDatabase;
  QueryUtil(SqliteDatabase* db, const std::string& query);
  int Release();

  SqliteDatabase* db_;
  std::unique_lock<std::recursive_mutex> lock_;
  sqlite3_stmt** keep_ = nullptr;  // where it stays prepared
};

}  // namespace ZSqlite
