/*
 * Opens one SQLite file, runs SQL on it and turns failing result codes into SqliteException. Open
 * has to come before anything that prepares or executes. Prepare hands the statement to the
 * caller, while Kept stores it by its text until Close. Commits in write-ahead mode come back
 * through Committed, which tells the handlers and then trims the log.
 */
#include "data/chat/Database.h"

#include <filesystem>

#include "data/chat/Api.h"
#include "data/chat/SqliteException.h"
#include "host/base/Guarded.h"

namespace Tessaly::Sqlite::Handle {

using Core::Api;

namespace {
// The log goes back into the file once it is this long.
constexpr int CheckpointPages = 1000;
}  // namespace

Database::~Database() { Close(); }

void Database::Open(int flag, const char* vfs) {
  Close();
  std::error_code unseen;  // opening fails then
  std::filesystem::create_directories(std::filesystem::path(path_).parent_path(), unseen);
  int result = Api::OpenV2(path_.c_str(), &handle_, flag, vfs);
  // SQLite may hand out a handle even when opening fails, so Close frees it before the throw.
  if (result != SQLITE_OK) {
    Close();
    throw SqliteException(path_, "OpenV2", result);
  }
  // From here results carry extended codes; SqliteException cuts them down to the basic kind.
  sqlite3_extended_result_codes(handle_, 1);
  // A hook of our own replaces SQLite's, which had kept the log short.
  Api::WalHook(
      handle_,
      [](void* self, sqlite3*, const char* schema, int pages) { return static_cast<Database*>(self)->Committed(schema, pages); },
      this);
}

void Database::Close() {
  // The kept statements go first, so that they don't hold the file open after the close.
  kept_.clear();
  sqlite3* handle = std::exchange(handle_, nullptr);
  // Statements that live on must not call back into a closed database.
  if (handle) Api::WalHook(handle, nullptr, nullptr);
  // Unlike sqlite3_close, this accepts open statements: the connection lingers until the last is
  // finalized. Null does nothing, so closing twice is fine.
  sqlite3_close_v2(handle);
}

Statement Database::Prepare(const std::string& sql) {
  sqlite3_stmt* statement = nullptr;
  // No tail is asked for, so only the first statement in `sql` is compiled.
  int result = Api::PrepareV2(handle_, sql.c_str(), -1, &statement, nullptr);
  if (result != SQLITE_OK) throw SqliteException(path_, "PrepareV2", result, sql);
  return {statement, path_};
}

Statement& Database::Kept(std::string_view sql) {
  auto found = kept_.find(sql);
  // Map nodes don't move, so references given out earlier stay valid when others are added.
  if (found == kept_.end()) found = kept_.emplace(sql, Prepare(std::string(sql))).first;
  return found->second;
}

void Database::Exec(const std::string& sql, const OnExecCallback& onExec) {
  struct Call {
    const OnExecCallback& onExec;
    std::exception_ptr failure;
  } call{onExec, nullptr};
  // An exception must not pass through SQLite's C code: it is stored here, 1 stops the Exec, and
  // it is thrown again below.
  auto row = [](void* context, int count, char** texts, char** names) {
    auto& call = *static_cast<Call*>(context);
    try {
      std::vector<Texts> values(count ? 1 : 0);
      // Of columns with the same name, the last one wins.
      for (int i = 0; i < count; ++i) values[0][names[i]] = texts[i] ? std::optional<std::string>(texts[i]) : std::nullopt;
      return call.onExec(values);
    } catch (...) {
      call.failure = std::current_exception();
      return 1;
    }
  };
  int result = Api::Exec(handle_, sql.c_str(), onExec ? +row : nullptr, &call, nullptr);
  // Comes before the result check, or the caller would get SQLITE_ABORT instead of its own
  // exception.
  if (call.failure) std::rethrow_exception(call.failure);
  if (result != SQLITE_OK) throw SqliteException(path_, "Exec", result, sql);
}

int64_t Database::LastInsertedRowID() const { return Api::LastInsertRowID(handle_); }

void Database::SetCipherKey(std::span<const uint8_t>) {
  throw SqliteException(path_, "Key", SQLITE_MISUSE, "[sqlite3_key] is not supported for current config");
}

void Database::RegisterWalHook(OnCommittedCallback onCommitted) {
  std::lock_guard hold(lock_);
  if (onCommitted) committed_.push_back(std::move(onCommitted));
}

void Database::UnregisterWalHook(const OnCommittedCallback& onCommitted) {
  std::lock_guard hold(lock_);
  // Searches from the back: of equal handlers, the one registered last goes.
  auto last = std::find(committed_.rbegin(), committed_.rend(), onCommitted);
  if (last != committed_.rend()) committed_.erase(std::next(last).base());
}

int Database::Committed(const char* schema, int pages) {
  std::unique_lock hold(lock_);
  // Handlers run on a copy with the lock released, so they may register or unregister without a
  // deadlock.
  auto handlers = committed_;
  hold.unlock();
  int result = SQLITE_OK;
  for (const auto& handler : handlers) {
    host::Guarded([&] {
      if (handler) result = handler(*this, schema, pages);
    });
  }
  if (pages >= CheckpointPages) sqlite3_wal_checkpoint(handle_, schema);
  // The last handler's result counts. An error makes the committing statement fail, although the
  // commit stands.
  return result;
}

}  // namespace Tessaly::Sqlite::Handle
