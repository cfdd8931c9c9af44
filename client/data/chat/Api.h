/*
 * Gathers SQLite's C functions as constants of one type, so that a call through it acts as the
 * direct call would. The overloads of Bind pick the SQLite function by the type of the value. A
 * statement from PrepareV2 is bound, stepped and read through the Column functions, and has to end
 * in Finalize.
 */
#pragma once
// SQLite's own functions and constants, for the hot-update half where Database and Statement don't offer enough. Each
// gives the result code as SQLite did; nothing throws.
#include <sqlite3.h>

#include <cstdint>

namespace Tessaly::Sqlite::Core {

struct Api {
  using ExecCallback = int (*)(void* context, int count, char** texts, char** names);
  using WalHookCallback = int (*)(void* context, sqlite3* db, const char* schema, int pages);

  // Even a failed open can leave a handle behind, which the caller must close.
  static constexpr auto OpenV2 = &sqlite3_open_v2;
  // Gives SQLITE_BUSY and leaves the connection open while statements are unfinalized; Database
  // closes with sqlite3_close_v2, which accepts them.
  static constexpr auto Close = &sqlite3_close;
  static constexpr auto PrepareV2 = &sqlite3_prepare_v2;
  static constexpr auto Exec = &sqlite3_exec;
  static constexpr auto Step = &sqlite3_step;
  static constexpr auto Reset = &sqlite3_reset;
  static constexpr auto Finalize = &sqlite3_finalize;
  static constexpr auto Changes = &sqlite3_changes;
  static constexpr auto LastInsertRowID = &sqlite3_last_insert_rowid;

  // Texts and bytes are copied.
  static int Bind(sqlite3_stmt* stmt, int index, int64_t value) { return sqlite3_bind_int64(stmt, index, value); }
  static int Bind(sqlite3_stmt* stmt, int index, double value) { return sqlite3_bind_double(stmt, index, value); }
  // A negative length reads up to the terminating zero.
  static int Bind(sqlite3_stmt* stmt, int index, const char* text, int length) {
    return sqlite3_bind_text(stmt, index, text, length, SQLITE_TRANSIENT);
  }
  static int Bind(sqlite3_stmt* stmt, int index, const uint8_t* blob, int length) {
    return sqlite3_bind_blob(stmt, index, blob, length, SQLITE_TRANSIENT);
  }
  static constexpr auto BindNull = &sqlite3_bind_null;

  static constexpr auto ColumnCount = &sqlite3_column_count;
  static constexpr auto ColumnName = &sqlite3_column_name;
  static constexpr auto ColumnTableName = &sqlite3_column_table_name;
  static constexpr auto ColumnType = &sqlite3_column_type;
  static constexpr auto ColumnInt64 = &sqlite3_column_int64;
  static constexpr auto ColumnDouble = &sqlite3_column_double;
  // The pointer holds until the next step, reset or finalize, or a conversion of that column.
  static constexpr auto ColumnText = &sqlite3_column_text;
  static constexpr auto ColumnBlob = &sqlite3_column_blob;
  static constexpr auto ColumnBytes = &sqlite3_column_bytes;

  // A connection has one hook: setting another on a Database's handle cuts off its commit handlers
  // and its checkpoints.
  static constexpr auto WalHook = &sqlite3_wal_hook;
  static constexpr auto Errmsg = &sqlite3_errmsg;
  static constexpr auto ExtendedErrcode = &sqlite3_extended_errcode;
  static constexpr auto DBHandle = &sqlite3_db_handle;
};

}  // namespace Tessaly::Sqlite::Core
