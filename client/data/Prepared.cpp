#include "data/Prepared.h"

#include <sqlite3.h>

namespace ZSqlite {

void Prepared::Finalizer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

int Prepared::Count() const { return sqlite3_column_count(stmt_.get()); }
const char* Prepared::Name(int index) const { return sqlite3_column_name(stmt_.get(), index); }
int Prepared::Type(int index) const { return sqlite3_column_type(stmt_.get(), index); }
int64_t Prepared::Long(int index) const { return sqlite3_column_int64(stmt_.get(), index); }
double Prepared::Double(int index) const { return sqlite3_column_double(stmt_.get(), index); }

std::string_view Prepared::Text(int index) const {
  auto* text = reinterpret_cast<const char*>(sqlite3_column_text(stmt_.get(), index));
  return {text, text ? size_t(sqlite3_column_bytes(stmt_.get(), index)) : 0};
}

std::span<const uint8_t> Prepared::Blob(int index) const {
  auto* bytes = static_cast<const uint8_t*>(sqlite3_column_blob(stmt_.get(), index));
  return {bytes, bytes ? size_t(sqlite3_column_bytes(stmt_.get(), index)) : 0};
}

}  // namespace ZSqlite
