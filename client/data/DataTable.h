#pragma once
// A whole result, to be read after its query has ended.
#include <cstdint>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "data/SqlValue.h"

namespace ZSqlite {

class Row {
 public:
  // In the order of Value.
  enum class eType { Long, Double, String, Blob, Null };
  using Value = std::variant<int64_t, double, std::string, Bytes, std::monostate>;

  void Add() { values_.emplace_back(std::monostate()); }
  void Add(int64_t value) { values_.emplace_back(value); }
  void Add(double value) { values_.emplace_back(value); }
  void Add(std::string value) { values_.emplace_back(std::move(value)); }
  void Add(Bytes value) { values_.emplace_back(std::move(value)); }

  int Count() const { return int(values_.size()); }
  eType Type(int index) const { return eType(values_.at(size_t(index)).index()); }
  // A cell of another type, NULL too, throws std::bad_variant_access; an index outside std::out_of_range.
  int64_t Long(int index) const { return std::get<int64_t>(values_.at(size_t(index))); }
  double Double(int index) const { return std::get<double>(values_.at(size_t(index))); }
  const std::string& String(int index) const { return std::get<std::string>(values_.at(size_t(index))); }
  const Bytes& Blob(int index) const { return std::get<Bytes>(values_.at(size_t(index))); }
  const std::vector<Value>& Values() const { return values_; }

 private:
  std::vector<Value> values_;
};

class DataTable {
 public:
  std::vector<std::string> Columns;
  std::vector<Row> Rows;

  // Throws std::out_of_range when the row is longer or shorter than the columns.
  void AddRow(Row values);
  // The next row becomes the current one; false at the end.
  bool Read();
  // There is a current row.
  bool HasRows() const { return hasCurrent_; }
  const std::vector<Row::Value>& operator[](int rowIdx) const { return GetRow(rowIdx).Values(); }
  const Row& GetRow(int row) const { return Rows.at(size_t(row)); }

  // Cells of the current row, as they were stored: nothing is converted.
  int32_t GetInt32(int idx) const { return int32_t(Current().Long(idx)); }
  int64_t GetInt64(int idx) const { return Current().Long(idx); }
  bool GetBoolean(int idx) const { return Current().Long(idx) == 1; }
  float GetFloat(int idx) const { return float(Current().Double(idx)); }
  double GetDouble(int idx) const { return Current().Double(idx); }
  const std::string& GetString(int idx) const { return Current().String(idx); }
  const Bytes& GetBytes(int idx) const { return Current().Blob(idx); }
  // The first bytes of the cell, as many as `length` and the buffer allow. They are the first whatever `fieldOffset` says.
  void GetBytes(int idx, int64_t fieldOffset, std::span<uint8_t> buffer, size_t bufferOffset, size_t length) const;

 private:
  const Row& Current() const;

  size_t next_ = 0;  // the current row stands before it
  bool hasCurrent_ = false;
};

}  // namespace ZSqlite
