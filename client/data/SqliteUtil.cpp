/*
 * Decodes values packed as bytes in a database cell, picked by a type number. Every read goes
 * through Take, which cuts the bytes off the front of the span it is given, so consecutive reads
 * walk through the cell and none goes past its end. GetArrayData decodes one cell, and
 * GetRowIntermData a run of values stored under their field names.
 */
#include "data/SqliteUtil.h"

#include <cstring>
#include <stdexcept>

namespace ZSqlite {

namespace {

using In = std::span<const uint8_t>;

In Take(In& in, size_t size) {
  if (size > in.size()) throw std::out_of_range("The cell ends before its value");
  In taken = in.first(size);
  in = in.subspan(size);
  return taken;
}

// As `Stored` in the cell, as T for the reader.
template <class T, class Stored = T>
T Read(In& in) {
  if constexpr (std::is_same_v<T, std::string>) {
    uint32_t size = 0;
    // The length comes in groups of 7 bits, lowest first, with the high bit set while more follow:
    // AC 02 is 44 + (2 << 7) = 300. More than five groups are refused.
    for (int shift = 0;; shift += 7) {
      uint8_t group = Read<uint8_t>(in);
      if (shift > 28) throw std::out_of_range("Bad text length");
      size |= uint32_t(group & 0x7F) << shift;
      if (group < 0x80) break;
    }
    In text = Take(in, size);
    return {text.begin(), text.end()};
  } else if constexpr (std::is_same_v<T, bool>) {
    return Read<uint8_t>(in) != 0;
  } else {
    Stored value;
    // Copied bytewise, as the cell's bytes needn't be aligned for Stored.
    std::memcpy(&value, Take(in, sizeof value).data(), sizeof value);
    return T(value);
  }
}

template <class T, class Stored = T>
std::vector<T> ReadArray(In& in) {
  int32_t count = Read<int32_t>(in);
  // Every element takes a byte at least, so a wild count ends here and not in the allocator.
  if (count < 0 || size_t(count) > in.size()) throw std::out_of_range("Bad element count");
  std::vector<T> array;
  array.reserve(size_t(count));
  for (int32_t i = 0; i < count; ++i) array.push_back(Read<T, Stored>(in));
  return array;
}

SqliteUtil::Value ReadValue(In& in, int type) {
  switch (type) {
    case 1: return Read<int32_t>(in);
    case 2: return Read<std::string>(in);
    case 3: return Read<float>(in);
    case 4: return Read<bool>(in);
    case 5: return Read<int16_t>(in);
    case 6: return Read<uint8_t>(in);
    case 7: return Read<int64_t>(in);
    case 8: return Read<double>(in);
    case 11: return ReadArray<int32_t>(in);
    case 12: return ReadArray<std::string>(in);
    case 13: return ReadArray<float>(in);
    case 14: return ReadArray<bool>(in);
    // Elements of types 15 and 16 take four bytes each, though single values of types 5 and 6 take
    // two and one.
    case 15: return ReadArray<int16_t, int32_t>(in);
    case 16: return ReadArray<uint8_t, int32_t>(in);
    case 17: return ReadArray<int64_t>(in);
    case 18: return ReadArray<double>(in);
    default: return {};
  }
}

}  // namespace

SqliteUtil::Value SqliteUtil::GetArrayData(const DataTable& reader, int columnIdx, int type) {
  In cell = reader.GetBytes(columnIdx);
  return ReadValue(cell, type);
}

void SqliteUtil::GetRowIntermData(std::span<const uint8_t>& bytes, int count, std::unordered_map<std::string, Value>& values,
                                  std::span<const int> types, std::span<const std::string> fields) {
  if (count < 0 || size_t(count) > std::min(types.size(), fields.size())) throw std::out_of_range("More cells than types");
  // bytes moves on for the caller too, so the next call starts where this one ended; a repeated
  // field keeps its last value.
  for (size_t i = 0; i < size_t(count); ++i) values[fields[i]] = ReadValue(bytes, types[i]);
}

}  // namespace ZSqlite
