/*
 * Steps and resets a prepared statement, and throws SqliteException with the database's path when
 * SQLite reports an error.
 */
#include "data/chat/Statement.h"

#include "data/chat/Api.h"
#include "data/chat/SqliteException.h"

namespace Tessaly::Sqlite::Handle {

using Core::Api;

void Statement::Check(int result, const char* operation) const {
  if (result != SQLITE_OK) throw SqliteException(path_, operation, result);
}

bool Statement::Step() {
  int result = Api::Step(stmt_.get());
  if (result == SQLITE_ROW) return false;
  // SQLITE_DONE isn't SQLITE_OK, so Check would throw on it.
  if (result != SQLITE_DONE) Check(result, "Step");
  return true;
}

// SQLite repeats the last step's error here, so this throws after a failed Step; Release ignores
// it.
void Statement::Reset() { Check(Api::Reset(stmt_.get()), "Reset"); }
void Statement::Release() { Api::Reset(stmt_.get()); }
// The pointer is given up first, so a throw can't lead to a second finalize.
void Statement::Finalize() { Check(Api::Finalize(stmt_.release()), "Finalize"); }

std::string Statement::TableName(int index) const {
  // Null for a column that is an expression.
  const char* name = Api::ColumnTableName(stmt_.get(), index);
  return name ? name : "";
}

int Statement::Changes() const { return Api::Changes(Api::DBHandle(stmt_.get())); }
int64_t Statement::LastInsertedRowID() const { return Api::LastInsertRowID(Api::DBHandle(stmt_.get())); }

}  // namespace Tessaly::Sqlite::Handle
