#include "config/TableFIeldParser.h"

#include <stdexcept>

#include "util/SimpleCollectionSerializer.h"

namespace SlgGame::TableMain::TableUtil {

namespace {

using ZSqlite::Bytes;
using ZSqlite::DataTable;
using Reader = ZSqlite::SqliteDatabase::QueryUtil;

// A list or a map. One that ends early fails, so that no row holds half of it.
template <class Field>
void Decode(Field& field, std::span<const uint8_t> cell) {
  int offset = 0;
  if (!Tessaly::Utils::SimpleCollectionSerializer::Read(cell, offset, field))
    throw std::out_of_range("The cell ends before its values.");
}

void Read(int32_t& field, const Reader& reader, int index) { field = int32_t(reader.Long(index)); }
void Read(int64_t& field, const Reader& reader, int index) { field = reader.Long(index); }
void Read(bool& field, const Reader& reader, int index) { field = reader.Long(index) == 1; }
void Read(float& field, const Reader& reader, int index) { field = float(reader.Double(index)); }
void Read(double& field, const Reader& reader, int index) { field = reader.Double(index); }
void Read(TableText& field, const Reader& reader, int index) { field = TableText::Keep(reader.Text(index)); }
void Read(Bytes& field, const Reader& reader, int index) {
  auto cell = reader.Blob(index);
  field.assign(cell.begin(), cell.end());
}
template <class Field>
void Read(Field& field, const Reader& reader, int index) { Decode(field, reader.Blob(index)); }

void Read(int32_t& field, const DataTable& reader, int index) { field = reader.GetInt32(index); }
void Read(int64_t& field, const DataTable& reader, int index) { field = reader.GetInt64(index); }
void Read(bool& field, const DataTable& reader, int index) { field = reader.GetBoolean(index); }
void Read(float& field, const DataTable& reader, int index) { field = reader.GetFloat(index); }
void Read(double& field, const DataTable& reader, int index) { field = reader.GetDouble(index); }
void Read(TableText& field, const DataTable& reader, int index) { field = TableText::Keep(reader.GetString(index)); }
void Read(Bytes& field, const DataTable& reader, int index) { field = reader.GetBytes(index); }
template <class Field>
void Read(Field& field, const DataTable& reader, int index) { Decode(field, reader.GetBytes(index)); }

}  // namespace

template <class Field, class Reader>
bool TableFIeldParser::Parse(Field& field, const Reader& reader, int index) {
  if (index < 0) return false;
  Read(field, reader, index);
  return true;
}

#define FIELD(...)                                                                    \
  template bool TableFIeldParser::Parse(__VA_ARGS__& field, const Reader&, int index); \
  template bool TableFIeldParser::Parse(__VA_ARGS__& field, const DataTable&, int index);
FIELD(int32_t) FIELD(int64_t) FIELD(bool) FIELD(float) FIELD(double) FIELD(TableText) FIELD(Bytes)
FIELD(std::vector<int32_t>) FIELD(std::vector<int64_t>) FIELD(std::vector<float>) FIELD(std::vector<std::string_view>)
FIELD(TableMap<int32_t, int32_t>) FIELD(TableMap<int32_t, std::string_view>)
FIELD(TableMap<int64_t, int32_t>) FIELD(TableMap<int64_t, std::string_view>)
FIELD(TableMap<std::string_view, int32_t>) FIELD(TableMap<std::string_view, int64_t>) FIELD(TableMap<std::string_view, std::string_view>)
#undef FIELD

void TableFIeldParser::Parse(void* field, ColumnType type, const Reader& reader, int index) {
  auto read = [&]<class Field>(Field*) { Read(*static_cast<Field*>(field), reader, index); };
  switch (type) {
    case ColumnType::Int: return read((int32_t*)nullptr);
    case ColumnType::Long: return read((int64_t*)nullptr);
    case ColumnType::Bool: return read((bool*)nullptr);
    case ColumnType::Float: return read((float*)nullptr);
    case ColumnType::Text: return read((TableText*)nullptr);
    case ColumnType::Ints: return read((std::vector<int32_t>*)nullptr);
    case ColumnType::Longs: return read((std::vector<int64_t>*)nullptr);
    case ColumnType::Floats: return read((std::vector<float>*)nullptr);
    case ColumnType::Texts: return read((std::vector<std::string_view>*)nullptr);
    case ColumnType::IntToInt: return read((TableMap<int32_t, int32_t>*)nullptr);
    case ColumnType::IntToText: return read((TableMap<int32_t, std::string_view>*)nullptr);
    case ColumnType::LongToInt: return read((TableMap<int64_t, int32_t>*)nullptr);
    case ColumnType::TextToInt: return read((TableMap<std::string_view, int32_t>*)nullptr);
  }
}

}  // namespace SlgGame::TableMain::TableUtil
