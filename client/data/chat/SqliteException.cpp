#include "data/chat/SqliteException.h"

#include "host/base/Format.h"

namespace Tessaly::Sqlite {

SqliteException::SqliteException(std::string dbPath, std::string operation, int errcode, std::string sql)
    : std::runtime_error(Format("Path: {0}\nOperation: {1}\nErrcode: {2}\nExtendedErrcode: {3}\nSql: {4}\n", dbPath, operation,
                                errcode & 0xFF, errcode, sql)),
      DBPath(std::move(dbPath)),
      Operation(std::move(operation)),
      Errcode(errcode & 0xFF),
      ExtendedErrcode(errcode),
      Sql(std::move(sql)) {}

}  // namespace Tessaly::Sqlite
