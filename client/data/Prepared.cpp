/*
 * Reads the cells of a statement's current row through SQLite's column functions. The copying
 * forms of Text and Blob build on those that give a view into SQLite's memory, so NULL is handled
 * in one place.
 */
#include "data/Prepared.h"

#include <sqlite3.h>

namespace ZSqlite {

void Prepared::Finalizer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

int Prepared::Count() const { return sqlite3_column_count(stmt_.get()); }
const char* Prepared::Name(int index) const { return sqlite3_column_name(stmt_.get(), index); }
int Prepared::Type(int index) const { return sqlite3_column_type(stmt_.get(), index); }
int64_t Prepared::Long(int index) const { return sqlite3_column_int64(stmt_.get(), index); }
double Prepared::Double(int index) const { return sqlite3_column_double(stmt_.get(), index); }

std::string Prepared::Text(int index) const {
  std::string_view text;
  Text(index, text);
  return std::string(text);
}

Bytes Prepared::Blob(int index) const {
  std::span<const uint8_t> blob;
  Blob(index, blob);
  return {blob.begin(), blob.end()};
}

void Prepared::Text(int index, std::string_view& text) const {
  // The pointer is fetched before the size, because sqlite3_column_text may convert the cell, and
  // the size must be that of the converted text. NULL gives a null pointer, hence size 0.
  auto* begin = reinterpret_cast<const char*>(sqlite3_column_text(stmt_.get(), index));
  text = {begin, begin ? size_t(sqlite3_column_bytes(stmt_.get(), index)) : 0};
}

void Prepared::Blob(int index, std::span<const uint8_t>& blob) const {
  auto* begin = static_cast<const uint8_t*>(sqlite3_column_blob(stmt_.get(), index));
  blob = {begin, begin ? size_t(sqlite3_column_bytes(stmt_.get(), index)) : 0};
}

}  // namespace ZSqlite
