#include "data/chat/Query.h"

#include "data/chat/SqliteException.h"

namespace Tessaly::Sqlite::Handle {

Transaction::~Transaction() {
  if (!database_) return;
  try {
    database_->Exec("ROLLBACK TO changes; RELEASE changes");
  } catch (const SqliteException&) {
    // After the gravest errors SQLite has rolled back by itself.
  }
}

void Transaction::Commit() {
  Query(*database_, "RELEASE changes").Next();
  database_ = nullptr;
}

}  // namespace Tessaly::Sqlite::Handle
