#pragma once
#include <stdexcept>
#include <string>

namespace Tessaly::Sqlite {

class SqliteException : public std::runtime_error {
 public:
  SqliteException(std::string dbPath, std::string operation, int errcode, std::string sql = {});

  const std::string DBPath, Operation;
  const int Errcode;          // what kind of failure
  const int ExtendedErrcode;  // as SQLite gave it
  const std::string Sql;      // empty where the operation has none
};

}  // namespace Tessaly::Sqlite
