#include "chat/store/Table.h"

#include "chat/store/DBLogic.h"
#include "host/base/Format.h"

namespace Tessaly::IM::DB {

Table::Table(DBLogic& db) : db_(db), database_(*db.DataBase) {}

std::string Table::Columns(std::initializer_list<std::string_view> columns, std::initializer_list<std::string_view> key) {
  std::string text;
  for (std::string_view column : columns) {
    size_t space = column.find(' ');
    text += Format("{0}\r\n    `{1}`{2}", text.empty() ? "(" : ",", column.substr(0, space), column.substr(space));
  }
  std::string names;
  for (std::string_view name : key) names += Format("{0}`{1}`", names.empty() ? "" : ", ", name);
  if (!names.empty()) text += Format(",\r\n    PRIMARY KEY ({0})", names);
  return text + "\r\n)";
}

void Table::Create(std::string_view name, const std::string& columns) {
  database_.Exec(Format("CREATE TABLE IF NOT EXISTS `{0}` {1}", name, columns));
}

void Table::Index(std::string_view name, std::string_view on) {
  database_.Exec(Format("CREATE INDEX IF NOT EXISTS {0} ON {1}", name, on));
}

}  // namespace Tessaly::IM::DB
