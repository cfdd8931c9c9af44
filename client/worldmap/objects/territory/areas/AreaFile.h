#pragma once
// The content of "mapArea.bytes": a graph of objects in the binary format MS-NRBF, of which this is just enough.
#include "worldmap/objects/territory/areas/MapTileManage.h"

namespace Ostrel::AreaFile {

// Throws std::runtime_error for anything but the three records and lists of them, and for sizes that no map has.
TileVerticalSaveBase Read(std::string_view bytes);
std::string Write(const TileVerticalSaveBase& data);

// The numbers of the format, and the names of our classes in it.
enum class Record : uint8_t {
  Header = 0,
  ClassWithId = 1,  // has the members of an earlier one
  SystemClass = 4,
  Class = 5,
  Array = 7,
  Reference = 9,
  Null = 10,
  End = 11,
  Library = 12,
  FewNulls = 13,
  ManyNulls = 14,
};
enum class Member : uint8_t { Primitive = 0, SystemClass = 3, Class = 4 };
enum class Primitive : uint8_t { None = 0, Int16 = 7, Int32 = 8, Single = 11 };

inline constexpr std::string_view kGridClass = "Ostrel.TileVerticalSaveBase", kRowClass = "Ostrel.TileRowSaveBase",
                                  kRunClass = "Ostrel.TileSaveBase", kListClass = "System.Collections.Generic.List`1[[";

}  // namespace Ostrel::AreaFile
