/*
 * Checks StringUtils and ImageFontUtils by comparing their results with the exact texts expected.
 * The first test runs a table of formatted values under a clock held by hand; the second covers
 * replacing, filling and parsing, with the inputs that throw.
 */
#include "util/text/StringUtils.h"

#include "host/base/Clock.h"

using S = Utils::StringUtils;
using F = Utils::ImageFontUtils;

namespace {

constexpr int64_t kMinute = 60'000, kHour = 60 * kMinute, kDay = 24 * kHour;

TEST(StringUtils, WritesNumbersAsPlayersReadThem) {
  // The clock has to stand before the table is built, since DateStringFromNow reads it right
  // there: 40 days back from this day is 5 October.
  host::Clock::DriveByHand(1'700'000'000'000, 60);  // 14 November 2023
  const std::pair<std::string, std::string> cases[] = {
      {S::GetMoneyStr(1'234'567, true), "1,234,567"},
      {S::GetMoneyStr(-100, true), "-100"},
      {S::GetMoneyStr(999'999, false), "999999"},
      {S::GetMoneyStr(12'345'678, false), "1234万"},
      {S::GetMoneyStr(100'000'000, false), "1亿"},
      {S::DateStringFromNow(40 * kDay), "2023-10-5"},
      {S::DateStringFromNow(2 * kHour), "02 小时前"},
      {S::DateStringFromNow(5 * kMinute + 7000), "05:07 秒前"},
      {S::DateStringFromNowArena(30'000), "刚刚"},
      {S::DateStringFromNowArena(5 * kMinute), "5 分钟前"},
      {S::DateStringFromNowArena(3 * kDay + kHour), "3 天前"},
      {S::toTimeString(3725, true, true), "01:02:05"},
      {S::toTimeString(3700, false, true), "01:40"},
      {S::toTimeString(3725, true, false), "01:02:"},
      {S::ToTimeString(125'000, true), "02:05"},
      {S::ToTimeString(500, false), "0.5"},
      {S::ToTimeString(59'999, false), "59"},
      {S::ToTimeString(kMinute, false), "1m"},
      {S::ToTimeString(kHour, false), "1h"},
      {S::ToTimeString(kDay, false), ""},
      {S::ToChineseString(0), "零"},
      {S::ToChineseString(15), "十五"},
      {S::ToChineseString(101), "一百一"},
      {S::ToChineseString(12345), "一万二千三百四十五"},
      {S::PercentStr(3, 5), "[ff4545]3[-]/5"},
      {S::PercentStr(5, 5), "5/5"},
      {F::ToImageFontText("+1,2", ":r"), ":rz:r1:rd:r2"},
      {F::ToImageFontText(-5, ":r"), ":r-:r5"},
  };
  // EXPECT_EQ goes on after a mismatch, so one run shows every wrong case and the clock is still
  // given back below.
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
  host::Clock::DriveByItself();
}

TEST(StringUtils, ChangesTexts) {
  // "$&" has to arrive literally, and the minus of "-2" goes away with its number.
  EXPECT_EQ(S::ReplaceNum("from 1.5 to -2", 1, "$&"), "from 1.5 to $&");
  EXPECT_THROW(S::ReplaceNum("one 1", 1, "2"), std::out_of_range);
  EXPECT_EQ(S::ReplaceNum("1 of 2, 3", {"none", "20"}), "none of 20, 3");
  // Three numbers: "-1." leaves the first minus, "-2.5" leaves the dot behind it, and the last has
  // 300,001 digits, to show that length does no harm.
  EXPECT_EQ(S::ReplaceNum("--1.-2.5.6" + std::string(300000, '7'), {"a", "b", "c"}), "-ab.c");
  EXPECT_EQ(S::ReplaceNum("", {"1"}), "ERR:字符串为空");
  // "4:05" stays, because with hours a time needs three parts.
  EXPECT_EQ(S::ReplaceTimeStr("at 1:02:03, 4:05", "x", true), "at x, 4:05");
  EXPECT_EQ(S::ReplaceTimeStr("at 4:05", "x", false), "at x");
  EXPECT_EQ(S::ExpandToLength("城b", 4, "火y"), "城b火火");
  // Three characters of a text whose first takes three bytes: the cut goes by characters, and an
  // empty `fill` doesn't matter when nothing is to be filled.
  EXPECT_EQ(S::ExpandToLength("城bcdef", 3, ""), "城bc");
  EXPECT_THROW(S::ExpandToLength("ab", 3, ""), std::out_of_range);
  // The second part has only two numbers; it still gives a point, with zeros.
  EXPECT_EQ(S::ToVector3Array("1,2,3|4,5"), (std::vector<host::Vec3>{{1, 2, 3}, {0, 0, 0}}));
}

}  // namespace
