#pragma once
// Rows as the local tables are written: the fields fill the statement's parameters in order.
#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "data/SqlValue.h"

namespace ZSqlite {

struct FieldParam {
  int64_t id = 0;
  Bytes field;
  std::array<SqlValue, 2> Values() const { return {id, field}; }
};

struct FieldParam3 {
  int64_t id = 0;
  Bytes field1;
  int32_t field2 = 0;
  std::array<SqlValue, 3> Values() const { return {id, field1, field2}; }
};

struct FieldParam4 {
  int64_t id = 0;
  Bytes field1;
  int32_t field2 = 0;
  std::optional<std::string> field3;
  std::array<SqlValue, 4> Values() const { return {id, field1, field2, field3}; }
};

struct FieldParam5 {
  int64_t id = 0;
  Bytes field1;
  std::optional<std::string> field2, field3;
  int32_t field4 = 0;
  std::array<SqlValue, 5> Values() const { return {id, field1, field2, field3, field4}; }
};

}  // namespace ZSqlite
