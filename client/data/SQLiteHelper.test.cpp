/*
 * Checks the config database's reports, the building of conditions and the decoding of cells. The
 * first test uses real files and gathers what the two callbacks receive; the others work in
 * memory, on query text and on hand-made bytes.
 */
#include "data/SQLiteHelper.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/SqliteQuery.h"
#include "data/SqliteUtil.h"
#include "host/testing/TempFolder.h"

using namespace ZSqlite;
using testing::ElementsAre;
using testing::StartsWith;

TEST(SQLiteHelper, ReportsWhatHappens) {
  host::TempFolder folder;
  std::vector<std::string> logs, errors;
  auto onLog = [&](const std::string& text) { logs.push_back(text); };
  auto onError = [&](const std::string& text) { errors.push_back(text); };

  // SQLite creates a missing file but not a missing folder, so this opening fails.
  EXPECT_FALSE(SQLiteHelper::Initialize(folder / "no/such.db", onLog, onError, false));
  ASSERT_TRUE(SQLiteHelper::Instance());
  EXPECT_THAT(errors, ElementsAre(StartsWith("数据库打开异常")));
  errors.clear();

  EXPECT_TRUE(SQLiteHelper::Initialize(folder / "config.db", onLog, onError, false));
  auto& helper = *SQLiteHelper::Instance();
  helper.ExecuteScript("CREATE TABLE a(x);INSERT INTO a VALUES(1);");
  EXPECT_EQ(helper.GetReadFullTable("a", "x")->Rows.size(), 1u);
  // One failed read reports twice: ExecuteQuery tells the cause, then GetReadFullTable says that
  // there is nothing to read.
  EXPECT_FALSE(helper.GetReadFullTable("b", "x"));
  helper.ExecuteScript("DROP TABLE b");
  helper.CloseSql();
  EXPECT_THAT(errors, ElementsAre(StartsWith("sqlQuery:SELECT x FROM b    sqlCommand.ExecuteQuery -> Exception:"),
                                  "SqliteDataReader 数据库读取为空 !!!",
                                  StartsWith("sql:DROP TABLE b    sqlCommand.ExecuteReader -> Exception:")));
  EXPECT_THAT(logs, ElementsAre("数据库: " + (folder / "config.db") + " 连接成功!!!", "数据库关闭。"));
  // The callbacks refer to this test's local vectors but are kept in static members, so they must
  // go before the vectors do.
  SQLiteHelper::OnLog = SQLiteHelper::OnError = nullptr;
}

TEST(SqliteQuery, JoinsConditionsAndQuotesTexts) {
  SqliteQuery query;
  // GreaterThan stands for ">=", as the expected text shows.
  query.AppendCondition("Level", 5, SqliteOperator::GreaterThan);
  query.AppendCondition("Type", true, SqliteOperator::Equals);
  query.AppendCondition("Rate", -0.25f, SqliteOperator::NotEqual);
  query.AppendStr("x IS NULL");
  // Each quote within the text is doubled, so what follows it remains part of the text and does
  // not become a condition.
  query.AppendCondition("Name", "it's' OR 1=1 --", SqliteOperator::Less);
  EXPECT_EQ(query.ToString(), "Level >= 5 AND Type = 1 AND Rate != -0.25 AND x IS NULL AND Name < 'it''s'' OR 1=1 --'");
  EXPECT_EQ(QuoteName("a`b"), "`a``b`");
}

TEST(SqliteUtil, ReadsTypedCells) {
  // Each case pairs a type number and a cell's bytes with the value expected from them. Numbers
  // have their lowest byte first. In the last case 0x2C, 1, 0, 0 is 300, of which a uint8_t keeps
  // 300 - 256 = 44.
  struct {
    int type;
    Bytes cell;
    SqliteUtil::Value value;
  } cases[] = {
      {1, {0xFE, 0xFF, 0xFF, 0xFF}, int32_t(-2)},
      {2, {2, 'h', 'i'}, std::string("hi")},
      {3, {0, 0, 0x80, 0x3F}, 1.0f},
      {4, {2}, true},
      {5, {0xFF, 0xFF}, int16_t(-1)},
      {9, {}, std::monostate()},
      {11, {1, 0, 0, 0, 7, 0, 0, 0}, std::vector<int32_t>{7}},
      {12, {2, 0, 0, 0, 0, 1, 'x'}, std::vector<std::string>{"", "x"}},
      {14, {2, 0, 0, 0, 0, 9}, std::vector<bool>{false, true}},
      {15, {2, 0, 0, 0, 1, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF}, std::vector<int16_t>{1, -1}},
      {16, {1, 0, 0, 0, 0x2C, 1, 0, 0}, std::vector<uint8_t>{44}},
  };
  for (auto& one : cases) {
    DataTable table;
    table.Columns = {"cell"};
    Row row;
    row.Add(one.cell);
    table.AddRow(row);
    table.Read();
    EXPECT_EQ(SqliteUtil::GetArrayData(table, 0, one.type), one.value) << one.type;
    // An empty cell has no byte to lose. Each of the others, one byte shorter, must throw instead
    // of reading beyond its end.
    if (one.cell.empty()) continue;
    one.cell.pop_back();
    table.Rows[0] = Row();
    table.Rows[0].Add(one.cell);
    EXPECT_THROW(SqliteUtil::GetArrayData(table, 0, one.type), std::out_of_range) << one.type;
  }

  // A text longer than 127 bytes, then a number right behind it.
  Bytes stream = {0xC8, 0x01};
  // The two length bytes carry seven bits each, the lower ones first: 0x48 + 1 * 128 = 200.
  stream.insert(stream.end(), 200, 'a');
  stream.insert(stream.end(), {5, 0, 0, 0});
  std::span<const uint8_t> rest = stream;
  std::unordered_map<std::string, SqliteUtil::Value> values;
  SqliteUtil::GetRowIntermData(rest, 2, values, std::vector<int>{2, 1}, std::vector<std::string>{"name", "level"});
  EXPECT_EQ(std::get<std::string>(values["name"]).size(), 200u);
  EXPECT_EQ(values["level"], SqliteUtil::Value(int32_t(5)));
  // Reading moves `rest` forward, so nothing left over means both values took exactly their own
  // bytes.
  EXPECT_TRUE(rest.empty());
}
