/*
 * Checks typed config tables against a database filled from JSON rows, then the splitting of
 * reward texts and the refusal of wrong rows. Most tests write rows, look them up through the
 * static methods of a table type, and compare both the result and the list of reported errors.
 * Tables keep what they have read, rows and misses alike, so a change made directly in the
 * database shows after a clear. Because the error lists are compared whole, tests empty `errors`
 * before a new group of expectations.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "config/ConfigTest.h"
#include "config/TableConvertManager.h"
#include "config/TableInitManager.h"
#include "config/tables/TableActivity_FamousCity.h"
#include "config/tables/TableBattle_GameParams.h"
#include "config/tables/TableBuilding_Main.h"
#include "config/tables/TableItem_Main.h"
#include "config/tables/TableLink_Chip.h"
#include "config/tables/TableMapPos_City.h"
#include "config/tables/TableMonster_Deploy.h"

using namespace SlgGame::TableMain;
using TableUtil::TableManager;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::StartsWith;

namespace {

struct Tables : ConfigTest {};

}  // namespace

TEST_F(Tables, ReadEveryKindOfColumn) {
  Rows(R"({
    "Item_Main": [{"id": "gold", "Order": 3, "LangName": "", "NameParam": ["a", ""]}],
    "Monster_Deploy": [{"id": 100105, "MainHero": "Ada", "monsterSolider": {"30": 5, "10": 7}}],
    "MapPos_City": [{"id": 5000000000}],
    "Activity_FamousCity": [{"id": 1, "CityLevelUnlock": [1, -3]}]})");

  auto* item = TableItem_Main::Get("gold");
  ASSERT_TRUE(item);
  EXPECT_EQ(item->Order, 3);
  // A text written as "" is empty but not absent, while LangDesc, which the row leaves out, is
  // absent. Callers can tell the two apart.
  EXPECT_TRUE(item->LangName.empty() && !item->LangName.Absent());
  EXPECT_TRUE(item->LangDesc.Absent());
  EXPECT_THAT(item->NameParam, ElementsAre("a", ""));
  EXPECT_THAT(item->DescParam, IsEmpty());
  // The pairs come in the order of the JSON, 30 before 10, and are not sorted by key.
  EXPECT_THAT(TableMonster_Deploy::Get(100105)->monsterSolider, ElementsAre(Pair(30, 5), Pair(10, 7)));
  // 5000000000 doesn't fit in 32 bits, so an id narrowed anywhere on its way would miss the row.
  EXPECT_EQ(TableMapPos_City::Get(5'000'000'000)->id, 5'000'000'000);
  EXPECT_THAT(TableActivity_FamousCity::Get(1)->CityLevelUnlock, ElementsAre(1, -3));
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Tables, ShowWhatTheyHaveRead) {
  Rows(R"({"Item_Main": [{"id": "gold"}], "Monster_Deploy": [{"id": 5}]})");
  auto* gold = TableItem_Main::Get("gold");
  TableItem_Main::Get("lead", false);
  // A lookup that found nothing leaves its id in the dictionary with a null row, so whoever walks
  // through dic() must expect nulls.
  EXPECT_THAT(TableItem_Main::dic(), ElementsAre(Pair("gold", gold), Pair("lead", nullptr)));
  auto* copy = TableMonster_Deploy::Clone(TableMonster_Deploy::Get(5));
  // A clone is listed under its new id: 5 + 100000000 = 100000005.
  EXPECT_THAT(TableMonster_Deploy::CloneTableDic(), ElementsAre(Pair(100000005, copy)));
  EXPECT_EQ(TableItem_Main::TAG(), "TableItem_Main");
}

TEST(TableInitManager, FindsFieldsInTheColumnsAsTheyShipped) {
  const std::string shipped[] = {"Name", "id"}, wanted[] = {"id", "Added", "Name"};
  std::vector<int> indices;
  std::string columns;
  int idIndex, count;
  TableUtil::TableInitManager::InitHotfix("Hero", shipped, "`Name`,`id`", 1, 40);
  TableUtil::TableInitManager::InitMain("Hero", wanted, indices, columns, idIndex, count);
  // For each wanted field, its place among the shipped columns: id is at 1, Added isn't there and
  // gets -1, Name is at 0. The column text, the id's index and the count come back as they were
  // registered.
  EXPECT_EQ(std::tuple(indices, columns, idIndex, count), std::tuple(std::vector{1, -1, 0}, "`Name`,`id`", 1, 40));
  TableUtil::TableInitManager::Clear();
  TableUtil::TableInitManager::InitMain("Hero", wanted, indices, columns, idIndex, count);
  // The variables still hold the earlier answer, so this also shows that InitMain resets its
  // outputs for a table it doesn't know.
  EXPECT_EQ(std::tuple(indices, columns, idIndex, count), std::tuple(std::vector<int>(), "", -1, 0));
}

TEST_F(Tables, ShareRowsUntilCleared) {
  Rows(R"({"Activity_FamousCity": [{"id": 2, "Stage": 5, "CityPicture": "tower"}, {"id": 1, "Stage": 5}, {"id": 3, "Stage": 6}]})");
  auto* row = TableActivity_FamousCity::Get(2);
  auto all = TableActivity_FamousCity::array();
  ASSERT_EQ(all.size(), 3u);
  // Row 2 was written first but stands second, behind row 1. The list and Get share one object for
  // each row.
  EXPECT_EQ(all[1], row);
  EXPECT_EQ(TableActivity_FamousCity::count(), 3);

  TableActivity_FamousCity* first = nullptr;
  EXPECT_TRUE(TableActivity_FamousCity::GetConfig("CityPicture", "tower", first));
  EXPECT_EQ(first, row);
  std::vector<TableActivity_FamousCity*> rows;
  EXPECT_TRUE(TableActivity_FamousCity::GetConfig("Stage", 5, rows, 2, 1));
  // The last two arguments ask for two extra places and a start at index 1: two matches and two
  // extras make four places, and the unfilled ones at both ends are null.
  EXPECT_THAT(rows, ElementsAre(nullptr, all[0], all[1], nullptr));
  // One column may be named twice in a query. Rows 1 and 2 have a Stage that equals 5 and is less
  // than 9, and ReadOne gives the first.
  EXPECT_EQ(TableActivity_FamousCity::Query().Key_Stage(5).Key_Stage(9, ZSqlite::SqliteOperator::Less).ReadOne(), all[0]);

  // An update changes one of them.
  Database().ExecuteNonQuery("UPDATE Activity_FamousCity SET CityPicture='gate' WHERE id=2");
  // The row comes from the cache, so the update isn't seen before the clear.
  EXPECT_EQ(TableActivity_FamousCity::Get(2), row);
  TableManager::Clear();
  // The changed row is a new object after the clear. The old one stays readable with its old
  // values, so pointers handed out earlier don't dangle.
  EXPECT_EQ(TableActivity_FamousCity::Get(2)->CityPicture, "gate");
  EXPECT_EQ(row->CityPicture, "tower") << "holders keep what they hold";
  EXPECT_EQ(all[1], row);
  // Row 1 didn't change, and reading it again gives the same address as before the clear.
  EXPECT_EQ(TableActivity_FamousCity::Get(1), all[0]) << "restarts don't pile up rows";
}

TEST_F(Tables, RememberWhatIsMissing) {
  Rows(R"({"MapPos_City": [{"id": 1}], "Building_Main": [{"id": "Hall"}]})");
  // With false as second argument, a miss is not reported.
  EXPECT_FALSE(TableMapPos_City::Get(5'000'000'001, false));
  EXPECT_THAT(errors, IsEmpty());
  EXPECT_FALSE(TableMapPos_City::Get(5'000'000'002));
  // The second miss for the same id is answered from memory: two lookups, but one error below.
  EXPECT_FALSE(TableMapPos_City::Get(5'000'000'002));
  EXPECT_THAT(errors, ElementsAre("MapPos_City 表找不到 id=5000000002 的数据"));
  errors.clear();

  // Text ids must match exactly. Another case, a trailing space and the empty text each miss, and
  // each is reported once.
  for (const char* id : {"hall", "Hall ", ""}) EXPECT_FALSE(TableBuilding_Main::Get(id));
  EXPECT_TRUE(TableBuilding_Main::Get("Hall"));
  EXPECT_EQ(errors.size(), 3u);
  // An absent text is no id at all and throws, unlike the empty text above, which is merely not
  // found.
  EXPECT_THROW(TableBuilding_Main::Get(TableText()), std::invalid_argument);
  errors.clear();

  // Loading the whole table changes how misses are treated: the lookup of 77 after it returns null
  // without a report, though reporting isn't switched off.
  EXPECT_EQ(TableMapPos_City::array().size(), 1u);
  EXPECT_FALSE(TableMapPos_City::Get(77));
  EXPECT_THAT(errors, IsEmpty()) << "a loaded table knows what it lacks";
}

TEST_F(Tables, FilteredLoadDoesNotHideTheOtherRows) {
  Rows(R"({"Activity_FamousCity": [{"id": 1, "Stage": 1}, {"id": 2, "Stage": 2}]})");
  TableActivity_FamousCity::LoadCache("WHERE Stage=2");
  auto rows = TableActivity_FamousCity::array();
  // The list keeps a place for both rows of the table although the filter let one through. The
  // loaded row comes first and the rest is null.
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0]->id, 2);
  EXPECT_FALSE(rows[1]);
  // A filtered load must not count as a full one: row 1 was left out by the filter, and Get still
  // finds it.
  EXPECT_TRUE(TableActivity_FamousCity::Get(1));
  // A later load replaces the order of the earlier one, and now row 1 leads.
  TableActivity_FamousCity::LoadCache("ORDER BY Stage");
  EXPECT_EQ(TableActivity_FamousCity::array()[0]->id, 1);
}

TEST_F(Tables, QueriesRememberTheirAnswers) {
  Rows(R"({"Battle_GameParams": [{"id": 1, "key": "RoundTime", "value": "500"}, {"id": 2, "key": "O'Neill"}]})");
  auto found = TableBattle_GameParams::Query().Key_key("O'Neill").Read(2);
  // One match and the two extra places asked for make three. The apostrophe in the value must not
  // end the text in the SQL.
  ASSERT_EQ(found.size(), 3u);
  EXPECT_EQ(found[0]->id, 2);
  EXPECT_FALSE(found[2]);
  // The same condition is answered from the same storage, even though this call asks for no extra
  // places.
  EXPECT_EQ(TableBattle_GameParams::Query().Key_key("O'Neill").Read().data(), found.data());

  EXPECT_FALSE(TableBattle_GameParams::Query().Key_key("PowerMax").ReadOne());
  // A query without a match is remembered too, so PowerMax appears once among the errors.
  EXPECT_FALSE(TableBattle_GameParams::Query().Key_key("PowerMax").ReadOne());
  // A query without any condition fails and is reported, yet the caller still gets the one extra
  // place it asked for.
  EXPECT_EQ(TableBattle_GameParams::Query().Read(1).size(), 1u);
  EXPECT_THAT(errors, ElementsAre("Battle_GameParams not found condition=key = 'PowerMax'",
                                  StartsWith("Battle_GameParams condition=\nZSqlite::SqliteException: ")));
}

TEST_F(Tables, MayBeAskedAndClearedByWhoeverHearsOfTheirErrors) {
  Rows(R"({"Battle_GameParams": [{"id": 1, "key": "RoundTime"}]})");
  auto query = [](const char* key) { return TableBattle_GameParams::Query().Key_key(key); };
  // The handler runs in the middle of a failing query and starts another one on the same table.
  // The outer query must still end properly, and its answer must not be mixed up with the inner
  // one.
  ZSqlite::SQLiteHelper::OnError = [&](const std::string&) { EXPECT_EQ(query("RoundTime").Read().size(), 1u); };
  EXPECT_TRUE(query("PowerMax").Read().empty());
  EXPECT_EQ(query("RoundTime").Read().size(), 1u);
  TableBattle_GameParams* row = nullptr;
  auto find = [&] { return TableBattle_GameParams::GetConfig("key", "PowerMax", row); };
  // The handler repeats the very lookup that is being reported. The inner call has to return false
  // without reporting again, or the two would call each other until the stack is used up.
  ZSqlite::SQLiteHelper::OnError = [&](const std::string&) { EXPECT_FALSE(find()); };
  EXPECT_FALSE(find()) << "he looks for the same, which would never end";
  // Here the handler drops the caches while a lookup is still at work. That lookup must not go on
  // using what was cleared, and the next query must find its row again.
  ZSqlite::SQLiteHelper::OnError = [](const std::string&) { TableManager::Clear(); };
  EXPECT_FALSE(query("PowerMin").ReadOne());
  EXPECT_TRUE(query("RoundTime").ReadOne());
}

TEST_F(Tables, FailuresAreReportedAndHarmless) {
  Rows(R"({"Activity_FamousCity": [{"id": 1}, {"id": 2}], "Item_Main": [{"id": "a", "Order": 1}]})");
  // Each of these is a cell from which PlayerTaskid can't be read. They are put into row 2 alone,
  // so row 1 shows that a bad row doesn't spoil its neighbours.
  for (std::string one : {"NULL", "X'0200'", "X'0200000001000000'", "X'FFFFFF7F00000000'", "X'FFFFFFFF'"}) {
    Database().ExecuteNonQuery("UPDATE Activity_FamousCity SET PlayerTaskid=" + one + " WHERE id=2");
    // One unreadable row makes the whole list fail, whereas Get fails just for the row concerned.
    EXPECT_FALSE(TableActivity_FamousCity::array()) << one;
    EXPECT_FALSE(TableActivity_FamousCity::Get(2));
    EXPECT_TRUE(TableActivity_FamousCity::Get(1));
    EXPECT_THAT(errors, ElementsAre(StartsWith("Activity_FamousCity GetArrrayList error\n"),
                                    StartsWith("Activity_FamousCity 表查询时报错 id=2\n")));
    errors.clear();
    // Without this, the next round would meet the remembered failure of row 2 and its error list
    // would come out shorter.
    TableActivity_FamousCity::Clear();
  }

  TableItem_Main* item = nullptr;
  EXPECT_TRUE(TableItem_Main::GetConfig("Order", 1, item));
  // A null value is no match but an error, and the message shows nothing where the value would
  // stand.
  EXPECT_FALSE(TableItem_Main::GetConfig("Order", nullptr, item));
  EXPECT_FALSE(TableItem_Main::GetConfig("Price", 1, item));
  std::vector<TableItem_Main*> items;
  EXPECT_FALSE(TableItem_Main::GetConfig("Order", 9, items, 2));
  // Without a match, the list still gets the two extra places, both null. The failed query below
  // likewise leaves its one place.
  EXPECT_THAT(items, ElementsAre(nullptr, nullptr));
  EXPECT_FALSE(TableItem_Main::GetConfig("Price", 1, items, 1));
  EXPECT_EQ(items.size(), 1u);
  // None of the rows above belongs to Link_Chip. Its count is 0, and the failed query is reported.
  EXPECT_EQ(TableLink_Chip::count(), 0);
  EXPECT_THAT(errors,
              ElementsAre("Item_Main 表找不到列=Order 值= 的数据", StartsWith("Item_Main 表查询时报错 列=Price 值=1\n"),
                          "Item_Main not found key=Order value=9", StartsWith("Item_Main 表查询时报错 列=Price 值=1的数据\n"),
                          StartsWith("Link_Chip 表查询时报错\n")));
}

TEST_F(Tables, CloneLeavesTheSharedRowAlone) {
  Rows(R"({"Monster_Deploy": [{"id": 7, "MainHero": "Ada", "monsterSolider": {"1": 2}}]})");
  auto* row = TableMonster_Deploy::Get(7);
  auto* clone = TableMonster_Deploy::Clone(row);
  EXPECT_EQ(clone->id, 100000007);
  // The row leaves AssHero out, but in the clone the text is no longer absent.
  EXPECT_FALSE(clone->AssHero.Absent());
  clone->MainHero = "Bo";
  clone->monsterSolider[1] = 9;
  EXPECT_EQ(row->MainHero, "Ada");
  EXPECT_EQ(row->monsterSolider[1], 2);
  // Cloning the same row again returns the existing clone with its changes, not a fresh copy.
  EXPECT_EQ(TableMonster_Deploy::Clone(row), clone);
  // A clone of a clone moves on by another 100000000, from 100000007 to 200000007.
  EXPECT_EQ(TableMonster_Deploy::Clone(clone)->id, 200000007);
  // Clones stay out of the lookup by id; they are reached through Clone and CloneTableDic.
  EXPECT_FALSE(TableMonster_Deploy::Get(100000007, false));
  TableMonster_Deploy::Clear();
  // Clearing drops the clones as well, so this one starts from the stored row and has Ada, not Bo.
  EXPECT_EQ(TableMonster_Deploy::Clone(TableMonster_Deploy::Get(7))->MainHero, "Ada");
}

TEST_F(Tables, TestGroupsReadTheirOwnTable) {
  Rows(R"({"Activity_FamousCity": [{"id": 1, "Stage": 1}]})");
  // The table of a test group is named after the base table, the test and the group, joined by
  // dollar signs. Its Stage of 2 tells it apart from the base table's 1.
  Database().ExecuteScript(
      "CREATE TABLE Activity_FamousCity$war$B AS SELECT * FROM Activity_FamousCity; UPDATE Activity_FamousCity$war$B SET Stage=2");
  auto& table = TableActivity_FamousCity::Core;
  table.testGroups = {{"peace", {"A"}}, {"war", {"A", "B"}}};
  EXPECT_EQ(TableActivity_FamousCity::Get(1)->Stage, 1);
  TableManager::SetTestGroups({{"war", "B"}});
  TableActivity_FamousCity::UpdateTestGroup();
  EXPECT_EQ(TableActivity_FamousCity::Get(1)->Stage, 2);
  TableManager::SetTestGroups({{"war", "C"}});
  // C is not among the groups listed for war, so the table falls back to its base rows.
  TableActivity_FamousCity::UpdateTestGroup();
  EXPECT_EQ(TableActivity_FamousCity::Get(1)->Stage, 1);
  // Core is static and outlives this test, so groups left in it would reach later tests.
  table.testGroups.clear();
}

TEST(TableConvertManager, SplitsRewardTexts) {
  using SlgGame::TableConvertManager;
  using Grid = TableConvertManager::Grid;
  // '#' parts the rows and '_' the cells. A row has exactly two cells: x is dropped, and the
  // missing second cell of c becomes "0".
  EXPECT_EQ(TableConvertManager::ConvertTo2dArray("a_b_x#c"), (Grid{{"a", "b"}, {"c", "0"}}));
  // Equal texts give the same object, so the result is kept and shared between callers.
  EXPECT_EQ(&TableConvertManager::ConvertTo2dArray("a_b_x#c"), &TableConvertManager::ConvertTo2dArray("a_b_x#c"));
  EXPECT_TRUE(TableConvertManager::ConvertTo2dArray("").empty());
  struct {
    const char *id, *count;
    Grid first, all;
  } cases[] = {
      {"1;2;3", "5;6", {{"1", "5"}, {"2", "6"}, {"3", "0"}}, {{"1", "5"}, {"2", "6"}, {"3", "0"}}},
      {"1;2#3", "5;6#7", {{"1", "5"}, {"2", "6"}}, {{"1", "5"}, {"2", "6"}, {"3", "7"}}},
      {"1#2", "5", {}, {}},
      {"", "5", {}, {}},
  };
  // Ids and counts are paired by position, groups parted by '#' and entries by ';'. An id without
  // a count gets "0", as 3 does in the first case. The first function stops after the first group
  // and the other goes through them all. Two groups of ids against one of counts give nothing.
  for (auto& one : cases) {
    EXPECT_EQ(TableConvertManager::ConvertItemRewardTo2dArray(one.id, one.count), one.first) << one.id;
    EXPECT_EQ(TableConvertManager::ConvertItemRewardTo2dArrayAll(one.id, one.count), one.all) << one.id;
  }
  EXPECT_THAT(TableConvertManager::Convert2IntArray("3,-4", ','), ElementsAre(3, -4));
  // An empty piece between two separators is refused, not read as 0.
  EXPECT_THROW(TableConvertManager::Convert2IntArray("3,,4", ','), std::invalid_argument);
}

TEST_F(Tables, WrongRowsAreNamed) {
  Rows(R"({"Item_Main": [{"id": "gold"}]})");
  // Each case pairs rows with the beginning of the message they must cause. In the second, wood is
  // fine and iron must be blamed; 3000000000 is whole but too large for a 32-bit column.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Item_Mian": []})", "No table Item_Mian"},
      {R"({"Item_Main": [{"id": "wood"}, {"id": "iron", "order": 3}]})", "Item_Main, row \"iron\": there is no column order"},
      {R"({"Item_Main": [{"id": "iron", "Order": "3"}]})", "Item_Main, row \"iron\": Order: "},
      {R"({"Item_Main": [{"id": "iron", "Order": 3000000000}]})", "Item_Main, row \"iron\": Order: 3000000000 is no whole number"},
      {R"({"Item_Main": [{"id": "iron", "NameParam": [1]}]})", "Item_Main, row \"iron\": NameParam: "},
      {R"({"Item_Main": [{"id": "gold"}]})", "Item_Main, row \"gold\": a row needs an id, and one that no other row has"},
      {R"({"Item_Main": [{"Order": 3}]})", "Item_Main, row null: a row needs an id"},
  };
  for (auto [rows, told] : cases) {
    try {
      // With false, an id that is already there is refused, which the case with gold relies on.
      TableUtil::TableWriter::Write(Database(), rows, false);
      ADD_FAILURE() << told;
    } catch (const std::invalid_argument& e) {
      EXPECT_THAT(e.what(), StartsWith(told));
    }
  }
}

TEST_F(Tables, AllLoadFromTheSampleWorld) {
  // Tables for which the sample has no rows must exist too, or loading them would report an error.
  for (const TableCore* table : TableCore::All()) Database().ExecuteNonQuery(TableUtil::TableWriter::CreateStatement(*table));
  // The path is relative, so the test has to run in the directory that contains sample/config.
  for (const auto& file : std::filesystem::directory_iterator("sample/config")) {
    if (file.path().extension() != ".json") continue;
    std::ifstream in(file.path());
    Rows(std::string(std::istreambuf_iterator<char>(in), {}));
  }
  size_t rows = 0;
  for (TableCore* table : TableCore::All()) {
    EXPECT_TRUE(table->Array().data) << table->SqlName();
    rows += table->Array().size;
  }
  // Empty tables load without errors as well; this keeps the test from passing on a sample that
  // holds next to nothing.
  EXPECT_GT(rows, 100u);
  EXPECT_THAT(errors, IsEmpty());
}
