#pragma once
// What the game keeps on this device: settings by key, and tables of its own in a local database. Each key and table is
// either the same for all players or belongs to the current one, whose number then stands behind its name.
//
// Main thread only. Rows can be written behind the game's back (isAsync); whatever was handed over is written before the
// module is disposed, and all that was written survives a killed game.
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/DataTable.h"
#include "data/SqliteDatabase.h"
#include "engine/core/VlkModule.h"
#include "util/threads/ThreadSafeQueue.h"

namespace SlgGame {

class LocalStorageMod : public VlkGame::VlkModule {
 public:
  static LocalStorageMod& Inst();
  LocalStorageMod();
  ~LocalStorageMod() override;

  void Start() override;
  void Update() override;  // hands the log lines of all threads to the game's log
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

  void SetPlayerId(int64_t playerId) { playerId_ = playerId; }
  bool IsSqliteConnected() const { return database_ != nullptr; }
  // The name under which a key or a table is stored.
  std::string GetKeyName(std::string_view key, bool usePlayerId) const;

  int32_t GetInt(std::string_view key, int32_t none, bool usePlayerId) const;
  int32_t GetInt(std::string_view key, bool usePlayerId) const { return GetInt(key, 0, usePlayerId); }
  float GetFloat(std::string_view key, float none, bool usePlayerId) const;
  float GetFloat(std::string_view key, bool usePlayerId) const { return GetFloat(key, 0, usePlayerId); }
  std::string GetString(std::string_view key, std::string_view none, bool usePlayerId) const;
  std::string GetString(std::string_view key, bool usePlayerId) const { return GetString(key, {}, usePlayerId); }
  void SetInt(std::string_view key, int32_t value, bool usePlayerId);
  void SetFloat(std::string_view key, float value, bool usePlayerId);
  void SetString(std::string_view key, std::string_view value, bool usePlayerId);
  bool HasKey(std::string_view key, bool usePlayerId) const;
  void DeleteKey(std::string_view key, bool usePlayerId);
  void DeleteAll();
  void Save();
  void Test() {}  // for trying things out; the game has nothing here
  // What a new login starts from.
  void SetLoginLocalStorageData() { SetInt("AllianceWarRallyBtnRedDot", 0, true); }

  // Names of all keys and tables that were ever written, without players, so that a player's can be found and cleared.
  bool HasLocalKey(std::string_view key) const;
  void AddLocalKey(std::string_view key);
  void DelLocalKey(std::string_view key);
  void SaveLocalKey();
  // The current player's keys and tables; otherwise everything on this device.
  void ClearLocalData(bool usePlayerId);
  // The same for this player, who is the current one from then on.
  void ClearLocalData(int32_t playerId);

  // Tables have a column 'id' and those of `fieldText`. Names and pieces of SQL are the game's own.
  void CreateTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId);
  void DeleteTable(const std::string& tableName, bool usePlayerId);
  void ClearTable(const std::string& tableName, bool usePlayerId);
  // `fieldText`: "(id, data) VALUES(?1, ?2)", with the fields of the record (see FieldParam.h) in order.
  template <class Record>
  void ReplaceTable(const std::string& tableName, const std::string& fieldText, const Record& data, bool usePlayerId) {
    Change("ReplaceTable", tableName, usePlayerId, false,
           [&](const std::string& name) { ExecuteNonQuery("REPLACE INTO  " + name + " " + fieldText, data); });
  }
  template <class Record>
  void ReplaceTable(const std::string& tableName, const std::string& fieldText, std::deque<Record>& datas, bool usePlayerId,
                    bool isAsync) {
    if (!isAsync || !database_) {
      Change("ReplaceTable", tableName, usePlayerId, false,
             [&](const std::string& name) { ExecuteNonQuery("REPLACE INTO  " + name + " " + fieldText, datas); });
      return;
    }
    auto rows = std::make_shared<std::deque<Record>>(std::exchange(datas, {}));
    Change("ReplaceTable", tableName, usePlayerId, true,
           [this, fieldText, rows](const std::string& name) { ExecuteNonQuery("REPLACE INTO  " + name + " " + fieldText, *rows); });
  }
  // Those rows for which the condition `fieldText` holds.
  void RemoveTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId, bool isAsync);
  // For these two `fieldText` is all that follows the table's name: "WHERE id > 5".
  std::optional<ZSqlite::DataTable> SelectTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId);
  int32_t CountTable(const std::string& tableName, const std::string& fieldText, bool usePlayerId);
  bool ContainsTable(const std::string& tableName, bool usePlayerId);

  // Failures go to the log. With a record, or a queue of them, as SqliteDatabase takes it.
  template <class... Data>
  void ExecuteNonQuery(const std::string& sql, Data&&... datas) {
    Guard("ExecuteNonQuery: sql=" + sql, [&] { Database().ExecuteNonQuery(sql, datas...); });
  }
  void ExecuteSqlTransaction(const std::string& sql);

 private:
  class AsyncWorker;

  ZSqlite::SqliteDatabase& Database() const;
  // Runs `work` with the table's full name, now or on the writer's thread; the player is the one of this moment.
  void Change(const char* what, const std::string& tableName, bool usePlayerId, bool isAsync,
              std::function<void(const std::string&)> work);
  void Guard(const std::string& what, const std::function<void()>& work);
  int64_t First(const std::string& query);

  int64_t playerId_ = 0;
  std::vector<std::string> localKeys_;
  std::unique_ptr<ZSqlite::SqliteDatabase> database_;
  std::unique_ptr<AsyncWorker> asyncWorker_;
  Utils::ThreadSafeQueue<std::string> logQueue_, errorQueue_;
};

}  // namespace SlgGame
