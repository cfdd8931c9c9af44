/*
 * Runs LocalStorageMod against a real SQLite file and real preferences in a temporary folder. The
 * fixture starts the module for player 42 and disposes it at the end; several tests dispose and
 * start it again in between, to see what lasts beyond a restart. Errors collects what the module
 * queued for the log, so a test can demand either certain failures or none.
 */
#include "data/LocalStorageMod.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "data/FieldParam.h"
#include "host/base/Action.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/device/Preferences.h"
#include "host/testing/TempFolder.h"
#include "util/D2Test.h"

using host::Preferences;
using SlgGame::LocalStorageMod;
using testing::ElementsAre;
using testing::StartsWith;
using ZSqlite::FieldParam;

namespace {

// The order of the members matters: `before` takes the old folder before the constructor's body
// changes it, and `storage` is destroyed before the folder its files lie in.
struct LocalStorage : testing::Test {
  LocalStorage() : before(host::Folders::PersistentData()) {
    host::Folders::PersistentData(folder / "");
    Preferences::Reload();
    storage.Start();
    storage.SetPlayerId(42);
  }
  ~LocalStorage() override {
    // Comes before the old folder is put back, so that the last rows and settings are dealt with
    // while the temporary one is still set.
    storage.Dispose();
    host::Folders::PersistentData(before);
    Preferences::Reload();
  }
  // Update empties the module's queues, so each call returns only the errors since the last one.
  // Listening just during that call keeps other output away.
  std::vector<std::string> Errors() {
    std::vector<std::string> errors;
    host::Console::Listener listener = [&](const std::string& text, const std::string&, host::LogType type) {
      if (type == host::LogType::Error) errors.push_back(text);
    };
    host::Console::Listen(listener);
    storage.Update();
    host::Console::Unlisten(listener);
    return errors;
  }

  std::string before;
  host::TempFolder folder;
  LocalStorageMod storage;
};

constexpr const char* Put = "(id, data) VALUES(?1, ?2)";

}  // namespace

TEST_F(LocalStorage, KeysBelongToPlayersOrToAll) {
  storage.SetInt("a", 1, true);
  // The list was stored before its own name was added in memory, so that name first appears with
  // the next new key.
  EXPECT_EQ(Preferences::GetString("LOCAL_ALL_KEYS"), "a;");
  storage.SetString("b", "x", false);
  EXPECT_EQ(Preferences::GetString("LOCAL_ALL_KEYS"), "a;LOCAL_ALL_KEYS;b;");
  EXPECT_EQ(Preferences::GetInt("a_42"), 1);
  // Only "a_42" was written, so the shared "a" is missing and the given default comes back.
  EXPECT_EQ(storage.GetInt("a", 7, false), 7);
  EXPECT_EQ(storage.GetString("b", false), "x");
  storage.SetPlayerId(7);
  EXPECT_FALSE(storage.HasKey("a", true));

  storage.SetPlayerId(42);
  storage.Dispose();
  Preferences::Reload();
  // Dispose keeps the player, so this still lands in "late_42".
  storage.SetInt("late", 2, true);  // by a module that ends after it
  storage.Start();
  // Start has set the player back to 0.
  storage.SetPlayerId(42);
  EXPECT_EQ(storage.GetInt("a", true), 1);
  EXPECT_EQ(storage.GetInt("late", true), 2);
  EXPECT_TRUE(storage.HasLocalKey("b"));
  storage.DelLocalKey("late");
  storage.DelLocalKey("b");
  EXPECT_EQ(Preferences::GetString("LOCAL_ALL_KEYS"), "a;LOCAL_ALL_KEYS;");
}

TEST_F(LocalStorage, ClearsOnePlayerOrAll) {
  for (int64_t player : {42, 7}) {
    storage.SetPlayerId(player);
    storage.CreateTable("mail", "'data' BLOB", true);
    storage.SetInt("a", 1, true);
  }
  storage.CreateTable("server", "'data' BLOB", false);
  storage.SetInt("volume", 5, false);
  // An int argument picks the overload that also makes 42 the current player, as the next two
  // checks need.
  storage.ClearLocalData(42);
  EXPECT_FALSE(storage.ContainsTable("mail", true));
  EXPECT_FALSE(storage.HasKey("a", true));
  storage.SetPlayerId(7);
  EXPECT_TRUE(storage.ContainsTable("mail", true));
  EXPECT_TRUE(storage.HasKey("a", true));
  EXPECT_TRUE(storage.ContainsTable("server", false));
  EXPECT_EQ(storage.GetInt("volume", false), 5);

  // AUTOINCREMENT makes SQLite add its table sqlite_sequence, which ClearLocalData must leave out,
  // as it can't be dropped.
  storage.ExecuteNonQuery("CREATE TABLE counted(id INTEGER PRIMARY KEY AUTOINCREMENT)");
  // Put unquoted behind DROP TABLE, this name would end the statement and create the table
  // "planted".
  storage.ExecuteNonQuery("CREATE TABLE `IF EXISTS a; CREATE TABLE planted(b)`(c)");
  storage.ClearLocalData(false);
  // These are full names, hence false: "mail_7" is player 7's "mail".
  for (const char* table : {"mail_7", "counted", "planted"}) EXPECT_FALSE(storage.ContainsTable(table, false)) << table;
  EXPECT_FALSE(storage.HasKey("volume", false));

  // "a" is still in the module's list, so setting it does not store the list again. The restarted
  // module finds it only because DeleteAll has written the list back.
  storage.SetInt("a", 1, true);
  storage.Dispose();
  storage.Start();
  storage.ClearLocalData(7);
  EXPECT_FALSE(storage.HasKey("a", true)) << "set again after all was deleted";
  EXPECT_THAT(Errors(), testing::IsEmpty());
}

TEST_F(LocalStorage, QueuedRowsAreWrittenForThePlayerWhoQueuedThem) {
  storage.CreateTable("mail", "'data' BLOB", true);
  storage.ReplaceTable("mail", Put, FieldParam{1, {1}}, true);
  for (int64_t id = 2; id <= 200; ++id) {
    // Each round queues two rows, in the end ids 2 to 200 and 1002 to 1200.
    std::deque<FieldParam> rows = {{id, {2}}, {id + 1000, {2}}};
    storage.ReplaceTable("mail", Put, rows, true, true);
    EXPECT_TRUE(rows.empty());
  }
  // Not queued, yet it must come after the queued row with the same id, or the older one would
  // replace it.
  storage.ReplaceTable("mail", Put, FieldParam{200, {3}}, true);
  storage.RemoveTable("mail", "id > 1100", true, true);
  // Tasks may still be waiting here; they must go to the tables of player 42 all the same.
  storage.SetPlayerId(7);
  storage.Dispose();
  storage.Start();
  storage.SetPlayerId(42);
  // Id 1, 199 low ids and 199 high ones make 399 rows; removing 1101 to 1200 takes away 100.
  EXPECT_EQ(storage.CountTable("mail", "", true), 299);
  EXPECT_EQ(storage.SelectTable("mail", "WHERE id=1", true)->GetRow(0).Blob(1), ZSqlite::Bytes{1});
  EXPECT_EQ(storage.SelectTable("mail", "WHERE id=200", true)->GetRow(0).Blob(1), ZSqlite::Bytes{3}) << "the newer one counts";
  storage.ClearTable("mail", true);
  EXPECT_EQ(storage.CountTable("mail", "", true), 0);
  EXPECT_THAT(Errors(), testing::IsEmpty());
}

TEST_F(LocalStorage, ADamagedDatabaseIsPutAsideWhereItsLogCannotMendIt) {
  storage.CreateTable("mail", "'data' BLOB", false);
  // The log is read while the database is open, since SQLite normally removes it when the last
  // connection closes.
  const std::string path = folder / "local.db.bytes", log = host::ReadFile(path + "-wal"), damaged(4096, 0);
  for (bool mends : {true, false}) {
    storage.Dispose();
    host::WriteFile(path, damaged);
    // With its log back in place the file is mended and the table is there again. In the second
    // round there is no log, so the file is put aside and a new one has no such table.
    if (mends) host::WriteFile(path + "-wal", log);
    storage.Start();
    EXPECT_EQ(storage.ContainsTable("mail", false), mends);
  }
  storage.CreateTable("mail", "'data' BLOB", false);
  EXPECT_TRUE(storage.ContainsTable("mail", false));
  EXPECT_EQ(host::ReadFile(path + ".broken"), damaged);
}

TEST_F(LocalStorage, FailuresGoToTheLog) {
  SlgGame::ImportantLog log;
  storage.ReplaceTable("nowhere", Put, FieldParam{1, {}}, false);
  EXPECT_FALSE(storage.SelectTable("nowhere", "", false));
  EXPECT_THAT(Errors(), ElementsAre(StartsWith("ExecuteNonQuery: sql=REPLACE INTO  nowhere (id, data) VALUES(?1, ?2)\n"),
                                    StartsWith("SelectTable: tableName=nowhere\n")));
  storage.Dispose();
  std::filesystem::remove(folder / "local.db.bytes");
  // A folder in place of the file can't be opened, nor can a beginning be read from it, so it is
  // not taken for a damaged database and the start ends without a connection.
  std::filesystem::create_directory(folder / "local.db.bytes");
  storage.Start();
  EXPECT_FALSE(storage.IsSqliteConnected());
  storage.CreateTable("mail", "'data' BLOB", false);
  storage.DeleteTable("mail", false);
  std::deque<FieldParam> rows = {{1, {}}};
  storage.ReplaceTable("mail", Put, rows, false, true);
  // Without a connection the rows are not moved out, so the caller still has them.
  EXPECT_EQ(rows.size(), 1u);
  EXPECT_FALSE(storage.ContainsTable("mail", false));
  EXPECT_THAT(Errors(),
              ElementsAre(StartsWith("Sqlite DB Open Exception: "), "CreateTable InitTable ignored! Db not connected -> mail",
                          "DeleteTable ignored! Db not connected", "ReplaceTable InitTable ignored! Db not connected -> mail",
                          StartsWith("ContainsTable: tableName=mail;count=0\n")));
}
