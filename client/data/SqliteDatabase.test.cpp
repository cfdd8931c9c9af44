/*
 * Checks the database classes against real SQLite files in a temporary folder. Each test gets a
 * fresh, open database with an empty table hero, changes or queries it, and compares what it reads
 * back. Failures are compared by the exception's text. Some tests bring in a second connection, a
 * second thread or a second process to see what a single one can't show: committed data, a freed
 * lock, and rows that survive a kill.
 */
#include "data/SqliteDatabase.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "data/DataTable.h"
#include "data/FieldParam.h"
#include "data/SqliteException.h"
#include "host/testing/TempFolder.h"

using namespace ZSqlite;
using testing::HasSubstr;

namespace {

// Gives the message of the SqliteException that run throws, or "none"; an exception of another
// type passes through and fails the test.
std::string Failure(const std::function<void()>& run) {
  try {
    run();
    return "none";
  } catch (const SqliteException& exception) {
    return exception.what();
  }
}

struct SqliteDatabaseTest : testing::Test {
  SqliteDatabaseTest() {
    db.Open();
    db.ExecuteNonQuery("CREATE TABLE hero(id INTEGER PRIMARY KEY, data BLOB, level INTEGER, name TEXT, note TEXT)");
  }
  int64_t Number(const std::string& query) { return db.ExecuteQuery(query).GetRow(0).Long(0); }

  // Declared before db, so that it is destroyed after it, once the connection is closed.
  host::TempFolder folder;
  SqliteDatabase db{folder / "local.db", false};
};

}  // namespace

TEST_F(SqliteDatabaseTest, BindsEveryKindOfValue) {
  std::optional<std::string> absent;
  const Bytes bytes = {1, 0, 3}, none;
  struct {
    SqlValue value;
    const char* type;
    const char* stored;
  } cases[] = {
      {absent, "null", "NULL"},
      {nullptr, "null", "NULL"},
      {true, "integer", "1"},
      {uint8_t(200), "integer", "200"},
      {int16_t(-5), "integer", "-5"},
      {uint32_t(4'000'000'000), "integer", "4000000000"},
      {int64_t(5'000'000'000), "integer", "5000000000"},
      {0.5f, "real", "0.5"},
      {"it's", "text", "'it''s'"},
      {"", "text", "''"},
      {bytes, "blob", "X'010003'"},
      {none, "blob", "X''"},
  };
  for (auto& one : cases) {
    // Naming ?1 twice makes one parameter, so a single Bind feeds both columns. From the second
    // case on, the statement is the one kept from the pass before.
    auto query = db.StartQuery("SELECT typeof(?1), quote(?1)");
    query.Bind(one.value, 1);
    ASSERT_TRUE(query.Step());
    EXPECT_EQ(query.Text(0), one.type);
    EXPECT_EQ(query.Text(1), one.stored);
    EXPECT_FALSE(query.Step());
  }
  auto query = db.StartQuery("SELECT ?1");
  EXPECT_EQ(Failure([&] { query.Bind('A', 1); }), "SQLite bind error: unknown type=Char value=65");
  EXPECT_EQ(Failure([&] { query.Bind(uint64_t(7), 1); }), "SQLite bind error: unknown type=UInt64 value=7");
}

TEST_F(SqliteDatabaseTest, ReadsCellsAsTheyAre) {
  auto table = db.ExecuteQuery("SELECT 4294967297 AS big, 2, 2.5, 'a' || char(0) || 'b', NULL, X'', X'0102'");
  EXPECT_FALSE(table.HasRows());
  ASSERT_TRUE(table.Read());
  EXPECT_EQ(table.Columns[0], "big");
  // 4294967297 is 2^32 + 1, of which the low 32 bits are 1.
  EXPECT_EQ(table.GetInt32(0), 1);
  EXPECT_FALSE(table.GetBoolean(1));
  EXPECT_EQ(table.GetFloat(2), 2.5f);
  EXPECT_EQ(table.GetString(3), std::string("a\0b", 3));
  EXPECT_EQ(table[0][4], Row::Value(std::monostate()));
  EXPECT_TRUE(table.GetBytes(5).empty());
  uint8_t buffer[3] = {};
  // The two bytes land at index 1 and 2; asking for 10 writes no more than the cell holds.
  table.GetBytes(6, 5, buffer, 1, 10);
  EXPECT_THAT(buffer, testing::ElementsAre(0, 1, 2));
  EXPECT_THROW(table.GetInt64(4), std::bad_variant_access);
  EXPECT_THROW(table.GetFloat(0), std::bad_variant_access);
  EXPECT_THROW(table.GetInt64(9), std::out_of_range);
  EXPECT_THROW(table.AddRow(Row()), std::out_of_range);
  EXPECT_FALSE(table.Read());
  EXPECT_FALSE(table.Read());
  EXPECT_FALSE(table.HasRows());
}

TEST_F(SqliteDatabaseTest, QueueKeepsWhatCouldNotBeWritten) {
  db.ExecuteNonQuery("CREATE UNIQUE INDEX levels ON hero(level)");
  std::deque<FieldParam3> queue = {{1, {7}, 10}, {2, {}, 10}, {3, {9}, 30}};
  const char* insert = "INSERT INTO hero(id, data, level) VALUES(?1, ?2, ?3)";
  // Records 1 and 3 get in and 2 clashes with level 10, so the ids add up to 1 + 3 = 4 and only 2
  // stays queued.
  EXPECT_THAT(Failure([&] { db.ExecuteNonQuery(insert, queue); }), HasSubstr("UNIQUE"));
  EXPECT_EQ(Number("SELECT sum(id) FROM hero"), 4);
  ASSERT_EQ(queue.size(), 1u);
  EXPECT_EQ(queue[0].id, 2);

  // Preparing fails before the first record is taken off, so the queue stays as it was.
  EXPECT_THAT(Failure([&] { db.ExecuteNonQuery("INSERT INTO nowhere VALUES(?1)", queue); }), HasSubstr("nowhere"));
  EXPECT_EQ(queue.size(), 1u);
  queue[0].field2 = 20;
  db.ExecuteNonQuery(insert, queue);
  EXPECT_TRUE(queue.empty());

  db.ExecuteNonQuery("INSERT INTO hero(id, data, name, note, level) VALUES(?1, ?2, ?3, ?4, ?5)",
                     FieldParam5{5, {1, 2}, "Ada", {}, 50});
  EXPECT_EQ(Number("SELECT count(*) FROM hero WHERE length(data)=2 AND name='Ada' AND note IS NULL AND level=50"), 1);
  // An empty item is stored as a blob of length 0; as NULL its length would be NULL too.
  db.ExecuteNonQuery("UPDATE hero SET data=?2 WHERE data=?1", std::vector<Bytes>{{7}, {}});
  EXPECT_EQ(Number("SELECT length(data) FROM hero WHERE id=1"), 0);
}

TEST_F(SqliteDatabaseTest, TransactionHappensWhollyOrNotAtAll) {
  EXPECT_THAT(Failure([&] { db.ExecuteSqlTransaction("INSERT INTO hero(id) VALUES(1);INSERT INTO nowhere VALUES(1);"); }),
              testing::EndsWith("\nBEGIN;INSERT INTO hero(id) VALUES(1);INSERT INTO nowhere VALUES(1);COMMIT;"));
  EXPECT_EQ(Number("SELECT count(*) FROM hero"), 0);

  db.ExecuteSqlTransaction("INSERT INTO hero(id) VALUES(2);INSERT INTO hero(id) VALUES(3);");
  SqliteDatabase other(folder / "local.db", false);
  other.Open();
  EXPECT_EQ(other.ExecuteQuery("SELECT count(*) FROM hero").GetRow(0).Long(0), 2);
}

TEST_F(SqliteDatabaseTest, ScriptsEndStatementsWhereSqlDoes) {
  db.ExecuteScript("INSERT INTO hero(id, name) VALUES(1, 'a;b'); ; -- done; really\nUPDATE hero SET level=7;");
  EXPECT_EQ(Number("SELECT level FROM hero WHERE name='a;b'"), 7);
}

TEST_F(SqliteDatabaseTest, FailuresLeaveTheConnectionFreeAndUsable) {
  EXPECT_THAT(
      Failure([&] { db.StartQuery("SELEKT 1"); }),
      testing::AllOf(testing::StartsWith("SQLite execute query. sql=SELEKT 1 ----->   "), HasSubstr("syntax error\nSELEKT 1")));
  auto query = db.StartQuery("SELECT abs(?1)");
  // INT64_MIN has no positive counterpart in 64 bits, so abs fails while stepping: Step returns
  // false as it would at the end, and Dispose tells the difference.
  query.Bind(INT64_MIN, 1);
  EXPECT_FALSE(query.Step());
  EXPECT_EQ(Failure([&] { query.Dispose(); }), "Could not finalize SQL statement.");
  query.Dispose();

  // The lock is recursive, so only another thread can show that it was given back; it would wait
  // forever otherwise.
  std::thread([&] { EXPECT_EQ(Number("SELECT 5"), 5); }).join();

  EXPECT_EQ(Failure([&] { db.Open(); }), "There is already an open connection");
  db.Close();
  EXPECT_EQ(Failure([&] { db.ExecuteNonQuery("SELECT 1"); }), "SQLite database is not open.");
  EXPECT_THAT(Failure([&] { db.StartQuery("SELECT 1"); }), HasSubstr("SQLite database is not open."));
  db.Open();
  EXPECT_EQ(Number("SELECT count(*) FROM hero"), 0);
}

TEST_F(SqliteDatabaseTest, QueriesMayNestAndOutliveTheConnection) {
  db.ExecuteScript("INSERT INTO hero(id, level) VALUES(1, 2),(2, 3),(3, 4)");
  const char* sql = "SELECT level FROM hero WHERE id=?1";
  auto outer = db.StartQuery(sql);
  outer.Bind(1, 1);
  ASSERT_TRUE(outer.Step());
  {
    // outer has the kept statement in use, so inner gets its own and can't move outer off its row.
    auto inner = db.StartQuery(sql);
    inner.Bind(2, 1);
    ASSERT_TRUE(inner.Step());
    EXPECT_EQ(inner.Long(0), 3);
  }
  EXPECT_EQ(outer.Long(0), 2);
  // This thread holds the lock already, so Close gets through; the old connection lives on until
  // outer is disposed.
  db.Close();
  outer.Dispose();
  db.Open();
  auto again = db.StartQuery(sql);
  EXPECT_FALSE(again.Step()) << "a parameter of an earlier query is still bound";
}

TEST_F(SqliteDatabaseTest, AQueryKnowsColumnsThatCameSinceItLastRan) {
  const char* sql = "SELECT * FROM hero WHERE id=?1";
  // Text with a * is prepared anew each time, so the second count includes the added column.
  EXPECT_EQ(db.StartQuery(sql).Count(), 5);
  db.ExecuteNonQuery("ALTER TABLE hero ADD COLUMN age INTEGER");
  EXPECT_EQ(db.StartQuery(sql).Count(), 6);
}

TEST_F(SqliteDatabaseTest, HolderOfTheLockIsNotInterrupted) {
  std::thread other;
  {
    auto lock = db.Lock();
    // The UPDATE waits for the lock, so it doubles the finished 1 + 9 = 10 to 20; let in right
    // after the INSERT it would lead to 2 + 9 = 11.
    other = std::thread([&] { db.ExecuteNonQuery("UPDATE hero SET level=level*2"); });
    lock.db().ExecuteNonQuery("INSERT INTO hero(id, level) VALUES(1, 1)");
    for (int i = 0; i < 9; ++i) lock.db().ExecuteNonQuery("UPDATE hero SET level=level+1");
    EXPECT_EQ(Number("SELECT level FROM hero"), 10);
    lock.Dispose();
    lock.Dispose();
  }
  other.join();
  EXPECT_EQ(Number("SELECT level FROM hero"), 20);
}

TEST_F(SqliteDatabaseTest, MemoryCopyLeavesTheFileAlone) {
  db.ExecuteNonQuery("INSERT INTO hero(id) VALUES(1)");
  SqliteDatabase copy(folder / "local.db", true);
  copy.Open();
  copy.ExecuteNonQuery("INSERT INTO hero(id) VALUES(2)");
  EXPECT_EQ(copy.ExecuteQuery("SELECT count(*) FROM hero").GetRow(0).Long(0), 2);
  EXPECT_EQ(Number("SELECT count(*) FROM hero"), 1);
}

TEST_F(SqliteDatabaseTest, BadFilesAreReported) {
  std::ofstream(folder / "broken.db") << std::string(5000, 'x');
  EXPECT_EQ(Failure([&] { SqliteDatabase(folder / "no/such.db", false).Open(); }),
            "Could not open database file: " + (folder / "no/such.db"));
  EXPECT_EQ(Failure([&] { SqliteDatabase(folder / "missing.db", true).Open(); }),
            "Could not open database file: " + (folder / "missing.db"));
  EXPECT_EQ(Failure([&] { SqliteDatabase(folder / "broken.db", true).Open(); }), "Could not open database in memory");
  // SQLite reads the header only on first use, so opening a broken file succeeds and the query
  // fails.
  SqliteDatabase broken(folder / "broken.db", false);
  broken.Open();
  EXPECT_THAT(Failure([&] { broken.ExecuteQuery("SELECT * FROM hero"); }), HasSubstr("not a database"));

  // An exclusive lock keeps out readers too, so the copy fails, whereas merely opening the file
  // takes no lock.
  db.ExecuteNonQuery("BEGIN EXCLUSIVE");
  EXPECT_EQ(Failure([&] { SqliteDatabase(folder / "local.db", true).Open(); }), "Could not open database in memory");
  SqliteDatabase locked(folder / "local.db", false);
  locked.Open();
  EXPECT_THAT(Failure([&] { locked.ExecuteNonQuery("INSERT INTO hero(id) VALUES(1)"); }), HasSubstr("locked"));
}

// The writer tells each id once it is written, until it is killed in the middle of its work.
TEST_F(SqliteDatabaseTest, KilledProcessLosesNothingThatWasCommitted) {
  db.ExecuteNonQuery("PRAGMA journal_mode=WAL");
  // A SQLite connection must not be carried across fork, so parent and child each open their own.
  db.Close();
  int told[2];
  ASSERT_EQ(pipe(told), 0);
  pid_t writer = fork();
  if (writer == 0) {
    db.Open();
    for (int64_t id = 1;; ++id) {
      db.ExecuteNonQuery("REPLACE INTO hero(id, data) VALUES(?1, ?2)", FieldParam{id, Bytes(3000, uint8_t(id))});
      if (write(told[1], &id, sizeof id) != sizeof id) _exit(1);
    }
  }
  // While the parent held a write end, read would never report the end of the pipe.
  close(told[1]);
  int64_t last = 0;
  while (last < 100) ASSERT_EQ(read(told[0], &last, sizeof last), ssize_t(sizeof last));
  kill(writer, SIGKILL);
  // Ids told before the kill may still be in the pipe; the last of them becomes the one to check.
  while (read(told[0], &last, sizeof last) == sizeof last) {
  }
  close(told[0]);
  waitpid(writer, nullptr, 0);

  db.Open();
  EXPECT_EQ(db.ExecuteQuery("PRAGMA integrity_check").GetRow(0).String(0), "ok");
  // A row may have been committed but not yet told, so only ids up to last count; they start at 1
  // without gaps, which makes their number equal last.
  EXPECT_EQ(Number("SELECT count(*) FROM hero WHERE length(data)=3000 AND id<=" + std::to_string(last)), last);
}
