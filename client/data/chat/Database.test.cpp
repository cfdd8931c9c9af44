/*
 * Runs Database, Statement, Query and Transaction against a real file in a temporary folder. Each
 * test gets a new database in write-ahead mode with an empty message table. The tests cover
 * rollback, binding and reading, the content of errors, closing with statements open, and the
 * commit hook.
 */
#include "data/chat/Database.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sqlite3.h>

#include "data/chat/Query.h"
#include "data/chat/SqliteException.h"
#include "host/testing/TempFolder.h"

using namespace Tessaly::Sqlite;
using Handle::Database;
using Handle::Statement;
using testing::ElementsAre;
using testing::Pair;

namespace {

struct ChatDatabase : testing::Test {
  ChatDatabase() {
    db.Open(SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX);
    db.Exec("PRAGMA journal_mode=WAL;PRAGMA synchronous=NORMAL;CREATE TABLE message(id INTEGER PRIMARY KEY, text TEXT, body BLOB)");
  }

  // Declared before `db`, so the database is closed before its folder goes away.
  host::TempFolder folder;
  // The subfolder doesn't exist yet; Open has to make it.
  Database db{folder / "user/im-7.db"};
};

// Gives back the exception for a closer look. Without one the operation is "none" and the code 0,
// so the expectations fail instead of the test crashing.
template <class Run>
SqliteException Failure(Run run) {
  try {
    run();
  } catch (const SqliteException& exception) {
    return exception;
  }
  return {"", "none", 0};
}

TEST_F(ChatDatabase, KeepsAllOfATransactionOrNothing) {
  auto insert = [&](int id) { Handle::Query(db, "INSERT INTO message (id) VALUES (?)", id).Next(); };
  auto attempt = [&](int first, int second) {
    Handle::Transaction outer(db);
    insert(first);
    Handle::Transaction inner(db);
    insert(second);
    inner.Commit();
    outer.Commit();
  };
  attempt(1, 2);
  // Id 3 goes in, then 2 breaks the primary key. Both transactions unwind without Commit, so 3
  // disappears as well.
  EXPECT_THROW(attempt(3, 2), SqliteException);
  attempt(4, 5);  // with the statement that has just failed

  // Reading through a new connection shows what reached the file. Close also drops the kept
  // statements, so the SELECT is prepared afresh.
  db.Close();
  db.Open(SQLITE_OPEN_READWRITE);
  std::vector<int64_t> ids;
  for (Handle::Query rows(db, "SELECT id FROM message"); rows.Next();) ids.push_back(rows->Long(0));
  EXPECT_THAT(ids, ElementsAre(1, 2, 4, 5));
}

}  // namespace

TEST_F(ChatDatabase, WritesAndReadsRows) {
  Statement insert = db.Prepare("INSERT INTO message(text, body) VALUES(?1, ?2)");
  for (const char* text : {"hello", "bye"}) {
    insert.Bind(text, 1);
    insert.Bind(ZSqlite::Bytes{1, 2}, 2);
    EXPECT_TRUE(insert.Step());
    insert.Reset();
  }
  // Counts the last insert alone, not both.
  EXPECT_EQ(insert.Changes(), 1);
  EXPECT_EQ(insert.LastInsertedRowID(), 2);
  insert.Finalize();
  // The first call gave up the pointer, and finalizing null is harmless.
  insert.Finalize();

  Statement select = db.Prepare("SELECT id, text, body, NULL, 2.5 FROM message ORDER BY id");
  EXPECT_EQ(select.TableName(1), "message");
  // False means that a row is ready; the third Step below gives true, as there are two rows.
  EXPECT_FALSE(select.Step());
  const auto text = select.Text(1);
  const auto body = select.Blob(2);
  // NULL reads as the empty text and as 0.
  EXPECT_EQ(select.Text(3), "");
  EXPECT_EQ(select.Long(3), 0);
  EXPECT_EQ(select.Double(4), 2.5);
  EXPECT_FALSE(select.Step());
  EXPECT_TRUE(select.Step());
  EXPECT_EQ(text, "hello") << "it outlasts the row";
  EXPECT_THAT(body, ElementsAre(1, 2));

  std::vector<Database::Texts> rows;
  // Exec delivers each value as text, so the id arrives as "1", while NULL stays distinct as an
  // empty optional.
  db.Exec("SELECT id, NULL AS none FROM message", [&](const std::vector<Database::Texts>& row) {
    rows.push_back(row.at(0));
    return 0;
  });
  EXPECT_THAT(rows, ElementsAre(ElementsAre(Pair("id", "1"), Pair("none", std::nullopt)), testing::_));
}

TEST_F(ChatDatabase, FailuresSayWhatWasTried) {
  auto prepare = Failure([&] { db.Prepare("SELEKT 1"); });
  EXPECT_EQ(prepare.Operation, "PrepareV2");
  EXPECT_EQ(prepare.Errcode, SQLITE_ERROR);
  EXPECT_EQ(prepare.Sql, "SELEKT 1");
  EXPECT_EQ(std::string(prepare.what()),
            "Path: " + db.Path() + "\nOperation: PrepareV2\nErrcode: 1\nExtendedErrcode: 1\nSql: SELEKT 1\n");
  // 266 is 0x10A; its low byte 0x0A gives 10.
  EXPECT_EQ(SqliteException("", "", 266).Errcode, 10);

  db.Exec("INSERT INTO message(id) VALUES(1)");
  Statement twice = db.Prepare("INSERT INTO message(id) VALUES(1)");
  // SQLite reports 1555 for a doubled primary key, and 1555 & 0xFF is 19, SQLITE_CONSTRAINT.
  EXPECT_EQ(Failure([&] { twice.Step(); }).Errcode, SQLITE_CONSTRAINT);
  EXPECT_EQ(Failure([&] { db.Exec("SELECT 1", [](const std::vector<Database::Texts>&) { return 1; }); }).Errcode, SQLITE_ABORT);
  EXPECT_THROW(db.Exec("SELECT 1", [](const std::vector<Database::Texts>&) -> int { throw std::logic_error("mine"); }),
               std::logic_error);
  EXPECT_EQ(Failure([&] { db.SetCipherKey({}); }).Errcode, SQLITE_MISUSE);
  EXPECT_EQ(Failure([&] { Database(folder / "").Open(SQLITE_OPEN_READWRITE); }).Operation, "OpenV2");
}

// `select` outlives its connection: the old one lingers until the statement is finalized at the
// end of the test, while `db` already works on a new one.
TEST_F(ChatDatabase, ClosesWhileStatementsAreOpen) {
  Statement select = db.Prepare("SELECT 1");
  select.Step();
  db.Close();
  db.Close();
  db.Open(SQLITE_OPEN_READWRITE);
  db.Exec("INSERT INTO message(id) VALUES(1)");
  EXPECT_EQ(db.LastInsertedRowID(), 1);
}

TEST_F(ChatDatabase, TellsOfCommitsAndKeepsTheLogShort) {
  std::vector<int> pages;
  Database::OnCommittedCallback listener = [&pages](Database&, const std::string& schema, int count) {
    EXPECT_EQ(schema, "main");
    pages.push_back(count);
    return 0;
  };
  db.RegisterWalHook(listener);
  // With pages of 4096 bytes each blob takes about 98, so the log passes 1000 at the eleventh
  // commit and is then written back. Without checkpoints it would grow to some 3900 pages.
  for (int i = 0; i < 40; ++i) db.Exec("INSERT INTO message(body) VALUES(zeroblob(400000))");
  EXPECT_EQ(pages.size(), 40u);
  EXPECT_LT(*std::max_element(pages.begin(), pages.end()), 1200);
  // Removal compares handlers, hence the named listener instead of a lambda in the call.
  db.UnregisterWalHook(listener);
  db.Exec("INSERT INTO message(id) VALUES(1000)");
  EXPECT_EQ(pages.size(), 40u);
}
