/*
 * Turns numbers into texts, texts into numbers and vectors, and data into MD5 sums. Bad input
 * doesn't throw here: the functions answer with -1, a zero vector or an empty text, and most of
 * them log it.
 */
#include "util/CommonUtil.h"

#include <filesystem>
#include <fstream>

#include "engine/core/D.h"
#include "host/base/Log.h"
#include "host/base/Md5.h"
#include "host/base/Text.h"

namespace SlgGame {

std::string CommonUtil::FormatBytes(int64_t bytes) {
  // A limit itself still counts as the smaller unit: 1024 gives "1024B" and 1048576 gives
  // "1024KB".
  if (bytes > 1 << 20) return host::Format("{0:F1}MB", float(bytes) / (1 << 20));
  return bytes > 1024 ? host::Format("{0:F0}KB", float(bytes) / 1024) : host::Format("{0}B", bytes);
}

std::string CommonUtil::PaserFightNum(std::string_view num) {
  std::string text;
  for (size_t at = 0; at < num.size();) {
    char32_t c = host::NextCharacter(num, at);
    // Each character gets its own tag: "1,2" becomes ":fight1:fightdh:fight2".
    text += ":fight";
    if (c == ',') text += "dh";
    else host::AppendCharacter(text, c);
  }
  return text;
}

int CommonUtil::strToint(std::string_view str) {
  // An empty text gives -1 without a log entry.
  if (str.empty()) return -1;
  if (auto number = host::ParseNumber<int32_t>(str)) return *number;
  VlkGame::D::Error("CommonUtils strToint catch err! str={0} err={1}", str, "no whole number");
  return -1;
}

host::Vec3 CommonUtil::ParseVector3(std::span<const float> v) {
  switch (v.size()) {
    case 1: return {v[0], 0, 0};
    case 2: return {v[0], 0, v[1]};
    case 3: return {v[0], v[1], v[2]};
    default: return Vec3(0);
  }
}

host::Vec3 CommonUtil::ParseVector3(std::string_view str) {
  std::vector<float> values;
  for (std::string_view part : host::Split(str, ",")) values.push_back(host::ParseNumber<float>(part).value_or(0));
  // Unlike the overload for numbers, a single number gives zero here. "3,4" becomes (3, 0, 4), and
  // a part that is no number counts as 0.
  return values.size() < 2 ? Vec3(0) : ParseVector3(values);
}

std::string CommonUtil::GetFileMD5(const std::string& filePath) {
  std::error_code unreadable;
  // The error code keeps the check from throwing; folders fail it too.
  if (std::filesystem::is_regular_file(filePath, unreadable))
    if (std::ifstream file(filePath, std::ios::binary); file) return host::Md5Text(file);
  host::Console::Write(host::LogType::Exception, "[CommonUtil.GetFileMD5] can't read " + filePath);
  return "";
}

std::string CommonUtil::GetStringMD5(std::string_view str) { return host::Md5OfAscii(str); }

std::string CommonUtil::GetBufferMD5(std::span<const uint8_t> buffer, int offset, int count) {
  // Of 10 bytes, offset 4 without a count takes 6. Offset 10 is an empty but valid range, and
  // offset 11 makes the length -1 and is refused. The sums are in 64 bits, so a large offset and
  // count can't overflow.
  int64_t size = int64_t(buffer.size()), length = count < 1 ? size - offset : count;
  if (offset >= 0 && length >= 0 && offset + length <= size)
    return host::Md5Text({reinterpret_cast<const char*>(buffer.data()) + offset, size_t(length)});
  host::Console::Write(host::LogType::Exception,
                       host::Format("[CommonUtil.GetBufferMD5] {0} bytes from {1} of {2}", count, offset, size));
  return "";
}

}  // namespace SlgGame
