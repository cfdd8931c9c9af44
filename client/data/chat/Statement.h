#pragma once
#include <cstdint>
#include <string>

#include "data/Prepared.h"

namespace Tessaly::Sqlite::Handle {

// A prepared statement. It may be kept and run again after Reset, and may outlive its Database: the file is let go with
// the last statement.
//
//   while (!statement.Step()) Add(statement.Long(0), statement.Text(1));
class Statement : public ZSqlite::Prepared {
 public:
  Statement() = default;
  Statement(sqlite3_stmt* statement, std::string path) : Prepared(statement), path_(std::move(path)) {}

  // True once it is done, false while a row is ready.
  bool Step();
  void Reset();
  // Reset for whoever is done with it: doesn't tell the last step's error again.
  void Release();
  // Ends it; a second time does nothing.
  void Finalize();
  void Dispose() { Finalize(); }

  void BindNull(int index) { Bind(nullptr, index); }
  std::string TableName(int index) const;

  // Of the connection's last change.
  int Changes() const;
  int64_t LastInsertedRowID() const;

 private:
  void Check(int result, const char* operation) const;

  std::string path_;
};

}  // namespace Tessaly::Sqlite::Handle
