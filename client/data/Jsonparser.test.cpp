/*
 * Checks that written trees read back equal, and how far the reader goes along with loose or
 * cut-off texts before it throws. Expected trees use Int for whole numbers, since a plain int is
 * not among the value types.
 */
#include "data/Jsonparser.h"

#include <gtest/gtest.h>

using namespace ZSqlite;
using Int = int64_t;

TEST(Jsonparser, WritesWhatItReads) {
  JsonValue tree = JsonTable{
      {"a", JsonList{Int(1), Int(-2), JsonTable{}, JsonList{}}},
      {"quote\" \\ n", JsonTable{{"x\"", "a,\"}\\"}}},
      {"flags", JsonList{true, false, nullptr}},
      {"fractions", JsonList{0.1, 3.0, 1.5e-9, -1e30}},
  };
  // Keys are written sorted, so flags comes before quote although the tree names them the other
  // way round.
  std::string text = Jsonparser::pack(tree);
  EXPECT_EQ(
      text,
      R"({"a":[1,-2,{},[]],"flags":[true,false,null],"fractions":[0.1,3.0,1.5E-09,-1.0E30],"quote\" \\ n":{"x\"":"a,\"}\\"}})");
  EXPECT_EQ(Jsonparser::unpack(text), tree);
  // Tested apart from the round trip, because a number key would come back as a text.
  EXPECT_EQ(Jsonparser::pack(JsonTable{{Int(3), "x"}}), R"({3:"x"})");
  EXPECT_THROW(Jsonparser::pack("text"), std::invalid_argument);
}

TEST(Jsonparser, ReadsLooseTexts) {
  struct {
    const char* text;
    JsonValue value;
  } cases[] = {
      {"", nullptr},
      {"12", nullptr},
      {" { \"a\" : { } ,\n\t\"b\" : [ 1 , [ ] , 2 ] } ",
       JsonTable{{"a", JsonTable{}}, {"b", JsonList{Int(1), JsonList{}, Int(2)}}}},
      {"[TRUE,\"\", \"a\\nb\"]", JsonList{true, "", "anb"}},
      {"{\"it's\":1,\"it's\":[]}", JsonTable{{"its", Int(1)}, {"it's", JsonList{}}}},
      {"{\"a\":[1}]", JsonTable{{"a", JsonList{Int(1)}}}},
      {"[[\"abc", JsonList{JsonValue(JsonList{})}},
      {"[1,,[2,3", JsonList{Int(1), JsonList{Int(2)}}},
      {"{\"a\":1,\"b\":\"x", JsonTable{{"a", Int(1)}}},
  };
  for (auto& one : cases) EXPECT_EQ(Jsonparser::unpack(one.text), one.value) << one.text;
  for (const char* bad :
       {"[1E5]", "[1e5]", "[+1]", "[1.2.3]", "[-]", "[.]", "[1-2]", "{\"a\":TRUE}", "[99999999999999999999]", "[\"a\" b]"})
    EXPECT_THROW(Jsonparser::unpack(bad), std::runtime_error) << bad;
  // The nesting limit has to stop this with an exception before the recursion exhausts the stack.
  EXPECT_THROW(Jsonparser::unpack(std::string(100000, '[')), std::runtime_error);
}
