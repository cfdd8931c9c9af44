#pragma once
#include <string>
#include <string_view>

#include "config/TableCore.h"

namespace SlgGame::TableMain::TableUtil {

// Makes config databases from readable rows, for the sample world and for tests.
struct TableWriter {
  static std::string CreateStatement(const TableCore& table);

  // Rows as JSON, tables by name:
  //   {"Common_Params": [{"id": 1, "ParameterName": "SignMax", "ParameterValue": "20"}]}
  // Tables are made where they are missing; a row replaces the one with its id, unless that is to be refused. What a row
  // leaves out is 0, an absent text or an empty list. Throws at tables, columns and values that the game couldn't read, and
  // names them.
  static void Write(ZSqlite::SqliteDatabase& database, std::string_view json, bool replaces = true);
};

}  // namespace SlgGame::TableMain::TableUtil
