#pragma once
#include <exception>
#include <stdexcept>
#include <string>

namespace Tessaly::Sqlite {

class SqliteException : public std::runtime_error {
 public:
  SqliteException(std::string dbPath, std::string operation, int errcode, std::string sql = {});
  // For a failure that isn't SQLite's own: both codes are -1.
  SqliteException(std::string dbPath, std::string operation, const std::exception& inner, std::string sql = {});

  [[noreturn]] static void Throw(std::string dbPath, std::string operation, int errcode, std::string sql = {});
  [[noreturn]] static void Throw(std::string dbPath, std::string operation, const std::exception& inner, std::string sql = {});
  // Leaves the kind of failure in `errcode`.
  static void ExtractErrcode(int& errcode, int& extendedErrcode) {
    extendedErrcode = errcode;
    errcode &= 0xFF;
  }

  const std::string DBPath, Operation;
  const int Errcode;          // what kind of failure
  const int ExtendedErrcode;  // as SQLite gave it
  const std::string Sql;      // empty where the operation has none
};

}  // namespace Tessaly::Sqlite
