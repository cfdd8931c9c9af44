#pragma once
// The database of one user's chat. One thread drives it; only the commit handlers may be changed from others.
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "data/chat/Statement.h"
#include "host/base/Action.h"

struct sqlite3;

namespace Tessaly::Sqlite::Handle {

class Database {
 public:
  using Texts = std::map<std::string, std::optional<std::string>>;
  // A list of one row, by column names; empty for a row without columns. Anything but 0 ends the Exec with an error.
  using OnExecCallback = Func<int, const std::vector<Texts>&>;
  // The database, the name of the schema that changed, and the pages that wait in the log.
  using OnCommittedCallback = Func<int, Database&, const std::string&, int>;

  // Opens nothing yet.
  explicit Database(std::string path) : path_(std::move(path)) {}
  Database(std::string path, bool open, int flag, const char* vfs = nullptr) : Database(std::move(path)) {
    if (open) Open(flag, vfs);
  }
  ~Database();
  Database(const Database&) = delete;

  const std::string& Path() const { return path_; }
  // `flag` as in sqlite3_open_v2. Closes what was open, and makes the folder where it is missing.
  void Open(int flag, const char* vfs = nullptr);
  void Close();
  void Dispose() { Close(); }

  Statement Prepare(const std::string& sql);
  // Prepared at the first call, and the same one from then until Close. See Query.
  Statement& Kept(std::string_view sql);
  // Any number of statements.
  void Exec(const std::string& sql, const OnExecCallback& onExec = nullptr);
  int64_t LastInsertedRowID() const;
  // Encrypted databases aren't supported: always throws.
  void SetCipherKey(std::span<const uint8_t> data);

  // Called after each commit in write-ahead mode, on the thread that commits.
  void RegisterWalHook(OnCommittedCallback onCommitted);
  void UnregisterWalHook(const OnCommittedCallback& onCommitted);

 private:
  int Committed(const char* schema, int pages);

  const std::string path_;
  sqlite3* handle_ = nullptr;
  std::map<std::string, Statement, std::less<>> kept_;
  std::mutex lock_;
  std::vector<OnCommittedCallback> committed_;
};

}  // namespace Tessaly::Sqlite::Handle
