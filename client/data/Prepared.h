#pragma once
// A prepared statement: its parameters, which count from 1, and the cells of the row it stands on, which count from 0.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "data/SqlValue.h"

namespace ZSqlite {

class Prepared {
 public:
  void Bind(const SqlValue& value, int index) { value.Bind(stmt_.get(), index); }

  int Count() const;
  const char* Name(int index) const;
  int Type(int index) const;  // SQLITE_INTEGER 1, FLOAT 2, TEXT 3, BLOB 4, NULL 5
  int64_t Long(int index) const;
  double Double(int index) const;
  // Copies; empty where the cell is NULL.
  std::string Text(int index) const;
  Bytes Blob(int index) const;
  // SQLite's own memory, until the next step; without data where the cell is NULL.
  void Text(int index, std::string_view& text) const;
  void Blob(int index, std::span<const uint8_t>& blob) const;

  // For those who read many cells at once.
  sqlite3_stmt* Statement() const { return stmt_.get(); }

 protected:
  struct Finalizer {
    void operator()(sqlite3_stmt* statement) const;
  };
  Prepared() = default;
  explicit Prepared(sqlite3_stmt* statement) : stmt_(statement) {}

  std::unique_ptr<sqlite3_stmt, Finalizer> stmt_;
};

}  // namespace ZSqlite
