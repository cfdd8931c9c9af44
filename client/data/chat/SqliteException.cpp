/*
 * Builds the exception that carries a failed database operation, both as one readable message and
 * as separate fields. The Throw overloads do the same for callers that want a function instead of
 * a throw expression.
 */
#include "data/chat/SqliteException.h"

#include "host/base/Format.h"

namespace Tessaly::Sqlite {

// The base is initialized first, so the message is formatted before the members move the strings
// away. An `errcode` of 1555 gives Errcode 19 and ExtendedErrcode 1555.
SqliteException::SqliteException(std::string dbPath, std::string operation, int errcode, std::string sql)
    : std::runtime_error(Format("Path: {0}\nOperation: {1}\nErrcode: {2}\nExtendedErrcode: {3}\nSql: {4}\n", dbPath, operation,
                                errcode & 0xFF, errcode, sql)),
      DBPath(std::move(dbPath)),
      Operation(std::move(operation)),
      Errcode(errcode & 0xFF),
      ExtendedErrcode(errcode),
      Sql(std::move(sql)) {}

// Of `inner` only the text survives, inside the message; its type is lost.
SqliteException::SqliteException(std::string dbPath, std::string operation, const std::exception& inner, std::string sql)
    : std::runtime_error(Format("Path: {0}\nOperation: {1}\nInner: {2}\nSql: {3}\n", dbPath, operation, inner.what(), sql)),
      DBPath(std::move(dbPath)),
      Operation(std::move(operation)),
      Errcode(-1),
      ExtendedErrcode(-1),
      Sql(std::move(sql)) {}

void SqliteException::Throw(std::string dbPath, std::string operation, int errcode, std::string sql) {
  throw SqliteException(std::move(dbPath), std::move(operation), errcode, std::move(sql));
}
void SqliteException::Throw(std::string dbPath, std::string operation, const std::exception& inner, std::string sql) {
  throw SqliteException(std::move(dbPath), std::move(operation), inner, std::move(sql));
}

}  // namespace Tessaly::Sqlite
