#pragma once
// Cells that hold one value of a type that the reader knows: the cell itself doesn't name it. Little-endian throughout.
//
//   1 int32   2 text (length in groups of 7 bits, then UTF-8)   3 float   4 bool   5 int16   6 uint8   7 int64   8 double
//   11 to 18: arrays of these: an int32 count, then the elements; int16 and uint8 elements take 4 bytes each
#include <cstdint>
#include <span>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "data/DataTable.h"

namespace ZSqlite {

enum class eSqliteDataType : int32_t { TEXT, BLOB, INTEGER, REAL };

struct SqliteUtil {
  // Types that aren't listed give the empty value.
  using Value = std::variant<std::monostate, int32_t, std::string, float, bool, int16_t, uint8_t, int64_t, double,
                             std::vector<int32_t>, std::vector<std::string>, std::vector<float>, std::vector<bool>,
                             std::vector<int16_t>, std::vector<uint8_t>, std::vector<int64_t>, std::vector<double>>;

  // A cell that ends before its value does throws std::out_of_range.
  static Value GetArrayData(const DataTable& reader, int columnIdx, int type);
  // Reads cells that follow each other, and moves `bytes` behind them. Cell i has the type types[i], and the name
  // fields[i] in `values`.
  static void GetRowIntermData(std::span<const uint8_t>& bytes, int count, std::unordered_map<std::string, Value>& values,
                               std::span<const int> types, std::span<const std::string> fields);
};

}  // namespace ZSqlite
