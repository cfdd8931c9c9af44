#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace Utils {

// Texts that players read.
class StringUtils {
 public:
  static constexpr int64_t WanNum = 10'000, YiNum = 100'000'000, NeedShowWan = 1'000'000, NeedShowYi = 100'000'000;
  static constexpr std::string_view ChineseNumbers[] = {"零", "一", "二", "三", "四", "五", "六",
                                                        "七", "八", "九", "十", "百", "千", "万"};

  // "1,234,567", or in ten thousands and hundred millions: "123万".
  static std::string GetMoneyStr(int64_t money, bool IsShowComma);

  // The index-th number in a text, from 0, becomes `value`; one that isn't there throws.
  static std::string ReplaceNum(std::string_view text, int index, std::string_view value);
  // The first numbers, one after the other.
  static std::string ReplaceNum(std::string_view text, const std::vector<std::string>& values);
  // Every "12:34", or "1:23:45" with hours.
  static std::string ReplaceTimeStr(std::string_view text, std::string_view time, bool withHour);
  // "1,2,3|4,5,6"
  static std::vector<host::Vec3> ToVector3Array(std::string_view text);

  // How long ago, from milliseconds: "2 小时前". The first gives the date after a day, the second counts the days.
  static std::string DateStringFromNow(int64_t timePast);
  static std::string DateStringFromNowArena(int64_t timePast);
  // "01:02:05" from seconds, with only the parts asked for.
  static std::string toTimeString(int sec, bool showHour, bool showSecond);
  // From milliseconds: "02:05", or as short as can be: "0.5", "59", "1m", "1h", and nothing from a day on.
  static std::string ToTimeString(int64_t ms, bool IsShowColon);

  // Up to 99,999, as it is spoken: "二十". Leaves out zeros within.
  static std::string ToChineseString(int value);

  // Cut, or filled up with the first character of `fill`.
  static std::string ExpandToLength(std::string_view text, int len, std::string_view fill);
  // "[ff4545]text[-]"
  static std::string ToColorText(std::string_view text, int color);
  // "3/5", with the 3 in red while it is too little.
  static std::string PercentStr(int64_t now, int64_t need);

  // The whole tree, as FileUtil does it, and only the files directly in the folder.
  static void copyDirectory(const std::string& source, const std::string& destination);
  static void copyFile(const std::string& source, const std::string& destination);
};

// Numbers in the tags of an image font: "+1,2" with ":r" is ":rz:r1:rd:r2".
class ImageFontUtils {
 public:
  static std::string ToImageFontText(int64_t number, std::string_view prefix);
  static std::string ToImageFontText(std::string_view numberText, std::string_view prefix);
};

}  // namespace Utils
