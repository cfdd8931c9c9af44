/*
 * Keeps settings in Preferences and rows in an SQLite file, both under names built by GetKeyName.
 * Every setter also notes the plain name in localKeys_, from which a player's data is later found
 * and cleared. Creating, clearing, replacing and removing rows pass through Change, which works at
 * once or hands the job to AsyncWorker. Guard turns exceptions into lines in errorQueue_, and
 * Update brings those to the game's log. Start has to run before tables can be used; until then,
 * and after Dispose, changes to them are refused with an error line.
 */
#include "data/LocalStorageMod.h"

#include <algorithm>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "data/SqliteException.h"
#include "data/SqliteQuery.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Text.h"
#include "host/device/Preferences.h"
#include "util/D2.h"
#include "util/threads/Thread.h"

using host::Preferences;
using ZSqlite::SqliteDatabase;

namespace SlgGame {

namespace {
constexpr const char* LOCAL_ALL_KEYS = "LOCAL_ALL_KEYS";
constexpr const char* DatabaseName = "local.db.bytes";
// Stands before a table's name in localKeys_, so that ClearLocalData can tell "[TABLENAME]mail", a
// table to drop, from "mail", a setting to delete.
constexpr std::string_view TableMark = "[TABLENAME]";

// Where SQLite could not open a file that begins otherwise, it can't at any later start.
bool IsDamaged(const std::string& path) {
  // These are 15 characters. A missing file, or one shorter than that, fails the read and does not
  // count as damaged, so Start leaves it where it is.
  constexpr std::string_view kBegin = "SQLite format 3";
  char begin[kBegin.size()];
  return std::ifstream(path, std::ios::binary).read(begin, sizeof begin) && std::string_view(begin, sizeof begin) != kBegin;
}
}  // namespace

// Runs queued tasks in order on a thread of its own. lock_ covers stop_ and the waiting, while
// running_ lets one thread at a time empty the queue.
class LocalStorageMod::AsyncWorker {
 public:
  AsyncWorker() {
    thread_.Start("LocalStorage", [this] { return WaitAndRun(); }, false);
  }
  ~AsyncWorker() {
    {
      // stop_ changes under the lock, so the change can't fall between the waiting thread's check
      // and its sleep, where the wake-up would be lost.
      std::lock_guard hold(lock_);
      stop_ = true;
    }
    wake_.notify_one();
    thread_.Stop();
    RunAll();  // what came after its last look
  }

  void Enqueue(std::function<void()> task) {
    tasks_.Enqueue(std::move(task));
    // The task is already queued here. Taking the lock means the thread either still has its check
    // ahead of it and counts the task, or already sleeps and gets the signal.
    std::lock_guard hold(lock_);
    wake_.notify_one();
  }
  // Returns once all that was handed over is written.
  void RunAll() {
    // Held while the tasks run, not just while they are taken out: a caller thus also waits for a
    // task the other thread has begun. A task must not call RunAll itself, since this mutex can't
    // be taken twice.
    std::lock_guard hold(running_);
    for (std::function<void()> task; tasks_.Dequeue(task);) task();
  }

 private:
  bool WaitAndRun() {
    std::unique_lock hold(lock_);
    wake_.wait(hold, [this] { return stop_ || tasks_.Count() > 0; });
    bool more = !stop_;
    // Released before the tasks run, or Enqueue would block the game for as long as the writing
    // takes.
    hold.unlock();
    RunAll();
    return more;
  }

  Utils::ThreadSafeQueue<std::function<void()>> tasks_;
  std::mutex lock_, running_;
  std::condition_variable wake_;
  bool stop_ = false;
  Utils::Thread thread_;
};

LocalStorageMod::LocalStorageMod() = default;
LocalStorageMod::~LocalStorageMod() = default;

LocalStorageMod& LocalStorageMod::Inst() {
  static LocalStorageMod inst;
  return inst;
}

void LocalStorageMod::Start() {
  std::string path = host::Folders::PersistentData() + "/" + DatabaseName;
  auto open = [&] {
    database_ = std::make_unique<SqliteDatabase>(path, false);
    database_->Open();
    // SQLite may not look into the file before the first statement, so this is also where a file
    // that is no database shows itself.
    database_->ExecuteNonQuery("PRAGMA journal_mode=WAL");
  };
  try {
    try {
      open();
    } catch (const ZSqlite::SqliteException& e) {
      // Lets go of the file before it is renamed.
      database_.reset();
      // Asked only after a failed opening, because SQLite can mend a file with a bad beginning
      // from its write-ahead log. Other failures go on to the outer handler, and the file stays in
      // place.
      if (!IsDamaged(path)) throw;
      std::filesystem::rename(path, path + ".broken");
      errorQueue_.Enqueue(path + " is damaged: kept beside it, starting anew: " + e.what());
      open();
    }
    logQueue_.Enqueue("Sqlite DB: " + path + " connection success!!!");
  } catch (...) {
    // A null database_ is the sign for "not connected" that the other methods test. Settings go on
    // working without it.
    database_.reset();
    errorQueue_.Enqueue("Sqlite DB Open Exception: " + host::ExceptionText());
  }
  playerId_ = 0;
  localKeys_.clear();
  std::string keys = Preferences::GetString(LOCAL_ALL_KEYS);
  // The stored text ends with a separator: "a;b;" also yields an empty last piece, which is
  // skipped.
  for (std::string_view key : host::Split(keys, ";"))
    if (!key.empty()) localKeys_.emplace_back(key);
  asyncWorker_ = std::make_unique<AsyncWorker>();
}

void LocalStorageMod::Update() {
  for (std::string line; logQueue_.Dequeue(line);) D2::LogImportant(line, host::LogType::Log);
  for (std::string line; errorQueue_.Dequeue(line);) D2::LogImportant(line, host::LogType::Error);
}

// The player and the list of keys stay until the next start: modules that end later still save their settings.
void LocalStorageMod::Dispose() {
  // The worker goes first, because its destructor still runs the remaining tasks and these need
  // database_.
  asyncWorker_.reset();
  database_.reset();
  Save();
}

// For player 42, "mail" becomes "mail_42"; without a player it stays "mail".
std::string LocalStorageMod::GetKeyName(std::string_view key, bool usePlayerId) const {
  return usePlayerId ? Format("{0}_{1}", key, playerId_) : std::string(key);
}

int32_t LocalStorageMod::GetInt(std::string_view key, int32_t none, bool usePlayerId) const {
  return Preferences::GetInt(GetKeyName(key, usePlayerId), none);
}
float LocalStorageMod::GetFloat(std::string_view key, float none, bool usePlayerId) const {
  return Preferences::GetFloat(GetKeyName(key, usePlayerId), none);
}
std::string LocalStorageMod::GetString(std::string_view key, std::string_view none, bool usePlayerId) const {
  return Preferences::GetString(GetKeyName(key, usePlayerId), none);
}
void LocalStorageMod::SetInt(std::string_view key, int32_t value, bool usePlayerId) {
  AddLocalKey(key);
  Preferences::SetInt(GetKeyName(key, usePlayerId), value);
}
void LocalStorageMod::SetFloat(std::string_view key, float value, bool usePlayerId) {
  AddLocalKey(key);
  Preferences::SetFloat(GetKeyName(key, usePlayerId), value);
}
void LocalStorageMod::SetString(std::string_view key, std::string_view value, bool usePlayerId) {
  AddLocalKey(key);
  Preferences::SetString(GetKeyName(key, usePlayerId), value);
}
bool LocalStorageMod::HasKey(std::string_view key, bool usePlayerId) const {
  return Preferences::HasKey(GetKeyName(key, usePlayerId));
}
// The name stays in localKeys_, since other players may still have a value under it.
// ClearLocalData also relies on this while it walks through that list.
void LocalStorageMod::DeleteKey(std::string_view key, bool usePlayerId) { Preferences::DeleteKey(GetKeyName(key, usePlayerId)); }
void LocalStorageMod::DeleteAll() {
  Preferences::DeleteAll();
  // The stored list was deleted with the rest, while localKeys_ still knows the names. AddLocalKey
  // would return early for them and not store the list again, so after a restart their values
  // could not be found.
  SaveLocalKey();
}
void LocalStorageMod::Save() { Preferences::SaveSoon(); }

bool LocalStorageMod::HasLocalKey(std::string_view key) const { return std::ranges::find(localKeys_, key) != localKeys_.end(); }

void LocalStorageMod::AddLocalKey(std::string_view key) {
  if (HasLocalKey(key)) return;
  localKeys_.emplace_back(key);
  SaveLocalKey();
  // The list is a key like any other; it names itself from its second entry on.
  if (!HasLocalKey(LOCAL_ALL_KEYS)) localKeys_.emplace_back(LOCAL_ALL_KEYS);
}

// Forgets the name but leaves the value; clearing a player passes it over from then on.
void LocalStorageMod::DelLocalKey(std::string_view key) {
  if (std::erase(localKeys_, key)) SaveLocalKey();
}

void LocalStorageMod::SaveLocalKey() {
  std::string keys;
  // Start splits at ";", so a key must not contain one.
  for (const std::string& key : localKeys_) keys += key + ";";
  Preferences::SetString(LOCAL_ALL_KEYS, keys);
}

void LocalStorageMod::ClearLocalData(bool usePlayerId) {
  if (usePlayerId) {
    // Names used for all players are tried too, but with the number behind them: "volume" becomes
    // "volume_42", and the shared value stays.
    for (const std::string& key : localKeys_) {
      size_t mark = key.find(TableMark);
      if (mark == std::string::npos) DeleteKey(key, true);
      else DeleteTable(std::string(key).erase(mark, TableMark.size()), true);
    }
    return;
  }
  DeleteAll();
  std::string drops;
  // Tables whose names begin with "sqlite" are SQLite's own, such as sqlite_sequence, and can't be
  // dropped.
  auto tables = Database().ExecuteQuery("SELECT name FROM sqlite_master where type='table' and name not like 'sqlite%'");
  while (tables.Read()) drops += "DROP TABLE " + ZSqlite::QuoteName(tables.GetString(0)) + ";";
  ExecuteSqlTransaction(drops);
}

void LocalStorageMod::ClearLocalData(int32_t playerId) {
  playerId_ = playerId;
  // The literal true picks the bool overload. A caller with an int64_t has to convert it, as the
  // two overloads would be ambiguous.
  ClearLocalData(true);
}

SqliteDatabase& LocalStorageMod::Database() const {
  if (!database_) throw ZSqlite::SqliteException("SQLite database is not open.");
  return *database_;
}

// Nothing thrown by `work` gets past this, which matters on the worker's thread, where no caller
// could catch it. The caller isn't told of a failure: results just keep the values they had
// before.
void LocalStorageMod::Guard(const std::string& what, const std::function<void()>& work) {
  try {
    work();
  } catch (...) {
    errorQueue_.Enqueue(what + "\n" + host::ExceptionText());
  }
}

void LocalStorageMod::ExecuteSqlTransaction(const std::string& sql) {
  Guard("ExecuteSqlTransaction: sql=" + sql, [&] { Database().ExecuteSqlTransaction(sql); });
}

void LocalStorageMod::Change(const char* what, const std::string& tableName, bool usePlayerId, bool isAsync,
                             std::function<void(const std::string&)> work) {
  // This covers asyncWorker_ as well, which Start creates after the opening and Dispose drops
  // together with the database.
  if (!database_) {
    errorQueue_.Enqueue(std::string(what) + " InitTable ignored! Db not connected -> " + tableName);
    return;
  }
  std::string name = GetKeyName(tableName, usePlayerId);
  // The task outlives this call, so `work` must own all it uses; only callers that pass false for
  // isAsync may capture by reference.
  if (isAsync) return asyncWorker_->Enqueue([name, work = std::move(work)] { work(name); });
  asyncWorker_->RunAll();  // or older rows would come after newer ones, and removed ones come back
  work(name);
}

void LocalStorageMod::CreateTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId) {
  Change("CreateTable", tableName, usePlayerId, false, [&](const std::string& name) {
    // Noted without the player, so one entry serves the tables of all players.
    AddLocalKey(std::string(TableMark) + tableName);
    ExecuteNonQuery("CREATE TABLE IF NOT EXISTS " + name + "('id' INTEGER PRIMARY KEY NOT NULL, " + fieldText + ")");
  });
}

// IF EXISTS is needed because ClearLocalData tries each listed table, also those this player never
// had.
void LocalStorageMod::DeleteTable(const std::string& tableName, bool usePlayerId) {
  if (!database_) errorQueue_.Enqueue("DeleteTable ignored! Db not connected");
  else ExecuteNonQuery("DROP TABLE IF EXISTS " + GetKeyName(tableName, usePlayerId));
}

void LocalStorageMod::ClearTable(const std::string& tableName, bool usePlayerId) {
  Change("ClearTable", tableName, usePlayerId, false,
         [this](const std::string& name) { ExecuteSqlTransaction("DELETE FROM " + name + ";"); });
}

void LocalStorageMod::RemoveTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId, bool isAsync) {
  Change("ReplaceTable", tableName, usePlayerId, isAsync, [this, fieldText](const std::string& name) {
    ExecuteSqlTransaction("DELETE FROM " + name + " WHERE " + fieldText + ";");
  });
}

// Gives nullopt on failure, but a table without rows where nothing matches. Rows still queued in
// the worker may be missing from it.
std::optional<ZSqlite::DataTable> LocalStorageMod::SelectTable(const std::string& tableName, const std::string& fieldText,
                                                               bool usePlayerId) {
  std::optional<ZSqlite::DataTable> table;
  Guard("SelectTable: tableName=" + tableName,
        [&] { table = Database().ExecuteQuery("SELECT * FROM " + GetKeyName(tableName, usePlayerId) + " " + fieldText); });
  return table;
}

// The first cell of the first row, or 0 without rows. It throws on failure, so callers wrap it in
// Guard.
int64_t LocalStorageMod::First(const std::string& query) {
  auto table = Database().ExecuteQuery(query);
  return table.Read() ? table.GetInt64(0) : 0;
}

// False also when the query fails. The name is compared as text, so upper and lower case must
// match.
bool LocalStorageMod::ContainsTable(const std::string& tableName, bool usePlayerId) {
  bool contains = false;
  Guard("ContainsTable: tableName=" + tableName + ";count=0", [&] {
    contains =
        First("select count(*) FROM sqlite_master Where type='table' and name='" + GetKeyName(tableName, usePlayerId) + "';") == 1;
  });
  return contains;
}

int32_t LocalStorageMod::CountTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId) {
  int64_t count = 0;
  Guard("ContainsTable: tableName=" + tableName + ";count=0",
        [&] { count = First("select count(*) FROM " + GetKeyName(tableName, usePlayerId) + "  " + fieldText + ";"); });
  return int32_t(count);
}

}  // namespace SlgGame
