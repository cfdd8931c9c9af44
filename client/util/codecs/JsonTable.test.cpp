#include "util/codecs/JsonTable.h"

namespace Utils {
namespace {

TEST(JsonTable, KeepsOrderAndWhatIsInside) {
  const std::string json = R"({"z":1,"a":"x","part":{"list":[1,{"b":null}]},"on":true,"half":0.5,"none":null})";
  auto table = ParseTable(json);
  ASSERT_TRUE(table);
  EXPECT_EQ(ToJson(*table), json);
  EXPECT_EQ(Number(*table, "z") + Number(*table, "half") + Number(*table, "a") + Number(*table, "missing"), 1.5);
  EXPECT_EQ(Text(*table, "a") + Text(*table, "z", "-"), "x-");
  EXPECT_EQ(ToJson({{"name", "bad \xff"}}), "{\"name\":\"bad \uFFFD\"}");
  for (auto broken : {"", "[1]", "{\"a\":", "7"}) EXPECT_FALSE(ParseTable(broken)) << broken;
  const size_t deep = 1'000'000;  // whoever goes down there runs out of stack
  EXPECT_FALSE(ParseTable("{\"a\":" + std::string(deep, '[') + std::string(deep, ']') + "}"));
}

TEST(JsonTable, ReadsListsAndObjectsAlsoFromTexts) {
  auto table = *ParseTable(R"({"plain":[{"a":"1"},5,{"a":"2"}],"text":"[\"x\",3,\"y\"]","one":"{\"a\":\"3\"}"})");
  auto tables = Tables(table, "plain");
  ASSERT_TRUE(tables && tables->size() == 2);
  EXPECT_EQ(Text(tables->back(), "a") + Text(*Table(table, "one"), "a"), "23");
  EXPECT_EQ(Texts(table, "text"), (std::vector<std::string>{"x", "y"}));
  EXPECT_FALSE(Tables(table, "one") || Table(table, "plain") || Table(table, "missing"));
}

}  // namespace
}  // namespace Utils
