#include "data/chat/Statement.h"

#include <sqlite3.h>

#include "data/chat/SqliteException.h"

namespace Tessaly::Sqlite::Handle {

void Statement::Check(int result, const char* operation) const {
  if (result != SQLITE_OK) throw SqliteException(path_, operation, result);
}

bool Statement::Step() {
  int result = sqlite3_step(stmt_.get());
  if (result == SQLITE_ROW) return false;
  if (result != SQLITE_DONE) Check(result, "Step");
  return true;
}

void Statement::Reset() { Check(sqlite3_reset(stmt_.get()), "Reset"); }
void Statement::Release() { sqlite3_reset(stmt_.get()); }
void Statement::Finalize() { Check(sqlite3_finalize(stmt_.release()), "Finalize"); }

std::string Statement::TableName(int index) const {
  const char* name = sqlite3_column_table_name(stmt_.get(), index);
  return name ? name : "";
}

int Statement::Changes() const { return sqlite3_changes(sqlite3_db_handle(stmt_.get())); }
int64_t Statement::LastInsertedRowID() const { return sqlite3_last_insert_rowid(sqlite3_db_handle(stmt_.get())); }

}  // namespace Tessaly::Sqlite::Handle
