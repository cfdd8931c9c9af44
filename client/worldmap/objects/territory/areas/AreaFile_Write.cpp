/*
 * Writes the grid as the record stream that Read accepts, all within the constructor: header,
 * library, grid, then the list of rows, its array, each row with its own list of runs, and the end
 * record. Refer hands out an id as it writes a reference, and the caller passes that id on when it
 * writes the object itself. Begin opens each object, and its values must follow in the order of
 * the fields given there.
 */
#include <map>

#include "worldmap/objects/territory/areas/AreaFile.h"

namespace Ostrel::AreaFile {

namespace {

constexpr std::string_view kLibrary = "MapAreas, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
constexpr int32_t kRootId = 1, kLibraryId = 2;

// The library follows the element after a comma, which is where the reader's ClassName cuts.
std::string ListOf(std::string_view element) {
  return std::string(kListClass).append(element).append(", ").append(kLibrary) + "]]";
}

// Each object stands by itself, and names those that it holds, which follow it.
class Writer {
 public:
  explicit Writer(const TileVerticalSaveBase& grid) {
    Put(Record::Header, kRootId, -1, 1, 0);
    Put(Record::Library, kLibraryId, kLibrary);
    Begin(kRootId, std::string(kGridClass),
          {{"listRowBase", Member::SystemClass, {}, ListOf(kRowClass)},
           {"XTileSize", Member::Primitive, Primitive::Single},
           {"ZTileSize", Member::Primitive, Primitive::Single},
           {"XmapLength", Member::Primitive, Primitive::Int32},
           {"ZmapLength", Member::Primitive, Primitive::Int32}});
    // The list's reference is the first field, so it has to be written before the four numbers.
    int32_t rows = Refer();
    Put(grid.XTileSize, grid.ZTileSize, grid.XmapLength, grid.ZmapLength);
    List(rows, kRowClass, grid.listRowBase);
    Put(Record::End);
  }
  std::string bytes;

 private:
  struct Field {
    std::string_view name;
    Member member;
    Primitive primitive = Primitive::None;
    std::string className;
  };

  template <class... Values>
  void Put(const Values&... values) {
    (PutOne(values), ...);
  }
  // The type of an argument sets its width: the enums take one byte and an int32_t four, so a
  // literal of another type would shift all that follows.
  template <class T>
  void PutOne(const T& value) {
    if constexpr (std::is_convertible_v<T, std::string_view>) {
      // The length goes out 7 bits at a time, lowest first, with the top bit set on all but the
      // last byte: 300 becomes AC 02.
      size_t size = value.size();
      for (; size >= 0x80; size >>= 7) bytes += char(size | 0x80);
      (bytes += char(size)) += value;
    } else {
      bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
  }
  int32_t Refer() {
    Put(Record::Reference, ++lastId_);
    return lastId_;
  }

  // Only the first object of a class describes it.
  void Begin(int32_t id, const std::string& className, std::initializer_list<Field> fields) {
    // A later object gives its own id and that of the first one, whose layout it shares. The
    // element is part of a list's name, so lists of rows and lists of runs are described apart.
    if (auto [first, isNew] = described_.try_emplace(className, id); !isNew) return Put(Record::ClassWithId, id, first->second);
    bool ours = !className.starts_with(kListClass);
    Put(ours ? Record::Class : Record::SystemClass, id, className, int32_t(fields.size()));
    // Names, kinds and details each form a block of their own in the format, hence three passes
    // over the fields.
    for (const Field& field : fields) Put(field.name);
    for (const Field& field : fields) Put(field.member);
    for (const Field& field : fields) {
      field.member == Member::Primitive ? Put(field.primitive) : Put(field.className);
      if (field.member == Member::Class) Put(kLibraryId);
    }
    if (ours) Put(kLibraryId);
  }

  template <class T>
  void List(int32_t id, std::string_view element, const std::vector<T>& items) {
    Begin(id, ListOf(element),
          {{"_items", Member::Class, {}, std::string(element) + "[]"},
           {"_size", Member::Primitive, Primitive::Int32},
           {"_version", Member::Primitive, Primitive::Int32}});
    int32_t array = Refer(), size = int32_t(items.size());
    // The second size fills _version, whose value Read doesn't use.
    Put(size, size);
    Put(Record::Array, array, uint8_t(0), 1, size, Member::Class, element, kLibraryId);
    // Every item gets its id before any is written, since writing a row calls Refer again. With
    // array id 4, two rows are 5 and 6, and the list within the first row becomes 7.
    for (int32_t i = 0; i < size; ++i) Refer();
    for (int32_t itemId = array; const T& item : items) Object(++itemId, item);
  }
  void Object(int32_t id, const TileRowSaveBase& row) {
    Begin(id, std::string(kRowClass), {{"listSaveBase", Member::SystemClass, {}, ListOf(kRunClass)}});
    List(Refer(), kRunClass, row.listSaveBase);
  }
  void Object(int32_t id, const TileSaveBase& run) {
    Begin(id, std::string(kRunClass),
          {{"BeginIndex", Member::Primitive, Primitive::Int16},
           {"count", Member::Primitive, Primitive::Int16},
           {"AreaID", Member::Primitive, Primitive::Int16}});
    Put(run.BeginIndex, run.count, run.AreaID);
  }

  int32_t lastId_ = kLibraryId;
  std::map<std::string, int32_t> described_;
};

}  // namespace

std::string Write(const TileVerticalSaveBase& data) { return Writer(data).bytes; }

}  // namespace Ostrel::AreaFile
