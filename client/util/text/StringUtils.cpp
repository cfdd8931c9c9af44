/*
 * Turns amounts, times, dates and numbers into texts for players, and swaps parts of given texts.
 * Two helpers do the searching: ReplaceMatches follows a pattern, ReplaceNumbers scans for digits
 * by hand. Both copy what lies between the hits and ask a callback, which gets a running index
 * from 0, what to put in place of each hit. The formatters choose a unit by threshold and then
 * divide whole numbers, which cuts off the remainder. Nothing is kept between calls but the two
 * time patterns.
 */
#include "util/text/StringUtils.h"

#include <algorithm>
#include <filesystem>
#include <regex>
#include <stdexcept>

#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "util/FileUtil.h"
#include "util/Timer.h"
#include "util/math/MathUtil.h"
#include "util/screen/ColorDef.h"

using host::Format;
using host::ToText;

namespace Utils {
namespace {

constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;

// Calls `with(index)` for the new text of each match, from left to right.
template <class With>
std::string ReplaceMatches(std::string_view text, const std::regex& pattern, With with) {
  std::string all;
  std::cregex_iterator match(text.data(), text.data() + text.size(), pattern), end;
  const char* at = text.data();
  for (int index = 0; match != end; ++match, ++index) {
    all.append(at, (*match)[0].first);
    // The callback's text goes in as it is, so "$&" stays "$&"; std::regex_replace would put the
    // match there.
    all += with(index, std::string_view((*match)[0].first, size_t(match->length())));
    at = (*match)[0].second;
  }
  return all.append(at, text.data() + text.size());
}

// The same for each number: "7", "-12.5", "3.". A pattern would run out of stack on a very long one.
template <class With>
std::string ReplaceNumbers(std::string_view text, With with) {
  constexpr std::string_view kDigits = "0123456789";
  // Without a non-digit behind `from` the search gives npos; the minimum turns that into the end
  // of the text.
  auto afterDigits = [&](size_t from) { return std::min(text.find_first_not_of(kDigits, from), text.size()); };
  std::string all;
  size_t at = 0;
  for (int index = 0;; ++index) {
    size_t first = text.find_first_of(kDigits, at);
    if (first == std::string_view::npos) return all += text.substr(at);
    size_t end = afterDigits(first);
    // A dot right after the digits belongs to the number even with nothing behind it, but only one
    // does: "2.5.6" is "2.5", a plain dot and "6".
    if (end < text.size() && text[end] == '.') end = afterDigits(end + 1);
    // Any minus right before the digits counts as a sign, so "3-4" holds "3" and "-4". The test of
    // `at` keeps a text that starts with a digit from being read before its beginning.
    if (first > at && text[first - 1] == '-') --first;
    all += text.substr(at, first - at);
    all += with(index, text.substr(first, end - first));
    at = end;
  }
}

}  // namespace

std::string StringUtils::GetMoneyStr(int64_t money, bool IsShowComma) {
  if (IsShowComma) return ToText(money, "N0");
  // Negative amounts end here too, however large, and are written in full. 999,999 is the last
  // amount without a unit; 1,000,000 becomes "100万".
  if (money < NeedShowWan) return ToText(money);
  return money < NeedShowYi ? Format("{0}万", money / WanNum) : Format("{0}亿", money / YiNum);
}

std::string StringUtils::ReplaceNum(std::string_view text, int index, std::string_view value) {
  bool found = false;
  std::string replaced = ReplaceNumbers(text, [&](int i, std::string_view number) {
    // Notes whether the index ever came up. A negative one never does, so it throws like one that
    // is too high.
    found |= i == index;
    return i == index ? value : number;
  });
  if (!found) throw std::out_of_range(Format("StringUtils.ReplaceNum: no number {0} in \"{1}\"", index, text));
  return replaced;
}

std::string StringUtils::ReplaceNum(std::string_view text, const std::vector<std::string>& values) {
  // An empty text gives this message instead of an exception, even if `values` is empty too.
  if (text.empty()) return "ERR:字符串为空";
  int count = 0;
  std::string replaced = ReplaceNumbers(text, [&](int i, std::string_view number) {
    // Ends up as the count of numbers in the text. Numbers beyond the values stay as they are,
    // while values left over throw below.
    count = i + 1;
    return size_t(i) < values.size() ? std::string_view(values[size_t(i)]) : number;
  });
  if (size_t(count) < values.size()) throw std::out_of_range(Format("StringUtils.ReplaceNum: too few numbers in \"{0}\"", text));
  return replaced;
}

std::string StringUtils::ReplaceTimeStr(std::string_view text, std::string_view time, bool withHour) {
  // Nothing ties the patterns to the ends of a time: without hours, "1:02:03" loses only its
  // "1:02" and keeps ":03".
  static const std::regex hours("[0-9]{1,2}:[0-9]{1,2}:[0-9]{1,2}"), minutes("[0-9]{1,2}:[0-9]{1,2}");
  return ReplaceMatches(text, withHour ? hours : minutes, [&](int, std::string_view) { return time; });
}

std::vector<host::Vec3> StringUtils::ToVector3Array(std::string_view text) {
  std::vector<host::Vec3> points;
  if (text.empty()) return points;
  // Each part between bars gives one point, so positions in the list match those in the text.
  for (std::string_view part : host::Split(text, "|")) points.push_back(MathUtil::ToVector3(part));
  return points;
}

std::string StringUtils::DateStringFromNow(int64_t timePast) {
  if (timePast >= kDay) {
    // The day is that of the moment itself, by UTC: now less the time that has passed. Month and
    // day get no leading zero, as in "2023-10-5".
    host::Date date = host::Date::Utc(Timer::CurTime() - timePast);
    return Format("{0}-{1}-{2}", date.year, date.month, date.day);
  }
  if (timePast >= kHour) return Format("{0:D2} 小时前", timePast / kHour);
  return Format("{0:D2}:{1:D2} 秒前", timePast / kMinute, timePast / kSecond % 60);
}

std::string StringUtils::DateStringFromNowArena(int64_t timePast) {
  // Whole units only: three days and an hour are "3 天前".
  if (timePast >= kDay) return Format("{0} 天前", timePast / kDay);
  if (timePast >= kHour) return Format("{0} 小时前", timePast / kHour);
  return timePast >= kMinute ? Format("{0} 分钟前", timePast / kMinute) : "刚刚";
}

std::string StringUtils::toTimeString(int sec, bool showHour, bool showSecond) {
  std::string text = showHour ? Format("{0:D2}:", sec / 3600) : "";
  // Minutes wrap at 60 whether or not hours are shown, so 3700 seconds without hours are "01:40".
  text += Format("{0:D2}:", sec / 60 % 60);
  if (showSecond) text += Format("{0:D2}", sec % 60);
  return text;
}

std::string StringUtils::ToTimeString(int64_t ms, bool IsShowColon) {
  // Minutes don't wrap here: a whole hour is "60:00".
  if (IsShowColon) return Format("{0:D2}:{1:D2}", ms / kMinute, ms % kMinute / kSecond);
  // Divides as float, since whole division would make 0 of everything under a second.
  if (ms < kSecond) return Format("{0:F1}", float(ms) / kSecond);
  if (ms < kMinute) return ToText(ms / kSecond);
  if (ms < kHour) return Format("{0}m", ms / kMinute);
  return ms < kDay ? Format("{0}h", ms / kHour) : "";
}

std::string StringUtils::ToChineseString(int value) {
  std::string text;
  // `name` runs along with `size`: 10,000 has its word at index 13 of ChineseNumbers, 1,000 at 12,
  // down to 10 at index 10. For single digits it is not used.
  for (int size = 10'000, name = 13; size > 0; size /= 10, --name) {
    // The remainder is taken before std::abs, so even the lowest int can't overflow. The sign is
    // not written.
    int digit = std::abs(value / size % 10);
    if (!digit) continue;
    // A one before ten is not spoken: 15 is "十五", and 115 is "一百十五".
    if (size != 10 || digit != 1) text += ChineseNumbers[digit];
    if (size > 1) text += ChineseNumbers[name];
  }
  // Zeros write nothing, so 0 itself would come out empty without this.
  return text.empty() ? std::string(ChineseNumbers[0]) : text;
}

void StringUtils::copyDirectory(const std::string& source, const std::string& destination) {
  FileUtil::copyDirectory(source, destination);
}

void StringUtils::copyFile(const std::string& source, const std::string& destination) {
  namespace fs = std::filesystem;
  // Files of the same name are replaced. The destination folder has to exist, or copy_file throws.
  for (fs::path file : FileUtil::GetFilesFunc(source, "*.*", false))
    fs::copy_file(file, destination / file.filename(), fs::copy_options::overwrite_existing);
}

std::string StringUtils::ExpandToLength(std::string_view text, int len, std::string_view fill) {
  // Lengths count UTF-16 units, not bytes: "城b" has 2. A negative `len` counts as 0 and gives an
  // empty text.
  size_t length = size_t(std::max(len, 0)), has = host::Utf16Length(text);
  std::string expanded(host::Utf16Left(text, length));
  // Comes before the check of `fill`, so a text that is long enough may come with an empty one.
  if (has >= length) return expanded;
  if (fill.empty()) throw std::out_of_range("StringUtils.ExpandToLength: nothing to fill with");
  size_t end = 0;
  // Moves `end` past the first character with all its bytes; fill.substr(0, 1) would cut "火"
  // apart.
  host::NextCharacter(fill, end);
  for (; has < length; ++has) expanded += fill.substr(0, end);
  return expanded;
}

std::string StringUtils::ToColorText(std::string_view text, int color) { return Format("[{0:x}]{1}[-]", color, text); }

std::string StringUtils::PercentStr(int64_t now, int64_t need) {
  // Having just as much as needed is enough: 5 of 5 stays plain.
  return (now < need ? ToColorText(ToText(now), ColorDef::COLOR_RED) : ToText(now)) + "/" + ToText(need);
}

std::string ImageFontUtils::ToImageFontText(int64_t number, std::string_view prefix) {
  std::string text;
  // Takes the characters as they are, so a minus stays "-"; the overload for texts writes "f" for
  // it.
  for (char c : ToText(number)) text.append(prefix) += c;
  return text;
}

std::string ImageFontUtils::ToImageFontText(std::string_view numberText, std::string_view prefix) {
  std::string text;
  for (size_t at = 0; at < numberText.size();) {
    // Goes by whole characters, so that the prefix never lands between the bytes of one.
    char32_t c = host::NextCharacter(numberText, at);
    text += prefix;
    host::AppendCharacter(text, c == '+' ? 'z' : c == ',' ? 'd' : c == '-' ? 'f' : c);
  }
  return text;
}

}  // namespace Utils
